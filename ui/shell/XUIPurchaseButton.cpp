/*
 * Shows a price, a text or a time on a button and decides what has to happen between a press and
 * the purchase. Show and ShowText set cost, which a press then goes by. Press calls onClick at
 * once if there is nothing to ask; otherwise AskFirst awaits CheckPurchase, which helps a player
 * who has too little or asks him to confirm. Meanwhile EachFrame enables the button by the state
 * of an advert and counts how many purchases he can afford.
 */
#include "ui/shell/XUIPurchaseButton.h"

#include "analytics/AnalyticsDataManager.h"
#include "core/ScopedFlag.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "platform/SettingsManager.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/Colours.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_PurchaseConfirmation.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

namespace
{

using SFX = XUIAudioHelper::SFX;
using Confirmation = ModalDialog_GenericConfirmation;
using enum UIElement::VisibilityType;

constexpr std::string_view freeType = "commodityNone"; ///< costs nothing, however much of it

/// Nothing for what is no cost, or one in something with which players don't pay. An advert needs no amount.
std::optional<CardAmount> ReadCost(std::string_view cost)
{
    // "commodityCash:500" is read as 500 of commodityCash. "commodityEnergy:5" isn't in this list,
    // so it yields nothing and Show refuses such an offer.
    constexpr auto currencies = std::to_array<std::string_view>(
        {freeType, "commodityHard", "commodityCash", "commodityTEpicChest", "commodityCrystals", "commodityCTLegendary", "commodityCTPvP",
         "commodityCTMythical", "commodityCTChampion", "commodityCTSpecOps", "commodityCTZombie", "commodityCTRobot", "commodityCTAlien",
         "commodityCTArctic", "commodityCPvPStrkP", "commodityCArenaStrkP", XUIPurchaseButton::viewAd});
    const std::optional<CardAmount> amount = cost == XUIPurchaseButton::viewAd ? CardAmount{cost} : CardAmount::Read(cost);
    return amount && std::ranges::count(currencies, amount->friendlyID) > 0 ? amount : std::nullopt;
}

std::int64_t GetOwned(std::string_view commodity)
{
    // Without a valid profile the player owns nothing, so he can't afford any price above zero.
    return ProfileManager::ProfileValid() ? ProfileManager::Instance()->Commodity(commodity) : 0;
}

/// One of those that the player collects to buy things with them.
bool IsToken(std::string_view commodity)
{
    return commodity == ProfileManager::commodityCrystalsS || commodity == ProfileManager::commodityChestTokensS;
}

const char* GetBorder(std::string_view commodity)
{
    // The yellow border decides more than the frame: ShowContent writes in black on it.
    return commodity == ProfileManager::commodityHardS ? "Button_Green"
           : commodity == XUIPurchaseButton::viewAd    ? "Button_Yellow"
                                                       : "Button_Blue";
}

StoreType GetStore(std::string_view commodity)
{
    // Unknown tells Help and OfferShop that the shop has no page for this commodity.
    return commodity == ProfileManager::commodityHardS   ? StoreType::Hard
           : commodity == ProfileManager::commodityCashS ? StoreType::Cash
                                                         : StoreType::Unknown;
}

/// By how many of a hundred it has become cheaper, as a fraction. Little differences are none.
float GetDiscount(std::int64_t before, std::int64_t amount)
{
    // From 200 to 150 it's 1 - 0.75 = 0.25, while from 100 to 95 it's 0.05, which counts as none.
    // A dearer price comes out negative and becomes 0 too. An amount of 0 is left out because it
    // would give 1, and ShowRosette divides by 1 minus the discount.
    const float discount = before > 0 && amount > 0 ? 1 - static_cast<float>(amount) / static_cast<float>(before) : 0;
    return discount > 0.1f ? discount : 0;
}

/// The server may have a word of its own for the item.
std::string GetPraise(const XUIPurchaseButton::Offer& offer)
{
    constexpr std::array praises{"TX_OFFER_Button_GreatDeal", "TX_OFFER_Button_BestDeal", "TX_OFFER_Button_TimesTwo"};
    // The list is flat, with an item followed by its code: after the item a "1" stands for the
    // second of the praises. An item that is absent, or last without a code, keeps the offer's own
    // rosette.
    const std::vector<std::string>& overlays = MetaConstsManager::metaConsts->purchaseOverlays;
    const auto item = offer.item.empty() ? overlays.end() : std::ranges::find(overlays, offer.item);
    if (item == overlays.end() || std::next(item) == overlays.end())
        return offer.rosette;
    // What is no number, or is beyond the praises, falls back to the offer's rosette as well.
    const auto code = FromText<std::size_t>(*std::next(item));
    return code && *code < praises.size() ? TextManager::Msg(praises.at(*code)) : offer.rosette;
}

// ---- Who lacks something

struct Shortfall {
    std::string commodity;
    std::int64_t required = 0;
    std::int64_t owned = 0;
    Ref<XUIPurchaseButton> touched = {}; ///< null if it was no button of this kind

