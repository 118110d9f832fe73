#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"

#include "core/EnumHelper.h"
#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "flow/sessions/PauseManager.h"
#include "frontend/store/StoreOffers.h"
#include "frontend/store/shop/ShopNews.h"
#include "frontend/store/shop/XUIPanelShopFoldout_Menu.h"
#include "frontend/store/shop/XUIPanelShopPage.h"
#include "missions/LessonServices.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/dialogs/DialogCameraHelper.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"
#include "ui/widgets/pages/PageHost.h"

using enum UIElement::VisibilityType;
using CameraID = MenuController::UICameraID;

namespace
{

constexpr int usualDepth = 75;  // of its content
constexpr int stripDepth = 100; // before a page
constexpr const char* titleOwner = "ShopFoldout";
constexpr std::string_view themeEvent = "UI_SETTINGS_ChangeThemeType";

/// Dialogs, the sign that the server is awaited, and the cover between screens lie before it.
constexpr int hiddenLayers =
    DialogCameraHelper::AllBut({Layers::ZubUI_Overlay, Layers::ZubUI_OverlayShop, Layers::ZubUI_Confirmation,
                                Layers::ZubUI_ConfirmationOverlay, Layers::PuppetCollision, Layers::Tutorial_Foreground});

bool IsOnSale(std::string_view commodity)
{
    const StoreType store = commodity == "commodityScanner"       ? StoreType::Consumables_Scanner
                            : commodity == "commoditySlowMo"      ? StoreType::Consumables_SlowMo
                            : commodity == "commoditySupercharge" ? StoreType::Consumables_Supercharge
                                                                  : StoreType::Unknown;
    return !GetOfferTypes(store).empty();
}

} // namespace

/// What a page has taken over: the strip, and the cameras of the screen and of the world behind it.
struct MenuOverlay_ShopFoldout::FullScreen {
    /// Models within the pages turn their cameras on and off themselves.
    explicit FullScreen(const MenuOverlay_ShopFoldout& owner)
        : cameras(hiddenLayers, &owner.GetSceneObject(), owner.GetSceneObject().GetComponentsInChildren<Camera>(true))
    {
    }

    MenuOverlay_TopStrip::Hold depth;
    MenuOverlay_TopStrip::Hold state;
    DialogCameraHelper cameras;
};

// ---- For everybody

Task<> MenuOverlay_ShopFoldout::Visit(StoreType store, std::string item)
{
    MenuOverlay_ShopFoldout* self = GetInstance();
    if (!self || !CanOpen())
        co_return;
    self->Show(store, item);
    if (self->pages)
        co_await self->left;
}

bool MenuOverlay_ShopFoldout::CanVisit()
{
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
    return self && self->pages;
}

StoreType MenuOverlay_ShopFoldout::GetPage()
{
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
    MenuController::screenBegan->Add(Bind<&MenuOverlay_ShopFoldout::OnScreenBegan>(this));
    buttonShop->WhenClicked(Bind<&MenuOverlay_ShopFoldout::OnClickTab>(this));
    buttonCancel->WhenClicked(Bind<&MenuOverlay_ShopFoldout::Close>(this));
    menuUI->onClickPage = Bind<&MenuOverlay_ShopFoldout::OnClickPage>(this);
}

void MenuOverlay_ShopFoldout::SetOverlayEnabled(bool enabled)
{
    if (!enabled)
        Close();
    else if (!pages && CanOpen())
        Show(StoreType::Unknown, "");
}

void MenuOverlay_ShopFoldout::OnScreenBegan(MenuModes mode)
{
    hasTab = MenuController::GetOverlayStripUsage(mode).top;
    Activate();
}

void MenuOverlay_ShopFoldout::Activate()
{
    const bool isNeeded = hasTab || pages;
    if (!isNeeded)
        GetSceneObject().SetActive(false);
    if (!isNeeded || isActive)
        return;
    isActive = true;
    GetSceneObject().SetActive(true);
    MenuController::PushCameraUsage(CameraID::Overlay, *this);
    GetSceneObject().RequireComponent<UIRoot>().SetCameraUI(MenuController::GetUICamera(CameraID::Overlay));
    ApplyDepth();
    SocialServices::socialOpened->Add(Bind<&MenuOverlay_ShopFoldout::Close>(this));
    MenuController::changeRequested->Add(Bind<&MenuOverlay_ShopFoldout::OnChangeRequested>(this));
    MenuController::screenEnded->Add(Bind<&MenuOverlay_ShopFoldout::OnScreenEnded>(this));
    EventManager::AddListener(themeEvent, Bind<&MenuOverlay_ShopFoldout::OnThemeChanged>(this));
    ShopNews::Recount();
}

