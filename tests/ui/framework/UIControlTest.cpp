/*
 * Touches keys on a simulated screen and checks what follows: their states, the replacement of
 * their content, and the calls that reach bindings and dispatchers. A frame runs between building
 * the tree and the first touch, so that the keys have been laid out where the touches go. Two keys
 * in one panel stand 200 apart, and a touch is aimed at the second by adding that offset to the
 * middle.
 */
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/controls/UIControlBinding.h"
#include "ui/framework/controls/UIControlEventDispatcher.h"

namespace
{

/// Writes down what dispatchers hand on.
class Reader final : public Component, public IUIEventDispatchProvider, public IUIEventDispatcher
{
    REFLECTED_OBJECT(Reader)

public:
    // It is provider and dispatcher in one, so registering it is enough to have events written
    // into its text.
    std::vector<IUIEventDispatcher*> EventDispatchers() override { return {this}; }
    void OnEvent(UIControl& control, std::string_view eventName, std::string_view id) override
    {
        text += fmt::format("{} {} {},", control.GetName(), eventName, id);
    }
    std::string text;
};
DESCRIBE(Reader, Component){};

} // namespace

TEST(UIControlTest, TheLastOneTouchedInAPanelHasTheFocus)
{
    using enum UIControl::StateType;
    const TouchScreen ui;
    auto& first = ui.Add<Key>(ui.desk, {100, 40});
    auto& second = ui.Add<Key>(ui.desk, {100, 40}, {200, 0});
    World::Frame(0.1f);
    ui.Press(ui.middle);
    EXPECT_EQ(first.GetState(), Pressed);
    ui.Lift(ui.middle);
    EXPECT_EQ(first.GetState(), Focus);
    // The key that has the focus is switched off, and must still lose it when the other one is
    // touched.
    first.GetSceneObject().SetActive(false);
    ui.Tap(ui.middle + Vector2{200, 0});
    EXPECT_EQ(first.GetState(), Normal);
    EXPECT_EQ(second.GetState(), Focus);
}

TEST(UIControlTest, ReplacesItsContent)
{
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40});
    // The reference turns empty once the object is destroyed, which is how the test sees that the
    // old content is gone.
    const Ref<SceneObject> old = &UIElement::Create<UIDecorator>(&key).GetSceneObject();
    auto& content = UIElement::Create<UIDecorator>();
    content.GetTransform().SetLocalScale({1, 1, 0.5f});
    key.AddChild(&content);
    World::Frame(0.1f);
    EXPECT_FALSE(old); // Its pictures go with it.
    EXPECT_EQ(key.GetChild(), &content);
    EXPECT_EQ(content.GetRenderSize(), (Size{100, 40}));
}

TEST(UIControlTest, ABindingIsForOneControlAtATime)
{
    using enum UIRoot::TouchEvent;
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40});
    auto& other = ui.Add<Key>(ui.desk, {100, 40}, {200, 0});
    other.SetName("Other");
    World::Frame(0.1f);
    int releases = 0;
    const UIRoot::TouchEventHandler count = Bind([&](Vector2) { ++releases; });
    {
        UIControlBinding binding;
        binding.Bind(&key, Drag, count);
        EXPECT_THROW(binding.BindToChild(&ui.desk, "Other", Release, count), std::invalid_argument);
        // Drag was the only event bound, so this frees the binding for another control. Before it,
        // binding to the other one throws.
        binding.Unbind(Drag);
        binding.BindToChild(&ui.desk, "Other", Release, count);
        // A name that isn't found neither throws nor disturbs what is bound already: the tap on
        // the other key still counts once.
        binding.BindToChild(&ui.desk, "Nobody", Release, count);
        ui.Tap(ui.middle);
        EXPECT_EQ(releases, 0);
        ui.Tap(ui.middle + Vector2{200, 0});
        EXPECT_EQ(releases, 1);
    }
    // The binding went out of scope, and took its handler off the key that lives on.
    ui.Tap(ui.middle + Vector2{200, 0});
    EXPECT_EQ(releases, 1);
}

TEST(UIControlTest, ADispatcherHandsTouchesOnByName)
{
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40});
    key.SetName("Buy");
    auto& dispatcher = key.GetSceneObject().AddComponent<UIControlEventDispatcher>();
    dispatcher.ID = "shop";
    auto& reader = SceneObject::Create("Reader").AddComponent<Reader>();
    dispatcher.RegisterEventDispatchProvider(reader);
    // Registered twice, the reader must still be told only once of each event.
    dispatcher.RegisterEventDispatchProvider(reader);
    World::Frame(0.1f);
    ui.Tap(ui.middle);
    EXPECT_EQ(reader.text, "Buy OnClick shop,Buy OnDrag shop,Buy OnRelease shop,");
    // The dispatcher isn't told to forget its reader. It has to notice by itself at the next
    // touch, without logging an error.
    World::DestroyImmediate(&reader.GetSceneObject());
    const LogCapture log;
    ui.Tap(ui.middle);
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}
