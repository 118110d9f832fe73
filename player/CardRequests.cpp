/*
 * Turns what the player does with cards and offers into messages for the server. A message is a
 * type name with lists by kind: texts in .s, numbers in .i and instance ids in .u. SendRequest
 * gives back a plain handle, while SendRecordRequest, for offers and loot probabilities, gives one
 * typed by the record it is to bring. The lists carry no names, so a value's position tells its
 * meaning, and the order here has to be the one the server reads. No argument is checked here.
 */
#include "player/CardRequests.h"

using Texts = CardMessage::Texts;
using Numbers = CardMessage::Numbers;
using Ids = CardMessage::Ids;
using Listener = RequestHandle::Listener;

namespace
{

// Puts one value ahead of a list, so that a message can tell the main one by its position: Join(a,
// {b, c}) gives {a, b, c}. With an empty list the result is {a}.
template<class T>
std::vector<T> Join(T first, const std::vector<T>& others)
{
    std::vector<T> all{std::move(first)};
    all.insert(all.end(), others.begin(), others.end());
    return all;
}

} // namespace

std::shared_ptr<RequestHandle> RequestConsume(const MetaID& internalID, std::int32_t value, Listener listener)
{
    return SendRequest("Consume", {.i = Numbers{value}, .u = Ids{internalID}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestConsumeToken(Ids internalIDs, Listener listener)
{
    return SendRequest("ConsumeToken", {.u = std::move(internalIDs)}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestSellCards(Ids internalIDs, Listener listener)
{
    return SendRequest("SellCards", {.u = std::move(internalIDs)}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestSellTree(std::int32_t treeIndex, Listener listener)
{
    return SendRequest("SellTree", {.i = Numbers{treeIndex}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestCollectRewards(Ids internalIDs, Listener listener)
{
    return SendRequest("CollectRewards", {.u = std::move(internalIDs)}, std::move(listener));
}

// The owner's id goes first, and after it what it is to hold. With an empty list the owner's id is
// sent alone.
std::shared_ptr<RequestHandle> RequestAttachIIDs(const MetaID& internalID, const Ids& internalIDs, Listener listener)
{
    return SendRequest("AssignIIDs", {.u = Join(internalID, internalIDs)}, std::move(listener));
}

// The bool travels as a number ahead of the levels: 3 levels at once are {1, 3}, and with a wait
// {0, 3}.
std::shared_ptr<RequestHandle> RequestLevelUp(const MetaID& internalID, std::int32_t numLevels, bool immediate, Listener listener)
{
    return SendRequest("LevelUp", {.s = Texts(), .i = Numbers{immediate, numLevels}, .u = Ids{internalID}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestStartLevelUp(std::string friendlyID, bool immediate, Listener listener)
{
    return SendRequest("StartLevelUp", {.s = Texts{std::move(friendlyID)}, .i = Numbers{immediate}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestFinishLevelUp(const MetaID& internalID, Listener listener)
{
    return SendRequest("FinishLevelUp", {.u = Ids{internalID}}, std::move(listener));
}

// The card to be upgraded must come first: the ids after it are those used up, and nothing else in
// the message tells them apart.
std::shared_ptr<RequestHandle> RequestLevelUpSpecific(const MetaID& internalID, const Ids& consumeIDs, bool immediate, Listener listener)
{
    return SendRequest("LevelUpSpecific", {.s = Texts(), .i = Numbers{immediate}, .u = Join(internalID, consumeIDs)}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPurchaseItem(std::string itemID, Listener listener)
{
    return SendRequest("PurchaseItem", {.s = Texts{std::move(itemID)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPurchaseItemMultiple(std::string itemID, std::int32_t times, Listener listener)
{
    return SendRequest("PurchaseItemMultiple", {.s = Texts{std::move(itemID)}, .i = Numbers{times}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestPurchaseEnergy(std::string friendlyID, std::int32_t amount, Listener listener)
{
    return SendRequest("PurchaseEnergy", {.s = Texts{std::move(friendlyID)}, .i = Numbers{amount}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestTargetBoost(Listener listener)
{
    return SendRequest("PurchaseTB", {}, std::move(listener));
}

// The enumerator's number is what is sent, 0 for PvP and 1 for Arena, so these numbers can't be
// changed on this side alone.
std::shared_ptr<RequestHandle> RequestBuyStreak(MetaStreakType streakType, Listener listener)
{
    return SendRequest("BuyStreak", {.i = Numbers{std::int32_t(streakType)}}, std::move(listener));
}

// The wanted type is the first text and the offers to leave out follow it: type "a" without "x"
// and "y" is sent as {"a", "x", "y"}.
RecordRequest<MetaOffer> RequestOffer(std::string type, const Texts& ignoreOffers, Listener listener)
{
    return SendRecordRequest<MetaOffer>("Offer", {.s = Join(std::move(type), ignoreOffers)}, std::move(listener));
}

RecordRequest<std::vector<MetaOffer>> RequestOffers(Texts types, Listener listener)
{
    return SendRecordRequest<std::vector<MetaOffer>>("Offers", {.s = std::move(types)}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestOfferClick(std::string offerID, Listener listener)
{
    return SendRequest("OfferClick", {.s = Texts{std::move(offerID)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestOfferBuy(std::string offerID, Listener listener)
{
    return SendRequest("OfferBuy", {.s = Texts{std::move(offerID)}}, std::move(listener));
}

RecordRequest<MetaLootBoxProbs> RequestLootProb(std::string gachaName, Listener listener)
{
    return SendRecordRequest<MetaLootBoxProbs>("LootProbQ", {.s = Texts{std::move(gachaName)}}, std::move(listener));
}

std::shared_ptr<RequestHandle> RequestAdvertReward(std::string advert, bool withHard, Listener listener)
{
    return SendRequest("Advert", {.s = Texts{std::move(advert)}, .i = Numbers{withHard}}, std::move(listener));
}

// The index goes out as it is, also -1, which names no drop.
std::shared_ptr<RequestHandle> RequestUpdateLootDrop(std::int32_t index, Listener listener)
{
    return SendRequest("UpdateLootDrop", {.i = Numbers{index}}, std::move(listener));
}
