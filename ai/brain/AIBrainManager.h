// AIBrainManager.h: makes brains from texts, and knows all there are.
#pragma once

#include "core/Singletons.h"
#include "engine/Map.h"

class AIBrain;
class Behaviour;
class CharController;
class SMk_Spawn;

class AIBrainManager final : public MonoSingletonAuto<AIBrainManager>
{
    REFLECTED_OBJECT(AIBrainManager)

public:
    struct Nearest {
        AIBrain* brain = nullptr;
        float distance = 0; ///< in metres
    };

    TRANSIENT bool globalBrainUpdateSuspended = false; ///< while the player leaves the mission or begins it anew

    /// For a figure of a level's spawn point, or of none. A figure that has a brain keeps it, with new actions.
    /// The behaviour is the name of a preset, or a text with "PRESET:" in it: see BehaviourText.h. The spawn point's own goes before it.
    AIBrain* CreateBrain(std::shared_ptr<SMk_Spawn> spawn, SceneObject& figure, std::string_view behaviour);
    /// Some may be inactive. Copy it before you make or end any.
    const std::vector<Ref<AIBrain>>& BrainList() const { return brainList; }
    /// Changes actions that the brain has. Whether it has all of them.
    bool SetActionParameters(AIBrain& brain, std::string_view behaviour);
    /// Puts texts in the place of the names that stand for them. One behaviour may become several.
    void DecodeAIStrings(std::vector<std::string>& behaviours, std::string_view source);
    /// Each text is read once.
    const Behaviour& GetBehaviour(std::string_view text);

    /// Whether it attacks that one now.
    static bool IsBrainTargetingChar(const AIBrain& brain, const CharController& target);
    /// With facing, only what lies in that direction counts. No brain if there is none. Leave out targeting, and it may attack anybody.
    Nearest FindNearestEnemy(Vector3 from, Vector3 direction, const AIBrain* ignore, const CharController* targeting, bool facing,
                             bool ignoreHeight);
    void KillAllEnemiesTargetingChar(const CharController& target);
    /// For developers.
    void KillAllEnemies(bool allowBossKill);

private:
    friend class AIBrain;

    void AddBrain(AIBrain& brain);
    void RemoveBrain(const AIBrain& brain);
    /// Each only once.
    void Report(std::string_view text, const std::vector<std::string>& mistakes);

    std::vector<Ref<AIBrain>> brainList;
    Map<std::string, std::shared_ptr<const Behaviour>> knownBehaviours; ///< by their texts
    Set<std::string> reported;
};
