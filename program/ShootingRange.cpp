/*
 * Moves the things of a small shooting range and counts what the mouse hits. Targets and
 * dispensers run endless routines and balloons a single tween, all begun in WhenStarted, while
 * Spinner turns by a small step in EachFrame. A click becomes a ray from the camera, the nearest
 * Renderer that it meets is asked for a Hittable, and the result of Hit decides whether the score
 * grows.
 */
#include "program/ShootingRange.h"

#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Overlay.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"

void Weather::WhenEnabled()
{
    RenderSettings::ambientColor = shade;
    RenderSettings::fog = true;
    RenderSettings::fogColor = haze;
    RenderSettings::fogEnd = sight;
}

void Spinner::EachFrame()
{
    // Scaled by the time since the last frame, so the speed doesn't depend on the frame rate: 90
    // degrees per second and a delta of 0.02 give 1.8 degrees.
    const Quaternion turn = Quaternion::Euler(degreesPerSecond * Time::delta);
    GetTransform().SetLocalRotation(GetTransform().GetLocalRotation() * turn);
}

void PopUpTarget::WhenStarted()
{
    // Brings the transform in line with the field, which begins at 90, before the routine first
    // waits.
    SetAngle(angle);
    StartRoutine(StandUpAndFall());
}

Task<> PopUpTarget::StandUpAndFall()
{
    for (;;) {
        co_await Seconds{secondsDown};
        standing = true;
        Tip(0);
        // Waits frame by frame instead of once for secondsUp, because Hit can clear the flag at
        // any time and the fall should follow at once.
        for (float time = 0; standing && time < secondsUp; time += Time::delta)
            co_await NextFrame{};
        // After a hit this is false already. When the time ran out, it makes shots at the falling
        // target worth nothing.
        standing = false;
        Tip(90);
    }
}

void PopUpTarget::Tip(float degrees)
{
    // Starts from the angle reached so far, so a target that is shot while it rises doesn't jump
    // upright first.
    Tween::Start<float>(
        GetSceneObject(),
        {.from = angle, .to = degrees, .duration = 0.4f, .ease = Ease::OutBack, .step = Bind<&PopUpTarget::SetAngle>(this)});
}

void PopUpTarget::SetAngle(float degrees)
{
    angle = degrees;
    GetTransform().SetLocalRotation(Quaternion::Euler(angle, 0, 0));
}

bool PopUpTarget::Hit()
{
    // Returns the old value, so one rise gives one point at most. The fall itself is left to the
    // routine, which sees the cleared flag.
    return std::exchange(standing, false);
}

void Balloon::WhenStarted()
{
    const Vector3 start = GetTransform().GetPosition();
    Tween::Start<Vector3>(GetSceneObject(), {.from = start,
                                             .to = start + Vector3::up * height,
                                             .duration = secondsToRise,
                                             .step = Bind<&Transform::SetPosition>(&GetTransform()),
                                             .done = Bind<&Balloon::End>(this)});
}

void Balloon::End()
{
    World::Destroy(&GetSceneObject());
}

bool Balloon::Hit()
{
    End();
    return true;
}

void Dispenser::WhenStarted()
{
    StartRoutine(Dispense());
}

Task<> Dispenser::Dispense()
{
    for (;;) {
        for (const Ref<SceneObject>& original : originals) {
            World::Instantiate(*original, GetTransform().GetPosition(), Quaternion::identity);
            // Also waits after the last template, which keeps the rhythm even when the list begins
            // again.
            co_await Seconds{secondsBetween};
        }
    }
}

void Marksman::WhenEnabled()
{
    Overlay::drawing->Add(Bind<&Marksman::DrawScore>(this));
}

void Marksman::WhenDisabled()
{
    Overlay::drawing->Remove(Bind<&Marksman::DrawScore>(this));
}

void Marksman::EachFrame()
{
    if (Input::WentDown(KeyCode::Mouse0)) {
        const Vector2 pointer = Input::GetMousePosition();
        Shoot(GetSceneObject().RequireComponent<Camera>().ScreenToRay(pointer));
    }
}

void Marksman::Shoot(const Ray& line)
{
    Renderer* first = nullptr;
    float distance = std::numeric_limits<float>::max();
    for (Renderer* renderer : Renderer::GetEnabled()) {
        const std::optional<float> hit = renderer->GetBounds().Intersect(line);
        // Bounds are compared, not the exact shape. At equal distances the renderer that comes
        // first in the list stays.
        if (hit && *hit < distance) {
            distance = *hit;
            first = renderer;
        }
    }
    // What is nearest stops the shot even if it isn't Hittable, so a wall covers a target behind
    // it. Hit adds 1 or 0.
    if (Hittable* target = first ? first->GetSceneObject().GetComponentInParent<Hittable>() : nullptr)
        score += target->Hit();
}

void Marksman::DrawScore()
{
    // Serves as margin and as text size: a height of 1080 gives 54.
    const int size = Screen::height / 20;
    Overlay::Text(fmt::format("Click on what moves: {}", score), {float(size), float(size)}, {.size = size});
}

#include "program/ShootingRange.described.h"
