// CardRequests.h: what players do with their cards, and what they buy. The server does it, and tells what has changed before the request is
// complete.
#pragma once

#include "player/MetaOffers.h"
#include "server/RequestHandle.h"

enum class MetaStreakType : std::int32_t { PvP = 0, Arena = 1 };

/// Uses up so many units of the card.
std::shared_ptr<RequestHandle> RequestConsume(const MetaID& internalID, std::int32_t value, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestConsumeToken(CardMessage::Ids internalIDs, RequestHandle::Listener listener = {});
/// Also opens chests.
std::shared_ptr<RequestHandle> RequestSellCards(CardMessage::Ids internalIDs, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestSellTree(std::int32_t treeIndex, RequestHandle::Listener listener = {});
/// Those that stand in the cards.
std::shared_ptr<RequestHandle> RequestCollectRewards(CardMessage::Ids internalIDs, RequestHandle::Listener listener = {});
/// From then on these belong to the card, and no others: its parts, skins and perks, or the members of a squad.
std::shared_ptr<RequestHandle> RequestAttachIIDs(const MetaID& internalID, const CardMessage::Ids& internalIDs,
                                                 RequestHandle::Listener listener = {});

/// An upgrade takes its time, unless it is to be immediate.
std::shared_ptr<RequestHandle> RequestLevelUp(const MetaID& internalID, std::int32_t numLevels, bool immediate,
                                              RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestStartLevelUp(std::string friendlyID, bool immediate, RequestHandle::Listener listener = {});
/// When its time is over, or earlier, for a price.
std::shared_ptr<RequestHandle> RequestFinishLevelUp(const MetaID& internalID, RequestHandle::Listener listener = {});
/// The other cards are used up for it.
std::shared_ptr<RequestHandle> RequestLevelUpSpecific(const MetaID& internalID, const CardMessage::Ids& consumeIDs, bool immediate,
                                                      RequestHandle::Listener listener = {});

std::shared_ptr<RequestHandle> RequestPurchaseItem(std::string itemID, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestPurchaseItemMultiple(std::string itemID, std::int32_t times, RequestHandle::Listener listener = {});
/// The friendly id is that of the kind of energy.
std::shared_ptr<RequestHandle> RequestPurchaseEnergy(std::string friendlyID, std::int32_t amount, RequestHandle::Listener listener = {});
/// More points in an event that counts them.
std::shared_ptr<RequestHandle> RequestTargetBoost(RequestHandle::Listener listener = {});
/// Gives the player back the streak of victories that he has lost.
std::shared_ptr<RequestHandle> RequestBuyStreak(MetaStreakType streakType, RequestHandle::Listener listener = {});

/// One offer of that type, but none of those.
RecordRequest<MetaOffer> RequestOffer(std::string type, const CardMessage::Texts& ignoreOffers, RequestHandle::Listener listener = {});
/// One for each type, in the same order.
RecordRequest<std::vector<MetaOffer>> RequestOffers(CardMessage::Texts types, RequestHandle::Listener listener = {});
/// Tells the server that the player has looked at it.
std::shared_ptr<RequestHandle> RequestOfferClick(std::string offerID, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> RequestOfferBuy(std::string offerID, RequestHandle::Listener listener = {});
RecordRequest<MetaLootBoxProbs> RequestLootProb(std::string gachaName, RequestHandle::Listener listener = {});

/// For an advert that the player has watched to its end, in hard currency or not.
std::shared_ptr<RequestHandle> RequestAdvertReward(std::string advert, bool withHard, RequestHandle::Listener listener = {});
/// Opens that supply drop; -1 only brings all of them up to date.
std::shared_ptr<RequestHandle> RequestUpdateLootDrop(std::int32_t index, RequestHandle::Listener listener = {});
