/*
 * Collects what analytics hear of a mission: its start, the moment the player first has steady
 * control, and its end. The end takes three steps in this order.
 * BuildMissionEndAnalytics_PreRequest fills the shared table missionCompleteDic and remembers
 * cash, clan points and whether the weapon was good enough; BuildMissionEndAnalytics_PostRequest
 * adds what has changed since then; AnalyticsSend picks the log call. Matches, arena missions,
 * events and the rest each have their own set of keys, and a later write to a key replaces the
 * earlier one.
 */
#include "missions/play/MissionAnalytics.h"

#include "ai/brain/AIBrain.h"
#include "analytics/AnalyticsDataManager.h"
#include "analytics/ZubAnalyticsManager.h"
#include "cards/ThemeManager.h"
#include "cards/loadouts/LoadoutCards.h"
#include "core/FlowAnalytics.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "missions/EventServices.h"
#include "missions/MatchServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "missions/play/MatchReport.h"
#include "missions/play/MissionEvent.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "world/player/PlayerController.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponSpecTests.h"

namespace
{

/// Clan points that the player has given.
constexpr std::string_view commodityClanPointsGiven = "commodityCPGiven";

template<class Value>
EventTable ToTable(const Map<std::string, Value>& values)
{
    EventTable table;
    for (const auto& [key, value] : values)
        table[key] = value;
    return table;
}

JsonValue::List ToList(const std::vector<std::string>& texts)
{
    return {texts.begin(), texts.end()};
}

// An owner who has no entry counts as 0. The map is const, so the lookup can't add one.
int GetCount(const std::map<WeaponOwner, int>& counts, WeaponOwner owner)
{
    const auto count = counts.find(owner);
    return count == counts.end() ? 0 : count->second;
}

/// Nothing that goes wrong here keeps a player from his reward.
template<class Fill>
void Tell(Fill fill)
{
    // What was written before an exception stays in the table and the rest of that step is
    // missing; the caller goes on as usual.
    try {
        fill(*AnalyticsDataManager::missionCompleteDic);
    } catch (const std::exception&) {
        Log::Exception("MissionAnalytics");
    }
}

// Nothing if no function is set to describe a match, or if that function has none to tell of. Each
// call asks anew, so a later one can know more.
std::optional<MatchReport> GetMatch()
{
    return *MatchServices::describeMatch ? (*MatchServices::describeMatch)() : std::nullopt;
}

void TellResults(EventTable& told, const MetaUserStageData& results)
{
    told["mission_starts"] = results.starts;
    told["mission_wins"] = results.wins;
    told["mission_losses"] = results.losses;
    told["mission_quits"] = results.quits;
}

// Runs after the general values and replaces two of them, "enemies_killed" and
// "shots_fired_enemy", with the match's own counts. The win streak is read here, before the
// request, so that it is the old one.
void TellMatch(EventTable& told, const MatchReport& match)
{
    told["raycast_hits"] = match.enemyScopeOverCount;
    told["mission_outcome"] = match.outcome;
    told["match_uid"] = match.uid;
    told["cycle_type"] = match.cycleType;
    told["win_streak_old"] = ProfileManager::Instance()->PvPWinStreak();
    told["energy_used"] = match.energy;
    told["user_spawn_points"] = ToList(match.userSpawnPoints);
    told["enemy_spawn_points"] = ToList(match.enemySpawnPoints);
    told["enemy_ids"] = ToList(match.enemyIds);
    told["enemy_clans"] = ToList(match.enemyClans);
    told["enemy_trophy_counts"] = match.enemyTrophyCount;
    told["enemies_killed"] = match.kills;
    told["shots_fired_enemy"] = match.enemyShots;
    told["match_resumed"] = match.isResumed;
    told["enemy_render_count"] = match.enemyRenderCount;
    told["rounds_count"] = match.rounds;
    told["rounds_time"] = match.averageRoundTime;
    told["opponent_disconnects"] = match.disconnects;
    told["enemy_sweep_count"] = match.autoTagDuration;
}

} // namespace

