// MetaOffers.h: what the server offers the player, and how likely he is to get something.
#pragma once

#include <optional>
#include <vector>

#include "server/ServerTime.h"

struct MetaOffer {
    REFLECTED(MetaOffer)

    KEY("ID") std::string iD;     ///< the server's own
    KEY("Cost") std::string cost; ///< "commodityHard:50"
    KEY("Meta") std::string meta; ///< how to show it: keys and values, with commas between them
    KEY("Rewards") std::vector<std::string> rewards;
    KEY("EndTime") std::optional<ServerTime> endTime;
};

/// Some of the cards that one can get, with the chance to get one of them.
struct MetaLootProbs {
    REFLECTED(MetaLootProbs)

    KEY("Prob") float prob = 0; ///< up to 1; below 0 if the chance isn't to be shown
    KEY("Rewards") std::vector<std::string> rewards;
};

struct MetaLootBoxProbs {
    REFLECTED(MetaLootBoxProbs)

    KEY("Probs") std::vector<MetaLootProbs> probs;
};
