// CardDialogs.h: the dialogs that tell players what they get. Each ends when the player has closed it. While nobody sets one, what would
// follow it follows at once.
#pragma once

#include <string>
#include <vector>

#include "cards/CardLayoutPackSetup.h"
#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Task.h"

struct CardRewards {
    std::vector<std::string> friendlyIDs; ///< "commodityCash:100"
    CardLayoutPackSetup pack;
    std::string bragText;   ///< the key of the text with which the player can tell his cartel of a card
    std::string advertZone; ///< adverts of this kind bring more; empty for none
};

struct CardDialogs {
    static inline Global<Callback<Task<>(CardRewards rewards)>> showRewards;
    /// The player takes the levels that his experience pays for.
    static inline Global<Callback<Task<>()>> showLevelUp;
};
