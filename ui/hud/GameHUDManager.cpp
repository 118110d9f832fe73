/*
 * Stands between the game and its in-game screen. Calls look up MenuMode_InGame, which may be
 * null, and pass on to one of its parts; without a screen they do nothing there, or return false,
 * zero or null. Touches go to the player between OnCreatePlayer and OnReleasePlayer. Flags for the
 * sniped, pause and final scorecard displays are cleared in OnMissionStart and weighed in
 * OnMissionEnd, whose choice sets how long WaitForMissionEndHUD waits. Two functions turn places
 * in the world into HUD coordinates for the markers.
 */
#include "ui/hud/GameHUDManager.h"

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "cards/WeaponStatValues.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "flow/FlowServices.h"
#include "flow/MissionServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "platform/SettingsManager.h"
#include "player/ErrorManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIManager.h"
#include "ui/hud/EnemyTagManager.h"
#include "ui/hud/MenuMode_InGame.h"
#include "ui/hud/XUIInGamePowerUpButton.h"
#include "ui/hud/XUIInGameThermalButton.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "world/player/ControlTrigger.h"
#include "world/player/actions/AIAction_Player.h"
#include "world/player/cameras/CameraManager.h"
#include "world/player/controls/HUD_ZoomSlider.h"

using enum UIElement::VisibilityType;

namespace
{

const ServiceRegistration<GameHUDManager> service;

bool IsKillCameraShowing()
{
    return CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile);
}

/// Of the mission that begins, in seconds. Nothing unless it's a match for thermal sights.
std::optional<float> FindThermalTime(const SessionMission& mission)
{
    const auto session = GameSessionController::LoadingSession();
    if (!session || !session->GetPVPMatchDefinition() || !session->GetPVPMatchDefinition()->IsThermal())
        return std::nullopt;
    const std::string type = mission.MissionType();
    // It lives until the result has been worked out, so both the perks and ModifyStat fall within
    // its lifetime.
    const BuffFitting fitting; // The HUD hears of a mission before its buffs are in force.
    InitialiseMissionPerks(type);
    // First the stat of the rifle equipped for this type of mission, then what the buffs make of
    // it.
    const float seconds = GetWeaponStat(GetEquippedLocalWeaponByType(type, "rifle"), WeaponStatID::Thermal, type);
    return BuffManager::Instance()->ModifyStat(seconds, BuffManager::ThermalTimeHash);
}

// 0 stands for no override, so the wait depends on how the mission ended.
const HookFiller<GameHUDManager> showEnd(FlowServices::showMissionEnd, [](GameHUDManager& self) { return self.WaitForMissionEndHUD(0); });

} // namespace

void GameHUDManager::OnCreatePlayer(AIAction_Player& newPlayer)
{
    // The player must already be owned by a shared pointer, or shared_from_this fails. The cast
    // leads back to the player's own type.
    player = std::static_pointer_cast<AIAction_Player>(newPlayer.shared_from_this());
    ShowReloadProgress(0);
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Elements().hudZoomSlider->Initialise();
}

void GameHUDManager::OnReleasePlayer()
{
    player.reset();
}

ControlTrigger GameHUDManager::OnTouchDetectFire(bool pressed, bool held)
{
    // The player is taken once, so that the check and the call concern the same one. Without him
    // the touch is dropped and a default trigger goes back.
    const auto current = Player();
    return current ? current->OnClickFire(pressed, held) : ControlTrigger();
}

ControlTrigger GameHUDManager::OnTouchDetectReload(bool pressed, bool held)
{
    const auto current = Player();
    return current ? current->OnClickReload(pressed, held) : ControlTrigger();
}

void GameHUDManager::OnTouchDetectThermal(bool pressed, bool held)
{
    if (const auto current = Player())
        current->OnClickThermal(pressed, held);
}

