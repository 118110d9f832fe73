/*
 * Draws the pot's filling, the countdown to its next top-up and the buttons that fill it, and
 * keeps them current by polling. EachFrame looks at the pot once per second, or when the cards
 * have changed, and FollowPot then decides whether to populate afresh. PopulateRewardsPot picks
 * the button to offer and hands over to Refresh, which reads the pot and redraws everything. After
 * a match, Drain animates the loss, while ShowPaid freezes the display until the next
 * PopulateRewardsPot.
 */
#include "frontend/arena/RewardPotUI.h"

#include <cmath>

#include "engine/Time.h"
#include "frontend/cards/Obtain.h"
#include "frontend/store/AdManager.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/text/WaitingColour.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::string_view token = "commodityPotFill";

std::string FormatTimeTo(const ServerTime& time)
{
    return FormatTimeCountdown(std::chrono::duration_cast<std::chrono::milliseconds>(time.AbsSpanFromServer()));
}

// A cooldown that has already run out counts as none, so a value here always means that the player
// still has to wait.
std::optional<ServerTime> GetNextAdvert()
{
    const auto until = AdManager::Instance()->GetZoneCooldownUntil(AdManager::Zone::ArenaPot);
    return until && until->SpanToServer() >= ServerTime::Span::zero() ? until : std::nullopt;
}

} // namespace

void RewardPotUI::WhenBound()
{
    const auto connect = [this](XUIButtonHelper* button, Task<> (RewardPotUI::*fill)()) {
        if (!button)
            return;
        button->WhenClicked(Bind(this, [fill](RewardPotUI& self) {
            // Both buttons share this one handle, so while an advert or a token is under way, a
            // click on either does nothing.
            if (!self.filling.IsRunning())
                self.filling = self.StartRoutine((self.*fill)());
        }));
        button->SetDisabledEventHandler(
            Bind(this, [button = Ref(button)](RewardPotUI& self, UIControl&) { self.OnClickDisabled(*button); }));
    };
    connect(buttonAdd, &RewardPotUI::Watch);
    connect(buttonAddConsume, &RewardPotUI::Consume);
}

void RewardPotUI::PopulateRewardsPot()
{
    // Ends the still state of ShowPaid. The drain has to stop as well, or its next step would draw
    // old amounts over the new ones.
    isStill = false;
    drain.Cancel();
    // A token goes before an advert: with at least one in hand, the advert's button is collapsed
    // even if an advert is ready.
    const bool hasToken = buttonAddConsume && ProfileManager::Instance()->Commodity(token) > 0;
    if (buttonAddConsume)
        buttonAddConsume->SetVisibility(hasToken ? Visible : Collapsed);
    if (buttonAdd)
        buttonAdd->SetVisibility(!hasToken && AdManager::Instance()->GetHasItem(AdManager::Zone::ArenaPot) ? Visible : Collapsed);
    Refresh();
}

void RewardPotUI::Refresh()
{
    cardsVersion = ProfileManager::CardsVersion();
    pot = ArenaRewardPot::Get();
    // No countdown of zero or more equals -1, so ShowInfo writes its text again even if the second
    // hasn't changed.
    shownSecond = -1;
    PopulateProgress(pot.current);
    ShowInfo();
    EnableButtons();
    if (callbackTopUp)
        callbackTopUp();
}

void RewardPotUI::EachFrame()
{
    if (isStill)
        return;
    const auto second = static_cast<std::int64_t>(Time::unscaledTime);
    // The exchange stands first so that it runs in every frame. Behind the other test it could be
    // skipped, and lookedSecond would fall behind.
    if (std::exchange(lookedSecond, second) != second || cardsVersion != ProfileManager::CardsVersion())
        FollowPot();
    if (uiTextBlockInfo && pot.IsEmpty()) // He can't win any before that.
        uiTextBlockInfo->SetFontColour(GetWaitingColour());
}

void RewardPotUI::FollowPot()
{
    const bool isDue = pot.timeOfNextTopUp && pot.timeOfNextTopUp->IsInThePast();
    // Populating would cancel a running drain. Nothing is lost by waiting, as the drain's end
    // calls Refresh, which takes over the pot and the cards' version.
    if (!drain.IsRunning() && (isDue || cardsVersion != ProfileManager::CardsVersion()))
        PopulateRewardsPot();
    ShowInfo();
}

void RewardPotUI::ShowInfo()
{
    using namespace std::chrono;
    // Without a next top-up, or with a full pot, the second stays 0 and the text is empty.
    // Otherwise it's rounded down: 61.9 seconds give 61, and the text isn't built again until the
    // span falls below 61.
    const bool isFilling = pot.timeOfNextTopUp && !pot.IsFull();
    const std::int64_t second = isFilling ? floor<seconds>(pot.timeOfNextTopUp->SpanToServer()).count() : 0;
    if (std::exchange(shownSecond, second) == second)
        return;
    EnableButtons(); // The next advert may be due.
    if (!uiTextBlockInfo)
        return;
    uiTextBlockInfo->SetText(
        isFilling ? UIPalette::Expand(TextManager::Msg(
                        "TX_ARENA_Pot_Info", {{"<VALUE>", FormatNumber(pot.topUp)}, {"<TIME>", FormatTimeTo(*pot.timeOfNextTopUp)}}))
                  : "");
    uiTextBlockInfo->SetFontColour(UIPalette::cGyL);
}

