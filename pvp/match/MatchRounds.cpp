// Who wins a round and the match, and what it brings.
#include "cards/buffs/BuffManager.h"
#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "flow/sessions/GameSessionController.h"
#include "missions/play/MissionInstance.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "pvp/PVPManager.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/MatchStage.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/match/modes/MatchModes.h"
#include "pvp/replicas/ReplicaManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr int deathsToLose = 2;

// What is below a millisecond is cut off.
std::chrono::milliseconds ToTime(float seconds)
{
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::duration<float>(seconds));
}

} // namespace

// ---- A round

void PVPMatch::OnRoundStart()
{
    constexpr float autoTagDelay = 1.25; // In seconds.

    ForgetNews();
    hasFiredKillShot = hasRoundTimedOut = isAutoTagComplete = false;
    lastTimerSecond = lastAutoTagSecond = -1;
    // The lobby of this moment stays here while TakeLobby brings others, so HasFallen can compare
    // deaths with those at the start of the round.
    roundStart = lobby;
    round = lobby->round + 1;
    // Both limits below count from the end of the intro. It must be registered by now, or Get
    // gives the earliest moment and both would be long past. An AutoTagDuration of 30 puts the tag
    // 31.25 seconds after it.
    const DateTime start = times.Get(MatchTime::IntroEnd);
    times.Register(MatchTime::AutoTag, start + ToTime(definition->AutoTagDuration() + autoTagDelay));
    times.Register(MatchTime::MaxRound1v1, start + ToTime(definition->MaxRoundDuration()));
    ScheduleNextMatchPush(MetaConstsManager::metaConsts->pvpMatchUpdateFrequency / 1000.0);
    GameSessionController::OnRoundStart(round);
}

void PVPMatch::OnRoundEnd(const ReplicaKey& winner)
{
    GameSessionController::OnRoundEnd(round);
    // The winner can be nobody, and so can MyKey, hence the test for Valid. FindRoundKill needs
    // the roundStart of the round that ends, so this has to run before the next OnRoundStart.
    const MetaPvPShot* shot = winner.Valid() && winner == MyKey() ? FindRoundKill(lobby->MySeat()) : nullptr;
    if (shot && shot->HitRegion() == 0)
        ++numHeadShots;
    // The time left until the intro's end is negative by now: -42.7 is kept as 42 seconds, and a
    // round that ends before it as 0.
    roundTimes.push_back(std::max(static_cast<int>(-times.GetSecondsLeft(MatchTime::IntroEnd)), 0));
}

bool PVPMatch::HasFallen(std::size_t seat) const
{
    const MetaPvPProfile& before = roundStart->profiles[seat];
    return lobby->profiles[seat].deaths != before.deaths || before.state == MetaPvPProfileState::Killed ||
           before.state == MetaPvPProfileState::Inactive;
}

// HasFallen reads both lobbies by seat, so only seats that exist in both are asked.
bool PVPMatch::HasRoundEnded() const
{
    for (std::size_t i = 0; i < std::min(lobby->profiles.size(), roundStart->profiles.size()); ++i)
        if (HasFallen(i))
            return true;
    return HasNextRound();
}

// If both have fallen or neither, nobody has won. With deaths of 1 and 0 at the start and 1 and 1
// now, only seat 1 has fallen and seat 0 wins.
const ReplicaKey& PVPMatch::RoundWinner1v1() const
{
    if (!roundStart || std::min(lobby->profiles.size(), roundStart->profiles.size()) < 2)
        return nobody;
    if (HasFallen(0) == HasFallen(1))
        return nobody;
    return lobby->profiles[HasFallen(0) ? 1 : 0].ReplicaKey();
}

