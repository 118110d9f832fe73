/*
 * Gives a button its looks and turns its touches into calls of delegates. WhenBound finds the
 * parts by name, applies the game skin if the type has one and fills fxItemList with the looks of
 * that type. The touch handlers set isHeld, EnableButton and SelectButton set the other two flags,
 * and Skin derives one ButtonState from the three, which the items then show at once or after a
 * delay. A colour or sprite that must outlast the next Skin has to be set in the items, not just
 * on the element.
 */
#include "ui/widgets/XUIButtonHelper.h"

#include "core/Helper.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextTyper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum ButtonState;

namespace
{

constexpr std::string_view pressedSpriteSuffix = " down";
constexpr const char* disabledBorderSprite = "Basic button";

// Written in steps of 0 to 255 and divided into the range 0 to 1, so 20 becomes about 0.08.
constexpr Color colorBorderDisabled = Color{20, 255, 255, 255} / 255;
constexpr Color colorBorderDesignDisabled = Color{50, 50, 50, 160} / 255;
constexpr Color colorTextDisabled = Color{117, 117, 117, 255} / 255;

// Of the game's own buttons.
constexpr Color colourGameBorder = Color{255, 255, 255, 254} / 255;
constexpr Color colourGameBorderGreyed = Color{0, 255, 255, 254} / 255;
constexpr Color colourGameBorderDisabled = Color{0, 192, 255, 254} / 255;
constexpr Color colourButtonTextDefault = Color{255, 255, 255, 254} / 255;
constexpr Color colourButtonTextDefaultIAP = Color{0, 0, 0, 254} / 255;
constexpr Color colourButtonTextDisabled = Color{160, 160, 160, 254} / 255;

constexpr float pressedStateDelayInViewer = 0.1f; ///< in seconds, as the touch may be about to scroll

/// The states of a border get the sprites that go with its own.
void DeriveSprites(FXAtlasItem& item, UIAtlas* atlas, const std::string& sprite)
{
    // "Basic button" would look for "Basic button down". If the atlas lacks a sprite, the state
    // keeps the one it has, which is the border's own after the item's constructor or after Set
    // for all states.
    const std::string pressed = sprite + std::string(pressedSpriteSuffix);
    if (atlas && atlas->ContainsSprite(pressed))
        item.Set(Pressed, pressed);
    if (atlas && atlas->ContainsSprite(disabledBorderSprite))
        item.Set(Disabled, disabledBorderSprite);
}

} // namespace

/// What has a name that looks refer to, from the first to the last.
struct XUIButtonHelper::Parts {
    // Holds at most one border unless hasMultipleBorders is set; the same goes for darkBorders.
    std::vector<UIBorder*> borders;
    std::vector<UIBorder*> darkBorders;
    UIBorder* glow = nullptr;
    UIImage* image2 = nullptr;
};

// ---- Binding

XUIButtonHelper* XUIButtonHelper::Attach(UIButton* button, StateType stateType)
{
    if (!button)
        return nullptr;
    SceneObject& object = button->GetSceneObject();
    // A helper that is there already is returned as it is, and stateType is then ignored.
    if (auto* present = object.GetComponent<XUIButtonHelper>())
        return present;
    auto& added = object.AddComponent<XUIButtonHelper>();
    BindAll(object);
    added.SetState(stateType);
    return &added;
}

void XUIButtonHelper::SetState(StateType value)
{
    // The looks depend on the type, so a new one binds again and rebuilds them; the same one costs
    // nothing.
    if (std::exchange(stateType, value) != value)
        WhenBound();
}

void XUIButtonHelper::WhenBound()
{
    const SceneObject& object = GetSceneObject();
    uiButton = object.GetComponent<UIButton>();
    if (!uiButton)
        return;
    uiBorder = Helper::FindInChildren<UIBorder>(&object, "Border");
    uiBorderDesign = Helper::FindInChildren<UIBorder>(&object, "Border: Design");
    uiImage = Helper::FindInChildren<UIImage>(&object, "Image");
    uiTextBlock = Helper::FindInChildren<UITextBlock>(&object, "TextBlock");
    notifyIcon = object.GetComponentInChildren<XUINotifyIcon>(true);
    if (uiBorder && uiBorderDesign)
        uiBorderDesign->GetSceneObject().SetLayer(uiBorder->GetSceneObject().GetLayer());
    // Must come before AddLooks, as the items take the look they find for their original and base.
    if (uiBorder && IsGameSkin())
        ApplyGameSkin();
    // The old items go without Revert, so the new ones start from whatever the elements show now.
    fxItemList.clear();
    AddLooks();
}