/// Whoever hides it.
void MenuOverlay_ShopFoldout::WhenDisabled()
{
    if (!isActive || World::IsResetting())
        return;
    hasTab = false;
    Close();
    isActive = false;
    MenuController::PopCameraUsage(CameraID::Overlay, *this);
    SocialServices::socialOpened->Remove(Bind<&MenuOverlay_ShopFoldout::Close>(this));
    MenuController::changeRequested->Remove(Bind<&MenuOverlay_ShopFoldout::OnChangeRequested>(this));
    MenuController::screenEnded->Remove(Bind<&MenuOverlay_ShopFoldout::OnScreenEnded>(this));
    EventManager::RemoveListener(themeEvent, Bind<&MenuOverlay_ShopFoldout::OnThemeChanged>(this));
}

void MenuOverlay_ShopFoldout::WhenDestroyed()
{
    MenuController::screenBegan->Remove(Bind<&MenuOverlay_ShopFoldout::OnScreenBegan>(this));
}

void MenuOverlay_ShopFoldout::LetGo()
{
    pages = nullptr; // It has a callback that leads here.
}

void MenuOverlay_ShopFoldout::PromoteDepth(int zIndex)
{
    if (!transitionDepth)
        transitionDepth = zIndex;
    ApplyDepth();
}

void MenuOverlay_ShopFoldout::RevertDepth()
{
    transitionDepth.reset();
    ApplyDepth();
}

void MenuOverlay_ShopFoldout::ApplyDepth()
{
    // It has none before it is first shown.
    if (UIElement* content = GetSceneObject().RequireComponent<UIRoot>().GetChild())
        content->SetZIndex(transitionDepth.value_or(usualDepth));
}

// ---- Opening and closing

bool MenuOverlay_ShopFoldout::CanOpen()
{
    const MenuMode* screen = MenuController::RawLogicMode(MenuController::GetMode());
    return GetCurrentModeIsStable() && !MenuController::IsLeavingScreen() && screen && !screen->TransitionInActive();
}

void MenuOverlay_ShopFoldout::OnClickTab()
{
    if (pages)
        Close();
    else if (CanOpen())
        Show(StoreType::Unknown, "");
}

void MenuOverlay_ShopFoldout::Show(StoreType store, const std::string& item)
{
    if (store == StoreType::Consumables_Scanner || store == StoreType::Consumables_SlowMo || store == StoreType::Consumables_Supercharge)
        store = StoreType::Consumables_All;
    if (!pages)
        Open(store == StoreType::Unknown);
    if (store == StoreType::Unknown) {
        ShowMenuAlone();
        return;
    }
    const std::string_view name = EnumHelper::EnumName(store);
    for (const Ref<XUIPanelPageBase>& each : pages->GetPages())
        if (each->GetSceneObject().GetName() == name) {
            wantedPage = store;
            if (auto* shelf = each->GetSceneObject().GetComponent<XUIPanelShopPage>())
                shelf->FocusOn(item);
            pages->Show(*each);
            return;
        }
    Log::Warning(fmt::format("The shop has no page \"{}\".", name));
}

void MenuOverlay_ShopFoldout::Open(bool isMenuAlone)
{
    BeginPages();
    left = {};
    Activate();
    uiElementWindow->GetSceneObject().SetActive(true);
    uiBorderFader->SetVisibility(Visible);
    menuUI->Resize(isMenuAlone, true);
    menuUI->StartTransitionIn(!isMenuAlone);
    menuUI->SelectPage(StoreType::Unknown);
    buttonShop->SetImageAtlasSprite("Close");
    if (MenuController* menus = MenuController::NullableInstance())
        menus->PushBackButtonDelegate(Bind<&MenuOverlay_ShopFoldout::Close>(this));
    ShopNews::Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
    ShopServices::shopOpened->Broadcast("shopOpened");
}

void MenuOverlay_ShopFoldout::BeginPages()
{
    pages = std::make_shared<PageHost>(uiElementPages->GetSceneObject());
    pages->onChange = Bind<&MenuOverlay_ShopFoldout::OnPageShown>(this);
}

void MenuOverlay_ShopFoldout::ShowMenuAlone()
{
    if (!pages->GetPage() && !pages->IsChanging())
        return;
    const std::shared_ptr<PageHost> closed = pages;
    BeginPages();
    closed->Close();
    LeaveFullScreen();
    menuUI->SelectPage(StoreType::Unknown);
    menuUI->Resize(true, false);
    ShopNews::Recount();
}