// Acts only in play or while a kill waits for the server's answer. An answer to that kill without
// a round end leads back to play. With an end, the waiting mode gets it itself, while play changes
// to the wait for the round's end.
void PVPMatch::CheckRoundEnd(bool hadKillShot)
{
    const bool isDeciding = IsInMode(matchMode_missionWaitKillResponse);
    if (!isDeciding && !MatchPlayModeActive())
        return;
    if (!HasRoundEnded() && !hasRoundTimedOut) {
        if (isDeciding && hadKillShot) // The server hasn't counted it.
            modes.SetLogicMode(matchMode_missionPlay);
        return;
    }
    ScheduleNextMatchPush(std::numeric_limits<double>::infinity()); // The next round begins with one.
    if (isDeciding)
        modes.CurrentLogicMode<MatchMode_MissionWaitKillResponse>()->OnRoundEndResponse();
    else
        modes.SetLogicMode(matchMode_missionWaitRoundEnd);
}

void PVPMatch::UpdateMatchTimes()
{
    constexpr int lastSeconds = 10;
    const auto tick = [](float left, int& lastHeard) {
        // A time that isn't registered is infinite, which can't be cast to int, hence the cap.
        // From 10.9 seconds on, the seconds 10 to 0 are heard once each, as lastHeard keeps the
        // one before.
        const int second = static_cast<int>(std::min(left, 1e6f));
        if (left >= 0 && second <= lastSeconds && second != lastHeard)
            Sound::Play("Hud/Timer");
        lastHeard = second;
    };
    if (!isAutoTagComplete && definition->ValidAutoTagTime()) {
        const float left = times.GetSecondsLeft(MatchTime::AutoTag);
        tick(left, lastAutoTagSecond);
        if (left <= 0)
            TagLobbyMembers();
    }
    isAutoTagComplete = !definition->ValidAutoTagTime() || times.HasExpired(MatchTime::AutoTag);

    const float left = times.GetSecondsLeft(MatchTime::MaxRound1v1);
    tick(left, lastTimerSecond);
    // The exchange lets only the first look after the limit ask for a push, and the flag then
    // counts as an end for CheckRoundEnd.
    if (left <= 0 && !std::exchange(hasRoundTimedOut, true))
        ScheduleNextMatchPush(0);
}

void PVPMatch::TagLobbyMembers()
{
    for (const MetaPvPProfile& profile : lobby->profiles) {
        const IPVPReplica* replica = ReplicaManager::Instance()->ReplicaInterface(profile.ReplicaKey());
        AIBrain* brain = replica && profile.team != GetTeam(MyKey()) ? replica->Brain() : nullptr;
        if (brain)
            EnemyTagManager::Instance()->TagEnemy(*brain);
    }
    MatchStage::playersTagged->Broadcast("playersTagged", *this);
}

PVPMatch::Countdown PVPMatch::MatchDisplayTime() const
{
    constexpr float lastSeconds = 11;
    constexpr int endless = 100'000;

    if (!MatchPlayModeActive())
        return {};
    const MatchTime id = isAutoTagComplete ? MatchTime::MaxRound1v1 : MatchTime::AutoTag;
    const float left = times.GetSecondsLeft(id);
    // AutoTag lies 1.25 seconds beyond AutoTagDuration, so the text is capped: with a duration of
    // 5, it reads 0:05 while 6.25 seconds are left.
    return {.header = isAutoTagComplete ? "" : TextManager::Msg("TX_PVP_AutoTagTime"),
            .text = times.Format(id, isAutoTagComplete ? endless : static_cast<int>(definition->AutoTagDuration())),
            .isShown = left >= 0 && left <= lastSeconds};
}

Task<> PVPMatch::RestartRound_Async()
{
    co_await Ask(RequestPvPMatchRestart(matchKey));
}

Task<Outcome> PVPMatch::Respawn(ReplicaKey key)
{
    const MetaPvPProfile* profile = Profile(key);
    if (!profile || !IsPlayedHere(*profile))
        co_return Outcome::Declined;
    co_return co_await Ask(RequestPvPMatchRespawn(GetUID(key), {}, {}));
}

// ---- The match

bool PVPMatch::MatchComplete() const
{
    if (lobby->profiles.size() < 2)
        return false;
    // Two defeats decide it. With a vehicle it also ends when the lobby's round reaches 3, however
    // few defeats there are.
    return lobby->profiles[0].deaths >= deathsToLose || lobby->profiles[1].deaths >= deathsToLose ||
           (definition->IsVehicle() && lobby->round > 2);
}

