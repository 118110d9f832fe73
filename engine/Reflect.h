// Reflect.h: what a class is made of, by name, at run time.
//
// In the header:                         tools/describe.py writes for the .cpp file:
//   class Card : public Record {           DESCRIBE(Card, Record) {
//       REFLECTED_OBJECT(Card)                 .fields = {
//       int cost = 0;                              FIELD(cost),
//       KEY("r") std::vector<int> ranks;           FIELD(ranks, .key = "r"),
//       TRANSIENT float cooldown = 0;              TRANSIENT_FIELD(cooldown),
//       CALLABLE int Play(int times);              TRANSIENT_FIELD(hand, .isPublic = false),
//   private:                                       FIELD(armour, .isPublic = false),
//       Hand* hand = nullptr;                  },
//       STORED int armour = 0;                 .methods = { METHOD(Play) },
//   };                                     };
//   enum class Suit { Hearts, Spades };    DESCRIBE_ENUMERATION("Suit", Suit, VALUE(Hearts), VALUE(Spades))
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <new>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

class JsonValue;
class Object;
template<class Signature>
class Callback;
template<class Signature>
class Event;
template<class Key, class Value>
class Map;
template<class Key>
class Set;

namespace reflect
{

struct Type;
class Value;

enum class Kind : std::uint8_t {
    Bool,
    Integer, ///< of any size: see GetInteger
    Float,
    Double,
    Enum,
    String,      ///< a std::string
    Utf16String, ///< a std::u16string
    Bytes,       ///< a std::vector<std::uint8_t>
    Flags,       ///< a std::vector<bool>
    List,
    Set,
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
    std::string_view key = {};    ///< the short name in files, if it has one
    const Type* marker = nullptr; ///< what MARKED says, for code that looks for such fields
    bool isPublic = true;
    bool serialized = true; ///< saved and copied

    void* In(void* object) const { return static_cast<std::byte*>(object) + offset; }
    const void* In(const void* object) const { return static_cast<const std::byte*>(object) + offset; }
};

/// A getter, and a setter if it has one, that look like a field.
struct Property {
    std::string_view name;
    const Type* type;
    Value (*get)(void* object, void* const* noArguments);
    Value (*set)(void* object, void* const* value) = nullptr;
};

inline constexpr std::size_t MaximumParameters = 8;

struct Method {
    std::string_view name;
    const Type* result; ///< null for void
    std::span<const Type* const> parameterTypes;
    Value (*call)(void* object, void* const* arguments);

    /// Calls the method on an object of its class. Arguments of other types are converted in place. Throws std::invalid_argument if
    /// they don't fit.
    Value Call(void* object, std::span<Value> arguments = {}) const;
};

/// What a name stands for in a class: a property, a field or both. Found once, it can be used on all objects of the class.
struct Member {
    const Property* property = nullptr;
    const Field* field = nullptr;

    explicit operator bool() const { return property || field; }
    const Type& GetType() const { return property ? *property->type : *field->type; }
    /// By the getter, if there is one.
    Value Get(void* object) const;
    /// By the setter, if there is one. Throws std::invalid_argument if the value can't be converted, or if the member can't be set.
    void Set(void* object, const Value& value) const;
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

/// How to make and end values of a type of which only the address is known. Null for what the type can't do.
struct Lifetime {
    void (*construct)(void* memory) = nullptr;
    void (*copy)(void* memory, const void* from) = nullptr;
    void (*assign)(void* to, const void* from) = nullptr;
    void (*destroy)(void* value) = nullptr;
    bool (*equal)(const void* a, const void* b) = nullptr; ///< not for containers
    bool isTrivial = false;                                ///< copying the bytes copies the value
};

/// An object that a std::shared_ptr leads to, with the actual class if that has virtual functions.
struct Pointee {
    const Type* type = nullptr;
    void* object = nullptr;
};

/// What containers, optionals and references hold, each element as an untyped address.
struct Elements {
    const Type* key = nullptr; ///< only maps have keys
    const Type* value = nullptr;
    std::size_t (*size)(const void* container) = nullptr;
    void (*clear)(void* container) = nullptr;
    /// Adds a default value (in a map: under the key; in a set: the key itself) and returns its address. Null for a std::array.
    void* (*add)(void* container, const void* key) = nullptr;
    /// Takes back what was added last: in a map that with this key. Only lists and maps that can grow have it.
    void (*takeBack)(void* container, const void* key) = nullptr;
    /// The elements of a set must not be changed.
    void (*visit)(void* container, void* context, void (*visitor)(void* context, const void* key, void* value)) = nullptr;

