/*
 * Offers a player who is short of one kind of energy the ways to more: waiting, an advert, a
 * purchase, VIP, or a PvP match for a lower stake. Populate sets what stays the same while the
 * dialog is open; after that EachFrame takes a new State from GetState and hands it to Show, which
 * rewrites texts and buttons when something has changed. Watch and Buy are coroutines that hold
 * isBusy and end in Begin if the start can then be paid. Begin stores the answer before it closes
 * the dialog, and OnHideComplete logs what was tried.
 */
#include "frontend/store/ModalDialog_MissingEnergy.h"

#include <cmath>

#include "analytics/AnalyticsDataManager.h"
#include "cards/CardDefinitionManager.h"
#include "cards/CommodityCalculator.h"
#include "cards/VIPManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "core/ScopedFlag.h"
#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "frontend/cards/Obtain.h"
#include "player/CardAmount.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

// Stakes count up from here: it decides whether the first point is free, whether there is a lower
// stake to offer, and which signs light up.
constexpr std::int32_t lowestStake = 1;

// What sets one kind of energy apart. The defaults serve a commodity that GetKind doesn't know: no
// known advert zone, and no price.
struct EnergyKind {
    AdManager::Zone zone = AdManager::Zone::Unknown;
    std::vector<std::string> price = {}; ///< of one point; empty if it isn't for sale
    const char* purchase = "";           ///< for analytics
    Color colour{1, 0, 1, 1};
    // A pointer to a member, because GetKind has no dialog at hand. ShowKind applies it to its
    // own.
    Ref<Material> ModalDialog_MissingEnergy::* largeIcon = &ModalDialog_MissingEnergy::largeIconMaterial_Energy;
};

EnergyKind GetKind(std::string_view commodity)
{
    using enum AdManager::Zone;
    using Dialog = ModalDialog_MissingEnergy;
    // The constants are read anew at each call, so they must be loaded before a dialog is filled.
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    if (commodity == "commodityEnergy")
        return {Energy, consts.energyCost, "energyPurchase", UIPalette::cStB, &Dialog::largeIconMaterial_Energy};
    if (commodity == "commodityEventEnergy")
        return {EnergyEvent, consts.eventEnergyCost, "eventEnergyPurchase", UIPalette::cStO, &Dialog::largeIconMaterial_EventEnergy};
    if (commodity == "commodityPvPEnergy")
        return {EnergyPvP, consts.pvpEnergyCost, "pvpEnergyPurchase", UIPalette::cStG, &Dialog::largeIconMaterial_PvPEnergy};
    return {};
}

/// Empty if it isn't for sale. A button shows one currency: that of which it costs most.
std::string GetPrice(const std::vector<std::string>& pointPrice, std::int64_t points)
{
    // The largest total for one point is multiplied by the points: 20 for one makes 60 for three.
    // Without a total the result is empty, whatever price holds.
    const CommodityCalculator sum(pointPrice);
    const CardAmount price = sum.FetchLargestTotal();
    return sum.HasTotal() ? CardAmount{price.friendlyID, price.count * points}.ToText() : "";
}

/// "<IMG>" in the text is the sign of that energy, and "<VALUE>" a number that stands out. The other number is for "<CAP>", or for
/// "<TOTAL>": what he would have then.
std::string GetPrompt(std::string_view key, const std::string& commodity, std::int32_t value, std::int32_t other = 0)
{
    // The key is only the end of the message's name. Cap and total are filled with the same
    // number, so one text can't use them for two different values.
    return TextManager::Msg(fmt::format("TX_DIALOG_MissingEnergy_{}", key),
                            {{"<IMG>", fmt::format("<?MET_{}>", commodity)},
                             {"<VALUE>", fmt::format("{}{}</>", UIPalette::ToTextToken(UIPalette::cBN), FormatNumber(value))},
                             {"<CAP>", FormatNumber(other)},
                             {"<TOTAL>", FormatNumber(other)}});
}

} // namespace

// ---- Who needs energy

Task<std::optional<std::int32_t>> ModalDialog_MissingEnergy::Ask(Payload payload)
{
    co_return co_await Await<ModalDialog_MissingEnergy>(&UIPrefabContainer::prefabDialogMissingEnergy, std::move(payload),
                                                        {.fader = DialogBasePayload::FaderType::Dark, .delayBeforePossibleClosing = 0.4f});
}

