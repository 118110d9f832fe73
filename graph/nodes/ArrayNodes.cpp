// Nodes that read and extend lists, and two small ones: a line for the log, and a sound.
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "graph/nodes/NodeSettings.h"
#include "graph/runtime/Calculation.h"

namespace Zub
{

namespace
{

using Values = Array<reflect::Value>;

/// Of lists within lists. Each level takes some of the stack when they are freed.
constexpr int maximumNesting = 32;
/// So many elements are copied, or looked at, in the time in which a short calculation runs.
constexpr int elementsPerRun = 8;
/// Of all texts in a list, which are copied with it.
constexpr std::size_t maximumLetters = 1'000'000;

std::int32_t GetLength(const Values& array)
{
    return array ? static_cast<std::int32_t>(array->size()) : 0;
}

/// Nothing for what lies outside.
reflect::Value GetElement(const Values& array, std::int32_t index)
{
    return index >= 0 && index < GetLength(array) ? (*array)[index] : reflect::Value();
}

/// Throws if the element, which lies within so many lists, is a list that nests too deep. Lists may share others, so a few can have more
/// elements within them than there is time to look at.
void CheckNesting(const reflect::Value& element, int depth)
{
    if (element.GetType() != reflect::TypeOf<Values>() || !element.As<Values>())
        return;
    const Values& list = element.As<Values>();
    detail::Effort::spent += 1 + GetLength(list) / elementsPerRun;
    if (depth >= maximumNesting || !detail::Effort::IsAllowed())
        throw std::length_error("A graph has put too many lists within each other.");
    for (const reflect::Value& inner : *list)
        CheckNesting(inner, depth + 1);
}

std::size_t CountLetters(const reflect::Value& element)
{
    return element.GetType() == reflect::TypeOf<std::string>() ? element.As<std::string>().size() : 0;
}

std::vector<reflect::Value> Append(const Values& array, const reflect::Value& element)
{
    CheckNesting(element, 1);
    detail::Effort::spent += GetLength(array) / elementsPerRun;
    std::size_t letters = CountLetters(element);
    for (std::int32_t i = 0; i < GetLength(array); ++i)
        letters += CountLetters((*array)[i]);
    if (letters > maximumLetters)
        throw std::length_error("A graph has put too long texts into a list.");
    detail::Effort::spent += static_cast<int>(letters / detail::Effort::lettersPerRun);
    std::vector<reflect::Value> longer;
    longer.reserve(GetLength(array) + 1);
    if (array)
        longer = *array;
    longer.push_back(element);
    return longer;
}

/// Only developers see it.
class DebugLog final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
#ifndef NDEBUG
        const std::string line = prefix.Get().value_or("") + message.Get().value_or("");
        switch (type) {
        case LogNodeType::Info:
            Log::Info(line);
            break;
        case LogNodeType::Warning:
            Log::Warning(line);
            break;
        case LogNodeType::Error:
            Log::Error(line);
            break;
        }
#endif
        return then;
    }

    Input<LogNodeType> type{"TYP", "Type", "Error Type"};
    Input<Text> message{"MSG", "Message", "Message"};
    Input<Text> prefix{"PFX", "Prefix", "Prefix"};
    FlowOutput then{"EX", "▶", "Execution Path"};
};

class PostSoundEvent final : public FlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        Sound::Play(event.Get().value_or(""));
        return then;
    }

    Input<Text> event{"EV", "Event", "Sonrel Event"};
    FlowOutput then{"EX"};
};

constexpr ConnectorText whole{"A", "Array", "Array"};

const NodeType nodes[] = {
    Calculation("GraphNodeArrayLength", "Array/Length", GetLength, {whole}, {{"L", "Length", "Length"}}),
    Calculation("GraphNodeArrayElement", "Array/Element", GetElement, {whole, {"I", "Index", "Index"}}, {{"E", "Element", "Element"}}),
    Calculation("GraphNodeArrayAdd", "Array/Add", Append, {whole, {"D", "Add", "Element to Add"}}, {whole}),
    Node<DebugLog>("GraphNodeDebugLog", "Debug/Log"),
    Node<PostSoundEvent>("GraphNodeSonrelPostEvent", "Audio/Sonrel/PostEvent"),
};

} // namespace

} // namespace Zub
