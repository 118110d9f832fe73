// ModalDialog_PurchaseCommodityLite.h: a small shop with one currency, for who lacks some in the middle of something else.
// ShopServices::openSmallShop leads there.
#pragma once

#include "ui/shell/ShopServices.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPanelPurchaseCommodity;

class ModalDialog_PurchaseCommodityLite final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PurchaseCommodityLite)

public:
    struct Payload {
        StoreType store = StoreType::Unknown; ///< cash or diamonds
        std::string cost;                     ///< for which he came: it closes once he can pay that
    };
    using Answer = bool; ///< whether he has got something

    /// Whether there may be something in it, and none is open already, whatever that one sells.
    static bool CanOpen(StoreType store);
    static Task<bool> Open(StoreType store, std::string cost = "");

    Ref<UIElement> layout;
    Ref<UIElement> uiTextBlockNothing; ///< shows while there is nothing to buy
    Ref<UIElement> uiTextBlockInterstitialPrompt;
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void Populate() override;
    Task<> Populate_Async() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    XUIPanelPurchaseCommodity& AddTile();
    void ShowWhetherEmpty();
    void NotePurchase();

    std::vector<Ref<XUIPanelPurchaseCommodity>> tiles;
    double openedAt = 0; ///< in unscaled time
};
