/*
 * Keeps the descriptions of types and uses them to find, read, write and call members by name.
 * Registrations link themselves into a list while static variables are constructed; what is
 * derived from them, such as family numbers and the index of each class, is made when first asked
 * for. A lookup by name goes through that index to a Member or Method, which exchanges data as a
 * Value: a type together with a copy of its data. Values of another type pass through Convert on
 * the way in, and a name or value that doesn't fit throws std::invalid_argument.
 */
#include "engine/Reflect.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <mutex>

#include <fmt/core.h>

#include "engine/Map.h"

namespace reflect
{

template struct ValueType<std::string>;
template struct ValueType<std::vector<bool>>;
template struct ValueType<std::vector<std::int32_t>>;
template struct ValueType<std::vector<std::int64_t>>;
template struct ValueType<std::vector<float>>;
template struct ValueType<std::vector<std::string>>;
template struct ValueType<std::optional<std::string>>;
template struct ValueType<::Map<std::string, std::int32_t>>;
template struct ValueType<::Map<std::string, std::string>>;

namespace
{

constexpr char ToLower(char letter)
{
    return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + ('a' - 'A')) : letter;
}

// Has to fold letters just as EqualInAnyCase does: names that count as equal must have equal
// hashes, or the map misses them. Only A to Z are folded.
struct HashInAnyCase {
    std::size_t operator()(std::string_view name) const
    {
        std::size_t hash = name.size();
        for (const char letter : name)
            hash = hash * 31 + static_cast<unsigned char>(ToLower(letter));
        return hash;
    }
};

struct EqualInAnyCase {
    bool operator()(std::string_view a, std::string_view b) const { return std::ranges::equal(a, b, {}, ToLower, ToLower); }
};

template<class T>
using MapInAnyCase = std::unordered_map<std::string_view, const T*, HashInAnyCase, EqualInAnyCase>;

} // namespace

// What a class declares and inherits, by name. The keys and pointers lead into the descriptions,
// which therefore must stay where they are. A field that a derived class hides is still in fields,
// while the maps lead to the one that hides it.
struct ClassIndex {
    std::vector<const Field*> fields;
    std::unordered_map<std::string_view, const Field*> fieldByName;
    MapInAnyCase<Field> fieldInAnyCase;
    MapInAnyCase<Property> propertyByName;
    std::unordered_map<std::string_view, const Method*> methodByName;
};

