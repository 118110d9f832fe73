// ShopContent.h: what the shop sells that comes and goes by itself.
#pragma once

#include "frontend/store/offers/OfferItemData.h"

/// Offers that the server has made to this player, and that he can buy now.
std::vector<OfferItemData> GetShopOffers();
/// Packs that have their turn now, and whose content is on the device.
std::vector<CardEventManager::EventDetails> GetShopPacks();
