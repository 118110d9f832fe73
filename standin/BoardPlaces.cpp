/*
 * Works out places from two sources: the gains noted hour by hour, and, for events, the standings
 * that cards carry. RankAll makes a BoardPlace for each player or cartel, drops those without gain
 * and sorts the rest. For cartels, GetStanding adds the current gains of made-up members to what
 * the card has stored.
 */
#include "standin/BoardPlaces.h"

#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"

namespace
{

GainInSpan GetGain(const ServerMessage& message, const ServerPlayer& player, const ServerBoard& board)
{
    GainInSpan gain = GetGainInSpan(message, player, board.commodity, board.from, board.to);
    // With 10 hidden targets a gain of 14 counts as 10; 0 sets no limit.
    if (board.hiddenTargets > 0)
        gain.count = std::min(gain.count, board.hiddenTargets); // Made-up players go on as if there were always more.
    return gain;
}

// The beginning of the board tells one run of an event from another with the same code. Boards
// without an event have no standings, so their places rest on the hourly gains alone.
const MetaCardLB* FindStanding(const std::vector<MetaCard>& cards, const ServerBoard& board)
{
    return board.event.empty() ? nullptr : FindStanding(cards, board.commodity, board.event, UnixTimeSeconds(board.from));
}

BoardPlace GetPlace(const ServerMessage& message, const ServerPlayer& player, const ServerBoard& board)
{
    BoardPlace place{.gain = GetGain(message, player, board), .id = player.publicID, .player = &player};
    // Only the count comes from the card; the time that decides between equals stays that of the
    // hourly gains.
    if (const MetaCardLB* standing = FindStanding(player.cards, board)) // Boosts have added to it.
        place.gain.count = standing->value;
    return place;
}

BoardPlace GetPlace(const ServerMessage& message, ServerCartel cartel, const ServerBoard& board)
{
    // The id is copied now because the cartel itself is moved into the place at the end.
    BoardPlace place{.gain = {.last = board.from}, .id = cartel.id};
    const auto add = [&](const ServerPlayer& member) {
        const GainInSpan gain = GetGain(message, member, board);
        // Counts add up, but the time is that of the member who gained last: the cartel had it all
        // only then.
        place.gain = {place.gain.count + gain.count, std::max(place.gain.last, gain.last)};
    };
    for (const ServerPlayer* player : cartel.GetPlayers(message))
        add(*player);
    for (const ServerPlayer& resident : cartel.GetResidents())
        add(resident);
    // The sum from above gives way to the standing, but its time stays.
    if (!board.event.empty())
        place.gain.count = GetStanding(message, cartel, board).value;
    place.cartel = std::move(cartel);
    return place;
}

} // namespace

std::vector<BoardPlace> RankAll(const ServerMessage& message, const ServerBoard& board)
{
    std::vector<BoardPlace> places;
    if (board.ranksCartels) {
        for (ServerCartel& cartel : ServerCartel::GetAll(message))
            places.push_back(GetPlace(message, std::move(cartel), board));
    } else {
        // A place points to its player and doesn't own him, so it must not be used after he is
        // gone.
        for (const auto& [login, player] : message.server.GetPlayers().GetAll())
            if (!board.isForVIPs || player.Has("miscSub2"))
                places.push_back(GetPlace(message, message.GetPresent(player), board));
    }
    std::erase_if(places, [](const BoardPlace& place) { return place.gain.count <= 0; });
    // Of 50 points at 10:00, 50 at 9:00 and 70 at noon, the 70 come first, then the 50 of 9:00.
    // Negating the count puts large ones in front while earlier times still win.
    std::ranges::stable_sort(places, {}, [](const BoardPlace& place) { return std::pair(-place.gain.count, place.gain.last); });
    return places;
}

// The result points into the cards and is good only until they change.
const MetaCardLB* FindStanding(const std::vector<MetaCard>& cards, const std::string& commodity, const std::string& event,
                               std::int64_t start)
{
    for (const MetaCard& card : cards)
        if (card.fID == commodity)
            for (const MetaCardLB& standing : card.lBValues)
                if (standing.code == event && standing.time == start)
                    return &standing;
    return nullptr;
}

MetaCardLB GetStanding(const ServerMessage& message, const ServerCartel& cartel, const ServerBoard& board)
{
    const MetaCardLB* known = FindStanding(cartel.cards, board);
    // Works on a copy: made-up members are added to the answer, not to the cartel's card, or they
    // would pile up with each call.
    MetaCardLB standing = known ? *known : MetaCardLB{.code = board.event, .time = UnixTimeSeconds(board.from)};
    const auto addMadeUp = [&](const ServerPlayer& member) {
        if (member.madeUpPace > 0)
            standing.members.push_back({.profile = MetaID(member.publicID), .value = GetGain(message, member, board).count});
    };
    for (const ServerPlayer* player : cartel.GetPlayers(message))
        addMadeUp(*player);
    for (const ServerPlayer& resident : cartel.GetResidents())
        addMadeUp(resident);
    // The stored sum is replaced: members with 30 and 20 on the card and a made-up one with 15
    // give 65.
    standing.value = 0;
    for (const MetaCardLBMember& member : standing.members)
        standing.value += member.value;
    return standing;
}
