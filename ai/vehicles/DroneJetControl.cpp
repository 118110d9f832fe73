/*
 * Tilts targetTransform by how fast the drone moves over the ground. WhenStarted stores a first
 * position; from then on EachFrameLate has MeasureVelocity turn the change of position into a
 * velocity, splits that into a part ahead and a part aside, and eases up to three angles towards
 * what these ask for. The angles are then written together as one local rotation. With useSpring
 * the positions are those of moveSpring, otherwise those of the source.
 */
#include "ai/vehicles/DroneJetControl.h"

#include "core/ScalarMath.h"
#include "core/SmoothDamp.h"
#include "engine/Time.h"
#include "engine/input/Input.h"
#include "flow/sessions/PauseManager.h"

namespace
{

/// From -1 at the highest speed to the right, to 1 to the left.
float GetLean(float speed, float highest)
{
    // Half the highest speed to the right gives -0.5, so a bank of -22.5 degrees for a
    // maxBankAngle of 45. A highest of 0 gives no lean instead of a division by zero.
    return highest > 0 ? std::clamp(-speed / highest, -1.f, 1.f) : 0;
}

} // namespace

void DroneJetControl::Angle::Approach(float target, float seconds)
{
    current = SmoothDampAngle(current, target, velocity, seconds, Time::delta);
}

void DroneJetControl::SetTransformSource(Transform& source)
{
    sourceOfVelocity = &source;
    // Without the spring, the distance from the old source to the new one would otherwise count as
    // velocity in the next frame.
    if (!useSpring)
        vPreviousPos = source.GetPosition();
}

void DroneJetControl::WhenStarted()
{
    if (!sourceOfVelocity)
        sourceOfVelocity = &GetTransform();
    moveSpring.InitialiseSpringPosition(GetTransform().GetPosition());
    vPreviousPos = useSpring ? moveSpring.GetPosition() : sourceOfVelocity->GetPosition();
}

void DroneJetControl::EachFrame()
{
    if (!useTestMovement || PauseManager::GamePaused())
        return;
    const auto press = [](KeyCode ahead, KeyCode back) { return float(Input::IsHeld(ahead)) - float(Input::IsHeld(back)); };
    const Vector3 way{press(KeyCode::RightArrow, KeyCode::LeftArrow), press(KeyCode::Q, KeyCode::A),
                      press(KeyCode::UpArrow, KeyCode::DownArrow)};
    GetTransform().SetPosition(GetTransform().GetPosition() + way * (testSpeed * Time::delta));
}

void DroneJetControl::StepSpring(float seconds)
{
    constexpr float noLimit = 99999.9f;
    moveSpring.springConstant = eSpringConst;
    moveSpring.springInertia = eSpringInertia;
    moveSpring.springMaxExtents = eSpringMaxExtent;
    moveSpring.UpdateSpring(GetTransform().GetPosition(), noLimit, seconds);
}

Vector3 DroneJetControl::MeasureVelocity()
{
    if (useSpring)
        StepSpring(Time::delta);
    const Vector3 position = useSpring ? moveSpring.GetPosition() : (sourceOfVelocity ? *sourceOfVelocity : GetTransform()).GetPosition();
    // EachFrameLate has ruled out a Time::delta of 0 before this divides by it.
    return Zub::Math::XZ(position - std::exchange(vPreviousPos, position)) / Time::delta;
}

void DroneJetControl::EachFrameLate()
{
    if ((!usePitch && !useBanking) || Time::delta <= 0 || PauseManager::GamePaused())
        return;
    const Vector3 velocity = MeasureVelocity();
    const float ahead = Dot(velocity, Normalize(Zub::Math::XZ(GetTransform().GetForward())));
    const float aside = Dot(velocity, Normalize(Zub::Math::XZ(GetTransform().GetRight())));
    // With the default values, 0.5 m/s ahead is halfway from -1 to 2, so the pitch is halfway from
    // -20 to 45: 12.5 degrees.
    if (usePitch)
        pitch.Approach(Lerp(angleBackward, angleForward, InverseLerp(maxSpeedBackward, maxSpeedForward, ahead)), pitchSpeed);
    if (useBanking)
        bank.Approach(GetLean(aside, sideSpeedMax) * maxBankAngle, bankSpeed);
    if (useHeading)
        heading.Approach(GetLean(aside, headingSpeedMax) * headingMax, headingSpeed);
    if (targetTransform)
        targetTransform->SetLocalRotation(Quaternion::Euler(pitch.current, heading.current, bank.current));
}

#include "ai/vehicles/DroneJetControl.described.h"
