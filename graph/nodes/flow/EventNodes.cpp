// Nodes at which a path begins when something happens, and those that tell others of it.
#include "core/EventManager.h"
#include "engine/input/Input.h"
#include "engine/physics/Contact.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"
#include "graph/runtime/GraphEvents.h"

namespace Zub
{

namespace
{

// ---- What the controller tells

template<auto event>
class ControllerEvent final : public EventNode
{
public:
    // The event is a template argument, a pointer to a member of the controller, so one class
    // serves all events without arguments. A graph without a controller leaves the node silent.
    void Create() override
    {
        if (GraphController* controller = GetGraph().GetController())
            (controller->*event).Add(Bind<&ControllerEvent::Hear>(this));
    }
    void Destroy() override
    {
        // Must name the same method and object as in Create, or the controller would keep a
        // callback to a node that is gone.
        if (GraphController* controller = GetGraph().GetController())
            (controller->*event).Remove(Bind<&ControllerEvent::Hear>(this));
    }

private:
    void Hear() { eventReceived = true; }
};

// Splits hearing from acting. The callbacks only note the latest contact and which output it
// belongs to; Execute later picks that up, fills the outputs and chooses the path. There is room
// for one contact, so a later one replaces an earlier one that has not been told yet.
class OnCollision final : public ExecutionNode
{
public:
    void Create() override
    {
        if (GraphController* controller = GetGraph().GetController()) {
            controller->eventOnCollisionEnter.Add(Bind<&OnCollision::HearBegin>(this));
            controller->eventOnCollisionStay.Add(Bind<&OnCollision::HearUpdate>(this));
            controller->eventOnCollisionExit.Add(Bind<&OnCollision::HearEnd>(this));
        }
    }
    void Destroy() override
    {
        if (GraphController* controller = GetGraph().GetController()) {
            controller->eventOnCollisionEnter.Remove(Bind<&OnCollision::HearBegin>(this));
            controller->eventOnCollisionStay.Remove(Bind<&OnCollision::HearUpdate>(this));
            controller->eventOnCollisionExit.Remove(Bind<&OnCollision::HearEnd>(this));
        }
    }

private:
    void HearBegin(const Contact& contact) { Hear(begin, contact); }
    void HearUpdate(const Contact& contact)
    {
        // A pending begin is not overwritten by an update, or the path for it would never run.
        // Enter, stay, stay before the next run gives Begin with the contact of the enter. An end
        // does replace both: enter, stay, exit gives End.
        if (received != &begin) // One frame can hold several steps of the physics.
            Hear(update, contact);
    }
    void HearEnd(const Contact& contact) { Hear(end, contact); }
    void Hear(const FlowOutput& output, const Contact& contact)
    {
        received = &output;
        // Copied, because Execute uses it after the callback has returned.
        lastContact = contact;
    }

    Next Execute(float /*timeStep*/) override
    {
        // Taking the pointer out makes sure that one contact is told once. The next run finds null
        // and waits.
        const FlowOutput* const output = std::exchange(received, nullptr);
        if (!output)
            return Next::Wait;
        collider = lastContact.collider;
        // The points are moved out instead of copied, so lastContact has none left afterwards. The
        // other members stay.
        points = MakeArray(std::exchange(lastContact.points, {}));
        // Without a collider, object and transform become null instead of keeping those of the
        // contact before.
        object = lastContact.collider ? &lastContact.collider->GetSceneObject() : nullptr;
        impulse = lastContact.impulse;
        velocity = lastContact.relativeVelocity;
        body = lastContact.body;
        transform = lastContact.collider ? &lastContact.collider->GetTransform() : nullptr;
        // The outputs above are set even if nothing is wired to the chosen path. In that case the
        // node waits for the next contact instead of following an output that leads nowhere.
        return output->GetTarget() ? Next(*output) : Next::Wait; // Other paths may read them.
    }

