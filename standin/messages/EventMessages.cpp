// Live events: the points that players and their cartels collect in them, and what these bring.
#include "standin/messages/EventMessages.h"

#include "engine/Log.h"
#include "frontend/events/EventRecords.h"
#include "frontend/events/screen/EventBar.h"
#include "missions/data/MetaMissionData.h"
#include "player/MissionRequests.h"
#include "standin/AdvertRegistration.h"
#include "standin/BoardPlaces.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/messages/MissionMessages.h"
#include "standin/messages/RaidBosses.h"

namespace
{

// Turns what players gain during an event into standings and prizes. Points are recounted from the
// gains since the start, plus extras from EventNotes, and written to an entry on the player's or
// his cartel's card. Code and start together tell one event from another in entries, notes and
// accounts. EventAccounts keeps events that have begun, even if the file drops them, and remembers
// which were paid. PayEndedEvents opens these accounts first, then pays bosses, places and at last
// the uncollected rewards of the bars.
constexpr const char* boostCard = "miscCrown_749837";

std::int64_t GetStart(const EventItem& event)
{
    // Seconds, as the entries on the cards store the start in this form and are compared with it.
    return UnixTimeSeconds(event.date.Time());
}

std::string GetKey(const EventItem& event)
{
    // An event that comes back under its code gets a key of its own by its start. Notes and
    // accounts are stored under this text, so with another format collected rewards would be
    // forgotten and prizes could be paid twice.
    return fmt::format("{}:{}", event.code, GetStart(event));
}

bool IsLive(const EventItem& event, DateTime now)
{
    // The start belongs to the event, the end doesn't: if one ends at 12:00 and the next starts
    // then, just the second is live at 12:00.
    return event.date.Time() <= now && now < event.GetEnd().Time();
}

ServerBoard GetBoard(const EventItem& event, const std::string& commodity)
{
    return {.commodity = commodity,
            .ranksCartels = event.cat == LeaderboardCategory::Cartel,
            .isForVIPs = event.vipOnlyLeaderboard,
            .from = event.date.Time(),
            .to = event.GetEnd().Time(),
            .event = event.code,
            .hiddenTargets = event.type == LeaderboardEventType::HiddenTarget ? std::ssize(event.missions) : 0};
}

/// None if the file is damaged, as for the game: players still gain other things than points.
template<class Record>
std::vector<Record> Read(const ServerMessage& message, const char* file)
{
    const std::optional<std::string> json = message.server.GetData().Read(file);
    // A missing file gives an empty list without a word; a damaged one leaves a warning in the
    // log.
    try {
        return json ? FromJson<std::vector<Record>>(*json) : std::vector<Record>();
    } catch (const JsonError& error) {
        Log::Warning(error.what());
        return {};
    }
}

std::vector<LiveEvent> MakeEvents(const std::vector<EventRecord>& records)
{
    std::vector<LiveEvent> events;
    // Records that make no event are dropped, so callers can use the pointers unchecked.
    for (const EventRecord& record : records)
        if (LiveEvent event = record.MakeEvent())
            events.push_back(std::move(event));
    return events;
}

/// In which the player scores with the others; nothing if he is in none, or came into it too late.
std::optional<ServerCartel> FindCartel(const ServerMessage& message, const ServerPlayer& player, const EventItem& event)
{
    std::optional<ServerCartel> cartel = ServerCartel::Find(message, player.GetText("CartelUID"));
    // Joining at the very moment of the start is already too late, unless the event has clanHop.
    if (!cartel || (!event.clanHop && cartel->GetMember(player.publicID).joined >= event.date))
        return std::nullopt;
    return cartel;
}

// ---- Points

MetaCard& GetCard(std::vector<MetaCard>& cards, const std::string& friendlyID)
{
    const auto card = std::ranges::find(cards, friendlyID, &MetaCard::fID);
    // A new card may move the others in memory, so references into this vector from before don't
    // outlast the call.
    return card != cards.end() ? *card : cards.emplace_back(MetaCard{.fID = friendlyID, .iID = MetaID(MakeServerId())});
}

/// Those of old events go, but not before everybody has been paid.
MetaCardLB& GetEntry(MetaCard& card, const EventItem& event)
{
    constexpr std::int64_t memory = std::chrono::seconds(std::chrono::days(60)).count();
    // Measured from the start of this event, not from today: one that starts on day 100 drops
    // entries from before day 40.
    std::erase_if(card.lBValues, [&](const MetaCardLB& entry) { return entry.time < GetStart(event) - memory; });
    const auto entry = std::ranges::find_if(
        card.lBValues, [&](const MetaCardLB& each) { return each.code == event.code && each.time == GetStart(event); });
    return entry != card.lBValues.end() ? *entry : card.lBValues.emplace_back(MetaCardLB{.code = event.code, .time = GetStart(event)});
}

/// All that the player has gained since the event began, wherever it came from.
std::int64_t CountPoints(const ServerMessage& message, const ServerPlayer& player, const EventItem& event, const std::string& commodity)
{
    const EventNotes notes = message.records.Find<EventNotes>(player.publicID).value_or(EventNotes());
    const std::int64_t* const boosted = notes.boosted.TryGet(GetKey(event) + ":" + commodity);
    // The gain is counted as it was made; the extras from boosts and posted points stand in the
    // notes and are added on top.
    return GetGain(message, player, commodity, event.date.Time(), event.GetEnd().Time()) + (boosted ? *boosted : 0);
}

// Writes totals instead of adding to them, so that calling it again without new gains changes
// nothing. In an event for cartels, a player whose cartel doesn't count for him changes no entry.
void RaiseEntries(ServerMessage& message, ServerPlayer& player, const EventItem& event)
{
    const bool isOfCartel = event.cat == LeaderboardCategory::Cartel;
    const std::optional<ServerCartel> cartel = isOfCartel ? FindCartel(message, player, event) : std::nullopt;
    if (isOfCartel && !cartel)
        return;
    // A set, so that the work isn't done twice when both fields name the same commodity.
    for (const std::string& commodity : Set<std::string>{event.commodityFID, event.commodityStarBarFID}) {
        if (commodity.empty())
            continue;
        const std::int64_t points = CountPoints(message, player, event, commodity);
        if (!isOfCartel) {
            // No entry is made for 0 points, but one that exists is still updated.
            if (points > 0 || FindStanding(player.cards, commodity, event.code, GetStart(event)))
                GetEntry(player.GetCard(commodity), event).value = points;
            continue;
        }
        // GetOwnPoints reads this note before the cartel's standing, so that the bar keeps the
        // player's points if he leaves the cartel.
        message.records.Get<EventNotes>(player.publicID).forCartels[GetKey(event) + ":" + commodity] = points;
        MetaCardLB& entry = GetEntry(GetCard(ServerCartel::Get(message, cartel->id).cards, commodity), event);
        const MetaID id(player.publicID);
        const auto own = std::ranges::find(entry.members, id, &MetaCardLBMember::profile);
        (own != entry.members.end() ? *own : entry.members.emplace_back(MetaCardLBMember{.profile = id})).value = points;
        // The sum is built anew from the members' parts: with 30 and 20, a rise of the second to
        // 25 gives 55. Adding the player's total to the old sum would count his earlier points
        // twice.
        entry.value = 0;
        for (const MetaCardLBMember& member : entry.members)
            entry.value += member.value;
    }
}

// ---- Hidden targets

/// The card that lists the missions in which he has found one. It belongs to one event at a time.
MetaCard& GetTargetCard(ServerPlayer& player, const EventItem& event)
{
    MetaCard& card = player.GetCard("miscHiddenTarg");
    // A card without a date, or with that of another event, starts with an empty list.
    if (card.timeStamps != std::vector{event.date}) {
        card.timeStamps = {event.date};
        card.genericStringA.clear();
    }
    return card;
}

/// Each mission of the event has one, which counts once.
void NoteTarget(ServerMessage& message, const EventItem& event, const std::string& mission)
{
    // In an event for cartels, targets count just for players who are in one.
    const bool isPlaying = event.cat == LeaderboardCategory::Personal || MetaID(message.player.GetText("CartelUID")).Valid();
    if (!isPlaying || std::ranges::count(event.missions, mission) == 0)
        return;
    std::vector<std::string>& found = GetTargetCard(message.player, event).genericStringA;
    if (std::ranges::count(found, mission) > 0)
        return;
    // Noted before the commodity goes up: GetCard below may add a card and move this one, so found
    // mustn't be used after it.
    found.push_back(mission);
    if (!event.commodityFID.empty())
        ++message.player.GetCard(event.commodityFID).value; // By which boards rank him.
}

const MissionEndRegistration findTarget([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) {
    // The mission must be won; a target found in a lost one doesn't count.
    if (!end.win || end.hiddenTargets <= 0)
        return;
    // The event lists its missions as text, so the one built here must have the same form: UID,
    // colon, missionID.
    for (const LiveEvent& event : ReadLiveEvents(message))
        if (event->type == LeaderboardEventType::HiddenTarget)
            NoteTarget(message, *event, fmt::format("{}:{}", mission.UID, mission.missionID));
});

// ---- Bars

/// Of each kind the player has one bar at a time: the first place on the map decides whose, by what concerned him most at that moment. Null
/// if there was none.
LiveEvent FindEventOfBar(const std::vector<LiveEvent>& events, DateTime now, const MetaConsts& consts, LeaderboardEventType type)
{
    // Lower concerns the player more: 0 is live, 1 in its preview, 2 ended not long ago, 3 further
    // ahead, and 4 too long over to count. With 2 preview days, an event has rank 3 five days
    // before its start and 1 on the day before.
    const auto getRank = [&](const EventItem& event) {
        if (IsLive(event, now))
            return 0;
        if (now < event.date.Time())
            return now >= event.date.Time() - std::chrono::days(event.previewDays) ? 1 : 3;
        return now < event.GetEnd().Time() + std::chrono::days(consts.leaderboardsEvent_DaysFinished) ? 2 : 4;
    };
    Map<int, LiveEvent> places;
    for (const LiveEvent& event : events) {
        // This makes a place for the pin even if no event of the type gets it, hence the search
        // below for the first that isn't null. On equal ranks the earlier event in the list stays.
        LiveEvent& best = places[event->pinIndex];
        if (event->type == type && getRank(*event) < 4 && (!best || getRank(*event) < getRank(*best)))
            best = event;
    }
    const auto first = std::ranges::find_if(places, [](const auto& place) { return place.second != nullptr; });
    // The first place decides even if its event hasn't begun: then there is no bar, though a place
    // further on may have a live event.
    return first != places.end() && now >= first->second->date.Time() ? first->second : nullptr;
}

/// What the player has gained for his cartel, as its standing tells.
std::int64_t GetShare(const MetaCardLB& standing, const ServerPlayer& player)
{
    const auto own = std::ranges::find(standing.members, MetaID(player.publicID), &MetaCardLBMember::profile);
    return own == standing.members.end() ? 0 : own->value;
}

std::int64_t GetOwnPoints(const ServerMessage& message, const ServerPlayer& player, const EventItem& event)
{
    // Counts the missions in which a target was found, not a commodity. Once the card belongs to
    // another event, the finds of this one are gone and count as 0.
    if (event.type == LeaderboardEventType::HiddenTarget) {
        const auto card = std::ranges::find(player.cards, "miscHiddenTarg", &MetaCard::fID);
        return card != player.cards.end() && card->timeStamps == std::vector{event.date} ? std::ssize(card->genericStringA) : 0;
    }
    // If the event has a commodity of its own for the bar, it goes before that of the boards.
    const std::string& commodity = event.commodityStarBarFID.empty() ? event.commodityFID : event.commodityStarBarFID;
    if (event.cat == LeaderboardCategory::Personal) {
        const MetaCardLB* entry = FindStanding(player.cards, commodity, event.code, GetStart(event));
        // RaiseEntries makes no entry without points, so a missing one means 0.
        return entry ? entry->value : 0;
    }
    const EventNotes notes = message.records.Find<EventNotes>(player.publicID).value_or(EventNotes());
    if (const std::int64_t* points = notes.forCartels.TryGet(GetKey(event) + ":" + commodity))
        return *points;
    const auto cartel = ServerCartel::Find(message, player.GetText("CartelUID")); // Earlier versions have noted them only there.
    return cartel ? GetShare(GetStanding(message, *cartel, GetBoard(event, commodity)), player) : 0;
}

/// In their order.
std::vector<StarBarManager::RegionRewardInfo> GetBarRewards(const ServerMessage& message, const EventItem& event)
{
    auto rewards = Read<StarBarManager::RegionRewardInfo>(message, "ZombBar.JSON");
    // The file holds the bars of several regions; what remains is the one that belongs to this
    // event.
    std::erase_if(rewards, [region = GetEventBar(event).region](const auto& each) { return each.region != region; });
    return rewards;
}

const MessageRegistration collect("EventBarReward", [](ServerMessage& message) {
    // The message names the bar by its index in this list, so the order mustn't change and new
    // bars belong at the end.
    constexpr std::array<std::pair<LeaderboardEventType, const char*>, 4> bars{{{LeaderboardEventType::KillCount, "miscEventKCBar"},
                                                                                {LeaderboardEventType::HiddenTarget, "miscEventHTBar"},
                                                                                {LeaderboardEventType::PointsTarget, "miscEventPTBar"},
                                                                                {LeaderboardEventType::RaidBoss, "miscEventRBBar"}}};
    const std::int64_t kind = message.i.at(0), index = message.i.at(1);
    // The index becomes a bit of a signed 64-bit number below; 62 is the highest that leaves the
    // sign alone.
    if (kind < 0 || kind >= std::ssize(bars) || index < 0 || index > 62)
        throw Declined("There is no such bar");
    const auto& [type, cardID] = bars[static_cast<std::size_t>(kind)];
    CardRules rules(message);
    // Chosen among the events of the file instead of the live ones, as a bar can still be
    // collected for some days after the end.
    const LiveEvent event = FindEventOfBar(ReadEvents(message), message.server.GetTime(), rules.GetConsts(), type);
    if (!event)
        throw Declined("There is no such event");
    const auto rewards = GetBarRewards(message, *event);
    const auto reward = std::ranges::find_if(rewards, [&](const auto& each) { return each.index == index; });
    if (reward == rewards.end() || reward->stars > GetOwnPoints(message, message.player, *event))
        throw Declined("The player hasn't come so far");
    MetaCard& card = message.player.GetCard(cardID);
    // The card serves one event of this kind after another. When the date changes, the old bits
    // must go, or rewards of the new event would count as collected.
    if (card.timeStamps != std::vector{event->date}) {
        card.timeStamps = {event->date};
        card.genericI = 0;
    }
    // One bit for each reward: index 3 gives 8, so that 5, which stands for the rewards 0 and 2,
    // becomes 13.
    const std::int64_t bit = std::int64_t(1) << index;
    if (card.genericI & bit)
        throw Declined("The player has it already");
    card.genericI |= bit;
    // Kept by event as well, since the card is cleared for the next one and PayBar still has to
    // know what was collected.
    message.records.Get<EventNotes>(message.player.publicID).collected[GetKey(*event)] = card.genericI;
    for (const std::string& each : reward->rewards)
        rules.Give(each);
});

// ---- Boosts, with which points count more for a while

void Boost(ServerMessage& message, std::int32_t minutes)
{
    const DateTime now = message.server.GetTime();
    // Refused without a live event of this type, as NoteBoost would have nothing to raise.
    if (std::ranges::none_of(ReadEvents(message), [&](const LiveEvent& event) {
            return event->type == LeaderboardEventType::PointsTarget && IsLive(*event, now);
        }))
        throw Declined("There is nothing to boost");
    std::vector<ServerTime>& end = message.player.GetCard(boostCard).timeStamps;
    // A running boost is prolonged, not replaced: if it ends at 12:10, 15 minutes more got at
    // 12:00 make it 12:25. After it has run out, the time begins now.
    const DateTime from = end.empty() ? now : std::max(end.front().Time(), now);
    end = {ServerTime(from + std::chrono::minutes(minutes))};
}

const MessageRegistration buyBoost("PurchaseTB", [](ServerMessage& message) {
    CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    // With an empty cost it isn't for sale. While a boost runs, none can be bought, though an
    // advert still prolongs it.
    if (consts.pointsTargetEventBoostPurchaseCost.empty() || rules.IsActive(boostCard))
        throw Declined("This can't be bought now");
    rules.Pay(consts.pointsTargetEventBoostPurchaseCost);
    Boost(message, consts.pointsTargetEventBoostPurchaseDuration);
});
const AdvertRegistration watchForBoost("TPBoost", [](ServerMessage& message) {
    Boost(message, CardRules(message, message.player).GetConsts().pointsTargetEventBoostAdDuration);
});

// ---- What it brings in the end

/// The player's own, or that of his cartel; 0 if he has none. Who came into the cartel too late has none either.
std::int64_t GetPlace(const ServerMessage& message, const ServerPlayer& player, const EventItem& event, const std::vector<BoardPlace>& all)
{
    // Boards for cartels rank by the cartel's id and others by the public id, so own has to be of
    // the same kind as the ids in all.
    std::string own = player.publicID;
    if (event.cat == LeaderboardCategory::Cartel) {
        const std::optional<ServerCartel> cartel = FindCartel(message, player, event);
        // This matters with clanHop, for which FindCartel doesn't look at the date: whoever joined
        // after the end gets no share of the prize.
        if (!cartel || cartel->GetMember(own).joined >= event.GetEnd())
            return 0;
        own = cartel->id;
    }
    const auto place = std::ranges::find(all, own, &BoardPlace::id);
    // Places count from 1, which leaves 0 for those who aren't on the board.
    return place == all.end() ? 0 : place - all.begin() + 1;
}

/// What the player's cartel has put into its chest; 0 if he hasn't helped.
std::int64_t GetChestPoints(const ServerMessage& message, const ServerPlayer& player, const EventItem& event)
{
    const auto cartel = ServerCartel::Find(message, player.GetText("CartelUID"));
    if (!cartel)
        return 0;
    const MetaCardLB chest = GetStanding(message, *cartel, GetBoard(event, event.commodityFID));
    // The whole chest counts, not the player's own part: with 500 in it, a member who gave 20 gets
    // 500, and one who gave nothing gets 0.
    return GetShare(chest, player) > 0 ? chest.value : 0;
}

/// A chest brings something to all who have helped to fill it, other events to the first places.
void Pay(ServerMessage& message, const EventItem& event, const EventRewardTable& table)
{
    const bool isChest = event.type == LeaderboardEventType::ClanChest;
    // Ranked once before the loop, not again for each player. A chest has no places, so nothing is
    // ranked for it.
    const std::vector<BoardPlace> all = isChest ? std::vector<BoardPlace>() : RankAll(message, GetBoard(event, event.commodityFID));
    const char* text = isChest                                    ? "TX_INBOXMESSAGE_EventReward_Desc"
                       : event.cat == LeaderboardCategory::Cartel ? "TX_INBOXMESSAGE_EventPlaceCartel_Desc"
                                                                  : "TX_INBOXMESSAGE_EventPlace_Desc";
    for (const auto& [login, player] : message.server.GetPlayers().GetAll()) {
        const bool isMadeUp = player.madeUpPace > 0;
        // For a chest this is an amount of points, otherwise a place; the reward table is asked
        // with either of them. Made-up players get 0, which means no prize.
        const std::int64_t position = isMadeUp  ? 0
                                      : isChest ? GetChestPoints(message, player, event)
                                                : GetPlace(message, player, event, all);
        const EventRewardTable::RewardGroup* group = position > 0 ? table.GetGroupForPosition(position) : nullptr;
        if (group)
            SendPrize(message, player.publicID, event, text, group->rewards, position);
    }
}

/// What the players had reached on its bar, and haven't collected in time.
void PayBar(ServerMessage& message, const EventItem& event)
{
    const auto bar = GetBarRewards(message, event);
    for (const auto& [login, player] : message.server.GetPlayers().GetAll()) {
        const std::int64_t points = bar.empty() || player.madeUpPace > 0 ? 0 : GetOwnPoints(message, player, event);
        if (points <= 0)
            continue;
        const EventNotes notes = message.records.Find<EventNotes>(player.publicID).value_or(EventNotes());
        const std::int64_t* collected = notes.collected.TryGet(GetKey(event));
        std::vector<std::string> left;
        // A reward is left if its stars are reached and its bit isn't set. With 5 collected, index
        // 1 gives 5 >> 1 & 1 = 0 and is sent, while index 2 gives 1 and isn't. Without a note,
        // nothing has been collected.
        for (const StarBarManager::RegionRewardInfo& reward : bar)
            if (reward.stars <= points && !(collected && (*collected >> reward.index & 1)))
                std::ranges::copy(reward.rewards, std::back_inserter(left));
        SendPrize(message, player.publicID, event, "TX_INBOXMESSAGE_EventLeft_Desc", left);
    }
}

/// Notes those that have begun meanwhile.
void OpenAccounts(const ServerMessage& message, EventAccounts& accounts)
{
    for (EventRecord& record : Read<EventRecord>(message, "LBEvents.JSON")) {
        const LiveEvent event = record.MakeEvent();
        // An event whose places are paid isn't taken up again, and its stored record no longer
        // follows the file.
        if (!event || message.server.GetTime() < event->date.Time() || std::ranges::count(accounts.paid, GetKey(*event)) > 0)
            continue;
        // A known event is replaced by the file's present version, so that changes still reach the
        // accounts until its places are paid.
        const auto known = std::ranges::find_if(accounts.open, [&](const EventRecord& each) {
            return each.code == record.code && each.day == record.day && each.startHour == record.startHour;
        });
        (known != accounts.open.end() ? *known : accounts.open.emplace_back()) = std::move(record);
    }
}

/// Whoever first looks for post after an event's end lets all get their rewards, so that they lie there however late a player comes.
const PostSource results(&PayEndedEvents);

} // namespace

