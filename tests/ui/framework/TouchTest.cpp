/*
 * Sends touches through the input system to real roots and checks which control hears of them, in
 * what order and where. A test builds a TouchScreen, puts keys on its desk and runs a frame before
 * the first touch, so that the keys have their places. Then it presses, drags and lifts at points
 * counted from the middle of the screen. TakeNotes hands out what a key has heard since the last
 * call and empties it, so the order of these calls matters as much as that of the touches. A run
 * of drags shows up as one word in these notes.
 */
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/controls/UIScroller.h"
#include "ui/framework/view/UIUtility.h"

using enum UIRoot::TouchEvent;

namespace
{

constexpr Vector2 middle = TouchScreen::middle;

/// A window whose content scrolls.
class Scroller final : public UIControl, public UIScroller
{
    REFLECTED_OBJECT(Scroller)

public:
    void OnClick(Vector2 /*position*/) override { notes += "click "; }
    void OnDrag(Vector2 /*position*/) override { notes += "drag "; }
    bool IsMoving() const override { return isMoving; }

    // One word for each call, without merging, so "click drag " also proves that there was just
    // one drag.
    std::string notes;
    // While this is true, a press on a control inside is taken from that control at once, before
    // it hears of a drag.
    bool isMoving = false;
};
DESCRIBE(Scroller, UIControl){};

/// Somebody who waits for the touches of others.
class Listener final : public Component
{
    REFLECTED_OBJECT(Listener)

public:
    void Count(Vector2 /*position*/) { ++count; }
    // Throws so that a test can see whether the listeners after it are still called.
    void Fail(Vector2 /*position*/) { throw std::runtime_error("touched"); }
    int count = 0;
};
DESCRIBE(Listener, Component){};

} // namespace

TEST(TouchTest, AControlHearsOfEachStep)
{
    struct Case {
        const char* name;
        std::vector<Vector2> way; ///< from the middle of the control
        // Empty if the touch didn't begin on the control; the test then also expects that no
        // control holds the finger.
        const char* notes;
        // Counted from the corner of the control, not its middle: with a size of 100 by 40, a
        // point 40 to the right of the middle is {50 + 40, 20} = {90, 20}.
        Vector2 end; ///< in the control
    };
    // The edge is 50 from the middle. A finger that goes from 48 to 51 is just past it, yet this
    // is still a release, and the last position heard stays 98 instead of 101. At 60 below the
    // middle, well outside the half height of 20, the lift becomes a leave.
    const Case cases[] = {
        {"a tap", {{0, 0}}, "click drag release", {50, 20}},
        {"it slips off the edge", {{48, 0}, {51, 0}}, "click drag release", {98, 20}},
        {"it moves along the control", {{-40, 0}, {40, 0}}, "click drag release", {90, 20}},
        {"it moves away", {{0, 0}, {0, 60}}, "click drag leave", {50, 80}},
        {"it comes back", {{0, 0}, {0, 60}, {10, 0}}, "click drag release", {60, 20}},
        {"it went down beside it", {{0, 60}, {0, 0}}, "", {}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        const TouchScreen ui;
        auto& key = ui.Add<Key>(ui.desk, {100, 40});
        World::Frame(0.1f);
        ui.Press(middle + each.way.front());
        for (const Vector2 point : each.way)
            ui.Drag(middle + point);
        // Asked before the finger is lifted: a control keeps its touch even when the finger has
        // moved away from it.
        EXPECT_EQ(UIRoot::HasInputControl(), each.notes[0] != 0);
        ui.Lift(middle + each.way.back());
        EXPECT_EQ(key.TakeNotes(), each.notes);
        // A key that was not touched still has its last position at zero, which is what the empty
        // end of the last case expects.
        EXPECT_NEAR(Distance(key.last, each.end), 0, 0.01f);
        EXPECT_FALSE(UIRoot::HasInputControl());
    }
}

TEST(TouchTest, WhatIsDraggedDoesNotJump)
{
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40});
    World::Frame(0.1f);
    // Sends just the first phase instead of calling Press, so that the position of the click can
    // be read before any drag changes it.
    ui.Send(TouchPhase::Began, middle + Vector2{10, 5});
    const Vector2 grip = key.last;
    EXPECT_TRUE(IsNear(grip, Vector2{60, 25}));
    // A finger that rests is told as a drag too, and it has to bring the very position of the
    // click, or whatever follows the finger would jump.
    ui.Send(TouchPhase::Stationary, middle + Vector2{10, 5});
    EXPECT_EQ(key.TakeNotes(), "click drag");
    EXPECT_TRUE(IsNear(key.last, grip));
}

