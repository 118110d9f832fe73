/*
 * Checks components that scale, turn and shift elements or models, and the data that hands out
 * elements in turn. The tests set a component up, let frames of 0.1 s pass and read the scale,
 * place or rotation that comes out, often over several rounds, so that a result worked out from an
 * earlier result would show. The shared camera depends on the order of calls: scalers are counted
 * by being switched on and off while it's managed.
 */
#include "ui/framework/motion/UIMotions.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/element/UIElementData.h"
#include "ui/framework/motion/UI3DScaler.h"
#include "ui/framework/motion/UIScaler.h"

TEST(UIScalerTest, ScalesInAndOut)
{
    for (const bool hasElement : {true, false}) {
        SCOPED_TRACE(hasElement);
        const Interface ui;
        SceneObject& dialog = SceneObject::Create("Dialog", &ui.root->GetTransform());
        auto* element = hasElement ? &dialog.AddComponent<UIDecorator>() : nullptr;
        Transform& child = SceneObject::Create("Child", &dialog.GetTransform()).GetTransform();
        child.SetLocalScale({2, 2, 2});
        auto& scaler = dialog.AddComponent<UIScaler>();
        // With an element on its object the scaler scales that element; without one it scales the
        // children, times the scale they had. The child began at 2, so 1.4 there reads as 0.7.
        const auto getScale = [&] { return element ? element->GetScale().x : child.GetLocalScale().x / 2; };

        int completed = 0;
        for (int i = 0; i < 3; ++i) {
            scaler.OnComplete(Bind([&] { ++completed; }));
            scaler.BeginScaleIn(0.3f, 0.1f);
            EXPECT_FALSE(scaler.IsScalingOut());
            World::Frame(0.1f);
            EXPECT_NEAR(getScale(), 0.7f, 1e-5f);
            World::Frame(0.2f);
            EXPECT_GT(getScale(), 1);
            World::Frame(0.2f);
            World::Frame(0.2f);
            EXPECT_NEAR(getScale(), 1, 1e-5f);
            scaler.BeginScaleOut(0, 0);
            World::Frame(0.1f);
            EXPECT_TRUE(scaler.IsScalingOut());
            EXPECT_NEAR(getScale(), 0.7f, 1e-5f);
        }
        // Scaling in and scaling out each complete once a round: 3 × 2 = 6. Handlers that piled up
        // would give 2 + 4 + 6 = 12.
        EXPECT_EQ(completed, 6);
        // The -1 isn't reached: the scale stops at 0.0001, just above zero.
        scaler.BeginScale(EasingFunctions::EaseType::Linear, 1, -1, 0, 0);
        World::Frame(0.1f);
        EXPECT_NEAR(getScale(), 0.0001f, 1e-6f);
    }
}

