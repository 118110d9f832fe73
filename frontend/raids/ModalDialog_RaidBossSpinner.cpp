/*
 * Plays out a raid boss roll that is already decided as a turning wheel, and returns the roll if
 * the player fights the boss now. The state goes from Init to Finding to Discovered or Escaped,
 * through TurnWheel and Stop; a miss can lead through Respin back to Init with a new roll. The
 * handle running holds what moves on screen, asking the request for another try, and Close refuses
 * while asking runs. ShowButtons clears the right button's handler, so callers that want one must
 * set it afterwards.
 */
#include "frontend/raids/ModalDialog_RaidBossSpinner.h"

#include <cmath>

#include "engine/Time.h"
#include "frontend/raids/AdvertOrPrice.h"
#include "frontend/raids/ModalDialog_RaidBossDiscovered.h"
#include "frontend/raids/RaidFound.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerClock.h"
#include "timeline/TimelineController.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;
using SFX = XUIAudioHelper::SFX;

namespace
{

constexpr AdManager::Zone respinZone = AdManager::Zone::RBSpin;
constexpr float degreesOfPercent = 3.6f;
constexpr float pointer = 90; ///< where it stands, in degrees from above and clockwise

std::string FormatChance(float percent)
{
    return FormatAsPercentage(FormatFPNumber2DP(percent, false));
}

std::string GetText(std::string_view key)
{
    return UIPalette::Expand(TextManager::Msg(key));
}

/// Whether there is nothing more to find: in each slot one can be fought.
bool AreAllFound(const EventItem& event)
{
    const std::vector<RaidSlot> slots =
        GetRaidSlots(event, raidBossData, nullptr, ProfileManager::Instance()->GetAnalID(), ServerClock::GetServerTime());
    // A slot without a boss counts as still open; an event with no slots counts as all found.
    return std::ranges::all_of(slots, [](const RaidSlot& slot) {
        const RaidBoss* boss = slot.GetMostRecent();
        return boss && boss->state == RaidBossState::Active;
    });
}

} // namespace

// ---- Coming and going

Task<ModalDialog_RaidBossSpinner::Answer> ModalDialog_RaidBossSpinner::Turn(MetaRBFound roll, LiveEvent event,
                                                                            RaidBossDiscoveryLocation where)
{
    // Every cycle-th wheel offers another try, beginning with the first: with a cycle of 3 the
    // counts 0, 3 and 6 do. The test for more than 0 also keeps the modulo from dividing by zero.
    const std::int32_t cycle = MetaConstsManager::metaConsts->raidBossRespinCycle;
    const bool respin = cycle > 0 && *globalInstanceCount % cycle == 0;
    ++*globalInstanceCount;
    co_return co_await Await<ModalDialog_RaidBossSpinner>(
        &UIPrefabContainer::prefabDialogRaidBossSpinner,
        {.roll = std::move(roll), .event = std::move(event), .discoveryLocation = where, .respin = respin},
        {.fader = DialogBasePayload::FaderType::Dark, .ignoreBackgroundClick = true});
}

void ModalDialog_RaidBossSpinner::WhenBound()
{
    imageLoaderPortrait.Bind(uiImageBoss, true);
    buttonActionLeft->WhenClicked(Bind(this, [](ModalDialog_RaidBossSpinner& self) { self.Close(false); }));
    buttonDialogBlocker->onReleaseEvent.Add(Bind(this, [](ModalDialog_RaidBossSpinner& self, UIControl&) { self.OnTouch(); }));
}

void ModalDialog_RaidBossSpinner::Populate()
{
    SafeUI::SetText(uiTextBlockHeaderTitle, payload.event->GetResolvedName());
    ShowInit();
}

void ModalDialog_RaidBossSpinner::OnShowComplete()
{
    ModalDialogPrefabBase::OnShowComplete();
    running = StartRoutine(TurnWheel());
}

void ModalDialog_RaidBossSpinner::OnPreHide()
{
    running.Stop();
    asking.Stop();
    StopSFX();
    ModalDialogPrefabBase::OnPreHide();
}

void ModalDialog_RaidBossSpinner::StopSFX()
{
    XUIAudioHelper::Stop(SFX::Spinner_Start);
}

void ModalDialog_RaidBossSpinner::OnHideComplete()
{
    imageLoaderPortrait.CleanUp();
    ModalDialogPrefabBase::OnHideComplete();
}

