/*
 * Runs a figure by a set of actions weighed anew each frame. InitialiseActions builds the set from
 * a behaviour's text. EachFrame then lets RunActions drop marked actions, pick the heaviest of
 * each group, and deactivate, activate and update them in that order; EachFrameLate follows with
 * the late calls. An action may give the brain others while it is called. ClearOutActions counts
 * that in behaviourCount, by which ForEach and RunActions notice that their list is out of date
 * and stop. Old actions keep their memory until the frame ends, so a call under way can still
 * return.
 */
#include "ai/brain/AIBrain.h"

#include "ai/body/BrainBody.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/BehaviourText.h"
#include "ai/brain/BrainTurn.h"
#include "ai/character/BrainHealth.h"
#include "ai/character/BrainMarker.h"
#include "ai/character/BrainOverrides.h"
#include "ai/movement/AIPathBrain.h"
#include "core/ScratchList.h"
#include "engine/Callback.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/input/InputManager.h"
#include "world/characters/CharController.h"
#include "world/characters/CharacterSkinInstance.h"

namespace
{

/// Its memory stays until the frame ends: a brain may get other actions, or end, while one of the old ones is at work.
class ClearedActions final : public Object
{
    REFLECTED_OBJECT(ClearedActions)

public:
    std::vector<std::shared_ptr<AIAction>> actions;
};
DESCRIBE(ClearedActions, Object){};

/// Actions that weigh less have no turn while one weighs that much.
int FindFloor(int highestWeight)
{
    // The floor is the constant, not the highest weight itself, so several forced actions can run
    // in one frame.
    if (highestWeight >= ActionWeights::FORCE_ACTIVE_NO_OTHERS)
        return ActionWeights::FORCE_ACTIVE_NO_OTHERS;
    if (highestWeight >= ActionWeights::FORCE_ACTIVE)
        return ActionWeights::FORCE_ACTIVE;
    // INTRO counts only when it is exactly the highest weight. Other weights below FORCE_ACTIVE
    // give NEVER, at which RunActions also starts the background actions.
    return highestWeight == ActionWeights::INTRO ? ActionWeights::INTRO : ActionWeights::NEVER;
}

bool AreSuspended()
{
    const AIBrainManager* manager = AIBrainManager::NullableInstance();
    return manager && manager->globalBrainUpdateSuspended;
}

} // namespace

AIBrain::AIBrain()
    : body(std::make_unique<BrainBody>()), health(std::make_unique<BrainHealth>()), marker(std::make_unique<BrainMarker>()),
      overrides(std::make_unique<BrainOverrides>()), turn(std::make_unique<BrainTurn>())
{
}

// Stands here because the header only declares the parts, and unique_ptr needs their full types to
// delete them.
AIBrain::~AIBrain() = default;

// ---- Its actions

const std::string& AIBrain::ActionString() const
{
    return turn->actionString;
}

const std::string& AIBrain::ActiveMultiAction() const
{
    return turn->activeMultiAction;
}

AIAction* AIBrain::FindAIAction(std::string_view token) const
{
    // Current actions come first, so they win over a removed one with the same token.
    for (const Actions* list : std::initializer_list<const Actions*>{&actions, &turn->removedActions})
        for (const auto& action : *list)
            if (action->ActionTokenName() == token)
                return action.get();
    return nullptr;
}

AIAction* AIBrain::FindAction(const reflect::Type& type) const
{
    // Compares type objects by address, so an action of a derived class isn't found;
    // FindActionOfKind takes those too.
    const auto found = std::ranges::find(actions, &type, [](const auto& action) { return &action->GetType(); });
    return found == actions.end() ? nullptr : found->get();
}

AIAction* AIBrain::FindActionOfKind(const reflect::Type& type) const
{
    const auto found = std::ranges::find_if(actions, [&](const auto& action) { return action->GetType().IsA(type); });
    return found == actions.end() ? nullptr : found->get();
}

AIAction* AIBrain::FindActionInChildren(const reflect::Type& type) const
{
    for (const AIBrain* brain : GetComponentsInChildren<AIBrain>(GetSceneObject(), true))
        if (AIAction* found = brain->FindAction(type))
            return found;
    return nullptr;
}

