/*
 * Sets up the modes of a match and holds the plainer ones: the lobby, the play itself and the
 * pause between two rounds. The modes share no state with each other directly but work on the one
 * PVPMatch they refer to, through its update mode, its flag for replicating shots, its times and
 * its counters. The pause leads back to the intro once its time is over.
 */
#include "pvp/match/modes/MatchModes.h"

#include "ai/brain/AIBrain.h"
#include "core/SceneManager.h"
#include "pvp/PVPManager.h"
#include "pvp/match/MatchStage.h"
#include "pvp/replicas/ReplicaManager.h"
#include "server/ServerClock.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/cameras/CameraManager.h"

void MatchMode::DoBegin(int prevMode)
{
    match.PVPLog(fmt::format("{} : Begin ({})", ClassName(), prevMode));
    Begin(prevMode);
}

void MatchMode::DoEnd(int nextMode)
{
    match.PVPLog(fmt::format("{} : End ({})", ClassName(), nextMode));
    End(nextMode);
}

// The modes are made here and not anew for a round, so what one keeps in its fields lasts into the
// next round unless its Begin or End sets it back.
void PVPMatch::RegisterMatchModes()
{
    modes.RegisterLogicMode(matchMode_lobby, std::make_shared<MatchMode_Lobby>(*this));
    modes.RegisterLogicMode(matchMode_missionIntro, std::make_shared<MatchMode_MissionIntro>(*this));
    modes.RegisterLogicMode(matchMode_missionPlay, std::make_shared<MatchMode_MissionPlay>(*this));
    modes.RegisterLogicMode(matchMode_missionWaitKillResponse, std::make_shared<MatchMode_MissionWaitKillResponse>(*this));
    modes.RegisterLogicMode(matchMode_missionWaitRoundEnd, std::make_shared<MatchMode_MissionWaitRoundEnd>(*this));
    modes.RegisterLogicMode(matchMode_missionOutro, std::make_shared<MatchMode_MissionOutro>(*this));
    modes.RegisterLogicMode(matchMode_missionMatchEnd, std::make_shared<MatchMode_MissionMatchEnd>(*this));
    modes.RegisterLogicMode(matchMode_missionMatchEndResumed, std::make_shared<MatchMode_MissionMatchResumedEnded>(*this));
}

// ---- The lobby

void MatchMode_Lobby::Begin(int /*prevMode*/)
{
    match.updateMode = PVPMatch::UpdateMode::Lobby;
}

void MatchMode_Lobby::End(int /*nextMode*/)
{
    PVPManager::Instance()->WriteSessionFile(match);
    match.updateMode = PVPMatch::UpdateMode::Match;
}

// ---- The round is played

void MatchMode_MissionPlay::Begin(int /*prevMode*/)
{
    match.canReplicateShots = true;
}

void MatchMode_MissionPlay::Update()
{
    constexpr float margin = 0.1f; // Of the screen.

    match.UpdateMatchTimes();
    for (const MetaPvPProfile& profile : match.lobby->profiles) {
        const IPVPReplica* replica = profile.IsMe() ? nullptr : ReplicaManager::Instance()->ReplicaInterface(profile.ReplicaKey());
        const AIBrain* brain = replica ? replica->Brain() : nullptr;
        // Counts frames and not time: an opponent in view for 2 s adds 120 at 60 frames a second,
        // and 60 at 30.
        if (brain && brain->IsOnScreen(margin, margin))
            ++match.numOnScreenFrames;
    }
}

void MatchMode_MissionPlay::End(int /*nextMode*/)
{
    // Pairs with Begin, so that shots are replicated while this mode lasts and not in the modes
    // that wait for an answer.
    match.canReplicateShots = false;
}

// ---- Between two rounds

void MatchMode_MissionOutro::Begin(int /*prevMode*/)
{
    constexpr std::chrono::milliseconds duration{1500};

    GameHUDManager::Instance()->SetInitialHUDState(false);
    CameraManager::Instance()->ShowCamera(CameraManager::cameraMissionIntro, false);
    CameraManager::Instance()->SetCameraFocusTarget(nullptr);
    MatchStage::roundPanelShown->Broadcast("roundPanelShown", match, true);
    // Sent before the replicas are released, so the order of these two steps matters to whoever
    // still looks for a figure.
    MatchStage::roundCleared->Broadcast("roundCleared", match);
    ReplicaManager::Instance()->ReleaseReplicas();
    match.times.Register(MatchTime::WaitOutroEnd, ServerClock::GetServerTime() + duration);
}

void MatchMode_MissionOutro::Update()
{
    MatchStage::introUpdated->Broadcast("introUpdated", match);
    if (match.times.HasExpired(MatchTime::WaitOutroEnd))
        match.modes.SetLogicMode(PVPMatch::matchMode_missionIntro);
}

void MatchMode_MissionOutro::End(int /*nextMode*/)
{
    // Raised on leaving and not on entering, so during the pause match.round is still that of the
    // round just played.
    ++match.round;
}