void XUIButtonHelper::ApplyGameSkin()
{
    const char* sprite = stateType == StateType::GameMajor    ? "Button_Orange"
                         : stateType == StateType::GameGreyed ? "Button_Grey"
                                                              : "Button_Blue";
    uiBorder->SetType(UIBorder::BorderType::NineSlice);
    uiBorder->SetSetBorderFromSprite(false);
    uiBorder->SetBorder({3, 3, 3, 3});
    uiBorder->SetSpriteType(UIBorder::BorderSpriteType::Atlas);
    // The atlas that has the sprite is preferred, then that of the notify icon. If neither is
    // found, the border keeps its own atlas and gets just the sprite name.
    UIAtlas* atlas = UIAtlas::FindWithSprite(sprite);
    if (!atlas && notifyIcon && notifyIcon->uiImageMain)
        atlas = notifyIcon->uiImageMain->GetAtlas();
    if (atlas)
        uiBorder->SetAtlas(atlas);
    uiBorder->SetAtlasSprite(sprite);
    uiBorder->SetVertexColour(colourGameBorder);
}

template<class Item>
Item* XUIButtonHelper::Add(UIElement* target)
{
    if (!target)
        return nullptr;
    // The list owns the item. The returned pointer stays good while the list grows, since only the
    // unique_ptrs move, but not after WhenBound clears it.
    auto item = std::make_unique<Item>(*target);
    Item* added = item.get();
    fxItemList.push_back(std::move(item));
    return added;
}

void XUIButtonHelper::AddColours(UIElement* target, std::optional<FXColourItem::ColourState> pressed,
                                 std::optional<FXColourItem::ColourState> disabled)
{
    // A float becomes a scaler and a Color a preset. Default and Selected get no value, so they
    // show the base colour and FXColourItem::SetState can't change them.
    if (auto* item = Add<FXColourItem>(target)) {
        item->states[Pressed] = pressed;
        item->states[Disabled] = disabled;
    }
}

