/*
 * Turns a list of transforms by new random angles in each frame, scaled by a strength that ramps
 * up towards 1 and back to 0. PulseShake sets this going for a time, CurveShake until a frame
 * passes without a call. EachFrameLate moves the strength and, once it has faded, has DisableShake
 * set the transforms straight.
 */
#include "world/player/cameras/CameraShake.h"

#include "core/Rand.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "flow/sessions/PauseManager.h"

namespace
{

struct Preset {
    std::string_view name;
    float degrees;
    float seconds;
};
/// In the order of CameraShake::PRESETS.
constexpr Preset presets[] = {{"EXPLOSION_LARGE", 5, 0.5f}, {"EXPLOSION_MEDIUM", 5, 0.25f}, {"HIT", 1, 0.25f}};

} // namespace

void CameraShake::PulseShake(float amount, float duration, float rampDown, float rampUp)
{
    shakeAmountDegrees = amount;
    shakeTime = duration;
    if (rampUp > 0)
        rampScaleRateUp = rampUp;
    if (rampDown > 0)
        rampScaleRateDown = rampDown;
    shakeActive = impulseActive = true;
}

void CameraShake::ApplyPresetExplosion(PRESETS preset)
{
    if (const auto index = static_cast<std::size_t>(preset); index < std::size(presets))
        PulseShake(presets[index].degrees, presets[index].seconds, 0.4f, 1);
}

void CameraShake::ApplyPresetExplosion(std::string_view presetName)
{
    // The position in the table becomes the enum's value, so both must have the same order. An
    // unknown name gives 3, which the other overload ignores.
    ApplyPresetExplosion(static_cast<PRESETS>(std::ranges::find(presets, presetName, &Preset::name) - presets));
}

void CameraShake::CurveShake(float amount)
{
    if (impulseActive)
        return;
    shakeAmountDegrees = amount;
    // With rates of 1 the strength reaches its target within a frame, so the caller's amount alone
    // shapes the shake.
    rampScaleRateUp = rampScaleRateDown = rampScaleTarget = 1;
    shakeActive = hasCurve = true;
}

void CameraShake::DisableShake()
{
    if (shakeActive)
        for (const CamShaker& shaker : shakers)
            if (shaker.transform)
                shaker.transform->SetLocalRotation(Quaternion::identity);
    rampScale = rampScaleTarget = 0;
    shakeActive = impulseActive = hasCurve = false;
}

void CameraShake::EachFrameLate()
{
    if (!shakeActive || PauseManager::GamePaused())
        return;
    if (impulseActive) {
        shakeTime -= Time::delta;
        impulseActive = shakeTime > 0;
        rampScaleTarget = impulseActive;
    } else if (!std::exchange(hasCurve, false)) {
        // CurveShake wasn't called since the last frame, so the shake fades.
        rampScaleTarget = 0;
    }

    const float rate = rampScale < rampScaleTarget ? rampScaleRateUp : rampScaleRateDown;
    // Makes the ramp independent of the frame rate. At a rate of 0.4, a 60th of a second covers
    // 0.4 of the way and a 30th covers 1 - 0.6 * 0.6 = 0.64, as much as two shorter frames.
    rampScale = Lerp(rampScale, rampScaleTarget, 1 - std::pow(1 - std::min(rate, 1.f), Time::delta * 60));
    // At rates below 1 the strength only approaches 0, so the end needs a threshold.
    constexpr float leastVisible = 0.001f;
    if (rampScaleTarget == 0 && rampScale < leastVisible)
        return DisableShake();

    const auto draw = [this] { return Rand::RandomFastFloat(-shakeAmountDegrees, shakeAmountDegrees); };
    const Vector3 angles{draw(), draw(), draw()};
    for (const CamShaker& shaker : shakers)
        if (shaker.transform)
            shaker.transform->SetLocalRotation(
                Slerp(Quaternion::identity, Quaternion::Euler(Scale(angles, shaker.axisScale)), shaker.scale * rampScale));
}

#include "world/player/cameras/CameraShake.described.h"
