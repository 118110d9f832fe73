// What analytics learn of a mission.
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

int GetCount(const std::map<WeaponOwner, int>& counts, WeaponOwner owner)
{
    const auto count = counts.find(owner);
    return count == counts.end() ? 0 : count->second;
}

/// Nothing that goes wrong here keeps a player from his reward.
template<class Fill>
void Tell(Fill fill)
{
    try {
        fill(*AnalyticsDataManager::missionCompleteDic);
    } catch (const std::exception&) {
        Log::Exception("MissionAnalytics");
    }
}

void TellResults(EventTable& told, const MetaUserStageData& results)
{
    told["mission_starts"] = results.starts;
    told["mission_wins"] = results.wins;
    told["mission_losses"] = results.losses;
    told["mission_quits"] = results.quits;
}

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

Hook<std::optional<MatchReport>()> MatchServices::describeMatch{[] { return std::optional<MatchReport>(); }};

// ---- Its start

void MissionInstance::AnalyticsInit() const
{
    std::optional<EventTable> start;
    if (!IsPVP() && !IsArena() && !IsEvent())
        start = {{"mission_type", AnalyticsMissionType()},
                 {"mission_region", regionHash},
                 {"mission_mission", missionHash},
                 {"mission_stage", stageHash}};
    AnalyticsDataManager::Instance()->LogMissionStart(start);
}

std::string MissionInstance::AnalyticsMissionType() const
{
    if (IsEvent())
        return MinimumWeaponType();
    if (!IsPVP())
        return MissionType();
    const std::optional<MatchReport> match = MatchServices::describeMatch();
    return fmt::format("{}_{}{}", MissionType(), MinimumWeaponType(), match && match->isVehicle ? "_veh" : "");
}

std::string MissionInstance::FlowAnalyticsKey() const
{
    return fmt::format("MISSION_{}_{}_{}", regionHash, missionHash, stageHash);
}

void MissionInstance::UpdateFlowAnalytics()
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
    playerHasControlAnalyticsCount = hasControl ? playerHasControlAnalyticsCount + 1 : 0;
    if (playerHasControlAnalyticsCount <= framesToBeSure)
        return;
    FlowAnalytics::LogAnalyticsEvent("playerHasControl", "");
    loggedPlayerHasControlAnalytics = true;
}

// ---- Its end

float MissionInstance::GetPlayerEndHealth() const
{
    PlayerController* player = plyHealthEnd == -1 ? PlayerController::GetActivePlayer() : nullptr;
    const AIBrain* brain = player ? player->GetAIBrain() : nullptr;
    return plyHealthEnd != -1 ? plyHealthEnd : brain ? brain->GetHealth() : 0;
}

bool MissionInstance::MeetsRecommendation()
{
    const auto weapon = AnalyticsPlayerWeaponData();
    const std::string* id = weapon.TryGet("id");
    return id && TestWeaponSpec(*id, *RecommendedWeaponSpec()).passed;
}

Map<std::string, std::string> MissionInstance::AnalyticsPlayerWeaponData()
{
    const PlayerController* player = PlayerController::GetActivePlayer();
    return player ? player->GetAnalyticsWeaponData() : Map<std::string, std::string>();
}

Map<std::string, std::string> MissionInstance::AnalyticsPlayerSquadData() const
{
    Map<std::string, std::string> members;
    const SharedCard squad = GetLoadoutCard(MissionType(), ProfileManager::SquadCardType);
    if (!squad)
        return members;
    for (std::size_t i = 0; const char* place : {"player", "partner"}) {
        if (i < squad->assignedIIDs.size())
            if (const SharedCard member = ProfileManager::Instance()->FindCard(squad->assignedIIDs[i]))
                members[place] = member->fID;
        ++i;
    }
    return members;
}

Map<std::string, int> MissionInstance::AnalyticsObjectiveData() const
{
    Map<std::string, int> states; // 2 for one that the player had reached before.
    for (std::size_t i = 0; const char* place : {"one", "two", "three"}) {
        states[place] = objectiveFinalState[i] ? 1 + cachedObjectiveStates[i] : 0;
        ++i;
    }
    return states;
}

