/*
 * Carries out the operators of scripts and turns values into truth, text, lengths and indices.
 * Calculate is the hub: equality and logic come first because they take operands of any kind, then
 * numbers, then strings, lists and maps; what is left over is an error. Operands stay unchanged,
 * and new objects are made on the ScriptHeap that is passed in. IsSameScalar and HashOfScalar
 * serve map keys and must agree: what is equal must hash the same. DeepComparison and TextWriter
 * remember where they have been, since a list or map may hold itself.
 */
#include "scripting/miniscript/ScriptOperations.h"

#include <algorithm>
#include <cmath>
#include <set>

#include <fmt/core.h>

#include "engine/NumberText.h"
#include "scripting/miniscript/Intrinsic.h"
#include "scripting/miniscript/ScriptCode.h"

namespace
{

/// Equal without a look into lists and maps.
bool IsSameScalar(ScriptValue a, ScriptValue b)
{
    // This also makes not a number equal to itself, which == on doubles would deny: ScriptValue
    // stores every NaN with the same bits.
    if (a.IsSame(b))
        return true;
    if (a.IsNumber() && b.IsNumber())
        return a.AsNumber() == b.AsNumber(); // 0 and -0.
    const ScriptString *textA = a.As<ScriptString>(), *textB = b.As<ScriptString>();
    return textA && textB && *textA == *textB;
}

// Follows IsSameScalar: 0 and -0 compare equal, so std::hash gives them one hash. Lists, maps and
// functions go by their address, and null by the null pointer.
std::size_t HashOfScalar(ScriptValue value)
{
    if (value.IsNumber())
        return std::hash<double>()(value.AsNumber());
    if (const auto* string = value.As<ScriptString>())
        return string->Hash();
    return std::hash<const void*>()(value.IsObject() ? value.AsObject() : nullptr);
}

/// Compares lists and maps with all that they hold. A pair that is being compared already counts as equal: if it is not, then the
/// difference is found elsewhere.
class DeepComparison
{
public:
    explicit DeepComparison(ScriptHeap& heap) : heap(heap) {}

    // Works through a stack of pairs instead of calling itself, so deep nesting makes the vector
    // grow and not the call stack.
    bool AreEqual(ScriptValue a, ScriptValue b)
    {
        Expect(a, b);
        while (!expected.empty()) {
            const auto [first, second] = expected.back();
            expected.pop_back();
            if (IsSameScalar(first, second))
                continue;
            if (!first.IsObject() || !second.IsObject())
                return false;
            // Each pair of objects is opened once. With a = [a] and b = [b], the pair (a, b) puts
            // itself on the stack again, is then found in seen and passed over, and the loop ends
            // with true.
            if (seen.emplace(first.AsObject(), second.AsObject()).second && !CompareContents(first, second))
                return false;
        }
        return true;
    }

private:
    void Expect(ScriptValue a, ScriptValue b)
    {
        // The work is charged to the heap for each pair, before the pair is stored.
        heap.Spend(4);
        expected.emplace_back(a, b);
    }

    // Checks kind, size and keys, and leaves the held values to the loop in AreEqual. Strings that
    // differ and two separate functions get here as well; being neither lists nor maps, they are
    // unequal.
    bool CompareContents(ScriptValue a, ScriptValue b)
    {
        const ScriptList *listA = a.As<ScriptList>(), *listB = b.As<ScriptList>();
        if (listA && listB) {
            if (listA->values.size() != listB->values.size())
                return false;
            for (std::size_t i = 0; i < listA->values.size(); ++i)
                Expect(listA->values[i], listB->values[i]);
            return true;
        }
        const ScriptMap *mapA = a.As<ScriptMap>(), *mapB = b.As<ScriptMap>();
        if (!mapA || !mapB || mapA->Size() != mapB->Size())
            return false;
        // With equal sizes, finding each key of the first map in the second is enough; no look the
        // other way is needed. A missing key gives Unset, and the false result then ends the whole
        // comparison.
        bool haveSameKeys = true;
        mapA->ForEach([&](ScriptValue key, ScriptValue value) {
            const ScriptValue other = mapB->Find(key);
            haveSameKeys &= !other.IsUnset();
            Expect(value, other);
        });
        return haveSameKeys;
    }

