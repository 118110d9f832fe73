// MenuOverlay_ShopFoldout.h: the shop. It folds out of the right side of the menus, and also opens in missions that are paused.
// ShopServices::openShop leads here from everywhere.
#pragma once

#include "engine/GlobalState.h"
#include "engine/Task.h"
#include "frontend/store/shop/MenuOverlay_Foldout.h"
#include "ui/shell/ShopServices.h"

class XUIPanelShopFoldout_Menu;
class XUIRosette;

/// It counts as enabled while it's open. Only screens with the strip at the top have its tab.
class MenuOverlay_ShopFoldout final : public MenuOverlay_Foldout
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
    bool IsOverlayEnabled() const override { return IsUnfolded(); }

    // ---- Its template. Pages are called like the values of StoreType

    Ref<XUIButtonHelper> buttonShop; ///< the tab in the strip's corner
    Ref<XUIPanelShopFoldout_Menu> menuUI;
    MARKED(SafeUIAttribute) Ref<XUIRosette> rosetteSale; ///< on the tab, on the days of a sale

    void EachFrame() override;

protected:
    void WhenBound() override;
    void OpenByTab() override;
    void MarkPage() override;
    std::string GetPageTitle() const override;
    void Recount() override;
    void HideTab() override { hasTab = false; }
    void WhenClosed() override;

private:
    void Show(StoreType store, const std::string& item);
    void OnClickPage(StoreType store) { Show(store, ""); }
    StoreType FindPage() const;

    static void OnScreenBegan(MenuModes mode);
    /// Its objects are on as long as it's open or the screen has the tab.
    void UpdateActivity();
    void CountNews();
    /// That in the strip's corner.
    void ShowTab();
    void AnnounceSales() const;

    /// What the tab depends on.
    struct TabSource {
        bool hasTab, isUnfolded;
        std::int32_t stripVersion, lessonsVersion;

        bool operator==(const TabSource&) const = default;
    };

    bool hasTab = false; ///< the screen does
    std::optional<TabSource> tabSource;
    TaskSource<> left;    ///< set when it closes
    double nextCount = 0; ///< when badges are due again, in real time
    int countVersion = -1;

    static inline Global<Ref<MenuOverlay_ShopFoldout>> instance;
};
