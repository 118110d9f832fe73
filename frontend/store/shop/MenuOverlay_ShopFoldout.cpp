/*
 * Runs the shop on top of the fold-out, and lets the rest of the game reach it through
 * ShopServices, where WhenBound enters its static functions. Each request goes through Show, which
 * turns a StoreType into the name of a page; FindPage turns it back. When a screen begins,
 * OnScreenBegan notes whether it has the tab, and UpdateActivity switches the objects on or off
 * accordingly. In each frame the tab and its badge follow the strip, the lessons and the news.
 * Closing completes the task source that visitors wait for.
 */
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"

#include "analytics/AnalyticsDataManager.h"
#include "core/EnumHelper.h"
#include "core/Helper.h"
#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/shop/ShopNews.h"
#include "frontend/store/shop/XUIPanelShopFoldout_Menu.h"
#include "frontend/store/shop/XUIPanelShopPage.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/SocialServices.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/motion/XUIRosette.h"

using enum UIElement::VisibilityType;

namespace
{

// A commodity is on sale if its store has any types of offers: "commoditySlowMo" asks for those of
// Consumables_SlowMo.
bool IsOnSale(std::string_view commodity)
{
    const StoreType store = commodity == "commodityScanner"       ? StoreType::Consumables_Scanner
                            : commodity == "commoditySlowMo"      ? StoreType::Consumables_SlowMo
                            : commodity == "commoditySupercharge" ? StoreType::Consumables_Supercharge
                                                                  : StoreType::Unknown;
    return !GetOfferTypes(store).empty();
}

} // namespace

// ---- For everybody

Task<> MenuOverlay_ShopFoldout::Visit(StoreType store, std::string item)
{
    MenuOverlay_ShopFoldout* self = GetInstance();
    if (!self || !CanOpen())
        co_return;
    self->Show(store, item);
    // Show may have been undone by now. The source in left would then be a new one, which isn't
    // set until the next closing, and the visitor would wait for that.
    if (self->IsUnfolded())
        co_await self->left;
}

bool MenuOverlay_ShopFoldout::CanVisit()
{
    // In a mission the game must be paused. That is part of this answer alone: Visit tests only
    // CanOpen.
    return GetInstance() && CanOpen() && (MenuController::GetMode() != MenuModes::inGame || PauseManager::GamePaused());
}

void MenuOverlay_ShopFoldout::Leave()
{
    if (MenuOverlay_ShopFoldout* self = GetInstance())
        self->Close();
}

bool MenuOverlay_ShopFoldout::IsOpen()
{
    const MenuOverlay_ShopFoldout* self = GetInstance();
    return self && self->IsUnfolded();
}

StoreType MenuOverlay_ShopFoldout::GetPage()
{
    // Unknown has three meanings here: there is no shop, it is closed, or its menu is open alone.
    const MenuOverlay_ShopFoldout* self = GetInstance();
    return self ? self->FindPage() : StoreType::Unknown;
}

// ---- For the menus

void MenuOverlay_ShopFoldout::WhenBound()
{
    instance = this;
    MenuController::shopFoldout = this;
    ShopServices::openShop = Bind(&MenuOverlay_ShopFoldout::Visit);
    ShopServices::canOpenShop = Bind(&MenuOverlay_ShopFoldout::CanVisit);
    ShopServices::isOnSale = Bind(&IsOnSale);
    ShopServices::countShopNews = Bind(&ShopNews::GetTotal);
    // One listener for all there will be: who goes before his object was ever on doesn't hear of it, and couldn't leave.
    MenuController::screenBegan->Remove(Bind(&MenuOverlay_ShopFoldout::OnScreenBegan));
    // The function is static and looks up the instance when it is called, so it serves whichever
    // shop was bound last.
    MenuController::screenBegan->Add(Bind(&MenuOverlay_ShopFoldout::OnScreenBegan));
    menuUI->onClickPage = Bind<&MenuOverlay_ShopFoldout::OnClickPage>(this);
    // The two events are crossed with those of the social fold-out: the shop tells of its opening
    // by its own, and closes at the other's.
    Connect({.tab = buttonShop,
             .tabSprite = "Shop",
             .menu = menuUI,
             .titleOwner = "ShopFoldout",
             .view = MenuOverlay_TopStrip::View::Shop,
             .viewFlags = MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton,
             .opened = &*ShopServices::shopOpened,
             .otherOpened = &*SocialServices::socialOpened});
}

void MenuOverlay_ShopFoldout::SetOverlayEnabled(bool enabled)
{
    // Enabling a shop that is open leaves it at its page, and while screens change it does
    // nothing.
    if (!enabled)
        Close();
    else if (!IsUnfolded() && CanOpen())
        Show(StoreType::Unknown, "");
}

void MenuOverlay_ShopFoldout::OnScreenBegan(MenuModes mode)
{
    MenuOverlay_ShopFoldout* shop = GetInstance();
    if (!shop)
        return;
    // Must be known before UpdateActivity, which decides by it.
    shop->hasTab = MenuController::GetOverlayStripUsage(mode).top;
    shop->AnnounceSales();
    shop->UpdateActivity();
}

void MenuOverlay_ShopFoldout::UpdateActivity()
{
    // An open shop stays on even without a tab. Switching off leads to WhenDisabled, which removes
    // what Activate has added.
    if (hasTab || IsUnfolded())
        Activate();
    else
        GetSceneObject().SetActive(false);
}

// ---- Its pages

