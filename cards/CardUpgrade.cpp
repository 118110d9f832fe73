/*
 * Finishes an upgrade on the card itself: stops its timer, adds the rewards, then moves it on by a
 * level or to the next card of its chain.
 */
#include "cards/CardUpgrade.h"

#include "cards/kinds/BoostCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "player/MetaCard.h"

namespace
{

/// At which the rank begins. Nothing for cards that have no levels within one.
std::optional<std::int64_t> GetLevel(const CardDefinition& definition)
{
    if (definition.GetType().IsA(*reflect::TypeOf<WeaponPartCardDefinition>()))
        return static_cast<const WeaponPartCardDefinition&>(definition).level;
    if (definition.GetType().IsA(*reflect::TypeOf<BoostCardDefinition>()))
        return static_cast<const BoostCardDefinition&>(definition).level;
    return std::nullopt;
}

} // namespace

void EndUpgrade(MetaCard& card, const CardDefinition* definition)
{
    card.levelUpTime.reset();
    if (!definition)
        return;
    card.rewards.insert(card.rewards.end(), definition->levelUpReward.begin(), definition->levelUpReward.end());
    const CardDefinition* next = definition->GetNext();
    if (const std::optional<std::int64_t> level = GetLevel(*definition)) {
        ++card.value;
        // The value counts levels gained since the rank began. If this rank begins at 1 and the
        // next at 5, the fourth gain gives 1 + 4 = 5 and moves the card on. The next card must
        // have levels too, as its level is read unchecked.
        if (!next || *level + card.value < *GetLevel(*next))
            return;
        card.value = 0;
    }
    if (next)
        card.fID = next->friendlyID;
}
