// Lissajous.h: lets a camera sway in loops that never quite repeat, and draws such a figure over its picture.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;
class Material;

/// Beside a camera.
class Lissajous final : public Component
{
    REFLECTED_OBJECT(Lissajous)

public:
    // How far it sways about x and y, in degrees, and how fast, in radians a second.
    float scalarA = 0.5f;
    float scalarB = 0.5f;
    float angleA = 5;
    float angleB = 4;
    float delta = std::numbers::pi_v<float> / 2; ///< by how much x is ahead of y, in radians
    float deltaScalar = 0;                       ///< and how much that grows in each frame
    float timeScalar = 1;
    Ref<Material> lineMat; ///< of the figure; red, if it is none

    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    void DrawFigure(Camera& camera);

    Quaternion cameraRot; ///< without swaying
    double time = 0;      ///< of the figure's end. It runs a thousand times as fast, and a float would soon stand still
    float time2 = 0;
    Vector2 lastPos;
    Ref<Material> plainLine;
};
