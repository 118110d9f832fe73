/*
 * Shows the plays that are left in a bar with texts, and lets the player watch a film for more.
 * Show takes the event; Refresh reads its plays and sets the widgets from them, and EachFrame
 * repeats that once a second and reports a changed count through onChanged. The button starts
 * Watch while it's enabled, and explains itself while it isn't. An empty event means that the
 * panel is hidden, and Refresh and FindNextAdvert must not be called then.
 */
#include "frontend/events/screen/LimitedPlaysPanel.h"

#include "engine/Time.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/store/AdManager.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/text/WaitingColour.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUIProgressBar.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr AdManager::Zone zone = AdManager::Zone::EventPlays;

/// So many must be missing before he can watch a film for them.
bool HasRoom(const LimitedPlays& plays)
{
    // With 10 in all and 3 for a film, he may have 7 left at most.
    return plays.total >= plays.current + MetaConstsManager::metaConsts->eventLimitedPlayAdRestore;
}

std::string Describe(const char* key, const LimitedPlays& plays)
{
    const std::string icon = fmt::format("<#{}><?Icon_Points_ArenaHero:c></>", UIPalette::ToHex(UIPalette::cPntsAH));
    return TextManager::Msg(key, {{"<VALUE>", FormatNumber(plays.current)}, {"<MAX>", FormatNumber(plays.total)}, {"<ICON>", icon}});
}

} // namespace

// Periods are counted from the event's start, not from the last film. With periods of 4 hours and
// a start at 0:00, a film at 5:00 falls into period 1; at 7:30 that is still running, so the
// answer is 8:00. From 8:00 on there is nothing to wait for.
std::optional<ServerTime> GetNextPlaysAdvert(DateTime start, DateTime lastAdvert, DateTime now, std::chrono::seconds period)
{
    // A period of zero would divide by zero below. A film from before the start doesn't count for
    // this event.
    if (period <= std::chrono::seconds::zero() || lastAdvert <= start)
        return std::nullopt;
    const auto elapsed = std::chrono::floor<std::chrono::seconds>(now - start) / period;
    if (elapsed != std::chrono::floor<std::chrono::seconds>(lastAdvert - start) / period)
        return std::nullopt;
    return ServerTime(start + (elapsed + 1) * period);
}

void LimitedPlaysPanel::WhenBound()
{
    buttonAdd->WhenClicked(Bind(this, [](LimitedPlaysPanel& self) {
        // A second click while a film is on must not start another.
        if (!self.watching.IsRunning())
            self.watching = self.StartRoutine(self.Watch());
    }));
    buttonAdd->SetDisabledEventHandler(Bind(this, [](LimitedPlaysPanel& self, UIControl&) { self.ExplainAdvert(); }));
}

void LimitedPlaysPanel::Show(LiveEvent newEvent)
{
    event = newEvent && newEvent->limitedPlay ? std::move(newEvent) : nullptr;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(event ? Visible : Collapsed);
    if (event)
        Refresh();
}

void LimitedPlaysPanel::EachFrame()
{
    if (event && plays.current < 1)
        uiTextBlockInfo->SetFontColour(GetWaitingColour());
    // The rest is done once a second, unless Refresh has already run within this second.
    if (!event || static_cast<std::int64_t>(Time::unscaledTime) == shownSecond)
        return;
    const std::int32_t before = plays.current;
    Refresh();
    if (plays.current != before && onChanged)
        onChanged();
}

std::optional<ServerTime> LimitedPlaysPanel::FindNextAdvert() const
{
    const SharedCard card = ProfileManager::Instance()->FindCard(AdManager::GetZoneCommodity(zone));
    // The zone's card keeps the time of the last film in genericI2, in seconds of the server's
    // clock. Without a card he needn't wait.
    return card ? GetNextPlaysAdvert(event->date.Time(), ServerTime::FromSeconds(card->genericI2).Time(), ServerClock::GetServerTime(),
                                     std::chrono::seconds(MetaConstsManager::metaConsts->eventLimitedPlayRestoreTimer))
                : std::nullopt;
}

void LimitedPlaysPanel::Refresh()
{
    shownSecond = static_cast<std::int64_t>(Time::unscaledTime);
    plays = GetLimitedPlayState(*event);
    progressBar->SetRange(0, plays.total);
    progressBar->SetValue(plays.current);
    progressBar->SetVisibility(plays.current > 0 ? Visible : Hidden);
    uiTextBlockValueLeft->SetText(Describe("TX_EVENTMISSION_LimitedPlay_ProgressA", plays));
    uiTextBlockValueRight->SetText(plays.current == 0 ? Describe("TX_EVENTMISSION_LimitedPlay_ProgressB", plays) : "");
    ShowInfo();
    buttonAdd->SetVisibility(AdManager::Instance()->GetHasItem(zone) ? Visible : Collapsed);
    // The same two conditions that ExplainAdvert goes through when he taps the disabled button.
    buttonAdd->EnableButton(HasRoom(plays) && !FindNextAdvert());
}

void LimitedPlaysPanel::ShowInfo() const
{
    std::string info;
    // The countdown appears only while plays are missing and a top-up is due. It stops at zero, as
    // the moment may pass before the next refresh.
    if (plays.nextTopUp && plays.current < plays.total)
        info = UIPalette::Expand(
            TextManager::Msg("TX_EVENTMISSION_LimitedPlay_Pot_Info",
                             {{"<VALUE>", FormatNumber(plays.total)},
                              {"<TIME>", FormatTimeCountdown(std::max(plays.nextTopUp->SpanToServer(), ServerTime::Span::zero()))}}));
    uiTextBlockInfo->SetText(info);
    uiTextBlockInfo->SetFontColour(plays.current > 0 ? UIPalette::cW : GetWaitingColour());
}

Task<> LimitedPlaysPanel::Watch()
{
    const std::optional<RewardTable> rewards = co_await AdManager::Instance()->Play(zone, buttonAdd->GetUI());
    if (!rewards)
        co_return;
    co_await ShowRewards({.packs = *rewards});
    // The panel may have been hidden while the film ran, and Refresh needs an event.
    if (event)
        Refresh();
    // Told here, because Refresh has already taken over the new count and EachFrame would see no
    // difference.
    if (onChanged)
        onChanged();
}

void LimitedPlaysPanel::ExplainAdvert()
{
    const std::optional<ServerTime> next = event ? FindNextAdvert() : std::nullopt;
    std::string text;
    // The full case comes first: with no play missing HasRoom fails too, and he would be given the
    // other reason.
    if (plays.current >= plays.total)
        text = TextManager::Msg("TX_EVENTMISSION_LimitedPlay_AdToolTip_Full");
    else if (!HasRoom(plays))
        text = TextManager::Msg("TX_EVENTMISSION_LimitedPlay_AdToolTip_NotEmpty");
    else if (next)
        text = TextManager::Msg("TX_ARENA_Pot_AdToolTip_Cooldown", {{"<TIME>", FormatTimeCountdown(next->SpanToServer())}});
    // If none of the reasons applies, there is nothing to explain.
    if (!text.empty())
        ModalDialog_ToolTip::Show({.uiFocus = buttonAdd->GetUI(), .texts = {text}, .layout = ModalDialog_ToolTip::Layout::AboveItem});
}

#include "frontend/events/screen/LimitedPlaysPanel.described.h"
