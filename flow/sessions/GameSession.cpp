#include "flow/sessions/GameSession.h"

#include "core/IProgress.h"
#include "core/WaitingMark.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/SessionMission.h"
#include "flow/sessions/SessionScenario.h"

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

void GameSession::AddProgressKeys(IProgress& progress)
{
    for (const char* group : {"gs0", "gs1", "gs2", "gs3", "gs4"})
        progress.AddProgressGroup("GSX", group);
}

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

GameSession::GameSession(const GameSession& original, const Remake& how)
    : ZubYieldInstruction("GameSession : GS"), aliasedMissionInstance(original.aliasedMissionInstance),
      pvpMatchDefinition(original.pvpMatchDefinition), levelDefinitionKey(original.levelDefinitionKey), failTargetMode(how.failTarget),
      startAliasedMatch(how.startAliasedMatch.value_or(original.startAliasedMatch)), mergeAssets(how.merge), userData(original.userData)
{
    if (const auto& mission = original.CheckMission()) {
        referenceMissionInstance = mission->BeginAnew();
        if (how.useMissionInstance)
            missionInstance = mission->BeginAnew();
        scenarioInstance = mission->MakeScenario(how.startScenario, how.merge);
        levelDefinitionKey = mission->MissionLocation();
    }
}

GameSession::GameSession(std::vector<std::string> packs) : ZubYieldInstruction("GameSession DownloadPacks"), overridePacks(std::move(packs))
{
}

void GameSession::PromoteScenarioInstance()
{
    scenarioInstance = missionInstance->MakeScenario(true, false);
}

std::any GameSession::GetUserData(const std::string& key) const
{
    const auto found = userData->find(key);
    return found == userData->end() ? std::any() : found->second;
}

Task<> GameSession::Start(std::shared_ptr<IProgress> /*progress*/, std::uint32_t /*assetIncludes*/, bool goesOn)
{
    if (goesOn && !missionInstance)
        PromoteMissionInstance();
    co_await NextFrame{};
}

void GameSession::UpdateSession()
{
    if (missionInstance)
        missionInstance->UpdateMission();
}

void GameSession::LateUpdateSession()
{
    if (missionInstance)
        missionInstance->LateUpdateMission();
}

Task<> GameSession::SuspendSessionAsync()
{
    co_await EndOfFrame{};
}

void GameSession::Release(bool unload)
{
    GameSessionController::Instance()->StartCoroutine(ReleaseSession_Async(unload));
}

Task<> GameSession::ReleaseSession_Async(bool /*unload*/)
{
    const WaitingMark waiting(shared_from_this());
    GameSessionController::OnSessionReleaseBegin(*this);
    co_await EndOfFrame{};
    GameSessionController::OnSessionReleaseEnd(*this);
    co_await EndOfFrame{};
}
