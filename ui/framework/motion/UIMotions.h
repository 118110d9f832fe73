// UIMotions.h: small components that keep what they stand on in motion, or in shape.
#pragma once

#include "engine/Component.h"

class UIElement;

/// Turns the element, in degrees. Its time is that of the game.
class UIRotate3D final : public Component
{
    REFLECTED_OBJECT(UIRotate3D)

public:
    enum class SpinType {
        PingPong,  ///< swings to and fro, as far as the amplitudes are; the speeds are in radians per second
        Continuous ///< turns by amplitude times speed in each second
    };

    float speedX = 0;
    float speedY = 0;
    float speedZ = 0;
    float ampX = 20;
    float ampY = 20;
    float ampZ = 20;
    SpinType spinType = SpinType::PingPong;

    void EachFrame() override;

private:
    float time = 0;
};

/// Lets the element tremble: in each frame it's that far from its place, in layout units times the factor.
class UIRandomOffset final : public Component
{
    REFLECTED_OBJECT(UIRandomOffset)

public:
    float randomMinX = 0;
    float randomMaxX = 1;
    float randomMinY = 0;
    float randomMaxY = 1;
    float randomMul = 1;

    void EachFrame() override;
};

/// Keeps the object as deep as it's wide, whatever scale it has from those above.
class UI3DUniformScaler final : public Component
{
    REFLECTED_OBJECT(UI3DUniformScaler)

public:
    void EachFrame() override;
};
