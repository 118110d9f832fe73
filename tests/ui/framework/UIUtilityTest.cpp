/*
 * Checks the helpers that scale layout units, measure where an element lies and find the element
 * under a point. Elements are placed around the middle of the test screen, and the expected
 * numbers follow from the sizes and offsets they are given.
 */
#include "ui/framework/view/UIUtility.h"

#include "tests/ui/framework/TouchScreen.h"

TEST(UIUtilityTest, ScalesLayoutUnits)
{
    for (const int scalar : {1, 2}) {
        // A height of 640 gives the factor 1 and 1080 gives 2, so 7 becomes 14 on the larger
        // screen.
        const Interface ui(1920, scalar == 2 ? 1080 : 640);
        EXPECT_EQ(UIUtility::AdjustForDefinition(7), 7 * scalar);
        EXPECT_EQ(UIUtility::AdjustForDefinition(0.25f), 0.25f * scalar);
        EXPECT_EQ(UIUtility::AdjustForDefinition(Size{3, 4}), (Size{3.f * scalar, 4.f * scalar}));
        EXPECT_EQ(UIUtility::AdjustForDefinition(RectOffset{3, 5, 0, 1}), (RectOffset{3 * scalar, 5 * scalar, 0, scalar}));
    }
}

TEST(UIUtilityTest, TellsWhereAnElementIs)
{
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40}, {60, 10});
    auto& other = ui.Add<Key>(ui.desk, {100, 40}, {0, 30});
    // Moving the pivot must not move the element, so the expected place is the same for both
    // pivots. Only the untransformed rectangle depends on it: it starts at (-50, -20) for the
    // centred pivot and at (0, -40) for the other.
    for (const Vector2 pivot : {Vector2{0.5f, 0.5f}, Vector2{0, 1}}) {
        key.SetPivot(pivot);
        World::Frame(0.1f);
        const Rect place = UIUtility::CalculateRenderRect(key, true);
        EXPECT_TRUE(IsNear(place.GetMinimum(), Vector2{568 + 60 - 50, 320 + 10 - 20}));
        EXPECT_EQ(place.GetSize(), (Vector2{100, 40}));
        EXPECT_TRUE(IsNear(UIUtility::Offset(&key, &other), Vector2{60, -20}));
        EXPECT_NEAR(UIUtility::CalculateRenderRect(key, false).height, -40, 0.001f);
        EXPECT_NEAR(UIUtility::CalculateRenderRect2(key, false).height, 40, 0.001f);
        EXPECT_EQ(UIUtility::CalculateRenderRectNoTransform(key), (Rect{-100 * pivot.x, -40 * pivot.y, 100, -40}));
    }
    EXPECT_EQ(UIUtility::Offset(&key, nullptr), Vector2::zero);
}

TEST(UIUtilityTest, FindsWhatIsTouched)
{
    const TouchScreen ui;
    auto& below = ui.Add<Key>(ui.desk, {100, 40});
    auto& above = ui.Add<Key>(ui.desk, {100, 40});
    below.GetSceneObject().SetLayer(3);
    World::Frame(0.1f);
    EXPECT_EQ(UIUtility::GetVisibleUIAtScreenPoint(), nullptr);
    ui.Press(ui.middle);
    EXPECT_EQ(UIUtility::GetVisibleUIAtScreenPoint(), &above);
    ui.root->SetLayer(3); // Planes count on the layers of roots.
    EXPECT_EQ(UIUtility::GetVisibleUIAtScreenPoint(3), &above);
    EXPECT_EQ(UIUtility::GetVisibleUIAtScreenPoint(4), nullptr);
    // Neither Part nor Deep is an element, so the search has to climb two levels.
    const SceneObject& deep = SceneObject::Create("Deep", &SceneObject::Create("Part", &above.GetTransform()).GetTransform());
    EXPECT_EQ(UIUtility::FindParentElement(&deep), &above);
}

TEST(UIUtilityTest, FindsWhatIsDrawnInFront)
{
    const TouchScreen ui;
    auto& below = ui.Add<Key>(ui.desk, {100, 40});
    auto& above = ui.Add<Key>(ui.desk, {100, 40}, {50, 0});
    auto& invisible = ui.Add<Key>(ui.desk, {100, 40});
    above.SetZIndex(1);
    // This key has the highest index but gets no mesh renderer, so the search must pass over it.
    invisible.SetZIndex(2);
    for (Key* key : {&below, &above})
        UIManager::ObtainMeshRenderer(*key);
    World::Frame(0.1f);
    EXPECT_EQ(ui.root->GetClosestElementFromPoint(ui.middle + Vector2{10, 0}, nullptr), &above);
    // The second argument is the element to look behind. Both keys cover this point: one spans -50
    // to 50 across, the other 0 to 100.
    EXPECT_EQ(ui.root->GetClosestElementFromPoint(ui.middle + Vector2{10, 0}, &above), &below);
    EXPECT_EQ(ui.root->GetClosestElementFromPoint(ui.middle + Vector2{-10, 0}, nullptr), &below);
    EXPECT_EQ(ui.root->GetClosestElementFromPoint(ui.middle + Vector2{0, 100}, nullptr), nullptr);
}
