/*
 * Ties the life of a graph to the callbacks of a component. Creation or enabling builds it from
 * stored data, and each update revives ended paths, tells the subscribers and then runs one step.
 * Whatever is set through ModifyProperty is remembered with its earlier value, and put back before
 * the next graph is built from data.
 */
#include "graph/runtime/GraphController.h"

#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphData.h"
#include "ui/framework/root/UIManager.h"

namespace Zub
{

GraphController::~GraphController() = default;

void GraphController::SetGraph(std::shared_ptr<Graph> newGraph)
{
    // The new graph is in place before the old one ends, so a node that asks the controller
    // meanwhile finds the new one.
    if (const auto old = std::exchange(graph, std::move(newGraph)))
        old->Destroy();
    if (graph)
        graph->SetController(this);
}

void GraphController::WhenCreated()
{
    if (!resetOnEnable)
        BuildGraph();
}

void GraphController::WhenEnabled()
{
    if (resetOnEnable && graphData) {
        eventOnDisable();
        if (updated || !graph)
            BuildGraph();
    }
    updated = false;
    eventOnEnable();
}

void GraphController::BuildGraph()
{
    if (!graphData)
        return;
    // Comes first, so that the new graph records the original values and not those its predecessor
    // left.
    RestoreModifiedProperties();
    graphData->ConstructGraphFromData(*this);
}

void GraphController::Update()
{
    updated = true;
    if (!graph)
        return;
    graph->ResetTerminatedExecutionNodes();
    eventUpdate();
    if (graph) // Whoever was told may have ended it.
        graph->Execute(Graph::GetDeltaTime());
}

void GraphController::ModifyProperty(Object* instance, std::string_view propertyName, const reflect::Value& value)
{
    if (const reflect::Property* property = instance ? instance->GetType().FindProperty(propertyName) : nullptr)
        ModifyProperty(*instance, *property, value);
}

void GraphController::ModifyProperty(Object& instance, const reflect::Property& property, const reflect::Value& value)
{
    if (!property.set)
        return;
    ModifiedObject& modified = modifiedObjects[instance.GetInstanceId()];
    modified.object = &instance;
    // Only the first change records a value: after 1, 2, 3 the entry still holds 1.
    if (std::ranges::find(modified.properties, &property, [](const auto& each) { return each.first; }) == modified.properties.end())
        modified.properties.emplace_back(&property, property.get(&instance, nullptr));
    reflect::Member{&property}.Set(&instance, value);
}

void GraphController::RestoreModifiedProperties()
{
    // Emptied before the loop, so a setter that modifies properties again fills a fresh map and
    // doesn't disturb this one.
    const auto modified = std::exchange(modifiedObjects, {});
    for (const auto& [id, each] : modified)
        for (const auto& [property, value] : each.properties)
            if (each.object)
                reflect::Member{property}.Set(each.object.Get(), value);
}

std::string GraphController::LocalEventID(std::string_view eventID) const
{
    // The cast keeps negative ids free of a sign: -1 gives "FFFFFFFF".
    return fmt::format("{}{:X}", eventID, static_cast<std::uint32_t>(GetInstanceId()));
}

} // namespace Zub

#include "graph/runtime/GraphController.described.h"
