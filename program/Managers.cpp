#include "program/Managers.h"

#include "core/EventManager.h"
#include "core/SceneManager.h"
#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "flow/ZubApplication.h"
#include "scripting/miniscript/MiniScriptManager.h"

void CreateManagers()
{
    ZubApplication::Create();
    Zub::SceneManager::Create();
    EventManager::Create();
    DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
    MiniScriptManager::Create();
}
