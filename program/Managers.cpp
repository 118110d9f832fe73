#include "program/Managers.h"

#include "core/EventManager.h"
#include "core/SceneManager.h"
#include "flow/ZubApplication.h"

void CreateManagers()
{
    ZubApplication::Create();
    Zub::SceneManager::Create();
    EventManager::Create();
}
