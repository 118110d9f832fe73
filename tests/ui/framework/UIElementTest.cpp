/*
 * Checks how elements keep their settings, are laid out, form a tree and become visible, mostly by
 * changing something, running a frame and reading the result. A probe with a content size of its
 * own stands for any element and counts how often it is measured, arranged and built. Some tests
 * measure and arrange by hand instead, to choose the space that is offered. Elements made without
 * a parent belong to no root until they are added to something.
 */
#include "engine/World.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/ui/framework/Probe.h"

using enum UIElement::VisibilityType;

namespace
{

// Throws in both steps of the layout that it overrides, so that one test can see either failure in
// the log.
class Broken final : public UIElement
{
    REFLECTED_OBJECT(Broken)

    Size MeasureOverride(Size /*available*/) override { throw std::runtime_error("measured"); }
    void RenderOverride() override { throw std::runtime_error("rendered"); }
};
DESCRIBE(Broken, UIElement){};

} // namespace

// ---- Settings

TEST(UIElementTest, RaisesAPropertyOnlyWhenItsValueChanges)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>(ui.root);
    std::vector<UIProperty> raised;
    // Each handler keeps its own copy of the property, while all write to the same list. The list
    // therefore shows the order of the events across properties.
    for (const UIProperty property : {UIProperty::Width, UIProperty::Offset, UIProperty::OffsetX, UIProperty::OffsetXY, UIProperty::Margin})
        UIElement::PropertyChanged->Add(int(property), Bind([&raised, property](UIElement&) { raised.push_back(property); }));

    probe.SetWidth(5);
    probe.SetWidth(5);
    probe.SetOffset({1, 2});
    probe.SetOffset({1.000001f, 2}); // As computed positions may differ.
    probe.SetOffsetXY({3, 0});
    // x is 3 already from the call before, so OffsetX is listened for but isn't among what is
    // expected.
    probe.SetOffsetX(3);
    probe.SetMargin({1, 2, 3, 4});
    probe.SetMargin({1, 2, 3, 4});
    EXPECT_EQ(raised, (std::vector{UIProperty::Width, UIProperty::Offset, UIProperty::OffsetXY, UIProperty::Margin}));
    EXPECT_EQ(reflect::GetMember(probe.GetType(), &probe, "Width").As<float>(), 5);
}

TEST(UIElementTest, KeepsZIndexAndItsFlagInOneNumber)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>(ui.root);
    for (const bool excluded : {true, false}) {
        // The outermost values are those of a signed number of 31 bits, which leaves one bit of 32
        // for the flag. Negative ones show that the sign survives the packing.
        for (const int z : {-5, 0, 7, -(1 << 30), (1 << 30) - 1}) {
            // The flag changes while the z-index of the round before is still set, and the new
            // index then has to leave the flag alone.
            probe.SetExcludedFromModalZ(excluded);
            probe.SetZIndex(z);
            EXPECT_EQ(probe.GetZIndex(), z);
            EXPECT_EQ(probe.IsExcludedFromModalZ(), excluded);
        }
    }
}

TEST(UIElementTest, ACopyHasTheSettingsOfItsTemplate)
{
    const Interface ui;
    SceneObject& original = SceneObject::CreateTemplate("Badge");
    auto& decorator = original.AddComponent<UIDecorator>();
    decorator.SetPadding({1, 2, 3, 4});
    decorator.SetPivot({0, 1});
    auto& probe = SceneObject::CreateTemplate("Text").AddComponent<Probe>();
    // The probe hangs below the decorator in the template, so a copy has to find its own child and
    // must not point back to this one.
    probe.GetTransform().SetParent(&original.GetTransform());
    probe.content = {30, 40};
    probe.SetMaxWidth(20);
    auto& copy = World::Instantiate(decorator, &ui.root->GetTransform());
    World::Frame(0.1f);
    EXPECT_EQ(copy.GetPadding(), (RectOffset{1, 2, 3, 4}));
    EXPECT_EQ(copy.GetPivot(), (Vector2{0, 1}));
    // The content is 30 wide, but the maximum width of the template holds in the copy too.
    EXPECT_EQ(copy.GetDesiredSize(), (Size{20, 40}));
    EXPECT_EQ(copy.GetRoot(), ui.root);
    EXPECT_EQ(copy.GetChild()->GetParent(), &copy);
}

