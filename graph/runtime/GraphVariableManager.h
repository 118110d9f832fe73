// GraphVariableManager.h: the named values that the nodes of a graph share.
#pragma once

#include "engine/Map.h"
#include "graph/runtime/GraphNode.h"

namespace Zub
{

struct GraphVariable {
    std::int32_t referenceCount = 0; ///< the nodes that use it; 0 if only stored data know it
    reflect::Value value;            ///< as it travels on wires, always of the same type
};

/// A variable has the type of the node that first registers its name. Nodes of other types read 0 there, or nothing, and can't write it.
class GraphVariableManager
{
public:
    /// Adds the variable if there is none, with 0 or nothing in it. Without a name nothing happens, here and below.
    template<class T>
    void Register(const Text& name)
    {
        Register(name, *reflect::TypeOf<T>());
    }
    /// The variable ends with its last user.
    template<class T>
    void DeRegister(const Text& name)
    {
        DeRegister(name, *reflect::TypeOf<T>());
    }
    template<class T>
    T Get(const Text& name) const
    {
        const void* const value = Find(name, *reflect::TypeOf<T>());
        return value ? *static_cast<const T*>(value) : T{};
    }
    template<class T>
    void Set(const Text& name, const T& value)
    {
        if (void* const old = const_cast<void*>(Find(name, *reflect::TypeOf<T>())))
            *static_cast<T*>(old) = value;
    }

    /// For stored graphs, which name the type as GraphHelper::GetStoredType does. The first variable of a name stays.
    void Add(const std::string& name, const reflect::Type& storedType, const reflect::Value& value);
    /// Drops the variables that none of these nodes uses.
    void CleanUp(std::span<GraphNode* const> nodes);
    const Map<std::string, GraphVariable>& GetVariables() const { return variables; }

private:
    void Register(const Text& name, const reflect::Type& type);
    void DeRegister(const Text& name, const reflect::Type& type);
    /// Null if there is none of that type.
    const void* Find(const Text& name, const reflect::Type& type) const;

    Map<std::string, GraphVariable> variables;
};

/// A node that stands for a variable.
class GraphNodeVariableBase : public GraphNode
{
public:
    Text GetVariableName() const { return variableName; }

protected:
    Input<Text> variableName{"VAR", "Variable", "Variable Name"};
};

} // namespace Zub
