// The speed that transitions have to hold against tweens.
#include <benchmark/benchmark.h>

#include "engine/Tween.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphNode.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/UIBorder.h"

using namespace Zub;

namespace
{

constexpr float seconds = 1e6f; ///< that everything lasts
constexpr float end = 1e6f;     ///< so that each step changes something

// A canvas with 100 borders, the same load for both benchmarks. Each benchmark changes three
// properties of every border, so one iteration has 300 values to work out and write.
struct Screenful : Interface {
    Screenful()
    {
        auto& canvas = UIElement::Create<UICanvas>(root);
        for (int i = 0; i < 100; ++i)
            elements.push_back(&UIElement::Create<UIBorder>(&canvas));
        parent = &canvas;
        World::Frame(0.01f);
    }
    UIElement* parent;
    std::vector<UIElement*> elements;
};

/// At most 3 times as long as TweenElements.
void EaseElements(benchmark::State& state)
{
    const Screenful screen;
    auto& controller = SceneObject::Create("Graph").AddComponent<GraphController>();
    const auto graph = std::make_shared<Graph>();
    controller.SetGraph(graph);
    const auto add = [&](std::string_view type) -> GraphNode& { return *graph->AddGraphNode(reflect::Type::Find(type)); };
    GraphNode& provider = add("GraphNodeUITransitionDataProviderChildrenOfElement");
    // The provider gets the canvas as a default, without a wire, and hands the children on to the
    // transition through DAT.
    provider.FindInputConnector<Ref<UIElement>>("ELP")->SetDefault(screen.parent);
    GraphNode& transition = add("GraphNodeUITransitionController");
    provider.FindOutputConnector("DAT")->AddConnection(*transition.FindInputConnector("DAT"));
    // All three eases hang on the one EVO output, so each of them hears of the same elements. They
    // stand against the angle, scale and offset tweens below; the scale is a Vector3 here, of
    // which an element takes x and y.
    for (const auto& [type, value] : std::initializer_list<std::pair<const char*, reflect::Value>>{
             {"GraphNodeUIEaseAngle", end}, {"GraphNodeUIEaseScale", Vector3::one * end}, {"GraphNodeUIEaseOffset", Vector2::one * end}}) {
        GraphNode& ease = add(type);
        ease.FindInputConnector<float>("D")->SetDefault(seconds);
        ease.FindInputConnector("E")->SetDefaultValue(value);
        transition.FindOutputConnector("EVO")->AddConnection(*ease.FindInputConnector("EVI"));
    }
    graph->Initialise(false);
    graph->Execute(0); // All begin in the second step.
    // With 1e6 seconds to reach 1e6, a linear step of 0.1 seconds adds 0.1, and it would take ten
    // million iterations to get to the end.
    for (auto _ : state)
        graph->Execute(0.1f);
    // A graph that is wired wrongly would do nothing and seem very fast, so the result is looked
    // at after the loop.
    if (screen.elements.back()->GetAngle() == 0)
        state.SkipWithError("Nothing moves.");
}
BENCHMARK(EaseElements);

void TweenElements(benchmark::State& state)
{
    const Screenful screen;
    for (UIElement* element : screen.elements) {
        SceneObject& object = element->GetSceneObject();
        // The type of the target picks the tween: float for the angle, Vector2 for the other two.
        const auto start = [&](auto to, auto step) {
            Tween::Start<decltype(to)>(object, {.to = to, .duration = seconds, .time = TweenTime::Manual, .step = step});
        };
        start(end, Bind<&UIElement::SetAngle>(element));
        start(Vector2::one * end, Bind<&UIElement::SetScale>(element));
        start(Vector2::one * end, Bind<&UIElement::SetOffset>(element));
    }
    World::Frame(0); // They begin after the frame in which they are started.
    for (auto _ : state) {
        *Tween::manualDelta = 0.1f;
        // Manual tweens advance by manualDelta, which is set before each update so that both
        // benchmarks go on by 0.1 seconds an iteration.
        Tween::UpdateAll();
    }
    if (screen.elements.back()->GetAngle() == 0)
        state.SkipWithError("Nothing moves.");
}
BENCHMARK(TweenElements);

} // namespace
