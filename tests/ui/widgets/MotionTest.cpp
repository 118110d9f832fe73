/*
 * Steps the motion widgets through time by hand and compares positions, alpha and visibility with
 * values worked out beforehand. Each test builds its own WidgetScreen, sets a widget up, lets
 * World::Frame pass the seconds and then reads the result, so the checks depend on the frames run
 * before them. The transition group isn't a component and also needs Update after each frame. The
 * rosette follows the server clock as well, which its test sets before looking.
 */
#include "server/ServerClock.h"
#include "tests/ui/widgets/WidgetScreen.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/shell/MetagameUIManager.h"
#include "ui/widgets/motion/AnimateToTargetAdv.h"
#include "ui/widgets/motion/FloatHUDBase.h"
#include "ui/widgets/motion/Placements.h"
#include "ui/widgets/motion/XUIElementTransitionHelper.h"
#include "ui/widgets/motion/XUIRosette.h"

TEST(XUIElementTransitionHelperTest, SlidesAndTellsWhenItHasArrived)
{
    WidgetScreen ui;
    auto& element = UIElement::Create<UIBorder>(&ui.desk);
    XUIElementTransitionHelper slides;
    std::string heard;
    slides.Add({.uiRoot = &element,
                .orientation = XUIElementTransitionHelper::Orientation::Horizontal,
                .duration = 1,
                .stateOff = {.offset = 100},
                .stateOn = {.delay = 0.5f, .action = Bind([&] { heard += "on "; })}});
    // The frame comes first, so that Update sees the new time. Quarters of a second are exact in
    // binary, so 1.5 seconds make exactly six steps.
    const auto play = [](XUIElementTransitionHelper& group, float seconds) {
        for (; seconds > 0; seconds -= 0.25f) {
            World::Frame(0.25f);
            group.Update();
        }
    };
    const auto go = [&](float seconds) {
        play(slides, seconds);
        return element.GetOffset().x;
    };
    slides.SetOffScreen();
    EXPECT_EQ(element.GetOffset(), (Vector2{100, 0}));
    slides.TransitionOnScreen();
    // The delay of 0.5 and the duration of 1 together.
    EXPECT_FLOAT_EQ(slides.GetDurationOnScreen(), 1.5f);
    EXPECT_EQ(go(0.25f), 100);
    // 0.75 seconds have passed, 0.5 of them in the delay, so a quarter of the way from 100 to 0 is
    // done.
    EXPECT_NEAR(go(0.5f), 75, 0.01f);
    slides.TransitionOffScreen();
    // The way back from 75 to 100 takes the whole duration again, so half a second covers half of
    // the 25 that remain: 75 + 12.5.
    EXPECT_NEAR(go(0.5f), 87.5f, 0.01f) << "It goes back from where it was.";
    slides.TransitionOnScreen();
    EXPECT_EQ(go(1.5f), 0);
    EXPECT_EQ(heard, "") << "It hasn't been drawn there yet.";
    go(1);
    EXPECT_EQ(heard, "on ");
    EXPECT_FALSE(slides.GetTransitionIsActive());

    XUIElementTransitionHelper atOnce;
    atOnce.Add(
        {.uiRoot = &element, .orientation = XUIElementTransitionHelper::Orientation::Vertical, .duration = 0, .stateOff = {.offset = 30}});
    // The slides have come to rest already and aren't updated here, so the wait can't depend on
    // their still moving. It lasts the 1.5 seconds of their way onto the screen, and the next
    // step, with no duration to spend, goes straight to 30.
    atOnce.TransitionOffScreen(slides);
    play(atOnce, 1.5f);
    EXPECT_EQ(element.GetOffset().y, 0) << "It waits for the other group.";
    play(atOnce, 0.25f);
    EXPECT_EQ(element.GetOffset().y, 30);
}

TEST(XUIRosetteTest, ShowsOnItsDaysAndTakesTurns)
{
    WidgetScreen ui;
    auto& rosette = ui.Make<XUIRosette>("Rosette");
    // The day must be a valid one, since the extracted time is dereferenced unchecked. The rosette
    // gets two frames to follow the clock before it is looked at.
    const auto isShownOn = [&](std::string_view day, int hour) {
        ServerClock::SetServerTime(SafeExtractServerTime(day, hour)->Time());
        World::Frame(0.01f);
        World::Frame(0.01f);
        return rosette.uiElementRosette->GetIsVisibleInHierarchy();
    };
    EXPECT_FALSE(isShownOn("2020-12-02", 0));
    rosette.SetVisibility(true);
    EXPECT_TRUE(isShownOn("2020-12-02", 0));
    EXPECT_EQ(MetagameUIManager::Instance()->GetRosetteCyclingSequencedID(), 0);

    // The dates are pairs of begin and end, with the day before the month. 31 February doesn't
    // exist, and its pair must not be bent into one that begins on 28 February, which is checked
    // below.
    rosette.AutoShow({"31/2/2021", "1/3/2021", "1/12/2020", "3/12/2020", "12-01-2021", "13-01-2021"}, false);
    EXPECT_FALSE(isShownOn("2020-11-30", 23));
    EXPECT_TRUE(isShownOn("2020-12-02", 12));
    // The end is exclusive: the pair from 1 to 3 December is over as soon as the 3rd begins.
    EXPECT_FALSE(isShownOn("2020-12-03", 1));
    EXPECT_FALSE(isShownOn("2021-02-28", 12));
    // An odd count drops the whole list, even the first two dates, which alone would cover 2
    // December.
    rosette.AutoShow({"1/12/2020", "3/12/2020", "5/12/2020"}, false);
    EXPECT_FALSE(isShownOn("2020-12-02", 12)) << "Nobody knows which of them is the end.";

    // Half the alpha is gone after 0.2 seconds, so the fade takes about 0.4, and 0.5 seconds are
    // past its end.
    rosette.FadeOut();
    World::Frame(0.2f);
    EXPECT_NEAR(rosette.GetAlpha(), 0.5f, 0.01f);
    World::Frame(0.3f);
    EXPECT_EQ(rosette.GetAlpha(), 0);
    rosette.AutoAnimate(true);
    // Ending the animation restores full alpha, though FadeOut had left it at 0 and no frame has
    // passed since.
    rosette.AutoAnimate(false);
    EXPECT_EQ(rosette.GetAlpha(), 1);
}

