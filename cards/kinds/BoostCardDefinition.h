// BoostCardDefinition.h: boosts, each of which strengthens the perk in one slot.
#pragma once

#include "cards/CardDefinition.h"

struct MetaCard;

/// One step of a boost's chain. The card's value counts the levels that it has gained since this step; bonus and price rise evenly between
/// steps.
struct BoostCardDefinition : CardDefinition {
    REFLECTED_OBJECT(BoostCardDefinition)

    std::string baseID;
    std::int32_t slotNumber = 0; ///< in the base
    std::int32_t level = 0;
    float bonus = 0; ///< in per cent

    // ---- What a card of this step has, and one level on

    std::int32_t GetPerkBoostLevel(const MetaCard& card) const;
    float GetPerkBoost(const MetaCard& card) const;
    float GetNextPerkBoost(const MetaCard& card) const;
    /// "commodityCrystals:5". Empty at the end of the chain.
    std::string GetPerkBoostLevelUpCost(const MetaCard& card) const;

private:
    const BoostCardDefinition* GetNextStep() const { return static_cast<const BoostCardDefinition*>(GetNext()); }
    /// How far the way to the next step is when so many levels are gained, from 0 to 1. Steps of the same level are 1 apart.
    float GetPartOfStep(std::int64_t levels) const;
    float GetBonus(std::int64_t levels) const;
};
