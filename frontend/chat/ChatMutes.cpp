/*
 * Keeps a map of muted players that is read from a card of the profile, and asks the server to
 * change that card. GetMutes builds the map anew when the card's stamp differs from the one it was
 * built from, and IsMuted looks there. AddMute and RemoveMutes first drop what would change
 * nothing, then go through Change. The map isn't touched by them, so a new mute counts once the
 * card has changed.
 */
#include "frontend/chat/ChatMutes.h"

#include "engine/Log.h"
#include "frontend/cards/Obtain.h"
#include "frontend/chat/ChatRooms.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "server/RequestHandle.h"
#include "ui/framework/lookup/UIHelper.h"

namespace
{

struct Mutes {
    Map<MetaID, std::string> names;
    std::int64_t stamp = -1; ///< of the card from which they are
};
Global<Mutes> mutes;
const ProfileResetRegistration forget([] { *mutes = {}; });

std::string ReadName(const std::string& sent)
{
    try {
        return MetaUTF8String::Decode(sent).text;
    } catch (const std::invalid_argument&) {
        Log::Warning("A muted player has no name that can be read.");
        return "";
    }
}

Task<Outcome> Change(CardMessage message)
{
    {
        // The scope ends before the chats are fetched, so the player doesn't wait for those.
        const UIHelper::ServerWaitScope wait(-1);
        const Reply reply = co_await Replied(SendRequest("ChatUpdateMutes", std::move(message)));
        if (reply.outcome != Outcome::Done) {
            if (reply.outcome == Outcome::Declined)
                TellThatDeclined();
            co_return reply.outcome;
        }
    }
    // ChatRoom::Take drops muted players' messages as an answer comes in, so the rooms need full
    // answers again.
    ChatRooms::Instance()->FetchAnew();
    co_return Outcome::Done;
}

} // namespace

const Map<MetaID, std::string>& GetMutes()
{
    const SharedCard card = ProfileManager::Instance()->FindCard("miscChatMute");
    if (!card || card->genericI == mutes->stamp)
        return mutes->names;
    *mutes = {.stamp = card->genericI};
    // Ids and names belong together by their places. With three ids and two names, the third
    // player is left out.
    for (std::size_t i = 0; i < std::min(card->genericStringA.size(), card->genericStringA2.size()); ++i)
        mutes->names[MetaID(card->genericStringA[i])] = ReadName(card->genericStringA2[i]);
    return mutes->names;
}

bool IsMuted(const MetaID& player)
{
    return player.Valid() && GetMutes().contains(player);
}

Task<Outcome> AddMute(MetaID player, std::string name)
{
    if (IsMuted(player))
        co_return Outcome::Done;
    co_return co_await Change(
        {.s = CardMessage::Texts{MetaUTF8String::Encode(name)}, .i = CardMessage::Numbers{1}, .u = CardMessage::Ids{player}});
}

Task<Outcome> RemoveMutes(std::vector<MetaID> players)
{
    std::erase_if(players, [](const MetaID& each) { return !IsMuted(each); });
    if (players.empty())
        co_return Outcome::Done;
    co_return co_await Change({.s = CardMessage::Texts(), .i = CardMessage::Numbers{0}, .u = std::move(players)});
}
