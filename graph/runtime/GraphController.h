// GraphController.h: runs a graph on a scene object.
#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Map.h"
#include "graph/runtime/GraphDataStream.h"

namespace Zub
{

class Graph;
struct GraphData;

/// Each frame is a step of its graph, which it builds from stored data when it is enabled.
class GraphController : public Component
{
    REFLECTED_OBJECT(GraphController)

public:
    /// Whom it tells of what happens to it. Each is told once, however often it subscribes.
    template<class Signature>
    class Subscribers : public Event<Signature>
    {
    public:
        void Add(const Callback<Signature>& subscriber)
        {
            this->Remove(subscriber);
            Event<Signature>::Add(subscriber);
        }
    };

    ~GraphController() override;

    /// Null if there is none.
    Graph* GetGraph() const { return graph.get(); }
    /// Ends the graph that it had. The new one is initialised by whoever made it.
    void SetGraph(std::shared_ptr<Graph> newGraph);

    // The stored graph. Copies of the object share its nodes and wires, and have its values each for themselves.

    std::shared_ptr<const GraphData> graphData; ///< null if others make the graph
    /// Whether it begins anew each time that this is enabled, unless no frame has passed since the last time. Otherwise it is built once
    /// and goes on where it was.
    bool resetOnEnable = true;
    GraphDataStream defaultValueStream;
    std::vector<GraphDataStream::StreamAccessor> defaultValueStreamAccessor;
    GraphDataStream variablesStream;
    std::vector<GraphDataStream::StreamAccessor> variableStreamAccessor;
    bool isThread = false; ///< made by a node, to run a part of another graph

    /// One step at once. It also comes in each frame.
    void Update();

    /// Sets a property by its name, and keeps what it was before the first change. Without such a property nothing happens.
    void ModifyProperty(Object* instance, std::string_view propertyName, const reflect::Value& value);
    /// Sets a property that was looked up already, and keeps what it was before the first change.
    void ModifyProperty(Object& instance, const reflect::Property& property, const reflect::Value& value);
    void RestoreModifiedProperties();

    /// The name of an event that only this controller's graph hears: "ShowFF".
    std::string LocalEventID(std::string_view eventID) const;

    TRANSIENT Subscribers<void()> eventOnEnable;
    TRANSIENT Subscribers<void()> eventOnDisable;
    TRANSIENT Subscribers<void()> eventUpdate; ///< in each frame, before the step
    TRANSIENT Subscribers<void(const Contact&)> eventOnCollisionEnter;
    TRANSIENT Subscribers<void(const Contact&)> eventOnCollisionStay;
    TRANSIENT Subscribers<void(const Contact&)> eventOnCollisionExit;

    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override { eventOnDisable(); }
    void EachFrame() override { Update(); }
    void WhenContactBegins(const Contact& contact) override { eventOnCollisionEnter(contact); }
    void WhenContactLasts(const Contact& contact) override { eventOnCollisionStay(contact); }
    void WhenContactEnds(const Contact& contact) override { eventOnCollisionExit(contact); }
    void WhenDestroyed() override { SetGraph(nullptr); }

private:
    struct ModifiedObject {
        Ref<Object> object;
        /// What they were, in the order of the first changes.
        std::vector<std::pair<const reflect::Property*, reflect::Value>> properties;
    };

    void BuildGraph();

    std::shared_ptr<Graph> graph;
    bool updated = true;                               ///< since it was last enabled. The first time, it builds its graph in any case.
    Map<std::int32_t, ModifiedObject> modifiedObjects; ///< by their instance id
};

} // namespace Zub
