/*
 * Turns the server's list of raid bosses into one slot per boss code of the event, and works out
 * chances and values that depend on the level. GetRaidSlots gathers what the bosses share in a
 * Viewer; its FillSlot builds the told bosses of a slot, derives their states, adds the one to
 * come and drops those that escaped. The states rest on the time and data passed in, so slots are
 * a snapshot to be built anew when either changes. Two registrations also fill and clear the
 * global that holds the last found boss.
 */
#include "frontend/raids/RaidSlots.h"

#include <cmath>

#include "analytics/AnalyticsDataManager.h"
#include "data/DataTable.h"
#include "engine/Log.h"
#include "frontend/cartels/CartelData.h"
#include "frontend/events/EventPhase.h"
#include "missions/play/MissionEvent.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "player/ProfileRegistration.h"
#include "tuning/MetaConsts.h"

namespace
{

const DataTable<RaidBossDefinition> definitions(ProfileManager::idBoot4, "RaidBoss.JSON", &RaidBossDefinition::code);

const ResponseRegistration foundLine(MetaMessageResponseID::ResponseRBFound,
                                     [](const JsonValue& line) { foundRaidBoss = ReadRecord<MetaRBFound>(line); });
// Otherwise one profile's find could show up in the next.
const ProfileResetRegistration forget([] { foundRaidBoss = std::nullopt; });

constexpr std::int32_t lastCurveLevel = 49;
constexpr std::chrono::minutes clockLateness{1}; ///< at most. The game's clock is late by what answers take, mostly less than a second

/// The earliest moment for what is no time.
ServerTime ToTime(std::int64_t seconds)
{
    // Times from year 10000 on count as none too; GetState locks a boss without a valid time.
    constexpr std::int64_t end = UnixTimeSeconds(std::chrono::sys_days(std::chrono::year(10'000) / 1 / 1));
    return seconds > 0 && seconds < end ? ServerTime::FromSeconds(seconds) : ServerTime();
}

/// What all bosses of the event depend on.
struct Viewer {
    const CartelData* cartel;
    const MetaID& player;
    DateTime now;
    bool isCartelFighting;

    bool IsReached(const std::optional<ServerTime>& time) const { return time && time->Time() <= now; }
    std::vector<RaidAttack> ReadAttacks(const std::string& json) const;
    RaidBoss MakeBoss(const MetaRaidBoss& told) const;
    RaidBossState GetState(const RaidBoss& boss, std::int64_t ownDamage) const;
    void FillSlot(RaidSlot& slot, const std::vector<MetaRaidBoss>& told) const;
};

std::vector<RaidAttack> Viewer::ReadAttacks(const std::string& json) const
{
    std::vector<MetaRBAttack> told;
    try {
        told = ZubJson::ToObject<std::vector<MetaRBAttack>>(json, ZubJson::JsonLib::MapperJson);
    } catch (const JsonError& error) {
        // Goes on with an empty list, so the boss counts as not attacked.
        Log::Error(fmt::format("The attacks on a raid boss can't be read: {}", error.what()));
    }
    std::vector<RaidAttack> attacks;
    for (MetaRBAttack& attack : told) {
        const MetaID profile(std::move(attack.profile));
        const MetaCartelMember* member = cartel ? cartel->FindMember(profile) : nullptr;
        attacks.push_back({profile, member ? member->name.text : "", attack.attempts, attack.damage, attack.closed});
    }
    std::ranges::stable_sort(attacks, std::greater(), &RaidAttack::damage);
    return attacks;
}

RaidBoss Viewer::MakeBoss(const MetaRaidBoss& told) const
{
    RaidBoss boss{.code = told.code,
                  .timeFoundRaw = told.foundTime,
                  .timeFound = ToTime(told.foundTime),
                  .timeEscapes = ToTime(told.escapeTime),
                  .slot = told.slot,
                  .level = told.level,
                  .hpTotal = told.totalHealth,
                  .hpCurrent = told.health,
                  .rewardTokens = told.tokens,
                  .rewardPlayXP = told.experience,
                  .attacks = ReadAttacks(told.attacks)};
    const auto own = std::ranges::find(boss.attacks, player, &RaidAttack::profileID);
    // An invalid ID must not match an attack without a valid profile. GetState comes last, as it
    // reads the fields set before.
    boss.hasAttacked = player.Valid() && own != boss.attacks.end();
    boss.hasOpenAttack = boss.hasAttacked && !own->isClosed;
    boss.state = GetState(boss, boss.hasAttacked ? own->damage : 0);
    return boss;
}

RaidBossState Viewer::GetState(const RaidBoss& boss, std::int64_t ownDamage) const
{
    using enum RaidBossState;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // A boss found up to a minute ahead of the clock still counts; one further ahead, or without
    // either time, is locked.
    if (boss.timeFound == ServerTime() || boss.timeFound.Time() > now + clockLateness || boss.timeEscapes == ServerTime())
        return Locked;
    const bool isDefeated = boss.hpCurrent <= 0;
    const bool hasEscaped = !isDefeated && IsReached(boss.timeEscapes);
    if (boss.hasOpenAttack && isDefeated) {
        // With a minimum of 5 per cent and 1000 health, 49 damage brings XP and 50 brings tokens.
        const float share = static_cast<float>(consts.raidBossMinRewardDamagePcnt) / 100;
        return static_cast<float>(ownDamage) < share * static_cast<float>(boss.hpTotal) ? Defeated_XPToCollect : Defeated_TokensToCollect;
    }
    if (boss.hasOpenAttack && hasEscaped) {
        // In seconds: with a buffer of 60 and a live cartel event, the state is WaitingForResults
        // 30 seconds after the escape and Escaped_XPToCollect from 60 on.
        const std::chrono::duration<float> since = now - boss.timeEscapes->Time();
        return isCartelFighting && since.count() < consts.raidBossEscapedCollectBuffer ? WaitingForResults : Escaped_XPToCollect;
    }
    if (isDefeated)
        return Historic_Defeated;
    // A boss that still has health and time also counts as escaped for a player whose attack is
    // closed; with an open attack it stays Active.
    return hasEscaped || (boss.hasAttacked && !boss.hasOpenAttack) ? Historic_Escaped : Active;
}

/// One that isn't found yet. It stands behind all others.
RaidBoss MakeNextBoss(const RaidSlot& slot, std::int32_t level)
{
    // The slot must have a definition; GetRaidSlots sees to that.
    const RaidBossDefinition& definition = *slot.definition;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    const std::int64_t health = GetRaidBossValue(level, definition.hp, definition.hpEnd, definition.hpInc, consts.raidBossHPCurve);
    return {.code = definition.code,
            .timeFound = ServerTime(std::chrono::sys_days(std::chrono::year(2099) / 1 / 1)),
            .slot = slot.slotIndex,
            .level = level,
            .hpTotal = health,
            .hpCurrent = health,
            .rewardTokens = GetRaidBossValue(level, definition.coins, definition.coinsEnd, definition.coinsInc, consts.raidBossCoinCurve),
            .rewardPlayXP = definition.xp};
}

void Viewer::FillSlot(RaidSlot& slot, const std::vector<MetaRaidBoss>& told) const
{
    for (const MetaRaidBoss& boss : told)
        if (boss.slot == slot.slotIndex)
            slot.bosses.push_back(MakeBoss(boss));
    if (!slot.bosses.empty()) {
        // Reads the last boss in the server's order, so this must come before the erasing and
        // sorting. After an escape at level 4 the next is level 4 again, after a defeat level 5.
        const RaidBoss& last = slot.bosses.back();
        if (last.state == RaidBossState::Historic_Escaped)
            slot.bosses.push_back(MakeNextBoss(slot, last.level));
        else if (last.state == RaidBossState::Historic_Defeated)
            slot.bosses.push_back(MakeNextBoss(slot, last.level + 1));
    }
    // Drops the escaped ones, save those with an open attack, whose reward is still due.
    std::erase_if(slot.bosses, [this](const RaidBoss& boss) {
        return boss.timeFoundRaw != 0 && IsReached(boss.timeEscapes) && boss.hpCurrent > 0 && !boss.hasOpenAttack;
    });
    if (slot.bosses.empty())
        slot.bosses.push_back(MakeNextBoss(slot, 0));
    std::ranges::stable_sort(slot.bosses, {}, &RaidBoss::timeFound);
}

} // namespace

std::vector<RaidSlot> GetRaidSlots(const EventItem& event, const MetaRBData& data, const CartelData* cartel, const MetaID& player,
                                   DateTime now)
{
    const bool isCartelFighting =
        event.cat == LeaderboardCategory::Cartel && GetPhase(event, now, false).state == EventItem::ActiveState::Live;
    const Viewer viewer{cartel, player, now, isCartelFighting};
    // Data of another event is ignored: then each known boss gets a fresh one at level 0.
    const bool isOfEvent = ToTime(data.timeStamp) == event.date;
    std::vector<RaidSlot> slots;
    for (const std::string& code : event.bosses) {
        RaidSlot& slot = slots.emplace_back(RaidSlot{.slotIndex = static_cast<std::int32_t>(slots.size()),
                                                     .code = code,
                                                     .definition = FindRaidBoss(code),
                                                     .memberCount = cartel ? cartel->cartel.numMembers : 0});
        // An unknown code keeps its slot, without bosses, so that later indices don't shift.
        if (slot.definition)
            viewer.FillSlot(slot, isOfEvent ? data.bosses : std::vector<MetaRaidBoss>());
    }
    return slots;
}

float GetRaidChance(const EventItem& event, const MetaRBData& data, RaidBossDiscoveryLocation where)
{
    // By RaidBossDiscoveryLocation: where the event has its chance, and what the server says.
    constexpr std::size_t none = 6;
    // The first number is the place in bossChances, the second the server's chance; the lookup
    // below throws for a location outside the four.
    const std::array<std::pair<std::size_t, float>, 4> places{
        {{none, 0.f}, {2, data.chanceArena}, {0, data.chanceStory}, {4, data.chancePvP}}};
    const auto& [index, told] = places.at(static_cast<std::size_t>(where));
    // The event's own chances count when the list has exactly six entries.
    const float own = index < none && event.bossChances.size() == none ? event.bossChances[index] : 0;
    return ToTime(data.timeStamp) == event.date ? std::max(own, told) : own;
}

std::int64_t GetRaidBossValue(std::int32_t level, std::int64_t start, std::int64_t end, std::int64_t increment,
                              const std::vector<double>& curve)
{
    if (level < 0)
        return start;
    // Start 100, end 590, increment 20 and no curve: level 10 gives 100 + 100 = 200, level 49
    // gives 590, and level 52 gives 590 + 3 * 20 = 650.
    if (level > lastCurveLevel)
        return end + increment * (level - lastCurveLevel);
    // A curve that is too short goes on with its last factor.
    const double factor = curve.empty() ? 1 : curve[std::min<std::size_t>(level, curve.size() - 1)];
    const double rise = std::nearbyint(static_cast<double>(end - start) / lastCurveLevel * level * factor);
    return static_cast<std::int64_t>(static_cast<double>(start) + rise);
}

const RaidBossDefinition* FindRaidBoss(std::string_view code)
{
    return definitions.Find(code);
}

std::string RaidBoss::BuildRBPack() const
{
    // The raw time is kept, as the lookup by pack compares it exactly.
    return fmt::format("{}:{}:{}:{}", code, level, slot, timeFoundRaw);
}

// ---- A slot

std::int32_t RaidSlot::GetVisibleBossCount() const
{
    // With the first open attack on the third of five bosses this gives 3.
    const auto open = std::ranges::find(bosses, true, &RaidBoss::hasOpenAttack);
    return static_cast<std::int32_t>(open == bosses.end() ? bosses.size() : open - bosses.begin() + 1);
}

const RaidBoss* RaidSlot::GetCurrent(std::int32_t historicDelta) const
{
    // Behind one whose reward the player must take first there is nothing to see.
    const std::int32_t last = GetVisibleBossCount() - 1;
    // With three visible, 0 gives the third, 1 the second and 5 the first; a negative delta gives
    // the third.
    return last < 0 ? nullptr : &bosses[static_cast<std::size_t>(std::clamp(last - historicDelta, 0, last))];
}

const RaidBoss* RaidSlot::GetAtLevelAndTimeFound(std::int32_t level, std::int64_t timeFound) const
{
    const auto found = std::ranges::find_if(bosses, [&](const RaidBoss& boss) {
        // A boss on which the player's attack is closed is passed over, being done for him.
        return boss.level == level && boss.timeFoundRaw == timeFound && (!boss.hasAttacked || boss.hasOpenAttack);
    });
    return found == bosses.end() ? nullptr : &*found;
}

// The pack's code isn't compared. The pointer goes into slots and is valid as long as they stay
// unchanged.
const RaidBoss* FindRaidBoss(const std::vector<RaidSlot>& slots, std::string_view rbPack)
{
    const auto pack = ExtractRBPack(rbPack);
    if (!pack || pack->slot < 0 || pack->slot >= std::ssize(slots))
        return nullptr;
    return slots[static_cast<std::size_t>(pack->slot)].GetAtLevelAndTimeFound(pack->level, pack->timeFound);
}

#include "frontend/raids/RaidSlots.described.h"