// ---- Layout

TEST(UIElementTest, IsPlacedInItsParent)
{
    struct Case {
        const char* name;
        // A width of NAN means that none is set: the probe takes that of its content, or the space
        // left if it is stretched.
        UIElement::HorizontalAlignmentType alignment;
        float width, content;
        RectOffset margin;
        float wantedOffset, wantedWidth;
    };
    using enum UIElement::HorizontalAlignmentType;
    // The root is 1136 wide.
    for (const Case& each :
         {Case{"left", Left, NAN, 100, {10, 6, 0, 0}, 10, 100}, Case{"right", Right, NAN, 100, {10, 6, 0, 0}, 1030, 100},
          Case{"centre", Center, 300, 100, {}, 418, 300}, Case{"stretched", Stretch, NAN, 100, {10, 6, 0, 0}, 10, 1120},
          Case{"stretched with a width", Stretch, 136, 0, {}, 500, 136}, Case{"too wide", Stretch, 2000, 0, {}, 0, 2000}}) {
        // At the right 1136 - 100 - 6 = 1030 is left, and stretched 1136 - 16 = 1120. A set width
        // wins over stretching and is centred: (1136 - 136) / 2 = 500. What is wider than the root
        // starts at 0 instead of sticking out at both sides.
        SCOPED_TRACE(each.name);
        const Interface ui;
        auto& probe = UIElement::Create<Probe>(ui.root);
        probe.content = {each.content, 20};
        probe.SetHorizontalAlignment(each.alignment);
        probe.SetWidth(each.width);
        probe.SetMargin(each.margin);
        World::Frame(0.1f);
        EXPECT_FLOAT_EQ(probe.GetRenderOffset().x, each.wantedOffset);
        EXPECT_FLOAT_EQ(probe.GetRenderSize().width, each.wantedWidth);
        // Transforms count from the middle of the parent, 568, to the middle of the element. At
        // the left that is 10 + 50 - 568 = -508.
        const float middle = each.wantedOffset + each.wantedWidth / 2 - 568;
        EXPECT_FLOAT_EQ(probe.GetTransform().GetLocalPosition().x, middle);
    }
}

TEST(UIElementTest, MeasuresInUnitsOfTheScreen)
{
    const Interface ui(1920, 1080); // HD: two units to each of the layout.
    auto& probe = UIElement::Create<Probe>();
    probe.SetWidth(100);
    probe.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Center);
    probe.SetMargin({10, 10, 0, 0});
    probe.Measure({300, 300});
    // Width and margins are doubled together: (100 + 10 + 10) * 2. The space offered and the
    // results are in units of the screen already.
    EXPECT_EQ(probe.GetDesiredSize().width, 240);
    probe.Arrange({0, 0, 300, 300});
    EXPECT_EQ(probe.GetRenderSize().width, 200);
    // Centred in the space that was given: (300 - 200) / 2.
    EXPECT_EQ(probe.GetRenderOffset().x, 50);

    // The third number counts from the first, 1.5 + 4 = 5.5, so the desired width is (100 + 1.5 +
    // 5.5) * 2 = 214. The whole-numbered margin set before no longer counts in this mode.
    probe.SetMarginFloat({1.5f, 0, 4, 0}); // Left 1.5, right 5.5.
    probe.SetMarginMode(UIElement::MarginModeType::FloatingPoint);
    probe.Measure({300, 300});
    EXPECT_EQ(probe.GetDesiredSize().width, 214);
}

