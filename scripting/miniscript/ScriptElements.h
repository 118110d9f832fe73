// ScriptElements.h: what strings, lists and maps hold, and what values have from others: from the map that theirs inherits from, or from
// their type.
#pragma once

#include <array>

#include "scripting/miniscript/ScriptObjects.h"

class ScriptElements
{
public:
    explicit ScriptElements(ScriptHeap& heap);

    /// What all values of a type have in common: scripts find their methods there, and may add some.
    ScriptMap& TypeMap(ScriptType type) { return *types[static_cast<int>(type)]; }
    bool IsA(ScriptValue value, ScriptValue kind);

    struct Member {
        ScriptValue value;
        ScriptValue super; ///< what the map in which it was found inherits from
    };
    // These throw ScriptError if there is no such element.
    Member Find(ScriptValue container, ScriptValue key);
    ScriptValue Get(ScriptValue container, ScriptValue key);
    /// By its number. An entry of a map is a map with "key" and "value".
    ScriptValue GetForIteration(ScriptValue container, ScriptValue index);
    void Set(ScriptValue container, ScriptValue key, ScriptValue value);

    void Mark();

private:
    ScriptHeap& heap;
    const ScriptValue isa;
    std::array<ScriptMap*, 6> types;
};
