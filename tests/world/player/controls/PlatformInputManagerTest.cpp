/*
 * Feeds made-up key, wheel, touch and mouse events through Input and checks what
 * PlatformInputManager reports for them. An event is queued first and takes effect in the next
 * World::Frame, so the tests send, advance a frame and then ask. FingersTest adds a touch region,
 * whose update must come before the aim is worked out from it. The controls are one shared
 * instance; the fixture gives it the sample definitions again before a test.
 */
#include "world/player/controls/PlatformInputManager.h"

#include <SDL.h>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/graphics/Window.h"
#include "tests/ui/framework/TouchScreen.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/input/UIHelperTouchDetectRegion.h"
#include "ui/hud/XUIControlTip.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextTokens.h"
#include "world/player/PlayerController.h"
#include "world/player/PowerUpType.h"

namespace
{

using enum PlatformInputManager::ControlScheme;

constexpr float frame = 1 / 60.f;

class PlatformInputManagerTest : public testing::Test
{
protected:
    PlatformInputManagerTest()
    {
        MetaConstsManager::isLoaded = true;
        // With 1, a move reaches the aim whole in the frame it is made, so the finger tests can
        // compare exact distances. The mouse test lowers it to get smoothing.
        PlayerController::playerSettings->aimTouchDamping = 1;
        controls.SetControlDefinitions(Files::Read("sample/data/ControlDefinitions.JSON").value());
    }

    static void Send(InputEvent event)
    {
        Input::Send(std::move(event));
        World::Frame(frame);
    }

