// GyroManager.h: how the player holds the device, for views that tilt with it.
#pragma once

#include "core/Singletons.h"

namespace Zub
{

/// Several users share the gyroscope: it is on while any of them has enabled it.
class GyroManager : public MonoSingletonAuto<GyroManager>
{
    REFLECTED_OBJECT(GyroManager)

public:
    enum class ViewMode {
        Normal,
        Inverted ///< the device lies the other way round
    };

    static bool IsSupported();
    /// False if there is no gyroscope.
    bool Enable();
    void Disable();

    /// Also recentres.
    void SetViewMode(ViewMode mode);
    /// The next reading becomes the centre.
    void Recenter() { recenter = true; }

    /// How the device is turned in the world. Nothing while it is off, or has not measured anything yet.
    std::optional<Quaternion> RawAttitude();
    /// How far it is turned from the centre, tilted by no more than the limit in degrees. Without roll the view only changes its aim.
    std::optional<Quaternion> Attitude(float angleLimit, bool lockRoll);

private:
    int refCount = 0;
    ViewMode viewMode = ViewMode::Normal;
    bool recenter = true;
    Quaternion centeredRotation;
};

} // namespace Zub
