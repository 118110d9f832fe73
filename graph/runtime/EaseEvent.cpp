#include "graph/runtime/EaseEvent.h"

#include "engine/NumberText.h"

namespace Zub
{

std::string EaseEvent::ToString() const
{
    return name + ", " + ToText(time);
}

} // namespace Zub

#include "graph/runtime/EaseEvent.described.h"