// ---- What it shows

void ModalDialog_MissingEnergy::WhenBound()
{
    using Self = ModalDialog_MissingEnergy;
    // This button has two roles. It begins if the start can be paid at the moment of the click,
    // and otherwise just closes the dialog, as it does when there is no start to pay for. Show
    // picks its label by the same condition, so change both together.
    buttonWait->WhenClicked(Bind(this, [](Self& self) {
        if (self.payload.cost > 0 && self.HasEnough(self.GetState()))
            self.Begin(self.payload.cost);
        else
            self.HideI();
    }));
    buttonPvP->WhenClicked(Bind<&Self::PlayForLess>(this));
    buttonAdvert->onClick = Bind(this, [](Self& self) { self.StartRoutine(self.Watch()); });
    buttonBuySingle->onClick = Bind(this, [](Self& self) { self.StartRoutine(self.Buy(false)); });
    buttonBuyRefill->onClick = Bind(this, [](Self& self) { self.StartRoutine(self.Buy(true)); });
    buttonGoVIP->WhenClicked(Bind([] { ShopServices::openVIPOffer(); }));
}

void ModalDialog_MissingEnergy::Populate()
{
    // With nothing shown, the Show at the end can't return early, and it fills the VIP part too.
    shown.reset();
    isBusy = hasEnough = false;
    actions.clear();
    ownedAtFirst = ProfileManager::Instance()->CommodityProduction(payload.commodity);
    const bool isForStart = payload.cost > 0;
    SafeUI::SetText(uiTextBlockHeaderTitle, TextManager::Msg(isForStart ? "TX_DIALOG_MissingEnergy_Title" : "TX_" + payload.commodity));
    ShowKind();
    uiTextBlockInfoEnergy->SetVisibility(isForStart ? Visible : Collapsed);
    // With a stake of 1 there is no lower one to choose, so the offer needs a cost of at least 2.
    uiElementPvP->SetVisibility(payload.commodity == "commodityPvPEnergy" && payload.cost > lowestStake ? Visible : Collapsed);

    const EnergyKind kind = GetKind(payload.commodity);
    const AdManager& adverts = *AdManager::Instance();
    // Decided once per opening: the advert takes the place of the single purchase, and EachFrame
    // doesn't look at this again.
    const bool hasAdvert = adverts.GetHasItem(kind.zone) && adverts.AreViewCriteriaMet(kind.zone);
    uiElementAdvert->SetVisibility(hasAdvert ? Visible : Collapsed);
    uiElementBuySingle->SetVisibility(hasAdvert ? Collapsed : Visible);
    buttonAdvert->Show({.cost = std::string(XUIPurchaseButton::viewAd)});
    Show(GetState());
}

void ModalDialog_MissingEnergy::ShowKind() const
{
    const EnergyKind kind = GetKind(payload.commodity);
    for (UIImage* image : uiBatteryImages)
        image->SetAtlasSprite("MET_" + payload.commodity);
    // Without a material for this kind the images keep what they have.
    if (Material* icon = this->*kind.largeIcon)
        for (UIImage* image : uiLargeBatteryImages)
            image->SetImageMaterial(icon);
    for (UIElement* element : uiColouredElements)
        SafeUI::SetColourGeneric(element, kind.colour);
}