    void Log(const char* outcome) const
    {
        if (AnalyticsDataManager* hub = AnalyticsDataManager::NullableInstance())
            hub->LogOutOfResource({.resourceType = commodity,
                                   .outcome = outcome,
                                   .needed = static_cast<float>(required),
                                   .had = static_cast<float>(owned),
                                   .context = AnalyticsDataManager::BuildContextInformation(touched ? &touched->GetTransform() : nullptr)});
    }
    /// That of the commodity, if it has one of its own.
    std::string GetText(std::string_view key) const
    {
        // For the key "TX_A_Title" and commodityCash, "TX_A_Title_commodityCash" is tried first,
        // and the general text is used if there is no such message.
        const std::string own = fmt::format("{}_{}", key, commodity);
        return TextManager::Msg(TextManager::GetHasMessage(own) ? own : key, {{"<COMMODITY>", TextManager::Msg("TX_" + commodity)},
                                                                              {"<OWNED>", FormatNumber(owned)},
                                                                              {"<REQUIRED>", FormatNumber(required)}});
    }
};

/// The keys of its texts begin like that. Whether he goes to the shop.
Task<bool> Ask(Shortfall missing, std::string key, bool canGoToShop)
{
    // The title and the prompt are finished texts, since they contain amounts. The buttons get
    // keys.
    Confirmation::Payload question{.title = missing.GetText(key + "_Title"),
                                   .prompts = {missing.GetText(key + "_Prompt")},
                                   .fader = DialogBasePayload::FaderType::Dark};
    if (canGoToShop) {
        question.positivePrompt = key + "_Button1Text";
        question.negativePrompt = key + "_Button2Text";
    } else {
        question.positivePrompt = key + "_ButtonText";
        question.layout = Confirmation::Layout::OneButtonPositive;
    }
    co_return co_await Confirmation::Ask(std::move(question));
}

/// Asks whether he wants to go to the shop, if that sells it and can open. The callback comes when he has answered.
Task<> OfferShop(Shortfall missing, Callback<void()> whenAnswered)
{
    // Whether there is a shop is settled before the question, because the wording and the number
    // of buttons follow from it.
    const StoreType store = GetStore(missing.commodity);
    // It would open behind a dialog.
    const bool hasShop = store != StoreType::Unknown && ShopServices::canOpenShop() && !UIRoot::IsModalActive();
    const bool agrees = co_await Ask(
        missing, hasShop ? "TX_PURCHASECONFIRMATION_NotEnoughCurrency" : "TX_PURCHASECONFIRMATION_NotEnoughCurrency_NoShop", hasShop);
    // Without a shop the dialog has one button, and pressing that must not count as going there.
    const bool goesThere = hasShop && agrees;
    missing.Log(goesThere ? "shop" : "cancel");
    // Called before the shop opens, since openShop lasts until the player leaves it.
    if (whenAnswered)
        whenAnswered();
    if (goesThere)
        co_await ShopServices::openShop(store, "");
}

/// Leads him to where he gets more of it.
Task<> Help(Shortfall missing, Callback<void()> whenDeclined)
{
    const StoreType store = GetStore(missing.commodity);
    if (store != StoreType::Unknown && ShopServices::hasSmallShop(store)) {
        // The purchase counts as declined before the small shop opens: CheckPurchase returns false
        // whatever he gets there, and he has to press again.
        if (whenDeclined)
            whenDeclined();
        // The whole price is passed, not what is missing: who has 200 of 500 comes with
        // "commodityCash:500". The small shop closes by itself once he can pay that.
        co_await ShopServices::openSmallShop(store, fmt::format("{}:{}", missing.commodity, missing.required));
    } else if (store != StoreType::Unknown || IsToken(missing.commodity)) {
        // Tokens come here without a store of their own, so they get the question in its form
        // without a shop.
        co_await OfferShop(missing, whenDeclined);
    } else {
        // The outcome is known before he answers, as this dialog leads nowhere.
        missing.Log("cancel");
        co_await Ask(missing, "TX_PURCHASECONFIRMATION_NotEnough", false);
        if (whenDeclined)
            whenDeclined();
    }
}

} // namespace

