/*
 * Keeps a ragdoll's bodies and the bones of an animated figure in one pose, in the direction that
 * the mode chooses. FindMuscles pairs bodies with bones by name and stores the turn between them,
 * through which later conversions go. In Active mode EachFrameLate reads the animated pose into
 * wantedRotations, then lays the bodies' pose over the bones, while EachPhysicsStep turns the
 * bodies towards what was read. In Kinematic mode the bodies are put where the bones are. Apply
 * carries mode and state over to the bodies.
 */
#include "engine/physics/PuppetController.h"

#include "engine/Log.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"

/// In metres or radians a second: more comes from a jump.
constexpr float fastest = 20;

void PuppetController::WhenCreated()
{
    if (muscles.empty() && targetRoot)
        FindMuscles();
}

void PuppetController::WhenStarted()
{
    if (muscles.empty()) {
        FindMuscles();
        Apply();
    }
    if (std::ranges::none_of(muscles, [](const PuppetMuscle& muscle) { return muscle.body && muscle.target; }))
        Log::Warning(fmt::format("The puppet \"{}\" has no bodies that belong to bones of a figure.", GetName()));
}

void PuppetController::FindMuscles()
{
    std::unordered_map<std::string_view, Transform*> bones;
    if (targetRoot)
        targetRoot->GetSceneObject().VisitSubtree([&](SceneObject& bone) { bones.try_emplace(bone.GetName(), &bone.GetTransform()); });
    for (Rigidbody* body : GetSceneObject().GetComponentsInChildren<Rigidbody>(true)) {
        const auto bone = bones.find(body->GetName());
        Transform* target = bone == bones.end() ? nullptr : bone->second;
        // With B for the body's turn and T for the bone's, this is B⁻¹T. So B times it gives the
        // bone's turn, as in MoveFigure, and T times its inverse the body's, as in FollowFigure.
        // If the body is turned by 30 degrees and the bone by 50 around the same axis, it is 20.
        const Quaternion offset = target ? Inverse(body->GetRotation()) * target->GetRotation() : Quaternion();
        muscles.push_back({body, body->GetSceneObject().GetComponent<CharacterJoint>(), target, offset});
    }
}

void PuppetController::WhenEnabled()
{
    Apply();
}

void PuppetController::WhenDisabled()
{
    for (const PuppetMuscle& muscle : muscles)
        if (muscle.body)
            muscle.body->SetIsKinematic(true);
}

void PuppetController::SetMode(Mode newMode)
{
    if (std::exchange(mode, newMode) != newMode)
        Apply();
}

void PuppetController::Freeze(const PuppetStateSettings& newSettings)
{
    settings = newSettings;
    secondsDead = 0;
    state = State::Dead;
    Apply();
}

void PuppetController::Resurrect()
{
    // Only a puppet that has come to rest is refused. While it is still Dead it can be brought
    // back, whatever the setting.
    if (state == State::Frozen && settings.freezePermanently)
        return;
    state = State::Alive;
    Apply();
}

void PuppetController::Apply()
{
    // WhenEnabled or SetMode can come here before anyone has looked for the muscles.
    if (muscles.empty() && targetRoot)
        FindMuscles();
    if (mode != Mode::Active)
        PutBackFigure();
    const bool isDead = state != State::Alive;
    for (const PuppetMuscle& muscle : muscles) {
        if (!muscle.body)
            continue;
        muscle.body->SetIsKinematic(mode != Mode::Active || !IsActiveAndEnabled());
        muscle.body->SetDetectCollisions(mode != Mode::Disabled);
        muscle.body->SetCompanyId(isDead && settings.enableInternalCollisionsOnKill ? 0 : GetInstanceId());
        if (muscle.joint)
            muscle.joint->SetHasLimits(isDead && settings.enableAngularLimitsOnKill);
    }
}

void PuppetController::EachPhysicsStep()
{
    if (mode != Mode::Active || state == State::Frozen)
        return;
    if (state == State::Alive)
        return PullMuscles(1, 0);
    secondsDead += Time::delta;
    // With the default settings, a quarter of a second gives 0.25: the weight is then 1 - 0.99 *
    // 0.25 = 0.7525 and the damper 0.5. A duration of zero makes the puppet limp at once and
    // avoids the division.
    const float way = settings.killDuration > 0 ? std::min(secondsDead / settings.killDuration, 1.f) : 1;
    PullMuscles(std::lerp(1.f, settings.deadMuscleWeight, way), settings.deadMuscleDamper * way);
    // Who is wedged into something would twitch for ever. So after a while more and more counts as rest, but never a long fall.
    constexpr float patience = 4; // In seconds, once it is limp.
    constexpr float leniency = 1; // In metres a second, for each second after that.
    // With a killDuration of 1, this is 2 after 7 seconds, so speeds up to about 2 metres a second
    // count as rest. A free fall gains almost 10 in a second and so outruns it.
    const float twitch = leniency * std::max(secondsDead - settings.killDuration - patience, 0.f);
    const bool isAtRest = std::ranges::all_of(muscles, [&](const PuppetMuscle& muscle) {
        return !muscle.body || SquaredLength(muscle.body->GetVelocity()) <= settings.maxFreezeSqrVelocity + twitch * twitch;
    });
    if (way < 1 || !isAtRest)
        return;
    state = State::Frozen;
    for (const PuppetMuscle& muscle : muscles)
        if (muscle.body)
            muscle.body->Sleep();
}