AIAction* AIBrain::FindActionInParents(const reflect::Type& type) const
{
    for (const Transform* at = GetTransform().GetParent(); at; at = at->GetParent())
        if (const auto* brain = at->GetSceneObject().GetComponent<AIBrain>())
            if (AIAction* found = brain->FindAction(type))
                return found;
    return nullptr;
}

bool AIBrain::RegisterAIAction(std::shared_ptr<AIAction> action)
{
    // One action for each class, since FindAction could reach only the first of two.
    if (FindAction(action->GetType()))
        return false;
    action->ownerBrain = this;
    actions.push_back(std::move(action));
    return true;
}

void AIBrain::RemoveAction(const reflect::Type& type)
{
    // Only marks it. RemoveActions takes it out in the next RunActions, as erasing it here would
    // shorten the list under a ForEach that goes by its old count.
    if (AIAction* action = FindAction(type))
        action->removeMeFromBrain = true;
}

void AIBrain::ClearOutActions()
{
    // Counted first, so that a ForEach over the old list stops as soon as its present call
    // returns.
    ++behaviourCount;
    turn->activeActions.clear();
    turn->backgroundActions.clear();
    auto& cleared = World::CreateAsset<ClearedActions>();
    // The brain's list is empty before the first OnRemove, so whatever that call registers doesn't
    // disturb the loop.
    cleared.actions = std::exchange(actions, {});
    for (const auto& action : cleared.actions) {
        // OnRemove still finds its brain in ownerBrain, which is cleared only afterwards.
        action->OnRemove();
        action->ownerBrain = nullptr;
        action->DropCallbacks();
    }
    cleared.actions.insert(cleared.actions.end(), turn->removedActions.begin(), turn->removedActions.end());
    turn->removedActions.clear();
    World::DestroyImmediate(&cleared);
}

void AIBrain::SetAIActions(const std::string& behaviour)
{
    // Works on a copy, because DeactivateAction may itself set other actions, which empties
    // activeActions.
    for (AIAction* action : ScratchList<AIAction*>(turn->activeActions))
        action->DeactivateAction();
    ClearOutActions();
    InitialiseActions(behaviour); // Even if it is the text of an action that goes: that one's memory stays for now.
}

void AIBrain::InitialiseActions(const std::string& behaviour)
{
    const int current = behaviourCount;
    for (const Behaviour::Item& item : AIBrainManager::Instance()->GetBehaviour(behaviour).items) {
        // A class that stands twice in the text gives one action: the second item sets its fields
        // again and initialises it once more.
        AIAction* action = FindAction(*item.type);
        if (!action) {
            auto made = std::static_pointer_cast<AIAction>(item.type->Create());
            action = made.get();
            RegisterAIAction(std::move(made));
        }
        item.SetFields(*action);
        action->InitialiseAction();
        // InitialiseAction may have switched the behaviour. If the count was 3 and is now 4, the
        // inner call has stored its own text and actions, and going on would mix the two.
        if (behaviourCount != current)
            return;
    }
    // Set before LateInit, which comes only when all actions of the text exist, so that they can
    // find each other there.
    turn->actionString = behaviour;
    ForEach(actions, [](AIAction& action) { action.LateInit(); });
}

std::vector<std::string> AIBrain::TokenizeAIStrings(std::vector<std::string> behaviours, std::string_view token,
                                                    std::string_view replacement)
{
    // An empty token is found at any position, so the loop below wouldn't end.
    if (token.empty())
        return behaviours;
    // Goes on behind the replacement, which may contain the token: with "wave" and "wave2", a
    // match at 0 is followed by a search from 5.
    for (std::string& text : behaviours)
        for (std::size_t at = text.find(token); at != std::string::npos; at = text.find(token, at + replacement.size()))
            text.replace(at, token.size(), replacement);
    return behaviours;
}

void AIBrain::SetMultiActionIndex(int index, bool atOnce)
{
    // With three entries, 0 to 2 stand, while 3 or -1 becomes 0. Without entries it is 0 too, and
    // ApplyMultiAction changes nothing.
    turn->multiActionIndex = index >= 0 && index < std::ssize(multiActions) ? index : 0;
    if (atOnce)
        ApplyMultiAction();
}