TEST(TouchTest, ElementsAreHitWhereTheyShow)
{
    struct Case {
        const char* name;
        // Applied after the first layout, so the cases also prove that a later change reaches the
        // hit test. The lambdas must not capture anything, or they would not convert to this
        // pointer.
        void (*change)(UIDecorator& window, Key& key);
        std::vector<Vector2> inside, outside; ///< from the middle
    };
    // The key reaches 50 to each side and 20 up and down. At twice the size, it reaches 100 and
    // 40, so 95 hits and 105 misses. Upright, the two extents change places, so {0, 45} hits and
    // {45, 0} misses.
    const Case cases[] = {
        {"as it is", [](UIDecorator&, Key&) {}, {{45, 0}, {0, 10}}, {{55, 0}, {0, 30}}},
        {"enlarged", [](UIDecorator&, Key& key) { key.SetScale({2, 2}); }, {{95, 0}, {-95, -30}}, {{105, 0}}},
        {"upright", [](UIDecorator&, Key& key) { key.SetAngle(90); }, {{0, 45}, {0, -40}}, {{45, 0}, {0, 60}}},
        {"from its corner",
         [](UIDecorator&, Key& key) {
             // Turned about this corner, the key covers x from -90 to -50 and y from -20 to 80.
             // That's why {-60, 70} is on it and the middle, where it was before, is not.
             key.SetPivot({0, 0});
             key.SetAngle(90); // About the corner at (-50, -20).
         },
         {{-60, 0}, {-60, 70}},
         {{0, 0}}},
        {"cut off",
         [](UIDecorator& window, Key& key) {
             // The window ends 100 from the middle, while the moved key reaches from 50 to 150.
             // Just the part from 50 to 100 shows, so 105 and 140 miss although they lie within
             // the key.
             window.SetClipContents(true);
             key.SetOffset({100, 0});
         },
         {{60, 0}, {95, 0}},
         {{105, 0}, {140, 0}}},
        {"in a turned window",
         [](UIDecorator& window, Key& key) {
             window.SetClipContents(true);
             window.SetClipMethod(UIClipper::ClipMethod::Complex);
             // The turn takes the key's offset of {100, 0} to {0, 100}, so the key covers y from
             // 50 to 150 and the window cuts it off at 100. 90 hits, 105 is cut off, and {60, 0},
             // where the key would be without the turn, is empty.
             window.SetAngle(90);
             key.SetOffset({100, 0});
         },
         {{0, 60}, {0, 90}},
         {{0, 105}, {60, 0}}},
        {"nearly nothing", [](UIDecorator&, Key& key) { key.SetScale({0, 0}); }, {}, {{0, 0}}},
        {"hidden", [](UIDecorator&, Key& key) { key.SetVisibility(UIElement::VisibilityType::Hidden); }, {}, {{0, 0}}},
        {"in a hidden window", [](UIDecorator& window, Key&) { window.SetVisibility(UIElement::VisibilityType::Hidden); }, {}, {{0, 0}}},
        {"from behind", [](UIDecorator&, Key& key) { key.SetRotation({0, 180, 0}); }, {}, {{0, 0}}},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        const TouchScreen ui;
        auto& window = ui.Add<UIDecorator>(ui.desk, {200, 200});
        auto& key = ui.Add<Key>(window, {100, 40});
        World::Frame(0.1f);
        each.change(window, key);
        // The change needs a frame of its own before the touches are sent.
        World::Frame(0.1f);
        for (const Vector2 point : each.inside) {
            ui.Tap(middle + point);
            EXPECT_EQ(key.TakeNotes(), "click drag release") << point.x << " " << point.y;
        }
        for (const Vector2 point : each.outside) {
            ui.Tap(middle + point);
            EXPECT_EQ(key.TakeNotes(), "") << point.x << " " << point.y;
        }
    }
}

