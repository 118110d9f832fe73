/*
 * Keeps one map of the named variables by value type and name, which constructors fill,
 * destructors clear and the manager's lookups read.
 */
#include "scripting/variables/NamedVariable.h"

#include "engine/GlobalState.h"

namespace
{

/// By value type and name.
Global<std::map<std::pair<const reflect::Type*, std::string>, NamedVariableBase*>> variables;

} // namespace

NamedVariableBase::NamedVariableBase(std::string name, const reflect::Type& variableType)
    : name(std::move(name)), variableType(variableType)
{
    // The map keeps the first entry for a key, so a second variable of the same type and name
    // works but can't be found.
    if (!this->name.empty())
        variables->emplace(std::pair(&variableType, this->name), this);
}

NamedVariableBase::~NamedVariableBase()
{
    const auto registered = variables->find({&variableType, name});
    // A variable that came second must not take away the entry of the one that holds the name.
    if (registered != variables->end() && registered->second == this)
        variables->erase(registered);
}

NamedVariableBase* NamedVariableManager::Find(const reflect::Type& type, std::string_view name)
{
    const auto registered = variables->find({&type, std::string(name)});
    return registered != variables->end() ? registered->second : nullptr;
}

std::vector<NamedVariableBase*> NamedVariableManager::GetAll()
{
    std::vector<NamedVariableBase*> all;
    for (const auto& [key, variable] : *variables)
        all.push_back(variable);
    return all;
}
