// XUICardThumbnail.h: what all thumbnails of cards have in common: their picture, what touches do, fades and reveals.
#pragma once

#include "cards/CardDefinition.h"
#include "engine/Tween.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/CardPreview.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/widgets/XUIBorderScaler.h"
#include "ui/widgets/cards/XUIMiniCardBase.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIButton;
class UIFader;

/// An owner that fills it itself gets the picture at once; a list calls LoadImage when it's the card's turn.
class XUICardThumbnail : public XUIMiniCardBase
{
    REFLECTED_OBJECT(XUICardThumbnail)

public:
    using DisplayFlags = CardPreview::DisplayFlags;

    // ---- What it shows

    void Setup(const std::string& friendlyID, float width, const Actions& actions) override;
    void Setup(const SharedCard& card, float width, const Actions& actions) override;
    void Populate(const SharedCard& card, bool showMax) override { Populate(CardLook::Of(card), showMax); }
    void Populate(const std::string& friendlyID) { Populate(CardLook::Of(friendlyID), true); }
    void PopulateFromMetaID(const MetaID& internalID);
    /// A preview shows what the card can become at most, or what it is now.
    virtual void Populate(const CardLook& /*look*/, bool /*showMax*/) {}
    SharedCard GetMetaCard() const override { return metaCard; }
    virtual void SetSizeFromWidth(float /*width*/) const {}

    /// The player has looked at the card.
    void ClearNewBadge();
    virtual void ShowNew(bool /*show*/) {}
    void HideNew() { ShowNew(false); }

    UIElement* GetUIElementScaler() const override { return uiElementScaler; }
    UIButton& GetButton() const;

    // ---- Its picture

    bool autoLoadImage = true; ///< with each fill
    void LoadImage() override;
    bool GetIsImageLoading() const override { return imageLoader.GetIsLoading(); }
    void DestroyImage() override { imageLoader.CleanUp(); }

    // ---- Touches

    /// Forgets all that touches did before, as the next one does.
    void EnableClick(const Action& onClick, bool playSFX = true, bool showAsSelected = true);
    /// The touch has begun.
    void EnableHold(const Action& onHold);
    /// No click follows. In seconds; below 0 for the usual time.
    void EnableLongClick(const Action& onLongClick, float longClickTime = -1);
    void EnablePressureTouch(const Action& onPressureTouch);
    void DisableClick();
    // The card in full size.
    void EnablePreviewOnClick(DisplayFlags flags);
    void EnablePreviewOnLongClick(DisplayFlags flags, float longClickTime = -1);
    void EnablePreviewOnPressureTouch(DisplayFlags flags);
    /// Without a card, there is nothing to show, and it's closed at once.
    void PreviewCardFullScreen(const Callback<void()>& closedAction = {}) { PreviewCardFullScreen(previewDisplayFlags, closedAction); }
    void PreviewCardFullScreen(DisplayFlags flags, const Callback<void()>& closedAction);
    /// As while a finger is on it.
    void SetImageOverBright(bool show);

    // ---- Motion. Without a fader, a fade is over at once.

    void BeginFadeIn(float duration, const Callback<void()>& onEnd) override;
    void BeginFadeOut(float duration, const Callback<void()>& onEnd);
    /// For its rarity.
    void PlayTimeline_Reveal() const { PlayTimeline("Default"); }
    void PlayTimeline_Glint() const { PlayTimeline("GlintRange"); }
    void StopTimeline() const;

    void WhenDestroyed() override { CleanUp(); }

    Ref<UIImage> uiImageCard;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementScaler;
    MARKED(SafeUIAttribute) Ref<UIFader> uiFader;
    MARKED(SafeUIAttribute) Ref<XUIBorderScaler> uiBorderScaler;

protected:
    void WhenBound() override;
    void LetGo() override; ///< some of its actions are its own

    /// At the beginning of each fill.
    void Forget(const SharedCard& newCard);
    /// The path of its material. It's hidden until that has come. With autoLoadImage it's loaded now.
    void SetPicture(std::string path);
    /// Of the picture while nobody touches it.
    void SetPictureColour(Color colour);

    CardRarity cardRarity = CardRarity::Common;
    std::int64_t cardCount = 0; ///< these three: for the preview
    std::string cardCountAsString;
    bool showMaxStats = true;

private:
    void Setup(const CardLook& look, float width, const Actions& actions);
    void BindButton();
    void OnTouchDown(UIControl& button);
    void OnTouchLeave(UIControl& button);
    void OnTouchRelease(UIControl& button);
    void OnLongClick(UIControl& button);
    void OnPressureTouch(UIControl& button);
    void Preview(UIControl&) { PreviewCardFullScreen(); }
    void Fade(float from, float to, float duration, const Callback<void()>& onEnd);
    void PlayTimeline(std::string_view range) const;

    SharedCard metaCard;
    std::string cardIcon;
    XUIImageLoader imageLoader;

    Action onClickDelegate;
    Action onHoldDelegate;
    Action onLongClickDelegate;
    Action onPressureTouchDelegate;
    bool onClickPlaySFX = true;
    bool onClickShowAsSelected = true;
    bool ignoreClickEvent = false; ///< the touch was a long one
    DisplayFlags previewDisplayFlags = DisplayFlags::None;

    Color pictureColour = Color::white;
    Tween brightening;
};

/// For groups of lists: {.createCard = Bind(&CreateCard<XUIMiniCardV>)}
template<class Thumbnail>
XUIMiniCardBase& CreateCard(Transform& parent)
{
    return Thumbnail::Create(parent);
}
