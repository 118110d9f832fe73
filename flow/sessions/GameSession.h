// GameSession.h: one piece of play, from its loading to its release: a mission, a match, a level alone, or what the menus show.
//
//     GameSessionController::SetNextSession(std::make_shared<GameSession>("Island"));
//     MenuController::TransitionToMode(MenuModes::inGame); // On the way there the session starts.
#pragma once

#include <any>
#include <cstdint>
#include <optional>
#include <vector>

#include "core/MenuModes.h"
#include "core/ZubYieldInstruction.h"
#include "engine/Map.h"

class ContentApplySession;
class IProgress;
class PVPMatchDefinition;
class RequestHandle;
class SceneSectionRoot;
class SessionMission;
class SessionScenario;
struct MenuModeData;

/// Waits while it starts, ends its mission or is released. GameSessionController starts it.
///
/// A mission may be loaded in two steps. A session that is made of another one loads its level and scenario, while the player still reads
/// about the mission. When he wants to play, PromoteMissionInstance and PromoteScenarioInstance follow, and its second start only begins
/// the mission.
class GameSession final : public ZubYieldInstruction, public std::enable_shared_from_this<GameSession>
{
public:
    // ---- What a start loads

    static constexpr std::uint32_t includePlayerWeaponsRifle = 1;
    static constexpr std::uint32_t includePlayerWeaponsAuto = 2;
    static constexpr std::uint32_t includePlayerWeaponsPistol = 4;
    static constexpr std::uint32_t includePlayerWeaponsShotgun = 8;
    static constexpr std::uint32_t includePlayerWeaponsAll = 15;
    static constexpr std::uint32_t includeMiscWeapons = 16;
    static constexpr std::uint32_t includeEnemyWeapons = 32;
    static constexpr std::uint32_t includeUIScenarioAssetsOnly = 64; ///< only what menus show of a scenario
    static constexpr std::uint32_t includeAllScenarioAssets = 128;
    static constexpr std::uint32_t includeLevelScene = 256;
    static constexpr std::uint32_t includeScenarioData = 512;
    static constexpr std::uint32_t includeScenarioNavData = 1024;
    static constexpr std::uint32_t includeProjectiles = 2048;
    static constexpr std::uint32_t includePlayerAssets = 4096;
    static constexpr std::uint32_t includeAll = ~includeUIScenarioAssetsOnly;

    static constexpr bool CanLoadAssets(std::uint32_t flags, std::uint32_t test) { return (flags & test) == test; }
    /// The types of weapons that are loaded for the player. Nothing if it's all of them.
    static std::optional<std::vector<std::string>> GetCrewWeaponTypeLoadFilters(std::uint32_t assetIncludes);

    /// Makes the groups known in which a start tells its progress.
    static void AddProgressKeys(IProgress& progress);

    // ---- Making one

    /// A level without a mission. With an empty key there is nothing to load. What is merged leaves the objects of the last session alone.
    explicit GameSession(std::string levelDefinitionKey, std::shared_ptr<SessionScenario> scenario = {}, bool merge = false);
    /// Plays that mission from its beginning. If the server refuses it, the player comes to the mode failTarget, or to the map.
    explicit GameSession(const SessionMission& mission, MenuModes failTarget = MenuModes::undefined);
    /// The match is played at the mission's place. It may stand in for a mission of the campaign.
    GameSession(const SessionMission& mission, std::shared_ptr<const PVPMatchDefinition> match,
                std::shared_ptr<SessionMission> aliasedMission = {}, bool startAliasedMatch = false);

    struct Remake {
        bool useMissionInstance = false;             ///< begins the mission, and doesn't only load for it
        bool startScenario = false;                  ///< see SessionScenario::StartScenario
        std::optional<bool> startAliasedMatch = {};  ///< as in the original if not given
        bool merge = false;                          ///< its assets come beside what is loaded
        MenuModes failTarget = MenuModes::undefined; ///< see above
    };
    /// The same mission again. Both share their user data.
    GameSession(const GameSession& original, const Remake& how);
    GameSession(const GameSession&) = delete;

    /// Only for its download: see UpdateSessionContent.
    explicit GameSession(std::vector<std::string> packs);

    void EnableFlowAnalytics() { logFlowAnalytics = true; }

    // ---- From start to release

    /// For GameSessionController. Ends when it can be played, or has failed. A session that goes on loads nothing, but begins its mission.
    Task<> Start(std::shared_ptr<IProgress> progress, std::uint32_t assetIncludes, bool goesOn);
    void UpdateSession() const;
    void LateUpdateSession() const;
    /// For GameSessionController: tells the server, queues the same mission as the next session, and leads the player to the mode.
    void EndMission(bool win, MenuModes targetMode, std::any request = {});
    /// The player leaves the level, which stays loaded.
    static Task<> SuspendSessionAsync();
    TaskHandle Release(bool unload);
    /// Sooner than at its release.
    Task<> UnloadSessionAssets(bool scenarioAssets, bool sceneAssets);

