/*
 * Turns values of reflected types into JSON text and back. For reading, JsonParser walks through
 * the text, NextValue offers what comes next to the general JsonReader, and ReadSpecially takes
 * over the kinds that have rules of their own here. For writing, Writer overrides the parts of
 * JsonWriter that differ in the same way. Both sides ask IsStorable and IsTuple, so a change to
 * one form must be made in the reader and the writer alike. All parts of a reading share one
 * position in the text, which must outlive it.
 */
#include "data/RezeZovo.h"

#include <bit>
#include <charconv>
#include <cstring>

#include "engine/JsonReader.h"
#include "engine/JsonWriter.h"
#include "engine/Math.h"
#include "engine/NumberText.h"

namespace
{

using reflect::Field;
using reflect::Kind;
using reflect::Type;

/// Whether a value of the type can be made again when it is read.
bool IsStorable(const Type& type)
{
    if (type.kind == Kind::Callback || type.kind == Kind::Other || type.kind == Kind::Object)
        return false;
    // ReadClass makes each object anew, which takes a constructor without arguments.
    if (type.kind == Kind::Class)
        return type.lifetime.construct;
    // A container is as storable as its elements and, for a map, its keys.
    return !type.elements || (IsStorable(*type.elements->value) && (!type.elements->key || IsStorable(*type.elements->key)));
}

/// Classes that are a list of their fields, all of them floats.
bool IsTuple(const Type& type)
{
    static constexpr auto tuples = std::to_array({reflect::TypeOf<Vector2>(), reflect::TypeOf<Vector3>(), reflect::TypeOf<Vector4>(),
                                                  reflect::TypeOf<Quaternion>(), reflect::TypeOf<Rect>(), reflect::TypeOf<Color>()});
    // Types are told apart by the address of their description.
    return std::ranges::find(tuples, &type) != tuples.end();
}

// ---- Reading

constexpr bool IsSpace(char character)
{
    // Control characters count as space, too. Without the cast, bytes from 128 up could be
    // negative and pass for space.
    return static_cast<unsigned char>(character) < 33;
}
constexpr bool IsDigit(char character)
{
    return character >= '0' && character <= '9';
}
constexpr bool IsJsonSeparator(char character)
{
    return character == ',' || character == ':' || character == ']' || character == '}';
}
/// 0 for anything else.
constexpr int HexToInt(char digit)
{
    // This bit makes capital letters small: 'A' is 0x41 and becomes 0x61.
    const char letter = static_cast<char>(digit | 0x20);
    return IsDigit(digit) ? digit - '0' : letter >= 'a' && letter <= 'f' ? letter - 'a' + 10 : 0;
}

/// Sets the highest bit of the first of eight bytes that is the wanted one, and maybe of later ones.
constexpr std::uint64_t FindByte(std::uint64_t bytes, unsigned char wanted)
{
    constexpr std::uint64_t ones = 0x0101010101010101;
    const std::uint64_t difference = bytes ^ ones * wanted;
    // The wanted byte has become 0, and 0 - 1 sets its highest bit. For a quote, 0x22 ^ 0x22 = 0
    // gives 0x80 in the end, while 0x23 ^ 0x22 = 1 gives 0. The borrow from a found byte can mark
    // a 1 right above it as well, so only the lowest mark is certain.
    return (difference - ones) & ~difference & ones << 7;
}

/// A text and how far it has been read.
class JsonParser
{
public:
    explicit JsonParser(std::string_view text) : begin(text.data()), position(begin), end(begin + text.size()) {}

    char Peek() const
    {
        // The text need not end in a zero, so each single character is fetched behind this check.
        if (position == end)
            FailReading("the text ends too early");
        return *position;
    }
    char Read()
    {
        const char character = Peek();
        ++position;
        return character;
    }
    void Trim()
    {
        while (position < end && IsSpace(*position))
            ++position;
    }
    char PeekWithTrim()
    {
        Trim();
        return Peek();
    }
    char ReadWithTrim()
    {
        Trim();
        return Read();
    }
    /// False, and nothing is read, if another character follows.
    bool ReadIf(char expected)
    {
        // Space before the character is passed in either case, and at the end of the text this
        // throws.
        const bool isThere = PeekWithTrim() == expected;
        position += isThere;
        return isThere;
    }
    void ReadSpecifyChar(char expected)
    {
        if (ReadWithTrim() != expected)
            throw std::runtime_error(fmt::format("failed read char '{}'", expected));
    }
    bool ReadIfNull()
    {
        // Unlike ReadIf, this may be called at the end of the text and is then false.
        Trim();
        const bool isNull = end - position >= 4 && std::memcmp(position, "null", 4) == 0;
        position += isNull ? 4 : 0;
        return isNull;
    }

