/*
 * Puts one of the server's offers on a shop tile, sells it, and then asks what comes next.
 * Populate stores the offer with its type and callback, and Show draws the tile from them.
 * EachFrame keeps the countdown of a sale or the count for an advert going. Buy and Renew are
 * coroutines that share isBusy, so that neither starts during the other's wait, and a Renew that
 * gets an answer ends in Populate again. Buy has to let go of the flag before it calls Renew,
 * which returns at once while the flag is set.
 */
#include "frontend/store/XUIPanelPurchaseCommodity.h"

#include "cards/CardDefinitionManager.h"
#include "cards/kinds/CommodityCardDefinition.h"
#include "core/ScopedFlag.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/CardDialogs.h"
#include "frontend/cards/CardLook.h"
#include "frontend/cards/Obtain.h"
#include "frontend/store/AdManager.h"
#include "frontend/store/StoreOffers.h"
#include "player/CardAmount.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/NamesAndIcons.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/TextTokens.h"
#include "ui/text/TimeFormats.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::string_view pictureFolder = "Assets/Content/Base/Interface/CardImages/Consumables/Materials/";
constexpr std::string_view giftPrefix = "commodityCG"; ///< what the cartel gets: "commodityCGCash:100"
constexpr const char* freeGold = "igHardForAd";
constexpr const char* freeCash = "igCashForAd";

constexpr std::array<std::string_view, 3> powerUps{"commodityScanner", "commoditySlowMo", "commoditySupercharge"};

// Wants the bare name: "commodityScanner" is found, "commodityScanner:3" is not, so the amount has
// to be cut off first.
bool IsPowerUp(std::string_view commodity)
{
    return std::ranges::find(powerUps, commodity) != powerUps.end();
}

/// "cash", "slowMo"
std::string GetAnalyticsName(std::string_view commodity)
{
    // "commoditySlowMo" loses the prefix and becomes "slowMo". A name without the prefix just gets
    // a small first letter.
    constexpr std::string_view prefix = "commodity";
    std::string name(commodity.starts_with(prefix) ? commodity.substr(prefix.size()) : commodity);
    // "commodity" alone leaves nothing, and front() of an empty string is undefined. So is
    // tolower() of a negative char, hence the cast.
    if (!name.empty())
        name.front() = static_cast<char>(std::tolower(static_cast<unsigned char>(name.front())));
    return name;
}

// Gives the first reward that begins so, or null. The pointer leads into the offer's own list and
// is good only while that offer stays unchanged.
const std::string* FindReward(const MetaOffer& offer, std::string_view beginning)
{
    const auto found = std::ranges::find_if(offer.rewards, [&](const std::string& each) { return each.starts_with(beginning); });
    return found == offer.rewards.end() ? nullptr : &*found;
}

} // namespace

XUIPanelPurchaseCommodity& XUIPanelPurchaseCommodity::Create(Transform& parent)
{
    return Make<XUIPanelPurchaseCommodity>(*MenuController::uiPrefabs()->prefabPanelPurchaseCommodity, parent);
}

XUIPanelPurchaseCommodity& XUIPanelPurchaseCommodity::CreateForGift(Transform& parent)
{
    return Make<XUIPanelPurchaseCommodity>(*MenuController::uiPrefabs()->prefabPanelPurchaseCommodityGift, parent);
}

void XUIPanelPurchaseCommodity::WhenBound()
{
    imageLoader.Bind(uiImageMain.Get(), true);
    if (uiImageExtra)
        imageExtraLoader.Bind(uiImageExtra.Get(), true);
    // The panel makes no click sound itself and hands its clicks to the purchase button, so both
    // end in the same onClick and in Buy.
    buttonPanel->SetClickSFX(XUIAudioHelper::SFX::None);
    buttonPanel->WhenClicked(Bind<&XUIPurchaseButton::SimulateButtonClick>(buttonPurchase.Get()));
    buttonPurchase->onClick = Bind(this, [](XUIPanelPurchaseCommodity& self) { self.StartRoutine(self.Buy()); });
}

// ---- What it sells

void XUIPanelPurchaseCommodity::Populate(const std::string& offerType, const MetaOffer& newOffer, Callback<void()> whenBought)
{
    // Renew passes the tile's own type and callback back in. The callback comes by value, so what
    // is moved here is a copy and not the member itself.
    type = offerType;
    offer = newOffer;
    onPurchase = std::move(whenBought);
    Show();
}

