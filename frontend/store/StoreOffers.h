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

/// The types for cash or diamonds. Empty for all others.
const std::vector<std::string>& GetCurrencyOfferTypes(StoreType store);
