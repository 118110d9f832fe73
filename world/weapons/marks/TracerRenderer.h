// TracerRenderer.h: tells the shader of tracers how wide the game's camera sees.
#pragma once

#include "engine/Component.h"

class Camera;

/// On the camera.
class TracerRenderer final : public Component
{
    REFLECTED_OBJECT(TracerRenderer)

public:
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void BeforeDrawing(Camera& camera);
};
