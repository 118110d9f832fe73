/*
 * Fills the event's overview from the situation that the screen holds, and turns clicks there into
 * other pages, dialogs and purchases. Show goes through the bars, the packs and the ranking, and
 * comes to the reward last, because that reads the rank from the ranking's panel. What has already
 * been shown is kept in visit, so that repeated calls touch little, and BeginPage empties it for a
 * fresh start. The functions that show something of the event count on its being there, which the
 * screen checks before it calls them. A purchase runs as a task and ends by marking the screen as
 * changed.
 */
#include "frontend/events/screen/EventOverview.h"

#include "cards/CardEventManager.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "frontend/boards/XUIPanelLeaderboardEntryItem.h"
#include "frontend/cards/FurtherRewards.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cards/XUIStarBar.h"
#include "frontend/events/EventRequest.h"
#include "frontend/events/EventStandings.h"
#include "frontend/events/LeaderboardManager.h"
#include "frontend/events/screen/EventBar.h"
#include "frontend/events/screen/MenuMode_EventMission.h"
#include "frontend/events/screen/ModalDialog_PurchaseEventItem.h"
#include "frontend/events/screen/XUIButtonEventItem.h"
#include "frontend/events/screen/XUIEventMissionLeaderboard.h"
#include "frontend/events/screen/XUIOverkillBar.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

/// Of a theme's events. Nothing if there are none.
std::optional<CardEventManager::EventDetails> FindPacks(const EventItem& event)
{
    const std::string id = ThemeManager::GetGachaID_Gear(event.theme);
    return id.empty() ? std::nullopt : CardEventManager::Instance()->Find(id);
}

/// In seconds.
float GetStarBarDuration()
{
    return static_cast<float>(MetaConstsManager::metaConsts->uiMissionSelectBottomBarDuration_StarBar);
}

} // namespace

void EventOverview::Connect()
{
    elements.overkillBarOverview->onChanged = Bind<&MenuMode_EventMission::MarkChanged>(&screen);
    // Serves both the ranking's button and a click on a reward. It takes the event at the moment
    // of the click, and does nothing once the screen has let go of it.
    const auto openPlaces = Bind(this, [](EventOverview& self) {
        if (const LiveEvent& event = self.screen.GetSituation().event)
            MenuController::TransitionToMode(MenuModes::leaderboard, EventRequest{.event = event});
    });
    elements.buttonRanking->WhenClicked(openPlaces);
    elements.leaderboardUI->Configure(
        {.onClickReward = openPlaces, .onClickEntry = Bind<&EventOverview::OnClickEntry>(this), .emptyRows = Collapsed});
    elements.topReward->UpdateShowAsCardFilter(ProfileManager::WeaponCardType, true);
    elements.topReward->SetVPMargin(XUIPanelReward3D::ModelType::Weapon, {.right = -30, .bottom = 30});
    elements.buttonViewGacha->WhenClicked(Bind(this, [](EventOverview& self) {
        // This flips no more than a wish: ShowPacks takes it back if the event has no packs, and
        // sets the button's text and both panels accordingly.
        self.visit.showsPacks = !self.visit.showsPacks;
        if (self.screen.GetSituation().event)
            self.ShowPacks();
    }));
}

void EventOverview::CleanUp() const
{
    for (XUIButtonEventItem* button : elements.eventItemUIsOverview)
        button->CleanUp();
    elements.starBarUI->CleanUp();
    elements.topReward->CleanUp();
    elements.leaderboardUI->Populate(nullptr);
    elements.overkillBarOverview->Show(nullptr);
}

// ---- What it shows

void EventOverview::ShowStages() const
{
    // One column at least, even without any stage, and no more than there are buttons: with 5
    // buttons, 0 stages give 1 column and 7 give 5. The clamp needs at least one button, or its
    // lower bound would exceed the upper.
    const std::size_t count =
        std::clamp<std::size_t>(static_cast<std::size_t>(screen.GetSituation().GetStageCount()), 1, elements.eventItemUIsOverview.size());
    // The screen calls this at each refresh, so the columns are replaced only when their number
    // differs.
    if (elements.uiGridStages->GetColumnDefinitions().size() != count)
        elements.uiGridStages->SetColumnDefinitions(std::vector<UIGridColumn>(count));
    // The buttons beyond the last stage are told as well, so that none keeps what it showed for an
    // earlier situation.
    for (std::size_t i = 0; i < elements.eventItemUIsOverview.size(); ++i)
        elements.eventItemUIsOverview[i]->Show(DescribeStage(screen.GetSituation(), static_cast<int>(i)));
}

