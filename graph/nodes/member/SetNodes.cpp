// Nodes that change members of objects by their names, variables, transforms and bodies. The path goes on at once, whether they could or
// not.
#include "engine/SceneObject.h"
#include "engine/physics/Rigidbody.h"
#include "graph/nodes/member/NamedMember.h"
#include "graph/runtime/Graph.h"
#include "graph/runtime/Variable.h"
#include "graph/runtime/Wrapper.h"

namespace Zub
{

namespace
{

// The member name connector of SetMember and SetCustom, which both work through MemberInputs.
constexpr ConnectorText setter{"INC", "Setter", "Setter Method/Property"};

// The input is read into a local first, because GraphHelper::Box wants an address together with
// the type of what lies there.
template<class T>
reflect::Value Box(const Input<T>& input)
{
    const T value = input;
    return GraphHelper::Box(*reflect::TypeOf<T>(), &value);
}

/// What all of these share.
class SetterNode : public FlowNode
{
protected:
    SetterNode() : FlowNode("Execution Path") {}

    FlowOutput then{"EX", "▶", "Execution Path"};
};

// Sets a member of the compile-time type T. The member is fixed in Create, while the object is
// determined again at each execution, so a wire can bring a different object every time.
template<class T>
class SetMember : public SetterNode
{
public:
    explicit SetMember(const char* valueName = "Value") : value("IND", valueName, "Value to set") {}
    // The setter search compares stored types, so T is translated into its stored type before the
    // search. Without the default names set there would be nothing to look up, which is why this
    // waits for Create.
    void Create() override { member.FindSetter(GraphHelper::GetStoredType(*reflect::TypeOf<T>())); }
    Next Execute(float /*timeStep*/) override
    {
        // HasObject has to run first, since it fills in the object that Set writes to. Without an
        // object the value input isn't read at all.
        if (member.HasObject())
            member.Set(Box(value));
        return then;
    }

protected:
    MemberInputs member{{"INB", "Type", "Type"}, setter};
    // Protected, like member, because the conditional node reads it as one of its two choices.
    Input<T> value;
};

/// Reads only the value that it needs.
template<class T>
class SetMemberConditionally final : public SetMember<T>
{
public:
    // The inherited value input serves as the choice for true, so only its label changes.
    SetMemberConditionally() : SetMember<T>("True Value") {}

private:
    Next Execute(float /*timeStep*/) override
    {
        // Both choices are inputs of the same type, so the conditional expression yields a
        // reference to one of them, and Box reads just that one. The base class depends on T, so
        // its members need this-> to be found.
        if (this->member.HasObject())
            this->member.Set(Box(condition ? this->value : otherValue));
        return this->then;
    }

    Input<T> otherValue{"INE", "False Value", "Value to set"};
    Input<bool> condition{"INF", "Condition", "Condition"};
};

/// The type of the value is stored with the node.
class SetCustom final : public SetterNode
{
public:
    // Connectors depend on the type name as it is at creation. Without a known type the node gets
    // no value connector, and Execute just passes the path on.
    void Create() override
    {
        const reflect::Type* const type = FindType(typeName);
        if (!type)
            return;
        // The connector may be of a base class that wires know, while the setter is still sought
        // for the exact stored type.
        value = &AddConnector<DynamicInput>("INE", GetConnectorType(*type));
        member.FindSetter(*type);
    }
    Next Execute(float /*timeStep*/) override
    {
        // A null value means that Create found no type. If the type was found but the setter
        // wasn't, Set does nothing.
        if (value && member.HasObject())
            member.Set(value->Get());
        return then;
    }

private:
    MemberInputs member{{"INB", "Type", "Type of Object"}, setter};
    Input<Text> typeName{"IND", "Output Type", "Output Type"};
    DynamicInput* value = nullptr; ///< null without a type
};

/// For older graphs. It looks the member up each time, also among those that aren't public, and knows a property by the name of its setter,
/// "set_width", too.
template<class T>
class SetComponentMember final : public SetterNode
{
    Next Execute(float /*timeStep*/) override
    {
        // The value is read before the target is tested, so unlike in SetMember it is read even
        // when there is no object.
        const reflect::Value box = Box(value);
        SceneObject* const target = object.Get();
        if (!target)
            return then;
        // If the component name finds nothing, the member is sought on the scene object itself.
        Object& owner = FindComponentOrSelf(*target, componentName);
        const std::string name = memberName.Get().value_or("");
        // Both "set_width" and "width" end up as "width": four characters are skipped in the first
        // and none in the second. The view points into name, which therefore has to live until the
        // search is over.
        const std::string_view property = std::string_view(name).substr(name.starts_with("set_") ? 4 : 0);
        const reflect::Type& type = GraphHelper::GetStoredType(*reflect::TypeOf<T>());
        // Passing false admits fields that aren't public. The found member is used at once and
        // dropped; an empty one does nothing.
        NamedMember::FindSetter(owner.GetType(), property, type, false).Set(*this, &owner, box);
        return then;
    }

