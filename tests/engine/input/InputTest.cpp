/*
 * Checks how queued input turns into readings that hold still for a frame. Tests either hand
 * events straight to Input::Send or push SDL events into an offscreen window; Input::Update, or
 * World::Frame for the window, then takes them in. Changes of one key or finger that can't share a
 * frame wait for later ones, which is why many tests update several times before they look. Text
 * entries and message boxes stand between the events and the game, and may keep keys or mouse
 * movement from it.
 */
#include "engine/input/Input.h"

#include <SDL.h>

#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Window.h"
#include "engine/input/TextEntry.h"
#include "engine/platform/Clipboard.h"
#include "engine/platform/MessageBox.h"

namespace
{

class InputTest : public testing::Test
{
protected:
    InputTest() { World::Reset(); }

    // Sends both changes with no update between them, so the release has to wait one frame longer
    // than the press.
    static void Press(KeyCode key)
    {
        Input::Send(KeyChange{key, true});
        Input::Send(KeyChange{key, false});
    }

    // Puts the three readings into one string, so a single comparison also catches a reading that
    // should be off. Note the space after "down" and "held", but not after "up".
    static std::string DescribeKey(KeyCode key)
    {
        return std::string(Input::WentDown(key) ? "down " : "") + (Input::IsHeld(key) ? "held " : "") + (Input::WentUp(key) ? "up" : "");
    }
};

} // namespace

TEST_F(InputTest, ShowsEachChangeOfAKeyForOneFrame)
{
    Input::Send(KeyChange{KeyCode::R, true});
    EXPECT_EQ(DescribeKey(KeyCode::R), ""); // The readings stay until the next update.
    // The repeated press sent at the end of a round must not count as going down again, so the
    // second round reads just "held ".
    for (const char* expected : {"down held ", "held "}) {
        Input::Update();
        EXPECT_EQ(DescribeKey(KeyCode::R), expected);
        Input::Send(KeyChange{KeyCode::R, true}); // as keyboards repeat it
    }
    // Faster than a frame: nothing is lost, and no other key has to wait.
    Input::Send(KeyChange{KeyCode::R, false});
    Press(KeyCode::R);
    Press(KeyCode::Mouse1);
    // R still has up, down, up to show, one change per frame. Mouse1 starts in the first frame
    // beside it instead of queueing behind R.
    const std::pair<const char*, const char*> frames[] = {{"up", "down held "}, {"down held ", "up"}, {"up", ""}, {"", ""}};
    for (const auto& [r, mouse] : frames) {
        Input::Update();
        EXPECT_EQ(DescribeKey(KeyCode::R), r);
        EXPECT_EQ(DescribeKey(KeyCode::Mouse1), mouse);
    }
}

TEST_F(InputTest, FindsKeysByName)
{
    EXPECT_EQ(Input::FindKey("escape"), KeyCode::Escape);
    EXPECT_EQ(Input::FindKey("ALPHA0"), KeyCode::Alpha0);
    EXPECT_EQ(Input::FindKey("Mouse6"), KeyCode::Mouse6);
    EXPECT_EQ(Input::FindKey("Mouse"), KeyCode::None);
    // A code outside the range of keys reads as not held.
    EXPECT_FALSE(Input::IsHeld(static_cast<KeyCode>(-1)));
    Press(KeyCode::None); // So windows report keys that nobody knows.
    Input::Update();
    EXPECT_FALSE(Input::WentDown(KeyCode::None));
}