    ScriptHeap& heap;
    std::vector<std::pair<ScriptValue, ScriptValue>> expected;
    std::set<std::pair<ScriptObject*, ScriptObject*>> seen;
};

/// Null counts as 0 beside a number.
bool AreNumbers(ScriptValue a, ScriptValue b)
{
    // At least one must be a real number: null + 1 is 1, but null + null is left to the error at
    // the end of Calculate.
    return (a.IsNumber() || a.IsNull()) && (b.IsNumber() || b.IsNull()) && !(a.IsNull() && b.IsNull());
}

double NumberOrZero(ScriptValue value)
{
    return value.IsNumber() ? value.AsNumber() : 0;
}

ScriptValue CalculateNumbers(ScriptOpcode opcode, double a, double b)
{
    // Comparisons give 1 or 0. Division by 0 doesn't throw: 1 / 0 is infinity and 0 / 0 is not a
    // number. The remainder has the sign of the first operand, so -5 % 3 is -2.
    switch (opcode) {
    case ScriptOpcode::Add:
        return a + b;
    case ScriptOpcode::Subtract:
        return a - b;
    case ScriptOpcode::Multiply:
        return a * b;
    case ScriptOpcode::Divide:
        return a / b;
    case ScriptOpcode::Modulo:
        return std::fmod(a, b);
    case ScriptOpcode::Power:
        return std::pow(a, b);
    case ScriptOpcode::Greater:
        return a > b;
    case ScriptOpcode::GreaterOrEqual:
        return a >= b;
    case ScriptOpcode::Less:
        return a < b;
    default:
        return a <= b;
    }
}

ScriptString* Join(ScriptHeap& heap, std::string_view a, std::string_view b)
{
    // The text must be allocated from the heap itself, because ScriptString::GetHeap casts the
    // allocator's resource back to a ScriptHeap.
    std::pmr::string text(&heap);
    text.reserve(a.size() + b.size());
    text.append(a).append(b);
    return heap.New<ScriptString>(std::move(text));
}

/// Null adds nothing to a string.
std::string_view TextToAdd(ScriptHeap& heap, ScriptValue value)
{
    return value.IsNull() ? std::string_view() : TextOf(heap, value)->text;
}

/// Repeats the string until it has that many characters.
ScriptValue RepeatString(ScriptHeap& heap, const ScriptString& string, double length)
{
    const std::size_t step = string.Length();
    std::pmr::string text(&heap);
    // Negative lengths, those below 1 and not a number all give an empty string. This also keeps a
    // step of 0 from the divisions below: an empty string times or divided by a number has the
    // length 0 or not a number.
    if (length >= 1) {
        // Asked while the length is still a double, as it may be huge or infinite, and converting
        // such a value to size_t is undefined.
        heap.RequireRoom(length / static_cast<double>(step) * static_cast<double>(string.text.size()));
        const auto wholeLength = static_cast<std::size_t>(length);
        // "abc" * 2.5 has the length 7.5, cut to 7: two whole copies for i = 3 and 6, then 7 % 3 =
        // 1 character, which gives "abcabca". Division comes the same way: "abcdef" / 2 makes no
        // whole copy and takes the first 3 characters.
        text.reserve(wholeLength / step * string.text.size());
        for (std::size_t i = step; i <= wholeLength; i += step)
            text += string.text;
        text += string.Slice(0, wholeLength % step);
    }
    return heap.New<ScriptString>(std::move(text));
}

ScriptValue RepeatList(ScriptHeap& heap, const ScriptList& list, double length)
{
    auto* const result = heap.New<ScriptList>(heap);
    // As with strings, an empty list can't get past this, so the modulo below never has a divisor
    // of 0.
    if (length >= 1) {
        heap.RequireRoom(length * sizeof(ScriptValue));
        result->values.resize(static_cast<std::size_t>(length));
        // [1, 2, 3] * 1.5 has the length 4.5, cut to 4, and becomes [1, 2, 3, 1]. Lists and maps
        // inside are not copied; the repeated elements are the same objects.
        for (std::size_t i = 0; i < result->values.size(); ++i)
            result->values[i] = list.values[i % list.values.size()];
    }
    return result;
}

ScriptValue AddLists(ScriptHeap& heap, const ScriptList& a, const ScriptList& b)
{
    auto* const result = heap.New<ScriptList>(heap);
    result->values.reserve(a.values.size() + b.values.size());
    result->values.insert(result->values.end(), a.values.begin(), a.values.end());
    result->values.insert(result->values.end(), b.values.begin(), b.values.end());
    return result;
}

ScriptValue AddMaps(ScriptHeap& heap, const ScriptMap& a, const ScriptMap& b)
{
    auto* const result = heap.New<ScriptMap>(heap);
    // The second map goes in last, so its value is the one set last for a key that both have.
    for (const ScriptMap* map : {&a, &b})
        map->ForEach([&](ScriptValue key, ScriptValue value) { result->Set(key, value); });
    return result;
}

/// Writes values as print shows them.
class TextWriter
{
public:
    explicit TextWriter(ScriptHeap& heap) : heap(heap), text(&heap) {}