TEST(PlacementsTest, KeepTheirPlaces)
{
    WidgetScreen ui;
    const auto makeAt = [](Vector3 position) -> Transform& {
        Transform& transform = SceneObject::Create("Place").GetTransform();
        transform.SetPosition(position);
        return transform;
    };
    auto& between = makeAt({0, 0, 7}).GetSceneObject().AddComponent<AnimateToTarget>();
    between.targetStartElement = &makeAt({10, 0, 1});
    between.targetEndElement = &makeAt({20, 40, 2});
    // This is a share of the way and not a duration: halfway between the targets lie x = 15 and y
    // = 20. The depth stays the object's own 7 instead of becoming 1.5.
    between.time = 0.5f;
    auto& element = TouchScreen::Add<UIBorder>(ui.desk, {50, 50});
    auto& offset = element.GetSceneObject().AddComponent<AnimateUIOffsetInRect>();
    // Half of the desk's width of 1136 gives the expected 568.
    offset.offsetX = 0.5f;
    offset.parentElement = &ui.desk;
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_EQ(between.GetTransform().GetPosition(), (Vector3{15, 20, 7}));
    EXPECT_EQ(element.GetOffset(), (Vector2{568, 0}));
}

TEST(AnimateToTargetAdvTest, ImagesFlyOneAfterAnother)
{
    WidgetScreen ui;
    auto& burst = SceneObject::Create("Burst").AddComponent<AnimateToTargetAdv>();
    for (int i = 0; i < 2; ++i)
        burst.elements.emplace_back(&TouchScreen::Add<UIImage>(ui.desk, {20, 20}));
    burst.targetStartElement = &TouchScreen::Add<UIBorder>(ui.desk, {100, 100}, {-200, 0});
    burst.targetEndElement = &TouchScreen::Add<UIBorder>(ui.desk, {100, 100}, {200, 0});
    burst.targetEndOffsetX = 1;
    burst.delay1 = 0.5f;
    burst.delay2 = 0;
    burst.Setup();
    burst.DoTween(); // They have no places yet.
    // Two short frames let the layout place the elements, after which the flight can find its
    // start and its end.
    World::Frame(0.01f);
    World::Frame(0.01f);
    const UIImage& first = *burst.elements[0];
    const UIImage& second = *burst.elements[1];
    const auto run = [](int frames) {
        for (; frames > 0; --frames)
            World::Frame(0.1f);
    };
    // Measured from the end element's position, its right edge lies at 50, half of its width of
    // 100, and the end offset of 1 leads there.
    const auto getPlace = [&](const UIImage& image) {
        return image.GetTransform().GetPosition().x - burst.targetEndElement->GetTransform().GetPosition().x;
    };
    run(8);
    EXPECT_GT(first.GetVertexColour().a, 0);
    EXPECT_EQ(second.GetVertexColour().a, 0);
    run(13);
    EXPECT_NEAR(getPlace(first), 50, 0.1f) << "At the right edge";
    EXPECT_LT(getPlace(second), 50);
    run(10);
    EXPECT_EQ(second.GetVertexColour().a, 0);
    EXPECT_NEAR(second.GetScale().x, 0, 1e-4f);
}

TEST(FloatHUDBaseTest, FloatsOverItsPlaceInTheWorld)
{
    WidgetScreen ui;
    auto& camera = SceneObject::Create("Game Camera").AddComponent<Camera>();
    auto& marker = SceneObject::Create("Marker").AddComponent<FloatHUDBase>();
    marker.SetGameCamera(&camera);
    marker.SetUICamera(ui.root->GetCameraUI());
    // The point lies straight ahead of the camera, so it lands in the middle of the screen, at 568
    // and -320.
    marker.SetWorldPosition({0, 0, 10});
    marker.floatingTransform = &SceneObject::Create("Floating").GetTransform();
    // The border moves the edges from which distances count: left 568 - 68 = 500, top 320 + 100 =
    // 420. The right one has no border and keeps 568.
    marker.SetBorder({.left = 68, .top = -100});
    World::Frame(0.1f);
    const Vector3 place = marker.floatingTransform->GetPosition();
    EXPECT_NEAR(place.x, 568, 0.01f);
    EXPECT_NEAR(place.y, -320, 0.01f);
    EXPECT_NEAR(marker.GetDistanceToBorder().left, 500, 0.01f);
    EXPECT_NEAR(marker.GetDistanceToBorder().right, 568, 0.01f);
    EXPECT_NEAR(marker.GetDistanceToBorder().top, 420, 0.01f);
}
