// NamedMember.h: how nodes get at the members of any object by their names.
#pragma once

#include "graph/runtime/GraphNode.h"

class SceneObject;

namespace Zub
{

/// A method, or else a property, or else a public field. Types are as stored data name them, and a member's must fit as it is: no number
/// becomes another one.
class NamedMember
{
public:
    /// What can be read as the wanted type: a method without parameters, or a member that is of that class or derived from it.
    static NamedMember FindGetter(const reflect::Type& owner, std::string_view name, const reflect::Type& wanted);
    /// What takes exactly that type: a method with one parameter and no result, or a member that can be set.
    static NamedMember FindSetter(const reflect::Type& owner, std::string_view name, const reflect::Type& value, bool isPublic = true);

    explicit operator bool() const { return method || member; }
    reflect::Value Get(void* object) const;
    /// Nothing stands for 0, or for what is absent. Errors go to the log, as from that node, so that its path can go on.
    void Set(GraphNode& node, void* object, const reflect::Value& value) const;

private:
    const reflect::Method* method = nullptr;
    reflect::Member member;
};

/// The inputs that tell a node which member of which object it is about.
class MemberInputs
{
public:
    MemberInputs(const ConnectorText& type, const ConnectorText& member)
        : typeName(type.reference, type.display, type.toolTip), memberName(member.reference, member.display, member.toolTip)
    {
    }

    /// Once, when the defaults of the inputs are set: what is wired to the names later doesn't change the member.
    void FindGetter(const reflect::Type& wanted);
    void FindSetter(const reflect::Type& value);

    /// Whether there is an object, and it is one of the named type.
    bool HasObject();
    // After that, of this object; without such a member they give nothing, and do nothing.
    reflect::Value Get() const { return member.Get(object); }
    void Set(const reflect::Value& value) const
    {
        if (!isConst)
            member.Set(wired.GetNode(), object, value);
    }

private:
    Ref<Object> FindStored() const;

    Input<Ref<Object>> stored{"INA1", "Object", "Object"};
    Input<reflect::Value> wired{"INA2", "Object", "Object"}; ///< counts alone if it has a wire
    Input<Text> typeName;
    Input<Text> memberName;
    NamedMember member;
    const reflect::Type* type = nullptr; ///< in which the member was found
    reflect::Value box;                  ///< keeps what object leads to
    void* object = nullptr;
    bool isConst = false;
};

/// The type that stored data call so, or null.
const reflect::Type* FindType(const Text& name);
/// That of a connector for values of such a type. Wires know only some classes of objects: others travel as one of their bases.
const reflect::Type& GetConnectorType(const reflect::Type& storedType);
/// The object's component of the type of that name or, without one, the object itself.
Object& FindComponentOrSelf(SceneObject& object, const Text& typeName);

} // namespace Zub