void XUIButtonHelper::AddLooks()
{
    Parts parts;
    std::vector<UIImage*> images;
    // An object with an image isn't checked for a border. Items added during this visit come
    // before those of the switch, and Apply follows that order.
    GetSceneObject().VisitSubtree([&](const SceneObject& object) {
        const std::string& name = object.GetName();
        if (auto* image = object.GetComponent<UIImage>()) {
            images.push_back(image);
            if (name == "Image2" && !parts.image2)
                parts.image2 = image;
            if (name == "Image:Highlight")
                if (auto* item = Add<FXVisibilityItem>(image))
                    item->states.values = {UIElement::VisibilityType::Visible, UIElement::VisibilityType::Visible,
                                           UIElement::VisibilityType::Hidden, UIElement::VisibilityType::Visible};
        } else if (auto* border = object.GetComponent<UIBorder>()) {
            if (name == "Border" && (parts.borders.empty() || hasMultipleBorders))
                parts.borders.push_back(border);
            else if (name == "Border:Dark" && (parts.darkBorders.empty() || hasMultipleBorders))
                parts.darkBorders.push_back(border);
            else if (name == "Border:Glow" && !parts.glow)
                parts.glow = border;
            else if (name == "Border: Disabled Overlay")
                if (auto* item = Add<FXActiveStateItem>(border))
                    item->states.values = {false, false, true, false};
        }
    });

    switch (stateType) {
    case StateType::AnimateGraphics:
        for (UIBorder* border : parts.borders) {
            // The borders in parts are never null, so Add gives an item here and can be
            // dereferenced.
            if (border->GetType() == UIBorder::BorderType::NineSlice)
                DeriveSprites(*Add<FXAtlasItem>(border), border->GetAtlas(), border->GetAtlasSprite());
        }
        break;
    case StateType::AnimateBorderColours:
    case StateType::AnimateBorderColoursNotSize:
    case StateType::AnimateBorderColoursTween:
    case StateType::AnimateBorderColoursTweenLesserScale:
        AddColourLooks(parts);
        break;
    case StateType::AnimateImageBrightness:
    case StateType::AnimateImageBrightnessAndScale:
    case StateType::AnimateImageBrightnessAndButtonScale:
        // A base of 0.4 shows as 0.8 when pressed and 0.2 when disabled.
        AddColours(uiImage, 2.f, 0.5f);
        break;
    case StateType::AnimateMultiImageBrightness:
        for (UIImage* image : images)
            AddColours(image, 2.f, 0.4f);
        break;
    case StateType::GamePrimary:
    case StateType::GameSecondary:
    case StateType::GameMajor:
        AddGameLooks(colourGameBorder, colourGameBorderDisabled);
        break;
    case StateType::GameGreyed:
        // Disabled has the same colour as Default here, so the border doesn't tell them apart.
        AddGameLooks(colourGameBorderGreyed, colourGameBorderGreyed);
        break;
    case StateType::Unknown:
    case StateType::AnimateSize:
    case StateType::AnimateSizeTween:
        break;
    }

    // Comes on top of the looks of any type, so uiImage may have both a colour item and a sprite
    // item. Disabled and Selected keep the image's own sprite.
    if (uiImage && uiImage->GetType() == UIImage::ImageType::Atlas) {
        auto* item = Add<FXAtlasItem>(uiImage);
        const std::string pressed = uiImage->GetAtlasSprite() + std::string(pressedSpriteSuffix);
        if (uiImage->GetAtlas() && uiImage->GetAtlas()->ContainsSprite(pressed))
            item->Set(Pressed, pressed);
    }
}

void XUIButtonHelper::AddColourLooks(const Parts& parts)
{
    // An empty pressed colour leaves the base, so text, design and images react to Disabled alone,
    // while the glow and the borders also brighten when pressed.
    AddColours(uiTextBlock, {}, colorTextDisabled);
    AddColours(uiBorderDesign, {}, colorBorderDesignDisabled);
    AddColours(parts.glow, 2.f, 0.5f);
    AddColours(uiImage, {}, 0.5f);
    AddColours(parts.image2, {}, 0.5f);
    for (UIBorder* border : parts.borders)
        AddColours(border, 2.f, colorBorderDisabled);
    for (UIBorder* border : parts.darkBorders)
        AddColours(border, 2.f, colorBorderDisabled);
}

void XUIButtonHelper::AddGameLooks(Color border, Color disabledBorder)
{
    // Default is a preset, so a new base colour doesn't show in it. Pressed is 1.5 times the base,
    // and Selected, which has no value, shows the base itself.
    if (auto* item = Add<FXColourItem>(uiBorder)) {
        item->states[Default] = border;
        item->states[Pressed] = 1.5f;
        item->states[Disabled] = disabledBorder;
    }
    for (UIElement* each : std::initializer_list<UIElement*>{uiImage, uiTextBlock})
        if (auto* item = Add<FXColourItem>(each)) {
            item->states[Default] = colourButtonTextDefault;
            item->states[Pressed] = colourButtonTextDefault;
            item->states[Disabled] = colourButtonTextDisabled;
        }
}

void XUIButtonHelper::WhenStarted()
{
    // Climbs until it finds a scroll viewer or runs out of elements. A root that passes through is
    // left by way of its transform's parent, so a viewer outside that root counts too; the climb
    // ends if that parent has no UIElement.
    UIElement* at = GetUI();
    while (at && !CastTo<UIScrollViewer>(at)) {
        const auto* root = CastTo<UIRoot>(at);
        const Transform* above = root && root->GetPassthrough() ? root->GetTransform().GetParent() : nullptr;
        at = above ? above->GetSceneObject().GetComponent<UIElement>() : at->GetParent();
    }
    if (at)
        pressedStateDelay = pressedStateDelayInViewer;
}

