// FriendRequests.h: the player's friends, as the server knows them, and what he does with them.
//
// Replies replace the cashFriendData, before the request is complete.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/GlobalState.h"
#include "server/MetaID.h"
#include "server/MetaUTF8String.h"
#include "server/RequestHandle.h"
#include "server/ServerTime.h"

/// A friend, or who is to become one.
struct MetaCashFriend {
    REFLECTED(MetaCashFriend)

    KEY("GConnected") bool gConnected = false; ///< one of them has asked the other in the game
    KEY("LConnected") bool lConnected = false; ///< one of them has come by the other's link
    KEY("InternalID") MetaID internalID;
    KEY("ProfileID") MetaID profileID; ///< by which analytics know him
    KEY("Name") MetaUTF8String name;
    KEY("CartelUID") MetaID cartelUID;
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("Icon") std::int32_t icon = 0; ///< his cartel's
    KEY("Trophies") std::int64_t trophies = 0;
    KEY("Invited") bool invited = false; ///< the player has asked him,
    KEY("InvitedTime") std::optional<ServerTime> invitedTime;
    KEY("Requested") bool requested = false; ///< or he the player
    KEY("RequestedTime") std::optional<ServerTime> requestedTime;
    KEY("SendTime") std::optional<ServerTime> sendTime; ///< of the player's last gift to him
    KEY("Counter") std::int64_t counter = 0;            ///< below 1 there are no gifts between them
    KEY("Commodity") std::int64_t commodity = 0;        ///< gifts from him that wait for the player
    KEY("League") std::int64_t league = 0;
    KEY("Level") std::int64_t level = 0;
    KEY("XP") std::int64_t xp = 0; ///< of all his levels
};

struct MetaCashFriends {
    REFLECTED(MetaCashFriends)

    KEY("Installs") std::int32_t installs = 0;              ///< players who have come by his link, and stayed
    KEY("SendCount") std::int32_t sendCount = 0;            ///< his gifts
    KEY("SendPeriod") std::optional<ServerTime> sendPeriod; ///< on the day of that time
    KEY("CashFriends") std::vector<MetaCashFriend> cashFriends;
};

/// Somebody whom the player could ask.
struct MetaFriendCandidate {
    REFLECTED(MetaFriendCandidate)

    KEY("ProfileID") MetaID profileID;
    KEY("Name") MetaUTF8String name;
    KEY("LastLogin") std::optional<ServerTime> lastLogin;
    KEY("CartelUID") MetaID cartelUID;
    KEY("CartelName") MetaUTF8String cartelName;
    KEY("Icon") std::int32_t icon = 0;
    KEY("League") std::int64_t league = 0;
    KEY("Level") std::int64_t level = 0;
    KEY("XP") std::int64_t xp = 0;
};

/// What the server last told. Null while it hasn't. It never changes: another one takes its place.
inline Global<std::shared_ptr<const MetaCashFriends>> cashFriendData;

std::shared_ptr<RequestHandle> RequestCFInfo();
// Each of these is about one player, and brings the new list with it.
std::shared_ptr<RequestHandle> RequestCFRequest(const MetaID& player); ///< asks him to be a friend
std::shared_ptr<RequestHandle> RequestCFAccept(const MetaID& player);
std::shared_ptr<RequestHandle> RequestCFRemove(const MetaID& player); ///< also takes back what was asked
std::shared_ptr<RequestHandle> RequestCFAction(const MetaID& player); ///< takes his gifts, and sends him one
/// Takes the gifts of all friends, and sends each one.
std::shared_ptr<RequestHandle> RequestCFActionAll();

/// The code by which the player's link is his.
std::shared_ptr<RequestHandleOf<std::string>> RequestCFCreateLink();
/// The player has come by the link with that code.
std::shared_ptr<RequestHandle> RequestCFStoreLink(std::string link);
/// He has come far enough, so that it counts.
std::shared_ptr<RequestHandle> RequestCFUseLink();
/// For tests: the player has no friends any more.
std::shared_ptr<RequestHandle> RequestDebugCFReset();

RecordRequest<std::vector<MetaFriendCandidate>> RequestFindFriendCandidates(std::int32_t count);
