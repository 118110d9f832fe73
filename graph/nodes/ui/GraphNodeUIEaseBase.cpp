/*
 * Turns each "Update" about an element into the ease events whose moments fall in that step, then
 * lets the derived class Apply its value. ProcessEvent sets currentTime before it sends or applies
 * anything, because Apply and IsComplete go by it; the next element's update overwrites it.
 * MatchEaseEvents keeps the numbered inputs that ProcessEvent walks.
 */
#include "graph/nodes/ui/GraphNodeUIEaseBase.h"

#include "graph/nodes/ui/ElementEvent.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/GraphController.h"

namespace Zub
{

namespace
{

/// Stored graphs may say anything.
constexpr std::int32_t maximumEaseEvents = 500;

} // namespace

GraphNodeUIEaseBase::GraphNodeUIEaseBase()
{
    easeType.WhenDefaultIsSet<&GraphNodeUIEaseBase::OnEaseTypeChanged>();
}

void GraphNodeUIEaseBase::MatchEaseEvents()
{
    const std::size_t wanted = std::clamp(GetEaseEventCount(), 0, maximumEaseEvents);
    // Taken from the back, so that the names stay EV1, EV2 and so on without a gap.
    for (; easeEvents.size() > wanted; easeEvents.pop_back())
        RemoveConnector(*easeEvents.back());
    while (easeEvents.size() < wanted)
        easeEvents.push_back(
            &AddConnector<Input<std::optional<EaseEvent>>>(fmt::format("EV{}", easeEvents.size() + 1), "", "", EaseEvent()));
}

void GraphNodeUIEaseBase::ProcessEvent(const GraphEventPacket& eventPacket)
{
    const Ref<UIElement> element = eventPacket.eventName == "Update" ? GetElement(eventPacket) : nullptr;
    const auto getTime = [&](std::size_t index) {
        const reflect::Value* const value = index < eventPacket.eventData.size() ? &eventPacket.eventData[index] : nullptr;
        return value && value->GetType() == reflect::TypeOf<float>() ? std::optional(value->As<float>()) : std::nullopt;
    };
    const std::optional<float> time = getTime(2);
    if (!element || !time)
        return;
    // Lead-in 1, duration 2 mirrored and lead-out 0.5 make 1 + 4 + 0.5 = 5.5 seconds. The limits
    // only ever lengthen it, so a time capped here still satisfies IsComplete.
    const float length = std::max(leadIn.Get(), 0.f) + std::max(duration.Get(), 0.01f) * (mirror ? 2 : 1) + std::max(leadOut.Get(), 0.f);
    const float now = std::min(*time, length);
    const float before = std::min(getTime(3).value_or(std::max(*time - GetGraph().GetTimeStep(), 0.f)), length);
    currentTime = now;
    for (std::size_t i = 0; i < easeEvents.size() && now != before; ++i) {
        const std::optional<EaseEvent> event = *easeEvents[i];
        const float moment = event ? length * event->time : 0;
        // A moment belongs to the step that begins at it: with length 4, time 0.5 is 2 s, sent in
        // 2.0 to 2.1 and not in 1.9 to 2.0. No step begins at the end, so that is let in by
        // itself; later updates have now == before and don't repeat it.
        if (event && before <= moment && (moment < now || (moment == length && now == length)) && element)
            outputEvents.BroadcastEvent(event->name, MakeElementData(*element, false, now));
    }
    if (element) // Who heard of it may have destroyed it.
        Apply(*element);
}

void GraphNodeUIEaseBase::Modify(UIElement& element, const reflect::Property& property, const reflect::Value& value)
{
    if (GraphController* const controller = GetGraph().GetController())
        controller->ModifyProperty(element, property, value);
}

} // namespace Zub
