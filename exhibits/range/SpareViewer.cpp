/*
 * Lets the main UI camera draw the screen and switches this object off, or, if there is none,
 * makes the camera on this object the interface's camera.
 */
#include "exhibits/range/SpareViewer.h"

#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIMeshSpawner.h"

void SpareViewer::WhenStarted()
{
    if (Camera* camera = MenuController::MainUICamera()) {
        screen->SetCameraUI(camera);
        GetSceneObject().SetActive(false);
    } else {
        UIMeshSpawner::interfaceCamera = &GetSceneObject().RequireComponent<Camera>();
    }
}

#include "exhibits/range/SpareViewer.described.h"
