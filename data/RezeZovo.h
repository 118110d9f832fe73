// RezeZovo.h: the form of JSON in which the game keeps its own files on the device.
//
// Enumerations are written by name, vectors and colours as lists, and the keys of a map as its values are: {1:"a"}. Real numbers are
// rounded to 7 digits, or 15. A comma may stand before a }, and whatever follows the first value is ignored. What couldn't be made again
// is left out: callbacks, references to objects of the world, and pointers to abstract classes.
#pragma once

#include <string>
#include <string_view>

#include "engine/Reflect.h"

namespace RezeZovo
{

std::string Serialize(const reflect::Type& type, const void* value);
template<class T>
std::string Serialize(const T& value)
{
    return Serialize(*reflect::TypeOf<T>(), &value);
}

/// Whatever can't be read throws a JsonError. An empty text leaves the value as it is.
void Deserialize(std::string_view jsonText, const reflect::Type& type, void* value);
template<class T>
T Deserialize(std::string_view jsonText)
{
    auto value = T();
    Deserialize(jsonText, *reflect::TypeOf<T>(), &value);
    return value;
}

} // namespace RezeZovo
