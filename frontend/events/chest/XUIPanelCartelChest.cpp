/*
 * Shows the cartel's chest event in a look that depends on its phase, on when the player joined
 * and on the points. After Populate, EachFrame compares event and phase with what is shown once a
 * second and calls Refresh if they differ. Refresh clears the panel and hands over to one of
 * ShowPreview, ShowLocked, ShowRunning or ShowEnded. ShowRunning begins at the points last seen
 * and lets CountUp animate the rest, which finally forces another Refresh. The seen points are
 * shared by all such panels.
 */
#include "frontend/events/chest/XUIPanelCartelChest.h"

#include "core/Helper.h"
#include "engine/Time.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/XUIRewardLines.h"
#include "frontend/events/map/EventToast.h"
#include "frontend/events/points/SeenPoints.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "player/ProfileRegistration.h"
#include "timeline/TimelineController.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/RewardLists.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;
using State = EventItem::ActiveState;

namespace
{

constexpr std::string_view changingThread = "ChangeReward";

// Outlives the single panel, so a gain that was counted up in one isn't counted again in another.
// It's dropped with the profile.
Global<SeenPoints> seen;
const ProfileResetRegistration forget([] { seen = SeenPoints(); });

// Without a cartel, or if the player isn't found in it, he doesn't count as late. Joining exactly
// at the start does.
bool CameTooLate(const EventItem& event)
{
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    const MetaCartelMember* player = cartel ? cartel->GetPlayer() : nullptr;
    return !event.clanHop && player && player->joined >= event.date;
}

/// Whether the last level is reached. Without a table, or with a gap in it, that can't be said.
bool IsFull(const EventItem& event, std::int64_t points)
{
    const RewardProgress progress = GetRewardProgress(event, points);
    // Without a table group and lastGroup are both 0 and would look equal, hence the test for
    // lastGroup. With five ranges, the chest is full in group 4.
    return progress.lastGroup > 0 && progress.total > 0 && progress.group == progress.lastGroup;
}

bool HasWonPost()
{
    return std::ranges::any_of(InboxManager::Instance()->GetMessages(MetaMessage::InBoxGroup::Rewards), [](const MetaMessage& post) {
        return !post.strs.empty() && post.strs.front().text == "TX_INBOXMESSAGE_Won_From_LB_Title";
    });
}

void Explain(const XUIButtonHelper& button, const EventItem& event)
{
    ModalDialog_ToolTip::Show({.uiFocus = button.GetUI(), .texts = {event.GetResolvedTrackedCommodityTip()}});
}

} // namespace

void XUIPanelCartelChest::WhenBound()
{
    // Hidden at first, as event is null until Refresh and the click handlers dereference it.
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(Collapsed);
    buttonInfo->WhenClicked(Bind(this, [](XUIPanelCartelChest& self) { Explain(*self.buttonInfo, *self.event); }));
    buttonProgress->WhenClicked(Bind(this, [](XUIPanelCartelChest& self) {
        if (!self.counting.IsRunning() && self.state == State::Live)
            Explain(*self.buttonProgress, *self.event);
    }));
    buttonChest->WhenClicked(Bind(this, [](XUIPanelCartelChest& self) {
        // While the last event is on display, the chest explains that one's reward and not the
        // coming one's.
        const EventItem& shown = self.previous ? *self.previous : *self.event;
        const RewardLines lines = BuildForRewards(GetRewardProgress(shown, GetTotalTrackedCommodity(shown)).rewards);
        if (!self.counting.IsRunning() && !lines.texts.empty() && !CameTooLate(shown))
            ModalDialog_ToolTip::Show({.uiFocus = self.buttonChest->GetUI(), .texts = lines.texts, .sprites = lines.sprites});
    }));
    buttonInbox->WhenClicked(Bind([] { MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Inbox); }));
    SafeUI::SetSprite(uiImageChest, std::string(CardLayoutPackSetup::GetSpriteForPackType(eventCardPack)));
    if (timelineReward)
        timelineReward->eventCallback.Add(Bind(this, [](XUIPanelCartelChest& self, const TimelineEventCallbackData& reached) {
            // PlayLevelUp waits for this flag. It falls when the thread that changes the reward
            // starts, not when the timeline ends.
            if (reached.eventType == TimelineEvent::EventTypes::OnEnable && reached.thread->GetSceneObject().GetName() == changingThread)
                self.isRewardChanging = false;
            return TimelineEventCallbackData::ReturnType::Continue;
        }));
}