// ---- What it shows

void XUIPurchaseButton::WhenBound()
{
    button = &GetSceneObject().RequireComponent<XUIButtonHelper>();
    // The button's own sound is off because Press and CheckPurchase choose one that fits the cost.
    button->SetClickSFX(SFX::None);
    if (auto* control = GetSceneObject().GetComponent<UIButton>())
        control->reactionTime = 1;
    button->WhenClicked(Bind<&XUIPurchaseButton::Press>(this));
    headingPlace = uiTextBlockHeading.Get();
    // Kept as the full colour, from which Enable works out the faded one.
    if (uiTextBlockHeading)
        headingColour = uiTextBlockHeading->GetFontColour();
    HideRosette();
}

bool XUIPurchaseButton::Show(const Offer& offer)
{
    // Read before anything is changed, so that a refused offer leaves the button as it was.
    const std::optional<CardAmount> amount = ReadCost(offer.cost);
    if (!amount)
        return false;
    const std::string commodity(amount->friendlyID);
    const bool isAdvert = commodity == viewAd;
    // An advert is kept as its bare name, which ReadCost accepts without an amount. Other costs
    // keep their amount, as CheckPurchase needs it later.
    cost = isAdvert ? commodity : offer.cost;
    // The border has to be set before the content, whose colours depend on it.
    ShowBorder(GetBorder(commodity));
    ShowCount(0);
    ShowHeading(isAdvert ? "" : offer.heading);
    ShowRosette(offer, amount->count);
    // Only prices in tokens show how often he can pay them. A price of 0 has no such number.
    countsPurchases = IsToken(commodity) && amount->count > 0;
    // Forgets the version seen last, so that the next EachFrame counts for the new price.
    cardsVersion = -1;
    // The seconds for which FollowAdvert may wait for the advert. At 0 EachFrame doesn't follow
    // one.
    advertTime = isAdvert ? MetaConstsManager::metaConsts->availableAdDelay : 0;
    // No real step is negative, so the first check after this isn't skipped.
    advertStep = -1;
    // A price of 0 reads as free, unless showZeroValue asks for the number and its sign. Whichever
    // it is, the new content drops an earlier custom text.
    if (isAdvert)
        SetContent({.sprite = "MET_FreePlay", .value = TextManager::Msg("TX_commodityValueWatch")});
    else if (amount->count > 0 || showZeroValue)
        SetContent({.sprite = "MET_" + commodity, .value = FormatNumber(amount->count)});
    else
        SetContent({.value = TextManager::Msg("TX_commodityValueFree")});
    return true;
}

void XUIPurchaseButton::ShowText(const std::string& text, std::string_view newCost)
{
    // What can't be read as a price leaves the cost empty, and Press then calls onClick without a
    // check.
    cost = ReadCost(newCost) ? newCost : "";
    // This and the advert's time are ended, or EachFrame would go on changing the count and the
    // enabled state for the earlier offer.
    countsPurchases = false;
    advertTime = 0;
    // The part before the colon: "commodityHard:5" gives "commodityHard". Without a colon it's the
    // whole text.
    ShowBorder(GetBorder(std::string_view(cost).substr(0, cost.find(':'))));
    ShowCount(0);
    ShowHeading("");
    HideRosette();
    SetContent({.sprite = IsForAdvert() ? "MET_FreePlay" : "", .value = text});
}

void XUIPurchaseButton::ShowTime(std::chrono::milliseconds time)
{
    std::string text = FormatTimeCountdown(time);
    // This can be called in each frame: while the text stays the same, nothing is laid out again.
    // The cost is tested too, because a button with a price must still lose it.
    if (cost.empty() && content.sprite == "MET_Timer" && content.value == text)
        return;
    ShowText("");
    SetContent({.sprite = "MET_Timer", .value = std::move(text)});
}

