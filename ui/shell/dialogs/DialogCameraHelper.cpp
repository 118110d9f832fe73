/*
 * Turns off the cameras that show certain layers and turns on those within a covering object, and
 * undoes both when it ends. All instances share one list, in which a camera stands once for each
 * that hides it, so it comes back only when the last of them has gone.
 */
#include "ui/shell/dialogs/DialogCameraHelper.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"

namespace
{

/// Once for each that hides it.
Global<std::vector<Ref<Camera>>> hidden;

bool IsHidden(const Camera* camera)
{
    return std::ranges::find(*hidden, camera, &Ref<Camera>::Get) != hidden->end();
}

} // namespace

DialogCameraHelper::DialogCameraHelper(int hiddenLayers, const SceneObject* cover, const std::vector<Camera*>& others)
{
    const std::vector<Camera*> inside = cover ? cover->GetComponentsInChildren<Camera>(true) : std::vector<Camera*>();
    for (Camera* camera : World::FindAllLoaded<Camera>()) {
        // A camera that another instance has turned off still counts as shown. It gets a second
        // entry here, and stays off until both have ended.
        const bool isShown = camera->IsActiveAndEnabled() || IsHidden(camera);
        if (!isShown || !(camera->cullingMask & hiddenLayers) || std::ranges::find(inside, camera) != inside.end())
            continue;
        camera->SetEnabled(false);
        backgroundCameras.emplace_back(camera);
        hidden->emplace_back(camera);
    }
    for (Camera* camera : inside) {
        if (std::ranges::find(others, camera) != others.end())
            continue;
        camera->GetSceneObject().SetActive(true);
        camera->SetEnabled(true);
        dialogCameras.emplace_back(camera);
    }
}

DialogCameraHelper::~DialogCameraHelper()
{
    for (const Ref<Camera>& camera : dialogCameras) {
        if (!camera)
            continue;
        camera->SetEnabled(false);
        std::erase(*hidden, camera); // Who has covered it shall not bring it back.
    }
    for (const Ref<Camera>& camera : backgroundCameras) {
        const auto found = std::ranges::find(*hidden, camera);
        // No entry is left if the camera belonged to a dialog that has ended since.
        if (!camera || found == hidden->end())
            continue;
        // Removes a single entry: of two, one remains, and the camera stays off.
        hidden->erase(found);
        if (!IsHidden(camera))
            camera->SetEnabled(true);
    }
}