void RewardPotUI::EnableButtons()
{
    if (buttonAdd) {
        // An advert needs room in the pot and no cooldown; a token needs only the room.
        const bool isOn = !pot.IsFull() && !GetNextAdvert();
        buttonAdd->SetTextColour(isOn ? UIPalette::cBk : UIPalette::cW); // Only then is its ground bright.
        buttonAdd->EnableButton(isOn);
    }
    if (buttonAddConsume)
        buttonAddConsume->EnableButton(!pot.IsFull());
}

void RewardPotUI::PopulateProgress(int current, int paid)
{
    if (uiGridProgressLayout) {
        const auto total = static_cast<float>(std::max(pot.total, 1)); // Nobody may have said how much it holds.
        std::vector<UIGridColumn> columns = uiGridProgressLayout->GetColumnDefinitions();
        columns.resize(3);
        // The three shares always add up to 1. With a total of 100, 30 left and 20 paid give 0.3,
        // 0.2 and 0.5. With 90 and 20, the paid share is cut to 0.1 and nothing remains for the
        // third column.
        const float filled = std::clamp(static_cast<float>(current) / total, 0.f, 1.f);
        const float gone = std::clamp(static_cast<float>(paid) / total, 0.f, 1 - filled);
        columns[0].width = {.unit = UIGridUnitType::Star, .value = filled};
        columns[1].width = {.unit = UIGridUnitType::Star, .value = gone};
        columns[2].width = {.unit = UIGridUnitType::Star, .value = 1 - filled - gone};
        uiGridProgressLayout->SetColumnDefinitions(columns);
        uiGridProgressLayout->SetVisibility(current + paid < 1 ? Hidden : Visible);
    }
    const auto fill = [&](std::string_view text, std::string_view commodity, Color colour) {
        const std::string icon = fmt::format("<#{}><?{}:c></>", UIPalette::ToHex(colour), GetCommodityAtlasSprite(commodity));
        return TextManager::Msg(text, {{"<VALUE>", FormatNumber(current)}, {"<MAX>", FormatNumber(pot.total)}, {"<ICON>", icon}});
    };
    SafeUI::SetText(uiTextBlockValueLeft, fill(textValueTemplate, "commodityCash", colourCommodityCashImage));
    SafeUI::SetText(uiTextBlockValueRight, current < 1 ? fill("TX_ARENA_Pot_ProgressB_v2", "commodityArenaHero", UIPalette::cPntsAH)
                                                       : ""); // Then he plays for points.
}

// ---- After a match

void RewardPotUI::Drain(int from)
{
    constexpr float duration = 1; // In seconds.

    // This also loads the new pot, so pot.current below is the amount to drain to. If the pot
    // holds no less than before, these fresh figures simply stay.
    PopulateRewardsPot();
    if (from <= pot.current)
        return;
    PopulateProgress(from);
    drain = Tween::Start<float>(GetSceneObject(), {.from = static_cast<float>(from),
                                                   .to = static_cast<float>(pot.current),
                                                   .duration = duration,
                                                   .step = Bind(this,
                                                                [from](RewardPotUI& self, float value) {
                                                                    // What is left and what is gone always make up the
                                                                    // starting amount: from 100 down to 40, a value of
                                                                    // 72.6 shows 72 left and 28 paid. Refresh then
                                                                    // removes the paid part.
                                                                    const int left = static_cast<int>(std::floor(value));
                                                                    self.PopulateProgress(left, from - left);
                                                                }),
                                                   .done = Bind<&RewardPotUI::Refresh>(this)});
}

void RewardPotUI::ShowPaid(int before, int paid)
{
    pot = ArenaRewardPot::Get();
    // Makes EachFrame return at once, so neither a top-up nor a change of cards overwrites the
    // result. The amount left is worked out from the arguments, not taken from the pot: 50 before
    // and 20 paid show 30.
    isStill = true;
    drain.Cancel();
    PopulateProgress(std::max(before - paid, 0), paid);
    if (uiTextBlockInfo)
        uiTextBlockInfo->SetText(paid > 0 ? TextManager::Msg("TX_ARENA_Pot_Paid", {{"<VALUE>", FormatNumber(paid)}}) : "");
}

// ---- Filling it

Task<> RewardPotUI::Watch()
{
    if (co_await AdManager::Instance()->Play(AdManager::Zone::ArenaPot, buttonAdd->GetUI()))
        PopulateRewardsPot();
}

Task<> RewardPotUI::Consume()
{
    // The token may have gone since the button was shown; then nothing is requested.
    const SharedCard card = ProfileManager::Instance()->FindCard(token);
    if (!card)
        co_return;
    const auto obtained = co_await Obtain({.request = Bind([id = card->iID] { return RequestConsumeToken({id}); })});
    if (obtained)
        PopulateRewardsPot();
}

void RewardPotUI::OnClickDisabled(XUIButtonHelper& button)
{
    const auto next = GetNextAdvert();
    // The buttons are only brought up to date now and then, so the cooldown may have ended before
    // the tap. Then there is nothing to explain, and the text below, which reads the time if the
    // pot isn't full, would have none.
    if (!pot.IsFull() && !next)
        return;
    const std::string text = pot.IsFull() ? TextManager::Msg("TX_ARENA_Pot_AdToolTip_Full")
                                          : TextManager::Msg("TX_ARENA_Pot_AdToolTip_Cooldown", {{"<TIME>", FormatTimeTo(*next)}});
    ModalDialog_ToolTip::Show({.uiFocus = button.GetUI(), .texts = {text}, .layout = ModalDialog_ToolTip::Layout::AboveItem});
}

#include "frontend/arena/RewardPotUI.described.h"