TEST_F(InputTest, FollowsFingers)
{
    // Touches take their deltaTime from this, as the end of the test checks.
    Time::unscaledDelta = 0.02f;
    EXPECT_TRUE(Input::GetTouches().empty());
    Input::Send(Touch{.fingerId = 4, .position = {10, 20}, .pressure = 0.5f});
    Input::Send(Touch{.fingerId = 7, .position = {100, 100}});
    // Finger 7 lands and lifts before the first update, so its end is held back to the second
    // frame.
    Input::Send(Touch{.fingerId = 7, .position = {90, 100}, .phase = TouchPhase::Ended});
    const struct {
        int fingerId;
        TouchPhase phase;
        Vector2 position, delta;
    } frames[][2] = {
        {{4, TouchPhase::Began, {10, 20}, {}}, {7, TouchPhase::Began, {100, 100}, {}}},
        {{4, TouchPhase::Moved, {16, 21}, {6, 1}}, {7, TouchPhase::Ended, {90, 100}, {-10, 0}}},
        {{4, TouchPhase::Stationary, {16, 21}, {}}},
    };
    for (const auto& frame : frames) {
        Input::Update();
        // The last row names one touch; its second element is zero-initialised, so finger 0 there
        // means that finger 7 is gone.
        ASSERT_EQ(Input::GetTouches().size(), frame[1].fingerId ? 2 : 1);
        for (std::size_t i = 0; i < Input::GetTouches().size(); ++i) {
            const Touch& touch = Input::GetTouches()[i];
            EXPECT_EQ(touch.fingerId, frame[i].fingerId);
            EXPECT_EQ(touch.phase, frame[i].phase);
            EXPECT_EQ(touch.position, frame[i].position);
            EXPECT_EQ(touch.deltaPosition, frame[i].delta);
        }
        // Two moves within one frame merge: from (10, 20) by way of (12, 21) to (16, 21) gives a
        // delta of (6, 1).
        if (&frame == &frames[0]) {
            Input::Send(Touch{.fingerId = 4, .position = {12, 21}, .phase = TouchPhase::Moved});
            Input::Send(Touch{.fingerId = 4, .position = {16, 21}, .phase = TouchPhase::Moved});
        }
    }
    EXPECT_EQ(Input::GetTouches()[0].deltaTime, 0.02f);
    EXPECT_TRUE(Input::IsTouchSupported());
}

TEST_F(InputTest, ManyTapsOfOneFingerHoldUpNothing)
{
    Input::Send(Touch{.fingerId = 1});
    Input::Update();
    for (int i = 1; i <= 9; ++i) {
        Input::Send(Touch{.fingerId = 0, .position = {static_cast<float>(i), 0}});
        Input::Send(Touch{.fingerId = 0, .position = {static_cast<float>(i), 0}, .phase = TouchPhase::Ended});
    }
    // Sent behind 18 changes of finger 0, yet it has to show at the next update.
    Input::Send(Touch{.fingerId = 1, .position = {50, 0}, .phase = TouchPhase::Moved});
    Input::Update();
    EXPECT_EQ(Input::GetTouches()[0].position.x, 50);
    // Finger 0 began its first tap in the update before; these two end that tap and begin the
    // ninth, while taps 2 to 8 are dropped.
    Input::Update();
    Input::Update();
    ASSERT_EQ(Input::GetTouches().size(), 2u);
    EXPECT_EQ(Input::GetTouches()[1].position.x, 9) << "Of those that waited, the last remains.";
    // One update ends the last tap and one removes it, which leaves finger 1.
    Input::Update();
    Input::Update();
    EXPECT_EQ(Input::GetTouches().size(), 1u);
}

TEST_F(InputTest, ReadsAxes)
{
    Input::Send(MouseMove{{5, 5}, {3, -1}});
    Input::Send(MouseMove{{6, 7}, {4, 2}});
    Input::Send(WheelTurn{-2});
    Input::Send(KeyChange{KeyCode::D, true});
    Input::Send(KeyChange{KeyCode::S, true});
    Input::Update();
    EXPECT_EQ(Input::GetMousePosition(), Vector2(6, 7));
    // Movements within a frame add up and are scaled by 0.1: 3 + 4 gives 0.7, and -1 + 2 gives
    // 0.1. The position is simply the last one sent.
    EXPECT_FLOAT_EQ(Input::GetAxis("Mouse X"), 0.7f);
    EXPECT_FLOAT_EQ(Input::GetAxis("Mouse Y"), 0.1f);
    EXPECT_FLOAT_EQ(Input::GetAxis("Mouse ScrollWheel"), -0.2f);
    EXPECT_EQ(Input::GetAxis("Horizontal"), 1);
    EXPECT_EQ(Input::GetAxis("Vertical"), -1);
    EXPECT_THROW(Input::GetAxis("Depth"), std::invalid_argument);
    Input::Update();
    // Movement and wheel count for one frame, whereas D is still held and keeps its axis at 1.
    EXPECT_EQ(Input::GetAxis("Mouse X"), 0);
    EXPECT_EQ(Input::GetAxis("Mouse ScrollWheel"), 0);
    EXPECT_EQ(Input::GetAxis("Horizontal"), 1);
}

