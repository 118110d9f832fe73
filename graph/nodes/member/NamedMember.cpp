/*
 * Finds a member of a reflected type by name, then reads or writes it on an object known only at
 * run time. NamedMember searches methods, properties and fields by type, and stays empty when
 * nothing fits. MemberInputs fixes the type and member once from its name inputs. After that,
 * HasObject chooses the object for each use, checks it against that type and keeps its address, so
 * it has to return true before Get or Set is called. The free functions turn stored type names
 * into types, connectors and components.
 */
#include "graph/nodes/member/NamedMember.h"

#include "engine/SceneObject.h"
#include "graph/runtime/Graph.h"

namespace Zub
{

namespace
{

using reflect::Type;
using reflect::Value;

/// Whether it is a value of the wanted type, or an object of a class derived from it.
bool Fits(const Type* given, const Type& wanted)
{
    // A null type, which a method without a result has, never fits. Asking for Value itself
    // accepts any other type.
    return given && (GraphHelper::GetStoredType(*given).IsA(wanted) || &wanted == reflect::TypeOf<Value>());
}

/// The scene object of a component, as graphs call it.
const reflect::Property objectOfComponent{
    .name = "gameObject", .type = reflect::TypeOf<Ref<SceneObject>>(), .get = [](void* object, void* const*) {
        // The address comes from an Object pointer, so it has to go back through Object before it
        // is narrowed to Component.
        return Value(Ref<SceneObject>(&static_cast<Component*>(static_cast<Object*>(object))->GetSceneObject()));
    }};

bool IsSame(const Type* given, const Type& wanted)
{
    // Identity, not IsA: unlike in Fits, a derived class is refused, because a setter must get
    // exactly what it declares.
    return &GraphHelper::GetStoredType(*given) == &wanted && GraphHelper::CanBeHeld(*given);
}

} // namespace

NamedMember NamedMember::FindGetter(const Type& owner, std::string_view name, const Type& wanted)
{
    NamedMember found;
    // A method and a member of the same name can both be recorded here; Get then prefers the
    // method.
    if (const reflect::Method* method = owner.FindMethod(name); method && method->parameterTypes.empty() && Fits(method->result, wanted))
        found.method = method;
    const reflect::Member member = owner.FindMember(name);
    // One member at most is kept: the property, then the public field, and the built-in gameObject
    // only if no method fitted either.
    if (member.property && Fits(member.property->type, wanted))
        found.member.property = member.property;
    else if (member.field && member.field->isPublic && Fits(member.field->type, wanted))
        found.member.field = member.field;
    else if (!found && name == objectOfComponent.name && owner.IsA(*reflect::TypeOf<Component>()) && Fits(objectOfComponent.type, wanted))
        found.member.property = &objectOfComponent;
    return found;
}

NamedMember NamedMember::FindSetter(const Type& owner, std::string_view name, const Type& value, bool isPublic)
{
    NamedMember found;
    if (const reflect::Method* method = owner.FindMethod(name);
        method && !method->result && method->parameterTypes.size() == 1 && IsSame(method->parameterTypes[0], value))
        found.method = method;
    const reflect::Member member = owner.FindMember(name);
    // A property that can't be set is passed over and the field is tested instead. With isPublic
    // false, fields that aren't public count too.
    if (member.property && member.property->set && IsSame(member.property->type, value))
        found.member.property = member.property;
    else if (member.field && (member.field->isPublic || !isPublic) && IsSame(member.field->type, value))
        found.member.field = member.field;
    return found;
}

Value NamedMember::Get(void* object) const
{
    return method ? method->Call(object) : member ? member.Get(object) : Value();
}

void NamedMember::Set(GraphNode& node, void* object, const Value& value) const
{
    if (!*this)
        return;
    // FindSetter takes only methods with exactly one parameter, so index 0 exists.
    const Type& type = method ? *method->parameterTypes[0] : member.GetType();
    // The call needs storage of the member's own type, so the value is first written into a
    // default of that type.
    Value typed = Value::DefaultOf(type);
    GraphHelper::Set(type, typed.Data(), value);
    try {
        if (method)
            method->Call(object, {&typed, 1});
        else
            member.Set(object, typed);
    } catch (const std::exception& exception) {
        node.GetGraph().Complain(node, fmt::format("can't set a member: {}", exception.what()));
    }
}

void MemberInputs::FindGetter(const Type& wanted)
{
    // If the name finds no type, type is null and HasObject will refuse every object.
    type = FindType(typeName);
    if (type)
        member = NamedMember::FindGetter(*type, memberName.Get().value_or(""), wanted);
}

void MemberInputs::FindSetter(const Type& value)
{
    type = FindType(typeName);
    if (type)
        member = NamedMember::FindSetter(*type, memberName.Get().value_or(""), value);
}

/// Layouts refer to a transform as to its scene object, so the named type decides.
Ref<Object> MemberInputs::FindStored() const
{
    Ref<Object> living = stored;
    if (const auto* sceneObject = CastTo<SceneObject>(living); sceneObject && type && type->IsA(*reflect::TypeOf<Component>()))
        living = sceneObject->GetComponent(*type);
    return living;
}

bool MemberInputs::HasObject()
{
    // A bound wire wins even if it brings nothing; the stored object isn't a fallback for it.
    box = wired.IsBound() ? wired.Get() : Value(FindStored());
    reflect::Pointee found;
    isConst = false;
    if (const Type* const boxed = box.GetType()) {
        // A reference leads to what it points at and may forbid writing. A plain value is
        // addressed inside box, which therefore has to outlive object. An object handle leads to
        // the living object, with its run-time type.
        if (boxed->kind == reflect::Kind::Reference) {
            found = boxed->elements->getPointee(box.Data());
            isConst = boxed->elements->isConst;
        } else if (boxed->kind != reflect::Kind::Object) {
            found = {boxed, box.Data()};
        } else if (Object* living = boxed->elements->getObject(box.Data())) {
            found = {&living->GetType(), living};
        }
    }
    object = found.object;
    // The member was looked up in type, so it can be applied only to objects of that type.
    if (!object || !type || !found.type->IsA(*type))
        return false;
    // A type name that arrives by wire can narrow the accepted objects further, but the member
    // stays the one found earlier.
    const Type* const named = typeName.IsBound() ? FindType(typeName) : type;
    return named && found.type->IsA(*named);
}

const Type* FindType(const Text& name)
{
    return name ? TypeNames::Find(*name) : nullptr;
}

const Type& GetConnectorType(const Type& storedType)
{
    // Climbs from the class to its bases and takes the first that wires know; if none does, the
    // connector carries a Value.
    for (const Type* type = &storedType; type; type = type->base)
        if (const Type* found = GraphHelper::GetWireType(*type))
            return *found;
    return *reflect::TypeOf<Value>();
}

Object& FindComponentOrSelf(SceneObject& object, const Text& typeName)
{
    const Type* const type = FindType(typeName);
    Component* const component = type ? object.GetComponent(*type) : nullptr;
    return component ? static_cast<Object&>(*component) : object;
}

} // namespace Zub
