// ProjectileCoreLobbed.h: what is thrown, and explodes when its fuse has burned down.
//
//     core.InitLobbedProjectile(body, {.splashDamage = 80, .splashRadius = 5});
#pragma once

#include "world/weapons/ProjectileCore.h"

class Rigidbody;

/// Physics moves it, so it hits nobody on its way unless it is asked to.
class ProjectileCoreLobbed final : public ProjectileCore
{
public:
    static constexpr float defaultFuseTimer = 3; ///< in seconds

    struct Charge {
        float splashDamage = 0; ///< in full, not as a share
        float splashRadius = 0; ///< in metres
        float fuse = 0;         ///< in seconds; the usual time for 0
        std::string explodeVFX; ///< on the ground, in addition to its own effect. May be empty
    };
    /// Once it was fired. The body may be null: then it stays where it is.
    void InitLobbedProjectile(Rigidbody* body, Charge newCharge);

    float explodeRadius = -1;   ///< in metres: it explodes as near to targetPos as this, unless it's 0 or less
    bool doRaycastHits = false; ///< also flies and hits as a bullet does

    /// Only once.
    void Explode(Vector3 point);

    void PreUpdate(float seconds) override;
    void Process(std::vector<RCHit>* hits, const HitDelegate& handler) override;
    void PostUpdate(const std::vector<RCHit>* hits) override;
    bool MovesItself() const override;

private:
    void WhenLaunched() override;
    void DealDamage(HitInfo& hit, Vector3 point) const;

    Ref<Rigidbody> rb;
    Charge charge;
    float fuseTimer = defaultFuseTimer;
    bool hasExploded = false;
};