void ModalDialog_RaidBossSpinner::Close(bool isFighting)
{
    // While another try is under way the roll may still be replaced, so a wish to close is
    // dropped.
    if (IsBusy() || asking.IsRunning())
        return;
    answer = isFighting ? std::optional(payload.roll) : std::nullopt;
    HideI();
}

void ModalDialog_RaidBossSpinner::OnAndroidBackButton()
{
    // Back ends the turning like a touch, does nothing before it starts, and closes without a
    // fight once the outcome shows.
    if (state == State::Finding)
        OnTouch();
    else if (state != State::Init)
        Close(false);
}

/// He doesn't want to wait. After a miss there is nothing to see then.
void ModalDialog_RaidBossSpinner::OnTouch()
{
    if (state != State::Finding || IsBusy())
        return;
    // Stop settles the state, so what follows tells a find, which stays open for its buttons, from
    // a miss, which closes at once.
    Stop();
    if (state == State::Escaped)
        Close(false);
}

// ---- The wheel

void ModalDialog_RaidBossSpinner::ShowInit()
{
    const MetaRBFound& roll = payload.roll;
    state = State::Init;
    timeline->SetLocalTime(0);
    timeline->PlayRange("Block", true);
    uiElementFind->SetVisibility(Visible);
    ShowSearching(true);
    // This image leaves out the VIP's part and the next one reaches the total: with 10 base, 5
    // from perks and a total of 20 they fill 0.15 and 0.2.
    uiImageSpinnerFG->SetFillAmount((roll.chanceBase + roll.chancePerk) / 100);
    ShowChance(roll.chanceTotal);

    const bool isVIP = roll.chanceVIP > 0;
    uiImageSpinnerFGVIP->SetFillAmount(isVIP ? roll.chanceTotal / 100 : 0);
    uiTextBlockVIPBonusPrompt->SetText(
        TextManager::Msg(isVIP ? "TX_DIALOG_RaidBossSpinner_VIPBonus" : "TX_DIALOG_RaidBossSpinner_NoVIPBonus"));
    uiTextBlockVIPBonusPrompt->SetFontColour(isVIP ? UIPalette::cO : UIPalette::cGyD);
    uiTextBlockVIPBonusValue->SetText("+" + FormatFPNumberAsPercentage(MetaConstsManager::metaConsts->raidBossVIPBoost));
    uiTextBlockVIPBonusValue->SetFontColour(isVIP ? UIPalette::cY : UIPalette::cGyD);
    uiElementVIPBonusDisabled->SetVisibility(isVIP ? Collapsed : Visible);

    // Centres the winning sector under the pointer: a total of 20 covers 72 degrees, so the wheel
    // stands at 90 - 36 = 54.
    uiElementSpinnerSpin->SetAngle(pointer - degreesOfPercent / 2 * roll.chanceTotal);
    ShowButtons("", "");
    ShowInfo("");
}

Task<> ModalDialog_RaidBossSpinner::TurnWheel()
{
    // Until this is over the state stays Init, in which touches and the back button do nothing.
    co_await RealSeconds{durationAutoFindTimer};
    state = State::Finding;
    timeline->PlayRange("Find");
    XUIAudioHelper::Play(SFX::Spinner_Start);

    const float turns = durationSpinner * 360;
    const float end = degreesOfPercent * payload.roll.spun;
    const float start = pointer - degreesOfPercent / 2 * payload.roll.chanceTotal;
    // Picks a way that begins at the angle ShowInit left and ends with the spun spot under the
    // pointer. With 4 seconds, a total of 20 and spun at 50, end is 180, start is 54 and fmod
    // gives -144, which becomes 216, as fmod keeps the sign; the way is 1440 + 216 = 1656 degrees.
    // It begins at 90 - 1656 - 180 = -1746, which is the same as 54.
    const float delta = std::fmod(pointer - turns - end - start, 360.f);
    const float way = turns + (delta < 0 ? delta + 360 : delta);
    for (float time = 0; time < durationSpinner; time += Time::unscaledDelta) {
        // This falls from 1 to 0, fast at first and slower towards the end, and the text's opacity
        // hangs on it too, so its blinking slows down with the wheel.
        const float left = 1 - Evaluate(Ease::OutSine, time / durationSpinner);
        uiElementSpinnerSpin->SetAngle(pointer - way * left - end);
        uiTextBlockSearching->SetFontColour(Color(1, 1, 1, std::abs(1 - std::fmod(durationSpinner * left * 2, 2.f))));
        co_await NextFrame{};
    }
    Stop();
}

