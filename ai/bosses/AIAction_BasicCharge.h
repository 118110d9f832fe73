// AIAction_BasicCharge.h: what flies straight at its target and blows up there, such as the missiles that bosses summon.
#pragma once

#include "ai/combat/AIAction_Attack.h"

class AICurve;
class AIAction_Destructible;
class TimelineController;

/// It flies to where the target was as it set off. Once it is near, or has passed the target, its timeline shows the impact, and ends it by
/// the event "KillBrain".
class AIAction_BasicCharge : public AIAction_Attack
{
    REFLECTED_OBJECT(AIAction_BasicCharge)

public:
    float chargeUpTimeMin = 1.25f; ///< until it sets off, in seconds
    float chargeUpTimeMax = 1.25f;
    float speed = 1.5f; ///< at most, in metres per second
    float acceleration = 2;
    float explodeDistance = 1.5f;    ///< from the target, in metres
    float hitRadius = 2;             ///< of its explosion, without manualHitCheck
    bool simultaneousCharge = true;  ///< waits for Launch
    bool targetFeet = false;         ///< not where others aim at it
    std::string impactRange = "Hit"; ///< of its timeline, like the next one
    std::string destroyedRange = "Destroy";
    std::string sfxLaunch; ///< until it ends
    std::string sfxDestroyed;
    bool pauseInitialMovement = false; ///< only kept
    bool manualHitCheck = true;        ///< hurts its target and nobody else
    float overrideDamage = -1;         ///< below 0 as much as its weapon does

    /// Below 0 the delay is drawn.
    void Launch(float delay);
    /// Nothing changes below 0.
    void SetOverrideDamage(float damage);
    void SetChargeUpTimer();
    bool ReadyToLaunch() const { return chargeUpTimer <= 0; }
    /// Since the last call of Launch.
    bool Launched() const { return launched; }
    bool IsCharging() const { return isCharging; }
    /// At once, also if no action of the figure takes hits.
    void Die();

    void PostWeaponAdd() override;
    void PostCharacterSetup() override;
    void OnDeath() override { PlayEndSounds(); }
    int EvaluateWeight() override;
    void BrainAwakeUpdate() override;
    void HandleTimelineMessage(std::string_view range, const TimelineEvent& event) override;
    std::string ActionName() override { return "AIAction_BasicCharge"; }
    std::string ActionStatus() override;

protected:
    virtual void UpdateFacing();
    /// Puts the figure where its way has led it.
    virtual void UpdateTransform();

    TRANSIENT Vector3 vBasePosition; ///< on the straight line between the next two
    TRANSIENT Vector3 vStartPosition;
    TRANSIENT Vector3 vEndPosition;

private:
    /// In this frame.
    bool UpdateChargeUp();
    void SetOff();
    /// Or the place where the target was. A target that moves its head a little may be further away for a moment before.
    bool HasPassedTarget() const;
    void ExplodeMe();
    void HitTarget();
    void PlayEndSounds();

    AIAction_Destructible* destructible = nullptr; ///< null if it has none, as the next one
    Ref<TimelineController> tlc;
    Ref<Transform> myTarget;
    Vector3 vBaseDirectionToTarget;
    float chargeUpTimer = 0; ///< in seconds
    float currentSpeed = 0;
    float previousDistance = 0; ///< to the target, in metres
    float damage = 0;
    bool isCharging = false;
    bool launched = false;
    bool hasExploded = false;
    bool handledDeath = false; ///< its sounds
};

/// Shows itself beside the straight line, where the AICurve of its figure leads.
class AIAction_CurvedCharge final : public AIAction_BasicCharge
{
    REFLECTED_OBJECT(AIAction_CurvedCharge)

public:
    float curveOffset = 3; ///< where the curve's value is 1, in metres
    bool faceMoveDirection = true;

    /// Of the curve.
    void SetUpVector(Vector3 up);

    void PostCharacterSetup() override;
    std::string ActionName() override { return "AIAction_CurvedCharge"; }
    std::string ActionStatus() override;

protected:
    void UpdateTransform() override;

private:
    Ref<AICurve> aiCurve; ///< null if it has none
};
