/*
 * Fills the large card from a CardLook and runs its animations. Populate rewrites name, rarity
 * colour, picture, stars and badges through the Show and Hide methods, so what an owner wants
 * different has to be set after it. It also keeps the usage, card and count, which
 * PlayRaritySequence and ShowPreview read later. The picture is loaded by imageLoader, and a fill
 * with the same picture leaves it alone. The count, the equipped badge and the line below the name
 * compete for attention, so showing one may hide another.
 */
#include "frontend/cards/XUIFullScreenCard.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/sound/Sound.h"
#include "frontend/cards/XUIPanelCardStars.h"
#include "player/CardStore.h"
#include "timeline/TimelineController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/UICollisionPlane.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using VisibilityType = UIElement::VisibilityType;

namespace
{

VisibilityType CollapsedUnless(bool isVisible)
{
    return isVisible ? VisibilityType::Visible : VisibilityType::Collapsed;
}

/// Hidden ones keep their place.
void ShowPart(UIElement& element, bool show)
{
    element.SetVisibility(show ? VisibilityType::Visible : VisibilityType::Hidden);
}

// An empty text is collapsed instead of hidden, so it takes up no room in its line.
void ShowText(UITextBlock& textBlock, const std::string& text)
{
    textBlock.SetText(text);
    textBlock.SetVisibility(CollapsedUnless(!text.empty()));
}

} // namespace

// The sizes are put right here already, so that the first frame doesn't show them for the wrong
// definition. The rank texts lose their message key, since ShowRank writes plain numbers into
// them.
void XUIFullScreenCard::WhenBound()
{
    FollowDefinition();
    for (UITextBlock* text : {uiTextBlockRank.Get(), uiTextBlockRankShadow.Get()})
        if (text)
            text->SetTextManagerMessage("");
    if (auto* button = GetSceneObject().GetComponentInChildren<UIButton>(true)) { // Touches go past the face.
        button->SetEnabled(false);
        if (auto* plane = button->GetSceneObject().GetComponent<UICollisionPlane>())
            plane->SetEnabled(false);
    }
}

void XUIFullScreenCard::FollowDefinition()
{
    // The sizes are changed by the ratio of the new scalar to the one they were last made for,
    // which is swapped in the same step. Going from 1 to 2 gives 2, so a root 1000 wide becomes
    // 2000. In the next frame it's 2 / 2 = 1, and nothing happens. Without the swap the roots
    // would grow again in each frame.
    const float factor = UIManager::GetDefinitionScalar() / std::exchange(definitionScalar, UIManager::GetDefinitionScalar());
    if (factor == 1)
        return;
    for (UIRoot* root : GetSceneObject().GetComponentsInChildren<UIRoot>(true)) {
        root->SetWidth(root->GetWidth() * factor);
        root->SetHeight(root->GetHeight() * factor);
    }
}

// Blends between the two nearest shapes and stays at the outer values beyond them. A window of 3:2
// lies (1.5 - 1.333) / (1.778 - 1.333) = 0.375 of the way from 4:3 to 16:9, so 4.88 and 3.47 give
// about 4.35.
float XUIFullScreenCard::ChooseDistance(float at4_3, float at16_9, float at37_18)
{
    constexpr float narrow = 4 / 3.f;
    constexpr float usual = 16 / 9.f;
    constexpr float wide = 37 / 18.f;
    const auto getPart = [](float from, float to, float value) { return std::clamp((value - from) / (to - from), 0.f, 1.f); };

    const float aspect = float(Screen::width) / float(Screen::height);
    return aspect <= usual ? std::lerp(at4_3, at16_9, getPart(narrow, usual, aspect))
                           : std::lerp(at16_9, at37_18, getPart(usual, wide, aspect));
}

// ---- What it shows

void XUIFullScreenCard::Populate(const CardLook& look, Usage newUsage)
{
    using enum CardLook::Kind;

    usage = newUsage;
    // Without a card ShowPreview does nothing, so a look of the kind Other has no preview.
    metaCard = look.kind == Other ? nullptr : look.card;
    // Cards with progress and gear are counted. For the rest the preview gets 0 and an empty text,
    // whatever the look says.
    const bool isCounted = look.HasProgress() || (look.definition && look.definition->cardType == CardStore::GearCardType);
    cardCount = isCounted ? look.count : 0;
    cardCountAsString = isCounted ? look.countAsString : "";

    ShowName(look.name);
    ShowCard(look.rarity);
    ShowCardImage(look.largePicture, look.kind == Weapon);
    if (look.HasProgress())
        ShowStars(look.progress.rank);
    else
        HideStars();
    // The badges are cleared before the count is decided on, so that nothing is left over from the
    // card shown before.
    HideRank();
    HideEquipped();
    // A look that is counted may still have no text for it. Then the line below the name is shown,
    // as for cards that aren't counted.
    if (const std::string count = isCounted ? look.GetCountText() : ""; !count.empty()) {
        ShowCount(count);
    } else {
        HideCount();
        // A kind that reads the same as the name is dropped, so that it doesn't stand there twice.
        const std::string kind = look.kindText == look.name ? "" : look.kindText;
        if (kind.empty() && look.kindSprite.empty())
            HideNumberAndType();
        else
            ShowNumberAndType("", kind, look.kindSprite);
    }
    if (look.definition && (usage == Usage::Loadout || usage == Usage::Reward))
        Sound::Play("Hud/Card/Select");
}

