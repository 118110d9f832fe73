/*
 * Runs raids: bosses are placed in the slots of a raid event, lose health to the players, and
 * bring rewards once they are beaten or have escaped. A RaidRecord holds the bosses of one owner,
 * a player or a whole cartel, and a RaidHunt holds one player's luck in finding them; both belong
 * to the event whose start they name. Bosses come from a roll after a mission, from a purchase or
 * from FindBoss, and all of these go through PlaceBoss. HitBoss notes the damage, and RBClose or
 * PayBosses then pays through TakeReward, which marks the attack so that it pays once.
 */
#include "standin/messages/RaidBosses.h"

#include <random>
#include <ranges>

#include "analytics/AnalyticsDataManager.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/buffs/BuffStats.h"
#include "core/Rand.h"
#include "frontend/events/EventItem.h"
#include "frontend/raids/RaidSlots.h"
#include "missions/data/MetaMissionData.h"
#include "missions/play/MissionEvent.h"
#include "player/CardAmount.h"
#include "standin/CardRules.h"
#include "standin/DataFolder.h"
#include "standin/StandIn.h"
#include "standin/messages/EventMessages.h"
#include "standin/messages/MissionMessages.h"
#include "standin/players/ServerCartel.h"

namespace
{

constexpr std::chrono::hours stay(2); ///< until a boss escapes

bool IsVIP(const ServerMessage& message)
{
    return message.player.Has(VIPManager::subscriptionCard);
}

// Serves as the identity of an event in RaidRecord and RaidHunt: one with another start belongs to
// another raid.
std::int64_t GetStart(const EventItem& event)
{
    return UnixTimeSeconds(event.date.Time());
}

// The attacks are kept in the boss as JSON text, empty while there are none. This gives a copy, so
// a change is lost unless WriteAttacks puts it back.
std::vector<MetaRBAttack> ReadAttacks(const MetaRaidBoss& boss)
{
    return boss.attacks.empty() ? std::vector<MetaRBAttack>() : FromJson<std::vector<MetaRBAttack>>(boss.attacks);
}

void WriteAttacks(MetaRaidBoss& boss, const std::vector<MetaRBAttack>& attacks)
{
    boss.attacks = ZubJson::ToJson(attacks, ZubJson::JsonLib::MapperJson);
}

// Adds an entry without damage for a player who has none. The reference lasts until the list
// grows, so it has to be fetched anew after another player's entry may have been added.
MetaRBAttack& GetAttack(std::vector<MetaRBAttack>& attacks, const std::string& player)
{
    const auto own = std::ranges::find(attacks, player, &MetaRBAttack::profile);
    return own != attacks.end() ? *own : attacks.emplace_back(MetaRBAttack{.profile = player});
}

// A boss is gone in the very second of his escape, not just after it.
bool IsActive(const MetaRaidBoss& boss, DateTime now)
{
    return boss.health > 0 && boss.escapeTime > UnixTimeSeconds(now);
}

/// Members that nobody plays have done at most so much by then, which is a share of his health.
void LetOthersFight(const ServerMessage& message, MetaRaidBoss& boss, const ServerCartel& cartel)
{
    constexpr double mostOfAll = 0.4;

    std::vector<std::string> others;
    for (const auto& [member, record] : cartel.members)
        if (cartel.IsResident(member))
            others.push_back(member);
    // Players with a made-up pace fight here like the residents, and PayBosses leaves them out
    // when it pays.
    for (const ServerPlayer* player : cartel.GetPlayers(message))
        if (player->madeUpPace > 0)
            others.push_back(player->publicID);
    if (others.empty())
        return;
    std::vector<MetaRBAttack> attacks = ReadAttacks(boss);
    // How much of the boss's stay has passed, from 0 to 1. The lower limit of one second avoids a
    // division by zero for a boss who was found in the second in which he escapes.
    const double share = std::clamp(static_cast<double>(UnixTimeSeconds(message.server.GetTime()) - boss.foundTime) /
                                        static_cast<double>(std::max<std::int64_t>(boss.escapeTime - boss.foundTime, 1)),
                                    0., 1.);
    // The total that each should have reached by now, not a step. With 1000 health, two such
    // members and half of the time gone, it is 0.4 * 0.5 * 1000 / 2 = 100 for each.
    const auto done =
        static_cast<std::int64_t>(mostOfAll * share * static_cast<double>(boss.totalHealth) / static_cast<double>(others.size()));
    for (const std::string& member : others) {
        MetaRBAttack& attack = GetAttack(attacks, member);
        // Adds just what is missing from that total, so that a repeated call at the same time
        // changes nothing: with 100 due and 60 done, 40 more. The upper limit keeps the boss's
        // health from falling below zero when the players have already done most of the work.
        const std::int64_t more = std::clamp<std::int64_t>(done - attack.damage, 0, boss.health);
        attack.attempts += more > 0;
        attack.damage += more;
        boss.health -= more;
    }
    // Takes out the entries that GetAttack has added for members whose total is still zero.
    std::erase_if(attacks, [](const MetaRBAttack& attack) { return attack.damage == 0; });
    WriteAttacks(boss, attacks);
}

/// By whom its bosses are kept. Empty for a player without the cartel that it takes.
std::string GetOwner(const ServerMessage& message, const EventItem& event)
{
    if (event.cat != LeaderboardCategory::Cartel)
        return message.player.publicID;
    // An ID whose cartel can't be found counts as no cartel.
    const std::string cartel = message.player.GetText("CartelUID");
    return ServerCartel::Find(message, cartel) ? cartel : "";
}

/// Throws a ServerRefusal if he is in no cartel.
RaidRecord& GetRecord(ServerMessage& message, const EventItem& event)
{
    const std::string owner = GetOwner(message, event);
    if (owner.empty())
        throw Declined("He is in no cartel");
    auto& record = message.records.Get<RaidRecord>(owner);
    // The record is still that of another raid. It is paid first and then replaced by one without
    // bosses.
    if (record.event != GetStart(event)) {
        PayEndedEvents(message); // Or what the last raid has brought would be lost.
        record = {.event = GetStart(event)};
    }
    // There is no timer for the others' damage. It is brought up to date whenever the record is
    // asked for, so whoever needs the current health has to come through here.
    if (const auto cartel = event.cat == LeaderboardCategory::Cartel ? ServerCartel::Find(message, owner) : std::nullopt)
        for (MetaRaidBoss& boss : record.bosses)
            if (IsActive(boss, message.server.GetTime()))
                LetOthersFight(message, boss, *cartel);
    return record;
}

// A pack names a boss by code, slot, level and the time when he was found, and all four must fit.
// Null for a text that can't be read as a pack. The pointer leads into the record and may dangle
// once another boss is added.
MetaRaidBoss* FindByPack(RaidRecord& record, const std::string& pack)
{
    const std::optional<RaidBossPack> wanted = ExtractRBPack(pack);
    const auto boss = std::ranges::find_if(record.bosses, [&](const MetaRaidBoss& each) {
        return wanted && each.code == wanted->code && each.slot == wanted->slot && each.level == wanted->level &&
               each.foundTime == wanted->timeFound;
    });
    return boss == record.bosses.end() ? nullptr : &*boss;
}

// Reads the file again at each call. Nothing if the file is missing or doesn't have the code.
std::optional<RaidBossDefinition> FindDefinition(const ServerMessage& message, const std::string& code)
{
    const std::optional<std::string> json = message.server.GetData().Read("RaidBoss.JSON");
    for (RaidBossDefinition& boss : json ? FromJson<std::vector<RaidBossDefinition>>(*json) : std::vector<RaidBossDefinition>())
        if (boss.code == code)
            return std::move(boss);
    return std::nullopt;
}

/// Null if none was found there yet.
const MetaRaidBoss* FindLast(const RaidRecord& record, std::size_t slot)
{
    // Bosses are added at the end and stay in the record when they are gone, so the search from
    // the back meets the latest one of the slot first.
    const auto last = std::ranges::find(record.bosses.rbegin(), record.bosses.rend(), static_cast<std::int32_t>(slot), &MetaRaidBoss::slot);
    return last == record.bosses.rend() ? nullptr : &*last;
}

/// Who can be found in that slot now. Nothing if the last one is still there, or if there is no such slot.
std::optional<RaidBossDefinition> FindNext(ServerMessage& message, const EventItem& event, std::size_t slot)
{
    // GetRecord comes first because it lets the others fight, which may have just beaten the last
    // boss and so freed the slot.
    const MetaRaidBoss* last = FindLast(GetRecord(message, event), slot);
    const DateTime now = message.server.GetTime();
    // Even a boss who is gone blocks his slot for the second in which he was found. That time is
    // part of his pack, and two bosses with the same pack couldn't be told apart.
    if (slot >= event.bosses.size() || (last && (IsActive(*last, now) || last->foundTime == UnixTimeSeconds(now))))
        return std::nullopt;
    return FindDefinition(message, event.bosses[slot]);
}

/// Null if nobody can be found in that slot.
const MetaRaidBoss* PlaceBoss(ServerMessage& message, const EventItem& event, std::size_t slot)
{
    const std::optional<RaidBossDefinition> definition = FindNext(message, event, slot);
    if (!definition)
        return nullptr;
    RaidRecord& record = GetRecord(message, event);
    const MetaRaidBoss* last = FindLast(record, slot);
    const DateTime now = message.server.GetTime();
    // The first one in a slot has level 0. After a beaten boss of level 3 comes one of level 4,
    // but after one of level 3 who escaped comes level 3 again.
    const std::int32_t level = last ? last->level + (last->health <= 0) : 0;
    const CardRules rules(message, message.player);
    const MetaConsts& consts = rules.GetConsts();
    const std::int64_t health = GetRaidBossValue(level, definition->hp, definition->hpEnd, definition->hpInc, consts.raidBossHPCurve);
    // Adding may move the whole list, so what was needed of the last boss has been read before.
    // The escape is no later than the end of the event: a boss found half an hour before it stays
    // for half an hour, not for two.
    record.bosses.push_back({.foundTime = UnixTimeSeconds(now),
                             .escapeTime = UnixTimeSeconds(std::min(now + stay, event.GetEnd().Time())),
                             .slot = static_cast<std::int32_t>(slot),
                             .code = definition->code,
                             .level = level,
                             .totalHealth = health,
                             .health = health,
                             .tokens = static_cast<std::int32_t>(GetRaidBossValue(level, definition->coins, definition->coinsEnd,
                                                                                  definition->coinsInc, consts.raidBossCoinCurve)),
                             .experience = static_cast<std::int32_t>(definition->xp)});
    // Valid until the next boss is added to this record.
    return &record.bosses.back();
}

/// In per cent, if the event tells how likely bosses are found there. Each miss raises it until the player finds one.
float GetChance(const EventItem& event, RaidBossDiscoveryLocation where, std::int32_t misses)
{
    using enum RaidBossDiscoveryLocation;
    const auto [first, increase] = where == arena ? event.GetRaidBossChances_Arena()
                                   : where == pvp ? event.GetRaidBossChances_PvP()
                                                  : event.GetRaidBossChances_Campaign();
    // With 10 at first and an increase of 5, three misses give 25. It stops at 100.
    return std::min(first + increase * static_cast<float>(misses), 100.f);
}

void Tell(ServerMessage& message, const EventItem& event, std::vector<MetaRaidBoss> bosses)
{
    const RaidHunt hunt = message.records.Find<RaidHunt>(message.player.publicID).value_or(RaidHunt());
    const auto getChance = [&](RaidBossDiscoveryLocation where) {
        // Misses from another raid don't count for this one.
        return GetChance(event, where, hunt.event == GetStart(event) ? hunt.misses : 0);
    };
    message.ReplyRecord(MetaRBData{.timeStamp = GetStart(event),
                                   .bosses = std::move(bosses),
                                   .chanceStory = getChance(RaidBossDiscoveryLocation::campaign),
                                   .chancePvP = getChance(RaidBossDiscoveryLocation::pvp),
                                   .chanceArena = getChance(RaidBossDiscoveryLocation::arena)});
}

/// In which the player can find bosses. Null if there is none, or if he lacks the cartel that it takes.
LiveEvent FindRaid(const ServerMessage& message)
{
    const LiveEvent event = FindLiveEvent(message, LeaderboardEventType::RaidBoss);
    return event && !GetOwner(message, *event).empty() ? event : nullptr;
}

/// Throws a ServerRefusal if none is on.
LiveEvent GetRaid(const ServerMessage& message)
{
    if (LiveEvent event = FindLiveEvent(message, LeaderboardEventType::RaidBoss))
        return event;
    throw Declined("There is no raid now");
}

// ---- What players ask

const MessageRegistration getAll("RBsQ", [](ServerMessage& message) {
    const LiveEvent event = FindRaid(message);
    if (!event)
        return;
    // LookForBoss does nothing without a hunt for the current raid, so a player's missions can
    // find bosses only after his game has asked this. A hunt left from another raid starts again
    // without misses.
    RaidHunt& hunt = message.records.Get<RaidHunt>(message.player.publicID);
    if (hunt.event != GetStart(*event))
        hunt = {.event = GetStart(*event)};
    Tell(message, *event, GetRecord(message, *event).bosses);
});
/// Their packs are joined by "&".
const MessageRegistration getSome("RBQ", [](ServerMessage& message) {
    const LiveEvent event = GetRaid(message);
    RaidRecord& record = GetRecord(message, *event);
    std::vector<MetaRaidBoss> named;
    // A pack that fits no boss is left out without a refusal.
    for (const auto pack : std::views::split(message.s.at(0), '&'))
        if (const MetaRaidBoss* boss = FindByPack(record, std::string(pack.begin(), pack.end())))
            named.push_back(*boss);
    Tell(message, *event, std::move(named));
});

const MessageRegistration buy("RBBuy", [](ServerMessage& message) {
    CardRules rules(message);
    const LiveEvent event = GetRaid(message);
    const std::vector<std::string>& costs = rules.GetConsts().raidBossUnlockCost;
    if (!event->payUnlockRB || costs.empty())
        throw Declined("Bosses aren't sold");
    // A negative number becomes a huge one here, which FindNext turns down like any other slot
    // that the event doesn't have.
    const auto slot = static_cast<std::size_t>(message.i.at(0));
    if (PlaceBoss(message, *event, slot)) {
        rules.Pay(costs.front());
        message.AddLine(MetaMessageResponseID::ResponseIDidIt, "D", "");
    } // Or somebody was quicker, which costs him nothing.
    // Looked up anew rather than taken from PlaceBoss, so that a player who came too late still
    // sees the boss that is there.
    const MetaRaidBoss* boss = FindLast(GetRecord(message, *event), slot);
    Tell(message, *event, boss ? std::vector{*boss} : std::vector<MetaRaidBoss>());
});

/// What a boss who is no more brings somebody who has fought him.
struct BossReward {
    std::int64_t experience = 0, tokens = 0;
};

/// Takes it. Nothing if he has it already, or if the boss is still there.
std::optional<BossReward> TakeReward(MetaRaidBoss& boss, const std::string& player, const MetaConsts& consts, DateTime now)
{
    std::vector<MetaRBAttack> attacks = ReadAttacks(boss);
    const auto own = std::ranges::find(attacks, player, &MetaRBAttack::profile);
    // Someone who hasn't fought the boss gets nothing either.
    if (own == attacks.end() || own->closed || IsActive(boss, now))
        return std::nullopt;
    // Marks the copy, which has to be written back below. Without that the same reward could be
    // taken again and again.
    own->closed = true;
    // Experience goes to whoever has fought, even if the boss escaped. Tokens need a beaten boss
    // and enough damage: with 5 per cent and 1000 health in all, 50 damage brings them and 49
    // doesn't.
    const std::int64_t least = boss.totalHealth * consts.raidBossMinRewardDamagePcnt / 100;
    const bool isVictory = boss.health <= 0 && own->damage >= least;
    WriteAttacks(boss, attacks);
    return BossReward{boss.experience, isVictory ? boss.tokens : 0};
}

// Leaves out what is zero, so the list may be empty. Tokens are paid in the event's own commodity,
// and left out if it has none.
std::vector<std::string> WriteReward(const BossReward& reward, const EventItem& event)
{
    std::vector<std::string> rewards;
    if (reward.tokens > 0 && !event.commodityFID.empty())
        rewards.push_back(CardAmount{event.commodityFID, reward.tokens}.ToText());
    if (reward.experience > 0)
        rewards.push_back(CardAmount{"commodityXP", reward.experience}.ToText());
    return rewards;
}

/// The one that is on, or was the last. Throws a ServerRefusal if there was none.
LiveEvent GetLastRaid(const ServerMessage& message)
{
    LiveEvent last;
    // Of the raids that have begun, the one with the latest start, whether or not it is over.
    for (const LiveEvent& event : ReadEvents(message))
        if (event->type == LeaderboardEventType::RaidBoss && event->date.Time() <= message.server.GetTime() &&
            (!last || last->date < event->date))
            last = event;
    if (!last)
        throw Declined("There is no raid now");
    return last;
}

const MessageRegistration close("RBClose", [](ServerMessage& message) {
    CardRules rules(message);
    const LiveEvent event = GetLastRaid(message); // Its bosses show a little longer.
    const DateTime now = message.server.GetTime();
    MetaRaidBoss* boss = FindByPack(GetRecord(message, *event), message.s.at(0));
    // An unknown pack, a boss who is still there and a reward already taken all end in the same
    // refusal.
    const auto reward = boss ? TakeReward(*boss, message.player.publicID, rules.GetConsts(), now) : std::nullopt;
    if (!reward)
        throw Declined("There is nothing to collect");
    for (const std::string& each : WriteReward(*reward, *event))
        rules.Give(each);
    // The second of the end counts as over, which fits the bosses, whose escape is no later than
    // that.
    if (now >= event->GetEnd().Time())
        CountLatePoints(message, *event, reward->tokens);
    Tell(message, *event, {*boss});
});

// A mission that was lost still gives a chance, but one that was quit doesn't, nor does a themed
// one. Whatever isn't an arena mission counts as campaign; matches between players aren't told
// apart here.
const MissionEndRegistration meet([](ServerMessage& message, const MetaMissionData& mission, const MetaEndMissionData& end) {
    const std::string& type = mission.resolvedMissionType;
    if (end.reason != MetaReason::Quit && !ThemeManager::GetIsThemedMissionType(type))
        LookForBoss(message,
                    type == MissionWords::arenaMissionType ? RaidBossDiscoveryLocation::arena : RaidBossDiscoveryLocation::campaign,
                    end.raidBossChance);
});

} // namespace

