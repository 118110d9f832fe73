/*
 * Makes play sessions, ends their missions and releases what they loaded. EndMission marks the
 * mission as over and starts a coroutine that tells the server, queues a remake of the session if
 * no other is pending, and leads the player to another mode. Release starts a coroutine too, which
 * clears the level, the pools and the spawned objects for the next session. The frame updates
 * depend on isLoaded, so it is cleared before the slow work begins. The section methods work on
 * the level scene that is loaded at the time, not on the state of one session.
 */
#include "flow/sessions/GameSession.h"

#include "content/GameAssetManager.h"
#include "content/game/GameAsset.h"
#include "core/Core.h"
#include "core/FlowAnalytics.h"
#include "core/ObjectPoolManager.h"
#include "core/SceneManager.h"
#include "core/WaitingMark.h"
#include "engine/animation/Animator.h"
#include "engine/sound/Sound.h"
#include "flow/FlowServices.h"
#include "flow/level/LevelController.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"
#include "flow/sessions/SessionScenario.h"
#include "player/ErrorManager.h"
#include "sceneio/scenes/SceneRoot.h"
#include "sceneio/scenes/SceneSection.h"
#include "server/RequestHandle.h"

namespace
{

/// Nothing to ask is a success.
Task<bool> Succeeds(std::shared_ptr<RequestHandle> request)
{
    co_return !request || (co_await Replied(request)).outcome != Outcome::Failed;
}

} // namespace

// No value means no filter, while an empty list means that none of the four types is wanted. Flags
// of 3 give automatic and rifle; 31 contains all bits of 15 and gives no value; 16 gives an empty
// list.
std::optional<std::vector<std::string>> GameSession::GetCrewWeaponTypeLoadFilters(std::uint32_t assetIncludes)
{
    if (CanLoadAssets(assetIncludes, includePlayerWeaponsAll))
        return std::nullopt;
    std::vector<std::string> types;
    for (const auto& [flag, type] : {std::pair(includePlayerWeaponsAuto, "automatic"), std::pair(includePlayerWeaponsRifle, "rifle"),
                                     std::pair(includePlayerWeaponsPistol, "pistol"), std::pair(includePlayerWeaponsShotgun, "shotgun")})
        if (CanLoadAssets(assetIncludes, flag))
            types.emplace_back(type);
    return types;
}

// ---- Making one

GameSession::GameSession(std::string levelDefinitionKey, std::shared_ptr<SessionScenario> scenario, bool merge)
    : ZubYieldInstruction("GameSession : " + levelDefinitionKey), scenarioInstance(std::move(scenario)),
      levelDefinitionKey(std::move(levelDefinitionKey)), mergeAssets(merge)
{
}

GameSession::GameSession(const SessionMission& mission, MenuModes failTarget)
    : ZubYieldInstruction("GameSession : " + mission.FlowAnalyticsKey()), missionInstance(mission.BeginAnew()),
      scenarioInstance(mission.MakeScenario(true, false)), levelDefinitionKey(mission.MissionLocation()), failTargetMode(failTarget)
{
}

GameSession::GameSession(const SessionMission& mission, std::shared_ptr<const PVPMatchDefinition> match,
                         std::shared_ptr<SessionMission> aliasedMission, bool startAliasedMatch)
    : GameSession(mission)
{
    pvpMatchDefinition = std::move(match);
    aliasedMissionInstance = std::move(aliasedMission);
    this->startAliasedMatch = startAliasedMatch;
}

// Unless useMissionInstance is set, missionInstance stays null: the remake loads for the reference
// mission, and UpdateSession does nothing until PromoteMissionInstance. Flags such as isLoaded,
// sessionFail and logFlowAnalytics aren't taken over. An original without a mission gives a
// session with its level key but no scenario.
GameSession::GameSession(const GameSession& original, const Remake& how)
    : ZubYieldInstruction("GameSession : GS"), offerType(original.offerType), aliasedMissionInstance(original.aliasedMissionInstance),
      pvpMatchDefinition(original.pvpMatchDefinition), levelDefinitionKey(original.levelDefinitionKey), failTargetMode(how.failTarget),
      startAliasedMatch(how.startAliasedMatch.value_or(original.startAliasedMatch)), mergeAssets(how.merge), userData(original.userData)
{
    const std::shared_ptr<SessionMission>& mission = original.CheckMission();
    if (!mission)
        return;
    referenceMissionInstance = mission->BeginAnew();
    if (how.useMissionInstance)
        missionInstance = mission->BeginAnew();
    scenarioInstance = mission->MakeScenario(how.startScenario, how.merge);
}

