/*
 * Keeps a list of target names and turns it into one point to aim at. PostWeaponAdd and
 * SetNewTarget fill the list and expand its wildcards against the scenario; UpdateTarget then
 * keeps the present target or lets ChooseTarget pick one that is there and in range, with the
 * player as the fallback. The result is shared through targetTransform, targetChar, which is for
 * targets with a character, and vTargetPosition. Derived attacks take part through the virtual
 * range test and the Retargetted hook.
 */
#include "ai/combat/AIAction_Attack.h"

#include "ai/brain/AIBrain.h"
#include "core/Rand.h"
#include "core/RandomDirection.h"
#include "core/ScratchList.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"
#include "world/characters/animation/AnimationConstants.h"
#include "world/player/PlayerController.h"

namespace
{

/// Who or what can be attacked. A mere place has no brain.
struct Target {
    AIBrain* brain = nullptr;
    Transform* place = nullptr; ///< null for nothing
};

/// Where somebody has died, a place of the same name counts.
Target FindTarget(ScenarioManager& scenario, std::string_view name)
{
    std::shared_ptr<SMk_Spawn> spawn = scenario.FindSpawnByMarkupID(name);
    if (!spawn)
        spawn = scenario.FindPlayerSpawnByMarkupID(name);
    // A living spawn settles the matter: if its brain is missing or inactive the answer is
    // nothing, and the places aren't tried. They are for a spawn that is dead or doesn't exist.
    if (spawn && !spawn->IsDead()) {
        AIBrain* brain = spawn->GetBrain();
        return brain && brain->GetSceneObject().IsActive() ? Target{brain, &brain->GetTransform()} : Target();
    }
    const std::shared_ptr<SMk_Empty> empty = scenario.GetEmptyByName(name);
    MarkUp* marker = empty ? empty->MarkUpVal() : nullptr;
    return marker && marker->GetSceneObject().IsActive() ? Target{nullptr, &marker->GetTransform()} : Target();
}

} // namespace

// ---- What it is to attack

void AIAction_Attack::PostWeaponAdd()
{
    if (!targetName.empty()) {
        // The mark is cut out before the name is stored, so "guard!" is looked up as "guard". A
        // name already in the list isn't added again.
        if (std::erase(targetName, '!') > 0)
            playerFallback = false;
        if (std::ranges::find(targetList, targetName) == targetList.end())
            targetList.push_back(targetName);
    }
    ProcessTargetWildcards();
    UpdateTarget();
}

void AIAction_Attack::ProcessTargetWildcards()
{
    // Builds a new list without duplicates, in which the matches take the place of their wildcard:
    // "a" and "g*" become "a", "g1", "g2". The old names can be moved from, as the whole list is
    // replaced at the end.
    std::vector<std::string> names;
    const auto add = [&](std::string name) {
        if (std::ranges::find(names, name) == names.end())
            names.push_back(std::move(name));
    };
    const ScenarioManager* scenario = ScenarioManager::Instance();
    for (std::string& name : targetList) {
        // The star is removed wherever it stands, so "gu*rd" looks for names that contain "gurd".
        if (std::erase(name, '*') == 0) {
            add(std::move(name));
            continue;
        }
        // Without a scenario there is nothing to match, and the wildcard drops out of the list.
        if (!scenario)
            continue;
        std::ranges::for_each(scenario->GetSpawnNamesContaining(name), add);
        std::ranges::for_each(scenario->GetEmptyNamesContaining(name), add);
    }
    // ChooseTarget takes the first that is in range, so this decides who is preferred. It is plain
    // string order: "g10" comes before "g2".
    if (orderTargets)
        std::ranges::stable_sort(names);
    targetList = std::move(names);
}

void AIAction_Attack::SetNewTarget(std::string name)
{
    // The old target has to go first, because UpdateTarget keeps a targetTransform that is set and
    // would go on aiming there.
    ClearTargets();
    targetName = std::move(name);
    targetList = {targetName};
    ProcessTargetWildcards();
    UpdateTarget();
    Retargetted();
}

void AIAction_Attack::SetTargetTransform(Transform* target)
{
    targetTransform = target;
    OwnerBrain().targetTransform = target;
}

void AIAction_Attack::DropTarget()
{
    SetTargetTransform(nullptr);
    targetChar = nullptr;
}

void AIAction_Attack::ClearTargets()
{
    targetList.clear();
    DropTarget();
}

void AIAction_Attack::ForceRetarget()
{
    // Nothing excludes the target just dropped, so the same one can be chosen again.
    DropTarget();
    UpdateTarget();
}

// ---- Its target now

Transform* AIAction_Attack::GetTargetTrans(bool forceGet)
{
    // Even a forced search can leave both fields empty, so callers must expect null.
    if (forceGet && !targetTransform && !targetChar)
        UpdateTarget();
    if (targetTransform)
        return targetTransform;
    return targetChar ? &targetChar->GetTransform() : nullptr;
}

