/*
 * Reads and changes what is attached to the cards that stand for loadouts. A mission type and a
 * card type give the name of such a card, and each position in its assignedIIDs is a slot. Reading
 * resolves these ids among the player's own cards or in a given list, and drops or blanks what
 * can't be used. Changing works on a copy of the ids and sends the whole list as a request, so the
 * card itself isn't altered here. SetMissionPerks buys a missing loadout card first, whereas
 * EquipPerk and UnequipPerk return null without one.
 */
#include "cards/loadouts/LoadoutCards.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardServices.h"
#include "cards/MissionWords.h"
#include "cards/PurchaseItem.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "cards/loadouts/PerkSlots.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"

namespace
{

/// A bit for each slot whose card counts.
std::uint32_t GetOpenSlots(std::string_view cardType)
{
    // Perks alone have locked slots; for other kinds all bits are set.
    return cardType == ProfileManager::PerkCardType ? GetUnlockedPerkSlotFlags() : ~0U;
}

bool IsOpen(std::size_t slot, std::uint32_t openSlots)
{
    // The bound comes first, since shifting a 32-bit value by 32 or more is undefined. Flags of 5,
    // binary 101, open slots 0 and 2.
    return slot < 32 && (openSlots >> slot & 1) != 0;
}

/// The function finds a card by its instance id.
template<class Find>
SharedCards GetEquipped(const SharedCard& loadout, std::string_view cardType, bool includeEmpty, Find find)
{
    SharedCards equipped;
    const std::uint32_t openSlots = GetOpenSlots(cardType);
    // Without a loadout the list is empty, even with includeEmpty, so callers must check its size
    // before they go by position.
    for (std::size_t slot = 0; loadout && slot < loadout->assignedIIDs.size(); ++slot) {
        // A card in a locked slot is treated as if the slot were empty.
        SharedCard card = IsOpen(slot, openSlots) ? find(loadout->assignedIIDs[slot]) : nullptr;
        // A card without an equippable definition counts as an empty slot as well, so callers can
        // rely on one for each card they get.
        if (card && !CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID))
            card = nullptr;
        // For the ids A, empty, B this gives A, null, B with includeEmpty, and A, B without.
        if (card || includeEmpty)
            equipped.push_back(std::move(card));
    }
    return equipped;
}

// Takes the first match in the order of the cards, and passes over those without an equippable
// definition.
SharedCard FindByBase(const SharedCards& cards, std::string_view baseID)
{
    const auto card = std::ranges::find_if(cards, [&](const SharedCard& each) {
        const auto* definition = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(each->fID);
        return definition && definition->baseID == baseID;
    });
    return card == cards.end() ? nullptr : *card;
}

/// What the player's own figure is. Null for nobody.
const std::vector<std::string>* GetPlayerAffinities(std::string_view missionType)
{
    // Empty slots are kept, so that the front is the first slot and a partner isn't mistaken for
    // the player's figure.
    const SharedCards members = GetMissionPerks(missionType, ProfileManager::SquadCardType, true);
    if (members.empty() || !members.front())
        return nullptr;
    const auto* member = CardDefinitionManager::CardDefinition<SquadCardDefinition>(members.front()->fID);
    const auto* base = member ? static_cast<const SquadCardDefinition*>(member->GetBaseDef()) : nullptr;
    // Points into the definition and isn't a copy.
    return base ? &base->affinity : nullptr;
}

} // namespace

std::string_view GetLoadoutCardName(std::string_view missionType, std::string_view cardType)
{
    const MissionLoadoutData* loadout = MissionLoadouts::GetLoadoutData(MissionLoadouts::MissionTypeToLoadoutID(missionType));
    if (!loadout)
        return "";
    // An unknown card type gives an empty name, like a mission type without a loadout.
    return cardType == ProfileManager::PerkCardType     ? loadout->equipPerkName
           : cardType == ProfileManager::SquadCardType  ? loadout->equipCrewName
           : cardType == ProfileManager::WeaponCardType ? loadout->equipWepName
           : cardType == ProfileManager::BulletSkinType ? loadout->equipBSkinName
                                                        : std::string_view();
}

SharedCard GetLoadoutCard(std::string_view missionType, std::string_view cardType)
{
    SharedCard card = ProfileManager::Instance()->FindCard(GetLoadoutCardName(missionType, cardType));
    // Reading has a side effect: a perk in the first slot completes this tutorial step.
    // GetMissionPerks for the player's own cards comes through here too, but the overload for a
    // list of cards doesn't do it.
    if (card && cardType == ProfileManager::PerkCardType && !card->assignedIIDs.empty() && card->assignedIIDs.front().Valid())
        (*CardServices::consumeTutorialStep)("equipPerk");
    return card;
}