void MenuOverlay_ShopFoldout::OnPageShown(XUIPanelPageBase& page)
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (!fullScreen) {
        fullScreen = std::make_shared<FullScreen>(*this);
        uiElementCover->GetSceneObject().SetActive(true);
        uiBorderFader->SetVisibility(Collapsed);
        if (menuUI->IsFullWidth())
            menuUI->Resize(false, false);
        if (strip) {
            fullScreen->depth = strip->PromoteDepth(stripDepth, 0, Layers::ZubUI_Overlay);
            fullScreen->state = strip->PushState(TextManager::Msg("TX_TOPSTRIP_Back"),
                                                 Bind(this, [](MenuOverlay_ShopFoldout& self, UIControl&) { self.Close(); }));
            strip->SetupView(MenuOverlay_TopStrip::View::Shop, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
            strip->Show();
        }
    }
    const StoreType shown = FindPage();
    menuUI->SelectPage(shown);
    if (strip) {
        MenuOverlay_TopStrip::Action info;
        if (const Callback<void()> action = page.GetTitleInfoAction())
            info = Bind([action](UIControl&) { action(); });
        strip->SetupTitle(titleOwner, {.text = XUIPanelShopFoldout_Menu::GetTitle(shown), .action = info, .actionInfo = info});
    }
    ShopNews::Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
}

void MenuOverlay_ShopFoldout::LeaveFullScreen()
{
    if (!fullScreen)
        return;
    if (OSKHelper* typing = OSKHelper::NullableInstance())
        typing->Finish(false);
    fullScreen = nullptr;
    uiElementCover->GetSceneObject().SetActive(false);
    uiBorderFader->SetVisibility(Visible);
}

void MenuOverlay_ShopFoldout::Close()
{
    const std::shared_ptr<PageHost> closed = std::exchange(pages, nullptr);
    if (!closed)
        return;
    closed->Close();
    LeaveFullScreen();
    if (MenuController* menus = MenuController::NullableInstance())
        menus->PopBackButtonDelegate(Bind<&MenuOverlay_ShopFoldout::Close>(this));
    uiElementWindow->GetSceneObject().SetActive(false);
    buttonShop->SetImageAtlasSprite("Shop");
    ShopNews::Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
    Activate();
    const TaskSource<> end = left; // Whoever waits for it may open it again.
    end.Set();
}

StoreType MenuOverlay_ShopFoldout::FindPage() const
{
    if (!pages || pages->IsChanging())
        return pages ? wantedPage : StoreType::Unknown;
    const XUIPanelPageBase* page = pages->GetPage();
    return page ? EnumHelper::EnumValue<StoreType>(page->GetSceneObject().GetName()).value_or(StoreType::Unknown) : StoreType::Unknown;
}

// ---- Each frame

void MenuOverlay_ShopFoldout::EachFrame()
{
    if (const std::shared_ptr<PageHost> host = pages) { // Its page may close it.
        host->Update();
        if (pages && !pages->IsChanging() && !pages->GetPage() && !menuUI->IsFullWidth()) {
            menuUI->Resize(true, false); // The page that was to open it couldn't be filled.
            ShopNews::Recount();
        }
    }
    ShowTab();
    if (Time::unscaledTime >= nextCount || countVersion != ShopNews::GetVersion())
        CountNews();
}

void MenuOverlay_ShopFoldout::CountNews()
{
    constexpr double pause = 1;
    nextCount = Time::unscaledTime + pause;
    countVersion = ShopNews::GetVersion();
    if (pages)
        menuUI->Populate();
    const bool hidesNews = pages || !(*LessonServices::lessonValue)("hideNotifications").empty();
    if (XUINotifyIcon* badge = buttonShop->GetNotifyIcon())
        badge->Show(hidesNews ? UINotifyCounts() : ShopNews::GetTotal());
}

void MenuOverlay_ShopFoldout::ShowTab()
{
    constexpr int edge = 8; // In layout units, as the next.
    constexpr int socialWidth = 64;
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    const bool hasStrip = strip && strip->GetIsVisible();
    if (!hasStrip && hasTab)
        Close(); // As the screen loads a mission.
    const bool isShown = hasTab && hasStrip && (*LessonServices::lessonValue)("hideTopStrip").empty();
    buttonShop->SetVisibility(isShown ? Visible : Hidden);
    const SceneObject* social = strip ? strip->goVisibility_Chat.Get() : nullptr;
    const bool hasNeighbour = social && social->RequireComponent<UIElement>().GetVisibility() == Visible;
    buttonShop->GetUI()->SetMargin({.right = hasNeighbour ? edge + socialWidth : edge, .top = 4});
}

void MenuOverlay_ShopFoldout::OnThemeChanged(Component* /*source*/, EventArguments* /*arguments*/)
{
    if (pages)
        pages->RefreshColours();
}

#include "frontend/store/shop/MenuOverlay_ShopFoldout.described.h"
