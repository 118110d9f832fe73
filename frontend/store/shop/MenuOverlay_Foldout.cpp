/*
 * Folds a menu and its pages out over the screen, and puts everything back when they go. The state
 * lies in two pointers: pages is set as long as it is open, and fullScreen as long as a page
 * covers the screen. Connect has to come first, as everything else reads the setup. Activate and
 * WhenDisabled then add and remove the listeners and the camera, while ShowPage opens the window
 * if need be and asks the PageHost for a page. The host answers through OnPageShown, which takes
 * over strip and cameras, and LeavePages gives them back.
 */
#include "frontend/store/shop/MenuOverlay_Foldout.h"

#include "core/EventManager.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuMode.h"
#include "frontend/store/shop/XUIPanelFoldoutMenu.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/shell/MenuRules.h"
#include "ui/shell/dialogs/DialogCameraHelper.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pages/PageHost.h"

using enum UIElement::VisibilityType;
using CameraID = MenuController::UICameraID;

namespace
{

constexpr int usualDepth = 75;  // of its content
constexpr int stripDepth = 100; // before a page
constexpr std::string_view themeEvent = "UI_SETTINGS_ChangeThemeType";

/// Dialogs, the sign that the server is awaited, and the cover between screens lie before it.
constexpr int hiddenLayers =
    DialogCameraHelper::AllBut({Layers::ZubUI_Overlay, Layers::ZubUI_OverlayShop, Layers::ZubUI_Confirmation,
                                Layers::ZubUI_ConfirmationOverlay, Layers::PuppetCollision, Layers::Tutorial_Foreground});

} // namespace

/// What a page has taken over: the strip, and the cameras of the screen and of the world behind it.
struct MenuOverlay_Foldout::FullScreen {
    /// Models within the pages turn their cameras on and off themselves.
    explicit FullScreen(const SceneObject& owner) : cameras(hiddenLayers, &owner, owner.GetComponentsInChildren<Camera>(true)) {}

    // Both stay empty if there is no strip. They go with this struct, when LeavePages clears
    // fullScreen.
    MenuOverlay_TopStrip::Hold depth;
    MenuOverlay_TopStrip::Hold state;
    DialogCameraHelper cameras;
};

// The events opened and otherOpened are used later without a test for null, so the setup must name
// both.
void MenuOverlay_Foldout::Connect(Setup newSetup)
{
    setup = std::move(newSetup);
    setup.tab->WhenClicked(Bind<&MenuOverlay_Foldout::OnClickTab>(this));
    buttonCancel->WhenClicked(Bind<&MenuOverlay_Foldout::Close>(this));
}

void MenuOverlay_Foldout::Activate()
{
    // Open calls this each time, also when the objects are on already. Without this test the
    // camera and the listeners would be added twice, but removed once.
    if (std::exchange(isActive, true))
        return;
    GetSceneObject().SetActive(true);
    MenuController::PushCameraUsage(CameraID::Overlay, *this);
    GetSceneObject().RequireComponent<UIRoot>().SetCameraUI(MenuController::GetUICamera(CameraID::Overlay));
    ApplyDepth();
    setup.otherOpened->Add(Bind<&MenuOverlay_Foldout::Close>(this));
    MenuController::changeRequested->Add(Bind<&MenuOverlay_Foldout::OnChangeRequested>(this));
    MenuController::screenEnded->Add(Bind<&MenuOverlay_Foldout::OnScreenEnded>(this));
    EventManager::AddListener(themeEvent, Bind<&MenuOverlay_Foldout::OnThemeChanged>(this));
    Recount();
}

/// Whoever hides it.
void MenuOverlay_Foldout::WhenDisabled()
{
    // Nothing was added if it isn't active. What is added in Activate needs its counterpart below.
    if (!isActive || World::IsResetting())
        return;
    // The tab goes first, because Close may end in WhenClosed, where the shop decides by its tab
    // whether its objects stay on. An Activate on that way would do nothing, since isActive falls
    // after Close.
    HideTab();
    Close();
    isActive = false;
    MenuController::PopCameraUsage(CameraID::Overlay, *this);
    setup.otherOpened->Remove(Bind<&MenuOverlay_Foldout::Close>(this));
    MenuController::changeRequested->Remove(Bind<&MenuOverlay_Foldout::OnChangeRequested>(this));
    MenuController::screenEnded->Remove(Bind<&MenuOverlay_Foldout::OnScreenEnded>(this));
    EventManager::RemoveListener(themeEvent, Bind<&MenuOverlay_Foldout::OnThemeChanged>(this));
}