void ModalDialog_RaidBossSpinner::Stop()
{
    // Reached at the end of the turning and by a touch in its midst, so the final angle and the
    // text's full opacity are set here in either case.
    running.Stop();
    uiElementSpinnerSpin->SetAngle(pointer - degreesOfPercent * payload.roll.spun);
    uiTextBlockSearching->SetFontColour(Color::white);
    // Strictly less, as in DescribeFoundBoss: with a total of 0 even a spun 0 is a miss.
    if (payload.roll.spun < payload.roll.chanceTotal) {
        state = State::Discovered;
        ShowDiscovered();
    } else {
        state = State::Escaped;
        running = StartRoutine(ShowEscaped());
    }
}

void ModalDialog_RaidBossSpinner::ShowDiscovered()
{
    XUIAudioHelper::Play(SFX::Spinner_OutcomePositive);
    uiElementFind->SetVisibility(Hidden);
    const FoundRaidBoss boss = DescribeFoundBoss(payload.roll).value_or(FoundRaidBoss());
    uiTextBlockBossName->SetText(boss.name);
    uiTextBlockBossLevel->SetText(TextManager::Msg("TX_DIALOG_RaidBoss_Level", {{"<VALUE>", FormatNumber(boss.level + 1)}}));
    ModalDialog_RaidBossDiscovered::ShowPortrait(imageLoaderPortrait, boss.icon);
    ShowButtons(TextManager::Msg("TX_DIALOG_RaidBossDiscovered_BattleLater"), TextManager::Msg("TX_DIALOG_RaidBossDiscovered_BattleNow"));
    buttonActionRight->onClick = Bind(this, [](ModalDialog_RaidBossSpinner& self) { self.Close(true); });
    timeline->PlayRange("Discovered");
}

// ---- A miss

float ModalDialog_RaidBossSpinner::GetIncrease() const
{
    using enum RaidBossDiscoveryLocation;

    const EventItem& event = *payload.event;
    const RaidBossDiscoveryLocation where = payload.discoveryLocation;
    const float increase = where == arena      ? event.GetRaidBossChances_Arena().second
                           : where == campaign ? event.GetRaidBossChances_Campaign().second
                           : where == pvp      ? event.GetRaidBossChances_PvP().second
                                               : 0;
    const MetaRBFound& roll = payload.roll;
    // Perks raise the step in the proportion in which they raised the base: base 10, perks 5 and a
    // step of 2 give 3. Without a base there is nothing to divide by, so the step stays as it is.
    return roll.chanceBase > 0 ? increase * (1 + roll.chancePerk / roll.chanceBase) : increase;
}

/// The chance of the next time is a little better, which shows bit by bit.
Task<> ModalDialog_RaidBossSpinner::ShowEscaped()
{
    const float increase = GetIncrease();
    const float chance = payload.roll.chanceTotal;
    const auto showIncrease = [this](float value) {
        uiTextBlockIncreaseValue->SetText(
            TextManager::Msg("TX_DIALOG_RaidBossSpinner_Increase_Value", {{"<VALUE>", FormatFPNumberAsPercentage(value)}}));
    };
    XUIAudioHelper::Play(SFX::Spinner_OutcomeNegative);
    // Comes before the waits below, so that the player can go on or try again without sitting
    // through the animation.
    OfferRespin();
    timeline->PlayRange("Block");
    ShowSearching(false);
    co_await RealSeconds{1};
    uiTextBlockIncreasePrompt->SetText(GetText("TX_DIALOG_RaidBossSpinner_Increase_Prompt"));
    showIncrease(increase);
    uiElementIncrease->SetVisibility(Visible);
    co_await RealSeconds{2};
    XUIAudioHelper::Play(SFX::Spinner_IncreaseChance);
    for (float time = 0;; time += Time::unscaledDelta) {
        // Capped at 1, so that the last pass draws the exact end before it leaves the loop. From
        // 20 with a step of 3, after half a second the wheel shows 21.5 and the label 1.5.
        const float part = std::min(time, 1.f);
        const float shown = std::lerp(chance, std::min(chance + increase, 100.f), part);
        uiImageSpinnerFGIncrease->SetFillAmount(shown / 100);
        ShowChance(shown);
        showIncrease((1 - part) * increase);
        if (part == 1)
            break;
        co_await NextFrame{};
    }
    uiElementIncrease->SetVisibility(Hidden); // It's all on the wheel now.
}

