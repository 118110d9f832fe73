#include "program/Managers.h"

#include "cards/CardDefinitionManager.h"
#include "cards/Consumables.h"
#include "cards/GachaManager.h"
#include "cards/PurchaseItem.h"
#include "cards/StarBarManager.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionLoadouts.h"
#include "content/AssetManager.h"
#include "content/ContentApplySession.h"
#include "content/GameAssetManager.h"
#include "content/game/LevelData.h"
#include "core/EventManager.h"
#include "core/SceneManager.h"
#include "data/DataFileManager.h"
#include "data/PackageFileProvider.h"
#include "data/Settings.h"
#include "engine/Files.h"
#include "flow/ZubApplication.h"
#include "frontend/cards/LootDropManager.h"
#include "program/Boots.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "server/ErrorManager.h"
#include "server/LiveTweaksManager.h"
#include "server/MetaConsts.h"
#include "server/MetaExperiments.h"
#include "server/MetaHotConsts.h"
#include "server/ProfileManager.h"
#include "server/ServerBoot.h"
#include "server/ServerDataFileProvider.h"
#include "timeline/TimeManager.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/LanguageManager.h"
#include "ui/text/TextManager.h"

namespace
{

/// The loaders of each group of data files, in the order in which boots load the groups.
void RequestFiles(std::string_view group, IDataFileProvider& provider)
{
    if (group == ProfileManager::idBoot1) {
        LanguageManager::Instance()->LoadData1(provider);
        CardDefinitionManager::LoadData(provider);
        MetaConstsManager::LoadData(provider);
        MetaHotConstsManager::LoadData(provider);
        MetaExperimentsManager::LoadData(provider);
    } else if (group == ProfileManager::idBoot2) {
        LanguageManager::Instance()->LoadData2(provider);
    } else if (group == ProfileManager::idBoot3) {
        LiveTweaksManager::Instance()->LoadData(provider);
        MetaPurchaseManager::LoadData(provider);
    } else if (group == ProfileManager::idBoot4) {
        BadWordChecker::LoadData(provider);
        BuffManager::Instance()->LoadData(provider);
        ConsumableManager::LoadData(provider);
        GachaManager::LoadData(provider);
        StarBarManager::LoadData(provider);
        LevelData::Instance()->LoadData(provider);
        MissionLoadouts::LoadData(provider);
        VIPManager::LoadData(provider);
    }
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
    AssetManager::Create();
    UIManager::Create();
    Zub::InputManager::Create();
    const bool hasServer = !Settings::Get("serverAddresses").empty(); // The sample settings name none.
    DataFileManager::Instance()->RegisterProviderFactory(hasServer ? Bind(&ServerDataFileProvider::Create)
                                                                   : Bind(&PackageFileProvider::Create));
    MiniScriptManager::Create();
    LiveTweaksManager::Create();
    ServerBoot::requestFiles = Bind(&RequestFiles);
    BadWordChecker::isPlayerTrusted = Bind([] {
        const std::int32_t role = ProfileManager::Instance()->GetProfile().role;
        return role == 4730 || role == 5148;
    });
    ProfileManager::Create();
    VIPManager::Create();
    LootDropManager::Create();
    GameAssetManager::Create();
    ContentApplySession::patchContent = hasServer;
    ErrorManager::Create();
    World::StartTask(hasServer ? RunBoots() : LoadPackageFiles());
}