// Gathers what the display depends on, without changing anything, so that EachFrame can call it
// every time and Show can compare the results.
ModalDialog_MissingEnergy::State ModalDialog_MissingEnergy::GetState() const
{
    const auto* definition = CardDefinitionManager::CardDefinition<CommodityCardDefinition>(payload.commodity);
    const float owned = ProfileManager::Instance()->CommodityProduction(payload.commodity);
    // Only whole points count: 4.75 is shown and spent as 4. Without a definition the capacity is
    // 0, so a player with 0 points already counts as full and can't buy.
    State state{.owned = static_cast<std::int32_t>(std::floor(owned)),
                .capacity = definition ? definition->produceCap : 0,
                .needed = GetAdjustedEnergyCost(payload.cost, payload.use),
                .vipVersion = VIPManager::Instance()->GetCacheVersion(),
                .stake = static_cast<std::int32_t>(std::floor(GetAffordablePvPCost(owned))),
                .isFirstPointFree = GetAdjustedEnergyCost(lowestStake, EnergyUse::PvP) == 0};
    const float rate = definition ? VIPManager::GetAdjustedProduceRate(*definition) : 0;
    if (!state.IsFull() && rate > 0) {
        constexpr float secondsPerDay = 86'400;
        // The rate is in points per day. With 4.75 points and a rate of 24, a quarter of a point
        // is missing: 0.25 * 86400 / 24 = 900 seconds. Rounding up keeps the countdown above zero
        // while a part of the point is still missing. When he is full or nothing is produced,
        // seconds stays 0.
        const float missing = static_cast<float>(state.owned + 1) - owned;
        state.seconds = static_cast<std::int64_t>(std::ceil(missing * secondsPerDay / rate));
    }
    return state;
}

void ModalDialog_MissingEnergy::Show(const State& state)
{
    // EachFrame calls this all the time, but the texts are only rebuilt after a change. As the
    // seconds are part of State, that is about once a second while energy grows.
    if (shown == state)
        return;
    // Must be worked out before the next line overwrites the old state. The VIP part doesn't
    // depend on energy, so a new VIP version is what calls for it.
    const bool isVIPNews = !shown || shown->vipVersion != state.vipVersion;
    shown = state;
    const std::string& commodity = payload.commodity;
    uiTextBlockHeaderEnergyPrompt->SetText(GetPrompt("Title_Prompt", commodity, state.owned, state.capacity));
    uiTextBlockInfoEnergy->SetText(GetPrompt("Info_Prompt_V2", commodity, state.needed));
    uiTextBlockWait->SetText(GetPrompt("Wait_PromptCombined_V2", commodity, 1));
    uiTextBlockWaitTimer->SetText(FormatTimeCountdown(std::chrono::seconds(state.seconds)));
    uiTextBlockWaitTimer->SetVisibility(state.IsFull() ? Hidden : Visible);
    const bool canBegin = payload.cost > 0 && HasEnough(state);
    buttonWait->SetText(
        TextManager::Msg(canBegin ? "TX_DIALOG_MissingEnergy_Wait_ButtonText_Play" : "TX_DIALOG_MissingEnergy_Wait_ButtonText"));
    ShowStake(state);

    const EnergyKind kind = GetKind(commodity);
    // He may own more than the capacity: 12 of 10 gives 0 here, not -2.
    const std::int32_t missing = std::max(state.capacity - state.owned, 0);
    // Fills one purchase with its text, price and state. With 7 of 10 points, the single one
    // promises a total of 8, and the refill a total of 10 for the price of 3 points.
    const auto showPurchase = [&](XUIPurchaseButton& button, UITextBlock& text, const char* key, std::int32_t points) {
        text.SetText(GetPrompt(key, commodity, 1, state.owned + points));
        const bool isForSale = button.Show({.cost = GetPrice(kind.price, std::max(points, 1))}); // Who is full gets nothing free.
        if (!isForSale)
            button.ShowText(TextManager::Msg("TX_OFFER_Panel_Unavailable"));
        button.Enable(isForSale && !state.IsFull());
    };
    showPurchase(*buttonBuySingle, *uiTextBlockBuySingle, "BuySingle_PromptCombined", std::min(missing, 1));
    showPurchase(*buttonBuyRefill, *uiTextBlockBuyRefill, "BuyRefill_PromptCombined", missing);
    const bool isEvent = kind.zone == AdManager::Zone::EnergyEvent;
    // These numbers only serve the text. Watch adds no points itself, so they have to match what
    // the advert really gives.
    const std::int32_t gain = isEvent ? 1 : 2;
    uiTextBlockAdvert->SetText(
        GetPrompt(isEvent ? "BuyRefill_PromptCombined" : "Advert_PromptCombined", commodity, gain, state.owned + gain));
    buttonAdvert->Enable(!state.IsFull());
    if (isVIPNews)
        ShowVIP();
}

