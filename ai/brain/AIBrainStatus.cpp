/*
 * Decides whether a change of status reaches a brain, then stores it and passes it on. Both public
 * ways in, by value and by name, end in the same NotifyStatusChange, which filters by the present
 * state and by distance before it touches the animator and the actions. Beacon messages skip these
 * filters and go straight to the actions of an active figure.
 */
#include "ai/brain/AIBrainStatus.h"

#include "ai/brain/AIBrain.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/animation/Animator.h"
#include "levelscript/BeaconManager.h"

void AIBrainStatus::InitialiseBrainStatus()
{
    // A brain enabled again keeps the status it had, since only an unset one becomes Passive here.
    BeaconManager* beacons = BeaconManager::NullableInstance();
    if (beacons && beacons->AllBrainsAlerted())
        NotifyStatusChange(AIStatus::Alert, false, {}, noLimit, true);
    else if (currentState == AIStatus::Unset)
        NotifyStatusChange(AIStatus::Passive, false);
}

void AIBrainStatus::NotifyStatusChange(AIStatus status, bool wakeFromAsleep, Vector3 source, float radius, bool initialisation)
{
    auto* brain = GetSceneObject().GetComponent<AIBrain>();
    if (!brain || !GetSceneObject().IsActive())
        return;
    const auto setAlerted = [brain](float alerted) {
        if (Animator* animator = brain->OwnerAnim())
            animator->SetNumber(Animator::HashOf("alerted"), alerted);
    };
    // Actions aren't told again of a status they already know, whatever the distance.
    if (status == currentState) {
        if (status == AIStatus::Alert)
            setAlerted(1); // It is lost with an animator's controller.
        return;
    }
    // Sleep holds against every other status unless the caller wakes it, while Dead holds only as
    // long as the brain itself is dead, so a revived one can change.
    if ((currentState == AIStatus::Asleep && !wakeFromAsleep) || (currentState == AIStatus::Dead && brain->IsDead()))
        return;
    // Without a limit the source is ignored, so its default needs no meaning. With a radius of 10,
    // a brain exactly 10 metres away is still reached.
    if (radius < noLimit && Distance(GetTransform().GetPosition(), source) > radius)
        return;
    if (status == AIStatus::Passive || status == AIStatus::Alert)
        setAlerted(status == AIStatus::Alert ? 1.f : 0.f);
    // Stored before the actions hear of it, so one that asks for the status meanwhile gets the new
    // one.
    currentState = status;
    brain->ForEachAction([=](AIAction& action) { action.ChangeOfBrainStatus(status, initialisation); });
}

void AIBrainStatus::NotifyStatusChange(std::string_view status, Vector3 source, float radius)
{
    for (const reflect::Enumerator& each : reflect::TypeOf<AIStatus>()->enumerators)
        if (StringHelper::EqualsIgnoreCase(each.name, status)) {
            NotifyStatusChange(static_cast<AIStatus>(each.value), false, source, radius);
            return;
        }
    Log::Error(fmt::format("{}: there is no status {}.", GetName(), status));
}

void AIBrainStatus::ReceiveBeaconMessage(std::string_view message)
{
    auto* brain = GetSceneObject().GetComponent<AIBrain>();
    if (brain && GetSceneObject().IsActive())
        brain->ForEachAction([message](AIAction& action) { action.ReceiveBeaconMessage(message); });
}

#include "ai/brain/AIBrainStatus.described.h"
