/*
 * Stores the graph in one lamp first, then lines up copies of that lamp along the local x axis.
 */
#include "program/range/LampRow.h"

#include "engine/World.h"
#include "graph/runtime/GraphController.h"
#include "program/TextGraph.h"
#include "timeline/TimelineController.h"

void LampRow::WhenCreated()
{
    Object* const objects[] = {&lamp->GetTransform(), &lamp->RequireComponent<TimelineController>()};
    TextGraph::Store(graph, objects, lamp->RequireComponent<Zub::GraphController>());
    for (std::int32_t i = 0; i < count; ++i) {
        // Inactive until it has its place, so nothing in it wakes at the wrong spot: at a distance
        // of 0.2, copy 3 stands at 0.6.
        SceneObject& copy = World::InstantiateInactive(*lamp, &GetTransform());
        copy.GetTransform().SetLocalPosition({static_cast<float>(i) * distance, 0, 0});
        copy.SetActive(true);
    }
}

#include "program/range/LampRow.described.h"