bool XUIPanelCartelChest::IsVisible() const
{
    const UIElement& element = GetSceneObject().RequireComponent<UIElement>();
    return IsActiveAndEnabled() && element.GetVisibility() == Visible;
}

void XUIPanelCartelChest::Populate(bool forCartelView)
{
    isPopulated = true;
    isForCartelView = forCartelView;
    Refresh();
}

void XUIPanelCartelChest::EachFrame()
{
    // At most once in each whole second, so a change of phase can show up to a second late.
    if (!isPopulated || static_cast<std::int64_t>(Time::unscaledTime) == shownSecond)
        return;
    const LiveEvent current = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::ClanChest);
    // Also true after CountUp, which sets state to Unknown for this purpose.
    if (current != event || (event && GetPhase(*event).state != state))
        Refresh();
    else if (event)
        ShowTime();
    ShowInbox(); // The post may come later.
    shownSecond = static_cast<std::int64_t>(Time::unscaledTime);
}

// ---- What it shows

void XUIPanelCartelChest::Refresh()
{
    // Comes first, or a running count would go on writing old progress into the panel that is
    // filled below.
    counting.Stop();
    for (TimelineController* timeline : {timelineText.Get(), timelineReward.Get()})
        if (timeline)
            timeline->PlayRange("Dead:Range", true);
    event = LeaderboardManager::Instance()->GetActiveEvent(LeaderboardEventType::ClanChest);
    state = event ? GetPhase(*event).state : State::Unknown;
    // Set only before a future event. ShowPreview, ShowTime and the chest button take it as the
    // sign that the last event is on display.
    previous = state == State::Future ? LeaderboardManager::Instance()->GetPreviousEvent(*event) : nullptr;
    // Without an event state is Unknown and this is false, so the code below may dereference
    // event.
    const bool isShown =
        state == State::Preview || state == State::Live || state == State::Finished || (state == State::Future && isForCartelView);
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(isShown ? Visible : Collapsed);
    if (!isShown)
        return;
    uiTextBlockTitle->SetText(event->GetResolvedName());
    // All optional parts go first, and each Show method brings back only what it needs; otherwise
    // parts of the former look would remain.
    for (UIElement* part : {uiElementProgress.Get(), uiElementReward.Get(), uiElementTotal.Get(), buttonInfo->GetUI(),
                            static_cast<UIElement*>(uiTextBlockInfo.Get()), static_cast<UIElement*>(uiTextBlockChest.Get())})
        SafeUI::SetVisibility(part, Collapsed);
    // ShowLevel may have left it half transparent, and not every look calls ShowLevel again.
    uiImageChest->SetVertexColour(Color::white);
    // The order matters: once the event has ended, a latecomer sees the same end as the others,
    // but while it's live he sees the locked look even if the chest is full.
    if (state == State::Finished)
        ShowEnded();
    else if (state != State::Live)
        ShowPreview();
    else if (CameTooLate(*event))
        ShowLocked();
    else if (IsFull(*event, GetTotalTrackedCommodity(*event)))
        ShowEnded();
    else
        ShowRunning();
    ShowTime();
    ShowInbox();
}

void XUIPanelCartelChest::SetPanelStyle(PanelStyle style) const
{
    const auto [ground, accent] = style == PanelStyle::PreAndActive ? std::pair(colourPanel_PreAndActive, colourAccent_PreAndActive)
                                  : style == PanelStyle::PostEvent  ? std::pair(colourPanel_PostEvent, colourAccent_PostEvent)
                                                                    : std::pair(colourPanel_Grey, colourAccent_Grey);
    uiBorderBackground->SetVertexColour(ground);
    uiBorderColour->SetVertexColour(style == PanelStyle::Grey ? UIPalette::cEdge : GetToast(*event).background);
    for (UITextBlock* text : {uiTextBlockTitle.Get(), uiTextBlockInfo.Get(), uiTextBlockTime.Get(), uiTextBlockRewardPrompt.Get(),
                              uiTextBlockTotalPrompt.Get(), uiTextBlockTotal.Get()})
        SafeUI::SetColour(text, accent);
    for (UITextBlock* text : rewardLines->uiTextBlockLines)
        SafeUI::SetColour(text, accent);
}

