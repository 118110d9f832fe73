#include "program/Managers.h"

#include "core/EventManager.h"
#include "core/SceneManager.h"
#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "data/Settings.h"
#include "engine/Files.h"
#include "flow/ZubApplication.h"
#include "program/ServerLine.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "server/LiveTweaksManager.h"
#include "server/ServerDataFileProvider.h"
#include "server/ServerFileList.h"
#include "timeline/TimeManager.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"

namespace
{

/// Until there is a boot flow, which has an order for them.
Task<> LoadDataFiles(bool hasServer)
{
    if (hasServer)
        co_await ServerFileList::RequestRawDataFileHashes();
    const auto first = DataFileManager::Instance()->CreateDataFileProvider("Start1");
    LanguageManager::Instance()->LoadData1(*first);
    BadWordChecker::LoadData(*first);
    LiveTweaksManager::Instance()->LoadData(*first);
    co_await first->FinalizeAsync();
    const auto second = DataFileManager::Instance()->CreateDataFileProvider("Start2");
    LanguageManager::Instance()->LoadData2(*second);
    co_await second->FinalizeAsync();
}

} // namespace

void CreateManagers()
{
    LanguageManager::languageMapJson = Files::Read(Files::packageFolder / "texts/Languages.json").value_or("");
    LanguageManager::Create();
    TextManager::Init();
    TimeManager::Create();
    ZubApplication::Create();
    Zub::SceneManager::Create();
    EventManager::Create();
    UIManager::Create();
    Zub::InputManager::Create();
    const bool hasServer = !Settings::Get("serverAddresses").empty(); // The sample settings name none.
    DataFileManager::Instance()->RegisterProviderFactory(hasServer ? Bind(&ServerDataFileProvider::Create)
                                                                   : Bind(&PackageFileProvider::Create));
    MiniScriptManager::Create();
    LiveTweaksManager::Create();
    if (hasServer)
        World::StartTask(OpenServerLine());
    World::StartTask(LoadDataFiles(hasServer));
}