    /// What stands before the next separator.
    std::string_view PeekToken()
    {
        Trim();
        // Without a separator the token goes on to the end of the text. Space before the separator
        // belongs to it.
        return {position, std::find_if(position, end, IsJsonSeparator)};
    }
    std::string_view ReadToken()
    {
        const std::string_view token = PeekToken();
        position += token.size();
        return token;
    }

    bool ReadBool()
    {
        // The first letter decides which word must follow, and whatever isn't a 't' has to be
        // "false".
        const std::string_view word = PeekWithTrim() == 't' ? "true" : "false";
        if (!std::string_view(position, end).starts_with(word))
            FailReading("true or false is expected");
        position += word.size();
        return word == "true";
    }

    template<class Real>
    Real ReadReal()
    {
        // The token is passed before it is judged, so an error names the place behind it.
        const std::optional<Real> value = FromText<Real>(ReadToken());
        if (!value)
            FailReading("a number is expected");
        return *value;
    }

    /// What stands between brackets, behind the first.
    template<class ReadElement>
    void ReadElements(char last, ReadElement readElement)
    {
        if (ReadIf(last))
            return;
        // Starts as a comma so that the first element is read like those after a comma. A comma
        // before the closing bracket calls readElement once more, which has to cope with that.
        char next = ',';
        while (next == ',') {
            readElement();
            next = ReadWithTrim();
        }
        if (next != last)
            throw std::runtime_error(fmt::format("a comma or '{}' is expected", last));
    }

    /// Digits alone: whatever follows them is left, and so are those behind a leading 0.
    void ReadInteger(const Type& type, void* value)
    {
        const char sign = PeekWithTrim();
        position += sign == '-' || sign == '+';
        // No space may stand between sign and digits. Types without a sign refuse even "-0".
        if (!IsDigit(Peek()) || (sign == '-' && !type.isSigned))
            FailReading("a whole number is expected");
        std::uint64_t magnitude = 0;
        if (*position == '0')
            ++position;
        else if (const auto read = std::from_chars(position, end, magnitude); read.ec == std::errc())
            position = read.ptr;
        else
            FailReading("the number is too large or too small");

        // Negating an unsigned number wraps around, which gives the right bits for the cast: with
        // a minus, 9223372036854775808 becomes the smallest 64-bit number.
        const auto number = static_cast<std::int64_t>(sign == '-' ? -magnitude : magnitude);
        // Without the minus the same digits turn negative, so the sign no longer fits and the
        // number is refused. Zero is left out, as "-0" has no negative result. For unsigned types
        // a negative number here is just one from the upper half of the range.
        const bool hasWrapped = type.isSigned && number != 0 && (number < 0) != (sign == '-');
        if (hasWrapped || !reflect::SetInteger(type, value, number))
            FailReading("the number is too large or too small");
    }

    /// Lies in the text itself, or in the buffer if it had escapes.
    std::string_view ReadString(std::string& buffer)
    {
        if (!ReadIf('"'))
            FailReading("a text is expected");
        // Most of the work is avoided if no backslash comes: the result then points into the text
        // and nothing is copied.
        std::string_view part = ReadPart();
        if (Read() == '"')
            return part;
        buffer = part;
        // Each round starts behind a backslash. For a\nb the buffer holds "a", gets the line break
        // and then "b", and the quote ends the loop.
        while (ReadEscaped(buffer)) {
            buffer += ReadPart();
            if (Read() == '"')
                break;
        }
        return buffer;
    }

    void SkipValue(std::size_t depth = 0)
    {
        // Each level of nesting is a call of its own, so without a limit a text of many brackets
        // could use up the stack.
        if (depth > MaximumJsonDepth)
            FailReading("this is nested too deeply");
        bool isValue = true;
        switch (PeekWithTrim()) {
        case '"':
            // The content isn't needed, so all levels can share one buffer.
            ReadString(skipped);
            break;
        case '[':
            Read();
            ReadElements(']', [&] { SkipValue(depth + 1); });
            break;
        case '{':
            Read();
            ReadElements('}', [&] {
                SkipValue(depth + 1);
                // Skipped members are held to less than those that are read: the name may be any
                // value, and the colon may be missing.
                if (ReadIf(':'))
                    SkipValue(depth + 1);
            });
            break;
        case 't':
        case 'T':
        case 'f':
        case 'F':
            isValue = FromText<bool>(ReadToken()).has_value();
            break;
        case 'n':
            isValue = ReadIfNull();
            break;
        default:
            isValue = FromText<double>(ReadToken()).has_value();
        }
        if (!isValue)
            FailReading("a value is expected");
    }

