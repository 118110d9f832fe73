/*
 * Gives thumbnails of cards their common behaviour: loading the picture, turning button events
 * into actions and previews, and playing fades and reveals. Setup makes a CardLook and passes it
 * to Populate, which does nothing here and is left to derived classes; they use Forget and
 * SetPicture to fill the shared state. Touch handlers brighten the picture, clear the badge for
 * new cards and run the stored delegates. EnableClick and EnableHold reset all events of the
 * button, so long clicks and pressure touches have to be enabled after them.
 */
#include "frontend/cards/XUICardThumbnail.h"

#include "cards/CardUIStateManager.h"
#include "core/Helper.h"
#include "engine/sound/Sound.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIImage.h"

namespace
{

// In order of rarity, since PlayTimeline uses the rarity's number less one as the index. A new
// rarity needs its entry at the matching place.
constexpr std::array revealTimelines{"Timeline: Reveal Common", "Timeline: Reveal Rare", "Timeline: Reveal Epic",
                                     "Timeline: Reveal Legendary", "Timeline: Reveal Super Legendary"};

} // namespace

void XUICardThumbnail::WhenBound()
{
    imageLoader.Bind(uiImageCard, true);
    // The colour from the scene is the one to return to when a touch ends, until SetPictureColour
    // sets another.
    pictureColour = uiImageCard->GetVertexColour();
}

void XUICardThumbnail::LetGo()
{
    // The button's events stay bound, but their handlers check for an empty delegate before they
    // call it.
    onClickDelegate = onHoldDelegate = onLongClickDelegate = onPressureTouchDelegate = {};
}

UIButton& XUICardThumbnail::GetButton() const
{
    return GetSceneObject().RequireComponent<UIButton>();
}

// ---- What it shows

void XUICardThumbnail::Setup(const std::string& friendlyID, float width, const Actions& actions)
{
    Setup(CardLook::Of(friendlyID), width, actions);
}

void XUICardThumbnail::Setup(const SharedCard& card, float width, const Actions& actions)
{
    Setup(CardLook::Of(card), width, actions);
}

void XUICardThumbnail::Setup(const CardLook& look, float width, const Actions& actions)
{
    // Has to come before Populate: SetPicture then only stores the path, and the picture waits for
    // LoadImage. It stays off for later fills, too.
    autoLoadImage = false;
    SetSizeFromWidth(width);
    Populate(look, true);
    // First of the three, because it resets the button's events and would remove the handlers that
    // the next two calls add.
    EnableClick(actions.onClick, false);
    EnableLongClick(actions.onLongClick, actions.longClickTime);
    EnablePressureTouch(actions.onPressureTouch);
}

void XUICardThumbnail::PopulateFromMetaID(const MetaID& internalID)
{
    Populate(ProfileManager::Instance()->FindCard(internalID), true);
}

void XUICardThumbnail::ClearNewBadge()
{
    // One touch can lead here twice, from its handler and again from the preview. A card that
    // isn't new ends it here.
    if (!metaCard || !CardUIStateManager::Instance()->GetIsNewCard(*metaCard))
        return;
    CardUIStateManager::Instance()->RemoveNewCard(*metaCard);
    HideNew();
}

// Clears what the last card left for the preview. The rarity and the picture aren't touched, so a
// fill has to set them itself.
void XUICardThumbnail::Forget(const SharedCard& newCard)
{
    metaCard = newCard;
    cardCount = 0;
    cardCountAsString.clear();
    showMaxStats = true;
}

// ---- Its picture

void XUICardThumbnail::SetPicture(std::string path)
{
    // With an unchanged path the loaded picture is kept, so filling again with the same card
    // doesn't load it anew. The comparison needs the old path, which the move below replaces.
    if (path != cardIcon)
        imageLoader.CleanUp();
    cardIcon = std::move(path);
    if (!imageLoader.GetIsLoaded())
        uiImageCard->SetVisibility(UIElement::VisibilityType::Hidden); // It may have shown a sprite.
    if (autoLoadImage)
        LoadImage();
}

void XUICardThumbnail::LoadImage()
{
    // Calling this repeatedly is harmless: it does nothing without a path, while loading, or once
    // the picture is there.
    if (!cardIcon.empty() && !imageLoader.GetIsLoaded() && !imageLoader.GetIsLoading())
        imageLoader.LoadFromPath(cardIcon);
}

