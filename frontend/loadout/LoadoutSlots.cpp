/*
 * Keeps two lists of card ids, the slots as the player has them now and as the server has them,
 * and comparing them tells whether there is anything to send. Load fills both from the loadout's
 * card; Set and Remove touch only the first, DropLostCards both. No method checks a slot's number,
 * so a -1 from Find must not be passed on to the others.
 */
#include "frontend/loadout/LoadoutSlots.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/EquippableBaseCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "player/ProfileManager.h"

void LoadoutSlots::Load(std::string newMissionType)
{
    missionType = std::move(newMissionType);
    hasLoadout = !GetLoadoutCardName(missionType, cardType).empty();
    std::ranges::fill(ids, MetaID::Empty());
    if (const SharedCard loadout = hasLoadout ? GetLoadoutCard(missionType, cardType) : nullptr)
        std::copy_n(loadout->assignedIIDs.begin(), std::min(loadout->assignedIIDs.size(), ids.size()), ids.begin());
    known = ids;
    DropLostCards();
}

SharedCard LoadoutSlots::GetCard(int slot) const
{
    const MetaID& id = ids[std::size_t(slot)];
    SharedCard card = id.Valid() ? ProfileManager::Instance()->FindCard(id) : nullptr;
    const auto* definition = card ? CardDefinitionManager::CardDefinition<EquippableBaseCardDefinition>(card->fID) : nullptr;
    return definition && definition->GetBaseDef() ? card : nullptr;
}

int LoadoutSlots::Find(const MetaID& id) const
{
    // An invalid id is turned away first, as it could match an empty slot.
    const auto slot = id.Valid() ? std::ranges::find(ids, id) : ids.end();
    return slot == ids.end() ? -1 : int(slot - ids.begin());
}

bool LoadoutSlots::Set(int slot, const MetaID& id)
{
    MetaID& place = ids[std::size_t(slot)];
    if (!hasLoadout || !id.Valid() || place == id)
        return false;
    // With A, B, C in the slots, putting C into slot 0 gives C, B, A. A card that was in no slot
    // simply takes the place.
    std::ranges::replace(ids, id, MetaID(place));
    place = id;
    return true;
}

bool LoadoutSlots::Remove(int slot)
{
    return std::exchange(ids[std::size_t(slot)], MetaID::Empty()).Valid();
}

// Searches all of known, since the card may have changed slots since Load: with A, B known and B,
// A now, losing A leaves "empty, B" and "B, empty", so the player's swap still counts as a change.
bool LoadoutSlots::DropLostCards()
{
    bool hasChanged = false;
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (!ids[i].Valid() || ProfileManager::Instance()->FindCard(ids[i]))
            continue;
        std::ranges::replace(known, MetaID(ids[i]), MetaID::Empty()); // That alone is no reason to tell the server.
        ids[i] = MetaID::Empty();
        hasChanged = true;
    }
    return hasChanged;
}
