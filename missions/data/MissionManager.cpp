/*
 * Keeps the campaign's regions and their missions, and takes the mission being played from its
 * start to its win or loss. The list of regions comes with the boot files, while the missions of a
 * region come by request and are stored under its name. Lookups read these stores and load nothing
 * themselves. OnMissionStart makes a mission the current one; changes of its criteria then go
 * through OnObjectiveCriteriaChanged, which ends in EndMission. A new boot drops the current
 * mission and the stores for regions and scoring, but not the counts of plays.
 */
#include "missions/data/MissionManager.h"

#include <cmath>

#include "ai/brain/AIBrainManager.h"
#include "analytics/AnalyticsDataManager.h"
#include "cards/CardDefinitionManager.h"
#include "cards/CardServices.h"
#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/loadouts/MissionBuffs.h"
#include "data/BootFiles.h"
#include "data/DataFileManager.h"
#include "data/PlayerPrefsHelper.h"
#include "data/ZubJson.h"
#include "engine/platform/Preferences.h"
#include "engine/sound/Sound.h"
#include "flow/MissionServices.h"
#include "flow/boot/BootSteps.h"
#include "flow/sessions/GameSession.h"
#include "flow/sessions/GameSessionController.h"
#include "flow/sessions/MissionCriteria.h"
#include "flow/sessions/MissionSounds.h"
#include "missions/EventServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/RegionMissions.h"
#include "missions/play/MissionInstance.h"
#include "missions/scenario/ScenarioInstance.h"
#include "missions/scenario/ScenarioManager.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/hud/GameHUDManager.h"
#include "vfx/look/RenderTargetManager.h"

namespace
{

const ServiceRegistration<MissionManager> service;
const BootFiles bootFiles(ProfileManager::idBoot4, &MissionManager::LoadDataBoot);
const BootFiles laterFiles(ProfileManager::idBoot4, &MissionManager::LoadDataPostBoot);

// Adds the event of each region up to the highest unlocked number. With 3 unlocked, regions 1 to 3
// add theirs and region 4 doesn't; a region with an empty uacEvent adds nothing.
const MilestoneSource milestones([](std::vector<std::string>& names) {
    const std::int64_t reached = ProfileManager::Instance()->MaxUnlockedRegion();
    for (const auto& region : MissionManager::Instance()->GetCampaignData()) {
        if (region->region <= reached && !region->uacEvent.empty())
            names.push_back(region->uacEvent);
    }
});

/// Below it, the player's preferences keep his last region for each type of mission.
std::string RegionStorageKey(std::string_view missionType)
{
    // For "rifle" this is "PrfRGN_rifle". Reading and writing both build the key here, so another
    // format would lose the regions that players have stored.
    return fmt::format("PrfRGN_{}", missionType);
}

// The result is true if the loading failed, and false for all other outcomes.
Task<bool> LoadRegionsOfBoot()
{
    const Reply reply = co_await Replied(MissionManager::Instance()->LoadBootRegionData(MissionWords::rifleMissionType));
    co_return reply.outcome == Outcome::Failed;
}

bool NamesSet(const MetaCampaignData& region, const std::string& set)
{
    const std::vector<std::string_view> sets = RegionMissions::GetSets(region);
    return std::ranges::find(sets, set) != sets.end();
}

/// The campaign knows the sets of all regions, whether they are loaded or not.
const MetaCampaignData* FindRegionOfSet(const MissionManager& missions, const std::string& set)
{
    // The pointer belongs to the campaign list and isn't shared with the caller, so it mustn't be
    // kept beyond the next boot or the next arrival of Campaign.JSON.
    for (const auto& region : missions.GetCampaignData())
        if (NamesSet(*region, set))
            return region.get();
    return nullptr;
}

// Both hooks for times ask for the current mission on each call and answer nullopt while there is
// none.
const HookFiller<MissionManager> answers[]{
    {BootSteps::regionData, &LoadRegionsOfBoot},
    {BootSteps::profileRegion, [](MissionManager& missions) { return missions.ProfileRegion(MissionWords::rifleMissionType); }},
    {ProfileManager::findRegion, &FindRegionOfSet},
    {CardServices::missionTimeLeft,
     [] { return MissionManager::Current() ? MissionManager::Current()->timeLimit.secondsLeft : std::nullopt; }},
    {CardServices::missionTime,
     [] { return MissionManager::Current() ? std::optional(MissionManager::Current()->missionTime) : std::nullopt; }},
};

} // namespace

