// Leaderboards: who has gained the most of a commodity.
#include "standin/CardGains.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/ServerBoard.h"
#include "standin/StandIn.h"
#include "standin/players/PlayerLook.h"
#include "standin/players/ServerCartel.h"

namespace
{

constexpr std::int32_t maxPlaces = 1000; ///< that one reply has

/// A player, or a cartel on a board of cartels.
struct Place {
    GainInSpan gain;
    std::string id;
    const ServerPlayer* player = nullptr;
    std::optional<ServerCartel> cartel = {}; ///< on a board of players not before it is written
};

/// The best first; of equal ones who was there earlier. Who has gained nothing has no place.
std::vector<Place> Rank(const ServerMessage& message, const ServerBoard& board)
{
    const auto getGain = [&](const ServerPlayer& player) { return GetGainInSpan(message, player, board.commodity, board.from, board.to); };
    std::vector<Place> places;
    if (board.ranksCartels) {
        for (ServerCartel& cartel : ServerCartel::GetAll(message)) {
            Place place{.gain = {.last = board.from}, .id = cartel.id};
            for (const ServerPlayer* player : cartel.GetPlayers(message)) {
                const GainInSpan gain = getGain(*player);
                place.gain = {place.gain.count + gain.count, std::max(place.gain.last, gain.last)};
            }
            place.cartel = std::move(cartel);
            places.push_back(std::move(place));
        }
    } else {
        for (const auto& [login, player] : message.server.GetPlayers().GetAll())
            if (!board.isForVIPs || player.Has("miscSub2"))
                places.push_back({.gain = getGain(player), .id = player.publicID, .player = &player});
    }
    std::erase_if(places, [](const Place& place) { return place.gain.count <= 0; });
    std::ranges::stable_sort(places, {}, [](const Place& place) { return std::pair(-place.gain.count, place.gain.last); });
    return places;
}

JsonValue Write(const ServerMessage& message, const CardRules& rules, const Place& place)
{
    JsonValue::Members slot{{"ProfileID", place.id}, {"Value", place.gain.count}};
    ServerTime(place.gain.last).ToJson(slot["TimeStamp"]);
    if (place.player) {
        slot["Name"] = place.player->GetText("Name");
        PlayerLook(*place.player, rules.GetCatalogue()).Write(slot);
    }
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
        throw ServerRefusal(fmt::format("GracefulFail:A page has at most {} places", maxPlaces));
    const ServerBoard board = ServerBoard::Find(message, message.s.at(0), message.s.at(1));
    const std::vector<Place> places = Rank(message, board);
    const std::string own = board.ranksCartels ? message.player.GetText("CartelUID") : message.player.publicID;
    const std::int64_t index = std::ranges::find(places, own, &Place::id) - places.begin();
    const auto count = static_cast<std::int64_t>(places.size());
    const bool hasPlace = index < count;

    const CardRules rules(message);
    const auto write = [&](std::int64_t first, std::int64_t end) {
        JsonValue::List slots;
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
        message.records.Get<BoardNotes>(player).paid[prize.code] = end;
        const std::vector<Place> places = Rank(message, prize.season);
        if (!places.empty() && places.front().id == player)
            SendPost(message, player,
                     {.msgType = MetaMessageType::MsgTypeNewCard,
                      .strs = {{"TX_LEADERBOARD_Title_" + prize.code}, {"TX_INBOXMESSAGE_BoardWon_Desc"}, {prize.crown}},
                      .rewards = {prize.crown},
                      .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
    }
});

} // namespace
