/*
 * Keeps how much of each commodity a player has gained in each hour, and adds it up for a span of
 * time. Note compares his cards before and after a message and adds what has grown to the current
 * hour; Backdate moves part of that to an earlier one. GetGainInSpan sums the noted hours, and for
 * made-up players adds a gain that is calculated from the time alone, so that nothing needs to be
 * stored for it.
 */
#include "standin/CardGains.h"

#include <cmath>
#include <numbers>

#include "core/Hashes.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"

namespace
{

std::int64_t GetHour(DateTime time)
{
    return std::chrono::floor<std::chrono::hours>(time.time_since_epoch()).count();
}

/// About how much of it a made-up player gains in a day. Others see how many trophies he owns: he has won them in two months.
double GetMadeUpPace(const ServerPlayer& player, const std::string& commodity)
{
    // Somebody with 600 trophies gains about 10 a day.
    if (commodity == "commodityTrophy")
        return static_cast<double>(player.GetAmount(commodity)) / 60;
    const double inOneMission = commodity == "commodityXP" ? 8 : 1;
    return inOneMission * player.madeUpPace;
}

/// What he has gained since 2020. He has better and worse weeks.
std::int64_t GetMadeUpGain(const ServerPlayer& player, const std::string& commodity, DateTime time)
{
    constexpr DateTime begin = std::chrono::sys_days(std::chrono::year(2020) / 1 / 1);

    // The same player and commodity give the same seed, so two calls for different moments lie on
    // the same curve and can be subtracted.
    const std::uint32_t seed = static_cast<std::uint32_t>(StringHelper::GetHashCode(player.publicID + commodity)) % 1000;
    const double days = std::chrono::duration<double, std::chrono::days::period>(std::max(time, begin) - begin).count();
    const double wave = 2 * std::numbers::pi / (5 + seed % 7); // He is at his best every 5 to 11 days.
    // The slope of this is the pace times 1 + 0.9 * cos(...), so between 0.1 and 1.9 times the
    // pace. With a factor of 1 or more in place of 0.9 his gains would stand still or even shrink
    // at times.
    return std::llround(GetMadeUpPace(player, commodity) * (days + 0.9 / wave * std::sin(wave * days + seed)));
}

/// They stay in the order of their hours.
void Add(std::vector<CardGain>& gains, std::int64_t count, DateTime time)
{
    const std::int64_t hour = GetHour(time);
    // The binary search relies on the order, and inserting at the place it finds keeps that order.
    auto gain = std::ranges::lower_bound(gains, hour, {}, &CardGain::hour);
    if (gain == gains.end() || gain->hour != hour)
        gain = gains.insert(gain, {hour});
    gain->count += count;
    gain->last = UnixTimeSeconds(time);
}

} // namespace

bool CardGains::Note(ServerMessage& message, const ServerPlayer& before, const ServerPlayer& now)
{
    bool hasGained = false;
    for (const MetaCard& card : now.cards) {
        // Cards are matched by their own id, not by their kind. One that wasn't there before
        // counts from 0.
        const auto old = std::ranges::find_if(before.cards, [&](const MetaCard& each) { return each.iID == card.iID; });
        const std::int64_t count = card.value - (old == before.cards.end() ? 0 : old->value);
        // A card that goes from 10 to 25 brings 15; one that has shrunk was spent from and is
        // skipped.
        if (count <= 0 || !card.fID.starts_with("commodity"))
            continue;
        Add(message.records.Get<CardGains>(now.publicID).byCommodity[card.fID], count, message.server.GetTime());
        hasGained = true;
    }
    return hasGained;
}

void CardGains::Backdate(ServerMessage& message, const std::string& commodity, std::int64_t count, DateTime time)
{
    std::vector<CardGain>& gains = message.records.Get<CardGains>(message.player.publicID).byCommodity[commodity];
    // For 100 backdated, the earlier hour gets +100 and the present one -100. When Note then adds
    // the 100 of this message, the present hour is back at 0.
    Add(gains, count, time);
    Add(gains, -count, message.server.GetTime()); // Where Note will put them when the message is done.
}

GainInSpan GetGainInSpan(const ServerMessage& message, const ServerPlayer& player, const std::string& commodity, DateTime from, DateTime to)
{
    // Without this, made-up players would already have gains from hours that are still to come.
    to = std::min(to, message.server.GetTime());
    GainInSpan sum{.last = from};
    // Equal or reversed limits would give them zero or a negative gain.
    if (player.madeUpPace > 0 && from < to)
        sum = {GetMadeUpGain(player, commodity, to) - GetMadeUpGain(player, commodity, from), std::chrono::floor<std::chrono::hours>(to)};
    const std::optional<CardGains> gains = message.records.Find<CardGains>(player.publicID);
    // An hour counts whole or not at all. From 10:30 to 12:00 only the hour that begins at 11:00
    // does.
    if (const std::vector<CardGain>* noted = gains ? gains->byCommodity.TryGet(commodity) : nullptr)
        for (const CardGain& gain : *noted)
            if (const DateTime begin{std::chrono::hours(gain.hour)}; begin >= from && begin < to) {
                sum.count += gain.count;
                sum.last = std::max(sum.last, DateTime(std::chrono::seconds(gain.last)));
            }
    return sum;
}

std::int64_t GetGain(const ServerMessage& message, const ServerPlayer& player, const std::string& commodity, DateTime from, DateTime to)
{
    return GetGainInSpan(message, player, commodity, from, to).count;
}

#include "standin/CardGains.described.h"