GameSession::GameSession(std::vector<std::string> packs) : ZubYieldInstruction("GameSession DownloadPacks"), overridePacks(std::move(packs))
{
}

// A session that only loads for the mission gives false, as the reference mission isn't looked at.
bool GameSession::VerifyMission(std::string_view region, std::string_view mission, std::string_view stage) const
{
    return missionInstance && missionInstance->regionHash == region && missionInstance->missionHash == mission &&
           missionInstance->stageHash == stage;
}

// Needs missionInstance, so in a remake that has only loaded, PromoteMissionInstance has to come
// first.
void GameSession::PromoteScenarioInstance()
{
    scenarioInstance = missionInstance->MakeScenario(true, false);
}

std::any GameSession::GetUserData(const std::string& key) const
{
    const std::any* value = userData->TryGet(key);
    return value ? *value : std::any();
}

// ---- The mission

void GameSession::UpdateSession() const
{
    if (missionInstance && isLoaded && !sessionFail)
        missionInstance->UpdateMission();
}

void GameSession::LateUpdateSession() const
{
    if (missionInstance && isLoaded && !sessionFail)
        missionInstance->LateUpdateMission();
}

void GameSession::EndMission(bool win, MenuModes targetMode, std::any request)
{
    FlowAnalytics::LogAnalyticsEvent("endMission", "");
    GameSessionController::OnMissionEnd(*missionInstance);
    missionInstance->missionStarted = false;
    GameSessionController::Instance()->StartCoroutine(EndMission_Async(win, {.mode = targetMode, .request = std::move(request)}));
}

Task<> GameSession::EndMission_Async(bool win, MenuModeData target)
{
    while (MenuController::GetMode() == MenuModes::noMode) // The mission was over before its screen was there. That waits for this session.
        co_await NextFrame{};
    // Set only after the loop: otherwise the screen would wait for this session, and the session
    // for the screen. shared_from_this throws unless a shared_ptr owns the session.
    const WaitingMark waiting(shared_from_this());
    try {
        co_await LeaveMission(win, std::move(target));
    } catch (const std::exception&) {
        Log::Exception(ToString());
        ErrorManager::Instance()->ShowError({ServerErrorType::MalformedData}); // Nothing else leads the player out of there.
    }
}

Task<> GameSession::LeaveMission(bool win, MenuModeData target)
{
    const std::shared_ptr<SessionMission> mission = missionInstance;
    // Runs beside the requests, so the player waits for the longer of the two and not for their
    // sum.
    const TaskHandle presentation = GameSessionController::Instance()->StartCoroutine((*FlowServices::showMissionEnd)());
    const bool isAnswered = co_await Succeeds(mission->RequestEndMission(win));
    if (isAnswered)
        mission->OnEndMissionAnswered(win);
    // Each request is only made if the one before it succeeded: after a failed end, neither scores
    // nor events are asked for.
    if (!isAnswered || !co_await Succeeds(mission->RequestMissionEndScores()) ||
        !co_await Succeeds((*FlowServices::requestMissionEvents)())) {
        GameSessionController::SetNextSession(nullptr); // The player is told, and the game boots again.
        co_return;
    }
    while (presentation.IsRunning())
        co_await NextFrame{};

    // A session that is already queued is kept, and offerType is dropped. Otherwise the remake
    // copies offerType, so the reason for the offer lives on in the next session, which only loads
    // until its mission is promoted.
    if (GameSessionController::PendingSession())
        offerType.clear();
    else
        GameSessionController::SetNextSession(std::make_shared<GameSession>(*this, Remake{.startAliasedMatch = false}));
    mission->OnMissionCompleteFinished();
    if (target.mode == MenuModes::missionComplete) // There the mission itself leads, once its result was seen.
        co_return;
    // An empty list sets no limit. If the list lacks the target, the UI session replaces the one
    // queued above, and the new target drops the request, which was meant for the other screen.
    const std::vector<MenuModes> screens = MenuController::EnumerateManagedModes();
    if (!screens.empty() && std::ranges::find(screens, target.mode) == screens.end()) { // From the map the player can always go on.
        GameSessionController::SetNextSession(MenuController::CreateUISession("Mission UI"));
        LevelController::SetMode(LevelController::Mode::ui);
        target = {.mode = MenuModes::map};
    }
    MenuController::TransitionToMode(target.mode, std::move(target.request));
}

