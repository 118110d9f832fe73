/*
 * Finds the large card below the viewport's camera and moves or turns the object that holds it.
 * PositionFullScreenCard keeps the wanted place, and FollowWindow works out the position from it
 * in each frame, so that the card follows a change of the window.
 */
#include "frontend/cards/XUILoadoutMode_Global.h"

#include "engine/graphics/Camera.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/widgets/pictures/CardMotionSway.h"

// Searches again at each call until there is a card, then keeps it. The sway is set up once, when
// the card is found.
XUIFullScreenCard* XUILoadoutMode_Global::GetFullScreenCard()
{
    if (!fullScreenCard && uiViewport3DCard && uiViewport3DCard->GetViewCamera()) {
        fullScreenCard = uiViewport3DCard->GetViewCamera()->GetSceneObject().GetComponentInChildren<XUIFullScreenCard>(true);
        if (auto* sway = fullScreenCard ? fullScreenCard->GetSceneObject().GetComponentInChildren<CardMotionSway>(true) : nullptr)
            sway->SetForLoadout();
    }
    return fullScreenCard;
}

Transform* XUILoadoutMode_Global::GetCardParent()
{
    const XUIFullScreenCard* card = GetFullScreenCard();
    return card ? card->GetTransform().GetParent() : nullptr;
}

void XUILoadoutMode_Global::PositionFullScreenCard(Vector2 normalisedPosition, float scale)
{
    // Kept even without a card, so that a later frame can place it.
    place = {normalisedPosition, scale};
    RotateFullScreenCard(Vector3::zero);
    FollowWindow();
}

void XUILoadoutMode_Global::FollowWindow()
{
    Transform* parent = place ? GetCardParent() : nullptr;
    if (!parent)
        return;
    const float half = XUIFullScreenCard::ChooseDistance(cardWorldZ_HalfSize_4_3, cardWorldZ_HalfSize_16_9, cardWorldZ_HalfSize_39_18);
    const float full = XUIFullScreenCard::ChooseDistance(cardWorldZ_FullSize_4_3, cardWorldZ_FullSize_16_9, cardWorldZ_FullSize_39_18);
    const Vector2 point = place->normalisedPosition;
    // The scale blends the distances: at 16:9, 0.5 gives (7.67 + 3.47) / 2 = 5.57. The offset then
    // brings the card's visible middle to the point.
    parent->SetPosition(uiViewport3DCard->GetViewCamera()->ViewportToWorld({point.x, point.y, std::lerp(half, full, place->scale)}) +
                        XUIFullScreenCard::offsetToVisibleCentre);
}

void XUILoadoutMode_Global::RotateFullScreenCard(Vector3 angles)
{
    if (Transform* parent = GetCardParent())
        parent->SetLocalRotation(Quaternion::Euler(angles));
}

void XUILoadoutMode_Global::ShowFullScreenCard(bool show)
{
    for (const Ref<Camera>& camera : cardCameras)
        if (camera)
            camera->GetSceneObject().SetActive(show);
}

#include "frontend/cards/XUILoadoutMode_Global.described.h"