TEST(UIElementTest, OverflowsWhenItsContentIsLargerThanAllowed)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>();
    probe.content = {80, 20};
    probe.SetMaxWidth(50);
    probe.Measure({1000, 1000});
    // The desired size respects the maximum, so the parent never learns that the content needs
    // more.
    EXPECT_EQ(probe.GetDesiredSize(), (Size{50, 20}));
    probe.Arrange({0, 0, 40, 20});
    // Given 40, the probe still draws its content at the full 80, and from the start of its space
    // rather than centred at -20.
    EXPECT_EQ(probe.GetRenderSize().width, 80);
    EXPECT_EQ(probe.GetRenderOffset().x, 0);
}

TEST(UIElementTest, DoesOnlyWhatChanged)
{
    const Interface ui;
    auto& outer = UIElement::Create<UIDecorator>(ui.root);
    auto& probe = UIElement::Create<Probe>(&outer);
    // Sets the counters back before the frame, so that they hold only what this one frame did.
    const auto countFrame = [&] {
        probe.measured = probe.arranged = probe.built = 0;
        World::Frame(0.1f);
        return std::array{probe.measured, probe.arranged, probe.built};
    };
    World::Frame(0.1f);
    EXPECT_EQ(countFrame(), (std::array{0, 0, 0}));
    probe.SetWidth(30);
    EXPECT_EQ(countFrame(), (std::array{1, 1, 1}));
    // Turning changes just the transform. Angles run clockwise and Euler angles the other way, so
    // 20 becomes 340.
    probe.SetAngle(20);
    EXPECT_EQ(countFrame(), (std::array{0, 0, 0}));
    EXPECT_NEAR(probe.GetTransform().GetLocalRotation().GetEuler().z, 340, 0.001f);
    probe.SetSkew({4, 0});
    // A skew moves vertices within the same space, so the mesh is built anew without any layout.
    EXPECT_EQ(countFrame(), (std::array{0, 0, 1}));

    // Its place counts from the middle of what surrounds it.
    outer.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    probe.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    World::Frame(0.1f);
    // Only the outer one changes its width, yet the probe has to move: its middle is 15 from the
    // left edge, and 15 - 130 / 2 = -50.
    outer.SetWidth(130);
    World::Frame(0.1f);
    EXPECT_EQ(probe.GetTransform().GetLocalPosition().x, -50);
}

TEST(UIElementTest, OneThatThrowsCostsOnlyItself)
{
    const Interface ui;
    const LogCapture log;
    auto& panel = UIElement::Create<UIDecorator>(ui.root);
    panel.GetSceneObject().SetName("Panel");
    UIElement::Create<Broken>(&panel).GetSceneObject().SetName("Broken");
    World::Frame(0.1f);
    // The panel round the broken child is laid out in full, so the exception didn't end the pass
    // for the others.
    EXPECT_EQ(panel.GetRenderSize().width, 1136);
    EXPECT_TRUE(log.Has("measured") && log.Has("rendered"));
    const std::size_t logged = log.lines.size();
    World::Frame(0.1f);
    // An element that failed isn't tried again in every frame, or the log would fill up.
    EXPECT_EQ(log.lines.size(), logged);
}

TEST(UIElementTest, IsTurnedScaledAndSheared)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>(ui.root);
    probe.SetRotation({0, 0, 30});
    probe.SetAngle(15);
    // Rotation and angle add up: 30 + 15 clockwise is 360 - 45.
    EXPECT_NEAR(probe.GetTransform().GetLocalRotation().GetEuler().z, 315, 0.001f);
    // Depth shrinks along with the picture but doesn't grow with it: a scale of 2 leaves z at 1,
    // while 0.5 brings it to 0.5.
    for (const auto& [scale, z] : {std::pair(Vector2{2, 0.5f}, 1.f), std::pair(Vector2{0.5f, 0.25f}, 0.5f)}) {
        probe.SetScale(scale);
        EXPECT_EQ(probe.GetTransform().GetLocalScale(), (Vector3{scale.x, scale.y, z}));
    }
    // With the pivot in the corner, distances count from there and the first vertex stays where it
    // is.
    probe.SetPivot({});
    probe.SetWidth(100);
    probe.SetHeight(50);
    World::Frame(0.1f);
    std::array vertices{Vector3{0, 0, 0}, Vector3{100, 50, 1}};
    probe.SkewVertices({10, 20}, vertices);
    EXPECT_EQ(vertices[0], Vector3::zero);
    // Each axis moves by its skew times the share of the other side: x by 10 * 50 / 50 to the
    // right, y by 20 * 100 / 100 downwards. The depth is kept.
    EXPECT_EQ(vertices[1], (Vector3{110, 30, 1}));
}

