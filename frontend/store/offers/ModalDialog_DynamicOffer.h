// ModalDialog_DynamicOffer.h: an offer before the whole screen, in a layout of its own.
#pragma once

#include "frontend/store/offers/OfferController.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class Light;

class ModalDialog_DynamicOffer final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_DynamicOffer)

public:
    struct Payload {
        OfferItemData offer;
        OfferController::ControllerType type = OfferController::ControllerType::Offer;
        Ref<SceneObject> layout = {}; ///< made before, inactive; null to make it now
    };
    using Answer = bool; ///< whether he has bought it
    static constexpr bool isSingle = true;

    /// Until he is done with it, at once if there is one already or if its layout can't be had.
    static Task<bool> Sell(Payload payload);
    static bool Visible() { return FindOpen<ModalDialog_DynamicOffer>() != nullptr; }

    Ref<UIElement> uiElementLayout;
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    Layers GetLayer() const override { return Layers::ZubUI_Overlay; }
    Task<> Populate_Async() override;
    void OnShowStart() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    /// As long as this lives, the lights of the world don't shine on figures within panels, which have their own.
    class OwnLights
    {
    public:
        OwnLights();
        ~OwnLights();
        OwnLights(const OwnLights&) = delete;
        OwnLights& operator=(const OwnLights&) = delete;

    private:
        std::vector<Ref<Light>> lights; ///< of the world, that would
    };

    void NotePurchase() { answer = true; }

    std::optional<OwnLights> ownLights;
};