// Gives 0 for a boss who is unknown, beaten or gone. Refuses a player without the cartel that the
// event takes, as GetRecord does, while HitBoss just returns.
std::int64_t GetBossHealth(ServerMessage& message, const EventItem& event, const std::string& pack)
{
    const MetaRaidBoss* boss = FindByPack(GetRecord(message, event), pack);
    return boss && IsActive(*boss, message.server.GetTime()) ? boss->health : 0;
}

void HitBoss(ServerMessage& message, const EventItem& event, const std::string& pack, std::int64_t damage)
{
    const std::string owner = GetOwner(message, event); // Somebody may have thrown him out of his cartel meanwhile.
    // Looks without GetRecord, which would throw for a player without a cartel and would replace
    // the record of another raid. This is a copy for the check; the boss to be changed comes from
    // Get below.
    const auto known = owner.empty() ? std::nullopt : message.records.Find<RaidRecord>(owner);
    if (!known || known->event != GetStart(event))
        return;
    MetaRaidBoss* boss = FindByPack(message.records.Get<RaidRecord>(owner), pack);
    if (!boss)
        return;
    std::vector<MetaRBAttack> attacks = ReadAttacks(*boss);
    MetaRBAttack& attack = GetAttack(attacks, message.player.publicID);
    ++attack.attempts;
    // Counts in full, though the boss loses no more than he has: a hit of 50 on 30 health notes 50
    // damage and leaves 0.
    attack.damage += damage;
    boss->health -= std::min(damage, boss->health);
    WriteAttacks(*boss, attacks);
}