void MenuOverlay_Foldout::LetGo()
{
    pages = nullptr; // It has a callback that leads here.
}

// The first depth holds until RevertDepth: after calls with 120 and 130 the content lies at 120.
void MenuOverlay_Foldout::PromoteDepth(int zIndex)
{
    if (!transitionDepth)
        transitionDepth = zIndex;
    ApplyDepth();
}

void MenuOverlay_Foldout::RevertDepth()
{
    transitionDepth.reset();
    ApplyDepth();
}

// A depth that is promoted while there is no content isn't lost: transitionDepth keeps it, and
// Activate applies it.
void MenuOverlay_Foldout::ApplyDepth()
{
    // It has none before it is first shown.
    if (UIElement* content = GetSceneObject().RequireComponent<UIRoot>().GetChild())
        content->SetZIndex(transitionDepth.value_or(usualDepth));
}

// ---- Opening and closing

bool MenuOverlay_Foldout::CanOpen()
{
    const MenuMode* screen = MenuController::RawLogicMode(MenuController::GetMode());
    return GetCurrentModeIsStable() && !MenuController::IsLeavingScreen() && screen && !screen->TransitionInActive();
}

void MenuOverlay_Foldout::OnClickTab()
{
    // The same tab opens and closes. The test for dialogs belongs to the tab alone; ShowPage
    // doesn't make it.
    if (pages)
        Close();
    else if (CanOpen() && !UIRoot::IsModalActive()) // A dialog that was there before the tab doesn't cover it.
        OpenByTab();
}

void MenuOverlay_Foldout::ShowPage(std::string_view name)
{
    // With a name the menu opens narrow, beside the page to come. If no page has that name, a
    // warning is logged and the window stays open; EachFrame then widens the menu, unless an
    // earlier page is still there.
    if (!pages)
        Open(name.empty());
    if (name.empty()) {
        ShowMenuAlone();
        return;
    }
    for (const Ref<XUIPanelPageBase>& each : pages->GetPages())
        if (each->GetSceneObject().GetName() == name) {
            // Set before Show, as GetPageName answers with it while the host is changing.
            wantedPage = each;
            pages->Show(*each);
            return;
        }
    Log::Warning(fmt::format("{} has no page \"{}\".", setup.titleOwner, name));
}

void MenuOverlay_Foldout::Open(bool isMenuAlone)
{
    // Comes first, so that IsUnfolded holds for all that follows: MarkPage, for one, asks the host
    // for its page.
    BeginPages();
    Activate();
    uiElementWindow->GetSceneObject().SetActive(true);
    uiBorderFader->SetVisibility(Visible);
    setup.menu->Resize(isMenuAlone, true);
    setup.menu->StartTransitionIn(!isMenuAlone);
    MarkPage();
    setup.tab->SetImageAtlasSprite("Close");
    // Close takes this off again, so the back button closes the shop or its like before the screen
    // behind it.
    if (MenuController* menus = MenuController::NullableInstance())
        menus->PushBackButtonDelegate(Bind<&MenuOverlay_Foldout::Close>(this));
    Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
    // Comes last, when this one is complete. Whoever listens to it as its otherOpened closes now.
    setup.opened->Broadcast(setup.titleOwner);
}

void MenuOverlay_Foldout::BeginPages()
{
    pages = std::make_shared<PageHost>(uiElementPages->GetSceneObject());
    pages->onChange = Bind<&MenuOverlay_Foldout::OnPageShown>(this);
}

void MenuOverlay_Foldout::ShowMenuAlone()
{
    // The menu is alone already, and no page is on its way.
    if (!pages->GetPage() && !pages->IsChanging())
        return;
    // The old host is kept until its pages are closed, while a new one takes its place at once. So
    // pages is not null in between, IsUnfolded stays true, and MarkPage below finds the new host
    // without a page.
    const std::shared_ptr<PageHost> left = pages;
    BeginPages();
    LeavePages(*left);
    MarkPage();
    setup.menu->Resize(true, false);
    Recount();
}

