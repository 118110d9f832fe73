/*
 * Works out what a start costs in energy under the server's current tweaks, compares it with what
 * the player owns, and opens the dialogs for getting more. The mission type gives an EnergyUse,
 * which selects the tweak; GetMissingEnergy subtracts the owned energy from the adjusted cost.
 * GetEnergy asks the player only if something is missing, while LookAtEnergy needs no mission at
 * all.
 */
#include "frontend/store/Energy.h"

#include <cmath>

#include "cards/CardDefinitionManager.h"
#include "cards/EnergyCost.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "engine/World.h"
#include "frontend/store/ModalDialog_MissingEnergy.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "tuning/LiveTweaksManager.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"

namespace
{

bool IsCheaper(EnergyUse use)
{
    const LiveTweaksManager& tweaks = *LiveTweaksManager::Instance();
    switch (use) {
    case EnergyUse::Arena:
        return tweaks.GetActiveNoEnergyCost_Arena();
    case EnergyUse::Campaign:
        return tweaks.GetActiveNoEnergyCost_Campaign();
    case EnergyUse::Event:
        return tweaks.GetActiveNoEnergyCost_Event();
    case EnergyUse::PvP:
        return tweaks.GetActiveNoEnergyCost_PvP();
    case EnergyUse::Unknown:
        break;
    }
    return false;
}

} // namespace

// A type that passes none of the tests counts as campaign, so Unknown is never returned from here.
EnergyUse GetEnergyUse(std::string_view missionType)
{
    return missionType == MissionWords::pvpMissionType         ? EnergyUse::PvP
           : missionType == MissionWords::arenaMissionType     ? EnergyUse::Arena
           : ThemeManager::GetIsThemedMissionType(missionType) ? EnergyUse::Event
                                                               : EnergyUse::Campaign;
}

std::int32_t GetAdjustedEnergyCost(std::int32_t cost, EnergyUse use)
{
    if (!IsCheaper(use))
        return cost;
    // With the tweak a cost of 3 becomes 2 outside the campaign, and a cost of 0 stays 0 instead
    // of falling to -1.
    return use == EnergyUse::Campaign ? 0 : std::max(cost - 1, 0);
}

float GetAffordablePvPCost(float energy)
{
    // The reverse of the discount: with 5 energy and the tweak active, a stake of 6 costs 5 and
    // can be paid.
    return IsCheaper(EnergyUse::PvP) ? energy + 1 : energy;
}

std::int64_t GetMissingEnergy(std::string_view missionType, const std::vector<std::string>& costs)
{
    const std::optional<CardAmount> cost = FindEnergyCost(costs);
    if (!cost)
        return 0;
    const std::int32_t needed = GetAdjustedEnergyCost(static_cast<std::int32_t>(cost->count), GetEnergyUse(missionType));
    const float owned = ProfileManager::Instance()->CommodityProduction(cost->friendlyID);
    // Owned energy may be a fraction, and the lack is rounded up: 5 needed and 3.4 owned leave
    // 1.6, which gives 2. A surplus counts as 0.
    return std::max<std::int64_t>(static_cast<std::int64_t>(std::ceil(static_cast<float>(needed) - owned)), 0);
}

Task<std::optional<std::int32_t>> GetEnergy(std::string missionType, std::vector<std::string> costs)
{
    const std::optional<CardAmount> cost = FindEnergyCost(costs);
    if (!cost || !CardDefinitionManager::CardDefinition<CommodityCardDefinition>(cost->friendlyID))
        co_return 0;
    // This is the cost before any tweak, both in the result and for the dialog; GetMissingEnergy
    // applies the discount itself, so reducing it here would count it twice in that check.
    const auto needed = static_cast<std::int32_t>(cost->count);
    if (GetMissingEnergy(missionType, costs) == 0)
        co_return needed;
    const auto chosen = co_await ModalDialog_MissingEnergy::Ask(
        {.use = GetEnergyUse(missionType), .commodity = std::string(cost->friendlyID), .cost = needed});
    if (!chosen)
        TutorialManager::Instance()->BlockMissionFinger(); // He may want to do something else meanwhile.
    co_return chosen;
}

void LookAtEnergy(const std::string& commodity)
{
    const auto* definition = CardDefinitionManager::CardDefinition<CommodityCardDefinition>(commodity);
    if (!definition)
        return;
    // Below the cap the dialog opens without a use or a cost. At the cap or above the player is
    // only told that he is full. Both run as tasks of their own, since this function doesn't wait.
    if (ProfileManager::Instance()->CommodityProduction(commodity) < static_cast<float>(definition->produceCap))
        World::StartTask(ModalDialog_MissingEnergy::Ask({.commodity = commodity}));
    else
        World::StartTask(ModalDialog_GenericConfirmation::Tell("TX_DIALOG_MissingEnergy_FullPrompt_Title",
                                                               "TX_DIALOG_MissingEnergy_FullPrompt_Prompt",
                                                               "TX_DIALOG_MissingEnergy_FullPrompt_ButtonText"));
}
