// StoreOffers.h: what the server sells now, by the types of offers that its constants list for each page of the shop.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Task.h"
#include "player/MetaOffers.h"
#include "ui/shell/ShopServices.h"

/// One for each type, in their order; nothing where there is none, and for the types "Dynamic" and "Gacha", which others sell. Offers are
/// kept for an hour. The others come by one request, for which the caller lets the player wait.
Task<std::vector<std::optional<MetaOffer>>> GetStoreOffers(std::vector<std::string> types);
/// It's over, or sold: the next one comes from the server.
void ForgetStoreOffer(const std::string& type);
/// Whether the server has told of that type lately, if only that there is none. Otherwise the request has failed, and it can be asked
/// again.
bool IsStoreOfferKnown(const std::string& type);

/// It also brings the player's cartel something. The shop has a page of its own for these.
bool IsGift(const MetaOffer& offer);
/// What "prd:TX_OFFER_Extra|50" in its meta text says of it, in the player's language. Empty for nothing.
std::string GetPromotionText(const MetaOffer& offer);

/// Those of any part of the shop. Empty for those that the server doesn't fill. Gifts are among the offers of cash and diamonds.
std::vector<std::string> GetOfferTypes(StoreType store);
/// The types for cash or diamonds. Empty for all others.
const std::vector<std::string>& GetCurrencyOfferTypes(StoreType store);
