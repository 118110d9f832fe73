// CardPack.h: the 3D scene in which a pack opens and deals its cards. A timeline moves what is in it.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "cards/CardLayoutPackSetup.h"
#include "engine/Component.h"

class Camera;
class Material;
class Renderer;

/// What packs of some kinds look like while they open.
struct CardPackShape {
    REFLECTED(CardPackShape)

    std::vector<CardLayout::PackType> types; ///< empty for all that have no other shape
    std::vector<Ref<SceneObject>> parts;     ///< such as a box, and the lid that flies off
};

class CardPack final : public Component
{
    REFLECTED_OBJECT(CardPack)

public:
    std::vector<Ref<SceneObject>> cards;      ///< each with a CardPositionAnimation below it
    Ref<SceneObject> places;                  ///< its first child has the place of a single card, the next one those of two, and so on
    std::vector<Ref<Material>> packMaterials; ///< one for each CardLayout::PackType
    std::vector<Ref<Renderer>> packRenderers;
    std::vector<CardPackShape> packShapes;           ///< the first that fits shows
    std::vector<Ref<SceneObject>> packRarityObjects; ///< what tells one CardLayout::Rarity from the other

    /// Shows so many cards and gives them their places. If there aren't enough cards or places, it's fewer.
    void Layout(std::size_t count) const;
    /// Of the places of the cards that lie there, from left to right in metres.
    float GetMiddle() const;
    void SetLook(const CardLayoutPackSetup& setup) const;
};

/// Lets the pack sway, also while the game stands still.
class CardPackMotion final : public Component
{
    REFLECTED_OBJECT(CardPackMotion)

public:
    float timeScaleX = 0.8f; ///< radians a second, as the next one
    float timeScaleY = 1;
    float valueScaleX = 2; ///< degrees, as the next one
    float valueScaleY = 6;
    float tweenScale = 1; ///< how much of the motion there is, from 0 to 1

    /// It begins or ends within half a second.
    CALLABLE void RotateStart() { RotateTween(0, 1, 0.5f); }
    CALLABLE void RotateStop() { RotateTween(1, 0, 0.5f); }
    void RotateTween(float start, float end, float seconds);

    void WhenCreated() override;
    void EachFrameLate() override;

private:
    float random = 0; ///< radians
    float time = 0;   ///< seconds
};

/// Where a card is on its way from the pack to its place. It flies up to the place from behind. The way begins and ends where those objects
/// are when this is enabled, whatever becomes of them.
class CardPositionAnimation final : public Component
{
    REFLECTED_OBJECT(CardPositionAnimation)

public:
    Ref<SceneObject> startObject;
    Ref<SceneObject> targetObject;
    float lerpValue = 0; ///< from 0 to 1

    void WhenEnabled() override;
    void EachFrameLate() override;

private:
    struct Pose {
        Vector3 position;
        Quaternion rotation;
    };
    std::optional<std::array<Pose, 3>> way; ///< within the scene, which moves with the window's size
};

/// Narrow screens get a wider angle, so that all cards are on them.
class ChestrewardCameraRatioFix final : public Component
{
    REFLECTED_OBJECT(ChestrewardCameraRatioFix)

public:
    Ref<Camera> cam;
    float maxFov = 60; ///< degrees, on a square screen
    float minFov = 60; ///< on one that is twice as wide as high, or wider

    void EachFrameLate() override;
};
