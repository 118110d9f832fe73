// NearNames.h: what a complaint about a name that nothing has says of those that there are.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

/// " (did you mean SPAWN_ALERT?)", or nothing if no name is like it.
std::string SuggestNames(std::string_view wrong, std::vector<std::string> names);
/// " (there are Off, On)" if these are few, or else as the other.
std::string ListNearNames(std::string_view wrong, std::vector<std::string> names);
std::string ListNearNames(std::string_view wrong, std::initializer_list<reflect::Enumerator> enumerators);
/// Those of a class that files can have, by their short names if they have such.
std::string ListNearFields(std::string_view wrong, const reflect::Type& type);
