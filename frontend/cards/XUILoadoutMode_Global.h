// XUILoadoutMode_Global.h: places and turns the large card of a screen on which cards are chosen.
//
//     loadout->PositionFullScreenCard({0.3f, 0.5f}, 1);
//     loadout->GetFullScreenCard()->Populate(card, XUIFullScreenCard::Usage::Loadout);
//     loadout->ShowFullScreenCard(true);
#pragma once

#include <optional>

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;
class UIViewport3D;
class XUIFullScreenCard;

/// The card stands below the viewport's camera, on an object of its own. Without one, nothing happens.
class XUILoadoutMode_Global final : public Component
{
    REFLECTED_OBJECT(XUILoadoutMode_Global)

public:
    /// Null if there is none.
    XUIFullScreenCard* GetFullScreenCard();
    /// The point goes from 0 to 1 over the viewport, upwards. The scale is 0 for half the size, and 1 for the full one. The card is
    /// unturned, and stays there if the window changes its size.
    void PositionFullScreenCard(Vector2 normalisedPosition, float scale);
    /// In degrees.
    void RotateFullScreenCard(Vector3 angles);
    void ShowFullScreenCard(bool show);

    Ref<UIViewport3D> uiViewport3DCard;
    std::vector<Ref<Camera>> cardCameras; ///< all that draw the card

    // How far the card is from the camera on screens of these shapes, in metres. Between them it goes by the shape.
    float cardWorldZ_FullSize_4_3 = 4.88f;
    float cardWorldZ_FullSize_16_9 = 3.47f;
    float cardWorldZ_FullSize_39_18 = 3.53f; ///< for 37:18 and wider, as the other one
    float cardWorldZ_HalfSize_4_3 = 10.13f;
    float cardWorldZ_HalfSize_16_9 = 7.67f;
    float cardWorldZ_HalfSize_39_18 = 7.69f;

    void EachFrame() override { FollowWindow(); }

private:
    struct Place {
        Vector2 normalisedPosition;
        float scale;
    };
    /// What stands in the scene and holds the card. Null without a card.
    Transform* GetCardParent();
    void FollowWindow();

    std::optional<Place> place;
    Ref<XUIFullScreenCard> fullScreenCard;
};
