// Tracer.h: the streak of light that a bullet draws through the air.
#pragma once

#include <vector>

#include "core/ObjectPool.h"
#include "flow/sessions/MissionOrder.h"

class Material;

/// It flies more slowly than its bullet, so that one sees it, and only as far as that.
class Tracer final : public Component, public IPoolRecycleable
{
    REFLECTED_OBJECT(Tracer)

public:
    static constexpr int frameOrder = MissionOrder::shots;

    Ref<Material> material; ///< all tracers have that of the last one made. Null leaves it
    // Along the streak, from its head to its tail, at least one of each. A single colour fades towards the tail.
    std::vector<Color> colors{Color::white};
    std::vector<float> widths{0.05f}; ///< in metres
    float lifeTime = 0.15f;           ///< in seconds: the tail looks as a streak does at that age

    /// The speed is the bullet's, in metres per second.
    void SetPosSpeed(Vector3 position, Vector3 newDirection, float bulletSpeed, float newHitDistance);

    void WhenCreated() override;
    void EachFrame() override;
    void PoolObject_Start() override;

private:
    void Show() const;

    Vector3 posStart;
    Vector3 direction;
    float speed = 0;
    float distance = 0; ///< that it has flown, in metres
    float hitDistance = 0;
};
