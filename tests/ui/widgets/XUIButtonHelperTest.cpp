/*
 * Checks how the button helper turns touches into events for its owner and states into looks. The
 * screen makes the sample's button and joins the names of the events it hears in one string, which
 * Take returns and empties, so the order and number of events are compared at once. The later
 * tests switch the helper between its state types, attach it to a button in a scroll viewer and
 * add a look of their own.
 */
#include "ui/widgets/XUIButtonHelper.h"

#include "core/Helper.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "tests/ui/framework/TouchScreen.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"

namespace
{

using StateType = XUIButtonHelper::StateType;

constexpr Vector2 middle = TouchScreen::middle;

/// The button of the sample, which writes down what it tells its owner.
struct HelperScreen : TouchScreen {
    // Without a parent the button goes right onto the desk.
    explicit HelperScreen(UIElement* parent = nullptr)
    {
        Files::packageFolder = "sample";
        button = &Widget::Make<XUIButtonHelper>(*Assets::Load<SceneObject>("templates/widgets/Button.json"),
                                                (parent ? parent : &desk)->GetTransform());
        border = Helper::FindInChildren<UIBorder>(button, "Border");
        overlay = Helper::FindInChildren(button, "Border: Disabled Overlay");
        button->SetEventHandler(Note("click"));
        button->SetHoldEventHandler(Note("hold"));
        button->SetLeaveEventHandler(Note("leave"));
        button->SetDisabledEventHandler(Note("disabled"));
        button->InstallEventHandlers();
        World::Frame(0.1f);
    }
    ~HelperScreen() { Files::packageFolder.clear(); }

    // The handler keeps a pointer to this screen, so the screen must stay where it is while the
    // button can call it.
    XUIButtonHelper::Handler Note(const char* name)
    {
        return Bind([this, name](UIControl&) { heard += fmt::format("{} ", name); });
    }
    std::string Take() { return std::exchange(heard, ""); }

    XUIButtonHelper* button;
    UIBorder* border;
    SceneObject* overlay;
    std::string heard;
};

} // namespace

TEST(XUIButtonHelperTest, TellsItsOwnerWhatThePlayerMeans)
{
    HelperScreen ui;
    // Two gestures: a tap, which should give "hold click", and a press that is lifted outside the
    // button, which should give "hold leave".
    const auto tapAndLeave = [&] {
        ui.Tap(middle);
        ui.Press(middle);
        ui.Lift({10, 600});
        return ui.Take();
    };
    EXPECT_EQ(tapAndLeave(), "hold click hold leave ");
    ui.button->DisableButton();
    // Only the tap tells of the disabled button; the touch that left it says nothing.
    EXPECT_EQ(tapAndLeave(), "disabled ");
    ui.button->EnableButton();
    UIHelper::isWaiting = Bind([] { return true; });
    EXPECT_EQ(tapAndLeave(), "");
    // With this off, the button answers even though isWaiting still returns true.
    ui.button->ignorePressIfWaitDlgActive = false;
    EXPECT_EQ(tapAndLeave(), "hold click hold leave ");
    // The function is static and would silence the buttons of later tests.
    UIHelper::isWaiting = nullptr;

    ui.button->SetLongEventHandler(ui.Note("long"));
    ui.Press(middle);
    // The finger stays on its spot for twelve steps, long enough for a long press. The lift after
    // it is no click any more.
    for (int i = 0; i < 12; ++i)
        ui.Drag(middle);
    ui.Lift(middle);
    EXPECT_EQ(ui.Take(), "hold long ");

    ui.button->RemoveEventHandlers();
    EXPECT_EQ(tapAndLeave(), "");
    // The button listens again after this. The hold handler from the constructor is still set, so
    // only the click has been replaced.
    ui.button->WhenClicked(Bind([&] { ui.heard += "bought "; }));
    ui.Tap(middle);
    EXPECT_EQ(ui.Take(), "hold bought ");
}

TEST(XUIButtonHelperTest, ShowsItsState)
{
    HelperScreen ui;
    // Puts the sprite and the overlay for disabled buttons in one string, so both are checked
    // together.
    const auto look = [&] { return ui.border->GetAtlasSprite() + (ui.overlay->IsActiveSelf() ? ", off" : ""); };
    EXPECT_EQ(look(), "Button_Blue");
    ui.Press(middle);
    EXPECT_EQ(look(), "Button_Blue down");
    // This happens during a press, and the disabled look wins over the pressed one.
    ui.button->DisableButton();
    EXPECT_EQ(look(), "Basic button, off");
    ui.Lift(middle);
    ui.button->EnableButton();
    EXPECT_EQ(look(), "Button_Blue") << "The touch ended while it was disabled.";

    ui.button->SetBorderSprite("Button_Green", false);
    ui.button->SetReleasedStateDelay(0.15f);
    ui.Press(middle);
    EXPECT_EQ(look(), "Button_Green down");
    // Only the end of the touch is sent, so the released look is still waiting for its 0.15
    // seconds. The frame of 0.2 below is longer than that.
    ui.Send(TouchPhase::Ended, middle);
    EXPECT_EQ(look(), "Button_Green down");
    World::Frame(0.2f);
    EXPECT_EQ(look(), "Button_Green");

    ui.Press(middle);
    // The button no longer hears the finger lift, so removing the handlers has to release it, or
    // it would look pressed for good.
    ui.button->RemoveEventHandlers();
    World::Frame(0.2f);
    EXPECT_EQ(look(), "Button_Green") << "Nobody will tell of the end of that touch.";
    ui.button->DisableButton();
    // Brings back the sprite from before SetBorderSprite and takes away the disabled overlay too.
    ui.button->RestoreToOriginal();
    EXPECT_EQ(look(), "Button_Blue");
}

