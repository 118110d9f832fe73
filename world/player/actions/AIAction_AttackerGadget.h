// AIAction_AttackerGadget.h: the player takes a gadget in his hand, uses it once, and then has his weapon again.
#pragma once

#include "world/player/PowerUpType.h"
#include "world/player/actions/AIAction_AttackerWeapon.h"

class TimelineController;
class XUIInGamePowerUpButton;

/// Begins when PlayerController::requestedWeapon is a gadget. Its power-up begins with its use, unless it has begun already.
class AIAction_AttackerGadget final : public AIAction_AttackerWeapon
{
    REFLECTED_OBJECT(AIAction_AttackerGadget)

public:
    int EvaluateWeight() override;
    /// Whether he may ask for a gadget now.
    ControlTrigger CanTrigger(bool pressed, bool held) override;
    void ActivateAction() override;
    void DeactivateAction() override;
    void BrainActiveUpdate() override;
    /// He storms a room, for which he needs his weapon at once.
    void OnBreachBegin();

private:
    /// What he waits for.
    enum class Stage : std::int32_t {
        ScopeDown,
        ArmsDown,
        Draw,
        InHand,
        Used, ///< its timeline is over
        PowerUpBegun,
        ArmsDownAgain,
        DrawWeapon,
        WeaponInHand,
        Done
    };

    bool IsMemzapper() const;
    /// Whether he needn't wait any longer. Does what comes before the next stage.
    bool FinishStage(PlayerController& player, Animator& animator);
    void SwitchBack(PlayerController& player);

    /// These two of the gadget that he holds. Either may be null.
    TimelineController* GetTimeline();
    XUIInGamePowerUpButton* GetPowerupButton() const;
    bool IsTimelineRangeFinished();
    bool IsPowerupActive() const;
    void ActivatePowerup() const;
    void CreateActivationVFX() const;
    void SendMessageOnTrigger() const;

    TRANSIENT bool actionActive = false;
    TRANSIENT bool gadgetSelected = false; ///< it's in his hand
    TRANSIENT Stage stage = Stage::Done;
    TRANSIENT Ref<TimelineController> timeline;
    TRANSIENT std::string gadgetWeaponID;
    TRANSIENT PowerUpType powerupType = PowerUpType::None;
};
