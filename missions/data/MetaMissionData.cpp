/*
 * Answers what a mission's data mean for this player: its objective and rewards, whether it is
 * won, which variant of a text or criterion applies, and what the map says about it. Most methods
 * choose between fields by the values in MetaConsts, the lessons or the profile, and change
 * nothing in the mission. Only objective 0 has content; other indices get empty or default answers
 * instead of an error. The map texts go further, as the title may need a strand from
 * BossStrandHelper and the objective a whole MissionInstance.
 */
#include "missions/data/MetaMissionData.h"

#include "cards/MissionWords.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "flow/LessonServices.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MissionInstance.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

// Getters return references to it, so it has to outlive each call.
const std::string none;

} // namespace

MissionVariables::MissionVariables(const MetaMissionData& mission)
{
    constexpr int enemyHealthInMatches = 50;

    // Of the mission's own variables, only the three names listed below are taken over; others are
    // parsed but don't reach varsMap.
    const Map<std::string, int> named = mission.MissionVars();
    const auto& weapon = mission.resolvedRecommendedSpec;
    const int damage = weapon ? ToInteger(weapon->GetStat(WeaponStatID::Damage)) : 0;
    // Unless the mission sets it, an enemy's health outside matches equals the damage of the
    // recommended weapon: a damage of 80 gives 80, and no recommended weapon gives 0. In matches
    // it is 50 whatever the weapon.
    for (const auto& [name, usual] :
         {std::pair(enemyHealth, mission.isPVP ? enemyHealthInMatches : damage), {enableTorch, 0}, {enemyHealthPercent, 100}}) {
        const int* value = named.TryGet(name);
        varsMap[std::string(name)] = value ? *value : usual;
    }
}

int MissionVariables::Var(std::string_view id) const
{
    const int* value = varsMap.TryGet(id);
    // An unknown name can't be told from a variable that is 0.
    return value ? *value : 0;
}

// ---- Its objectives

const std::string& MetaMissionData::GetObjective(int objective) const
{
    return objective == 0 ? objective1 : none;
}

const std::string& MetaMissionData::GetObjectiveFail(int objective) const
{
    return objective == 0 ? objective1Fail : none;
}

const std::string& MetaMissionData::GetObjectiveText(int objective) const
{
    return objective == 0 ? objective1Text : none;
}

std::string MetaMissionData::GetObjectiveFailText(int objective) const
{
    // Other objectives get the text that a blank mission starts with. That mission is gone when
    // the call ends, so this returns a copy, unlike its neighbours.
    return objective == 0 ? objective1FailText : MetaMissionData().objective1FailText;
}

std::vector<std::string> MetaMissionData::GetObjectiveCaptureParameters(int objective) const
{
    // The parts are views into this copy, so it must live until the strings of the result are made
    // from them.
    const std::string text = GetObjectiveText(objective);
    std::vector<std::string_view> parts = StringHelper::Split(text, "|");
    // Only parts with a colon are parameters: "Hit|zone:head|count:3" leaves "zone:head" and
    // "count:3".
    std::erase_if(parts, [](std::string_view part) { return part.find(':') == part.npos; });
    return {parts.begin(), parts.end()};
}

const std::vector<std::string>& MetaMissionData::GetObjectiveRewards(int objective) const
{
    static const std::vector<std::string> nothing;
    if (objective != 0)
        return nothing;
    const std::string group = MetaConstsManager::metaConsts->expm03Data.Value();
    // Any group but these three, an empty one included, gets the usual reward.
    return group == "test1" ? reward1b : group == "test2" ? reward1c : group == "test3" ? reward1d : reward1;
}

bool MetaMissionData::GetObjectiveState(int objective) const
{
    // Results are kept by set and then by mission. A mission without an entry counts as not won.
    const MetaUserStageData* results = ProfileManager::Instance()->GetMissionStatOrBlank(UID).stageData.TryGet(missionID);
    // The lowest bit stands for objective 0; with a value of 2 the mission still isn't won.
    return objective == 0 && results && results->objectives & 1;
}

// ---- What goes by the player's test groups and lessons

