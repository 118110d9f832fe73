#include <algorithm>
#include <cmath>
#include <cstring>

#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "engine/Utf8.h"
#include "scripting/miniscript/Interpreter.h"
#include "scripting/miniscript/ScriptOperations.h"
#include "scripting/miniscript/StandardIntrinsics.h"

namespace
{

/// Where an element can be put in: -1 is behind the last.
std::size_t PlaceToInsert(IntrinsicCall& call, std::size_t length)
{
    return IndexIn(length + 1, call.arguments[1]);
}

/// The most replacements or parts asked for; without the argument any number.
std::size_t Maximum(IntrinsicCall& call, std::size_t argument)
{
    const std::int64_t maximum = call.arguments[argument].IsNull() ? -1 : call.Integer(argument);
    return maximum < 0 ? std::numeric_limits<std::size_t>::max() : static_cast<std::size_t>(maximum);
}

/// What is held: characters, elements, or the values of a map.
ScriptList& ValuesIn(IntrinsicCall& call)
{
    auto& list = *call.heap.New<ScriptList>(call.heap);
    if (const auto* string = call.arguments[0].As<ScriptString>()) {
        for (std::size_t i = 0; i < string->Length(); ++i)
            list.values.push_back(call.heap.NewString(string->Slice(i, i + 1)));
    } else if (const auto* map = call.arguments[0].As<ScriptMap>()) {
        map->ForEach([&](ScriptValue, ScriptValue value) { list.values.push_back(value); });
    } else {
        list.values = call.Get<ScriptList>(0).values;
    }
    return list;
}

ScriptValue Hash(IntrinsicCall& call)
{
    return static_cast<double>(HashOfKey(call.heap, call.arguments[0]) >> 32);
}

ScriptValue HasIndex(IntrinsicCall& call)
{
    if (const auto* map = call.arguments[0].As<ScriptMap>())
        return !map->Find(call.arguments[1]).IsUnset();
    const auto length = static_cast<double>(LengthOf(call.arguments[0]));
    const ScriptValue index = call.arguments[1];
    return index.IsNumber() && index.AsNumber() >= -length && index.AsNumber() < length;
}

ScriptValue Indexes(IntrinsicCall& call)
{
    auto* const list = call.heap.New<ScriptList>(call.heap);
    if (const auto* map = call.arguments[0].As<ScriptMap>()) {
        map->ForEach([&](ScriptValue key, ScriptValue) { list->values.push_back(key); });
        return list;
    }
    const std::size_t length = LengthOf(call.arguments[0]);
    for (std::size_t i = 0; i < length; ++i)
        list->values.push_back(static_cast<double>(i));
    return list;
}

/// Where the part begins, or npos. Unlike std::string::find it takes no longer when almost all of the part is found everywhere.
std::size_t Find(std::string_view text, std::string_view part, std::size_t from = 0)
{
    const void* const found = memmem(text.data() + from, text.size() - from, part.data(), part.size());
    return found ? static_cast<const char*>(found) - text.data() : text.npos;
}

ScriptValue IndexInString(IntrinsicCall& call, const ScriptString& string, const ScriptString& part)
{
    std::size_t begin = 0;
    if (!call.arguments[2].IsNull())
        begin = string.Slice(0, IndexIn(string.Length(), call.arguments[2]) + 1).size();
    call.heap.Spend(string.text.size() / 8);
    const std::size_t found = Find(string.text, part.text, begin);
    if (found == string.text.npos)
        return {};
    return static_cast<double>(ScriptString::CountCharacters(std::string_view(string.text).substr(0, found)));
}

/// The index or key of a value, or null. The search begins behind "after".
ScriptValue IndexOf(IntrinsicCall& call)
{
    const ScriptValue value = call.arguments[1], after = call.arguments[2];
    if (const auto* string = call.arguments[0].As<ScriptString>())
        return IndexInString(call, *string, call.Get<ScriptString>(1));
    if (const auto* map = call.arguments[0].As<ScriptMap>()) {
        bool isBehind = after.IsNull();
        for (const auto& [key, held] : map->entries) {
            if (isBehind && !held.IsUnset() && AreEqual(call.heap, held, value))
                return key;
            isBehind |= IsSameKey(call.heap, key, after);
        }
        return {};
    }
    const auto& values = call.Get<ScriptList>(0).values;
    for (std::size_t i = after.IsNull() ? 0 : IndexIn(values.size(), after) + 1; i < values.size(); ++i)
        if (AreEqual(call.heap, values[i], value))
            return static_cast<double>(i);
    return {};
}

ScriptValue Insert(IntrinsicCall& call)
{
    if (const auto* string = call.arguments[0].As<ScriptString>()) {
        const std::size_t place = PlaceToInsert(call, string->Length());
        std::pmr::string text(string->Slice(0, place), &call.heap);
        text += TextOf(call.heap, call.arguments[2])->text;
        text += string->Slice(place, string->Length());
        return call.heap.New<ScriptString>(std::move(text));
    }
    auto& values = call.Get<ScriptList>(0).values;
    values.insert(values.begin() + static_cast<std::ptrdiff_t>(PlaceToInsert(call, values.size())), call.arguments[2]);
    return call.arguments[0];
}

ScriptValue Join(IntrinsicCall& call)
{
    const ScriptString& delimiter = *TextOf(call.heap, call.arguments[1]);
    const auto& values = call.Get<ScriptList>(0).values;
    std::pmr::string text(&call.heap);
    for (std::size_t i = 0; i < values.size(); ++i) {
        if (i > 0)
            text += delimiter.text;
        text += TextOf(call.heap, values[i])->text;
    }
    return call.heap.New<ScriptString>(std::move(text));
}

ScriptValue Length(IntrinsicCall& call)
{
    return call.arguments[0].IsNull() ? ScriptValue() : static_cast<double>(LengthOf(call.arguments[0]));
}

/// Adds to a list, or adds a key to a map.
ScriptValue Push(IntrinsicCall& call)
{
    if (auto* const map = call.arguments[0].As<ScriptMap>())
        map->Set(call.arguments[1], 1);
    else
        call.Get<ScriptList>(0).values.push_back(call.arguments[1]);
    return call.arguments[0];
}

/// Takes the last element, or the first, out of a list, or such a key out of a map.
template<bool isLast>
ScriptValue TakeOut(IntrinsicCall& call)
{
    if (auto* const map = call.arguments[0].As<ScriptMap>()) {
        const std::size_t size = map->Size();
        const ScriptValue key = size == 0 ? ScriptValue() : map->At(isLast ? size - 1 : 0).key;
        map->Remove(key);
        return key;
    }
    auto& values = call.Get<ScriptList>(0).values;
    if (values.empty())
        return {};
    const auto taken = isLast ? values.end() - 1 : values.begin();
    const ScriptValue value = *taken;
    values.erase(taken);
    return value;
}

/// The element at an index, a key, or the first occurrence of a part of a string.
ScriptValue Remove(IntrinsicCall& call)
{
    if (auto* const map = call.arguments[0].As<ScriptMap>())
        return map->Remove(call.arguments[1]);
    if (const auto* string = call.arguments[0].As<ScriptString>()) {
        std::pmr::string text(string->text, &call.heap);
        const std::pmr::string& part = call.Get<ScriptString>(1).text;
        if (const std::size_t found = Find(text, part); found != text.npos)
            text.erase(found, part.size());
        return call.heap.New<ScriptString>(std::move(text));
    }
    auto& values = call.Get<ScriptList>(0).values;
    values.erase(values.begin() + static_cast<std::ptrdiff_t>(IndexIn(values.size(), call.arguments[1])));
    return {};
}

ScriptValue ReplaceInString(IntrinsicCall& call, std::string_view rest)
{
    const std::string_view old = call.Get<ScriptString>(1).text, replacement = TextOf(call.heap, call.arguments[2])->text;
    if (old.empty())
        call.RefuseArgument(1);
    std::pmr::string text(&call.heap);
    for (std::size_t left = Maximum(call, 3); left > 0; --left) {
        const std::size_t found = Find(rest, old);
        if (found == rest.npos)
            break;
        text.append(rest, 0, found).append(replacement);
        rest.remove_prefix(found + old.size());
    }
    text += rest;
    return call.heap.New<ScriptString>(std::move(text));
}

/// In a list or a map the values change; a string gives a new one.
ScriptValue Replace(IntrinsicCall& call)
{
    if (const auto* string = call.arguments[0].As<ScriptString>())
        return ReplaceInString(call, string->text);
    std::size_t left = Maximum(call, 3);
    const auto replace = [&](ScriptValue& value) {
        if (left > 0 && !value.IsUnset() && AreEqual(call.heap, value, call.arguments[1])) {
            value = call.arguments[2];
            --left;
        }
    };
    if (auto* const map = call.arguments[0].As<ScriptMap>())
        for (ScriptMap::Entry& entry : map->entries)
            replace(entry.value);
    else
        std::ranges::for_each(call.Get<ScriptList>(0).values, replace);
    return call.arguments[0];
}

/// From one index up to another; negative ones count from the end, and those outside are brought in.
ScriptValue Slice(IntrinsicCall& call)
{
    const auto length = static_cast<std::int64_t>(LengthOf(call.arguments[0]));
    const auto place = [&](std::size_t argument) {
        const std::int64_t index = call.Integer(argument);
        return static_cast<std::size_t>(std::clamp<std::int64_t>(index < 0 ? std::max(index, -length) + length : index, 0, length));
    };
    const std::size_t from = place(1), to = std::max(from, call.arguments[2].IsNull() ? static_cast<std::size_t>(length) : place(2));
    if (const auto* string = call.arguments[0].As<ScriptString>())
        return call.heap.NewString(string->Slice(from, to));
    const auto& values = call.Get<ScriptList>(0).values;
    auto* const list = call.heap.New<ScriptList>(call.heap);
    list->values.assign(values.begin() + static_cast<std::ptrdiff_t>(from), values.begin() + static_cast<std::ptrdiff_t>(to));
    return list;
}

ScriptValue Shuffle(IntrinsicCall& call)
{
    const auto shuffle = [&](std::size_t size, auto at) {
        for (std::size_t i = size; i > 1; --i)
            std::swap(at(i - 1), at(call.interpreter.GetRandom().Random64() % i));
    };
    if (auto* const map = call.arguments[0].As<ScriptMap>()) {
        std::vector<ScriptValue*> values;
        for (ScriptMap::Entry& entry : map->entries)
            if (!entry.value.IsUnset())
                values.push_back(&entry.value);
        shuffle(values.size(), [&](std::size_t i) -> ScriptValue& { return *values[i]; });
    } else {
        auto& values = call.Get<ScriptList>(0).values;
        shuffle(values.size(), [&](std::size_t i) -> ScriptValue& { return values[i]; });
    }
    return {};
}

/// By the values themselves, or by what each holds under a key.
ScriptValue Sort(IntrinsicCall& call)
{
    const ScriptValue key = call.arguments[1];
    const auto sortValue = [&](ScriptValue value) {
        if (key.IsNull())
            return value;
        if (const auto* map = value.As<ScriptMap>())
            return map->Find(key);
        const auto* const list = value.As<ScriptList>();
        return list ? list->values[IndexIn(list->values.size(), key)] : ScriptValue();
    };
    const bool isAscending = IsTrue(call.arguments[2]);
    std::ranges::stable_sort(call.Get<ScriptList>(0).values, [&](ScriptValue a, ScriptValue b) {
        call.heap.Spend(4);
        const int order = Compare(sortValue(a), sortValue(b));
        return isAscending ? order < 0 : order > 0;
    });
    return call.arguments[0];
}

ScriptValue Split(IntrinsicCall& call)
{
    const ScriptString& string = call.Get<ScriptString>(0);
    const std::string_view delimiter = call.Get<ScriptString>(1).text;
    const std::size_t maximum = Maximum(call, 2);
    if (delimiter.empty())
        return &ValuesIn(call);
    auto* const list = call.heap.New<ScriptList>(call.heap);
    std::string_view rest = string.text;
    for (std::size_t end; list->values.size() + 1 < maximum && (end = Find(rest, delimiter)) != rest.npos;) {
        list->values.push_back(call.heap.NewString(rest.substr(0, end)));
        rest.remove_prefix(end + delimiter.size());
    }
    list->values.push_back(call.heap.NewString(rest));
    return list;
}

ScriptValue Sum(IntrinsicCall& call)
{
    double sum = 0;
    for (const ScriptValue value : ValuesIn(call).values)
        sum += value.IsNumber() ? value.AsNumber() : 0;
    return sum;
}

ScriptValue CodePoint(IntrinsicCall& call)
{
    const ScriptString& string = call.Get<ScriptString>(0);
    std::size_t index = 0;
    return string.text.empty() ? ScriptValue() : static_cast<double>(NextCodePoint(string.text, index));
}

template<std::string (*convert)(std::string_view)>
ScriptValue ChangeCase(IntrinsicCall& call)
{
    const std::pmr::string& text = call.Get<ScriptString>(0).text;
    call.heap.Spend(text.size() * 2);
    return call.heap.NewString(convert(text));
}

} // namespace

