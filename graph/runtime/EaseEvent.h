// EaseEvent.h: a named moment of an ease.
#pragma once

#include "engine/Reflect.h"

namespace Zub
{

KNOWN_AS("Zub.GraphNodeConnector+EaseEvent")
struct EaseEvent {
    REFLECTED(EaseEvent)

    std::string name;
    float time = 0; ///< from 0, the beginning of the ease, to 1

    /// As it stands in stored graphs: "Open, 0.5"
    std::string ToString() const;
    bool operator==(const EaseEvent&) const = default;
};

} // namespace Zub