MissionInstance* MissionManager::Current()
{
    // Null stands for a missing manager as well as for a missing mission, so callers need a single
    // check. The raw pointer doesn't keep the mission alive; currentMissionInstance does.
    const MissionManager* manager = NullableInstance();
    return manager ? manager->currentMissionInstance.get() : nullptr;
}

// ---- Boots

void MissionManager::OnCreate()
{
    // The mission is looked up when the event comes, so the equipment goes to whichever is current
    // then. Without one it is dropped.
    missionEquipped->Add(Bind([](const MissionEquipment& equipment) {
        if (MissionInstance* mission = Current())
            mission->equipment = equipment;
    }));
}

// The killing sprees stay until their file comes again, and playsSinceBoot stays too, so its
// counts run on through a second boot.
Task<> MissionManager::OnBootStart(int /*bootCount*/)
{
    currentMissionInstance = nullptr;
    metaCampaignData.clear();
    regions.clear();
    enemyScoringData.clear();
    ScenarioInstance::ForgetFiles();
    co_return;
}

void MissionManager::OnBootComplete(int /*bootCount*/)
{
    // Has to wait until the boot is complete: OnBootStart emptied the list that the check walks,
    // and with an empty list it would ask for nothing.
    CheckUnlockRegion();
}

void MissionManager::LoadDataBoot(IDataFileProvider& provider)
{
    provider.RequestDataFile2("Campaign.JSON", Bind(this, [](MissionManager& self, const std::string& json) {
                                  self.metaCampaignData.clear();
                                  // Each region becomes a shared constant object, so whoever got
                                  // one from GetCampaign can go on using it after the list was
                                  // replaced.
                                  for (MetaCampaignData& region : ZubJson::ToRequiredRecords<MetaCampaignData>(json, "Campaign.JSON"))
                                      self.metaCampaignData.push_back(std::make_shared<const MetaCampaignData>(std::move(region)));
                                  // Comes after the list was filled, so that the profile's
                                  // parameters are renewed with the new regions in place. If there
                                  // is no profile manager yet, nothing is renewed.
                                  if (ProfileManager::ValidInstance())
                                      ProfileManager::Instance()->RenewParameters();
                              }));
}

void MissionManager::LoadDataPostBoot(IDataFileProvider& provider)
{
    provider.RequestDataFile2("EnemyScoring.JSON", Bind(this, [](MissionManager& self, const std::string& json) {
                                  self.enemyScoringData.clear();
                                  // If two records have the same deckName, the first stays and the
                                  // second is ignored.
                                  for (const EnemyScoringData& deck : ZubJson::ToRecords<EnemyScoringData>(json, "EnemyScoring.JSON"))
                                      self.enemyScoringData.try_emplace(deck.deckName, std::make_shared<const EnemyScoringData>(deck));
                              }));
    provider.RequestDataFile2("ArenaKillingSpree.JSON", Bind(this, [](MissionManager& self, const std::string& json) {
                                  // The methods for killing sprees need the records in ascending
                                  // order of kills, and nothing here sorts them. The whole list is
                                  // replaced, so a pointer from GetKillingSpreeData doesn't
                                  // outlast another load.
                                  self.killingSpreeData = ZubJson::ToRecords<KillingSpreeData>(json, "ArenaKillingSpree.JSON");
                              }));
}

// ---- What missions there are

std::shared_ptr<const MetaCampaignData> MissionManager::GetCampaign(std::string_view region)
{
    const auto found = std::ranges::find_if(metaCampaignData, [&](const auto& each) { return each->regionID == region; });
    return found == metaCampaignData.end() ? nullptr : *found;
}

// With regions 1, 2 and 5, an index of 4 gives region 2, and 0 gives null. The order of the file
// matters only between equal numbers, where the first stays.
std::shared_ptr<const MetaCampaignData> MissionManager::GetCampaignRegionHighestLE(std::int64_t regionIndex) const
{
    std::shared_ptr<const MetaCampaignData> highest;
    for (const auto& region : metaCampaignData)
        if (region->region <= regionIndex && (!highest || region->region > highest->region))
            highest = region;
    return highest;
}

std::vector<std::string> MissionManager::RegionIDs() const
{
    std::vector<std::string> ids;
    for (const auto& region : metaCampaignData)
        ids.push_back(region->regionID);
    return ids;
}

