// Reflect.h: what a class is made of, by name, at run time.
//
// In the header:                     In the .cpp file (tools/describe.py writes it):
//   class Card : public Record {       DESCRIBE(Card, Record) {
//       REFLECTED_OBJECT(Card)             .fields = {
//       int cost = 0;                          FIELD(cost),
//       std::vector<int> ranks;                FIELD(ranks, .key = "r"),
//       int Play(int times = 1);           },
//   };                                     .methods = { METHOD(Play, PARAMETER(times, 1)) },
//                                      };
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

class Object;
template<class Signature>
class Callback;
template<class Signature>
class Event;

namespace reflect
{

struct Type;
class Value;

enum class Kind : std::uint8_t {
    Bool,
    Int32,
    Int64,
    Float,
    Double,
    String,
    Enum,
    List,
    Map,
    Optional,
    Reference, ///< a std::shared_ptr
    Object,    ///< a Ref to an object of the world
    Callback,  ///< a Callback or an Event
    Class,
    Other
};

/// A field is read and written at its offset; describing one adds a row of data and no code.
struct Field {
    std::string_view name;
    const Type* type;
    std::uint32_t offset;
    std::string_view key = {}; ///< the short name in files, if it has one
    bool serialized = true;

    void* In(void* object) const { return static_cast<std::byte*>(object) + offset; }
};

/// A getter and a setter that together look like a field. A property without a setter can't be written.
struct Property {
    std::string_view name;
    const Type* type;
    Value (*get)(void* object);
    void (*set)(void* object, void* value);
};

struct Parameter {
    std::string_view name;
    Value (*defaultValue)() = nullptr;
};

struct Method {
    std::string_view name;
    const Type* result; ///< null for void
    std::span<const Type* const> parameterTypes;
    Value (*call)(void* object, void* const* arguments);
    std::initializer_list<Parameter> parameters = {};

    /// Calls the method on an object of its class. Missing arguments take their default values.
    Value Call(void* object, std::span<Value> arguments = {}) const;
};

struct Enumerator {
    std::string_view name;
    std::int64_t value;
};

struct Members {
    std::initializer_list<Field> fields = {};
    std::initializer_list<Property> properties = {};
    std::initializer_list<Method> methods = {};
};

/// How to make and end values of a type of which only the address is known.
struct Lifetime {
    void (*construct)(void* memory) = nullptr;
    void (*copy)(void* memory, const void* from) = nullptr;
    void (*assign)(void* to, const void* from) = nullptr;
    void (*destroy)(void* value) = nullptr;
    bool isTrivial = false; ///< copying the bytes copies the value
};

/// Element access for lists, maps and optionals, each element as an untyped address; and what a reference leads to.
struct Elements {
    const Type* key = nullptr; ///< only maps have keys
    const Type* value = nullptr;
    /// Only for Kind::Object. Setting fails, and leaves the reference null, if the object is no such thing.
    ::Object* (*getObject)(const void* reference) = nullptr;
    bool (*setObject)(void* reference, ::Object* object) = nullptr;
    std::size_t (*size)(const void* container) = nullptr;
    void (*clear)(void* container) = nullptr;
    /// Adds a default value (a map: under the key) and returns its address.
    void* (*add)(void* container, const void* key) = nullptr;
    void (*visit)(void* container, void* context, void (*visitor)(void* context, const void* key, void* value)) = nullptr;
};

struct Type {
    std::string_view name;
    Kind kind;
    std::uint32_t size;
    std::uint32_t alignment;
    Lifetime lifetime = {};
    const Elements* elements = nullptr;
    const Type* base = nullptr;
    const Members* members = nullptr;
    std::span<const Enumerator> enumerators = {};
    std::uint64_t traits = 0; ///< what a family of classes tells of each member: made by its static T::TraitsOf<T>()
    mutable const struct ClassIndex* index = nullptr;  ///< made by the first look-up
    mutable const struct CopyPlan* copyPlan = nullptr; ///< made by the first World::Instantiate

    /// The class of that name, or null.
    static const Type* Find(std::string_view className);

    /// A new object, made by the default constructor.
    std::shared_ptr<void> Create() const;

