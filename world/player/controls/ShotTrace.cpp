/*
 * Keeps the traces of one shot in a list and draws them with coloured lines while they are shown.
 * Log fills the list and Render reads it. All traces share flightTime, so their crosses set out
 * together and start over together.
 */
#include "world/player/controls/ShotTrace.h"

#include "engine/Time.h"
#include "engine/graphics/Lines.h"
#include "world/player/PlayerController.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponController.h"

namespace
{

Global<std::vector<ShotTrace>> traces;
Global<float> flightTime = 0; ///< in seconds: a bullet flies for one, and rests for half of one

float GetBulletRadius()
{
    const PlayerController* player = PlayerController::GetActivePlayer();
    const WeaponController* weapon = player ? player->GetWeapon() : nullptr;
    const auto info = weapon ? weapon->GetProjectileInfo() : nullptr;
    // A radius of 0 counts as unknown, like a missing player, weapon or info. A negative one is
    // passed on, and Render then leaves out the flying cross.
    return info && info->raycastRadius != 0 ? info->raycastRadius : 0.02f;
}

void DrawCross(Vector3 middle, float radius)
{
    Lines::Draw(middle - Vector3{radius, 0, 0}, middle + Vector3{radius, 0, 0}, {1, 0, 0, 1});
    Lines::Draw(middle - Vector3{0, radius, 0}, middle + Vector3{0, radius, 0}, {0, 1, 0, 1});
    Lines::Draw(middle - Vector3{0, 0, radius}, middle + Vector3{0, 0, radius}, {0, 0, 1, 1});
}

} // namespace

void ShotTrace::Log(int blastIndex, const ShotTrace& trace)
{
    if (!*isShown)
        return;
    // Index 0 has to be logged first, or the new bullets join those of the shot before.
    if (blastIndex == 0)
        traces->clear();
    traces->push_back(trace);
}

void ShotTrace::Render()
{
    if (!*isShown)
        return;
    const float radius = GetBulletRadius();
    for (const ShotTrace& trace : *traces) {
        Lines::Draw(trace.posInitial, trace.posEnd, {0, 1, 0, 1});
        DrawCross(trace.hitPoint, 0.1f);
        Lines::Draw(trace.hitPoint, trace.hitPoint + trace.hitNormal * 0.1f, {1, 1, 0, 1});
        if (radius > 0)
            DrawCross(Lerp(trace.posInitial, trace.posEnd, *flightTime), radius);
    }
    *flightTime += Time::delta;
    if (*flightTime > 1.5f)
        flightTime = 0;
}