    FlowOutput begin{"EXB", "Begin ▶", "Called when collision begins"};
    FlowOutput update{"EXU", "Update ▶", "Called whilst collision is active"};
    FlowOutput end{"EXE", "End ▶", "Called when collision ends"};
    Output<Ref<Collider>> collider{"COL", "Collider", "The Collider We Hit"};
    Output<Array<ContactPoint>> points{"CON", "Contacts", "Array of Contact Points"};
    Output<Ref<SceneObject>> object{"GO", "GameObject", "The GameObject Whose Collider We Hit"};
    Output<Vector3> impulse{"IMP", "Impulse", "The Total Impulse Applied to Resolve The Collision"};
    Output<Vector3> velocity{"REV", "Relative Velocity", "The Relative Linear Velocity of the Two Colliding Objects"};
    Output<Ref<Rigidbody>> body{"RB", "Rigidbody", "The Rigidbody We Hit"};
    Output<Ref<Transform>> transform{"TF", "Transform", "The Transform of the Object We Hit"};
    // Points to begin, update or end of this same node and is compared by address. Null means that
    // no contact is pending.
    const FlowOutput* received = nullptr; ///< where the path is to go on
    Contact lastContact;
};

// ---- Events of the whole application. Local ones reach only the graph that sends them.

/// Empty for none.
std::string GetEventName(const GraphNode& node, const Text& event, bool isLocal)
{
    // The && operators bind more tightly than ?:, so the whole chain is one condition.
    // LocalEventID therefore never gets an unset or empty name; both come out as an empty string,
    // and callers need to check only for that.
    const GraphController* const controller = node.GetGraph().GetController();
    return event && !event->empty() && isLocal && controller ? controller->LocalEventID(*event) : event.value_or("");
}

// The controller goes along as the source of the event. Listener::Hear compares it with its own
// controller to tell whether the event came from its graph.
void BroadcastEvent(const GraphNode& node, const Text& event, bool isLocal)
{
    if (const std::string name = GetEventName(node, event, isLocal); !name.empty())
        EventManager::BroadcastEvent(name, node.GetGraph().GetController());
}

/// Listens while its controller is enabled.
class Listener final : public EventNode
{
public:
    void Create() override
    {
        GraphController* const controller = GetGraph().GetController();
        if (!controller)
            return;
        // These two callbacks stay for the life of the node, while the one at the EventManager
        // comes and goes with the controller being enabled.
        controller->eventOnEnable.Add(Bind<&Listener::AddListener>(this));
        controller->eventOnDisable.Add(Bind<&Listener::RemoveListener>(this));
        // The controller may have been enabled before this node was created, and then no enable
        // event would come to start the listening.
        if (controller->IsActiveAndEnabled())
            AddListener();
    }
    void Destroy() override
    {
        // Done before the controller is looked up and whether or not there is one, because the
        // EventManager is static and does not belong to the controller.
        RemoveListener();
        if (GraphController* controller = GetGraph().GetController()) {
            controller->eventOnEnable.Remove(Bind<&Listener::AddListener>(this));
            controller->eventOnDisable.Remove(Bind<&Listener::RemoveListener>(this));
        }
    }

private:
    void AddListener()
    {
        // Makes repeated calls harmless: the former registration goes first, so there is at most
        // one for this node.
        RemoveListener();
        // The inputs are read only now. A change to the event or to Local while listening alters
        // the registered name at the next enabling, not at once.
        name = GetEventName(*this, event, isLocal);
        if (!name.empty())
            EventManager::AddListener(name, Bind<&Listener::Hear>(this));
    }
    void RemoveListener()
    {
        // Removes the name that was registered, not the one the input holds now, which may be
        // different. The exchange empties it as well, so a second call does nothing.
        if (!name.empty())
            EventManager::RemoveListener(std::exchange(name, ""), Bind<&Listener::Hear>(this));
    }
    void Hear(Component* source, EventArguments* /*arguments*/)
    {
        GraphController* const controller = GetGraph().GetController();
        // Local is read again with each event, and then only events sent by the own controller
        // count.
        if (isLocal && source != controller)
            return;
        // The order matters: properties first get their old values back, then the graph begins
        // anew from them.
        if (resetsGraph) {
            if (controller)
                controller->RestoreModifiedProperties();
            GetGraph().Initialise(true);
        }
        // Set last, so that nothing the reset does to this node can wipe out the event that caused
        // it.
        eventReceived = true;
    }

