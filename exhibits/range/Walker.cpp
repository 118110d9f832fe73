/*
 * Leads a figure round a list of places, and lets a puppet of physical limbs take over when it is
 * shot. The methods share secondsSinceRest: below 0 the figure walks, from 0 on it has fallen, and
 * the time grows only while the puppet is frozen. Hit begins the fall and Return ends it.
 */
#include "exhibits/range/Walker.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/BipedRagdollCreator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PuppetController.h"
#include "engine/sound/Sound.h"

void Walker::WhenCreated()
{
    animator = &GetSceneObject().RequireComponent<Animator>();
    if (!puppet)
        return;
    // It takes the figure's pose as the one in which all its bones are at rest.
    SceneObject& bodies = World::InstantiateInactive(*puppet, GetTransform().GetParent());
    bodies.GetTransform().SetPosition(GetTransform().GetPosition());
    bodies.GetTransform().SetRotation(GetTransform().GetRotation());
    bodies.RequireComponent<BipedRagdollCreator>().Create();
    body = &bodies.AddComponent<PuppetController>();
    body->targetRoot = &GetTransform();
    // The puppet wakes only when it stands where the figure does and has its bodies, its
    // controller and a target to follow.
    bodies.SetActive(true);
}

void Walker::EachFrame()
{
    if (HasFallen()) {
        // The body can't be null here, since Hit begins a fall only with one.
        if (body->GetState() == PuppetController::State::Frozen)
            secondsSinceRest += Time::delta;
        if (secondsSinceRest > secondsToLie)
            Return();
        return;
    }
    if (!places.empty() && (!destination || HasReachedEnd())) {
        // The index is raised before it is used. With three places the order is 1, 2, 0, so after
        // Return, which puts the figure at the first place, the walk leads to the second.
        nextPlace = (nextPlace + 1) % places.size();
        destination = places[nextPlace];
        SearchPath();
    }
    PathFollower::EachFrame();
    animator->SetNumber(Animator::HashOf("moveBlend"), GetInterpolator().IsValid() ? 1 : 0);
}

/// The path tells where it goes, the steps how fast.
void Walker::WhenRootMoves()
{
    // While time stands still there is nothing to divide by, and the last speed remains.
    if (Time::delta > 0)
        maximumSpeed = Length(animator->GetDeltaPosition()) / Time::delta;
}

void Walker::WhenPosed(int /*layer*/)
{
    const Camera* camera = Camera::GetMain();
    const Transform* head = animator->bones.head;
    if (!camera || !head || HasFallen())
        return;
    // Somewhere between the figure and the player.
    const Vector3 place =
        camera->ScreenToRay(Input::GetMousePosition()).GetPoint(Distance(camera->GetTransform().GetPosition(), head->GetPosition()) / 2);
    const float angle = AngleBetween(GetTransform().GetForward(), place - head->GetPosition());
    // The second argument is 1 at 80 degrees from straight ahead, 0.5 at 95 and 0 at 110, so the
    // figure gives up looking at what lies behind it.
    animator->bones.LookAt(place, (110 - angle) / 30, 0.3f);
}

bool Walker::Hit(const Ray& line)
{
    const std::optional<CastHit> hit = Physics::Cast(line, 200);
    Rigidbody* limb = hit ? hit->collider->GetSceneObject().GetComponentInParent<Rigidbody>() : nullptr;
    // The ray may meet a wall or another figure's limb. Only limbs below this figure's own puppet
    // count.
    if (!body || !limb || !limb->GetTransform().IsChildOf(&body->GetTransform()))
        return false;
    const bool stood = !HasFallen();
    // One that lies already is pushed again, but its time runs on and the result is false.
    if (stood) {
        secondsSinceRest = 0;
        body->SetMode(PuppetController::Mode::Active);
        body->Freeze({.killDuration = 0.2f});
    }
    constexpr float push = 200; // In kilograms times metres a second: far more than a bullet has.
    limb->AddForceAtPosition(line.direction * push, hit->point, ForceMode::Impulse);
    return stood;
}

void Walker::Return()
{
    secondsSinceRest = -1;
    body->Resurrect();
    body->SetMode(PuppetController::Mode::Kinematic);
    nextPlace = 0;
    // Without a destination, EachFrame searches a path anew from the position set here.
    destination.reset();
    GetTransform().SetPosition(places.empty() ? GetTransform().GetPosition() : places[0]);
}

void Walker::Step(const std::string& foot)
{
    Sound::Play(foot == "left" ? "Foley/FS_PLR_L" : "Foley/FS_PLR_R", &GetSceneObject());
}

#include "exhibits/range/Walker.described.h"