void ModalDialog_RaidBossSpinner::OfferRespin()
{
    const std::string goOn = TextManager::Msg("TX_GENERIC_CONTINUE");
    if (!payload.respin) {
        ShowButtons("", goOn);
        buttonActionRight->onClick = Bind(this, [](ModalDialog_RaidBossSpinner& self) { self.Close(false); });
        return;
    }
    const std::string again = TextManager::Msg("TX_DIALOG_RaidBossSpinner_ButtonText_Respin");
    ShowButtons(goOn, again);
    const bool hasAdvert = AdManager::Instance()->GetHasItem(respinZone);
    if (hasAdvert) {
        buttonActionRight->ShowText(again, XUIPurchaseButton::viewAd);
        buttonActionRight->TrackAdvert(AdManager::GetName(respinZone), false);
    } else {
        buttonActionRight->Show({.cost = std::string(AdManager::adCost)});
    }
    ShowInfo(hasAdvert ? TextManager::Msg("TX_GENERIC_WATCH_AD") : again);
    buttonActionRight->onClick = Bind(this, [](ModalDialog_RaidBossSpinner& self) {
        if (!self.IsBusy() && !self.asking.IsRunning())
            self.asking = self.StartRoutine(self.Respin());
    });
}

Task<> ModalDialog_RaidBossSpinner::Respin()
{
    {
        // Lives for this block alone, so the wait is over before a dialog or an advert comes up.
        const UIHelper::ServerWaitScope wait;
        raidBossData->bosses.clear(); // They may be another cartel's.
        const Reply reply = co_await Replied(RequestRBGetAll());
        if (reply.outcome != Outcome::Done)
            co_return;
    }
    // Checked with fresh data and before the claim, so that nobody gives an advert or a price for
    // a spin without a free slot.
    if (AreAllFound(*payload.event)) {
        co_await ModalDialog_GenericConfirmation::Tell(payload.event->GetResolvedName(), "TX_DIALOG_RaidBossSpinner_AllFound");
        // Not Close, which would refuse because this very coroutine is still asking.
        HideI();
        co_return;
    }
    *foundRaidBoss = std::nullopt;
    // The global was emptied just before, so a value in it now came in with this claim.
    if (!co_await ClaimForAdvertOrPrice(respinZone, buttonActionRight->GetSceneObject().GetComponent<UIElement>()) || !*foundRaidBoss)
        co_return;
    // Taken out of the global, so that it isn't shown a second time as a new find.
    payload.roll = *std::exchange(*foundRaidBoss, std::nullopt);
    payload.respin = false;
    if (const std::optional<FoundRaidBoss> boss = DescribeFoundBoss(payload.roll); boss && boss->time >= 0)
        TellCartelOfBoss(*payload.event, *boss);
    // The miss may still be counting up and would draw over the new wheel.
    running.Stop();
    ShowInit();
    running = StartRoutine(TurnWheel());
}

// ---- What it shows

void ModalDialog_RaidBossSpinner::ShowSearching(bool isSearching) const
{
    uiTextBlockSearching->SetText(GetText("TX_DIALOG_RaidBossSpinner_Searching"));
    uiElementSearching->SetVisibility(isSearching ? Visible : Collapsed);
    uiTextBlockNotFound->SetText(GetText("TX_DIALOG_RaidBossSpinner_NotFound"));
    uiElementNotFound->SetVisibility(isSearching ? Hidden : Visible);
    uiElementIncrease->SetVisibility(Hidden);
    uiImageSpinnerFGIncrease->SetFillAmount(0);
}

void ModalDialog_RaidBossSpinner::ShowButtons(const std::string& left, const std::string& right)
{
    buttonActionLeft->SetText(left);
    buttonActionLeft->SetVisibility(left.empty() ? Hidden : Visible);
    buttonActionRight->onClick = {};
    buttonActionRight->ShowText(right);
    buttonActionRight->SetStyle("Button_Orange", "", right);
    buttonActionRight->GetSceneObject().RequireComponent<UIElement>().SetVisibility(right.empty() ? Hidden : Visible);
}

void ModalDialog_RaidBossSpinner::ShowInfo(const std::string& text) const
{
    uiTextBlockActionRightInfo->SetText(text);
    uiElementActionRightInfo->SetVisibility(text.empty() ? Hidden : Visible);
}

void ModalDialog_RaidBossSpinner::ShowChance(float chance) const
{
    uiTextBlockChanceValue->SetText(FormatChance(chance));
}

#include "frontend/raids/ModalDialog_RaidBossSpinner.described.h"