// Lights one sign for each point of the stake, up to three. If the first point is free, the word
// replaces both the first sign and its ghost, so a stake of 2 shows the word and the second sign.
void ModalDialog_MissingEnergy::ShowStake(const State& state) const
{
    const auto show = [](UIElement& element, bool isShown) { element.SetVisibility(isShown ? Visible : Hidden); };
    show(*uiTextBlockPvPCost1Free, state.isFirstPointFree);
    show(*uiImagePvPCost1Ghost, !state.isFirstPointFree);
    show(*uiImagePvPCost1, !state.isFirstPointFree && state.stake >= lowestStake);
    show(*uiImagePvPCost2, state.stake >= lowestStake + 1);
    show(*uiImagePvPCost3, state.stake >= lowestStake + 2);
    uiTextBlockPvP->SetText(GetPrompt("PvP_PromptCombined", payload.commodity, state.owned));
    buttonPvP->EnableButton(state.stake >= lowestStake);
}

void ModalDialog_MissingEnergy::ShowVIP()
{
    const VIPManager& manager = *VIPManager::Instance();
    const float bonus = manager.GetEnergyRecharge(true);
    const bool isVIP = manager.GetIsVIP();
    const bool isShown = manager.GetIsEnabled() && bonus > 0;
    uiElementVIP->SetVisibility(isShown ? Visible : Collapsed);
    const std::string left = VIPManager::GetTimeLeft();
    // Three cases: an offer for who isn't VIP, a plain note for a VIP without a time left to tell,
    // and one that names that time. The placeholders are replaced afterwards, and the cast drops a
    // fraction of the bonus: 2.5 reads as 2.
    std::string text = VIPManager::GetVersionedUIText(!isVIP         ? "TX_DIALOG_MissingEnergy_VIPPrompt"
                                                      : left.empty() ? "TX_DIALOG_MissingEnergy_VIPPrompt_Active"
                                                                     : "TX_DIALOG_MissingEnergy_VIPPrompt_ActiveFor");
    ReplaceAll(text, "<VALUE>", FormatNumber(static_cast<std::int64_t>(bonus)));
    ReplaceAll(text, "<TIME>", left);
    uiTextBlockVIP->SetText(text);
    buttonGoVIP->SetVisibility(isVIP ? Collapsed : Visible);
}

void ModalDialog_MissingEnergy::EachFrame()
{
    ModalDialogPrefabBase::EachFrame();
    // IsBusy() is inherited and isn't the field isBusy, which covers adverts and purchases. The
    // display goes on following the energy during those.
    if (!shown || IsBusy())
        return;
    const State state = GetState();
    Show(state);
    // It rises for 2.5 seconds, and stays full for half a second.
    uiImageWaitEnergy->SetFillAmount(state.IsFull() ? 1 : std::min(static_cast<float>(std::fmod(Time::unscaledTime * 0.4, 1.2)), 1.f));
    // Asks once per opening. During an advert or a purchase it waits, because Watch and Buy may
    // begin by themselves. While another dialog is on top it waits too, and as hasEnough stays
    // false, a later frame tries again.
    if (HasEnough(state) && !isBusy && !hasEnough && UIRoot::GetTopActiveModalRoot() == GetRoot())
        StartRoutine(TellOfEnough());
}

// ---- What he does

void ModalDialog_MissingEnergy::Begin(std::int32_t cost)
{
    if (IsBusy())
        return;
    // Keeps EachFrame from asking whether to begin while the dialog closes. The answer is the cost
    // without tweaks, although HasEnough compares with the adjusted one.
    hasEnough = true;
    answer = cost;
    HideI();
}