std::int32_t MissionManager::RegionIDToNum(std::string_view region)
{
    const auto campaign = GetCampaign(region);
    return campaign ? campaign->region : -1;
}

std::shared_ptr<const MetaMissionData> MissionManager::MissionData(std::string_view region, std::string_view set, std::string_view mission)
{
    // Null doesn't tell whether the region isn't loaded or the mission doesn't exist in it.
    const RegionMissions* missions = regions.TryGet(region);
    return missions ? missions->Find(set, mission) : nullptr;
}

std::string MissionManager::MissionHashToRegionID(std::string_view set) const
{
    // Looks only at loaded regions, unlike FindRegionOfSet, which asks the campaign.
    for (const auto& [region, missions] : regions)
        if (missions.sets.contains(set))
            return region;
    return {};
}

const MetaUserStageData* MissionManager::MissionUserStageData(std::string_view set, std::string_view mission)
{
    return ProfileManager::Instance()->GetMissionStatOrBlank(set).stageData.TryGet(mission);
}

std::shared_ptr<const EnemyScoringData> MissionManager::GetScoringData(std::string_view deck)
{
    const auto* data = enemyScoringData.TryGet(deck);
    return data ? *data : nullptr;
}

// ---- Loading regions

std::shared_ptr<RequestHandle> MissionManager::LoadRegionData(const std::string& region)
{
    const auto provider = DataFileManager::Instance()->CreateDataFileProvider("Region:" + region);
    // The name is captured as a copy, because the caller's string may be gone when the file
    // arrives.
    provider->RequestDataFile2(
        region + ".JSON", Bind(this, [region](MissionManager& self, const std::string& json) { self.OnRegionDataLoaded(region, json); }));
    return std::dynamic_pointer_cast<RequestHandle>(provider->Finalize());
}

std::shared_ptr<RequestHandle> MissionManager::LoadRegionData(std::vector<std::string> wanted)
{
    auto all = std::make_shared<RequestHandle>("LoadRegionDataMulti");
    // The routine shares the handle with the caller, so it can still complete it if the caller
    // lets go.
    StartRoutine(LoadRegions(all, std::move(wanted)));
    return all;
}

// The parameters are values, not references, since the coroutine goes on after its caller has
// returned.
Task<> MissionManager::LoadRegions(std::shared_ptr<RequestHandle> all, std::vector<std::string> regions)
{
    for (const std::string& region : regions) {
        const auto request = Instance()->LoadRegionData(region);
        co_await request;
        // Here true means failure: the common handle fails with this request, and the remaining
        // regions aren't asked for. Those that were loaded before it stay.
        if (request->AckResponse())
            co_return all->FailWith(*request);
    }
    // An empty list comes straight here and counts as a success.
    all->Complete();
}

std::shared_ptr<RequestHandle> MissionManager::LoadBootRegionData(std::string_view missionType)
{
    // A set, so that a region that was both last played and has an event running is loaded once.
    Set<std::string> wanted{ProfileRegion(missionType)};
    for (const std::string& region : EventServices::eventRegions())
        wanted.insert(region);
    return LoadRegionData(std::vector<std::string>(wanted.begin(), wanted.end()));
}

void MissionManager::OnRegionDataLoaded(const std::string& region, std::string_view json)
{
    // The right side of the assignment is evaluated first, so if Read throws there is neither an
    // empty entry nor a lost earlier copy. The campaign's record may be null, if the list doesn't
    // have the region.
    regions[region] = RegionMissions::Read(json, GetCampaign(region).get(), CardDefinitionManager::GetCatalogue());
}

// ---- The player's way through the regions

std::string MissionManager::ProfileRegion(std::string_view missionType)
{
    const std::string& first = MetaConstsManager::metaConsts->defaultRegion;
    const std::string last = PlayerPrefsHelper::ReadString(RegionStorageKey(missionType), first);
    // With an empty list the stored region can't be checked and is returned as it is. This also
    // guarantees that the list has a front for the last line, which is used if not even the
    // default region exists.
    if (metaCampaignData.empty() || GetCampaign(last))
        return last;
    // The game no longer has that region, and couldn't boot with it. Or the server's constants haven't come.
    return GetCampaign(first) ? first : metaCampaignData.front()->regionID;
}

// Each type of mission has its own key, so playing one type doesn't move the player's region in
// another.
void MissionManager::WriteProfileMission(std::string_view missionType, std::string_view region)
{
    PlayerPrefsHelper::WriteString(RegionStorageKey(missionType), std::string(region));
    Preferences::Save();
}

