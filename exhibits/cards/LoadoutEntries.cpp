/*
 * Lists what the player takes along to one type of mission, and lets him change it. The type is
 * shared state, shownType, which the first row advances; the lists and the closures read it
 * through GetMissionType. ListLoadout builds everything anew on each call, so a touch only changes
 * the state or the profile, and the next listing shows the result.
 */
#include "exhibits/cards/LoadoutEntries.h"

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/MissionBuffs.h"
#include "cards/loadouts/PerkSlots.h"
#include "player/ProfileManager.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"

namespace
{

using Words = MissionWords;

constexpr std::array missionTypes{Words::storyMissionType, Words::pvpMissionType, Words::arenaMissionType, Words::zombieMissionType};
// An index into missionTypes, not tied to a single list: whoever shows loadouts shows the same
// type.
Global<std::size_t> shownType = 0;

std::string GetMissionType()
{
    return std::string(missionTypes[shownType]);
}

/// Loadouts for events are bought when they are first needed.
Task<> PrepareLoadout(std::string missionType)
{
    // Each card is awaited before the next is asked for, and the weapons' card comes last.
    for (const std::string_view cardType : {CardStore::PerkCardType, CardStore::SquadCardType})
        co_await GetOrBuyCard(std::string(GetLoadoutCardName(missionType, cardType)));
    co_await GetEquipWeaponCardAsync(missionType, true);
}

CardEntry DescribeMissionType()
{
    // Open slots are the set bits of the flags: 0b1011 would count as 3 open ones.
    CardEntry entry{.name = TextManager::Msg("TX_CARDS_MissionType", {{"<TYPE>", TextManager::Msg("TX_CARDS_Type_" + GetMissionType())}}),
                    .details = TextManager::Msg("TX_CARDS_Slots", {{"<OPEN>", std::to_string(std::popcount(GetUnlockedPerkSlotFlags()))},
                                                                   {"<ALL>", std::to_string(perksPerMission)}}),
                    .action = TextManager::Msg("TX_CARDS_Others")};
    entry.request = [] {
        // Wraps around: with four types, index 3 is followed by 0. The type is switched before the
        // task starts, so that it prepares the loadout now shown.
        shownType = (shownType + 1) % missionTypes.size();
        World::StartTask(PrepareLoadout(GetMissionType()));
        return nullptr;
    };
    return entry;
}

/// A perk or a member of the squad.
CardEntry DescribeEquippable(const EquippableBaseCardDefinition& definition, std::string name, std::string place, bool isEquipped)
{
    CardEntry entry{.name = std::move(name),
                    .details = std::move(place),
                    .action = TextManager::Msg(isEquipped ? "TX_CARDS_LeaveBehind" : "TX_CARDS_TakeAlong")};
    // Whether the card is equipped is fixed when the row is made, but the mission type is read at
    // the touch.
    entry.request = [isEquipped, base = definition.baseID] {
        return isEquipped ? UnequipPerk(base, GetMissionType()) : EquipPerk(base, GetMissionType());
    };
    return entry;
}

// Gives equipped.size() for a card that isn't equipped, so callers test slot < equipped.size(). It
// compares the SharedCards themselves, not their ids.
std::size_t FindSlot(const SharedCards& equipped, const SharedCard& card)
{
    return static_cast<std::size_t>(std::ranges::find(equipped, card) - equipped.begin());
}

void AddPerks(std::vector<CardEntry>& entries)
{
    const SharedCards equipped = GetMissionPerks(GetMissionType(), CardStore::PerkCardType, true);
    for (const SharedCard& card : ProfileManager::Instance()->PerkCards()) {
        const auto* perk = CardDefinitionManager::CardDefinition<PerkCardDefinition>(card->fID);
        if (!perk || !perk->IsUnlocked(card.get()))
            continue;
        const std::size_t slot = FindSlot(equipped, card);
        std::string place;
        // A missing affinity is reported first, even for an equipped perk, whose slot and bonus
        // are then not shown. Otherwise slot 0 reads as slot 1, with the boost of that slot. A
        // perk that is neither gets no text.
        if (const std::string_view missing = IsPerkAffinityOK(card->fID, GetMissionType()).missing; !missing.empty())
            place =
                TextManager::Msg("TX_CARDS_Affinity", {{"<AFFINITY>", TextManager::Msg(fmt::format("TX_LOADOUT_Affinity_{}", missing))}});
        else if (slot < equipped.size())
            place = TextManager::Msg("TX_CARDS_Slot", {{"<SLOT>", std::to_string(slot + 1)},
                                                       {"<BOOST>", FormatValue(GetPerkBoost(static_cast<std::int32_t>(slot)).bonus,
                                                                               DisplayType::Percent_1DP_Trim)}});
        entries.push_back(DescribeEquippable(*perk, perk->GetName(), std::move(place), slot < equipped.size()));
    }
}

void AddSquad(std::vector<CardEntry>& entries)
{
    const SharedCards equipped = GetMissionPerks(GetMissionType(), CardStore::SquadCardType, true);
    for (const SharedCard& card : ProfileManager::Instance()->SquadCards()) {
        const auto* member = CardDefinitionManager::CardDefinition<SquadCardDefinition>(card->fID);
        if (!member || !member->IsUnlocked(card.get()))
            continue;
        const std::size_t slot = FindSlot(equipped, card);
        // The first slot is the player himself, the others are partners. For a member who isn't
        // equipped the choice is meaningless and goes unused.
        const char* place = slot == 0 ? "TX_CARDS_You" : "TX_CARDS_Partner";
        entries.push_back(
            DescribeEquippable(*member, member->GetName(), slot < equipped.size() ? TextManager::Msg(place) : "", slot < equipped.size()));
    }
}

void AddWeapons(std::vector<CardEntry>& entries)
{
    for (const SharedCard& card : ProfileManager::Instance()->WeaponCards()) {
        const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(card->fID);
        if (!weapon || weapon->hideInMenu)
            continue;
        CardEntry entry{.name = TextManager::Msg("TX_WeaponName_" + card->fID)};
        // Weapons are equipped by type, so taking one along replaces the one of the same type
        // only. The one in hand gets no action: it can be exchanged, but not left behind.
        if (GetEquippedLocalWeaponByType(GetMissionType(), weapon->weaponType) == card->fID) {
            entry.details = TextManager::Msg("TX_CARDS_InHand");
        } else {
            entry.action = TextManager::Msg("TX_CARDS_TakeAlong");
            entry.request = [type = weapon->weaponType, id = card->fID] {
                // The local choice has to be made first, as the commit after it writes the local
                // weapons to the profile.
                EquipWeaponLocal(GetMissionType(), type, id);
                CommitLocalEquippedWeaponsToProfile();
                return nullptr;
            };
        }
        entries.push_back(std::move(entry));
    }
}

/// What each buff makes of a hundred. Those that depend on chance or a battle count as far as they can.
void AddEffects(std::vector<CardEntry>& entries)
{
    constexpr float before = 100;

    BuffManager& buffs = *BuffManager::Instance();
    // The mission type and its perks must be set up before the equipped buffs are read, or the
    // list would not be that of the type shown.
    buffs.RegisterMissionType(GetMissionType(), false);
    InitialiseMissionPerks(GetMissionType());
    // Never used by name: it is there for its lifetime, which covers the calls of ModifyStat
    // below.
    const BuffRehearsal rehearsal;
    Set<std::string> stats;
    for (const EquippedBuff& buff : buffs.GetEquippedBuffs()) {
        for (const std::string& stat : buff.GetDefinition().modifyStats) {
            // ModifyStat is told the stat but not the buff, so two buffs on one stat would give
            // the same number twice. Chance is forced to succeed, and a rifle is assumed.
            const float after =
                buffs.ModifyStat(before, StringHelper::GetHashCode(stat), {.weaponType = "rifle", .randType = RandomType::forceTrue});
            // Inserting comes first, so a stat is noted even if it stays at 100. A stat is listed
            // once, under the first buff that names it.
            if (stats.insert(stat).second && after != before)
                entries.push_back(
                    {.name = TextManager::Msg("TX_BUFF_" + buff.GetDefinition().friendlyID), // The HUD has texts with numbers.
                     .details = TextManager::Msg(
                         "TX_CARDS_Effect", {{"<BEFORE>", FormatFPNumber1DP(before, true)}, {"<AFTER>", FormatFPNumber1DP(after, true)}})});
        }
    }
}

} // namespace

std::vector<CardEntry> ListLoadout()
{
    std::vector<CardEntry> entries{DescribeMissionType()};
    AddEffects(entries);
    AddPerks(entries);
    AddSquad(entries);
    AddWeapons(entries);
    return entries;
}
