/*
 * Loads the definitions of buffs, keeps the list of those equipped and runs numbers of the game
 * through them. Definitions must have arrived before a buff is equipped, since an unknown ID is
 * ignored. ModifyStat then passes a value along the list, while EachFrame counts down cooldowns
 * and removes buffs whose time is up. The registered mission type decides which modes the
 * conditions find. BuffRehearsal and BuffFitting save parts of this shared state when constructed
 * and put them back when destroyed, so questions can be tried out without lasting effect.
 */
#include "cards/buffs/BuffManager.h"

#include "cards/CardDefinitionManager.h"
#include "cards/CardServices.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "data/BootFiles.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "player/ProfileManager.h"
#include "timeline/GameTimeManager.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"

namespace
{

const BootFiles files(ProfileManager::idBoot4, &BuffManager::LoadData);

/// By which conditions may name a mission of that type.
std::vector<std::string> GetModes(const std::string& missionType)
{
    using Words = MissionWords;
    constexpr std::array storyTypes{Words::rifleMissionType, Words::shotgunMissionType, Words::pistolMissionType,
                                    Words::automaticMissionType, Words::bossMissionType};

    // The type itself is always a mode. At most one wider word joins it, since a themed type isn't
    // tested for being a story type.
    std::vector<std::string> modes{missionType};
    if (ThemeManager::GetIsThemedMissionType(missionType))
        modes.emplace_back("event");
    else if (std::ranges::find(storyTypes, missionType) != storyTypes.end())
        modes.emplace_back(Words::storyMissionType);
    return modes;
}

} // namespace

std::optional<float> WeaponLevelBuff::GetValue(std::int64_t level) const
{
    // Counts the levels reached, which needs them in ascending order. With levels 1, 5, 10 and
    // values 10, 20, level 7 has reached two and gives 20. Level 12 has reached three but also
    // gives 20, the last value there is, and level 0 gives nothing.
    const auto above = std::ranges::find_if(weaponLevels, [&](std::int32_t each) { return each > level; });
    const auto steps = static_cast<std::size_t>(above - weaponLevels.begin());
    return steps > 0 && !buffValues.empty() ? std::optional(buffValues[std::min(steps, buffValues.size()) - 1]) : std::nullopt;
}

bool WeaponLevelBuff::HasMore(std::int64_t level) const
{
    // Levels without a value of their own don't count. With levels 1, 5, 10 and two values, the
    // last step is at 5: there is more at level 4, but not at 5.
    const std::size_t steps = std::min(weaponLevels.size(), buffValues.size());
    return steps > 0 && level < weaponLevels[steps - 1];
}

void BuffManager::LoadData(IDataFileProvider& provider)
{
    // The two lists refer to each other by ID alone, and that is looked up when a buff is equipped
    // or asked about. So it doesn't matter which file arrives first.
    provider.RequestDataFile2("BuffDefinitions.JSON", Bind(this, [](BuffManager& self, const std::string& json) {
                                  self.SetBuffList(ZubJson::ToRecords<BuffDefinition>(json, "BuffDefinitions.JSON"));
                              }));
    provider.RequestDataFile2("WeaponLevelBuffs.JSON", Bind(this, [](BuffManager& self, const std::string& json) {
                                  self.SetWeaponLevelBuffs(ZubJson::ToRecords<WeaponLevelBuff>(json, "WeaponLevelBuffs.JSON"));
                              }));
}

void BuffManager::SetBuffList(std::vector<BuffDefinition> list)
{
    buffDefs.clear();
    for (BuffDefinition& definition : list) {
        // Copied first, because the definition with its ID is moved away in the next statement. If
        // an ID occurs twice, the first definition stays.
        const std::string id = definition.friendlyID;
        buffDefs.try_emplace(id, std::make_shared<const BuffDefinition>(std::move(definition)));
    }
}

std::shared_ptr<const BuffDefinition> BuffManager::GetBuff(std::string_view fid) const
{
    const auto* definition = buffDefs.TryGet(fid);
    return definition ? *definition : nullptr;
}

std::size_t BuffManager::GetNumValues(std::string_view buffID) const
{
    const std::shared_ptr<const BuffDefinition> definition = GetBuff(buffID);
    return definition ? definition->defaultValues.size() : 0;
}

const WeaponLevelBuff* BuffManager::GetWeaponLevelBuff(std::string_view wepLevelBuffID) const
{
    // The result points into the list, so it mustn't be kept beyond a change of that list.
    const auto found = std::ranges::find(weaponLevelBuffs, wepLevelBuffID, &WeaponLevelBuff::weaponBuffID);
    return found == weaponLevelBuffs.end() ? nullptr : &*found;
}