namespace
{

// Constant initialization sets both before any constructor of a static variable runs, so
// registrations from different files can come in any order.
constinit const Registration* registrations = nullptr;
constinit bool familiesAreNumbered = false;

// Numbers the types so that each family, a class with all that derive from it, is one unbroken
// range. If A has the derived classes B and C, A gets 1 and a family size of 3, and B and C get 2
// and 3 with a size of 1 each. Numbers start at 1, as 0 stands for not numbered yet.
void NumberFamilies()
{
    std::unordered_map<const Type*, std::vector<const Type*>> derived; // Under null those without a base.
    std::unordered_set<const Type*> known;
    // Climbs from each registered type to its bases, which thereby get numbers even if they aren't
    // registered. It stops at a known type, whose own bases are known too, so no type is listed
    // twice.
    for (auto registration = registrations; registration; registration = registration->next)
        for (const Type* type = &registration->type; type && known.insert(type).second; type = type->base)
            derived[type->base].push_back(type);
    // Checked before any number is given: beyond 65535 they would wrap around and families would
    // overlap.
    if (known.size() > std::numeric_limits<std::uint16_t>::max())
        throw std::length_error("There are too many described types.");
    std::uint16_t last = 0;
    const auto number = [&](const auto& self, const Type& type) -> void {
        const std::uint16_t own = ++last;
        // The recursion may add entries to derived, but std::unordered_map leaves its elements in
        // place, so the list in this loop stays valid.
        for (const Type* each : derived[&type])
            self(self, *each);
        type.number = own;
        // By now last is the highest number given to a descendant, or own if there are none.
        type.familySize = last - own + 1;
    };
    for (const Type* type : std::vector(derived[nullptr]))
        number(number, *type);
    familiesAreNumbered = true;
}

/// A class's index starts as a copy of its base's, so what it declares itself hides what it inherits.
const ClassIndex& IndexOf(const Type& type)
{
    const std::atomic_ref known(type.index);
    // The usual case takes no lock. Acquire pairs with the release below, so whoever sees the
    // pointer also sees the finished index.
    if (const ClassIndex* index = known.load(std::memory_order_acquire))
        return *index;
    static std::recursive_mutex mutex; // A class asks for its base's.
    const std::lock_guard lock(mutex);
    // Another thread may have made the index while this one waited for the lock.
    if (type.index)
        return *type.index;
    auto index = type.base ? std::make_unique<ClassIndex>(IndexOf(*type.base)) : std::make_unique<ClassIndex>();
    if (type.members) {
        for (const Field& field : type.members->fields) {
            index->fields.push_back(&field);
            index->fieldByName[field.name] = &field;
            index->fieldInAnyCase[field.name] = &field;
            // A public field hides an inherited property of its name. Properties of the class
            // itself are entered after this loop, so they aren't lost.
            if (field.isPublic)
                index->propertyByName.erase(field.name);
            if (!field.key.empty())
                index->fieldByName[field.key] = &field;
        }
        for (const Property& property : type.members->properties)
            index->propertyByName[property.name] = &property;
        for (const Method& method : type.members->methods)
            index->methodByName[method.name] = &method;
    }
    // Stored only when complete. If something throws earlier, the unique_ptr frees the index, the
    // type still has none, and the next call starts afresh.
    known.store(index.get(), std::memory_order_release);
    return *index.release(); // Types live as long as the program, and so do their indexes.
}

template<class Map>
typename Map::mapped_type FindIn(const Map& members, std::string_view name)
{
    const auto found = members.find(name);
    return found == members.end() ? nullptr : found->second;
}

/// For messages.
std::string_view NameOf(const Type* type)
{
    if (!type)
        return "nothing";
    if (!type->name.empty())
        return type->name;
    // Indexed by the value of Kind, so the words must keep the order of its enumerators.
    constexpr auto kinds = std::to_array<std::string_view>({"bool", "integer", "float", "double", "enumeration", "string", "UTF-16 string",
                                                            "bytes", "flags", "list", "set", "map", "optional", "shared pointer",
                                                            "reference", "callback", "class", "value of another kind"});
    return kinds[static_cast<std::size_t>(type->kind)];
}

Member RequireMember(const Type& type, std::string_view name)
{
    if (const Member member = type.FindMember(name))
        return member;
    throw std::invalid_argument(fmt::format("{} has no member {}.", type.name, name));
}

/// For the member of that name.
Value ConvertFor(std::string_view member, const Value& value, const Type& wanted)
{
    // An empty result means that no conversion was possible.
    Value converted = Convert(value, wanted);
    if (!converted.GetType())
        throw std::invalid_argument(fmt::format("{} takes {} and was given {}.", member, NameOf(&wanted), NameOf(value.GetType())));
    return converted;
}

// Signed must be as large as the stored number. The byte 0xFF gives -1 if the type is signed, else
// 255. An unsigned 64-bit number above the signed maximum comes out negative, with the same bits.
template<class Signed>
std::int64_t Extend(const Type& type, const void* value)
{
    Signed number;
    std::memcpy(&number, value, sizeof(number));
    return type.isSigned ? std::int64_t{number} : static_cast<std::int64_t>(static_cast<std::make_unsigned_t<Signed>>(number));
}

} // namespace

// Puts itself at the head of the list, so the newest comes first. Nothing takes it out again: a
// registration must stay at its address as long as the list is used.
Registration::Registration(const Type& type) : type(type), next(std::exchange(registrations, this))
{
    if (std::exchange(familiesAreNumbered, false)) // Somebody has asked before all were there.
        for (const Registration* earlier = next; earlier; earlier = earlier->next)
            for (const Type* numbered = &earlier->type; numbered; numbered = numbered->base)
                numbered->number = numbered->familySize = 0;
}

Registration::Registration(const Type& enumeration, std::string_view name, std::initializer_list<Enumerator> enumerators)
    : Registration(enumeration)
{
    enumeration.name = name;
    enumeration.enumerators = enumerators;
}

