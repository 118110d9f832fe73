// ShopContent.h: what the shop sells that comes and goes by itself.
#pragma once

#include "frontend/store/offers/OfferItemData.h"

struct PurchaseItem;

/// Offers that the server has made to this player, and that he can buy now.
std::vector<OfferItemData> GetShopOffers();
/// Packs that have their turn now, and whose content is on the device.
std::vector<CardEventManager::EventDetails> GetShopPacks();
/// What the next purchase of a pack buys: the guaranteed one as soon as the player has bought enough others, and it tells how many are left
/// until then. Null if it's not for sale.
const PurchaseItem* ChoosePackPurchase(const std::string& usualID, const std::string& guaranteedID,
                                       std::int64_t* untilGuaranteed = nullptr);
/// Whether the player has enough of all cards that it can bring, and it brings nothing else. Then the server sells him none. False for
/// null.
bool HasAllCardsOf(const PurchaseItem* purchase);
