// LoadoutSlots.h: the perks, or the squad, of a loadout while the player changes them. The server hears of it once, at the end.
//
//     slots.Load("pvp");
//     slots.Set(2, card->iID);
//     ...
//     if (slots.HasChanged())
//         co_await SetMissionPerks(slots.GetIDs(), slots.GetMissionType(), "perk");
#pragma once

#include <string>
#include <vector>

#include "player/CardStore.h"

class LoadoutSlots
{
public:
    /// The type is that of CardStore: perk or squad.
    LoadoutSlots(std::string_view cardType, int count) : cardType(cardType), ids(std::size_t(count), MetaID::Empty()) {}

    /// What the server knows, also of slots that are closed at present. Without a type of mission, or for one that has no loadout, all
    /// slots are empty and stay so.
    void Load(std::string newMissionType);
    bool HasLoadout() const { return hasLoadout; }
    const std::string& GetMissionType() const { return missionType; }

    int GetCount() const { return int(ids.size()); }
    /// In their order; an empty slot has no valid one.
    const std::vector<MetaID>& GetIDs() const { return ids; }
    /// The player's, or null.
    SharedCard GetCard(int slot) const;
    /// -1 if the card is in none.
    int Find(const MetaID& id) const;

    // These return whether that changed anything.

    /// A card that is in another slot changes places with the one that was here.
    bool Set(int slot, const MetaID& id);
    bool Remove(int slot);
    /// Cards that the player has no more.
    bool DropLostCards();

    /// Whether the server has to hear of it.
    bool HasChanged() const { return ids != known; }

private:
    std::string cardType;
    std::string missionType;
    bool hasLoadout = false;
    std::vector<MetaID> ids;
    std::vector<MetaID> known = ids; ///< as the server has them
};