std::vector<LiveEvent> ReadEvents(const ServerMessage& message)
{
    return MakeEvents(Read<EventRecord>(message, "LBEvents.JSON"));
}

std::vector<LiveEvent> ReadLiveEvents(const ServerMessage& message)
{
    std::vector<LiveEvent> events = ReadEvents(message);
    std::erase_if(events, [&](const LiveEvent& event) { return !IsLive(*event, message.server.GetTime()); });
    return events;
}

LiveEvent FindLiveEvent(const ServerMessage& message, LeaderboardEventType type)
{
    // If several of the type are live, the first in the file's order is taken.
    for (LiveEvent& event : ReadLiveEvents(message))
        if (event->type == type)
            return std::move(event);
    return nullptr;
}

LiveEvent FindEvent(const ServerMessage& message, const std::string& code, std::int64_t start)
{
    // The code alone wouldn't do, as an event can come back under it. One that the file no longer
    // lists isn't found, and the caller gets null.
    for (LiveEvent& event : ReadEvents(message))
        if (event->code == code && GetStart(*event) == start)
            return std::move(event);
    return nullptr;
}

// The gain is the difference of the amounts between before and player. This has to run ahead of
// RaiseStandings, whose totals include these notes; noted later, they would show up at the next
// raise.
void NoteBoost(ServerMessage& message, const ServerPlayer& before, ServerPlayer& player)
{
    const auto crown = std::ranges::find(player.cards, boostCard, &MetaCard::fID);
    // The card's time is the end of the boost; from then on nothing more is noted.
    if (crown == player.cards.end() || crown->timeStamps.empty() || crown->timeStamps.front().Time() <= message.server.GetTime())
        return;
    // Just the extra is noted, as the gain itself is counted anyway: with a multiplier of 1.5, a
    // gain of 30 notes 15. A multiplier below 1 counts as 1, so that a boost can't take points
    // away.
    const float more = std::max(CardRules(message, player).GetConsts().pointsTargetEventBoostMult - 1, 0.f);
    for (const LiveEvent& event : ReadLiveEvents(message))
        for (const std::string& commodity : Set<std::string>{event->commodityFID, event->commodityStarBarFID})
            if (const std::int64_t gained = player.GetAmount(commodity) - before.GetAmount(commodity);
                gained > 0 && event->type == LeaderboardEventType::PointsTarget)
                message.records.Get<EventNotes>(player.publicID).boosted[GetKey(*event) + ":" + commodity] +=
                    std::llround(static_cast<double>(gained) * more);
}

