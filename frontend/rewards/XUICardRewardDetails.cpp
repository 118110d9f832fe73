/*
 * Shows what one reward did to a card: name, picture, prompt, stats and a count that climbs from
 * the old number to the new one. Show hides the panel, fills its parts by the kind of card and
 * makes it visible again. ShowCommodity or ShowProgress then hands the numbers to StartCount, and
 * EachFrame moves the count on until it ends. ShowCount draws each value, either as a plain total
 * or as a level with a picture that fills up, so the count must be set before it is called.
 */
#include "frontend/rewards/XUICardRewardDetails.h"

#include "cards/CardUIStateManager.h"
#include "cards/loadouts/LoadoutCards.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/XUIPanelCardProgress.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "frontend/chat/XUIBragButton.h"
#include "timeline/TimelineController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using Kind = CardLook::Kind;

namespace
{

/// Those that don't show take no space.
void ShowPart(UIElement& element, bool show)
{
    element.SetVisibility(show ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Collapsed);
}

void ShowText(UITextBlock& textBlock, const std::string& text)
{
    textBlock.SetText(text);
    ShowPart(textBlock, !text.empty());
}

/// As the card stood when this copy had come: further ones may lie on the table.
CardProgress GetProgressWith(const CardItem& item, CardProgress progress)
{
    using enum CardProgress::State;
    if (item.newCount < 0) // Another rank has begun meanwhile.
        return progress;
    // Takes off the copies that came after this one. If the card now has 12 and this copy made it
    // 9, three are subtracted from the level.
    progress.level -= GetLevel(*item.card) - static_cast<std::int32_t>(item.newCount);
    // With those copies gone the card may not have been ready yet, so a ready state turns back
    // into the one for collecting.
    if (progress.GetIsReady() && progress.level < progress.maxLevel)
        progress.state = progress.GetCanUnlock() ? Locked : progress.state == CanLevelUp ? CollectToLevelUp : CollectToPrestige;
    return progress;
}

std::string FormatCount(const char* key, std::int64_t value)
{
    return TextManager::Msg(key, {{"<VALUE>", FormatNumber(value)}});
}

} // namespace

void XUICardRewardDetails::Hide()
{
    // Ends a running count as well, or EachFrame would go on drawing into the hidden panel.
    count.reset();
    levelProgressUI->Collapse();
    ShowPart(GetSceneObject().RequireComponent<UIElement>(), false);
}

void XUICardRewardDetails::CleanUp()
{
    Hide();
    imageLoader.CleanUp();
    cardStatsUI->CleanUp();
}

void XUICardRewardDetails::WhenDestroyed()
{
    imageLoader.CleanUp();
}

void XUICardRewardDetails::Show(const CardItem& item, const std::string& bragText)
{
    Hide();
    CardLook look = CardLook::Of(item.card);
    // The panel is hidden already, so these cards simply leave it empty.
    if (!look.definition || look.definition->friendlyID == "commoditySubsBought" || look.definition->friendlyID == "miscSub2")
        return;

    // Must come before the prompt, the stats and the count, which all read this progress.
    if (look.HasProgress())
        look.progress = GetProgressWith(item, look.progress);
    if (CardUIStateManager::GetIsNewlyRewardedCard(*item.card))
        CardUIStateManager::Instance()->AddNewCard(*item.card);
    ShowText(*uiTextBlockCardName, look.name);
    ShowPicture(look);
    ShowPrompt(item, look);
    ShowStats(look);
    const bool isCommodity = look.kind == Kind::Commodity;
    // Commodities and cards with progress show their amount even if it is 1, other cards only from
    // 2 on. An empty text takes no space.
    ShowText(*uiTextBlockCardCount, isCommodity ? FormatCount("TX_MINICARD_CommodityCount", item.GetAmount())
                                    : look.HasProgress() || item.GetAmount() > 1 ? FormatCount("TX_MINICARD_Count", item.GetAmount())
                                                                                 : "");
    // A negative old count means that it isn't known, so there is no total to count up.
    ShowPart(*uiElementSimpleTotal, isCommodity && item.oldCount >= 0);
    if (isCommodity)
        ShowCommodity(item);
    else if (look.HasProgress())
        ShowProgress(item, look.progress);
    // Added to the ID in the brag, so 50 of a commodity end in ":50".
    const std::string amount = isCommodity ? ":" + ToText(item.GetAmount()) : "";
    if (bragText.empty())
        buttonBrag->Hide();
    else
        buttonBrag->Show("UICardRewardLastBrag_Generic", {bragText, look.definition->friendlyID + amount});
    ShowPart(GetSceneObject().RequireComponent<UIElement>(), true);
    if (timelineCardNewOrUpgrade)
        timelineCardNewOrUpgrade->PlayRange("Animation", true);
}

