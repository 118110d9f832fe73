/*
 * Turns the campaign's sets and the player's results into the pins and strands of the map. GetPins
 * chooses the sets, GetOrder lists the parts of one of them, and GetBossStrand2 expands these into
 * missions, sorted by whether they are won. The lookups by mission ID build such strands again
 * rather than keep them, so positions shift as the player wins. Calls without a region use the one
 * in MissionSelection. MetaMissionData calls back into this code for its titles, which is why
 * strands can be built without names.
 */
#include "missions/data/BossStrandHelper.h"

#include <algorithm>

#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "flow/LessonServices.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/play/MissionInstance.h"
#include "player/MetaMissions.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextTokens.h"

namespace
{

constexpr std::string_view firstRegion = "RegionNYC";

/// "mdeRifle:1:3" for each part of the strand.
std::vector<std::string> GetOrder(const MetaCampaignData& campaign, const RegionMissions& region, std::string_view set)
{
    // The other order exists for the first region alone; elsewhere these players get the usual
    // one.
    const bool isOtherFlow = BossStrandHelper::IsUsingZ1RifleFlow() && campaign.regionID == firstRegion;
    std::vector<std::string> sets, order;
    if (set == campaign.bossMissions) {
        sets = {campaign.bossMissions};
        order = isOtherFlow ? campaign.bossOrder2 : campaign.bossOrder;
    } else if (set == campaign.cashMissions) {
        // Cash missions have no order of their own, so they go through the fallback below.
        sets = {campaign.cashMissions};
    } else if (isOtherFlow) {
        sets = {campaign.rifleMissions};
        order = campaign.missionOrder2;
    } else {
        // Any set that is neither for bosses nor for cash ends here, so "mdePistol" gives the same
        // joined strand as "mdeRifle".
        sets = {campaign.rifleMissions, campaign.shotgunMissions, campaign.pistolMissions, campaign.automaticMissions};
        order = campaign.missionOrder;
    }
    // Without a configured order each set is played from its first mission to its last: a set
    // "mdeRifle" of 12 missions gives "mdeRifle:1:12". Sets that the region lacks are left out.
    if (order.empty())
        for (const std::string& each : sets)
            if (const auto* missions = region.sets.TryGet(each))
                order.push_back(fmt::format("{}:1:{}", each, missions->size()));
    return order;
}

std::vector<BossStrandHelper::Pin> GetPins(std::string_view regionID, bool showsBosses)
{
    const auto campaign = MissionManager::Instance()->GetCampaign(regionID);
    if (!campaign)
        return {};
    // The set of rifle missions stands for the whole generic strand, since GetOrder joins the
    // other weapons' sets to it.
    std::vector<BossStrandHelper::Pin> pins{{CampaignPinType::Generic, campaign->rifleMissions}};
    // A lesson can hide the bosses even from a caller that asks for them.
    if (showsBosses && LessonServices::lessonValue("hideBoss").empty())
        pins.push_back({CampaignPinType::Boss, campaign->bossMissions});
    if (LessonServices::showsCashMissions())
        pins.push_back({CampaignPinType::Cash, campaign->cashMissions});
    return pins;
}

} // namespace

bool BossStrandHelper::IsUsingZ1RifleFlow()
{
    return MetaConstsManager::metaConsts->expm10Data.Value() == "test1";
}

std::vector<BossStrandHelper::Pin> BossStrandHelper::GetAllBossMissions2p1(std::string_view regionID)
{
    constexpr std::string_view firstBoss = "playBoss1";
    // Bosses appear as soon as their lesson could be done, and stay once it is done.
    return GetPins(regionID, LessonServices::isLessonAvailable(firstBoss) || LessonServices::isLessonDone(firstBoss));
}

std::vector<BossStrandHelper::Pin> BossStrandHelper::GetAllBossMissions2p1()
{
    return GetAllBossMissions2p1(*MissionSelection::regionID);
}

std::vector<std::string> BossStrandHelper::GetAllBossMissions2()
{
    std::vector<std::string> sets;
    for (Pin& pin : GetPins(*MissionSelection::regionID, true))
        sets.push_back(std::move(pin.setID));
    return sets;
}

