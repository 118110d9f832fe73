/*
 * Turns a barrel at a speed that eases towards maxSpinSpeed while the time of the last shot runs,
 * and towards minSpinSpeed afterwards. DoShot sets that time, EachFrame uses it up, and
 * UpdateSpinnerActive changes the sounds when it starts or runs out.
 */
#include "world/weapons/looks/WeaponBarrelSpinner.h"

#include "engine/Time.h"
#include "engine/sound/Sound.h"
#include "flow/sessions/PauseManager.h"

void WeaponBarrelSpinner::DoShot(float bulletFireTime)
{
    shotDuration = bulletFireTime;
    UpdateSpinnerActive();
}

void WeaponBarrelSpinner::UpdateSpinnerActive()
{
    const bool active = shotDuration > 0;
    // Goes on only when the state changes, so that rapid shots don't start the loop again and
    // again.
    if (!spinBarrel || active == std::exchange(spinnerActive, active))
        return;
    if (active) {
        Sound::Play("Wpn/Barrel_Spin_LOOP", &GetSceneObject());
    } else {
        Sound::Stop("Wpn/Barrel_Spin_LOOP", &GetSceneObject());
        Sound::Play("Wpn/Barrel_Spin_RELEASE", &GetSceneObject());
    }
}

void WeaponBarrelSpinner::EachFrame()
{
    constexpr float shortest = 0.0001f; // in seconds

    if (!spinBarrel)
        return;
    if (forceFiringTime > 0)
        DoShot(forceFiringTime);
    const float step = Time::delta * timeScalar;
    // Returning here also holds shotDuration, so a pause doesn't use up the shot.
    if (step < shortest || PauseManager::GamePaused())
        return;
    UpdateSpinnerActive();
    currentSpinSpeed = SmoothDamp(currentSpinSpeed, spinnerActive ? maxSpinSpeed : minSpinSpeed, spinAcc,
                                  spinnerActive ? accelerationTime : decelerationTime, step);
    spinBarrel->SetLocalRotation(spinBarrel->GetLocalRotation() * Quaternion::Euler(vRotationAxis * (currentSpinSpeed * step)));
    // Counted down after the turn, so even a shot shorter than this step drives the barrel for one
    // frame.
    if (shotDuration > 0)
        shotDuration -= step;
}

void WeaponBarrelSpinner::WhenDisabled()
{
    // Ends the loop without the release sound. The speed and its rate are cleared too, so the
    // barrel starts from rest next time.
    if (std::exchange(spinnerActive, false))
        Sound::Stop("Wpn/Barrel_Spin_LOOP", &GetSceneObject());
    shotDuration = currentSpinSpeed = spinAcc = 0;
}

#include "world/weapons/looks/WeaponBarrelSpinner.described.h"
