/*
 * Places an event on the server's clock as unknown, future, preview, live, finished or past, and
 * words that for screens and the map. The GetPhase that takes a moment does the comparing; the
 * other one feeds it the current time and the player's VIP status. The texts start from its result
 * or from a state that the caller names, and get the remaining time in place of "<VALUE>". Limited
 * plays are counted apart from the phase, in periods from the event's start.
 */
#include "frontend/events/EventPhase.h"

#include "cards/VIPManager.h"
#include "frontend/events/points/RewardTrack.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"

using State = EventItem::ActiveState;
using Extended = EventItem::ActiveStateExt;

namespace
{

/// After an event's end.
std::chrono::days GetTimeToCollect()
{
    // Needs the loaded constants: GetPhase checks isLoaded before it asks, and GetCollectText asks
    // only once GetPhase has said Finished.
    return std::chrono::days(MetaConstsManager::metaConsts->leaderboardsEvent_DaysFinished);
}

const char* GetStateKey(Extended state)
{
    switch (state) {
    case Extended::Preview_ToVIP:
        return "TX_EVENTMISSION_SHOWCASE_Timer_PreviewToVIP";
    case Extended::Preview_ToAll:
        return "TX_EVENTMISSION_SHOWCASE_Timer_PreviewToAll";
    case Extended::Live:
        return "TX_EVENTMISSION_SHOWCASE_Timer_Live";
    case Extended::Live_VIPOnly:
        return "TX_EVENTMISSION_SHOWCASE_Timer_LiveVIPOnly";
    case Extended::Live_AccessIn:
        return "TX_EVENTMISSION_SHOWCASE_Timer_LiveAccessIn";
    case Extended::Finished:
        return "TX_EVENTMISSION_SHOWCASE_Timer_Finished";
    default:
        return nullptr;
    }
}

} // namespace

EventPhase GetPhase(const EventItem& event, DateTime now, bool isVIP)
{
    if (!*MetaConstsManager::isLoaded)
        return {};
    const std::chrono::days preview(event.previewDays);
    const DateTime start = event.date.Time();
    const DateTime end = event.GetEnd().Time();
    // Each span includes its first moment and excludes its last. With previewDays 2 and a start on
    // the 10th at 0:00, the preview runs from the 8th at 0:00 until just before the start.
    if (now < start - preview)
        return {.state = State::Future, .extended = Extended::Future};
    if (now < start)
        return {.state = State::Preview,
                .extended = event.durationHoursShowcaseVIP > 0 ? Extended::Preview_ToVIP : Extended::Preview_ToAll,
                .left = start - now};
    if (now < end) {
        // VIPs get in first. With 24 hours of showcase in an event of 72, others see Live_AccessIn
        // for the first 24 and Live for the remaining 48.
        const DateTime openForAll = start + std::chrono::hours(event.durationHoursShowcaseVIP);
        if (isVIP || now >= openForAll)
            return {.state = State::Live, .extended = Extended::Live, .left = end - now};
        // The head start lasts as long as the event, so it never opens for the others; the time
        // left is then that until the end.
        if (openForAll >= end)
            return {.state = State::Live, .extended = Extended::Live_VIPOnly, .left = end - now};
        return {.state = State::Live, .extended = Extended::Live_AccessIn, .left = openForAll - now};
    }
    if (now < end + GetTimeToCollect())
        return {.state = State::Finished, .extended = Extended::Finished};
    return {.state = State::Past, .extended = Extended::Past};
}

EventPhase GetPhase(const EventItem& event)
{
    return GetPhase(event, ServerClock::GetServerTime(), VIPManager::Instance()->GetIsVIP());
}

std::string GetStateText(Extended state, std::optional<ServerTime::Span> left, std::string_view colour1, std::string_view colour2)
{
    const char* key = GetStateKey(state);
    if (!key)
        return "";
    // Colours go in before Expand, which has to resolve their tokens.
    std::string text = UIPalette::Expand(TextManager::Msg(key, {{"<C1>", colour1}, {"<C2>", colour2}}));
    if (left)
        ReplaceAll(text, "<VALUE>", FormatTimeCountdown(*left));
    return text;
}

