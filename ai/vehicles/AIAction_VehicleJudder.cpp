/*
 * Makes the body of a vehicle sway and shake around its place on the path. In each update a sum of
 * upright sine waves and a random shake become the local position of the follower's driftObject.
 * That is set anew and not added to the last one, so the body can't wander off. LateInit must come
 * first, as it makes one phase for each wRate.
 */
#include "ai/vehicles/AIAction_VehicleJudder.h"

#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "core/ScalarMath.h"
#include "engine/Callback.h"
#include "engine/Time.h"
#include "levelscript/markers/SplineFollower.h"
#include "levelscript/messages/CommandValues.h"

namespace
{

const AIActionRegistration<AIAction_VehicleJudder> vehicleJudder("vehiclejudder");

template<class T>
T GetAt(const std::vector<T>& list, std::size_t index)
{
    // The lists may differ in length. A missing amount gives 0 and silences its wave, and a
    // missing speed type gives 0, which means full strength.
    return index < list.size() ? list[index] : T{};
}

float GetScale(int type, float normalisedSpeed)
{
    // At a normalised speed of 0.25, type -1 gives 0.75, type 1 gives 0.25 and the others give 1.
    return type == -1 ? 1 - normalisedSpeed : type == 1 ? normalisedSpeed : 1;
}

} // namespace

void AIAction_VehicleJudder::InitialiseAction()
{
    AddAccessorAction("shakeScale", Bind<&AIAction_VehicleJudder::SetShakeScale>(this));
}

std::string AIAction_VehicleJudder::SetShakeScale(std::string_view scale)
{
    shakeScale = ReadNumber(scale);
    return {};
}

void AIAction_VehicleJudder::LateInit()
{
    phases.assign(wRate.size(), 0);
    splineFollower = OwnerBrain().GetSceneObject().GetComponentInChildren<SplineFollower>(true);
}

int AIAction_VehicleJudder::EvaluateWeight()
{
    return enabled && !OwnerBrain().IsDead() ? ActionWeights::BACKGROUND : ActionWeights::INACTIVE;
}

void AIAction_VehicleJudder::BrainAwakeUpdate()
{
    SceneObject* body = splineFollower ? splineFollower->driftObject : nullptr;
    if (!body || Time::delta <= 0)
        return;
    const float normalisedSpeed = splineFollower->NormalisedSpeed();
    Transform& place = body->GetTransform();
    // The offset is meant along the body's own axes, but a local position is measured along those
    // of its parent, so it is turned first. On a tilted body the waves follow its own up.
    place.SetLocalPosition(place.GetLocalRotation() * (UpdateWaves(normalisedSpeed) + UpdateShake(normalisedSpeed)));
}

Vector3 AIAction_VehicleJudder::UpdateWaves(float normalisedSpeed)
{
    const float height = OwnerBrain().GetTransform().GetPosition().y;
    float sum = 0;
    for (std::size_t i = 0; i < phases.size(); ++i) {
        // The phase stays within one turn, so that it doesn't lose precision over a long drive. It
        // also runs on below wHeight, where the wave isn't added.
        phases[i] = std::fmod(phases[i] + Time::delta * wRate[i], Zub::Math::TWOPI);
        if (height >= GetAt(wHeight, i))
            sum += std::sin(phases[i]) * GetAt(wAmount, i) * GetScale(GetAt(wSpeed, i), normalisedSpeed);
    }
    return Vector3::up * sum;
}

Vector3 AIAction_VehicleJudder::UpdateShake(float normalisedSpeed)
{
    // The six numbers are the speed type, the range on x, y and z, and the shortest and longest
    // time between two draws. With another count there is no shake.
    if (shake.size() != 6)
        return {};
    shakeCurrent = SmoothDamp(shakeCurrent, shakeTarget, shakeVelocity, shakeTime, Time::delta);
    shakeTimer -= Time::delta;
    if (shakeTimer < 0) {
        const auto draw = [this](int axis) { return Rand::RandomFloat(-shake[axis], shake[axis]); };
        const float x = draw(1), y = draw(2), z = draw(3);
        shakeTarget = {x, y, z};
        // One draw serves both as the wait and as the smoothing time: with 0.2 the offset glides
        // towards its target for about 0.2 seconds, and then gets a new one.
        shakeTime = shakeTimer = Rand::RandomFloat(shake[4], shake[5]);
    }
    return shakeCurrent * (shakeScale * GetScale(static_cast<int>(shake[0]), normalisedSpeed));
}

std::string AIAction_VehicleJudder::ActionStatus()
{
    const SceneObject* body = splineFollower ? splineFollower->driftObject : nullptr;
    const Vector3 offset = body ? body->GetTransform().GetLocalPosition() : Vector3();
    return fmt::format("{}\nJUDDER {:.3f} {:.3f} {:.3f}\nRandom {:.3f} {:.3f} {:.3f} [Scale {:.2f}]", AIAction::ActionStatus(), offset.x,
                       offset.y, offset.z, shakeCurrent.x, shakeCurrent.y, shakeCurrent.z, shakeScale);
}

#include "ai/vehicles/AIAction_VehicleJudder.described.h"
