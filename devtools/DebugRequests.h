// DebugRequests.h: asks the game server for what helps developers to test: cards, and copies of the player to come back to.
#pragma once

#include "server/RequestHandle.h"
#include "server/ServerTime.h"

/// Something that the server does for a test.
enum class MetaDebugFunction : std::int32_t {
    LootDrop = 0,
    ZapObjectives = 2,
    TryDiscoverRB = 3,
    ZapRaidBoss = 4,
    LimitedPlayTweak = 5,
    SpamChatRoom = 6
};

/// A copy of a player, as he was when somebody kept it.
struct ProfileClone {
    REFLECTED(ProfileClone)

    MetaID id;
    std::string name;
    std::int32_t scope = 0; ///< which copies belong together
    ServerTime time;        ///< when it was kept
};

// ---- What the player has

/// Such as "commodityCash:100". What it brings can then be told from the cards that he has now: see CardStore::SnapshotCards.
std::shared_ptr<RequestHandle> DebugRequestAddReward(CardMessage::Texts rewardStrings, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> DebugRequestDeleteCard(const MetaID& internalID, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> DebugRequestRemoveAllCards(RequestHandle::Listener listener = {});
/// From now on no account of the platform's game services belongs to him.
std::shared_ptr<RequestHandle> DebugRequestResetGameCentre(RequestHandle::Listener listener = {});

// ---- Copies of players

/// Empty if the server tells no list.
RecordRequest<std::vector<ProfileClone>> DebugRequestGetProfileCloneList(RequestHandle::Listener listener = {});
/// Keeps the player as he is now.
std::shared_ptr<RequestHandle> DebugRequestStoreProfileCloneData(std::int32_t scope, std::string name,
                                                                 RequestHandle::Listener listener = {});
/// The player gets all that the copy has. With a name he also gets that. useRBData is 1 if the bosses that a cartel fights count, too.
std::shared_ptr<RequestHandle> DebugRequestApplyProfileCloneData(std::string optionalName, std::int32_t scope, const MetaID& id,
                                                                 std::int32_t useRBData, RequestHandle::Listener listener = {});
/// A new player gets all that the copy has, as whom this device goes on. What it takes to log in as the present one is put aside.
std::shared_ptr<RequestHandle> DebugRequestApplyNewProfileCloneData(std::string optionalName, std::int32_t scope, const MetaID& id,
                                                                    std::int32_t useRBData, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> DebugRequestDeleteProfileCloneData(std::int32_t scope, const MetaID& id,
                                                                  RequestHandle::Listener listener = {});

// ---- What others send him, and what the server does by itself

/// A message in his inbox. With a card it also brings one.
std::shared_ptr<RequestHandle> DebugRequestAddPost(bool card, std::string title, std::string body, std::string urlOrFriendly,
                                                   const CardMessage::Texts& extras, bool autoAction,
                                                   RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> DebugRequestTestFunction(std::string ip, RequestHandle::Listener listener = {});
std::shared_ptr<RequestHandle> DebugRequestTestFunction2(std::string ip, RequestHandle::Listener listener = {});
/// What the arguments mean is up to the function.
std::shared_ptr<RequestHandle> DebugRequestTestFunctionUber(MetaDebugFunction debugFunction, std::optional<CardMessage::Texts> strs = {},
                                                            const CardMessage::Numbers& ints = {},
                                                            std::optional<CardMessage::Ids> metaIDs = {},
                                                            RequestHandle::Listener listener = {});
/// So many people say one of the messages each, there and in the player's cartel.
std::shared_ptr<RequestHandle> DebugRequestSpamChatRoom(const MetaID& globalChatRoom, const CardMessage::Texts& messages,
                                                        std::int32_t numGlobalChatMessages, std::int32_t numCartelChatMessages,
                                                        RequestHandle::Listener listener = {});

// ---- What the game knows

/// What the names in expressions stand for now, a line each: "lvl : 12". Empty before the login.
std::vector<std::string> DebugResolvedExpressionMap();