// ---- Its start

void MissionAnalytics::AnalyticsInit() const
{
    // Stays empty for matches, arena missions and events; their start is logged all the same,
    // without these details.
    std::optional<EventTable> start;
    if (!mission.IsPVP() && !mission.IsArena() && !mission.IsEvent())
        start = {{"mission_type", AnalyticsMissionType()},
                 {"mission_region", mission.regionHash},
                 {"mission_mission", mission.missionHash},
                 {"mission_stage", mission.stageHash}};
    AnalyticsDataManager::Instance()->LogMissionStart(start);
}

// An event goes by its weapon type alone, and other missions outside matches by their mission
// type. A match joins both: mission type "duel" with weapon type "rifle" gives "duel_rifle", or
// "duel_rifle_veh" if the match is one with vehicles.
std::string MissionAnalytics::AnalyticsMissionType() const
{
    if (mission.IsEvent())
        return mission.MinimumWeaponType();
    if (!mission.IsPVP())
        return mission.MissionType();
    const std::optional<MatchReport> match = GetMatch();
    return fmt::format("{}_{}{}", mission.MissionType(), mission.MinimumWeaponType(), match && match->isVehicle ? "_veh" : "");
}

// Meant to be called in each frame, since it counts calls as frames. Calls outside the game mode
// change neither counter, and once the event is logged nothing more happens.
void MissionAnalytics::UpdateFlowAnalytics()
{
    constexpr int framesToSettle = 7, framesToBeSure = 30;
    if (loggedPlayerHasControlAnalytics || MenuController::GetMode() != MenuModes::inGame)
        return;
    if (framesInGame < framesToSettle) {
        ++framesInGame;
        return;
    }
    PlayerController* player = PlayerController::GetActivePlayer();
    const bool hasControl =
        player && player->IsControlEnabled(0, PlayerController::All) && player->IsMoveFireAvailable() && !player->IsAimingLocked();
    // One frame without control starts the count again. The event needs more than 30 in a row, so
    // 31; with the 7 frames skipped at first, the 38th call in the game is the earliest that can
    // log it.
    playerHasControlAnalyticsCount = hasControl ? playerHasControlAnalyticsCount + 1 : 0;
    if (playerHasControlAnalyticsCount <= framesToBeSure)
        return;
    FlowAnalytics::LogAnalyticsEvent("playerHasControl", "");
    loggedPlayerHasControlAnalytics = true;
}

// ---- Its end

bool MissionAnalytics::MeetsRecommendation() const
{
    // Without an active player, or without an id in the weapon's data, the recommendation counts
    // as not met.
    const auto weapon = AnalyticsPlayerWeaponData();
    const std::string* id = weapon.TryGet("id");
    return id && TestWeaponSpec(*id, *mission.RecommendedWeaponSpec()).passed;
}

Map<std::string, std::string> MissionAnalytics::AnalyticsPlayerWeaponData()
{
    const PlayerController* player = PlayerController::GetActivePlayer();
    return player ? player->GetAnalyticsWeaponData() : Map<std::string, std::string>();
}

Map<std::string, std::string> MissionAnalytics::AnalyticsPlayerSquadData() const
{
    Map<std::string, std::string> members;
    // A mission type without a squad card gives an empty table, not an error.
    const SharedCard squad = GetLoadoutCard(mission.MissionType(), ProfileManager::SquadCardType);
    if (!squad)
        return members;
    for (std::size_t i = 0; const char* place : {"player", "partner"}) {
        if (i < squad->assignedIIDs.size())
            if (const SharedCard member = ProfileManager::Instance()->FindCard(squad->assignedIIDs[i]))
                members[place] = member->fID;
        // Counts on even if the card wasn't found, so that a partner is never told as the player.
        // The first assigned card is the player, the second the partner; a shorter list leaves
        // places out.
        ++i;
    }
    return members;
}