bool GameHUDManager::OnTouchDetectWeapon(std::string_view weapon)
{
    const auto current = Player();
    return current && current->OnClickWeapon(weapon);
}

void GameHUDManager::ShowHealth(float fraction)
{
    // While the result is shown the fraction passed is ignored and full health, 1, is shown in its
    // place.
    health.Show(Elements(), MissionServices::isResultShown() ? 1 : fraction); // Nothing hides the result.
}

void GameHUDManager::SetClipInfoText(int bulletsInClip, int clipSize, bool isEndless)
{
    const UIElementCollection_InGame* elements = Elements();
    if (!elements)
        return;
    // An endless weapon gets the sign for both the clip and its size, whatever the counts are.
    const auto write = [&](int count) { return isEndless ? std::string("∞") : FormatNumber(count); };
    elements->uiTextBlock_ClipAmount->SetText(write(bulletsInClip));
    elements->uiTextBlock_ClipSize->SetText(write(clipSize));
}

void GameHUDManager::ShowReload(bool show)
{
    // IsHUDVisible is false without a screen, so Get can't be null in the next line. A call to
    // hide the reload button is dropped too while the HUD is hidden or the kill camera shows.
    if (IsHUDVisible() && !IsKillCameraShowing())
        MenuMode_InGame::Get()->Controls().ShowReload(show);
}

void GameHUDManager::ShowReloadProgress(float progress)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Controls().ShowReloadProgress(progress);
}

HUD_ZoomSlider* GameHUDManager::HUDZoomSlider()
{
    const UIElementCollection_InGame* elements = Elements();
    return elements ? elements->hudZoomSlider.Get() : nullptr;
}

XUIInGamePowerUpButton* GameHUDManager::GetPowerupButton(PowerUpType type)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen ? screen->PowerUps().GetButton(type) : nullptr;
}

bool GameHUDManager::IsPowerupActive(PowerUpType type, bool start)
{
    XUIInGamePowerUpButton* button = GetPowerupButton(type);
    // True means that the button exists and has a timer. With start it also sets that going, so
    // whoever only wants to ask must pass false.
    if (!button || !button->HasTimer())
        return false;
    if (start)
        button->StartTimer();
    return true;
}

bool GameHUDManager::HasScreen()
{
    return MenuMode_InGame::Get();
}

bool GameHUDManager::IsHUDVisible()
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen && screen->IsHUDVisible();
}

bool GameHUDManager::GetHUDFireVisible()
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen && screen->Controls().IsFireVisible();
}

bool GameHUDManager::GetReloadVisible()
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen && screen->Controls().IsReloadVisible();
}

bool GameHUDManager::GetHUDZoomVisible()
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen && screen->Controls().IsZoomVisible();
}

bool GameHUDManager::GetHUDThermalVisible()
{
    const UIElementCollection_InGame* elements = Elements();
    return elements && elements->buttonThermal->GetVisible();
}

float GameHUDManager::GetThermalTime()
{
    const UIElementCollection_InGame* elements = Elements();
    return elements ? elements->buttonThermal->GetTimer() : 0;
}

bool GameHUDManager::GetPowerUpVisible(PowerUpType type)
{
    const XUIInGamePowerUpButton* button = GetPowerupButton(type);
    return button && button->GetVisible();
}

bool GameHUDManager::IsChatterShowing()
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen && screen->Messages().IsChatterShowing();
}

bool GameHUDManager::IsScorecardShowing(bool finalScores)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    // The screen has one scorecard for both uses, and the flag tells which it is: while the final
    // one shows, asking with false gives false.
    return screen && screen->Arena().IsScorecardVisible() && finalScores == finalScorecardHUDActive;
}

void GameHUDManager::ShowThermalTimer(bool show)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Controls().ShowThermal(show, false);
}

void GameHUDManager::ShowHUD(bool show)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->SetHUDVisibility(show);
}

void GameHUDManager::ShowWeapons(bool /*show*/) {}