    /// Only for Kind::Object. Setting fails, and leaves the reference null, if the object is no such thing.
    ::Object* (*getObject)(const void* reference) = nullptr;
    bool (*setObject)(void* reference, ::Object* object) = nullptr;

    /// Only for Kind::Reference. The new object must be of the type value or of one derived from it.
    Pointee (*getPointee)(const void* reference) = nullptr;
    void (*setPointee)(void* reference, std::shared_ptr<void> object) = nullptr;
    bool isConst = false; ///< a std::shared_ptr<const T>, through which the object isn't changed

    /// visit(key, value) for each element.
    template<class Visit>
    void ForEach(void* container, Visit visitor) const
    {
        visit(container, &visitor, [](void* context, const void* key, void* element) { (*static_cast<Visit*>(context))(key, element); });
    }
};

/// What a class wants to do itself when it is stored, found by the names of its functions.
struct Hooks {
    void (*beforeSerialize)(void* object) = nullptr;                 ///< OnBeforeSerialize()
    void (*afterDeserialize)(void* object) = nullptr;                ///< OnAfterDeserialize()
    void (*fromJson)(void* object, const JsonValue& json) = nullptr; ///< FromJson(const JsonValue&), for a form of its own
    void (*toJson)(const void* object, JsonValue& json) = nullptr;   ///< ToJson(JsonValue&) const
};

struct Type {
    /// With the namespace and the outer class, if any: "Zub.GraphNodeConnector+EaseEvent". Other types have none.
    mutable std::string_view name;
    Kind kind;
    bool isSigned = false; ///< of integers and enumerations
    /// Of a described type: see GetNumber. 0 until somebody asks.
    mutable std::uint16_t number = 0;
    std::uint32_t size;
    std::uint32_t alignment;
    mutable std::uint16_t familySize = 0; ///< how many derive from it, with itself
    Lifetime lifetime = {};
    const Elements* elements = nullptr;
    const Type* base = nullptr;
    const Members* members = nullptr;
    mutable std::initializer_list<Enumerator> enumerators = {}; ///< these and an enumeration's name are there when main() begins
    Hooks hooks = {};
    std::shared_ptr<void> (*makeShared)() = nullptr; ///< only in classes that derive from std::enable_shared_from_this
    std::uint64_t traits = 0;                        ///< what a family of classes tells of each member: made by its static T::TraitsOf<T>()
    mutable const struct ClassIndex* index = nullptr;  ///< made by the first look-up
    mutable const struct CopyPlan* copyPlan = nullptr; ///< made by the first World::Instantiate

    /// The class or enumeration of that full name, or null.
    static const Type* Find(std::string_view fullName);
    /// All classes and enumerations, in no particular order.
    static std::span<const Type* const> GetAll();

    /// A new object, made by the default constructor.
    std::shared_ptr<void> Create() const;

    /// Whether it is the other or derives from it.
    bool IsA(const Type& other) const { return other.familySize != 0 ? other.IsBaseOf(number) : DerivesFrom(other); }
    /// Those that derive from a class have the numbers that follow its own, so that a single comparison finds them.
    std::uint16_t GetNumber() const;
    /// For the number of a class. Only once somebody has asked for one.
    bool IsBaseOf(std::uint16_t derived) const { return static_cast<std::uint16_t>(derived - number) < familySize; }

    /// Members are looked up in the class and its bases; null if there is none. Files name fields exactly.
    const Field* FindField(std::string_view nameOrKey) const;
    const Method* FindMethod(std::string_view memberName) const;
    /// What stored data names may be written "localPosition" or "LocalPosition": the case of letters only counts between two fields.
    const Property* FindProperty(std::string_view memberName) const;
    Member FindMember(std::string_view memberName) const;
    /// The fields of the bases come first, each class's in order of declaration.
    std::span<const Field* const> AllFields() const;