TEST(TouchTest, TheNearestElementTakesIt)
{
    const TouchScreen ui;
    auto& below = ui.Add<Key>(ui.desk, {100, 40});
    // Covers x from 0 to 100, while the first key covers -50 to 50. At 10 both are under the
    // finger, at -10 just the first one.
    auto& above = ui.Add<Key>(ui.desk, {100, 40}, {50, 0});
    auto& within = ui.Add<Key>(above, {20, 20});
    World::Frame(0.1f);
    // Taps and gives one sign for each key, in the order below, above, within. It takes the notes
    // of all three, so nothing is left over for the next call.
    const auto findTouched = [&](Vector2 point) {
        ui.Tap(middle + point);
        std::string touched;
        for (Key* key : {&below, &above, &within})
            touched += key->TakeNotes().empty() ? "-" : "x";
        return touched;
    };
    EXPECT_EQ(findTouched({-10, 0}), "x--");
    EXPECT_EQ(findTouched({10, 0}), "-x-"); // What is drawn later covers what was there.
    EXPECT_EQ(findTouched({50, 0}), "--x");
    // A higher z-index wins over the order of creation.
    below.SetZIndex(1);
    World::Frame(0.1f);
    EXPECT_EQ(findTouched({10, 0}), "x--");
    auto& otherRoot = UIElement::Create<UIRoot>();
    auto& other = ui.Add<Key>(ui.AddDesk(otherRoot), {100, 40});
    otherRoot.SetZIndex(5);
    World::Frame(0.1f);
    // The root has just appeared under a place that was touched a moment ago, and such a touch may
    // be ignored, see WhoTouchesTwiceMeansWhatWasThere.
    UIRoot::ExpectTouch();
    EXPECT_EQ(findTouched({10, 0}), "---");
    EXPECT_EQ(other.TakeNotes(), "click drag release");
    // A blocked root doesn't swallow the touch: it goes on to the root beneath.
    otherRoot.SetBlockInput(true);
    EXPECT_EQ(findTouched({10, 0}), "x--");
}

TEST(TouchTest, WhatALaterCameraDrawsTakesIt)
{
    const TouchScreen ui;
    auto& screen = ui.Add<Key>(ui.desk, {100, 40});
    screen.SetZIndex(5);
    auto& stripRoot = UIElement::Create<UIRoot>();
    auto& strip = ui.Add<Key>(ui.AddDesk(stripRoot), {100, 40});
    // The depth of the camera counts for more than the z-index: the strip has none set, yet it
    // wins over the key with 5.
    stripRoot.GetCameraUI()->depth = 10;
    World::Frame(0.1f);
    ui.Tap(middle);
    EXPECT_EQ(screen.TakeNotes() + "|" + strip.TakeNotes(), "|click drag release");

    // Being modal in turn counts for more than the depth of the camera.
    ui.root->SetModal(true);
    World::Frame(0.1f);
    ui.Tap(middle);
    EXPECT_EQ(screen.TakeNotes() + "|" + strip.TakeNotes(), "click drag release|") << "A question takes all touches.";
}

TEST(TouchTest, EachFingerHasItsOwnControl)
{
    for (const bool multiTouch : {true, false}) {
        SCOPED_TRACE(multiTouch);
        const TouchScreen ui;
        ui.root->SetAllowMultiTouch(multiTouch);
        auto& aim = ui.Add<Key>(ui.desk, {100, 100}, {-200, 0});
        auto& pause = ui.Add<Key>(ui.desk, {100, 100}, {200, 0});
        World::Frame(0.1f);
        ui.Press(middle + Vector2{-200, 0}, 1);
        // The second finger comes and goes while the first one is held, which must not end the
        // first touch.
        ui.Tap(middle + Vector2{200, 0}, 2);
        EXPECT_EQ(pause.TakeNotes(), multiTouch ? "click drag release" : "");
        EXPECT_EQ(aim.TakeNotes(), "click drag");
        ui.Press(middle + Vector2{200, 0}, 2);
        ui.Lift(middle + Vector2{-200, 0}, 1);
        EXPECT_EQ(aim.TakeNotes(), "drag release");
        EXPECT_EQ(pause.TakeNotes(), multiTouch ? "click drag" : "");
        // Without multi-touch, this finger went down while the other one still held its control.
        // It must stay unheard even now that the other is gone.
        ui.Lift(middle + Vector2{200, 0}, 2);
        EXPECT_EQ(pause.TakeNotes(), multiTouch ? "release" : "");
    }
}