void GameHUDManager::ShowPowerUps(bool show)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->PowerUps().ShowAll(show);
}

void GameHUDManager::ShowChatter(bool show)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Messages().ShowChatter(show);
}

void GameHUDManager::DropChatter()
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Messages().DropChatter();
}

void GameHUDManager::ShowAllButChatter(bool show)
{
    ShowHUD(show);
    SetInitialHUDState(show);
}

void GameHUDManager::SetInitialHUDState(bool show)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->SetInitialHUDState(show);
}

void GameHUDManager::ShowGlobalFader(float alpha)
{
    const UIElementCollection_InGame* elements = Elements();
    if (!elements)
        return;
    elements->globalFader->SetVertexColour({0, 0, 0, alpha});
    // Only an alpha of exactly 0 takes the fader away; anything else leaves it visible over the
    // screen.
    elements->globalFader->SetVisibility(alpha == 0 ? Hidden : Visible);
}

void GameHUDManager::ShowThermalButton(bool show, float scrambledSeconds)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    if (!screen)
        return;
    screen->Controls().ShowThermal(show, false);
    // Hiding the button sets the duration to 0, so that an old one doesn't come back with the next
    // show.
    screen->Elements().buttonThermal->SetScrambledDuration(show ? scrambledSeconds : 0);
}

void GameHUDManager::SetCutsceneElementVisibility(bool fullscreen, bool skipPrompt, bool flipped)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Film().ShowSkip(fullscreen, skipPrompt, flipped);
}

void GameHUDManager::OnShowProjectileCamera(Projectile* projectile, AIBrain* target)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get()) {
        // From here to the end of the block the screen makes way for the shot: HUD and chatter go,
        // and slow motion is stopped if it has a button.
        screen->SetHUDVisibility(false);
        screen->Messages().ShowChatter(false);
        if (XUIInGamePowerUpButton* slowMotion = screen->PowerUps().GetButton(PowerUpType::SlowMo))
            slowMotion->StopPowerup();
        const MissionInstance* mission = MissionManager::Current();
        const bool isMatch = mission && mission->IsPVP();
        // In a match there is no prompt to skip, whatever the tuning says. Elsewhere the tuning
        // decides.
        if (!isMatch && MetaConstsManager::metaConsts->canSkipFinalKillshotNormal)
            screen->Film().ShowSkip(true, true, SettingsManager::Instance()->GetFlipControls());
        screen->Elements().uiGridKillCam->SetVisibility(isMatch ? Hidden : Visible);
    }
    // Markers, health and player are dealt with outside the block above, as they have to change
    // even without a screen.
    enemyMarkers.Show(false);
    ShowHealth(1);
    if (const auto current = Player())
        current->OnProjectileCameraActive(true, projectile, target);
}

void GameHUDManager::OnHideProjectileCamera()
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get()) {
        // If the shot ended the mission, HUD and chatter must stay hidden behind the result. The
        // skip prompt and the kill camera's grid go in either case.
        const bool isOver = MissionServices::isResultShown();
        screen->SetHUDVisibility(!isOver);
        screen->Messages().ShowChatter(!isOver);
        screen->Film().ShowSkip(false, false, false);
        screen->Elements().uiGridKillCam->SetVisibility(Hidden);
    }
    // Undoes the hiding in OnShowProjectileCamera. Markers made from now on are shown too.
    enemyMarkers.Show(true);
    if (const auto current = Player())
        current->OnProjectileCameraActive(false, nullptr, nullptr);
}

void GameHUDManager::ShowKillCamHUD(bool show)
{
    if (UIElementCollection_InGame* elements = Elements())
        elements->uiGridKillCam->SetVisibility(show ? Visible : Hidden);
}

void GameHUDManager::AttachEnemyHUD(AIBrain& brain, Transform& at, Vector3 offset)
{
    const MissionInstance* mission = MissionManager::Current();
    if (mission && !mission->MissionEndRequested()) // Who comes afterwards would be marked over its result.
        enemyMarkers.Attach(brain, at, offset);
}

