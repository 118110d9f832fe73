/*
 * Starts the program's long-lived services in a fixed order and then ties them together.
 * CreateManagers first makes the managers one by one, then those that registered themselves, and
 * only then adds listeners, analytics, asset factories and the layer table, which can thus count
 * on the managers. The data files take another path: RequestFiles is handed to a hook of
 * ServerBoot, which passes it a group and a provider, and it forwards the provider to the classes
 * that load from that group.
 */
#include "program/Managers.h"

#include "analytics/ZubRemoteLog.h"
#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "core/EventManager.h"
#include "core/LayerTable.h"
#include "core/SceneManager.h"
#include "data/BootFiles.h"
#include "data/DataFileManager.h"
#include "flow/FlowServices.h"
#include "flow/ZubApplication.h"
#include "flow/boot/BootSettings.h"
#include "frontend/daily/DailyRewards.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/scenario/ScenarioManager.h"
#include "missions/scenario/ScenarioManagerRoot.h"
#include "platform/DeviceSettings.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "program/Analytics.h"
#include "scripting/miniscript/MiniScriptManager.h"
#include "server/ServerDataFileProvider.h"
#include "timeline/TimeManager.h"
#include "tuning/LiveTweaksManager.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaExperiments.h"
#include "tuning/MetaHotConsts.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"
#include "ui/shell/ZubVantorSocialUserMonitor.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/LanguageManager.h"
#include "world/characters/CharacterSkinEditor.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

/// What each group of data files has for the folders below player/, which know nothing of groups. All others register theirs.
void RequestFiles(std::string_view group, IDataFileProvider& provider)
{
    // A group that matches none of these is no error: it goes straight on to BootFiles, as the
    // four known ones do after their own requests.
    if (group == ProfileManager::idBoot1) {
        LanguageManager::Instance()->LoadData1(provider);
        MetaConstsManager::LoadData(provider);
        MetaHotConstsManager::LoadData(provider);
        MetaExperimentsManager::LoadData(provider);
    } else if (group == ProfileManager::idBoot2) {
        LanguageManager::Instance()->LoadData2(provider);
    } else if (group == ProfileManager::idBoot3) {
        LiveTweaksManager::Instance()->LoadData(provider);
    } else if (group == ProfileManager::idBoot4) {
        BadWordChecker::LoadData(provider);
    }
    BootFiles::Request(group, provider);
}

// Being a global, this is constructed along with the other globals of this file and doesn't wait
// for CreateManagers.
const HookFiller files(ServerBoot::requestFiles, &RequestFiles);

void ListenForOthers()
{
    FlowServices::clearScenario->Add(Bind([] {
        // Clearing must not create the manager: if there is none, there is nothing to clear.
        if (ScenarioManager* scenario = ScenarioManager::NullableInstance())
            scenario->ClearScenario();
    }));
    FlowServices::enableScenarioEssentials->Add(Bind(&ScenarioManagerRoot::EnableScenarioEssentials));
    WatchForNewDays();
    EventManager::AddListener("OnTutorialConsumed", Bind([](Component*, EventArguments* arguments) {
                                  const auto* lesson = dynamic_cast<const TutorialConsumedEventArgs*>(arguments);
                                  constexpr float signInDelay = 2; // in seconds
                                  // The cast gives null for arguments of another type, so lesson
                                  // is tested before its Id is read. Only the lesson about supply
                                  // drops leads to a sign-in, and the monitor is asked for its
                                  // instance only once it allows an attempt.
                                  if (lesson && lesson->Id == "supplyDrop" && ZubVantorSocialUserMonitor::CanTryStartSocialLogin())
                                      ZubVantorSocialUserMonitor::Instance()->TryStartSocialLogin(signInDelay);
                              }));
}

void RegisterAssetFactories()
{
    GameAssetManager& assets = *GameAssetManager::Instance();
    assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
    assets.RegisterAssetFactory<WeaponFactory>("WP");
    // All five prefixes lead to the same factory type, each with a registration of its own.
    for (const char* prefix : {"SE", "SE0", "SE1", "SE2", "SE3"})
        assets.RegisterAssetFactory<CharacterSkinEditor>(prefix);
}

} // namespace

void CreateManagers()
{
    ZubRemoteLog::Create(); // So that it has what the others log.
    DeviceSettings::Create();
    TimeManager::Create();
    UIManager::Create();
    ZubApplication::Create();

    LanguageManager::Create();
    Zub::SceneManager::Create();
    EventManager::Create();
    AssetManager::Create();
    MiniScriptManager::Create();
    BootSettings::OnCoreInit();
    DataFileManager::Instance()->RegisterProviderFactory(Bind(&ServerDataFileProvider::Create));
    LiveTweaksManager::Create();
    ProfileManager::Create();
    Zub::InputManager::Create();
    // Whatever registered itself is made here, after everything above, so it may use those
    // managers while it is created. The reverse doesn't hold.
    SingletonGlobals::CreateRegistered();
    ListenForOthers();
    ConnectAnalytics();
    RegisterAssetFactories();
    ApplyLayerTable();
}