    const Enumerator* FindEnumerator(std::string_view enumerator) const;
    /// The first of that value.
    const Enumerator* FindEnumerator(std::int64_t value) const;

private:
    bool DerivesFrom(const Type& other) const;
};

/// The value of an integer or enumeration of any size. One of 64 bits without a sign may come out negative.
std::int64_t GetInteger(const Type& type, const void* value);
/// Fails, and changes nothing, if the number does not fit.
bool SetInteger(const Type& type, void* value, std::int64_t number);

/// Makes a Ref, given with its type, lead to the object or, if this is a scene object, to its first component that fits. Fails, and
/// leaves the reference null, if none does.
bool SetReference(const Type& type, void* reference, ::Object* object);

/// Puts a described type into the table behind Type::Find before main() begins.
struct Registration {
    explicit Registration(const Type& type);
    Registration(const Type& enumeration, std::string_view name, std::initializer_list<Enumerator> enumerators);
    const Type& type;
    const Registration* next;
};

template<class T>
constexpr const Type* TypeOf();

/// Any value together with its type, or nothing. Small ones need no memory of their own.
class Value
{
public:
    Value() = default;
    template<class T>
        requires(!std::is_same_v<std::decay_t<T>, Value>)
    Value(T&& value) : type(TypeOf<std::decay_t<T>>())
    {
        ::new (Allocate()) std::decay_t<T>(std::forward<T>(value));
    }
    Value(const Value& other) : Value(other.type ? CopyOf(*other.type, other.Data()) : Value()) {}
    Value(Value&& other) noexcept { Take(other); }
    Value& operator=(Value other) noexcept
    {
        Reset();
        Take(other);
        return *this;
    }
    ~Value() { Reset(); }

    static Value CopyOf(const Type& type, const void* data);
    static Value DefaultOf(const Type& type);

    /// Null if there is no value.
    const Type* GetType() const { return type; }
    void* Data() { return IsInside() ? inside : outside; }
    const void* Data() const { return IsInside() ? inside : outside; }

    /// Throws std::invalid_argument if it has another type.
    template<class T>
    T& As()
    {
        if (type != TypeOf<T>())
            ThrowOtherType(*TypeOf<T>());
        return *static_cast<T*>(Data());
    }
    template<class T>
    const T& As() const
    {
        return const_cast<Value*>(this)->As<T>();
    }

    /// Whether both have the same type, which can be compared, and are equal.
    bool operator==(const Value& other) const;

private:
    bool IsInside() const
    {
        return !type || (type->size <= sizeof(inside) && type->alignment <= alignof(void*) &&
                         (type->lifetime.isTrivial || type->kind == Kind::String));
    }
    void* Allocate();
    /// Only while there is no value.
    void Take(Value& other);
    void Reset();
    [[noreturn]] void ThrowOtherType(const Type& wanted) const;

