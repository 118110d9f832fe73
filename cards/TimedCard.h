// TimedCard.h: a card that does something for a while, as lists of what is for sale have it: "miscCrown_581310:1:3600".
#pragma once

#include <chrono>
#include <optional>
#include <string_view>

struct TimedCard {
    std::string_view friendlyID; ///< a part of the text that was read
    std::chrono::seconds duration{};

    /// Nothing for a text that is no such thing, or ends at once.
    static std::optional<TimedCard> Read(std::string_view text);
};
