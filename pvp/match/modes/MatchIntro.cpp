/*
 * Runs the time before a round: the mode sets an end for the intro on the server's clock, waits
 * until that has passed, then switches to play and begins the round. In the first round of a match
 * that isn't resumed, the end is provisional until AgreeOnStart replaces it; otherwise it stands
 * from the beginning. Meanwhile the lobby's owner reports the start through a request that Update
 * polls.
 */
#include "engine/Time.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/play/MissionMusic.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/ProfileManager.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/MatchStage.h"
#include "pvp/match/modes/MatchModes.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/cameras/CameraManager.h"

namespace
{

constexpr std::chrono::seconds patience{60}; // With the other one, and with a start that the server names.

} // namespace

// The decoys' times count from the intro's end, so whoever moves that end has to do it through
// here.
void PVPMatch::RegisterIntroEnd(DateTime end)
{
    times.Register(MatchTime::IntroEnd, end);
    // A decoyTime of 2.5 ends 2500 ms after the intro. The cap keeps the product at 1e9 or below,
    // as a float too big for the integer has no defined conversion.
    for (const MetaPvPProfile& profile : lobby->profiles)
        times.RegisterDecoy(profile.ReplicaKey(),
                            end + std::chrono::milliseconds(static_cast<std::int64_t>(std::min(profile.Buffs().decoyTime, 1e6f) * 1000)));
}

void PVPMatch::BeginRound()
{
    MatchStage::roundPanelShown->Broadcast("roundPanelShown", *this, false);
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMainGame, false);
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMainGameWeapon, true);
    GameHUDManager::Instance()->ShowHUD(true);
    OnRoundStart();
    if (MissionInstance* mission = MissionManager::Current()) {
        RestartMissionMusic(*mission);
        if (ScenarioManager* scenario = ScenarioManager::Instance())
            mission->SetAlertTimer(scenario->GetAlertTimer());
    }
    MatchStage::roundStarted->Broadcast("roundStarted", *this);
}

void MatchMode_MissionIntro::Begin(int /*prevMode*/)
{
    constexpr std::chrono::seconds longest{300}, usual{4};

    MatchStage::roundPrepared->Broadcast("roundPrepared", match);
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMissionIntro, false);
    GameHUDManager::Instance()->SetInitialHUDState(false);
    GameHUDManager::Instance()->ShowHUD(false);

    const bool isFirst = match.lobby->round == 0;
    // A start more than 60 s ahead is cut to 60 s, while one in the past stays as it is.
    const DateTime start = std::min(match.lobby->startTime.Time(), ServerClock::GetServerTime() + patience);
    isTold = !isFirst || !match.isOwner;
    isAgreed = !isFirst || match.isResumed; // Who comes back finds the others in the midst of it.
    // A resumed first round ends its intro at start, a later round 4 s after it. An unagreed one
    // gets 300 s as a placeholder, which Update doesn't look at until AgreeOnStart has set the
    // real end.
    match.RegisterIntroEnd(isAgreed ? start + (isFirst ? std::chrono::seconds(0) : usual) : start + longest);
    const MetaPvPProfile* opponent = match.OpponentProfile1v1();
    opponentUpdate = opponent ? opponent->updated.Time() : ServerClock::GetServerTime();
    if (isFirst) {
        match.matchSyncTime = ServerClock::GetServerTime();
        match.ScheduleNextMatchPush(0); // The other one must hear of it in time.
        MatchStage::roundPanelShown->Broadcast("roundPanelShown", match, true);
    }
}

bool MatchMode_MissionIntro::AgreeOnStart()
{
    std::vector<DateTime> ready;
    for (const MetaPvPProfile& profile : match.lobby->profiles)
        if (const std::optional<DateTime> time = profile.MatchSyncTime())
            ready.push_back(*time);
    const DateTime now = ServerClock::GetServerTime();
    const bool isEverybodyReady = ready.size() == 2;
    const MetaPvPProfile* opponent = match.OpponentProfile1v1();
    const bool hasLeft = opponent && opponent->state == MetaPvPProfileState::Inactive;
    // The wait counts from when the other one was last heard of: had that been 20 s before Begin,
    // 40 s would be left.
    if (!isEverybodyReady && !hasLeft && now - opponentUpdate <= patience)
        return false;
    const DateTime latest = isEverybodyReady ? std::max(ready[0], ready[1]) : now;
    // With sync times of 100 s and 103 s and an update every 1000 ms, the end is at 105 s. Both
    // players can work out the same one, as the later time doesn't depend on who asks.
    match.RegisterIntroEnd(std::min(latest, now + patience) +
                           2 * std::chrono::milliseconds(MetaConstsManager::metaConsts->pvpMatchUpdateFrequency));
    match.PVPLog(fmt::format("[INTRO] VS : {} ready, the other one was heard of {} s ago", ready.size(),
                             std::chrono::duration_cast<std::chrono::seconds>(now - opponentUpdate).count()));
    return true;
}

void MatchMode_MissionIntro::ShowWaiting(bool show)
{
    if (std::exchange(isWaitingShown, show) != show)
        MatchStage::waitingShown->Broadcast("waitingShown", match, show);
}

void MatchMode_MissionIntro::TellStart()
{
    // A finished request is cleared whatever its outcome. If it failed, isTold stays false and the
    // next step sends another at once.
    if (request && !request->KeepWaiting())
        isTold = std::exchange(request, nullptr)->Acknowledge() == Outcome::Done;
    if (!isTold && !request)
        request = RequestPvPMatchInfo(match.matchKey, ProfileManager::EncodeDateTimeUnixNano(match.times.Get(MatchTime::IntroEnd)));
}

void MatchMode_MissionIntro::Update()
{
    constexpr float delay = 10; // In seconds.
    constexpr std::chrono::milliseconds blink{500};

    MatchStage::introUpdated->Broadcast("introUpdated", match);
    if (!isAgreed) {
        isAgreed = AgreeOnStart();
        // Once 10 s have passed, the hint blinks by half seconds: 12200 ms since the other one was
        // heard of gives 24, even, so it shows; 12700 ms gives 25 and hides it.
        ShowWaiting(!isAgreed && ModeTimeElapsed() > delay && (ServerClock::GetServerTime() - opponentUpdate) / blink % 2 == 0);
        if (!isAgreed)
            return;
    }
    TellStart();
    if (!match.times.HasExpired(MatchTime::IntroEnd))
        return;
    match.modes.SetLogicMode(PVPMatch::matchMode_missionPlay); // Who hears of the round finds the match on.
    match.BeginRound();
}

void MatchMode_MissionIntro::End(int /*nextMode*/)
{
    ShowWaiting(false);
    request = nullptr;
}
