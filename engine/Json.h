// Json.h: described values and JSON text, either way.
#pragma once

#include <concepts>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/Map.h"
#include "engine/Reflect.h"

class JsonValue;
struct JsonMember;

/// Tells the file, the line and the path of the place: "offers.json:12: data[3].cost: a whole number is expected".
class JsonError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// What is nested more deeply is neither read nor written. Enough for any real text, and not too much for the stack.
inline constexpr std::size_t MaximumJsonDepth = 200;

/// What was wrong in a text of which the rest was read.
struct JsonFaults {
    std::vector<std::string> leftOut; ///< "data[3].cost: a whole number is expected"
    Set<std::string> unknownKeys;     ///< "Offer.colour"
};

struct JsonReading {
    std::string file = {}; ///< named in errors
    /// For text that people write: a key that a class doesn't have is an error, and a list fills the fields of a class in their order,
    /// so that [0, 1, 0] is a Vector3.
    bool handWritten = false;
    bool transientFields = false; ///< read, too, if the text has them
    /// If given, a record that can't be read is noted here and left out of the list or map that it stands in. Only classes are: the
    /// place of a number in its list may mean something, so a bad one costs the record around the list.
    JsonFaults* faults = nullptr;
    /// Makes a Ref, given with its type, lead to the object that the JSON names. Without this function, references are left as they
    /// are.
    std::function<void(const JsonValue& json, const reflect::Type& type, void* reference)> readReference = {};
};

/// The members of a JSON object, in the order in which they came. Its functions are named as in Map, but references to a value are valid
/// only until the next member is added or erased.
class JsonMembers
{
public:
    using key_type = std::string;
    using mapped_type = JsonValue;

    JsonMembers() noexcept;
    JsonMembers(std::initializer_list<JsonMember> members);
    JsonMembers(const JsonMembers&);
    JsonMembers(JsonMembers&&) noexcept;
    JsonMembers& operator=(JsonMembers) noexcept;
    ~JsonMembers();

    std::size_t size() const;
    bool empty() const { return size() == 0; }
    /// The keys must stay as they are.
    JsonMember* begin();
    JsonMember* end();
    const JsonMember* begin() const { return const_cast<JsonMembers*>(this)->begin(); }
    const JsonMember* end() const { return const_cast<JsonMembers*>(this)->end(); }

    /// The value, or null.
    JsonValue* TryGet(std::string_view key);
    const JsonValue* TryGet(std::string_view key) const { return const_cast<JsonMembers*>(this)->TryGet(key); }
    bool contains(std::string_view key) const { return TryGet(key); }
    /// Makes a null value if there is none.
    JsonValue& operator[](std::string_view key);
    /// How many there were: 0 or 1.
    std::size_t erase(std::string_view key);
    void clear();
    void shrink_to_fit();

    /// Whether both have the same members, in any order.
    bool operator==(const JsonMembers& other) const;

private:
    /// Where the key's number stands, or would stand.
    std::uint32_t& FindPlace(std::string_view key) const;
    void MakePlaces();

    std::vector<JsonMember> members;
    /// Of objects with many members: a hash table of their numbers, counted from 1. Each stands at the place that its
    /// key's hash gives, or at the next free one.
    std::unique_ptr<std::vector<std::uint32_t>> places;
};

/// Any JSON value. A field of this type takes whatever the text has there.
class JsonValue
{
    REFLECTED(JsonValue)

public:
    using List = std::vector<JsonValue>;
    using Members = JsonMembers;

    // Much of this class stands in Json.cpp because a std::variant takes long to compile.
    JsonValue() noexcept;
    JsonValue(const JsonValue&);
    JsonValue(JsonValue&&) noexcept;
    JsonValue& operator=(const JsonValue&);
    JsonValue& operator=(JsonValue&&) noexcept;
    ~JsonValue();

    JsonValue(std::nullptr_t) : JsonValue() {}
    JsonValue(bool value);
    JsonValue(std::integral auto value) { SetInteger(static_cast<std::int64_t>(value), value > 0); }
    JsonValue(double value);
    JsonValue(std::string value);
    JsonValue(std::string_view value) : JsonValue(std::string(value)) {}
    JsonValue(const char* value) : JsonValue(std::string(value)) {}
    JsonValue(List value);
    JsonValue(Members value);

    static JsonValue Parse(std::string_view text, std::string file = {});
    std::string ToText() const;

    bool IsNull() const { return content.index() == 0; }
    /// The content if it is a bool, std::int64_t, double, std::string, List or Members; otherwise null. Whole numbers from 2^63 on are a
    /// std::uint64_t.
    template<class T>
    const T* TryGet() const
    {
        return std::get_if<T>(&content);
    }
    template<class T>
    T* TryGet()
    {
        return std::get_if<T>(&content);
    }
    /// What a text of this value would be read as: see ReadJson.
    template<class T>
    T As(const JsonReading& how = {}) const
    {
        auto value = T();
        Read(*reflect::TypeOf<T>(), &value, how);
        return value;
    }
    void Read(const reflect::Type& type, void* value, const JsonReading& how = {}) const;

    /// The member of an object or the element of a list; a null value if there is none.
    const JsonValue& operator[](std::string_view key) const;
    const JsonValue& operator[](std::size_t index) const;

    bool operator==(const JsonValue&) const;

    void FromJson(const JsonValue& json) { *this = json; }
    void ToJson(JsonValue& json) const { json = *this; }

private:
    void SetInteger(std::int64_t value, bool isPositive);

    TRANSIENT std::variant<std::monostate, bool, std::int64_t, std::uint64_t, double, std::string, List, Members> content;
};

struct JsonMember {
    std::string key;
    JsonValue value;
};

template<>
struct reflect::ValueTraits<JsonMembers> : reflect::MapTraits<JsonMembers> {
};

/// Fills a value. Keys that a class doesn't have are skipped; fields without a key keep what they hold. Null empties texts,
/// containers and shared pointers, and leaves the rest. Enumerations are read by number or by name.
/// What a std::shared_ptr leads to becomes exactly the class that the pointer names; a class of its own around the pointer can choose
/// another one in its FromJson.
void ReadJson(std::string_view text, const reflect::Type& type, void* value, const JsonReading& how = {});

template<class T>
T FromJson(std::string_view text, const JsonReading& how = {})
{
    auto value = T();
    ReadJson(text, *reflect::TypeOf<T>(), &value, how);
    return value;
}

/// A missing file is an error, too.
void ReadJsonFile(const std::filesystem::path& path, const reflect::Type& type, void* value, JsonReading how = {});

template<class T>
T FromJsonFile(const std::filesystem::path& path, JsonReading how = {})
{
    auto value = T();
    ReadJsonFile(path, *reflect::TypeOf<T>(), &value, std::move(how));
    return value;
}

struct JsonWriting {
    bool basesLast = false; ///< a class's own fields come before those of its base
    std::function<JsonValue(Object& object)> nameObject = {};
};

/// Compact text. Callbacks are left out, and so are references to objects of the world, unless the caller names these.
std::string ToJson(const reflect::Type& type, const void* value, const JsonWriting& how = {});

template<class T>
std::string ToJson(const T& value, const JsonWriting& how = {})
{
    return ToJson(*reflect::TypeOf<T>(), &value, how);
}
