// A shot has killed, or the time is over: what follows until the next round, or the end.
#include "engine/Time.h"
#include "flow/boot/BootSettings.h"
#include "platform/SettingsManager.h"
#include "pvp/PVPManager.h"
#include "pvp/lobby/PvPRequests.h"
#include "pvp/match/MatchStage.h"
#include "pvp/match/modes/MatchModes.h"
#include "pvp/replicas/ReplicaManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/Shell.h"

namespace
{

bool IsKillCameraShowing()
{
    return CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile);
}

} // namespace

// ---- The player's bullet is on its way

void MatchMode_MissionWaitKillResponse::Begin(int /*prevMode*/)
{
    constexpr float duration = 2.5f;

    // Update waits for this tween as well as for the response, so even an immediate answer leaves
    // the bullet its 2.5 seconds.
    hasResponse = isLeaving = false;
    ChangeSpeed(1, 0, duration, Ease::OutQuad);
}

void MatchMode_MissionWaitKillResponse::ChangeSpeed(float from, float to, float seconds, Ease ease)
{
    // Two tweens at once would both write the time scale, so the old one goes first.
    speed.Cancel();
    speed = Tween::Start<float>(PVPManager::Instance()->GetSceneObject(),
                                {.from = from,
                                 .to = to,
                                 .duration = seconds,
                                 .ease = ease,
                                 .time = TweenTime::Real,
                                 .step = Bind([](float scale) { CameraManager::Instance()->SetProjectileCameraGlobalTimeScale(scale); })});
}

void MatchMode_MissionWaitKillResponse::OnRoundEndResponse()
{
    // Only notes the answer. Update changes the mode once the slowdown has run out.
    hasResponse = true;
    match.updateMode = PVPMatch::UpdateMode::Lobby; // The other one may have fired as well, of which the server hears later.
}

void MatchMode_MissionWaitKillResponse::Update()
{
    constexpr float duration = 1;

    if (!hasResponse)
        match.UpdateMatchTimes();
    if (!hasResponse || speed.IsRunning())
        return;
    // Entered once per stay. If the match goes on, the mode changes in this same frame. If it is
    // complete, time speeds up again for a second, and the next pass after that tween skips the
    // block and changes the mode.
    if (!std::exchange(isLeaving, true)) {
        if (match.MatchComplete()) { // The player sees his last shot to its end.
            ChangeSpeed(0, 1, duration, Ease::InQuad);
            return;
        }
        const bool isWon = match.RoundWinner1v1() == match.MyKey();
        CameraManager::Instance()->ForceReleaseProjectileCamera(!isWon);
        if (isWon)
            ShellManager::Instance()->KillshotForceComplete();
    }
    match.modes.SetLogicMode(PVPMatch::matchMode_missionWaitRoundEnd);
}

void MatchMode_MissionWaitKillResponse::End(int nextMode)
{
    // Cancelled before the scale is reset, or a running tween would overwrite the 1 at its next
    // step and leave the game slowed.
    speed.Cancel();
    CameraManager::Instance()->SetProjectileCameraGlobalTimeScale(1);
    // Play goes on, so the player must get his view back from the bullet.
    if (nextMode == PVPMatch::matchMode_missionPlay)
        CameraManager::Instance()->ForceReleaseProjectileCamera(true);
}

// ---- The round is over

bool MatchMode_MissionWaitRoundEnd::IsBannerDue(bool isWon) const
{
    const BootSettings* settings = BootSettings::Instance(); // Only the scene "Boot" has them.
    // Withheld only for a victory that ends the match. Begin shows it even then if no killing shot
    // is found, as when the opponent has left.
    return !match.MatchComplete() || !isWon || (settings && settings->pvpInfiniteRounds);
}

void MatchMode_MissionWaitRoundEnd::Begin(int /*prevMode*/)
{
    constexpr std::chrono::milliseconds duration{3000}, banner{1750};
    // Indexed by the shot's hit region, so the order must follow that enum's values. A region
    // outside the list gets no text from here.
    constexpr std::array hitInfos{"TX_HitInfo_HeadShot", "TX_HitInfo_BodyShot", "TX_HitInfo_LegShot", "TX_HitInfo_ArmShot"};

    match.updateMode = PVPMatch::UpdateMode::Lobby;
    nextRequest = 0;
    const ReplicaKey winner = match.MatchComplete() ? match.MatchWinner() : match.RoundWinner1v1(); // Both may have fired the last shot.
    match.OnRoundEnd(winner);

    // Validity is checked first, so that a draw can't pass for a victory if this player has no
    // valid key either.
    RoundResult result{.isDraw = !winner.Valid(), .isWon = winner.Valid() && winner == match.MyKey(), .isMatchOver = match.MatchComplete()};
    const bool isLost = !result.isDraw && !result.isWon;
    // The round is lost while the bullet camera still runs, so it is cut off. If the camera has
    // already gone but a killing shot was fired, only its focus is dropped. The match-wide flag is
    // set in the first case alone, and only at the match's end.
    if (isLost && IsKillCameraShowing()) {
        CameraManager::Instance()->ForceReleaseProjectileCamera(true);
        match.hasOverlappedCompletion = result.isMatchOver;
        result.isOverlapped = true;
    } else if (isLost && match.hasFiredKillShot) {
        CameraManager::Instance()->SetCameraFocusTarget(nullptr);
        result.isOverlapped = true;
    }
    // In a draw this looks at the opponent's shot too, but no banner is shown then.
    const MetaPvPShot* shot = match.FindRoundKill(result.isWon ? match.lobby->MySeat() : match.lobby->OpponentSeat());
    result.isBannerShown = !result.isDraw && (IsBannerDue(result.isWon) || !shot);
    if (result.isBannerShown && shot && static_cast<std::size_t>(shot->HitRegion()) < hitInfos.size())
        result.reason = hitInfos[static_cast<std::size_t>(shot->HitRegion())];
    else if (const MetaPvPProfile* opponent = match.OpponentProfile1v1();
             result.isWon && opponent && opponent->state == MetaPvPProfileState::Inactive)
        result.reason = "TX_PVP_OpponentLeft";
    if (!result.isWon)
        GameHUDManager::Instance()->ShowSnipedHUD(result.isDraw ? "TX_TIMEOUT_PVP" : "TX_SNIPED_PVP", false, false);
    else if (!result.isBannerShown && PVPManager::CanSkipProjectileCamera(false)) // He sees his last shot.
        GameHUDManager::Instance()->SetCutsceneElementVisibility(true, true, SettingsManager::Instance()->GetFlipControls());
    isResultShown = true;
    MatchStage::roundEnded->Broadcast("roundEnded", match, result);

    const DateTime now = ServerClock::GetServerTime();
    // Both times count from the same moment: the result disappears after 1.75 seconds, and the
    // mode can be left after 3 at the earliest.
    match.times.Register(MatchTime::WaitRoundEnd, now + duration);
    match.times.Register(MatchTime::WaitHideResults, now + banner);
}