std::string MetaMissionData::GetBossShowCriteria() const
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::vector<std::string_view> date = StringHelper::Split(consts.fixedFlowStartDate, "-");
    // A date that hasn't exactly three parts, or a part that is no number, gives 0. Month 0 and
    // day 0 are invalid, so day.ok() fails below.
    const auto number = [&](std::size_t index) { return date.size() == 3 ? FromText<int>(date[index]).value_or(0) : 0; };
    const std::chrono::year_month_day day{std::chrono::year(number(0)), std::chrono::month(static_cast<unsigned>(number(1))),
                                          std::chrono::day(static_cast<unsigned>(number(2)))};
    // With an invalid date nobody counts as new, and the test group alone decides. The comparison
    // is with the start of that day, so a first login later on the same day counts as new.
    const bool isNewPlayer = day.ok() && ProfileManager::Instance()->FirstLogin() > std::chrono::sys_days(day);
    // The conditional applies to both tests together: either one is enough for the third criteria.
    return isNewPlayer || consts.expm06Data.Value() == "test" ? showCriteria3 : showCriteria2;
}

std::string MetaMissionData::GetStoryIntro() const
{
    // Any value under this key drops the intro, whichever variant there is.
    if (!LessonServices::lessonValue("skipStoryIntro").empty())
        return {};
    return storyIntro2.empty() ? storyIntro : storyIntro2;
}

const std::string& MetaMissionData::GetStoryUnlock() const
{
    // The second text needs both the group and some content; a mission without it keeps the usual
    // one even for that group.
    return !storyUnlock2.empty() && MetaConstsManager::metaConsts->exp19Data.Value() == "open" ? storyUnlock2 : storyUnlock;
}

// ---- Its texts on the map

namespace
{

std::string GetMapKey(const MetaMissionData& mission, std::string_view region, std::string_view text)
{
    // For the title of mission 3 of "mdeRifle" this gives "TX_MISSION_RegionNYC_mdeRifle_3_Name".
    // Parts are joined as they are, so the texts must use the same IDs as the mission data.
    return fmt::format("TX_MISSION_{}_{}_{}_{}", region, mission.UID, mission.missionID, text);
}

} // namespace

std::string MetaMissionData::ResolvedMapTitle(std::string_view region) const
{
    if (!storyBossName.empty())
        return TextManager::Msg(storyBossName);
    if (const std::string key = GetMapKey(*this, region, "Name"); TextManager::GetHasMessage(key))
        return TextManager::Msg(key);
    // The last resort is a number: index 3 in its strand gives 4, and a mission that isn't found
    // gets 1. The search covers the chosen region, not the one passed in, and the number can
    // change as won missions move to the front.
    const auto place = BossStrandHelper::GetBossStrandFromNonBossMissionID2(UID + ":" + missionID);
    return fmt::format("{} {}", TextManager::Msg("TX_MISSION_Mission_Stage"), place ? place->index + 1 : 1);
}

std::string MetaMissionData::ResolvedMapObjective(std::string_view region) const
{
    try {
        // The text comes from a temporary mission instance that is built just for this.
        return MissionInstance(std::string(region), UID, missionID).objectives.ResolvedObjectiveText(0, false);
    } catch (const std::invalid_argument&) {
        Log::Exception("The map"); // The others can be played.
        return {};
    }
}

std::string MetaMissionData::ResolvedMapStory(std::string_view region) const
{
    const auto find = [&](std::string_view text) {
        const std::string key = GetMapKey(*this, region, text);
        return TextManager::GetHasMessage(key) ? std::optional(TextManager::Msg(key)) : std::nullopt;
    };
    // Only cash missions have their story put together from tokens; others get their plain text,
    // or nothing if there is none.
    if (resolvedMissionType != MissionWords::cashMissionType)
        return find("Story").value_or("");
    std::string story;
    // Each token is left out if its text is missing, so the story may hold both, one or none.
    if (const auto species = find("Species"))
        story += fmt::format("<SPECIES:{}>", *species);
    if (const auto wanted = find("WantedFor"))
        story += fmt::format("<WANTED:{}>", *wanted);
    return story;
}

Map<std::string, int> MetaMissionData::MissionVars() const
{
    Map<std::string, int> variables;
    for (const std::string& item : missionVars) {
        const auto parts = SplitAmount(item);
        // An entry that can't be split, or whose value is no number, is logged and skipped while
        // the rest still count. If a name occurs twice, the later value wins.
        if (const auto value = parts ? FromText<int>(parts->second) : std::nullopt)
            variables[std::string(parts->first)] = *value;
        else
            Log::Error(fmt::format("Incorrectly formatted mission variable : {}", item));
    }
    return variables;
}

#include "missions/data/MetaMissionData.described.h"
