/*
 * Makes a snapshot of how far a card has come. It finds the card's definition, then takes one of
 * two ways: a locked card is measured by what was gained towards unlocking, an unlocked one by its
 * level against the last level of its rank.
 */
#include "cards/CardProgress.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "player/MetaCard.h"

CardProgress CardProgress::Create(const MetaCard* card)
{
    const auto* definition = card ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID) : nullptr;
    if (!definition || !definition->GetBaseDef())
        return {};
    CardProgress progress{.rank = definition->GetUnlockRank(), .unlockRank = definition->GetUnlockRank()};
    if (!definition->IsUnlocked(card)) {
        const auto [gained, needed] = definition->GetUnlockProgress();
        // With 3 gained of 10 needed the card is Locked, with 10 of 10 it is CanUnlock.
        progress.state = gained < needed ? State::Locked : State::CanUnlock;
        progress.level = gained;
        progress.maxLevel = needed;
        progress.cost = definition->GetUnlockCost();
        return progress;
    }
    const EquippableBaseCardDefinition& last = definition->GetLastLevelDef();
    progress.rank = definition->rank;
    progress.level = definition->GetLevel(*card);
    progress.maxLevel = last.level;
    // Maxed is tested first, so it wins even while the level is below maxLevel.
    progress.state = !last.CanBeUpgraded()                ? State::Maxed
                     : progress.level < progress.maxLevel ? State::CollectToLevelUp
                                                          : State::CanLevelUp;
    if (progress.rank < definition->GetMaxRank() && !last.levelUpCost.empty())
        progress.cost = last.levelUpCost.front();
    return progress;
}
