// GameHUDManager.h: what a mission, its figures and its script show to the player. All of it may be called at any time: without the
// HUD's screen nothing happens.
#pragma once

#include "core/Singletons.h"
#include "flow/sessions/IGameSession.h"
#include "ui/hud/EnemyMarkers.h"
#include "ui/hud/HUDEvents.h"
#include "ui/hud/HealthHUD.h"
#include "ui/hud/ObjectiveHUD.h"
#include "ui/hud/ScoreMessageHandler.h"

class AIAction_Player;
class AIBrain;
class Camera;
class HUD_ZoomSlider;
class MissionInstance;
class Projectile;
class UIElementCollection_InGame;
class XUIInGamePowerUpButton;
class XUIPurchaseButton;
enum class DisplayType : std::int32_t;
enum class PowerUpType : std::int32_t;
struct ControlTrigger;

/// What was in front of the player when the mission ended.
enum class MissionEndHUD : std::int32_t { None = 0, Sniped = 1, FinalScorecard = 2, Paused = 3 };

/// Hears of each session before everybody else.
class GameHUDManager final : public MonoSingletonAuto<GameHUDManager>, public IGameSession
{
    REFLECTED_OBJECT(GameHUDManager)

public:
    // ---- The player

    /// From now on his controls on the screen go to that action.
    void OnCreatePlayer(AIAction_Player& player);
    void OnReleasePlayer();
    /// What the HUD's controls ask of him in each frame.
    ControlTrigger OnTouchDetectFire(bool pressed, bool held);
    ControlTrigger OnTouchDetectReload(bool pressed, bool held);
    void OnTouchDetectThermal(bool pressed, bool held);
    /// Whether he can use that gadget now.
    bool OnTouchDetectWeapon(std::string_view weapon);
    /// From 0 to 1.
    void ShowHealth(float fraction);
    void SetClipInfoText(int bulletsInClip, int clipSize, bool isEndless);
    /// Nothing while the kill camera runs.
    void ShowReload(bool show);
    /// From 0 to 1.
    void ShowReloadProgress(float progress);
    HUD_ZoomSlider* HUDZoomSlider();
    XUIInGamePowerUpButton* GetPowerupButton(PowerUpType type);
    /// Its time is running. With start, the button knows from now on that it has begun.
    bool IsPowerupActive(PowerUpType type, bool start);

    // ---- What shows

    /// Without it nothing of the HUD shows, but nothing is hidden from the player either: his keys work.
    bool HasScreen();
    bool IsHUDVisible();
    bool GetHUDFireVisible();
    bool GetReloadVisible();
    bool GetHUDZoomVisible();
    bool GetHUDThermalVisible();
    /// What is left of it in this mission, in seconds.
    float GetThermalTime();
    bool GetPowerUpVisible(PowerUpType type);
    bool IsChatterShowing();
    bool IsScorecardShowing(bool finalScores);

    void ShowHUD(bool show);
    void ShowThermalTimer(bool show);
    /// The button that shows heat in the scope, unless the opponent scrambles it for so many seconds.
    void ShowThermalButton(bool show, float scrambledSeconds);
    void ShowWeapons(bool show);
    void ShowPowerUps(bool show);
    void ShowChatter(bool show);
    /// Ends the line that shows, and leaves out those that wait.
    void DropChatter();
    /// The level's script hides the HUD, now and whenever the screen begins, but for the chatter.
    void ShowAllButChatter(bool show);
    /// Whether the HUD shows when the screen begins the next time.
    void SetInitialHUDState(bool show);
    /// Black over everything; 0 for none.
    void ShowGlobalFader(float alpha);
    /// What ends a cutscene: a tap anywhere, or a button, which stands at the left if it's flipped.
    void SetCutsceneElementVisibility(bool fullscreen, bool skipPrompt, bool flipped);

    // ---- The kill camera

    void OnShowProjectileCamera(Projectile* projectile, AIBrain* target);
    void OnHideProjectileCamera();
    /// Its bars. In a match they show only with the last shot.
    void ShowKillCamHUD(bool show);

    // ---- Enemies