    /// What it plays is there, so that it can go on.
    bool IsLoaded() const { return isLoaded; }
    /// It couldn't be started.
    bool Error() const { return sessionError; }
    /// It couldn't be started, since a request has failed: the player is told of that, and the game boots again.
    bool RequestError() const { return requestError; }
    /// The server refused the mission, which is no error.
    bool Fail() const { return sessionFail; }
    MenuModes FailTargetMode() const { return failTargetMode; }

    // ---- What it plays. Any of these may be null.

    const std::string& LevelDefinitionKey() const { return levelDefinitionKey; }
    const std::shared_ptr<SessionMission>& MissionInstance() const { return missionInstance; }
    /// That for which it loads.
    const std::shared_ptr<SessionMission>& ReferenceMissionInstance() const { return referenceMissionInstance; }
    const std::shared_ptr<SessionMission>& AliasedMissionInstance() const { return aliasedMissionInstance; }
    const std::shared_ptr<SessionScenario>& ScenarioInstance() const { return scenarioInstance; }
    const std::shared_ptr<const PVPMatchDefinition>& GetPVPMatchDefinition() const { return pvpMatchDefinition; }

    /// Whether it plays that mission.
    bool VerifyMission(std::string_view region, std::string_view mission, std::string_view stage) const;

    void PromoteMissionInstance() { missionInstance = referenceMissionInstance; }
    void PromoteScenarioInstance();

    /// Why an offer is due after a mission that was lost, such as "DieAmmo", or "".
    std::string offerType;

    // ---- The level that is loaded

    /// Null if it has none, or several.
    static SceneSectionRoot* SectionRoot();
    /// False if there is no such section.
    static bool ShowNamedSceneSection(std::string_view id, bool state);
    static void ShowAllSceneSections(bool state);
    /// Figures other than the player stand still from now on.
    static void SuspendSpawnPartition();

    // ---- Content packs

    std::vector<std::string> SessionContentPacks() const;
    bool ContentUpdateRequired() const;
    /// Downloads the packs and makes their assets known; the level is unloaded before. The player may be asked about a large download.
    /// Returns what to wait for, and to stop it by. Null if this build downloads no packs.
    std::shared_ptr<ContentApplySession> UpdateSessionContent(const std::vector<std::string>& sessionPacks,
                                                              std::shared_ptr<IProgress> progress) const;

    // ---- Others

    /// Whether the player has to wait for the next session.
    static bool WaitForNextSession(const GameSession& next) { return !next.levelDefinitionKey.empty(); }

    /// Notes of those who made it, for others.
    void SetUserData(const std::string& key, std::any value) { (*userData)[key] = std::move(value); }
    /// Empty if there is none.
    std::any GetUserData(const std::string& key) const;

private:
    /// What this session plays, or loads for.
    const std::shared_ptr<SessionMission>& CheckMission() const { return missionInstance ? missionInstance : referenceMissionInstance; }

    /// Returns what needed no loading, for those who count it.
    Task<int> Load(std::shared_ptr<IProgress> progress, std::uint32_t assetIncludes, bool goesOn);
    void BindSessionContent() const;
    Task<> LoadLevel(std::shared_ptr<IProgress> progress) const;
    Task<int> LoadScenarioData(std::uint32_t assetIncludes) const;
    void ConditionScenario() const;
    Task<> BeginMission(std::shared_ptr<RequestHandle> request);
    Task<> EndMission_Async(bool win, MenuModeData target);
    Task<> LeaveMission(bool win, MenuModeData target);
    Task<> ReleaseSession_Async(bool unload);
    static Task<> UpdateSessionContent_Async(std::shared_ptr<ContentApplySession> applySession, std::shared_ptr<IProgress> progress);

    /// For arena missions, where many enemies look alike; 0 is for no limit.
    int MaxAssetsPerEnemy() const;
    std::string VariantKey() const;

    std::shared_ptr<SessionMission> missionInstance;
    std::shared_ptr<SessionMission> referenceMissionInstance;
    std::shared_ptr<SessionMission> aliasedMissionInstance;
    std::shared_ptr<SessionScenario> scenarioInstance;
    std::shared_ptr<const PVPMatchDefinition> pvpMatchDefinition;
    std::string levelDefinitionKey;
    std::optional<std::vector<std::string>> overridePacks;
    MenuModes failTargetMode = MenuModes::undefined;
    bool startAliasedMatch = false;
    bool mergeAssets = false;
    bool logFlowAnalytics = false;
    bool sessionError = false;
    bool requestError = false;
    bool sessionFail = false;
    bool isLoaded = false;
    std::shared_ptr<Map<std::string, std::any>> userData = std::make_shared<Map<std::string, std::any>>();
};