// Builds an offer by hand with the fields that Show reads: the cost makes the button one for an
// advert, "ci2" names the picture, and the reward gives the count of 100. The type is empty, as
// there's nothing to renew on the server.
void XUIPanelPurchaseCommodity::PopulateFreeCash(Callback<void()> whenBought)
{
    Populate("",
             {.iD = freeCash,
              .cost = std::string(XUIPurchaseButton::viewAd),
              .meta = "cm:PF_Consumable_Advert,ci2:silver_1_mat",
              .rewards = {"commodityCash:100"}},
             std::move(whenBought));
}

void XUIPanelPurchaseCommodity::PopulateFreeGold(Callback<void()> whenBought)
{
    Populate("",
             {.iD = freeGold,
              .cost = std::string(XUIPurchaseButton::viewAd),
              .meta = "cm:PF_Consumable_Advert,ci2:gold_1_mat",
              .rewards = {"commodityHard:3"}},
             std::move(whenBought));
}

// For the key "ci2", "cm:PF_Consumable_Advert,ci2:silver_1_mat" gives "silver_1_mat". The result
// is a view, so don't keep it beyond the next Populate.
std::string_view XUIPanelPurchaseCommodity::GetMeta(std::string_view key) const
{
    return GetCommaSeparatedProperty(offer.meta, key);
}

bool XUIPanelPurchaseCommodity::IsForAdvert() const
{
    return buttonPurchase->IsForAdvert() && (offer.iD == freeCash || offer.iD == freeGold);
}

void XUIPanelPurchaseCommodity::Show()
{
    // Otherwise ShowClock would skip a new offer that happens to have as many seconds left as the
    // last one.
    shownSeconds.reset();
    // An offer without cost or rewards means that there's nothing to sell; Renew passes such a one
    // on purpose. The methods below take rewards.front() without a test and rely on this one.
    const bool isShown = !offer.cost.empty() && !offer.rewards.empty();
    GetUI().SetVisibility(isShown ? Visible : Collapsed);
    if (!isShown) {
        onChange.Broadcast("XUIPanelPurchaseCommodity::onChange");
        return;
    }
    // The button gets the new cost first, because IsForAdvert asks the button. An offer that costs
    // an advert but has neither of the two free IDs counts as unavailable.
    const bool isForSale = buttonPurchase->Show({.cost = offer.cost, .heading = TextManager::Msg("TX_OFFER_Panel_PurchaseText")}) &&
                           (!buttonPurchase->IsForAdvert() || IsForAdvert());
    if (!isForSale)
        buttonPurchase->ShowText(TextManager::Msg("TX_OFFER_Panel_Unavailable"));
    buttonPurchase->Enable(isForSale);
    ShowAmount();
    ShowPictures();
    ShowGifts();

    const std::string banner = GetPromotionText(offer);
    // The promotion's own text comes first, and the button's rosette fills in if there's neither a
    // text nor a sale. In a sale the countdown may replace it, so ShowClock has to come after
    // this.
    ShowBanner(banner.empty() && !IsOnSale() ? buttonPurchase->GetRosette() : banner);
    if (IsOnSale())
        ShowClock();
    onChange.Broadcast("XUIPanelPurchaseCommodity::onChange");
}

void XUIPanelPurchaseCommodity::ShowAmount()
{
    const std::string& reward = offer.rewards.front();
    // "commodityCash:100" gives the name and 100. If no amount can be read, the whole reward is
    // the name and the count is 1.
    const std::optional<CardAmount> amount = CardAmount::Read(reward);
    const std::string commodity(amount ? amount->friendlyID : reward);
    const bool isMoney = commodity == ProfileManager::commodityCashS || commodity == ProfileManager::commodityHardS;
    SafeUI::ShowText(uiTextBlockName, isMoney ? ""
                                      : IsPowerUp(commodity)
                                          ? TextManager::Msg("TX_POWERUP_" + commodity.substr(std::string_view("commodity").size()))
                                          : CardLook::Of(reward).name);
    std::int64_t count = amount ? amount->count : 1;
    std::string value = FormatNumber(count);
    if (IsOnSale()) {
        // What stands before the first '|' is the part of the count that the sale adds. With a
        // reward of 1200 and "200|x" the tile shows 1000 and 200 extra. Text that isn't a number
        // counts as 0 and leaves the plain count.
        const std::string_view extraText = GetMeta("std");
        const std::int64_t extra = FromText<std::int64_t>(extraText.substr(0, extraText.find('|'))).value_or(0);
        if (extra > 0)
            value = fmt::format("{} {}", FormatNumber(count - extra),
                                TextManager::Msg("TX_OFFER_Panel_Sale_Additional", {{"<VALUE>", FormatNumber(extra)}}));
    }
    SafeUI::SetVisibility(uiTextBlockFree, IsForAdvert() ? Visible : Collapsed);
    if (isMoney) { // The texts have their icons.
        uiTextBlockCount->SetText(
            TextManager::Msg(commodity == ProfileManager::commodityCashS ? "TX_OFFER_Panel_Count_igCash" : "TX_OFFER_Panel_Count_igHard",
                             {{"<VALUE>", value}}));
        return;
    }
    const std::string icon = GetCommodityAtlasSprite(commodity);
    const std::string text = TextManager::Msg("TX_OFFER_Panel_Count", {{"<VALUE>", value}});
    uiTextBlockCount->SetText(commodity.starts_with("commodity") && !icon.empty() ? fmt::format("<?{}> {}", icon, text) : text);
}

