// ElementEvent.h: the events by which the nodes of a transition speak about an element: it, whether it begins, and its time in seconds.
// "Update" also tells the time of the update before: what is computed from the length of the step may lie beside that.
#pragma once

#include "graph/runtime/GraphEvents.h"
#include "ui/framework/element/UIElement.h"

namespace Zub
{

inline std::vector<reflect::Value> MakeElementData(UIElement& element, bool begins, float time)
{
    return {Ref<UIElement>(&element), begins, time};
}

/// Null if the event is about none, or if that was destroyed.
inline UIElement* GetElement(const GraphEventPacket& packet)
{
    const bool hasElement = packet.eventData.size() >= 3 && packet.eventData[0].GetType() == reflect::TypeOf<Ref<UIElement>>();
    return hasElement ? packet.eventData[0].As<Ref<UIElement>>().Get() : nullptr;
}

} // namespace Zub