void XUICardThumbnail::SetPictureColour(Color colour)
{
    // A running tween would go on writing its own colours over the new one.
    brightening.Cancel();
    pictureColour = colour;
    uiImageCard->SetVertexColour(colour);
}

void XUICardThumbnail::SetImageOverBright(bool show)
{
    // Also stops a tween that still waits for its delay, so in a scroll viewer a touch that ends
    // within 0.1 seconds never brightens the picture.
    brightening.Cancel();
    if (!show) {
        uiImageCard->SetVertexColour(pictureColour);
        return;
    }
    Color bright = pictureColour * 2;
    // Only the colour gets brighter, not the opacity: 0.4 grey with alpha 0.5 becomes 0.8 grey,
    // still with alpha 0.5.
    bright.a = pictureColour.a;
    // Where the touch may yet become a drag, it waits.
    brightening = Tween::Start<Color>(uiImageCard->GetSceneObject(), {.from = pictureColour,
                                                                      .to = bright,
                                                                      .duration = 0.05f,
                                                                      .delay = UIUtility::GetIsInScrollViewer(&GetUIElement()) ? 0.1f : 0,
                                                                      .time = TweenTime::Real,
                                                                      .step = Bind<&UIImage::SetVertexColour>(uiImageCard.Get())});
}

// ---- Touches

void XUICardThumbnail::BindButton()
{
    UIButton& button = GetButton();
    // Keeps repeated calls from adding the same handlers twice, but drops those for long clicks
    // and pressure touches as well.
    button.ResetAllEvents();
    // The button's click event serves as the beginning of a touch. The click action itself runs on
    // release.
    button.onClickEvent.Add(Bind<&XUICardThumbnail::OnTouchDown>(this));
    button.onLeaveEvent.Add(Bind<&XUICardThumbnail::OnTouchLeave>(this));
    button.onReleaseEvent.Add(Bind<&XUICardThumbnail::OnTouchRelease>(this));
}

void XUICardThumbnail::EnableClick(const Action& onClick, bool playSFX, bool showAsSelected)
{
    BindButton();
    onClickDelegate = onClick;
    onClickPlaySFX = playSFX;
    onClickShowAsSelected = showAsSelected;
}

void XUICardThumbnail::EnableHold(const Action& onHold)
{
    BindButton();
    onHoldDelegate = onHold;
}

void XUICardThumbnail::EnableLongClick(const Action& onLongClick, float longClickTime)
{
    UIButton& button = GetButton();
    button.onLongClickEvent.Clear(); // It may have been enabled before.
    button.onLongClickEvent.Add(Bind<&XUICardThumbnail::OnLongClick>(this));
    // A negative time leaves the button's present setting as it is, which may come from an earlier
    // call.
    if (longClickTime >= 0)
        button.longClickTime = longClickTime;
    onLongClickDelegate = onLongClick;
}

void XUICardThumbnail::EnablePressureTouch(const Action& onPressureTouch)
{
    GetButton().onPressureTouchEvent.Clear();
    GetButton().onPressureTouchEvent.Add(Bind<&XUICardThumbnail::OnPressureTouch>(this));
    onPressureTouchDelegate = onPressureTouch;
}

void XUICardThumbnail::DisableClick()
{
    GetButton().ResetAllEvents();
    onClickDelegate = {};
    SetImageOverBright(false); // The finger may be on it, and nobody will hear that it leaves.
}

void XUICardThumbnail::OnTouchDown(UIControl& button)
{
    // Each touch starts afresh, so a long click holds back only the release of its own touch.
    ignoreClickEvent = false;
    if (onClickShowAsSelected)
        SetImageOverBright(true);
    if (onHoldDelegate)
        onHoldDelegate(button);
}

void XUICardThumbnail::OnTouchLeave(UIControl& /*button*/)
{
    SetImageOverBright(false);
}

void XUICardThumbnail::OnTouchRelease(UIControl& button)
{
    SetImageOverBright(false);
    if (ignoreClickEvent)
        return;
    if (onClickPlaySFX)
        Sound::Play("Hud/Select");
    // Before the action, and also without one: a plain tap is enough to count as having looked at
    // the card.
    ClearNewBadge();
    if (onClickDelegate)
        onClickDelegate(button);
}

