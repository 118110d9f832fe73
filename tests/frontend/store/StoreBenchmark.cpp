/*
 * Measures what purchase buttons and questions about adverts cost in frames in which nothing
 * happens, compared with 100 components that do nothing. One function serves all three cases: the
 * argument decides which components are created and whether zones are asked. The measured part
 * then runs the same two steps for each case and mustn't allocate memory. The goals name the cases
 * by number, so the order of the enumeration has to fit them.
 */
#include <benchmark/benchmark.h>

#include "engine/Assets.h"
#include "engine/Files.h"
#include "frontend/store/AdManager.h"
#include "tests/SpeedGoals.h"
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "ui/shell/XUIPurchaseButton.h"

/// Does nothing in each frame.
class StoreIdler final : public Component
{
    REFLECTED_OBJECT(StoreIdler)

public:
    void EachFrame() override {}
};

DESCRIBE(StoreIdler, Component){};

namespace
{

// ---- A frame of 30 purchase buttons in which nothing changes, and one that asks all zones for adverts, take at most as long as one of 100
// idle components, and no memory.

enum Content { Idlers, Buttons, Zones };

void IdleFrame(benchmark::State& state)
{
    const Interface ui;
    Files::packageFolder = "sample";
    std::vector<Component*> components;
    if (state.range(0) == Idlers)
        for (int i = 0; i < 100; ++i)
            components.push_back(&SceneObject::Create("Idle").AddComponent<StoreIdler>());
    if (state.range(0) == Buttons)
        for (int i = 0; i < 30; ++i) {
            SceneObject& object = World::Instantiate(*Assets::Load<SceneObject>("templates/widgets/PurchaseButton.json"));
            // The widgets are bound before the button is used, as Show writes to them.
            Widget::BindAll(object);
            auto& button = object.RequireComponent<XUIPurchaseButton>();
            // Alternates between two currencies, so that 15 buttons show each.
            button.Show({.cost = i % 2 == 0 ? "commodityCash:100" : "commodityCrystals:5"});
            // One frame runs in advance, so that what a button does or allocates only the first
            // time stays out of the measurement.
            button.EachFrame();
            components.push_back(&button);
        }
    const AdManager& adverts = *AdManager::Instance();
    const auto ask = [&] {
        // The case is part of the loop condition, so the other two cases skip it at once.
        // DoNotOptimize keeps the compiler from dropping the unused answers.
        for (std::size_t zone = 0; state.range(0) == Zones && zone < AdManager::zoneCount; ++zone)
            benchmark::DoNotOptimize(adverts.AreViewCriteriaMet(static_cast<AdManager::Zone>(zone)));
    };
    // Asked once before measuring, for the same reason as the first frame of the buttons.
    ask();
    MeasureWithoutAllocating(state, [&] {
        for (Component* each : components)
            each->EachFrame();
        ask();
    });
    World::Reset();
    Files::packageFolder.clear();
}
BENCHMARK(IdleFrame)->ArgName("content")->Arg(Idlers)->Arg(Buttons)->Arg(Zones);
const SpeedGoal quietButtons("A quiet frame of 30 purchase buttons", "IdleFrame/content:1", "100 idle components", "IdleFrame/content:0");
const SpeedGoal askedZones("Asking all zones for adverts", "IdleFrame/content:2", "100 idle components", "IdleFrame/content:0");

} // namespace
