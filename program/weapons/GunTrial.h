// GunTrial.h: lets one try the weapon on the stand.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;
class WeaponController;
class WeaponStand;

/// A click fires it at what the pointer shows, with both hands in turn if it is a pair. G throws a grenade there.
class GunTrial final : public Component
{
    REFLECTED_OBJECT(GunTrial)

public:
    Ref<WeaponStand> stand;
    Ref<Camera> view;
    Ref<SceneObject> walls; ///< with what takes marks

    void WhenStarted() override;
    void EachFrame() override;

    /// Its bullets are loaded.
    bool IsReady() const { return isReady; }
    void Fire(Vector3 target);
    void Throw(Vector3 target);

private:
    Task<> LoadBullets();
    Vector3 GetTarget() const;

    TRANSIENT bool isReady = false;
    TRANSIENT int shots = 0;
    TRANSIENT Ref<WeaponController> launcher; ///< of grenades
};
