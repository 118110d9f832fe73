/*
 * Moves objects by sines of the time, or by random draws and timers. OceanMove and StarMotionSway
 * work out a fresh position or angle from what they began with, so that those don't drift.
 * PhysicsObject leaves the motion to its Rigidbody and steps in only after three idle seconds,
 * while RandomMeshFilter just swaps what is shown.
 */
#include "vfx/Motions.h"

#include "core/Collections.h"
#include "core/Rand.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/Rigidbody.h"

namespace
{

/// Any place in the ball of radius 1 is as likely as any other.
Vector3 DrawFromBall()
{
    // Draws from the cube around the ball and rejects its corners. About half of the draws pass,
    // so it takes two rounds on average.
    for (;;) {
        const auto draw = [] { return Rand::RandomFastFloat(-1, 1); };
        const Vector3 place{draw(), draw(), draw()};
        if (SquaredLength(place) <= 1)
            return place;
    }
}

} // namespace

void OceanMove::WhenStarted()
{
    worldPos = GetTransform().GetPosition();
}

void OceanMove::EachFrame()
{
    const auto [x, y, z] = worldPos;
    // The height depends on where it began: at most 5 m for an amplitude of 20, and none where x +
    // z is 0.
    const float height = amplitude * std::sin((x + z) * 0.02f) * 0.25f;
    // Brought into one turn as a double first, since a float would lose the fraction after long
    // play.
    const auto phase = float(std::fmod(speed * Time::time + 2 * std::numbers::pi / waveLength * z, 2 * std::numbers::pi));
    const float along = std::cos(phase) * height, up = std::sin(phase) * height;
    GetTransform().SetPosition({x, yOffset - 0.8f + amplitudeMul * up, z + along * 0.5f});
    // Unlike the position, this adds to the present rotation, a little in each frame.
    GetTransform().SetRotation(Quaternion::AngleAxis(-rotationMul * up, Vector3::right) * GetTransform().GetRotation());
}

void StarMotionSway::WhenStarted()
{
    const std::array flares{flare_1, flare_2, flare_3};
    for (std::size_t i = 0; i < flares.size(); ++i)
        if (auto* renderer = flares[i] ? flares[i]->GetSceneObject().GetComponent<Renderer>() : nullptr)
            materials[i] = renderer->GetOwnMaterial();
}

void StarMotionSway::EachFrameLate()
{
    time += Time::unscaledDelta;
    const std::array stars{starTrans_1, starTrans_2, starTrans_3};
    const std::array flares{flare_1, flare_2, flare_3};
    const std::array multipliers{1.f, flare_2_mul, flare_3_mul};
    const float yaw = std::cos(time * timeScaleY) * valueScaleY;
    for (std::size_t i = 0; i < stars.size(); ++i) {
        if (!stars[i])
            continue;
        stars[i]->SetLocalRotation(Quaternion::Euler(std::sin(time * timeScaleX) * valueScaleX, yaw, 0));
        if (!flares[i] || !materials[i])
            continue;
        // At a yaw of 12 the first flare has size 0.6 and brightness 0.4, the limit. While the yaw
        // is negative, the brightness is 0.
        const float size = yaw * 0.05f * multipliers[i], brightness = std::clamp(size, 0.f, 0.4f);
        flares[i]->SetLocalScale({size, size, 1});
        materials[i]->SetColor("_TintColor", {brightness * flareCol.r, brightness * flareCol.g, brightness * flareCol.b, 1});
    }
}

void PhysicsObject::WhenStarted()
{
    compRigidbody = GetSceneObject().GetComponent<Rigidbody>();
    startY = GetTransform().GetLocalPosition().y;
}

void PhysicsObject::EachFrame()
{
    if (!compRigidbody)
        return;
    // Compares squares, so idle means slower than about 0.32 m/s. Having fallen below -1 counts as
    // idle at any speed.
    const bool isIdle = SquaredLength(compRigidbody->GetVelocity()) < 0.1f || GetTransform().GetLocalPosition().y < -1;
    idleTime = isIdle ? idleTime + Time::delta : 0;
    if (idleTime >= 3)
        PutBack();
}

void PhysicsObject::PutBack()
{
    const Vector3 place = DrawFromBall() * 4.75f;
    // Only x and z are drawn; it starts again from its first height, within 4.75 of its parent's
    // origin.
    GetTransform().SetLocalPosition({place.x, startY, place.z});
    GetTransform().SetLocalRotation(Quaternion::Euler(DrawFromBall() * 180));
    // Otherwise it would go on with the motion it had before.
    compRigidbody->SetVelocity({});
    compRigidbody->SetAngularVelocity({});
    idleTime = 0;
}

void RandomMeshFilter::WhenEnabled()
{
    interval = Rand::RandomFastFloat(1, 3);
    left = 1;
}

void RandomMeshFilter::EachFrame()
{
    left -= Time::delta;
    if (left > 0)
        return;
    // Adding keeps the rhythm: at -0.02 with an interval of 2, the next change is due in 1.98
    // seconds.
    left += interval;
    auto* filter = GetSceneObject().GetComponent<MeshFilter>();
    if (filter && !Textmeshes.empty())
        filter->mesh = GetRandom(Textmeshes);
}

#include "vfx/Motions.described.h"
