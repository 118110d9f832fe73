/*
 * Keeps variables by name, each with one type and a count of users. Register makes or counts one,
 * DeRegister drops it with its last user, and Find gives the address of its value. Add puts in a
 * stored value without counting a user, and a later Register of the same type takes up that value.
 */
#include "graph/runtime/GraphVariableManager.h"

namespace Zub
{

void GraphVariableManager::Register(const Text& name, const reflect::Type& type)
{
    if (!name)
        return;
    // A new entry has no type yet, which tells it apart below.
    GraphVariable& variable = variables[*name];
    if (!variable.value.GetType())
        variable.value = reflect::Value::DefaultOf(type);
    // If "score" is a float, registering it as an int isn't counted, and Find gives null for the
    // int.
    if (variable.value.GetType() == &type)
        ++variable.referenceCount;
}

void GraphVariableManager::DeRegister(const Text& name, const reflect::Type& type)
{
    if (Find(name, type) && --variables[*name].referenceCount <= 0)
        variables.erase(*name);
}

const void* GraphVariableManager::Find(const Text& name, const reflect::Type& type) const
{
    const GraphVariable* const variable = name ? variables.TryGet(*name) : nullptr;
    return variable && variable->value.GetType() == &type ? variable->value.Data() : nullptr;
}

void GraphVariableManager::Add(const std::string& name, const reflect::Type& storedType, const reflect::Value& value)
{
    const reflect::Type* const type = GraphHelper::GetWireType(storedType);
    if (!type || variables.contains(name))
        return;
    GraphVariable& variable = variables[name];
    variable.value = reflect::Value::DefaultOf(*type);
    GraphHelper::Set(*type, variable.value.Data(), value);
}

void GraphVariableManager::CleanUp(std::span<GraphNode* const> nodes)
{
    ::Set<std::string> names;
    for (const GraphNode* node : nodes)
        if (const auto* user = dynamic_cast<const GraphNodeVariableBase*>(node))
            names.insert(user->GetVariableName().value_or(""));
    // erase gives the next position, so only kept entries are stepped over here. Names alone
    // decide, whatever the reference count.
    for (auto variable = variables.begin(); variable != variables.end();)
        variable = names.contains(variable->first) ? std::next(variable) : variables.erase(variable);
}

} // namespace Zub