    /// Counted in UTF-16 units, with a few of them around the place.
    std::string DescribePlace() const
    {
        std::u16string units = ToUtf16({begin, position});
        const std::size_t count = units.size();
        // Ten units take at most 30 bytes of UTF-8, so 40 are enough even if the last letter is
        // cut.
        units += ToUtf16(std::string_view(position, end).substr(0, 40));
        // Shows up to five units before the place and fills up to ten with those behind it. At
        // index 2 that is two before and eight behind.
        return fmt::format("index = {} text = \"{}\"", count, ToUtf8(units.substr(count - std::min<std::size_t>(count, 5), 10)));
    }

    const char* GetPosition() const { return position; }

private:
    /// Up to the next quote or backslash.
    std::string_view ReadPart()
    {
        const char* partBegin = position;
        // Looks at eight bytes at once as long as that many are left; the loop below takes the
        // last ones singly.
        while (end - position >= 8) {
            std::uint64_t characters = 0;
            std::memcpy(&characters, position, 8);
            // Each search is right about its lowest mark, and wrong marks come only above a right
            // one, so the lowest of both together is right, too.
            if (const std::uint64_t found = FindByte(characters, '"') | FindByte(characters, '\\')) {
                // The mark is the highest bit of its byte: for the third byte that is bit 23, and
                // 23 / 8 = 2 bytes are passed. This counts on the first character being the lowest
                // byte.
                position += std::countr_zero(found) / 8;
                return {partBegin, position};
            }
            position += 8;
        }
        while (position < end && *position != '"' && *position != '\\')
            ++position;
        return {partBegin, position};
    }

    /// Reads what follows a backslash. False if the text ends in the middle of a \u, which ends the string, too.
    bool ReadEscaped(std::string& string)
    {
        const char letter = Read();
        if (letter == 'u') {
            if (end - position < 4)
                return false;
            int unit = 0;
            for (int i = 0; i < 4; ++i)
                unit = unit * 16 + HexToInt(Read());
            // One escape is one UTF-16 unit; a letter beyond 16 bits takes two escapes in a row.
            AppendUtf16Unit(string, static_cast<char16_t>(unit));
        } else if (const std::size_t index = JsonEscapeLetters.find(letter); index != JsonEscapeLetters.npos) {
            // The two tables run side by side: a letter's index in the first is that of its
            // character in the second.
            string += JsonEscapedCharacters[index];
        } else if (letter >= 0 && letter < 'u') {
            // Other letters below 'u' stand for a zero character, and those above it are dropped.
            string += '\0';
        } else {
            while (position < end && (*position & 0xC0) == 0x80) // The rest of a letter beyond ASCII.
                ++position;
        }
        return true;
    }

    const char* const begin;
    const char* position;
    const char* const end;
    std::string skipped;
};

/// The value that comes next.
class NextValue
{
public:
    // Copies share the parser and with it the position, so this always stands for whatever comes
    // next at the time of a call.
    explicit NextValue(JsonParser& parser) : parser(&parser) {}

    bool IsNull() { return parser->ReadIfNull(); }
    bool IsText() { return parser->PeekWithTrim() == '"'; }
    std::optional<bool> GetBool() { return Get<bool>(); }
    std::optional<std::int64_t> GetInteger() { return Get<std::int64_t>(); }
    std::optional<std::uint64_t> GetUnsigned() { return Get<std::uint64_t>(); }
    std::optional<double> GetDouble() { return Get<double>(); }
    std::optional<std::string_view> GetText(std::string& buffer) { return parser->ReadString(buffer); }

    template<class Visit>
    bool ForEachElement(Visit visit)
    {
        if (!parser->ReadIf('['))
            return false;
        parser->ReadElements(']', [&] { VisitOrSkip([&] { visit(*this); }); });
        return true;
    }

