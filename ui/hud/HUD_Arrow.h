// HUD_Arrow.h: parts of a HUD that stands in the world. They work by themselves, on the objects where templates put them.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

/// An arrow that points to the side to which its parent turns. When that changes, it fades out and in again.
class HUD_Arrow final : public Component
{
    REFLECTED_OBJECT(HUD_Arrow)

public:
    void WhenStarted() override;
    void EachFrame() override;

private:
    float GetHeading() const; ///< of the parent, in degrees

    float oldHeading = 0;
    int direction = 1; ///< the side of the last turn: 1 or -1
    int step = 0;      ///< goes to that side in steps, from -10 to 10
    Color tint;
};

/// Gives the border on its object the opacity that an animation has written.
class HUD_FadeBorder final : public Component
{
    REFLECTED_OBJECT(HUD_FadeBorder)

public:
    Color lerpCol = Color::white;
    float lerpVal = 0; ///< the opacity, from 0 to 1

    void EachFrame() override;
};

/// Makes its object as large as the screen, halfway into the view of the camera "3DHUDCamera".
class HUD_ScaleToScreen final : public Component
{
    REFLECTED_OBJECT(HUD_ScaleToScreen)

public:
    void WhenStarted() override;
};
