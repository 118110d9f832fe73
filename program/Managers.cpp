#include "program/Managers.h"

#include "cards/CardServices.h"
#include "cards/VIPManager.h"
#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "core/EventManager.h"
#include "core/LayerTable.h"
#include "core/SceneManager.h"
#include "data/BootFiles.h"
#include "data/DataFileManager.h"
#include "flow/FlowServices.h"
#include "flow/MissionServices.h"
#include "flow/ZubApplication.h"
#include "flow/boot/BootSettings.h"
#include "flow/boot/BootSteps.h"
#include "flow/screens/MenuMode_ErrorTrampoline.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/PauseManager.h"
#include "flow/sessions/SessionMission.h"
#include "frontend/cards/LevelUpSequence.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/daily/DailyRewards.h"
#include "frontend/missionflow/ModalDialog_MissionComplete.h"
#include "frontend/pvp/VisitLobby.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "frontend/rewards/ModalDialog_Consumables.h"
#include "frontend/settings/ModalDialog_InGameOptions.h"
#include "frontend/settings/ModalDialog_Options.h"
#include "frontend/store/Energy.h"
#include "frontend/store/ModalDialog_PurchaseCommodityLite.h"
#include "frontend/store/offers/InterstitialOfferManager.h"
#include "frontend/store/packs/ModalDialog_CardPack.h"
#include "frontend/store/vip/ModalDialog_PurchaseVIP.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/MatchServices.h"
#include "missions/scenario/ScenarioManager.h"
#include "missions/scenario/ScenarioManagerRoot.h"
#include "platform/DeviceSettings.h"
#include "platform/NotificationConsent.h"
#include "platform/PushTopics.h"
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
#include "ui/shell/MenuRules.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/ZubVantorSocialUserMonitor.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/LanguageManager.h"
#include "vfx/EffectServices.h"
#include "world/characters/CharacterSkinEditor.h"
#include "world/weapons/WeaponManager.h"
#include "world/weapons/models/WeaponFactory.h"

namespace
{

/// What each group of data files has for the folders below player/, which know nothing of groups. All others register theirs.
void RequestFiles(std::string_view group, IDataFileProvider& provider)
{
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

/// Of a mission of the present session. Empty without one.
std::string GetMissionType(const std::shared_ptr<SessionMission>& (GameSession::*mission)() const)
{
    // A mission begins while its session is still loading.
    const auto active = GameSessionController::ActiveSession();
    const auto session = active ? active : GameSessionController::LoadingSession();
    const auto found = session ? (*session.*mission)() : nullptr;
    return found ? found->MissionType() : "";
}

/// What lower folders ask of the game around them, as far as somebody knows it.
void SupplyServices()
{
    CardServices::missionType = Bind([] { return GetMissionType(&GameSession::MissionInstance); });
    CardServices::aliasedMissionType = Bind([] { return GetMissionType(&GameSession::AliasedMissionInstance); });
    MenuMode_ErrorTrampoline::dialog = Bind(&ModalDialog_GenericConfirmation::Tell);
    FlowServices::loadMiscWeapons = Bind(&WeaponManager::LoadMiscWeaponsAsync);
    FlowServices::clearScenario->Add(Bind([] {
        if (ScenarioManager* scenario = ScenarioManager::NullableInstance())
            scenario->ClearScenario();
    }));
    FlowServices::enableScenarioEssentials->Add(Bind(&ScenarioManagerRoot::EnableScenarioEssentials));
    MatchServices::checkMatchWeapon = Bind(&CheckMatchWeapon);
    ShopServices::getEnergy = Bind(&GetEnergy);
    ShopServices::lookAtEnergy = Bind(&LookAtEnergy);
    ShopServices::hasSmallShop = Bind(&ModalDialog_PurchaseCommodityLite::CanOpen);
    ShopServices::openSmallShop = Bind([](StoreType store) -> Task<> { co_await ModalDialog_PurchaseCommodityLite::Open(store); });
    ModalDialog_MissionComplete::Register();
    BeginWithDailyRewards();
    EffectServices::isPaused = Bind(&PauseManager::GamePaused);
    PushTopics::isVIP = Bind([] { return VIPManager::ValidateVIPCard(); });
    BootSteps::notificationPrompt = Bind([]() -> Task<bool> {
        constexpr int askID = 0;
        co_return NotificationConsent::CanShowAskPermissionNativeDialog(askID) &&
            co_await NotificationConsent::ShowAskPermissionNativeDialog(askID) == Outcome::Failed;
    });
    ModalDialog_PurchaseVIP::Register();
    InterstitialOfferManager::showPack =
        Bind([](CardEventManager::EventDetails pack) -> Task<> { co_await ModalDialog_CardPack::Sell(std::move(pack)); });
    EventManager::AddListener("OnTutorialConsumed", Bind([](Component*, EventArguments* arguments) {
                                  const auto* lesson = dynamic_cast<const TutorialConsumedEventArgs*>(arguments);
                                  constexpr float signInDelay = 2; // in seconds
                                  if (lesson && lesson->Id == "supplyDrop" && ZubVantorSocialUserMonitor::CanTryStartSocialLogin())
                                      ZubVantorSocialUserMonitor::Instance()->TryStartSocialLogin(signInDelay);
                              }));
    MissionServices::isScreenIdle = Bind(&GetIsScreenIdle);
    MissionServices::areCardRewardsShown = Bind(&ModalDialog_CardReward_V2::IsActive);
    MissionServices::openOptions =
        Bind([](bool inMission) { return inMission ? ModalDialog_InGameOptions::Open() : ModalDialog_Options::Open(); });
    MissionServices::openConsumables = Bind(&ModalDialog_Consumables::Open);
    MissionServices::checkLevelUp = Bind([] { return CheckForAutoLevelUp(); });
    MissionServices::showLevelUp = Bind(&ShowLevelUpSequence);
    ShopServices::waitingSupplyDrop = Bind([]() -> std::string {
        if (!LootDropManager::Instance()->GetIsActive())
            return "";
        const auto chests = LootDropManager::Instance()->GetChests();
        return !chests.empty() && chests.back() == LootDropManager::ChestType::Epic ? "gachaSupplyDropE" : "gachaSupplyDrop";
    });
    EffectServices::canShowShadows = Bind([] { return DeviceSettings::PerfIsAtLeast(Hardware::iDevice::iPadMini2); });
}

void RegisterAssetFactories()
{
    GameAssetManager& assets = *GameAssetManager::Instance();
    assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
    assets.RegisterAssetFactory<WeaponFactory>("WP");
    for (const char* prefix : {"SE", "SE0", "SE1", "SE2", "SE3"})
        assets.RegisterAssetFactory<CharacterSkinEditor>(prefix);
}

} // namespace

void CreateManagers()
{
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
    ServerBoot::requestFiles = Bind(&RequestFiles);
    LiveTweaksManager::Create();
    ProfileManager::Create();
    BadWordChecker::isPlayerTrusted = Bind([] { return ProfileManager::Instance()->GetProfile().IsStaff(); });
    Zub::InputManager::Create();
    SingletonGlobals::CreateRegistered();
    SupplyServices();
    ConnectAnalytics();
    RegisterAssetFactories();
    ApplyLayerTable();
}
