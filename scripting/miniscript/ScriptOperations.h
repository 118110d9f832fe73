// ScriptOperations.h: what the operators of scripts do with values.
#pragma once

#include <cstddef>
#include <string>

#include "scripting/miniscript/ScriptObjects.h"
#include "scripting/miniscript/ScriptProgram.h"

/// Everything but 0, null and what is empty.
bool IsTrue(ScriptValue value);
/// How true the value is, from 0 to 1. Numbers in between are partly true.
double Truth(ScriptValue value);

/// Lists and maps are equal when what they hold is, and may hold themselves.
bool AreEqual(ScriptHeap& heap, ScriptValue a, ScriptValue b);
/// Whether they are one key of a map. Two lists are when their numbers and strings are equal, and all else in them is the same object.
bool IsSameKey(ScriptHeap& heap, ScriptValue a, ScriptValue b);
std::size_t HashOfKey(ScriptHeap& heap, ScriptValue key);
/// Less than, equal to or greater than 0. Values of different kinds have an order, too, so that any list can be sorted.
int Compare(ScriptValue a, ScriptValue b);

/// One of the operators of two operands, from Add to Or. Throws ScriptError for operands that it doesn't take.
ScriptValue Calculate(ScriptHeap& heap, ScriptOpcode opcode, ScriptValue a, ScriptValue b);

/// A whole number has no decimals, any other at most six.
std::string ScriptNumberText(double number);
/// As print shows it: lists and maps as they are written in a script.
ScriptString* TextOf(ScriptHeap& heap, ScriptValue value);
/// For messages.
std::string ShortText(ScriptValue value);

/// Of a string in characters; otherwise of a list or a map.
std::size_t LengthOf(ScriptValue value);
/// What an index means in that many elements: a negative one counts from the end. Throws ScriptError for one outside.
std::size_t IndexIn(std::size_t length, ScriptValue index);
/// A new list or map with the same content; anything else itself.
ScriptValue CopyOf(ScriptHeap& heap, ScriptValue value);

/// "number", "string" and so on, for messages.
std::string_view NameOf(ScriptType type);