void GameHUDManager::DetachEnemyHUD(AIBrain& brain)
{
    // The tag manager comes first, while the brain still has its marker: it puts a living tagged
    // enemy back among the untagged.
    EnemyTagManager::Instance()->OnDetachEnemyHUD(brain);
    enemyMarkers.Detach(brain);
}

void GameHUDManager::ShowEnemyName(const AIBrain& brain, std::string_view text, Camera* camera)
{
    enemyMarkers.ShowName(brain, text, camera);
}

Vector3 GameHUDManager::ConstrainPointToFrustum(const Camera& camera, Vector3 point, float radius)
{
    constexpr float nearest = 0.2f; // Before the camera, in metres.
    const Transform& eye = camera.GetTransform();
    // A positive distance means inside, so a point outside the view has a negative one. The near
    // and far planes aren't used below.
    const std::array<Plane, 6> planes = camera.GetPlanes(); // Left, right, bottom and top come first.
    const auto moveOnto = [&](const Plane& plane) { point -= plane.normal * plane.GetDistance(point); };

    const float depth = Dot(point - eye.GetPosition(), eye.GetForward());
    if (depth < nearest) { // The picture would show it on the other side.
        // Mirrors a point behind the camera to the same depth in front, but no nearer than 0.2 m:
        // a depth of -3 becomes 3, and -0.1 or 0.1 becomes 0.2.
        point += eye.GetForward() * (std::max(-depth, nearest) - depth);
        // What was too near or behind goes to the left or right edge, on whichever side of the
        // camera it lies, and so doesn't appear in the middle of the view.
        moveOnto(planes[Dot(point - eye.GetPosition(), eye.GetRight()) < 0 ? 0 : 1]);
    }
    // Takes left with right, then bottom with top. Of each pair only the plane with the smaller
    // distance matters, as it's the one the point may be beyond.
    for (const std::size_t i : {0, 2}) {
        const Plane& plane = planes[planes[i + 1].GetDistance(point) < planes[i].GetDistance(point) ? i + 1 : i];
        // The radius is only a tolerance. With 0.5 a point 0.3 m outside stays where it is, while
        // one 0.8 m outside moves onto the plane itself, not to 0.5 m beyond it.
        if (plane.GetDistance(point) < -radius)
            moveOnto(plane);
    }
    return point;
}

Vector3 GameHUDManager::WorldToHUD(const Camera& camera, Vector3 point)
{
    const Vector3 seen = camera.WorldToViewport(point);
    const Size screen = UIManager::GetAspectCorrectReferenceSize();
    // The viewport counts y from 0 at the bottom to 1 at the top, the HUD from minus the height to
    // 0. On a screen of 1000 by 600 the point (0.5, 0.75) becomes (500, -150).
    return {seen.x * screen.width, (seen.y - 1) * screen.height, 0};
}

void GameHUDManager::ShowTaggingID(std::string_view text, AIBrain& brain)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Messages().ShowTaggingID(text);
    // The event is raised for enemies only, and also when there is no screen to show the text.
    if (brain.IsEnemy(false, false))
        events.Process("OnAimAtTarget");
}

void GameHUDManager::ShowDontShoot()
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Messages().ShowDontShoot();
}

void GameHUDManager::AddScoringMessage(std::string_view message)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Messages().AddScore(std::string(message));
}