std::span<const Type* const> Type::GetAll()
{
    // Gathered at the first call and then kept, so a type registered later is missing here and in
    // Find.
    static const auto types = [] {
        std::vector<const Type*> all;
        for (auto registration = registrations; registration; registration = registration->next)
            all.push_back(&registration->type);
        return all;
    }();
    return types;
}

const Type* Type::Find(std::string_view fullName)
{
    static const auto types = [] {
        std::unordered_map<std::string_view, const Type*> byName;
        for (const Type* type : GetAll())
            byName.emplace(type->name, type);
        return byName;
    }();
    return FindIn(types, fullName);
}

std::shared_ptr<void> Type::Create() const
{
    if (!lifetime.construct)
        throw std::invalid_argument(fmt::format("{} can't be made: it is abstract, or its constructor needs arguments.", NameOf(this)));
    if (makeShared) // Otherwise the object wouldn't know who holds it.
        return makeShared();
    const std::align_val_t memoryAlignment{alignment};
    const auto free = [memoryAlignment](void* memory) { ::operator delete(memory, memoryAlignment); };
    // Owns the bare memory until the constructor has succeeded. If that throws, the memory is
    // freed without a destructor call. Afterwards the shared_ptr takes over, and its deleter does
    // both, for which this Type must still exist.
    std::unique_ptr<void, decltype(free)> memory(::operator new(size, memoryAlignment), free);
    lifetime.construct(memory.get());
    return {memory.release(), [this, free](void* value) {
                lifetime.destroy(value);
                free(value);
            }};
}

std::uint16_t Type::GetNumber() const
{
    if (!familiesAreNumbered)
        NumberFamilies();
    return number;
}

/// Also for types that aren't registered, such as that of a number, which is only what it is.
bool Type::DerivesFrom(const Type& other) const
{
    if (!familiesAreNumbered)
        NumberFamilies();
    const Type* type = this;
    while (type && type != &other)
        type = type->base;
    return type;
}

const Field* Type::FindField(std::string_view nameOrKey) const
{
    return FindIn(IndexOf(*this).fieldByName, nameOrKey);
}

const Property* Type::FindProperty(std::string_view memberName) const
{
    return FindIn(IndexOf(*this).propertyByName, memberName);
}

// May return both a property and a field, between which Get and Set choose. Exact spelling goes
// first; only a field's name, not its key and not a property, is then tried in any case.
Member Type::FindMember(std::string_view memberName) const
{
    const Field* exact = FindField(memberName);
    return {FindProperty(memberName), exact ? exact : FindIn(IndexOf(*this).fieldInAnyCase, memberName)};
}

const Method* Type::FindMethod(std::string_view memberName) const
{
    return FindIn(IndexOf(*this).methodByName, memberName);
}

// Inherited fields come first, then those of the class in the order of their description.
std::span<const Field* const> Type::AllFields() const
{
    return IndexOf(*this).fields;
}

const Enumerator* Type::FindEnumerator(std::string_view enumerator) const
{
    const auto found = std::ranges::find(enumerators, enumerator, &Enumerator::name);
    return found == enumerators.end() ? nullptr : found;
}

// If several enumerators share the value, the first one listed is found.
const Enumerator* Type::FindEnumerator(std::int64_t value) const
{
    const auto found = std::ranges::find(enumerators, value, &Enumerator::value);
    return found == enumerators.end() ? nullptr : found;
}

std::int64_t GetInteger(const Type& type, const void* value)
{
    switch (type.size) {
    case 1:
        return Extend<std::int8_t>(type, value);
    case 2:
        return Extend<std::int16_t>(type, value);
    case 4:
        return Extend<std::int32_t>(type, value);
    default:
        return Extend<std::int64_t>(type, value);
    }
}

bool SetInteger(const Type& type, void* value, std::int64_t number)
{
    // Little-endian: the low bytes come first.
    if (GetInteger(type, &number) != number)
        return false;
    switch (type.size) {
    case 1:
        std::memcpy(value, &number, 1);
        break;
    case 2:
        std::memcpy(value, &number, 2);
        break;
    case 4:
        std::memcpy(value, &number, 4);
        break;
    default:
        std::memcpy(value, &number, 8);
    }
    return true;
}

