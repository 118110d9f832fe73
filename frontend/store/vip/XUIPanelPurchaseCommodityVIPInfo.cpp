/*
 * Fills a panel with what VIPs get and the offers to become one, for whichever screen holds it.
 * Populate first shows what is known at once, then awaits the store's offers, adds a purchase
 * panel for each and corrects the benefits by them. Those panels report back through NotePurchase,
 * which sets the flag that the holder reads afterwards. EachFrame compares the VIP manager's cache
 * version with the one last shown and rewrites the description when it has changed.
 */
#include "frontend/store/vip/XUIPanelPurchaseCommodityVIPInfo.h"

#include "cards/VIPManager.h"
#include "engine/platform/Application.h"
#include "frontend/cards/XUICardInfoTypeA.h"
#include "frontend/cards/XUIPanelVIPFreeGold.h"
#include "frontend/cards/XUIPanelVIPReward.h"
#include "frontend/rewards/XUIPanelReward3D.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/vip/VIPOffer.h"
#include "frontend/store/vip/XUIPanelPurchaseVIP.h"
#include "player/CardAmount.h"
#include "player/ProfileManager.h"
#include "server/BootTweaks.h"
#include "tuning/MetaConsts.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/NumberFormats.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr std::string_view texts = "TX_DIALOG_PurchaseCommodity_VIP_";
constexpr std::string_view goldCard = "miscSubHard"; ///< of VIPs who get hard currency, too

std::string GetText(std::string_view key, const std::string& value = {})
{
    return TextManager::Msg(fmt::format("{}{}", texts, key), {{"<VALUE>", value}});
}

std::string GetDescription()
{
    std::string lines;
    for (int i = 1;; ++i) {
        std::string key = fmt::format("{}Info_Line{}", texts, i);
        if (const std::string own = key + "_Android"; TextManager::GetHasMessage(own))
            key = own;
        if (!TextManager::GetHasMessage(key))
            return lines;
        lines += (i > 1 ? "\n" : "") + TextManager::Msg(key);
    }
}

/// Without an address there is no line, and without a link in it no button.
void ShowLink(const char* key, const std::string& address, UITextBlock& before, XUIButtonHelper& link, UITextBlock& after)
{
    constexpr std::string_view begin = "<LINK>";
    constexpr std::string_view end = "</LINK>";
    const std::string text = address.empty() ? "" : GetText(key);
    // For "See our <LINK>terms</LINK>." from is 8 and to is 19. The button gets the 5 characters
    // from 14 on, "terms", and the text after it starts at 26, with the full stop.
    const std::size_t from = text.find(begin);
    // The closing tag is sought only behind the opening one. If either is missing, the whole text
    // goes into the first block as it is, and the button and the last block collapse.
    const std::size_t to = from == text.npos ? text.npos : text.find(end, from);
    const bool hasLink = to != text.npos;
    before.SetText(hasLink ? text.substr(0, from) : text);
    before.SetVisibility(text.empty() ? Collapsed : Visible);
    link.SetVisibility(hasLink ? Visible : Collapsed);
    after.SetVisibility(hasLink ? Visible : Collapsed);
    if (!hasLink)
        return;
    link.SetText(text.substr(from + begin.size(), to - from - begin.size()));
    after.SetText(text.substr(to + end.size()));
}

std::string GetTerms()
{
    return BootTweaks::GetTermsURLFromRegion(LanguageManager::GetSystemRegion());
}

std::string GetPrivacy()
{
    return BootTweaks::GetPrivacyURLFromRegion(LanguageManager::GetSystemRegion());
}

} // namespace

void XUIPanelPurchaseCommodityVIPInfo::WhenBound()
{
    // The address is looked up at the click, so it follows the region as it is then.
    buttonVIPInfoTOS->WhenClicked(Bind([] { Application::OpenAddress(GetTerms()); }));
    buttonVIPInfoPrivacy->WhenClicked(Bind([] { Application::OpenAddress(GetPrivacy()); }));
    // A weapon is larger than its frame, and its caption keeps out of its way.
    vipReward3DUI->SetVPMargin(XUIPanelReward3D::ModelType::Weapon, {.left = -100, .right = -100, .top = 0, .bottom = -200});
    vipReward3DUI->camBodyOffset = {0.05f, 0, 0};
    auto& caption = vipReward3DUI->rewardCardInfoUI->GetSceneObject().RequireComponent<UIElement>();
    caption.SetHorizontalAlignment(UIElement::HorizontalAlignmentType::Left);
    caption.SetVerticalAlignment(UIElement::VerticalAlignmentType::Top);
}