    void Write(ScriptValue value)
    {
        // Numbers are charged more, since each has to be formatted.
        heap.Spend(value.IsNumber() ? 30 : 1);
        if (const auto* string = value.As<ScriptString>())
            WriteQuoted(string->text);
        else if (value.Is(ScriptType::List) || value.Is(ScriptType::Map))
            WriteContainer(value);
        else if (const auto* function = value.As<ScriptFunction>())
            WriteFunction(*function);
        else
            text += value.IsNumber() ? ScriptNumberText(value.AsNumber()) : "null";
    }

    // Moves the text out, so it is meant for one call after the writing is done.
    std::pmr::string Take() { return std::move(text); }

private:
    static constexpr std::size_t maximumDepth = 50;

    void WriteQuoted(std::string_view string)
    {
        heap.Spend(string.size());
        text += '"';
        // A quote inside the string is doubled, as in a script's source.
        for (const char character : string)
            text.append(character == '"' ? 2 : 1, character);
        text += '"';
    }

    void WriteContainer(ScriptValue value)
    {
        const bool isList = value.Is(ScriptType::List);
        text += isList ? '[' : '{';
        // Stops at a container that is still being written, or at the 51st level. A list a = [a]
        // becomes [[...]]. A list that merely occurs twice side by side is written in full both
        // times, because it has left the stack by then.
        if (around.size() == maximumDepth || std::ranges::find(around, value.AsObject()) != around.end()) {
            text += "...";
        } else {
            around.push_back(value.AsObject());
            if (isList)
                WriteElements(*value.As<ScriptList>());
            else
                WriteEntries(*value.As<ScriptMap>());
            around.pop_back();
        }
        text += isList ? ']' : '}';
    }

    void WriteElements(const ScriptList& list)
    {
        for (std::size_t i = 0; i < list.values.size(); ++i) {
            text += i > 0 ? ", " : "";
            Write(list.values[i]);
        }
    }

    void WriteEntries(const ScriptMap& map)
    {
        const char* separator = "";
        map.ForEach([&](ScriptValue key, ScriptValue value) {
            text += std::exchange(separator, ", ");
            Write(key);
            text += ": ";
            Write(value);
        });
    }

    void WriteFunction(const ScriptFunction& function)
    {
        text += "function(";
        // Names and defaults are matched by place: the first variables of a script's function are
        // its parameters, in the order of the defaults. A default of null is left out, so the text
        // is like function(a, b=2).
        const auto& defaults = function.code ? function.code->defaults : function.defaults;
        for (std::size_t i = 0; i < defaults.size(); ++i) {
            text += i > 0 ? ", " : "";
            text += function.code ? function.code->variables->entries[i].key.As<ScriptString>()->text
                                  : std::string_view(function.intrinsic->parameters[i].name);
            if (!defaults[i].IsNull()) {
                text += '=';
                Write(defaults[i]);
            }
        }
        text += ')';
    }

    ScriptHeap& heap;
    std::pmr::string text;
    std::vector<ScriptObject*> around; ///< the lists and maps within which the text is
};

} // namespace

bool IsTrue(ScriptValue value)
{
    return Truth(value) != 0;
}

double Truth(ScriptValue value)
{
    // -3 is wholly true and 0.25 is a quarter true. Not a number stays as it is and so counts as
    // true in IsTrue, as it differs from 0.
    if (value.IsNumber())
        return std::min(std::abs(value.AsNumber()), 1.0);
    if (const auto* string = value.As<ScriptString>())
        return !string->text.empty();
    if (const auto* list = value.As<ScriptList>())
        return !list->values.empty();
    if (const auto* map = value.As<ScriptMap>())
        return map->Size() > 0;
    return !value.IsNull();
}