SharedCard GetLoadoutCard(const SharedCards& cards, std::string_view missionType, std::string_view cardType)
{
    const auto card = std::ranges::find(cards, GetLoadoutCardName(missionType, cardType), &MetaCard::fID);
    return card == cards.end() ? nullptr : *card;
}

Task<SharedCard> GetOrBuyCard(std::string friendlyID)
{
    const ProfileManager& player = *ProfileManager::Instance();
    if (SharedCard card = player.FindCard(friendlyID))
        co_return card;
    const auto& items = MetaPurchaseManager::GetPurchaseItemsByCardID(friendlyID);
    // The card must be the item's first content. An item that merely has it further back is passed
    // over, so the player doesn't buy a bundle for it.
    const auto item = std::ranges::find_if(items, [&](const PurchaseItem* each) { return each->items.front() == friendlyID; });
    if (item == items.end())
        co_return nullptr;
    const Reply purchase = co_await Replied(RequestPurchaseItem((*item)->id));
    const bool failed = purchase.outcome == Outcome::Failed;
    // Any outcome but Failed leads to a new lookup, because the profile decides whether the card
    // has come. If it hasn't, that is logged and the result is null.
    SharedCard card = failed ? nullptr : ProfileManager::Instance()->FindCard(friendlyID);
    if (failed)
        Log::Error("RequestPurchaseItem : True");
    else if (!card)
        Log::Error(fmt::format("The purchase didn't bring the card {}", friendlyID));
    co_return card;
}

SharedCards GetMissionPerks(std::string_view missionType, std::string_view cardType, bool includeEmpty)
{
    return GetEquipped(GetLoadoutCard(missionType, cardType), cardType, includeEmpty,
                       [](const MetaID& id) { return ProfileManager::Instance()->FindCard(id); });
}

SharedCards GetMissionPerks(const SharedCards& cards, std::string_view missionType, std::string_view cardType, bool includeEmpty)
{
    // The ids are resolved in the same list as the loadout, so the player's own profile supplies
    // no cards here.
    return GetEquipped(GetLoadoutCard(cards, missionType, cardType), cardType, includeEmpty, [&](const MetaID& id) {
        const auto card = std::ranges::find(cards, id, &MetaCard::iID);
        return card == cards.end() ? nullptr : *card;
    });
}

std::vector<MetaID> GetMissionPerkIDs(std::string_view missionType, std::string_view cardType)
{
    std::vector<MetaID> ids;
    // Gaps are left out, so positions no longer tell the slots. Passing the ids for A, empty, B
    // back to SetMissionPerks would move B to the second slot.
    for (const SharedCard& card : GetMissionPerks(missionType, cardType, false))
        ids.push_back(card->iID);
    return ids;
}

Task<Outcome> SetMissionPerks(std::vector<MetaID> ids, std::string missionType, std::string cardType)
{
    const std::string_view name = GetLoadoutCardName(missionType, cardType);
    // Without a name there is nothing to buy, and the result is Failed.
    const SharedCard loadout = name.empty() ? nullptr : co_await GetOrBuyCard(std::string(name));
    if (!loadout)
        co_return Outcome::Failed;
    // Replaces the whole list. The ids go out as given; duplicates and locked slots aren't checked
    // here, unlike in EquipPerk.
    const Outcome outcome = (co_await Replied(RequestAttachIIDs(loadout->iID, ids))).outcome;
    if (outcome != Outcome::Done)
        Log::Error("SetMissionPerks : True");
    co_return outcome;
}

std::shared_ptr<RequestHandle> EquipPerk(std::string_view baseID, std::string_view missionType)
{
    const SharedCard card = GetEquippableCard(baseID);
    const SharedCard loadout = card ? GetLoadoutCard(missionType, card->Type()) : nullptr;
    // A card that is anywhere in the list, even in a locked slot, isn't added a second time.
    if (!loadout || std::ranges::find(loadout->assignedIIDs, card->iID) != loadout->assignedIIDs.end())
        return nullptr;
    const std::size_t slots = card->Type() == ProfileManager::SquadCardType ? 2 : perksPerMission;
    const std::uint32_t openSlots = GetOpenSlots(card->Type());
    std::vector<MetaID> ids = loadout->assignedIIDs;
    // Lengthens a short list so that each slot can be written, and the maximum keeps a longer one
    // from being cut. A squad with just A becomes A, empty, and a new member B then takes slot 1.
    ids.resize(std::max(ids.size(), slots), MetaID::Empty());
    for (std::size_t slot = 0; slot < slots; ++slot) {
        // A free slot that is still locked is passed over. If no open slot is free, the loop ends
        // and the result is null.
        if (!ids[slot].Valid() && IsOpen(slot, openSlots)) {
            ids[slot] = card->iID;
            return RequestAttachIIDs(loadout->iID, ids);
        }
    }
    return nullptr;
}

