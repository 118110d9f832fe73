/*
 * Touches a button and checks what its listeners hear and how its state and its border follow. Two
 * components that work on a button are tested as well: one sets properties by the state of the
 * control, the other lets the button appear. ButtonScreen lays out the button and writes the
 * events it listens to into one text, which Take hands out and empties, so an expectation covers
 * what came since the last call. Several tests end a touch in an unusual way and then tap once
 * more, to see that nothing of it is left in the button.
 */
#include "ui/framework/controls/UIButton.h"

#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/controls/UIButtonFadeIn.h"
#include "ui/framework/controls/UIControlStateModifier.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"

namespace
{

constexpr Vector2 middle = TouchScreen::middle;

/// A button whose events are written down.
struct ButtonScreen : TouchScreen {
    ButtonScreen() : button(Add<UIButton>(desk, {100, 40}))
    {
        // Long clicks and hard presses are not listened to here. A test that wants them in the
        // text adds them itself.
        Listen(button.onClickEvent, "click");
        Listen(button.onReleaseEvent, "release");
        Listen(button.onLeaveEvent, "leave");
        World::Frame(0.1f);
    }
    void Listen(UIButton::TouchListeners& event, const char* name)
    {
        // The listener keeps this screen's address and the bare pointer to the name, so the screen
        // must stay where it is and the name should be a literal.
        event.Add(Bind([this, name](UIControl& control) {
            EXPECT_EQ(&control, &button);
            heard += fmt::format("{} ", name);
        }));
    }
    // Each word has a space after it, so the expected texts end with one.
    std::string Take() { return std::exchange(heard, ""); }

    UIButton& button;
    std::string heard;
};

} // namespace

TEST(UIButtonTest, TellsOfTouchesUnlessItIsDisabled)
{
    for (const bool disabled : {false, true}) {
        for (const bool operateDisabled : {false, true}) {
            SCOPED_TRACE(fmt::format("{} {}", disabled, operateDisabled));
            ButtonScreen ui;
            ui.button.SetDisabled(disabled);
            ui.button.SetOperateDisabled(operateDisabled);
            // Of the four combinations just one is deaf: disabled without operateDisabled. Then
            // the state stays normal as well, while a button that was tapped keeps the focus.
            const bool takesTouches = !disabled || operateDisabled;
            ui.Tap(middle);
            EXPECT_EQ(ui.Take(), takesTouches ? "click release " : "");
            EXPECT_EQ(ui.button.GetState(), takesTouches ? UIControl::StateType::Focus : UIControl::StateType::Normal);
            ui.Press(middle);
            // 60 from the middle is outside the half height of 20, so this is a leave.
            ui.Lift(middle + Vector2{0, 60});
            EXPECT_EQ(ui.Take(), takesTouches ? "click leave " : "");
        }
    }
}

TEST(UIButtonTest, TellsOnceOfALongClick)
{
    ButtonScreen ui;
    ui.Listen(ui.button.onLongClickEvent, "long");
    // Has to be longer than the press and four drags, and shorter than these with twenty more.
    ui.button.longClickTime = 0.55f;
    ui.Press(middle); // In two frames.
    for (int i = 0; i < 4; ++i)
        ui.Drag(middle);
    EXPECT_EQ(ui.Take(), "click ");
    // Goes on long after the time is up, to show that the long click isn't repeated.
    for (int i = 0; i < 20; ++i)
        ui.Drag(middle);
    EXPECT_EQ(ui.Take(), "long ");
    ui.Lift(middle);
    EXPECT_EQ(ui.Take(), "release ");
    ui.Tap(middle);
    // Two seconds without a finger: lifting it must have stopped the clock, or a "long" would
    // follow.
    for (int i = 0; i < 20; ++i)
        World::Frame(0.1f);
    EXPECT_EQ(ui.Take(), "click release ");
}

