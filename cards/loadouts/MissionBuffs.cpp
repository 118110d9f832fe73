/*
 * Turns the equipped squad, perks and weapon into buffs in the BuffManager and notes who is in the
 * squad. InitialiseMissionPerks clears the old state, equips the three sources in turn and
 * broadcasts the result at the end. GetSquadDef and IsInSquad only read BuffManager::squad, which
 * that call fills, so they depend on it having run first.
 */
#include "cards/loadouts/MissionBuffs.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardServices.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/PerkCardDefinition.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "cards/loadouts/LoadoutCards.h"
#include "cards/loadouts/PerkSlots.h"
#include "engine/NumberText.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"

namespace
{

// The result points into texts or at the fallback, so both must outlive it. Lists that are shorter
// than the skills they describe are filled up with the fallback.
std::string_view At(const std::vector<std::string>& texts, std::size_t index, std::string_view otherwise)
{
    return index < texts.size() ? std::string_view(texts[index]) : otherwise;
}

// The skills and their conditions come from the rank's base, the stat types from the base of the
// whole chain, matched by index. The caller must have checked GetBaseDef, which is used here
// without a test; without a rank base nothing is equipped.
void EquipSkills(const SquadCardDefinition& member)
{
    BuffManager& buffs = *BuffManager::Instance();
    const auto* base = static_cast<const SquadCardDefinition*>(member.GetBaseDef());
    const auto* rank = static_cast<const SquadCardDefinition*>(member.GetRankBaseDef());
    for (std::size_t i = 0; rank && i < rank->skills.size(); ++i) {
        const auto skill = SplitAmount(rank->skills[i]);
        if (!skill)
            continue;
        const std::shared_ptr<const BuffDefinition> buff = buffs.GetBuff(skill->first);
        std::vector<float> values = buff ? buff->defaultValues : std::vector<float>();
        // A buff that is unknown or has no defaults still needs one element, as front() is written
        // next. With defaults {5, 2} and the amount 8 the buff gets {8, 2}; an amount that is no
        // number counts as 0.
        values.resize(std::max<std::size_t>(values.size(), 1));
        values.front() = FromText<float>(skill->second).value_or(0);
        buffs.EquipBuff(skill->first, {.values = std::move(values),
                                       .extraCondition = At(rank->skillConditions, i, "TRUE"),
                                       .sourceType = EquippedBuff::squad,
                                       .statType = At(base->skillStatTypes, i, ""),
                                       .sourceID = member.baseID});
    }
}

/// Each buff takes as many of the perk's values as it needs; the last may get too few.
void EquipPerkBuffs(const MetaCard& card, std::int32_t slot, std::string_view missionType)
{
    BuffManager& buffs = *BuffManager::Instance();
    const auto* perk = CardDefinitionManager::CardDefinition<PerkCardDefinition>(card.fID);
    if (!perk || !IsPerkAffinityOK(card.fID, missionType).isOK)
        return;
    const auto& base = static_cast<const PerkCardDefinition&>(*perk->GetBaseDef());
    const std::vector<float> values = perk->GetBuffValues(GetPerkBoost(slot).bonus);
    std::span<const float> left = values;
    for (const std::string& buff : base.buffs) {
        // If the values are {10, 0, 3} and the buffs need two and one, the first takes {10, 0} and
        // the second {3}. The min keeps first() within what is left.
        const auto taken = left.first(std::min(left.size(), buffs.GetNumValues(buff)));
        left = left.subspan(taken.size());
        // A buff that got no value, or just a single 0, isn't equipped. Several values are passed
        // on even if they are all 0, because each may mean something different.
        if (taken.size() > 1 || (taken.size() == 1 && taken.front() != 0))
            buffs.EquipBuff(buff, {.values = {taken.begin(), taken.end()},
                                   .sourceType = EquippedBuff::perk,
                                   .statType = base.statType,
                                   .sourceID = base.friendlyID});
    }
}

void EquipWeaponBuffs(const WeaponCardDefinition& weapon)
{
    BuffManager& buffs = *BuffManager::Instance();
    for (const std::string& buff : weapon.buffs) {
        std::vector<float> values;
        // Reads the numbers after the name: "buffX:2:5" gives {2, 5}. After the last colon end is
        // npos, so substr takes the rest of the text and the loop stops. Without a colon there are
        // no values, and the whole text is the name.
        for (std::size_t colon = buff.find(':'); colon != buff.npos;) {
            const std::size_t end = buff.find(':', colon + 1);
            values.push_back(FromText<float>(std::string_view(buff).substr(colon + 1, end - colon - 1)).value_or(0));
            colon = end;
        }
        buffs.EquipBuff(std::string_view(buff).substr(0, buff.find(':')),
                        {.values = std::move(values), .sourceType = EquippedBuff::weapon, .sourceID = weapon.friendlyID});
    }
    const std::int64_t level = ProfileManager::Instance()->Commodity(weapon.friendlyID);
    if (!weapon.levelBuffID.empty() && level >= 1)
        buffs.EquipWeaponLevelBuff(weapon.levelBuffID, level, weapon.friendlyID);
}

} // namespace

