#include "ai/brain/AIBrain.h"

#include "ai/brain/AIBrainStatus.h"
#include "core/ScratchList.h"
#include "engine/Callback.h"
#include "engine/animation/Animator.h"
#include "levelscript/markers/SMk_Spawn.h"

namespace
{

using HeldActions = ScratchList<std::shared_ptr<AIAction>>; // Whoever is called may change the brain's own lists.

bool Contains(const std::vector<std::shared_ptr<AIAction>>& actions, const std::shared_ptr<AIAction>& action)
{
    return std::ranges::find(actions, action) != actions.end();
}

/// Actions that weigh less have no turn while one weighs that much.
int FindFloor(int highestWeight)
{
    if (highestWeight >= ActionWeights::FORCE_ACTIVE_NO_OTHERS)
        return ActionWeights::FORCE_ACTIVE_NO_OTHERS;
    if (highestWeight >= ActionWeights::FORCE_ACTIVE)
        return ActionWeights::FORCE_ACTIVE;
    return highestWeight == ActionWeights::INTRO ? ActionWeights::INTRO : ActionWeights::NEVER;
}

} // namespace

void AIBrain::LetGo()
{
    actions.clear();
    activeActions.clear();
    backgroundActions.clear();
    markupSpawner = nullptr;
}

AIAction* AIBrain::FindAIAction(std::string_view token) const
{
    const auto found = std::ranges::find(actions, token, [](const auto& action) { return action->ActionTokenName(); });
    return found == actions.end() ? nullptr : found->get();
}

AIAction* AIBrain::FindAction(const reflect::Type& type) const
{
    const auto found = std::ranges::find(actions, &type, [](const auto& action) { return &action->GetType(); });
    return found == actions.end() ? nullptr : found->get();
}

bool AIBrain::RegisterAIAction(std::shared_ptr<AIAction> action)
{
    if (FindAction(action->GetType()))
        return false;
    action->ownerBrain = this;
    actions.push_back(std::move(action));
    return true;
}

int AIBrain::EvaluateActions()
{
    struct Winner {
        int group;
        int weight;
        std::shared_ptr<AIAction> action;
    };
    ScratchList<Winner> winners; // In the order of their groups' first actions.
    int highestWeight = ActionWeights::NEVER;
    for (const auto& action : HeldActions(actions)) {
        action->isAwake = false;
        action->isActive = false;
        const int weight = action->actionWeight = action->EvaluateWeight();
        if (weight == ActionWeights::BACKGROUND) {
            if (!Contains(backgroundActions, action))
                backgroundActions.push_back(action);
            continue;
        }
        highestWeight = std::max(highestWeight, weight);
        const int group = action->GetActionGroup();
        const auto winner = std::ranges::find(winners, group, &Winner::group);
        if (winner == winners.end())
            winners.push_back({group, weight, action});
        else if (weight > winner->weight)
            *winner = {group, weight, action};
    }
    if (highestWeight == ActionWeights::FORCE_ACTIVE_NO_OTHERS)
        backgroundActions.clear();
    activeActions.clear();
    for (const Winner& winner : winners)
        if (winner.weight > 0)
            activeActions.push_back(winner.action);
    return highestWeight;
}

void AIBrain::EachFrame()
{
    const HeldActions previous(activeActions);
    const int floor = FindFloor(EvaluateActions());
    const HeldActions active(activeActions);
    for (const auto& action : active) {
        if (!Contains(previous, action))
            action->ActivateAction();
        action->isActive = true;
    }
    for (const auto& action : previous)
        if (!Contains(active, action))
            action->DeactivateAction();

    for (const auto& action : HeldActions(actions)) {
        if (action->actionWeight < floor)
            continue;
        action->isAwake = action->actionWeight > 0;
        action->BrainUpdate();
        if (action->isAwake)
            action->BrainAwakeUpdate();
        if (action->isActive)
            action->BrainActiveUpdate();
    }
    if (floor == ActionWeights::NEVER)
        for (const auto& action : HeldActions(backgroundActions))
            action->ActivateAction();
}

void AIBrain::EachFrameLate()
{
    for (const auto& action : HeldActions(actions)) {
        action->BrainLateUpdate();
        if (action->isAwake)
            action->BrainAwakeLateUpdate();
        if (action->isActive)
            action->BrainActiveLateUpdate();
    }
}

void AIBrain::OnPause(bool /*doPause*/) {}

CharController* AIBrain::OwnerChar() const
{
    return nullptr;
}

PlayerController* AIBrain::OwnerPlayerController() const
{
    return nullptr;
}

Animator* AIBrain::OwnerAnim() const
{
    return nullptr;
}

SkinnedMeshRenderer* AIBrain::GetFirstSkinnedMeshRenderer() const
{
    return nullptr;
}

AIBrainStatus* AIBrain::BrainStatus() const
{
    return nullptr;
}

AIPathBrain* AIBrain::PathBrain()
{
    return nullptr;
}

MarkUpOwner* AIBrain::GetMarkUpOwner() const
{
    return nullptr;
}

int AIBrain::LayerHint() const
{
    return 0;
}

void AIBrain::SetLayerHint(int /*layer*/) {}

bool AIBrain::SetRender(bool /*show*/, bool /*forced*/)
{
    return false;
}

bool AIBrain::IsRendering() const
{
    return false;
}

void AIBrain::SetSkinUpdateOffscreen(bool /*update*/) {}