std::string GetStateText(State state, std::optional<ServerTime::Span> left, std::string_view colour1, std::string_view colour2)
{
    // Names the general opening even if VIPs get in earlier. Future, Past and Unknown have no key
    // and so give an empty text.
    const Extended extended = state == State::Preview    ? Extended::Preview_ToAll
                              : state == State::Live     ? Extended::Live
                              : state == State::Finished ? Extended::Finished
                                                         : Extended::Unknown;
    return GetStateText(extended, left, colour1, colour2);
}

std::string GetCollectText(const EventItem& event)
{
    if (GetPhase(event).state != State::Finished || CountWaitingRewards(event) == 0)
        return "";
    // The same moment at which GetPhase turns from Finished to Past, so the countdown ends when
    // the text disappears.
    const ServerTime end(event.GetEnd().Time() + GetTimeToCollect());
    return TextManager::Msg("TX_EVENTMISSION_Info_Collect", {{"<VALUE>", FormatTimeCountdown(end.SpanToServer())}});
}

std::string GetCountdownText(const EventItem& event)
{
    // Waiting rewards come first, otherwise a finished event would just be called finished.
    if (std::string collect = GetCollectText(event); !collect.empty())
        return collect;
    const EventPhase phase = GetPhase(event);
    const State state = phase.state;
    if (state == State::Live && phase.extended != Extended::Live)
        return GetStateText(phase.extended, phase.left); // It's still for VIPs, and he is none.
    const char* key = state == State::Finished  ? "TX_EVENTMISSION_Info_Finished_V2"
                      : state == State::Live    ? "TX_EVENTMISSION_Info_EndsIn_V2"
                      : state == State::Preview ? "TX_EVENTMISSION_Info_StartsIn_V2"
                                                : nullptr;
    if (!key)
        return "";
    // The end of a finished event is behind us, so its negative span is raised to zero.
    const ServerTime until = state == State::Preview ? event.date : event.GetEnd();
    const std::string left = FormatTimeCountdown(std::max(until.SpanToServer(), ServerTime::Span::zero()));
    return UIPalette::Expand(TextManager::Msg(key, {{"<VALUE>", left}}));
}

LimitedPlays GetLimitedPlayState(const EventItem& event)
{
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    LimitedPlays plays{.total = consts.eventLimitedPlayLimit};
    if (!event.limitedPlay)
        return plays;
    const std::int64_t elapsed = std::chrono::duration_cast<std::chrono::seconds>(event.date.SpanFromServer()).count();
    const std::int64_t period = consts.eventLimitedPlayRestoreTimer;
    if (period > 0) {
        // Rounds up to the next period's beginning: with a period of 3600 and 5000 seconds
        // elapsed, 1 + 1 = 2, so the top-up comes 7200 seconds after the start. Before the start
        // the division already rounds towards zero, which is up.
        const std::int64_t begun = elapsed / period + (elapsed > 0 && elapsed % period != 0);
        plays.nextTopUp = ServerTime(event.date.Time() + std::chrono::seconds(begun * period));
    }
    const SharedCard card = ProfileManager::Instance()->FindCard("miscLimitedPlay");
    // One card serves all limited events. Unless its time stamps are exactly this event's date,
    // its count belongs to another one.
    if (!card || card->timeStamps != std::vector{event.date}) {
        plays.current = plays.total; // He hasn't played it yet.
        return plays;
    }
    const auto left = static_cast<std::int32_t>(card->value);
    // The card carries the number of the period it was written in; in any other period the plays
    // are filled up. This never takes any away: 5 left of a total of 3 stay 5.
    const bool isToppedUp = period > 0 && card->genericI != elapsed / period;
    plays.current = isToppedUp ? std::max(left, plays.total) : left;
    return plays;
}
