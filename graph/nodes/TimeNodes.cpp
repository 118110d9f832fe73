// Nodes that count time, and one that plays timelines.
#include "engine/Time.h"
#include "graph/nodes/NodeSettings.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphEvents.h"
#include "timeline/TimelineController.h"

namespace Zub
{

namespace
{

class TimeDelta final : public GraphNode
{
    void Process() override { delta = Graph::GetDeltaTime(); }

    Output<float> delta{"DT", "Delta", "Delta Time"};
};

/// Counts each frame once, however many paths and passes of loops ask in it.
class FrameClock
{
public:
    /// In seconds; 0 if it was asked in this frame before.
    float GetDelta() { return std::exchange(frame, Time::frameCount) != Time::frameCount ? Graph::GetDeltaTime() : 0; }

private:
    int frame = -1;
};

/// Adds up the frames in which somebody has read it.
class TimeActive final : public GraphNode
{
    void Process() override { time = reset ? 0 : time.Get() + clock.GetDelta(); }

    Input<bool> reset{"R", "Reset", "Resets active time when pulsed"};
    Output<float> time{"AT", "Time", "Active Time"};
    FrameClock clock;
};

/// From start to end, which may be the smaller one, in the frames in which somebody reads it.
class Timer final : public GraphNode
{
public:
    void Initialise() override
    {
        GraphNode::Initialise();
        if (std::exchange(hasBegun, true))
            return;
        now = start;
        loopsLeft = loops;
    }
    void Process() override
    {
        if (isComplete)
            return;
        const float last = end;
        const auto [low, high] = std::minmax({start.Get(), last});
        const bool isRising = (last == high) != isBackwards;
        const float delta = clock.GetDelta();
        now += isRising ? delta : -delta;
        switch (type) {
        case TimerType::Once:
            now = std::clamp(now, low, high);
            isComplete = now == last;
            break;
        case TimerType::Loop:
            if (now > high)
                now = CompletesLoop() ? high : now - (high - low);
            else if (now < low)
                now = CompletesLoop() ? low : now + (high - low);
            break;
        case TimerType::PingPong:
            if (now > high || now < low)
                Turn(low, high);
            break;
        }
        complete = isComplete;
        time = now;
    }

private:
    /// 0 loops are endless.
    bool CompletesLoop()
    {
        isComplete = loopsLeft >= 1 && --loopsLeft == 0;
        return isComplete;
    }
    void Turn(float low, float high)
    {
        now = 2 * (now > high ? high : low) - now;
        isBackwards = !isBackwards;
        if (!isBackwards && CompletesLoop())
            now = low;
    }

    Input<TimerType> type{"TT", "Type", "Timer Type"};
    Input<float> start{"TS", "Start", "Start Time"};
    Input<float> end{"TE", "End", "End Time", 1};
    Input<std::int32_t> loops{"LP", "Loops", "Number of times to loop"};
    Output<float> time{"T", "Time", "Time"};
    Output<bool> complete{"C", "Complete", "Completed?"};
    bool hasBegun = false;
    bool isBackwards = false;
    bool isComplete = false;
    std::int32_t loopsLeft = 0;
    float now = 0; ///< in seconds
    FrameClock clock;
};

/// Plays a range of a timeline, and tells its events.
class PlayRange final : public ExecutionNode
{
public:
    void Initialise() override
    {
        ExecutionNode::Initialise();
        // Another node, whose range is under way, goes on hearing of it, though paths with this one begin again and again.
        if (TimelineController* controller = timeline.Get(); !controller || !IsHeard(*controller))
            Listen(controller);
        isPlaying = false;
        isComplete = false;
    }
    void Destroy() override { StopListening(); }

private:
    Next Execute(float /*timeStep*/) override
    {
        TimelineController* const controller = timeline.Get();
        if (!controller)
            return then;
        const TimelineRangeEntry* const active = controller->GetActiveRange();
        if (isPlaying && !(active && active->identifier == played))
            isComplete = true; // It is over, or another one has taken its place.
        if (isPlaying && isComplete)
            return then;
        if (!isPlaying) {
            isComplete = false;
            played = range.Get().value_or("");
            isPlaying = controller->PlayRange(played);
        }
        if (isPlaying)
            Listen(controller); // Somebody else may have taken its place.
        if (!controller->IsActiveAndEnabled() || controller->IsEndPaused())
            isComplete = true;
        return isComplete ? then : Next::Wait;
    }

    static bool IsHeard(const TimelineController& controller)
    {
        return controller.GetActiveRange() && !controller.IsEndPaused() && !controller.rangeCallback.IsEmpty();
    }
    /// A timeline tells only one listener.
    void Listen(TimelineController* controller)
    {
        StopListening();
        listened = controller;
        if (!controller)
            return;
        controller->eventCallback.Clear();
        controller->rangeCallback.Clear();
        controller->eventCallback.Add(Bind<&PlayRange::TimelineEventCallback>(this));
        controller->rangeCallback.Add(Bind<&PlayRange::TimelineRangeCallback>(this));
    }
    void StopListening()
    {
        if (!listened)
            return;
        listened->eventCallback.Remove(Bind<&PlayRange::TimelineEventCallback>(this));
        listened->rangeCallback.Remove(Bind<&PlayRange::TimelineRangeCallback>(this));
    }
    TimelineEventCallbackData::ReturnType TimelineEventCallback(const TimelineEventCallbackData& data)
    {
        events.BroadcastEvent(data.thread->GetSceneObject().GetName());
        return TimelineEventCallbackData::ReturnType::Continue;
    }
    void TimelineRangeCallback(const TimelineRangeCallbackData& data)
    {
        if (data.callbackType == TimelineRangeCallbackData::CallbackTypes::OnComplete)
            isComplete = true;
    }

    FlowInput enter{"EXI", "▶", "Execution Flow"};
    Input<Ref<TimelineController>> timeline{"TL", "Timeline", "Timeline Controller"};
    FlowOutput then{"EXO", "▶", "Execution Flow"};
    Input<Text> range{"TR", "Range", "Timeline Range"};
    EventOutput events{"EVF", "Event ▶", "Timeline Event"};
    Ref<TimelineController> listened;
    std::string played; ///< the name of the range
    bool isPlaying = false;
    bool isComplete = false;
};

const GraphHelper::WireType types[] = {
    GraphHelper::WireType(*reflect::TypeOf<Ref<TimelineController>>()),
};

const NodeType nodes[] = {
    Node<TimeDelta>("GraphNodeTimeDelta", "Time/Delta Time"),
    Node<TimeActive>("GraphNodeTimeActive", "Time/Active Time"),
    Node<Timer>("GraphNodeTimeTimer", "Time/Timer"),
    Node<PlayRange>("GraphNodeTimelinePlayRange", "Timeline/Play Range"),
};

} // namespace

} // namespace Zub
