/*
 * Shows one event in a dialog with tabs for progress, leaderboard and rules. Populate fills in
 * what stays the same and chooses the tabs; OnShowStart then calls ShowEvent for all that depends
 * on the phase. ShowEvent stores the phase in shownState, which ShowDetails and ShowHelp read, and
 * ends with ShowState, which starts the clock in shownSecond. From then on EachFrame looks once a
 * second: in the same phase only the times are renewed, and a new phase runs ShowEvent again.
 */
#include "frontend/events/points/ModalDialog_PointsEvent.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/map/EventToast.h"
#include "frontend/events/points/WayToTarget.h"
#include "frontend/events/points/XUIPointsBoard.h"
#include "frontend/events/points/XUIPointsBoost.h"
#include "frontend/events/points/XUIPointsTrack.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUITabBar.h"
#include "ui/widgets/pictures/XUIImageSourceHelper.h"

using enum UIElement::VisibilityType;
using State = EventItem::ActiveState;
using Type = LeaderboardEventType;

namespace
{

// Feeds both the score text and the reward track, so the number and the place on the track agree.
// What counts depends on the type: a chest takes the event's total, a hunt the targets found, and
// the others the player's own contribution.
std::int64_t GetPoints(const EventItem& event)
{
    return event.type == Type::ClanChest      ? GetTotalTrackedCommodity(event)
           : event.type == Type::HiddenTarget ? std::ssize(GetFoundTargets(event))
                                              : GetPlayerContribution(event);
}

UIElement& GetElement(const Component& widget)
{
    // Visibility belongs to the UIElement on the same scene object, which must be there.
    return widget.GetSceneObject().RequireComponent<UIElement>();
}

bool HasContributed(const EventItem& event)
{
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    const MetaCartelMember* player = cartel ? cartel->GetPlayer() : nullptr;
    // Unless the event allows clanHop, whoever joined at its start or later doesn't count, even
    // with points. For a start at 1000, joining at 999 is in time and at 1000 too late. Without a
    // cartel or a member entry only the contribution decides.
    const bool cameTooLate = !event.clanHop && player && player->joined >= event.date;
    return !cameTooLate && GetPlayerContribution(event) > 0;
}

} // namespace

ModalDialog_PointsEvent* ModalDialog_PointsEvent::Show(LiveEvent event)
{
    return ModalDialogPrefabBase::Show<ModalDialog_PointsEvent>(&UIPrefabContainer::prefabDialogPointsEvent, {std::move(event)},
                                                                {.fader = DialogBasePayload::FaderType::Dark});
}

void ModalDialog_PointsEvent::Populate()
{
    const EventItem& event = *payload.event;
    const EventToast toast = GetToast(event);
    uiBorderColour->SetVertexColour(toast.background);
    ShowIcon(*imageIcon, toast);
    imageIcon->GetImage()->SetVertexColour(toast.foreground);
    SafeUI::SetText(uiTextBlockHeaderTitle, event.GetResolvedName());
    SafeUI::SetColour(uiTextBlockHeaderTitle, toast.foreground);
    uiTextBlockState->SetFontColour(toast.foreground);
    uiTextBlockHeader->SetText(event.GetResolvedTrackedCommodityTip());
    uiTextBlockScorePrompt->SetText(
        TextManager::Msg(event.type == Type::ClanChest ? "TX_LBEVENT_Panel_CartelScore" : "TX_LBEVENT_Panel_YourScore"));
    // A track begins with the stretch before its first reward, so one reward makes two groups, and
    // fewer than two mean there is nothing to reach.
    const bool hasRewards = GetRewardTrack(event).size() > 1; // Or only the places bring something.
    const std::string rules = UIPalette::Expand(event.GetRules().body);
    // Without the Progress tab the tip on how to win points goes in front of the rules.
    uiTextBlockInfo->SetText(hasRewards ? rules : event.GetResolvedTrackedCommodityTip() + "\n\n" + rules);
    firstTab = hasRewards ? Progress : Leaderboard;
    // The numbers given here come back to ShowTab, which uses them as indices of its pages.
    tabBar->Setup(hasRewards ? std::vector<int>{Progress, Leaderboard, Info} : std::vector<int>{Leaderboard, Info},
                  XUITabButton::Style::Primary, Bind<&ModalDialog_PointsEvent::ShowTab>(this),
                  {.useIrregularWidths = true, .useIDasNameAndImageIndex = true});
    buttonMission->SetManagedText("TX_LBEVENT_Panel_ToMission");
    buttonMission->WhenClicked(Bind(this, [](ModalDialog_PointsEvent& self) {
        // The mission is looked up at the click and kept by value, so the task needs nothing of
        // the dialog once that has closed. The delegate is set before HideI, to be in place when
        // closing ends.
        self.SetOnClosedDelegate(Bind([mission = FindMissionWithTarget(*self.payload.event)] { World::StartTask(GoToMission(mission)); }));
        self.HideI();
    }));
    tabBar->SelectTab(firstTab, true);
}