void MenuOverlay_Foldout::OnPageShown(XUIPanelPageBase& page)
{
    MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    // Only the first page takes over the screen. A change from one page to the next skips this,
    // and just renews the mark, the view and the title below.
    if (!fullScreen) {
        fullScreen = std::make_shared<FullScreen>(GetSceneObject());
        uiElementCover->GetSceneObject().SetActive(true);
        uiBorderFader->SetVisibility(Collapsed);
        // The menu was open alone, and has to make room for the page.
        if (setup.menu->IsFullWidth())
            setup.menu->Resize(false, false);
        if (strip) {
            fullScreen->depth = strip->PromoteDepth(stripDepth, 0, Layers::ZubUI_Overlay);
            fullScreen->state = strip->PushState(TextManager::Msg("TX_TOPSTRIP_Back"),
                                                 Bind(this, [](MenuOverlay_Foldout& self, UIControl&) { self.Close(); }));
            strip->Show();
        }
    }
    MarkPage();
    if (strip) {
        MenuOverlay_TopStrip::Action info;
        if (const Callback<void()> action = page.GetTitleInfoAction())
            info = Bind([action](UIControl&) { action(); });
        // What explains the page needs the room of the shop's own counters.
        strip->SetupView(info ? MenuOverlay_TopStrip::View::Chat : setup.view, setup.viewFlags);
        strip->SetupTitle(setup.titleOwner, {.text = GetPageTitle(), .action = info, .actionInfo = info});
    }
    Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
}

void MenuOverlay_Foldout::LeavePages(PageHost& left)
{
    // Typing ends before the page with its text field is closed, and only if a page covers the
    // screen.
    if (OSKHelper* typing = OSKHelper::NullableInstance(); typing && fullScreen)
        typing->Finish(false);
    left.Close();
    // Gives up the holds on the strip and the helper for the cameras, all at once.
    fullScreen = nullptr;
    uiElementCover->GetSceneObject().SetActive(false);
    uiBorderFader->SetVisibility(Visible);
}

// Many ways lead here: the tab, the back button, a change of screen, the other one's opening. The
// pointer is emptied first, so a second call on the way, as from WhenDisabled, finds nothing to
// do.
void MenuOverlay_Foldout::Close()
{
    const std::shared_ptr<PageHost> left = std::exchange(pages, nullptr);
    if (!left)
        return;
    LeavePages(*left);
    if (MenuController* menus = MenuController::NullableInstance())
        menus->PopBackButtonDelegate(Bind<&MenuOverlay_Foldout::Close>(this));
    uiElementWindow->GetSceneObject().SetActive(false);
    setup.tab->SetImageAtlasSprite(setup.tabSprite);
    Recount();
    UIFontManager::Instance()->ResetFontAtlasRefreshing();
    // Must stay last: the derived class may switch the objects off here, or let somebody open it
    // again.
    WhenClosed();
}

std::string_view MenuOverlay_Foldout::GetPageName() const
{
    // While the host is changing, the page that was asked for counts, not the one that is leaving.
    // The result is a view of the name, so copy it to keep it.
    const XUIPanelPageBase* page = !pages ? nullptr : pages->IsChanging() ? wantedPage.Get() : pages->GetPage();
    return page ? std::string_view(page->GetSceneObject().GetName()) : std::string_view();
}

void MenuOverlay_Foldout::EachFrame()
{
    const std::shared_ptr<PageHost> host = pages; // Its page may close it.
    if (!host)
        return;
    host->Update();
    // Asks the member and not the copy, since Update may have closed or replaced the host. The
    // test of the width keeps this from being repeated in each frame.
    if (pages && !pages->IsChanging() && !pages->GetPage() && !setup.menu->IsFullWidth()) {
        setup.menu->Resize(true, false); // The page that was to open it couldn't be filled.
        Recount();
    }
}

void MenuOverlay_Foldout::OnThemeChanged(Component* /*source*/, EventArguments* /*arguments*/)
{
    if (pages)
        pages->RefreshColours();
}

#include "frontend/store/shop/MenuOverlay_Foldout.described.h"