Map<std::string, int> MissionAnalytics::AnalyticsObjectiveData() const
{
    Map<std::string, int> states; // 2 for one that the player had reached before.
    for (int i = 0; const char* place : {"one", "two", "three"}) {
        // An objective not reached at the end gives 0, whatever was cached. One reached gives 1 if
        // it is new, since the cached state adds 0 then.
        states[place] = mission.objectives.ObjectiveFinalState()[static_cast<std::size_t>(i)] ? 1 + mission.CachedObjectiveState(i) : 0;
        ++i;
    }
    return states;
}

void MissionAnalytics::AnalyticsEventInfo(EventTable& told) const
{
    if (!mission.event)
        return;
    const ThemeManager::Theme theme = ThemeManager::GetThemeFromMissionType(mission.MissionType());
    if (mission.IsRaidBossEvent()) {
        // If the pack can't be read, a default one is used, so that the boss's keys are still in
        // the table.
        const RaidBossPack boss = ExtractRBPack(mission.event->raidBossPack).value_or(RaidBossPack());
        told["event_type"] = std::string(ThemeManager::GetAnalyticsName_RaidBoss(theme)) + mission.event->category;
        told["event_raidcode"] = boss.code;
        told["event_difficulty"] = boss.level;
        told["event_raidslot"] = boss.slot;
        told["event_raidtime"] = boss.timeFound;
        told["event_raidstarthealth"] = mission.event->raidBossHealth;
        told["event_raiddamage"] = mission.raidBossDamage;
        told["event_raidhits"] = mission.numRaidBossHits;
        told["event_raidmult"] = mission.raidBossMult;
        // One key for each weapon type, in lower case: "Rifle" becomes "event_raid_level_rifle".
        // An empty type would give a key without an ending and is left out.
        for (const auto& [weaponType, level] : mission.event->raidLevels)
            if (!weaponType.empty())
                told["event_raid_level_" + StringHelper::ToLower(weaponType)] = level;
        // The medals and the named difficulties below are for the other events; here the
        // difficulty is the boss's level.
        return;
    }
    constexpr std::array difficulties{"easy", "medium", "hard", "expert"};
    told["event_type"] = std::string(ThemeManager::GetAnalyticsName_KillCount(theme)) + mission.event->category;
    // The clamp keeps the index within the four names: a difficulty of 7 is told as "expert", one
    // of -1 as "easy".
    told["event_difficulty"] = difficulties[static_cast<std::size_t>(std::clamp(mission.event->difficulty, 0, 3))];
    // With a maximum of 10, 12 medals are told as 10. The inner max keeps the upper limit from
    // falling below 0, for which std::clamp is undefined.
    told["medals_won"] = std::clamp(mission.numKillMedals, 0, std::max(mission.event->killMedalsMax, 0));
}

