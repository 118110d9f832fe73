// AIAction_Hit.h: turns hits into damage, and the last one into a death.
#pragma once

#include "ai/brain/AIAction.h"
#include "engine/Map.h"
#include "engine/Math.h"

class Shell;
class TimelineController;
class WeaponController;
struct ProjectileInfo;

/// A test hit only learns what damage it would do. It leaves no trace, here and in whatever derives from this.
class AIAction_Hit : public AIAction
{
    REFLECTED_OBJECT(AIAction_Hit)

public:
    /// Effects of a shot that a figure can have otherwise.
    enum class hitVFXType : std::int32_t { BloodFront = 0, BloodSquirt = 1, BloodDecal = 2, BloodPuddle = 3, Blood = 4, NoBlood = 5 };

    float headshotMultiplier = 1;  ///< of their damage
    std::string buffTypes;         ///< what else changes damage, as "AlienDamage.RobotDamage"; the mission's theme tells if it's empty
    std::string vfx;               ///< the projectile whose blood shows in place of the shot's own
    bool allowHeadRemoval = false; ///< by a head shot that kills
    bool isBoomer = false;         ///< its bomb hands it all its hits

    std::string deathSound = "NSV/NME_Die";
    std::string timelineDeath;            ///< a range of the figure's timeline, in place of its clips
    float deathEffectExplosionDelay = -1; ///< in seconds; below 0 as long as for all figures
    bool reparentOnDeath = true;          ///< leaves the vehicle that carries it

    bool allowRagdoll = true;
    bool doRDCrouchCheck = true; ///< those who crouch fall otherwise
    bool fallForward = false;
    bool ragdollExitHeli = false; ///< falls out of what it looks out of
    float scaleForce = 1;         ///< of bullets
    float blastMult = 2;          ///< the same for two weapons at once
    float flyUpBoost = 2000;      ///< of explosions

    void InitialiseAction() override;
    void LateInit() override;
    void OnRemove() override;
    int EvaluateWeight() override;
    std::string ActionStatus() override;
    bool ActionProcessHit(HitInfo& hit) final;
    /// Each kind does so in its own way.
    virtual void TakeHit(HitInfo& hit);
    /// The hit has set off what it carries. However it takes others, it doesn't survive this one.
    void BlowUp(HitInfo& hit);
    /// Whether a clip or effect shows the death, now or soon. If not, the ragdoll does.
    bool DoDeathAnimAndVFX(HitInfo* hit);
    /// A scale of 0 or less counts as none.
    virtual void DoRagdoll(HitInfo& hit, float forceScale);
    /// As DoRagdoll, when the clip of the death asks for it. Nothing happens if it has fallen already.
    void DoRagdoll_DAC(HitInfo& hit, float forceScale);

protected:
    /// Changes the hit's damage.
    virtual void ApplyBuffs(HitInfo& hit);
    /// Whether the player's shots can make it lose health for some time.
    virtual bool CanBleed() const { return true; }
    /// Those that the player's perk keeps from hurting his own side.
    static void SpareFriend(HitInfo& hit);

    TRANSIENT std::vector<std::string> buffTypesList; ///< those of buffTypes, or of the mission
    TRANSIENT std::string deathTypeOverride;          ///< what has killed it, for the table of deaths; empty if the shot tells

private:
    /// What the player's shot does in the seconds after it.
    struct Bleeding {
        std::shared_ptr<Shell> shell; ///< null while there is none
        std::shared_ptr<HitInfo> hit; ///< of each tick
        Vector3 offset;               ///< of the wound, from the brain
        float remaining = 0;          ///< damage that is still to come
        float timer = 0;              ///< in seconds since the last tick
    };

    void ApplyThemeBuff(HitInfo& hit, std::string_view name) const;
    void LoseHealth(HitInfo& hit);
    void Die(HitInfo& hit);
    void Survive(const HitInfo& hit);
    void HintAtBetterWeapon(const HitInfo& hit);
    /// That of the shot, unless this figure has another one. Empty if the shot has none.
    const std::string& GetVFX(const std::string& baseVFX, hitVFXType type) const;
    void DoImpactVFX_Hit(const ProjectileInfo* projectile, const HitInfo& hit);
    void DoImpactVFX_Death(const ProjectileInfo* projectile, HitInfo& hit);
    void CheckForTimedHit(const HitInfo& hit);
    void UpdateTimedHit();
    void ReleaseTimedHit();

    Map<hitVFXType, std::string> vfxOverrides;
    Ref<TimelineController> tlc;      ///< null without timelineDeath
    Ref<WeaponController> lastWeapon; ///< that has hit it
    int deathIndex = -1;              ///< in the table of deaths
    float deathFXDelayTimer = 0;      ///< in seconds, until the death is shown
    std::shared_ptr<HitInfo> hitBy;   ///< the killing one meanwhile
    Bleeding bleeding;
};
