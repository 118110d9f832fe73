// ShopTargets.cpp: what lessons point at around the shop.
#include "core/MenuModes.h"
#include "frontend/store/packs/XUIPanelPurchaseCardPack.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "frontend/store/shop/XUIPanelShopFoldout_Menu.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Foldout = MenuOverlay_ShopFoldout;

/// The way to the page with the supply drops, and there to the one that can be opened.
const TutorialTarget supplyDrop("supplyDrop", [](const TutorialTarget::Request&) -> TutorialPlace {
    const Foldout* shop = Foldout::GetInstance();
    if (!shop || !shop->GetSceneObject().IsActive())
        return {};
    if (!Foldout::IsOpen()) // The map has a shorter way.
        return {currentMenuMode == MenuModes::map ? nullptr : shop->buttonShop->GetUI(), FocusOrientation::BottomLeftMiddle};
    if (Foldout::GetPage() != StoreType::Gacha)
        return {shop->menuUI->GetTab(StoreType::Gacha), FocusOrientation::BottomLeft, true};
    for (const XUIPanelPurchaseCardPack* pack : shop->uiElementPages->GetSceneObject().GetComponentsInChildren<XUIPanelPurchaseCardPack>())
        if (pack->GetPackID().starts_with("gachaSupplyDrop") && pack->GetUI().GetVisibility() == UIElement::VisibilityType::Visible)
            return {pack->buttonPurchase->GetSceneObject().GetComponent<UIElement>(), FocusOrientation::Top, true};
    return {};
});

} // namespace