// Must run before the request that may change the player's profile, and on the same object as
// BuildMissionEndAnalytics_PostRequest, which needs the members set here.
void MissionAnalytics::BuildMissionEndAnalytics_PreRequest(bool win)
{
    Tell([&](EventTable& told) {
        const ProfileManager& profile = *ProfileManager::Instance();
        // The balance before any reward. With 500 here and 650 later, "cash_won" is 150.
        analyticsPreRequestCash = profile.Cash();
        analyticsPreRequestClanPoints = profile.Commodity(commodityClanPointsGiven);
        const FPSStats::FPSTotals frames = ZubAnalyticsManager::GetFPSStats(false);
        told["fps_acceptable"] = frames.acceptableShare;
        told["fps_average"] = frames.average;
        told["fps_max"] = frames.max;
        told["fps_median"] = frames.median;
        told["fps_min"] = frames.min;
        told["mission_region"] = mission.regionHash;
        told["mission_mission"] = mission.missionHash;
        told["mission_stage"] = mission.stageHash;
        told["mission_type"] = AnalyticsMissionType();
        told["time_taken"] = mission.missionTimer;
        told["shots_fired_user"] = GetCount(mission.shotsFired, WeaponOwner::Player);
        told["shots_fired_enemy"] = GetCount(mission.shotsFired, WeaponOwner::Enemy);
        told["reload_user"] = GetCount(mission.reloadCount, WeaponOwner::Player);
        told["reload_enemy"] = GetCount(mission.reloadCount, WeaponOwner::Enemy);
        told["health_user_start"] = mission.plyHealthStart;
        told["health_user_end"] = mission.GetPlayerEndHealth();
        told["health_enemy_start"] = 0;
        told["health_enemy_end"] = 0;
        told["damage_caused"] = mission.totalDamageCaused;
        told["damage_received"] = mission.plyDamageReceived;
        told["damage_restored"] = mission.plyDamageRestored;
        told["enemies_killed"] = mission.numKills;
        told["weapon_data"] = ToTable(AnalyticsPlayerWeaponData());
        told["perk_data"] = ToTable(mission.equipment.perks);
        told["gear_data"] = EventTable(); // Nothing has been in there for long, but reports expect it.
        told["gold_data"] = ToTable(mission.equipment.boosts);
        told["squad_data"] = ToTable(AnalyticsPlayerSquadData());
        told["thermal_data"] = mission.thermalDataStr;
        told["screen_touch_count"] = mission.screenTouchCount;
        told["screen_touch_duration"] = mission.screenTouchDuration;

        // A match ends here. Its outcome comes from its report and not from the parameter, and
        // without a report the keys of TellMatch are missing.
        if (mission.IsPVP()) {
            if (const std::optional<MatchReport> match = GetMatch())
                TellMatch(told, *match);
            return;
        }
        // Tested now, with the weapon that the player has at the end of the mission, and kept for
        // "recommended_flag" in the later step.
        recommendedStatsMet = MeetsRecommendation();
        // No return here: an arena mission also gets the outcome and the used consumables below.
        // Its kills from the scorecard replace the mission's own count.
        if (mission.IsArena())
            TellArenaScores(told);
        if (mission.IsEvent()) {
            AnalyticsEventInfo(told);
            told["energy_used"] = mission.event ? mission.event->energy : 0;
            told["event_tokens"] = 0;
        } else {
            told["enemy_render_count"] = 0;
            told["raycast_hits"] = 0;
        }
        told["mission_outcome"] = win ? "win" : "loss";
        told["consumable_data"] = ToTable(mission.analyticsPowerupUsage);
        // The key is there only for a campaign mission that was won while that event is on. The
        // service is asked last, so other missions don't call it.
        if (win && mission.IsCampaignMission() && (*EventServices::isHiddenTargetEventOn)())
            told["hidden_targets"] = mission.numHiddenTargets;
    });
}

void MissionAnalytics::TellArenaScores(EventTable& told) const
{
    // Negative if the player isn't on the scorecard. Then an empty entry is used, and the rank is
    // told as 0, which is also what index 0 gives.
    const int place = mission.scorecard.GetPlayerScorecardIndex();
    const MissionScorecardEntry entry =
        place >= 0 ? mission.scorecard.GetMissionScorecard()[static_cast<std::size_t>(place)] : MissionScorecardEntry();
    told["user_rank"] = std::max(place, 0);
    told["user_score"] = entry.score;
    told["user_deaths"] = entry.deaths;
    told["enemies_killed"] = entry.kills;
    told["best_killing_spree"] = mission.bestKillingSpree;
    told["headshot_kill_count"] = mission.numHeadShots;
    told["multi_kill_count"] = mission.numMultiKills;
    told["fast_kill_count"] = mission.numFastKills;
    told["long_distance_kill_count"] = mission.numLongDistanceKills;
    // Still the streak from before the request; "win_streak_new" follows afterwards from the same
    // source.
    told["win_streak_old"] = ProfileManager::Instance()->ArenaWinStreak();
    told["pickups_hit"] = ToTable(mission.analyticsPickupsHit);
    told["score_kill"] = mission.missionScoreKill;
    told["score_headshot"] = mission.missionScoreHeadshot;
    told["score_bodyshot"] = mission.missionScoreBodyshot;
    told["score_armshot"] = mission.missionScoreArmshot;
    told["score_legshot"] = mission.missionScoreLegshot;
    told["score_oneshot"] = mission.missionScoreOneShot;
    told["score_fast"] = mission.missionScoreFast;
    told["score_long"] = mission.missionScoreLongDistance;
    told["score_multi"] = mission.missionScoreMultiKill;
    told["score_perk"] = mission.missionScorePerk;
}

