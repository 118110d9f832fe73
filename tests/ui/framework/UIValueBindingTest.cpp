/*
 * Checks how a binding carries a value between a property of an element and a getter and setter of
 * the game. A change on the element reaches the setter at once, while a change in the game is
 * picked up when a frame runs. The binding lives on with its element after the caller lets go of
 * it.
 */
#include "ui/framework/binding/UIValueBinding.h"

#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"

namespace
{

/// A value of the game that counts how often it's set.
class Volume final : public Component
{
    REFLECTED_OBJECT(Volume)

public:
    float Get() { return value; }
    void Set(float newValue) { value = newValue, ++sets; }

    float value = 10;
    int sets = 0;
};
DESCRIBE(Volume, Component){};

// The volume starts at 10 and the slider at a width of 20, so a test can tell which side gave the
// first value.
struct Bound : Interface {
    Bound()
        : volume(SceneObject::Create("Volume").AddComponent<Volume>()), canvas(UIElement::Create<UICanvas>(root)),
          slider(UIElement::Create<UIDecorator>(&canvas))
    {
        slider.SetWidth(20);
    }
    Callback<float()> getter() const { return Bind<&Volume::Get>(&volume); }
    Callback<void(float)> setter() const { return Bind<&Volume::Set>(&volume); }

    Volume& volume;
    UICanvas& canvas;
    UIDecorator& slider;
};

} // namespace

TEST(UIValueBindingTest, EitherSideGivesTheFirstValue)
{
    using enum UIValueBinding::Initialise;
    struct Case {
        bool canSet, canGet;
        UIValueBinding::Initialise initialise;
        float source, target;
    };
    // With a single callback the value flows the one way it can, even against the order asked for:
    // the first case names the source but has no getter, so the slider's 20 goes to the volume.
    for (const Case& each : {Case{true, false, FromSource, 20, 20},
                             {false, true, FromTarget, 10, 10},
                             {true, true, FromSource, 10, 10},
                             {true, true, FromTarget, 20, 20}}) {
        SCOPED_TRACE(fmt::format("{} {} {}", each.canSet, each.canGet, int(each.initialise)));
        const Bound ui;
        std::make_shared<UiValueBinding<float>>()->BindTo(&ui.slider, "Width", each.canSet ? ui.setter() : nullptr,
                                                          each.canGet ? ui.getter() : nullptr, each.initialise);
        EXPECT_EQ(ui.volume.value, each.source);
        EXPECT_EQ(ui.slider.GetWidth(), each.target);
    }
}

TEST(UIValueBindingTest, FollowsBothSidesUntilItIsUnbound)
{
    const Bound ui;
    auto& other = UIElement::Create<UIDecorator>(&ui.canvas);
    other.SetName("Other");
    const auto binding = std::make_shared<UiValueBinding<float>>();
    binding->BindTo(&ui.slider, "Width", ui.setter(), ui.getter());
    // Written past Set, so that the counter shows only what the binding writes.
    ui.volume.value = 30;
    World::Frame(0.1f);
    EXPECT_EQ(ui.slider.GetWidth(), 30);
    EXPECT_EQ(ui.volume.sets, 0) << "What it pushes doesn't come back.";
    ui.slider.SetWidth(40);
    EXPECT_EQ(ui.volume.value, 40);
    ui.slider.SetHeight(50);
    EXPECT_EQ(ui.volume.sets, 1);

    // The callbacks stay and only the target changes: Other takes the 40 as its height, and the
    // slider's 60 no longer reaches the volume.
    binding->BindToTargetChild(ui.root, "Other", "Height");
    World::Frame(0.1f);
    EXPECT_EQ(other.GetHeight(), 40);
    ui.slider.SetWidth(60);
    EXPECT_EQ(ui.volume.value, 40);
    binding->Unbind();
    ui.volume.value = 70;
    World::Frame(0.1f);
    EXPECT_EQ(other.GetHeight(), 40);
    EXPECT_THROW(binding->BindTo(&other, "Loudness", ui.setter(), ui.getter()), std::invalid_argument);
}

TEST(UIValueBindingTest, EndsWithItsElement)
{
    const Bound ui;
    // Held weakly, so the test can see the binding outlive the block below and end once the slider
    // is destroyed.
    std::weak_ptr<UIValueBinding> kept;
    {
        const auto binding = std::make_shared<UiValueBinding<float>>();
        binding->BindTo(&ui.slider, "Width", ui.setter(), ui.getter());
        kept = binding;
    }
    ui.volume.value = 30;
    World::Frame(0.1f);
    EXPECT_EQ(ui.slider.GetWidth(), 30);
    const LogCapture log;
    World::DestroyImmediate(&ui.slider.GetSceneObject());
    World::Frame(0.1f);
    EXPECT_TRUE(kept.expired());
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

TEST(UIValueBindingTest, AValueReadsAndWritesAProperty)
{
    const Bound ui;
    UIValue<int> width;
    EXPECT_THROW(width.GetValue(), UIValueTarget::NotBoundException);
    width.BindTo(&ui.slider, "Width");
    // Using the value as a number reads the property, so this writes back 20 + 5 = 25.
    width.SetValue(width + 5);
    EXPECT_EQ(ui.slider.GetWidth(), 25);
    width.BindTo(nullptr, "Height");
    EXPECT_EQ(width, 25);
}
