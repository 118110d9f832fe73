// CameraRenderSettings.h: gives one camera another light and fog than the others.
#pragma once

#include "engine/Component.h"
#include "engine/Math.h"

class Camera;

/// Beside the camera.
class CameraRenderSettings final : public Component
{
    REFLECTED_OBJECT(CameraRenderSettings)

public:
    Color newAmbientColor{0.5f, 0.5f, 0.5f, 1}; ///< the light where no lamp reaches
    bool newFogStage = false;                   ///< whether there is fog

    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void BeforeDrawing(Camera& camera);
    void AfterDrawing(Camera& camera);

    Color previousAmbientColor;
    bool previousFogState = false;
};
