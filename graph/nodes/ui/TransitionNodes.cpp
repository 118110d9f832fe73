// Transitions: elements that ease in or out, together or one after the other. Who takes part, DataProviderNodes.cpp tells.
#include "graph/nodes/NodeSettings.h"
#include "graph/nodes/ui/ElementEvent.h"
#include "graph/nodes/ui/GraphNodeUIEaseBase.h"
#include "graph/runtime/Graph.h"
#include "ui/framework/element/UIElementData.h"

namespace Zub
{

namespace
{

/// The clock of the ease nodes that are wired to it. The path waits here until they have finished with all elements.
class TransitionController final : public ExecutionNode, public IGraphNodeEventProcessor
{
public:
    void Initialise() override
    {
        ExecutionNode::Initialise();
        receivedEvents.clear();
        transitionElements.clear();
        elementDatas.clear();
        hasBegun = false;
        eases.clear();
        // The ease nodes are gathered only here, so a wire that is added later counts towards
        // completion after the next Initialise. Other nodes on this output hear the events too,
        // but nothing waits for them.
        for (const auto& connection : outputEvents.GetConnections())
            if (const auto* ease = dynamic_cast<const GraphNodeUIEaseBase*>(&connection->targetInput.GetNode()))
                eases.push_back(ease);
    }
    /// Passes it on: that an element begins at once, all else in the next step.
    void ProcessEvent(const GraphEventPacket& eventPacket) override
    {
        // Events about beginnings can't wait, since the receivers must be set up before the first
        // "Update". The others are queued for Execute; once the queue is full, further ones are
        // dropped.
        if (eventPacket.eventName == "Initialise")
            outputEvents.BroadcastEvent(eventPacket.eventName, eventPacket.eventData);
        else if (receivedEvents.size() < maximumReceived)
            receivedEvents.push_back(eventPacket);
        else
            GetGraph().Complain(*this, "has too many events to pass on");
    }

private:
    struct TransitionElement {
        Ref<UIElement> element;
        float time = 0; ///< in seconds
        bool updateTime = false;
        bool isComplete = false;
    };

    static constexpr std::size_t maximumReceived = 10'000; // Perhaps no path ever comes here.

    // Whoever hears of an event may begin the graph anew, which empties the lists.

    Next Execute(float timeStep) override
    {
        // The queue is emptied before sending, so that an event which arrives meanwhile doesn't
        // disturb this loop.
        for (const GraphEventPacket& packet : std::exchange(receivedEvents, {}))
            outputEvents.BroadcastEvent(packet);
        receivedEvents.clear(); // What comes back from these would go round for ever.

        // The provider is read in every step, so another can join while earlier ones still run.
        // The processed flag keeps the same one from being added again each time.
        if (const std::shared_ptr<UIElementData> data = provider; data && !data->GetProcessed()) {
            data->SetProcessed(true);
            elementDatas.push_back(data);
            hasBegun = true;
        }
        // Beginning comes before updating, so an element that joins in this step also gets its
        // first "Update" in it.
        BeginElements(timeStep);
        UpdateElements(timeStep);
        // Before the first provider has come both lists are empty as well, and hasBegun tells that
        // from being done. Afterwards the path goes on in the very step in which the last element
        // completes and no provider is left.
        return hasBegun && transitionElements.empty() && elementDatas.empty() ? whenComplete : Next::Wait;
    }

    // Asks each provider whom to move now. Active lets an element's clock run; any phase but
    // Active and Complete puts it at time 0 and holds it there until a later Active.
    void BeginElements(float timeStep)
    {
        UIElementData::Elements requested;
        for (std::size_t i = 0; i < elementDatas.size(); ++i) {
            const UIElementData::PhaseType phase = elementDatas[i]->RequestElements(timeStep, requested);
            if (phase == UIElementData::PhaseType::Complete) {
                // Only blanked, so that the indexes stay right during the loop; the blanks are
                // erased after it.
                elementDatas[i] = nullptr;
                continue;
            }
            for (const Ref<UIElement>& element : requested) {
                if (!element)
                    continue;
                if (phase == UIElementData::PhaseType::Active) {
                    const auto found = std::ranges::find(transitionElements, element, &TransitionElement::element);
                    // An element that is Active without having been begun joins at time 0, and no
                    // "Initialise" is sent for it.
                    if (found == transitionElements.end())
                        transitionElements.push_back({.element = element, .updateTime = true});
                    else
                        found->updateTime = true;
                } else {
                    // An element that begins again loses its old entry first, so it is listed once
                    // and starts over. The event goes out last, when the list is already in order
                    // for whoever hears of it.
                    std::erase_if(transitionElements, [&](const TransitionElement& each) { return each.element == element; });
                    transitionElements.push_back({.element = element});
                    outputEvents.BroadcastEvent("Initialise", MakeElementData(*element, true, 0));
                }
            }
        }
        std::erase(elementDatas, nullptr);
    }