bool PVPMatch::FinalRound() const
{
    return lobby->profiles.size() >= 2 && lobby->profiles[0].deaths == deathsToLose - 1 && lobby->profiles[1].deaths == deathsToLose - 1;
}

// Whoever has fewer deaths, even while the match still runs, and nobody at a tie. With deaths of 1
// and 0 it's seat 1.
const ReplicaKey& PVPMatch::MatchWinner() const
{
    if (lobby->profiles.size() < 2 || lobby->profiles[0].deaths == lobby->profiles[1].deaths)
        return nobody;
    return lobby->profiles[lobby->profiles[0].deaths < lobby->profiles[1].deaths ? 0 : 1].ReplicaKey();
}

bool PVPMatch::MatchWon() const
{
    const ReplicaKey winner = MatchWinner();
    return winner.Valid() && winner == MyKey();
}

int PVPMatch::GetTeamNumDeaths(int team) const
{
    int deaths = 0;
    for (const MetaPvPProfile& profile : lobby->profiles)
        if (profile.team == team)
            deaths += profile.deaths;
    return deaths;
}

// The >= lets the later one in the list win among kills of the same time. The result points into
// the lobby, so use it before TakeLobby brings another.
const MetaPvPShot* PVPMatch::FindLastKill(int shooterSeat) const
{
    const MetaPvPShot* latest = nullptr;
    for (const MetaPvPShot& shot : lobby->shots)
        if (shot.type == MetaPvPShotType::Kill && shot.shooterSeat == shooterSeat && (!latest || shot.time >= latest->time))
            latest = &shot;
    return latest;
}

const MetaPvPShot* PVPMatch::FindRoundKill(int shooterSeat) const
{
    const MetaPvPShot* shot = FindLastKill(shooterSeat);
    return shot && roundStart && shot->time >= roundStart->startTime ? shot : nullptr;
}

// Has to be asked before the server has counted the shot: a victim with 1 death would then fall
// for the second and last time.
bool PVPMatch::IsCompletionShot(const ReplicaKey& /*from*/, const ReplicaKey& to) const
{
    const MetaPvPProfile* victim = Profile(to);
    return victim && victim->deaths >= deathsToLose - 1;
}

void PVPMatch::ReportResult()
{
    if (isMissionStarted && !isMissionEnded)
        GameSessionController::OnMissionComplete(MatchWon(), MenuModes::noMode, "");
}

std::shared_ptr<RequestHandle> PVPMatch::EndMatch()
{
    // The chest cards are noted before the request goes out, so the list shows what he had before
    // the match's end.
    startingChests.clear();
    for (const SharedCard& card : ProfileManager::Instance()->MiscCards())
        if (PVPManager::GetIsChestCard(*card))
            startingChests.push_back(card->iID);
    return RequestPvPMatchEnd(matchKey, BuildPVPMissionEndData());
}

MetaEndMissionData PVPMatch::BuildPVPMissionEndData() const
{
    BuffManager& buffs = *BuffManager::Instance();
    const int headShots = trophies.GetHeadShots(numHeadShots);
    // The bonuses are what goes beyond the base trophies, which aren't part of the sum: 3 for
    // weapon, 2 for perk, 1 for squad and 4 for headshots give 10. The loss, too, is only the
    // difference from its base.
    return {.objectives = std::vector<bool>(MissionObjectives::objectivesPerMission, false),
            .headShots = numHeadShots,
            .trophiesWon = trophies.weaponWin + trophies.perkWin + trophies.squadWin + headShots,
            .trophiesLost = trophies.GetLossChange(),
            .keepWinStreak = trophies.keepWinStreak,
            .winStreakRoll = trophies.winStreakRoll,
            .buffTrophies = trophies.weaponWin,
            .perkTrophies = trophies.perkWin,
            .squadTrophies = trophies.squadWin,
            .headShotTrophies = headShots,
            .trophyHeadShots = numHeadShots,
            .winStreakBuff = static_cast<std::int32_t>(std::lround(buffs.ModifyStat(0, BuffManager::PVPWinStreakHash)))};
}
