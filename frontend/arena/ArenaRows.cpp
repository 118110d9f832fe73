/*
 * Fills the arena's reward lines: a place with its sums, one reward of a list, and one result with
 * up to two commodities. Labels go through TextManager::Msg, numbers through FormatNumber, and a
 * commodity's name chooses the sprite and the colours of its icon and amount. Widgets can be
 * filled again, so the Populate methods also set the visibility of the parts that differ from case
 * to case; what one of them hides, another must show.
 */
#include "frontend/arena/ArenaRows.h"

#include "flow/menus/MenuController.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

using enum UIElement::VisibilityType;

namespace
{

void ShowText(UITextBlock& icon, const std::string& text, std::string_view commodity)
{
    icon.SetText(text);
    icon.SetFontColour(GetCommodityTextColour(commodity));
    icon.SetVisibility(Visible);
}

void ShowIcon(UIImage& icon, std::string_view commodity)
{
    const std::string sprite = GetCommodityAtlasSprite(commodity);
    SafeUI::SetSprite(&icon, sprite);
    icon.SetVertexColour(GetCommodityImageColour(commodity, false, false));
    // It may have been collapsed or hidden by an earlier filling.
    icon.SetVisibility(Visible);
}

/// Points that nobody gets leave no room for themselves.
void ShowPoints(UIImage& icon, UITextBlock& amount, std::string_view commodity, int count)
{
    // 0 or less hides both parts. Collapsed takes their room away as well, unlike Hidden in
    // PopulateEmpty.
    if (count > 0)
        return ShowArenaReward(icon, amount, commodity, count);
    icon.SetVisibility(Collapsed);
    amount.SetVisibility(Collapsed);
}

} // namespace

void ShowArenaReward(UIImage& icon, UITextBlock& amount, std::string_view commodity, std::int64_t count)
{
    ShowIcon(icon, commodity);
    ShowText(amount, FormatNumber(count), commodity);
}

std::string GetArenaRankText(int rank)
{
    constexpr std::array keys{"TX_ARENA_Rank_1st", "TX_ARENA_Rank_2nd", "TX_ARENA_Rank_3rd", "TX_ARENA_Rank_4th"};
    // Tested before the cast, which would turn -1 into a huge index. Rank 0 gives the first key
    // and 3 the last; 4 gives an empty text.
    return rank >= 0 && rank < std::ssize(keys) ? TextManager::Msg(keys[static_cast<std::size_t>(rank)]) : "";
}

std::string GetArenaPlaceText(int rank)
{
    constexpr std::array keys{"TX_ARENA_Rewards_1stPlace", "TX_ARENA_Rewards_2ndPlace", "TX_ARENA_Rewards_3rdPlace",
                              "TX_ARENA_Rewards_4thPlace"};
    return rank >= 0 && rank < std::ssize(keys) ? TextManager::Msg(keys[static_cast<std::size_t>(rank)]) : "";
}

// ---- A place

void XUIArenaPayoutRow::Populate(const std::string& name, const ArenaPayout::Sum& sum)
{
    uiTextBlockName->SetText(TextManager::Msg(name));
    // Cash shows in any case, points just above 0: with cash 500, hero points 0 and clan points
    // 12, the hero points collapse and the other two show.
    ShowArenaReward(*uiImageCash, *uiTextBlockCash, "commodityCash", sum.cash);
    ShowPoints(*uiImageHeroPoints, *uiTextBlockHeroPoints, "commodityArenaHero", sum.heroPoints);
    ShowPoints(*uiImageClanPoints, *uiTextBlockClanPoints, "commodityClanPoints", sum.clanPoints);
}

// ---- A reward

XUIPanelArenaRewardsEntryItem& XUIPanelArenaRewardsEntryItem::Create(bool useLeft, Transform& parent)
{
    const UIPrefabContainer& prefabs = *MenuController::uiPrefabs();
    return Make<XUIPanelArenaRewardsEntryItem>(
        useLeft ? *prefabs.prefabPanelArenaRewardsEntryItemLeft : *prefabs.prefabPanelArenaRewardsEntryItemRight, parent);
}

