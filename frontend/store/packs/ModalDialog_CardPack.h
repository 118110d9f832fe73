// ModalDialog_CardPack.h: sells a single pack of cards outside the shop.
//
//     if (const auto pack = CardEventManager::Instance()->Find("gachaSquad"))
//         co_await ModalDialog_CardPack::Sell(*pack);
#pragma once

#include "cards/CardEventManager.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class ModalDialog_CardPack final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_CardPack)

public:
    struct Payload {
        CardEventManager::EventDetails pack;
    };
    using Answer = bool; ///< whether he has bought one
    static constexpr bool isSingle = true;

    /// Ends when the player has closed it: at once if another one is open.
    static Task<bool> Sell(CardEventManager::EventDetails pack);

    Ref<UIElement> uiElementPack;
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void NotePurchase() { answer = true; }
};