    /// A marker that follows that bone of his. The offset is in metres.
    void AttachEnemyHUD(AIBrain& brain, Transform& at, Vector3 offset);
    void DetachEnemyHUD(AIBrain& brain);
    void ReleaseEnemyHUDs() { enemyMarkers.Release(); }
    /// Beside his marker, also in the picture of another camera, which may be null. To be called in each frame.
    void ShowEnemyName(const AIBrain& brain, std::string_view text, Camera* camera);
    /// The point if the camera sees it, or if it's at most so far outside its view, in metres. Otherwise one at the edge of the view, on
    /// the same side; also for what is behind the camera.
    static Vector3 ConstrainPointToFrustum(const Camera& camera, Vector3 point, float radius);
    /// Where an object of the interface stands before that point, which the camera must see.
    static Vector3 WorldToHUD(const Camera& camera, Vector3 point);
    /// In each frame in which the scope is on him.
    void ShowTaggingID(std::string_view text, AIBrain& brain);
    /// The same for those whom the player must not shoot.
    void ShowDontShoot();

    // ---- Messages. Most are keys of texts.

    ScoreMessageHandler& ScoreMessages() { return scoreMessages; }
    /// As it is.
    void AddScoringMessage(std::string_view message);
    /// Radio chatter, one line after the other: it shows for holdTime, and then none does for postHoldTime, in seconds.
    void DoMissionChatter(std::string_view message, float holdTime, float postHoldTime);
    /// Why he has survived the hit.
    void TriggerEnemySurvived(std::string_view message);
    /// An empty text ends it.
    void ShowKillingSpree(std::string_view text);
    /// Nothing if the buff isn't in force.
    void AddBuffPanelIfEquipped(std::string_view buffID, DisplayType type);
    void ShowRewardBuffs();

    // ---- The mission

    /// With setup, as it begins.
    void OnObjectiveCriteriaChanged(MissionInstance& mission, bool setup);
    void AddKillMedalsToQueue(int killMedals);
    void UpdateRaidBossDamage();

    // ---- Its end

    /// The player was killed or has failed. With canEndMission, this leads out of the mission.
    void ShowSnipedHUD(std::string_view text, bool delay, bool canEndMission);
    void ShowScorecardHUD(bool finalScores);
    /// Nothing if the other one shows.
    void HideScorecardHUD(bool finalScores);
    /// While he waits for his next life. From 0 to 1.
    void ShowRespawnTimerProgress(std::string_view text, float progress, Color background, Color foreground);
    /// With which he buys it at once. Null without the screen.
    XUIPurchaseButton* SetupRespawnNowButton(std::string_view text, std::string_view purchaseID, Callback<void()> clicked);
    void SetupRespawnKillStreak(int killStreak, float multiplier);
    void ShowPauseHUD(bool show);
    void HideServerWaitDialog();
    void HideSnipedHUD();
    bool IsSnipedHUDActive() const { return snipedHUDActive; }
    /// Until the player has seen how it ended, or so many seconds if it's above 0.
    Task<> WaitForMissionEndHUD(float overrideTime);

    // ---- Lessons, and events such as "OnZoom" for which they may wait

    /// "ZOOM", "FIRE", "OBJECTIVE", "THERMAL", "SLOWMO", "SCANNER" or "SUPERCHARGE"; "SWAP" only appears. Nothing for other names.
    void ShowHUDElement(std::string_view element, bool show);
    /// See MenuMode_InGame.
    bool BeginPowerUpLesson(PowerUpType type);
    void EndPowerUpLesson();

    HUDEvents& Events() { return events; }
    /// Whether one did.
    bool ProcessEvent(std::string_view event);
    bool IsWaitingOnEvent(std::string_view event);

    TRANSIENT MissionEndHUD missionEndHUD = MissionEndHUD::None;

    // ---- Told by the screen and the game

    /// Once in each frame in a mission, before the controls.
    void OnMenuModeUpdate();
    int SortWeight(std::string_view key) const override { return key == "IGameSession" ? 100 : 0; }
    void OnCreate() override;
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;
    void OnSessionReleaseBegin(GameSession& session) override;

private:
    /// Null without the screen.
    static UIElementCollection_InGame* Elements();
    std::shared_ptr<AIAction_Player> Player() const { return player.lock(); }
    void ShowFinalScorecard();
    void ShowObjective();

    ScoreMessageHandler scoreMessages;
    EnemyMarkers enemyMarkers;
    HUDEvents events;
    HealthHUD health;
    ObjectiveHUD objective;
    std::weak_ptr<AIAction_Player> player;
    bool snipedHUDActive = false;
    bool pauseHUDActive = false;
    bool finalScorecardHUDActive = false;
};