// Adds to the table that the first step has filled, and so must come second. Matches and arena
// missions return early with their own few keys.
void MissionAnalytics::BuildMissionEndAnalytics_PostRequest(bool win)
{
    Tell([&](EventTable& told) {
        const ProfileManager& profile = *ProfileManager::Instance();
        // A difference of balances, not a sum of rewards: anything spent between the two steps
        // lowers it, even below 0.
        const auto cashWon = static_cast<double>(profile.Cash() - analyticsPreRequestCash);
        const auto clanPointsGained = static_cast<double>(profile.Commodity(commodityClanPointsGiven) - analyticsPreRequestClanPoints);
        if (mission.IsPVP()) {
            // Asks for the report again, because trophies and chests are known only once the
            // server has answered.
            if (const std::optional<MatchReport> match = GetMatch()) {
                told["win_streak_new"] = profile.PvPWinStreak();
                told["trophies_won"] = match->trophiesWon;
                told["chest_won"] = ToList(match->chestsWon);
                told["clan_points_gained"] = clanPointsGained;
            }
            return;
        }
        if (mission.IsArena()) {
            told["win_streak_new"] = profile.ArenaWinStreak();
            told["cash_won"] = cashWon;
            told["clan_points_gained"] = clanPointsGained;
            return;
        }
        // Null if there is no record for this stage. The counts are then left out instead of told
        // as 0.
        const MetaUserStageData* results = MissionManager::MissionUserStageData(mission.missionHash, mission.stageHash);
        if (results)
            TellResults(told, *results);
        if (mission.IsEvent()) {
            AnalyticsEventInfo(told); // Medals and damage may have grown while the server answered.
            told["mission_outcome"] = win ? "win" : "loss";
            told["enemies_killed"] = mission.numKills;
            told["consumable_data"] = ToTable(mission.analyticsPowerupUsage);
            // Without that card the key is missing, which differs from 0 plays.
            if (const SharedCard plays = profile.FindCard("miscLimitedPlay"))
                told["event_plays"] = plays->genericI;
            return;
        }
        if (results)
            told["mission_starts_before_win"] = results->startsBeforeWin;
        // From here on only missions that are no match, arena mission or event are left.
        told["objective_data"] = ToTable(AnalyticsObjectiveData());
        told["cash_won"] = cashWon;
        told["clan_points_gained"] = clanPointsGained;
        told["recommended_flag"] = recommendedStatsMet ? 1 : 0;
        told["reason_failed"] = mission.failReason;
    });
}

void MissionAnalytics::AnalyticsSend() const
{
    AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
    // Tests the kinds in the same order as BuildMissionEndAnalytics_PostRequest, so that the log
    // call fits the keys that were written. Both must change together if a kind is added.
    if (mission.IsPVP())
        hub.LogMissionCompletePvp();
    else if (mission.IsArena())
        hub.LogMissionCompleteArena();
    else if (mission.IsEvent())
        hub.LogMissionCompleteEvent();
    else
        hub.LogMissionCompleteSingle();
}
