// UITransform.h: how an element is turned, scaled and shifted after its layout.
#pragma once

#include "engine/Math.h"

struct UITransform {
    REFLECTED(UITransform)

    float angle = 0;           ///< in degrees, within the picture; added to rotation.z
    Vector3 rotation;          ///< in degrees
    Vector2 pivot{0.5f, 0.5f}; ///< the point that stands at the transform's origin, as parts of the size from the upper left corner
    Vector2 scale = Vector2::one;
    Vector2 offset; ///< in layout units, y downwards
    Vector2 skew;   ///< how far the mesh is sheared over the element's whole width and height
};
