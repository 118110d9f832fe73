/*
 * Waits until the layout has been made, adds it to the UIElement beside it and then activates it.
 * Nothing starts without a picture address, and a null layout ends it quietly.
 */
#include "exhibits/interface/OfferBanner.h"

#include "content/PictureAddress.h"
#include "engine/SceneObject.h"
#include "frontend/store/offers/OfferLayouts.h"
#include "ui/framework/element/UIElement.h"

void OfferBanner::WhenStarted()
{
    if (!GetPictureAddress("").empty())
        StartRoutine(Show());
}

Task<> OfferBanner::Show()
{
    const Ref<SceneObject> offer = co_await MakeOfferLayout(layout, "");
    if (!offer)
        co_return;
    GetSceneObject().RequireComponent<UIElement>().AddChild(&offer->RequireComponent<UIElement>());
    offer->SetActive(true);
}

#include "exhibits/interface/OfferBanner.described.h"
