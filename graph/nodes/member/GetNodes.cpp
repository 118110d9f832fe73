// Nodes that read members of objects by their names, and those that find components and children.
#include "core/Helper.h"
#include "graph/nodes/member/NamedMember.h"

namespace Zub
{

namespace
{

using reflect::Type;
using reflect::Value;

// Shared by GetMember and GetCustom, whose MemberInputs combine it with an input of their own for
// the object.
constexpr ConnectorText getter{"INC", "Getter", "Getter Method/Property"};

// The work is split in two: Create looks the getter up once for the wanted type, and Process just
// reads through it. GetComponentMember below does both on each run instead.
template<class T>
class GetMember final : public GraphNode
{
public:
    void Create() override { member.FindGetter(GraphHelper::GetStoredType(*reflect::TypeOf<T>())); }
    void Process() override
    {
        T value{};
        // Set writes through a bare pointer, so the type given must be that of the variable behind
        // it; both come from T. Without an object an empty Value goes the same way, so the result
        // is written anew and doesn't keep what an earlier object gave.
        GraphHelper::Set(*reflect::TypeOf<T>(), &value, member.HasObject() ? member.Get() : Value());
        result = std::move(value);
    }

private:
    MemberInputs member{{"INB", "From", "From type of Object"}, getter};
    Output<T> result{"OUTA", "Result", "Result returned from getter"};
};

/// The type of the result is stored with the node.
class GetCustom final : public GraphNode
{
public:
    void Create() override
    {
        // The name is read here and not in Process, because the type decides which connector the
        // node has. A name that changes later has no effect until Create runs again. If no type is
        // found, the node gets neither an output nor a getter.
        const Type* const type = FindType(typeName);
        if (!type)
            return;
        // The output can't be a plain member like those of the other nodes, as its type is known
        // only now. Process reaches it through this pointer.
        result = &AddConnector<DynamicOutput>("OUTA", GetConnectorType(*type));
        member.FindGetter(*type);
    }
    void Process() override
    {
        // The Value goes to the output as it is, without the step through Set that GetMember needs
        // to get a T. With a type but no object, the output receives an empty Value.
        if (result)
            *result = member.HasObject() ? member.Get() : Value();
    }

private:
    MemberInputs member{{"INB", "Type", "Type of Object"}, getter};
    Input<Text> typeName{"IND", "Output Type", "Output Type"};
    DynamicOutput* result = nullptr; ///< null without a type
};

/// For older graphs. It looks the member up each time, and keeps its result when there is none.
template<class T>
class GetComponentMember final : public GraphNode
{
    void Process() override
    {
        SceneObject* const target = object.Get();
        if (!target)
            return;
        // This yields a reference, so there is an owner in any case and no test for null follows.
        // The member is then sought in the type that the owner itself reports.
        Object& owner = FindComponentOrSelf(*target, componentName);
        const Type& wanted = GraphHelper::GetStoredType(*reflect::TypeOf<T>());
        // A missing name is sought as an empty one. If the search fails, the method returns before
        // it touches the result, which is how the earlier value stays.
        const NamedMember member = NamedMember::FindGetter(owner.GetType(), memberName.Get().value_or(""), wanted);
        if (!member)
            return;
        T value{};
        GraphHelper::Set(*reflect::TypeOf<T>(), &value, member.Get(&owner));
        result = std::move(value);
    }

    Input<Ref<SceneObject>> object{"INA", "GameObject", "GameObject"};
    Input<Text> componentName{"INB", "Component", "Component"};
    Input<Text> memberName{"INC", "Getter", "Getter Method/Property"};
    Output<T> result{"OUTA", "Result", "Result returned from getter"};
};

// ---- Components and children

using Components = std::vector<Ref<Component>>;

// The order of the result matters: GetComponents takes the first entry when it wants a single
// component. The entries follow the order of the visit and, within an object, that of its
// components.
Components FindComponents(const SceneObject& object, const Type& type, bool inChildren, bool withInactive)
{
    Components found;
    const auto search = [&](const SceneObject& each) {
        for (Component* component : each.GetComponents())
            if (component->GetType().IsA(type))
                found.emplace_back(component);
    };
    // The object alone is searched even if it is inactive; withInactive counts only for the
    // subtree. There each object is judged by its own IsActive(), and the visitor returns nothing,
    // so skipping one object doesn't tell the walk to leave out those below it.
    if (!inChildren)
        search(object);
    else
        object.VisitSubtree([&](const SceneObject& each) { each.IsActive() || withInactive ? search(each) : void(); });
    return found;
}

/// Passes on the first component, or all of them.
template<class Result, bool isOld>
class GetComponents final : public GraphNode
{
    void Process() override
    {
        SceneObject* const target = object.Get();
        // One copy of the name serves both the lookup and the comparison with the full name. That
        // comparison reads *name only after a type has been found.
        const Text name = typeName;
        const Type* const type = FindType(name);
        // Older graphs name the type in full, and find nothing otherwise.
        if (!target || !type || (isOld && TypeNames::GetFullName(*type) != *name)) {
            // The result is emptied rather than kept, so a lost object or an unknown type doesn't
            // leave old components at the output. GetComponentMember and GetChildren do the
            // opposite.
            result = Result();
            return;
        }
        Components found = FindComponents(*target, *type, inChildren, withInactive);
        // The choice is made when compiling, since Result is either an array or a single reference
        // and the other branch wouldn't fit it. An empty search gives null for the single one.
        if constexpr (isArray)
            result = MakeArray(std::move(found));
        else
            result = found.empty() ? nullptr : found[0];
    }

