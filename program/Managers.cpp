#include "program/Managers.h"

#include "core/EventManager.h"
#include "core/SceneManager.h"
#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "data/Settings.h"
#include "flow/ZubApplication.h"
#include "program/ServerLine.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "server/LiveTweaksManager.h"
#include "timeline/TimeManager.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"
#include "ui/text/TextManager.h"

namespace
{

/// Until there is a boot flow, which has an order for them.
void LoadDataFiles()
{
    const auto provider = DataFileManager::Instance()->CreateDataFileProvider("Start");
    TextManager::LoadData(*provider);
    LiveTweaksManager::Instance()->LoadData(*provider);
    provider->Finalize();
}

} // namespace

void CreateManagers()
{
    TimeManager::Create();
    ZubApplication::Create();
    Zub::SceneManager::Create();
    EventManager::Create();
    UIManager::Create();
    Zub::InputManager::Create();
    DataFileManager::Instance()->RegisterProviderFactory(Bind(&PackageFileProvider::Create));
    MiniScriptManager::Create();
    LiveTweaksManager::Create();
    if (!Settings::Get("serverAddresses").empty()) // The sample settings name no server.
        World::StartTask(OpenServerLine());
    LoadDataFiles();
}