    const Type* type = nullptr;
    union {
        alignas(void*) std::byte inside[32];
        void* outside;
    };
};

/// The value in another type, or nothing if it can't be expressed in that one:
/// - Between numbers, bools and enumerations by their number. Real ones become whole by rounding, a half to the even neighbour; what is
///   out of range fails. An enumeration never becomes another one.
/// - To text and back as engine/NumberText.h does it, enumerations by name. Other values, such as vectors, only become text.
/// - References lead to the same object if it is of the class wanted. A scene object also stands for its first component of that class.
Value Convert(const Value& value, const Type& wanted);

/// Reads or writes what FindMember finds. Throws std::invalid_argument if there is nothing, or if the value can't be converted.
Value GetMember(const Type& type, void* object, std::string_view name);
void SetMember(const Type& type, void* object, std::string_view name, const Value& value);

// ---- The descriptions of value types. Only the compiler needs to read on. ----
// Thousands of types go through this, so it must compile fast: functions rather than lambdas, the compiler's own traits rather than
// those of std, and the same functions for all types of one size that are copied byte by byte.

template<class T>
void Construct(void* memory)
{
    ::new (memory) T();
}
template<class T>
void Copy(void* memory, const void* from)
{
    ::new (memory) T(*static_cast<const T*>(from));
}
/// Cheaper to compile than T's assignment.
template<class T>
void Assign(void* to, const void* from)
{
    if constexpr (std::is_same_v<T, std::string>) { // There are so many that speed counts.
        *static_cast<T*>(to) = *static_cast<const T*>(from);
    } else {
        T copy(*static_cast<const T*>(from));
        static_cast<T*>(to)->~T();
        ::new (to) T(std::move(copy));
    }
}
template<class T>
void Destroy(void* value)
{
    static_cast<T*>(value)->~T();
}
template<class T>
bool AreEqual(const void* a, const void* b)
{
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}
template<std::size_t size>
void ClearBytes(void* memory)
{
    __builtin_memset(memory, 0, size);
}
template<std::size_t size>
void CopyBytes(void* to, const void* from)
{
    __builtin_memmove(to, from, size);
}
template<std::size_t size>
bool AreBytesEqual(const void* a, const void* b)
{
    return __builtin_memcmp(a, b, size) == 0;
}
inline void DoNothing(void*) {}

/// Also for classes of libraries: those with a form of their own in files are of Kind::Class and have hooks for it (see DateTime).
template<class T>
struct ValueTraits {
    static constexpr Kind kind = std::is_enum_v<T> ? Kind::Enum : std::is_integral_v<T> ? Kind::Integer : Kind::Other;
};

template<class T>
constexpr Lifetime LifetimeOf()
{
    Lifetime lifetime{.isTrivial = __is_trivially_copyable(T)};
    if constexpr (__is_trivially_constructible(T))
        lifetime.construct = ClearBytes<sizeof(T)>;
    else if constexpr (__is_constructible(T))
        lifetime.construct = Construct<T>;
    if constexpr (__is_constructible(T, const T&) && __is_assignable(T&, const T&)) {
        if constexpr (__is_trivially_copyable(T)) {
            lifetime.copy = CopyBytes<sizeof(T)>;
            lifetime.assign = CopyBytes<sizeof(T)>;
        } else {
            lifetime.copy = Copy<T>;
            lifetime.assign = Assign<T>;
        }
    }
    if constexpr (__is_trivially_destructible(T))
        lifetime.destroy = DoNothing;
    else if constexpr (requires(T& t) { t.~T(); })
        lifetime.destroy = Destroy<T>;
    return lifetime;
}

/// A container whose elements can't be compared doesn't tell so, and would not compile: none is asked.
template<class T, Kind kind, bool isContainer>
constexpr auto EqualityOf() -> bool (*)(const void*, const void*)
{
    if constexpr (std::is_integral_v<T> || std::is_enum_v<T> || std::is_pointer_v<T>)
        return AreBytesEqual<sizeof(T)>;
    else if constexpr (kind != Kind::Other && kind != Kind::Callback && !isContainer && requires(const T& a) { bool(a == a); })
        return AreEqual<T>;
    else
        return nullptr;
}

template<>
struct ValueTraits<bool> {
    static constexpr Kind kind = Kind::Bool;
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
template<>
struct ValueTraits<std::u16string> {
    static constexpr Kind kind = Kind::Utf16String;
};
template<>
struct ValueTraits<std::vector<std::uint8_t>> {
    static constexpr Kind kind = Kind::Bytes;
};
template<>
struct ValueTraits<std::vector<bool>> {
    static constexpr Kind kind = Kind::Flags;
};

template<class Signature>
struct ValueTraits<Callback<Signature>> {
    static constexpr Kind kind = Kind::Callback;
};
template<class Signature>
struct ValueTraits<Event<Signature>> {
    static constexpr Kind kind = Kind::Callback;
};

template<class Container>
std::size_t SizeOf(const void* container)
{
    return static_cast<const Container*>(container)->size();
}
template<class Container>
void Clear(void* container)
{
    static_cast<Container*>(container)->clear();
}

template<class Container>
struct ListTraits {
    static constexpr Kind kind = Kind::List;
    static void* Add(void* list, const void*) { return &static_cast<Container*>(list)->emplace_back(); }
    static void TakeBack(void* list, const void*) { static_cast<Container*>(list)->pop_back(); }
    static void Visit(void* list, void* context, void (*visitor)(void*, const void*, void*))
    {
        auto* value = static_cast<Container*>(list)->data(); // Iterators would take longer to compile.
        for (std::size_t left = static_cast<Container*>(list)->size(); left > 0; --left)
            visitor(context, nullptr, value++);
    }
    static constexpr Elements elements{
        .value = TypeOf<typename Container::value_type>(),
        .size = SizeOf<Container>,
        .clear = Clear<Container>,
        .add = Add,
        .takeBack = TakeBack,
        .visit = Visit,
    };
};
template<class T>
struct ValueTraits<std::vector<T>> : ListTraits<std::vector<T>> {
};
template<class T, std::size_t size>
struct ValueTraits<std::array<T, size>> {
    static constexpr Kind kind = Kind::List;
    static constexpr Elements elements{
        .value = TypeOf<T>(),
        .size = SizeOf<std::array<T, size>>,
        .visit = ListTraits<std::array<T, size>>::Visit,
    };
};

template<class Container>
struct SetTraits {
    using Key = typename Container::key_type;
    static constexpr Kind kind = Kind::Set;
    static void* Add(void* set, const void* key)
    {
        return const_cast<Key*>(&*static_cast<Container*>(set)->insert(*static_cast<const Key*>(key)).first);
    }
    static void Visit(void* set, void* context, void (*visitor)(void*, const void*, void*))
    {
        for (const Key& key : *static_cast<Container*>(set))
            visitor(context, nullptr, const_cast<Key*>(&key));
    }
    static constexpr Elements elements{
        .value = TypeOf<Key>(),
        .size = SizeOf<Container>,
        .clear = Clear<Container>,
        .add = Add,
        .visit = Visit,
    };
};
template<class T>
struct ValueTraits<::Set<T>> : SetTraits<::Set<T>> {
};
template<class T>
struct ValueTraits<std::set<T>> : SetTraits<std::set<T>> {
};
template<class T>
struct ValueTraits<std::unordered_set<T>> : SetTraits<std::unordered_set<T>> {
};

template<class Container>
struct MapTraits {
    using Key = typename Container::key_type;
    static constexpr Kind kind = Kind::Map;
    static void* Add(void* map, const void* key) { return &(*static_cast<Container*>(map))[*static_cast<const Key*>(key)]; }
    static void TakeBack(void* map, const void* key) { static_cast<Container*>(map)->erase(*static_cast<const Key*>(key)); }
    static void Visit(void* map, void* context, void (*visitor)(void*, const void*, void*))
    {
        for (auto& [key, value] : *static_cast<Container*>(map))
            visitor(context, &key, &value);
    }
    static constexpr Elements elements{
        .key = TypeOf<Key>(),
        .value = TypeOf<typename Container::mapped_type>(),
        .size = SizeOf<Container>,
        .clear = Clear<Container>,
        .add = Add,
        .takeBack = TakeBack,
        .visit = Visit,
    };
};
template<class K, class V>
struct ValueTraits<::Map<K, V>> : MapTraits<::Map<K, V>> {
};
template<class K, class V>
struct ValueTraits<std::map<K, V>> : MapTraits<std::map<K, V>> {
};
template<class K, class V>
struct ValueTraits<std::unordered_map<K, V>> : MapTraits<std::unordered_map<K, V>> {
};

template<class T>
struct ValueTraits<std::optional<T>> {
    using Optional = std::optional<T>;
    static constexpr Kind kind = Kind::Optional;
    static std::size_t Size(const void* optional) { return static_cast<const Optional*>(optional)->has_value(); }
    static void Reset(void* optional) { static_cast<Optional*>(optional)->reset(); }
    static void* Add(void* optional, const void*) { return &static_cast<Optional*>(optional)->emplace(); }
    static void Visit(void* optional, void* context, void (*visitor)(void*, const void*, void*))
    {
        if (auto& value = *static_cast<Optional*>(optional))
            visitor(context, nullptr, &*value);
    }
    static constexpr Elements elements{.value = TypeOf<T>(), .size = Size, .clear = Reset, .add = Add, .visit = Visit};
};

template<class T>
struct ValueTraits<std::shared_ptr<T>> {
    using Target = std::remove_const_t<T>;
    static constexpr Kind kind = Kind::Reference;
    static Pointee Get(const void* reference)
    {
        auto* object = const_cast<Target*>(static_cast<const std::shared_ptr<T>*>(reference)->get());
        if constexpr (requires { object->GetType(); })
            return object ? Pointee{&object->GetType(), object} : Pointee{};
        else
            return object ? Pointee{TypeOf<Target>(), object} : Pointee{};
    }
    static void Set(void* reference, std::shared_ptr<void> object)
    {
        *static_cast<std::shared_ptr<T>*>(reference) = std::static_pointer_cast<T>(std::move(object));
    }
    static constexpr Elements elements{.value = TypeOf<Target>(), .getPointee = Get, .setPointee = Set, .isConst = std::is_const_v<T>};
};

template<class T>
struct ValueType {
    static constexpr bool IsSigned()
    {
        if constexpr (std::is_enum_v<T>)
            return std::is_signed_v<std::underlying_type_t<T>>;
        else
            return std::is_signed_v<T>;
    }
    static constexpr Type MakeType()
    {
        static_assert(!std::is_array_v<T>, "Use std::array, which can be copied.");
        Type made{.name = {},
                  .kind = ValueTraits<T>::kind,
                  .isSigned = IsSigned(),
                  .size = sizeof(T),
                  .alignment = alignof(T),
                  .lifetime = LifetimeOf<T>()};
        if constexpr (requires { ValueTraits<T>::hooks; })
            made.hooks = ValueTraits<T>::hooks;
        if constexpr (requires { ValueTraits<T>::elements; }) {
            made.elements = &ValueTraits<T>::elements;
            made.lifetime.equal = EqualityOf<T, ValueTraits<T>::kind, ValueTraits<T>::elements.visit != nullptr>();
        } else {
            made.lifetime.equal = EqualityOf<T, ValueTraits<T>::kind, false>();
        }
        return made;
    }
    static const Type type;
};
template<class T>
constexpr Type ValueType<T>::type = MakeType();

// Nearly every file needs these, so Reflect.cpp compiles them for all.
extern template struct ValueType<std::string>;
extern template struct ValueType<std::vector<bool>>;
extern template struct ValueType<std::vector<std::int32_t>>;
extern template struct ValueType<std::vector<std::int64_t>>;
extern template struct ValueType<std::vector<float>>;
extern template struct ValueType<std::vector<std::string>>;
extern template struct ValueType<std::optional<std::string>>;
extern template struct ValueType<::Map<std::string, std::int32_t>>;
extern template struct ValueType<::Map<std::string, std::string>>;

/// A container or reference that is only used while the program runs: describing its elements would be wasted.
template<class T>
struct OpaqueType {
    static constexpr Type type{.name = {}, .kind = Kind::Other, .size = sizeof(T), .alignment = alignof(T)};
};

/// What DESCRIBE_ENUMERATION fills in.
template<class Enum>
struct EnumerationOf {
    using Self = Enum;
    static const std::initializer_list<Enumerator> enumerators;
    static const Registration registration;
};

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