void XUIPanelCartelChest::ShowPreview()
{
    // With a previous event the panel is grey and shows how that one ended. Otherwise there is
    // only the announcement with its info button.
    SetPanelStyle(previous ? PanelStyle::Grey : PanelStyle::PreAndActive);
    if (!previous) {
        buttonInfo->SetVisibility(Visible);
        return;
    }
    const std::int64_t points = GetTotalTrackedCommodity(*previous); // How far the cartel came the last time.
    uiTextBlockTitle->SetText(previous->GetResolvedName());
    const RewardProgress progress = GetRewardProgress(*previous, points);
    ShowBar(static_cast<float>(progress.current), progress.total);
    ShowLevel(*previous, points, false);
    ShowTotal(*previous, points);
}

void XUIPanelCartelChest::ShowLocked()
{
    SetPanelStyle(PanelStyle::Grey);
    const std::string more = event->GetResolvedLockedPrompt2();
    uiTextBlockInfo->SetText(event->GetResolvedLockedPrompt() + (more.empty() ? "" : "\n" + more));
    uiTextBlockInfo->SetVisibility(Visible);
}

void XUIPanelCartelChest::ShowRunning()
{
    SetPanelStyle(PanelStyle::PreAndActive);
    const std::int64_t points = GetTotalTrackedCommodity(*event);
    // If nothing was seen of this event yet, it starts at the present points and nothing is
    // animated. The minimum covers points that have dropped: seen 120 and now 100 starts at 100.
    const std::int64_t from = std::min(seen->Find(*event).value_or(points), points);
    // Must come before CountUp, which takes its start from seen.
    seen->Note(*event, from);
    const RewardProgress progress = GetRewardProgress(*event, from);
    ShowBar(static_cast<float>(progress.current), progress.total);
    ShowLevel(*event, from, true);
    if (isForCartelView)
        ShowTotal(*event, from);
    // If the panel isn't active, the bar stays at the old points and the gain remains to be
    // counted by a later Refresh.
    if (from < points && IsActiveAndEnabled())
        counting = StartRoutine(CountUp(points));
}

void XUIPanelCartelChest::ShowEnded()
{
    SetPanelStyle(PanelStyle::PostEvent);
    const std::int64_t points = GetTotalTrackedCommodity(*event);
    // Everything counts as seen, so no gain is left to animate. This look also serves a live event
    // whose chest is full, hence the two texts.
    seen->Note(*event, points);
    uiTextBlockInfo->SetText(TextManager::Msg(state == State::Finished ? "TX_LBEVENT_Panel_EventEnded" : "TX_LBEVENT_Panel_ChestFull"));
    uiTextBlockInfo->SetVisibility(Visible);
    // The reward is shown only to a player who came in time and has contributed himself. The total
    // of the cartel doesn't depend on that.
    if (!CameTooLate(*event) && GetPlayerContribution(*event) > 0)
        ShowLevel(*event, points, false);
    if (isForCartelView)
        ShowTotal(*event, points);
}

void XUIPanelCartelChest::ShowInbox() const
{
    buttonInbox->SetVisibility(state == State::Finished && HasWonPost() ? Visible : Collapsed);
}

void XUIPanelCartelChest::ShowTime() const
{
    if (state == State::Finished) {
        uiTextBlockTime->SetText("");
        return;
    }
    const ServerTime until = state == State::Live ? event->GetEnd() : event->date;
    // The end can pass before the next check notices the new phase, so the countdown stops at
    // zero.
    const std::string left = FormatTimeCountdown(std::max(until.SpanToServer(), ServerTime::Span::zero()));
    const std::string time =
        TextManager::Msg(state == State::Live ? "TX_LBEVENT_Panel_EndsIn" : "TX_LBEVENT_Panel_StartsIn", {{"<VALUE>", left}});
    uiTextBlockTime->SetText(previous ? event->GetResolvedName() + " " + time : time); // The title is that of the last one.
}

void XUIPanelCartelChest::ShowBar(float value, std::int64_t total) const
{
    const auto column = [](float share) { return UIGridColumn{.width = {.unit = UIGridUnitType::Star, .value = share}}; };
    uiElementProgress->SetVisibility(total > 0 ? Visible : Collapsed);
    // The two columns share the width by their numbers: 30 of 120 gives 30 to 90, a quarter
    // filled. The rest may not fall below 0.
    uiGridProgressLayout->SetColumnDefinitions({column(value), column(std::max(static_cast<float>(total) - value, 0.f))});
    uiBorderProgress->SetVisibility(value > 0 ? Visible : Hidden);
    uiTextBlockProgressValue->SetText(TextManager::Msg(
        "TX_LBEVENT_Panel_Progress", {{"<VALUE>", FormatNumber(static_cast<std::int64_t>(value))}, {"<MAX>", FormatNumber(total)}}));
}