// ---- Touches

void XUIButtonHelper::WhenClicked(Callback<void()> handler)
{
    // The wrapper drops the control, for handlers that don't need to know which button it was.
    SetEventHandler(Bind([handler = std::move(handler)](UIControl&) { handler(); }));
    InstallEventHandlers();
}

void XUIButtonHelper::InstallEventHandlers()
{
    selfManagedHandlers = true;
    auto* button = GetSceneObject().GetComponent<UIButton>();
    if (!button)
        return;
    // Without this, installing twice would call the handlers twice. It also removes what others
    // have added to the button's events.
    button->ResetAllEvents();
    // The names are shifted: the button's click event begins the hold, and its release event is
    // what counts as a click here.
    button->onReleaseEvent.Add(Bind<&XUIButtonHelper::XUIButtonOnClick>(this));
    button->onClickEvent.Add(Bind<&XUIButtonHelper::XUIButtonOnHold>(this));
    button->onLeaveEvent.Add(Bind<&XUIButtonHelper::XUIButtonOnLeave>(this));
    button->onLongClickEvent.Add(Bind<&XUIButtonHelper::XUIButtonOnLongClick>(this));
}

void XUIButtonHelper::InstallEventHandlers(std::int32_t userData)
{
    InstallEventHandlers();
    if (auto* button = GetSceneObject().GetComponent<UIButton>())
        button->UserData = userData;
}

void XUIButtonHelper::RemoveEventHandlers()
{
    selfManagedHandlers = false;
    if (uiButton)
        uiButton->ResetAllEvents();
    // Comes after the events are removed: a touch still going on could no longer end by itself,
    // and the pressed look would stay.
    EndTouch();
}

/// Nobody will tell of its end.
void XUIButtonHelper::EndTouch()
{
    if (std::exchange(isHeld, false))
        Skin();
}

void XUIButtonHelper::XUIButtonOnClick(UIControl& control)
{
    // Cleared before the test, so a button disabled during the touch doesn't stay held.
    isHeld = false;
    if (!isEnabled)
        return CheckCallActionDelegate(onClickDisabled, control);
    XUIAudioHelper::Play(clickSFX);
    Skin();
    // Called last, so that what the delegate changes on the button isn't painted over by this
    // Skin.
    CheckCallActionDelegate(onClickDelegate, control);
}

void XUIButtonHelper::XUIButtonOnHold(UIControl& control)
{
    if (!isEnabled)
        return;
    isHeld = true;
    Skin();
    CheckCallActionDelegate(onHoldDelegate, control);
}

void XUIButtonHelper::XUIButtonOnLeave(UIControl& control)
{
    // The exchange comes first, so the flag is cleared even when the button is disabled.
    if (!std::exchange(isHeld, false) || !isEnabled) // A long click has ended it already.
        return;
    Skin();
    CheckCallActionDelegate(onLeaveDelegate, control);
}

void XUIButtonHelper::XUIButtonOnLongClick(UIControl& control)
{
    if (!isEnabled)
        return CheckCallActionDelegate(onLongClickDisabled, control);
    // Without a delegate the touch simply goes on, and its release still counts as a click.
    if (!onLongClickDelegate)
        return;
    if (UIRoot* root = GetUI() ? GetUI()->GetRoot() : nullptr)
        root->ClearInput();
    // A leave that follows finds the flag cleared and doesn't call its delegate.
    isHeld = false;
    XUIAudioHelper::Play(clickSFX);
    Skin();
    CheckCallActionDelegate(onLongClickDelegate, control);
}

void XUIButtonHelper::CheckCallActionDelegate(const Handler& handler, UIControl& control) const
{
    // Holds back just the delegate; by now the callers have done their sound and look.
    if (ignorePressIfWaitDlgActive && UIHelper::IsWaitingForServer())
        return;
    if (handler && GetUI() && GetVisibility() == UIElement::VisibilityType::Visible)
        Handler{handler}(control); // It may replace itself.
}

// ---- Its state

void XUIButtonHelper::EnableButton(bool enable, bool force)
{
    // The flag is stored in any case; force repaints even if it's unchanged, for instance after an
    // element was changed directly.
    if (std::exchange(isEnabled, enable) != enable || force)
        Skin();
}