    static constexpr bool isArray = std::is_same_v<Result, Array<Ref<Component>>>;
    // Affects just the texts of the output. What the old nodes do differently hangs on isOld, in
    // the test of the name in Process.
    static constexpr bool isOldArray = isArray && isOld;

    Input<Ref<SceneObject>> object{"INA", "GameObject", isOld ? "Game Object" : "GameObject"};
    Input<Text> typeName{"INB", isOld ? "Component" : "Component Type", isOld ? "Component" : "Type of Component"};
    Input<bool> inChildren{"INC", "In Children", "Include children in search"};
    Input<bool> withInactive{"IND", "Inactive", "Include inactive children in search"};
    Output<Result> result{"OUTA", isOldArray ? "Component[]" : "Component", isOldArray ? "Component Array" : "Component"};
};

/// Keeps its result while there is no parent.
class GetChildren final : public GraphNode
{
    void Process() override
    {
        // The children are asked for through the object's Transform, and the whole list is
        // replaced on each run with a parent.
        if (const SceneObject* target = parent.Get())
            children = MakeArray(Helper::FetchChildList(target->GetTransform()));
    }

    Input<Ref<SceneObject>> parent{"GO", "Parent", "Parent GameObject"};
    Output<Array<Ref<SceneObject>>> children{"CHLD", "List<GameObject>", "Child GameObject List"};
};

// The names with GetU belong to GetMember, those without the U to GetComponentMember, so the two
// families are easily mixed up. GetComponents fills four entries: one component or all of them,
// each in a current and an old form.
const NodeType nodes[] = {
    Node<GetMember<bool>>("GraphNodeGetUBool", "Get/Bool"),
    Node<GetMember<float>>("GraphNodeGetUFloat", "Get/Float"),
    Node<GetMember<std::int32_t>>("GraphNodeGetUInt", "Get/Int"),
    Node<GetMember<Vector2>>("GraphNodeGetUVector2", "Get/Vector2"),
    Node<GetMember<Vector3>>("GraphNodeGetUVector3", "Get/Vector3"),
    Node<GetMember<Vector4>>("GraphNodeGetUVector4", "Get/Vector4"),
    Node<GetMember<Quaternion>>("GraphNodeGetUQuaternion", "Get/Quaternion"),
    Node<GetMember<Color>>("GraphNodeGetUColour", "Get/Colour"),
    Node<GetMember<Text>>("GraphNodeGetUString", "Get/String"),
    Node<GetMember<Ref<SceneObject>>>("GraphNodeGetUGameObject", "Get/GameObject"),
    Node<GetCustom>("GraphNodeGetCustom", "Get/Custom"),

    Node<GetComponentMember<bool>>("GraphNodeGetBool", "Get/Depricated/Bool"),
    Node<GetComponentMember<float>>("GraphNodeGetFloat", "Get/Depricated/float"),
    Node<GetComponentMember<std::int32_t>>("GraphNodeGetInt", "Get/Depricated/Int"),
    Node<GetComponentMember<Vector2>>("GraphNodeGetVector2", "Get/Depricated/Vector2"),
    Node<GetComponentMember<Vector3>>("GraphNodeGetVector3", "Get/Depricated/Vector3"),
    Node<GetComponentMember<Vector4>>("GraphNodeGetVector4", "Get/Depricated/Vector4"),
    Node<GetComponentMember<Color>>("GraphNodeGetColour", "Get/Depricated/Colour"),
    Node<GetComponentMember<Text>>("GraphNodeGetString", "Get/Depricated/String"),

    Node<GetComponents<Ref<Component>, false>>("GraphNodeGetGenericComponent", "Get/Component"),
    Node<GetComponents<Array<Ref<Component>>, false>>("GraphNodeGetGenericComponents", "Get/Components"),
    Node<GetComponents<Ref<Component>, true>>("GraphNodeGetComponent", "Get/Depricated/Component"),
    Node<GetComponents<Array<Ref<Component>>, true>>("GraphNodeGetComponents", "Get/Components"),
    Node<GetChildren>("GraphNodeGetChildren", "Get/Children"),
};

} // namespace

} // namespace Zub
