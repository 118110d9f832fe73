/*
 * Puts each player's figure at a point of the level, round after round, and takes it away again.
 * OnScenarioDataLoaded fills places, the points open to each player; after that the MatchStage
 * events bound in OnCreate drive the work. PrepareRound draws a point from places into placed and
 * spawns figure, linked items and decoy; StartRound, EndRound and ClearRound follow. ClearRound
 * releases by placed and decoys, so a spawn that neither leads to would stay. The same reckoning
 * of places keeps the intro camera away from the next figures.
 */
#include "pvp/level/MatchLevel.h"

#include "ai/brain/AIBrain.h"
#include "core/ObjectPoolManager.h"
#include "core/Rand.h"
#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "flow/FlowServices.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "levelscript/messages/Messager.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "pvp/PVPManager.h"
#include "pvp/level/MatchConditions.h"
#include "pvp/match/MatchStage.h"
#include "pvp/match/PVPMatch.h"
#include "pvp/replicas/ReplicaManager.h"
#include "ui/hud/GameHUDManager.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/WeaponController.h"

namespace
{

const ServiceRegistration<MatchLevel> service;

std::vector<ReplicaKey> GetPlayers(const PVPMatch& match)
{
    std::vector<ReplicaKey> players;
    for (const MetaPvPProfile& profile : match.PVPSearch()->profiles)
        players.push_back(profile.ReplicaKey());
    return players;
}

/// At his place next to the one where he is. Null if he has no decoy here.
std::shared_ptr<SMk_Player> FindDecoyPoint(const PVPMatch& match, const ReplicaKey& player, int place, ScenarioManager& scenario)
{
    const MetaPvPProfile* profile = match.Profile(player);
    return profile && !profile->IsMe() && profile->Buffs().decoyTime > 0 ? scenario.FindClosestPlayerSpawn(player, place) : nullptr;
}

/// Nobody holds them any more, so they don't go with the figures.
void RemoveDroppedWeapons()
{
    for (WeaponController* weapon : World::FindAllLoaded<WeaponController>())
        if (weapon->GetSceneObject().IsActive() && weapon->Modes().CurrentMode() == static_cast<int>(WeaponController::WeaponMode::Drop))
            ObjectPoolManager::Destroy(&weapon->GetSceneObject());
}

/// His body, in place of his arms: so he sees himself at his place while others film him.
void ShowPlayerFromOutside(bool shows)
{
    if (PlayerController* player = PlayerController::GetActivePlayer())
        player->SetReplicaRenderState(shows, true);
}

std::string Describe(Vector3 position)
{
    return fmt::format("({:.2f}, {:.2f}, {:.2f})", position.x, position.y, position.z);
}
// Through this hook OnScenarioDataLoaded is reached. It must have run before the first
// PrepareRound: without places nobody is spawned.
const HookFiller<MatchLevel> answer(FlowServices::adaptToMatch, &MatchLevel::OnScenarioDataLoaded);

} // namespace

int GetPlaceOfRound(std::span<const int> places, std::uint64_t seed, int round)
{
    // Replays the draws of the current cycle from its start, so nothing has to be remembered
    // between rounds. The generator is made anew with the same seed for each draw, so the index
    // depends only on the seed and on how many places are left. With three places, round 5 has (5
    // - 1) % 3 = 1, so two draws, and gets the same place as round 2. The places must not be
    // empty, as the remainder would divide by zero, and must stand in the same order in both
    // games.
    std::vector<int> left;
    int place = 0;
    const int cycle = static_cast<int>(places.size());
    for (int i = 0; i <= (round - 1) % cycle; ++i) {
        if (left.empty())
            left.assign(places.begin(), places.end());
        const auto drawn = left.begin() + Rand::RandClass(seed).RandomInt(static_cast<std::int32_t>(left.size()));
        place = *drawn;
        left.erase(drawn);
    }
    return place;
}

int MatchLevel::FindNextPlace(const PVPMatch& match, const MetaPvPProfile& profile, const std::vector<int>& points)
{
    // With paired spawners the first seat's pos seeds the draw for everyone, so lists of equal
    // length give the same index to both sides. The cast keeps a negative pos to its 32 bits
    // instead of spreading its sign over 64. The record counts the rounds that are over, hence the
    // + 1.
    const MetaPvPProfile& seeding = match.Definition()->pairedSpawners ? match.PVPSearch()->profiles.front() : profile;
    return GetPlaceOfRound(points, static_cast<std::uint32_t>(seeding.pos), match.PVPSearch()->round + 1);
}

void MatchLevel::OnCreate()
{
    MatchStage::roundPrepared->Add(Bind<&MatchLevel::PrepareRound>(this));
    MatchStage::introUpdated->Add(Bind<&MatchLevel::UpdateIntroCamera>(this));
    MatchStage::roundStarted->Add(Bind<&MatchLevel::StartRound>(this));
    MatchStage::roundEnded->Add(Bind<&MatchLevel::EndRound>(this));
    MatchStage::roundCleared->Add(Bind<&MatchLevel::ClearRound>(this));
    ConditionMatches();
}

