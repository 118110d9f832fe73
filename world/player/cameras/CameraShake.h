// CameraShake.h: rocks a camera when something explodes nearby, when the player is hit, and in cutscenes.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"
#include "flow/sessions/MissionOrder.h"

/// Lies on what the camera's CameraTransform names, and turns things below that: those must have no other rotation of their own.
class CameraShake final : public Component
{
    REFLECTED_OBJECT(CameraShake)

public:
    static constexpr int frameOrder = MissionOrder::shakes;

    enum class PRESETS : std::int32_t { EXPLOSION_LARGE = 0, EXPLOSION_MEDIUM = 1, HIT = 2 };

    struct CamShaker {
        REFLECTED(CamShaker)

        Ref<Transform> transform;
        float scale = 1;               ///< its share of the strength
        Vector3 axisScale = {1, 1, 0}; ///< the shares of pitch, yaw and roll
    };

    std::vector<CamShaker> shakers;
    float shakeAmountDegrees = 1; ///< how far it turns at most, about each axis
    /// How much of the way to the next strength is done in a 60th of a second.
    float rampScaleRateUp = 0.4f;
    float rampScaleRateDown = 0.1f;

    /// In degrees and seconds. The rates stay as they were unless these are above 0.
    void PulseShake(float amount, float duration, float rampDown, float rampUp);
    void ApplyPresetExplosion(PRESETS preset);
    /// Nothing for other names.
    void ApplyPresetExplosion(std::string_view presetName);
    /// Lasts as long as it's called in each frame. A pulse goes first.
    void CurveShake(float amount);
    void DisableShake();

    void EachFrameLate() override;

private:
    float shakeTime = 0; ///< what is left of a pulse, in seconds
    float rampScale = 0; ///< the strength, from 0 to 1
    float rampScaleTarget = 0;
    bool shakeActive = false;
    bool impulseActive = false;
    bool hasCurve = false; ///< CurveShake was called since the last frame
};
