/*
 * Runs the missions of live events from the stake to the reward. BeginEventMission finds the event
 * whose current match holds the mission, takes a play or energy, and stores an EventPlay with
 * upper bounds for what can be won. EndEventMission takes that record out again, so it needs a
 * begun mission, and credits the reported result within those bounds. In between, players can buy
 * stages and overkill, trigger overkill, or get plays for an advert. Progress is kept on cards
 * whose first time stamp is the event's date, which is how values of an earlier event are
 * recognised and dropped.
 */
#include "standin/messages/EventPlays.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "frontend/events/EventStages.h"
#include "frontend/events/OverkillRules.h"
#include "missions/data/MetaMissionData.h"
#include "player/CardAmount.h"
#include "player/MissionRequests.h"
#include "standin/AdvertRegistration.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/StandIn.h"
#include "standin/messages/ArenaPot.h"
#include "standin/messages/EventMessages.h"
#include "standin/messages/MatchTurns.h"
#include "standin/messages/RaidBosses.h"
#include "standin/players/ServerCartel.h"

namespace
{

// Together with the code, this is how an EventPlay names its event, and FindEvent takes it in the
// same form.
std::int64_t GetStart(const EventItem& event)
{
    return UnixTimeSeconds(event.date.Time());
}

// Lets a table from the data files be shorter than the values that look into it. With three
// entries, index 5 gives the third and index -1 the first; an empty table gives the fallback.
template<class T>
T GetAtOrLast(const std::vector<T>& list, std::int64_t index, T none)
{
    // The empty case has to be handled first, since the upper bound would then be -1, below the
    // lower one, which std::clamp doesn't allow.
    return list.empty() ? none : list[static_cast<std::size_t>(std::clamp<std::int64_t>(index, 0, std::ssize(list) - 1))];
}

// ---- Which missions are on

struct Turn {
    EventMissionMatchDefinition match;
    // When this match began, in whole seconds. It tells the medals of one match from those of the
    // next within the same event.
    DateTime start;
};

// An event with an override plays that one match from its own start. Otherwise the schedule
// decides by the server's time. The result is empty if no match has its turn or the definitions
// don't have its id.
std::optional<Turn> FindTurn(const ServerMessage& message, const EventItem& event)
{
    std::string id = event.matchOverride;
    DateTime start = event.date.Time();
    if (id.empty()) {
        // The schedule covers several contexts, so only the items of this event's context may
        // compete for the turn.
        std::vector<MatchScheduleItem> items;
        for (const auto& item : ReadRecords<EventMissionMatchScheduleItem>(message, "ZombMatchSchedule.JSON"))
            if (item.evtContext == event.GetMatchContext())
                items.push_back(item);
        const std::optional<MatchTurn> turn = FindMatchTurn(std::move(items), message.server.GetTime());
        if (!turn)
            return std::nullopt;
        id = turn->matchFID;
        start = turn->start;
    }
    for (EventMissionMatchDefinition& match : ReadRecords<EventMissionMatchDefinition>(message, "ZombMatchDefs.JSON"))
        if (match.friendlyID == id)
            return Turn{std::move(match), std::chrono::floor<std::chrono::seconds>(start)};
    return std::nullopt;
}

// ---- Difficulties

/// Medals count for the match in which they were won.
std::vector<std::int64_t>& GetEarned(ServerMessage& message, const EventItem& event, DateTime matchStart, std::size_t count)
{
    MetaCard& card = message.player.GetCard("miscZombSkill");
    const std::vector<ServerTime> stamps{event.date, ServerTime(matchStart)};
    // Both stamps must agree. A new event or merely the next match in the same event clears the
    // medals, which closes the later stages again.
    if (card.timeStamps != stamps) {
        card.timeStamps = stamps;
        card.genericIntA.clear();
    }
    // It only grows, with zeros for the new stages, so callers may index any stage below the count
    // and medals already won stay.
    if (card.genericIntA.size() < count)
        card.genericIntA.resize(count);
    return card.genericIntA;
}

// The first stage is open to everybody. Any other needs enough medals from the one before: stage 2
// compares earned[1] with the threshold for stage 2. A stage beyond either list counts as closed.
bool IsOpen(const std::vector<std::int64_t>& earned, const MetaConsts& consts, std::size_t stage)
{
    return stage == 0 || (stage < earned.size() && stage < consts.zombKillCountLevelUnlock.size() &&
                          earned[stage - 1] >= GetStageThreshold(consts.zombKillCountLevelUnlock, static_cast<int>(stage)));
}

const MessageRegistration buyStage("BuySkillFill", [](ServerMessage& message) {
    CardRules rules(message);
    const MetaConsts& consts = rules.GetConsts();
    const LiveEvent event = FindLiveEvent(message, LeaderboardEventType::KillCount);
    const std::optional<Turn> turn = event ? FindTurn(message, *event) : std::nullopt;
    // A negative number becomes a huge one here, which is why the check below also looks at the
    // signed original.
    const auto stage = static_cast<std::size_t>(message.i.at(0));
    if (!turn || message.i.at(0) < 1 || stage >= turn->match.missionStages.size() || stage >= consts.zombKillCountLevelUnlock.size())
        throw Declined("There is no such stage");
    std::vector<std::int64_t>& earned = GetEarned(message, *event, turn->start, turn->match.missionStages.size());
    // Stages are bought in order: this one must still be closed and the one before it open. The
    // subtraction can't wrap, as stage is at least 1 here.
    if (IsOpen(earned, consts, stage) || !IsOpen(earned, consts, stage - 1))
        throw Declined("It can't be bought now");
    rules.Pay(fmt::format("commodityHard:{}", GetAtOrLast<std::int32_t>(consts.zombLevelUnlockCost, message.i.at(0), 0)));
    // Buying lifts the medals of the previous stage to exactly the threshold, so IsOpen needs no
    // separate note of purchases. They were below it, or the stage would have been open, so
    // nothing is lost.
    earned[stage - 1] = GetStageThreshold(consts.zombKillCountLevelUnlock, static_cast<int>(stage));
});

// ---- Limited plays

struct Plays {
    std::int64_t left = 0;
    std::int64_t period = 0; ///< since the event began
};

// Works out the plays without writing anything. A caller that changes them must hand the result to
// SetPlays, period included.
Plays GetPlays(ServerMessage& message, const MetaConsts& consts, const EventItem& event)
{
    const auto elapsed = std::chrono::duration_cast<std::chrono::seconds>(message.server.GetTime() - event.date.Time()).count();
    // With a timer of 3600 and 7300 seconds gone, this is period 2. A timer of zero or less keeps
    // it at 0, so plays aren't refilled during the event.
    const std::int64_t period = consts.eventLimitedPlayRestoreTimer > 0 ? elapsed / consts.eventLimitedPlayRestoreTimer : 0;
    const MetaCard& card = message.player.GetCard("miscLimitedPlay");
    if (card.timeStamps != std::vector{event.date})
        return {consts.eventLimitedPlayLimit, period};
    // In a new period the plays rise to the limit but don't add up: with a limit of 3, one left
    // becomes 3, however many periods have passed. A number above the limit is kept.
    return {card.genericI == period ? card.value : std::max<std::int64_t>(card.value, consts.eventLimitedPlayLimit), period};
}

void SetPlays(ServerMessage& message, const EventItem& event, const Plays& plays)
{
    MetaCard& card = message.player.GetCard("miscLimitedPlay");
    card.timeStamps = {event.date};
    card.value = plays.left;
    // Marks the refill of this period as used. With an older period here, the next GetPlays would
    // fill the plays up again.
    card.genericI = plays.period;
}

const AdvertRegistration watchForPlays("EventPlays", [](ServerMessage& message) {
    const CardRules rules(message, message.player);
    const MetaConsts& consts = rules.GetConsts();
    for (const LiveEvent& event : ReadLiveEvents(message)) {
        if (!event->limitedPlay)
            continue;
        Plays plays = GetPlays(message, consts, *event);
        // The advert's plays must fit in whole. With a limit of 3 and 1 play for an advert, it
        // works at 2 left and is declined at 3.
        if (plays.left + consts.eventLimitedPlayAdRestore > consts.eventLimitedPlayLimit)
            throw Declined("There are enough plays");
        plays.left += consts.eventLimitedPlayAdRestore;
        SetPlays(message, *event, plays);
        // Only the first limited event in the list gets the plays.
        return;
    }
    throw Declined("There is no such event");
});

// ---- Overkill

/// It belongs to one event at a time.
MetaCard& GetOverkillCard(ServerMessage& message, const EventItem& event)
{
    MetaCard* card = nullptr;
    if (event.cat == LeaderboardCategory::Cartel) {
        // A cartel's card lies with the cartel, so all members fill and trigger the same one.
        std::vector<MetaCard>& cards = ServerCartel::Get(message, message.player.GetText("CartelUID")).cards;
        const auto found = std::ranges::find(cards, "miscOverKill", &MetaCard::fID);
        card = found != cards.end() ? &*found : &cards.emplace_back(MetaCard{.fID = "miscOverKill", .iID = MetaID(MakeServerId())});
    } else {
        card = &message.player.GetCard("miscOverKill");
    }
    if (card->timeStamps.empty() || card->timeStamps.front() != event.date) {
        // Leaves a single stamp, which also drops the end time of an overkill from the earlier
        // event. IsOverkillOn then says no.
        card->timeStamps = {event.date};
        card->genericI = card->genericI2 = card->genericI3 = 0;
    }
    return *card;
}

// The second stamp is the moment when overkill ends. It is there only after a trigger, so a card
// with one stamp has none running.
bool IsOverkillOn(const ServerMessage& message, const MetaCard& card)
{
    return card.timeStamps.size() > 1 && card.timeStamps[1].Time() > message.server.GetTime();
}

/// Of the player, or of his cartel. Throws a ServerRefusal if there is none.
LiveEvent FindEventWithOverkill(const ServerMessage& message, LeaderboardCategory category)
{
    for (const LiveEvent& event : ReadLiveEvents(message))
        if (event->cat == category && (event->type == LeaderboardEventType::KillCount || event->type == LeaderboardEventType::RaidBoss))
            return event;
    throw Declined("There is no such event");
}

void BuyOverkill(ServerMessage& message, LeaderboardCategory category)
{
    CardRules rules(message);
    const LiveEvent event = FindEventWithOverkill(message, category);
    MetaCard& card = GetOverkillCard(message, *event);
    const OverkillOffer offer = GetOverkillOffer(*event, WorkOutOverkill(*event, &card, rules.GetConsts()), rules.GetConsts());
    if (offer.points <= 0 || IsOverkillOn(message, card))
        return; // Somebody was quicker, which costs him nothing.
    rules.Pay(offer.cost);
    card.genericI += offer.points;
    message.AddLine(MetaMessageResponseID::ResponseIDidIt, "D", "");
}

void TriggerOverkill(ServerMessage& message, LeaderboardCategory category)
{
    const CardRules rules(message, message.player);
    const LiveEvent event = FindEventWithOverkill(message, category);
    if (category == LeaderboardCategory::Cartel) {
        const auto cartel = ServerCartel::Find(message, message.player.GetText("CartelUID"));
        // Ranks compare by their order in the enumeration, and those after Elder are declined.
        if (!cartel || cartel->GetMember(message.player.publicID).rank > MetaCartelRank::Elder)
            throw Declined("Only some may do that");
    }
    MetaCard& card = GetOverkillCard(message, *event);
    const OverkillPoints overkill = WorkOutOverkill(*event, &card, rules.GetConsts());
    if (!overkill.exists || overkill.points < overkill.threshold || IsOverkillOn(message, card))
        throw Declined("It isn't full");
    card.genericI = 0;
    ++card.genericI2;
    // Removes the end of an earlier overkill, so that the new one lands in second place, where
    // IsOverkillOn looks. The first stamp must stay, or GetOverkillCard would reset the card.
    card.timeStamps.resize(1);
    card.timeStamps.emplace_back(message.server.GetTime() + std::chrono::seconds(GetOverkillLength(*event, rules.GetConsts())));
}

const MessageRegistration buyOwn("BuyPOverKill", [](ServerMessage& message) { BuyOverkill(message, LeaderboardCategory::Personal); });
const MessageRegistration buyForCartel("BuyOverKill", [](ServerMessage& message) { BuyOverkill(message, LeaderboardCategory::Cartel); });
const MessageRegistration triggerOwn("TrigerPOverKill",
                                     [](ServerMessage& message) { TriggerOverkill(message, LeaderboardCategory::Personal); });
const MessageRegistration triggerForCartel("TrigerOverKill",
                                           [](ServerMessage& message) { TriggerOverkill(message, LeaderboardCategory::Cartel); });

} // namespace