    bool IsA(const Type& other) const;
    /// Members are looked up in the class and its bases; null if there is none.
    const Field* FindField(std::string_view nameOrKey) const;
    const Property* FindProperty(std::string_view memberName) const;
    const Method* FindMethod(std::string_view memberName) const;
    /// The fields of the bases come first, each class's in order of declaration.
    std::span<const Field* const> AllFields() const;
};

/// Puts a described class into the table behind Type::Find before main() begins.
struct Registration {
    explicit Registration(const Type& type);
    const Type& type;
    const Registration* next;
};

template<class T>
constexpr const Type* TypeOf();

/// Any value together with its type.
class Value
{
public:
    Value() = default;
    template<class T>
        requires(!std::is_same_v<std::decay_t<T>, Value>)
    Value(T&& value) : type(TypeOf<std::decay_t<T>>()), data(std::make_shared<std::decay_t<T>>(std::forward<T>(value)))
    {
    }

    static Value CopyOf(const Type& type, const void* data);

    const Type* GetType() const { return type; }
    void* Data() const { return data.get(); }

    template<class T>
    T& As() const
    {
        if (type != TypeOf<T>())
            throw std::invalid_argument("The value has another type.");
        return *static_cast<T*>(data.get());
    }

private:
    const Type* type = nullptr;
    std::shared_ptr<void> data;
};

/// Reads or writes a field or property by name.
Value GetMember(const Type& type, void* object, std::string_view name);
void SetMember(const Type& type, void* object, std::string_view name, const Value& value);

// ---- The descriptions of value types. Only the compiler needs to read on. ----

template<class T>
constexpr Lifetime LifetimeOf()
{
    Lifetime lifetime{.isTrivial = std::is_trivially_copyable_v<T>};
    if constexpr (std::is_default_constructible_v<T>)
        lifetime.construct = [](void* memory) { ::new (memory) T; };
    if constexpr (std::is_copy_constructible_v<T> && std::is_copy_assignable_v<T>) {
        lifetime.copy = [](void* memory, const void* from) { ::new (memory) T(*static_cast<const T*>(from)); };
        lifetime.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    }
    if constexpr (std::is_destructible_v<T>)
        lifetime.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
    return lifetime;
}

template<class T>
struct ValueTraits {
    static constexpr Kind kind = Kind::Other;
};
template<>
struct ValueTraits<bool> {
    static constexpr Kind kind = Kind::Bool;
};
template<>
struct ValueTraits<std::int32_t> {
    static constexpr Kind kind = Kind::Int32;
};
template<>
struct ValueTraits<std::int64_t> {
    static constexpr Kind kind = Kind::Int64;
};
template<>
struct ValueTraits<float> {
    static constexpr Kind kind = Kind::Float;
};
template<>
struct ValueTraits<double> {
    static constexpr Kind kind = Kind::Double;
};
template<>
struct ValueTraits<std::string> {
    static constexpr Kind kind = Kind::String;
};

template<class Signature>
struct ValueTraits<Callback<Signature>> {
    static constexpr Kind kind = Kind::Callback;
};
template<class Signature>
struct ValueTraits<Event<Signature>> {
    static constexpr Kind kind = Kind::Callback;
};

template<class T>
struct ValueTraits<std::shared_ptr<T>> {
    static constexpr Kind kind = Kind::Reference;
    static constexpr Elements elements{.value = TypeOf<T>()};
};

template<class T>
struct ValueTraits<std::vector<T>> {
    using List = std::vector<T>;
    static constexpr Kind kind = Kind::List;
    static constexpr Elements elements{
        .value = TypeOf<T>(),
        .size = [](const void* list) { return static_cast<const List*>(list)->size(); },
        .clear = [](void* list) { static_cast<List*>(list)->clear(); },
        .add = [](void* list, const void*) -> void* { return &static_cast<List*>(list)->emplace_back(); },
        .visit =
            [](void* list, void* context, auto visitor) {
                for (T& value : *static_cast<List*>(list))
                    visitor(context, nullptr, &value);
            },
    };
};

template<class T>
struct ValueTraits<std::optional<T>> {
    using Optional = std::optional<T>;
    static constexpr Kind kind = Kind::Optional;
    static constexpr Elements elements{
        .value = TypeOf<T>(),
        .size = [](const void* optional) { return std::size_t{static_cast<const Optional*>(optional)->has_value()}; },
        .clear = [](void* optional) { static_cast<Optional*>(optional)->reset(); },
        .add = [](void* optional, const void*) -> void* { return &static_cast<Optional*>(optional)->emplace(); },
        .visit =
            [](void* optional, void* context, auto visitor) {
                if (auto& value = *static_cast<Optional*>(optional))
                    visitor(context, nullptr, &*value);
            },
    };
};

template<class Map>
struct MapTraits {
    static constexpr Kind kind = Kind::Map;
    static constexpr Elements elements{
        .key = TypeOf<typename Map::key_type>(),
        .value = TypeOf<typename Map::mapped_type>(),
        .size = [](const void* map) { return static_cast<const Map*>(map)->size(); },
        .clear = [](void* map) { static_cast<Map*>(map)->clear(); },
        .add = [](void* map, const void* key) -> void* {
            return &(*static_cast<Map*>(map))[*static_cast<const typename Map::key_type*>(key)];
        },
        .visit =
            [](void* map, void* context, auto visitor) {
                for (auto& [key, value] : *static_cast<Map*>(map))
                    visitor(context, &key, &value);
            },
    };
};
template<class K, class V>
struct ValueTraits<std::map<K, V>> : MapTraits<std::map<K, V>> {
};
template<class K, class V>
struct ValueTraits<std::unordered_map<K, V>> : MapTraits<std::unordered_map<K, V>> {
};

/// An enumeration without ENUMERATION is just some other value.
template<class T>
concept DescribedEnumeration = std::is_enum_v<T> && requires { EnumeratorsOf(T{}); };

template<class T>
struct ValueType {
    static constexpr Type MakeType()
    {
        Type made{.name = {}, .kind = Kind::Other, .size = sizeof(T), .alignment = alignof(T), .lifetime = LifetimeOf<T>()};
        if constexpr (DescribedEnumeration<T>) {
            made.name = NameOfEnumeration(T{});
            made.kind = Kind::Enum;
            made.enumerators = enumerators;
        } else {
            made.kind = ValueTraits<T>::kind;
            if constexpr (requires { ValueTraits<T>::elements; })
                made.elements = &ValueTraits<T>::elements;
        }
        return made;
    }
    static constexpr auto enumerators = [] {
        if constexpr (DescribedEnumeration<T>)
            return EnumeratorsOf(T{});
        else
            return 0;
    }();
    static const Type type;
};
template<class T>
constexpr Type ValueType<T>::type = MakeType();

/// The friend through which described classes show what REFLECTED put into them.
struct Access {
    template<class T>
    static constexpr const Type* ClassType()
    {
        if constexpr (requires { typename T::ReflectedSelf; }) {
            if constexpr (std::is_same_v<typename T::ReflectedSelf, T>)
                return &T::reflectedType;
        }
        return nullptr;
    }