TEST(UIButtonTest, AHardPressTakesThePlaceOfTheRelease)
{
    // One touch and one frame for each call, since Press and Drag take no pressure.
    const auto send = [](TouchPhase phase, float pressure) {
        Input::Send(Touch{.fingerId = 1, .position = middle, .phase = phase, .pressure = pressure, .maximumPressure = 6});
        World::Frame(0.1f);
    };
    const auto tap = [&] {
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended})
            send(phase, 1);
    };
    ButtonScreen ui;
    ui.Listen(ui.button.onPressureTouchEvent, "hard");
    Input::touchPressureSupported = true;
    send(TouchPhase::Began, 1);
    // Just too weak. The press is hard from 3.5 on, out of a maximum of 6.
    send(TouchPhase::Moved, 3.4f);
    EXPECT_EQ(ui.Take(), "click ");
    send(TouchPhase::Moved, 3.5f);
    // Pressing harder still must not tell of it again, and the lift after it brings neither a
    // release nor a leave.
    send(TouchPhase::Moved, 6);
    send(TouchPhase::Ended, 0);
    EXPECT_EQ(ui.Take(), "hard ");
    tap();
    EXPECT_EQ(ui.Take(), "click release ");

    // What it opens may switch the button off before the finger is lifted.
    send(TouchPhase::Began, 1);
    send(TouchPhase::Moved, 6);
    ui.button.GetSceneObject().SetActive(false);
    // The button is off and can't hear of this. If it still remembered the hard press afterwards,
    // the next tap would lose its release.
    send(TouchPhase::Ended, 0);
    ui.button.GetSceneObject().SetActive(true);
    World::Frame(0.1f);
    EXPECT_EQ(ui.Take(), "click hard ");
    tap();
    EXPECT_EQ(ui.Take(), "click release ");
}

TEST(UIButtonTest, ItsBorderShowsThatItIsPressed)
{
    ButtonScreen ui;
    auto& border = UIElement::Create<UIBorder>(&ui.button);
    border.SetAtlasSprite("Blue");
    ui.Press(middle);
    EXPECT_EQ(border.GetAtlasSprite(), "Blue");
    // Switched on while the button is down, so the test lifts and presses again before it looks at
    // the border.
    ui.button.SetUpdateBorder(true);
    ui.Lift(middle);
    ui.Press(middle);
    EXPECT_EQ(border.GetAtlasSprite(), "Blue down");
    // Updating a border that already shows the pressed sprite must not add " down" a second time.
    ui.button.UpdateDisplayState(true);
    EXPECT_EQ(border.GetAtlasSprite(), "Blue down");
    ui.Lift(middle);
    EXPECT_EQ(border.GetAtlasSprite(), "Blue");
}

TEST(UIButtonTest, ComesUpAgainWhenNobodyTellsThatItsTouchEnded)
{
    struct Case {
        const char* name;
        // Ends the touch without the button hearing of it. The button has to find out by itself in
        // the next frame.
        void (*end)(ButtonScreen& ui); ///< the finger is on the button
    };
    const Case cases[] = {
        {"events are blocked",
         [](ButtonScreen& ui) {
             UIManager::PushBlockControlEvents();
             ui.Lift(middle);
             UIManager::PopBlockControlEvents();
         }},
        {"the root forgets its touches", [](ButtonScreen& ui) { ui.root->ClearInput(); }},
        {"the screen is switched off and on",
         [](ButtonScreen& ui) {
             ui.root->Deactivate();
             ui.Lift(middle);
             ui.root->Activate();
             // The screen has just appeared again, and a touch where the last one was might be
             // ignored. This lets the tap at the end of the test count.
             UIRoot::ExpectTouch();
         }},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        ButtonScreen ui;
        auto& border = UIElement::Create<UIBorder>(&ui.button);
        border.SetAtlasSprite("Blue");
        ui.button.SetUpdateBorder(true);
        ui.Press(middle);
        EXPECT_EQ(border.GetAtlasSprite(), "Blue down");
        each.end(ui);
        World::Frame(0.1f);
        EXPECT_EQ(border.GetAtlasSprite(), "Blue");
        EXPECT_EQ(ui.button.GetState(), UIControl::StateType::Normal);
        // In two of the cases the finger is up already, in the other one it's lifted here. Either
        // way there must be just one leave and no release.
        ui.Lift(middle);
        EXPECT_EQ(ui.Take(), "click leave ") << "Its listeners let go, too.";
        ui.Tap(middle);
        EXPECT_EQ(ui.Take(), "click release ");
    }
}

