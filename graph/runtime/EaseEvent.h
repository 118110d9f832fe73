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
    /// Nothing if it isn't written so. A time that is no number is 0.
    static std::optional<EaseEvent> FromString(std::string_view text);
    bool operator==(const EaseEvent&) const = default;
};

} // namespace Zub
