/*
 * Fills a fixed column of rows with the stats of one card. Populate hides the rows, gathers the
 * stats that the setup asks for, scales their values by the boost of a perk slot and hands them
 * out from the top until stats or rows run out. The remaining methods pass their call on to every
 * row, used or not.
 */
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/loadouts/PerkSlots.h"
#include "player/MetaCard.h"

namespace
{

using Setup = XUIPanelGearPerkStatSlider::Setup;

// Buffs and details are gathered in separate passes, so that the setup can choose which come
// first. Rewards are dropped, and so is the commodity that hideStat names.
std::vector<UpgradeStatItem> Gather(const SharedCard& card, const Setup& setup)
{
    using enum UpgradeStatsType;

    std::vector<UpgradeStatItem> items;
    for (const UpgradeStatsType type :
         {setup.buffsBeforeDetails ? BuffsOnly : DetailsOnly, setup.buffsBeforeDetails ? DetailsOnly : BuffsOnly})
        if (setup.statType == All || setup.statType == type)
            for (UpgradeStatItem& item :
                 GatherUpgradeStats(card, {.type = type, .maxRank = setup.maxRank, .showUnlockStats = setup.showUnlockStats}))
                if (!item.isReward && (setup.hideStat.empty() || item.commodityType != setup.hideStat))
                    items.push_back(std::move(item));
    return items;
}

/// By which the boost of its slot multiplies what a card gives.
float GetBoostFactor(const SharedCard& card, const Setup& setup)
{
    if (setup.statType == UpgradeStatsType::DetailsOnly || setup.slotNumber == -1)
        return 1;
    const auto* perk = CardDefinitionManager::CardDefinition<PerkCardDefinition>(card->fID);
    const auto* base = perk ? static_cast<const PerkCardDefinition*>(perk->GetBaseDef()) : nullptr;
    // The bonus is in percent: 25 gives a factor of 1.25, or 0.75 if the base definition has
    // decreaseStat set.
    const float bonus = GetPerkBoost(setup.slotNumber).bonus / 100;
    return base && base->decreaseStat ? 1 - bonus : 1 + bonus;
}

} // namespace

void XUIPanelGearPerkStatSlider::Populate(const SharedCard& card, const Setup& setup)
{
    constexpr Color colourDisabled = detail::Rgb(0xFC7E71);

    // Comes before the test for null, so that neither a null card nor one with fewer stats leaves
    // rows of the card before.
    Hide();
    if (!card)
        return;
    const float boost = GetBoostFactor(card, setup);
    auto row = detailsStats.begin();
    for (UpgradeStatItem& item : Gather(card, setup)) {
        if (row == detailsStats.end())
            break;
        // Skipped before a row is taken, so the shown rows have no gaps.
        if (setup.showOnlyDelta && item.deltaValue == 0)
            continue;
        if (item.commodityType != "commodityPerkPts")
            item.value *= boost;
        XUIPanelUpgradeGearPerkCardStat& stat = **row++;
        stat.SetToolTipLayout(setup.layout);
        if (setup.showOnlyDelta) {
            stat.ShowOnlyDelta(item);
            continue;
        }
        stat.Show(item, {.textColour = setup.disableToolTip.empty() ? UIPalette::cW : colourDisabled,
                         .deltaVisible = setup.canUpgrade,
                         .toolTipOverride = setup.disableToolTip});
        // Has to follow Show, which writes the item's own value into the same text.
        if (!setup.valueOverride.empty())
            stat.ShowValue(setup.valueOverride);
    }
}

void XUIPanelGearPerkStatSlider::Hide() const
{
    for (const auto& stat : detailsStats)
        stat->Hide();
}

void XUIPanelGearPerkStatSlider::CleanUp() const
{
    for (const auto& stat : detailsStats)
        stat->CleanUp();
}

void XUIPanelGearPerkStatSlider::ShowAlternateBackgrounds(bool startActive) const
{
    // Each row gets the current value, and its opposite is stored for the next: true gives on,
    // off, on.
    for (const auto& stat : detailsStats)
        stat->ShowBackground(std::exchange(startActive, !startActive));
}

void XUIPanelGearPerkStatSlider::Toggle() const
{
    for (const auto& stat : detailsStats)
        stat->Toggle();
}

#include "frontend/cards/XUIPanelGearPerkStatSlider.described.h"
