/*
 * Keeps a post box for each player among the message's records and fills it from two sides. The
 * content's Post.json goes in once, the first time a box is touched, and SendPost adds whatever
 * features or other players send. Features that write when a player looks for post register a
 * function through PostSource, and AskAll runs them in the order in which they registered.
 */
#include "standin/Post.h"

#include "standin/DataTimes.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"

namespace
{

PostBox& GetBox(ServerMessage& message, const std::string& player)
{
    auto& box = message.records.Get<PostBox>(player);
    const std::filesystem::path file = message.server.GetContent() / "server/Post.json";
    // The flag is set before the file is looked for, so a box that was first touched without a
    // Post.json doesn't get its messages later.
    if (std::exchange(box.hasBegun, true) || !std::filesystem::exists(file))
        return box;
    std::vector<MetaMessage> first;
    for (const WrittenPost& written : ReadWithTimes<std::vector<WrittenPost>>(file, message.server.GetTime()))
        first.push_back(written.Make());
    // They go in front of what is already there, which keeps the oldest first.
    box.messages.insert(box.messages.begin(), first.begin(), first.end());
    return box;
}

/// The oldest that brings nothing, so that nobody loses a present because others write to him.
std::vector<MetaMessage>::iterator FindLeastMissed(std::vector<MetaMessage>& messages)
{
    using enum MetaMessageType;
    const auto found = std::ranges::find_if(messages, [](const MetaMessage& each) {
        return each.rewards.empty() && each.msgType != MsgTypeRequestedCard && each.msgType != MsgTypeAdvertCard;
    });
    // If every message brings something, the oldest goes. The list mustn't be empty, as the caller
    // erases what this returns.
    return found == messages.end() ? messages.begin() : found;
}

/// Another one like it would tell nothing new while that waits, and who repeats it could fill somebody's box.
bool SaysTheSame(const MetaMessage& waiting, const MetaMessage& post)
{
    constexpr std::size_t cartel = 1;
    // A friend signal is the same by its type alone, an invitation only if it also names the same
    // cartel. Other types may repeat.
    return waiting.msgType == post.msgType &&
           (post.msgType == MetaMessageType::MsgTypeCashFriendSignal ||
            (post.msgType == MetaMessageType::MsgTypeCartelInvite && waiting.Text(cartel) == post.Text(cartel)));
}

std::vector<PostSource::Write>& GetSources()
{
    // Sources are static variables in several files, whose order of construction isn't fixed. A
    // static inside the function exists as soon as the first of them needs it.
    static std::vector<PostSource::Write> sources;
    return sources;
}

} // namespace

PostSource::PostSource(Write write)
{
    GetSources().push_back(write);
}

void PostSource::AskAll(ServerMessage& message)
{
    for (const Write write : GetSources())
        write(message);
}

MetaMessage WrittenPost::Make() const
{
    // Each call makes a new id, so two players never share one for the same written message. A
    // read one counts as opened a minute after it was posted: 12:00 gives 12:01.
    MetaMessage message{.internalID = MetaID(MakeServerId()),
                        .timeStamp = posted,
                        .openedDate = isRead ? ServerTime(posted.Time() + std::chrono::minutes(1)) : ServerTime(),
                        .expireDate = expires,
                        .claimDate = claimable,
                        .msgType = type,
                        .rewards = rewards,
                        .flags = static_cast<std::int32_t>(group)};
    for (const std::string& text : texts)
        message.strs.push_back({text});
    if (!criteria.empty())
        message.criteria = MetaUTF8String{criteria};
    return message;
}

PostBox& GetPostBox(ServerMessage& message)
{
    return GetBox(message, message.player.publicID);
}

void SendPost(ServerMessage& message, const std::string& player, MetaMessage post)
{
    constexpr std::size_t capacity = 200; // Who never empties his box loses some.

    // This must come before GetBox, which would make a record for whatever id it is given.
    message.CheckPlayer(player);
    std::vector<MetaMessage>& messages = GetBox(message, player).messages;
    if (std::ranges::any_of(messages, [&](const MetaMessage& waiting) { return SaysTheSame(waiting, post); }))
        return;
    // Both replace what the caller may have set.
    post.internalID = MetaID(MakeServerId());
    post.timeStamp = ServerTime(message.server.GetTime());
    messages.push_back(std::move(post));
    // The new message is already among the 201 here, so it goes itself if it is the only one that
    // brings nothing.
    if (messages.size() > capacity)
        messages.erase(FindLeastMissed(messages));
}

#include "standin/Post.described.h"