    const TouchScreen ui;
    PlatformInputManager& controls = *PlatformInputManager::Instance();
};

TEST_F(PlatformInputManagerTest, KeysPressControls)
{
    Send(KeyChange{KeyCode::R, true});
    EXPECT_TRUE(controls.GetWeaponReload(nullptr).pressed && controls.GetWeaponReload(nullptr).held);
    // A second frame without a new event: the press lasts one frame, the hold goes on until the
    // key is let go.
    World::Frame(frame);
    EXPECT_TRUE(!controls.GetWeaponReload(nullptr).pressed && controls.GetWeaponReload(nullptr).held);
    for (int turn = 0; turn < 2; ++turn) {
        Send(WheelTurn{1});
        EXPECT_TRUE(controls.GetWeaponZoomInOut(true).zoomInPressed) << "It counts in each frame in which it turns.";
    }
    World::Frame(frame);
    EXPECT_FALSE(controls.GetWeaponZoomInOut(true).zoomInPressed);
    Send(KeyChange{KeyCode::Alpha3, true});
    EXPECT_TRUE(controls.GetPowerupActivated(nullptr, PowerUpType::SlowMo));
    EXPECT_FALSE(controls.GetPowerupActivated(nullptr, PowerUpType::Scanner));

    // R was never let go, so this shows that changing the scheme drops held keys.
    controls.SetControlScheme(Touch);
    EXPECT_FALSE(controls.GetWeaponReload(nullptr).held);
    // Unlike R in the next test, Escape doesn't switch from touch back to keys.
    Send(KeyChange{KeyCode::Escape, true});
    EXPECT_TRUE(controls.GetBackPressed() && controls.UsingTouchControls()) << "It's the device's back button.";
}

TEST_F(PlatformInputManagerTest, WhatThePlayerUsedLastHolds)
{
    EXPECT_FALSE(controls.UsingTouchControls());
    // The leading :: is needed because the using enum above also brings in an enumerator called
    // Touch.
    Send(::Touch{.fingerId = 3, .position = {500, 300}});
    EXPECT_TRUE(controls.UsingTouchControls());
    Send(::Touch{.fingerId = 3, .position = {500, 300}, .phase = TouchPhase::Ended});
    // Neither lifting the finger nor a quiet frame changes the scheme back; it takes input from
    // another device.
    World::Frame(frame);
    EXPECT_TRUE(controls.UsingTouchControls());
    Send(KeyChange{KeyCode::R, true});
    EXPECT_TRUE(!controls.UsingTouchControls() && controls.GetWeaponReload(nullptr).pressed);
}

TEST_F(PlatformInputManagerTest, DefinitionsAndTextsSayWhichKeys)
{
    const LogCapture log;
    controls.SetControlDefinitions(R"({"data": [
        {"controlID": "TAUNTICON1", "keyCodes": "Alpha4"},
        {"controlID": "TauntIcon3", "baseControlID": "TAUNTICON1", "keyCodes": "alpha6|Nothing"},
        {"controlID": "Fire", "baseControlID": "Reload", "keyCodes": "MouseWheelUp|Mouse1|R"},
        {"controlID": "Reload", "keyCodes": ""},
        {"controlID": "Fire", "keyCodes": "Q"},
        {"controlID": "Dance", "keyCodes": "Q"}]})");
    EXPECT_EQ(log.lines.size(), 3) << "One key and one control are unknown, and one is there twice.";
    // TauntIcon3 names TAUNTICON1 as its base and so becomes the end of its range. Fire names
    // Reload in the same way, yet Reload gets no range end.
    EXPECT_EQ(controls.GetControlDefinition("TAUNTICON1")->rangeEndDefinition, controls.GetControlDefinition("TauntIcon3"));
    EXPECT_EQ(controls.GetControlDefinition("Reload")->rangeEndDefinition, nullptr);
    EXPECT_EQ(controls.GetControl(Controls::TauntIcon3)->GetDisplayNameFull(), "6");
    // The first of the two Fire entries holds, and of its three keys two are kept, so index 2
    // below is empty. Mouse buttons count from 0 in the definitions but from 1 on display: Mouse1
    // is shown as Mouse2.
    EXPECT_EQ(controls.GetControl(Controls::Fire)->GetDisplayNameFull(), "MouseWheelUp | Mouse2");
    EXPECT_EQ(controls.GetControl(Controls::Fire)->GetDisplayName(2), "");
    // The first key stands in brackets. Reload has no keys and Pause no definition here, and both
    // add nothing.
    EXPECT_EQ(describeControl("Fire") + describeControl("Reload") + describeControl("Pause"), "[MouseWheelUp]");

    PlatformInputManager::ControlTable table;
    // Entries are parted by commas and keys by bars, and the case of a name doesn't matter. The
    // empty entry, the one for None, Reload without a sign and Thermal with two signs leave no
    // control behind, while "Pause=" makes one without keys.
    PlatformInputManager::AddControlsFromString(table, "fire=Mouse0|Space|R,,None=Q,Reload,Pause=,Thermal=T=R");
    const auto getKeys = [&](Controls control) {
        const auto& found = table[static_cast<std::size_t>(control)];
        // Tells a control that is missing, "none", from one that exists without keys, which gives
        // an empty text.
        return found ? found->GetDisplayNameFull() : "none";
    };
    EXPECT_EQ(getKeys(Controls::Fire), "Mouse1 | Space");
    EXPECT_EQ(getKeys(Controls::Pause), "");
    EXPECT_EQ(getKeys(Controls::Reload) + getKeys(Controls::Thermal) + getKeys(Controls::None), "nonenonenone");
}

/// Two fingers aim, beside a button.
class FingersTest : public PlatformInputManagerTest
{
protected:
    FingersTest() { controls.SetControlScheme(Touch); }

