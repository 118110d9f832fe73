// ScriptValue.h: what a variable of a script holds, in eight bytes.
#pragma once

#include <bit>
#include <cstdint>
#include <limits>
#include <stdexcept>
#include <string>

/// A mistake in a script, or a limit that it broke. The line counts from 1; 0 is unknown.
class ScriptError : public std::runtime_error
{
public:
    explicit ScriptError(const std::string& message, int line = 0) : std::runtime_error(message), line(line) {}

    int line;
};

/// Ends the whole script and not just the function that made it.
class ScriptLimitError : public ScriptError
{
public:
    using ScriptError::ScriptError;
};

enum class ScriptType : std::uint8_t { Null, Number, String, List, Map, Function };

/// The base of strings, lists, maps and functions. The script's ScriptHeap owns them all.
class ScriptObject
{
public:
    explicit ScriptObject(ScriptType type) : type(type) {}
    virtual ~ScriptObject() = default;
    ScriptObject(const ScriptObject&) = delete;
    ScriptObject& operator=(const ScriptObject&) = delete;

    const ScriptType type;

private:
    friend class ScriptHeap;

    /// Marks the values that this one holds.
    virtual void MarkContent(class ScriptHeap&) {}

    bool isMarked = false;
    std::uint32_t size = 0; ///< in bytes, without what it allocates
    ScriptObject* next = nullptr;
};

/// A number, null, or a pointer to an object. Numbers are stored as they are; all else hides among the negative NaNs that no
/// calculation makes.
class ScriptValue
{
public:
    constexpr ScriptValue() = default;
    ScriptValue(double number) : bits(std::bit_cast<std::uint64_t>(number))
    {
        if (number != number) [[unlikely]] // The processor then goes on before it knows.
            bits = std::bit_cast<std::uint64_t>(std::numeric_limits<double>::quiet_NaN());
    }
    template<class T>
        requires std::is_convertible_v<T*, const ScriptObject*>
    ScriptValue(T* object)
        : bits(object ? firstOther | reinterpret_cast<std::uintptr_t>(static_cast<const ScriptObject*>(object)) : firstOther)
    {
    }

    /// What a variable holds before it is set. Scripts never see it.
    static constexpr ScriptValue Unset()
    {
        ScriptValue value;
        value.bits = unset;
        return value;
    }

    bool IsNumber() const { return bits < firstOther; }
    bool IsNull() const { return bits == firstOther; }
    bool IsUnset() const { return bits == unset; }
    bool IsObject() const { return bits > unset; }
    bool Is(ScriptType type) const { return GetType() == type; }
    ScriptType GetType() const { return IsNumber() ? ScriptType::Number : IsObject() ? AsObject()->type : ScriptType::Null; }

    /// Each only for a value of that kind.
    double AsNumber() const { return std::bit_cast<double>(bits); }
    ScriptObject* AsObject() const { return reinterpret_cast<ScriptObject*>(bits & ~firstOther); }

    /// The object if it is a T, else null.
    template<class T>
    T* As() const
    {
        return IsObject() && AsObject()->type == T::scriptType ? static_cast<T*>(AsObject()) : nullptr;
    }

    /// The same number or the same object.
    bool IsSame(ScriptValue other) const { return bits == other.bits; }

private:
    static constexpr std::uint64_t firstOther = 0xFFFC'0000'0000'0000, unset = firstOther | 1;

    std::uint64_t bits = firstOther;
};
