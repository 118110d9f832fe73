/*
 * Shows one offer in a dialog and answers whether it was bought. The layout comes with the payload
 * or is loaded while the dialog is populated; when it appears, an OfferController takes over the
 * layout and reports back through two callbacks. While the dialog is shown, the lights of the
 * world are kept off its figures.
 */
#include "frontend/store/offers/ModalDialog_DynamicOffer.h"

#include "core/EventManager.h"
#include "engine/World.h"
#include "engine/graphics/Light.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "graph/runtime/GraphController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"

namespace
{

constexpr Layers figureLayer = Layers::ZubUI_Character;
constexpr int everything = -1;

} // namespace

Task<bool> ModalDialog_DynamicOffer::Sell(Payload payload)
{
    co_return co_await Await<ModalDialog_DynamicOffer>(&UIPrefabContainer::prefabDialogDynamicOffer, std::move(payload),
                                                       {.fader = DialogBasePayload::FaderType::Dark, .ignoreBackgroundClick = true});
}

Task<> ModalDialog_DynamicOffer::Populate_Async()
{
    // Tells after the wait whether the dialog is still there; if not, nobody else would drop the
    // layout.
    const Ref<ModalDialog_DynamicOffer> self = this;
    Ref<SceneObject> layout = payload.layout;
    if (!layout)
        layout = co_await OfferController::LoadLayout(payload.type, payload.offer);
    if (!layout)
        throw std::runtime_error(fmt::format("The offer {} can't be shown.", payload.offer.id));
    if (self)
        payload.layout = layout;
    else
        DropOfferLayout(layout);
}

/// Its parts can only be found now that it's active.
void ModalDialog_DynamicOffer::OnShowStart()
{
    ModalDialogPrefabBase::OnShowStart();
    ownLights.emplace();
    OfferController& controller = OfferController::Attach(*payload.layout, payload.offer, *uiElementLayout);
    // Only sets the answer. Closing is left to onClose, which the controller calls later.
    controller.onPurchase = Bind<&ModalDialog_DynamicOffer::NotePurchase>(this);
    controller.onClose = Bind<&ModalDialog_DynamicOffer::HideI>(this);
    EventManager::BroadcastEvent("OnShowOffer");
    GetRoot()->ForceUpdate(); // Its graph begins in the frame in which it appears, and may ask where things are.
    if (auto* graph = payload.layout->GetComponentInChildren<Zub::GraphController>(); graph && graph->IsActiveAndEnabled())
        graph->Update();
}

void ModalDialog_DynamicOffer::OnHideComplete()
{
    // Gives the lights their masks back.
    ownLights.reset();
    ModalDialogPrefabBase::OnHideComplete();
}

ModalDialog_DynamicOffer::OwnLights::OwnLights()
{
    // Only lights that shine on everything are taken, so the destructor can restore them without
    // having noted each mask.
    for (Light* light : World::FindAllLoaded<Light>())
        if (light->IsActiveAndEnabled() && light->cullingMask == everything)
            lights.emplace_back(light);
    for (const Ref<Light>& light : lights)
        light->cullingMask = DialogCameraHelper::AllBut({figureLayer});
}

ModalDialog_DynamicOffer::OwnLights::~OwnLights()
{
    // A light may have been destroyed meanwhile.
    for (const Ref<Light>& light : lights)
        if (light)
            light->cullingMask = everything;
}

#include "frontend/store/offers/ModalDialog_DynamicOffer.described.h"