float BuffManager::GetWeaponBuffValue(std::string_view wepID, std::int32_t stat) const
{
    const SharedCard card = ProfileManager::Instance()->FindCard(wepID);
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(wepID);
    const WeaponLevelBuff* levelBuff = weapon ? GetWeaponLevelBuff(weapon->levelBuffID) : nullptr;
    const std::shared_ptr<const BuffDefinition> buff = levelBuff ? GetBuff(levelBuff->buffType) : nullptr;
    // Any missing link gives 0: levels not shown, no copy of the weapon, or no buff behind its
    // level buff. Of a buff that changes several stats, the first alone is compared, by the hash
    // of its name.
    if (!MetaConstsManager::metaConsts->uiShowWeaponLevels || !card || card->value < 1 || !buff || buff->modifyStats.empty() ||
        StringHelper::GetHashCode(buff->modifyStats.front()) != stat)
        return 0;
    return levelBuff->GetValue(card->value).value_or(0);
}

void BuffManager::RegisterMissionType(std::string missType, bool isRaidBoss)
{
    // Worked out once here, so that conditions needn't do it at each check. A themed type gets
    // itself, "event", and itself with "RB" or "KC" added.
    registeredModes = GetModes(missType);
    if (ThemeManager::GetIsThemedMissionType(missType))
        registeredModes.push_back(missType + (isRaidBoss ? "RB" : "KC"));
    // Moved last, as the lines above still read it. An empty type ends the registration: IsInMode
    // then asks CardServices for the mission instead.
    registeredMissionType = std::move(missType);
}

std::string_view BuffManager::GetSimplifiedRegisteredMissionType() const
{
    const std::string_view type = registeredMissionType;
    // The result may be a view of registeredMissionType, so it holds until the next registration.
    if (type.empty() || type == MissionWords::arenaMissionType || ThemeManager::GetIsThemedMissionType(type))
        return type;
    // Vehicle missions count as PvP here, and whatever remains counts as story, even a type that
    // GetModes doesn't list as one.
    return type == MissionWords::pvpMissionType || type == MissionWords::vehicleMissionType ? MissionWords::pvpMissionType
                                                                                            : MissionWords::storyMissionType;
}

bool BuffManager::IsInMode(std::string_view mode) const
{
    const auto contains = [&](const std::vector<std::string>& modes) { return std::ranges::find(modes, mode) != modes.end(); };
    // Without a registered type, the modes are worked out from the current mission at each call,
    // and those with "RB" or "KC" aren't among them.
    return registeredMissionType.empty() ? contains(GetModes(CardServices::missionType())) : contains(registeredModes);
}

void BuffManager::EquipBuff(std::string_view buffid, Equip how)
{
    std::shared_ptr<const BuffDefinition> definition = GetBuff(buffid);
    if (!definition)
        return;
    equippedBuffs.emplace_back(std::move(definition), how.values, how.extraCondition, how.sourceType, GetDisplayType(how.statType),
                               std::move(how.sourceID));
    // A negative time means no limit, and EachFrame leaves such a buff alone. A limit of 0 must
    // become -1 too, or the buff would be gone at the next frame.
    equippedBuffs.back().remainingTime = how.timeLimit > 0 ? how.timeLimit : -1;
}

void BuffManager::EquipWeaponLevelBuff(std::string_view wepLevelBuffID, std::int64_t wepLevel, std::string sourceID)
{
    const WeaponLevelBuff* levelBuff = GetWeaponLevelBuff(wepLevelBuffID);
    // Below the first level there is no value, and nothing is equipped. The source type marks the
    // buff as coming from copies, so that questions can leave it out by their mask.
    if (const std::optional<float> value = levelBuff ? levelBuff->GetValue(wepLevel) : std::nullopt)
        EquipBuff(levelBuff->buffType, {.values = {*value}, .sourceType = EquippedBuff::weaponLevel, .sourceID = std::move(sourceID)});
}

float BuffManager::ModifyStat(float value, std::int32_t stat, const Question& question)
{
    // Each buff gets what the one before it made of the value, so the order of equipping counts.
    // From 100, adding 10 per cent and then 5 gives 115; the other way round it gives 115.5.
    for (EquippedBuff& buff : equippedBuffs)
        if (buff.sourceType & question.buffTypes)
            value = buff.Modify(value, stat, question.weaponType, question.randType);
    return value;
}

