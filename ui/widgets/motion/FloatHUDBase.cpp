#include "ui/widgets/motion/FloatHUDBase.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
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
    if (attachTransform)
        worldPosition = attachTransform->GetPosition();
    const Rect& view = gameCamera->viewport;
    const Vector3 point = gameCamera->WorldToViewport(worldPosition);
    const Vector3 pixel = uiCamera->ViewportToScreen({view.x + point.x * view.width, view.y + point.y * view.height, point.z});
    const Size size = UIManager::GetAspectCorrectReferenceSize();
    const float scale = size.width / float(Screen::width);
    const Vector2 place{pixel.x * scale, (float(Screen::height) - pixel.y) * scale}; // From the upper left corner.
    floatingTransform->SetPosition({place.x, -place.y, zOffset});
    floatingTransform->SetLocalRotation(Quaternion::identity);

    const float scalar = UIManager::GetDefinitionScalar();
    distanceToBorder = {.left = place.x / scalar - border.left,
                        .right = (size.width - place.x) / scalar - border.right,
                        .top = place.y / scalar - border.top,
                        .bottom = (size.height - place.y) / scalar - border.bottom};
}

#include "ui/widgets/motion/FloatHUDBase.described.h"