// Places a boss in the first free slot with that code, or in the first free slot at all if the
// code is empty. Gives his pack, or an empty text if there is no raid for the player or nobody can
// be found.
std::string FindBoss(ServerMessage& message, const std::string& code)
{
    const LiveEvent event = FindRaid(message);
    if (!event)
        return "";
    for (std::size_t slot = 0; slot < event->bosses.size(); ++slot)
        if (code.empty() || event->bosses[slot] == code)
            if (const MetaRaidBoss* boss = PlaceBoss(message, *event, slot))
                return fmt::format("{}:{}:{}:{}", boss->code, boss->level, boss->slot, boss->foundTime);
    return "";
}

// Fills in the chance and its parts, but not the roll itself. A base of 20 with a bonus of 50 per
// cent gets 10 from perks, and a VIP boost of 5 makes it 35 in all.
MetaRBFound MakeRoll(const ServerMessage& message, float chance, std::int32_t perkBonus)
{
    constexpr std::int32_t highestBonus = 100;
    const CardRules rules(message, message.player);
    const std::int32_t bonus = rules.CountBuff(BuffStats::RaidBossChanceHash, perkBonus, highestBonus);
    // Each part takes no more than is left up to 100. A base of 80 with a bonus of 100 per cent
    // gets 20 rather than 80, and nothing remains for the VIP boost.
    const float perks = std::min(chance * static_cast<float>(bonus) / 100, 100 - chance);
    const float luck = IsVIP(message) ? std::min(rules.GetConsts().raidBossVIPBoost, 100 - chance - perks) : 0;
    return {.chanceBase = chance, .chancePerk = perks, .chanceVIP = luck, .chanceTotal = chance + perks + luck};
}

