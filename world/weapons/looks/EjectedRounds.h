// EjectedRounds.h: the cases that fly out of a weapon.
#pragma once

#include <vector>

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

/// Stands where they leave it. Events of a timeline or a clip call spawnShell for each case.
class EjectedRounds final : public Component
{
    REFLECTED_OBJECT(EjectedRounds)

public:
    static constexpr int frameOrder = MissionOrder::weapons;

    Ref<SceneObject> shellObject; ///< the template of a case. Without it none flies
    // Seen from the weapon, in metres and degrees per second. Each case gets up to the dispersion on top.
    Vector3 directionVector{0.75f, 0.75f, 0.5f};
    Vector3 rotationVector{10, 100, 0};
    Vector3 dirDispertion{0.5f, 0.5f, 0.25f}; ///< files spell it so
    Vector3 rotDispertion{40, 200, 10};
    int numberOfShells = 1;    ///< that fly at once: one more takes the oldest case back
    float lifetime = 2;        ///< in seconds
    Vector3 gravity{0, -4, 0}; ///< in metres per second squared

    CALLABLE void spawnShell();

    void EachFrame() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    struct Case {
        Ref<SceneObject> shellModel; ///< null once it is gone
        float age = 0;
        Vector3 direction; ///< in metres per second, in the world
        Vector3 rotation;
    };

    Vector3 Vary(Vector3 dispersion);

    std::vector<Case> cases;
    std::size_t shellIndex = 0;
    std::size_t randIndex = 0;
    Vector3 weaponPosition;
    Vector3 weaponVelocity; ///< in metres per second: cases keep it
};
