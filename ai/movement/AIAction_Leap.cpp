// Leaps from one waypoint to the next one in the list, as a stone flies.
#include "ai/brain/AIBrain.h"
#include "ai/movement/AIAction_JetPack.h"
#include "ai/movement/AIAction_MoveTo.h"
#include "ai/movement/AIAction_Patrol.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ScalarMath.h"
#include "engine/Time.h"
#include "engine/physics/Physics.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/markers/WayPointPath.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/weapons/ProjectileHelper.h"

namespace
{

namespace Names = AnimationConstants;

/// Where a waypoint has the flag Flight. Its value1 is the speed over the ground in metres a second, its value2 the gravity.
class AIAction_Leap final : public AIAction_JetPack
{
    REFLECTED_OBJECT(AIAction_Leap)

public:
    bool usePhysicsLeap = true; ///< otherwise it follows the path's curve
    float heavyLandHeight = 5;  ///< who falls further lands heavily, in metres
    // How fast it rises and falls in the poses for that, in metres a second, and how slow it is between them.
    float arcUpSpeed = 3;
    float arcDownSpeed = 6;
    float arcDeadzoneSpeed = 2;

    void PostCharacterSetup() override;
    void BrainAwakeUpdate() override;
    std::string ActionName() override { return "AIAction_Leap"; }
    std::string ActionStatus() override;

protected:
    void InitialiseSplineMovement() override;
    void BeginFlight(bool useLaunchSequence) override;
    void DoLand() override;
    void UpdateFlightMovement() override;

private:
    /// False if there is nowhere to leap, or no way to get there.
    bool PrepareLeap();
    void FaceLanding() const;
    float GetArcDepth(float ySpeed) const;