void ModalDialog_PointsEvent::OnShowStart()
{
    ShowEvent(); // Nothing can run before.
}

void ModalDialog_PointsEvent::ShowTab(int tab)
{
    // In the order of the Tab values, Progress 0, Leaderboard 1 and Info 2; a change to one needs
    // the same change to the other.
    const std::array pages{uiElementPageProgress.Get(), &GetElement(*pageLeaderboard), uiElementPageInfo.Get()};
    for (int i = 0; i < std::ssize(pages); ++i)
        pages[static_cast<std::size_t>(i)]->SetVisibility(i == tab ? Visible : Collapsed); // They go on while they aren't seen.
    // The boost and the mission button depend on the active tab too.
    ShowHelp();
}

/// What changes when it ends.
void ModalDialog_PointsEvent::ShowEvent()
{
    const EventItem& event = *payload.event;
    const std::int64_t points = GetPoints(event);
    // Must come before ShowDetails and ShowHelp, which go by shownState and don't ask for the
    // phase themselves.
    shownState = GetPhase(event).state;
    uiTextBlockScore->SetText(FormatNumber(points));
    rewardTrack->Populate(payload.event, points);
    pageLeaderboard->Populate(payload.event);
    ShowDetails();
    ShowHelp();
    // Last, because it renews the boost's times only if ShowHelp has just made the boost visible.
    ShowState();
}

void ModalDialog_PointsEvent::ShowHelp()
{
    const EventItem& event = *payload.event;
    // Help is offered only while the event is live and only on the first tab, which is Leaderboard
    // when there are no rewards on the way.
    const bool isOffered = shownState == State::Live && tabBar->GetActiveTabID() == firstTab;
    const bool canBoost = isOffered && event.type == Type::PointsTarget;
    GetElement(*boost).SetVisibility(canBoost ? Visible : Collapsed);
    // The boost is filled only when it is going to be seen.
    if (canBoost)
        boost->Populate();
    buttonMission->SetVisibility(isOffered && !FindMissionWithTarget(event).empty() ? Visible : Collapsed);
}

void ModalDialog_PointsEvent::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // Negative until ShowState has run once, so nothing happens before the dialog shows. The cast
    // drops the fraction: 12.3 and 12.9 are the same second, and the work below is done once for
    // both.
    if (shownSecond < 0 || static_cast<std::int64_t>(Time::unscaledTime) == shownSecond)
        return;
    if (GetPhase(*payload.event).state == shownState) {
        ShowState();
        return;
    }
    // Comes before ShowEvent, which populates the leaderboard page, so that the page doesn't
    // settle for standings from the previous phase.
    if (payload.event->leaderboard)
        payload.event->leaderboard->ForceOutOfDate();
    ShowEvent();
}

void ModalDialog_PointsEvent::ShowState()
{
    shownSecond = static_cast<std::int64_t>(Time::unscaledTime);
    const EventItem& event = *payload.event;
    const EventPhase phase = GetPhase(event);
    const bool isOver = phase.state == State::Finished || phase.state == State::Past;
    // A live event counts down to its end and one to come counts down to its start. When it's
    // over, no time is passed on at all.
    const ServerTime until = phase.state == State::Live ? event.GetEnd() : event.date;
    const std::string white = UIPalette::ToTextToken(Color::white);
    // A text about collecting takes precedence; the phase and its time show only if there is none.
    std::string text = GetCollectText(event);
    if (text.empty())
        text = GetStateText(phase.extended, isOver ? std::nullopt : std::optional(until.SpanToServer()), white, white);
    uiTextBlockState->SetText(text);
    if (GetElement(*boost).GetVisibility() == Visible)
        boost->ShowTimes();
}

void ModalDialog_PointsEvent::ShowDetails()
{
    const EventItem& event = *payload.event;
    // The type is checked first, so the cartel is looked up only for a chest.
    const bool hasContributed = event.type == Type::ClanChest && HasContributed(event);
    const bool isOver = shownState == State::Finished || shownState == State::Past;
    // Only for a chest, and not before it has begun, when nobody could have contributed yet.
    const bool isShown = event.type == Type::ClanChest && (isOver || shownState == State::Live);
    uiElementDetails->SetVisibility(isShown ? Visible : Collapsed);
    uiBorderDetailsBackground->SetVertexColour(hasContributed ? UIPalette::cG : UIPalette::cR);
    // Four cases: when it's over, the player is told to collect or that he didn't contribute;
    // while it's live, that he will collect or that he should contribute. The background goes with
    // it, green if he has contributed and red if not.
    uiTextBlockDetails->SetText(
        TextManager::Msg(isOver           ? (hasContributed ? "TX_LBEVENT_Panel_CollectRewards" : "TX_LBEVENT_Panel_DidntContribute")
                         : hasContributed ? "TX_LBEVENT_Panel_CollectPrompt"
                                          : "TX_LBEVENT_Panel_ContributePrompt"));
}

#include "frontend/events/points/ModalDialog_PointsEvent.described.h"
