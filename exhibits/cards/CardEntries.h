// CardEntries.h: what the player has, and what is for sale, in the words of the exhibit of cards.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "player/CardStore.h"

class RequestHandle;

struct CardEntry {
    std::string name;
    std::string details;                                          ///< rarity and level
    std::string action;                                           ///< what a touch does, with its price; empty for nothing
    std::string card = {};                                        ///< of a purchase: its friendly id
    std::string cost = {};                                        ///< of a purchase, or an upgrade: "commodityCash:100"
    std::function<std::shared_ptr<RequestHandle>()> request = {}; ///< may return null, if there is nothing to wait for
};

/// One of the player's.
CardEntry DescribeCard(const SharedCard& card);
std::vector<CardEntry> ListOwnCards();
std::vector<CardEntry> ListPurchases();
