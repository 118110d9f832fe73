/*
 * Holds a local copy of the weapons in each loadout, by loadout id and weapon type, which answers
 * the game's questions at once and goes to the server on a commit. It fills from the profile at
 * first use, and a new version of the player's cards fills its empty slots without touching
 * choices. A commit turns friendly ids into instance ids, in the order of the weapon types, and
 * sends those lists that differ from what is attached to the loadout's card. A profile reset
 * empties the copy, and with it choices that weren't committed.
 */
#include "cards/loadouts/EquippedWeapons.h"

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "core/EventManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "tuning/MetaConsts.h"

namespace
{

using Weapons = Map<std::string, std::string>; ///< friendly ids by types; empty for a type of which the player has none

/// The types of weapons, in the order of their slots.
const std::vector<std::string>& GetWeaponTypes()
{
    // The position in this list is also the index into assignedIIDs of a loadout's card, so
    // another order here changes which attached weapon is read for a type.
    return MetaConstsManager::metaConsts->uiMissionGridVisibleTypes;
}

struct LocalEquipment {
    Map<std::string, Weapons> loadouts; ///< by their ids
    std::int32_t cardsVersion = -1;     ///< of those that may have filled empty slots
};
Global<LocalEquipment> local;

/// Meanwhile the player may have chosen others on another device.
const ProfileResetRegistration forget([] { *local = {}; });

// With onlyEmptySlots, choices that the server doesn't know yet survive; without it, the profile
// replaces them.
void TakeFromProfile(bool onlyEmptySlots)
{
    // Noted even if some slots stay empty, so that GetSyncedLoadouts doesn't search again until
    // the cards change.
    local->cardsVersion = ProfileManager::CardsVersion();
    for (const std::string_view missionType : MissionWords::missionTypes) {
        if (missionType == MissionWords::unknownMissionType)
            continue;
        Weapons& weapons = local->loadouts[std::string(MissionLoadouts::MissionTypeToLoadoutID(missionType))];
        // The lookup by type creates missing entries. With the fallback on, a slot stays empty
        // just when the player has no weapon of that type.
        for (const std::string& type : GetWeaponTypes())
            if (std::string& weapon = weapons[type]; weapon.empty() || !onlyEmptySlots)
                weapon = GetEquippedProfileWeaponByType(missionType, type, true);
    }
}

// The map is still empty if the loadouts or cards haven't arrived, so callers look entries up with
// TryGet or create them.
Map<std::string, Weapons>& GetSyncedLoadouts()
{
    if (local->loadouts.empty())
        SyncEquippedWeaponsFromProfile();
    else if (local->cardsVersion != ProfileManager::CardsVersion())
        TakeFromProfile(true); // The player may have got the first weapon of a type.
    return local->loadouts;
}

/// Null for a text that names no weapon.
const WeaponCardDefinition* Define(std::string_view weapon)
{
    return CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weapon);
}

/// An empty slot for each weapon that the player doesn't have.
CardMessage::Ids MakeSlots(const Weapons& weapons)
{
    // There is one id for each type, so positions hold even with gaps: if the second of three
    // types has no weapon, the result is first, empty, third.
    CardMessage::Ids slots;
    for (const std::string& type : GetWeaponTypes()) {
        const std::string* weapon = weapons.TryGet(type);
        const SharedCard card = weapon ? ProfileManager::Instance()->FindCard(*weapon) : nullptr;
        slots.push_back(card ? card->iID : MetaID::Empty());
    }
    return slots;
}

// An error is logged and the local choice isn't rolled back. As long as the card's attached ids
// differ from it, the next commit sends it again.
void Acknowledge(RequestHandle& request)
{
    if (request.AckResponse())
        Log::Error("RequestAttachIIDs : True");
}

// Holds ids by value, so a list of commits stays usable while a coroutine waits and the local copy
// changes.
struct Commit {
    MetaID holder;
    CardMessage::Ids weapons;
};