Vector3 AIAction_Attack::UpdateTarget()
{
    // Drawn anew at each call, so the aim wanders around the target and isn't off by a fixed
    // amount.
    const Vector3 miss = missAim != 0 ? RandomFastDirection() * missAim : Vector3();
    // Covers targets with a character. A mere place has none, and is kept until somebody drops it.
    if (targetChar &&
        (targetChar->IsDead() || !targetChar->IsActiveAndEnabled() || !CheckArcAndDistanceOK(targetChar->GetTransform().GetPosition())))
        DropTarget();
    // A kept target doesn't refresh vTargetPosition; the current point is the return value.
    if (targetTransform)
        return targetTransform->GetPosition() + miss;
    // The miss is part of the test, so a target near the edge of the arc or range can be refused
    // on one call and accepted on the next.
    if (const std::optional<Vector3> found = ChooseTarget(); found && CheckArcAndDistanceOK(*found + miss)) {
        vTargetPosition = *found + miss;
        return vTargetPosition;
    }
    // ChooseTarget may have set these before its point was refused. Left in place, they would
    // count as a valid target on the next call.
    targetTransform = nullptr;
    targetChar = nullptr;
    const Transform& place = OwnerBrain().GetTransform();
    vTargetPosition = place.GetPosition() + place.GetForward() * 100;
    return vTargetPosition;
}

std::optional<Vector3> AIAction_Attack::ChooseTarget()
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    ScratchList<Target> inRange;
    if (scenario)
        for (const std::string& name : targetList)
            if (const Target target = FindTarget(*scenario, name); target.place && TargetInRange(target.place->GetPosition()))
                inRange.push_back(target);
    if (inRange.empty())
        return FindPlayer();
    // The list isn't empty here, so index 0 exists and the random draw has something to choose
    // from.
    const Target& chosen = inRange[orderTargets ? 0 : static_cast<std::size_t>(Rand::RandomInt(static_cast<int>(inRange.size())))];
    if (chosen.brain) {
        SetTargetTransform(chosen.brain->GetTargetPosition(targetIndex));
        targetChar = chosen.brain->OwnerChar();
    } else
        targetTransform = chosen.place;
    return targetTransform->GetPosition();
}

std::optional<Vector3> AIAction_Attack::FindPlayer()
{
    // Whoever isn't an enemy gets no target here, and UpdateTarget then has him aim straight
    // ahead.
    if (!playerFallback || !OwnerBrain().IsEnemy(false, false))
        return {};
    if (PlayerController* player = PlayerController::GetActivePlayer()) {
        targetChar = player;
        Transform* head = player->GetHead();
        SetTargetTransform(head ? head : &player->GetTransform());
        return targetTransform->GetPosition();
    }
    // Gives a point but sets no transform, so the next update searches again. Without a scenario
    // the point is the world's origin.
    ScenarioManager* scenario = ScenarioManager::Instance();
    return scenario ? scenario->PlayerCameraPos() : Vector3();
}

// ---- Whether it can attack

bool AIAction_Attack::CheckFacingArcAttack(Vector3 point) const
{
    if (minArcAngle < 0 || maxArcAngle < 0)
        return true;
    const Vector3 way = point - OwnerBrain().GetTransform().GetPosition();
    // With x before z the angle starts at the world's forward: a point due right gives 90, one due
    // left -90, which becomes 270. Both bounds are exclusive, and which way the character faces
    // plays no part.
    const float angle = std::atan2(way.x, way.z) * (180 / std::numbers::pi_v<float>);
    const float heading = angle < 0 ? angle + 360 : angle;
    return minArcAngle < heading && heading < maxArcAngle;
}

bool AIAction_Attack::CheckArcAndDistanceOK()
{
    return !targetTransform || CheckArcAndDistanceOK(targetTransform->GetPosition());
}

bool AIAction_Attack::UpdateAlertBlend() const
{
    const Animator* animator = OwnerBrain().OwnerAnim();
    // Somebody without an animator counts as alert, or he could never begin.
    return !animator || animator->GetNumber(AnimationConstants::animVAR_Alerted) > 0.05f;
}

std::string AIAction_Attack::ActionStatus()
{
    std::string names;
    for (const std::string& name : targetList)
        names += names.empty() ? name : ", " + name;
    return fmt::format("{}\nTargets: {}\nAims at {} of {}, range {}\nAt {:.1f}, {:.1f}, {:.1f}\n{} shots left", AIAction::ActionStatus(),
                       names, targetTransform ? targetTransform->GetName() : "NULL", targetChar ? targetChar->GetName() : "NULL", range,
                       vTargetPosition.x, vTargetPosition.y, vTargetPosition.z, OwnerBrain().GetShotsLeft());
}

#include "ai/combat/AIAction_Attack.described.h"