    // PrepareLeap fixes where the arc starts. Each position in the air is computed from here, not
    // from the frame before.
    Vector3 leapFrom;
    Vector3 landPos;
    Vector3 vLaunchVelocity;
    float gravity = 0; ///< below 0, in metres a second squared
    float airTime = 0; ///< in seconds, like the next
    float leapTime = 0;
    // Begins at the height of leapFrom, so a leap that merely drops is measured from its edge.
    float maximumHeight = 0;
    float currentArcDepth = 0; ///< from -1 as it falls to 1 as it rises
    int leapsTo = -1;          ///< the waypoint
};
// The settings come first. The transient rest is worked out while it leaps.
DESCRIBE(AIAction_Leap,
         AIAction_JetPack){.fields = {FIELD(usePhysicsLeap), FIELD(heavyLandHeight), FIELD(arcUpSpeed), FIELD(arcDownSpeed),
                                      FIELD(arcDeadzoneSpeed), TRANSIENT_FIELD(leapFrom, .isPublic = false),
                                      TRANSIENT_FIELD(landPos, .isPublic = false), TRANSIENT_FIELD(vLaunchVelocity, .isPublic = false),
                                      TRANSIENT_FIELD(gravity, .isPublic = false), TRANSIENT_FIELD(airTime, .isPublic = false),
                                      TRANSIENT_FIELD(leapTime, .isPublic = false), TRANSIENT_FIELD(maximumHeight, .isPublic = false),
                                      TRANSIENT_FIELD(currentArcDepth, .isPublic = false), TRANSIENT_FIELD(leapsTo, .isPublic = false)}};

const AIActionRegistration<AIAction_Leap> leap("leap");

void AIAction_Leap::PostCharacterSetup()
{
    // Goes before the base's setup, so that this finds no prop set.
    prop.clear();
    AIAction_JetPack::PostCharacterSetup();
}

void AIAction_Leap::InitialiseSplineMovement()
{
    // A leap by physics skips the base's setup of a curve, so splineFollower isn't prepared in
    // this mode.
    if (usePhysicsLeap) {
        useSplineMovement = false;
        return;
    }
    AIAction_JetPack::InitialiseSplineMovement();
    // Needs the follower that the base has just set up, so it can't go first.
    splineFollower->maintainXZSpeed = true;
}

// Works out the whole arc before anything moves. With 6 m over the ground and a value1 of 4,
// airTime is 1.5 s. A value2 of 9 makes gravity -9, and one of 0 or below takes the world's. It
// refuses if a waypoint is missing, if value1 isn't above 0, or if the landing lies straight above
// or below, since that gives no time to fly.
bool AIAction_Leap::PrepareLeap()
{
    const int from = actionPatrol->GetCurrentPathIndex();
    const SMk_Waypoint* start = actionPatrol->GetWayPoint_Index(from);
    const SMk_Waypoint* end = actionPatrol->GetWayPoint_Index(from + 1);
    if (!start || !end || start->value1 <= 0)
        return false;
    leapsTo = from + 1;
    leapFrom = OwnerBrain().GetTransform().GetPosition();
    landPos = end->markUpPos;
    gravity = start->value2 > 0 ? -start->value2 : Physics::gravity->y;
    airTime = Zub::Math::MagnitudeXZ(landPos - leapFrom) / start->value1;
    if (airTime <= 0)
        return false;
    vLaunchVelocity = ProjectileHelper::ComputeVelocityToHitTargetAtTime(leapFrom, landPos, gravity, airTime);
    leapTime = 0;
    maximumHeight = leapFrom.y;
    return true;
}

void AIAction_Leap::BeginFlight(bool /*useLaunchSequence*/)
{
    // If no leap can be prepared, the flight doesn't begin: the base isn't called, and the
    // clamping stays as it was.
    if (usePhysicsLeap && !PrepareLeap())
        return;
    // AIAction_MoveTo would otherwise clamp it to the floor during the arc. UpdateFlightMovement
    // allows that again as it lands.
    if (usePhysicsLeap && actionMoveTo)
        actionMoveTo->allowClampToFloor = false;
    AIAction_JetPack::BeginFlight(true);
}

void AIAction_Leap::BrainAwakeUpdate()
{
    AIAction_JetPack::BrainAwakeUpdate();
    // Comes after the base's update, so that this turn has the last word here, and asks for the
    // state afresh because that update may have changed it.
    if (usePhysicsLeap && HasBrain() && GetFlightState() != FlightState::InActive && !OwnerBrain().IsDead())
        FaceLanding();
}

void AIAction_Leap::FaceLanding() const
{
    Transform& place = OwnerBrain().GetTransform();
    // Without the height it stays upright. If no direction is left, it keeps its rotation.
    const Vector3 way = Zub::Math::XZ(landPos - leapFrom);
    if (Normalize(way) != Vector3::zero)
        place.SetRotation(Quaternion::LookRotation(way));
}

void AIAction_Leap::UpdateFlightMovement()
{
    if (!usePhysicsLeap)
        return;
    Transform& place = OwnerBrain().GetTransform();
    // Read before the move, as the rising speed comes from the difference of the two heights.
    const float heightBefore = place.GetPosition().y;
    leapTime += Time::delta;
    // The last step goes straight to landPos, however late the frame is: with an airTime of 1.5 s,
    // one that ends at 1.52 s doesn't overshoot. Clamping is back on before CheckEndFlight.
    if (leapTime >= airTime) {
        place.SetPosition(landPos);
        if (actionMoveTo)
            actionMoveTo->allowClampToFloor = true;
        CheckEndFlight();
        return;
    }
    // Taken from the start and the whole time since, so the errors of single frames don't add up.
    place.SetPosition(ProjectileHelper::ComputePositionAtTimeAhead(leapFrom, vLaunchVelocity, gravity, leapTime));
    const float height = place.GetPosition().y;
    maximumHeight = std::max(maximumHeight, height);
    currentArcDepth = GetArcDepth((height - heightBefore) / Time::delta);
    if (Animator* animator = OwnerBrain().OwnerAnim())
        animator->SetNumber(Names::animVAR_LeapVerticalSpeed, currentArcDepth);
}

// Speeds up to arcDeadzoneSpeed give 0, and the share grows from there to 1 at the full speed of
// that direction. With the defaults, rising at 2.5 gives (2.5 - 2) / (3 - 2) = 0.5, and falling at
// 4 gives -(4 - 2) / (6 - 2) = -0.5. The 0.01 keeps the divisor above 0 if a full speed isn't
// above the dead zone.
float AIAction_Leap::GetArcDepth(float ySpeed) const
{
    const float fastest = ySpeed > 0 ? arcUpSpeed : arcDownSpeed;
    const float share = (std::abs(ySpeed) - arcDeadzoneSpeed) / std::max(fastest - arcDeadzoneSpeed, 0.01f);
    return std::copysign(std::clamp(share, 0.f, 1.f), ySpeed);
}

void AIAction_Leap::DoLand()
{
    AIBrain& brain = OwnerBrain();
    // Measured from the highest point, not from the start: from a peak at 8 m down to 2 m is 6 m,
    // which is heavy by default. The animator gets it before the base lands.
    const bool isHeavy = maximumHeight - brain.GetTransform().GetPosition().y > heavyLandHeight;
    if (Animator* animator = brain.OwnerAnim())
        animator->SetNumber(Names::animVAR_LandType, isHeavy ? 0 : 1);
    AIAction_JetPack::DoLand();
    // On a curve PrepareLeap hasn't run, so leapsTo would say nothing.
    if (usePhysicsLeap)
        actionPatrol->ArriveAt(leapsTo);
}

std::string AIAction_Leap::ActionStatus()
{
    return fmt::format("{}\nLeap Blend {:.2f}\nGravity {:.1f}", AIAction_JetPack::ActionStatus(), currentArcDepth, gravity);
}

} // namespace