TEST(UIButtonTest, IsOnlyReleasedIfItWasPressed)
{
    ButtonScreen ui;
    // The click was held back, so neither a lift on the button nor one beside it may be heard,
    // although events are no longer blocked by then.
    for (const Vector2 end : {middle, middle + Vector2{0, 60}}) {
        UIManager::PushBlockControlEvents();
        ui.Press(middle);
        UIManager::PopBlockControlEvents();
        ui.Lift(end);
        EXPECT_EQ(ui.Take(), "");
    }
    // Tells of a release without any touch before it, but not if the button is disabled. The frame
    // below makes sure that it isn't just late.
    ui.button.ForceReleaseEvent();
    EXPECT_EQ(ui.Take(), "release ");
    ui.button.SetDisabled(true);
    ui.button.ForceReleaseEvent();
    World::Frame(0.1f);
    EXPECT_EQ(ui.Take(), "");
}

TEST(UIButtonTest, TheStateOfAControlSetsProperties)
{
    using Value = UIControlStateModifier::ModifierValue;
    using enum UIControl::StateType;
    ButtonScreen ui;
    auto& border = UIElement::Create<UIBorder>(&ui.button);
    // Not on the screen: it just holds the values that the border should take on while the button
    // is pressed.
    auto& model = UIElement::Create<UIBorder>();
    auto& atlas = World::CreateAsset<UIAtlas>();
    model.SetVertexColour({1, 0, 0, 1});
    model.SetVisibility(UIElement::VisibilityType::Hidden);
    model.SetAtlas(&atlas);
    model.SetAtlasSprite("Red");
    model.SetWidth(20);
    model.SetFill(true);
    model.SetZIndex(3);
    model.SetOffset({4, 5});
    model.SetRotation({0, 0, 6});
    // Sits on the border, yet it follows the state of the button around it.
    auto& modifier = border.GetSceneObject().AddComponent<UIControlStateModifier>();
    const auto names = {"VertexColour", "Visibility", "Atlas", "AtlasSprite", "Width", "Fill", "ZIndex", "Offset", "Rotation"};
    for (const char* name : names)
        modifier.modifiers.push_back({Pressed, name, Value(name, model)});
    // A value may be set on another property than the one it was read from, as long as the type
    // fits: the width of 20 becomes the height.
    modifier.modifiers.push_back({Pressed, "Height", Value("Width", model)});
    // A name that doesn't exist must be passed over without keeping the other entries from being
    // applied.
    modifier.modifiers.push_back({Pressed, "Unknown", Value("Width", model)});
    // The value is read here, while the width is still unset, which is NaN. So the focus after the
    // lift takes back the 20 that the press has set.
    modifier.modifiers.push_back({Focus, "Width", Value("Width", border)});
    World::Frame(0.1f);
    EXPECT_TRUE(std::isnan(border.GetWidth()));

    ui.Press(middle);
    const reflect::Type& type = *reflect::TypeOf<UIBorder>();
    for (const char* name : names)
        EXPECT_TRUE(reflect::GetMember(type, &border, name) == reflect::GetMember(type, &model, name)) << name;
    EXPECT_EQ(border.GetHeight(), 20);
    EXPECT_EQ(Value("Atlas", model).objectType, "UIAtlas");
    // A property whose type can't be held gives an invalid value, whereas applying a value to a
    // property of another type, as below, throws.
    EXPECT_EQ(Value("Margin", model).type, Value::ValueType::Type_Invalid);
    EXPECT_THROW(Value("Visibility", model).Apply("Width", border), std::invalid_argument);
    ui.Lift(middle);
    EXPECT_TRUE(std::isnan(border.GetWidth()));
    // No entry names this state, and what another state has set isn't undone by itself. To get a
    // property back, an entry is needed, as the one for the width in Focus.
    ui.button.SetState(Normal);
    World::Frame(0.1f);
    EXPECT_EQ(border.GetHeight(), 20) << "Nothing says how it's normally.";
}

