// Projectile.h: the bullet that one sees.
#pragma once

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

    /// Null once the flight is over.
    const std::shared_ptr<ProjectileCore>& GetProjectileCore() const { return projectileCore; }

private:
    std::shared_ptr<ProjectileCore> projectileCore;
};