    template<class T>
    static constexpr Hooks HooksOf()
    {
        Hooks hooks;
        if constexpr (requires(T& object) { object.OnBeforeSerialize(); })
            hooks.beforeSerialize = [](void* object) { static_cast<T*>(object)->OnBeforeSerialize(); };
        if constexpr (requires(T& object) { object.OnAfterDeserialize(); })
            hooks.afterDeserialize = [](void* object) { static_cast<T*>(object)->OnAfterDeserialize(); };
        if constexpr (requires(T& object, const JsonValue& json) { object.FromJson(json); })
            hooks.fromJson = [](void* object, const JsonValue& json) { static_cast<T*>(object)->FromJson(json); };
        if constexpr (requires(const T& object, JsonValue& json) { object.ToJson(json); })
            hooks.toJson = [](const void* object, JsonValue& json) { static_cast<const T*>(object)->ToJson(json); };
        return hooks;
    }
};

template<class T>
constexpr const Type* TypeOf()
{
    if constexpr (std::is_void_v<T>) {
        return nullptr;
    } else if constexpr (Access::ClassType<T>() != nullptr) {
        return Access::ClassType<T>();
    } else {
        static_assert(Access::NearestClassType<T>() == nullptr, "The class derives from a REFLECTED one and must be so itself.");
        return &ValueType<T>::type;
    }
}

template<class T>
constexpr const Type* TypeOfStored()
{
    static_assert(Access::ClassType<T>() || ValueTraits<T>::kind != Kind::Other, "This can't be stored: mark the field as TRANSIENT.");
    return TypeOf<T>();
}

/// Whether a container has callbacks among its elements, which have to be found when its object is destroyed.
template<class T>
constexpr bool holdsCallbacks = false;
template<class Signature>
constexpr bool holdsCallbacks<Callback<Signature>> = true;
template<class Signature>
constexpr bool holdsCallbacks<Event<Signature>> = true;
template<template<class...> class Container, class... Elements>
constexpr bool holdsCallbacks<Container<Elements...>> = (holdsCallbacks<Elements> || ...);

template<class T>
constexpr const Type* TypeOfTransient()
{
    if constexpr (requires { ValueTraits<T>::elements; } && !holdsCallbacks<T>)
        return &OpaqueType<T>::type;
    else
        return TypeOf<T>();
}

/// A template between a class and its described base has no description of its own.
template<class T, class Base, class... Interfaces>
constexpr const Type* BaseTypeOf()
{
    static_assert(((Access::NearestClassType<Interfaces>() == nullptr) && ...), "A REFLECTED base must be the first.");
    constexpr const Type* base = Access::NearestClassType<Base>();
    static_assert(!base || std::is_polymorphic_v<T> == std::is_polymorphic_v<Base>,
                  "The REFLECTED base needs a virtual function, too, or it does not lie at the object's beginning.");
    static_assert(base || __is_empty(Base) || __is_same(Base, std::enable_shared_from_this<T>) ||
                      (__is_polymorphic(Base) && sizeof(Base) == sizeof(void*)) || Access::HooksOf<T>().fromJson,
                  "The base has fields, which would not be stored: make it REFLECTED, too.");
    return base;
}

template<class T, class... Bases>
constexpr Type ClassType(std::string_view name, const Members& members)
{
    Type type{.name = name,
              .kind = Kind::Class,
              .size = sizeof(T),
              .alignment = alignof(T),
              .lifetime = LifetimeOf<T>(),
              .members = &members,
              .hooks = Access::HooksOf<T>()};
    type.lifetime.equal = EqualityOf<T, Kind::Class, false>();
    if constexpr (sizeof...(Bases) != 0)
        type.base = BaseTypeOf<T, Bases...>();
    if constexpr (requires(T& object) { object.weak_from_this(); }) {
        type.makeShared = []() -> std::shared_ptr<void> {
            if constexpr (__is_constructible(T))
                return std::make_shared<T>();
            else
                return nullptr;
        };
    }
    if constexpr (requires { T::template TraitsOf<T>(); })
        type.traits = T::template TraitsOf<T>();
    return type;
}

/// How a method's parameter or result is held in a Value. Object.h makes pointers and references to objects of the world a Ref.
template<class T>
struct Held {
    using Type = std::decay_t<T>;
    static Type& Pass(Type& held) { return held; }
    static Type Take(T&& result) { return std::forward<T>(result); }
};
template<>
struct Held<void> {
    using Type = void;
};

template<auto function, class Signature = decltype(function)>
struct MethodTraits;

template<auto function, class Class, class Result, class... Arguments>
struct MethodOf {
    static_assert(sizeof...(Arguments) <= MaximumParameters);
    static constexpr const Type* resultType = TypeOf<typename Held<Result>::Type>();
    static constexpr std::array<const Type*, sizeof...(Arguments)> parameterTypes{TypeOf<typename Held<Arguments>::Type>()...};

