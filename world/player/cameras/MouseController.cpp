/*
 * Turns and moves its own object by touch or mouse. EachFrame picks UpdateTouches or
 * UpdateMouseExternal, and both turn it through Rotate, which sums up yaw and pitch and smooths
 * them by averaging the latest sums.
 */
#include "world/player/cameras/MouseController.h"

#include <numeric>

#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"

namespace
{

float Limit(float angle, float minimum, float maximum)
{
    // The remainder comes before the limits: with the default ones a yaw of 365 becomes 5, while a
    // pitch of 70 is cut to 60.
    return std::clamp(std::fmod(angle, 360.f), minimum, maximum);
}

float GetMean(const std::vector<float>& samples)
{
    // Needs at least one sample, or it divides by 0. Rotate adds one before it asks.
    return std::accumulate(samples.begin(), samples.end(), 0.f) / float(samples.size());
}

} // namespace

void MouseController::WhenStarted()
{
    previousMousePosition = {float(Screen::width) / 2, float(Screen::height) / 2, 0};
}

void MouseController::EachFrame()
{
    if (Input::IsHeld(KeyCode::Space))
        processInput = !processInput;
    if (!processInput)
        return;
    if (useTouchControl)
        return UpdateTouches();
    const Vector2 mouse = Input::GetMousePosition();
    UpdateMouseExternal({mouse.x, mouse.y, 0}, Input::IsHeld(KeyCode::Mouse0));
}

void MouseController::UpdateMouseExternal(Vector3 position, bool isValid)
{
    // The position is remembered even if it isn't valid, so a new drag doesn't start with a jump.
    const Vector3 move = position - std::exchange(previousMousePosition, position);
    if (!isValid)
        return;
    Rotate(move.x, move.y);
    MoveByKeys();
}

void MouseController::UpdateTouches()
{
    const std::span<const Touch> touches = Input::GetTouches();
    if (touches.size() == 2) {
        const std::array now{touches[0].position, touches[1].position};
        // In the first frame with two fingers the old positions equal the new ones, so nothing
        // moves yet.
        const auto [first, second] = previousTouches.value_or(now);
        // Above 0 when the fingers approach: from 200 pixels apart to 180 it's 20. Spreading makes
        // it negative, and as the speed is subtracted below, that leads forward.
        const float closer = Distance(first, second) - Distance(now[0], now[1]);
        if (std::abs(closer) < moveTolerance) {
            Rotate(second.x - now[1].x, now[1].y - second.y);
            moveTargetVel *= 0.7f;
        } else {
            moveTargetVel = std::clamp(closer + moveTargetVel, -moveMaxVel, moveMaxVel);
        }
        previousTouches = now;
    } else if (touches.empty()) {
        previousTouches.reset();
        moveTargetVel = 0;
    }
    moveVel = Lerp(moveVel, moveTargetVel, 1 / moveAcceleration);
    GetTransform().SetLocalPosition(GetTransform().GetLocalPosition() - GetTransform().GetForward() * moveVel);
}

void MouseController::Rotate(float x, float y)
{
    rotationX = Limit(rotationX + x / sensitivityX2, minimumX, maximumX);
    rotationY = Limit(rotationY - y / sensitivityY2, minimumY, maximumY);
    xSamples.push_back(rotationX);
    ySamples.push_back(rotationY);
    // The second condition leaves GetMean a sample even if maxSamples is 1 or less.
    if (float(ySamples.size()) >= maxSamples && ySamples.size() > 1) {
        xSamples.erase(xSamples.begin());
        ySamples.erase(ySamples.begin());
    }
    GetTransform().SetLocalRotation(Quaternion::AngleAxis(Limit(GetMean(xSamples), minimumX, maximumX), Vector3::up) *
                                    Quaternion::AngleAxis(Limit(GetMean(ySamples), minimumY, maximumY), -Vector3::right));
}

void MouseController::MoveByKeys()
{
    // When EachFrame reads the mouse, the keys work only while its left button is held, as
    // UpdateMouseExternal returns earlier otherwise.
    const Transform& transform = GetTransform();
    const Vector3 way = transform.GetRight() * Input::GetAxis("Horizontal") + transform.GetForward() * Input::GetAxis("Vertical");
    GetTransform().SetLocalPosition(transform.GetLocalPosition() + way * (keySpeed * Time::delta));
}

#include "world/player/cameras/MouseController.described.h"