void MenuOverlay_ShopFoldout::OpenByTab()
{
    AnalyticsDataManager::Instance()->LogTopStripTap("store");
    // A lesson about supply drops takes the player straight to the waiting pack. Without the
    // lesson, or if no drop waits, the name stays empty and the menu opens alone.
    const bool isLesson = !(*LessonServices::lessonValue)("supplyDrop").empty();
    const std::string drop = isLesson ? (*ShopServices::waitingSupplyDrop)() : "";
    Show(drop.empty() ? StoreType::Unknown : StoreType::Gacha, drop);
}

void MenuOverlay_ShopFoldout::Show(StoreType store, const std::string& item)
{
    // The three consumables share one page. So a visit for Consumables_SlowMo with
    // "commoditySlowMo" opens Consumables_All, and the item tells the page what to bring into
    // view.
    if (store == StoreType::Consumables_Scanner || store == StoreType::Consumables_SlowMo || store == StoreType::Consumables_Supercharge)
        store = StoreType::Consumables_All;
    const std::string_view name = store == StoreType::Unknown ? "" : EnumHelper::EnumName(store);
    // The page is told its item before it is shown. It is found by name, even while it isn't open.
    if (auto* shelf = Helper::FindInChildren<XUIPanelShopPage>(uiElementPages.Get(), name))
        shelf->FocusOn(item);
    ShowPage(name);
}

StoreType MenuOverlay_ShopFoldout::FindPage() const
{
    // A name that is no value of StoreType counts as Unknown, as does the empty one for no page.
    return EnumHelper::EnumValue<StoreType>(GetPageName()).value_or(StoreType::Unknown);
}

void MenuOverlay_ShopFoldout::MarkPage()
{
    menuUI->SelectPage(FindPage());
}

std::string MenuOverlay_ShopFoldout::GetPageTitle() const
{
    return XUIPanelShopFoldout_Menu::GetTitle(FindPage());
}

void MenuOverlay_ShopFoldout::WhenClosed()
{
    // On a screen without the tab, this is where the objects go off again.
    UpdateActivity();
    // A new source takes its place before the old one is set. A visit that begins in answer to
    // this closing thus waits for the next one, instead of ending at once.
    std::exchange(left, {}).Set(); // Whoever waits for it may open it again.
}

// ---- What is new

void MenuOverlay_ShopFoldout::Recount()
{
    ShopNews::Recount();
}

void MenuOverlay_ShopFoldout::EachFrame()
{
    // Goes first, as it may change the page or close the shop, and the tab and the badge should
    // show the outcome.
    MenuOverlay_Foldout::EachFrame();
    ShowTab();
    // News are counted once a second, or in the next frame if their version has changed.
    if (Time::unscaledTime >= nextCount || countVersion != ShopNews::GetVersion())
        CountNews();
}

void MenuOverlay_ShopFoldout::CountNews()
{
    constexpr double pause = 1;
    // A count at 10.2 seconds makes the next one due at 11.2. Unscaled time goes on while a
    // mission is paused.
    nextCount = Time::unscaledTime + pause;
    // Noted before the counting, so a change that happens meanwhile leads to another count.
    countVersion = ShopNews::GetVersion();
    if (IsUnfolded())
        menuUI->Populate();
    // Empty counts are shown while the shop is open, or while a lesson hides notifications.
    const bool hidesNews = IsUnfolded() || !(*LessonServices::lessonValue)("hideNotifications").empty();
    if (XUINotifyIcon* badge = buttonShop->GetNotifyIcon())
        badge->Show(hidesNews ? UINotifyCounts() : ShopNews::GetTotal());
}

void MenuOverlay_ShopFoldout::AnnounceSales() const
{
    if (!rosetteSale)
        return;
    const MetaConsts& consts = *MetaConstsManager::metaConsts;
    // Reset once for each screen, before the loop, since all five lists of dates go to the same
    // rosette.
    rosetteSale->ResetAutoShow();
    for (const auto* dates : {&consts.saleHintDates_Cash, &consts.saleHintDates_Consumables, &consts.saleHintDates_Gacha,
                              &consts.saleHintDates_Hard, &consts.saleHintDates_SpecialOffers})
        rosetteSale->AutoShow(*dates, true);
    rosetteSale->AutoAnimate(true);
}

void MenuOverlay_ShopFoldout::ShowTab()
{
    constexpr int edge = 8; // In layout units, as the next.
    constexpr int socialWidth = 64;
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    // The rest is skipped unless one of these has changed; in the first frame there is nothing to
    // compare with, so it runs. Whatever else the tab comes to depend on must be added to
    // TabSource, or it would be shown too late.
    const TabSource now{hasTab, IsUnfolded(), strip ? strip->GetLayoutVersion() : 0, *LessonServices::version};
    if (std::exchange(tabSource, now) == now)
        return;
    const bool hasStrip = strip && strip->GetIsVisible();
    // Without the tab the shop doesn't need the strip, and stays open. After Close, isUnfolded
    // differs from what was just stored, so the next frame comes through here again.
    if (!hasStrip && hasTab)
        Close(); // As the screen loads a mission.
    const bool isShown = hasTab && hasStrip && (*LessonServices::lessonValue)("hideTopStrip").empty();
    buttonShop->SetVisibility(isShown ? Visible : Hidden);
    if (rosetteSale)
        rosetteSale->SetVisibility(!IsUnfolded()); // Then the tab is a cross.
    const SceneObject* social = strip ? strip->goVisibility_Chat.Get() : nullptr;
    const bool hasNeighbour = social && social->RequireComponent<UIElement>().GetVisibility() == Visible;
    // The tab moves left to make room for the neighbour: its margin is 8 alone, and 8 + 64 = 72
    // beside it.
    buttonShop->GetUI()->SetMargin({.right = hasNeighbour ? edge + socialWidth : edge, .top = 4});
}

#include "frontend/store/shop/MenuOverlay_ShopFoldout.described.h"