bool MatchLevel::OnScenarioDataLoaded(SessionScenario& loaded)
{
    const PVPMatch* match = PVPManager::Instance()->SessionMatch().get();
    const auto* scenario = dynamic_cast<const ScenarioInstance*>(&loaded);
    if (!match || !scenario || !scenario->GetScenarioData())
        return false;
    // Points noted for an earlier scenario mean nothing in this one, so they are forgotten without
    // being released.
    placed.clear();
    decoys.clear();
    places = ConditionForPVP(*scenario->GetScenarioData(), *match);
    // A player whom ConditionForPVP has left out has no entry here, so he causes no error;
    // SpawnPlayerItems passes him over later.
    for (const auto& [player, points] : places)
        if (points.empty())
            throw std::runtime_error(
                fmt::format("The level {} has no place for {}", scenario->GetScenarioData()->scenarioID, match->ClientName(player)));
    return true;
}

std::optional<int> MatchLevel::GetPlace(const ReplicaKey& player) const
{
    const int* place = placed.TryGet(player);
    return place ? std::optional(*place) : std::nullopt;
}

// ---- Figures come

void MatchLevel::PrepareRound(PVPMatch& match)
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    if (!scenario)
        return;
    aimBlend.reset();
    const std::vector<ReplicaKey> players = GetPlayers(match);
    for (const ReplicaKey& player : players)
        SpawnPlayerItems(match, player, *scenario);
    // A decoy is looked up from the place that SpawnPlayerItems has put into placed, so this can't
    // come before the first loop.
    for (const ReplicaKey& player : players)
        TrySpawnDecoy(match, player, *scenario);
    // For the other rounds ClearRound has already set the camera.
    if (match.PVPSearch()->round == 0 || match.IsResumed())
        SpawnIntroCamera(match, *scenario);
    for (const ReplicaKey& player : players)
        OnSpawnsComplete(player, *scenario);
    ShowPlayerFromOutside(true);
}

void MatchLevel::SpawnPlayerItems(PVPMatch& match, const ReplicaKey& player, ScenarioManager& scenario)
{
    const std::vector<int>* points = places.TryGet(player);
    const MetaPvPProfile* profile = match.Profile(player);
    // Whoever is in placed already has his point, so a second call before ClearRound doesn't spawn
    // him twice.
    if (!points || points->empty() || !profile || placed.contains(player))
        return;
    const int place = FindNextPlace(match, *profile, *points);
    // Noted before the spawn, so ClearRound releases the place even if its point isn't found
    // below.
    placed[player] = place;
    const std::vector<SceneObject*> figures = scenario.ForcePlayerSpawn(place, false, -1);
    const auto point = scenario.FindPlayerSpawnByMarkupPointID(place);
    if (!point) {
        match.PVPLog("Spawn / objects null");
        return;
    }
    if (!figures.empty() && figures.front())
        match.PVPLog(fmt::format("Spawn : {} {} {} - Spawned {}", place, point->markupID, Describe(point->markUpPos),
                                 Describe(figures.front()->GetTransform().GetPosition())));
    (profile->IsMe() ? match.userSpawnPoints : match.enemySpawnPoints).push_back(point->markupID);
    for (const std::string& item : FindLinkedItems(*scenario.GetLoadedScenarioData(), *point))
        scenario.SpawnManaged(item);
}

/// A second figure of the other one.
void MatchLevel::TrySpawnDecoy(const PVPMatch& match, const ReplicaKey& player, ScenarioManager& scenario)
{
    const std::optional<int> place = GetPlace(player);
    const auto point = place ? FindDecoyPoint(match, player, *place, scenario) : nullptr;
    if (!point || point->enemyIDs.empty())
        return;
    // What makes it look like him stays, such as his weapon.
    point->PushBinding({point->enemyIDs.front()}, player, {}, std::nullopt);
    // The point belongs to the scenario and is used again, so its preset and binding are changed
    // only around the spawn call and then put back. Only the first of its figures is bound.
    const std::string preset = std::exchange(point->aiPreset, "player_pvp_decoy");
    scenario.ForcePlayerSpawn(point->markupPointID, false, 1);
    point->aiPreset = preset;
    point->PopBinding();
    decoys.push_back(point->markupPointID);
}

void MatchLevel::OnSpawnsComplete(const ReplicaKey& player, ScenarioManager& scenario) const
{
    // Goes from the place to the point and on to its linked items, as SpawnPlayerItems did, so
    // that the same spawns hear of the round, as far as they have a brain and a marker.
    const std::optional<int> place = GetPlace(player);
    const auto point = place ? scenario.FindPlayerSpawnByMarkupPointID(*place) : nullptr;
    if (!point)
        return;
    const auto tell = [](const SMk_Spawn& spawn) {
        if (const MarkUp* marker = spawn.GetBrain() ? spawn.MarkUpVal() : nullptr)
            Messager::Get(marker->GetSceneObject()).MessageSend("ROUNDSPAWN");
    };
    tell(*point);
    for (const std::string& item : FindLinkedItems(*scenario.GetLoadedScenarioData(), *point))
        if (const auto spawn = scenario.FindSpawnByMarkupID(item))
            tell(*spawn);
}