Task<> ModalDialog_MissingEnergy::TellOfEnough()
{
    const Ref<ModalDialog_MissingEnergy> self = this;
    // Set before the first wait, or the next frame would open a second prompt.
    hasEnough = true;
    const bool isForStart = payload.cost > 0;
    bool begins = false;
    // If he only looks at the energy there is nothing to choose: begins stays false, and the
    // dialog closes after the message. Declining to begin closes it as well.
    if (isForStart)
        begins = co_await ModalDialog_GenericConfirmation::Ask({.title = "TX_DIALOG_MissingEnergy_PlayPrompt_Title",
                                                                .prompts = {"TX_DIALOG_MissingEnergy_PlayPrompt_Prompt"},
                                                                .positivePrompt = "TX_DIALOG_MissingEnergy_PlayPrompt_ButtonText_Positive",
                                                                .negativePrompt = "TX_DIALOG_MissingEnergy_PlayPrompt_ButtonText_Negative",
                                                                .fader = DialogBasePayload::FaderType::Dark});
    else
        co_await ModalDialog_GenericConfirmation::Tell("TX_DIALOG_MissingEnergy_FullPrompt_Title",
                                                       "TX_DIALOG_MissingEnergy_FullPrompt_Prompt",
                                                       "TX_DIALOG_MissingEnergy_FullPrompt_ButtonText");
    if (!self)
        co_return;
    if (begins)
        Begin(payload.cost);
    else
        HideI();
}

void ModalDialog_MissingEnergy::PlayForLess()
{
    // Takes the state at the click, not the one shown. The stake never exceeds what was asked: a
    // stake of 3 for a cost of 2 gives 2, and a stake of 1 for a cost of 3 gives 1.
    if (const State state = GetState(); state.stake >= lowestStake) {
        actions.emplace_back("Changed PvP cost");
        Begin(std::min(state.stake, payload.cost));
    }
}

Task<> ModalDialog_MissingEnergy::Watch()
{
    const Ref<ModalDialog_MissingEnergy> self = this;
    if (isBusy)
        co_return;
    // Held across the wait until the coroutine ends, so a second click, or a click on a purchase,
    // returns at the check above.
    const ScopedFlag busy(isBusy);
    actions.emplace_back("Try ad");
    const auto got = co_await AdManager::Instance()->Play(GetKind(payload.commodity).zone,
                                                          &buttonAdvert->GetSceneObject().RequireComponent<UIElement>());
    // The dialog may be gone after the wait, so self is tested before a member is touched. A "Try
    // ad" without a "Did ad" in the log is an advert that brought nothing.
    if (!self || !got)
        co_return;
    actions.emplace_back("Did ad");
    // Begins without asking again. If he only looks at the energy nothing happens here, and
    // EachFrame tells him once he is full.
    if (payload.cost > 0 && HasEnough(GetState()))
        Begin(payload.cost);
}

Task<> ModalDialog_MissingEnergy::Buy(bool isRefill)
{
    const Ref<ModalDialog_MissingEnergy> self = this;
    const State state = GetState();
    // A full player would get a refill of zero points or fewer, so this must come before points is
    // worked out.
    if (state.IsFull() || isBusy)
        co_return;
    const ScopedFlag busy(isBusy);
    const std::string kind = isRefill ? "refill" : "single";
    // Fixed at the click: with 7 of 10 it stays 3, even if a point grows while the purchase goes
    // on. The request holds its own copies of the commodity and the number.
    const std::int32_t points = isRefill ? state.capacity - state.owned : 1;
    actions.push_back("Try purchase " + kind);
    const auto got =
        co_await Obtain({.request = Bind([commodity = payload.commodity, points] { return RequestPurchaseEnergy(commodity, points); }),
                         .spent = {.purchase = GetKind(payload.commodity).purchase,
                                   .quantityPurchased = points,
                                   .context = DescribeTouch(isRefill ? *buttonBuyRefill : *buttonBuySingle)}});
    if (!self || !got)
        co_return;
    actions.push_back("Did purchase " + kind);
    if (payload.cost > 0 && HasEnough(GetState()))
        Begin(payload.cost);
}

void ModalDialog_MissingEnergy::OnHideComplete()
{
    // Logs the cost without tweaks and what he had at the opening, so points gained since don't
    // count. The exchange empties the list, so no action is logged twice.
    if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
        hub->LogOutOfEnergy({.energyType = payload.commodity,
                             .outcome = std::exchange(actions, {}),
                             .needed = payload.cost > 0 ? static_cast<float>(payload.cost) : -1, // He may only have looked at it.
                             .had = ownedAtFirst,
                             .context = AnalyticsDataManager::BuildContextInformation(&GetSceneObject().GetTransform())});
    ModalDialogPrefabBase::OnHideComplete();
}

#include "frontend/store/ModalDialog_MissingEnergy.described.h"
