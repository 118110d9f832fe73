/*
 * Shows an event's overkill as a bar that fills with points, waits to be set off, then runs down
 * with the time left. Refresh works out the state from the phase, the time and the points, and
 * passes on to ShowOff, ShowReady or ShowActive. Show calls it for a new event, EachFrame at most
 * once a second, and Purchase and Trigger when they are done. Those two run one at a time through
 * action, and for a cartel they fetch its cards before they decide and again after success,
 * because other members change the same points.
 */
#include "frontend/events/screen/XUIOverkillBar.h"

#include "engine/Time.h"
#include "frontend/cards/Obtain.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/events/EventMissionManager.h"
#include "frontend/events/EventPhase.h"
#include "frontend/events/OverkillRules.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIAudioHelper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/GridShares.h"

using enum UIElement::VisibilityType;

namespace
{

bool IsPersonal(const EventItem& event)
{
    return event.cat == LeaderboardCategory::Personal;
}

/// What the others have done since.
Task<> FetchCartelCards()
{
    const UIHelper::ServerWaitScope wait;
    CartelDataManager::Instance()->DropPlayerCardsCache();
    co_await CartelDataManager::Instance()->FetchPlayerCartel();
}

// Worked out anew from the event's current points at each call, so that after a fetch it takes in
// what others did meanwhile.
OverkillOffer FindOffer(const EventItem& event)
{
    return GetOverkillOffer(event, GetOverkillPoints(event), *MetaConstsManager::metaConsts);
}

std::string GetPrompt(const char* state)
{
    // The state's text is put in before Expand runs, so colour marks in either text are resolved.
    return UIPalette::Expand(TextManager::Msg("TX_EVENTMISSION_Overkill_FrenzyPrompt", {{"<VALUE>", TextManager::Msg(state)}}));
}

std::string GetMultiplier()
{
    return FormatNumber(MetaConstsManager::metaConsts->zombOverKillMultiplier);
}

} // namespace

// ---- The rules

bool CanTriggerOverkill(const EventItem& event)
{
    // Of the other categories, only a personal event lets the player set it off.
    if (event.cat != LeaderboardCategory::Cartel)
        return IsPersonal(event);
    // Only the cache is asked. Without a cartel there, or without the player in it, the answer is
    // no.
    const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
    const MetaCartelMember* player = cartel ? cartel->GetPlayer() : nullptr;
    // Ranks are compared by their order in the enum: Elder and those before it may.
    return player && player->rank <= MetaCartelRank::Elder;
}

// ---- What it shows

void XUIOverkillBar::WhenBound()
{
    // Checked at the tap, so a second tap while a request is under way does nothing.
    buttonAction->WhenClicked(Bind(this, [](XUIOverkillBar& self) {
        if (self.CanBeTouched())
            self.action = self.StartRoutine(self.Trigger());
    }));
    buttonPurchase->onClick = Bind(this, [](XUIOverkillBar& self) {
        if (self.CanBeTouched())
            self.action = self.StartRoutine(self.Purchase());
    });
}

void XUIOverkillBar::Show(LiveEvent newEvent, std::optional<Points> newPoints)
{
    event = std::move(newEvent);
    // Leaving the points out drops those of an earlier call, and the event's own count again.
    ownPoints = newPoints;
    Refresh();
}

void XUIOverkillBar::EachFrame()
{
    glow.Follow(*uiGridProgressElements,
                {uiBorderProgressGlowStd, uiBorderBackgroundFilledActiveGlow, uiBorderBackgroundFilledActiveGlow1});
    // The time is cut to whole seconds: 12.2 and 12.9 are both 12, so the second of them ends
    // here. The glow above still moves with each frame.
    if (!event || static_cast<std::int64_t>(Time::unscaledTime) == shownSecond)
        return;
    shownSecond = static_cast<std::int64_t>(Time::unscaledTime);
    const bool isActive = GetIsOverkillActive(*event);
    // An active overkill needs its countdown redrawn. The old state is asked too, because the
    // refresh that shows the end comes when isActive is already false.
    if (isActive || state == State::Active || cardsVersion != ProfileManager::CardsVersion()) {
        const State before = state;
        Refresh();
        // Told here and not in Refresh, so that a mere tick of the countdown doesn't call it.
        if (state != before && onChanged)
            onChanged();
    }
}

