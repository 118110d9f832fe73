// XUIPanelShopFoldout_Menu.h: the tabs of the shop.
#pragma once

#include "engine/Callback.h"
#include "frontend/store/shop/XUIPanelFoldoutMenu.h"
#include "ui/shell/ShopServices.h"

/// With a tab for each page, in the order of the list in its source.
class XUIPanelShopFoldout_Menu final : public XUIPanelFoldoutMenu
{
    REFLECTED_OBJECT(XUIPanelShopFoldout_Menu)

public:
    Callback<void(StoreType store)> onClickPage;

    /// Those that are there, and what is new behind each.
    void Populate();
    void SelectPage(StoreType store);
    /// Null if it isn't shown.
    UIElement* GetTab(StoreType store) const;
    /// Of that page, in the player's language.
    static std::string GetTitle(StoreType store);

protected:
    void WhenBound() override;
};