void MatchLevel::StartRound(PVPMatch& match)
{
    ShowPlayerFromOutside(false);
    for (const ReplicaKey& player : GetPlayers(match))
        for (const auto& replica : ReplicaManager::Instance()->ReplicaInterfaces(player))
            if (AIBrain* brain = replica->Brain())
                brain->ForceTaggingRefresh(); // Before the match was on, he had no name.
}

void MatchLevel::RestoreOpponents(const PVPMatch& match)
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    for (const auto& [player, place] : placed) {
        const IPVPReplica* replica = player == match.MyKey() ? nullptr : ReplicaManager::Instance()->ReplicaInterface(player);
        if (!scenario || !replica || !replica->IsDead())
            continue;
        // The same place is used again, so it is released before the new spawn. Dropped weapons go
        // in between, so that the dead figure's weapon doesn't lie beside the new one. placed
        // stays as it is, and ClearRound still finds him.
        scenario->ReleasePlayerSpawn(place);
        RemoveDroppedWeapons();
        scenario->ForcePlayerSpawn(place, false, -1);
    }
}

// ---- The round is over

void MatchLevel::SetAimCameraOverride(const AimBlend& blend, SceneObject* target)
{
    // Only kept here, for EndRound. aimBlend alone tells whether a shot was noted in this round:
    // PrepareRound and ClearRound reset it but leave aimTarget, so the target mustn't be used
    // without it.
    aimBlend = blend;
    aimTarget = target;
}

void MatchLevel::EndRound(PVPMatch& /*match*/, const RoundResult& result)
{
    if (!result.isWon || !result.isBannerShown || !aimBlend || !aimTarget)
        return;
    CameraManager::Instance()->SetCameraFocus(aimTarget, *aimBlend);
    if (PlayerController* player = PlayerController::GetActivePlayer())
        HoldStill(*player);
}

void MatchLevel::ClearRound(PVPMatch& match)
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    // This and the aim are cleared even when no scenario is left.
    GameHUDManager::Instance()->ReleaseEnemyHUDs();
    aimBlend.reset();
    if (!scenario)
        return;
    // The exchange leaves placed empty. SpawnPlayerItems skips whoever is still in it, so without
    // this nobody would come in the next round.
    for (const auto& [player, place] : std::exchange(placed, {})) {
        scenario->ReleasePlayerSpawn(place);
        if (const auto point = scenario->FindPlayerSpawnByMarkupPointID(place))
            for (const std::string& item : FindLinkedItems(*scenario->GetLoadedScenarioData(), *point))
                scenario->ReleaseSpawn(item);
    }
    for (const int decoy : std::exchange(decoys, {}))
        scenario->ReleasePlayerSpawn(decoy);
    RemoveDroppedWeapons();
    SpawnIntroCamera(match, *scenario);
}

// ---- The camera that looks around between two rounds

/// At one of the players' places, but not amid a figure.
void MatchLevel::SpawnIntroCamera(const PVPMatch& match, ScenarioManager& scenario)
{
    constexpr Vector3 eyes{0, 2.4f, 0}; // Well over what players stand behind.
    Transform* camera = CameraManager::Instance()->GetCameraTransform(CameraManager::cameraMissionIntro);
    introCameraBlend = 0;
    // A copy, so the scenario's own list keeps the points that are taken out below.
    std::vector<std::shared_ptr<SMk_Player>> free = scenario.playerSpawners;
    for (const MetaPvPProfile& profile : match.PVPSearch()->profiles) {
        const std::vector<int>* points = places.TryGet(profile.ReplicaKey());
        if (!points || points->empty())
            continue;
        // The same reckoning as in SpawnPlayerItems, made ahead of it. It holds as long as the
        // round count doesn't change in between.
        const int next = FindNextPlace(match, profile, *points);
        const auto beside = FindDecoyPoint(match, profile.ReplicaKey(), next, scenario);
        std::erase_if(free, [&](const auto& point) { return point->markupPointID == next || point == beside; });
    }
    if (!camera || free.empty())
        return;
    // Unlike the places, this draw isn't seeded from the match, so the two games may show
    // different views.
    const SMk_Player& point = *free[static_cast<std::size_t>(Rand::RandomInt(static_cast<std::int32_t>(free.size())))];
    camera->SetPosition(point.markUpPos + eyes);
    camera->SetRotation(Quaternion::Euler(point.markupRot));
}

void MatchLevel::UpdateIntroCamera(PVPMatch& /*match*/)
{
    // The first frame shows 50 degrees, after 16 seconds it is 47, and from 32 seconds on it stays
    // at 44, as the blend stops at 1. SpawnIntroCamera sets it back to 0.
    constexpr float widest = 50, narrowest = 44, duration = 32; // In degrees, and in seconds.
    if (Camera* camera = CameraManager::Instance()->GetCamera(CameraManager::cameraMissionIntro))
        camera->fieldOfView = Lerp(widest, narrowest, introCameraBlend);
    introCameraBlend = std::min(1.f, introCameraBlend + Time::delta / duration);
}

#include "pvp/level/MatchLevel.described.h"