TEST_F(InputTest, TakesEventsOfTheWindow)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    SDL_Event click{.type = SDL_MOUSEBUTTONDOWN};
    click.button.button = SDL_BUTTON_RIGHT;
    click.button.x = 10;
    SDL_Event back{.type = SDL_KEYDOWN};
    back.key.keysym.scancode = SDL_SCANCODE_AC_BACK;
    SDL_Event finger{.type = SDL_FINGERDOWN};
    finger.tfinger.x = 0.5f;
    finger.tfinger.y = 0.25f;
    for (SDL_Event* event : {&click, &back, &finger})
        SDL_PushEvent(event);
    World::Frame(0.02f);
    EXPECT_TRUE(Input::WentDown(KeyCode::Mouse1));
    // SDL counts rows from the top and Input from the bottom, so y = 0 becomes 180 - 1 - 0 = 179.
    EXPECT_EQ(Input::GetMousePosition(), Vector2(10, 179));
    EXPECT_TRUE(Input::WentDown(KeyCode::Escape));
    ASSERT_EQ(Input::GetTouches().size(), 1);
    // SDL gives fingers as fractions of the window: 0.5 * 320 = 160, and (1 - 0.25) * 180 = 135
    // from the bottom.
    EXPECT_EQ(Input::GetTouches()[0].position, Vector2(160, 135));

    // The same finger now comes from the mouse. It is ignored while the pointer is locked and
    // joins the first finger, which was not lifted, once it is free.
    finger.tfinger.touchId = SDL_MOUSE_TOUCHID;
    for (const bool isLocked : {true, false}) {
        Input::SetPointer(!isLocked, isLocked);
        SDL_PushEvent(&finger);
        World::Frame(0.02f);
        EXPECT_EQ(Input::GetTouches().size(), isLocked ? 1 : 2);
    }
    Window::Close();
}

TEST_F(InputTest, NumbersFingersFromZero)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    // Pushes one finger event, runs a frame and returns the numbers of the touches in their order,
    // each followed by a space.
    const auto touch = [](SDL_EventType type, SDL_FingerID finger) {
        SDL_Event event{.type = type};
        event.tfinger.fingerId = finger;
        SDL_PushEvent(&event);
        World::Frame(0.02f);
        std::string numbers;
        for (const Touch& each : Input::GetTouches())
            numbers += fmt::format("{} ", each.fingerId);
        return numbers;
    };
    EXPECT_EQ(touch(SDL_FINGERDOWN, 4711), "0 ");
    // SDL's identifier happens to equal the engine's number for the mouse, but this is a real
    // finger and gets the next free number.
    EXPECT_EQ(touch(SDL_FINGERDOWN, Touch::mouse), "0 1 ");
    // The result is not checked, as the lifted finger is still listed in the frame that ends it.
    touch(SDL_FINGERUP, 4711);
    EXPECT_EQ(touch(SDL_FINGERMOTION, Touch::mouse), "1 ");
    // The new finger takes the freed 0 but stands behind the older touch.
    EXPECT_EQ(touch(SDL_FINGERDOWN, 4712), "1 0 ");
    Input::ReleaseAll(); // Another window has the focus, and may hear in place of this one that they leave the screen.
    for (int frame = 0; frame < 3; ++frame)
        World::Frame(0.02f);
    // Number 0 is free again although no event told of fingers 4712 and Touch::mouse lifting.
    EXPECT_EQ(touch(SDL_FINGERDOWN, 4713), "0 ");
    Window::Close();
}

TEST_F(InputTest, HoldsNothingOnceAnotherWindowHasTheFocus)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    Input::Send(KeyChange{KeyCode::Mouse0, true});
    Input::Send(Touch{.fingerId = 3});
    World::Frame(0.02f);
    SDL_Event focus{.type = SDL_WINDOWEVENT};
    focus.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&focus);
    // Already queued when the frame polls the loss of focus, so the release has to cover waiting
    // presses too.
    Input::Send(KeyChange{KeyCode::W, true});
    World::Frame(0.02f);
    // A second frame is needed, as a press and its release, or a touch's end and its removal, take
    // one frame each.
    World::Frame(0.02f);
    EXPECT_FALSE(Input::IsHeld(KeyCode::Mouse0) || Input::IsHeld(KeyCode::W));
    EXPECT_TRUE(Input::GetTouches().empty());
    Window::Close();
}

TEST_F(InputTest, FreesThePointerForAMessageBox)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    Input::SetPointer(false, true);
    MessageBox::Show({.title = "Lost", .text = "The server doesn't answer.", .buttons = {"Again"}});
    // In the first round the box is open, so the cursor shows and the mouse axis stays 0. The
    // answer at the end of the round closes it, and in the second the 10 units count again as 1.
    for (const bool hasBox : {true, false}) {
        Input::Send(MouseMove{{5, 5}, {10, 0}});
        World::Frame(0.02f);
        EXPECT_EQ(SDL_ShowCursor(SDL_QUERY), hasBox ? SDL_ENABLE : SDL_DISABLE);
        EXPECT_EQ(Input::GetAxis("Mouse X"), hasBox ? 0 : 1);
        MessageBox::Answer(0);
        MessageBox::Update();
    }
    Window::Close();
}

