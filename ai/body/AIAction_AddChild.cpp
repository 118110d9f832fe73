// Actions by which a figure carries another one.
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/ChildBrain.h"
#include "core/SceneManager.h"
#include "ui/hud/EnemyTagManager.h"
#include "world/characters/CharController.h"
#include "world/characters/EnemyDefinition.h"
#include "world/characters/EnemyManager.h"

namespace
{

/// While one of a kind is being made, and perhaps another one to sit on it.
class Making
{
public:
    explicit Making(std::string kind) { kinds->push_back(std::move(kind)); }
    Making(const Making&) = delete;
    ~Making() { kinds->pop_back(); }

    static bool Has(std::string_view kind) { return std::ranges::find(*kinds, kind) != kinds->end(); }

private:
    static inline Global<std::vector<std::string>> kinds;
};

/// "addchild:ID=parrot:boneAttachName=Shoulders". The child has a brain of its own.
class AIAction_AddChild : public AIAction
{
    REFLECTED_OBJECT(AIAction_AddChild)

public:
    std::string ID;                           ///< of an enemy
    std::string assignedID;                   ///< the name of its object
    std::string boneAttachName = "Shoulders"; ///< an AnimBoneID
    bool dropOnDeath = true;                  ///< of its carrier
    float dropDisappearTime = 5;              ///< afterwards, in seconds

    void PostCharacterSetup() override
    {
        // Or a figure that carries its own kind would never end.
        if (ID.empty() || Making::Has(ID))
            return;
        const Making making(ID);
        CreateChild();
    }
    void BrainUpdate() override
    {
        if (!OwnerBrain().IsDead() || !aiChildBrain)
            return;
        AIBrain& child = *std::exchange(aiChildBrain, nullptr);
        auto* childBrain = child.GetSceneObject().GetComponent<ChildBrain>();
        if (!childBrain || (!child.IsDead() && !dropOnDeath))
            return;
        OwnerBrain().DeRegisterPropObject(child.GetSceneObject());
        if (child.IsDead())
            Zub::SceneManager::AddToPartition(child.GetSceneObject(), PartitionID::Spawned);
        else
            childBrain->Drop(&child, dropDisappearTime);
    }

private:
    void CreateChild()
    {
        AIBrain& carrier = OwnerBrain();
        const auto definition = EnemyManager::Instance()->GetEnemyDefinition(ID);
        SceneObject* child = definition ? EnemyManager::Instance()->InstantiateEnemy(ID, "", {}, {}) : nullptr;
        if (!child)
            return;
        carrier.RegisterPropObject(*child); // It goes with its carrier, unless it drops before.
        aiChildBrain = AIBrainManager::Instance()->CreateBrain(nullptr, *child, definition->aiString);
        if (!assignedID.empty())
            child->SetName(assignedID);
        CharController* figure = carrier.OwnerChar();
        Transform* bone = figure ? figure->GetAnimBone(boneAttachName) : nullptr;
        child->GetTransform().SetParent(bone ? bone : &carrier.GetTransform(), false);
        const auto* childBrain = child->GetComponent<ChildBrain>();
        const Transform* seat = childBrain ? childBrain->positioner.Get() : nullptr;
        child->GetTransform().SetLocalRotation(seat ? seat->GetLocalRotation() : Quaternion::identity);
        child->GetTransform().SetLocalPosition(seat ? -seat->GetLocalPosition() : Vector3());
        if (CharController* childFigure = aiChildBrain->OwnerChar())
            childFigure->PostSpawn();
        EnemyTagManager::Instance()->RegisterEnemy(*aiChildBrain);
        aiChildBrain->PostCharacterSetup();
        child->SetActive(true);
    }

    Ref<AIBrain> aiChildBrain; ///< null once it has dropped
};
DESCRIBE(AIAction_AddChild, AIAction){.fields = {FIELD(ID), FIELD(assignedID), FIELD(boneAttachName), FIELD(dropOnDeath),
                                                 FIELD(dropDisappearTime), TRANSIENT_FIELD(aiChildBrain, .isPublic = false)}};

/// A second child.
class AIAction_AddChild2 final : public AIAction_AddChild
{
    REFLECTED_OBJECT(AIAction_AddChild2)
};
DESCRIBE(AIAction_AddChild2, AIAction_AddChild){};

const AIActionRegistration<AIAction_AddChild> addChild("addchild");
const AIActionRegistration<AIAction_AddChild2> addChild2("addchild2");

} // namespace
