/*
 * Answers questions about cards that rise in levels and ranks by walking their chain of steps
 * forwards, from the base or from the step at hand. The figures of a card combine its step with
 * the levels stored in its MetaCard. Rules for the whole chain, such as the unlock rank and
 * region, are read from the base, so the base must be linked before unlocking can be judged. The
 * static questions accept any definition and sort out other kinds first.
 */
#include "cards/kinds/EquippableBaseCardDefinition.h"

#include "cards/CardDefinitionManager.h"
#include "cards/PurchaseItem.h"
#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

namespace
{

/// The base, or the definition itself if it names none. Null for one of another kind.
const EquippableBaseCardDefinition* GetConsulted(const CardDefinition* cardDef)
{
    // The type must be checked before the cast, which doesn't check it itself.
    if (!cardDef || !cardDef->GetType().IsA(*reflect::TypeOf<EquippableBaseCardDefinition>()))
        return nullptr;
    const auto* equippable = static_cast<const EquippableBaseCardDefinition*>(cardDef);
    return equippable->baseID.empty() ? equippable : equippable->GetBaseDef();
}

} // namespace

const EquippableBaseCardDefinition* EquippableBaseCardDefinition::GetRankBaseDef() const
{
    const EquippableBaseCardDefinition* step = base;
    // Begins at the base because steps link only forwards, and this step may lie behind the one
    // sought.
    while (step && (step->rank != rank || step->level > 1))
        step = step->GetNext();
    return step;
}

const EquippableBaseCardDefinition& EquippableBaseCardDefinition::GetLastLevelDef() const
{
    const EquippableBaseCardDefinition* last = this;
    for (const auto* step = GetNext(); step && step->rank == rank && step->level > last->level; step = step->GetNext())
        last = step;
    return *last;
}

const EquippableBaseCardDefinition& EquippableBaseCardDefinition::GetMaxRankDef() const
{
    const EquippableBaseCardDefinition* last = this;
    while (const EquippableBaseCardDefinition* next = last->GetNext())
        last = next;
    return *last;
}

bool EquippableBaseCardDefinition::CanBeUpgraded() const
{
    // The cost alone isn't enough: the following step must also be of a higher rank.
    return !levelUpCost.empty() && !levelUpCost.front().empty() && GetNext() && GetNext()->rank > rank;
}

const std::string& EquippableBaseCardDefinition::GetIcon() const
{
    return cardIcon.empty() && base ? base->cardIcon : cardIcon;
}

const std::string& EquippableBaseCardDefinition::GetRarityName() const
{
    return rarity.empty() && base ? base->rarity : rarity;
}

bool EquippableBaseCardDefinition::NeedsCards(const MetaCard& card) const
{
    std::int32_t left = GetLevel(card);
    const EquippableBaseCardDefinition* last = &GetLastLevelDef();
    // Spends the card's levels rank by rank, as levels start anew in each. If the ranks end at
    // levels 10 and 20 and a third is the highest, 35 levels pay for both and no more cards are
    // needed; with 25, the 15 left after the first fall short of 20, so they are.
    while (last->CanBeUpgraded() && left >= last->level) {
        left -= last->level;
        last = &last->GetNext()->GetLastLevelDef();
    }
    return last->CanBeUpgraded();
}

std::int32_t EquippableBaseCardDefinition::GetLevel(const MetaCard& card) const
{
    // Only whole levels of the store count: value 3, store 1.7 and level 1 make 5.
    return ToInteger(static_cast<double>(card.value) + std::floor(card.valueStore) + level);
}

bool EquippableBaseCardDefinition::IsUnlocked() const
{
    return IsUnlocked(ProfileManager::Instance()->FindCard(friendlyID).get());
}

std::string EquippableBaseCardDefinition::GetUnlockCost() const
{
    std::int64_t sum = 0;
    const EquippableBaseCardDefinition* step = base ? this : nullptr;
    for (; step && step->rank < base->unlockRank; step = step->GetNext())
        for (const std::string& cost : step->levelUpCost)
            if (const auto amount = CardAmount::Read(cost); amount && amount->friendlyID == ProfileManager::commodityCashS)
                sum += amount->count;
    // A null step means that there is no base or that the chain ended before the unlock rank, so
    // the sum is dropped. For a step that has reached the rank the loop doesn't run, and the cost
    // is 0 as well.
    return CardAmount{ProfileManager::commodityCashS, step ? sum : 0}.ToText();
}

EquippableBaseCardDefinition::Progress EquippableBaseCardDefinition::GetUnlockProgress() const
{
    return GetUnlockProgress(ProfileManager::Instance()->FindCard(friendlyID).get());
}

EquippableBaseCardDefinition::Progress EquippableBaseCardDefinition::GetUnlockProgress(const MetaCard* card) const
{
    if (!base || IsUnlocked(card))
        return {};
    Progress progress{.gained = card ? GetLevel(*card) : 0};
    const EquippableBaseCardDefinition* step = base;
    for (const auto* next = step->GetNext(); next && next->rank < base->unlockRank; next = next->GetNext()) {
        // Levels fall back where a rank begins; that drop counts as 0 instead of reducing the sum.
        progress.needed += std::max(next->level - step->level, 0);
        // The card's level counts only within its rank, so the last level of each rank already
        // passed is added. With ranks going from 0 to 10 and from 0 to 20 before the unlock rank,
        // a card at level 5 of the second has 15 of 30.
        if (next->rank > step->rank && step->rank < rank)
            progress.gained += step->level;
        step = next;
    }
    return progress;
}

bool EquippableBaseCardDefinition::GetIsRegionLocked(const CardDefinition* cardDef, std::int32_t* minRegion)
{
    const EquippableBaseCardDefinition* consulted = GetConsulted(cardDef);
    const std::int32_t needed = consulted ? consulted->minRegion : 0;
    if (minRegion)
        *minRegion = needed;
    const std::int64_t reached = ProfileManager::Instance()->MaxUnlockedRegion();
    // The highest playable region caps the player's progress: with 7 reached, a cap of 4 and 6
    // needed, the card stays locked.
    return consulted && std::min<std::int64_t>(reached, MetaConstsManager::metaConsts->uiMissionMaxPlayableRegion) < needed;
}

bool EquippableBaseCardDefinition::GetIsRegionLocked(std::string_view friendlyID, std::int32_t* minRegion)
{
    return GetIsRegionLocked(CardDefinitionManager::CardDefinition(friendlyID), minRegion);
}

bool EquippableBaseCardDefinition::GetCanBeObtained(const CardDefinition* cardDef, bool byPurchase, bool byGacha)
{
    const EquippableBaseCardDefinition* consulted = GetConsulted(cardDef);
    return consulted &&
           ((byPurchase && MetaPurchaseManager::GetPurchaseItem(consulted->purchaseID)) || (byGacha && !consulted->gachaID.empty()));
}

bool EquippableBaseCardDefinition::GetCanBeObtained(std::string_view friendlyID, bool byPurchase, bool byGacha)
{
    return GetCanBeObtained(CardDefinitionManager::CardDefinition(friendlyID), byPurchase, byGacha);
}

#include "cards/kinds/EquippableBaseCardDefinition.described.h"
