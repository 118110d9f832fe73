#include "program/range/LampRow.h"

#include "engine/Assets.h"
#include "engine/World.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphData.h"
#include "graph/runtime/GraphJSON.h"
#include "timeline/TimelineController.h"

void LampRow::WhenCreated()
{
    StoreGraph();
    for (std::int32_t i = 0; i < count; ++i) {
        SceneObject& copy = World::InstantiateInactive(*lamp, &GetTransform());
        copy.GetTransform().SetLocalPosition({static_cast<float>(i) * distance, 0, 0});
        copy.SetActive(true);
    }
}

void LampRow::StoreGraph() const
{
    Object* const objects[] = {&lamp->GetTransform(), &lamp->RequireComponent<TimelineController>()};
    const auto readGraph = Zub::GraphJSON::ConstructGraphFromJSON(Assets::ReadFile(graph).value_or(""), objects);
    if (!readGraph)
        throw std::runtime_error(fmt::format("There is no graph {}.", graph));
    auto& controller = lamp->RequireComponent<Zub::GraphController>();
    const auto data = std::make_shared<Zub::GraphData>();
    data->ConstructDataFromGraph(*readGraph, controller);
    readGraph->Destroy();
    controller.graphData = data;
}

#include "program/range/LampRow.described.h"