void XUIPanelArenaRewardsEntryItem::PopulatePoints(const std::string& labelMsg, std::int64_t amount)
{
    uiTextBlockLabel->SetText(TextManager::Msg(labelMsg));
    uiTextBlockLabel->SetVisibility(Visible);
    uiTextBlockAmount->SetText(FormatNumber(amount));
    uiTextBlockAmount->SetVisibility(Visible);
    // Points have no icon here. PopulateReward shows it again if this entry gets a commodity
    // later.
    uiImageIcon->SetVisibility(Collapsed);
}

void XUIPanelArenaRewardsEntryItem::PopulateReward(const std::string& labelMsg, std::string_view commodityType, std::int64_t commodityValue)
{
    // The text overload does the work; it shows the amount it's given without formatting.
    PopulateReward(labelMsg, commodityType, FormatNumber(commodityValue));
}

void XUIPanelArenaRewardsEntryItem::PopulateReward(const std::string& labelMsg, std::string_view commodityType,
                                                   const std::string& commodityValueStr)
{
    uiTextBlockLabel->SetText(TextManager::Msg(labelMsg));
    uiTextBlockLabel->SetVisibility(Visible);
    ShowIcon(*uiImageIcon, commodityType);
    ShowText(*uiTextBlockAmount, commodityValueStr, commodityType);
}

void XUIPanelArenaRewardsEntryItem::PopulateEmpty()
{
    // The casts give the list one type to hold, as the members point to different classes. Hidden
    // keeps the room, so neighbours in the list don't move up.
    for (UIElement* element :
         {static_cast<UIElement*>(uiTextBlockLabel), static_cast<UIElement*>(uiImageIcon), static_cast<UIElement*>(uiTextBlockAmount)})
        element->SetVisibility(Hidden);
}

// ---- A result

void XUIPanelArenaResultsEntryItem::ShowSecond(bool isShown)
{
    // The three come and go together, or a plus sign would stand there with nothing after it.
    for (UIElement* element :
         {static_cast<UIElement*>(uiTextBlockPlus), static_cast<UIElement*>(uiImageIcon2), static_cast<UIElement*>(uiTextBlockAmount2)})
        element->SetVisibility(isShown ? Visible : Collapsed);
}

void XUIPanelArenaResultsEntryItem::PopulatePoints(const std::string& labelMsg, std::int64_t amount)
{
    uiTextBlockLabel->SetText(TextManager::Msg(labelMsg));
    uiTextBlockAmount1->SetText(FormatNumber(amount));
    uiTextBlockAmount1->SetVisibility(Visible);
    uiImageIcon1->SetVisibility(Collapsed);
    ShowSecond(false);
}

void XUIPanelArenaResultsEntryItem::PopulateReward(const std::string& labelMsg, std::string_view commodityType, std::int64_t commodityValue)
{
    uiTextBlockLabel->SetText(TextManager::Msg(labelMsg));
    ShowArenaReward(*uiImageIcon1, *uiTextBlockAmount1, commodityType, commodityValue);
    // An entry that showed two commodities before would otherwise keep the second.
    ShowSecond(false);
}

void XUIPanelArenaResultsEntryItem::PopulateReward2(const std::string& labelMsg, std::string_view commodity1Type,
                                                    std::int64_t commodity1Value, std::string_view commodity2Type,
                                                    std::int64_t commodity2Value)
{
    PopulateReward(labelMsg, commodity1Type, commodity1Value);
    // After PopulateReward, which collapses the second half at its end. The plus sign appears
    // through this call; ShowArenaReward doesn't touch it.
    ShowSecond(true);
    ShowArenaReward(*uiImageIcon2, *uiTextBlockAmount2, commodity2Type, commodity2Value);
}

#include "frontend/arena/ArenaRows.described.h"