void EventOverview::Show(int round)
{
    elements.overkillBarOverview->Show(screen.GetSituation().event);
    ShowStarBar();
    // The round is still empty at the first call after BeginPage. Only then is a bar put in place
    // outright; later calls must not undo what TurnBars has changed since. It has to come before
    // the exchange below, which fills the round.
    if (!visit.round) {
        const bool hasStarBar = elements.starBarUI->GetCanBeShown();
        elements.starBarUI->SetTransition(hasStarBar);
        elements.overkillBarOverview->SetTransition(!hasStarBar);
    }
    elements.buttonRanking->SetVisibility(MenuController::IsRegistered(MenuModes::leaderboard) ? Visible : Collapsed);
    ShowPacks();
    // On a new visit the empty round differs even from round 0, so the places are filled. After
    // that a refresh merely follows the event, until the round changes or the panel asks for
    // places. The exchange stands first so that the round is stored in either case.
    if (std::exchange(visit.round, round) != round || elements.leaderboardUI->NeedsPlaces())
        elements.leaderboardUI->Populate(screen.GetSituation().event);
    else
        elements.leaderboardUI->Follow(*screen.GetSituation().event);
    // After the ranking, whose player's rank it reads once the event is over.
    ShowReward();
}

void EventOverview::ShowStarBar()
{
    const EventItem& event = *screen.GetSituation().event;
    const std::int64_t points = GetPlayerContribution(event);
    if (std::exchange(visit.starBarPoints, points) == points)
        return; // It would flash again, and count from where it is.
    const EventBar bar = GetEventBar(event);
    // Events of other categories get no star bar. They take the same way out as those whose region
    // has no rewards.
    const bool hasBar = event.cat == LeaderboardCategory::Personal || event.cat == LeaderboardCategory::Cartel;
    const StarBarManager::Rewards* rewards = hasBar ? StarBarManager::GetForRegion(bar.usage, bar.region) : nullptr;
    if (!rewards || rewards->empty()) {
        elements.starBarUI->Hide();
        return;
    }
    elements.starBarUI->Setup({.usage = bar.usage, .theme = event.theme});
    // The last reward's stars are the length of the whole bar: with rewards at 10, 30 and 60 stars
    // the total is 60. That there is a last one was checked above.
    elements.starBarUI->Show({.region = bar.region, .collected = points, .total = rewards->back().stars});
}

// False for the rest of the visit once the time is up, so that the bars change places once. A
// reward that still waits to be collected holds the star bar where it is.
bool EventOverview::HasNextBar() const
{
    const XUIStarBar& starBar = *elements.starBarUI;
    return visit.starBarTime < GetStarBarDuration() && starBar.GetCanBeShown() && elements.overkillBarOverview->GetCanBeShown() &&
           !starBar.CanCollect();
}

// To be called only while HasNextBar says so: past the duration, each further call would start
// both transitions again.
void EventOverview::TurnBars()
{
    XUIStarBar& starBar = *elements.starBarUI;
    const float duration = GetStarBarDuration();
    // A collected reward counts as the whole duration and lets the bars change in this very frame.
    // Otherwise the frame's time is added: of 5 seconds, 4.99 and a frame of 0.02 make 5.01, which
    // is enough. Clearing the flag keeps one reward from counting twice.
    visit.starBarTime += starBar.GetRewardCollectedFlag() ? duration : Time::unscaledDelta;
    starBar.ClearRewardCollectedFlag();
    if (visit.starBarTime < duration)
        return;
    starBar.StartTransition(false);
    elements.overkillBarOverview->StartTransition(true);
}

void EventOverview::ShowReward()
{
    const EventSituation& situation = screen.GetSituation();
    const bool isOver = situation.state == EventItem::ActiveState::Finished;
    // A negative rank becomes 0, which stands for nobody's reward. As the screen calls this once a
    // second on this page, a rank that arrives late replaces the 0 then.
    const std::int32_t place = isOver ? std::max(elements.leaderboardUI->GetPlayerRank(), 0) : 1;
    if (std::exchange(visit.rewardPlace, place) == place)
        return;
    const EventRewardTable* table = LeaderboardManager::Instance()->GetRewardTable(situation.event->rewardTable);
    // Without a table, a place or a group for it the list stays empty, and the panel is given an
    // empty reward.
    const EventRewardTable::RewardGroup* group = table && place > 0 ? table->GetGroupForPosition(place) : nullptr;
    const std::vector<std::string> rewards = group ? group->rewards : std::vector<std::string>();
    elements.topReward->Populate(rewards.empty() ? "" : rewards.front());
    elements.uiTextBlockRewardPlace->SetText(!isOver     ? TextManager::Msg("TX_EVENTMISSION_FirstPlace")
                                             : place > 0 ? TextManager::Msg("TX_EVENTMISSION_YourPlace", {{"<VALUE>", FormatNumber(place)}})
                                                         : "");
    std::string further = DescribeFurtherRewards(rewards);
    // The line break is added only after other text, so that the notice doesn't begin with an
    // empty line when it stands alone.
    if (isOver && !rewards.empty())
        further += (further.empty() ? "" : "\n") + TextManager::Msg("TX_EVENTMISSION_RewardSent");
    elements.uiTextBlockFurtherRewards->SetText(further);
}

