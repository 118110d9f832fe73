// MenuOverlay_SocialFoldout.h: folds out of the right side of the menus: cartel, friends, chats, inbox and whatever else has a SocialTab.
//
//     MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Inbox);
#pragma once

#include "core/MenuModes.h"
#include "engine/GlobalState.h"
#include "frontend/social/foldout/SocialTab.h"
#include "frontend/store/shop/MenuOverlay_Foldout.h"

class XUIPanelSocialFoldout_Menu;

class MenuOverlay_SocialFoldout final : public MenuOverlay_Foldout
{
    REFLECTED_OBJECT(MenuOverlay_SocialFoldout)

public:
    // ---- For everybody. They do nothing while the menus have none, or while screens change

    /// Opens it, if need be, or changes to that page. None for the tabs alone. Nothing happens if the page has no tab.
    static void ShowChatWindow(SocialPage page);
    /// This one waits for the screen that is on its way. Nothing happens if another one comes.
    static Task<> ShowChatWindowOn(MenuModes screen, SocialPage page);
    static void HideChatWindow();
    static bool IsOpen();
    /// The one that the player sees, or waits for.
    static SocialPage GetPage();

    /// Null while no screen is shown that has it.
    static MenuOverlay_SocialFoldout* GetInstance();

    // ---- For the menus

    void SetOverlayEnabled(bool enabled) override;
    bool IsOverlayEnabled() const override { return IsActive(); }

    // ---- Its template. Pages are called like the values of SocialPage

    Ref<XUIButtonHelper> buttonChat; ///< the tab in the strip's corner
    Ref<XUIPanelSocialFoldout_Menu> menuUI;

    void EachFrame() override;

protected:
    void WhenBound() override;
    void MarkPage() override;
    std::string GetPageTitle() const override;
    void Recount() override { SocialTab::Recount(); }
    void HideTab() override { ShowTab(false); }

private:
    void Show(SocialPage page);
    SocialPage FindPage() const;
    void CountNews();
    /// That in the strip's corner.
    void ShowTab(bool isShown);

    double nextCount = 0; ///< when badges are due again, in real time
    int countVersion = -1;
    bool wasInStrip = false; ///< the strip was there in the last frame, in whose corner the tab is

    static inline Global<Ref<MenuOverlay_SocialFoldout>> instance;
};
