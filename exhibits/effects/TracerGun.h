// TracerGun.h: shoots bright shots where the player clicks.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class ParticleSystem;
struct CastHit;

/// Beside a camera.
class TracerGun final : public Component
{
    REFLECTED_OBJECT(TracerGun)

public:
    float speed = 60;            ///< in metres a second
    Ref<ParticleSystem> tracers; ///< begin where it stands
    Ref<SceneObject> splinters;  ///< a template that flies where one hits

    void EachFrame() override;
    void Shoot(const Ray& line);

private:
    Task<> Arrive(CastHit hit, float seconds);
};