    Input<Ref<SceneObject>> object{"INA", "GameObject", "GameObject"};
    Input<Text> componentName{"INB", "Component", "Component"};
    Input<Text> memberName{"INC", "Setter", "Setter Method/Property"};
    Input<T> value{"IND", "Value", "Value"};
};

// Writes a graph variable that arrives as a pointer, so no name is looked up.
template<class T>
class SetVariable final : public SetterNode
{
    Next Execute(float /*timeStep*/) override
    {
        // A null variable is skipped, and the value isn't read in that case.
        if (Variable<T>* target = variable)
            target->SetValue(value);
        return then;
    }

    Input<Variable<T>*> variable{"VAR", "Variable", "Variable To Set"};
    Input<T> value{"VAL", "Value", "Value To Use"};
};

// A parent that is itself below the transform would close a loop in the hierarchy, so it is
// refused and the old parent stays. Null passes the test and reaches Transform::SetParent.
void SetParent(Transform& transform, Transform* parent)
{
    if (!parent || !parent->IsChildOf(&transform))
        transform.SetParent(parent);
}
// Transform takes a Quaternion, so the angles are converted here. As a free function with the
// transform first, it can be given to To like a member function.
void SetLocalEuler(Transform& transform, Vector3 angles)
{
    transform.SetLocalRotation(Quaternion::Euler(angles));
}
// The same conversion for the rotation in the world, not relative to the parent.
void SetEuler(Transform& transform, Vector3 angles)
{
    transform.SetRotation(Quaternion::Euler(angles));
}

// Connector types are fixed at compile time, so each value type needs its own entry. The
// conditional nodes cover the same types as the plain ones, except for Custom; those for variables
// and components leave out Quaternion and GameObject. The last two entries need no node class
// here: they pair each input with the setter it calls, and a new input is one more To.
const NodeType nodes[] = {
    Node<SetMember<bool>>("GraphNodeSetUBool", "Set/Bool"),
    Node<SetMember<float>>("GraphNodeSetUFloat", "Set/Float"),
    Node<SetMember<std::int32_t>>("GraphNodeSetUInt", "Set/Int"),
    Node<SetMember<Vector2>>("GraphNodeSetUVector2", "Set/Vector2"),
    Node<SetMember<Vector3>>("GraphNodeSetUVector3", "Set/Vector3"),
    Node<SetMember<Vector4>>("GraphNodeSetUVector4", "Set/Vector4"),
    Node<SetMember<Quaternion>>("GraphNodeSetUQuaternion", "Set/Quaternion"),
    Node<SetMember<Color>>("GraphNodeSetUColour", "Set/Colour"),
    Node<SetMember<Text>>("GraphNodeSetUString", "Set/String"),
    Node<SetMember<Ref<SceneObject>>>("GraphNodeSetUGameObject", "Set/GameObject"),
    Node<SetCustom>("GraphNodeSetCustom", "Set/Custom"),

    Node<SetMemberConditionally<bool>>("GraphNodeSetCBool", "Set/Conditional/Bool"),
    Node<SetMemberConditionally<float>>("GraphNodeSetCFloat", "Set/Conditional/Float"),
    Node<SetMemberConditionally<std::int32_t>>("GraphNodeSetCInt", "Set/Conditional/Int"),
    Node<SetMemberConditionally<Vector2>>("GraphNodeSetCVector2", "Set/Conditional/Vector2"),
    Node<SetMemberConditionally<Vector3>>("GraphNodeSetCVector3", "Set/Conditional/Vector3"),
    Node<SetMemberConditionally<Vector4>>("GraphNodeSetCVector4", "Set/Conditional/Vector4"),
    Node<SetMemberConditionally<Quaternion>>("GraphNodeSetCQuaternion", "Set/Conditional/Quaternion"),
    Node<SetMemberConditionally<Color>>("GraphNodeSetCColour", "Set/Conditional/Colour"),
    Node<SetMemberConditionally<Text>>("GraphNodeSetCString", "Set/Conditional/String"),
    Node<SetMemberConditionally<Ref<SceneObject>>>("GraphNodeSetCGameObject", "Set/Conditional/GameObject"),

    Node<SetVariable<bool>>("GraphNodeSetBool", "Set/Variable/Bool"),
    Node<SetVariable<float>>("GraphNodeSetFloat", "Set/Variable/Float"),
    Node<SetVariable<std::int32_t>>("GraphNodeSetInt", "Set/Variable/Int"),
    Node<SetVariable<Vector2>>("GraphNodeSetVector2", "Set/Variable/Vector2"),
    Node<SetVariable<Vector3>>("GraphNodeSetVector3", "Set/Variable/Vector3"),
    Node<SetVariable<Vector4>>("GraphNodeSetVector4", "Set/Variable/Vector4"),
    Node<SetVariable<Color>>("GraphNodeSetColour", "Set/Variable/Colour"),
    Node<SetVariable<Text>>("GraphNodeSetString", "Set/Variable/String"),

    Node<SetComponentMember<bool>>("GraphNodeSetComponentBool", "Set/Depricated/Bool"),
    Node<SetComponentMember<float>>("GraphNodeSetComponentFloat", "Set/Depricated/Float"),
    Node<SetComponentMember<std::int32_t>>("GraphNodeSetComponentInt", "Set/Depricated/Int"),
    Node<SetComponentMember<Vector2>>("GraphNodeSetComponentVector2", "Set/Depricated/Vector2"),
    Node<SetComponentMember<Vector3>>("GraphNodeSetComponentVector3", "Set/Depricated/Vector3"),
    Node<SetComponentMember<Vector4>>("GraphNodeSetComponentVector4", "Set/Depricated/Vector4"),
    Node<SetComponentMember<Color>>("GraphNodeSetComponentColour", "Set/Depricated/Colour"),
    Node<SetComponentMember<Text>>("GraphNodeSetComponentString", "Set/Depricated/String"),

    SetObject<Transform>(
        "GraphNodeSetTransform", "Set/Transform",
        {To<SetParent>("PAR", "Parent", "Parent Transform"), To<&Transform::SetLocalPosition>("LP", "Local Position", "Local Position"),
         To<&Transform::SetLocalRotation>("LR", "Local Rotation", "Local Rotation"), To<SetLocalEuler>("LE", "Local Euler", "Local Euler"),
         To<&Transform::SetLocalScale>("LS", "Local Scale", "Local Scale"),
         To<&Transform::SetPosition>("WP", "World Position", "World Position"),
         To<&Transform::SetRotation>("WR", "World Rotation", "World Rotation"), To<SetEuler>("WE", "World Euler", "World Euler")}),
    SetObject<Rigidbody>("GraphNodeSetRigidBody", "Set/RigidBody",
                         {To<&Rigidbody::SetDetectCollisions>("DTC", "Detect Collisions", "Detect Collisions"),
                          To<&Rigidbody::SetFreezeRotation>("FZR", "Freeze Rotation", "Freeze Rotation"),
                          To<&Rigidbody::SetIsKinematic>("KIN", "Is Kinematic", "Is Kinematic"),
                          To<&Rigidbody::SetMass>("MAS", "Mass", "Mass"),
                          To<&Rigidbody::SetUseGravity>("GRV", "Use Gravity", "Use Gravity")}),
};

} // namespace

} // namespace Zub