void AIBrain::ApplyMultiAction()
{
    // Noted first: if a new action asks for another index while it is set up, the two numbers
    // differ again and EachFrame applies that one.
    turn->previousMultiActionIndex = turn->multiActionIndex;
    if (turn->multiActionIndex < 0 || turn->multiActionIndex >= std::ssize(multiActions))
        return;
    const AIMultiAction& chosen = multiActions[turn->multiActionIndex];
    turn->activeMultiAction = chosen.multiActionName;
    SetAIActions(chosen.actionString);
}

// ---- Its life

void AIBrain::LetGo()
{
    if (AIBrainManager* manager = AIBrainManager::NullableInstance())
        manager->RemoveBrain(*this);
    for (const Actions* list : {&actions, &turn->removedActions})
        for (const auto& action : *list)
            action->DropCallbacks();
    marker->spawner = nullptr;
}

void AIBrain::PostCharacterSetup()
{
    // Holds until the next EachFrame, which clears it even if the brain is inactive or suspended.
    turn->isFirstFrame = true;
    ForEach(actions, [](AIAction& action) { action.PostCharacterSetup(); });
}

void AIBrain::PostWeaponAdd()
{
    ForEach(actions, [](AIAction& action) { action.PostWeaponAdd(); });
}

void AIBrain::PoolObject_Start()
{
    ForEach(actions, [](AIAction& action) { action.OnPoolObjectStart(); });
}

void AIBrain::OnPause(bool doPause)
{
    SetEnabled(!doPause);
}

// ---- Its frame

void AIBrain::EachFrame()
{
    turn->isFirstFrame = false;
    FadeSkin();
    if (!brainActive || AreSuspended())
        return;
    if (turn->multiActionIndex != turn->previousMultiActionIndex)
        ApplyMultiAction();
    MeasureSpeed();
    RunActions();
    // Asked after RunActions, so a frame in which the brain dies there adds nothing.
    if (!IsDead())
        health->aliveTime += Time::delta;
}

void AIBrain::FadeSkin()
{
    if (!body->skin)
        return;
    body->skin->FadeOutlineColour();
    body->skin->FadeFlashColour();
}

void AIBrain::MeasureSpeed()
{
    // Avoids a division by zero. In a pause the last speed and position stay as they were.
    if (Time::delta <= 0 || PauseManager::GamePaused())
        return;
    const Vector3 position = GetTransform().GetPosition();
    const Vector3 way = position - turn->vPreviousPosition.value_or(position);
    // Height is left out: a way of (3, 5, 4) in 0.5 seconds gives 5 / 0.5 = 10.
    turn->moveSpeed = std::hypot(way.x, way.z) / Time::delta;
    turn->vPreviousPosition = position;
}

void AIBrain::RemoveActions()
{
    if (std::ranges::none_of(actions, [](const auto& action) { return action->removeMeFromBrain; }))
        return;
    // Shared with removedActions before they are erased, so the plain pointers in RunActions'
    // previous stay good and those actions can still be deactivated.
    for (const auto& action : actions)
        if (action->removeMeFromBrain)
            turn->removedActions.push_back(action);
    std::erase_if(actions, [](const auto& action) { return action->removeMeFromBrain; });
}

int AIBrain::EvaluateActions()
{
    struct Winner {
        int group;
        int weight;
        AIAction* action;
    };
    ScratchList<Winner> winners; // In the order of their groups' first actions.
    int highestWeight = ActionWeights::NEVER;
    const bool isCurrent = ForEach(actions, [&](AIAction& action) {
        action.Evaluate();
        const int weight = action.actionWeight;
        if (weight == ActionWeights::BACKGROUND) {
            if (std::ranges::find(turn->backgroundActions, &action) == turn->backgroundActions.end())
                turn->backgroundActions.push_back(&action);
            return;
        }
        highestWeight = std::max(highestWeight, weight);
        const int group = action.GetActionGroup();
        // Of equal weights the earlier action wins: 10, 30 and 30 in one group leave the second.
        const auto winner = std::ranges::find(winners, group, &Winner::group);
        if (winner == winners.end())
            winners.push_back({group, weight, &action});
        else if (weight > winner->weight)
            *winner = {group, weight, &action};
    });
    // An action has set others while it was weighed, so winners points to old actions, which
    // mustn't get into the new activeActions.
    if (!isCurrent)
        return highestWeight;
    if (highestWeight == ActionWeights::FORCE_ACTIVE_NO_OTHERS)
        turn->backgroundActions.clear();
    turn->activeActions.clear();
    for (const Winner& winner : winners)
        if (winner.weight > 0)
            turn->activeActions.push_back(winner.action);
    return highestWeight;
}

