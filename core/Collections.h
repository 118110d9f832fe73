// Collections.h: picking from lists and changing them, beyond what the standard library has. A list is a std::vector or the like.
#pragma once

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string_view>
#include <vector>

#include <fmt/core.h>

#include "core/Rand.h"
#include "engine/Map.h"

/// The index brought into the list from either side: with three elements, -1 is the last and 3 the first.
template<class List>
int WrapIndex(const List& list, int index)
{
    const int count = static_cast<int>(std::size(list));
    if (count == 0)
        throw std::out_of_range("An empty list has no elements to choose from.");
    return (index % count + count) % count;
}
template<class List>
decltype(auto) GetWrapped(List& list, int index)
{
    return list[WrapIndex(list, index)];
}
/// The first or last element for an index outside the list.
template<class List>
decltype(auto) GetClamped(List& list, int index)
{
    return list[std::clamp(index, 0, WrapIndex(list, -1))];
}

/// Removes the element at the wrapped index and returns it: Pop(list, -1) takes the last.
template<class List>
typename List::value_type Pop(List& list, int index)
{
    const auto position = list.begin() + WrapIndex(list, index);
    typename List::value_type element = std::move(*position);
    list.erase(position);
    return element;
}

/// An element chosen at random. Give a generator of your own where the choice must be repeatable.
template<class List>
decltype(auto) GetRandom(List& list, Rand::RandClass& random = Rand::Unrepeatable())
{
    return GetWrapped(list, random.RandomInt(0, static_cast<int>(std::size(list))));
}
template<class List>
typename List::value_type PopRandom(List& list, Rand::RandClass& random = Rand::Unrepeatable())
{
    return Pop(list, random.RandomInt(0, static_cast<int>(std::size(list))));
}

/// Brings the list into a random order.
template<class List>
void Shuffle(List& list, Rand::RandClass& random = Rand::Unrepeatable())
{
    for (int count = static_cast<int>(std::size(list)); count > 1; --count)
        std::swap(list[random.RandomInt(count)], list[count - 1]);
}

/// Appends the value if the list does not have it yet, and tells whether it did.
template<class List>
bool AddUnique(List& list, const typename List::value_type& value)
{
    const bool isNew = std::ranges::find(list, value) == std::ranges::end(list);
    if (isNew)
        list.push_back(value);
    return isNew;
}
template<class List, std::ranges::input_range Values>
    requires(!std::convertible_to<const Values&, typename List::value_type>)
void AddUnique(List& list, const Values& values)
{
    for (const auto& value : values)
        AddUnique(list, value);
}
/// AddUnique(names, {"a", "b"}), which otherwise would be one std::string from one pointer to the other.
template<class List>
void AddUnique(List& list, std::initializer_list<typename List::value_type> values)
{
    for (const auto& value : values)
        AddUnique(list, value);
}

/// The index of the value, which is appended if the list does not have it yet.
template<class List>
int FindOrAdd(List& list, const typename List::value_type& value)
{
    const auto index = std::ranges::find(list, value) - list.begin();
    if (index == std::ssize(list))
        list.push_back(value);
    return static_cast<int>(index);
}

/// The index of the first match from the start index on, or -1.
template<class List, class Match>
int FindIndex(const List& list, int startIndex, Match match)
{
    for (int i = startIndex; i < static_cast<int>(std::size(list)); ++i)
        if (match(list[i]))
            return i;
    return -1;
}

/// Removes the first such element, if there is one. The last takes its place, so that the others need not move.
template<class List>
void RemoveReplaceLast(List& list, const typename List::value_type& value)
{
    const auto found = std::ranges::find(list, value);
    if (found == list.end())
        return;
    std::iter_swap(found, list.end() - 1);
    list.pop_back();
}

inline bool ContainsAny(std::string_view text, std::initializer_list<std::string_view> parts)
{
    return std::ranges::any_of(parts, [text](std::string_view part) { return text.find(part) != text.npos; });
}

/// Of texts like "key:value". A later value replaces an earlier one, and what follows a second separator is dropped. Throws
/// std::out_of_range for a text without any.
template<std::ranges::input_range Texts>
Map<std::string, std::string> ToMap(const Texts& texts, char separator)
{
    Map<std::string, std::string> map;
    for (const std::string_view text : texts) {
        const std::size_t keyEnd = text.find(separator);
        if (keyEnd == text.npos)
            throw std::out_of_range(fmt::format("\"{}\" has no '{}'.", text, separator));
        const std::string_view rest = text.substr(keyEnd + 1);
        map[text.substr(0, keyEnd)] = rest.substr(0, rest.find(separator));
    }
    return map;
}

/// The definitions by what their MapKey() gives, in the same order. A key that comes twice throws std::invalid_argument.
template<class Definition>
auto DefinitionMap(const std::vector<std::shared_ptr<Definition>>& definitions)
{
    Map<std::remove_cvref_t<decltype(definitions.front()->MapKey())>, std::shared_ptr<Definition>> map;
    for (const auto& definition : definitions)
        if (!map.insert({definition->MapKey(), definition}).second)
            throw std::invalid_argument(fmt::format("Two definitions have the key {}.", definition->MapKey()));
    return map;
}
