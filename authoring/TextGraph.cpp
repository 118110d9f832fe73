/*
 * Turns graphs written as text into the graph data of controllers. StoreAll goes through the
 * TextGraph components of an object tree; Store parses the text of one and hands the data to the
 * GraphController on the same object. Then the TextGraph is destroyed.
 */
#include "authoring/TextGraph.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphData.h"
#include "graph/runtime/GraphJSON.h"

void TextGraph::StoreAll(SceneObject& object, const std::filesystem::path& folder)
{
    for (TextGraph* text : object.GetComponentsInChildren<TextGraph>(true)) {
        try {
            text->Store(folder);
        } catch (...) {
            Log::Exception(text->graph);
        }
        // Done after a failure too, so that no TextGraph stays behind.
        World::DestroyImmediate(text);
    }
}

void TextGraph::Store(const std::filesystem::path& folder) const
{
    const std::optional<std::string> text = Files::Read(folder / graph);
    if (!text)
        throw std::runtime_error("There is no such file.");
    std::vector<std::string> mistakes;
    const std::vector<Object*> living(objects.begin(), objects.end());
    const auto readGraph = Zub::GraphJSON::ConstructGraphFromJSON(*text, living, &mistakes);
    if (!readGraph)
        throw std::runtime_error(fmt::format("{}: there is no graph in it.", graph));
    for (const std::string& mistake : mistakes)
        Log::Error(fmt::format("{}: {}", graph, mistake));
    // Looked for after parsing, so a text without a graph leaves no new controller behind.
    auto* controller = GetSceneObject().GetComponent<Zub::GraphController>();
    if (!controller)
        controller = &GetSceneObject().AddComponent<Zub::GraphController>();
    const auto data = std::make_shared<Zub::GraphData>();
    data->ConstructDataFromGraph(*readGraph, *controller);
    // The data must be built by now, as it is made from this graph.
    readGraph->Destroy();
    controller->graphData = data;
}

#include "authoring/TextGraph.described.h"
