// XUITouchController.h: places the camera of the map. No touch moves it.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;

class XUITouchController final : public Component
{
    REFLECTED_OBJECT(XUITouchController)

public:
    /// Lets it look at that point, which is kept within the map: from -4 to 4 in x, from 2.5 to 11 in z.
    void UpdateMapCamera(Camera& mapCamera, Vector3 lookAt) const;

    float cameraAngle = 40; ///< between the view and the vertical, in degrees
    float camHeight = 0.8f; ///< 0 is the farthest view, 15 metres away, and 1 the closest, 10 metres away
};