TEST(UIButtonTest, AppearsAsALineThatGrows)
{
    ButtonScreen ui;
    auto& content = UIElement::Create<UIBorder>(&ui.button);
    const auto addBorder = [&]() -> UIBorder& {
        auto& border = ui.Add<UIBorder>(ui.desk, {100, 40});
        World::Frame(0.1f);
        return border;
    };
    auto& cover = addBorder();
    auto& top = addBorder();
    auto& bottom = addBorder();
    auto& fadeIn = ui.button.GetSceneObject().AddComponent<UIButtonFadeIn>();
    // None of the elements is set yet. This callback must not run, not even when the later fade is
    // complete.
    fadeIn.FadeIn(Bind([] { ADD_FAILURE(); }));
    fadeIn.scalingElement = &content;
    fadeIn.coveringBorder = &cover;
    fadeIn.borderTop = &top;
    fadeIn.borderBottom = &bottom;
    fadeIn.time1 = fadeIn.time2 = 0.2f;
    int completed = 0;
    fadeIn.FadeIn(Bind([&] { ++completed; }));
    World::Frame(0.3f);
    // Begins from the start again after 0.3 s, but the callback of the first call isn't lost: both
    // are called at the end.
    fadeIn.FadeIn(Bind([&] { ++completed; })); // Somebody shows it again.

    // The numbers fit a start at 0.25 s. The line widens for 0.2 s, so at 0.3 s it's a quarter
    // done: 0.025 + 0.975 * 0.25 = 0.26875. From 0.45 s on it grows in height for another 0.2 s,
    // and the borders move along by 320 times that scale: 0.2875 * 320 = 92. From 0.65 s on the
    // cover fades within 0.3 s, so at 0.7 s its alpha is 1 - 0.05 / 0.3 = 0.8333.
    struct Step {
        float scaleX, scaleY, offset, alpha;
    };
    // After 0.1 s, 0.2 s and so on.
    const Step steps[] = {{0, 0, 0, 1},         {0, 0, 0, 1},         {0.26875f, 0.05f, 0, 1}, {0.75625f, 0.05f, 0, 1}, {1, 0.2875f, 92, 1},
                          {1, 0.7625f, 244, 1}, {1, 1, 320, 0.8333f}, {1, 1, 320, 0.5f},       {1, 1, 320, 0.1667f}};
    World::Frame(0); // The time of the frame in which it began passed before.
    for (const Step& step : steps) {
        SCOPED_TRACE(&step - steps);
        World::Frame(0.1f);
        EXPECT_NEAR(content.GetScale().x, step.scaleX, 1e-3f);
        EXPECT_NEAR(content.GetScale().y, step.scaleY, 1e-3f);
        EXPECT_NEAR(top.GetScale().x, step.scaleX, 1e-3f);
        EXPECT_NEAR(top.GetOffset().y, -step.offset, 1e-3f);
        EXPECT_NEAR(bottom.GetOffset().y, step.offset, 1e-3f);
        EXPECT_NEAR(cover.GetVertexColour().a, step.alpha, 1e-3f);
        EXPECT_EQ(cover.GetVisibility(), UIElement::VisibilityType::Visible);
        EXPECT_EQ(completed, 0);
    }
    // At 1 s the fade, which ends at 0.95 s, is over. Just now the cover is hidden and the
    // callbacks are called.
    World::Frame(0.1f);
    EXPECT_EQ(cover.GetVisibility(), UIElement::VisibilityType::Hidden);
    EXPECT_EQ(completed, 2);
}
