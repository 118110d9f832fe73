// XUIButtonHelper.h: the button of nearly every screen. It finds its parts by name, shows in which state it is, clicks, and calls its
// owner.
//
//     buttonBuy->WhenClicked(Bind<&XUIShopRow::Buy>(this));
//     buttonBuy->EnableButton(canBuy);
//
// sample/templates/widgets/Button.json is what most of them look like.
#pragma once

#include "engine/Callback.h"
#include "engine/Tween.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/ButtonLooks.h"
#include "ui/widgets/XUIAudioHelper.h"

class UIBorder;
class UIButton;
class UIControl;
class UIImage;
class XUINotifyIcon;

/// Stands beside a UIButton. That one never knows that this is disabled, so that the owner can say why.
class XUIButtonHelper final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIButtonHelper)

public:
    /// Which of its parts change, and how.
    enum class StateType {
        Unknown,
        AnimateGraphics, ///< the border shows the sprites "... down" and "Basic button"
        AnimateBorderColours,
        AnimateBorderColoursNotSize,
        AnimateBorderColoursTween,
        AnimateBorderColoursTweenLesserScale,
        AnimateImageBrightness,
        AnimateImageBrightnessAndScale,
        AnimateImageBrightnessAndButtonScale,
        AnimateMultiImageBrightness, ///< of all images
        AnimateSize,
        AnimateSizeTween,
        GamePrimary, ///< these four also choose the border's sprite
        GameSecondary,
        GameGreyed,
        GameMajor
    };

    /// That of a button, which gets one if it has none. Null for null.
    static XUIButtonHelper* Attach(UIButton* button, StateType stateType);
    /// Takes the present look of its parts for the usual one.
    void SetState(StateType value);

    // ---- Who is told what the player does. While the server is awaited, and while the button is hidden, nobody is.

    /// All that most owners need.
    void WhenClicked(Callback<void()> handler);

    using Handler = Callback<void(UIControl& button)>;
    void SetEventHandler(Handler onClick) { onClickDelegate = std::move(onClick); }
    void SetHoldEventHandler(Handler onHold) { onHoldDelegate = std::move(onHold); } ///< the touch went down on it
    void SetLeaveEventHandler(Handler onLeave) { onLeaveDelegate = std::move(onLeave); }
    void SetLongEventHandler(Handler onLongClick) { onLongClickDelegate = std::move(onLongClick); } ///< no click follows
    void SetDisabledEventHandler(Handler handler) { onClickDisabled = std::move(handler); }
    void SetLongDisabledEventHandler(Handler handler) { onLongClickDisabled = std::move(handler); }
    const Handler& GetEventHandler() const { return onClickDelegate; }

    /// From now on it listens to its button, and nobody else does.
    void InstallEventHandlers() override;
    void InstallEventHandlers(std::int32_t userData);
    void RemoveEventHandlers() override;
    bool GetHasSelfManagedHandlers() const { return selfManagedHandlers; }

    // For who gives it the touches of its button, because it has no handlers of its own.
    void XUIButtonOnClick(UIControl& control); ///< the touch ended on it
    void XUIButtonOnHold(UIControl& control);
    void XUIButtonOnLeave(UIControl& control);
    void XUIButtonOnLongClick(UIControl& control);

    // ---- Its state

    void EnableButton(bool enable = true, bool force = false);
    void DisableButton() { EnableButton(false); }
    bool IsEnabled() const { return isEnabled; }
    /// Lasts, unlike the touch of a finger.
    void SelectButton(bool selected, bool force = false);
    bool IsHeld() const { return isHeld; }
    /// Enabled, not selected, and each part as it was when the button was bound.
    void RestoreToOriginal();
    // How long it takes until one sees that it's touched, or not any more.
    void SetPressedStateDelay(float seconds) { pressedStateDelay = seconds; }
    void SetReleasedStateDelay(float seconds) { releasedStateDelay = seconds; }
    void SetClickSFX(XUIAudioHelper::SFX sfx) { clickSFX = sfx; }

    bool GetIsActive() const { return GetSceneObject().IsActive(); }
    void SetActive(bool isActive) { GetSceneObject().SetActive(isActive); }
    UIElement::VisibilityType GetVisibility() const { return GetUI()->GetVisibility(); }
    void SetVisibility(UIElement::VisibilityType visibility) { GetUI()->SetVisibility(visibility); }

    // ---- Its parts. Null if it lacks one; the setters then do nothing.

    UIElement* GetUI() const;
    UIButton* GetUIButton() const { return uiButton; }
    UIImage* GetImage() const { return uiImage; }
    UITextBlock* GetUITextBlock() const { return uiTextBlock; }
    XUINotifyIcon* GetNotifyIcon() const { return notifyIcon; }

    void SetText(const std::string& text);
    /// By the key of a text.
    void SetManagedText(const std::string& key);
    void ShowText(bool state);
    void SetTextSpacing(UIFont::FontSpacing spacing);
    void SetTextHorizontalAlignment(UITextBlock::TextHorizontalAlignmentType alignment);
    void SetTextVerticalAlignment(UITextBlock::TextVerticalAlignmentType alignment);
    void SetTextColour(Color colour);
    /// For one state, which shows when the button next changes.
    void SetTextColour(Color colour, ButtonState state);

    void SetImageColour(Color colour);
    /// Takes the image's present colour for the usual one.
    void RefreshImageColour();
    void SetImageAtlasSprite(const std::string& sprite, UIAtlas* atlas = nullptr);

    void SetBorderColour(Color colour);
    void SetBorderColour(Color colour, ButtonState state);
    void SetBorderDesignColour(Color colour);
    /// May also choose the label's colour, if that is one of the game's buttons.
    void SetBorderSprite(const std::string& sprite, bool updatedTextColouring);

    /// Another part that changes with the state. SetState forgets it.
    void AddItem(std::unique_ptr<FXItemBase> item) { fxItemList.push_back(std::move(item)); }

    StateType stateType = StateType::AnimateBorderColours;
    bool hasMultipleBorders = false; ///< otherwise only the first of each name changes
    XUIAudioHelper::SFX clickSFX = XUIAudioHelper::SFX::Select;
    bool ignorePressIfWaitDlgActive = true;

    void WhenStarted() override;
    void WhenDisabled() override { EndTouch(); }