// ---- The tree

TEST(UIElementTest, BelongsToTheNearestElementAndItsRoot)
{
    const Interface ui;
    auto& outer = UIElement::Create<UIDecorator>(ui.root);
    // An object without an element may lie between two elements, so the parent has to be searched
    // for upwards.
    SceneObject& between = SceneObject::Create("No element", &outer.GetTransform());
    auto& probe = SceneObject::Create("Probe", &between.GetTransform()).AddComponent<Probe>();
    EXPECT_EQ(probe.GetParent(), &outer);
    EXPECT_EQ(probe.GetRoot(), ui.root);

    auto& inner = UIElement::Create<UIRoot>(&outer);
    // A root inside another tree starts a tree of its own, unless it passes through. Then it is an
    // element like others and takes over the root above it.
    EXPECT_EQ(inner.GetParent(), nullptr);
    EXPECT_EQ(inner.GetRoot(), &inner);
    inner.SetPassthrough(true);
    inner.RefreshParentChildRelationships();
    EXPECT_EQ(inner.GetParent(), &outer);
    EXPECT_EQ(inner.GetRoot(), ui.root);
}

TEST(UIElementTest, WaitsInTheQueueOfItsNewRoot)
{
    const Interface ui;
    auto& other = UIElement::Create<UIRoot>();
    auto& probe = UIElement::Create<Probe>(ui.root);
    World::Frame(0.1f);
    // The change is still waiting with the old root when the probe moves and that root is
    // destroyed. It must come along, or the new width would never be laid out.
    probe.SetWidth(20);
    other.AddChild(&probe);
    World::DestroyImmediate(&ui.root->GetSceneObject());
    EXPECT_EQ(probe.GetRoot(), &other);
    World::Frame(0.1f);
    EXPECT_EQ(probe.GetRenderSize().width, 20);
    probe.SetWidth(30);
    // Destroyed while its change is waiting, the probe must not be touched by the next frame.
    World::DestroyImmediate(&probe.GetSceneObject());
    World::Frame(0.1f);
    EXPECT_EQ(other.GetDesiredSize().width, 1136);
}

TEST(UIElementTest, LeavesWithoutBecomingActive)
{
    const Interface ui;
    auto& outer = UIElement::Create<UIDecorator>(ui.root);
    auto& probe = UIElement::Create<Probe>(&outer);
    outer.GetSceneObject().SetActive(false);
    outer.RemoveChild(&probe);
    // It was inactive only because of its parent. Without one it would wake up, so it is switched
    // off itself as it leaves.
    EXPECT_FALSE(probe.GetSceneObject().IsActiveSelf());
    EXPECT_EQ(probe.GetParent(), nullptr);
    EXPECT_EQ(probe.GetRoot(), nullptr);
    EXPECT_EQ(outer.GetChild(), nullptr);
}

