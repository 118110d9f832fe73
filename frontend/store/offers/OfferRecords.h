// OfferRecords.h: what the device remembers of a player's offers, in a file for each player.
#pragma once

#include "engine/Map.h"
#include "frontend/store/offers/OfferRules.h"

/// Types of offers are the same in capitals and small letters.
struct OfferRecords {
    REFLECTED(OfferRecords)

    std::int32_t version = 0; ///< see MetaConsts::dynamicOfferCacheVersion
    DateTime lastOfferTime;
    DateTime lastGachaTime;
    std::vector<KeptOffer> offers;       ///< one of each type, the oldest first
    std::vector<KeptOffer> packs;        ///< by their ids: only how often they come
    Map<std::string, std::string> shown; ///< by type in small letters: what the server doesn't offer the next time

    /// Of the player who is logged in. None if there is no such file, or if it can't be read.
    static OfferRecords Load();
    void Save() const;

    /// Null if there is none.
    static KeptOffer* Find(std::vector<KeptOffer>& offers, std::string_view type);
    KeptOffer* FindOffer(std::string_view type) { return Find(offers, type); }
};