    template<class T>
    static constexpr const Type* NearestClassType()
    {
        if constexpr (requires { typename T::ReflectedSelf; })
            return &T::ReflectedSelf::reflectedType;
        else
            return nullptr;
    }
};

template<class T>
constexpr const Type* TypeOf()
{
    if constexpr (std::is_void_v<T>)
        return nullptr;
    else if constexpr (Access::ClassType<T>() != nullptr)
        return Access::ClassType<T>();
    else
        return &ValueType<T>::type;
}

/// The nearest described class: a template between a class and its described base has no description of its own.
template<class Base>
constexpr const Type* BaseTypeOf()
{
    if constexpr (std::is_void_v<Base>)
        return nullptr;
    else
        return Access::NearestClassType<Base>();
}

template<class T>
constexpr Type ClassType(std::string_view name, const Type* base, const Members& members)
{
    Type type{.name = name,
              .kind = Kind::Class,
              .size = sizeof(T),
              .alignment = alignof(T),
              .lifetime = LifetimeOf<T>(),
              .base = base,
              .members = &members};
    if constexpr (requires { T::template TraitsOf<T>(); })
        type.traits = T::template TraitsOf<T>();
    return type;
}

template<auto function, class Signature = decltype(function)>
struct MethodTraits;

template<auto function, class Class, class Result, class... Arguments>
struct MethodOf {
    static constexpr const Type* resultType = TypeOf<std::decay_t<Result>>();
    static constexpr std::array<const Type*, sizeof...(Arguments)> parameterTypes{TypeOf<std::decay_t<Arguments>>()...};

    static Value Call(void* object, void* const* arguments)
    {
        return Expand(static_cast<Class*>(object), arguments, std::index_sequence_for<Arguments...>());
    }

