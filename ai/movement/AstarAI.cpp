/*
 * Sends its object after mouse clicks. A click casts a ray from the main camera, the point it hits
 * goes to the Seeker as a new request, and the answer comes back through TakePath. Until there is
 * an answer with corners, Walk keeps to the old ones.
 */
#include "ai/movement/AstarAI.h"

#include "core/ScalarMath.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"

void AstarAI::WhenCreated()
{
    seeker = &GetSceneObject().RequireComponent<Seeker>();
    // Bound before the first request, so that its answer can't be missed.
    seeker->pathCallback.Add(Bind<&AstarAI::TakePath>(this));
    seeker->RequestPath(GetTransform().GetPosition(), targetPosition);
}

void AstarAI::TakePath(const NavigationPath& found)
{
    // An answer without corners leaves the old way and the current corner in use.
    if (found.corners.empty())
        return;
    path = found.corners;
    currentWaypoint = 0;
}

void AstarAI::EachFrame()
{
    FollowPointer();
    if (!path.empty())
        Walk();
}

void AstarAI::FollowPointer()
{
    const Camera* camera = Input::WentDown(KeyCode::Mouse0) ? Camera::GetMain() : nullptr;
    const auto hit =
        camera ? Physics::Cast(camera->ScreenToRay(Input::GetMousePosition()), std::numeric_limits<float>::max()) : std::nullopt;
    if (!hit)
        return;
    targetPosition = hit->point;
    seeker->RequestPath(GetTransform().GetPosition(), targetPosition);
}

void AstarAI::Walk()
{
    Transform& place = GetTransform();
    const int last = static_cast<int>(path.size()) - 1;
    if (Distance(place.GetPosition(), path[currentWaypoint]) < nextWaypointDistance)
        currentWaypoint = std::min(currentWaypoint + 1, last);
    const Vector3 way = path[currentWaypoint] - place.GetPosition();
    const Vector3 velocity = Normalize(way) * (speed / 60);
    // The step ends at the corner at the latest. At speed 100 it makes about 1.67 m/s, so with
    // 0.01 m left it uses 0.006 s and not the whole frame. On the corner itself both lengths are
    // 0, and 1e-6 prevents a division by 0.
    place.SetPosition(place.GetPosition() + velocity * std::min(Time::delta, Length(way) / std::max(Length(velocity), 1e-6f)));
    constexpr float slowest = 0.1f; // In metres a second.
    if (const Vector3 heading = Zub::Math::XZ(velocity); Length(velocity) > slowest && heading != Vector3::zero)
        place.SetRotation(Quaternion::LookRotation(heading));
}

#include "ai/movement/AstarAI.described.h"
