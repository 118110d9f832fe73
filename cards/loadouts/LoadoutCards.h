// LoadoutCards.h: the perks and squad members in the player's loadouts. The server keeps them; a change shows when it has answered.
//
// Kinds are those of CardStore: its perk, squad, weapon and bullet skin cards.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Task.h"
#include "player/CardStore.h"

class RequestHandle;

// ---- The card to which a loadout's cards of a kind are attached

/// Its friendly id. Empty if there is none.
std::string_view GetLoadoutCardName(std::string_view missionType, std::string_view cardType);
/// The player's own, or null.
SharedCard GetLoadoutCard(std::string_view missionType, std::string_view cardType);
/// That among the cards of another player, or in a copy.
SharedCard GetLoadoutCard(const SharedCards& cards, std::string_view missionType, std::string_view cardType);
/// The player's card of that friendly id. If he has none, the game buys the first item for him that begins with it; null if that fails. By
/// this he gets the cards of loadouts that not everybody needs.
Task<SharedCard> GetOrBuyCard(std::string friendlyID);

// ---- What is attached

/// In the order of their slots, without those that the player can't use. With includeEmpty there is a null for each of these and for each
/// empty slot, so that all keep their places.
SharedCards GetMissionPerks(std::string_view missionType, std::string_view cardType, bool includeEmpty);
SharedCards GetMissionPerks(const SharedCards& cards, std::string_view missionType, std::string_view cardType, bool includeEmpty);
std::vector<MetaID> GetMissionPerkIDs(std::string_view missionType, std::string_view cardType);
/// All of it at once: the instance ids of the cards, with MetaID::Empty() for an empty slot. If the player has no card for that loadout
/// yet, he gets it first. Ends when the server has answered.
Task<Outcome> SetMissionPerks(std::vector<MetaID> ids, std::string missionType, std::string cardType);

/// The player's perk or squad member of that chain, in the first free slot. Returns null if there is none, or it is equipped already.
std::shared_ptr<RequestHandle> EquipPerk(std::string_view baseID, std::string_view missionType);
/// Other perks keep their slots, but a partner who is left alone becomes the player's figure. Returns null if it isn't equipped.
std::shared_ptr<RequestHandle> UnequipPerk(std::string_view baseID, std::string_view missionType);

/// When the game boots: whoever has no squad for an important type of mission gets his first members.
Task<> ValidateSquadLoadoutAsync();

// ---- The player's cards for loadouts

/// That of any step of the chain with that base, or null.
SharedCard GetPerkCard(std::string_view baseID);
/// The player's card of any step of the chain with that base, be it a perk or a squad member. Null if he has none.
SharedCard GetEquippableCard(std::string_view baseID);
/// 0 for a card of another kind.
std::int32_t GetLevel(const MetaCard& card);

struct PerkAffinity {
    bool isOK = false;
    std::string_view missing; ///< what the player's figure would need; may be empty
};
/// Whether the perk suits the player's figure in missions of that type. Some only suit scouts, for example.
PerkAffinity IsPerkAffinityOK(std::string_view perkID, std::string_view missionType);
