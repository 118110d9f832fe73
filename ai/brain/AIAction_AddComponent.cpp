/*
 * Two actions that each add one component to the brain's object when they are initialised, and
 * then ask to be removed at their first evaluation.
 */
#include "ai/brain/AIBrain.h"
#include "world/player/PlayerController.h"

namespace
{

/// Makes a figure of any object, and leaves.
class AIAction_AddComponent : public AIAction
{
    REFLECTED_OBJECT(AIAction_AddComponent)

public:
    // By now InitialiseAction has done the work, so nothing is lost when the action goes.
    int EvaluateWeight() override { return EvaluationForceRemove(); }

protected:
    template<class T>
    void Add()
    {
        SceneObject& figure = OwnerBrain().GetSceneObject();
        // An object that has the component already keeps it with its settings, and doesn't get a
        // second.
        if (!figure.GetComponent<T>())
            figure.AddComponent<T>();
    }
};
DESCRIBE(AIAction_AddComponent, AIAction){};

class AIAction_AddCharController final : public AIAction_AddComponent
{
    REFLECTED_OBJECT(AIAction_AddCharController)

public:
    void InitialiseAction() override { Add<CharController>(); }
};
DESCRIBE(AIAction_AddCharController, AIAction_AddComponent){};

class AIAction_AddPlayerController final : public AIAction_AddComponent
{
    REFLECTED_OBJECT(AIAction_AddPlayerController)

public:
    void InitialiseAction() override { Add<PlayerController>(); }
};
DESCRIBE(AIAction_AddPlayerController, AIAction_AddComponent){};

const AIActionRegistration<AIAction_AddCharController> charController("addcomponent_charcontroller");
const AIActionRegistration<AIAction_AddPlayerController> playerController("addcomponent_playercontroller");

} // namespace
