// What brains cost on top of what their actions do: at most 3 times a plain loop for a frame, and 2 times the same work by hand for a text.
#include <array>

#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/Callback.h"
#include "engine/World.h"
#include "tests/engine/Allocations.h"

namespace
{

// Does next to nothing in its turns, so that what is measured is the work of the brain around it.
// With weight 0 it is updated but doesn't become active.
class IdleAction : public AIAction
{
    REFLECTED_OBJECT(IdleAction)

public:
    int EvaluateWeight() override { return Evaluation(weight, "IDLE"); }
    void BrainUpdate() override { ++turns; }

    int weight = 0;
    float speed = 0;
    std::string target;
    int turns = 0;
};
DESCRIBE(IdleAction, AIAction){.fields = {FIELD(weight), FIELD(speed), FIELD(target)}};

constexpr int kinds = 15;

/// A brain has one action of each class.
template<int number>
class IdleActionOf final : public IdleAction
{
    // Written out here in place of REFLECTED_OBJECT and DESCRIBE, so that each number has a
    // reflected type of its own; the fields come from IdleAction.
    friend struct reflect::Access;
    using ReflectedSelf = IdleActionOf;
    static constexpr reflect::Members reflectedMembers{};
    static constexpr reflect::Type reflectedType = reflect::ClassType<IdleActionOf, IdleAction>("IdleActionOf", reflectedMembers);
    const reflect::Type& GetActualType() const override { return reflectedType; }
};

// Has to stand above the registrations: objects of one source are initialised in the order of
// their definition, and Register reads these names.
const std::array<std::string, kinds> tokens = [] {
    std::array<std::string, kinds> names;
    for (int i = 0; i < kinds; ++i)
        names[i] = fmt::format("idle{}", i);
    return names;
}();

template<int... number>
std::array<AIActionType, kinds> Register(std::integer_sequence<int, number...>)
{
    // One entry for each number, each tying "idle0" to "idle14" to the class of the same number.
    return {AIActionType(tokens[number], *reflect::TypeOf<IdleActionOf<number>>())...};
}
const auto registrations = Register(std::make_integer_sequence<int, kinds>());

std::string WriteText(int count)
{
    std::string text;
    for (int i = 0; i < count; ++i)
        text += fmt::format("{}:weight=0:speed=1.5:target=player ", tokens[i]);
    return text;
}

std::vector<AIBrain*> MakeBrains()
{
    // Ends the brains of the benchmark before, which would otherwise take part in the frames of
    // this one. Pointers from an earlier call are invalid from here on.
    World::Reset();
    std::vector<AIBrain*> brains;
    // 100 brains with 15 actions make 1500 actions in a frame.
    for (int i = 0; i < 100; ++i)
        brains.push_back(
            AIBrainManager::Instance()->CreateBrain(nullptr, SceneObject::Create("figure"), fmt::format("PRESET: {}", WriteText(kinds))));
    return brains;
}

void BrainFrame(benchmark::State& state)
{
    // Made before the measuring begins, as creating them allocates.
    const std::vector<AIBrain*> brains = MakeBrains();
    MeasureWithoutAllocating(state, [&] {
        for (AIBrain* brain : brains) {
            brain->EachFrame();
            brain->EachFrameLate();
        }
    });
}
BENCHMARK(BrainFrame);

// The yardstick for BrainFrame: the same actions get the calls that a brain must make, in three
// passes, without choosing, sorting or checking anything.
void BrainFrameByPlainLoops(benchmark::State& state)
{
    std::vector<std::vector<AIAction*>> brains;
    for (const AIBrain* brain : MakeBrains())
        for (std::vector<AIAction*>& actions = brains.emplace_back(); const std::string& token : tokens)
            actions.push_back(brain->FindAIAction(token));
    MeasureWithoutAllocating(state, [&] {
        for (const std::vector<AIAction*>& actions : brains) {
            // Nobody uses the sum, so the compiler has to be kept from dropping it.
            for (AIAction* action : actions)
                benchmark::DoNotOptimize(action->EvaluateWeight() + action->GetActionGroup());
            for (AIAction* action : actions)
                action->BrainUpdate();
            for (AIAction* action : actions)
                action->BrainLateUpdate();
        }
    });
}
BENCHMARK(BrainFrameByPlainLoops);

constexpr int actionsOfText = 12;

void ActionsFromKnownText(benchmark::State& state)
{
    AIBrain& brain = *MakeBrains().front();
    const std::string text = WriteText(actionsOfText);
    for ([[maybe_unused]] auto _ : state) {
        brain.SetAIActions(text);
        // The frame runs all 100 brains, which would drown the cost of one text.
        state.PauseTiming();
        World::Frame(0); // In which the old ones end.
        state.ResumeTiming();
    }
}
// The library would otherwise choose the count by the measured time alone, and the paused frames
// would make the run very long.
BENCHMARK(ActionsFromKnownText)->Iterations(20000);

template<int... number>
void MakeByHand(AIBrain& brain, std::integer_sequence<int, number...>)
{
    // The same values as WriteText gives, and the action is registered before it is initialised,
    // so that it has its brain by then.
    const auto add = [&](const std::shared_ptr<IdleAction>& action) {
        action->weight = 0;
        action->speed = 1.5f;
        action->target = "player";
        brain.RegisterAIAction(action);
        action->InitialiseAction();
    };
    (add(std::make_shared<IdleActionOf<number>>()), ...);
}

void ActionsByHand(benchmark::State& state)
{
    AIBrain& brain = *MakeBrains().front();
    for ([[maybe_unused]] auto _ : state) {
        // The old actions have to go first, since RegisterAIAction refuses one that the brain has
        // already.
        brain.SetAIActions("");
        MakeByHand(brain, std::make_integer_sequence<int, actionsOfText>());
        state.PauseTiming();
        World::Frame(0);
        state.ResumeTiming();
    }
}
BENCHMARK(ActionsByHand)->Iterations(20000);

} // namespace