TEST(XUIButtonHelperTest, EachTypeChangesOtherParts)
{
    HelperScreen ui;
    UITextBlock& label = *ui.button->GetUITextBlock();
    constexpr Color colour{0.2f, 0.3f, 0.4f, 0.5f};
    const auto getLook = [&](bool enabled) {
        ui.button->EnableButton(enabled, true);
        return std::pair(ui.border->GetVertexColour(), label.GetFontColour());
    };
    // The colour is set before the type, because the helper takes the border's present colour as
    // the normal one to return to.
    ui.border->SetVertexColour(colour);
    ui.button->SetState(StateType::AnimateBorderColours);
    EXPECT_EQ(getLook(false), std::pair(Color(20, 255, 255, 255) / 255, Color(117, 117, 117, 255) / 255));
    EXPECT_EQ(getLook(true), std::pair(colour, Color::white));
    ui.Press(middle);
    // A press doubles red, green and blue, so 0.2 becomes 0.4, while the alpha of 0.5 stays.
    EXPECT_EQ(ui.border->GetVertexColour(), Color(0.4f, 0.6f, 0.8f, 0.5f));
    ui.Lift(middle);

    ui.button->SetState(StateType::GameMajor);
    // This type brings a sprite of its own, which replaces the one of the template.
    EXPECT_EQ(ui.border->GetAtlasSprite(), "Button_Orange");
    ui.button->SetBorderSprite("Button_Yellow", true);
    // On the yellow sprite the label is black, and grey when disabled, where the type before had
    // white.
    EXPECT_EQ(getLook(true).second, Color(0, 0, 0, 254) / 255);
    EXPECT_EQ(getLook(false).second, Color(160, 160, 160, 254) / 255);

    auto& image = UIElement::Create<UIImage>(&ui.desk);
    image.SetName("Any");
    image.SetVertexColour(colour);
    // The image must be below the border before the type is set, since SetState looks for the
    // parts to change.
    image.GetTransform().SetParent(&ui.border->GetTransform(), false);
    ui.button->SetState(StateType::AnimateMultiImageBrightness);
    ui.button->EnableButton(false, true);
    // Disabled images keep 0.4 of their brightness: 0.2 * 0.4 = 0.08.
    EXPECT_NEAR(image.GetVertexColour().r, 0.08f, 1e-5f);
}

TEST(XUIButtonHelperTest, ATouchThatMayScrollIsShownLater)
{
    HelperScreen ui;
    auto& viewer = UIElement::Create<UIScrollViewer>(&ui.desk);
    auto* inViewer = XUIButtonHelper::Attach(&TouchScreen::Add<UIButton>(viewer, {100, 40}), StateType::AnimateBorderColours);
    auto& border = UIElement::Create<UIBorder>(&*inViewer->GetUI());
    border.SetName("Border");
    // A button has one helper at most: attaching again returns the one that is there.
    EXPECT_EQ(XUIButtonHelper::Attach(inViewer->GetUIButton(), StateType::GameMajor), inViewer);
    inViewer->SetState(StateType::AnimateBorderColoursTween); // Now it has a border.
    World::Frame(0.01f);
    // Called directly, so the time runs from here without a real touch.
    inViewer->XUIButtonOnHold(*inViewer->GetUIButton());
    // After 0.05 seconds the press doesn't show yet, as it might become a scroll. After 0.11 in
    // all the border has its doubled colour.
    World::Frame(0.05f);
    EXPECT_EQ(border.GetVertexColour(), Color::white);
    World::Frame(0.06f);
    EXPECT_EQ(border.GetVertexColour(), Color(2, 2, 2, 1));
}

TEST(XUIButtonHelperTest, OtherLooksCanBeAdded)
{
    HelperScreen ui;
    auto scale = std::make_unique<FXTweenScaleItem>(*ui.border);
    // Only the pressed state gets a scale; the released one is the border's own.
    scale->states[ButtonState::Pressed] = {2, 2};
    // The helper owns the item from here on, and the local pointer is empty.
    ui.button->AddItem(std::move(scale));
    ui.button->XUIButtonOnHold(*ui.button->GetUIButton());
    // After 0.2 seconds the border is growing, and after 0.4 it has the full scale.
    World::Frame(0.2f);
    EXPECT_GT(ui.border->GetScale().x, 1);
    World::Frame(0.2f);
    EXPECT_EQ(ui.border->GetScale(), Vector2(2, 2));
    // No frame follows, so the scale must be back at once and not through another animation.
    ui.button->RestoreToOriginal();
    EXPECT_EQ(ui.border->GetScale(), Vector2::one);
}
