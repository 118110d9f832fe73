#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"

#include "core/EnumHelper.h"
#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.h"
#include "missions/LessonServices.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/ShopServices.h"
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
constexpr const char* titleOwner = "SocialFoldout";
constexpr std::string_view themeEvent = "UI_SETTINGS_ChangeThemeType";

/// Dialogs, the sign that the server is awaited, and the cover between screens lie before it.
constexpr int hiddenLayers =
    DialogCameraHelper::AllBut({Layers::ZubUI_Overlay, Layers::ZubUI_OverlayShop, Layers::ZubUI_Confirmation,
                                Layers::ZubUI_ConfirmationOverlay, Layers::PuppetCollision, Layers::Tutorial_Foreground});

} // namespace

/// What a page has taken over: the strip, and the cameras of the screen and of the world behind it.
struct MenuOverlay_SocialFoldout::FullScreen {
    explicit FullScreen(const MenuOverlay_SocialFoldout& owner) : cameras(hiddenLayers, &owner.GetSceneObject()) {}

    MenuOverlay_TopStrip::Hold depth;
    MenuOverlay_TopStrip::Hold state;
    DialogCameraHelper cameras;
};

// ---- For everybody

MenuOverlay_SocialFoldout* MenuOverlay_SocialFoldout::GetInstance()
{
    MenuOverlay_SocialFoldout* self = *instance;
    return self && self->isEnabled ? self : nullptr;
}

void MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage page)
{
    if (MenuOverlay_SocialFoldout* self = GetInstance())
        self->Show(page);
}

void MenuOverlay_SocialFoldout::HideChatWindow()
{
    if (MenuOverlay_SocialFoldout* self = GetInstance())
        self->Close();
}

bool MenuOverlay_SocialFoldout::IsOpen()
{
    const MenuOverlay_SocialFoldout* self = GetInstance();
    return self && self->pages;
}

SocialPage MenuOverlay_SocialFoldout::GetPage()
{
    const MenuOverlay_SocialFoldout* self = GetInstance();
    return self ? self->FindPage() : SocialPage::None;
}

// ---- For the menus

void MenuOverlay_SocialFoldout::WhenBound()
{
    instance = this;
    MenuController::socialFoldout = this;
    SocialServices::isSocialOpen = Bind(&MenuOverlay_SocialFoldout::IsOpen);
    buttonChat->WhenClicked(Bind<&MenuOverlay_SocialFoldout::OnClickTab>(this));
    buttonCancel->WhenClicked(Bind<&MenuOverlay_SocialFoldout::Close>(this));
    menuUI->onClickPage = Bind<&MenuOverlay_SocialFoldout::Show>(this);
}

void MenuOverlay_SocialFoldout::SetOverlayEnabled(bool enabled)
{
    if (enabled == isEnabled)
        return;
    if (!enabled) {
        GetSceneObject().SetActive(false);
        return;
    }
    isEnabled = true;
    GetSceneObject().SetActive(true);
    MenuController::PushCameraUsage(CameraID::Overlay, *this);
    GetSceneObject().RequireComponent<UIRoot>().SetCameraUI(MenuController::GetUICamera(CameraID::Overlay));
    ApplyDepth();
    ShopServices::shopOpened->Add(Bind<&MenuOverlay_SocialFoldout::Close>(this));
    MenuController::changeRequested->Add(Bind<&MenuOverlay_SocialFoldout::OnChangeRequested>(this));
    MenuController::screenEnded->Add(Bind<&MenuOverlay_SocialFoldout::OnScreenEnded>(this));
    EventManager::AddListener(themeEvent, Bind<&MenuOverlay_SocialFoldout::OnThemeChanged>(this));
    SocialTab::Recount();
}