bool BuffManager::HasBuffWithStat(std::int32_t stat) const
{
    // Tells whether a buff for that stat is equipped, not whether it would work now: conditions
    // and cooldowns aren't looked at.
    return std::ranges::any_of(equippedBuffs, [&](const EquippedBuff& buff) {
        return std::ranges::find(buff.GetDefinition().modifyStats, stat, &StringHelper::GetHashCode) !=
               buff.GetDefinition().modifyStats.end();
    });
}

BuffManager::EquippedValues BuffManager::GetBuffEquippedValue(std::string_view buffID) const
{
    const auto buff = std::ranges::find(equippedBuffs, buffID, [](const EquippedBuff& each) { return each.GetDefinition().friendlyID; });
    if (buff == equippedBuffs.end())
        return {};
    // The pointer leads into the list of equipped buffs, so use it before another is equipped or
    // EachFrame removes one.
    EquippedValues found{.buff = &*buff, .values = buff->variables};
    // Without an active tweak the factor is 1. With a factor of 2, a second value of 10 for the
    // first perk becomes 20.
    const float factor = LiveTweaksManager::Instance()->GetActivePvPTrophyMult().value_or(1);
    if (buffID == "buffPVPPerk1" && found.values.size() >= 2) // These two bring trophies.
        found.values[1] *= factor;
    else if (buffID == "buffPVPPerk2" && !found.values.empty())
        found.values[0] *= factor;
    return found;
}

PVPSessionBuffs BuffManager::GetPVPSessionBuffs(bool isVehicle)
{
    // For a vehicle the defaults are returned and no buff is asked.
    if (isVehicle)
        return {};
    return {.decoyTime = GetPVPDecoyTime(),
            .missTagTime = GetPVPMissTagTime(),
            .thermalScramblerTime = GetPVPThermalScramblerTime(),
            .laserGlowDistance = GetPVPLaserGlowDistance(),
            .hotCold = GetPVPHotCold()};
}

void BuffManager::EachFrame()
{
    const float time = GameTimeManager::Instance()->DeltaTime(GameTimeManager::globalTimeContextID);
    std::erase_if(equippedBuffs, [&](EquippedBuff& buff) {
        // The countdown stops at the first value below zero, so an idle timer doesn't run on.
        if (buff.cooldownTimer >= 0)
            buff.cooldownTimer -= time;
        // The time is reduced within the test itself: a buff with 0.5 seconds left goes in a frame
        // of 0.6. Unlimited ones fail the first half and aren't reduced.
        return buff.remainingTime >= 0 && (buff.remainingTime -= time) <= 0;
    });
}

BuffRehearsal::BuffRehearsal()
{
    // Cooldowns are all that is saved. Buffs equipped or removed during a rehearsal stay so.
    for (const EquippedBuff& buff : BuffManager::Instance()->equippedBuffs)
        rests.push_back(buff.cooldownTimer);
}

BuffRehearsal::~BuffRehearsal()
{
    // Timers return by position, and the smaller size keeps the index within both lists. Buffs
    // added at the end keep their own timers, but removing an earlier one would shift the rest, so
    // don't let a rehearsal span EachFrame.
    if (BuffManager* manager = BuffManager::NullableInstance())
        for (std::size_t i = 0; i < std::min(rests.size(), manager->equippedBuffs.size()); ++i)
            manager->equippedBuffs[i].cooldownTimer = rests[i];
}

BuffFitting::BuffFitting()
{
    BuffManager& manager = *BuffManager::Instance();
    // The buffs are taken out, leaving an empty list, whereas squad and mission are copied and
    // stay in force until changed. While they are out, EachFrame doesn't count the player's own
    // buffs down.
    own = std::exchange(manager.equippedBuffs, {});
    squad = *BuffManager::squad;
    missionType = manager.registeredMissionType;
    modes = manager.registeredModes;
}

BuffFitting::~BuffFitting()
{
    BuffManager* manager = BuffManager::NullableInstance();
    // The manager may already be gone when the program shuts down. Then there is nothing to give
    // the state back to.
    if (!manager)
        return;
    // Replaces whatever was equipped during the fitting. Nested fittings must end in reverse
    // order, as scopes do, or an outer state would be overwritten by an inner one.
    manager->equippedBuffs = std::move(own);
    *BuffManager::squad = std::move(squad);
    manager->registeredMissionType = std::move(missionType);
    manager->registeredModes = std::move(modes);
}

#include "cards/buffs/BuffManager.described.h"