    Input<Text> event{"EV", "Event", "Event to listen for"};
    Input<bool> isLocal{"LO", "Local", "Listen only for events from this graph"};
    Input<bool> resetsGraph{"RG", "Reset Graph", "Resets graph when event is received"};
    std::string name; ///< for which it listens now; empty for none
};

class Broadcast final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        BroadcastEvent(*this, event, isLocal);
        return then;
    }

    Input<Text> event{"EV", "Event", "Event to Broadcast"};
    Input<bool> isLocal{"LO", "Local", "Broadcast only to this graph"};
    FlowOutput then{"EX"};
};

// ---- Events that travel along wires

class EventFlowListener final : public EventNode, public IGraphNodeEventProcessor
{
public:
    void ProcessEvent(const GraphEventPacket& eventPacket) override
    {
        // An unset name matches no event. The comparison is exact, and data in the packet is
        // ignored.
        if (const Text name = event; name && eventPacket.eventName == *name)
            eventReceived = true;
    }

private:
    EventInput events{"EVF", "▶ Event", "Event Flow", ConnectorFlags::AcceptAnyEvent};
    Input<Text> event{"EV", "Event", "Event to listen for"};
};

/// Tells the whole application of all events that reach it.
class EventFlowBroadcast final : public ExecutionNode, public IGraphNodeEventProcessor
{
public:
    /// What comes between two runs of the path is kept for the next one. Only when the graph begins anew, it is forgotten.
    void Initialise() override
    {
        // The state is looked at before the base class runs, since it might not be New any more
        // afterwards.
        if (state == New)
            received.clear();
        ExecutionNode::Initialise();
    }
    void ProcessEvent(const GraphEventPacket& eventPacket) override
    {
        // With 10'000 names waiting, the next one is dropped with a complaint, and those already
        // kept are still told.
        if (received.size() < maximumReceived)
            received.push_back(eventPacket.eventName);
        else
            GetGraph().Complain(*this, "has too many events to tell");
    }

private:
    static constexpr std::size_t maximumReceived = 10'000; // Its path may wait for ever.

    Next Execute(float /*timeStep*/) override
    {
        // The list is taken out before anything is sent. A listener may cause new events that
        // reach this node during the loop; they go into the fresh list and wait for the next run,
        // while the loop walks its own copy undisturbed.
        for (const std::string& event : std::exchange(received, {}))
            BroadcastEvent(*this, event, isLocal);
        return then;
    }

    EventInput events{"EV", "▶", "", ConnectorFlags::AcceptAnyEvent};
    Input<bool> isLocal{"LO", "Local", "Broadcast only to this graph"};
    FlowOutput then{"EX"};
    std::vector<std::string> received;
};

/// Hands events to another node. The path goes on once one came that tells nothing but its name.
class EventProcessorBroadcast final : public ExecutionNode, public IGraphNodeEventProcessor
{
public:
    void Initialise() override
    {
        ExecutionNode::Initialise();
        // The one place where the flag is cleared. Once a fitting event has come, each run of the
        // path goes on until the node is initialised again.
        goesOn = false;
    }
    void ProcessEvent(const GraphEventPacket& eventPacket) override
    {
        // If the processor is this node, the call below comes back here again and again; the
        // effort ends that by refusing further calls.
        const detail::Effort effort; // It may be this node.
        IGraphNodeEventProcessor* const receiver = processor;
        // An event without a receiver is dropped, and it does not let the path go on either.
        if (!receiver || !detail::Effort::IsAllowed())
            return;
        receiver->ProcessEvent(eventPacket);
        // An event with data is handed over just the same, but the path keeps waiting.
        if (eventPacket.eventData.empty())
            goesOn = true;
    }

private:
    Next Execute(float /*timeStep*/) override { return goesOn ? then : Next::Wait; }