// Sends one request at most. If two regions above the highest unlocked one meet their criteria,
// the one that stands first in the list is asked for, and the other has to wait for a later call.
bool MissionManager::CheckUnlockRegion()
{
    ProfileManager& player = *ProfileManager::Instance();
    const bool isOtherFlow = MetaConstsManager::metaConsts->expm10Data.Value() == "test1";
    for (const auto& region : metaCampaignData) {
        // Players of the "test1" group have a criterion of their own, but a region that leaves it
        // empty falls back to the common one.
        const std::string& criterion = isOtherFlow && !region->unlockCriteria3.empty() ? region->unlockCriteria3 : region->unlockCriteria;
        if (region->region <= player.MaxUnlockedRegion() || !player.EvaluateExpressionBool(criterion))
            continue;
        // The answer comes later, so the number is captured by value, and the true returned below
        // only says that a request was sent. newRegion is set only if neither check reports a
        // failure; the broadcast goes out in both cases.
        RequestUnlockRegion(region->region, Bind(this, [number = region->region](MissionManager& self, RequestHandle& request) {
                                if (!request.AckResponse() && !request.ResponseFail())
                                    self.newRegion = number;
                                MissionServices::regionUnlocked->Broadcast("regionUnlocked");
                            }));
        return true;
    }
    return false;
}

// ---- Killing sprees

const KillingSpreeData* MissionManager::GetKillingSpreeData(int kills) const
{
    // Buffs can give a fraction, which is cut off: 4 kills raised to 4.8 still count as 4.
    const auto count =
        static_cast<int>(std::floor(BuffManager::Instance()->ModifyStat(static_cast<float>(kills), BuffManager::ArenaKillingSpreeHash)));
    // The last match wins, which is the highest only in an ascending list. With sprees at 3, 5 and
    // 10, a count of 7 gives the one at 5, and a count of 2 gives null.
    const KillingSpreeData* reached = nullptr;
    for (const KillingSpreeData& spree : killingSpreeData)
        if (spree.kills <= count)
            reached = &spree;
    return reached;
}

int MissionManager::GetNextKillingSpreeLevel(int currKills) const
{
    // Strictly greater, so with sprees at 3, 5 and 10 a count of 5 gives 10, and 10 gives 10
    // again. Buffs play no part here, unlike in GetKillingSpreeData.
    const auto next = std::ranges::find_if(killingSpreeData, [&](const KillingSpreeData& spree) { return spree.kills > currKills; });
    return next == killingSpreeData.end() ? currKills : next->kills;
}

int MissionManager::GetKillingSpreeTier(int currKills) const
{
    // The position of the first spree not yet reached equals the number of those reached: with 3,
    // 5 and 10, a count of 7 gives 2, and 10 gives 3.
    const auto next = std::ranges::find_if(killingSpreeData, [&](const KillingSpreeData& spree) { return spree.kills > currKills; });
    return static_cast<int>(next - killingSpreeData.begin());
}

void MissionManager::IncKillingSpreeLevel()
{
    // Without a limit for the weapon there is no step at all, rather than one without bounds.
    const std::optional<int> limit = MissionInstance::GetWeaponMaxKillingSpree();
    if (!currentMissionInstance || !limit)
        return;
    MissionInstance& mission = *currentMissionInstance;
    // Jumps to the next threshold, not by one kill. With sprees at 3, 5 and 10 and a limit of 8, a
    // count of 4 becomes 5, then 8, and stays there.
    mission.killingSpree = std::min(GetNextKillingSpreeLevel(mission.killingSpree), *limit);
    mission.bestKillingSpree = std::max(mission.bestKillingSpree, mission.killingSpree);
    // Follows from the best count, so it must come after that was raised.
    mission.bestKillingSpreeTier = GetKillingSpreeTier(mission.bestKillingSpree);
}

// ---- While one is played

std::string_view MissionManager::GetProjectileCameraID()
{
    // Without a current mission it is the campaign's camera.
    return currentMissionInstance && (currentMissionInstance->IsPVP() || currentMissionInstance->IsArena()) ? "Camera01"
                                                                                                            : "Camera01_Campaign";
}