TEST(UI3DScalerTest, ScalesFromWhatOthersSet)
{
    const Interface ui(2272, 1280); // HD
    auto& panel = UIElement::Create<UIDecorator>(ui.root);
    SceneObject& model = SceneObject::Create("Model", &panel.GetTransform());
    model.GetTransform().SetLocalPosition({10, 20, 30});
    auto& renderer = SceneObject::Create("Part", &model.GetTransform()).AddComponent<MeshRenderer>();
    auto& scaler = model.AddComponent<UI3DScaler>();
    scaler.constantUpdate = true;
    // More frames must not scale what's scaled already: the result is 2 and not 2 × 2 × 2.
    for (int i = 0; i < 3; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(model.GetTransform().GetLocalPosition(), Vector3(20, 40, 30));
    EXPECT_EQ(model.GetTransform().GetLocalScale(), Vector3(2, 2, 2));
    // A place set from outside counts as unscaled, so x and y are doubled again and z stays: (1,
    // 2, 3) becomes (2, 4, 3).
    model.GetTransform().SetLocalPosition({1, 2, 3});
    World::Frame(0.1f);
    EXPECT_EQ(model.GetTransform().GetLocalPosition(), Vector3(2, 4, 3));

    panel.SetVisibility(UIElement::VisibilityType::Hidden);
    World::Frame(0.1f);
    EXPECT_FALSE(renderer.IsEnabled());
    panel.SetVisibility(UIElement::VisibilityType::Visible);
    World::Frame(0.1f);
    EXPECT_TRUE(renderer.IsEnabled());
}

TEST(UI3DScalerTest, FitsIntoThePanelOnceThatHasItsSize)
{
    const Interface ui;
    auto& panel = UIElement::Create<UIDecorator>(ui.root);
    panel.SetWidth(250);
    SceneObject& model = SceneObject::Create("Model", &panel.GetTransform());
    model.AddComponent<UI3DScaler>().useParentRenderSize = true;
    // The panel gets its size from the layout of a frame, so the scale of 0.25 for its width of
    // 250 can be right only afterwards.
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_EQ(model.GetTransform().GetLocalScale(), Vector3::one * 0.25f);
}

TEST(UI3DScalerTest, SharesACamera)
{
    const Interface ui;
    auto& camera = SceneObject::Create("Camera 3D").AddComponent<Camera>();
    // This one was off before the camera was managed, and must not be counted: the two scalers
    // below hold the camera, and it goes off with the second.
    SceneObject::Create("Before").AddComponent<UI3DScaler>().SetEnabled(false);
    UI3DScaler::ManageCamera(true, "Camera 3D");
    EXPECT_FALSE(camera.IsEnabled());
    auto& first = SceneObject::Create("First").AddComponent<UI3DScaler>();
    auto& second = SceneObject::Create("Second").AddComponent<UI3DScaler>();
    first.SetEnabled(false);
    EXPECT_TRUE(camera.IsEnabled());
    second.SetEnabled(false);
    EXPECT_FALSE(camera.IsEnabled());
    UI3DScaler::ManageCamera(false, "");
    first.SetEnabled(true);
    EXPECT_FALSE(camera.IsEnabled());
}

TEST(UIMotionsTest, MoveTheirElements)
{
    const Interface ui;
    auto& element = UIElement::Create<UIDecorator>(ui.root);
    auto& rotation = element.GetSceneObject().AddComponent<UIRotate3D>();
    rotation.speedY = 1;
    rotation.spinType = UIRotate3D::SpinType::Continuous;
    auto& tremble = element.GetSceneObject().AddComponent<UIRandomOffset>();
    tremble.randomMinX = 2;
    tremble.randomMaxX = 3;
    tremble.randomMul = 10;
    SceneObject& wide = SceneObject::Create("Wide");
    wide.GetTransform().SetLocalScale({2, 1, 1});
    SceneObject& model = SceneObject::Create("Model", &wide.GetTransform());
    model.GetTransform().SetLocalScale({1, 1, 3});
    // The parent doubles x, so z goes from 3 to 2 to be as large as x in the world: 2 × 1 = 1 × 2.
    model.AddComponent<UI3DUniformScaler>();
    std::set<float> places;
    for (int i = 0; i < 10; ++i) {
        World::Frame(0.1f);
        const Vector2 offset = element.GetOffset();
        EXPECT_TRUE(offset.x >= 20 && offset.x <= 30 && offset.y >= 0 && offset.y <= 10) << offset.x << " " << offset.y;
        places.insert(offset.x);
    }
    EXPECT_GT(places.size(), 8u);
    EXPECT_NEAR(element.GetRotation().y, 20, 0.001f);
    EXPECT_EQ(model.GetTransform().GetLocalScale(), Vector3(1, 1, 2));
}

TEST(UIElementDataTest, HandsOutElementsOneAfterTheOther)
{
    const Interface ui;
    Zub::UIElementData::Elements elements;
    for (const char* name : {"A", "B", "C"}) {
        elements.push_back(&UIElement::Create<UIDecorator>(ui.root));
        elements.back()->SetName(name);
    }
    // Takes the data by value, because RequestElements moves it on and each run must begin anew.
    const auto run = [&](Zub::UIElementData data) {
        std::string steps;
        for (int i = 0; i < 10; ++i) {
            Zub::UIElementData::Elements requested;
            steps += std::to_string(static_cast<int>(data.RequestElements(0.2f, requested)));
            for (const Ref<UIElement>& element : requested)
                steps += element->GetName();
            steps += " ";
        }
        return steps;
    };
    // All come in the first call, then one by one, and at last the last one again. With 0.2 s a
    // call, B comes three calls after A, at 0.6, the first past 0.45, and C five calls after A, at
    // 1.0, the first past 0.9.
    EXPECT_EQ(run({elements, 0.45f}), "0ABC 1A 1 1 1B 1 1C 2C 2 2 ");
    EXPECT_EQ(run({elements, 0}), "0ABC 1ABC 2ABC 2 2 2 2 2 2 2 ");
    EXPECT_EQ(run({{}, 1}), "0 2 2 2 2 2 2 2 2 2 ");
    EXPECT_EQ(Zub::UIElementData(elements, 0.5f).ToString(), "Phase :Invalid\nElement:A\nElement:B\nElement:C\nDelay:0.5");
}
