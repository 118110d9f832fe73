/*
 * Picks out the bosses among a region's missions and joins what mission data, the player's
 * progress and the lessons say about them. FindNextBoss walks the strand that BossStrandHelper
 * builds for the set of bosses, and returns at the first one that is either open and unbeaten or
 * closed by a criterion that FindUnlock can read. FetchBossImages goes through the sets of the
 * region instead and needs no campaign. Nothing is kept between calls, so each answer follows the
 * progress at that moment.
 */
#include "missions/data/BossLookup.h"

#include "cards/MissionWords.h"
#include "core/StringHelper.h"
#include "engine/NumberText.h"
#include "flow/LessonServices.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "player/MetaMissions.h"
#include "player/ProfileManager.h"
#include "ui/text/TextManager.h"

namespace
{

using Mission = RegionMissions::Mission;

constexpr std::string_view fallbackImage = "Assets/Content/Base/Interface/BossSnapshots/Materials/Level0_Fallback01_mat",
                           fallbackImageRound = "Assets/Content/Base/Interface/BossSnapshots/Materials/Level0_Fallback01_dialog_mat";

bool IsBoss(const MetaMissionData& mission)
{
    // The type alone isn't enough: FindNextBoss translates the name for display, so a mission
    // without one is passed over.
    return mission.resolvedMissionType == MissionWords::bossMissionType && !mission.storyBossName.empty();
}

struct Unlock {
    std::string missionType;
    std::int32_t missionCount = 0;
};
/// What a criterion such as "missionmdeRifle_5>=1" still asks of the player. Empty for other criteria.
std::optional<Unlock> FindUnlock(std::string_view criterion, const RegionMissions& region, const std::string& firstBoss)
{
    constexpr std::string_view prefix = "mission";
    const std::size_t end = criterion.find('_');
    if (!criterion.starts_with(prefix) || end == criterion.npos)
        return {};
    const std::string_view counted = criterion.substr(0, end), rest = criterion.substr(end + 1);
    // The ID of the first boss serves here as a mission ID within the counted set, just to learn
    // the type of its missions. If that set has no such ID, the result is empty.
    const Mission mission = region.Find(counted.substr(prefix.size()), firstBoss);
    // For "missionmdeRifle_5>=1" the rest is "5>=1", and its leading digits give 5. If the
    // player's total for "missionmdeRifle" is 3, 2 are left.
    const auto target = FromText<std::int32_t>(rest.substr(0, rest.find_first_not_of("0123456789")));
    if (!mission || !target)
        return {};
    const float done = ProfileManager::Instance()->EvaluateExpression(fmt::format("{}_Total", counted));
    return Unlock{mission->resolvedMissionType, *target - ToInteger(done)};
}

} // namespace

std::optional<NextBossData> FindNextBoss(std::string_view regionID, bool useRoundImage)
{
    MissionManager& missions = *MissionManager::Instance();
    const RegionMissions* region = missions.GetRegionMissions(regionID);
    const auto campaign = missions.GetCampaign(regionID);
    if (!region || !campaign)
        return {};
    for (const CarouselItem& item : BossStrandHelper::GetBossStrand2(regionID, campaign->bossMissions, false)) {
        const Mission mission = region->Find(item.setID, item.missionID);
        if (!IsBoss(*mission))
            continue;
        // An Unlock with a count of 0 stands for a boss who is open. An empty optional means
        // something else: a criterion that can't be put as a number of missions.
        std::optional<Unlock> unlock = Unlock();
        // Whether he is beaten is asked only once the criterion holds or there is none.
        if (!mission->showCriteria.empty() && !ProfileManager::Instance()->EvaluateExpressionBool(mission->showCriteria))
            unlock = FindUnlock(mission->showCriteria, *region, region->sets.TryGet(campaign->bossMissions)->begin()->first);
        else if (mission->GetObjectiveState(0))
            continue;
        // A closed boss whose criterion can't be explained is skipped, and the search goes on with
        // the next one.
        if (!unlock)
            continue;
        // The count can fall below 0 if the total is already past the target, hence the test for
        // less than 1. A lesson can suppress the text by setting any value under this key.
        const bool showsUnlock = unlock->missionCount < 1 && (*LessonServices::lessonValue)("hideBossUnlockMsg").empty();
        return NextBossData{.name = TextManager::Msg(mission->storyBossName),
                            .unlockMissionType = unlock->missionType,
                            .unlockMissionCount = unlock->missionCount,
                            .orders = mission->orders,
                            .image = useRoundImage ? mission->storyBossImageRound : mission->storyBossImage,
                            .unlockMsg = showsUnlock ? mission->GetStoryUnlock() : "",
                            .fallbackImage = std::string(useRoundImage ? fallbackImageRound : fallbackImage),
                            .md = mission};
    }
    return {};
}

std::vector<BossImage> FetchBossImages(std::string_view regionID)
{
    std::vector<BossImage> images;
    if (const RegionMissions* region = MissionManager::Instance()->GetRegionMissions(regionID))
        for (const auto& [set, missions] : region->sets)
            for (const auto& [id, mission] : missions)
                if (IsBoss(*mission))
                    images.push_back({mission->storyBossImageRound, mission->GetObjectiveState(0)});
    return images;
}