void XUIOverkillBar::Refresh()
{
    cardsVersion = ProfileManager::CardsVersion();
    const OverkillPoints overkill = event ? GetOverkillPoints(*event) : OverkillPoints();
    // Points that were passed in replace both numbers, but whether there is an overkill is still
    // up to the event.
    const Points points = ownPoints.value_or(Points{overkill.GetClamped(), overkill.threshold});
    const ServerTime::Span left = event ? GetOverkillTimeRemaining(*event) : ServerTime::Span::zero();
    const bool isLive = event && GetPhase(*event).state == EventItem::ActiveState::Live;
    // The order matters: time left wins over points. In a live event with no time left, 400 of
    // 1000 is Off and 1000 of 1000 is Ready; with 90 seconds left it is Active whatever the points
    // are.
    state = !isLive || (!overkill.exists && left <= ServerTime::Span::zero()) ? State::Unknown
            : left > ServerTime::Span::zero()                                 ? State::Active
            : points.points < points.threshold                                ? State::Off
                                                                              : State::Ready;
    GetSceneObject().RequireComponent<UIElement>().SetVisibility(state == State::Unknown ? Hidden : Visible);
    // Plays only on a change, or each refresh of the countdown would start the range anew. The
    // state is noted even without a timeline.
    if (std::exchange(animatedState, state) != state && timeline)
        timeline->PlayRange(state == State::Active ? "Range" : state == State::Ready ? "FullRange" : "Default");
    // What follows uses the event without a check; any state but Unknown means that there is one.
    if (state == State::Unknown)
        return;
    buttonAction->SetVisibility(state == State::Ready && canAct ? Visible : Hidden);
    // Hidden for all states first; only ShowOff may bring it back.
    buttonPurchase->SetVisibility(Hidden);
    if (state == State::Active)
        ShowActive(left);
    else if (state == State::Off)
        ShowOff(points);
    else
        ShowReady();
}

void XUIOverkillBar::ShowActive(ServerTime::Span left)
{
    const std::string sprite = event->GetTrackedCommodityAtlasSprite(true);
    uiTextBlockPrompt->SetText(fmt::format("<?{}> {}", sprite, GetPrompt("TX_EVENTMISSION_Overkill_FrenzyState_On")));
    uiTextBlockValue->SetText(TextManager::Msg("TX_EVENTMISSION_Overkill_Value_On", {{"<VALUE>", GetMultiplier()}}));
    uiTextBlockInfo->SetText(GetInfo("OnV2"));
    uiTextBlockActionTop->SetText(
        fmt::format("{} {}", TextManager::Msg("TX_EVENTMISSION_Overkill_ActionPrompt_On"), FormatTimeCountdown(left)));
    // Runs backwards: with 30 seconds left of 120, a quarter is filled.
    ShowProgress(std::chrono::duration_cast<std::chrono::seconds>(left).count(), GetOverkillLength(*event, *MetaConstsManager::metaConsts));
}

void XUIOverkillBar::ShowOff(const Points& points)
{
    // Without buttons nothing is offered. The offer goes by the event's own points, even if others
    // were passed in to be shown.
    const OverkillOffer offer = canAct ? FindOffer(*event) : OverkillOffer();
    uiTextBlockPrompt->SetText(GetPrompt("TX_EVENTMISSION_Overkill_FrenzyState_OffV2"));
    uiTextBlockValue->SetText(fmt::format("{}/{}", FormatNumber(points.points), FormatNumber(points.threshold)));
    // The amount is what is still missing, 600 for 400 of 1000. It is above 0, as the state would
    // be Ready otherwise.
    uiTextBlockInfo->SetText(UIPalette::Expand(
        TextManager::Msg(IsPersonal(*event) ? "TX_EVENTMISSION_Overkill_InfoPersonal_OffV2" : "TX_EVENTMISSION_Overkill_Info_OffV2",
                         {{"<AMOUNT>", FormatNumber(points.threshold - points.points)},
                          {"<VALUE>", GetMultiplier()},
                          {"<IMG>", fmt::format("<?{}>", event->GetTrackedCommodityAtlasSprite(true))}})));
    uiTextBlockActionTop->SetText(
        offer.points > 0 ? TextManager::Msg("TX_EVENTMISSION_Overkill_ActionPrompt_OffV2", {{"<VALUE>", FormatNumber(offer.points)}}) : "");
    // The button is filled only if there is an offer, and its own answer then decides whether it
    // appears.
    buttonPurchase->SetVisibility(offer.points > 0 && buttonPurchase->Show({.cost = offer.cost}) ? Visible : Hidden);
    ShowProgress(points.points, points.threshold);
}

void XUIOverkillBar::ShowReady()
{
    const bool canTrigger = CanTriggerOverkill(*event);
    uiTextBlockPrompt->SetText(GetPrompt("TX_EVENTMISSION_Overkill_FrenzyState_Ready"));
    uiTextBlockValue->SetText(TextManager::Msg("TX_EVENTMISSION_Overkill_Value_Ready"));
    uiTextBlockInfo->SetText(GetInfo(canTrigger ? "ReadyV2" : "ReadyNotRankV2"));
    uiTextBlockActionTop->SetText(fmt::format("<?{}> ×{}", event->GetTrackedCommodityAtlasSprite(true), GetMultiplier()));
    buttonAction->SetManagedText("TX_EVENTMISSION_Overkill_ActionButtonText");
    // A player whose rank doesn't allow it still sees the button, but disabled, and the info text
    // says so.
    buttonAction->EnableButton(canTrigger);
    ShowProgress(1, 1);
}

