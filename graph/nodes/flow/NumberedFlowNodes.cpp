// Nodes from which as many paths lead on as the stored graph says.
#include "core/EnumHelper.h"
#include "data/TypeNames.h"
#include "graph/runtime/Graph.h"

namespace Zub
{

namespace
{

/// Stored graphs may say anything.
constexpr std::int32_t maximumOutputs = 500;

/// Their names are "EX" and a number.
class NumberedFlowNode : public FlowNode
{
protected:
    FlowOutput& AddOutput(std::size_t number) { return AddConnector<FlowOutput>(fmt::format("EX{}", number)); }
    /// With its wires.
    void RemoveOutput(FlowOutput& output)
    {
        while (!output.GetConnections().empty())
            output.RemoveConnection(output.GetConnections()[0]->targetInput);
        RemoveConnector(output);
    }
};

/// The first output is number 1.
class CountedFlowNode : public NumberedFlowNode
{
public:
    void Create() override { MatchOutputs(); }

protected:
    CountedFlowNode()
    {
        count.WhenDefaultIsSet<&CountedFlowNode::WhenCountIsSet>();
        MatchOutputs();
    }

    std::vector<FlowOutput*> outputs;

private:
    void WhenCountIsSet(const std::int32_t& /*old*/, const std::int32_t& /*now*/) { MatchOutputs(); }
    void MatchOutputs()
    {
        const std::size_t wanted = std::clamp<std::int32_t>(count, 0, maximumOutputs);
        for (; outputs.size() > wanted; outputs.pop_back())
            RemoveOutput(*outputs.back());
        while (outputs.size() < wanted)
            outputs.push_back(&AddOutput(outputs.size() + 1));
    }

    Input<std::int32_t> count{"OC", "", "", 2};
};

/// One path after the other.
class Sequence final : public CountedFlowNode, public IGraphNodeBreakable
{
public:
    void Initialise() override
    {
        CountedFlowNode::Initialise();
        next = 0;
        isBroken = false;
    }
    void Break() override { isBroken = true; }

private:
    Next Execute(float /*timeStep*/) override
    {
        if (isBroken || next >= outputs.size())
            return Next::End;
        GetGraph().PushExecutionNodeToStack(*this);
        return *outputs[next++];
    }

    std::size_t next = 0;
    bool isBroken = false;
};

/// All paths at the same time.
class Spawn final : public CountedFlowNode
{
    Next Execute(float /*timeStep*/) override
    {
        for (const FlowOutput* output : outputs)
            GetGraph().SpawnExecutionPath(*output);
        return Next::End;
    }
};

class SwitchInt final : public CountedFlowNode, public IGraphNodeBreakable
{
public:
    void Break() override {}

private:
    Next Execute(float /*timeStep*/) override
    {
        const std::int64_t number = value;
        return number >= 1 && number <= std::ssize(outputs) ? *outputs[number - 1] : other;
    }

    Input<std::int32_t> value{"SWT", "Switch", "Switch (Value)"};
    FlowOutput other{"DEF", "Default", "Default Case"};
};

/// By its full name or, if none is called so, the part behind the last "." or "+".
const reflect::Type* FindEnumTypeFromString(std::string_view name)
{
    const reflect::Type* found = TypeNames::Find(name);
    if (found && found->kind == reflect::Kind::Enum)
        return found;
    found = nullptr;
    for (const reflect::Type* type : reflect::Type::GetAll()) {
        const std::string_view ending = type->name.substr(type->name.find_last_of(".+") + 1);
        if (type->kind == reflect::Kind::Enum && ending == name && (!found || type->name < found->name))
            found = type; // The order of all types may differ between builds.
    }
    return found;
}

/// An output for each value of an enumeration, in their order, with negative ones last. The first is number 0.
class SwitchEnum final : public NumberedFlowNode, public IGraphNodeBreakable
{
public:
    SwitchEnum() { typeName.WhenDefaultIsSet<&SwitchEnum::WhenTypeIsSet>(); }
    void Create() override { WhenTypeIsSet({}, typeName); }
    void Break() override {}

private:
    void WhenTypeIsSet(const Text& /*old*/, const Text& now)
    {
        const reflect::Type* const enumeration = now ? FindEnumTypeFromString(*now) : nullptr;
        if (!enumeration)
            return;
        for (const auto& [name, output] : cases)
            RemoveOutput(*output);
        cases.clear();
        for (const std::string_view name : EnumHelper::EnumNames(*enumeration))
            cases.emplace_back(name, &AddOutput(cases.size()));
        count.SetDefault(static_cast<std::int32_t>(cases.size()));
    }

    Next Execute(float /*timeStep*/) override
    {
        const reflect::Value box = value.Get();
        const reflect::Type* const given = box.GetType();
        const reflect::Enumerator* const enumerator =
            given && given->kind == reflect::Kind::Enum ? given->FindEnumerator(reflect::GetInteger(*given, box.Data())) : nullptr;
        if (enumerator) // One of another enumeration counts by its name.
            for (const auto& [name, output] : cases)
                if (name == enumerator->name)
                    return *output;
        return Next::End;
    }

    Input<std::int32_t> count{"OC", "", ""};
    Input<reflect::Value> value{"SWT", "Switch", "Switch (Value)"};
    Input<Text> typeName{"ENUM", "Enum Type", "Enum Type"};
    std::vector<std::pair<std::string_view, FlowOutput*>> cases;
};

const NodeType nodes[] = {
    Node<Sequence>("GraphNodeFlowSequence", "Flow/Sequence"),
    Node<Spawn>("GraphNodeFlowSpawn", "Flow/Spawn"),
    Node<SwitchInt>("GraphNodeFlowSwitchInt", "Flow/Switch/Int"),
    Node<SwitchEnum>("GraphNodeFlowSwitchEnum", "Flow/Switch/Enum"),
};

} // namespace

} // namespace Zub