void PuppetController::PullMuscles(float weight, float damper)
{
    // The sizes differ until EachFrameLate has read a pose for these muscles. A delta of zero
    // would be divided by below.
    if (wantedRotations.size() != muscles.size() || !(Time::delta > 0))
        return;
    const float kept = std::exp(-damper * Time::delta);
    for (std::size_t i = 0; i < muscles.size(); ++i) {
        const PuppetMuscle& muscle = muscles[i];
        if (!muscle.body || !muscle.joint || !muscle.joint->connectedBody)
            continue;
        const Rigidbody& above = *muscle.joint->connectedBody;
        // The turn in the world that is still missing: from where the body is to where the body
        // above it and the wanted pose would have it.
        Quaternion turn = above.GetRotation() * wantedRotations[i] * Inverse(muscle.body->GetRotation());
        if (turn.w < 0) // The shorter way.
            turn = {-turn.x, -turn.y, -turn.z, -turn.w};
        const Vector3 axis{turn.x, turn.y, turn.z};
        // The speed that closes the gap in a single step: 0.1 radians in 0.02 seconds give 5 a
        // second. A whole radian would give 50, which is cut to 20 below.
        const Vector3 wanted = Normalize(axis) * (2 * std::atan2(Length(axis), turn.w) / Time::delta);
        const Vector3 now = muscle.body->GetAngularVelocity() - above.GetAngularVelocity();
        // Speeds are blended relative to the body above, so that a limb is carried along with it.
        // A weight of 1 replaces the limb's own speed, while 0.01 leaves 99 hundredths of it.
        muscle.body->SetAngularVelocity(above.GetAngularVelocity() + Lerp(now * kept, ClampLength(wanted, fastest), weight));
    }
}

void PuppetController::EachFrameLate()
{
    if (mode == Mode::Active) {
        if (state != State::Frozen) {
            // This has to come before MoveFigure, which overwrites the bones; afterwards the
            // muscles would strive for the pose they already have.
            wantedRotations.clear();
            for (const PuppetMuscle& muscle : muscles) {
                const Rigidbody* above = muscle.joint ? muscle.joint->connectedBody.Get() : nullptr;
                const auto owner = std::ranges::find(muscles, above, [](const PuppetMuscle& other) { return other.body.Get(); });
                wantedRotations.emplace_back();
                // A body should have its bone's turn times the inverse of its offset. This is that
                // turn for the muscle, seen from the same for its owner. Without both bones the
                // default turn stays.
                if (muscle.target && owner != muscles.end() && owner->target)
                    wantedRotations.back() = owner->rotationOfTarget * Inverse(owner->target->GetRotation()) *
                                             muscle.target->GetRotation() * Inverse(muscle.rotationOfTarget);
            }
        }
        MoveFigure();
    } else if (mode == Mode::Kinematic) {
        FollowFigure();
    }
}

void PuppetController::FollowFigure()
{
    lastPlaces.resize(muscles.size());
    for (std::size_t i = 0; i < muscles.size(); ++i) {
        const PuppetMuscle& muscle = muscles[i];
        if (!muscle.body || !muscle.target)
            continue;
        const Vector3 position = muscle.target->GetPosition();
        const Vector3 way = position - std::exchange(lastPlaces[i], position);
        muscle.body->GetTransform().SetPosition(position);
        muscle.body->GetTransform().SetRotation(muscle.target->GetRotation() * Inverse(muscle.rotationOfTarget));
        if (!muscle.body->GetIsKinematic() && Time::delta > 0) { // Else it would gather speed until it's let go.
            muscle.body->SetVelocity(ClampLength(way / Time::delta, fastest));
            muscle.body->SetAngularVelocity({});
        }
    }
}

/// Its limbs keep their length, which joints give way to a little.
void PuppetController::MoveFigure()
{
    // Taken once, before the first overwriting, and kept until PutBackFigure empties the list.
    if (posesBefore.empty())
        for (const PuppetMuscle& muscle : muscles)
            if (muscle.target)
                posesBefore.push_back({muscle.target, muscle.target->GetLocalPosition(), muscle.target->GetLocalRotation()});
    for (const PuppetMuscle& muscle : muscles) {
        if (!muscle.body || !muscle.target)
            continue;
        if (!muscle.joint)
            muscle.target->SetPosition(muscle.body->GetPosition());
        // Turning a bone turns those below it too, so in the list a bone has to come after the
        // ones above it.
        muscle.target->SetRotation(muscle.body->GetRotation() * muscle.rotationOfTarget);
    }
}

void PuppetController::PutBackFigure()
{
    for (const auto& [bone, position, rotation] : std::exchange(posesBefore, {})) {
        if (!bone)
            continue;
        bone->SetLocalPosition(position);
        bone->SetLocalRotation(rotation);
    }
}

#include "engine/physics/PuppetController.described.h"
