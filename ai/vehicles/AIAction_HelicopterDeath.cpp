/*
 * Acts once its brain is dead. The first EvaluateWeight after that starts the fall: the spline
 * follower lets go, a crash point is drawn at random, and the timeline plays. BrainAwakeUpdate
 * then turns the body and moves the figure towards the point. The flag dropping ties these
 * together: while it is set the turning builds up and the figure glides, and when Explode clears
 * it the same easing brings the turning to rest.
 */
#include "ai/vehicles/AIAction_HelicopterDeath.h"

#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "engine/Time.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Cover.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/markers/SplineFollower.h"
#include "missions/scenario/ScenarioManager.h"
#include "timeline/TimelineController.h"

namespace
{

const AIActionRegistration<AIAction_HelicopterDeath> helicopterDeath("helicopterdeath");

} // namespace

// The velocity is kept from frame to frame, so a target that changes midway bends the motion
// instead of making it jump.
void AIAction_HelicopterDeath::Smooth::Approach(float target, float seconds)
{
    current = SmoothDamp(current, target, velocity, seconds, Time::delta);
}

// ---- Its life

void AIAction_HelicopterDeath::LateInit()
{
    const SceneObject& helicopter = OwnerBrain().GetSceneObject();
    splineFollower = helicopter.GetComponentInChildren<SplineFollower>(true);
    timeline = helicopter.GetComponentInChildren<TimelineController>(true);
}

// Gives back what the fall took: the follower runs again, and the drift object, which Spin has
// turned and Explode may have hidden, is upright and visible. A helicopter that never fell has
// nothing to undo.
void AIAction_HelicopterDeath::OnRemove()
{
    if (!hasBegun || !splineFollower)
        return;
    splineFollower->splineFollowerActive = true;
    if (SceneObject* body = splineFollower->driftObject) {
        body->GetTransform().SetLocalRotation({});
        body->SetActive(true);
    }
}

int AIAction_HelicopterDeath::EvaluateWeight()
{
    if (!OwnerBrain().IsDead())
        return Evaluation(ActionWeights::INACTIVE, "FLIES");
    // Weights are evaluated again and again, but the exchange lets the fall begin just once.
    if (!std::exchange(hasBegun, true))
        BeginFall();
    return Evaluation(ActionWeights::DEATH, dropping ? "FALLS" : "HAS CRASHED");
}

// ---- Its end

void AIAction_HelicopterDeath::BeginFall()
{
    dropping = true;
    if (splineFollower)
        splineFollower->splineFollowerActive = false;
    if (const std::vector<MarkUp*> points = FindCrashPoints(); !points.empty()) {
        crashPoint = points[Rand::RandomInt(static_cast<std::int32_t>(points.size()))];
        // The scenario can't be null here, since FindCrashPoints finds nothing without one. A
        // missing cover or a radius of 0 becomes 1 m, because Glide waits for a distance below the
        // radius, and none is below 0.
        const auto cover = ScenarioManager::Instance()->FindCover(crashPoint);
        crashRadius = cover && cover->radius > 0 ? cover->radius : 1;
    }
    if (timeline)
        timeline->PlayRange("Spiral");
}

// The first rule that fits wins: coverWildcard, then AUTOCOVER, then WILDCARD, then the spawn
// point's coverID itself. Without a spawn point even coverWildcard isn't looked at.
std::vector<MarkUp*> AIAction_HelicopterDeath::FindCrashPoints() const
{
    const AIBrain& brain = OwnerBrain();
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (!scenario || !brain.MarkUpSpawner())
        return {};
    const std::string& id = brain.MarkUpSpawner()->coverID;
    const std::string name = brain.GetMarkUpID();
    const auto has = [&id](std::string_view word) { return id.find(word) != std::string::npos; };
    if (!coverWildcard.empty())
        return scenario->GetMarkupByName(coverWildcard, true, -1);
    if (has("AUTOCOVER"))
        return scenario->GetMarkupByName(name, true, -1);
    // Searches with what stands before the first underscore: "heli_03" gives "heli". A name
    // without an underscore is used whole, as substr then runs to its end.
    if (has("WILDCARD"))
        return scenario->GetMarkupByName(name.substr(0, name.find('_')), true, -1);
    return id.empty() || has("NONE") ? std::vector<MarkUp*>() : scenario->GetMarkupByName(id, false, -1);
}

void AIAction_HelicopterDeath::BrainAwakeUpdate()
{
    if (Time::delta <= 0)
        return;
    deathTimer += Time::delta;
    Spin();
    if (dropping && crashPoint)
        Glide();
}

void AIAction_HelicopterDeath::Spin()
{
    constexpr float getGoing = 3; // In seconds.
    const float seconds = dropping ? getGoing : comeToRestTime;
    spin.Approach(dropping ? spinRate : 0, seconds);
    pitch.Approach(dropping ? pitchAmount : 0, seconds);
    bank.Approach(dropping ? bankAmount : 0, seconds);
    SceneObject* body = splineFollower ? splineFollower->driftObject : nullptr;
    if (!body)
        return;
    const float yaw = body->GetTransform().GetRotation().GetEuler().y + spin.current * Time::delta;
    // The sine is shifted to run from 0 to 1 for the pitch, so with 30 degrees it tips between 0
    // and 30 and never the other way, while the bank swings from -30 to 30.
    body->GetTransform().SetRotation(Quaternion::Euler(pitch.current * (std::sin(deathTimer * pitchSpeed) + 1) / 2, yaw,
                                                       bank.current * std::sin(deathTimer * bankSpeed)));
}

void AIAction_HelicopterDeath::Glide()
{
    Transform& place = OwnerBrain().GetTransform();
    const Vector3 target = crashPoint->GetTransform().GetPosition();
    Vector3 position = place.GetPosition();
    // The height is its own target here, so this moves it only sideways. The descent has its own
    // delay and velocity below, which lets it start later.
    if (deathTimer > toPosXZDelay)
        position = SmoothDamp(position, {target.x, position.y, target.z}, glideVelocity, toPosXZ, Time::delta);
    if (deathTimer > toPosYDelay)
        position.y = SmoothDamp(position.y, target.y, dropVelocity, toPozY, Time::delta);
    place.SetPosition(position);
    // Measured in all three dimensions: being right above the point isn't enough until the height
    // is within the radius too.
    if (Distance(position, target) < crashRadius)
        Explode();
}

void AIAction_HelicopterDeath::Explode()
{
    // Ends the gliding, so this isn't called again, and makes Spin ease everything to 0 within
    // about comeToRestTime. Without a timeline the body stays visible, since nothing would take
    // its place.
    dropping = false;
    if (!timeline)
        return;
    timeline->PlayRange("Dead", true);
    if (SceneObject* body = splineFollower ? splineFollower->driftObject : nullptr)
        body->SetActive(false);
}

std::string AIAction_HelicopterDeath::ActionStatus()
{
    return fmt::format("{}\nspin Rate: {:.0f}\ndropping: {}\nCOVER {}", AIAction::ActionStatus(), spin.current, dropping,
                       crashPoint ? crashPoint->GetName() : "NONE");
}

#include "ai/vehicles/AIAction_HelicopterDeath.described.h"