TEST(UIElementTest, IsDrawnWhileAllAboveItAreVisible)
{
    const Interface ui;
    auto& outer = UIElement::Create<UIDecorator>(ui.root);
    auto& probe = UIElement::Create<Probe>(&outer);
    const MeshRenderer& renderer = UIManager::ObtainMeshRenderer(probe);
    // From one pair to the next only one of the two elements changes, so each step shows whether
    // that change alone reaches the renderer.
    for (const auto& [outerState, state] : {std::pair(Visible, Visible), std::pair(Hidden, Visible), std::pair(Collapsed, Visible),
                                            std::pair(Collapsed, Hidden), std::pair(Visible, Hidden), std::pair(Visible, Visible)}) {
        outer.SetVisibility(outerState);
        probe.SetVisibility(state);
        EXPECT_EQ(renderer.IsEnabled(), outerState == Visible && state == Visible);
    }

    auto& hidden = UIElement::Create<UIDecorator>();
    hidden.SetVisibility(Hidden);
    hidden.AddChild(&probe);
    EXPECT_FALSE(renderer.IsEnabled());
    // Coming from a hidden parent, the probe must take on the state of the new one, though its own
    // visibility never changed.
    hidden.RemoveChild(&probe);
    outer.AddChild(&probe);
    EXPECT_TRUE(renderer.IsEnabled());

    for (const UIElement::VisibilityType state : {Hidden, Visible}) {
        probe.GetSceneObject().SetActive(false);
        outer.GetSceneObject().SetActive(false);
        outer.GetSceneObject().SetActive(true); // It only lists active children now, so that the probe hears nothing.
        ASSERT_FALSE(outer.GetChild());
        outer.SetVisibility(state);
        // The parent was changed while it didn't know this child, so the child has to ask for the
        // state above it when it wakes up.
        probe.GetSceneObject().SetActive(true);
        EXPECT_EQ(renderer.IsEnabled(), state == Visible);
    }
}

TEST(UIElementTest, TakesNoSpaceWhileCollapsed)
{
    const Interface ui;
    auto& outer = UIElement::Create<UIDecorator>(ui.root);
    auto& probe = UIElement::Create<Probe>(&outer);
    probe.content = {100, 50};
    World::Frame(0.1f);
    EXPECT_EQ(outer.GetDesiredSize(), (Size{100, 50}));
    // Hidden keeps its space and is merely not drawn; collapsed gives it up, and gets it back when
    // visible.
    for (const auto& [state, wanted] :
         {std::pair(Hidden, Size{100, 50}), std::pair(Collapsed, Size{}), std::pair(Visible, Size{100, 50})}) {
        probe.SetVisibility(state);
        World::Frame(0.1f);
        EXPECT_EQ(outer.GetDesiredSize(), wanted);
    }
}

TEST(UIElementTest, ComesBackWhereItsSpaceIsByThen)
{
    const Interface ui;
    auto& probe = UIElement::Create<Probe>();
    const auto layOut = [&](float x) {
        probe.Measure({100, 100});
        probe.Arrange({x, 0, 100, 100});
    };
    layOut(0);
    probe.SetVisibility(Collapsed);
    // The space moves while the probe is collapsed. The same space is then offered again, and the
    // probe must not take it for the one it is already placed in.
    layOut(50);
    probe.SetVisibility(Visible);
    layOut(50);
    EXPECT_EQ(probe.GetRenderOffset().x, 50);
}

// ---- Small ones beside it

TEST(UIElementTest, ADecoratorKeepsOneChild)
{
    const Interface ui;
    auto& decorator = UIElement::Create<UIDecorator>(ui.root);
    const Ref<Probe> first = &UIElement::Create<Probe>();
    first->GetTransform().SetLocalScale({2, 2, 2});
    decorator.AddChild(first);
    // Adding an element leaves the scale it was given alone.
    EXPECT_EQ(first->GetTransform().GetLocalScale(), (Vector3{2, 2, 2}));
    auto& second = UIElement::Create<Probe>(&decorator);
    World::Frame(0.1f);
    // The decorator destroys the child it had when another one is created in it. The reference
    // shows that by turning empty.
    EXPECT_FALSE(first);
    EXPECT_EQ(decorator.GetChild(), &second);
}
