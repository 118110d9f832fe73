/*
 * Computes the points of a line in each frame. The two beams work in the space of their object:
 * PointAt turns its x axis to the target and measures the length, Resize makes room, and then x
 * runs along the beam while y and z carry the waves. LineRendererSpawnVertPos instead takes the
 * places of other objects as they are.
 */
#include "vfx/LineBeams.h"

#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/graphics/LineRenderer.h"

namespace
{

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

LineRenderer* FindLocalLine(const Component& beam)
{
    auto* line = beam.GetSceneObject().GetComponent<LineRenderer>();
    if (line)
        line->pointsInWorld = false;
    return line;
}

/// The object's x axis then leads to the target.
float PointAt(Transform& transform, const Transform& target, float turnAboutBeam)
{
    transform.LookAt(target.GetPosition());
    // LookAt aims the z axis; the -90 degrees about y bring the x axis there instead.
    transform.SetLocalRotation(transform.GetLocalRotation() * Quaternion::Euler(turnAboutBeam, -90, 0));
    return Distance(transform.GetPosition(), target.GetPosition());
}

/// Both ends of a line are there, whatever its author says.
void Resize(LineRenderer& line, std::int32_t& size)
{
    // Written back to the component, so the divisions by count - 1 can't be by zero.
    size = std::max(size, 2);
    line.points.resize(size);
}

} // namespace

void LineWave::WhenCreated()
{
    lrComp = FindLocalLine(*this);
}

void LineWave::EachFrameLate()
{
    if (!lrComp)
        return;
    if (targetOptional)
        lengh = PointAt(GetTransform(), *targetOptional, 0);
    Resize(*lrComp, size);
    const auto count = float(size);
    if (straight) {
        // Three points on a beam of 10 m lie at 0, 5 and 10.
        for (std::int32_t i = 0; i < size; ++i)
            lrComp->points[i] = {lengh / (count - 1) * float(i), 0, 0};
        return;
    }
    // On a beam of 3 m the second wave has a tenth of amp2, from 30 m on all of it.
    const float slowAmplitude = std::clamp(lengh / 30, 0.05f, 1.f) * amp2;
    for (std::int32_t i = 0; i < size; ++i) {
        // Each point takes its share, so a whole pass over the line moves the waves by walkAuto
        // times the frame's scaled time.
        walkShift -= Time::delta * timeScalar * (walkAuto / count);
        // At freq 2.5 and 10 m there are 25 turns, so 300 points give 12 to each.
        const float angle = float(walkShift) - walkManual + fullTurn / count * float(i) * freq * lengh;
        const float slowAngle = float(walkShift) * 0.4f + (freq2 + float(i)) * 0.1f;
        const float fromMiddle = (float(i) - count / 2) / (count / 2);
        // A parabola: 0 at the first point, where the wave must start on the axis, and 1 in the
        // middle.
        const float width = 1 - fromMiddle * fromMiddle;
        lrComp->points[i] = {lengh / count * float(i), width * (slowAmplitude * std::sin(slowAngle) + amp * std::sin(angle)),
                             width * (slowAmplitude * std::cos(slowAngle) + amp * std::cos(angle))};
    }
}

void RPG_Line::WhenCreated()
{
    lrComp = FindLocalLine(*this);
    if (lrComp)
        lrComp->textureMode = textureMode;
}

void RPG_Line::WhenEnabled()
{
    // Starts afresh whenever it is enabled, so the same object can serve for another shot.
    hit = false;
    lifelengh = life * 60;
}

void RPG_Line::EachFrame()
{
    if (!lrComp)
        return;
    lrComp->startWidth = lrComp->endWidth = traceWidth;
    if (targetOptional)
        lengh = PointAt(GetTransform(), *targetOptional, altRotation);
    // 1 until the hit, then down to 0: with life 0.5 there are 30 frames, and after 15 of them it
    // is 0.5.
    const float left = life > 0 ? lifelengh / (life * 60) : 0;
    if (hit)
        lifelengh = std::max(lifelengh - 1, 0.f);
    lrComp->colors = {.alphaKeys = {{0, 0}, {left * 0.5f, 0.5f}, {left, 1}}, .colorKeys = {{Color::white, 0}, {{0.5f, 0.5f, 0.5f, 1}, 1}}};
    Resize(*lrComp, size);
    if (lifelengh <= 0)
        return;
    const auto count = float(size);
    // With the default curve this is 0 before the hit, which keeps the trail straight. Halfway
    // through its life, 10 m at amp 1 give 5.
    const float spread = curve.Evaluate(1 - left) * lengh * amp;
    for (std::int32_t i = 0; i < size; ++i) {
        const float angle = fullTurn / count * float(i) * freq, slowAngle = (freq2 + float(i)) * 0.1f;
        const float width = spread * (1 - std::abs(float(i) - count / 2) / (count / 2));
        lrComp->points[i] = {lengh / (count - 1) * float(i), std::sin(slowAngle) * width * std::sin(angle),
                             std::cos(slowAngle) * width * std::cos(angle)};
    }
}

void LineRendererSpawnVertPos::EachFrame()
{
    auto* line = GetSceneObject().GetComponent<LineRenderer>();
    if (!line || localLinePostions.empty())
        return;
    line->points.clear();
    // An empty entry is skipped, and the line joins its neighbours directly.
    for (const Transform* place : localLinePostions)
        if (place)
            line->points.push_back(place->GetPosition());
}

#include "vfx/LineBeams.described.h"