void XUICardRewardDetails::ShowPicture(const CardLook& look)
{
    const bool isWeapon = look.kind == Kind::Weapon;
    uiBorderCardRarity->SetVertexColour(GetRarityColour(look.rarity));
    imageLoader.CleanUp();
    for (UIImage* image : {uiImageCardImage.Get(), uiImageCardImageDark.Get(), uiImageCardImageWeapon.Get()})
        SafeUI::SetVisibility(image, UIElement::VisibilityType::Hidden);
    // Begins with a full picture, without the lines at its edge. ShowProgress comes later in Show
    // and lowers it for cards that are still being collected, while commodities keep it full.
    ShowFill(1, false);
    imageLoader.Bind(isWeapon ? std::vector{uiImageCardImageWeapon.Get()} : std::vector{uiImageCardImage.Get(), uiImageCardImageDark.Get()},
                     true);
    imageLoader.LoadFromPath(look.largePicture);
}

void XUICardRewardDetails::ShowPrompt(const CardItem& item, const CardLook& look) const
{
    // The first match wins: a card that can be unlocked or upgraded says so even if it is new as
    // well. An empty key hides the prompt and switches off the effect.
    const char* key = look.progress.GetCanUnlock()                              ? "TX_DIALOG_CardReward_CanUnlock"
                      : look.progress.GetCanUpgrade()                           ? "TX_DIALOG_CardReward_CanUpgrade"
                      : !CardUIStateManager::GetIsNewlyRewardedCard(*item.card) ? ""
                      : look.kind == Kind::Weapon                               ? "TX_DIALOG_NewItem_Title_Weapon"
                                                                                : "TX_DIALOG_NewItem_Title_Card";
    ShowText(*uiTextBlockCardPrompt, *key ? TextManager::Msg(key) : "");
    if (goCardNewUpgradeFX)
        goCardNewUpgradeFX->SetActive(*key != 0);
}

void XUICardRewardDetails::ShowStats(const CardLook& look) const
{
    // Stats are shown once the card is unlocked or can be. Before that, a text in their place
    // tells how many copies are still needed.
    const bool isKnown = look.HasProgress() && (look.progress.GetIsUnlocked() || look.progress.GetCanUnlock());
    ShowPart(*uiElementCardStats, isKnown);
    if (isKnown)
        cardStatsUI->Populate(look.card, {.layout = XUIPanelGearPerkStatSlider::Layout::right,
                                          .statType = UpgradeStatsType::BuffsOnly,
                                          .maxRank = true,
                                          .buffsBeforeDetails = false});
    ShowText(*uiTextBlockCardText,
             look.HasProgress() && !isKnown ? FormatCount("TX_DIALOG_CardReward_MoreToUnlock", look.progress.GetLevelsUntilMax()) : "");
}

// ---- Counting up

