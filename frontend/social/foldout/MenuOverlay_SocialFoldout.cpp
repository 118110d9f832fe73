/*
 * Unfolds the social pages beside the menus and keeps the tab in the strip's corner up to date.
 * The static functions go through GetInstance, so without an active instance nothing opens or
 * closes, and the page reads as None. Show looks up a page's SocialTab and either runs that tab's
 * own function or shows the page named like the enum value; FindPage turns the name back into the
 * value. EachFrame decides when to recount, and CountNews then refreshes the menu, the corner tab
 * and its badge from the strip state that EachFrame has just stored.
 */
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"

#include "core/EnumHelper.h"
#include "engine/Time.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/social/foldout/XUIPanelSocialFoldout_Menu.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/SocialServices.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUINotifyIcon.h"

using enum UIElement::VisibilityType;

// ---- For everybody

MenuOverlay_SocialFoldout* MenuOverlay_SocialFoldout::GetInstance()
{
    // The pointer can outlast a SetOverlayEnabled(false), which merely deactivates the object, so
    // being active is checked as well.
    MenuOverlay_SocialFoldout* self = *instance;
    return self && self->IsActive() ? self : nullptr;
}

void MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage page)
{
    if (MenuOverlay_SocialFoldout* self = GetInstance())
        self->Show(page);
}

Task<> MenuOverlay_SocialFoldout::ShowChatWindowOn(MenuModes screen, SocialPage page)
{
    // If no screen change is under way and the mode is a different one, the wait ends at once and
    // nothing opens. So the change must have begun before this is called.
    while (MenuController::IsLeavingScreen() || (MenuController::GetMode() == screen && !CanOpen()))
        co_await NextFrame{};
    if (MenuController::GetMode() == screen)
        ShowChatWindow(page);
}

void MenuOverlay_SocialFoldout::HideChatWindow()
{
    if (MenuOverlay_SocialFoldout* self = GetInstance())
        self->Close();
}

bool MenuOverlay_SocialFoldout::IsOpen()
{
    const MenuOverlay_SocialFoldout* self = GetInstance();
    return self && self->IsUnfolded();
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
    menuUI->onClickPage = Bind<&MenuOverlay_SocialFoldout::Show>(this);
    Connect({.tab = buttonChat,
             .tabSprite = "Social",
             .menu = menuUI,
             .titleOwner = "SocialFoldout",
             .view = MenuOverlay_TopStrip::View::Chat,
             .opened = &*SocialServices::socialOpened,
             .otherOpened = &*ShopServices::shopOpened});
}

void MenuOverlay_SocialFoldout::SetOverlayEnabled(bool enabled)
{
    if (enabled)
        Activate();
    else
        GetSceneObject().SetActive(false);
}

// ---- Its pages

void MenuOverlay_SocialFoldout::Show(SocialPage page)
{
    const SocialTab* tab = SocialTab::Find(page);
    // None needs no tab, as it shows the tabs alone. Another page needs one that is both shown and
    // enabled.
    if (!CanOpen() || (page != SocialPage::None && (!tab || !tab->IsEnabled())))
        return;
    if (tab && tab->GetSetup().open)
        tab->GetSetup().open();
    else
        ShowPage(page == SocialPage::None ? "" : EnumHelper::EnumName(page));
}

SocialPage MenuOverlay_SocialFoldout::FindPage() const
{
    return EnumHelper::EnumValue<SocialPage>(GetPageName()).value_or(SocialPage::None);
}

void MenuOverlay_SocialFoldout::MarkPage()
{
    menuUI->SetSelected(static_cast<std::size_t>(FindPage()));
}

std::string MenuOverlay_SocialFoldout::GetPageTitle() const
{
    const SocialTab* tab = SocialTab::Find(FindPage());
    return tab ? TextManager::Msg(tab->GetSetup().title) : "";
}

// ---- What is new

void MenuOverlay_SocialFoldout::EachFrame()
{
    MenuOverlay_Foldout::EachFrame();
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    const bool hasStrip = strip && strip->IsOverlayEnabled() && strip->GetIsVisible();
    // A count is due after a second, after a Recount, or when the strip comes or goes.
    // countVersion starts at -1 and that of SocialTab at 0, so the first frame counts.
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
    if (IsUnfolded())
        menuUI->Populate();
    const auto isSet = [](const char* key) { return !(*LessonServices::lessonValue)(key).empty(); };
    bool hasTabs = false;
    UINotifyCounts news;
    // None is 7, so this covers the pages 0 to 6. Find gives null for a hidden tab, whose news
    // then stays out of the sum.
    for (int i = 0; i < static_cast<int>(SocialPage::None); ++i)
        if (const SocialTab* tab = SocialTab::Find(static_cast<SocialPage>(i))) {
            hasTabs = true;
            news.Add(tab->Count());
        }
    ShowTab(hasTabs && wasInStrip && !isSet("hideTopStrip"));
    // Once unfolded, the tabs in the menu carry their own badges, so the one in the corner gets an
    // empty count.
    if (XUINotifyIcon* badge = buttonChat->GetNotifyIcon())
        badge->Show(IsUnfolded() || isSet("hideNotifications") ? UINotifyCounts() : news);
}

void MenuOverlay_SocialFoldout::ShowTab(bool isShown)
{
    // FindTab in SocialTargets.cpp takes Visible as the sign that lessons can point at this
    // button.
    buttonChat->SetVisibility(isShown ? Visible : Hidden);
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    if (const SceneObject* room = strip ? strip->goVisibility_Chat.Get() : nullptr)
        room->RequireComponent<UIElement>().SetVisibility(isShown ? Visible : Collapsed);
}

#include "frontend/social/foldout/MenuOverlay_SocialFoldout.described.h"