    /// The way of the aim in this frame.
    Vector2 Update()
    {
        // The order matters: the frame takes in the queued touches, the region reads them, and the
        // old aim is dropped before the new one is computed.
        World::Frame(frame);
        region.Update();
        controls.InvalidateAimInputs();
        controls.UpdateAimInputs(&region);
        // No aim at all gives {-1, -1}, which can't be mistaken for a finger at rest.
        return controls.GetAim().value_or(Vector2{-1, -1});
    }
    static void Put(int finger, Vector2 position, TouchPhase phase = TouchPhase::Moved)
    {
        Input::Send(::Touch{.fingerId = finger, .position = position, .phase = phase});
    }
    /// One that has begun to move, which takes a frame.
    void Begin(int finger, Vector2 position)
    {
        Put(finger, position, TouchPhase::Began);
        EXPECT_EQ(Update(), Vector2::zero);
        // Uses up the first movement and leaves the finger one pixel to the right. After Begin(1,
        // {300, 300}) it is at 301, so a move to {311, 305} counts as {10, 5}.
        Put(finger, position + Vector2{1, 0});
        Update();
    }

    UIHelperMultiTouchDetectRegion region{nullptr};
};

TEST_F(FingersTest, TheViewFollowsThemWithoutAJump)
{
    Begin(1, {300, 300});
    Put(1, {311, 305});
    EXPECT_NEAR(Distance(Update(), {10, 5}), 0, 0.01f);

    // Both events arrive in one frame. The way from {311, 305} to {800, 100} must not turn the
    // view.
    Put(1, {311, 305}, TouchPhase::Ended);
    Put(2, {800, 100}, TouchPhase::Began);
    EXPECT_EQ(Update(), Vector2::zero) << "Another finger has taken its place.";
    Put(2, {801, 100});
    Update();
    Put(2, {900, 200});
    World::Frame(frame); // A pause, in which nobody asks.
    Put(2, {902, 200});
    EXPECT_EQ(Update(), Vector2::zero);
    // The move after the pause gave nothing but set a new start, so this one counts 905 - 902 = 3.
    Put(2, {905, 200});
    EXPECT_NEAR(Distance(Update(), {3, 0}), 0, 0.01f);

    Begin(3, {100, 200});
    EXPECT_TRUE(controls.GetPinchZoom());
    // Finger 2 is at 905 and finger 3 came down at 100. With finger 3 at 1 they are 904 apart, a
    // zoom of about 1.12. Counting from 101, where Begin left it, stays within the tolerance too.
    const float before = 805;
    Put(3, {1, 200});
    Update();
    EXPECT_NEAR(controls.GetPinchZoom().value_or(0), (before + 99) / before, 0.01f);
}

TEST_F(FingersTest, OneOnAButtonDoesNotAim)
{
    auto& button = TouchScreen::Add<Key>(ui.desk, {100, 40});
    button.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    button.SetVerticalAlignment(UIElement::VerticalAlignmentType::Top);
    ui.root->SetAllowMultiTouch(true);
    World::Frame(frame);
    Begin(1, {500, 300});
    // Touches count y from the bottom: on a screen 640 high, 620 is 20 below the top, the middle
    // of the button.
    Put(2, {50, 620}, TouchPhase::Began);
    EXPECT_EQ(Update(), Vector2::zero);
    EXPECT_EQ(button.TakeNotes(), "click");
    EXPECT_FALSE(controls.GetPinchZoom());
    Put(1, {511, 300});
    EXPECT_NEAR(Update().x, 10, 0.01f);
}

TEST_F(FingersTest, APowerUpIsNotSpentByACall)
{
    auto& button = TouchScreen::Add<UIDecorator>(ui.desk, {100, 100});
    World::Frame(frame);
    UIHelperTouchDetectRegion finger(&button);
    // Puts a finger on the middle of the button, ends the touch in the given way and tells whether
    // the power-up went off in the frame in which the hold ended. Lifting the finger sets it off,
    // but a release of all input doesn't.
    const auto isUsedAfter = [&](const std::function<void()>& end) {
        Put(1, {568, 320}, TouchPhase::Began);
        World::Frame(frame);
        finger.Update();
        EXPECT_TRUE(finger.TouchHeld());
        end();
        World::Frame(frame);
        finger.Update();
        EXPECT_FALSE(finger.TouchHeld());
        return controls.GetPowerupActivated(&finger, PowerUpType::Scanner);
    };
    EXPECT_TRUE(isUsedAfter([] { Put(1, {568, 320}, TouchPhase::Ended); }));
    World::Frame(frame);
    EXPECT_FALSE(isUsedAfter(&Input::ReleaseAll));
    World::Frame(frame);
    EXPECT_FALSE(isUsedAfter([] {
        World::SetPaused(true);
        Input::ReleaseAll();
    }));
}

