/*
 * Turns a graph's text into the GraphData that a controller runs on. WhenCreated passes on the
 * component's own path and objects, and Store does the same for any caller.
 */
#include "program/TextGraph.h"

#include "engine/Assets.h"
#include "engine/SceneObject.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphData.h"
#include "graph/runtime/GraphJSON.h"

void TextGraph::WhenCreated()
{
    // Keeps the order, because the text refers to objects by their index.
    const std::vector<Object*> living(objects.begin(), objects.end());
    Store(graph, living, GetSceneObject().RequireComponent<Zub::GraphController>());
}

void TextGraph::Store(const std::string& graph, std::span<Object* const> objects, Zub::GraphController& controller)
{
    const auto readGraph = Zub::GraphJSON::ConstructGraphFromJSON(Assets::ReadFile(graph).value_or(""), objects);
    if (!readGraph)
        throw std::runtime_error(fmt::format("There is no graph {}.", graph));
    const auto data = std::make_shared<Zub::GraphData>();
    data->ConstructDataFromGraph(*readGraph, controller);
    // The graph that was read is just a step on the way; the controller gets the data made from
    // it.
    readGraph->Destroy();
    controller.graphData = data;
}

#include "program/TextGraph.described.h"
