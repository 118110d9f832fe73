/*
 * Checks the regions of Campaign.JSON, the missions in the file of each, and the records of
 * ArenaKillingSpree.JSON, reporting to the ContentMistakes that is passed along. The RecordCheck
 * objects at the end hold the entry points. A region's own record and its orders come first, then
 * its missions in file order, since some fields are compared with those of the mission before.
 * mistakes.file and mistakes.id are shared state that tells where a mistake is, so they have to be
 * set before the checks that report.
 */
#include "cards/MissionWords.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "content/game/LevelData.h"
#include "core/EnumHelper.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "flow/sessions/MissionCriteria.h"
#include "frontend/missionflow/StoryText.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/data/RegionMissions.h"
#include "missions/data/ScoringData.h"
#include "player/CardAmount.h"
#include "player/MetaMissions.h"
#include "scripting/expressions/ExpressionContext.h"
#include "standin/ContentCheck.h"
#include "world/characters/EnemyDefinition.h"

namespace
{

// Evaluates the criterion with nothing done yet and reports it if it already holds. One that
// throws std::invalid_argument is reported with the message of the exception, while other
// exceptions go on to the caller.
void CheckCriterion(ContentMistakes& mistakes, const char* field, const std::string& criterion)
{
    if (criterion.empty())
        return;
    try {
        ExpressionContext nothingDone;
        // A limit such as fewer than 3 misses does hold at the start, where the count is 0, and
        // that is no mistake. With 999999 in place of the 0 it fails, so it isn't reported.
        for (const std::string_view atItsEnd : {MissionCriteria::criteriaState_time, MissionCriteria::criteriaState_reloads,
                                                MissionCriteria::criteriaState_shots, MissionCriteria::criteriaState_misses})
            nothingDone.SetParameterValue(atItsEnd, 999'999);
        if (DynamicExpressionEval(criterion, nothingDone).Evaluate() == 1)
            mistakes.Report(field, fmt::format("{} holds before anything is done", criterion));
    } catch (const std::invalid_argument& error) {
        mistakes.Report(field, error.what());
    }
}

/// "enemyKills:n|TX_Kill", for which the objective says how many.
void CheckText(ContentMistakes& mistakes, const MetaMissionData& mission)
{
    const std::string& text = mission.objective1Text;
    if (text.empty())
        return;
    // Without a '|', rfind gives npos, npos + 1 wraps to 0, and the whole text is taken for the
    // key.
    mistakes.ExpectText(text.substr(text.rfind('|') + 1));
    const std::vector<std::string> counts = Expression::NamesIn(mission.objective1);
    // "enemyKills:n|TX_Kill" gives enemyKills, which has to be one of the names in objective1.
    // Without a colon, count is as long as the text itself, and the comparison of sizes below
    // skips the test.
    const std::string count = text.substr(0, text.find(':'));
    if (count.size() < text.size() && std::ranges::count(counts, count) == 0)
        mistakes.Report("objective1Text", fmt::format("objective1 doesn't ask for {}{}", count, ListNearNames(count, counts)));
}

/// Whether weapons of that type reach it with all upgrades. Others than players' have no parts.
void CheckDemand(ContentMistakes& mistakes, const char* field, const MissionWeaponSpec& spec, WeaponStatID stat)
{
    // The highest value of the stat among the fitting parts. If they have 20, 35 and 28, it is 35,
    // and a demand for 40 is reported.
    float most = 0;
    for (const WeaponPartCardDefinition& part : mistakes.content.catalogue.GetAll<WeaponPartCardDefinition>())
        if (const WeaponCardDefinition* weapon = part.GetBaseWeapon();
            weapon && (spec.type.empty() || spec.CompareType(weapon->weaponType)))
            most = std::max(most, part.GetStat(stat));
    // If it is still 0, no fitting part has the stat, and there is nothing to compare the demand
    // with.
    if (most > 0 && !spec.CompareStat(stat, most))
        mistakes.Report(field, fmt::format("no {} has {}:{}, but {} at most", spec.type.empty() ? "weapon" : spec.type,
                                           EnumHelper::EnumName(stat), spec.GetStat(stat), most));
}

/// "Damage:40", or "Damage:wpartRifleAmmo_1:3"
void CheckWeapon(ContentMistakes& mistakes, const char* field, const std::vector<std::string>& items, const MissionWeaponSpec& spec)
{
    // Stats in the spec that no item names are passed over. The colon in the name keeps a stat
    // from matching a longer one that begins alike.
    for (const WeaponStatID stat : std::views::keys(spec.stats)) {
        const std::string name = fmt::format("{}:", EnumHelper::EnumName(stat));
        if (std::ranges::any_of(items, [&name](const std::string& item) { return item.starts_with(name); }))
            CheckDemand(mistakes, field, spec, stat);
    }
    for (const std::string& item : items) {
        // If there is no colon, npos + 1 wraps to 0, which is how the missing value is noticed
        // below.
        const std::size_t begin = item.find(':') + 1;
        // In "Damage:wpartRifleAmmo_1:3", begin is 7 and the next colon is at 23, which leaves the
        // 16 characters of wpartRifleAmmo_1. In "Damage:40" there is no second colon, so the
        // length is huge and substr stops at the end.
        const std::string value = item.substr(begin, item.find(':', begin) - begin);
        // Apart from the type, a value that isn't a number has to be the ID of a weapon part. What
        // follows a second colon isn't looked at.
        if (begin == 0)
            mistakes.Report(field, fmt::format("{} has no value", item));
        else if (!item.starts_with("Type:") && !FromText<float>(value))
            mistakes.ExpectCard<WeaponPartCardDefinition>(field, "part", value);
    }
}

/// Before a mission, the player hears either the narrator or the next boss.
void CheckIntro(ContentMistakes& mistakes, const RegionMissions& region, const MetaMissionData& mission)
{
    // Generic, because it gets a plain pointer to the mission as well as the elements of
    // region.missions.
    const auto isBoss = [](const auto& each) { return each->resolvedMissionType == MissionWords::bossMissionType; };
    // In a region without bosses, none could speak instead of the narrator.
    if (isBoss(&mission) || std::ranges::none_of(region.missions, isBoss))
        return;
    // A key that has no text is passed over here, since CheckMission expects a text for both of
    // them anyway.
    for (const auto& [field, key] : {std::pair("storyIntro", &mission.storyIntro), {"storyIntro2", &mission.storyIntro2}})
        if (const std::string* text = mistakes.GetTexts().TryGet(*key); text && text->find(narratorTag) == text->npos)
            mistakes.Report(field, fmt::format("{} is never told, as it lacks {}: a boss speaks instead", *key, narratorTag));
}

/// What it has from the one before in the file, if there is one, is a mistake only there.
void CheckInherited(ContentMistakes& mistakes, const MetaMissionData& mission, const MetaMissionData* before)
{
    // True if there is no mission before, or if at least one of the given fields differs from it.
    // If three missions in a row share a wrong missionAmbience, only the first of them is
    // reported.
    const auto isNew = [&](auto... fields) { return !before || ((mission.*fields != before->*fields) || ...); };
    using Data = MetaMissionData;
    if (isNew(&Data::missionScene))
        mistakes.Expect(mistakes.Read<LevelDefinitionData>("SceneAssets.JSON"), "missionScene", "level", mission.missionScene,
                        &LevelDefinitionData::groupID);
    if (isNew(&Data::missionAmbience))
        mistakes.ExpectSound("missionAmbience", mission.missionAmbience);
    // Path and icon make up one file name, so a change of either one calls for a new look.
    if (isNew(&Data::cardIconPath, &Data::cardIcon) && !mission.cardIcon.empty())
        mistakes.ExpectAsset("cardIcon", mission.cardIconPath + mission.cardIcon + ".json");
    if (isNew(&Data::costsb)) {
        mistakes.ExpectCards("costsb", mission.costsb, true);
        for (const std::string& cost : mission.costsb) {
            const auto amount = CardAmount::Read(cost);
            const CardDefinition* card = amount ? mistakes.content.catalogue.Find(amount->friendlyID) : nullptr;
            // A produceCap of 0 sets no limit. With a cap of 300, a cost of 500 is reported. If
            // the cost can't be read, card is null, which also keeps amount from being used.
            if (card && card->produceCap > 0 && amount->count > card->produceCap)
                mistakes.Report("costsb", fmt::format("{} is more than players can save: {}", cost, card->produceCap));
        }
    }
    // Each of these is a single string and may be empty, so it's wrapped in a list for
    // ExpectCards.
    for (const auto reward : {&Data::headShotReward, &Data::multiKillReward})
        if (isNew(reward) && !(mission.*reward).empty())
            mistakes.ExpectCards("headShotReward or multiKillReward", {mission.*reward}, true);
}

/// Those that have to be won before it.
void CheckEarlier(ContentMistakes& mistakes, const RegionMissions& region, const MetaMissionData& mission)
{
    // Splits at the first colon: "mdeRifle:3" is looked up as mission 3 of the set mdeRifle.
    const auto find = [&region](const std::string& id) { return region.Find(id.substr(0, id.find(':')), id.substr(id.find(':') + 1)); };
    std::vector<std::string> all = region.GetPrevMissions(mission);
    // This has to run before the list grows. Only the missions that this one names itself are
    // reported here, and those further back when their own turn comes.
    for (const std::string& id : all)
        mistakes.Expect(find(id) != nullptr, "prevMissions", "mission", id);
    // The list grows while it's walked, so it needs an index: push_back can invalidate iterators.
    // An ID is added only if it isn't there yet, so the loop also ends when missions require each
    // other in a ring.
    for (std::size_t i = 0; i < all.size(); ++i)
        if (const auto earlier = find(all[i]))
            for (std::string& id : region.GetPrevMissions(*earlier))
                if (std::ranges::count(all, id) == 0)
                    all.push_back(std::move(id));
    // If mission 1 requires 2 and 2 requires 1, the list for 1 begins with 2, then gets 1 from it,
    // and so contains the mission itself.
    if (std::ranges::count(all, fmt::format("{}:{}", mission.UID, mission.missionID)) > 0)
        mistakes.Report("prevMissions", "it would have to be won before itself");
}

// Sets mistakes.id, under which CheckInherited and CheckPlace report as well, so it has to run
// before them for each mission. Both resolved weapon specs must be set, as they are dereferenced
// here.
void CheckMission(ContentMistakes& mistakes, const RegionMissions& region, const std::string& regionID, const MetaMissionData& mission)
{
    mistakes.id = fmt::format("{} {}", mission.UID, mission.missionID);
    if (mission.resolvedMissionType == MissionWords::unknownMissionType)
        mistakes.Report("UID", "no set of this region in Campaign.JSON, such as its rifleMissions, has that name");
    // The letter is taken as unsigned char because std::isalnum is undefined for negative values,
    // which a plain char can have outside ASCII.
    if (!std::ranges::all_of(mission.UID + mission.missionID, [](unsigned char letter) { return std::isalnum(letter); }))
        mistakes.Report("UID", "criteria can only name letters and digits");
    mistakes.ExpectText(fmt::format("TX_MISSION_{}_{}_{}_Name", regionID, mission.UID, mission.missionID));
    for (const auto& [field, criterion] : {std::pair("objective1", &mission.objective1),
                                           {"objective1Fail", &mission.objective1Fail},
                                           {"showCriteria", &mission.showCriteria},
                                           {"showCriteria2", &mission.showCriteria2},
                                           {"showCriteria3", &mission.showCriteria3}})
        CheckCriterion(mistakes, field, *criterion);
    if (mission.isPVP && !mission.objective1.empty())
        mistakes.Report("objective1", "a match ends with its rounds, and never by an objective");
    CheckText(mistakes, mission);
    // Walks parts such as "a:TX_A|b:TX_B" and expects the texts TX_A and TX_B. A part without a
    // colon is a key as a whole.
    for (std::string_view rest = mission.objective1FailText; !rest.empty();) {
        const std::string_view part = rest.substr(0, rest.find('|'));
        mistakes.ExpectText(std::string(part.substr(part.find(':') + 1)));
        // Drops the part and its '|'. The last part has no '|', so its size + 1 would go past the
        // end, where remove_prefix is undefined.
        rest.remove_prefix(std::min(part.size() + 1, rest.size()));
    }
    // These are optional, so only the keys that are given need a text.
    for (const std::string* story : {&mission.storyBossName, &mission.storyIntro, &mission.storyIntro2, &mission.storyWin2,
                                     &mission.storyFail, &mission.storyUnlock, &mission.storyUnlock2})
        if (!story->empty())
            mistakes.ExpectText(*story);
    CheckIntro(mistakes, region, mission);
    for (const auto& [event, sound] : mission.resolvedMissionAudioEventMap)
        mistakes.ExpectSound("missionAudioEventMap", sound);
    // Only the first piece is an enemy's ID. The pieces are views into the mission's string, so
    // they are valid only as long as it is.
    const std::vector<std::string_view> figure = StringHelper::Split(mission.loadingScreenEnemy, "|");
    if (!figure.empty())
        mistakes.Expect(mistakes.Read<EnemyDefinition>("EnemyDefsNew.JSON"), "loadingScreenEnemy", "enemy", figure[0],
                        &EnemyDefinition::friendlyID);
    if (!mission.storyBossImage.empty())
        mistakes.ExpectAsset("storyBossImage", mission.storyBossImage + ".json");
    // Mistakes in any of the four lists are reported under the name reward1.
    for (const auto* rewards : {&mission.reward1, &mission.reward1b, &mission.reward1c, &mission.reward1d})
        mistakes.ExpectCards("reward1", *rewards, true);
    CheckWeapon(mistakes, "minWeaponSpec6", mission.minWeaponSpec6, *mission.resolvedMinSpec);
    CheckWeapon(mistakes, "recWeaponSpec6", mission.recWeaponSpec6, *mission.resolvedRecommendedSpec);
    CheckEarlier(mistakes, region, mission);
}

/// "mdeRifle:1:3", or a single mission. False if one isn't there.
bool CheckOrders(ContentMistakes& mistakes, const RegionMissions& missions, const MetaCampaignData& region)
{
    bool isComplete = true;
    for (const auto& [field, order] : {std::pair("missionOrder", &region.missionOrder),
                                       {"missionOrder2", &region.missionOrder2},
                                       {"bossOrder", &region.bossOrder},
                                       {"bossOrder2", &region.bossOrder2}})
        for (const std::string& item : *order) {
            // "mdeRifle:1:3" gives the set mdeRifle and the last mission 3, and "mdeRifle:2" gives
            // mission 2. Only the end of a range is looked up, not its start or what lies between.
            const std::string set = item.substr(0, item.find(':'));
            const std::string last = item.substr(item.rfind(':') + 1);
            const bool exists = missions.Find(set, last) != nullptr;
            mistakes.Expect(exists, field, "mission", fmt::format("{}:{}", set, last));
            // Stays false after the first missing mission, but the loop goes on so that the others
            // are reported too.
            isComplete = isComplete && exists;
        }
    return isComplete;
}

/// The map shows the missions of some sets only by their order.
void CheckPlace(ContentMistakes& mistakes, const RegionMissions& missions, const MetaCampaignData& region, const MetaMissionData& mission)
{
    using Words = MissionWords;
    const bool isBoss = mission.resolvedMissionType == Words::bossMissionType;
    // Missions of other types aren't required to be in an order.
    const std::array onMap{Words::bossMissionType, Words::rifleMissionType, Words::pistolMissionType, Words::shotgunMissionType,
                           Words::automaticMissionType};
    // A blank mission that gets the orders as its prevMissions, so that GetPrevMissions can turn
    // their ranges into single IDs, just as it does for real missions.
    MetaMissionData all;
    bool isFirst = false;
    const std::string id = fmt::format("{}:{}", mission.UID, mission.missionID);
    for (const auto* order : {isBoss ? &region.bossOrder : &region.missionOrder, isBoss ? &region.bossOrder2 : &region.missionOrder2}) {
        std::ranges::copy(*order, std::back_inserter(all.prevMissions));
        // The added colons make the comparison end at a whole ID: an order that begins with
        // "mdeRifle:1:3" has mdeRifle:1 as its first, but one that begins with "mdeRifle:10"
        // doesn't.
        isFirst = isFirst || (!order->empty() && (order->front() + ":").starts_with(id + ":"));
    }
    if (isBoss && !isFirst && !all.prevMissions.empty() && !mission.showCriteria.empty())
        mistakes.Report("showCriteria", "the map asks only the first boss for it, and then shows one after the other");
    // A region whose orders are both empty for this kind of mission isn't judged.
    if (std::ranges::count(onMap, mission.resolvedMissionType) > 0 && !all.prevMissions.empty() &&
        std::ranges::count(missions.GetPrevMissions(all), id) == 0)
        mistakes.Report("missionID",
                        fmt::format("it isn't on the map: {} in Campaign.JSON lacks {}", isBoss ? "bossOrder" : "missionOrder", id));
    if (!isBoss && !mission.storyWin2.empty())
        mistakes.Report("storyWin2", "it's told only after bosses");
}

/// Its missions would be of the first type only.
void CheckSets(ContentMistakes& mistakes, const MetaCampaignData& region)
{
    std::vector<std::string_view> all;
    for (const MetaCampaignData& each : mistakes.Read<MetaCampaignData>("Campaign.JSON"))
        std::ranges::copy(RegionMissions::GetSets(each), std::back_inserter(all));
    // The region's own sets, each once, so that a set is reported once per region even if this
    // region names it twice. A set shared by two regions is reported for both.
    std::vector<std::string_view> sets = RegionMissions::GetSets(region);
    // std::ranges::unique drops only neighbours that are equal, so equal names have to be brought
    // together first.
    std::ranges::sort(sets);
    sets.erase(std::ranges::unique(sets).begin(), sets.end());
    for (const std::string_view set : sets)
        if (std::ranges::count(all, set) > 1)
            mistakes.Report("missions", fmt::format("the set {} is named twice", set));
}

// Entry point for one region. Without its mission file, only the checks of its own record are
// made.
const RecordCheck<MetaCampaignData> regions("Campaign.JSON", [](ContentMistakes& mistakes, const MetaCampaignData& region) {
    mistakes.file = "Campaign.JSON";
    mistakes.id = region.regionID;
    mistakes.ExpectText(fmt::format("TX_MISSION_{}_Location", region.regionID));
    CheckCriterion(mistakes, "unlockCriteria", region.unlockCriteria);
    CheckCriterion(mistakes, "unlockCriteria3", region.unlockCriteria3);
    CheckSets(mistakes, region);
    const std::string file = region.regionID + ".JSON";
    const auto missions = mistakes.ReadMissions(region);
    mistakes.Expect(missions != nullptr, "regionID", "file", file);
    if (!missions)
        return;
    if (region.mapPrefabAsset.empty() && !missions->missions.empty())
        mistakes.Report("mapPrefabAsset", "without its model, the map has no places for its missions");
    // The orders stand in Campaign.JSON, so they are checked before mistakes.file changes to the
    // region's file. If one names a missing mission, CheckPlace is left out, as it works from the
    // same orders.
    const bool hasOrders = CheckOrders(mistakes, *missions, region);
    mistakes.file = file;
    for (std::size_t i = 0; i < missions->missions.size(); ++i) {
        CheckMission(mistakes, *missions, region.regionID, *missions->missions[i]);
        // The first mission has none before it, so all of its fields count as new.
        CheckInherited(mistakes, *missions->missions[i], i > 0 ? missions->missions[i - 1].get() : nullptr);
        if (hasOrders)
            CheckPlace(mistakes, *missions, region, *missions->missions[i]);
        mistakes.NoteLine(i);
    }
    // The loop leaves the region's file and the last mission's ID behind, so both are set back to
    // the region's record.
    mistakes.file = "Campaign.JSON";
    mistakes.id = region.regionID;
});

// The name of the text is the record's ID in reports as well.
const RecordCheck<KillingSpreeData> sprees("ArenaKillingSpree.JSON", [](ContentMistakes& mistakes, const KillingSpreeData& spree) {
    mistakes.id = spree.textName;
    mistakes.ExpectText(spree.textName);
});

} // namespace
