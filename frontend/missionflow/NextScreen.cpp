/*
 * Decides where the player goes after a mission. ReviewMission gathers the facts from the mission
 * and the managers, and ChooseNextScreen judges by that review alone, taking the first rule that
 * fits. AdvanceNextMissionSelection works apart from them: it moves the shared MissionSelection on
 * along a strand.
 */
#include "frontend/missionflow/NextScreen.h"

#include "cards/MissionWords.h"
#include "cards/ThemeManager.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/missionflow/BossUnlock.h"
#include "frontend/missionflow/GameRating.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/data/BossStrandHelper.h"
#include "missions/data/MetaMissionData.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionSelection.h"
#include "missions/play/MissionInstance.h"

namespace
{

/// Where he can do something for his weapons before the next mission.
constexpr MenuModes afterCampaignMission = MenuModes::armory;

} // namespace

MissionReview ReviewMission(const MissionInstance& mission)
{
    const auto hasLessonValue = +[](std::string_view key) {
        // This key is answered by TutorialManager; any other counts as set once its value isn't
        // empty.
        if (key == "hideAllMissions")
            return TutorialManager::Instance()->GetHideAllMissionsKey();
        return !LessonServices::lessonValue(key).empty();
    };
    // A boss is new only if objective 0 wasn't already met and he has a story intro. The last two
    // members are merely bound here, so that neither question is put before ChooseNextScreen needs
    // it.
    return {.missionType = mission.MissionType(),
            .isPVP = mission.IsPVP(),
            .isNewBoss = mission.MissionType() == MissionWords::bossMissionType && mission.missionSuccess &&
                         !mission.CachedObjectiveState(0) && !mission.GetMissionData()->GetStoryIntro().empty(),
            .hasOpenedRegion = MissionManager::Instance()->newRegion.has_value(),
            .isNamingDue = hasLessonValue("enterName"),
            .hasLessonValue = Bind(hasLessonValue),
            .tellOfNextBoss = Bind(&CheckBossUnlock),
            .askForRating = Bind(&GameRating::Prepare)};
}

// The order of the checks is their priority: a PVP mission of a themed type leads to pvp1v1Lobby,
// not to eventMission, and a due naming outranks everything.
MenuModeData ChooseNextScreen(const MissionReview& review)
{
    using enum MenuModes;
    if (review.isNamingDue)
        return {storyBoard};
    if (review.hasLessonValue("skipIntro"))
        return {armory};
    if (review.hasLessonValue("hideAllMissions"))
        return {map};
    if (review.isPVP)
        return {pvp1v1Lobby};
    if (review.missionType == MissionWords::arenaMissionType)
        return {map};
    if (ThemeManager::GetIsThemedMissionType(review.missionType))
        return {eventMission};
    if (review.isNewBoss)
        return {mugShotLineUp}; // From there he goes on to a region that has opened.
    if (review.hasOpenedRegion)
        return {map};
    // The rating is asked for only if there is nothing to tell of the next boss, so one call never
    // gives more than one story.
    for (const auto& tell : {review.tellOfNextBoss, review.askForRating})
        if (std::optional<StoryRequest> story = tell())
            return {.mode = storyBoard, .request = *std::move(story)};
    return {review.hasLessonValue("skipCampaignMission") ? map : afterCampaignMission};
}

bool AdvanceNextMissionSelection(const MissionInstance& mission)
{
    // Set before the checks, so the region changes even when the result is false.
    MissionSelection::regionID = mission.regionHash;
    const auto place = BossStrandHelper::GetBossStrandFromNonBossMissionID2(mission.missionHash + ":" + mission.stageHash);
    // A mission without a place in a strand gives false as well.
    if (!place)
        return false;
    const BossStrandHelper::Strand strand = BossStrandHelper::GetBossStrand2(place->setID, false);
    // The count of completed missions serves as the index of the next one. In a strand of 5, a
    // count of 2 selects the third mission; at 5 none is left, and setID and missionID stay as
    // they were.
    const auto next = static_cast<std::size_t>(BossStrandHelper::GetCompletedMissionCount(strand));
    if (next >= strand.size())
        return false;
    MissionSelection::ChangeSetup().setID = strand[next].setID;
    MissionSelection::ChangeSetup().missionID = strand[next].missionID;
    return true;
}
