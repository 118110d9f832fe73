// Leaderboards: who has gained the most of a commodity.
#include "standin/BoardPlaces.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/messages/EventMessages.h"
#include "standin/players/PlayerLook.h"

namespace
{

// Serves pages of rankings and posts a crown to whoever heads one. A page request finds its board,
// has RankAll put the places in order, and cuts two slices from that one list: the top, and the
// neighbourhood of the sender. The prize source ranks a season in the same way, but looks just at
// the first place. It remembers per player and prize which season end has been dealt with, so one
// season isn't handled twice.
constexpr std::int32_t maxPlaces = 1000; ///< that one reply has

JsonValue Write(const ServerMessage& message, const CardRules& rules, const BoardPlace& place)
{
    JsonValue::Members slot{{"ProfileID", place.id}, {"Value", place.gain.count}};
    ServerTime(place.gain.last).ToJson(slot["TimeStamp"]);
    if (place.player) {
        slot["Name"] = place.player->GetText("Name");
        PlayerLook(*place.player, rules.GetCatalogue()).Write(slot);
    }
    // A player's cartel is looked up by the id in his profile, and may be missing. A place without
    // a player brings its cartel along.
    const auto cartel = place.player ? ServerCartel::Find(message, place.player->GetText("CartelUID")) : place.cartel;
    if (cartel) {
        slot["CartelID"] = cartel->id;
        slot["CartelName"] = MetaUTF8String::Encode(cartel->name);
        slot["CartelIcon"] = cartel->icon;
        slot["NumMembers"] = cartel->CountMembers(message);
    }
    return slot;
}

const MessageRegistration getPage("LBsQ", [](ServerMessage& message) {
    const bool tellsRank = message.i.at(0) != 0;
    const std::int32_t topCount = message.i.at(1), aroundUs = message.i.at(2);
    if (topCount < 0 || topCount > maxPlaces || aroundUs < 0 || aroundUs > maxPlaces)
        throw Declined(fmt::format("A page has at most {} places", maxPlaces));
    const ServerBoard board = ServerBoard::Find(message, message.s.at(0), message.s.at(1));
    if (!board.event.empty())
        RaiseStandings(message, message.player); // So that his own cards tell the same.
    const std::vector<BoardPlace> places = RankAll(message, board);
    const std::string own = board.ranksCartels ? message.player.GetText("CartelUID") : message.player.publicID;
    // If the sender isn't ranked, find gives the end, so index equals count and hasPlace is false.
    // On a board of cartels the id compared is that of his cartel.
    const std::int64_t index = std::ranges::find(places, own, &BoardPlace::id) - places.begin();
    const auto count = static_cast<std::int64_t>(places.size());
    const bool hasPlace = index < count;

    const CardRules rules(message);
    const auto write = [&](std::int64_t first, std::int64_t end) {
        JsonValue::List slots;
        // Both ends are cut to the list. With index 2 and aroundUs 3 the call is write(-1, 6),
        // which gives the places 0 to 5, or fewer if the list is shorter.
        for (std::int64_t k = std::max<std::int64_t>(first, 0); k < std::min(end, count); ++k)
            slots.push_back(Write(message, rules, places[static_cast<std::size_t>(k)]));
        return slots;
    };
    message.ReplyRecord(JsonValue(JsonValue::Members{
        {"Rank", tellsRank && hasPlace ? index + 1 : 0}, // 0 for who has no place yet.
        {"TopN", write(0, topCount)},
        {"AroundUs", hasPlace && aroundUs > 0 ? write(index - aroundUs, index + aroundUs + 1) : JsonValue::List()},
    }));
});

// ---- What the best get

const PostSource crowns([](ServerMessage& message) {
    for (const BoardPrize& prize : FindBoardPrizes(message)) {
        const std::int64_t end = UnixTimeSeconds(prize.season.to);
        const std::string& player = message.player.publicID;
        const auto notes = message.records.Find<BoardNotes>(player);
        const std::int64_t* const known = notes ? notes->paid.TryGet(prize.code) : nullptr;
        if (known && *known >= end)
            continue;
        // Noted before the ranking and whether he has won or not, so a loser isn't ranked again
        // for the same season either. A later season has a greater end and passes the check above.
        message.records.Get<BoardNotes>(player).paid[prize.code] = end;
        const std::vector<BoardPlace> places = RankAll(message, prize.season);
        if (!places.empty() && places.front().id == player)
            SendPost(message, player,
                     {.msgType = MetaMessageType::MsgTypeNewCard,
                      .strs = {{"TX_LEADERBOARD_Title_" + prize.code}, {"TX_INBOXMESSAGE_BoardWon_Desc"}, {prize.crown}},
                      .rewards = {prize.crown},
                      .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
    }
});

} // namespace