void XUIPurchaseButton::SetCustomText(const std::string& text)
{
    // It stays through SetStyle, which passes it on, but not through Show, ShowText or ShowTime.
    content.custom = text;
    ShowContent();
}

void XUIPurchaseButton::SetStyle(const std::string& newBorder, const std::string& sprite, const std::string& text)
{
    // Only the look changes. The cost, and so what a press does, stays.
    ShowBorder(newBorder);
    SetContent({.custom = content.custom, .sprite = sprite, .value = text});
}

void XUIPurchaseButton::SetFontSpacing(UIFont::FontSpacing spacing)
{
    button->SetTextSpacing(spacing);
}

void XUIPurchaseButton::ShowBorder(const std::string& newBorder)
{
    border = newBorder;
    button->SetBorderSprite(border, false);
}

void XUIPurchaseButton::SetContent(Content newContent)
{
    content = std::move(newContent);
    ShowContent();
}

void XUIPurchaseButton::ShowContent()
{
    const bool isBlack = border == "Button_Yellow";
    std::string text;
    // Joins the parts that aren't empty with single spaces: "Buy", the sign and "500" become "Buy
    // <?MET_commodityCash> 500", and without the first part there is no space in front.
    const auto add = [&](const std::string& part) {
        if (!part.empty())
            text += (text.empty() ? "" : " ") + part;
    };
    add(content.custom);
    // What players own has colours of its own, signs have those of the text.
    add(content.sprite.empty() ? "" : fmt::format("<?{}{}>", content.sprite, isBlack ? ":c" : ""));
    add(content.value);
    // An empty text gets no colour token, so it stays empty.
    button->SetText(isBlack && !text.empty() ? UIPalette::ToTextToken(UIPalette::cBk) + text + "</>" : text);
}

void XUIPurchaseButton::ShowCount(std::int64_t count)
{
    if (notifyIcon && count > 0)
        notifyIcon->Show(count, XUINotifyIcon::Badge::Red, XUINotifyIcon::ShowOptions());
    else if (notifyIcon)
        notifyIcon->Hide(false);
}

void XUIPurchaseButton::CountPurchases()
{
    // The exchange stores the present version and returns the one before, so the count is worked
    // out only when the cards have changed. If he can't afford even one, 0 hides the icon.
    if (std::exchange(cardsVersion, ProfileManager::CardsVersion()) != ProfileManager::CardsVersion())
        ShowCount(GetAffordableCount(cost).value_or(0));
}

// ---- Its heading

void XUIPurchaseButton::SetHeading(UITextBlock& heading, bool withParent)
{
    uiTextBlockHeading = &heading;
    // The heading's present colour is taken as its full one, so it should be handed over before
    // it's dimmed.
    headingColour = heading.GetFontColour();
    // With the parent, SetVisibility hides all that surrounds the heading. Text and colour still
    // go to the heading itself.
    headingPlace = withParent && heading.GetParent() ? heading.GetParent() : &heading;
}

void XUIPurchaseButton::ShowHeading(const std::string& text)
{
    SafeUI::SetText(uiTextBlockHeading, text);
}

void XUIPurchaseButton::SetVisibility(UIElement::VisibilityType visibility)
{
    button->SetVisibility(visibility);
    SafeUI::SetVisibility(headingPlace, visibility);
}

void XUIPurchaseButton::Enable(bool enable)
{
    button->EnableButton(enable);
    // Faded from the colour kept, not from the one shown: an alpha of 1 becomes 0.4 and stays 0.4
    // however often it's disabled.
    SafeUI::SetColour(uiTextBlockHeading, enable ? headingColour : SetAlpha(headingColour, headingColour.a * 0.4f));
}

// ---- How good the offer is

void XUIPurchaseButton::HideRosette()
{
    rosetteText.clear();
    SafeUI::SetVisibility(uiElementDiscount, Collapsed);
    // Without a rosette the left side is free again, so the text returns to the middle.
    button->SetTextHorizontalAlignment(UITextBlock::TextHorizontalAlignmentType::Center);
}