MissionManager::FailText MissionManager::GetObjectiveFailText(const MissionInstance& mission)
{
    // Sniping is asked about before deaths, so if both counts are above 0 the player reads that he
    // was sniped.
    if (mission.objectives.GetCriteriaParameterValue(MissionCriteria::criteriaState_playerSniped) > 0)
        return {.text = "TX_ObjFail_Sniped", .reason = "sniped:" + mission.killerEnemyID};
    if (mission.objectives.GetCriteriaParameterValue(MissionCriteria::criteriaState_playerDeaths) > 0) {
        const ThemeManager::Theme theme = ThemeManager::GetThemeFromMissionType(mission.MissionType());
        return {.text = mission.IsEvent() ? std::string(ThemeManager::GetTextKey_ObjectiveFail(theme)) : "TX_ObjFail_Killed",
                .reason = "killed:" + mission.killerEnemyID};
    }
    // Neither sniped nor killed: the text is that of the first objective, and the reason carries
    // it after "other:".
    const std::string text = mission.objectives.ObjectiveFailText(0);
    return {.text = text, .reason = "other:" + text};
}

void MissionManager::OnObjectiveCriteriaChanged(MissionInstance& mission)
{
    // Only the first objective can win the mission, while the failure of any one loses it.
    const bool isWon = mission.objectives.ObjectivePass()[0];
    const bool isLost = std::ranges::count(mission.objectives.ObjectiveFail(), true) > 0;
    const ScenarioManager* scenario = ScenarioManager::Instance();
    // Decides when one change both wins and loses. Normally that is a loss; it is a win only if
    // there is a scenario that puts success first.
    const bool successFirst = scenario && scenario->prioritiseSuccessEvaluation;
    if (isWon && (successFirst || !isLost)) {
        // Criteria can still change while the mission is ending or its last shot is shown. No win
        // is reported from here then.
        if (mission.missionEnding || LastShot::IsShown())
            return;
        EndMission(true, "");
    } else if (isLost) {
        LoseMission(GetObjectiveFailText(mission));
    }
}

void MissionManager::LoseMission(const FailText& why)
{
    GameHUDManager::Instance()->ShowSnipedHUD(why.text, false, true);
    EndMission(false, why.reason);
}

void MissionManager::EndMission(bool win, const std::string& reason)
{
    GameSessionController::OnMissionComplete(win, MenuModes::noMode, reason);
    // Stays set after the end; OnMissionStart clears it for the next mission.
    AIBrainManager::Instance()->globalBrainUpdateSuspended = true;
    GameSession::SuspendSpawnPartition();
}

int MissionManager::PlaysSinceBoot(const MissionInstance& mission) const
{
    // A mission that wasn't started gives 0, and asking adds no entry.
    const int* count = playsSinceBoot.TryGet(mission.TrackingKey());
    return count ? *count : 0;
}

void MissionManager::OnMissionStart(SessionMission& started)
{
    // Sessions of other kinds are ignored, and the current mission stays as it was.
    auto* mission = dynamic_cast<MissionInstance*>(&started);
    if (!mission)
        return;
    // The mission must already be owned by a shared pointer, or shared_from_this throws.
    currentMissionInstance = mission->shared_from_this();
    // What follows is changed by what the player takes along.
    BuffManager::Instance()->RegisterMissionType(mission->MissionType(), mission->IsRaidBossEvent());
    InitialiseMissionPerks(mission->MissionType(), mission->MinimumWeaponType());
    mission->ResetCounts();
    mission->scorecard.CreateMissionScorecard();
    if (ScenarioManager* scenario = ScenarioManager::Instance())
        mission->SetAlertTimer(scenario->GetAlertTimer());
    ResetSounds(*mission);
    // Stored at the start, so a mission that is broken off also counts as the last one played.
    WriteProfileMission(mission->MissionType(), mission->regionHash);
    // Var gives 0 for a missing name, so the torch needs a value other than 0.
    RenderTargetManager::OnMissionStart(mission->missionHash, mission->stageHash,
                                        mission->GetMissionData()->resolvedMissionVariables.Var(MissionVariables::enableTorch) != 0);
    AIBrainManager::Instance()->globalBrainUpdateSuspended = false;
    // A new key begins at 0, so the first start makes it 1.
    ++playsSinceBoot[mission->TrackingKey()];
}

void MissionManager::ResetSounds(const MissionInstance& mission) const
{
    // The reset comes first, so that it can't undo the switch and the ambience set after it.
    ResetMissionSounds();
    Sound::SetSwitch("Env_Switch", mission.GetMissionData()->tambloEnvSwitch);
    Sound::Play(mission.GetMissionData()->missionAmbience);
}

#include "missions/data/MissionManager.described.h"