TEST(TouchTest, AModalRootTakesAllWhileItIsOpen)
{
    const TouchScreen ui;
    auto& behind = ui.Add<Key>(ui.desk, {400, 400});
    // Should not help the key behind: a modal root comes first however high the others are.
    ui.desk.SetZIndex(10);
    ui.root->SetAllowMultiTouch(true);
    auto& dialog = UIElement::Create<UIRoot>();
    auto& okay = ui.Add<Key>(ui.AddDesk(dialog), {100, 40});
    // The parent is the desk of the dialog. With 200 by 200 it reaches 100 from the middle, so a
    // tap at 80 is on the content but beside the key, and one at 150 is outside it, though still
    // over the key behind.
    okay.GetParent()->SetWidth(200);
    okay.GetParent()->SetHeight(200);
    std::string cancelled;
    dialog.onModalCancelClickEvent.Add(Bind([&](UIRoot&) { cancelled += "click "; }));
    dialog.onModalCancelReleaseEvent.Add(Bind([&](UIRoot&) { cancelled += "release "; }));
    dialog.SetModal(true);
    World::Frame(0.1f);
    EXPECT_EQ(UIRoot::GetTopActiveModalRoot(), &dialog);

    ui.Tap(middle);
    EXPECT_EQ(okay.TakeNotes(), "click drag release");
    ui.Tap(middle + Vector2{80, 0}); // On the content, but on no control.
    EXPECT_EQ(cancelled, "");
    ui.Tap(middle + Vector2{150, 0});
    EXPECT_EQ(cancelled, "click release ");
    // A second finger beside the dialog, while the first one holds its key, must not reach what is
    // behind either.
    ui.Press(middle, 1);
    ui.Tap(middle + Vector2{150, 0}, 2);
    ui.Lift(middle, 1);
    EXPECT_EQ(behind.TakeNotes(), "");

    dialog.SetModal(false);
    // Hiding and showing the root again must not make it modal once more.
    dialog.SetVisibility(UIElement::VisibilityType::Hidden);
    dialog.SetVisibility(UIElement::VisibilityType::Visible);
    World::Frame(0.1f);
    EXPECT_FALSE(UIRoot::IsModalActive());
    ui.Tap(middle + Vector2{150, 0});
    EXPECT_EQ(behind.TakeNotes(), "click drag release");
    dialog.SetModal(true);
    World::Frame(0.1f);
    // Here the dialog is switched off while it's still set to modal. It must let go of the touches
    // all the same, or the screen behind it would stay deaf.
    dialog.GetSceneObject().SetActive(false);
    ui.Tap(middle);
    EXPECT_EQ(behind.TakeNotes(), "click drag release");
}

TEST(TouchTest, AScrollViewerTakesOverWhatMoves)
{
    const TouchScreen ui;
    auto& scroller = ui.Add<Scroller>(ui.desk, {400, 400});
    auto& key = ui.Add<Key>(scroller, {100, 40});
    World::Frame(0.1f);
    ui.Press(middle);
    // The scroller takes over somewhere between 24 and 26 from where the finger went down. Up to
    // there the key keeps the touch.
    ui.Drag(middle + Vector2{24, 0});
    EXPECT_EQ(key.TakeNotes(), "click drag");
    ui.Drag(middle + Vector2{26, 0});
    EXPECT_EQ(key.TakeNotes(), "leave");
    // The scroller is told of a click first, late as it is, so that its drag has a beginning.
    EXPECT_EQ(std::exchange(scroller.notes, ""), "click drag ");
    ui.Lift(middle + Vector2{26, 0});

    scroller.isMoving = true;
    ui.Press(middle);
    EXPECT_EQ(key.TakeNotes(), "click leave");
    ui.Lift(middle);
    // The scroller still claims to be moving, but a key that doesn't let it scroll keeps the
    // finger. The leave at the end comes from lifting at 100, outside the key's half width of 50.
    key.letsScroll = false;
    ui.Press(middle);
    ui.Drag(middle + Vector2{100, 0});
    ui.Lift(middle + Vector2{100, 0});
    EXPECT_EQ(key.TakeNotes(), "click drag leave");
}