std::vector<Intrinsic> IntrinsicsOfSequences()
{
    const std::vector<ScriptType> string = {ScriptType::String}, list = {ScriptType::List};
    const std::vector<ScriptType> stringOrList = {ScriptType::String, ScriptType::List}, listOrMap = {ScriptType::List, ScriptType::Map};
    const std::vector<ScriptType> any = {ScriptType::String, ScriptType::List, ScriptType::Map};
    return {
        {"code", {{"self"}}, CodePoint, string},
        {"hasIndex", {{"self"}, {"index"}}, HasIndex, any},
        {"hash", {{"obj"}}, Hash},
        {"indexes", {{"self"}}, Indexes, any},
        {"indexOf", {{"self"}, {"value"}, {"after"}}, IndexOf, any},
        {"insert", {{"self"}, {"index"}, {"value"}}, Insert, stringOrList},
        {"join", {{"self"}, {"delimiter", " "}}, Join, list},
        {"len", {{"self"}}, Length, any},
        {"lower", {{"self"}}, ChangeCase<StringHelper::ToLower>, string},
        {"pop", {{"self"}}, TakeOut<true>, listOrMap},
        {"pull", {{"self"}}, TakeOut<false>, listOrMap},
        {"push", {{"self"}, {"value"}}, Push, listOrMap},
        {"remove", {{"self"}, {"k"}}, Remove, any},
        {"replace", {{"self"}, {"oldval"}, {"newval"}, {"maxCount"}}, Replace, any},
        {"shuffle", {{"self"}}, Shuffle, listOrMap},
        {"slice", {{"self"}, {"from", 0.0}, {"to"}}, Slice, stringOrList},
        {"sort", {{"self"}, {"byKey"}, {"ascending", 1.0}}, Sort, list},
        {"split", {{"self"}, {"delimiter", " "}, {"maxCount"}}, Split, string},
        {"sum", {{"self"}}, Sum, listOrMap},
        {"upper", {{"self"}}, ChangeCase<StringHelper::ToUpper>, string},
        {"values", {{"self"}}, [](IntrinsicCall& call) -> ScriptValue { return &ValuesIn(call); }, any},
    };
}