void XUIFullScreenCard::ShowName(const std::string& name) const
{
    ShowText(*uiTextBlockName, name);
}

// The atlas is found by the name of the sprite, so callers needn't know it. Without a sprite the
// image keeps its old one but is collapsed. The line itself becomes visible even if its three
// parts are empty.
void XUIFullScreenCard::ShowNumberAndType(const std::string& number, const std::string& type, const std::string& typeAtlasSprite) const
{
    ShowText(*uiTextBlockNumber, number);
    ShowText(*uiTextBlockType, type);
    if (!typeAtlasSprite.empty()) {
        uiImageType->SetAtlas(UIAtlas::FindWithSprite(typeAtlasSprite));
        uiImageType->SetAtlasSprite(typeAtlasSprite);
    }
    uiImageType->SetVisibility(CollapsedUnless(!typeAtlasSprite.empty()));
    ShowPart(*uiElementCardType, true);
}

// The parts are collapsed, but the line as a whole is just hidden and keeps its place in the
// layout.
void XUIFullScreenCard::HideNumberAndType() const
{
    ShowText(*uiTextBlockNumber, "");
    ShowText(*uiTextBlockType, "");
    uiImageType->SetVisibility(VisibilityType::Collapsed);
    ShowPart(*uiElementCardType, false);
}

void XUIFullScreenCard::ShowCard(CardRarity rarity) const
{
    uiBorderRarity->SetVertexColour(GetRarityColour(rarity));
}

void XUIFullScreenCard::ShowCardImage(const std::string& image, bool isWeapon)
{
    UIImage& shown = isWeapon ? *uiImageCardImageWeapon : *uiImageCardImage;
    // The same path in the same image isn't loaded again while it's there or on its way, which
    // spares a refill the flicker. A failed load passes this test and is tried again, and so does
    // a change between the weapon's image and the usual one.
    if (image == shownImage && &shown == shownIn && (imageLoader.GetIsLoaded() || imageLoader.GetIsLoading()))
        return;
    // This has to come before the new path is noted, because it clears shownImage.
    CleanUp();
    ShowPart(*uiImageCardImage, false);
    ShowPart(*uiImageCardImageWeapon, false);
    if (image.empty())
        return;
    shownImage = image;
    shownIn = &shown;
    // A weapon lies across the card and would be cut off at the frame.
    if (uiElementCardImageClipper)
        uiElementCardImageClipper->SetClipContents(!isWeapon);
    imageLoader.Bind(&shown, true);
    imageLoader.LoadFromPath(image);
}

void XUIFullScreenCard::ShowStars(int rank) const
{
    // The panel counts from 0, so rank 1 is passed on as 0.
    starsUI->Show(rank - 1, false);
}

void XUIFullScreenCard::HideStars() const
{
    starsUI->Hide();
}

// ---- Its badges

void XUIFullScreenCard::ShowCount(std::int64_t value) const
{
    // Zero or less leaves the badge as it is. To take it away, call HideCount.
    if (value > 0)
        ShowCount(TextManager::Msg("TX_MINICARD_Count", {{"<VALUE>", FormatNumber(value)}}));
}

// A text that isn't empty hides the equipped badge and the line below the name. An empty one hides
// the count alone and doesn't bring the other two back.
void XUIFullScreenCard::ShowCount(const std::string& count) const
{
    uiTextBlockCount->SetText(count);
    ShowPart(*uiElementCount, !count.empty());
    if (count.empty())
        return;
    ShowPart(*uiElementEquipped, false);
    ShowPart(*uiElementCardType, false);
}

void XUIFullScreenCard::HideCount() const
{
    ShowCount("");
}

// HideCount ends in ShowCount with an empty text, which returns before it reaches the equipped
// badge. That's why this badge stays visible although the count hides it otherwise.
void XUIFullScreenCard::ShowEquipped(bool isEquipped) const
{
    ShowPart(*uiElementEquipped, isEquipped);
    if (isEquipped)
        HideCount();
}