std::string AIBrain::EnemyTypeID() const
{
    return {};
}

bool AIBrain::IsFemale(bool /*refreshSkin*/)
{
    return false;
}

bool AIBrain::UnparentBrain(bool /*unparentLinkedAnimator*/, float /*heightAdjust*/, bool /*hide*/)
{
    return false;
}

bool AIBrain::SetAnimController()
{
    return false;
}

bool AIBrain::SetAnimController_Raw(std::string_view /*controller*/)
{
    return false;
}

void AIBrain::ReturnToPreviousAnimController() {}

void AIBrain::SetAnimatorMovement(Vector3 /*movement*/, Quaternion /*rotation*/) {}

void AIBrain::AnimEventPlaySound(std::string_view /*sound*/) {}

bool AIBrain::AnimEventRagdollMe()
{
    return false;
}

void AIBrain::PostCharacterSetup() {}

void AIBrain::PostWeaponAdd() {}

void AIBrain::OnSpawned() {}

void AIBrain::RelayUserEvent(std::string_view /*id*/, void* /*data*/) {}

void AIBrain::RelayTimelineMessageToAIActions(std::string_view /*range*/, const TimelineEvent& /*event*/) {}

int AIBrain::GetID() const
{
    return 0;
}

float AIBrain::GetHealth() const
{
    return 0;
}

float AIBrain::MaxHealth() const
{
    return 0;
}

float AIBrain::NormalisedHealth() const
{
    return 0;
}

bool AIBrain::IsDead() const
{
    return false;
}

void AIBrain::SetHealth(float /*amount*/) {}

void AIBrain::SetFullHealth(float /*amount*/, float /*max*/) {}

void AIBrain::SetDamage(float /*damage*/) {}

void AIBrain::HitBrainWithKillDamage(DamageType /*type*/, AIBrain* /*killer*/) {}

void AIBrain::UpdateHealthRegeneration() {}

bool AIBrain::CanHitBrain(HitInfo& /*hit*/)
{
    return false;
}

void AIBrain::HitBrain(HitInfo& /*hit*/) {}

void AIBrain::HitBrain(HitInfo& /*hit*/, AIBrain* /*killer*/) {}

void AIBrain::KillMe() {}

void AIBrain::KillMe(HitInfo* /*hit*/) {}

void AIBrain::InstantDestroy() {}

void AIBrain::RemoveBrainAndRagdoll() {}

void AIBrain::ResetRagdoll() {}

void AIBrain::ActivateRagdollFromAnim(float /*chance*/) {}

void AIBrain::PauseAtDeathEnd() {}

void AIBrain::ProceedToDeathEnd() {}

void AIBrain::RegisterProjectileHit(const ProjectileCore& /*core*/) {}

void AIBrain::UpdateCriteriaHit(HitInfo& /*hit*/) {}

void AIBrain::UpdateCriteriaExit() {}

void AIBrain::ResolveItemHitCriteria(HitInfo& /*hit*/, std::vector<MissionCriteria::Entry>& /*entries*/) {}

bool AIBrain::IsPlayer() const
{
    return false;
}

bool AIBrain::IsEnemy(bool spawnClassCheck, bool spawnFriendlyFlagCheck)
{
    const bool isFriend = markupSpawner && ((spawnFriendlyFlagCheck && markupSpawner->isFriendly) ||
                                            (spawnClassCheck && markupSpawner->classID == "friendly"));
    return isEnemy && !isFriend;
}

void AIBrain::RemoveDisguise() {}

bool AIBrain::IsDestructible() const
{
    return false;
}

bool AIBrain::IsBuddy() const
{
    return false;
}

std::string AIBrain::GetMarkUpID() const
{
    return {};
}

void AIBrain::CleanUpMarkUps() {}

void AIBrain::HandleTriggeredRemoval() {}

void AIBrain::DestroyBrainBits() {}

void AIBrain::SetReturnToPool(bool /*autoSpawn*/) {}

Transform* AIBrain::GetTargetPosition(int /*index*/)
{
    return nullptr;
}

Transform* AIBrain::GetAttackTargetTransform()
{
    return nullptr;
}

bool AIBrain::AdjustAimToTargetPoint(Vector3 /*target*/, float /*trackWeight*/, float /*rate*/, bool /*clampFacing*/,
                                     bool /*doRaycastCheck*/)
{
    return false;
}

void AIBrain::ReloadWeapon(int /*clipSize*/) {}

SceneObject* AIBrain::AddPropObject(std::string_view /*propID*/, std::string_view /*attachToBoneID*/)
{
    return nullptr;
}

void AIBrain::RegisterPropObject(SceneObject& /*prop*/) {}

void AIBrain::ClearPropObjects() {}

ShieldDestruction* AIBrain::GetShield()
{
    return nullptr;
}

bool AIBrain::CanTag() const
{
    return false;
}

void AIBrain::OnTagBrain(bool /*tag*/) {}

void AIBrain::OnScopeOver(int /*frame*/, bool /*zoomed*/, bool /*showDontShoot*/) {}

void AIBrain::AttachHUD(EnemyHUD& /*hud*/) {}

void AIBrain::DetachHUD() {}

bool AIBrain::InScopeCoolDownPeriod() const
{
    return false;
}

float AIBrain::TagTime() const
{
    return 0;
}

void AIBrain::PoolObject_Start() {}

void AIBrain::PoolObject_OnDestroy() {}

#include "ai/brain/AIBrain.described.h"