    static Value Call(void* object, void* const* arguments)
    {
        return Expand(static_cast<Class*>(object), arguments, std::index_sequence_for<Arguments...>());
    }

    template<std::size_t... index>
    static Value Expand(Class* object, [[maybe_unused]] void* const* arguments, std::index_sequence<index...>)
    {
        if constexpr (std::is_void_v<Result>) {
            Invoke(object, *static_cast<typename Held<Arguments>::Type*>(arguments[index])...);
            return {};
        } else {
            return Value(Held<Result>::Take(Invoke(object, *static_cast<typename Held<Arguments>::Type*>(arguments[index])...)));
        }
    }

    static Result Invoke([[maybe_unused]] Class* object, typename Held<Arguments>::Type&... arguments)
    {
        if constexpr (std::is_void_v<Class>)
            return function(Held<Arguments>::Pass(arguments)...);
        else
            return (object->*function)(Held<Arguments>::Pass(arguments)...);
    }
};
template<auto function, class C, class R, class... A>
struct MethodTraits<function, R (C::*)(A...)> : MethodOf<function, C, R, A...> {
};
template<auto function, class C, class R, class... A>
struct MethodTraits<function, R (C::*)(A...) const> : MethodOf<function, C, R, A...> {
};
/// A static one.
template<auto function, class R, class... A>
struct MethodTraits<function, R (*)(A...)> : MethodOf<function, void, R, A...> {
};

template<auto getter>
constexpr Property DescribeProperty(std::string_view name)
{
    return {name, MethodTraits<getter>::resultType, MethodTraits<getter>::Call};
}
template<auto getter, auto setter>
constexpr Property DescribeProperty(std::string_view name)
{
    static_assert(MethodTraits<setter>::parameterTypes[0] == MethodTraits<getter>::resultType, "The setter takes another type.");
    return {name, MethodTraits<getter>::resultType, MethodTraits<getter>::Call, MethodTraits<setter>::Call};
}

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

/// In a class template, behind its fields, which tools/describe.py can't describe: REFLECTED_TEMPLATE(Cell, FIELD(value), FIELD(time))
#define REFLECTED_TEMPLATE(Class, ...)                                                                                                     \
    friend struct reflect::Access;                                                                                                         \
    using ReflectedSelf = Class;                                                                                                           \
    static constexpr reflect::Members reflectedMembers{.fields = {__VA_ARGS__}};                                                           \
    static constexpr reflect::Type reflectedType = reflect::ClassType<Class>(#Class, reflectedMembers);

/// Markers before a member, read by tools/describe.py.
#define KEY(shortName)
#define MARKED(Marker)
#define TRANSIENT
#define STORED
#define CALLABLE
#define KNOWN_AS(fullName)

/// Begins the description of a class, given with its namespaces and followed by its bases.
#define DESCRIBE(Class, ...) DESCRIBE_AS(#Class, Class __VA_OPT__(, ) __VA_ARGS__)
/// Begins the description of a class whose full name is another.
#define DESCRIBE_AS(fullName, Class, ...)                                                                                                  \
    constinit const reflect::Type Class::reflectedType =                                                                                   \
        reflect::ClassType<Class __VA_OPT__(, ) __VA_ARGS__>(fullName, Class::reflectedMembers);                                           \
    const reflect::Registration Class::reflectedRegistration(reflectedType);                                                               \
    constinit const reflect::Members Class::reflectedMembers =

#define FIELD(field, ...)                                                                                                                  \
    reflect::Field                                                                                                                         \
    {                                                                                                                                      \
        .name = #field, .type = reflect::TypeOfStored<decltype(field)>(),                                                                  \
        .offset = offsetof(ReflectedSelf, field) __VA_OPT__(, ) __VA_ARGS__                                                                \
    }
#define TRANSIENT_FIELD(field, ...)                                                                                                        \
    reflect::Field                                                                                                                         \
    {                                                                                                                                      \
        .name = #field, .type = reflect::TypeOfTransient<decltype(field)>(),                                                               \
        .offset = offsetof(ReflectedSelf, field) __VA_OPT__(, ) __VA_ARGS__, .serialized = false                                           \
    }

#define METHOD(function)                                                                                                                   \
    reflect::Method                                                                                                                        \
    {                                                                                                                                      \
        .name = #function, .result = reflect::MethodTraits<&ReflectedSelf::function>::resultType,                                          \
        .parameterTypes = reflect::MethodTraits<&ReflectedSelf::function>::parameterTypes,                                                 \
        .call = reflect::MethodTraits<&ReflectedSelf::function>::Call                                                                      \
    }

/// PROPERTY(Health, GetHealth, SetHealth), or without the setter.
#define PROPERTY(name, getter, ...) reflect::DescribeProperty<&ReflectedSelf::getter __VA_OPT__(, &ReflectedSelf::) __VA_ARGS__>(#name)

/// DESCRIBE_ENUMERATION("Card+Suit", Card::Suit, VALUE(Hearts), VALUE(Spades)), outside all namespaces.
#define DESCRIBE_ENUMERATION(fullName, Enum, ...)                                                                                          \
    template<>                                                                                                                             \
    constinit const std::initializer_list<reflect::Enumerator> reflect::EnumerationOf<Enum>::enumerators = {__VA_ARGS__};                  \
    template<>                                                                                                                             \
    const reflect::Registration reflect::EnumerationOf<Enum>::registration(*reflect::TypeOf<Self>(), fullName, enumerators);
#define VALUE(enumerator) {#enumerator, static_cast<std::int64_t>(Self::enumerator)}