Task<> XUIPanelPurchaseCommodityVIPInfo::Populate()
{
    // The panel may be gone by the time the offers arrive, so self is tested after the wait before
    // any member is touched.
    const Ref<XUIPanelPurchaseCommodityVIPInfo> self = this;
    // This removes the purchase panels of an earlier call, which would otherwise stand beside the
    // new ones.
    CleanUp();
    isPurchaseMade = false;
    // Noted before the wait, so the offer counts as seen even if the player leaves before the
    // store has answered.
    VIPOffer::NoteSeen();
    ShowDescription();
    ShowLinks();
    const std::optional<VIPManager::VIPSetup> setup = VIPManager::Instance()->GetVIPSetup(true);
    // A first answer from the VIP setup, so that the list isn't empty during the wait. For a
    // player who is no VIP, the offers then decide about the gold, even if they say no where the
    // setup said yes.
    ShowBenefits(setup && setup->includesGold);
    if (setup && !setup->signUpRewards.empty())
        vipReward3DUI->Populate(setup->signUpRewards.front());
    const std::vector<MetaOffer> offers = co_await AddOffers();
    // Who is no VIP yet sees what he would get.
    if (self && !VIPManager::Instance()->GetIsVIP())
        ShowBenefits(std::ranges::any_of(offers, [](const MetaOffer& offer) { return std::ranges::count(offer.rewards, goldCard) > 0; }));
}

void XUIPanelPurchaseCommodityVIPInfo::ShowDescription()
{
    vipVersion = VIPManager::Instance()->GetCacheVersion();
    const std::string left = VIPManager::GetTimeLeft();
    uiTextBlockVIPInfo->SetText(left.empty() ? GetDescription() : UIPalette::Expand(GetText("TimeLeft", left)) + "\n" + GetDescription());
}

/// He becomes one while he looks at it.
void XUIPanelPurchaseCommodityVIPInfo::EachFrame()
{
    // The version is -1 until the description has been shown once, so nothing is rewritten before
    // Populate.
    if (vipVersion >= 0 && vipVersion != VIPManager::Instance()->GetCacheVersion())
        ShowDescription();
}

void XUIPanelPurchaseCommodityVIPInfo::ShowLinks() const
{
    ShowLink("Info_TOS", GetTerms(), *uiTextBlockVIPInfoTOSPre, *buttonVIPInfoTOS, *uiTextBlockVIPInfoTOSPost);
    ShowLink("Info_Privacy", GetPrivacy(), *uiTextBlockVIPInfoPrivacyPre, *buttonVIPInfoPrivacy, *uiTextBlockVIPInfoPrivacyPost);
}

void XUIPanelPurchaseCommodityVIPInfo::ShowBenefits(bool includesGold) const
{
    const VIPManager& manager = *VIPManager::Instance();
    std::vector<std::string> lines;
    // An increase of zero or less gets no line. The fraction is cut off: 12.7 is shown as 12.
    const auto addIncrease = [&](const char* key, float percent) {
        if (percent > 0)
            lines.push_back(GetText(key, FormatNumberAsPercentage(static_cast<std::int64_t>(percent))));
    };
    if (manager.GetVIPWeapons(true))
        lines.push_back(GetText("Benefit_PremiumWeapon_V2"));
    if (includesGold)
        lines.push_back(GetText("Benefit_FreeGold"));
    addIncrease("Benefit_CampaignCash_V2", manager.GetCampaignCashInc(true));
    addIncrease("Benefit_Recharge_V2", manager.GetEnergyRecharge(true));
    addIncrease("Benefit_WeaponUpgrade_V2", manager.GetWeaponUpgradeInc(true));
    lines.push_back(GetText("Benefit_AndMore"));
    // Lines fill the panels in order. With 4 lines and 6 panels the last two are hidden; with more
    // lines than panels the last lines are dropped, the closing "and more" first. So the order in
    // which they are added is their rank.
    for (std::size_t i = 0; i < vipRewardPanels.size(); ++i)
        if (i < lines.size())
            vipRewardPanels[i]->Show(lines[i]);
        else
            vipRewardPanels[i]->Hide();

    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Only the first renewal reward is read, and only if there is one. The panel needs it to be
    // hard currency, with a period of more than zero days, since it shows an amount per so many
    // days.
    const auto gold = consts.subsHardRenewalReward.empty() ? std::nullopt : CardAmount::Read(consts.subsHardRenewalReward.front());
    if (includesGold && consts.subsHardRenewalDays > 0 && gold && gold->friendlyID == ProfileManager::commodityHardS)
        vipRewardFreeGold->Show(gold->count, consts.subsHardRenewalDays);
    else
        vipRewardFreeGold->Hide();
}

Task<std::vector<MetaOffer>> XUIPanelPurchaseCommodityVIPInfo::AddOffers()
{
    const Ref<XUIPanelPurchaseCommodityVIPInfo> self = this;
    std::vector<MetaOffer> offers;
    for (const std::optional<MetaOffer>& offer : co_await GetStoreOffers(VIPManager::GetOfferList()))
        if (offer && self) {
            purchaseVIPPanels.emplace_back(&XUIPanelPurchaseVIP::Create(uiElementVIPPurchases->GetTransform()));
            purchaseVIPPanels.back()->Populate(*offer, Bind<&XUIPanelPurchaseCommodityVIPInfo::NotePurchase>(this));
            offers.push_back(*offer);
        }
    co_return offers;
}

void XUIPanelPurchaseCommodityVIPInfo::CleanUp()
{
    vipReward3DUI->CleanUp();
    // The list is emptied before the panels are destroyed, so a second call finds nothing left to
    // destroy.
    for (const Ref<XUIPanelPurchaseVIP>& panel : std::exchange(purchaseVIPPanels, {}))
        if (panel)
            World::Destroy(&panel->GetSceneObject());
}

#include "frontend/store/vip/XUIPanelPurchaseCommodityVIPInfo.described.h"
