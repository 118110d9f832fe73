#include "engine/Reflect.h"

namespace reflect
{

struct ClassIndex {
    std::vector<const Field*> fields;
    std::unordered_map<std::string_view, const Field*> fieldByName;
    std::unordered_map<std::string_view, const Property*> propertyByName;
    std::unordered_map<std::string_view, const Method*> methodByName;
};

namespace
{

constinit const Registration* registrations = nullptr;

/// A class's index starts as a copy of its base's, so what it declares itself hides what it inherits.
const ClassIndex& IndexOf(const Type& type)
{
    if (type.index)
        return *type.index;
    auto index = type.base ? std::make_unique<ClassIndex>(IndexOf(*type.base)) : std::make_unique<ClassIndex>();
    if (type.members) {
        for (const Field& field : type.members->fields) {
            index->fields.push_back(&field);
            index->fieldByName[field.name] = &field;
            if (!field.key.empty())
                index->fieldByName[field.key] = &field;
        }
        for (const Property& property : type.members->properties)
            index->propertyByName[property.name] = &property;
        for (const Method& method : type.members->methods)
            index->methodByName[method.name] = &method;
    }
    return *(type.index = index.release()); // Types live as long as the program, and so do their indexes.
}

template<class T>
const T* FindIn(const std::unordered_map<std::string_view, const T*>& members, std::string_view name)
{
    const auto found = members.find(name);
    return found == members.end() ? nullptr : found->second;
}

/// Memory for a value of the type, filled by the given function and freed with the last pointer to it.
template<class Fill>
std::shared_ptr<void> Own(const Type& type, Fill fill)
{
    const std::align_val_t alignment{type.alignment};
    const auto free = [alignment](void* memory) { ::operator delete(memory, alignment); };
    std::unique_ptr<void, decltype(free)> memory(::operator new(type.size, alignment), free);
    fill(memory.get());
    return {memory.release(), [&type, free](void* value) {
                type.lifetime.destroy(value);
                free(value);
            }};
}

} // namespace

Registration::Registration(const Type& type) : type(type), next(std::exchange(registrations, this)) {}

const Type* Type::Find(std::string_view className)
{
    static const auto types = [] {
        std::unordered_map<std::string_view, const Type*> types;
        for (auto registration = registrations; registration; registration = registration->next)
            types.emplace(registration->type.name, &registration->type);
        return types;
    }();
    return FindIn(types, className);
}

std::shared_ptr<void> Type::Create() const
{
    return Own(*this, lifetime.construct);
}

bool Type::IsA(const Type& other) const
{
    return this == &other || (base && base->IsA(other));
}

const Field* Type::FindField(std::string_view nameOrKey) const
{
    return FindIn(IndexOf(*this).fieldByName, nameOrKey);
}

const Property* Type::FindProperty(std::string_view memberName) const
{
    return FindIn(IndexOf(*this).propertyByName, memberName);
}

const Method* Type::FindMethod(std::string_view memberName) const
{
    return FindIn(IndexOf(*this).methodByName, memberName);
}

std::span<const Field* const> Type::AllFields() const
{
    return IndexOf(*this).fields;
}

Value Value::CopyOf(const Type& type, const void* data)
{
    Value value;
    value.type = &type;
    value.data = Own(type, [&](void* memory) { type.lifetime.copy(memory, data); });
    return value;
}

Value Method::Call(void* object, std::span<Value> arguments) const
{
    std::vector<Value> defaults;
    std::vector<void*> addresses;
    defaults.reserve(parameterTypes.size());
    for (std::size_t i = 0; i < parameterTypes.size(); ++i) {
        const bool given = i < arguments.size();
        if (!given && (i >= parameters.size() || !(parameters.begin() + i)->defaultValue))
            throw std::invalid_argument("A method was called with too few arguments.");
        const Value& argument = given ? arguments[i] : defaults.emplace_back((parameters.begin() + i)->defaultValue());
        if (argument.GetType() != parameterTypes[i])
            throw std::invalid_argument("A method was called with an argument of another type.");
        addresses.push_back(argument.Data());
    }
    return call(object, addresses.data());
}

Value GetMember(const Type& type, void* object, std::string_view name)
{
    if (const Field* field = type.FindField(name))
        return Value::CopyOf(*field->type, field->In(object));
    if (const Property* property = type.FindProperty(name))
        return property->get(object);
    throw std::invalid_argument("There is no such member.");
}

void SetMember(const Type& type, void* object, std::string_view name, const Value& value)
{
    const Field* field = type.FindField(name);
    const Property* property = field ? nullptr : type.FindProperty(name);
    if (!field && !property)
        throw std::invalid_argument("There is no such member.");
    if (value.GetType() != (field ? field->type : property->type))
        throw std::invalid_argument("The member has another type.");
    if (field)
        field->type->lifetime.assign(field->In(object), value.Data());
    else
        property->set(object, value.Data());
}

} // namespace reflect
