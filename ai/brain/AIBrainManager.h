// AIBrainManager.h: makes brains from texts, and knows all there are.
#pragma once

#include "core/Singletons.h"

class AIBrain;
class CharController;
class IDataFileProvider;
class SMk_Spawn;

class AIBrainManager final : public MonoSingletonAuto<AIBrainManager>
{
    REFLECTED_OBJECT(AIBrainManager)

public:
    struct Nearest {
        AIBrain* brain = nullptr;
        float distance = 0; ///< in metres
    };

    TRANSIENT bool globalBrainUpdateSuspended = false;

    void LoadData(IDataFileProvider& provider);
    /// For a figure of a level's spawn point, or of none.
    AIBrain* CreateBrain(std::shared_ptr<SMk_Spawn> spawn, SceneObject& figure, std::string_view behaviour);
    const std::vector<Ref<AIBrain>>& BrainList() const { return brainList; }
    /// Changes actions that the brain has. Whether it has all of them.
    bool SetActionParameters(AIBrain& brain, std::string_view behaviour);
    /// Puts texts in the place of the names that stand for them. One behaviour may become several.
    void DecodeAIStrings(std::vector<std::string>& behaviours, std::string_view source);
    /// With facing, the direction counts too. No brain if there is none.
    Nearest FindNearestEnemy(Vector3 from, Vector3 direction, const AIBrain* ignore, const CharController* targeting, bool facing,
                             bool ignoreHeight);
    void KillAllEnemiesTargetingChar(const CharController& target);

private:
    std::vector<Ref<AIBrain>> brainList;
};