void InitialiseMissionPerks(std::string_view missionType, std::string_view weaponType)
{
    // Must come before anything is equipped, or the buffs of the previous call would stay in force
    // beside the new ones.
    BuffManager::Instance()->ClearEquippedBuffs();
    // Kept in a local string because missionType may be made to view it for the rest of the
    // function.
    const std::string aliased = CardServices::aliasedMissionType();
    missionType = aliased.empty() ? missionType : aliased;

    const SharedCards squad = GetMissionPerks(missionType, ProfileManager::SquadCardType, true);
    // Places without a usable member stay empty, so nobody from the previous call lingers there.
    BuffManager::squad->fill("");
    for (std::size_t place = 0; place < squad.size(); ++place) {
        const auto* member = squad[place] ? CardDefinitionManager::CardDefinition<SquadCardDefinition>(squad[place]->fID) : nullptr;
        if (!member || !member->GetBaseDef())
            continue;
        // Members beyond the recorded places still bring their skills; they just can't be found by
        // GetSquadDef or IsInSquad.
        if (place < BuffManager::squad->size())
            (*BuffManager::squad)[place] = member->baseID;
        EquipSkills(*member);
    }

    MissionEquipment equipment;
    const SharedCards perks = GetMissionPerks(missionType, ProfileManager::PerkCardType, true);
    for (std::size_t slot = 0; slot < perks.size(); ++slot) {
        if (!perks[slot])
            continue;
        EquipPerkBuffs(*perks[slot], static_cast<std::int32_t>(slot), missionType);
        // Noted even if EquipPerkBuffs skipped the perk for its affinity: this tells what was
        // taken along, not what works.
        equipment.perks[fmt::format("slot{}", slot)] = CardAmount{perks[slot]->fID, perks[slot]->value}.ToText();
    }
    // Goes through the slots rather than the perks, so the boost of an empty slot is listed too.
    for (std::int32_t slot = 0; slot < perksPerMission; ++slot)
        if (const std::int32_t level = GetPerkBoost(slot).level; level >= 1)
            equipment.boosts[fmt::format("slot{}", slot)] = std::to_string(level);

    const std::string weapon = GetEquippedLocalWeaponByType(missionType, weaponType.empty() ? "rifle" : weaponType);
    if (const auto* definition = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(weapon))
        EquipWeaponBuffs(*definition);
    missionEquipped->Broadcast("missionEquipped", equipment);
}

const SquadCardDefinition* GetSquadDef(std::size_t index)
{
    return index < BuffManager::squad->size() ? CardDefinitionManager::CardDefinition<SquadCardDefinition>((*BuffManager::squad)[index])
                                              : nullptr;
}

// An empty baseID is refused first, since it would otherwise match any empty place of the squad.
bool IsInSquad(std::string_view baseID, std::int32_t squadSlot)
{
    const auto& squad = *BuffManager::squad;
    if (baseID.empty())
        return false;
    if (squadSlot < 0)
        return std::ranges::find(squad, baseID) != squad.end();
    return static_cast<std::size_t>(squadSlot) < squad.size() && squad[static_cast<std::size_t>(squadSlot)] == baseID;
}