void XUIButtonHelper::SelectButton(bool selected, bool force)
{
    if (std::exchange(isSelected, selected) != selected || force)
        Skin();
}

void XUIButtonHelper::RestoreToOriginal()
{
    // A look still waiting would otherwise be applied over the restored one.
    delayedLook.Cancel();
    isHeld = false;
    isEnabled = true;
    isSelected = false;
    // Bases, state looks and delegates stay, so the next Skin shows them again.
    for (const auto& item : fxItemList)
        if (item->targetUI)
            item->Revert();
}

ButtonState XUIButtonHelper::GetRestingState() const
{
    // Disabled wins over Selected. Pressed isn't a resting state; Skin puts it above both.
    return !isEnabled ? Disabled : isSelected ? Selected : Default;
}

void XUIButtonHelper::Skin()
{
    // One look at most is waiting. In a scroll viewer the pressed look waits 0.1 s, so a touch
    // that ends after 0.05 s never shows it.
    delayedLook.Cancel();
    const bool isPressed = isEnabled && isHeld;
    const ButtonState look = isPressed ? Pressed : GetRestingState();
    // Disabling takes effect at once; the other resting looks wait for releasedStateDelay.
    const float delay = isPressed ? pressedStateDelay : isEnabled ? releasedStateDelay : 0;
    if (delay > 0)
        delayedLook = Tween::Start<float>(
            GetSceneObject(),
            {.delay = delay, .time = TweenTime::Real, .done = Bind(this, [look](XUIButtonHelper& self) { self.Apply(look); })});
    else
        Apply(look);
}

void XUIButtonHelper::Apply(ButtonState state)
{
    for (const auto& item : fxItemList)
        if (item->targetUI)
            item->Apply(state);
}

// ---- Its parts

UIElement* XUIButtonHelper::GetUI() const
{
    // Looked up on first use and kept. While none is found, the next call looks again.
    if (!uiThis)
        uiThis = GetSceneObject().GetComponent<UIElement>();
    return uiThis;
}

template<class Item, class Visit>
void XUIButtonHelper::VisitItems(const UIElement* target, Visit visit)
{
    for (const auto& item : fxItemList)
        if (auto* found = target && item->targetUI == target ? dynamic_cast<Item*>(item.get()) : nullptr)
            visit(*found);
}

void XUIButtonHelper::SetText(const std::string& text)
{
    // The same text again mustn't restart the typer. If a managed message is set, the text counts
    // as new even when it reads the same.
    if (!uiTextBlock || (uiTextBlock->GetTextManagerMessage().empty() && uiTextBlock->GetText() == text))
        return;
    uiTextBlock->SetTextManagerMessage("");
    uiTextBlock->SetText(text);
    UITextTyper::RestartTyperText(*uiTextBlock);
}

void XUIButtonHelper::SetManagedText(const std::string& key)
{
    if (!uiTextBlock || uiTextBlock->GetTextManagerMessage() == key)
        return;
    uiTextBlock->SetTextManagerMessage(key);
    UITextTyper::RestartTyperText(*uiTextBlock);
}

void XUIButtonHelper::ShowText(bool state)
{
    SafeUI::SetVisibility(uiTextBlock, state ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden);
}

void XUIButtonHelper::SetTextSpacing(UIFont::FontSpacing spacing)
{
    if (uiTextBlock)
        uiTextBlock->SetFontSpacing(spacing);
}

void XUIButtonHelper::SetTextHorizontalAlignment(UITextBlock::TextHorizontalAlignmentType alignment)
{
    if (uiTextBlock)
        uiTextBlock->SetTextHorizontalAlignment(alignment);
}

void XUIButtonHelper::SetTextVerticalAlignment(UITextBlock::TextVerticalAlignmentType alignment)
{
    if (uiTextBlock)
        uiTextBlock->SetTextVerticalAlignment(alignment);
}