void LookForBoss(ServerMessage& message, RaidBossDiscoveryLocation where, std::int32_t perkBonus)
{
    const std::optional<RaidHunt> known = message.records.Find<RaidHunt>(message.player.publicID);
    const LiveEvent event = known ? FindRaid(message) : nullptr;
    // Without a hunt for this raid nothing is rolled, and no miss is counted.
    if (!event || known->event != GetStart(*event))
        return;
    std::optional<RaidBossDefinition> next;
    // Makes sure that there is somebody to find before rolling. If all slots are taken, the
    // player's misses stay as they are.
    for (std::size_t slot = 0; slot < event->bosses.size() && !next; ++slot)
        next = FindNext(message, *event, slot);
    if (!next)
        return;
    const float ofBoss = where == RaidBossDiscoveryLocation::arena ? next->chanceArena
                         : where == RaidBossDiscoveryLocation::pvp ? next->chancePVP
                                                                   : next->chanceStory;
    // The event's own chances go first, and they alone grow with the misses. Otherwise the boss
    // who would come next tells how likely he is.
    MetaRBFound roll = MakeRoll(message, event->GetHasBossChances() ? GetChance(*event, where, known->misses) : ofBoss, perkBonus);
    roll.spun = Rand::RandClass(std::random_device()()).RandomFloat(100);
    // A roll equal to the chance is a miss.
    const bool isFound = roll.spun < roll.chanceTotal;
    // Without a code it tries the slots in the same order as the loop above, so the boss placed is
    // the one whose chances were rolled for.
    if (isFound)
        roll.rbPack = FindBoss(message, "");
    auto& hunt = message.records.Get<RaidHunt>(message.player.publicID);
    hunt.misses = isFound ? 0 : hunt.misses + 1;
    // The place and the bonus are kept with it, so that LookAgain can repeat this roll under the
    // same conditions.
    hunt.canTryAgain = !isFound;
    hunt.place = where;
    hunt.perkBonus = perkBonus;
    // If the event has no chances of its own, the player isn't told of a miss.
    if (isFound || event->GetHasBossChances())
        message.AddRecord(MetaMessageResponseID::ResponseRBFound, roll);
}