void MissionInstance::AnalyticsEventInfo(EventTable& told) const
{
    if (!event)
        return;
    const ThemeManager::Theme theme = ThemeManager::GetThemeFromMissionType(MissionType());
    if (IsRaidBossEvent()) {
        const RaidBossPack boss = ExtractRBPack(event->raidBossPack).value_or(RaidBossPack());
        told["event_type"] = std::string(ThemeManager::GetAnalyticsName_RaidBoss(theme)) + event->category;
        told["event_raidcode"] = boss.code;
        told["event_difficulty"] = boss.level;
        told["event_raidslot"] = boss.slot;
        told["event_raidtime"] = boss.timeFound;
        told["event_raidstarthealth"] = event->raidBossHealth;
        told["event_raiddamage"] = raidBossDamage;
        told["event_raidhits"] = numRaidBossHits;
        told["event_raidmult"] = raidBossMult;
        for (const auto& [weaponType, level] : event->raidLevels)
            if (!weaponType.empty())
                told["event_raid_level_" + StringHelper::ToLower(weaponType)] = level;
        return;
    }
    constexpr std::array difficulties{"easy", "medium", "hard", "expert"};
    told["event_type"] = std::string(ThemeManager::GetAnalyticsName_KillCount(theme)) + event->category;
    told["event_difficulty"] = difficulties[static_cast<std::size_t>(std::clamp(event->difficulty, 0, 3))];
    told["medals_won"] = std::clamp(numKillMedals, 0, std::max(event->killMedalsMax, 0));
}

void MissionInstance::BuildMissionEndAnalytics_PreRequest(bool win)
{
    Tell([&](EventTable& told) {
        const ProfileManager& profile = *ProfileManager::Instance();
        analyticsPreRequestCash = profile.Cash();
        analyticsPreRequestClanPoints = profile.Commodity(commodityClanPointsGiven);
        const FPSStats::FPSTotals frames = ZubAnalyticsManager::GetFPSStats(false);
        told["fps_acceptable"] = frames.acceptableShare;
        told["fps_average"] = frames.average;
        told["fps_max"] = frames.max;
        told["fps_median"] = frames.median;
        told["fps_min"] = frames.min;
        told["mission_region"] = regionHash;
        told["mission_mission"] = missionHash;
        told["mission_stage"] = stageHash;
        told["mission_type"] = AnalyticsMissionType();
        told["time_taken"] = missionTimer;
        told["shots_fired_user"] = GetCount(shotsFired, WeaponOwner::Player);
        told["shots_fired_enemy"] = GetCount(shotsFired, WeaponOwner::Enemy);
        told["reload_user"] = GetCount(reloadCount, WeaponOwner::Player);
        told["reload_enemy"] = GetCount(reloadCount, WeaponOwner::Enemy);
        told["health_user_start"] = plyHealthStart;
        told["health_user_end"] = GetPlayerEndHealth();
        told["health_enemy_start"] = 0;
        told["health_enemy_end"] = 0;
        told["damage_caused"] = totalDamageCaused;
        told["damage_received"] = plyDamageReceived;
        told["damage_restored"] = plyDamageRestored;
        told["enemies_killed"] = numKills;
        told["weapon_data"] = ToTable(AnalyticsPlayerWeaponData());
        told["perk_data"] = ToTable(equipment.perks);
        told["gear_data"] = EventTable(); // Nothing has been in there for long, but reports expect it.
        told["gold_data"] = ToTable(equipment.boosts);
        told["squad_data"] = ToTable(AnalyticsPlayerSquadData());
        told["thermal_data"] = thermalDataStr;
        told["screen_touch_count"] = screenTouchCount;
        told["screen_touch_duration"] = screenTouchDuration;

        if (IsPVP()) {
            if (const std::optional<MatchReport> match = MatchServices::describeMatch())
                TellMatch(told, *match);
            return;
        }
        if (IsArena())
            TellArenaScores(told);
        if (IsEvent()) {
            AnalyticsEventInfo(told);
            told["energy_used"] = event ? event->energy : 0;
            told["event_tokens"] = 0;
        } else {
            told["enemy_render_count"] = 0;
            told["raycast_hits"] = 0;
        }
        told["mission_outcome"] = win ? "win" : "loss";
        told["consumable_data"] = ToTable(analyticsPowerupUsage);
        if (win && IsCampaignMission() && EventServices::isHiddenTargetEventOn())
            told["hidden_targets"] = numHiddenTargets;
    });
}