void XUIPurchaseButton::ShowRosette(const Offer& offer, std::int64_t amount)
{
    const bool isAdvert = IsForAdvert();
    // An original cost that is missing or can't be read counts as 0, which gives no discount.
    const std::int64_t originalCost = FromText<std::int64_t>(offer.originalCost).value_or(0);
    const float discount = isAdvert ? 0 : GetDiscount(originalCost, amount);
    std::string text = isAdvert ? offer.rosette : GetPraise(offer);
    // From 200 to 150 the discount is 0.25. That goes in for <D>, and 1 / 0.75 - 1, about 0.33,
    // for <E>: how much more he gets for the same money.
    if (discount > 0) {
        const std::string percent = FormatFPNumberPercentForGameCulture(discount);
        if (text.empty())
            text = fmt::format("{}\n{}", percent, TextManager::Msg("TX_OFFER_Button_Off"));
        ReplaceAll(text, "<D>", percent);
        ReplaceAll(text, "<E>", FormatFPNumberPercentForGameCulture(1 / (1 - discount) - 1));
    } else if (text.find("<D>") != text.npos || text.find("<E>") != text.npos) {
        text.clear(); // There is nothing to tell.
    }
    // The rosette of the offer before goes first, so that an empty text leaves none.
    HideRosette();
    if (text.empty())
        return;
    rosetteText = text;
    // The percentage and the word that were joined by a line break above end up on one line.
    std::ranges::replace(rosetteText, '\n', ' ');
    std::erase(rosetteText, '\r');
    SafeUI::SetVisibility(uiElementDiscount, Visible);
    if (uiElementDiscount) // It takes the left side.
        button->SetTextHorizontalAlignment(UITextBlock::TextHorizontalAlignmentType::Right);
    SafeUI::SetText(uiTextBlockRosette, rosetteText);
    // A rosette may be words alone. Then there is no earlier price to show beside it.
    SafeUI::SetVisibility(uiElementOriginalPrice, discount > 0 ? Visible : Collapsed);
    SafeUI::SetText(uiTextBlockOriginalPrice, discount > 0 ? FormatNumber(originalCost) : "");
}

// ---- Adverts

void XUIPurchaseButton::TrackAdvert(std::string zone, bool enableAlways)
{
    advertZone = std::move(zone);
    enableIfMissing = enableAlways;
}

void XUIPurchaseButton::FollowAdvert()
{
    advertTime -= Time::unscaledDelta;
    const float period = MetaConstsManager::metaConsts->availableAdDelayFrequency;
    // The state is asked for only once in each period. With 0.5 seconds, times from 4.9 down to
    // 4.5 all give step 9, and the next question comes with step 8. A period of 0 asks in every
    // frame, and so does the end of the time, which needs its last answer.
    if (advertTime > 0 && period > 0)
        if (const auto step = static_cast<std::int32_t>(advertTime / period); std::exchange(advertStep, step) == step)
            return;
    const AdvertState state = ShopServices::getAdvertState(advertZone);
    const bool waits = advertTime > 0 && state == AdvertState::Loading;
    // Ready, missing or out of time: the following ends here, and what Enable is told now stays
    // until another offer is shown.
    if (!waits)
        advertTime = 0;
    // While the advert loads, the button is disabled even if enableIfMissing is set.
    Enable(!waits && (state == AdvertState::Ready || enableIfMissing));
}

void XUIPurchaseButton::EachFrame()
{
    if (advertTime > 0 && !advertZone.empty())
        FollowAdvert();
    if (countsPurchases)
        CountPurchases();
}

// ---- Touches

void XUIPurchaseButton::Press()
{
    // The flag is up while a question is open, so a second press can't start another purchase.
    if (isAsking || !onClick || (isValid && !isValid()))
        return;
    // A copy, so that the action may show another offer and replace onClick while it runs.
    const Callback<void()> action = onClick;
    // These have nothing to pay, so neither what he owns nor his limit is looked at.
    if (displayOnly || cost.empty() || cost.starts_with(freeType)) {
        if (displayOnlyPlaySFX)
            XUIAudioHelper::Play(SFX::Select);
        action();
    } else if (CanPay() && !IsConfirmationRequired(cost)) {
        PlayPurchaseSFX(cost);
        action();
    } else {
        World::StartTask(AskFirst());
    }
}

void XUIPurchaseButton::SimulateButtonClick()
{
    // A hidden or disabled button mustn't react, and Press itself doesn't test that.
    if (button->GetIsActive() && button->IsEnabled())
        Press();
}

