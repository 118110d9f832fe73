// CardAmount.h: the friendly id of a card with how many of them: "commodityCash:100", as costs, rewards and criteria have it.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

template<class Key, class Value>
class Map;

/// The two parts, whatever stands in them. Nothing for a text that has no colon, or several.
std::optional<std::pair<std::string_view, std::string_view>> SplitAmount(std::string_view text);

struct CardAmount {
    std::string_view friendlyID; ///< a part of the text that was read
    std::int64_t count = 0;

    /// Nothing for a text that is no such thing.
    static std::optional<CardAmount> Read(std::string_view text);
    /// The first of a list, which is what something costs. Nothing if that is none, or the list is empty.
    static std::optional<CardAmount> ReadFirst(const std::vector<std::string>& texts);
    std::string ToText() const;
};

/// "buffDamage:1.5", as weapons and squad members name what strengthens them.
struct CardEffect {
    std::string_view id; ///< a part of the text that was read
    float value = 0;

    static std::optional<CardEffect> Read(std::string_view text);
};

/// Of "key:value" texts; the last of several with the same key counts. Other texts are left out.
Map<std::string, std::string> StringPairsToMap(const std::vector<std::string>& pairs);

/// The value of a player's card with that friendly id. Nothing if he has none.
using FindCardValue = std::function<std::optional<std::int64_t>(const std::string& friendlyID)>;
/// That of the player of this game.
std::optional<std::int64_t> FindOwnCardValue(const std::string& friendlyID);