TEST(TouchTest, OnlyAllowedElementsCanBeTouched)
{
    const TouchScreen ui;
    auto& other = ui.Add<Key>(ui.desk, {100, 40}, {200, 0});
    auto& allowed = ui.Add<UIDecorator>(ui.desk, {100, 40});
    auto& key = ui.Add<Key>(allowed, {100, 40});
    World::Frame(0.1f);
    // Allows what is inside the element, too: the key in it can be touched though it isn't in the
    // list itself.
    UIRoot::SetAllowedElements({&allowed});
    ui.Tap(middle + Vector2{200, 0});
    ui.Tap(middle);
    EXPECT_EQ(other.TakeNotes(), "");
    EXPECT_EQ(key.TakeNotes(), "click drag release");
    // When the allowed element is gone, the restriction has to go with it, or nothing could be
    // touched any more.
    World::DestroyImmediate(&allowed.GetSceneObject());
    ui.Tap(middle + Vector2{200, 0});
    EXPECT_EQ(other.TakeNotes(), "click drag release");
}

TEST(TouchTest, TouchesCanBeDropped)
{
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40});
    auto& next = ui.Add<Key>(ui.desk, {100, 40}, {0, 100});
    World::Frame(0.1f);
    // Holds back the click and the release but not the drag. Each push needs its pop, or the
    // touches below would stay silent as well.
    UIManager::PushBlockControlEvents();
    ui.Tap(middle);
    EXPECT_EQ(key.TakeNotes(), "drag");
    UIManager::PopBlockControlEvents();

    ui.Press(middle);
    // The root forgets the touch without telling the key, which hears neither a release nor a
    // leave.
    ui.root->ClearInput();
    ui.Lift(middle);
    EXPECT_EQ(key.TakeNotes(), "click drag");

    ui.Press(middle);
    // A cancelled touch is a leave even though the finger is still on the key, so that it doesn't
    // set off anything.
    ui.Send(TouchPhase::Canceled, middle);
    EXPECT_EQ(key.TakeNotes(), "click drag leave");

    ui.Press(middle);
    ui.root->SetBlockInput(true);
    // The blocked root misses this, so it still counts the key as held until the same finger goes
    // down again. Then the key gets its leave, before the new touch goes to the other key.
    ui.Lift(middle);
    ui.root->SetBlockInput(false);
    EXPECT_EQ(key.TakeNotes(), "click drag");
    ui.Press(middle + Vector2{0, 100});
    EXPECT_EQ(key.TakeNotes(), "leave");
    ui.Lift(middle + Vector2{0, 100});
    EXPECT_EQ(next.TakeNotes(), "click drag release");

    ui.Press(middle);
    // The held key vanishes. The finger must not be passed on to the key that it's dragged over
    // afterwards.
    World::DestroyImmediate(&key.GetSceneObject());
    ui.Drag(middle + Vector2{0, 100});
    ui.Lift(middle + Vector2{0, 100});
    EXPECT_EQ(next.TakeNotes(), "");

    ui.Press(middle + Vector2{0, 100});
    Zub::InputManager::ClearTouchInformation(); // As when the program is paused and the finger lifted meanwhile.
    Input::Send(Touch{.fingerId = 1, .phase = TouchPhase::Ended});
    World::Frame(0.1f);
    World::Frame(0.1f);
    EXPECT_FALSE(UIRoot::HasInputControl());
}

TEST(TouchTest, ABlockedRootLetsGoOfAFingerThatBeginsAgain)
{
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40});
    auto& otherRoot = UIElement::Create<UIRoot>();
    auto& other = ui.Add<Key>(ui.AddDesk(otherRoot), {100, 40}, {0, 100});
    World::Frame(0.1f);
    ui.Press(middle);
    ui.root->SetBlockInput(true);
    ui.Lift(middle);
    EXPECT_EQ(key.TakeNotes(), "click drag");
    // The finger now begins on another root. The blocked one still has to let go of its key, or
    // that would stay pressed.
    ui.Press(middle + Vector2{0, 100});
    EXPECT_EQ(key.TakeNotes(), "leave");
    ui.root->SetBlockInput(false);
    // Back over the first key, whose root listens again, but the finger belongs to the other one
    // by now. That one gets the leave, as the lift is outside it.
    ui.Drag(middle);
    ui.Lift(middle);
    EXPECT_EQ(key.TakeNotes(), "");
    EXPECT_EQ(other.TakeNotes(), "click drag leave");
}

