// GraphNodeUIEaseBase.h: nodes that lead a property of elements from one value to another.
#pragma once

#include "graph/runtime/EaseEvent.h"
#include "graph/runtime/GraphEvents.h"
#include "timeline/EaseValue.h"

class UIElement;

namespace Zub
{

/// Has no clock. A transition sends it "Update" for each element that takes part, with that element's own time, and asks right after that
/// whether it IsComplete. On the way it sends the events that its author has placed along the time, each about the element.
class GraphNodeUIEaseBase : public GraphNode, public IGraphNodeEventProcessor
{
public:
    /// For the element of the last update.
    bool IsComplete() const { return currentTime >= leadIn + duration * (mirror ? 2 : 1) + leadOut; }

    void Create() override { MatchEaseEvents(); }
    void ProcessEvent(const GraphEventPacket& eventPacket) override;

protected:
    GraphNodeUIEaseBase();

    /// To be called when their number, which stored graphs give first, is set.
    void MatchEaseEvents();
    virtual std::int32_t GetEaseEventCount() const = 0;
    /// Gives the element what it has at currentTime.
    virtual void Apply(UIElement& element) = 0;

    void Modify(UIElement& element, const reflect::Property& property, const reflect::Value& value);

    EaseValue easeValue;
    float currentTime = 0; ///< in seconds, since the lead-in began

    EventInput inputEvents{"EVI", "▶ Event", "Event", ConnectorFlags::AcceptAnyEvent};
    Input<EasingFunctions::EaseType> easeType{"ET", "Ease Type", "Ease Type"};
    Input<float> leadIn{"LI", "Lead In", "Hold ease start value for specified time"};
    Input<float> duration{"D", "Duration", "Duration of ease", 2};
    Input<float> leadOut{"LO", "Lead Out", "Hold ease end value for specified time"};
    Input<bool> mirror{"M", "Mirror"}; ///< comes back to the start, which takes the duration once more
    EventOutput outputEvents{"EVO", "Event ▶", "Event"};

private:
    void OnEaseTypeChanged(const EasingFunctions::EaseType& /*old*/, const EasingFunctions::EaseType& now) { easeValue.easeType = now; }

    std::vector<Input<std::optional<EaseEvent>>*> easeEvents;
};

} // namespace Zub