void RaiseStandings(ServerMessage& message, ServerPlayer& player)
{
    // Events that have ended are left out, so late points for them need CountLatePoints or
    // CountPostedPoints, which raise the entries themselves.
    for (const LiveEvent& event : ReadLiveEvents(message))
        RaiseEntries(message, player, *event);
}

std::vector<MetaCard> GetCartelCards(const ServerMessage& message, const ServerCartel& cartel)
{
    // A copy, so that the cards and entries added below don't get into the cartel's record.
    std::vector<MetaCard> cards = cartel.cards;
    // Events that have ended are included, those still ahead aren't.
    for (const LiveEvent& event : ReadEvents(message))
        if (event->cat == LeaderboardCategory::Cartel && event->date.Time() <= message.server.GetTime())
            for (const std::string& commodity : Set<std::string>{event->commodityFID, event->commodityStarBarFID})
                if (!commodity.empty())
                    GetEntry(GetCard(cards, commodity), *event) = GetStanding(message, cartel, GetBoard(*event, commodity));
    return cards;
}

void CountLatePoints(ServerMessage& message, const EventItem& event, std::int64_t points)
{
    // Points count by the time of their gain, so these are put one second before the end, while
    // the event was still live. The entries are raised directly, as RaiseStandings passes over an
    // ended event.
    CardGains::Backdate(message, event.commodityFID, points, event.GetEnd().Time() - std::chrono::seconds(1));
    RaiseEntries(message, message.player, event);
}

