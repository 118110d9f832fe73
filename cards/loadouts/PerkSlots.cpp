/*
 * Works out which perk slots are open and what the player's boost cards add to each. The boost
 * functions all start from GetPerkBoostCard, which finds the card of a slot through its
 * definition.
 */
#include "cards/loadouts/PerkSlots.h"

#include "cards/CardDefinitionManager.h"
#include "cards/VIPManager.h"
#include "cards/kinds/BoostCardDefinition.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"

std::uint32_t GetUnlockedPerkSlotFlags()
{
    const VIPManager& vip = *VIPManager::Instance();
    return GetUnlockedPerkSlotFlags(ProfileManager::Instance()->SquadPoints(), vip.GetIsVIP() && vip.GetFourthPerkSlot(false));
}

std::uint32_t GetUnlockedPerkSlotFlags(std::int64_t squadPoints, bool isVIP)
{
    // The VIP bit is set whatever the points are. With needed {0, 100, 500} and 150 points, slots
    // 0 and 1 open, which gives 3.
    std::uint32_t flags = isVIP ? 1U << VIPManager::GetVIPPerkSlotIndex() : 0;
    const std::vector<std::int32_t>& needed = MetaConstsManager::metaConsts->perkSlotUnlockGearRatings;
    // Stops at 32 because shifting a 32-bit value by 32 or more is undefined.
    for (std::size_t slot = 0; slot < std::min<std::size_t>(needed.size(), 32); ++slot)
        if (squadPoints >= needed[slot])
            flags |= 1U << slot;
    return flags;
}

SharedCard GetPerkBoostCard(std::int32_t perkSlot)
{
    for (const SharedCard& card : ProfileManager::Instance()->Cards("boost")) {
        const auto* definition = CardDefinitionManager::CardDefinition<BoostCardDefinition>(card->fID);
        // The slot number is read from the base of the chain if the card names one.
        if (definition && !definition->baseID.empty())
            definition = CardDefinitionManager::CardDefinition<BoostCardDefinition>(definition->baseID);
        if (definition && definition->slotNumber == perkSlot)
            return card;
    }
    return nullptr;
}

PerkBoost GetPerkBoost(std::int32_t perkSlot)
{
    const SharedCard card = GetPerkBoostCard(perkSlot);
    const auto* definition = card ? CardDefinitionManager::CardDefinition<BoostCardDefinition>(card->fID) : nullptr;
    return definition ? PerkBoost{definition->GetPerkBoost(*card), definition->GetPerkBoostLevel(*card)} : PerkBoost();
}

bool IsPerkBoostOffered(std::int32_t perkSlot)
{
    const SharedCard card = GetPerkBoostCard(perkSlot);
    const auto* definition = card ? CardDefinitionManager::CardDefinition<BoostCardDefinition>(card->fID) : nullptr;
    if (!definition)
        return false;
    const std::string cost = definition->GetPerkBoostLevelUpCost(*card);
    // For the cost it is enough that the player has such a card; the amount isn't compared.
    return definition->GetPerkBoostLevel(*card) > 0 || cost.empty() ||
           ProfileManager::Instance()->FindCard(CardStore::TrimFriendly(cost)) != nullptr;
}