void XUIPanelPurchaseCommodity::ShowPictures()
{
    const auto getPath = [](std::string_view name) { return name.empty() ? "" : fmt::format("{}{}", pictureFolder, name); };
    // "ci2" wins over "ci". If both are empty the path stays empty as well, not just the folder,
    // and that is what the tests below look for.
    std::string picture = getPath(GetMeta("ci2").empty() ? GetMeta("ci") : GetMeta("ci2"));
    const auto stretch = picture.empty() ? UIContent::Stretch::Uniform : UIContent::Stretch::UniformToFill; // Icons show whole.
    if (picture.empty()) {
        const std::string& reward = offer.rewards.front();
        // The definition is looked up without the amount: "commodityCash" for "commodityCash:100".
        // If it has no shop icon of its own, the general picture of the card serves.
        const auto* commodity = CardDefinitionManager::CardDefinition<CommodityCardDefinition>(reward.substr(0, reward.find(':')));
        picture = commodity && !commodity->cardShopIcon.empty() ? commodity->cardShopIcon : CardLook::Of(reward).picture;
    }
    uiImageMain->SetStretch(stretch);
    imageLoader.LoadFromPath(picture);
    if (!uiImageExtra)
        return;
    const std::string extra = getPath(GetMeta("ci2E"));
    // Without a picture of its own the extra image repeats the main one, so it takes over that
    // one's stretch too.
    uiImageExtra->SetStretch(extra.empty() ? stretch : UIContent::Stretch::UniformToFill);
    imageExtraLoader.LoadFromPath(extra.empty() ? picture : extra);
}

void XUIPanelPurchaseCommodity::ShowGifts()
{
    std::string own;
    std::string cartels;
    const auto getLine = [](const char* key, std::string_view commodity, std::int64_t count) {
        return UIPalette::Expand(TextManager::Msg(
            key, {{"<ICON>", fmt::format("<?{}>", GetCommodityAtlasSprite(commodity))}, {"<VALUE>", FormatNumber(count)}}));
    };
    if (const std::string* gift = FindReward(offer, giftPrefix)) {
        if (const auto first = CardAmount::Read(offer.rewards.front()))
            own = getLine("TX_OFFER_Panel_ClanGift_Player", first->friendlyID, first->count);
        // The icon is that of the plain commodity: "commodityCGCash" loses its 11 letters of
        // prefix and "Cash" becomes "commodityCash". A count below 1 gives no line.
        if (const auto amount = CardAmount::Read(*gift); amount && amount->count >= 1)
            cartels = getLine("TX_OFFER_Panel_ClanGift_Clan", fmt::format("commodity{}", amount->friendlyID.substr(giftPrefix.size())),
                              amount->count);
    } else if (const std::string* points = FindReward(offer, "commodityClanPoints:")) {
        if (const auto amount = CardAmount::Read(*points); amount && amount->count >= 1)
            own = getLine("TX_OFFER_Panel_ClanGiftRosetteV3_ClanPoints", amount->friendlyID, amount->count);
    }
    // Both are set even when empty, so that no line of the offer before stays on the tile.
    SafeUI::ShowText(uiTextBlockInfo1, own);
    SafeUI::ShowText(uiTextBlockInfo2, cartels);
}

void XUIPanelPurchaseCommodity::ShowBanner(const std::string& text)
{
    uiTextBlockBanner->SetText(text);
    uiElementBanner->SetVisibility(text.empty() ? Hidden : Visible);
}

// ---- Sales