void CountPostedPoints(ServerMessage& message, const std::string& player, const EventItem& event, std::int64_t points)
{
    // CountPoints adds these notes to the gains, so the points count for the event without a gain
    // of the commodity itself.
    message.records.Get<EventNotes>(player).boosted[GetKey(event) + ":" + event.commodityFID] += points;
    RaiseEntries(message, message.GetOther(MetaID(player)), event);
}

void SendPrize(ServerMessage& message, const std::string& player, const EventItem& event, const char* text,
               const std::vector<std::string>& rewards, std::int64_t place)
{
    // Without rewards no post is sent. PayBar relies on this for players who have collected
    // everything, and front() below needs at least one.
    if (!rewards.empty())
        SendPost(message, player,
                 {.msgType = MetaMessageType::MsgTypeNewCard,
                  .strs = {{"TX_INBOXMESSAGE_Won_From_LB_Title"},
                           {text},
                           {rewards.front()},
                           {},
                           {fmt::format("TX_LBEVENT_{}_Name", event.localTextID)},
                           {std::to_string(place)}},
                  .rewards = rewards,
                  .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
}

void PayEndedEvents(ServerMessage& message)
{
    constexpr std::chrono::days memory(30); // Of those that could have had the bar in place of another one.

    const DateTime now = message.server.GetTime();
    auto& accounts = message.records.Get<EventAccounts>("all");
    // Has to come before the search for ended events, or one that began and ended since the last
    // call would be missed.
    OpenAccounts(message, accounts);
    // The result of MakeEvent can be used unchecked, as OpenAccounts keeps just those records that
    // make an event.
    std::erase_if(accounts.open, [&](const EventRecord& record) { return record.MakeEvent()->GetEnd().Time() + memory < now; });
    const std::vector<LiveEvent> begun = MakeEvents(accounts.open);
    std::vector<LiveEvent> over = begun;
    // An event stays in this list after its places are paid, until its bar is settled, too.
    std::erase_if(over, [&](const LiveEvent& event) {
        return event->GetEnd().Time() > now || std::ranges::count(accounts.paidBars, GetKey(*event)) > 0;
    });
    if (over.empty())
        return;
    const CardRules rules(message, message.player);
    const std::chrono::days timeToCollect(rules.GetConsts().leaderboardsEvent_DaysFinished);
    const Map<std::string, EventRewardTable> tables = MakeRewardTables(Read<RewardRecord>(message, "LBRewards.JSON"));
    // The file's events together with the kept ones, as one that was dropped from the file may
    // have held the bar. Duplicates don't matter, since the owner is compared by its key.
    std::vector<LiveEvent> all = ReadEvents(message);
    std::ranges::copy(begun, std::back_inserter(all));
    for (const LiveEvent& event : over) {
        const std::string key = GetKey(*event);
        if (event->type == LeaderboardEventType::RaidBoss)
            PayBosses(message, *event); // Each time, as fights may end later. Before the places, for which they count.
        if (std::ranges::count(accounts.paid, key) == 0) {
            // Noted before paying, and also if there is no reward table for the event, so that
            // later calls pass over its places.
            accounts.paid.push_back(key);
            if (const EventRewardTable* table = tables.TryGet(event->rewardTable))
                Pay(message, *event, *table);
        }
        // The bar waits until the time to collect is over: with 3 days, an event that ended on the
        // 1st is settled from the 4th on.
        if (now < event->GetEnd().Time() + timeToCollect)
            continue;
        accounts.paidBars.push_back(key);
        // One second before the end the event was still live. At the end itself its rank goes from
        // 0 to 2, and another event could pass for the owner of the bar. Of several events of one
        // type just this owner is paid, as the players had no bar for the others.
        const DateTime last = event->GetEnd().Time() - std::chrono::seconds(1);
        if (const LiveEvent owner = FindEventOfBar(all, last, rules.GetConsts(), event->type); owner && GetKey(*owner) == key)
            PayBar(message, *event);
    }
}

#include "standin/messages/EventMessages.described.h"
