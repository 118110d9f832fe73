// An action that makes one skeleton move as another does.
#include "ai/brain/AIBrain.h"
#include "core/Helper.h"
#include "engine/animation/Animator.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "missions/scenario/ScenarioManager.h"

namespace
{

/// All that is active there and below, parents first.
void ListBones(Transform& root, std::vector<Transform*>& bones)
{
    if (!root.GetSceneObject().IsActiveSelf())
        return;
    bones.push_back(&root);
    for (Transform* child : root.GetChildren())
        ListBones(*child, bones);
}

Transform* FindSkeleton(AIBrain& brain)
{
    const Animator* animator = brain.OwnerAnim();
    SceneObject* root = animator ? Helper::FindInChildren(&animator->GetSceneObject(), "GameRoot") : nullptr;
    return root ? &root->GetTransform() : nullptr;
}

/// Either the brain's figure moves as that of a spawn point does, and goes with it, or an object below moves as the brain's own figure.
class AIAction_AnimMatch final : public AIAction
{
    REFLECTED_OBJECT(AIAction_AnimMatch)

public:
    bool updateFrom = false; ///< only kept
    bool findFromSpawn = false;
    std::string matchSourceName; ///< the spawn point's, or the object's

    int EvaluateWeight() override { return ActionWeights::BACKGROUND; }
    void BrainLateUpdate() override
    {
        AIBrain& brain = OwnerBrain();
        // Asked anew each time: from its pool, the figure may have come to another spawn point.
        AIBrain* source = findFromSpawn ? FindSource() : &brain;
        if (source != animSourceBrain)
            remapOK = false;
        animSourceBrain = source;
        if (!source)
            return;
        if (!remapOK) {
            remapOK = Pair(FindSkeleton(*source), findFromSpawn ? FindSkeleton(brain) : FindChild());
            return;
        }
        if (source != &brain) {
            brain.GetTransform().SetPosition(source->GetTransform().GetPosition());
            brain.GetTransform().SetRotation(source->GetTransform().GetRotation());
        }
        for (const auto& [bone, sourceBone] : boneRemap)
            if (bone && sourceBone) {
                bone->SetRotation(sourceBone->GetRotation());
                bone->SetPosition(sourceBone->GetPosition());
            }
    }
    std::string ActionStatus() override { return fmt::format("{}\n{} bones match", AIAction::ActionStatus(), boneRemap.size()); }

private:
    AIBrain* FindSource() const
    {
        ScenarioManager* scenario = ScenarioManager::Instance();
        const auto spawn = scenario ? scenario->FindSpawnByMarkupID(matchSourceName) : nullptr;
        return spawn ? spawn->GetBrain() : nullptr;
    }
    Transform* FindChild() const
    {
        SceneObject* child = Helper::FindInChildren(&OwnerBrain(), matchSourceName);
        return child ? &child->GetTransform() : nullptr;
    }
    /// Bones that only one of them has keep their own animation.
    bool Pair(Transform* source, Transform* destination)
    {
        boneRemap.clear();
        if (!source || !destination)
            return false;
        std::vector<Transform*> bones;
        ListBones(*source, bones);
        std::unordered_map<std::string_view, Transform*> sourceBones; // Of several with one name, the first counts.
        for (Transform* bone : bones)
            sourceBones.try_emplace(bone->GetName(), bone);
        bones.clear();
        ListBones(*destination, bones);
        for (Transform* bone : bones)
            if (const auto found = sourceBones.find(bone->GetName()); found != sourceBones.end())
                boneRemap.emplace_back(bone, found->second);
        return true;
    }

    Ref<AIBrain> animSourceBrain;
    bool remapOK = false;
    std::vector<std::pair<Ref<Transform>, Ref<Transform>>> boneRemap;
};
DESCRIBE(AIAction_AnimMatch, AIAction){
    .fields = {FIELD(updateFrom), FIELD(findFromSpawn), FIELD(matchSourceName), TRANSIENT_FIELD(animSourceBrain, .isPublic = false),
               TRANSIENT_FIELD(remapOK, .isPublic = false), TRANSIENT_FIELD(boneRemap, .isPublic = false)}};

const AIActionRegistration<AIAction_AnimMatch> animMatch("animmatch");

} // namespace