Task<> XUIPurchaseButton::AskFirst()
{
    // The button may be destroyed while the player thinks. This reference is null then, which is
    // tested before the action.
    const Ref<XUIPurchaseButton> self = this;
    const std::string agreed = cost;
    bool pays = false;
    {
        // The flag covers the question alone. It's down again before the action is called, so the
        // action finds a button that can be pressed.
        const ScopedFlag asks(isAsking);
        pays = co_await CheckPurchase(agreed, onCancel, self);
    }
    // If he doesn't pay, CheckPurchase has already called onCancel, so nothing is called here.
    if (!pays || !self)
        co_return;
    // The price may have changed while he thought about it. Then he reads the new one on the button.
    if (const Callback<void()> action = cost == agreed ? onClick : onCancel)
        action();
}

Task<bool> XUIPurchaseButton::CheckPurchase(std::string cost, Callback<void()> whenDeclined, Ref<XUIPurchaseButton> touched)
{
    const std::optional<CardAmount> amount = ReadCost(cost);
    // A cost that can't be read isn't paid and gets no help either: it goes straight to
    // whenDeclined below. An advert needs nothing that he owns.
    bool pays = amount && (amount->friendlyID == viewAd || CanAfford(cost));
    if (amount && !pays) {
        XUIAudioHelper::Play(SFX::InsufficientFunds);
        // Help calls whenDeclined on each of its ways, hence the return, without which it would be
        // called twice.
        co_await Help({std::string(amount->friendlyID), amount->count, GetOwned(amount->friendlyID), touched}, whenDeclined);
        co_return false;
    }
    if (pays && IsConfirmationRequired(cost)) {
        XUIAudioHelper::Play(SFX::Select);
        pays = co_await ModalDialog_PurchaseConfirmation::Ask(cost);
    }
    // The sound of spending comes only after the confirmation, if there was one.
    if (pays)
        PlayPurchaseSFX(cost);
    else if (whenDeclined)
        whenDeclined();
    co_return pays;
}

Task<> XUIPurchaseButton::ShowNotEnoughGemsPrompt(std::int64_t price)
{
    // No button was touched here, so the log gets its context without one.
    const std::string diamonds(ProfileManager::commodityHardS);
    return OfferShop({diamonds, price, GetOwned(diamonds)}, {});
}

std::optional<std::int64_t> XUIPurchaseButton::GetAffordableCount(std::string_view cost)
{
    // Read without the list of ReadCost, so this also counts commodities in which no button has
    // its price.
    const std::optional<CardAmount> amount = CardAmount::Read(cost);
    if (!amount)
        return std::nullopt;
    const std::int64_t owned = GetOwned(amount->friendlyID);
    if (owned < amount->count)
        return std::nullopt;
    // Who owns 250 can pay 100 twice, and with 50 he gets no value at all. A price of 0 gives 0:
    // he can afford it, but there is nothing to count.
    return amount->count > 0 ? owned / amount->count : 0;
}

bool XUIPurchaseButton::IsConfirmationRequired(std::string_view cost)
{
    const std::optional<CardAmount> amount = CardAmount::Read(cost);
    SettingsManager* settings = amount ? SettingsManager::NullableInstance() : nullptr;
    const std::int32_t limit = settings ? settings->GetSpendLimit(amount->friendlyID) : 0;
    // With a limit of 100 a price of 100 is confirmed and 99 isn't. A limit of 0, or no settings,
    // means that he isn't asked.
    return limit > 0 && amount->count >= limit;
}

void XUIPurchaseButton::PlayPurchaseSFX(std::string_view cost)
{
    const std::optional<CardAmount> amount = CardAmount::Read(cost);
    // What costs nothing sounds like any other choice, not like spending.
    if (!amount || amount->count == 0)
        XUIAudioHelper::Play(SFX::Select);
    else if (amount->friendlyID == ProfileManager::commodityHardS)
        XUIAudioHelper::Play(SFX::Spend_HardCurrency);
    else
        XUIAudioHelper::Play(amount->friendlyID == ProfileManager::commodityCashS || IsToken(amount->friendlyID) ? SFX::Spend_SoftCurrency
                                                                                                                 : SFX::Select);
}

#include "ui/shell/XUIPurchaseButton.described.h"
