#include "graph/runtime/Wrapper.h"

namespace Zub::detail
{

reflect::Value PartOutput::GetValue()
{
    void* const object = findObject(GetNode());
    return object ? part.get(object) : GraphHelper::GetZero(*part.type);
}

ObjectParts::ObjectParts(const NodeType& type, void* (*findObject)(GraphNode&))
{
    for (const ObjectPart& part : type.details.parts) {
        if (part.get)
            outputs.emplace_back(part, findObject);
        else
            inputs.emplace_back(std::piecewise_construct, std::forward_as_tuple(part.text, *part.type), std::forward_as_tuple(part));
    }
}

void ObjectParts::Write(void* object) const
{
    if (!object)
        return;
    for (const auto& [input, part] : inputs)
        if (input.IsBound())
            part.set(object, input.Get());
}

} // namespace Zub::detail
