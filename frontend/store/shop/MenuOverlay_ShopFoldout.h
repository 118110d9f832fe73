// MenuOverlay_ShopFoldout.h: the shop. It folds out of the right side of the menus, and also opens in missions that are paused.
// ShopServices::openShop leads here from everywhere.
#pragma once

#include "engine/GlobalState.h"
#include "flow/menus/IMenuOverlay.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/shell/ShopServices.h"

class EventArguments;
class PageHost;
class UIElement;
class XUIButtonHelper;
class XUIPanelPageBase;
class XUIPanelShopFoldout_Menu;
enum class MenuModes;

/// It stands beside its UIRoot, and counts as enabled while it's open. A tab in the corner of the strip at the top, which the screens with
/// that strip have, opens its menu, and a tab of that a page, which covers the screen. It closes before the screen changes, and as soon as
/// the social fold-out opens.
class MenuOverlay_ShopFoldout final : public Widget, public IMenuOverlay
{
    REFLECTED_OBJECT(MenuOverlay_ShopFoldout)

public:
    /// Opens it, or changes to that page: Unknown for the menu alone. The item is what the page brings into view: a pack or a commodity.
    /// Ends when the shop is closed, however that happens, or at once if it can't open now.
    static Task<> Visit(StoreType store, std::string item = {});
    /// Whether it can open above what is on the screen: also in a mission, if that stands still.
    static bool CanVisit();
    static void Leave();
    static bool IsOpen();
    /// The page that the player sees, or waits for. Unknown for none.
    static StoreType GetPage();
    /// Null without menus.
    static MenuOverlay_ShopFoldout* GetInstance() { return instance->Get(); }

    // ---- For the menus

    void SetOverlayEnabled(bool enabled) override;
    bool IsOverlayEnabled() const override { return pages != nullptr; }
    void PromoteDepth(int zIndex) override;
    void RevertDepth() override;

    // ---- Its template

    Ref<XUIButtonHelper> buttonShop;   ///< the tab in the strip's corner
    Ref<XUIButtonHelper> buttonCancel; ///< all beside the menu
    Ref<UIElement> uiElementWindow;
    Ref<UIElement> uiBorderFader;
    Ref<UIElement> uiElementCover; ///< behind a page
    Ref<UIElement> uiElementPages; ///< their objects are called like the values of StoreType
    Ref<XUIPanelShopFoldout_Menu> menuUI;

    void EachFrame() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

protected:
    void WhenBound() override;

private:
    struct FullScreen;

    static bool CanOpen();
    /// Switches its objects on, as long as it's open or the screen has the tab.
    void Activate();
    void Show(StoreType store, const std::string& item);
    void OnClickPage(StoreType store) { Show(store, ""); }
    void OnClickTab();
    void Open(bool isMenuAlone);
    void BeginPages();
    void ShowMenuAlone();
    void OnPageShown(XUIPanelPageBase& page);
    void LeaveFullScreen();
    void Close();
    StoreType FindPage() const;

    void OnChangeRequested(MenuModes /*from*/, MenuModes /*to*/) { Close(); }
    void OnScreenBegan(MenuModes mode);
    void OnScreenEnded(MenuModes /*mode*/) { Close(); }
    void OnThemeChanged(Component* source, EventArguments* arguments);
    void CountNews();
    /// That in the strip's corner.
    void ShowTab();
    void ApplyDepth();
    void LetGo() override;

    bool isActive = false; ///< its objects are
    bool hasTab = false;   ///< the screen does
    std::optional<int> transitionDepth;
    std::shared_ptr<PageHost> pages; ///< null while it's closed
    TaskSource<> left;               ///< set when it closes
    StoreType wantedPage{};
    std::shared_ptr<FullScreen> fullScreen; ///< null without a page
    double nextCount = 0;                   ///< when badges are due again, in real time
    int countVersion = -1;

    static inline Global<Ref<MenuOverlay_ShopFoldout>> instance;
};
