// Lines.h: lines that developers see, such as the edges of an area or the way of a shot.
#pragma once

#include "engine/Math.h"

class Camera;

class Lines
{
public:
    /// A thin line from one place in the world to another, in the next picture of every camera that shows the usual layer. Nothing hides
    /// it.
    static void Draw(Vector3 from, Vector3 to, Color color);

private:
    friend class Camera;

    static void Show(const Camera& camera);
    /// Once all cameras have drawn.
    static void Forget();
};
