/*
 * Ties the tabs of the shop to its pages by their position in shopTabs. WhenBound gives each tab
 * its sprite and click, Populate shows or hides it with its title and badge, and lookups by page
 * go through FindIndex. Populate and GetTab both ask IsShown, so a lesson isn't pointed at a tab
 * that should be hidden.
 */
#include "frontend/store/shop/XUIPanelShopFoldout_Menu.h"

#include "cards/VIPManager.h"
#include "flow/LessonServices.h"
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "frontend/store/shop/ShopNews.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

namespace
{

struct Tab {
    StoreType store;
    const char* title; ///< the end of its text's key
    const char* sprite;
};

// Entry i belongs to tabs[i], so a new order here needs the same order there: Gacha is tabs[2].
constexpr Tab shopTabs[] = {
    {StoreType::Cash, "Cash", "Cash"},         {StoreType::Consumables_All, "Consumables", "Supercharge"},
    {StoreType::Gacha, "Gacha", "SupplyDrop"}, {StoreType::Gift, "Gift", "Gift"},
    {StoreType::Hard, "Gold", "Diamond"},      {StoreType::Offers, "SpecialOffers", "Offer"},
    {StoreType::VIP, "VIP_V2", "VIP"},
};

// VIP is shown only to those who don't have it yet, and packs wait for their lesson. Pages not
// named here are shown.
bool IsShown(StoreType store)
{
    if (store == StoreType::VIP)
        return VIPManager::Instance()->GetIsEnabled() && !VIPManager::Instance()->GetIsVIP();
    if (store == StoreType::Gift) // They are for a cartel.
        return SocialServices::playerCartel().state != PlayerCartel::State::None;
    return store != StoreType::Gacha || ShopNews::ArePacksKnown();
}

// Gives 7, the size of the list, for a page that isn't in it, so callers have to check the range
// before they use it as an index.
std::size_t FindIndex(StoreType store)
{
    return static_cast<std::size_t>(std::ranges::find(shopTabs, store, &Tab::store) - std::begin(shopTabs));
}

} // namespace

void XUIPanelShopFoldout_Menu::WhenBound()
{
    for (std::size_t i = 0; i < std::min(tabs.size(), std::size(shopTabs)); ++i) {
        tabs[i]->button->SetImageAtlasSprite(shopTabs[i].sprite);
        tabs[i]->WhenClicked(Bind(this, [store = shopTabs[i].store](XUIPanelShopFoldout_Menu& self) {
            // Checked at the click, so the callback may be set after binding.
            if (self.onClickPage)
                self.onClickPage(store);
        }));
    }
}

void XUIPanelShopFoldout_Menu::Populate()
{
    const bool hidesNews = !LessonServices::lessonValue("hideNotifications").empty();
    for (std::size_t i = 0; i < std::min(tabs.size(), std::size(shopTabs)); ++i) {
        const StoreType store = shopTabs[i].store;
        XUIPanelMapDetails_HQItem& tab = *tabs[i];
        tab.GetSceneObject().RequireComponent<UIElement>().SetVisibility(IsShown(store) ? Visible : Collapsed);
        tab.uiTextBlock->SetText(GetTitle(store));
        if (XUINotifyIcon* badge = tab.GetNotifyIcon())
            badge->Show(hidesNews ? UINotifyCounts() : ShopNews::Get(store));
    }
}

void XUIPanelShopFoldout_Menu::SelectPage(StoreType store)
{
    SetSelected(FindIndex(store));
}

UIElement* XUIPanelShopFoldout_Menu::GetTab(StoreType store) const
{
    const std::size_t index = FindIndex(store);
    // The size check comes first, as there may be fewer tabs than entries in the list.
    return index < tabs.size() && IsShown(store) ? tabs[index]->button->GetUI() : nullptr;
}

std::string XUIPanelShopFoldout_Menu::GetTitle(StoreType store)
{
    const std::size_t index = FindIndex(store);
    return index < std::size(shopTabs) ? TextManager::Msg(fmt::format("TX_DIALOG_PurchaseCommodity_Title_{}", shopTabs[index].title)) : "";
}

#include "frontend/store/shop/XUIPanelShopFoldout_Menu.described.h"
