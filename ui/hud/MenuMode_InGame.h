// MenuMode_InGame.h: the screen while the player is in a level. In a mission it's the HUD; a level alone shows nothing of it.
//
// GameHUDManager is what others call. Each group of elements has a class of its own, and a template in sample/templates/hud/.
#pragma once

#include <any>

#include "ui/framework/lookup/UIHelper.h"
#include "ui/hud/HUDArena.h"
#include "ui/hud/HUDBuffs.h"
#include "ui/hud/HUDControls.h"
#include "ui/hud/HUDEventScore.h"
#include "ui/hud/HUDFilm.h"
#include "ui/hud/HUDMessages.h"
#include "ui/hud/HUDPowerUps.h"
#include "ui/hud/UIElementCollection_InGame.h"

class MissionInstance;

class MenuMode_InGame final : public MenuModeWith<UIElementCollection_InGame>
{
public:
    /// Null while it isn't loaded.
    static MenuMode_InGame* Get();

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    Task<> ProcessExit_Async() override;

    UIElementCollection_InGame& Elements() { return elements; }
    HUDControls& Controls() { return *controls; }
    HUDFilm& Film() { return *film; }
    HUDPowerUps& PowerUps() { return *powerUps; }
    HUDMessages& Messages() { return *messages; }
    HUDBuffs& Buffs() { return *buffs; }
    HUDArena& Arena() { return *arena; }
    HUDEventScore& EventScore() { return *eventScore; }

    // ---- The HUD as a whole. It's hidden while the bars of a film show, whatever was asked for.

    void SetHUDVisibility(bool show);
    bool IsHUDVisible() const;
    /// Whether it shows when the screen begins the next time.
    void SetInitialHUDState(bool show) { initialHUDState = show; }
    void ResetHUDState() { initialHUDState = hudVisible = true; }

    // ---- Lessons

    /// Nothing else of the HUD works until the player has used that power-up, or the lesson is over. False if he can't use it.
    bool BeginPowerUpLesson(PowerUpType type);
    void EndPowerUpLesson();
    /// The button that exchanges the sides of the controls, for those players who are to see it.
    void ShowControlOptions();

    // ---- Panels in its place

    void ShowPause(bool show);
    /// The player has lost. With canEndMission, this ends the mission if nobody else does.
    void ShowSniped(const std::string& text, bool delay, bool canEndMission);
    void HideSniped();
    /// Of an arena match: as it ends, or while the player waits for his next life.
    void ShowScorecard(bool finalScores);
    void HideScorecard();

    /// Each one needs its end. They are over with the screen.
    void ShowServerWaitDialog(float visibilityDelaySecs);
    void HideServerWaitDialog();

protected:
    std::vector<std::string> DoEnumerateAssets() const override { return {"menus/InGame.json"}; }

private:
    void ShowWholeHUD();
    /// While the game stands still.
    Task<> SellPowerUp(Ref<XUIInGamePowerUpButton> button);
    /// While the game stands still.
    Task<> ChooseFiringHand();
    void ApplyHUDVisibility(bool show);
    void PrepareRendering();
    void ShowLocation(const MissionInstance& mission);
    std::vector<XUIControlTip*> GetControlTips() const;

    /// Null once it's decided, and for what isn't a mission that can wait.
    static std::shared_ptr<MissionInstance> GetPausableMission();
    void Pause();
    void GoBack();
    void Resume();
    void Restart();
    Task<> BuyRestart(std::shared_ptr<MissionInstance> mission);
    void Quit();
    /// The player gives it up, and goes on to that mode.
    void LeaveMission(MissionInstance& mission, MenuModes nextMode, const std::string& reason, std::any request = {});
    Task<> SnipedRoutine(bool delay, bool canEndMission);

    std::optional<HUDControls> controls;
    std::optional<HUDFilm> film;
    std::optional<HUDPowerUps> powerUps;
    std::optional<HUDMessages> messages;
    std::optional<HUDBuffs> buffs;
    std::optional<HUDArena> arena;
    std::optional<HUDEventScore> eventScore;
    bool hasMission = false;
    bool initialHUDState = true;
    bool hudVisible = true; ///< as it was asked for
    bool isRestarting = false;
    bool doneBot1 = false;    ///< the level's script has heard that this is the lesson with the first bot
    float shadowDistance = 0; ///< of the menus
    int shaderDetail = 0;
    int serverWaits = 0;
    std::optional<UIHelper::ServerWaitScope> serverWait;
    TaskHandle snipedRoutine;
};