/// Whoever hides it.
void MenuOverlay_SocialFoldout::WhenDisabled()
{
    if (!isEnabled || World::IsResetting())
        return;
    Close();
    ShowTab(false);
    isEnabled = false;
    MenuController::PopCameraUsage(CameraID::Overlay, *this);
    ShopServices::shopOpened->Remove(Bind<&MenuOverlay_SocialFoldout::Close>(this));
    MenuController::changeRequested->Remove(Bind<&MenuOverlay_SocialFoldout::OnChangeRequested>(this));
    MenuController::screenEnded->Remove(Bind<&MenuOverlay_SocialFoldout::OnScreenEnded>(this));
    EventManager::RemoveListener(themeEvent, Bind<&MenuOverlay_SocialFoldout::OnThemeChanged>(this));
}

void MenuOverlay_SocialFoldout::LetGo()
{
    pages = nullptr; // It has a callback that leads here.
}

void MenuOverlay_SocialFoldout::PromoteDepth(int zIndex)
{
    if (!transitionDepth)
        transitionDepth = zIndex;
    ApplyDepth();
}

void MenuOverlay_SocialFoldout::RevertDepth()
{
    transitionDepth.reset();
    ApplyDepth();
}

void MenuOverlay_SocialFoldout::ApplyDepth()
{
    // It has none before it is first shown.
    if (UIElement* content = GetSceneObject().RequireComponent<UIRoot>().GetChild())
        content->SetZIndex(transitionDepth.value_or(usualDepth));
}

// ---- Opening and closing

bool MenuOverlay_SocialFoldout::CanOpen() const
{
    const MenuMode* screen = MenuController::RawLogicMode(MenuController::GetMode());
    return GetCurrentModeIsStable() && !MenuController::IsLeavingScreen() && screen && !screen->TransitionInActive();
}

void MenuOverlay_SocialFoldout::OnClickTab()
{
    if (pages)
        Close();
    else
        Show(SocialPage::None);
}

void MenuOverlay_SocialFoldout::Show(SocialPage page)
{
    const SocialTab* tab = SocialTab::Find(page);
    if (!CanOpen() || (page != SocialPage::None && (!tab || !tab->IsEnabled())))
        return;
    if (tab && tab->GetSetup().open) {
        tab->GetSetup().open();
        return;
    }
    if (page == SocialPage::None && FindPage() != SocialPage::None)
        Close(); // Back to the menu.
    if (!pages)
        Open(page == SocialPage::None);
    if (page != SocialPage::None)
        ShowPage(page);
}

void MenuOverlay_SocialFoldout::Open(bool isMenuAlone)
{
    uiElementWindow->GetSceneObject().SetActive(true);
    pages = std::make_shared<PageHost>(uiElementPages->GetSceneObject());
    pages->onChange = Bind<&MenuOverlay_SocialFoldout::OnPageShown>(this);
    uiBorderFader->SetVisibility(Visible);
    menuUI->Resize(isMenuAlone, true);
    menuUI->StartTransitionIn(!isMenuAlone);
    menuUI->SetSelected(static_cast<std::size_t>(SocialPage::None));
    buttonChat->SetImageAtlasSprite("Close");
    if (MenuController* menus = MenuController::NullableInstance())
        menus->PushBackButtonDelegate(Bind<&MenuOverlay_SocialFoldout::Close>(this));
    SocialTab::Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
    SocialServices::socialOpened->Broadcast("socialOpened");
}

void MenuOverlay_SocialFoldout::ShowPage(SocialPage page)
{
    const std::string_view name = EnumHelper::EnumName(page);
    for (const Ref<XUIPanelPageBase>& each : pages->GetPages())
        if (each->GetSceneObject().GetName() == name) {
            wantedPage = page;
            pages->Show(*each);
            return;
        }
    Log::Warning(fmt::format("The social fold-out has no page for its tab \"{}\".", name));
}

