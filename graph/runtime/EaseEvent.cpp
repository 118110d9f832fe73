/*
 * Turns an ease event into its stored text and back.
 */
#include "graph/runtime/EaseEvent.h"

#include "engine/NumberText.h"

namespace Zub
{

std::string EaseEvent::ToString() const
{
    return name + ", " + ToText(time);
}

std::optional<EaseEvent> EaseEvent::FromString(std::string_view text)
{
    // The last comma divides, as a name may hold some: "A, B, 0.5" is "A, B" at 0.5.
    const std::size_t comma = text.rfind(',');
    if (comma == std::string_view::npos)
        return {};
    return EaseEvent{std::string(text.substr(0, comma)), FromText<float>(text.substr(comma + 1)).value_or(0)};
}

} // namespace Zub

#include "graph/runtime/EaseEvent.described.h"
