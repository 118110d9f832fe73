// Live events: the points that players and their cartels collect in them, and what these bring.
#include "standin/messages/EventMessages.h"

#include "frontend/events/EventRecords.h"
#include "frontend/events/screen/EventBar.h"
#include "missions/data/MetaMissionData.h"
#include "player/MissionRequests.h"
#include "standin/AdvertRegistration.h"
#include "standin/CardGains.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/messages/MissionMessages.h"
#include "standin/players/ServerCartel.h"

namespace
{

std::int64_t GetStart(const EventItem& event)
{
    return UnixTimeSeconds(event.date.Time());
}

std::string GetKey(const EventItem& event)
{
    return fmt::format("{}:{}", event.code, GetStart(event));
}

bool IsLive(const EventItem& event, DateTime now)
{
    return event.date.Time() <= now && now < event.GetEnd().Time();
}

template<class Record>
std::vector<Record> Read(const ServerMessage& message, const char* file)
{
    const std::optional<std::string> json = message.server.GetData().Read(file);
    return json ? FromJson<std::vector<Record>>(*json) : std::vector<Record>();
}

std::vector<LiveEvent> ReadEvents(const ServerMessage& message)
{
    std::vector<LiveEvent> events;
    for (const EventRecord& record : Read<EventRecord>(message, "LBEvents.JSON"))
        if (LiveEvent event = record.MakeEvent())
            events.push_back(std::move(event));
    return events;
}

/// In which the player scores with the others; nothing if he is in none, or came into it too late.
std::optional<ServerCartel> FindCartel(const ServerMessage& message, const EventItem& event)
{
    std::optional<ServerCartel> cartel = ServerCartel::Find(message, message.player.GetText("CartelUID"));
    if (!cartel || (!event.clanHop && cartel->GetMember(message.player.publicID).joined >= event.date))
        return std::nullopt;
    return cartel;
}

// ---- Points

MetaCard& GetCard(std::vector<MetaCard>& cards, const std::string& friendlyID)
{
    const auto card = std::ranges::find(cards, friendlyID, &MetaCard::fID);
    return card != cards.end() ? *card : cards.emplace_back(MetaCard{.fID = friendlyID, .iID = MetaID(MakeServerId())});
}

/// Those of events that there aren't any more go.
MetaCardLB& GetEntry(MetaCard& card, const EventItem& event, const std::vector<LiveEvent>& events)
{
    std::erase_if(card.lBValues, [&](const MetaCardLB& entry) {
        return std::ranges::none_of(events,
                                    [&](const LiveEvent& each) { return each->code == entry.code && GetStart(*each) == entry.time; });
    });
    const auto entry = std::ranges::find_if(
        card.lBValues, [&](const MetaCardLB& each) { return each.code == event.code && each.time == GetStart(event); });
    return entry != card.lBValues.end() ? *entry : card.lBValues.emplace_back(MetaCardLB{.code = event.code, .time = GetStart(event)});
}

/// All that the player has gained since the event began, wherever it came from.
std::int64_t CountPoints(ServerMessage& message, const CardRules& rules, const EventItem& event, const std::string& commodity)
{
    const ServerPlayer* before = message.server.GetPlayers().Find(message.player.id);
    const std::int64_t justNow = before ? std::max<std::int64_t>(message.player.GetAmount(commodity) - before->GetAmount(commodity), 0) : 0;
    std::int64_t& boosted = message.records.Get<EventNotes>(message.player.publicID).boosted[GetKey(event) + ":" + commodity];
    if (event.type == LeaderboardEventType::PointsTarget && rules.IsActive("miscCrown_749837"))
        boosted += std::llround(static_cast<double>(justNow) * std::max(rules.GetConsts().pointsTargetEventBoostMult - 1, 0.f));
    return GetGain(message, message.player, commodity, event.date.Time(), event.GetEnd().Time()) + justNow + boosted;
}

void RaiseEntries(ServerMessage& message, const CardRules& rules, const EventItem& event, const std::vector<LiveEvent>& events)
{
    const bool isOfCartel = event.cat == LeaderboardCategory::Cartel;
    const std::optional<ServerCartel> cartel = isOfCartel ? FindCartel(message, event) : std::nullopt;
    if (isOfCartel && !cartel)
        return;
    for (const std::string& commodity : Set<std::string>{event.commodityFID, event.commodityStarBarFID}) {
        if (commodity.empty())
            continue;
        const std::int64_t points = CountPoints(message, rules, event, commodity);
        if (!isOfCartel) {
            GetEntry(message.player.GetCard(commodity), event, events).value = points;
            continue;
        }
        MetaCardLB& entry = GetEntry(GetCard(ServerCartel::Get(message, cartel->id).cards, commodity), event, events);
        const MetaID id(message.player.publicID);
        const auto own = std::ranges::find(entry.members, id, &MetaCardLBMember::profile);
        (own != entry.members.end() ? *own : entry.members.emplace_back(MetaCardLBMember{.profile = id})).value = points;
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
    if (card.timeStamps != std::vector{event.date}) {
        card.timeStamps = {event.date};
        card.genericStringA.clear();
    }
    return card;
}

/// Each mission of the event has one, which counts once.
void NoteTarget(ServerMessage& message, const EventItem& event, const std::string& mission)
{
    const bool isPlaying = event.cat == LeaderboardCategory::Personal || MetaID(message.player.GetText("CartelUID")).Valid();
    if (!isPlaying || std::ranges::count(event.missions, mission) == 0)
        return;
    std::vector<std::string>& found = GetTargetCard(message.player, event).genericStringA;
    if (std::ranges::count(found, mission) > 0)
        return;
    found.push_back(mission);
    if (!event.commodityFID.empty())
        ++message.player.GetCard(event.commodityFID).value; // By which boards rank him.
}

const MissionEndRegistration score([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) {
    const CardRules rules(message, message.player);
    const std::vector<LiveEvent> events = ReadEvents(message);
    for (const LiveEvent& event : events) {
        if (!IsLive(*event, message.server.GetTime()))
            continue;
        if (event->type == LeaderboardEventType::HiddenTarget && end.win && end.hiddenTargets > 0)
            NoteTarget(message, *event, fmt::format("{}:{}", mission.UID, mission.missionID));
        RaiseEntries(message, rules, *event, events);
    }
});

// ---- Bars

/// Of each kind the player has one bar at a time: the first place on the map decides whose, by what concerns him most. Null if there is
/// none.
LiveEvent FindEventOfBar(const ServerMessage& message, const MetaConsts& consts, LeaderboardEventType type)
{
    const DateTime now = message.server.GetTime();
    const auto getRank = [&](const EventItem& event) {
        if (IsLive(event, now))
            return 0;
        if (now < event.date.Time())
            return now >= event.date.Time() - std::chrono::days(event.previewDays) ? 1 : 3;
        return now < event.GetEnd().Time() + std::chrono::days(consts.leaderboardsEvent_DaysFinished) ? 2 : 4;
    };
    Map<int, LiveEvent> places;
    for (const LiveEvent& event : ReadEvents(message)) {
        LiveEvent& best = places[event->pinIndex];
        if (event->type == type && getRank(*event) < 4 && (!best || getRank(*event) < getRank(*best)))
            best = event;
    }
    const auto first = std::ranges::find_if(places, [](const auto& place) { return place.second != nullptr; });
    return first != places.end() && now >= first->second->date.Time() ? first->second : nullptr;
}

std::int64_t GetOwnPoints(ServerMessage& message, const EventItem& event)
{
    if (event.type == LeaderboardEventType::HiddenTarget)
        return std::ssize(GetTargetCard(message.player, event).genericStringA);
    const std::string& commodity = event.commodityStarBarFID.empty() ? event.commodityFID : event.commodityStarBarFID;
    const auto cartel = ServerCartel::Find(message, message.player.GetText("CartelUID"));
    const bool isPersonal = event.cat == LeaderboardCategory::Personal;
    if (!isPersonal && !cartel)
        return 0;
    for (const MetaCard& card : isPersonal ? message.player.cards : cartel->cards)
        for (const MetaCardLB& entry : card.fID == commodity ? card.lBValues : std::vector<MetaCardLB>()) {
            if (entry.code != event.code || entry.time != GetStart(event))
                continue;
            const auto own = std::ranges::find(entry.members, MetaID(message.player.publicID), &MetaCardLBMember::profile);
            return isPersonal ? entry.value : own == entry.members.end() ? 0 : own->value;
        }
    return 0;
}

const MessageRegistration collect("EventBarReward", [](ServerMessage& message) {
    constexpr std::array<std::pair<LeaderboardEventType, const char*>, 4> bars{{{LeaderboardEventType::KillCount, "miscEventKCBar"},
                                                                                {LeaderboardEventType::HiddenTarget, "miscEventHTBar"},
                                                                                {LeaderboardEventType::PointsTarget, "miscEventPTBar"},
                                                                                {LeaderboardEventType::RaidBoss, "miscEventRBBar"}}};
    const std::int64_t kind = message.i.at(0), index = message.i.at(1);
    if (kind < 0 || kind >= std::ssize(bars) || index < 0 || index > 62)
        throw ServerRefusal("GracefulFail:There is no such bar");
    const auto& [type, cardID] = bars[static_cast<std::size_t>(kind)];
    CardRules rules(message);
    const LiveEvent event = FindEventOfBar(message, rules.GetConsts(), type);
    if (!event)
        throw ServerRefusal("GracefulFail:There is no such event");
    const auto rewards = Read<StarBarManager::RegionRewardInfo>(message, "ZombBar.JSON");
    const auto reward = std::ranges::find_if(
        rewards, [&, region = GetEventBar(*event).region](const auto& each) { return each.region == region && each.index == index; });
    if (reward == rewards.end() || reward->stars > GetOwnPoints(message, *event))
        throw ServerRefusal("GracefulFail:The player hasn't come so far");
    MetaCard& card = message.player.GetCard(cardID);
    if (card.timeStamps != std::vector{event->date}) {
        card.timeStamps = {event->date};
        card.genericI = 0;
    }
    const std::int64_t bit = std::int64_t(1) << index;
    if (card.genericI & bit)
        throw ServerRefusal("GracefulFail:The player has it already");
    card.genericI |= bit;
    for (const std::string& each : reward->rewards)
        rules.Give(each);
});

// ---- Boosts, with which points count more for a while

void Boost(ServerMessage& message, std::int32_t minutes)
{
    const DateTime now = message.server.GetTime();
    if (std::ranges::none_of(ReadEvents(message), [&](const LiveEvent& event) {
            return event->type == LeaderboardEventType::PointsTarget && IsLive(*event, now);
        }))
        throw ServerRefusal("GracefulFail:There is nothing to boost");
    std::vector<ServerTime>& end = message.player.GetCard("miscCrown_749837").timeStamps;
    const DateTime from = end.empty() ? now : std::max(end.front().Time(), now);
    end = {ServerTime(from + std::chrono::minutes(minutes))};
}

const MessageRegistration buyBoost("PurchaseTB", [](ServerMessage& message) {
    CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    if (consts.pointsTargetEventBoostPurchaseCost.empty() || rules.IsActive("miscCrown_749837"))
        throw ServerRefusal("GracefulFail:This can't be bought now");
    rules.Pay(consts.pointsTargetEventBoostPurchaseCost);
    Boost(message, consts.pointsTargetEventBoostPurchaseDuration);
});
const AdvertRegistration watchForBoost("TPBoost", [](ServerMessage& message) {
    Boost(message, CardRules(message, message.player).GetConsts().pointsTargetEventBoostAdDuration);
});

// ---- What it brings in the end

/// The player's place among all players, or that of his cartel; 0 if he has none. Who came into the cartel too late has none either.
std::int64_t GetPlace(const ServerMessage& message, const EventItem& event)
{
    const auto getGain = [&](const ServerPlayer& player) {
        const GainInSpan gain = GetGainInSpan(message, player, event.commodityFID, event.date.Time(), event.GetEnd().Time());
        return std::pair(-gain.count, gain.last);
    };
    std::vector<std::pair<std::pair<std::int64_t, DateTime>, std::string>> places;
    std::string own = message.player.publicID;
    if (event.cat == LeaderboardCategory::Cartel) {
        const std::optional<ServerCartel> ownCartel = FindCartel(message, event);
        if (!ownCartel || ownCartel->GetMember(own).joined >= event.GetEnd())
            return 0;
        own = ownCartel->id;
        for (const ServerCartel& cartel : ServerCartel::GetAll(message)) {
            std::pair<std::int64_t, DateTime> sum{0, event.date.Time()};
            for (const ServerPlayer* player : cartel.GetPlayers(message)) {
                const auto gain = getGain(*player);
                sum = {sum.first + gain.first, std::max(sum.second, gain.second)};
            }
            places.emplace_back(sum, cartel.id);
        }
    } else {
        for (const auto& [login, player] : message.server.GetPlayers().GetAll())
            if (!event.vipOnlyLeaderboard || player.Has("miscSub2"))
                places.emplace_back(getGain(player), player.publicID);
    }
    std::erase_if(places, [](const auto& place) { return place.first.first >= 0; }); // Who has gained nothing.
    std::ranges::stable_sort(places, {}, [](const auto& place) { return place.first; });
    const auto place = std::ranges::find(places, own, [](const auto& each) { return each.second; });
    return place == places.end() ? 0 : place - places.begin() + 1;
}

/// A chest brings something to all who have helped to fill it, other events to the first places.
std::vector<std::string> GetRewards(const ServerMessage& message, const EventItem& event, const EventRewardTable& table)
{
    std::int64_t position = 0;
    if (event.type == LeaderboardEventType::ClanChest) {
        const auto cartel = ServerCartel::Find(message, message.player.GetText("CartelUID"));
        for (const MetaCard& card : cartel ? cartel->cards : std::vector<MetaCard>())
            for (const MetaCardLB& entry : card.fID == event.commodityFID ? card.lBValues : std::vector<MetaCardLB>())
                if (entry.code == event.code && entry.time == GetStart(event) &&
                    std::ranges::any_of(entry.members, [&](const MetaCardLBMember& member) {
                        return member.profile == MetaID(message.player.publicID) && member.value > 0;
                    }))
                    position = entry.value;
    } else {
        position = GetPlace(message, event);
    }
    const EventRewardTable::RewardGroup* group = position > 0 ? table.GetGroupForPosition(position) : nullptr;
    return group ? group->rewards : std::vector<std::string>();
}

const PostSource results([](ServerMessage& message) {
    std::vector<LiveEvent> events = ReadEvents(message);
    std::erase_if(events, [&](const LiveEvent& event) { return message.server.GetTime() < event->GetEnd().Time(); });
    std::vector<std::string> over;
    for (const LiveEvent& event : events)
        over.push_back(GetKey(*event));
    const std::vector<std::string> paid = message.records.Find<EventNotes>(message.player.publicID).value_or(EventNotes()).paid;
    if (over == paid)
        return;
    const Map<std::string, EventRewardTable> tables = MakeRewardTables(Read<RewardRecord>(message, "LBRewards.JSON"));
    for (const LiveEvent& event : events) {
        const EventRewardTable* table = std::ranges::count(paid, GetKey(*event)) > 0 ? nullptr : tables.TryGet(event->rewardTable);
        const std::vector<std::string> rewards = table ? GetRewards(message, *event, *table) : std::vector<std::string>();
        if (!rewards.empty())
            SendPost(message, message.player.publicID,
                     {.msgType = MetaMessageType::MsgTypeNewCard,
                      .strs = {{"TX_INBOXMESSAGE_Won_From_LB_Title"},
                               {"TX_INBOXMESSAGE_EventReward_Desc"},
                               {rewards.front()},
                               {},
                               {fmt::format("TX_LBEVENT_{}_Name", event->localTextID)}},
                      .rewards = rewards,
                      .flags = std::int32_t(MetaMessage::InBoxGroup::Rewards)});
    }
    message.records.Get<EventNotes>(message.player.publicID).paid = over;
});

} // namespace

std::vector<LiveEvent> ReadLiveEvents(const ServerMessage& message)
{
    std::vector<LiveEvent> events = ReadEvents(message);
    std::erase_if(events, [&](const LiveEvent& event) { return !IsLive(*event, message.server.GetTime()); });
    return events;
}

LiveEvent FindLiveEvent(const ServerMessage& message, LeaderboardEventType type)
{
    for (LiveEvent& event : ReadLiveEvents(message))
        if (event->type == type)
            return std::move(event);
    return nullptr;
}

LiveEvent FindEvent(const ServerMessage& message, const std::string& code, std::int64_t start)
{
    for (LiveEvent& event : ReadEvents(message))
        if (event->code == code && GetStart(*event) == start)
            return std::move(event);
    return nullptr;
}

void RaiseStandings(ServerMessage& message)
{
    const CardRules rules(message, message.player);
    const std::vector<LiveEvent> events = ReadEvents(message);
    for (const LiveEvent& event : events)
        if (IsLive(*event, message.server.GetTime()))
            RaiseEntries(message, rules, *event, events);
}

void CountLatePoints(ServerMessage& message, const EventItem& event, std::int64_t points)
{
    RaiseEntries(message, CardRules(message, message.player), event, ReadEvents(message)); // First, or they would count twice.
    CardGains::Backdate(message, event.commodityFID, points, event.GetEnd().Time() - std::chrono::seconds(1));
}

#include "standin/messages/EventMessages.described.h"