void MissionInstance::TellArenaScores(EventTable& told) const
{
    const int place = GetPlayerScorecardIndex();
    const MissionScorecardEntry entry = place >= 0 ? missionScorecard[static_cast<std::size_t>(place)] : MissionScorecardEntry();
    told["user_rank"] = std::max(place, 0);
    told["user_score"] = entry.score;
    told["user_deaths"] = entry.deaths;
    told["enemies_killed"] = entry.kills;
    told["best_killing_spree"] = bestKillingSpree;
    told["headshot_kill_count"] = numHeadShots;
    told["multi_kill_count"] = numMultiKills;
    told["fast_kill_count"] = numFastKills;
    told["long_distance_kill_count"] = numLongDistanceKills;
    told["win_streak_old"] = ProfileManager::Instance()->ArenaWinStreak();
    told["pickups_hit"] = ToTable(analyticsPickupsHit);
    told["score_kill"] = missionScoreKill;
    told["score_headshot"] = missionScoreHeadshot;
    told["score_bodyshot"] = missionScoreBodyshot;
    told["score_armshot"] = missionScoreArmshot;
    told["score_legshot"] = missionScoreLegshot;
    told["score_oneshot"] = missionScoreOneShot;
    told["score_fast"] = missionScoreFast;
    told["score_long"] = missionScoreLongDistance;
    told["score_multi"] = missionScoreMultiKill;
    told["score_perk"] = missionScorePerk;
}

void MissionInstance::BuildMissionEndAnalytics_PostRequest(bool win)
{
    Tell([&](EventTable& told) {
        const ProfileManager& profile = *ProfileManager::Instance();
        const auto cashWon = static_cast<double>(profile.Cash() - analyticsPreRequestCash);
        const auto clanPointsGained = static_cast<double>(profile.Commodity(commodityClanPointsGiven) - analyticsPreRequestClanPoints);
        if (IsPVP()) {
            if (const std::optional<MatchReport> match = MatchServices::describeMatch()) {
                told["win_streak_new"] = profile.PvPWinStreak();
                told["trophies_won"] = match->trophiesWon;
                told["chest_won"] = ToList(match->chestsWon);
                told["clan_points_gained"] = clanPointsGained;
            }
            return;
        }
        if (IsArena()) {
            told["win_streak_new"] = profile.ArenaWinStreak();
            told["cash_won"] = cashWon;
            told["clan_points_gained"] = clanPointsGained;
            return;
        }
        const MetaUserStageData* results = MissionManager::MissionUserStageData(missionHash, stageHash);
        if (results)
            TellResults(told, *results);
        if (IsEvent()) {
            AnalyticsEventInfo(told); // Medals and damage may have grown while the server answered.
            told["mission_outcome"] = win ? "win" : "loss";
            told["enemies_killed"] = numKills;
            told["consumable_data"] = ToTable(analyticsPowerupUsage);
            if (const SharedCard plays = profile.FindCard("miscLimitedPlay"))
                told["event_plays"] = plays->genericI;
            return;
        }
        if (results)
            told["mission_starts_before_win"] = results->startsBeforeWin;
        told["objective_data"] = ToTable(AnalyticsObjectiveData());
        told["cash_won"] = cashWon;
        told["clan_points_gained"] = clanPointsGained;
        told["recommended_flag"] = recommendedStatsMet ? 1 : 0;
        told["reason_failed"] = failReason;
    });
}

void MissionInstance::AnalyticsSend() const
{
    AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
    if (IsPVP())
        hub.LogMissionCompletePvp();
    else if (IsArena())
        hub.LogMissionCompleteArena();
    else if (IsEvent())
        hub.LogMissionCompleteEvent();
    else
        hub.LogMissionCompleteSingle();
}