// The number goes into the text and its shadow, and the rank's icon makes way for it. Populate
// hides the rank, so this has to be called after it.
void XUIFullScreenCard::ShowRank(int rank, int /*maxRank*/) const
{
    SafeUI::SetVisibility(uiElementRank, VisibilityType::Visible);
    SafeUI::SetActive(uiElementRank, true);
    SafeUI::SetVisibility(uiImageRank, VisibilityType::Hidden);
    SafeUI::SetActive(uiImageRank, false);
    for (UITextBlock* text : {uiTextBlockRank.Get(), uiTextBlockRankShadow.Get()}) {
        SafeUI::SetText(text, std::to_string(rank));
        SafeUI::SetVisibility(text, VisibilityType::Visible);
        SafeUI::SetActive(text, true);
    }
}

void XUIFullScreenCard::HideRank() const
{
    SafeUI::SetVisibility(uiElementRank, VisibilityType::Collapsed);
    SafeUI::SetActive(uiElementRank, false);
}

// ---- Motion

void XUIFullScreenCard::PlayRaritySequence(CardRarity rarity) const
{
    // The order must be that of CardRarity from Common to Mythical, since the index is the
    // distance from Common. A rarity outside that range takes the first timeline.
    const std::array timelines{timelineWeaponCommon, timelineWeaponRare, timelineWeaponEpic, timelineWeaponLegendary,
                               timelineWeaponMythical};
    // The objects are switched off first, so that the timeline of an earlier rarity doesn't stay
    // on beside the new one.
    for (const Ref<TimelineController>& each : timelines)
        if (each)
            each->GetSceneObject().SetActive(false);
    const bool isKnown = rarity >= CardRarity::Common && rarity <= CardRarity::Mythical;
    TimelineController* timeline = timelines[isKnown ? std::size_t(rarity) - std::size_t(CardRarity::Common) : 0];
    if (!timeline)
        return;
    timeline->GetSceneObject().SetActive(true);
    // With an unknown usage the object is on, but no range is started from here.
    if (usage == Usage::Unknown)
        return;
    // Reward and Offer share a range.
    timeline->defaultRangeIdentifer = usage == Usage::Loadout ? "Loadoutscreen" : "CardReward";
    timeline->PlayRange(timeline->defaultRangeIdentifer);
}

// If it's started again before the end, the new callback replaces the old one, which is then not
// called.
void XUIFullScreenCard::PlayEquippedSequence(const Callback<void()>& onComplete, bool forMiniCard)
{
    if (!timelineEquipped) {
        if (onComplete)
            onComplete();
        return;
    }
    equippedSequenceActionOnEnd = onComplete;
    equippedSequenceForMinicard = forMiniCard;
    const auto listener = Bind<&XUIFullScreenCard::OnEquippedEvent>(this);
    timelineEquipped->eventCallback.Remove(listener); // It may have heard the last one.
    timelineEquipped->eventCallback.Add(listener);
    timelineEquipped->PlayRange("Equipped");
}

// The callback is dropped first, so an owner who breaks off the sequence isn't told that it ended.
void XUIFullScreenCard::ResetEquippedSequence()
{
    if (!timelineEquipped)
        return;
    equippedSequenceActionOnEnd = {};
    timelineEquipped->PlayRange("Default");
}

// The end is told by a thread of the timeline that is enabled: MinicardOff or CardOff, as chosen
// at the start. Other events pass without effect.
TimelineEventCallbackData::ReturnType XUIFullScreenCard::OnEquippedEvent(const TimelineEventCallbackData& event)
{
    if (event.eventType == TimelineEvent::EventTypes::OnEnable && event.thread &&
        event.thread->GetName() == (equippedSequenceForMinicard ? "MinicardOff" : "CardOff")) {
        timelineEquipped->PlayRange("Default");
        // The member is emptied before the call. So the action runs once, and may itself start the
        // sequence again with a new callback that isn't lost.
        if (const auto action = std::exchange(equippedSequenceActionOnEnd, {}))
            action();
    }
    return TimelineEventCallbackData::ReturnType::Continue;
}

// ---- Its owner

void XUIFullScreenCard::ShowPreview(CardPreview::DisplayFlags displayFlags) const
{
    if (metaCard)
        CardPreview::Show({.card = metaCard, .cardCount = cardCount, .cardCountAsString = cardCountAsString, .displayFlags = displayFlags});
}

// Forgetting the path makes ShowCardImage load the same picture anew the next time.
void XUIFullScreenCard::CleanUp()
{
    imageLoader.CleanUp();
    shownImage.clear();
}

// The camera's whole object is destroyed, with what hangs below it. Nothing in this class makes it
// again.
void XUIFullScreenCard::DisableLoadAndRenderModel() const
{
    if (uiViewport3DCamera)
        World::Destroy(&uiViewport3DCamera->GetSceneObject());
}

#include "frontend/cards/XUIFullScreenCard.described.h"
