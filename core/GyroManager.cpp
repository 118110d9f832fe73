/*
 * Counts the users of the gyroscope and turns its readings into rotations from a centre.
 * Recentering only sets a flag; the next usable reading in RawAttitude becomes the centre, and
 * Attitude builds on that reading. Each Enable that returned true needs one Disable, and a failed
 * one needs none, or it would take away another user's count.
 */
#include "core/GyroManager.h"

#include "engine/input/Input.h"

namespace Zub
{

bool GyroManager::IsSupported()
{
    return Input::gyroscope->supported;
}

bool GyroManager::Enable()
{
    if (!IsSupported())
        return false;
    ++refCount;
    Input::gyroscope->enabled = true;
    return true;
}

void GyroManager::Disable()
{
    refCount = std::max(refCount - 1, 0);
    if (refCount == 0)
        Input::gyroscope->enabled = false;
}

void GyroManager::SetViewMode(ViewMode mode)
{
    viewMode = mode;
    Recenter();
}

std::optional<Quaternion> GyroManager::RawAttitude()
{
    Quaternion attitude = Input::gyroscope->attitude;
    // While a centre is still to be taken, an identity reading counts as not measured yet.
    // Afterwards it is an attitude like any other.
    if (refCount == 0 || (recenter && attitude == Quaternion::identity))
        return std::nullopt;
    if (viewMode == ViewMode::Inverted)
        attitude = {attitude.x, attitude.y, -attitude.z, -attitude.w};
    // This follows the inversion, so that the centre and later readings are in the same form.
    if (std::exchange(recenter, false))
        centeredRotation = attitude;
    return attitude;
}

std::optional<Quaternion> GyroManager::Attitude(float angleLimit, bool lockRoll)
{
    const std::optional<Quaternion> raw = RawAttitude();
    if (!raw)
        return std::nullopt;
    Quaternion attitude = Inverse(centeredRotation) * *raw;
    const float angle = AngleBetween(Vector3::forward, attitude * Vector3::forward);
    // With a tilt of 40 degrees and a limit of 10, a quarter of the whole turn remains. The tilt
    // is that of the forward axis, so roll does not count towards it.
    if (angle > angleLimit)
        attitude = Slerp(Quaternion::identity, attitude, angleLimit / angle);
    if (lockRoll)
        attitude = Quaternion::FromTo(Vector3::forward, attitude * Vector3::forward);
    return attitude;
}

} // namespace Zub

#include "core/GyroManager.described.h"