// ---- Leaving the level

Task<> GameSession::SuspendSessionAsync()
{
    GameAssetManager::Instance()->ActivateLevelRoots(false);
    // ReleaseSession_Async switches this partition on again. The sounds are stopped after the end
    // of the frame, which also catches those that start until then.
    Zub::SceneManager::GetPartition(PartitionID::Spawned)->SetActive(false);
    co_await EndOfFrame{};
    Sound::Stop("Group/Sfx_Ingame");
    Sound::Stop("Group/Sfx_Ingame_Hud");
}

TaskHandle GameSession::Release(bool unload)
{
    // Cleared here and not in the coroutine, so UpdateSession and LateUpdateSession leave the
    // mission alone from this call on.
    isLoaded = false;
    return GameSessionController::Instance()->StartCoroutine(ReleaseSession_Async(unload));
}

Task<> GameSession::ReleaseSession_Async(bool unload)
{
    const WaitingMark waiting(shared_from_this());
    GameSessionController::OnSessionReleaseBegin(*this);
    co_await EndOfFrame{};
    if (LevelController::IsLevelPlaying()) // The next mission may be in the same level, which has to begin anew.
        LevelController::SetMode(LevelController::Mode::ui);
    GameAssetManager::Instance()->ActivateLevelRoots(false);
    // Without unload the level stays loaded but switched off, and the steps below still clear the
    // pools and the scenario.
    if (unload)
        co_await UnloadSessionAssets(true, true);
    GameSessionController::OnSessionReleaseEnd(*this);
    if (!mergeAssets)
        Zub::SceneManager::FlushPartitions();
    FlowServices::clearScenario->Broadcast("clearScenario");
    ObjectPoolManager::ReleaseAllPools();
    // SuspendSessionAsync may have switched it off. Left like that, what the next session spawns
    // there would stay inactive.
    Zub::SceneManager::GetPartition(PartitionID::Spawned)->SetActive(true);
    co_await EndOfFrame{};
}

// The instances go first, and the frame ends before the scenario's assets are unloaded. Unused
// assets come last, when the steps above have let go of theirs; that step runs even if both flags
// are false.
Task<> GameSession::UnloadSessionAssets(bool scenarioAssets, bool sceneAssets)
{
    isLoaded = false;
    if (scenarioAssets) {
        ObjectPoolManager::ReleaseAllPools();
        Zub::SceneManager::FlushPartitions();
        co_await EndOfFrame{};
        if (scenarioInstance)
            co_await scenarioInstance->UnloadScenarioAssets();
        FlowServices::clearScenario->Broadcast("clearScenario");
    }
    if (sceneAssets)
        co_await GameAssetManager::Instance()->UnloadLevelDataAsync();
    co_await Core::UnloadUnusedAssets();
}

// ---- What is in the level

SceneSectionRoot* GameSession::SectionRoot()
{
    const Scene* level = GameAssetManager::Instance()->LevelScene();
    SceneSectionRoot* found = nullptr;
    for (const Transform* root : level ? level->GetRoots() : std::span<Transform* const>()) {
        auto* sections = root->GetSceneObject().GetComponent<SceneSectionRoot>();
        if (!sections || !root->GetSceneObject().GetComponent<SceneRoot>())
            continue;
        // Two matching roots give null and not the first one, so callers treat an ambiguous level
        // like one without sections.
        if (found) {
            Log::Error("Multiple SceneSectionRoot components found");
            return nullptr;
        }
        found = sections;
    }
    return found;
}

bool GameSession::ShowNamedSceneSection(std::string_view id, bool state)
{
    const SceneSectionRoot* sections = SectionRoot();
    return sections && sections->ShowNamedSection(id, state);
}

void GameSession::ShowAllSceneSections(bool state)
{
    if (const SceneSectionRoot* sections = SectionRoot())
        sections->ShowAllSections(state);
}

// Only the animators stop, while the objects stay active. Figures that are spawned later aren't
// affected, and nothing here switches the animators on again.
void GameSession::SuspendSpawnPartition()
{
    const SceneObject* spawned = Zub::SceneManager::GetPartition(PartitionID::Spawned);
    for (const IGameAssetInstance* figure : spawned->GetComponentsInChildren<IGameAssetInstance>(false))
        if (Animator* animator = figure->GetAnimator(); animator && !(*FlowServices::isPlayer)(figure->GetRoot()))
            animator->SetEnabled(false);
}