// Expects this value to be empty, as it destroys nothing that was held before. The other one is
// left empty.
void Value::Take(Value& other)
{
    type = other.type;
    if (type && type->kind == Kind::String) {
        auto* text = static_cast<std::string*>(other.Data());
        // A string may point into itself, so copying its bytes could leave it pointing at the old
        // place. It is moved properly, and what remains is destroyed here, because the other value
        // forgets its type below.
        new (inside) std::string(std::move(*text));
        text->~basic_string();
    } else {
        std::memcpy(inside, other.inside, sizeof(inside));
    }
    other.type = nullptr;
}

Value Value::CopyOf(const Type& type, const void* data)
{
    if (!type.lifetime.copy)
        throw std::invalid_argument(fmt::format("A {} can't be copied.", NameOf(&type)));
    Value value;
    value.type = &type;
    type.lifetime.copy(value.Allocate(), data);
    return value;
}

Value Value::DefaultOf(const Type& type)
{
    if (!type.lifetime.construct)
        throw std::invalid_argument(fmt::format("A {} can't be made without arguments.", NameOf(&type)));
    Value value;
    value.type = &type;
    type.lifetime.construct(value.Allocate());
    return value;
}

// Gives bare memory in which the caller must construct the value. The type has to be set before,
// as it decides on the place, the size and the alignment.
void* Value::Allocate()
{
    if (!IsInside())
        outside = ::operator new(type->size, std::align_val_t{type->alignment});
    return Data();
}

void Value::Reset()
{
    if (!type)
        return;
    // The type is cleared last: finding the data and freeing it with the alignment it was
    // allocated with both depend on it.
    type->lifetime.destroy(Data());
    if (!IsInside())
        ::operator delete(outside, std::align_val_t{type->alignment});
    type = nullptr;
}

void Value::ThrowOtherType(const Type& wanted) const
{
    throw std::invalid_argument(fmt::format("A value is {} where {} is wanted.", NameOf(type), NameOf(&wanted)));
}

bool Value::operator==(const Value& other) const
{
    // Types must be the same, so a 32-bit 1 differs from a 64-bit 1. Two empty values are equal;
    // values whose type has no comparison never are, not even to themselves.
    return type == other.type && (!type || (type->lifetime.equal && type->lifetime.equal(Data(), other.Data())));
}

Value Method::Call(void* object, std::span<Value> arguments) const
{
    if (!object)
        throw std::invalid_argument(fmt::format("{} was called without an object.", name));
    if (arguments.size() != parameterTypes.size())
        throw std::invalid_argument(
            fmt::format("{} takes {} arguments and was called with {}.", name, parameterTypes.size(), arguments.size()));
    std::array<void*, MaximumParameters> addresses;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        if (arguments[i].GetType() != parameterTypes[i])
            arguments[i] = ConvertFor(name, arguments[i], *parameterTypes[i]);
        addresses[i] = arguments[i].Data();
    }
    return call(object, addresses.data());
}

Value Member::Get(void* object) const
{
    // A property goes before a field of the same name. Its getter takes no arguments, hence the
    // null. A field is copied, so changing the result leaves the object as it was.
    return property ? property->get(object, nullptr) : Value::CopyOf(*field->type, field->In(object));
}

// A property that has no setter doesn't end the search: a field of the same name is then assigned
// directly, if its type allows that.
void Member::Set(void* object, const Value& value) const
{
    if (property && property->set) {
        Value converted = ConvertFor(property->name, value, *property->type);
        // Setters take a list of argument addresses, as methods do; this is a list of one.
        void* const argument = converted.Data();
        property->set(object, &argument);
    } else if (field && field->type->lifetime.assign) {
        if (value.GetType() == field->type)
            field->type->lifetime.assign(field->In(object), value.Data());
        else
            field->type->lifetime.assign(field->In(object), ConvertFor(field->name, value, *field->type).Data());
    } else {
        throw std::invalid_argument(fmt::format("{} can't be set.", property ? property->name : field->name));
    }
}

// The object must really be of that type or derived from it, for only the name is checked. An
// unknown name throws.
Value GetMember(const Type& type, void* object, std::string_view name)
{
    return RequireMember(type, name).Get(object);
}

void SetMember(const Type& type, void* object, std::string_view name, const Value& value)
{
    RequireMember(type, name).Set(object, value);
}

} // namespace reflect
