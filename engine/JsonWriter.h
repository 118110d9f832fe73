// JsonWriter.h: the walk that writes described values as JSON. Another form of JSON is another writer derived from this one.
#pragma once

#include <array>

#include "engine/Json.h"

/// The characters that may follow a backslash, and what they stand for.
inline constexpr std::string_view JsonEscapeLetters = "\"\\bfnrt/";
inline constexpr std::string_view JsonEscapedCharacters = "\"\\\b\f\n\r\t/";

/// The letter that stands for a character, or 0 if that needs none.
inline constexpr auto JsonEscapes = [] {
    std::array<char, 256> letters{};
    for (std::size_t i = 0; i < JsonEscapeLetters.size(); ++i)
        letters[static_cast<unsigned char>(JsonEscapedCharacters[i])] = JsonEscapeLetters[i];
    return letters;
}();

class JsonWriter
{
public:
    explicit JsonWriter(JsonWriting how) : how(std::move(how)) {}
    virtual ~JsonWriter() = default;

    void Write(const reflect::Type& type, const void* value);
    void Write(const JsonValue& json);

    std::string text;

protected:
    /// Fields of other types are left out.
    virtual bool CanWrite(const reflect::Type& type) const;
    virtual void WriteClass(const reflect::Type& type, void* object);
    /// One to an object of the world.
    virtual void WriteReference(const reflect::Type& type, const void* reference);
    virtual void WriteBytes(const std::vector<std::uint8_t>& bytes);
    virtual void WriteKey(const reflect::Type& type, const void* key);
    virtual void WriteEnumerator(const reflect::Type& type, const void* value);
    virtual void WriteReal(float value);
    virtual void WriteReal(double value);
    virtual void WriteText(std::string_view string);

    void WriteInteger(const reflect::Type& type, const void* value);
    /// Before every element but the first.
    void Separate();

private:
    void WriteFields(const reflect::Type& type, const void* object);
    void WriteObject(const JsonValue::Members& object);
    void WriteBool(bool value);
    template<class List, class WriteElement>
    void WriteList(const List& list, WriteElement writeElement);
    template<class Number>
    void WriteNumber(Number number);
    template<class Real>
    void WriteStandardReal(Real value);

    const JsonWriting how;
    std::size_t depth = 0;
};