std::string XUIOverkillBar::GetInfo(const char* what) const
{
    // The same placeholder stands for the multiplier while it's on, and before that for how long
    // it will last. Refresh has to have set the state by then.
    const std::string value = state == State::Active
                                  ? GetMultiplier()
                                  : FormatTimeShort(std::chrono::seconds(GetOverkillLength(*event, *MetaConstsManager::metaConsts)));
    // For a personal event and "ReadyV2" the key is TX_EVENTMISSION_Overkill_InfoPersonal_ReadyV2;
    // for others "Personal" is left out.
    return UIPalette::Expand(
        TextManager::Msg(fmt::format("TX_EVENTMISSION_Overkill_Info{}_{}", IsPersonal(*event) ? "Personal" : "", what),
                         {{"<VALUE>", value}, {"<IMG>", fmt::format("<?{}>", event->GetTrackedCommodityAtlasSprite(true))}}));
}

void XUIOverkillBar::ShowProgress(std::int64_t value, std::int64_t limit)
{
    ::ShowProgress(uiGridProgressLayout, static_cast<float>(value), static_cast<float>(limit));
    // At 0 the filled part's decoration is hidden.
    uiGridProgressElements->SetVisibility(value > 0 ? Visible : Hidden);
}

// ---- Sliding

bool XUIOverkillBar::IsShowing() const
{
    return GetCanBeShown() && BarParts::IsSlidIn(uiElementLocalPositioner);
}

void XUIOverkillBar::StartTransition(bool toVisible)
{
    BarParts::StartSlide(uiElementLocalPositioner, toVisible);
}

void XUIOverkillBar::SetTransition(bool visible)
{
    BarParts::SetSlide(uiElementLocalPositioner, visible);
}

// ---- What the player does. Others of his cartel may be quicker

bool XUIOverkillBar::CanBeTouched() const
{
    return !action.IsRunning() && !BarParts::IsSliding(uiElementLocalPositioner);
}

Task<> XUIOverkillBar::Purchase()
{
    // A copy, since Show may put another event in its place during the waits below.
    const LiveEvent bought = event;
    const bool isPersonal = IsPersonal(*bought);
    if (!isPersonal)
        co_await FetchCartelCards();
    // Looked up after the fetch: if another member was quicker and nothing is left to buy, no
    // request goes out.
    const bool hasBought = FindOffer(*bought).points > 0 &&
                           co_await Obtain({.request = Bind([isPersonal]() -> std::shared_ptr<RequestHandle> {
                                                return isPersonal ? RequestPersonalBuyOverKill(0) : RequestCartelBuyOverKill(0);
                                            }),
                                            .spent = {.purchase = isPersonal ? "personalBuyOverkill" : "cartelBuyOverkill",
                                                      .quantityPurchased = 1,
                                                      .context = DescribeTouch(*buttonPurchase)}});
    // Read before the next wait, so that it still belongs to this purchase. It is false if the
    // request went through but another member had done it first.
    const bool wasFirst = isPersonal || ProfileManager::Instance()->iDidIt;
    if (!isPersonal)
        co_await FetchCartelCards();
    // Happens after a failure too, since the fetches may have brought news. It draws the event
    // shown now, which needn't be the one bought for.
    Refresh();
    if (onChanged)
        onChanged();
    if (hasBought && !wasFirst)
        co_await ModalDialog_GenericConfirmation::Tell("TX_EVENTMISSION_Overkill_AlreadyUnlocked_Title",
                                                       "TX_EVENTMISSION_Overkill_AlreadyUnlocked_Prompt", "TX_GENERIC_OK");
}

Task<> XUIOverkillBar::Trigger()
{
    const LiveEvent triggered = event;
    const bool isPersonal = IsPersonal(*triggered);
    const OverkillPoints before = GetOverkillPoints(*triggered);
    if (!isPersonal)
        co_await FetchCartelCards();
    const OverkillPoints now = GetOverkillPoints(*triggered);
    // If the fetch changed the points or the threshold, say from 1000 of 1000 to 0 of 1000,
    // someone else has acted and nothing is sent. For a personal event nothing is fetched in
    // between, so they are equal.
    if (now.points == before.points && now.threshold == before.threshold &&
        co_await Obtain({.request = Bind([isPersonal]() -> std::shared_ptr<RequestHandle> {
                             return isPersonal ? RequestPersonalTriggerOverKill() : RequestCartelTriggerOverKill();
                         })})) {
        XUIAudioHelper::Play(XUIAudioHelper::SFX::ActivateFrenzy);
        if (!isPersonal)
            co_await FetchCartelCards();
    }
    // Also reached if nothing was sent, so that the bar shows what the others did.
    Refresh();
    if (onChanged)
        onChanged();
}

#include "frontend/events/screen/XUIOverkillBar.described.h"
