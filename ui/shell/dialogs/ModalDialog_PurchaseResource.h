// ModalDialog_PurchaseResource.h: the player lacks several things, and can pay diamonds in their place.
//
//     if (co_await ModalDialog_PurchaseResource::Ask(MissingCommoditiesList(costs), MissingCommoditiesToHard(costs)))
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIImage;
class XUIPurchaseButton;

class ModalDialog_PurchaseResource final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_PurchaseResource)

public:
    struct Payload {
        std::vector<std::string> commodityList; ///< what he lacks: "commodityCash:100"
        std::int64_t hardCommodity = 0;         ///< the price for all of it
    };
    using Answer = bool;
    /// Whether he pays. The caller takes the money. Who only lacks diamonds doesn't: he is led to where he gets some.
    static Task<bool> Ask(std::vector<std::string> missing, std::int64_t price);

    // There are as many pictures as numbers. What has no place isn't listed.
    std::vector<Ref<UIImage>> uiImageCommodityItem;
    std::vector<Ref<UITextBlock>> uiTextBlockCommodityItem;
    Ref<XUIPurchaseButton> buttonPurchase;
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void OnClickPurchase();
};