void XUICardThumbnail::OnLongClick(UIControl& button)
{
    ClearNewBadge();
    // The release that ends this touch finds the flag set and returns before the sound and the
    // click action.
    ignoreClickEvent = true;
    SetImageOverBright(false);
    if (onLongClickDelegate)
        onLongClickDelegate(button);
}

void XUICardThumbnail::OnPressureTouch(UIControl& button)
{
    ClearNewBadge();
    SetImageOverBright(false);
    if (onPressureTouchDelegate)
        onPressureTouchDelegate(button);
}

void XUICardThumbnail::EnablePreviewOnClick(DisplayFlags flags)
{
    // The three kinds of preview touches share these flags, so the last one enabled decides for
    // all of them.
    previewDisplayFlags = flags;
    EnableClick(Bind<&XUICardThumbnail::Preview>(this));
}

void XUICardThumbnail::EnablePreviewOnLongClick(DisplayFlags flags, float longClickTime)
{
    previewDisplayFlags = flags;
    EnableLongClick(Bind<&XUICardThumbnail::Preview>(this), longClickTime);
}

void XUICardThumbnail::EnablePreviewOnPressureTouch(DisplayFlags flags)
{
    previewDisplayFlags = flags;
    EnablePressureTouch(Bind<&XUICardThumbnail::Preview>(this));
}

void XUICardThumbnail::PreviewCardFullScreen(DisplayFlags flags, const Callback<void()>& closedAction)
{
    ClearNewBadge();
    if (!metaCard) {
        if (closedAction)
            closedAction();
        return;
    }
    CardPreview::Show({.card = metaCard,
                       .cardCount = cardCount,
                       .cardCountAsString = cardCountAsString,
                       .displayFlags = flags,
                       .upgradeState = showMaxStats ? CardPreview::UpgradeState::Maximum : CardPreview::UpgradeState::Current,
                       .closedAction = closedAction});
}

// ---- Motion

void XUICardThumbnail::BeginFadeIn(float duration, const Callback<void()>& onEnd)
{
    Fade(0, 1, duration, onEnd);
}

void XUICardThumbnail::BeginFadeOut(float duration, const Callback<void()>& onEnd)
{
    Fade(1, 0, duration, onEnd);
}

// Without a fader, onEnd runs before this returns, so callers must be ready for it when they start
// the fade.
void XUICardThumbnail::Fade(float from, float to, float duration, const Callback<void()>& onEnd)
{
    using enum EasingFunctions::EaseType;

    if (!uiFader) {
        if (onEnd)
            onEnd();
        return;
    }
    uiFader->RestoreOriginalMaterialColours();
    uiFader->OnComplete(onEnd);
    // Fading in, from 0 to 1, eases out; fading out eases in. A duration of 0 or less means the
    // default one, not an immediate change.
    uiFader->BeginFade(to > from ? CubicEaseOut : CubicEaseIn, from, to, duration > 0 ? duration : defaultCardFadeInOutDuration, 0);
}

void XUICardThumbnail::PlayTimeline(std::string_view range) const
{
    // Rarities outside the range from Common to Mythical take the nearest end, which keeps the
    // index within the names.
    const auto index = std::clamp(int(cardRarity), int(CardRarity::Common), int(CardRarity::Mythical)) - 1;
    auto* timeline = Helper::FindInChildren<TimelineController>(&GetSceneObject(), revealTimelines[std::size_t(index)]);
    if (!timeline)
        return;
    // Rewound before it's activated, so it doesn't appear with the frame where it last stood.
    timeline->SetTime(0);
    timeline->GetSceneObject().SetActive(true);
    timeline->PlayRange(range);
}

void XUICardThumbnail::StopTimeline() const
{
    // Goes through all the names, not just the present rarity's, since the card may have been
    // filled anew after its reveal began.
    for (const char* name : revealTimelines)
        if (auto* timeline = Helper::FindInChildren<TimelineController>(&GetSceneObject(), name))
            timeline->GetSceneObject().SetActive(false);
}

#include "frontend/cards/XUICardThumbnail.described.h"
