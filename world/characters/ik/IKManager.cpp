/*
 * Finds out how the player's arms hold their weapons by trying it: one figure gets each unknown
 * controller in turn, is put into the states for hip, sights and kill shot, and the places of its
 * props are read. The results stay under the controller's key, so a later call records only what
 * is new. GetIKRefPose returns null for a key until that has been done.
 */
#include "world/characters/ik/IKManager.h"

#include "content/GameAssetManager.h"
#include "core/Helper.h"
#include "core/ObjectPoolManager.h"
#include "core/StringHelper.h"
#include "engine/animation/Animator.h"
#include "world/characters/EnemyManager.h"

namespace
{

constexpr const char* armsFigure = "playerArmsFull";
constexpr std::string_view armsPrefix = "ARMS_";

enum Layer { FullBody = 0, UpperBody = 1, LeftArm = 2 };

TransPosRot See(const Transform& from, const Transform* bone)
{
    if (!bone)
        return {};
    const Quaternion turn = Inverse(from.GetRotation());
    return {turn * (bone->GetPosition() - from.GetPosition()), turn * bone->GetRotation()};
}

/// Where the bones are in these states, which are played from their beginning.
IKRefPose::Pose Record(Animator& animator, bool throughSights, float upperBodyWeight, std::initializer_list<const char*> states)
{
    animator.SetFlag(Animator::HashOf("blendADS"), throughSights);
    animator.SetLayerWeight(UpperBody, upperBodyWeight);
    for (const char* state : states)
        animator.Play(Animator::HashOf(state));
    // No time passes, but the bones take the pose of the states just chosen before they are read
    // below.
    animator.Advance(0);
    const SceneObject& figure = animator.GetSceneObject();
    const SceneObject* arms = Helper::FindInChildren(&figure, "AVTR_GenericMaleArms");
    const SceneObject& root = arms ? *arms : figure;
    const auto see = [&root](const char* bone) { return See(root.GetTransform(), Helper::FindInChildren<Transform>(&root, bone)); };
    return {see("R_Hand_Prop"), see("L_Hand_Prop"), see("Spine")};
}

IKRefPose Record(Animator& animator, AnimatorController& controller)
{
    // The figure may already have this very controller; by way of null it is set anew then too.
    animator.SetController(nullptr);
    animator.SetController(&controller);
    // Held at 0 for all four poses, which so differ only in the flag, the weight of the upper body
    // and the states.
    for (const char* parameter : {"blendIdleMove", "blendIdleMoveUpperbody", "blendArmsDown", "blendMoveAndFire", "blendWalkRun"})
        animator.SetNumber(Animator::HashOf(parameter), 0);
    animator.SetLayerWeight(LeftArm, 0);
    // These run in the order written, on the same animator. Each sets its flag and weight itself
    // and so doesn't depend on the one before.
    return {.hip = Record(animator, false, 1, {"Move", "Aim"}),
            .sights = Record(animator, true, 1, {"Move", "Aim"}),
            .killShotHip = Record(animator, false, 0, {"KillShot"}),
            .killShotSights = Record(animator, true, 0, {"KillShot"})};
}

} // namespace

const IKRefPose* IKManager::GetIKRefPose(std::string_view controller) const
{
    // Keys are kept in upper case, so "ARMS_rifle" finds "ARMS_RIFLE".
    return refPoses.TryGet(StringHelper::ToUpper(controller));
}

void IKManager::RecordRefPoses()
{
    std::vector<std::pair<std::string, Ref<AnimatorController>>> unknown; // Packs with others may have been loaded since.
    for (const auto& [key, controller] : GameAssetManager::Instance()->AnimatorControllers(false))
        if (controller && key.starts_with(armsPrefix) && !refPoses.TryGet(key))
            unknown.emplace_back(key, controller);
    const auto factory = unknown.empty() ? nullptr : EnemyManager::Instance()->GetEnemyAssetFactory(armsFigure, "");
    // Nothing has been recorded yet, so the keys stay unknown and the next call tries them again.
    if (!factory || factory->LoadedRefs() == 0)
        return;
    SceneObject* figure = EnemyManager::Instance()->InstantiateEnemy(armsFigure, "", {}, {});
    const auto* instance = figure ? figure->GetComponent<IGameAssetInstance>() : nullptr;
    if (Animator* animator = instance ? instance->GetAnimator() : nullptr) {
        AnimatorController* const before = animator->GetController();
        for (const auto& [key, controller] : unknown)
            refPoses[key] = Record(*animator, *controller);
        // The figure goes back to the pool with the controller it came with, not with the last one
        // tried.
        animator->SetController(before);
    }
    if (figure)
        ObjectPoolManager::Destroy(figure);
}

void IKManager::OnMissionStart(SessionMission& /*mission*/)
{
    ikEnabled = true;
    ikBlend = 1;
}

#include "world/characters/ik/IKManager.described.h"