bool AreEqual(ScriptHeap& heap, ScriptValue a, ScriptValue b)
{
    // Scalars are settled first, which spares most simple values the vector and set of a
    // DeepComparison.
    return IsSameScalar(a, b) || (a.IsObject() && b.IsObject() && DeepComparison(heap).AreEqual(a, b));
}

bool IsSameKey(ScriptHeap& heap, ScriptValue a, ScriptValue b)
{
    if (IsSameScalar(a, b))
        return true;
    const ScriptList *listA = a.As<ScriptList>(), *listB = b.As<ScriptList>();
    if (!listA || !listB || listA->values.size() != listB->values.size())
        return false;
    heap.Spend(listA->values.size() / 2);
    // Elements are compared without a look into nested lists, in step with HashOfKey, which hashes
    // those by address.
    return std::ranges::equal(listA->values, listB->values, IsSameScalar);
}

std::size_t HashOfKey(ScriptHeap& heap, ScriptValue key)
{
    const auto* const list = key.As<ScriptList>();
    if (!list)
        return HashOfScalar(key);
    heap.Spend(list->values.size() / 2);
    // The factor makes the order count, so [1, 2] and [2, 1] generally get different hashes.
    std::size_t hash = 1;
    for (const ScriptValue value : list->values)
        hash = hash * 31 + HashOfScalar(value);
    return hash;
}

int Compare(ScriptValue a, ScriptValue b)
{
    if (a.IsNumber() && b.IsNumber()) {
        // A total order is needed for sorting, and < on doubles gives none once not a number is
        // among them.
        const auto order = std::strong_order(a.AsNumber() + 0.0, b.AsNumber() + 0.0); // Not a number comes last; 0 is -0.
        return order < 0 ? -1 : order > 0;
    }
    const ScriptString *stringA = a.As<ScriptString>(), *stringB = b.As<ScriptString>();
    // Different kinds go by their place in ScriptType: a number against a list gives 1 - 3 = -2.
    // Two lists, or two maps, always give 0, which doesn't mean that AreEqual holds.
    return stringA && stringB ? stringA->Compare(*stringB) : static_cast<int>(a.GetType()) - static_cast<int>(b.GetType());
}

ScriptValue Calculate(ScriptHeap& heap, ScriptOpcode opcode, ScriptValue a, ScriptValue b)
{
    // Comparing with the opcode test turns the result round for NotEqual.
    if (opcode == ScriptOpcode::Equal || opcode == ScriptOpcode::NotEqual)
        return AreEqual(heap, a, b) == (opcode == ScriptOpcode::Equal);
    if (opcode == ScriptOpcode::And)
        return Truth(a) * Truth(b);
    // Treats truth like a probability: 0.5 or 0.5 is 0.75, and 0.5 and 0.5 is 0.25.
    if (opcode == ScriptOpcode::Or)
        return Truth(a) + Truth(b) - Truth(a) * Truth(b);
    if (AreNumbers(a, b))
        return CalculateNumbers(opcode, NumberOrZero(a), NumberOrZero(b));

    const ScriptString *stringA = a.As<ScriptString>(), *stringB = b.As<ScriptString>();
    const ScriptList *listA = a.As<ScriptList>(), *listB = b.As<ScriptList>();
    if (opcode == ScriptOpcode::Add) {
        // One string is enough, and the other operand becomes text: "a" + [1] is "a[1]".
        if (stringA || stringB)
            return Join(heap, TextToAdd(heap, a), TextToAdd(heap, b));
        if (listA && listB)
            return AddLists(heap, *listA, *listB);
        if (a.Is(ScriptType::Map) && b.Is(ScriptType::Map))
            return AddMaps(heap, *a.As<ScriptMap>(), *b.As<ScriptMap>());
    }
    if (b.IsNumber() && (opcode == ScriptOpcode::Multiply || opcode == ScriptOpcode::Divide)) {
        // Gives the new length: a list of 4 elements divided by 2 keeps 2.
        const auto repeated = [&](std::size_t length) {
            return CalculateNumbers(opcode, static_cast<double>(length), b.AsNumber()).AsNumber();
        };
        if (stringA)
            return RepeatString(heap, *stringA, repeated(stringA->Length()));
        if (listA)
            return RepeatList(heap, *listA, repeated(listA->values.size()));
    }
    if (stringA && stringB) {
        // Takes the second string off the end: "foobar" - "bar" is "foo". Without that ending, the
        // text stays whole.
        if (opcode == ScriptOpcode::Subtract)
            return heap.NewString(
                std::string_view(stringA->text)
                    .substr(0, stringA->text.size() - (stringA->text.ends_with(stringB->text) ? stringB->text.size() : 0)));
        // Relies on the four comparisons being neighbours in ScriptOpcode. The sign of Compare
        // against 0 then answers each of them.
        if (opcode >= ScriptOpcode::Greater && opcode <= ScriptOpcode::LessOrEqual)
            return CalculateNumbers(opcode, Compare(a, b), 0);
    }
    throw ScriptError(fmt::format("Impossible: {} {} {}", NameOf(a.GetType()), SymbolOf(opcode), NameOf(b.GetType())));
}

