// CardMessage.h: what requests to the game server say, and what the lines of its replies are.
#pragma once

#include <optional>
#include <vector>

#include "server/MetaID.h"
#include "server/Reply.h"

/// The arguments of a request. What each position means is up to the type of the message. A member that isn't set differs from an
/// empty one.
struct CardMessage {
    REFLECTED(CardMessage)

    using Texts = std::vector<std::string>;
    using Numbers = std::vector<std::int32_t>;
    using Ids = std::vector<MetaID>;

    std::optional<Texts> s = {};
    std::optional<Numbers> i = {};
    std::optional<Ids> u = {};
};

/// What stands in every request beside its arguments.
struct CardMessageHeader {
    REFLECTED(CardMessageHeader)

    std::int32_t n = 0; ///< the number of the request: see ServerDataManager
    std::string p;      ///< the sender: a session, or else a profile, or else "NewUser"
    std::string k;      ///< the number of the sender's boot
    std::int32_t r = 0; ///< how often the request was sent before
    std::int64_t t = 0; ///< by the server's clock, in tenths of a second since 1970
};

/// As JSON. The arguments come first, or not at all if none is set.
std::string WriteRequest(const CardMessage& message, const CardMessageHeader& header);

/// The kind of a line, its member "CID". Most lines have their record in the member "D", as a text that holds JSON.
enum class MetaMessageResponseID : std::int32_t {
    ResponseFinished = 0,
    ResponseCashFriend = 1,
    ResponsePvP = 2,
    ResponseNewHotTweaks = 3,
    ResponseError = 4,
    ResponseProfile = 5,
    ResponseGeneric = 6, ///< for the request itself
    ResponseCard = 7,
    ResponseRemoveCard = 8,
    ResponseMessages = 9,
    ResponseCartelOverview = 10,
    ResponseCartel = 11,
    ResponseCartelMembers = 12,
    ResponseCards = 13,
    ResponseChatMessage = 14,
    ResponseCartelCards = 15,
    ResponseRBFound = 16,
    ResponseChest = 17,
    ResponseIDidIt = 18,
    ResponseOpen = 19, ///< says which request it answers
    ResponseTimeSync = 20,
    ResponseVeryRawRewards = 21,
    ResponseRawRewards = 22,
    ResponseBattleLog = 23,
    ResponseMetaMissionStats = 24,
    ResponseCommand = 25,
};

/// The record in such a line's member "D". Throws JsonError if there is none.
template<class T>
T ReadRecord(const JsonValue& line)
{
    auto record = T();
    ReadRecord(line, *reflect::TypeOf<T>(), &record);
    return record;
}
void ReadRecord(const JsonValue& line, const reflect::Type& type, void* record);

/// A line of the kind ResponseGeneric.
struct CardMessageResponseGeneric {
    REFLECTED(CardMessageResponseGeneric)

    KEY("S") std::vector<std::string> s;
    KEY("I") std::vector<std::int32_t> i;
};

/// Of the kind ResponseVeryRawRewards: what a reply rewards the player with.
struct MetaVeryRawRewards {
    REFLECTED(MetaVeryRawRewards)

    KEY("FriendlyIDs") std::vector<std::string> friendlyIDs;
    KEY("FriendlyIDs2") RewardTable friendlyIDs2;
};