TEST_F(PlatformInputManagerTest, AClickBehindALockedPointerPressesNothing)
{
    Window::Open("Test", 1136, 640, Window::Place::Offscreen);
    auto& button = TouchScreen::Add<Key>(ui.desk, {400, 400});
    World::Frame(frame);
    for (const bool isLocked : {true, false}) {
        Input::SetPointer(!isLocked, isLocked);
        SDL_Event click{.type = SDL_FINGERDOWN};
        // SDL marks touches that it makes from the mouse with this id. Their positions run from 0
        // to 1, so 0.5 is the middle of the window.
        click.tfinger.touchId = SDL_MOUSE_TOUCHID;
        click.tfinger.x = click.tfinger.y = 0.5f;
        SDL_PushEvent(&click);
        World::Frame(frame);
        World::Frame(frame);
        EXPECT_EQ(button.TakeNotes().starts_with("click"), !isLocked);
    }
    Window::Close();
}

TEST_F(PlatformInputManagerTest, TheMouseAimsAsFarAtAnyFrameRate)
{
    PlayerController::playerSettings->aimTouchDamping = 0.4f;
    // Spreads 60 units of movement over 0.1 s, whatever the number of frames: 60 frames move 1
    // each, 12 frames move 5 each. The sum stays below 60 because the damping still holds some
    // back at the end.
    const auto move = [&](int frames) {
        World::Frame(frame);
        Vector2 sum;
        for (int i = 0; i < frames; ++i) {
            Input::Send(MouseMove{{}, {60.f / static_cast<float>(frames), 0}});
            World::Frame(0.1f / static_cast<float>(frames));
            controls.UpdateAimInputs(nullptr);
            sum += controls.GetAim().value_or(Vector2::zero);
        }
        return sum.x;
    };
    const float fast = move(60);
    EXPECT_GT(fast, 40);
    EXPECT_LT(fast, 60);
    EXPECT_NEAR(move(12), fast, 3);
}

TEST_F(PlatformInputManagerTest, TipsNameTheKeysWhileThePlayerHasSome)
{
    auto& object = TouchScreen::Add<UITextBlock>(ui.desk, {100, 40}).GetSceneObject();
    // Static, so that the provider below can reach it without a capture.
    static Global<Ref<XUIControlTip>> tip;
    *tip = &object.AddComponent<XUIControlTip>();
    (*tip)->uiTextBlockMain = object.GetComponent<UITextBlock>();
    controls.AddControlTipProvider(Bind([] {
        std::vector<XUIControlTip*> tips;
        PlatformInputManager::AddControlTip(tips, *tip, Controls::ZoomOut, nullptr, 0);
        return tips;
    }));
    MetaConstsManager::metaConsts->pauseMenuSettings_controlTips = true;
    World::Frame(frame);
    EXPECT_EQ((*tip)->uiTextBlockMain->GetText(), "MouseWheelDown\nQ");
    EXPECT_EQ((*tip)->GetUIElement()->GetMargin().top, -32);
    EXPECT_TRUE((*tip)->GetUIElement()->GetIsVisibleInHierarchy());
    // A player who touches has no keys to be told about, so the tip hides in the next frame.
    controls.SetControlScheme(Touch);
    World::Frame(frame);
    EXPECT_FALSE((*tip)->GetUIElement()->GetIsVisibleInHierarchy());
}

} // namespace