void XUIPanelCartelChest::ShowLevel(const EventItem& shown, std::int64_t points, bool showNext) const
{
    const RewardProgress progress = GetRewardProgress(shown, points);
    if (progress.total == 0)
        return; // There is no chest.
    // The group counts from 0 and so serves as the number of levels reached: in the third of six
    // ranges it reads 2 of 5.
    uiTextBlockChest->SetText(TextManager::Msg("TX_LBEVENT_Panel_Progress",
                                               {{"<VALUE>", FormatNumber(progress.group)}, {"<MAX>", FormatNumber(progress.lastGroup)}}));
    uiTextBlockChest->SetVisibility(Visible);
    // Half transparent as long as the range reached brings nothing.
    uiImageChest->SetVertexColour(progress.rewards.empty() ? Color(1, 1, 1, 0.5f) : Color::white);
    // While the event runs it's the reward to aim for, otherwise the one that was reached. The
    // cartel view leaves it out, but the lines are filled all the same.
    const std::vector<std::string>& rewards = showNext ? progress.nextRewards : progress.rewards;
    uiElementReward->SetVisibility(isForCartelView || rewards.empty() ? Collapsed : Visible);
    uiTextBlockRewardPrompt->SetText(TextManager::Msg(showNext ? "TX_LBEVENT_Panel_NextReward" : "TX_LBEVENT_Panel_YourReward"));
    rewardLines->Show(rewards);
}

void XUIPanelCartelChest::ShowTotal(const EventItem& shown, std::int64_t points) const
{
    uiElementTotal->SetVisibility(Visible);
    uiTextBlockTotalPrompt->SetText(shown.GetResolvedTrackedCommodity());
    uiTextBlockTotal->SetText(FormatNumber(points));
}

// Goes range by range, each turn ending at the next range or at the points. With ranges 0 to 9 and
// 10 to 19, from 7 to 14, the first turn gains 3 and reaches 10, and the second gains 4. It keeps
// its own LiveEvent, so all turns speak of the same event.
Task<> XUIPanelCartelChest::CountUp(std::int64_t points)
{
    const LiveEvent shown = event;
    while (seen->points < points) {
        const RewardProgress from = GetRewardProgress(*shown, seen->points), to = GetRewardProgress(*shown, points);
        const bool isLevelUp = from.group < to.group;
        const std::int64_t gain = (isLevelUp ? from.total : to.current) - from.current;
        if (from.total == 0 || gain <= 0)
            break; // A gap in the table.
        if (timelineText)
            timelineText->PlayRange("Animation:Range");
        for (float part = 0; part < 1; co_await NextFrame{}) { // A second for each.
            // Capped at 1, so the last frame draws exactly the whole gain, however long it took.
            part = std::min(part + Time::unscaledDelta, 1.f);
            ShowBar(static_cast<float>(from.current) + part * static_cast<float>(gain), from.total);
            // After ShowBar, which has just written the plain progress into the same text block.
            uiTextBlockProgressValue->SetText(
                TextManager::Msg("TX_LBEVENT_Panel_ProgressDelta", {{"<SIGN>", "+"}, {"<VALUE>", FormatNumber(gain)}}));
            if (isForCartelView)
                ShowTotal(*shown, seen->points + static_cast<std::int64_t>(part * static_cast<float>(gain)));
        }
        // Noted only when the bar has arrived. If the count is stopped midway, the next one
        // repeats this turn from its start.
        seen->Note(*shown, seen->points + gain);
        if (isLevelUp)
            co_await PlayLevelUp();
        ShowLevel(*shown, seen->points, true);
    }
    // After a gap in the table this skips the rest, so that the next Refresh doesn't start the
    // same count again.
    seen->Note(*shown, points);
    state = State::Unknown; // So it's filled anew in the next second, as the chest may be full now.
}

Task<> XUIPanelCartelChest::PlayLevelUp()
{
    if (!timelineReward)
        co_return;
    // Set before the timeline plays, so that a callback during its start isn't lost. Without a
    // thread of that name it stays false, as nothing would ever end the wait below.
    isRewardChanging = Helper::FindInChildren(timelineReward.Get(), changingThread) != nullptr;
    if (!timelineReward->PlayRange("Animation:Range"))
        co_return;
    // CountUp goes on from here to show the new level while the timeline may still be playing.
    while (isRewardChanging)
        co_await NextFrame{};
}

#include "frontend/events/chest/XUIPanelCartelChest.described.h"