    template<std::size_t... index>
    static Value Expand(Class* object, [[maybe_unused]] void* const* arguments, std::index_sequence<index...>)
    {
        if constexpr (std::is_void_v<Result>) {
            (object->*function)(*static_cast<std::decay_t<Arguments>*>(arguments[index])...);
            return {};
        } else {
            return Value((object->*function)(*static_cast<std::decay_t<Arguments>*>(arguments[index])...));
        }
    }
};
template<auto function, class C, class R, class... A>
struct MethodTraits<function, R (C::*)(A...)> : MethodOf<function, C, R, A...> {
};
template<auto function, class C, class R, class... A>
struct MethodTraits<function, R (C::*)(A...) const> : MethodOf<function, C, R, A...> {
};

} // namespace reflect

/// In a plain record. It leaves the access of what follows as it was.
#define REFLECTED(Class)                                                                                                                   \
    friend struct reflect::Access;                                                                                                         \
    using ReflectedSelf = Class;                                                                                                           \
    static const reflect::Type reflectedType;                                                                                              \
    static const reflect::Members reflectedMembers;                                                                                        \
    static const reflect::Registration reflectedRegistration;

/// In a class with virtual functions. The root of the family declares GetActualType, and makes its answer public as GetType().
#define REFLECTED_OBJECT(Class)                                                                                                            \
    REFLECTED(Class)                                                                                                                       \
    const reflect::Type& GetActualType() const override                                                                                    \
    {                                                                                                                                      \
        return reflectedType;                                                                                                              \
    }

/// Markers before a member, read by tools/describe.py.
#define KEY(shortName)
#define TRANSIENT
#define CALLABLE

/// Begins the description of a class, given with its namespaces; void as the base stands for none.
#define DESCRIBE(Class, Base)                                                                                                              \
    constinit const reflect::Type Class::reflectedType = reflect::ClassType<Class>(#Class, reflect::BaseTypeOf<Base>(), reflectedMembers); \
    const reflect::Registration Class::reflectedRegistration(reflectedType);                                                               \
    constinit const reflect::Members Class::reflectedMembers =

#define FIELD(field, ...)                                                                                                                  \
    reflect::Field                                                                                                                         \
    {                                                                                                                                      \
        .name = #field, .type = reflect::TypeOf<decltype(field)>(), .offset = offsetof(ReflectedSelf, field) __VA_OPT__(, ) __VA_ARGS__    \
    }

#define METHOD(function, ...)                                                                                                              \
    reflect::Method                                                                                                                        \
    {                                                                                                                                      \
        .name = #function, .result = reflect::MethodTraits<&ReflectedSelf::function>::resultType,                                          \
        .parameterTypes = reflect::MethodTraits<&ReflectedSelf::function>::parameterTypes,                                                 \
        .call = reflect::MethodTraits<&ReflectedSelf::function>::Call, .parameters = {                                                     \
            __VA_ARGS__                                                                                                                    \
        }                                                                                                                                  \
    }

/// A parameter's name and, if it has one, its default value.
#define PARAMETER(name, ...)                                                                                                               \
    reflect::Parameter                                                                                                                     \
    {                                                                                                                                      \
        #name __VA_OPT__(, [] { return reflect::Value(__VA_ARGS__); })                                                                     \
    }

#define PROPERTY(name, getter, setter)                                                                                                     \
    reflect::Property                                                                                                                      \
    {                                                                                                                                      \
        #name, reflect::TypeOf<std::decay_t<decltype(std::declval<ReflectedSelf&>().getter())>>(),                                         \
            [](void* object) { return reflect::Value(static_cast<ReflectedSelf*>(object)->getter()); }, [](void* object, void* value) {    \
                using T = std::decay_t<decltype(std::declval<ReflectedSelf&>().getter())>;                                                 \
                static_cast<ReflectedSelf*>(object)->setter(*static_cast<T*>(value));                                                      \
            }                                                                                                                              \
    }

/// After an enumeration, in the header: ENUMERATION(Suit, VALUE(Hearts), VALUE(Spades));
#define ENUMERATION(Enum, ...)                                                                                                             \
    constexpr std::string_view NameOfEnumeration(Enum)                                                                                     \
    {                                                                                                                                      \
        return #Enum;                                                                                                                      \
    }                                                                                                                                      \
    constexpr auto EnumeratorsOf(Enum)                                                                                                     \
    {                                                                                                                                      \
        using enum Enum;                                                                                                                   \
        return std::to_array<reflect::Enumerator>({__VA_ARGS__});                                                                          \
    }                                                                                                                                      \
    static_assert(true)
#define VALUE(enumerator) {#enumerator, static_cast<std::int64_t>(enumerator)}
