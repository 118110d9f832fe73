/*
 * Rolls the wheels and scrolls the track pictures of each side by how the tank has moved since the
 * last frame. EachFrame gets the radius of the curve from the motion and turn of its own object,
 * and the speed from speedPositioner. It shares that speed out between the outer and the inner
 * side, and Roll applies it. WhenStarted has to store the previous positions and heading first, or
 * the first frame would measure from the origin.
 */
#include "ai/vehicles/TankWheelControls.h"

#include "core/Layers.h"
#include "core/ScalarMath.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/physics/Rigidbody.h"

void TankWheelControls::WhenStarted()
{
    for (const auto* wheels : {&leftWheels, &rightWheels})
        for (const TankWheelData& wheel : *wheels) {
            if (!wheel.rbWheel)
                continue;
            wheel.rbWheel->GetSceneObject().SetLayer(static_cast<int>(Layers::VehicleWheelsAndTracks));
            auto* body = wheel.rbWheel->GetSceneObject().GetComponent<Rigidbody>();
            // A kinematic body isn't moved by forces, so only the code places the wheel unless
            // dynamicWheels is set.
            if (body && !dynamicWheels)
                body->SetIsKinematic(true);
        }
    left = FindTrack(leftTrackGFX);
    right = FindTrack(rightTrackGFX);
    trackOffsetFromCentre = rightTrack ? Length(rightTrack->GetTransform().GetLocalPosition()) : 0;
    previousCentre = GetTransform().GetPosition();
    previousForward = GetTransform().GetForward();
    if (speedPositioner)
        vPreviousPosition = speedPositioner->GetPosition();
}

TankWheelControls::Side TankWheelControls::FindTrack(SceneObject* track)
{
    if (!track)
        return {};
    track->SetLayer(static_cast<int>(Layers::VehicleWheelsAndTracks));
    auto* renderer = track->GetComponent<Renderer>();
    return {.material = renderer ? renderer->GetOwnMaterial() : nullptr};
}

void TankWheelControls::EachFrame()
{
    constexpr float shortestFrame = 0.0001f, straight = 1e7f;
    // A skipped frame leaves the previous values alone, so its motion counts in the next one that
    // isn't skipped.
    if (!speedPositioner || Time::delta < shortestFrame)
        return;
    const Vector3 centre = GetTransform().GetPosition(), forward = GetTransform().GetForward();
    const float turn = SignedAngleBetween(Zub::Math::XZ(std::exchange(previousForward, forward)), Zub::Math::XZ(forward), Vector3::up);
    const float way = Zub::Math::MagnitudeXZ(centre - std::exchange(previousCentre, centre));
    // Arc length divided by the angle in radians: 0.1 m during a turn of 2 degrees gives about 2.9
    // m. Without a turn the radius would be infinite, so a very large one stands in.
    const float turnRadius = turn == 0 ? straight : std::min(way / std::abs(turn * DegreesToRadians), straight);

    const Vector3 position = speedPositioner->GetPosition();
    const Vector3 motion = position - std::exchange(vPreviousPosition, position);
    const float speed = Length(motion) / Time::delta * (Dot(motion, forward) < 0 ? -1.f : 1.f);
    // x is for the outer side, y for the inner one. On the spot the radius is 0 and the shares are
    // about 0.71 and -0.71, so the sides run against each other; straight ahead both are about
    // 0.71.
    const Vector2 shares = Normalize(Vector2{turnRadius + trackOffsetFromCentre, turnRadius - trackOffsetFromCentre});
    // A positive turn is to the right, which puts the left side outside going forward, but the
    // right side when reversing.
    const bool isLeftOuter = (turn >= 0) == (speed >= 0);
    Roll(leftWheels, left, speed * (isLeftOuter ? shares.x : shares.y));
    Roll(rightWheels, right, speed * (isLeftOuter ? shares.y : shares.x));
}

void TankWheelControls::Roll(std::span<const TankWheelData> wheels, Side& side, float speed) const
{
    for (const TankWheelData& data : wheels) {
        if (Transform* wheel = data.radius > 0 ? data.wheel.Get() : nullptr) {
            // The distance rolled divided by the radius is an angle in radians: 1 m/s for 1/60 s
            // on a 0.5 m wheel gives about 1.9 degrees.
            const float angle = Time::delta * speed / data.radius * RadiansToDegrees;
            // Normalised each time, or rounding errors would add up over many frames of
            // multiplying.
            wheel->SetLocalRotation(Normalize(wheel->GetLocalRotation() * Quaternion::AngleAxis(angle, Vector3::right)));
        }
        if (data.rbWheel)
            data.rbWheel->SetLocalRotation(Quaternion::identity);
    }
    if (!side.material)
        return;
    // Keeps only the fraction, so the offset doesn't grow and lose precision. In reverse it is
    // negative, as fmod keeps the sign.
    side.offset = std::fmod(side.offset + speed * scrollRate * 60 * Time::delta, 1.f);
    side.material->SetTextureOffset(std::string_view(textureName), {side.offset, 0});
}

#include "ai/vehicles/TankWheelControls.described.h"