void GameHUDManager::DoMissionChatter(std::string_view message, float holdTime, float postHoldTime)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    if (!screen)
        return;
    const ScenarioManager* scenario = ScenarioManager::Instance();
    // Scenario and partner may both be missing; then the message is used without replacements.
    const SquadCardDefinition* partner = scenario ? scenario->partnerSquadDef.get() : nullptr;
    const std::string text = partner ? TextManager::Msg(message, {{"<BUDDYNAME>", TextManager::Msg(partner->chatName)},
                                                                  {"<BUDDYTERMA>", TextManager::Msg(partner->chatTermA)},
                                                                  {"<BUDDYTERMB>", TextManager::Msg(partner->chatTermB)}})
                                     : TextManager::Msg(message);
    // Expanded last, so that the partner's names, which are looked up as texts of their own, are
    // expanded along with the rest.
    screen->Messages().AddChatter(UIPalette::Expand(text), holdTime, postHoldTime);
}

void GameHUDManager::TriggerEnemySurvived(std::string_view message)
{
    objective.ShowEnemySurvived(message);
}

void GameHUDManager::ShowKillingSpree(std::string_view text)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Messages().ShowKillingSpree(std::string(text));
}

void GameHUDManager::AddBuffPanelIfEquipped(std::string_view buffID, DisplayType type)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Buffs().ShowIfEquipped(buffID, type);
}

void GameHUDManager::ShowRewardBuffs()
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Buffs().ShowAll("reward");
}

void GameHUDManager::OnObjectiveCriteriaChanged(MissionInstance& mission, bool setup)
{
    objective.Refresh(Elements(), mission, setup);
}

void GameHUDManager::AddKillMedalsToQueue(int killMedals)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->EventScore().AddMedals(killMedals);
}

void GameHUDManager::UpdateRaidBossDamage()
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    const MissionInstance* mission = MissionManager::Current();
    // Without a raid boss event under way the display is left as it is.
    if (screen && mission && mission->IsRaidBossEvent())
        screen->EventScore().ShowBossDamage(mission->raidBossDamage);
}

void GameHUDManager::ShowSnipedHUD(std::string_view text, bool delay, bool canEndMission)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->ShowSniped(TextManager::Msg(text), delay, canEndMission);
    // Set even without a screen, since it also holds back the final scorecard and lengthens the
    // wait at the mission's end.
    snipedHUDActive = true;
}

void GameHUDManager::HideSnipedHUD()
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->HideSniped();
    snipedHUDActive = false;
}

void GameHUDManager::ShowScorecardHUD(bool finalScores)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->ShowScorecard(finalScores);
    // The scorecard between rounds ends here. Only the final one clears the health effect and
    // counts for the mission's end.
    if (!finalScores)
        return;
    ShowHealth(1);
    finalScorecardHUDActive = true;
}

void GameHUDManager::HideScorecardHUD(bool finalScores)
{
    // Hides only the kind that is meant: while the final scorecard is up, a call with false leaves
    // it alone, and so does one with true while it isn't.
    if (finalScores != finalScorecardHUDActive)
        return;
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->HideScorecard();
    finalScorecardHUDActive = false;
}

void GameHUDManager::ShowFinalScorecard()
{
    // Does nothing if the final scorecard is up already or the sniped display has taken its place.
    if (!finalScorecardHUDActive && !snipedHUDActive)
        ShowScorecardHUD(true);
}

void GameHUDManager::ShowRespawnTimerProgress(std::string_view text, float progress, Color background, Color foreground)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Arena().ShowRespawnTimer(text, progress, background, foreground);
}

XUIPurchaseButton* GameHUDManager::SetupRespawnNowButton(std::string_view text, std::string_view purchaseID, Callback<void()> clicked)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    // Without a screen the callback is never called, and the caller gets null in place of a
    // button.
    return screen ? &screen->Arena().SetupRespawnNow(text, purchaseID, std::move(clicked)) : nullptr;
}

void GameHUDManager::SetupRespawnKillStreak(int killStreak, float multiplier)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->Arena().ShowKillStreak(killStreak, multiplier);
}

void GameHUDManager::ShowPauseHUD(bool show)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    if (!screen)
        return;
    screen->ShowPause(show);
    // Unlike the sniped flag it changes only if there is a screen, because of the return above.
    pauseHUDActive = show;
}