TEST_F(InputTest, HidesTheKeyThatEndedATextWhileItIsHeld)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    const TextEntry entry("");
    SDL_Event key{.type = SDL_KEYDOWN};
    key.key.keysym.scancode = SDL_SCANCODE_RETURN;
    // The first event ends the entry; the other two are repeats of the held key, which the game
    // must not take for a press.
    for (key.key.repeat = 0; key.key.repeat < 3; ++key.key.repeat) {
        SDL_PushEvent(&key);
        World::Frame(0.02f);
        EXPECT_EQ(entry.GetStatus(), TextEntry::Status::Done);
        EXPECT_FALSE(Input::WentDown(KeyCode::Return));
    }
    // The key is still held from the previous entry, so its repeat must not end this one at once.
    const TextEntry next("");
    SDL_PushEvent(&key);
    World::Frame(0.02f);
    EXPECT_EQ(next.GetStatus(), TextEntry::Status::Visible);
    Window::Close();
}

TEST_F(InputTest, TakesTheMouseForAFinger)
{
    Window::Open("Test", 320, 180, Window::Place::Offscreen);
    SDL_Event click{.type = SDL_FINGERDOWN};
    click.tfinger.touchId = SDL_MOUSE_TOUCHID; // So it comes beside the event of the mouse.
    SDL_PushEvent(&click);
    World::Frame(0.02f);
    ASSERT_EQ(Input::GetTouches().size(), 1);
    EXPECT_EQ(Input::GetTouches()[0].fingerId, Touch::mouse);
    // A touch made from the mouse doesn't count as a sign of a touch screen.
    EXPECT_FALSE(Input::IsTouchSupported());
    Window::Close();
}

TEST_F(InputTest, EditsText)
{
    Clipboard::SetText("é!");
    // The limit of 5 counts characters, not bytes: "aé日本語" fits although it takes 12 bytes in
    // UTF-8.
    TextEntry entry("a", 5);
    Input::Send(KeyChange{KeyCode::LeftControl, true});
    // Pastes because Control is held at this point in the queue, which gives "aé!"; Backspace then
    // removes the "!".
    Press(KeyCode::V);
    Input::Send(KeyChange{KeyCode::LeftControl, false});
    Press(KeyCode::Backspace);
    Input::Send(TypedText{"日本語"});
    Input::Update();
    Input::Update();
    EXPECT_EQ(entry.GetText(), "aé日本語");
    // The entry is full, so the 6 is refused. Had it been taken, Backspace would remove it and
    // leave "語" in place.
    Input::Send(TypedText{"6"});
    Press(KeyCode::Backspace);
    Input::Update();
    EXPECT_EQ(entry.GetText(), "aé日本");
    Press(KeyCode::Backspace);
    Input::Send(TypedText{"👍🏽"});
    Press(KeyCode::Backspace);
    Input::Update();
    EXPECT_EQ(entry.GetText(), "aé日") << "The skin tone belongs to the thumb.";
    EXPECT_EQ(DescribeKey(KeyCode::Backspace), ""); // The game doesn't see it.
    EXPECT_EQ(entry.GetStatus(), TextEntry::Status::Visible);

    // Return ends the entry, so the R behind it in the same update goes to the game.
    Press(KeyCode::Return);
    Press(KeyCode::R);
    Input::Update();
    EXPECT_EQ(entry.GetStatus(), TextEntry::Status::Done);
    EXPECT_TRUE(Input::WentDown(KeyCode::R));
}

TEST_F(InputTest, EndsTextEntries)
{
    const std::pair<InputEvent, TextEntry::Status> cases[] = {
        {KeyChange{KeyCode::Escape, true}, TextEntry::Status::Canceled},
        {KeyChange{KeyCode::Mouse0, true}, TextEntry::Status::LostFocus},
        {Touch{}, TextEntry::Status::LostFocus},
    };
    // The entry lives for one round, so the next case starts with a fresh one.
    for (const auto& [event, status] : cases) {
        TextEntry entry("");
        Input::Send(event);
        Input::Update();
        EXPECT_EQ(entry.GetStatus(), status);
    }
    TextEntry older("");
    auto newer = std::make_unique<TextEntry>("");
    EXPECT_EQ(older.GetStatus(), TextEntry::Status::LostFocus);
    // Removing the newer entry doesn't hand the input back to the older one, which has already
    // ended.
    newer.reset();
    EXPECT_EQ(TextEntry::GetCurrent(), nullptr);
}