void XUIPanelPurchaseCommodity::ShowClock()
{
    constexpr std::int64_t margin = 1; // In seconds: by the server's clock it may still go on.
    // Rounded up, so 0.4 seconds before the end still read 1, and 0.4 seconds after it read 0: the
    // button is off by then, but the next offer isn't asked for until a whole second has passed.
    // Callers check IsOnSale first, as endTime is taken without a test.
    const std::int64_t left = std::chrono::ceil<std::chrono::seconds>(offer.endTime->SpanToServer()).count();
    // Called each frame, but the rest runs once for each new second. That also spaces out the
    // tests for a renewal below.
    if (std::exchange(shownSeconds, left) == left)
        return;
    // With "prd" set, the banner that Show has chosen stays in place of the countdown.
    if (GetMeta("prd").empty())
        ShowBanner(TextManager::Msg("TX_OFFER_Panel_Sale_EndsInV2",
                                    {{"<VALUE>", FormatTimeCountdown(std::chrono::seconds(std::max<std::int64_t>(left, 0)))}}));
    if (left <= 0)
        buttonPurchase->Enable(false);
    if (left <= -margin && Time::unscaledTime >= nextTry && !buttonPurchase->IsAsking()) // What he agrees to is what he has seen.
        StartRoutine(Renew());
}

void XUIPanelPurchaseCommodity::EachFrame()
{
    // While a purchase or a renewal runs the clock stands still, so it can't replace the offer
    // that is being paid for.
    if (!IsShown() || isBusy)
        return;
    if (IsForAdvert())
        buttonPurchase->ShowCount(
            AdManager::Instance()->AreViewCriteriaMet(offer.iD == freeGold ? AdManager::Zone::Hard : AdManager::Zone::Cash));
    else if (IsOnSale())
        ShowClock();
}

Task<> XUIPanelPurchaseCommodity::Renew()
{
    // The tile may be destroyed while the server answers, so this is tested after the wait.
    const Ref<XUIPanelPurchaseCommodity> self = this;
    if (isBusy)
        co_return;
    // Has to come before the request: if the type is known afterwards, it's from a new answer and
    // not from the old one.
    ForgetStoreOffer(type);
    std::optional<MetaOffer> next;
    {
        const ScopedFlag busy(isBusy);
        const UIHelper::ServerWaitScope wait(0);
        next = (co_await GetStoreOffers({type})).front();
    }
    if (!self)
        co_return;
    // No answer came, so the old offer stays and ShowClock holds back for 15 seconds: after a
    // failure at 100 it tries again from 115. The renewal after a purchase doesn't wait for that.
    if (!IsStoreOfferKnown(type)) {
        constexpr double pause = 15; // In seconds.
        nextTry = Time::unscaledTime + pause;
        co_return;
    }
    if (next && next->endTime && !next->endTime->IsInTheFuture())
        next.reset(); // The clocks differ, and it would ask again and again.
    // If the server has nothing more of this type, the empty offer makes Show collapse the tile.
    Populate(type, next.value_or(MetaOffer()), onPurchase);
}

// ---- The purchase

Task<> XUIPanelPurchaseCommodity::Buy()
{
    const Ref<XUIPanelPurchaseCommodity> self = this;
    if (isBusy)
        co_return;
    std::optional<RewardTable> rewards;
    {
        // Stays set until the rewards have been shown, so further clicks do nothing in the
        // meantime. The braces end it before Renew is called below.
        const ScopedFlag busy(isBusy);
        if (IsForAdvert()) {
            rewards = co_await AdManager::Instance()->Play(offer.iD == freeGold ? AdManager::Zone::Hard : AdManager::Zone::Cash,
                                                           &buttonPurchase->GetSceneObject().RequireComponent<UIElement>());
        } else {
            // A reward without a readable amount is reported under its whole text, as one piece.
            const auto amount = CardAmount::Read(offer.rewards.front());
            rewards = co_await Obtain(
                {.request = Bind([id = offer.iD] { return RequestOfferBuy(id); }),
                 .spent = {.purchase = GetAnalyticsName(amount ? amount->friendlyID : std::string_view(offer.rewards.front())),
                           .quantityPurchased = static_cast<std::int32_t>(amount ? amount->count : 1),
                           .offerId = offer.iD}});
        }
        if (rewards)
            co_await ShowRewards({.packs = *rewards, .pack = {.mergeDuplicates = true, .fastTrackEnabled = true}});
    }
    if (!self)
        co_return;
    // Runs after a failed purchase too. What an advert brings has no successor on the server and
    // stays as it is.
    if (!IsForAdvert())
        co_await Renew(); // It may be gone now, or may have been before.
    // Tested again, as the tile may have gone during Renew. The callback is copied because it may
    // itself remove or refill the tile while it runs. Without rewards it isn't called.
    if (const Callback<void()> action = self ? onPurchase : Callback<void()>(); rewards && action)
        action();
}

#include "frontend/store/XUIPanelPurchaseCommodity.described.h"
