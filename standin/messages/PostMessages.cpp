// What waits in the players' post boxes, and what they do with it.
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"
#include "standin/players/ServerCartel.h"

namespace
{

// Both kinds carry the cartel's ID as their second text, which GetPost compares and Act hands to
// ServerCartel::Join.
bool OpensCartel(const MetaMessage& post)
{
    return post.msgType == MetaMessageType::MsgTypeCartelInvite || post.msgType == MetaMessageType::MsgTypeCartelJoinAccept;
}

/// Nobody is invited to where he already is.
std::vector<MetaMessage>& GetPost(ServerMessage& message)
{
    // This is the box itself, not a copy, and the erasing below may shift or destroy messages in
    // it. So a reference to a message must not be used after another call of GetPost, Find or
    // Remove.
    std::vector<MetaMessage>& messages = GetPostBox(message).messages;
    const std::string cartel = message.player.GetText("CartelUID");
    std::erase_if(messages, [&](const MetaMessage& each) { return OpensCartel(each) && each.Text(1) == cartel; });
    return messages;
}

// Refuses an unknown ID, and also an invitation that GetPost has just dropped.
MetaMessage& Find(ServerMessage& message, const MetaID& id)
{
    std::vector<MetaMessage>& messages = GetPost(message);
    const auto found = std::ranges::find(messages, id, &MetaMessage::internalID);
    if (found == messages.end())
        throw Declined("There is no such message");
    return *found;
}

void Remove(ServerMessage& message, const MetaID& id)
{
    std::erase_if(GetPost(message), [&](const MetaMessage& each) { return each.internalID == id; });
}

// A message without an end is never over. One that ends at this very second is.
bool IsOver(const ServerMessage& message, const MetaMessage& post)
{
    return post.expireDate && post.expireDate->Time() <= message.server.GetTime();
}

/// Done once, however long the message stays.
void Act(ServerMessage& message, MetaMessage& post)
{
    using enum MetaMessageType;
    const bool bringsCard = post.msgType == MsgTypeRequestedCard || post.msgType == MsgTypeAdvertCard;
    const bool opensCartel = OpensCartel(post);
    const bool bringsNothing = post.rewards.empty() && !bringsCard && !opensCartel;
    // Only a message that brings nothing can still be acted on when it is over.
    if (IsOver(message, post) && !bringsNothing)
        throw Declined("It is too late for that");
    if (post.claimDate && post.claimDate->Time() > message.server.GetTime())
        throw Declined("It is too early for that");
    // Comes before the rewards are taken out, so that they are still in the message if this
    // throws.
    if (opensCartel)
        ServerCartel::Join(message, post.Text(1), true);
    // Emptied as they are read, so that a message that stays has no rewards left for a second
    // action.
    std::vector<std::string> rewards = std::exchange(post.rewards, {});
    if (bringsCard)
        rewards.push_back(post.Card());
    CardRules rules(message);
    for (const std::string& reward : rewards)
        rules.Give(reward);
    post.openedDate = ServerTime(message.server.GetTime());
    // A requested or advertised card isn't among the stored rewards, so emptying them wouldn't
    // stop it from being given again: such a message has to go. The ID is copied because Remove
    // compares it while messages shift, the one it came from among them.
    if (!post.PersistAfterAction() || bringsCard)
        Remove(message, MetaID(post.internalID));
}

/// How many there are, though the game counts only those that aren't over, and a time that the next question repeats.
const MessageRegistration count("PostBoxNum2", [](ServerMessage& message) {
    PostSource::AskAll(message);
    const auto all = static_cast<std::int32_t>(GetPost(message).size());
    message.Reply({std::to_string(UnixTimeSeconds(message.server.GetTime()))}, {all});
});
const MessageRegistration fetch("PostBox2", [](ServerMessage& message) {
    PostSource::AskAll(message);
    message.AddRecord(MetaMessageResponseID::ResponseMessages, GetPost(message));
});
/// What was written to everybody is in each box.
const MessageRegistration fetchGlobal("GlobalPostBoxQ", [](ServerMessage& message) {
    message.AddRecord(MetaMessageResponseID::ResponseMessages, std::vector<MetaMessage>());
});

// Done in the order of the IDs. A refusal ends the loop, and those after it aren't tried.
const MessageRegistration act("ActionPost", [](ServerMessage& message) {
    for (const MetaID& id : message.u)
        Act(message, Find(message, id));
});
const MessageRegistration dismiss("DismissPost", [](ServerMessage& message) {
    for (const MetaID& id : message.u) {
        // Called for its refusal, as Remove does nothing about an unknown ID.
        Find(message, id);
        Remove(message, id);
    }
});
const MessageRegistration read("ReadPost", [](ServerMessage& message) {
    // Marks them as opened without acting on them, so their rewards stay.
    for (const MetaID& id : message.u)
        Find(message, id).openedDate = ServerTime(message.server.GetTime());
});

/// Title, text, button and link.
const MessageRegistration shout("ShoutEveryone", [](ServerMessage& message) {
    CheckPermit(message, CardRules(message).GetConsts(), MetaUserPermitIndex::Shout);
    MetaMessage post{.msgType = MetaMessageType::MsgTypeNewText};
    for (const std::string& text : message.s)
        post.strs.push_back(MetaUTF8String::Decode(text));
    for (const auto& [id, player] : message.server.GetPlayers().GetAll())
        SendPost(message, player.publicID, post);
});

/// To himself: title, text, and the card or the link, then what else the message has.
const MessageRegistration addPost("DebugAddPost", [](ServerMessage& message) {
    if (message.s.size() < 3)
        throw Declined("Title, text, and a card or a link are needed");
    const bool isCard = message.i.at(0) != 0;
    // Relies on the check above: empty with just three texts, but undefined with fewer.
    const std::span extras = std::span(message.s).subspan(3);
    MetaMessage post{.msgType = isCard ? MetaMessageType::MsgTypeNewCard : MetaMessageType::MsgTypeNewText,
                     .strs = {{message.s[0]}, {message.s[1]}, {message.s[2]}},
                     .flags = message.i.at(1) != 0 ? std::int32_t(MetaMessage::Flag::AutoActionMask) : 0};
    if (isCard) {
        // The third text is shown and is the first reward too: A, B, C, D gives the texts A, B, C
        // and the rewards C, D.
        post.rewards.assign(message.s.begin() + 2, message.s.end());
        post.flags |= std::int32_t(MetaMessage::InBoxGroup::Rewards);
    } else {
        // The button goes in before the link: title, text, link, Go, More becomes title, text, Go,
        // link, More. Without extras the button gets the default text.
        post.strs.insert(post.strs.begin() + 2, {extras.empty() ? "TX_GENERIC_OK" : extras.front()});
        for (const std::string& extra : extras.subspan(extras.empty() ? 0 : 1))
            post.strs.push_back({extra});
    }
    SendPost(message, message.player.publicID, std::move(post));
});

} // namespace
