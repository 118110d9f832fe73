// MenuOverlay_SocialFoldout.h: folds out of the right side of the menus: cartel, friends, chats, inbox and whatever else has a SocialTab.
//
//     MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Inbox);
#pragma once

#include "engine/GlobalState.h"
#include "flow/menus/IMenuOverlay.h"
#include "frontend/social/foldout/SocialTab.h"
#include "ui/framework/lookup/Widget.h"

class EventArguments;
class PageHost;
class UIElement;
class XUIButtonHelper;
class XUIPanelPageBase;
class XUIPanelSocialFoldout_Menu;
enum class MenuModes;

/// It stands beside its UIRoot. A tab in the corner of the strip at the top opens its menu, a tab of that a page, which covers the screen.
/// It closes before the screen changes, and as soon as the shop opens.
class MenuOverlay_SocialFoldout final : public Widget, public IMenuOverlay
{
    REFLECTED_OBJECT(MenuOverlay_SocialFoldout)

public:
    // ---- For everybody. They do nothing while the menus have none, or while screens change

    /// Opens it, if need be, or changes to that page. None for the tabs alone. Nothing happens if the page has no tab.
    static void ShowChatWindow(SocialPage page);
    static void HideChatWindow();
    static bool IsOpen();
    /// The one that the player sees, or waits for.
    static SocialPage GetPage();

    /// Null while no screen is shown that has it.
    static MenuOverlay_SocialFoldout* GetInstance();

    // ---- For the menus

    void SetOverlayEnabled(bool enabled) override;
    bool IsOverlayEnabled() const override { return isEnabled; }
    void PromoteDepth(int zIndex) override;
    void RevertDepth() override;

    // ---- Its template

    Ref<XUIButtonHelper> buttonChat;   ///< the tab in the strip's corner
    Ref<XUIButtonHelper> buttonCancel; ///< all beside the menu
    Ref<UIElement> uiElementWindow;
    Ref<UIElement> uiBorderFader;
    Ref<UIElement> uiElementCover; ///< behind a page
    Ref<UIElement> uiElementPages; ///< their objects are called like the values of SocialPage
    Ref<XUIPanelSocialFoldout_Menu> menuUI;

    void EachFrame() override;
    void WhenDisabled() override;

protected:
    void WhenBound() override;

private:
    struct FullScreen;

    bool CanOpen() const;
    void Show(SocialPage page);
    void Open(bool isMenuAlone);
    void ShowPage(SocialPage page);
    void OnPageShown(XUIPanelPageBase& page);
    void Close();
    SocialPage FindPage() const;

    void OnClickTab();
    void OnChangeRequested(MenuModes /*from*/, MenuModes /*to*/) { Close(); }
    void OnScreenEnded(MenuModes /*mode*/) { Close(); }
    void OnThemeChanged(Component* source, EventArguments* arguments);
    void CountNews();
    /// That in the strip's corner.
    void ShowTab(bool isShown);
    void ApplyDepth();
    void LetGo() override;

    bool isEnabled = false;
    std::optional<int> transitionDepth;
    std::shared_ptr<PageHost> pages; ///< null while it's closed
    SocialPage wantedPage = SocialPage::None;
    std::shared_ptr<FullScreen> fullScreen; ///< null without a page
    double nextCount = 0;                   ///< when badges are due again, in real time
    int countVersion = -1;
    bool wasInStrip = false; ///< the strip was there in the last frame, in whose corner the tab is

    static inline Global<Ref<MenuOverlay_SocialFoldout>> instance;
};