    template<class Visit>
    bool ForEachMember(Visit visit)
    {
        if (!parser->ReadIf('{'))
            return false;
        // Belongs to this object alone, so that the name stays good while nested objects are read
        // with buffers of their own.
        std::string buffer;
        parser->ReadElements('}', [&] {
            if (parser->PeekWithTrim() == '}') // A comma may stand before the end.
                return;
            const std::string_view name = parser->ReadString(buffer);
            parser->ReadSpecifyChar(':');
            VisitOrSkip([&] { visit(name, *this); });
        });
        return true;
    }

    bool ReadSpecially(JsonReader<NextValue>& reader, const Type& type, void* value)
    {
        // True means that nothing is left for the reader to do. As nothing was read, VisitOrSkip
        // passes the value, and the field keeps what it had.
        if (!IsStorable(type))
            return true;
        switch (type.kind) {
        case Kind::Bool:
            *static_cast<bool*>(value) = parser->ReadBool();
            return true;
        case Kind::Integer:
            parser->ReadInteger(type, value);
            return true;
        case Kind::Float:
            *static_cast<float*>(value) = parser->ReadReal<float>();
            return true;
        case Kind::Double:
            *static_cast<double*>(value) = parser->ReadReal<double>();
            return true;
        case Kind::Enum:
            ReadEnumerator(type, value);
            return true;
        case Kind::Map:
            ReadMap(reader, type, value);
            return true;
        case Kind::Class:
            // False for ordinary classes, whose members the reader then fills in.
            return ReadClass(type, value);
        default:
            return false;
        }
    }

private:
    template<class T>
    std::optional<T> Get()
    {
        const char first = parser->PeekWithTrim();
        // A token would end at the first separator inside the brackets.
        if (first == '[' || first == '{')
            return {};
        // Only looked at first: if it doesn't fit, the position stays, by which VisitOrSkip sees
        // that the value is still to be passed.
        const std::optional<T> value = FromText<T>(parser->PeekToken());
        if (value)
            parser->ReadToken();
        return value;
    }

    /// What nobody wanted to read must still be passed.
    template<class Visit>
    void VisitOrSkip(Visit visit)
    {
        // Space must be passed before the position is noted, or a visitor that only trimmed would
        // seem to have read the value.
        parser->Trim();
        const char* begin = parser->GetPosition();
        visit();
        if (parser->GetPosition() == begin)
            parser->SkipValue();
    }

    /// "Sun, Rain" is both together.
    void ReadEnumerator(const Type& type, void* value)
    {
        if (!IsText())
            return parser->ReadInteger(type, value);
        std::string buffer;
        const std::string_view names = parser->ReadString(buffer);
        std::int64_t sum = 0;
        for (std::size_t begin = 0; begin <= names.size();) {
            const std::size_t end = std::min(names.find(',', begin), names.size());
            // With Sun = 1 and Rain = 4 the result is 5. The second name arrives as " Rain", and
            // GetEnumerator drops the space.
            sum |= GetEnumerator(type, names.substr(begin, end - begin));
            begin = end + 1;
        }
        if (!reflect::SetInteger(type, value, sum))
            FailReading("the number is too large or too small");
    }

    static std::int64_t GetEnumerator(const Type& type, std::string_view name)
    {
        name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
        const reflect::Enumerator* enumerator = type.FindEnumerator(name);
        // Digits in the text will do as well, which is how Writer stores a number that has no
        // name.
        const std::optional<std::int64_t> number = enumerator ? enumerator->value : FromText<std::int64_t>(name);
        if (!number)
            throw std::runtime_error(fmt::format("{} has no {:.100}", type.name, name));
        return *number;
    }

    /// Each key is any value.
    void ReadMap(JsonReader<NextValue>& reader, const Type& type, void* map)
    {
        const reflect::Elements& elements = *type.elements;
        // Cleared before the check for null, so that null gives an empty map.
        elements.clear(map);
        if (parser->ReadIfNull())
            return;
        parser->ReadSpecifyChar('{');
        // One key object serves all entries and is overwritten by each.
        const std::shared_ptr<void> key = elements.key->Create();
        parser->ReadElements('}', [&] {
            reader.Read(*this, *elements.key, key.get());
            parser->ReadSpecifyChar(':');
            const std::size_t size = elements.size(map);
            void* element = elements.add(map, key.get());
            // The size shows whether the key was new, so it has to be taken before the key is
            // added.
            if (elements.size(map) == size)
                FailReading("the map has this key already");
            // The value is read straight into its place in the map, before another key is added.
            reader.Read(*this, *elements.value, element);
        });
    }