std::string ScriptNumberText(double number)
{
    if (!std::isfinite(number))
        return ToText(number);
    if (number == std::floor(number))
        return fmt::format("{:.0f}", number + 0.0); // -0 becomes 0.
    if (std::abs(number) > 1e10 || std::abs(number) < 1e-6) {
        std::string text = fmt::format("{:.6E}", number);
        // Fills the exponent up to three digits, counted from behind its sign: 1.5e-7 is first
        // 1.500000E-07 and then 1.500000E-007.
        const std::size_t digits = text.find('E') + 2;
        return text.insert(digits, 3 - std::min<std::size_t>(text.size() - digits, 3), '0');
    }
    const std::string text = fmt::format("{:.6f}", number);
    // Drops zeros at the end but keeps one decimal: 0.250000 becomes 0.25, and 2.0000001, which is
    // rounded to 2.000000, becomes 2.0.
    return text.substr(0, std::max(text.find_last_not_of('0'), text.find('.') + 1) + 1);
}

ScriptString* TextOf(ScriptHeap& heap, ScriptValue value)
{
    // A string at the top is returned itself, without quotes; strings inside lists and maps get
    // them from the writer.
    if (auto* string = value.As<ScriptString>())
        return string;
    TextWriter writer(heap);
    writer.Write(value);
    return heap.New<ScriptString>(writer.Take());
}

std::string_view NameOf(ScriptType type)
{
    // In the order of ScriptType, whose value is the index.
    constexpr std::string_view names[] = {"null", "number", "string", "list", "map", "function"};
    return names[static_cast<int>(type)];
}

std::string ShortText(ScriptValue value)
{
    // Cut by characters and not by bytes, so that no code point is split.
    if (const auto* string = value.As<ScriptString>())
        return fmt::format("'{}'", string->Slice(0, std::min<std::size_t>(string->Length(), 50)));
    return value.IsNumber() ? ScriptNumberText(value.AsNumber()) : std::string(NameOf(value.GetType()));
}

std::size_t LengthOf(ScriptValue value)
{
    if (const auto* string = value.As<ScriptString>())
        return string->Length();
    // Size also counts a list that has numbers in place of values.
    if (const auto* list = value.As<ScriptList>())
        return list->Size();
    if (const auto* map = value.As<ScriptMap>())
        return map->Size();
    throw ScriptError(fmt::format("A {} has no length", NameOf(value.GetType())));
}

std::size_t IndexIn(std::size_t length, ScriptValue index)
{
    // What is no number becomes NaN, which fails the negated test below just as an index outside
    // does. Among 5 elements, -1 and -1.5 both mean 4, -0.5 means 0, and 5 and -6 throw.
    const double number = index.IsNumber() ? std::trunc(index.AsNumber()) : std::nan("");
    const double place = number < 0 ? number + static_cast<double>(length) : number;
    if (!(place >= 0 && place < static_cast<double>(length)))
        throw ScriptError(fmt::format("There is no element {} among {}", ShortText(index), length));
    return static_cast<std::size_t>(place);
}

ScriptValue CopyOf(ScriptHeap& heap, ScriptValue value)
{
    // Adding an empty list or map makes the copy. It is shallow: lists and maps inside are shared
    // with the original.
    if (const auto* list = value.As<ScriptList>())
        return AddLists(heap, *list, *heap.New<ScriptList>(heap));
    if (const auto* map = value.As<ScriptMap>())
        return AddMaps(heap, *map, *heap.New<ScriptMap>(heap));
    return value;
}
