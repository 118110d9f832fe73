/*
 * Finds, sets and tests the elements of script values. A map is searched first, then the maps
 * reached through its "__isa" entries, and last the map shared by its type; values that aren't
 * maps have only the last of these. Numbers as keys of strings and lists skip that search and pick
 * a place. The type maps are held here, so Mark has to run before each sweep of the heap.
 */
#include "scripting/miniscript/ScriptElements.h"

#include <fmt/core.h>

#include "scripting/miniscript/ScriptOperations.h"

namespace
{

/// How long a chain of inheritance may be.
constexpr int MaximumGenerations = 1000;

} // namespace

ScriptElements::ScriptElements(ScriptHeap& heap) : heap(heap), isa(heap.Constant("__isa"))
{
    for (ScriptMap*& type : types)
        type = heap.New<ScriptMap>(heap);
}

void ScriptElements::Mark()
{
    for (ScriptMap* const type : types)
        heap.Mark(type);
}

ScriptElements::Member ScriptElements::Find(ScriptValue container, ScriptValue key)
{
    int generations = 0;
    for (const ScriptMap* map = container.As<ScriptMap>(); map;) {
        const ScriptValue value = map->Find(key), parent = map->Find(isa);
        // The nearest map wins: if c inherits from b and b from a, a key set in b gives b's value,
        // with a as super.
        if (!value.IsUnset())
            return {value, parent.IsUnset() ? ScriptValue() : parent};
        // In a circle the walk would never end, so it gives up at the 1001st map without the key.
        if (++generations > MaximumGenerations)
            throw ScriptError("A map inherits from itself");
        map = parent.As<ScriptMap>();
    }
    const ScriptValue common = TypeMap(container.GetType()).Find(key);
    if (common.IsUnset())
        throw ScriptError(fmt::format("This {} has no element {}", NameOf(container.GetType()), ShortText(key)));
    return {common, {}};
}

bool ScriptElements::IsA(ScriptValue value, ScriptValue kind)
{
    // The map of a type counts as a kind of all its values. Otherwise the value itself and then
    // its ancestors are compared.
    if (kind.IsSame(&TypeMap(value.GetType())))
        return true;
    for (int generations = 0; generations <= MaximumGenerations; ++generations) {
        if (value.IsSame(kind))
            return true;
        const auto* const map = value.As<ScriptMap>();
        if (!map)
            return false;
        value = map->Find(isa);
    }
    return false;
}

ScriptValue ScriptElements::Get(ScriptValue container, ScriptValue key)
{
    const auto* const string = container.As<ScriptString>();
    const auto* const list = container.As<ScriptList>();
    if (!key.IsNumber() || (!string && !list))
        return Find(container, key).value;
    const std::size_t index = IndexIn(LengthOf(container), key);
    return list ? list->At(index) : ScriptValue(heap.NewString(string->Slice(index, index + 1)));
}

void ScriptElements::Set(ScriptValue container, ScriptValue key, ScriptValue value)
{
    // Writes to this map alone: an inherited element with the same key is hidden, not changed.
    if (auto* const map = container.As<ScriptMap>())
        map->Set(key, value);
    else if (auto* const list = container.As<ScriptList>(); list && key.IsNumber())
        list->values[IndexIn(list->values.size(), key)] = value;
    else
        throw ScriptError(fmt::format("An element of this {} can't be set", NameOf(container.GetType())));
}

ScriptValue ScriptElements::GetForIteration(ScriptValue container, ScriptValue index)
{
    const auto* const map = container.As<ScriptMap>();
    if (!map)
        return Get(container, index);
    const ScriptMap::Entry entry = map->At(IndexIn(map->Size(), index));
    // A fresh map for each entry, so a script that changes it leaves the iterated map as it was.
    auto* const result = heap.New<ScriptMap>(heap);
    result->Set(heap.Constant("key"), entry.key);
    result->Set(heap.Constant("value"), entry.value);
    return result;
}