void FillOverkill(ServerMessage& message, const CardRules& rules, const EventItem& event, std::int64_t points)
{
    // Without a cartel there is no card to fill, so this has to be settled before GetOverkillCard
    // looks for one.
    const bool isInCartel = MetaID(message.player.GetText("CartelUID")).Valid();
    if (event.cat == LeaderboardCategory::Cartel && !isInCartel)
        return;
    MetaCard& card = GetOverkillCard(message, event);
    const std::int64_t threshold = WorkOutOverkill(event, &card, rules.GetConsts()).threshold;
    // Points won while overkill runs don't fill the next one. Otherwise filling stops at the
    // threshold, but a higher value isn't cut: with a threshold of 100, 90 plus 20 gives 100,
    // while 120 stays 120.
    if (!IsOverkillOn(message, card))
        card.genericI = std::min(card.genericI + points, std::max(threshold, card.genericI));
}

// ---- Missions

namespace
{

/// What his best weapon does to a boss, with his stake. Its bonuses, perks and shots in the head together multiply that less.
std::int64_t GetMostDamagePerSecond(const ServerPlayer& player, const CardCatalogue& catalogue, float factor)
{
    constexpr float others = 10;

    float most = 0;
    for (const MetaCard& card : player.cards)
        if (const auto* weapon = catalogue.Find<WeaponCardDefinition>(card.fID))
            for (const WeaponPartCardDefinition* part : weapon->GetParts())
                most = std::max(most, part->GetTopRank().GetStat(WeaponStatID::Damage) * std::max(weapon->rof, 1.f));
    // For a part with 50 damage, a rate of 4 and a factor of 2, this is 50 * 4 * 2 * 10 = 4000 a
    // second. Someone without a weapon gets 0, and so can't harm a boss.
    return std::llround(most * factor * others);
}

std::int64_t GetBossDamage(const ServerMessage& message, const EventPlay& play, std::int64_t told)
{
    // The extra second lets a fight that ends in the second it began still count.
    const std::int64_t seconds = UnixTimeSeconds(message.server.GetTime()) - play.begun + 1;
    // With 500 a second and 9 seconds gone, at most 5000 counts, and no more than the health the
    // boss had at the start.
    return std::clamp<std::int64_t>(told, 0, std::min(play.bossHealth, play.mostDamagePerSecond * seconds));
}

} // namespace

