// AdvertOrPrice.h: something that players get for an advert, or for its price in a game that has none.
#pragma once

#include "frontend/store/AdManager.h"

/// As AdManager::Play.
Task<std::optional<RewardTable>> ClaimForAdvertOrPrice(AdManager::Zone zone, Ref<UIElement> focus);
