// Post.h: how one player's message brings another something into his post box:
//
//     SendPost(message, id, {.msgType = MetaMessageType::MsgTypeNewText, .strs = {{"TX_Title"}, {"TX_Text"}}});
//
// What new players find there is in the file server/Post.json of the content.
#pragma once

#include "player/PostRequests.h"

struct ServerMessage;

/// What waits for a player. It is kept by his public id.
struct PostBox {
    REFLECTED(PostBox)

    std::vector<MetaMessage> messages; ///< the oldest first
    bool hasBegun = false;             ///< with what new players find
};

/// A message as people write it.
struct WrittenPost {
    REFLECTED(WrittenPost)

    MetaMessageType type = MetaMessageType::MsgTypeNewText;
    MetaMessage::InBoxGroup group = MetaMessage::InBoxGroup::Default;
    ServerTime posted;
    bool isRead = false; ///< as if it had come before his time
    std::optional<ServerTime> expires;
    std::optional<ServerTime> claimable;
    std::vector<std::string> texts; ///< MetaMessage::strs
    std::vector<std::string> rewards;
    std::string criteria;

    MetaMessage Make() const;
};

/// Of the sender.
PostBox& GetPostBox(ServerMessage& message);
/// The player is named as others know him. An id and the time are added. Throws a ServerRefusal if there is no such player.
void SendPost(ServerMessage& message, const std::string& player, MetaMessage post);

/// Lets a feature write to a player when he looks for post, and not before, as a static variable in any file of the stand-in. It is called
/// each time, and uses SendPost.
class PostSource
{
public:
    using Write = void (*)(ServerMessage& message);
    explicit PostSource(Write write);
    static void AskAll(ServerMessage& message);
};
