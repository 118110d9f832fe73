// GunTrial.h: lets one try the weapon on the stand.
#pragma once

#include "engine/Math.h"
#include "timeline/TimelineEventHandlers.h"

class Camera;
class EjectedRounds;
class WeaponController;
class WeaponStand;

/// An empty case leaves the weapon at each event of a timeline.
class CaseAtEvent final : public TimelineEventGameBase
{
    REFLECTED_OBJECT(CaseAtEvent)

public:
    Ref<EjectedRounds> port;

    void FireEvent(const TimelineEventCallbackData& data) override;
};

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
    /// As the hands of its carrier would.
    void MoveParts();

    TRANSIENT bool isReady = false;
    TRANSIENT int shots = 0;
    TRANSIENT Ref<WeaponController> fired;    ///< null once its parts are at rest
    TRANSIENT float sinceShot = 0;            ///< in seconds
    TRANSIENT Ref<WeaponController> launcher; ///< of grenades
};