void EventOverview::ShowPacks()
{
    const EventItem& event = *screen.GetSituation().event;
    const bool isOver = screen.GetSituation().state == EventItem::ActiveState::Finished; // They would help nobody.
    const auto packs = isOver ? std::nullopt : FindPacks(event);
    // If the event ends while he looks at the packs, this brings the ranking back. From here on,
    // showsPacks being true means that packs holds a value, which the lines below rely on.
    visit.showsPacks = visit.showsPacks && packs;
    elements.buttonViewGacha->SetVisibility(packs ? Visible : Collapsed);
    elements.buttonViewGacha->SetManagedText(visit.showsPacks ? "TX_EVENTMISSION_ViewPlaces" : "TX_EVENTMISSION_ViewPacks");
    elements.uiElementOverviewDetails->GetSceneObject().SetActive(!visit.showsPacks);
    elements.uiElementOverviewGacha->GetSceneObject().SetActive(visit.showsPacks);
    // A panel that already holds this pack is left alone, so a refresh doesn't fill it again. For
    // another pack the same panel is reused.
    if (!visit.showsPacks || (packPanel && packPanel->GetPackID() == packs->eventItem.friendlyID))
        return;
    if (!packPanel)
        packPanel = &XUIPanelPurchaseCardPack::Create(elements.uiElementOverviewGacha->GetTransform());
    packPanel->Populate(
        *packs, Bind<&MenuMode_EventMission::ForgetLoadout>(&screen),
        TextManager::Msg("TX_EVENTMISSION_GachaPrompt", {{"<ICON>", fmt::format("<?{}>", event.GetTrackedCommodityAtlasSprite(false))}}));
}

void EventOverview::OnClickEntry(XUIPanelLeaderboardEntryItem& row) const
{
    const EventSituation& situation = screen.GetSituation();
    const MetaID& id = row.GetPlace().slot.profileID;
    // A row without a valid profile, or of a disbanded cartel, has nothing to open.
    if (!id.Valid() || row.GetIsDisbanded())
        return;
    // Personal places hold players; those of all other categories are treated as cartels.
    if (situation.event->cat == LeaderboardCategory::Personal)
        screen.Do(ModalDialog_ProfileView::ShowPlayer(id, LoadoutPanelType::EventTheme, situation.event->theme));
    else
        screen.Do(ModalDialog_ProfileView::ShowCartel(id, true, situation.IsRaid() ? "Event_RaidBoss" : "Event_KillCount"));
}

// ---- A closed stage

Task<> EventOverview::OfferStage(int closed)
{
    // He is asked only if there is an offer, and pays only if he agrees. What is bought is the
    // offer's stage, which needn't be the one he tapped.
    const std::optional<StageOffer> offer = FindStageOffer(screen.GetSituation(), closed);
    if (offer &&
        co_await ModalDialog_PurchaseEventItem::Ask(
            {.title = offer->title, .prompt = offer->prompt, .purchasePrompt = offer->purchasePrompt, .purchaseCommodity = offer->cost}))
        co_await BuyStage(offer->stage);
}

Task<> EventOverview::BuyStage(int closed)
{
    const bool hasBought =
        (co_await Obtain({.request = Bind([closed]() -> std::shared_ptr<RequestHandle> { return RequestBuySkillFill(closed); }),
                          .spent = {.purchase = "eventSkillFill", .quantityPurchased = 1, .itemLevel = closed}}))
            .has_value();
    // Marked even if the purchase failed, so that the page shows the present state. He is taken to
    // the new stage only from another stage's page; on the overview he stays where he is.
    screen.MarkChanged();
    if (hasBought && screen.GetStage())
        screen.Choose(closed);
}