void LookAgain(ServerMessage& message)
{
    const std::optional<RaidHunt> hunt = message.records.Find<RaidHunt>(message.player.publicID);
    if (!hunt || !hunt->canTryAgain)
        throw Declined("There is no other try");
    LookForBoss(message, hunt->place, hunt->perkBonus);
    // Has to come after the roll, since another miss sets it again and would allow one try after
    // the other.
    message.records.Get<RaidHunt>(message.player.publicID).canTryAgain = false;
}

void PayBosses(ServerMessage& message, const EventItem& event)
{
    // The same owners as in GetOwner: cartels for a cartel event, otherwise the players
    // themselves.
    std::vector<std::string> owners;
    if (event.cat == LeaderboardCategory::Cartel)
        for (const ServerCartel& cartel : ServerCartel::GetAll(message))
            owners.push_back(cartel.id);
    else
        for (const auto& [login, player] : message.server.GetPlayers().GetAll())
            owners.push_back(player.publicID);
    // Needed for the constants alone. The player of this message needn't be among those who are
    // paid.
    const CardRules rules(message, message.player);
    const DateTime now = message.server.GetTime();
    // Added up over all bosses, so that a player gets one message. One boss with 100 experience
    // and 20 tokens and an escaped one with 100 experience make 200 and 20.
    Map<std::string, BossReward> owed; // By players.
    for (const std::string& owner : owners) {
        // GetRecord wouldn't do here, as it finds the owner from the message's player and replaces
        // the record of another raid. Here such a record is passed over.
        const std::optional<RaidRecord> known = message.records.Find<RaidRecord>(owner);
        if (!known || known->event != GetStart(event))
            continue;
        // ReadAttacks gives a copy, so TakeReward may rewrite the boss's attacks while this loop
        // goes through them.
        for (MetaRaidBoss& boss : message.records.Get<RaidRecord>(owner).bosses)
            for (const MetaRBAttack& attack : ReadAttacks(boss)) {
                // Looked up among all players, not in the cartel, so somebody who has left it
                // since is still paid. Names without a player get nothing.
                const ServerPlayer* player = message.server.GetPlayers().FindPublic(attack.profile);
                const auto reward =
                    player && player->madeUpPace == 0 ? TakeReward(boss, attack.profile, rules.GetConsts(), now) : std::nullopt;
                // Also the case for those who have already collected with RBClose, so nobody is
                // paid twice.
                if (!reward)
                    continue;
                owed[attack.profile].experience += reward->experience;
                owed[attack.profile].tokens += reward->tokens;
            }
    }
    for (const auto& [player, reward] : owed) {
        // Just the tokens count as points. Somebody who is owed experience alone gets the message
        // without them.
        if (reward.tokens > 0)
            CountPostedPoints(message, player, event, reward.tokens);
        SendPrize(message, player, event, "TX_INBOXMESSAGE_EventLeft_Desc", WriteReward(reward, event));
    }
}

#include "standin/messages/RaidBosses.described.h"