TEST(TouchTest, OthersCanListen)
{
    const TouchScreen ui;
    auto& key = ui.Add<Key>(ui.desk, {100, 40});
    World::Frame(0.1f);
    SceneObject& object = SceneObject::Create("Listeners");
    auto& first = object.AddComponent<Listener>();
    auto& second = object.AddComponent<Listener>();
    const LogCapture log;
    // Added first, so that its exception would keep the others from being called if it weren't
    // caught. It has to end up as one error in the log.
    UIRoot::AddTouchEvent(Release, &key, Bind<&Listener::Fail>(&first));
    // The first listener is added twice but must be called once for a touch. Adding by the scene
    // object and removing by the key, as below, have to mean the same list.
    for (Listener* listener : {&first, &first, &second})
        UIUtility::AddTouchEvent(Release, &key.GetSceneObject(), Bind<&Listener::Count>(listener));
    ui.Tap(middle);
    EXPECT_EQ(first.count, 1);
    EXPECT_EQ(second.count, 1); // Though it's of the same class.
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
    UIRoot::RemoveTouchEvent(Release, &key, Bind<&Listener::Count>(&first));
    ui.Tap(middle);
    EXPECT_EQ(first.count, 1);
    EXPECT_EQ(second.count, 2);
    EXPECT_EQ(key.TakeNotes(), "click drag release click drag release");
}

TEST(TouchTest, WhoTouchesTwiceMeansWhatWasThere)
{
    struct Case {
        const char* name;
        float wait;     ///< seconds until the second touch
        Vector2 second; ///< from the first one
        bool hasLooked;
        bool counts;
    };
    // A second touch 10 away counts as the same place, one 150 away doesn't. After half a second
    // the user is taken to have seen what is new.
    const Case cases[] = {{"at once", 0, {10, 0}, false, false},
                          {"after he has seen it", 0.5f, {}, false, true},
                          {"elsewhere", 0, {150, 0}, false, true},
                          {"a test that knows what comes", 0, {}, true, true}};
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        const TouchScreen ui;
        // Reaches 200 to each side, as the key of the dialog does, so that the touch 150 away
        // still falls on it.
        auto& behind = ui.Add<Key>(ui.desk, {400, 40});
        World::Frame(0.1f);
        const auto touchAgain = [&] {
            // These two seconds pass in a single frame, and they must not count as time to look:
            // in the first case the touch is still ignored.
            World::Frame(2); // While the other is loaded.
            World::Frame(each.wait);
            if (each.hasLooked)
                UIRoot::ExpectTouch();
            // Sent directly, so that just 0.01 s pass before it's handled. It takes x alone from
            // the case, while the lift takes both, so a case with a y would go down and up in
            // different places.
            Input::Send(Touch{.fingerId = 1, .position = {568 + each.second.x, 320}, .phase = TouchPhase::Began});
            World::Frame(0.01f);
            ui.Lift(middle + each.second);
        };
        ui.Tap(middle);
        behind.TakeNotes();

        auto& dialog = UIElement::Create<UIRoot>();
        dialog.SetModal(true);
        auto& buy = ui.Add<Key>(ui.AddDesk(dialog), {400, 40});
        touchAgain();
        EXPECT_EQ(!buy.TakeNotes().empty(), each.counts) << "what has opened";

        // Now there was time to look, so the tap counts in all cases. It's also the touch that the
        // second round is compared with.
        World::Frame(1);
        ui.Tap(middle);
        EXPECT_FALSE(buy.TakeNotes().empty());
        // The same rule holds for what comes to light when something closes.
        dialog.GetSceneObject().SetActive(false);
        touchAgain();
        EXPECT_EQ(!behind.TakeNotes().empty(), each.counts) << "what lay behind it";
    }
}