void GameHUDManager::HideServerWaitDialog()
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->HideServerWaitDialog();
}

Task<> GameHUDManager::WaitForMissionEndHUD(float overrideTime)
{
    const auto chooseDelay = [this] {
        // In seconds. This relies on OnMissionEnd having set missionEndHUD; before that it's None,
        // which gives 2.
        switch (missionEndHUD) {
        case MissionEndHUD::Sniped:
            return 4;
        case MissionEndHUD::FinalScorecard:
            return 5;
        case MissionEndHUD::Paused:
            return 0;
        default:
            return 2;
        }
    };
    // Fixed once when the wait begins, so later changes to missionEndHUD don't alter it. Unscaled
    // time keeps slow motion from stretching it.
    const double end = Time::unscaledTime + (overrideTime != 0 ? overrideTime : float(chooseDelay()));
    // Ends early once the kill camera is showing and its flight is finished. After a pause the
    // delay is 0, so it doesn't wait for even one frame.
    while (Time::unscaledTime < end && !(IsKillCameraShowing() && CameraManager::Instance()->IsProjectileCameraFinished()))
        co_await NextFrame{};
}

void GameHUDManager::ShowHUDElement(std::string_view element, bool show)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    if (!screen)
        return;
    // The names are matched exactly, and an unknown one does nothing. SWAP opens the control
    // options whatever show says.
    if (element == "ZOOM")
        screen->Controls().ShowZoom(show);
    else if (element == "FIRE")
        screen->Controls().ShowFire(show);
    else if (element == "SWAP")
        screen->ShowControlOptions();
    else if (element == "OBJECTIVE") {
        UIElement& grid = *screen->Elements().uiGrid_Objective;
        // Read before the visibility changes. The objective is refreshed only when it comes back
        // from being hidden, not when it's shown again while visible.
        const bool isBack = show && grid.GetVisibility() != Visible;
        grid.SetVisibility(show ? Visible : Collapsed);
        if (isBack)
            objective.Update(Elements(), true);
    } else if (element == "THERMAL")
        screen->Controls().ShowThermal(show, true);
    else if (element == "SLOWMO")
        screen->PowerUps().Show(show, PowerUpType::SlowMo, true);
    else if (element == "SCANNER")
        screen->PowerUps().Show(show, PowerUpType::Scanner, true);
    else if (element == "SUPERCHARGE")
        screen->PowerUps().Show(show, PowerUpType::Supercharge, true);
}

bool GameHUDManager::BeginPowerUpLesson(PowerUpType type)
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen && screen->BeginPowerUpLesson(type);
}

void GameHUDManager::EndPowerUpLesson()
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get())
        screen->EndPowerUpLesson();
}

bool GameHUDManager::ProcessEvent(std::string_view event)
{
    return events.Process(event);
}

bool GameHUDManager::IsWaitingOnEvent(std::string_view event)
{
    return events.IsEnabled(event);
}

// ---- Told by the screen and the game

UIElementCollection_InGame* GameHUDManager::Elements()
{
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    return screen ? &screen->Elements() : nullptr;
}

void GameHUDManager::OnCreate()
{
    // Through these hooks the flow code can open the pause display and the final scorecard without
    // calling this class by name.
    FlowServices::showPauseHUD->Add(Bind<&GameHUDManager::ShowPauseHUD>(this));
    FlowServices::showFinalScorecard->Add(Bind<&GameHUDManager::ShowFinalScorecard>(this));
}

void GameHUDManager::OnMenuModeUpdate()
{
    UIElementCollection_InGame* elements = Elements();
    // Repeated in each paused frame, so the blood stays off even if something switches it on
    // meanwhile.
    if (elements && PauseManager::GamePaused())
        elements->uiBlood->GetSceneObject().SetActive(false);
    ShowObjective();
    // Repeated in each frame, as the last ShowHealth may have come before the result and left a
    // lower value on the screen.
    if (MissionServices::isResultShown())
        ShowHealth(1);
    scoreMessages.Update();
    if (const auto current = Player())
        current->OnUpdateUI();
}