    // Sends each element its own "Update" and reads the answer of the eases before the next one,
    // because an ease node knows only the time of its last update.
    void UpdateElements(float timeStep)
    {
        for (std::size_t i = 0; i < transitionElements.size(); ++i) {
            TransitionElement& each = transitionElements[i];
            if (!each.element)
                continue;
            updateEvent.eventData[0].As<Ref<UIElement>>() = each.element;
            // The old time has to be stored before the step is added: at 0.5 with a step of 0.1,
            // value 3 is 0.5 and value 2 is 0.6. A held element gets the same time twice, so its
            // eases apply their value but send no events.
            updateEvent.eventData[3].As<float>() = each.time;
            if (each.updateTime)
                each.time += timeStep;
            updateEvent.eventData[2].As<float>() = each.time;
            outputEvents.BroadcastEvent(updateEvent);
            // After the broadcast the list may have been emptied or moved, so the reference above
            // isn't used any more and the index is checked again. The slowest ease decides; with
            // no eases at all, all_of is true and the element completes with its first update.
            if (i < transitionElements.size())
                transitionElements[i].isComplete = std::ranges::all_of(eases, &GraphNodeUIEaseBase::IsComplete);
        }
        // Erased after the loop, so that no element is skipped. Destroyed elements go too, or the
        // path would wait for them for ever.
        std::erase_if(transitionElements, [](const TransitionElement& each) { return each.isComplete || !each.element; });
    }

    FlowInput enter{"EXI", "▶", "Execution Flow"};
    EventInput inputEvents{"EVI", "▶ Event", "Event Flow", ConnectorFlags::AcceptAnyEvent};
    Input<std::shared_ptr<UIElementData>> provider{"DAT", "Data Provider", "Data Provider"};
    FlowOutput whenComplete{"EXC", "Complete ▶", "Execution path when transition is complete"};
    EventOutput outputEvents{"EVO", "Event ▶", "Event Flow"};

    std::vector<GraphEventPacket> receivedEvents;
    std::vector<TransitionElement> transitionElements; ///< those that aren't complete
    std::vector<std::shared_ptr<UIElementData>> elementDatas;
    std::vector<const GraphNodeUIEaseBase*> eases;
    bool hasBegun = false;
    // The places must keep their types, as they are written with As: element, begins, time now,
    // time before. GraphNodeUIEaseBase reads them by the same indexes.
    GraphEventPacket updateEvent{"Update", &outputEvents, {Ref<UIElement>(), false, 0.f, 0.f}}; ///< one for all, since there are many
};

// Never waits: it sends its event and lets the path go on in the same step.
class TransitionEventSend final : public ExecutionNode
{
    Next Execute(float /*timeStep*/) override
    {
        outputEvents.BroadcastEvent(event.Get());
        return then;
    }

    FlowInput enter{"EXI"};
    Input<UITransitionEvent> event{"OEV", "Output Event", "Output Event"};
    FlowOutput then{"EXC"};
    EventOutput outputEvents{"EVO"};
};

/// Lets the path go on when transitions have told enough, then or before, and tells something itself.
class TransitionEventNode : public ExecutionNode, public IGraphNodeEventProcessor
{
public:
    void Initialise() override
    {
        ExecutionNode::Initialise();
        complete = false;
    }
    // Once enough has come, later events are ignored until the next Initialise. The flag is set
    // before sending, so that an event which finds its way back here can't set it off again.
    void ProcessEvent(const GraphEventPacket& eventPacket) override
    {
        if (complete || !IsEnough(eventPacket))
            return;
        complete = true;
        outputEvents.BroadcastEvent(event.Get());
    }

protected:
    virtual bool IsEnough(const GraphEventPacket& eventPacket) = 0;

private:
    // Events and path may come in either order: if the events were first, the path passes at once.
    Next Execute(float /*timeStep*/) override { return complete ? then : Next::Wait; }

    FlowInput enter{"EXI", "▶", "Execution Flow"};
    Input<UITransitionEvent> event{"OEV", "Output Event", "Output Event"};
    EventInput onShow{"OnShow", "▶ OnShow"};
    EventInput onHide{"OnHide", "▶ OnHide"};
    EventInput onComplete{"OnComplete", "▶ OnComplete"};
    FlowOutput then{"EXE", "▶", "Execution Flow"};
    EventOutput outputEvents{"EVO", "Event ▶", "Event Flow"};
    bool complete = false;
};

// The first event to arrive is enough, whatever it says.
class TransitionEventAny final : public TransitionEventNode
{
    bool IsEnough(const GraphEventPacket& /*eventPacket*/) override { return true; }
};

/// Waits for as many events as it has wired inputs, whatever their names.
class TransitionEventAll final : public TransitionEventNode
{
public:
    void Initialise() override
    {
        TransitionEventNode::Initialise();
        receivedEvents.clear();
        boundInputs = 0;
        // Counts inputs, not wires: an event input with several wires adds one.
        for (const GraphNodeInputConnectorBase& input : GetInputs())
            if (input.IsEventFlow() && input.IsBound())
                ++boundInputs;
    }

private:
    // Events are told apart by number, so one that arrives by two ways counts once. With two wired
    // inputs, the numbers 7, 7, 9 give sizes 1, 1, 2, and the third is enough. A call adds at most
    // one, so the size can't jump past the count.
    bool IsEnough(const GraphEventPacket& eventPacket) override
    {
        if (std::ranges::find(receivedEvents, eventPacket.number) == receivedEvents.end())
            receivedEvents.push_back(eventPacket.number);
        return receivedEvents.size() == boundInputs;
    }

    std::vector<std::uint64_t> receivedEvents; ///< their numbers
    std::size_t boundInputs = 0;
};

const NodeType nodes[] = {
    Node<TransitionController>("GraphNodeUITransitionController", "UI/Transition/Control"),
    Node<TransitionEventSend>("GraphNodeUITransitionEventSend", "UI/Transition/Event/Send"),
    Node<TransitionEventAny>("GraphNodeUIEventAny", "UI/Transition/Event/Any"),
    Node<TransitionEventAll>("GraphNodeUIEventAll", "UI/Transition/Event/All"),
};

} // namespace

} // namespace Zub