/// For each loadout that is known here, and has a card to which other weapons are attached than the player has chosen.
std::vector<Commit> GetCommits()
{
    std::vector<Commit> commits;
    // Nothing was chosen here yet. Without this return, the call below would fill the copy from
    // the profile and could send fallback weapons that nobody asked for.
    if (local->loadouts.empty())
        return commits;
    const Map<std::string, Weapons>& loadouts = GetSyncedLoadouts();
    for (const MissionLoadoutData& loadout : MissionLoadouts::loadoutData.GetAll()) {
        const Weapons* weapons = loadouts.TryGet(loadout.loadoutID);
        const SharedCard holder = ProfileManager::Instance()->FindCard(loadout.equipWepName);
        if (!weapons || !holder || loadout.loadoutID == MissionWords::unknownLoadoutID)
            continue;
        // Whole lists are compared, so a different length counts as a change too. Fallback weapons
        // in the copy also differ from an empty slot on the card, and are thus attached with the
        // next commit.
        if (CardMessage::Ids slots = MakeSlots(*weapons); slots != holder->assignedIIDs)
            commits.push_back({holder->iID, std::move(slots)});
    }
    return commits;
}

} // namespace

std::string_view GetEquipWeaponCardName(std::string_view missionType)
{
    return GetLoadoutCardName(missionType, ProfileManager::WeaponCardType);
}

SharedCard GetEquipWeaponCard(std::string_view missionType)
{
    return GetLoadoutCard(missionType, ProfileManager::WeaponCardType);
}

std::string GetEquippedProfileWeaponByType(std::string_view missionType, std::string_view weaponType, bool fallback)
{
    const ProfileManager& player = *ProfileManager::Instance();
    const auto isOfType = [&](const SharedCard& card) {
        const WeaponCardDefinition* weapon = card ? Define(card->fID) : nullptr;
        return weapon && weapon->weaponType == weaponType;
    };
    // The card may have fewer ids than there are types: with two ids attached, the third type has
    // slot 2, fails the bounds test below and goes on to the fallback.
    const auto slot = static_cast<std::size_t>(std::ranges::find(GetWeaponTypes(), weaponType) - GetWeaponTypes().begin());
    // A card of another type in the slot counts as an empty slot.
    if (const SharedCard holder = GetEquipWeaponCard(missionType); holder && slot < holder->assignedIIDs.size())
        if (const SharedCard card = player.FindCard(holder->assignedIIDs[slot]); isOfType(card))
            return card->fID;

    std::string hidden;
    // Without the fallback the loop runs over an empty list, and the result is empty.
    for (const SharedCard& card : fallback ? player.WeaponCards() : SharedCards()) {
        if (!isOfType(card))
            continue;
        if (!Define(card->fID)->hideInMenu)
            return card->fID;
        // Overwritten by each further hidden weapon, but returned just when no visible one turns
        // up: hidden A, hidden B, visible C gives C, and without C it gives B.
        hidden = card->fID;
    }
    return hidden;
}

void SyncEquippedWeaponsFromProfile()
{
    // Filling now would store empty slots, and the copy would then pass for filled. Left empty, it
    // is tried again at the next use.
    if (MissionLoadouts::loadoutData.GetAll().empty() || ProfileManager::Instance()->GetCards().empty())
        return; // They haven't come yet.
    TakeFromProfile(false);
}

std::string GetEquippedLocalWeaponByType(std::string_view missionType, std::string_view weaponType)
{
    const Weapons* weapons = GetSyncedLoadouts().TryGet(MissionLoadouts::MissionTypeToLoadoutID(missionType));
    const std::string* weapon = weapons ? weapons->TryGet(weaponType) : nullptr;
    return weapon ? *weapon : "";
}

// Returns a copy, which doesn't follow later changes.
Map<std::string, std::string> GetEquippedWeaponsForMissionType(std::string_view missionType)
{
    const Weapons* weapons = GetSyncedLoadouts().TryGet(MissionLoadouts::MissionTypeToLoadoutID(missionType));
    return weapons ? *weapons : Weapons();
}