void GameHUDManager::ShowObjective()
{
    const MissionInstance* mission = MissionManager::Current();
    // A default TimeLimit must have no secondsLeft: that keeps the last branch, which uses the
    // mission unchecked, from running without one.
    const TimeLimit limit = mission ? mission->timeLimit : TimeLimit();
    if (!limit.secondsLeft)
        objective.Update(Elements(), false);
    else if (limit.isShown)
        objective.ShowTime(Elements(), *limit.secondsLeft, mission->IsCampaignMission());
}

void GameHUDManager::OnMissionStart(SessionMission& started)
{
    if (MenuMode_InGame* screen = MenuMode_InGame::Get()) {
        // The thermal time is worked out only if there is a screen. Outside a thermal match it's
        // empty, not 0.
        screen->Controls().SetupThermal(FindThermalTime(started));
        screen->ResetHUDState();
    }
    health.Begin();
    ShowHealth(1);
    ShowReloadProgress(0);
    // Other kinds of session mission give null here, and then objective and reticule are left
    // alone.
    auto* mission = dynamic_cast<MissionInstance*>(&started);
    if (mission)
        OnObjectiveCriteriaChanged(*mission, true);
    if (const UIElementCollection_InGame* elements = Elements())
        elements->uiGridKillCam->SetVisibility(Hidden);
    // An empty list leaves the reticule as it is. Otherwise it's hidden for the listed weapon
    // types and shown for the others.
    if (const auto& types = MetaConstsManager::metaConsts->uiPointReticuleWeaponTypes; mission && Elements() && !types.empty()) {
        const bool hasOwn = std::ranges::find(types, mission->MinimumWeaponType()) != types.end();
        SafeUI::SetVisibility(Elements()->uiGridPointReticule, hasOwn ? Hidden : Visible);
    }
    events.Clear();
    // Cleared here and not at the mission's end, so a display left open by the last mission can't
    // decide how this one ends.
    snipedHUDActive = pauseHUDActive = finalScorecardHUDActive = false;
    missionEndHUD = MissionEndHUD::None;
    AIBrainManager::Instance()->globalBrainUpdateSuspended = false;
    ErrorManager::Instance()->errIconCanFlip = true;
}

void GameHUDManager::OnMissionEnd(SessionMission& /*mission*/)
{
    constexpr float patience = 10; // in seconds, until a sign shows that the server is awaited
    // The order matters if several are up: paused comes before sniped, and sniped before the final
    // scorecard. Someone who was sniped and then paused gets the delay for a pause, 0 s and not 4.
    missionEndHUD = pauseHUDActive            ? MissionEndHUD::Paused
                    : snipedHUDActive         ? MissionEndHUD::Sniped
                    : finalScorecardHUDActive ? MissionEndHUD::FinalScorecard
                                              : MissionEndHUD::None;
    // Events awaited and scores queued for this mission must not carry over into the next.
    events.Clear();
    scoreMessages.Clear();
    enemyMarkers.Release();
    ShowHUD(false);
    MenuMode_InGame* screen = MenuMode_InGame::Get();
    // If another menu has taken over already, the sign for waiting isn't shown over it.
    if (screen && MenuController::GetMode() == MenuModes::inGame)
        screen->ShowServerWaitDialog(patience);
    // The counterpart of OnMissionStart, which sets it to true.
    ErrorManager::Instance()->errIconCanFlip = false;
}

void GameHUDManager::OnSessionReleaseBegin(GameSession& /*session*/)
{
    events.Clear();
    // If OnMissionEnd has released the markers already, the list is empty and this does nothing
    // more.
    enemyMarkers.Release();
    snipedHUDActive = false;
}

#include "ui/hud/GameHUDManager.described.h"
