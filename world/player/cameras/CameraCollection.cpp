#include "world/player/cameras/CameraCollection.h"

#include "engine/graphics/Camera.h"
#include "world/player/cameras/CameraManager.h"

void CameraCollection::WhenEnabled()
{
    for (const auto& [id, camera] : cameraCollection)
        CameraManager::Instance()->RegisterCamera(id, camera);
}

void CameraCollection::WhenDestroyed()
{
    CameraManager* manager = CameraManager::NullableInstance();
    if (!manager)
        return;
    // One that was destroyed before has lost its id by that: both read as null.
    for (const auto& [id, camera] : cameraCollection)
        if (manager->GetCamera(id) == camera.Get())
            manager->RegisterCamera(id, nullptr);
}

#include "world/player/cameras/CameraCollection.described.h"
