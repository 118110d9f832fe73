// What becomes of the player when he dies: in some missions he lives again, after a while or at once if he pays for it.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "ai/movement/AIPathBrain.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "flow/sessions/PauseManager.h"
#include "missions/data/MissionManager.h"
#include "missions/play/MissionInstance.h"
#include "player/CardRequests.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/TextManager.h"
#include "world/player/PlayerController.h"
#include "world/player/actions/AIAction_AttackerWeapon.h"
#include "world/player/actions/AttackerAnimation.h"
#include "world/player/controls/HUD_ZoomSlider.h"
#include "world/weapons/WeaponController.h"

namespace
{

// The button and the request to the server both take this id, so what he is offered is what he
// buys.
constexpr const char* respawnPurchase = "27A74DFD";

/// Elsewhere his weapons fall to the ground, and he has lost.
class AIAction_AttackerDeath final : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerDeath)

public:
    int EvaluateWeight() override
    {
        // The end of the mission outranks death: the action gives up its turn even while he is
        // dead, and no new life is offered.
        if (IsMissionEnding())
            return Evaluation(ActionWeights::INACTIVE, "Mission Complete");
        return OwnerBrain().IsDead() ? Evaluation(ActionWeights::DEATH, "Dead") : Evaluation(ActionWeights::INACTIVE, "Alive");
    }
    void ActivateAction() override
    {
        PlayerController* player = GetPlayerController();
        // Without a player inProgress isn't set, so BrainActiveUpdate tries again in the next
        // frame if he can respawn.
        if (!player)
            return;
        // What an earlier death has left is dropped first. An answer to its purchase then no
        // longer matches in OnPurchased and can't revive him.
        purchase = nullptr;
        waitSign.reset();
        deathTimer.reset();
        player->SetWeaponSightsAvailable(false, true);
        player->SetUpperbodyEnabled(false, true);
        inProgress = true;
        if (CanRespawn())
            BeginCountdown();
        else
            DropWeapons(*player);
    }
    void BrainActiveUpdate() override
    {
        if (!CanRespawn())
            return;
        // Respawn clears inProgress. If he dies before the brain has ended this action, nobody
        // else activates it anew, and he would lie there without a countdown.
        if (!inProgress) // He has died again at once.
            ActivateAction();
        // Only one branch runs in each frame, and the countdown is the last. It stands still
        // during the question and the purchase, so he doesn't come back for free while he pays.
        if (button && button->IsAsking()) {
            // A second HoldGame, or one begun in somebody else's pause, would end a pause that
            // isn't its own.
            if (!question.IsRunning() && !PauseManager::GamePaused())
                question = World::StartTask(HoldGame(button));
        } else if (purchase) {
            waitingTime += Time::delta;
            ShowThatHeWaits();
            UpdateScorecardHUD();
        } else if (deathTimer) {
            // The limit makes the test for 0 below exact: with 0.01 left and a frame of 0.016, the
            // result is 0 and not -0.006.
            deathTimer = std::max(*deathTimer - Time::delta, 0.f);
            UpdateScorecardHUD();
            if (*deathTimer == 0)
                Respawn(false);
        }
    }
    void DeactivateAction() override
    {
        // This needs no player, so the HUD is cleared even if he has gone.
        Leave();
        if (PlayerController* player = GetPlayerController()) {
            player->SetWeaponSightsAvailable(true, false);
            player->SetUpperbodyEnabled(true, true);
        }
    }
    // Leave can follow an earlier Leave without harm, since the scorecard is hidden only if it was
    // still marked as shown.
    void OnRemove() override { Leave(); }