void EquipWeaponLocal(std::string_view missionType, std::string_view weaponType, const std::string& id)
{
    using Words = MissionWords;

    Map<std::string, Weapons>& loadouts = GetSyncedLoadouts();
    const std::string_view loadout = MissionLoadouts::MissionTypeToLoadoutID(missionType);
    // Ownership isn't checked here; MakeSlots later turns a weapon that the player doesn't have
    // into an empty slot.
    loadouts[std::string(loadout)][std::string(weaponType)] = id;

    const auto isVisible = [](std::string_view weapon) { return Define(weapon) && !Define(weapon)->hideInMenu; };
    if (loadout == Words::storyLoadoutID && isVisible(id)) {
        for (const std::string_view other : {Words::pvpLoadoutID, Words::arenaLoadoutID, Words::alienLoadoutID, Words::polarLoadoutID,
                                             Words::robotLoadoutID, Words::zombieLoadoutID}) {
            Weapons* weapons = loadouts.TryGet(other);
            // A loadout without an entry is skipped. A missing, unknown or hidden weapon gives
            // way, a visible one stays: if the arena has a hidden rifle and pvp a visible one, a
            // new story rifle goes to the arena alone.
            if (const std::string* weapon = weapons ? weapons->TryGet(weaponType) : nullptr; weapons && !(weapon && isVisible(*weapon)))
                (*weapons)[std::string(weaponType)] = id;
        }
    }
    // Comes after all changes, so that listeners who ask for weapons find the new ones in the
    // other loadouts too.
    EventManager::BroadcastEvent("WeaponManager_NewWeaponEquipped");
}

void CommitLocalEquippedWeaponsToProfile()
{
    for (const Commit& commit : GetCommits())
        RequestAttachIIDs(commit.holder, commit.weapons, Bind(&Acknowledge));
}

// The list is made before the first request, so what the player chooses during the waits is left
// to the next commit. Requests go one after another.
Task<> CommitLocalEquippedWeaponsToProfile_Async()
{
    for (const Commit& commit : GetCommits())
        co_await RequestAttachIIDs(commit.holder, commit.weapons, Bind(&Acknowledge));
}

Task<SharedCard> GetEquipWeaponCardAsync(std::string missionType, bool populateHead)
{
    const std::string name(GetEquipWeaponCardName(missionType));
    if (SharedCard card = ProfileManager::Instance()->FindCard(name))
        co_return card;
    const SharedCard bought = co_await GetOrBuyCard(name);
    if (!bought)
        co_return nullptr;

    Map<std::string, Weapons>& loadouts = GetSyncedLoadouts();
    const Weapons* story = loadouts.TryGet(MissionWords::storyLoadoutID);
    // A copy, so that writing to the same map in the next line can't disturb it.
    const Weapons weapons = story ? *story : Weapons();
    loadouts[std::string(MissionLoadouts::MissionTypeToLoadoutID(missionType))] = weapons;
    co_await RequestAttachIIDs(bought->iID, MakeSlots(weapons), Bind(&Acknowledge));

    const SharedCard squad = GetLoadoutCard(missionType, ProfileManager::SquadCardType);
    const SharedCard rifleSquad = GetLoadoutCard(MissionWords::rifleMissionType, ProfileManager::SquadCardType);
    // A squad that already has members is left alone, and an empty rifle squad has nothing to
    // give.
    if (populateHead && squad && rifleSquad && squad->assignedIIDs.empty() && !rifleSquad->assignedIIDs.empty())
        co_await RequestAttachIIDs(squad->iID, rifleSquad->assignedIIDs, Bind(&Acknowledge));
    // Looked up again, so that the caller gets the card that the profile holds after the waits.
    co_return ProfileManager::Instance()->FindCard(name);
}