    EventInput events{"EV", "▶", "", ConnectorFlags::AcceptAnyEvent};
    Input<IGraphNodeEventProcessor*> processor{"EP", "Event Processor", "IGraphNodeEventProcessor to receive the event", nullptr};
    FlowOutput then{"EX"};
    bool goesOn = false;
};

// ---- What the player does

class KeyEvent final : public ExecutionNode
{
    // At most one output is chosen in a run, and the order decides which. A key that has just gone
    // down can also count as held, so the press is asked for first. Pressed in frame 1, kept down
    // in 2 and 3 and released in 4, it gives Down, Held, Held, Up.
    Next Execute(float /*timeStep*/) override
    {
        const KeyCode wanted = key;
        if (::Input::WentDown(wanted))
            return down;
        if (::Input::IsHeld(wanted))
            return held;
        return ::Input::WentUp(wanted) ? up : Next::Wait;
    }

    Input<KeyCode> key{"KC", "Key Code", "Key Code"};
    FlowOutput down{"EXD", "Down ▶"};
    FlowOutput held{"EXH", "Held ▶"};
    FlowOutput up{"EXU", "Up ▶"};
};

class TouchEvent final : public ExecutionNode
{
    Next Execute(float /*timeStep*/) override
    {
        const std::int32_t wanted = finger;
        const auto touches = ::Input::GetTouches();
        // Found by the finger's ID and not by its place in the list, which may shift when other
        // fingers come and go. Without a match the path waits, and the touch output keeps its last
        // value.
        const auto found = std::ranges::find(touches, wanted, &Touch::fingerId);
        if (found == touches.end())
            return Next::Wait;
        // Set before a path is chosen, so that nodes on that path already read this touch.
        touch = *found;
        switch (found->phase) {
        case TouchPhase::Began:
            return began;
        case TouchPhase::Moved:
            return moved;
        case TouchPhase::Stationary:
            return stationary;
        case TouchPhase::Ended:
            return ended;
        case TouchPhase::Canceled:
            return cancelled;
        }
        // Reached only with a phase that is none of the cases above.
        return Next::Wait;
    }

    Input<std::int32_t> finger{"FIN", "Finger ID", "Finger ID", 1};
    FlowOutput began{"EXB", "Began ▶"};
    FlowOutput moved{"EXM", "Moved ▶"};
    FlowOutput stationary{"EXS", "Stationary ▶"};
    FlowOutput ended{"EXE", "Ended ▶"};
    FlowOutput cancelled{"EXC", "Cancelled ▶"};
    Output<Touch> touch{"TOU", "Touch", "Touch"};
};

// The first three nodes are one template with different events of the controller; another event
// without arguments needs only a line here. Events that pass arguments need a class like
// OnCollision, as Hear takes none.
const NodeType nodes[] = {
    Node<ControllerEvent<&GraphController::eventOnEnable>>("GraphNodeEventOnEnable", "Event/OnEnable"),
    Node<ControllerEvent<&GraphController::eventOnDisable>>("GraphNodeEventOnDisable", "Event/OnDisable"),
    Node<ControllerEvent<&GraphController::eventUpdate>>("GraphNodeEventUpdate", "Event/Update"),
    Node<OnCollision>("GraphNodeEventOnCollision", "Event/OnCollision"),
    Node<Listener>("GraphNodeEventListener", "Event/Listener <Broadcast>"),
    Node<Broadcast>("GraphNodeEventBroadcast", "Event/Broadcast"),
    Node<EventFlowListener>("GraphNodeEventEventFlow", "Event/Listener <EventFlow>"),
    Node<EventFlowBroadcast>("GraphNodeEventBroadcastEventFlow", "Event/Broadcast <EventFlow>"),
    Node<EventProcessorBroadcast>("GraphNodeEventBroadcastEventProcessor", "Event/Broadcast <IGraphNodeEventProcessor>"),
    Node<KeyEvent>("GraphNodeEventKey", "Event/Key"),
    Node<TouchEvent>("GraphNodeEventTouch", "Event/Touch"),
};

} // namespace

} // namespace Zub
