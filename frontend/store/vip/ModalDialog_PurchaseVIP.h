// ModalDialog_PurchaseVIP.h: offers the player to be a VIP, over the whole screen, the strip included.
// ShopServices::openVIPOffer leads here.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPanelPurchaseCommodityVIPInfo;

class ModalDialog_PurchaseVIP final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PurchaseVIP)

public:
    struct Payload {
        bool isBetweenModes = false; ///< the next screen waits for it
    };
    using Answer = bool; ///< whether he has bought it
    static constexpr bool isSingle = true;

    /// Ends when he has closed it: at once if it's open already.
    static Task<> Open(bool isBetweenModes);
    /// Whether it may come by itself on the way from one screen to the other. Who wants it on a screen of his own insists on it, and names
    /// that screen twice.
    static bool GetAutoShowVIP(MenuModes from, MenuModes to, bool forceModeMatches);
    static bool IsOpen() { return FindOpen<ModalDialog_PurchaseVIP>() != nullptr; }

    Ref<XUIPanelPurchaseCommodityVIPInfo> vipInfoUI;
    Ref<XUIButtonHelper> buttonVIPBack;
    Ref<XUIButtonHelper> buttonVIPClose; ///< in its place between two screens, where there is no way back

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void WhenBound() override;
    void Populate() override;
    Task<> Populate_Async() override;
    void OnShowStart() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    double openedAt = 0; ///< in unscaled time
};
