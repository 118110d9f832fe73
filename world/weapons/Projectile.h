// Projectile.h: the bullet that one sees.
#pragma once

#include <memory>

#include "core/ObjectPool.h"
#include "flow/sessions/MissionOrder.h"

class ProjectileCore;

/// Shows where its core is. It stays for a while when the core's flight is over, as its trail fades.
class Projectile final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(Projectile)

public:
    static constexpr int frameOrder = MissionOrder::shots;

    float afterlifeTime = 0; ///< in seconds

    void SetProjectileCore(std::shared_ptr<ProjectileCore> core) { projectileCore = std::move(core); }
    /// Null once the flight is over.
    const std::shared_ptr<ProjectileCore>& GetProjectileCore() const { return projectileCore; }
    /// How long it still stays, in seconds.
    void SetAfterlifeTimer(float seconds) { afterlifeTimer = seconds; }
    /// In metres per second; 0 once the flight is over.
    float ProjectileVelocity() const;
    void UpdateTransform();
    void SetVisibility(bool isVisible);

    void EachFrame() override;
    void PoolObject_Start() override;
    void PoolObject_OnDestroy() override;
    void WhenCreated() override { PoolObject_Start(); }
    void WhenDestroyed() override { PoolObject_OnDestroy(); }

private:
    void LetGo() override { projectileCore = nullptr; }

    std::shared_ptr<ProjectileCore> projectileCore;
    float afterlifeTimer = 0;
    bool visible = true;
};