void BeginEventMission(ServerMessage& message, CardRules& rules, const MetaMissionData& mission, std::int32_t energy,
                       const std::string& boss)
{
    constexpr std::int32_t mostEnergy = 3, mostByBuffs = 3;

    const MetaConsts& consts = rules.GetConsts();
    const LeaderboardEventType type = boss.empty() ? LeaderboardEventType::KillCount : LeaderboardEventType::RaidBoss;
    for (const LiveEvent& event : ReadLiveEvents(message)) {
        // The schedule is read only for events of the right type. The mission must belong to the
        // match whose turn it is now.
        const std::optional<Turn> turn = event->type == type ? FindTurn(message, *event) : std::nullopt;
        if (!turn || turn->match.missionUID != mission.UID)
            continue;
        EventPlay play{.code = event->code, .start = GetStart(*event), .matchStart = UnixTimeSeconds(turn->start), .boss = boss};
        if (boss.empty()) {
            const std::vector<std::string>& stages = turn->match.missionStages;
            const auto stage = std::ranges::find(stages, mission.missionID);
            if (stage == stages.end())
                continue;
            const auto index = static_cast<std::size_t>(stage - stages.begin());
            // GetEarned also stamps the card with this match, which EndEventMission relies on when
            // it adds the medals.
            if (!IsOpen(GetEarned(message, *event, turn->start, stages.size()), consts, index))
                throw Declined("The stage is closed");
            play.stage = static_cast<std::int32_t>(index);
        } else {
            play.bossHealth = GetBossHealth(message, *event, boss);
            if (play.bossHealth <= 0)
                throw Declined("The boss is gone");
        }
        if (event->limitedPlay) {
            Plays plays = GetPlays(message, consts, *event);
            if (plays.left <= 0)
                throw Declined("There are no plays left");
            --plays.left;
            SetPlays(message, *event, plays);
        } else if (energy < 1 || energy > mostEnergy) {
            throw Declined("Nobody can stake so much");
        } else {
            // The discount lowers only the price. A stake of 1 is then free, and the factor below
            // still uses the full stake.
            const std::int32_t discount = IsTweakActive(message, LiveTweakItem::ItemType::NoEventEnergyCost) ? 1 : 0;
            rules.Pay(CardAmount{"commodityEventEnergy", energy - discount}.ToText());
        }
        const bool isOverkill = IsOverkillOn(message, GetOverkillCard(message, *event));
        // A stake of 1 reads the first multiplier, and so does a limited play. Overkill adds its
        // multiplier less one: a factor of 2 with an overkill multiplier of 3 becomes 4.
        const float factor = GetAtOrLast(consts.zombStaminaMultipliers, event->limitedPlay ? 0 : energy - 1, 1.f) +
                             static_cast<float>(isOverkill ? std::max(consts.zombOverKillMultiplier - 1, 0) : 0);
        // The most medals he can bring home. With 10 for the stage and a factor of 2, it is 10 *
        // (2 + 3) = 50.
        play.mostMedals = static_cast<std::int64_t>(
            static_cast<float>(GetAtOrLast<std::int32_t>(consts.zombKillCountLevelAward, play.stage, 0)) * (factor + mostByBuffs));
        play.mostDamagePerSecond = GetMostDamagePerSecond(message.player, rules.GetCatalogue(), factor);
        play.begun = UnixTimeSeconds(message.server.GetTime());
        // There is one record for each player, so beginning another mission replaces the one he
        // hasn't ended.
        message.records.Get<EventPlay>(message.player.publicID) = std::move(play);
        return;
    }
    throw Declined("This isn't played now");
}

