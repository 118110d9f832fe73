// MessageLook.h: what the player reads of a message in his post box, whatever its kind.
#pragma once

#include <optional>
#include <string>

#include "cards/CardLayoutPackSetup.h"

struct MetaMessage;

struct MessageLook {
    std::string title;
    std::string body;
    std::string times; ///< when it came, and how long it's still there

    // Its buttons. Empty for none.
    std::string positive;
    std::string negative;
    bool isPositiveEnabled = true;
    std::string countdown; ///< how long he has to wait for the first of them

    std::string card;              ///< of which it shows a thumbnail, by its friendly id
    std::string sprite;            ///< in place of a card
    CardLayoutPackSetup packSetup; ///< how its cards are shown when they're collected

    bool HasSameTexts(const MessageLook& other) const
    {
        return title == other.title && body == other.body && times == other.times && positive == other.positive &&
               negative == other.negative && isPositiveEnabled == other.isPositiveEnabled && countdown == other.countdown;
    }

    /// As of now. Nothing for kinds that the post box doesn't show.
    static std::optional<MessageLook> Of(const MetaMessage& message);
};