void XUICardRewardDetails::ShowCommodity(const CardItem& item)
{
    const std::string& commodity = item.card->fID;
    const std::string sprite = GetCommodityAtlasSprite(commodity);
    uiImageSimpleTotal->SetAtlas(UIAtlas::FindWithSprite(sprite));
    uiImageSimpleTotal->SetAtlasSprite(sprite);
    uiTextBlockSimpleTotal->SetFontColour(GetCommodityTextColour(commodity));
    // Given without a maximum, which ShowCount takes as a plain total with no level or filling
    // picture.
    if (item.oldCount >= 0)
        StartCount({.from = item.oldCount, .to = item.newCount});
}

void XUICardRewardDetails::ShowProgress(const CardItem& item, const CardProgress& progress)
{
    // The level already contains this reward: at level 9 with an amount of 3, the count starts at
    // 6. If the old count isn't known, it starts at its end and stands still.
    const std::int64_t from = item.oldCount >= 0 ? progress.level - item.GetAmount() : progress.level;
    StartCount({.from = from, .to = progress.level, .max = progress.maxLevel, .state = progress.state});
}

void XUICardRewardDetails::StartCount(const Count& newCount)
{
    count = newCount;
    // Drawn at once, so that the numbers of the previous card aren't seen until the next frame.
    ShowCount(static_cast<double>(count->from));
}

void XUICardRewardDetails::ShowCount(double value)
{
    const auto whole = static_cast<std::int64_t>(std::floor(value));
    // Many frames fall within the same whole number, so the sound comes only when that number
    // changes.
    if (count->shown && count->shown != whole)
        Sound::Play("Hud/Tally");
    count->shown = whole;
    if (count->max == 0) {
        uiTextBlockSimpleTotal->SetText(FormatNumber(whole));
        return;
    }
    using enum CardProgress::State;
    CardProgress::State state = count->state;
    if (whole >= count->max)
        state = state == Locked ? CanUnlock : state == CollectToLevelUp ? CanLevelUp : state == CollectToPrestige ? CanPrestige : state;
    levelProgressUI->Show(value, count->max, state);
    const auto max = static_cast<double>(count->max);
    // The picture is full as soon as the value is above max - 1: with a maximum of 10, 5 fills
    // half, 9 fills 0.9 and 9.1 fills all. A start below zero, when the amount is larger than the
    // level, counts as empty.
    ShowFill(value > max - 1 ? 1 : static_cast<float>(std::max(value / max, 0.)), whole < count->to);
}

void XUICardRewardDetails::ShowFill(float ratio, bool isMoving) const
{
    uiImageCardImage->SetFillAmount(ratio);
    const float height = uiImageCardImage->GetRenderSize().height / UIManager::GetDefinitionScalar();
    for (const auto& [line, isShown] : {std::pair(uiElementCardImageProgressFX, isMoving), {uiElementCardImageProgressIndicator, true}})
        if (line) {
            // The effect shows while the count moves, the indicator also when it rests. A full
            // picture has neither, as there is no edge left inside it.
            line->GetSceneObject().SetActive(isShown && ratio < 1);
            // Puts the line at the edge of the filled part, measured from the middle with y
            // growing downwards. At a height of 200, a ratio of 0.25 gives 50, below the middle,
            // and 0.75 gives -50, above it.
            line->SetOffset({0, height * (0.5f - ratio)});
        }
}

void XUICardRewardDetails::EachFrame()
{
    if (!count)
        return;
    // Real time, so the count also runs while the game stands still.
    count->time += Time::unscaledDelta;
    const float part = std::min(count->time / count->GetDuration(), 1.f);
    // The last step takes the end value itself. A result of lerp that is rounded to just below it
    // would be floored to one less.
    ShowCount(part == 1 ? static_cast<double>(count->to)
                        : std::lerp(static_cast<double>(count->from), static_cast<double>(count->to), part));
    // Only after the last drawing, as ShowCount reads the count.
    if (part == 1)
        count.reset();
}

#include "frontend/rewards/XUICardRewardDetails.described.h"
