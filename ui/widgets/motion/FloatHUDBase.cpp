/*
 * Places a marker over a point in the world. In each frame UpdateUI runs first, so what a derived
 * class changes there counts at once; then the point goes through the viewports of both cameras
 * into layout coordinates. Without both cameras and floatingTransform, the marker and its
 * distances stay as they were.
 */
#include "ui/widgets/motion/FloatHUDBase.h"

#include "engine/graphics/Camera.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

void FloatHUDBase::SetGameCamera(Camera* camera)
{
    gameCamera = camera;
}

void FloatHUDBase::SetUICamera(Camera* camera)
{
    uiCamera = camera;
}

void FloatHUDBase::EachFrame()
{
    UpdateUI();
    if (!gameCamera || !uiCamera || !floatingTransform)
        return;
    // Replaces what SetWorldPosition gave, and the last position remains when the transform is
    // gone.
    if (attachTransform)
        worldPosition = attachTransform->GetPosition();
    const Rect &view = gameCamera->viewport, &ui = uiCamera->viewport;
    const Vector3 point = gameCamera->WorldToViewport(worldPosition);
    const Vector2 part{ui.x + (view.x + point.x * view.width) * ui.width, ui.y + (view.y + point.y * view.height) * ui.height};
    const Size size = UIManager::GetAspectCorrectReferenceSize();
    const Vector2 place{part.x * size.width, (1 - part.y) * size.height}; // From the upper left corner.
    floatingTransform->SetPosition({place.x, -place.y, zOffset});
    floatingTransform->SetLocalRotation(Quaternion::identity);

    const float scalar = UIManager::GetDefinitionScalar();
    // With place.x at 300, a scalar of 2 and a left border of 50, left is 100.
    distanceToBorder = {.left = place.x / scalar - border.left,
                        .right = (size.width - place.x) / scalar - border.right,
                        .top = place.y / scalar - border.top,
                        .bottom = (size.height - place.y) / scalar - border.bottom};
}

#include "ui/widgets/motion/FloatHUDBase.described.h"