protected:
    void WhenBound() override;

private:
    struct Parts;

    void ApplyGameSkin();
    void AddLooks();
    void AddColourLooks(const Parts& parts);
    void AddGameLooks(Color border, Color disabledBorder);

    /// Makes an item for an element, unless that is missing.
    template<class Item>
    Item* Add(UIElement* target);
    void AddColours(UIElement* target, std::optional<FXColourItem::ColourState> pressed, std::optional<FXColourItem::ColourState> disabled);
    template<class Item, class Visit>
    void VisitItems(const UIElement* target, Visit visit);

    bool IsGameSkin() const { return stateType >= StateType::GamePrimary; }
    /// Shows its state, perhaps after a delay.
    void Skin();
    void Apply(ButtonState state);
    ButtonState GetRestingState() const;
    void EndTouch();
    void CheckCallActionDelegate(const Handler& handler, UIControl& control) const;

    Ref<UIButton> uiButton;
    Ref<UIBorder> uiBorder;
    Ref<UIBorder> uiBorderDesign;
    Ref<UIImage> uiImage;
    Ref<UITextBlock> uiTextBlock;
    Ref<XUINotifyIcon> notifyIcon;
    mutable Ref<UIElement> uiThis;
    std::vector<std::unique_ptr<FXItemBase>> fxItemList;

    Handler onHoldDelegate, onClickDelegate, onClickDisabled, onLongClickDelegate, onLongClickDisabled, onLeaveDelegate;
    bool selfManagedHandlers = false;

    bool isEnabled = true;
    bool isSelected = false;
    bool isHeld = false;
    // In seconds.
    float pressedStateDelay = 0;
    float releasedStateDelay = 0;
    Tween delayedLook; ///< rather than looking in each frame, as a screen may have hundreds of buttons
};
