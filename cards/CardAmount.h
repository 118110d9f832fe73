// CardAmount.h: the friendly id of a card with how many of them: "commodityCash:100", as costs, rewards and criteria have it.
#pragma once

#include <optional>
#include <string_view>
#include <utility>

/// The two parts, whatever stands in them. Nothing for a text that has no colon, or several.
std::optional<std::pair<std::string_view, std::string_view>> SplitAmount(std::string_view text);