BossStrandHelper::Strand BossStrandHelper::GetBossStrand2(std::string_view regionID, std::string_view setID, bool getResolvedNames)
{
    const auto campaign = MissionManager::Instance()->GetCampaign(regionID);
    const RegionMissions* region = MissionManager::Instance()->GetRegionMissions(regionID);
    if (!campaign || !region)
        return {};
    // A blank mission carries the order as its prevMissions, so that GetPrevMissions can expand it
    // into single IDs such as "mdeRifle:2", which the loop splits at the colon.
    MetaMissionData all;
    all.prevMissions = GetOrder(*campaign, *region, setID.substr(0, setID.find(':')));
    Strand strand;
    // Also the place at which the next completed mission is inserted, right behind those before
    // it.
    int completed = 0;
    bool hasNext = false; // That isn't completed, but can be played.
    for (const std::string& id : region->GetPrevMissions(all)) {
        const std::size_t colon = id.find(':');
        const RegionMissions::Mission mission = region->Find(id.substr(0, colon), id.substr(colon + 1));
        // An order may name missions that the region doesn't have; they leave no gap in the
        // strand.
        if (!mission)
            continue;
        const int stars = GetCompletedObjectiveCount(*mission);
        const bool isCompleted = stars > 0;
        // The exchange runs only for missions that aren't completed, so the first of them finds
        // hasNext false and is playable, and later ones aren't. If A and C of A, B, C, D are won,
        // the strand becomes A, C, B, D, and all but D can be played.
        CarouselItem item{.title = "????",
                          .objective = "????",
                          .story = "????",
                          .regionID = std::string(regionID),
                          .setID = mission->UID,
                          .missionID = mission->missionID,
                          .starsCompleted = stars,
                          .isPlayable = isCompleted || !std::exchange(hasNext, true),
                          .isCompleted = isCompleted,
                          .showAsEliminated = isCompleted && mission->UID == campaign->bossMissions};
        // Costly: the objective alone needs a MissionInstance, and a title may search the strands
        // of the chosen region.
        if (getResolvedNames) {
            item.title = mission->ResolvedMapTitle(regionID);
            item.objective = mission->ResolvedMapObjective(regionID);
            item.story = mission->ResolvedMapStory(regionID);
        }
        strand.insert(isCompleted ? strand.begin() + completed++ : strand.end(), std::move(item));
    }
    return strand;
}

BossStrandHelper::Strand BossStrandHelper::GetBossStrand2(std::string_view setID, bool getResolvedNames)
{
    return GetBossStrand2(*MissionSelection::regionID, setID, getResolvedNames);
}

std::optional<BossStrandHelper::Place> BossStrandHelper::GetBossStrandFromNonBossMissionID2(std::string_view missionID)
{
    for (const std::string& set : GetAllBossMissions2()) {
        // The names must stay unresolved here. ResolvedMapTitle calls this method, so asking for
        // titles would lead back into it without end.
        const Strand strand = GetBossStrand2(set, false);
        const auto found =
            std::ranges::find_if(strand, [&](const CarouselItem& item) { return item.setID + ":" + item.missionID == missionID; });
        // The set is that of the pin, not of the mission: "mdePistol:2" is found in the generic
        // strand, whose pin carries the set of rifle missions.
        if (found != strand.end())
            return Place{set, static_cast<int>(found - strand.begin())};
    }
    return {};
}

int BossStrandHelper::GetCompletedObjectiveCount(const MetaMissionData& mission)
{
    int count = 0;
    // GetObjectiveState is true for objective 0 at most, so a mission has either no star or one.
    for (int i = 0; i < MissionObjectives::objectivesPerMission; ++i)
        count += mission.GetObjectiveState(i);
    return count;
}

BossStrandHelper::Stars BossStrandHelper::CountCampaignStars(std::string_view regionID)
{
    Stars stars;
    const RegionMissions* region = MissionManager::Instance()->GetRegionMissions(regionID);
    // The conditional yields a copy of the list, which lives until the loop ends; a region that
    // isn't loaded gives an empty one and thus 0 of 0.
    for (const RegionMissions::Mission& mission : region ? region->missions : std::vector<RegionMissions::Mission>()) {
        const std::string& type = mission->resolvedMissionType;
        if (type == MissionWords::cashMissionType || type == MissionWords::arenaMissionType || type == MissionWords::pvpMissionType ||
            ThemeManager::GetIsThemedMissionType(type))
            continue;
        stars.collected += GetCompletedObjectiveCount(*mission);
        // One for each mission, which matches the single star that it can give.
        ++stars.total;
    }
    return stars;
}

int BossStrandHelper::GetCompletedMissionCount(const Strand& strand)
{
    // This equals the number of all completed missions only because GetBossStrand2 puts them
    // first. If all are completed, it is the size of the strand.
    return static_cast<int>(std::ranges::find(strand, false, &CarouselItem::isCompleted) - strand.begin());
}

BossStrandHelper::NextCashMission BossStrandHelper::GetNextCashMissionIndex(const Strand& strand)
{
    // Without this, the least of no wins would be read below.
    if (strand.empty())
        return {};
    std::vector<int> wins;
    for (const CarouselItem& item : strand) {
        const MetaUserStageData* results = MissionManager::MissionUserStageData(item.setID, item.missionID);
        // A mission without results counts as never won, so it comes before those that were.
        wins.push_back(results ? results->wins : 0);
    }
    const auto least = std::ranges::min_element(wins);
    const auto index = static_cast<int>(least - wins.begin());
    // With wins of 2, 1 and 1 the least is 1, first found at index 1, and the display index is 1 +
    // 1 * 3 = 4. Once each has 2 wins, the index is 0 and the display index 6.
    return {.index = index, .displayIndex = index + *least * static_cast<int>(strand.size())};
}

BossStrandHelper::GrindTexts BossStrandHelper::ExtractGrindTexts(std::string story)
{
    GrindTexts texts;
    // These prefixes must match the tokens that ResolvedMapStory writes.
    ExtractToken("SPECIES:", story, texts.species);
    ExtractToken("WANTED:", story, texts.wanted);
    return texts;
}