    bool ReadClass(const Type& type, void* object)
    {
        if (IsTuple(type)) {
            char separator = '[';
            for (const Field* field : type.AllFields()) {
                // The bracket is expected before the first number and a comma before each further
                // one, so a Vector2 must be exactly [x,y].
                parser->ReadSpecifyChar(std::exchange(separator, ','));
                *static_cast<float*>(field->In(object)) = parser->ReadReal<float>();
            }
            parser->ReadSpecifyChar(']');
            return true;
        }
        if (&type == reflect::TypeOf<Color32>()) {
            ReadColor(*static_cast<Color32*>(object));
            return true;
        }
        // What the object held before has no part in the new one.
        type.lifetime.destroy(object);
        // The new object takes the place of the old one in the same memory, so fields that the
        // text doesn't name have their initial values.
        type.lifetime.construct(object);
        return false;
    }

    /// "#AARRGGBB"
    void ReadColor(Color32& color)
    {
        std::string buffer;
        const std::string_view text = parser->ReadIfNull() ? "" : parser->ReadString(buffer);
        const auto byte = [&](int i) { return static_cast<std::uint8_t>(HexToInt(text[i]) * 16 + HexToInt(text[i + 1])); };
        // "#80FF0000" is red with an alpha of 128. Null and texts of fewer than nine characters
        // give the default color.
        color = text.size() > 8 ? Color32{.r = byte(3), .g = byte(5), .b = byte(7), .a = byte(1)} : Color32{};
    }

    JsonParser* parser;
};

// ---- Writing

class Writer final : public JsonWriter
{
public:
    Writer() : JsonWriter({.basesLast = true}) {}

private:
    // The same rule as in reading, so that nothing is written that ReadSpecially would pass over.
    bool CanWrite(const Type& type) const override { return IsStorable(type); }

    void WriteClass(const Type& type, void* object) override
    {
        if (&type == reflect::TypeOf<Color32>()) {
            const auto& color = *static_cast<const Color32*>(object);
            // Alpha comes first, as ReadColor expects it.
            text += fmt::format("\"#{:02X}{:02X}{:02X}{:02X}\"", color.a, color.r, color.g, color.b);
        } else if (IsTuple(type)) {
            text += '[';
            for (const Field* field : type.AllFields()) {
                Separate();
                Write(*field->type, field->In(object));
            }
            text += ']';
        } else {
            JsonWriter::WriteClass(type, object);
        }
    }

    // Keys are written like any value, as ReadMap reads them: a whole number stands there without
    // quotes, {5:true}.
    void WriteKey(const Type& type, const void* key) override { Write(type, key); }

    void WriteEnumerator(const Type& type, const void* value) override
    {
        // A sum of several enumerators may have no name of its own; then its number is written
        // between the quotes.
        const reflect::Enumerator* enumerator = type.FindEnumerator(reflect::GetInteger(type, value));
        text += '"';
        enumerator ? void(text += enumerator->name) : WriteInteger(type, value);
        text += '"';
    }

    void WriteReal(float value) override { text += ToText(value); }
    /// The largest numbers would be rounded to one that is too large to be read.
    void WriteReal(double value) override { text += ToText(value, std::abs(value) > 1.797693134862315e308 ? 17 : 15); }

    void WriteText(std::string_view string) override
    {
        text += '"';
        for (const char character : string) {
            // The table holds the letter that follows the backslash, or 0 for characters that
            // stand for themselves. The cast keeps bytes from 128 up from becoming negative
            // indexes.
            const char letter = JsonEscapes[static_cast<unsigned char>(character)];
            if (letter)
                text += '\\';
            text += letter ? letter : character;
        }
        text += '"';
    }
};

} // namespace

std::string RezeZovo::Serialize(const Type& type, const void* value)
{
    Writer writer;
    writer.Write(type, value);
    return std::move(writer.text);
}

void RezeZovo::Deserialize(std::string_view jsonText, const Type& type, void* value)
{
    // An empty text is no error and leaves the value as it was.
    if (jsonText.empty())
        return;
    JsonParser parser(jsonText);
    const JsonReading how{.transientFields = true};
    JsonReader<NextValue> reader(how);
    try {
        // Reads into the value in place, so a failure can leave it partly filled. Text behind the
        // first value isn't looked at.
        reader.Read(NextValue(parser), type, value);
    } catch (const std::exception& error) {
        // The parser was made outside the try block and still stands where reading stopped, which
        // gives the message its place.
        throw JsonError(fmt::format("{}. {}", error.what(), parser.DescribePlace()));
    }
}