// More than a question: while the answer is no, it also asks the server for the next round. The
// lobby's owner asks at once, the other player only if his opponent has disconnected or after 5
// seconds.
bool MatchMode_MissionWaitRoundEnd::CanAdvance()
{
    constexpr float patience = 5;  // In seconds, until the player asks in the other one's place.
    constexpr double interval = 1; // The same, between two requests.

    if (match.HasNextRound() || match.MatchComplete())
        return true;
    const bool isAsking = match.isOwner || match.HasDisconnected(match.OpponentKey()) || ModeTimeElapsed() > patience;
    // One request at a time, and starts at least a second apart: after one of 0.2 seconds the next
    // waits another 0.8, after one of 3 seconds it may follow directly.
    if (isAsking && !restart.IsRunning() && Time::RealtimeSinceStart() >= nextRequest) {
        nextRequest = Time::RealtimeSinceStart() + interval;
        restart = match.StartTask(&PVPMatch::RestartRound_Async);
    }
    return false;
}

void MatchMode_MissionWaitRoundEnd::Update()
{
    constexpr float waitDelay = 10, longest = 50; // In seconds.

    if (isResultShown && match.times.HasExpired(MatchTime::WaitHideResults)) {
        isResultShown = false;
        MatchStage::resultHidden->Broadcast("resultHidden", match);
    }
    if (!wait && ModeTimeElapsed() > waitDelay)
        wait.emplace(0.f);
    if (!CanAdvance()) {
        // Ends the match even though it isn't complete, so that a silent server can't hold the
        // player here for good.
        if (ModeTimeElapsed() > longest) // The server won't go on with this match.
            match.modes.SetLogicMode(PVPMatch::matchMode_missionMatchEnd);
        return;
    }
    // Reached only when the way is free, so a quick server doesn't cut the result short, and a
    // slow one delays the change beyond the 3 seconds.
    if (match.times.HasExpired(MatchTime::WaitRoundEnd))
        match.modes.SetLogicMode(match.MatchComplete() ? PVPMatch::matchMode_missionMatchEnd : PVPMatch::matchMode_missionOutro);
}

void MatchMode_MissionWaitRoundEnd::End(int nextMode)
{
    wait.reset();
    // If the mode is left before the banner's time is up, listeners still hear that the result is
    // gone, and never twice for one result.
    if (std::exchange(isResultShown, false))
        MatchStage::resultHidden->Broadcast("resultHidden", match);
    // At the match's end the HUD message stays and the lobby is still watched. Otherwise pushes to
    // the server resume for the next round.
    if (nextMode == PVPMatch::matchMode_missionMatchEnd)
        return;
    GameHUDManager::Instance()->HideSnipedHUD();
    match.updateMode = PVPMatch::UpdateMode::Match;
}

// ---- The match is over

void MatchMode_MissionMatchEnd::Begin(int /*prevMode*/)
{
    MatchStage::matchEnded->Broadcast("matchEnded", match);
}

void MatchMode_MissionMatchEnd::Update()
{
    constexpr float longest = 10; // In seconds; the camera may have been cut off.

    // Counts as shown until the camera is up and has finished. If the camera isn't up at all, this
    // stays true, which is why the time limit is needed.
    const bool isShotShown =
        match.isCompletionShotShown && !(IsKillCameraShowing() && CameraManager::Instance()->IsProjectileCameraFinished());
    if (isShotShown && ModeTimeElapsed() < longest) {
        GameHUDManager::Instance()->HideSnipedHUD();
        return;
    }
    // Two update periods, from milliseconds to seconds: 500 gives 1 second. It counts from the
    // mode's beginning, so after a shot shown for 4 seconds the report follows without further
    // delay.
    const float delay = match.MatchDrawn() ? 0 : 2 * static_cast<float>(MetaConstsManager::metaConsts->pvpMatchUpdateFrequency) / 1000;
    if (ModeTimeElapsed() > delay)
        match.ReportResult();
}

// Nothing is left to show, so the result is reported from the first update on, without the delay
// of the usual end.
void MatchMode_MissionMatchResumedEnded::Update()
{
    GameHUDManager::Instance()->SetInitialHUDState(false);
    GameHUDManager::Instance()->ShowHUD(false);
    match.ReportResult();
}