void AIBrain::RunActions()
{
    const int current = behaviourCount;
    // hasLived is exchanged only for a dead brain, so OnDeath goes out once until something sets
    // it again.
    if (IsDead() && std::exchange(health->hasLived, false) && !ForEach(actions, [](AIAction& action) { action.OnDeath(); }))
        return;
    // EvaluateActions overwrites activeActions, so this copy is what shows who has gone and who is
    // new.
    const ScratchList<AIAction*> previous(turn->activeActions);
    RemoveActions();
    const int floor = FindFloor(EvaluateActions());
    if (behaviourCount != current)
        return;
    const auto contains = [](const auto& list, AIAction& action) { return std::ranges::find(list, &action) != list.end(); };
    // Each && lets the next step run only if the last one left the brain its actions.
    const bool isCurrent = ForEach(previous, // First, or they would undo what the new ones do.
                                   [&](AIAction& action) {
                                       if (!contains(turn->activeActions, action))
                                           action.DeactivateAction();
                                   }) &&
                           ForEach(turn->activeActions,
                                   [&](AIAction& action) {
                                       if (!contains(previous, action))
                                           action.ActivateAction();
                                       action.updateStates |= ActionUpdateState::ActiveUpdate;
                                   }) &&
                           ForEach(actions, [&](AIAction& action) {
                               if (action.actionWeight < floor)
                                   return;
                               if (action.actionWeight > 0)
                                   action.updateStates |= ActionUpdateState::AwakeUpdate;
                               action.Update<&AIAction::BrainUpdate, &AIAction::BrainAwakeUpdate, &AIAction::BrainActiveUpdate>();
                           });
    // Background actions get ActivateAction in each such frame, not just in their first.
    if (isCurrent && floor == ActionWeights::NEVER)
        ForEach(turn->backgroundActions, [](AIAction& action) { action.ActivateAction(); });
}

void AIBrain::EachFrameLate()
{
    if (AreSuspended())
        return;
    ForEach(actions, [](AIAction& action) {
        action.Update<&AIAction::BrainLateUpdate, &AIAction::BrainAwakeLateUpdate, &AIAction::BrainActiveLateUpdate>();
    });
    // Taken after the late calls, so that a request from one of them counts in this frame.
    AnimatorController* requested = std::exchange(body->requestedAnimController, nullptr);
    if (requested && requested != body->animController)
        SetAnimController(requested);
}

float AIBrain::CurrentMoveSpeed() const
{
    return turn->moveSpeed;
}

bool AIBrain::IsOnScreen(float widthOff, float heightOff) const
{
    const Camera* camera = Camera::GetMain();
    if (!camera)
        return false;
    const Vector3 place = camera->WorldToViewport(GetTransform().GetPosition());
    // The picture runs from 0 to 1, and z is above 0 in front of the camera. With widthOff 0.1, x
    // may lie between -0.1 and 1.1.
    return place.z > 0 && place.x > -widthOff && place.x < 1 + widthOff && place.y > -heightOff && place.y < 1 + heightOff;
}

// ---- Fingers

bool AIBrain::PressDown(int index)
{
    return Zub::InputManager::TouchBegan(index);
}

bool AIBrain::Press(int index)
{
    return Zub::InputManager::TouchActive(index);
}

bool AIBrain::PressUp(int index)
{
    return Zub::InputManager::TouchEnded(index);
}

std::optional<Vector2> AIBrain::PressPosition(int index)
{
    return Press(index) ? std::optional(Zub::InputManager::TouchPosition(index)) : std::nullopt;
}

#include "ai/brain/AIBrain.described.h"
