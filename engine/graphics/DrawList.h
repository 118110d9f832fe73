// DrawList.h: what a camera sees, in the order in which it is drawn.
#pragma once

class Camera;

/// For the engine's own use: others call Camera::Render.
class DrawList
{
public:
    /// To black: the driver leaves anything there after a frame was shown.
    static void ClearScreen();
    static void Draw(const Camera& camera);
};
