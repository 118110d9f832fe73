/*
 * Carries events from an output to the nodes wired to it, by plain nested calls. BroadcastEvent
 * walks the wires of the output, asks each matching input for its processor and calls that, which
 * may broadcast again before it returns. One depth counter is shared by all outputs, so it bounds
 * the nesting as a whole.
 */
#include "graph/runtime/GraphEvents.h"

#include "graph/runtime/Graph.h"

namespace Zub
{

namespace
{

/// What the wires carry along which events travel.
struct EventFlow {
};

constexpr int maximumDepth = 64;
constexpr std::size_t maximumNames = 1000; ///< letters that somebody may want to read
int depth = 0;                             ///< how many events are being sent within each other

} // namespace

const reflect::Type& EventInput::GetGenericType() const
{
    return *reflect::TypeOf<EventFlow>();
}

IGraphNodeEventProcessor* EventInput::GetProcessor()
{
    // For a node that takes no events this stays null, and the cast is tried again at the next
    // call.
    if (!processor)
        processor = dynamic_cast<IGraphNodeEventProcessor*>(&GetNode());
    return processor;
}

const reflect::Type& EventOutput::GetGenericType() const
{
    return *reflect::TypeOf<EventFlow>();
}

std::string EventOutput::ToText(const reflect::Type& enumeration, std::int64_t value)
{
    const reflect::Enumerator* const enumerator = enumeration.FindEnumerator(value);
    return enumerator ? std::string(enumerator->name) : std::to_string(value);
}

void EventOutput::WhenRead()
{
    // Names are kept from here on; events sent earlier don't show.
    keepsNames = true;
    GetNode().ShowEvents();
}

void EventOutput::BroadcastEvent(const GraphEventPacket& packet)
{
    if (keepsNames && names.size() < maximumNames)
        names += (names.empty() ? "" : "\n") + packet.eventName;
    // With 64 events under way the next one is dropped, though its name may have been kept above.
    // Without the limit, nodes that send to each other in a circle would use up the call stack.
    if (depth == maximumDepth || !detail::Effort::IsAllowed()) {
        GetNode().GetGraph().Complain(GetNode(), "sends an event within too many others");
        return;
    }
    const struct Sending {
        Sending() { ++depth; }
        ~Sending() { --depth; }
        detail::Effort effort;
    } sending;
    for (std::size_t i = 0; i < GetConnections().size(); ++i) { // Who receives it may add wires.
        GraphNodeInputConnectorBase& input = GetConnections()[i]->targetInput;
        if (input.IsEventFlow() && (input.ReadFlag(ConnectorFlags::AcceptAnyEvent) || input.GetReferenceName() == packet.eventName))
            if (IGraphNodeEventProcessor* processor = static_cast<EventInput&>(input).GetProcessor())
                processor->ProcessEvent(packet);
    }
}

} // namespace Zub