void MenuOverlay_SocialFoldout::OnPageShown(XUIPanelPageBase& page)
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
                                                 Bind(this, [](MenuOverlay_SocialFoldout& self, UIControl&) { self.Close(); }));
            strip->SetupView(MenuOverlay_TopStrip::View::Chat);
            strip->Show();
        }
    }
    const SocialPage shown = FindPage();
    menuUI->SetSelected(static_cast<std::size_t>(shown));
    if (const SocialTab* tab = SocialTab::Find(shown); tab && strip) {
        MenuOverlay_TopStrip::Action info;
        if (const Callback<void()> action = page.GetTitleInfoAction())
            info = Bind([action](UIControl&) { action(); });
        strip->SetupTitle(titleOwner, {.text = TextManager::Msg(tab->GetSetup().title), .action = info, .actionInfo = info});
    }
    SocialTab::Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
}

void MenuOverlay_SocialFoldout::Close()
{
    const std::shared_ptr<PageHost> closed = std::exchange(pages, nullptr);
    if (!closed)
        return;
    if (OSKHelper* typing = OSKHelper::NullableInstance(); typing && fullScreen)
        typing->Finish(false);
    closed->Close();
    fullScreen = nullptr;
    if (MenuController* menus = MenuController::NullableInstance())
        menus->PopBackButtonDelegate(Bind<&MenuOverlay_SocialFoldout::Close>(this));
    uiElementCover->GetSceneObject().SetActive(false);
    uiElementWindow->GetSceneObject().SetActive(false);
    buttonChat->SetImageAtlasSprite("Social");
    SocialTab::Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
}

SocialPage MenuOverlay_SocialFoldout::FindPage() const
{
    if (!pages || pages->IsChanging())
        return pages ? wantedPage : SocialPage::None;
    const XUIPanelPageBase* page = pages->GetPage();
    return page ? EnumHelper::EnumValue<SocialPage>(page->GetSceneObject().GetName()).value_or(SocialPage::None) : SocialPage::None;
}

// ---- Each frame

void MenuOverlay_SocialFoldout::EachFrame()
{
    if (const std::shared_ptr<PageHost> host = pages) { // Its page may close it.
        host->Update();
        if (pages && !pages->IsChanging() && !pages->GetPage() && !menuUI->IsFullWidth()) {
            menuUI->Resize(true, false); // The page that was to open it couldn't be filled.
            SocialTab::Recount();
        }
    }
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    const bool hasStrip = strip && strip->IsOverlayEnabled() && strip->GetIsVisible();
    if (Time::unscaledTime < nextCount && countVersion == SocialTab::GetCountVersion() && hasStrip == wasInStrip)
        return;
    wasInStrip = hasStrip;
    if (!hasStrip)
        Close(); // As the screen loads a mission.
    CountNews();
}

void MenuOverlay_SocialFoldout::CountNews()
{
    constexpr double pause = 1;
    nextCount = Time::unscaledTime + pause;
    countVersion = SocialTab::GetCountVersion();
    if (pages)
        menuUI->Populate();
    const auto isSet = [](const char* key) { return !(*LessonServices::lessonValue)(key).empty(); };
    bool hasTabs = false;
    UINotifyCounts news;
    for (int i = 0; i < static_cast<int>(SocialPage::None); ++i)
        if (const SocialTab* tab = SocialTab::Find(static_cast<SocialPage>(i))) {
            hasTabs = true;
            news.Add(tab->Count());
        }
    ShowTab(hasTabs && wasInStrip && !isSet("hideTopStrip"));
    if (XUINotifyIcon* badge = buttonChat->GetNotifyIcon())
        badge->Show(pages || isSet("hideNotifications") ? UINotifyCounts() : news);
}

void MenuOverlay_SocialFoldout::ShowTab(bool isShown)
{
    buttonChat->SetVisibility(isShown ? Visible : Hidden);
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (const SceneObject* room = strip ? strip->goVisibility_Chat.Get() : nullptr)
        room->RequireComponent<UIElement>().SetVisibility(isShown ? Visible : Collapsed);
}

void MenuOverlay_SocialFoldout::OnThemeChanged(Component* /*source*/, EventArguments* /*arguments*/)
{
    if (pages)
        pages->RefreshColours();
}

#include "frontend/social/foldout/MenuOverlay_SocialFoldout.described.h"
