// LineBeams.h: components that shape the line of the LineRenderer beside them.
#pragma once

#include "engine/AnimationCurve.h"
#include "engine/Component.h"
#include "engine/graphics/Band.h"

class LineRenderer;

/// A beam along the x axis of its object: straight, or two waves that run around each other and end in its ends.
class LineWave final : public Component
{
    REFLECTED_OBJECT(LineWave)

public:
    Ref<Transform> targetOptional; ///< where it ends: then its length follows, and the object turns
    std::int32_t size = 300;       ///< the number of points, at least 2
    float lengh = 10;              ///< in metres. Files spell it so
    bool straight = true;

    // The first wave turns so many times in each metre, and is so wide in metres.
    float freq = 2.5f;
    float amp = 1;
    // The second one is slower and narrower on short beams.
    float freq2 = 2.5f; ///< where it begins
    float amp2 = 1;

    float walkManual = 0; ///< how far the first wave has gone, in radians
    float walkAuto = 0;   ///< and how far both go by themselves in a second
    float timeScalar = 1;

    void WhenCreated() override;
    void EachFrameLate() override;

private:
    Ref<LineRenderer> lrComp;
    double walkShift = 0; ///< a float would stutter after some time
};

/// The trail of a rocket: once it has hit, it widens and fades.
class RPG_Line final : public Component
{
    REFLECTED_OBJECT(RPG_Line)

public:
    float traceWidth = 0.3f; ///< in metres
    Ref<Transform> targetOptional;
    float altRotation = 0; ///< about the beam, in degrees; only with a target
    bool hit = false;
    AnimationCurve curve = AnimationCurve::Linear(0, 0, 1, 1); ///< how wide it is, from the hit to its end
    float life = 0;                                            ///< after the hit, in seconds at 60 frames a second
    BandTexture textureMode = BandTexture::Stretch;
    std::int32_t size = 300; ///< the number of points, at least 2
    float lengh = 10;
    float freq = 2.5f;
    float freq2 = 2.5f;
    float amp = 1;

    void WhenCreated() override;
    void WhenEnabled() override;
    void EachFrame() override;

private:
    Ref<LineRenderer> lrComp;
    float lifelengh = 0; ///< what is left of its life, in frames
};

/// A line through other objects.
class LineRendererSpawnVertPos final : public Component
{
    REFLECTED_OBJECT(LineRendererSpawnVertPos)

public:
    std::vector<Ref<Transform>> localLinePostions; ///< files spell it so

    void EachFrame() override;
};
