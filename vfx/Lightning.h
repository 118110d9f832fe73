// Lightning.h: lightning that strikes again and again, each time elsewhere.
#pragma once

#include "engine/Component.h"

class ParticleSystem;

/// It strikes along the forward direction of its object, which turns a little before each strike.
class Lightning final : public Component
{
    REFLECTED_OBJECT(Lightning)

public:
    bool active = false;
    float timeToStrike = 1;     ///< seconds from one to the next
    float timeActive = 1;       ///< the flash shows until that many seconds before the next strike
    float range = 100;          ///< in metres. What is on the layer Default can be hit
    float randomRotation = 0;   ///< in degrees
    Ref<SceneObject> lightning; ///< the flash; only shown when something is hit
    Ref<Transform> target;      ///< is put where it strikes, and looks away from the surface
    Ref<ParticleSystem> ps;     ///< emits a particle there

    void WhenEnabled() override;
    void EachFrame() override;

private:
    void Strike();

    float timer = 0; ///< until the next strike
};