std::shared_ptr<RequestHandle> UnequipPerk(std::string_view baseID, std::string_view missionType)
{
    const SharedCard card = GetEquippableCard(baseID);
    const SharedCard loadout = card ? GetLoadoutCard(missionType, card->Type()) : nullptr;
    if (!loadout || std::ranges::find(loadout->assignedIIDs, card->iID) == loadout->assignedIIDs.end())
        return nullptr;
    std::vector<MetaID> ids = loadout->assignedIIDs;
    // Removing the empty ids as well closes the gap: A, B without A becomes B in slot 0. For
    // perks, P, Q, R without Q becomes P, empty, R. A squad that loses its last member is left
    // with an empty list, for which GetGearSkinPartsMap falls back on the player's first two
    // members.
    if (card->Type() == ProfileManager::SquadCardType)
        std::erase_if(ids, [&](const MetaID& id) { return id == card->iID || !id.Valid(); }); // The partner becomes the player's figure.
    else
        std::ranges::replace(ids, card->iID, MetaID::Empty());
    return RequestAttachIIDs(loadout->iID, ids);
}

Task<> ValidateSquadLoadoutAsync()
{
    for (const std::string_view missionType :
         {MissionWords::storyMissionType, MissionWords::pvpMissionType, MissionWords::arenaMissionType}) {
        const SharedCard loadout = GetLoadoutCard(missionType, ProfileManager::SquadCardType);
        // Fetched anew in each round, since the profile may have changed while the last request
        // was waited for.
        const SharedCards& members = ProfileManager::Instance()->SquadCards();
        if (!loadout || !loadout->assignedIIDs.empty() || members.empty())
            continue;
        // One member is enough here, and the second is added if there is one. The squad in a
        // loadout that already has ids isn't touched.
        std::vector<MetaID> ids{members.front()->iID};
        if (members.size() > 1)
            ids.push_back(members[1]->iID);
        const Reply reply = co_await Replied(RequestAttachIIDs(loadout->iID, ids));
        // After a failure the remaining types of missions are not tried.
        if (reply.outcome == Outcome::Failed)
            co_return;
    }
}

SharedCard GetPerkCard(std::string_view baseID)
{
    return FindByBase(ProfileManager::Instance()->PerkCards(), baseID);
}

SharedCard GetEquippableCard(std::string_view baseID)
{
    SharedCard perk = GetPerkCard(baseID);
    // Perks come first, so a squad member is found just when no perk has that base.
    return perk ? perk : FindByBase(ProfileManager::Instance()->SquadCards(), baseID);
}

std::int32_t GetLevel(const MetaCard& card)
{
    const auto* definition = CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card.fID);
    return definition ? definition->GetLevel(card) : 0;
}

PerkAffinity IsPerkAffinityOK(std::string_view perkID, std::string_view missionType)
{
    const auto* perk = CardDefinitionManager::CardDefinition<PerkCardDefinition>(perkID);
    const auto* base = perk ? static_cast<const PerkCardDefinition*>(perk->GetBaseDef()) : nullptr;
    // An unknown perk isn't OK, while a perk that asks for nothing suits any figure, even if there
    // is none.
    if (!base || base->playerAffinity.empty())
        return {.isOK = base != nullptr};
    const std::vector<std::string>* affinities = GetPlayerAffinities(missionType);
    // Without a figure the perk isn't OK, and missing stays empty.
    if (!affinities)
        return {};
    // One common affinity is enough. A perk with a, b suits a figure with b, c; for a figure with
    // c alone, missing is b, the last that the perk lists.
    const bool suits = std::ranges::find_first_of(base->playerAffinity, *affinities) != base->playerAffinity.end();
    return suits ? PerkAffinity{.isOK = true} : PerkAffinity{.missing = base->playerAffinity.back()};
}