void XUIButtonHelper::SetTextColour(Color colour)
{
    SafeUI::SetColour(uiTextBlock, colour);
    // Changes the base but not the presets, and nothing is repainted from the items here. With a
    // game skin, the next Skin brings back the preset of Default, Pressed or Disabled.
    VisitItems<FXColourItem>(uiTextBlock, [&](FXColourItem& item) { item.SetBase(colour); });
}

void XUIButtonHelper::SetTextColour(Color colour, ButtonState state)
{
    // Shows when that state is next applied. States without a value ignore it.
    VisitItems<FXColourItem>(uiTextBlock, [&](FXColourItem& item) { item.SetState(state, colour); });
}

void XUIButtonHelper::SetImageColour(Color colour)
{
    // Leaves the item's base alone, so the next Skin may paint the old colour again unless
    // RefreshImageColour follows.
    SafeUI::SetColour(uiImage, colour);
}

void XUIButtonHelper::RefreshImageColour()
{
    // Call it while the image shows its plain colour, as a brightened one would become the base.
    VisitItems<FXColourItem>(uiImage, [](FXColourItem& item) { item.Refresh(); });
}

void XUIButtonHelper::SetImageAtlasSprite(const std::string& sprite, UIAtlas* atlas)
{
    if (!uiImage)
        return;
    if (atlas)
        uiImage->SetAtlas(atlas);
    // Set directly as well, since an image that isn't of type Atlas has no sprite item. In an
    // item, the sprite replaces those of the four states, the pressed one included.
    uiImage->SetAtlasSprite(sprite);
    VisitItems<FXAtlasItem>(uiImage, [&](FXAtlasItem& item) { item.Set(sprite, atlas); });
}

void XUIButtonHelper::SetBorderColour(Color colour)
{
    SafeUI::SetColour(uiBorder, colour);
    VisitItems<FXColourItem>(uiBorder, [&](FXColourItem& item) { item.SetBase(colour); });
    // Paints the present state over the colour just set: a preset or a scaler of that state wins
    // over the plain base. Without an item the direct colour stands.
    Skin();
}

void XUIButtonHelper::SetBorderDesignColour(Color colour)
{
    SafeUI::SetColour(uiBorderDesign, colour);
    VisitItems<FXColourItem>(uiBorderDesign, [&](FXColourItem& item) { item.SetBase(colour); });
    Skin();
}

void XUIButtonHelper::SetBorderColour(Color colour, ButtonState state)
{
    bool isChanged = false;
    VisitItems<FXColourItem>(uiBorder, [&](FXColourItem& item) { isChanged |= item.SetState(state, colour); });
    // Repaints for a change in any state, not just the one shown; setting the same colour again
    // does nothing.
    if (isChanged)
        Skin();
}

void XUIButtonHelper::SetBorderSprite(const std::string& sprite, bool updatedTextColouring)
{
    if (!uiBorder)
        return;
    const bool isWhite = sprite == "Button_Green" || sprite == "Button_Blue" || sprite == "Button_Orange";
    // Button_Yellow gets black text and the other three white. A different sprite leaves the text
    // colours alone.
    if (IsGameSkin() && updatedTextColouring && (isWhite || sprite == "Button_Yellow")) {
        const Color colour = isWhite ? colourButtonTextDefault : colourButtonTextDefaultIAP;
        // This sets the base, which Selected shows; the calls below replace the presets, which the
        // base doesn't reach.
        SetTextColour(colour);
        SetTextColour(colour, Default);
        SetTextColour(colour, Pressed);
        SetTextColour(colourButtonTextDisabled, Disabled);
    }
    // Compared before the sprite is set, or it would never differ.
    bool isChanged = uiBorder->GetAtlasSprite() != sprite;
    uiBorder->SetAtlasSprite(sprite);
    VisitItems<FXAtlasItem>(uiBorder, [&](FXAtlasItem& item) {
        // This order matters: Set gives the plain sprite to the four states, and DeriveSprites
        // then replaces those of Pressed and Disabled where the atlas has them.
        isChanged |= item.Set(sprite);
        DeriveSprites(item, uiBorder->GetAtlas(), sprite);
    });
    if (isChanged)
        Skin();
}

#include "ui/widgets/XUIButtonHelper.described.h"