void EndEventMission(ServerMessage& message, CardRules& rules, const MetaEndMissionData& end)
{
    const std::optional<EventPlay> play = message.records.Find<EventPlay>(message.player.publicID);
    // Removed before anything is credited and whatever the outcome, so the same mission can't be
    // ended twice. Who quits gets nothing, and his stake isn't returned here.
    message.records.Remove<EventPlay>(message.player.publicID);
    // FindEvent also finds events that are over, which a mission begun shortly before the end
    // needs.
    const LiveEvent event = play ? FindEvent(message, play->code, play->start) : nullptr;
    if (!event || end.reason == MetaReason::Quit)
        return;
    // Who fights may finish. But overkill has gone with the event, and may be that of the next one by now.
    const bool isOver = message.server.GetTime() >= event->GetEnd().Time();
    if (!play->boss.empty()) {
        const std::int64_t damage = GetBossDamage(message, *play, end.raidBossDamage);
        HitBoss(message, *event, play->boss, damage);
        if (!isOver)
            FillOverkill(message, rules, *event, damage);
        return;
    }
    const std::int64_t medals = std::clamp<std::int64_t>(end.killMedals, 0, play->mostMedals);
    const auto stage = static_cast<std::size_t>(play->stage);
    MetaCard& skill = message.player.GetCard("miscZombSkill");
    // The match may have changed during the mission. GetEarned would be wrong here, as it clears
    // the card for the stamps it is given; instead the medals are left out if the card has moved
    // on to another match.
    if (skill.timeStamps.size() > 1 && UnixTimeSeconds(skill.timeStamps[1].Time()) == play->matchStart && stage < skill.genericIntA.size())
        skill.genericIntA[stage] += medals;
    if (medals > 0 && !event->commodityFID.empty()) {
        rules.Give(CardAmount{event->commodityFID, medals}.ToText());
        // The commodity is given either way, but after the end its points have to be credited to
        // the event separately.
        if (isOver)
            CountLatePoints(message, *event, medals);
    }
    if (!isOver)
        FillOverkill(message, rules, *event, medals);
}

#include "standin/messages/EventPlays.described.h"