private:
    static bool IsMissionEnding()
    {
        const MissionInstance* mission = MissionManager::Current();
        return mission && mission->missionEnding;
    }
    static bool CanRespawn()
    {
        const MissionInstance* mission = MissionManager::Current();
        return mission && mission->CanPlayerRespawn();
    }
    /// Nothing of them stays on the screen.
    static void DropWeapons(PlayerController& player)
    {
        // The overlay and the slider belong to the weapon in his hand, so they go before it is put
        // away and GetWeapon may no longer return it.
        if (WeaponController* weapon = player.GetWeapon()) {
            weapon->ShowScopeOverlay(false, false);
            if (HUD_ZoomSlider* slider = GameHUDManager::Instance()->HUDZoomSlider()) // It may show the heat.
                slider->SetScopeVisible(false, weapon->HasScopeOverlay());
        }
        player.DeactivateCurrentWeapon();
        player.DropWeapons({});
    }
    static float GetRespawnDelayTime() { return MetaConstsManager::metaConsts->arenaModeRespawnTime; }

    void BeginCountdown()
    {
        // Call this only after CanRespawn, which has made sure of the mission that is used below
        // without a test. The timer is set first because UpdateScorecardHUD reads it.
        deathTimer = GetRespawnDelayTime();
        ShowButton(TextManager::Msg("TX_INGAME_Button_RespawnNow"));
        const MissionInstance::KillingSpreeInfo spree = MissionManager::Current()->GetKillingSpreeInfo();
        GameHUDManager::Instance()->SetupRespawnKillStreak(spree.level, spree.multiplier);
        GameHUDManager::Instance()->ShowScorecardHUD(false);
        showingScorecardHUD = true;
        UpdateScorecardHUD();
    }
    void Leave()
    {
        if (std::exchange(showingScorecardHUD, false))
            GameHUDManager::Instance()->HideScorecardHUD(false);
        button = nullptr;
        // An answer that comes later finds null here, and OnPurchased does no more than
        // acknowledge it.
        purchase = nullptr;
        waitSign.reset();
        deathTimer.reset();
        inProgress = false;
    }

    // ---- What he sees

    void ShowButton(const std::string& text)
    {
        // Remembered so that ShowThatHeWaits can tell whether the button has to change at all.
        buttonText = text;
        button = GameHUDManager::Instance()->SetupRespawnNowButton(text, respawnPurchase,
                                                                   Bind<&AIAction_AttackerDeath::OnClickRespawnNow>(this));
    }
    void UpdateScorecardHUD()
    {
        constexpr Color background{0, 0, 0, 148 / 255.f};
        constexpr Color foreground{195 / 255.f, 189 / 255.f, 180 / 255.f, 1};
        const float left = deathTimer.value_or(0);
        const float whole = GetRespawnDelayTime();
        // The number is cut, not rounded: with 2.5 of 10 seconds left the HUD gets "2" and a share
        // of 0.25. A delay of 0 gives a share of 0 instead of a division by zero.
        GameHUDManager::Instance()->ShowRespawnTimerProgress(fmt::format("{}", static_cast<int>(left)), whole > 0 ? left / whole : 0,
                                                             background, foreground);
        const MissionInstance* mission = MissionManager::Current();
        // A running purchase disables the button too, so he can't pay twice. This is asked again
        // in each frame because the mission's time runs on.
        if (button && mission) // Who has little time left shouldn't pay for it.
            button->Enable(!purchase && MetaConstsManager::metaConsts->arenaModeRespawnPurchaseValidTime < mission->timeLimit.secondsLeft);
    }
    /// The text blinks if the server takes its time.
    void ShowThatHeWaits()
    {
        constexpr float patience = 2; // in seconds
        if (waitingTime <= patience)
            return;
        // Each half second counts as one step, and even steps show the text: 2.1 seconds give 4
        // and show it, 2.6 give 5 and hide it, 3.0 give 6 and show it again.
        const bool isShown = static_cast<int>(waitingTime * 2) % 2 == 0;
        if (std::string text = isShown ? TextManager::Msg("TX_INGAME_Scorecard_WaitingToRespawn") : ""; text != buttonText)
            ShowButton(text);
    }
    /// While he is asked something about the purchase. His brain stands still, too, and couldn't end that.
    static Task<> HoldGame(Ref<XUIPurchaseButton> asking)
    {
        PauseManager::PauseGame(true, false);
        // If the button vanishes with the question still open, the loop ends as well, and the game
        // doesn't stay paused.
        while (asking && asking->IsAsking())
            co_await NextFrame{};
        PauseManager::PauseGame(false, false);
    }

    // ---- His next life

    void OnClickRespawnNow()
    {
        // The click may come late, when he already lives again, has a purchase under way or the
        // mission is ending. HasBrain must come before OwnerBrain.
        if (purchase || !HasBrain() || !OwnerBrain().IsDead() || !inProgress || IsMissionEnding())
            return;
        waitingTime = 0;
        waitSign = std::make_shared<UIHelper::ServerWaitScope>();
        purchase = RequestPurchaseItem(respawnPurchase, Bind<&AIAction_AttackerDeath::OnPurchased>(this));
    }
    void OnPurchased(RequestHandle& answer)
    {
        // The answer is acknowledged before it is compared, so even one that comes too late is
        // dealt with.
        const bool isBought = answer.Acknowledge() == Outcome::Done;
        if (purchase.get() != &answer) // The mission is over.
            return;
        // Cleared before either outcome. After a failure the countdown goes on from where it
        // stood, and the button gets its text back, which may have been blank from blinking.
        purchase = nullptr;
        waitSign.reset();
        if (isBought)
            Respawn(true);
        else
            ShowButton(TextManager::Msg("TX_INGAME_Button_RespawnNow"));
    }
    void Respawn(bool isBought)
    {
        if (IsMissionEnding())
            return;
        if (MissionInstance* mission = MissionManager::Current()) {
            // Who pays keeps his killing spree, and who waits loses it. The scorecard is updated
            // afterwards, so that it can show the result.
            if (!isBought)
                mission->ResetKillingSpree();
            mission->UpdateMissionScorecard();
        }
        PlayerController* player = GetPlayerController();
        if (!player)
            return;
        AIBrain& brain = OwnerBrain();
        // From here on he no longer counts as dead, so EvaluateWeight turns inactive, and
        // DeactivateAction gives him back his sights and his upper body.
        brain.ResetHealth();
        if (AIPathBrain* path = brain.PathBrain())
            path->SetCanMove(true);
        if (AIBrainStatus* status = brain.BrainStatus())
            status->NotifyStatusChange(AIStatus::Alert, true);
        if (Animator* animator = GetAnimator())
            animator->SetFlag(AttackerAnimation::animTR_Aim);
        player->RefillWeapons();
        // Those who were aiming at him would otherwise go on as soon as he stands.
        AIBrainManager::Instance()->KillAllEnemiesTargetingChar(*player);
        GameHUDManager::Instance()->HideScorecardHUD(false);
        // The scorecard is hidden already, so Leave needn't do it again. With inProgress cleared,
        // BrainActiveUpdate can notice another death.
        inProgress = showingScorecardHUD = false;
        deathTimer.reset();
    }

    TRANSIENT bool inProgress = false;         ///< this death is dealt with
    TRANSIENT std::optional<float> deathTimer; ///< until he lives again, in seconds
    TRANSIENT bool showingScorecardHUD = false;
    // Also tells which answer is the current one: OnPurchased compares its address.
    TRANSIENT std::shared_ptr<RequestHandle> purchase; ///< while the server is asked
    TRANSIENT float waitingTime = 0;                   ///< for it, in seconds
    TRANSIENT std::shared_ptr<UIHelper::ServerWaitScope> waitSign;
    TRANSIENT Ref<XUIPurchaseButton> button; ///< null without the HUD's screen
    TRANSIENT std::string buttonText;
    TRANSIENT TaskHandle question; ///< see HoldGame
};
DESCRIBE(AIAction_AttackerDeath,
         AIAction_AttackerWeapon){.fields = {TRANSIENT_FIELD(inProgress, .isPublic = false), TRANSIENT_FIELD(deathTimer, .isPublic = false),
                                             TRANSIENT_FIELD(showingScorecardHUD, .isPublic = false),
                                             TRANSIENT_FIELD(purchase, .isPublic = false), TRANSIENT_FIELD(waitingTime, .isPublic = false),
                                             TRANSIENT_FIELD(waitSign, .isPublic = false), TRANSIENT_FIELD(button, .isPublic = false),
                                             TRANSIENT_FIELD(buttonText, .isPublic = false), TRANSIENT_FIELD(question, .isPublic = false)}};

// The class is local to its namespace, so this registration is how the brain's actions get to know
// it by name.
const AIActionRegistration<AIAction_AttackerDeath> death("attackerdeath");

} // namespace
