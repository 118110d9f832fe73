// AIAction_SuicideBomber.h: figures that carry a bomb to where they are sent.
#pragma once

#include "ai/movement/AIAction_SeekCover.h"

class AIAction_Messaging;
class TimelineController;

/// It goes off where its way ends, when it is hit, or, if the player has luck, on the way there. Who carries it dies by that, and takes all
/// other hits through it.
///
/// A test shot finds the same victims as the real one, and leaves the bomb as it was.
class AIAction_SuicideBomber : public AIAction_SeekCover
{
    REFLECTED_OBJECT(AIAction_SuicideBomber)

public:
    float splashRadius = 0; ///< in metres; without radius or damage nothing explodes
    float splashDamage = 0;
    bool canExplodeEarly = true;   ///< if the player's buffs say so
    bool alwaysExplode = false;    ///< by any hit, not only by one on the bomb itself
    bool manualExplode = false;    ///< by none at all
    bool explodeAtLocation = true; ///< where its way ends
    bool autorespawn = false;      ///< only kept, like the next one
    bool isBoomer = false;

    std::string explodeEffect = "SuicideBomb";
    bool useSpinePos = true;           ///< where that shows, not at its feet
    std::string explodeRange;          ///< of its timeline, in place of the effect
    std::string defaultRange = "Idle"; ///< of its timeline, from the beginning
    bool removeOnDeath = false;        ///< no body remains

    /// The hit, which may be null, tells who has brought it about.
    void ExplodeSelf(const HitInfo* hit);
    /// With setTriggered the bomb is used up, for this test or for good.
    bool WillTriggerSuicideExplosion(HitInfo& hit, bool setTriggered);
    /// A forced one is real, even if the hit was a test.
    virtual void DoSplashDamage(HitInfo& hit, bool forceHit);

    void InitialiseAction() override;
    void LateInit() override;
    void OnRemove() override;
    void OnDeath() override { earlyExplodeTimer = 0; }
    int EvaluateWeight() override;
    bool ActionProcessHit(HitInfo& hit) override;
    void ReceiveCrossActionMessage(std::string_view message, AIAction& source) override;
    void HandleLocationReached() override;
    std::string ActionName() override { return "AIAction_SuicideBomber"; }

protected:
    virtual void DoSuicideExplodeEffect();
    /// Whether hits can set it off now.
    virtual bool IsArmed() const { return !manualExplode; }
    void Rearm() { bombTriggered = false; }
    /// From now on it is the bomb that hits, and nobody survives it.
    void MakeExplosion(HitInfo& hit) const;
    /// To its hit action, of whatever kind.
    void HandOver(HitInfo& hit, bool explodes) const;
    TimelineController* GetTimeline() const { return tlc; }

private:
    /// At the target of its move-to action.
    void Arrive();
    /// Beside the bomber, always on the same side of him.
    Vector3 GetSplashCentre() const;

    bool bombTriggered = false;
    int testedShell = -1;        ///< the last test that has set it off
    float earlyExplodeTimer = 0; ///< until then, in seconds; 0 if it doesn't
    Ref<TimelineController> tlc; ///< null if it has none
    Vector3 splashDamageFixedOffset;
};

/// Its body is gone a moment after the explosion.
class AIAction_ZombieSuicideBoomer final : public AIAction_SuicideBomber
{
    REFLECTED_OBJECT(AIAction_ZombieSuicideBoomer)

public:
    bool explodeZeroHealth = false; ///< only the hit that kills it sets it off
    bool usePainfulDeath = false;   ///< only kept, like the next one
    float painfulDeathChance = -1;

    /// Whether the hit is dealt with, which it is.
    bool Boom(HitInfo& hit, bool delayedExplosion);

    void PostCharacterSetup() override;
    void BrainUpdate() override;
    bool ActionProcessHit(HitInfo& hit) override;
    std::string ActionName() override { return "AIAction_ZombieSuicideBoomer"; }

private:
    AIAction_Messaging* messaging = nullptr; ///< null if it has none
    float hideBodyDelay = -1;                ///< in seconds; below 0 it stays visible
};
