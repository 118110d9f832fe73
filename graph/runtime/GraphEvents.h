// GraphEvents.h: named events that nodes send each other along wires. They arrive within the call that sends them.
#pragma once

#include "graph/runtime/GraphNode.h"

namespace Zub
{

class EventOutput;

struct GraphEventPacket {
    GraphEventPacket(std::string eventName, const EventOutput* broadcastSource, std::vector<reflect::Value> eventData = {})
        : eventName(std::move(eventName)), broadcastSource(broadcastSource), eventData(std::move(eventData)), number(++lastNumber)
    {
    }

    std::string eventName;
    const EventOutput* broadcastSource;
    std::vector<reflect::Value> eventData; ///< as sender and receiver have agreed; empty for none
    std::uint64_t number;                  ///< tells packets apart; a copy has the same

private:
    static inline std::uint64_t lastNumber = 0;
};

/// A node that takes events.
class IGraphNodeEventProcessor
{
public:
    virtual void ProcessEvent(const GraphEventPacket& eventPacket) = 0;

protected:
    ~IGraphNodeEventProcessor() = default;
};

/// Takes the events that are called like it, or all with ConnectorFlags::AcceptAnyEvent, from any number of wires.
class EventInput final : public GraphNodeInputConnectorBase
{
public:
    explicit EventInput(const char* reference, const char* display = "▶ Event", const char* toolTip = "",
                        ConnectorFlags flag = ConnectorFlags::None)
        : GraphNodeInputConnectorBase({reference, display, toolTip}, flag | ConnectorFlags::EventFlow)
    {
    }

    const reflect::Type& GetGenericType() const override;
    /// Its node, or null if that takes no events.
    IGraphNodeEventProcessor* GetProcessor();

private:
    IGraphNodeEventProcessor* processor = nullptr; ///< once it was asked for
};

class EventOutput final : public GraphNodeOutputConnectorBase
{
public:
    explicit EventOutput(const char* reference, const char* display = "Event ▶", const char* toolTip = "")
        : GraphNodeOutputConnectorBase({reference, display, toolTip}, ConnectorFlags::EventFlow | ConnectorFlags::DoNotProcess)
    {
    }

    const reflect::Type& GetGenericType() const override;
    /// The names of the events that it has sent since its node was last run or initialised, a line each: for texts that show them.
    reflect::Value GetValue() override { return names; }

    /// A node that is wired twice gets it twice.
    void BroadcastEvent(const GraphEventPacket& packet);
    void BroadcastEvent(std::string eventName, std::vector<reflect::Value> eventData = {})
    {
        BroadcastEvent(GraphEventPacket(std::move(eventName), this, std::move(eventData)));
    }
    /// An event that is called like the enumerator.
    template<class Enum>
        requires std::is_enum_v<Enum>
    void BroadcastEvent(Enum event, std::vector<reflect::Value> eventData = {})
    {
        BroadcastEvent(ToText(*reflect::TypeOf<Enum>(), static_cast<std::int64_t>(event)), std::move(eventData));
    }

private:
    friend class GraphNode;

    void WhenRead() override;

    static std::string ToText(const reflect::Type& enumeration, std::int64_t value);

    bool keepsNames = false; ///< only if somebody shows them
    std::string names;
};

} // namespace Zub
