/*
 * Checks which screen ChooseNextScreen picks for a MissionReview. Each row of a table fills in a
 * few fields and names the mode it expects; rows that set several fields show which of them wins.
 */
#include "frontend/missionflow/NextScreen.h"
#include "cards/MissionWords.h"
#include "flow/menus/MenuController.h"

#include <gtest/gtest.h>

namespace
{

using enum MenuModes;
using Words = MissionWords;

// Makes a predicate that is true for one key alone. It captures the pointer and compares by text,
// so the key must outlive the callback, as a literal does.
Callback<bool(std::string_view)> Set(const char* lessonKey)
{
    return Bind([lessonKey](std::string_view key) { return key == lessonKey; });
}

TEST(NextScreenTest, WhatMattersMostDecides)
{
    // Only the mode is compared below, so an empty request is enough.
    const auto tell = Bind([] { return StoryRequest(); });
    const std::string boss(Words::bossMissionType);
    struct Case {
        const char* name;
        MissionReview review;
        MenuModes screen;
    };
    // In the arena row tellOfNextBoss is set too. Alone it leads to storyBoard, yet map is
    // expected, so the arena wins.
    const Case cases[] = {
        {"a name comes before all", {.hasOpenedRegion = true, .isNamingDue = true, .hasLessonValue = Set("skipIntro")}, storyBoard},
        {"the lesson of the armoury", {.hasOpenedRegion = true, .hasLessonValue = Set("skipIntro")}, armory},
        {"a lesson without missions", {.isPVP = true, .hasLessonValue = Set("hideAllMissions")}, map},
        {"a match", {.missionType = std::string(Words::pvpMissionType), .isPVP = true, .hasOpenedRegion = true}, pvp1v1Lobby},
        {"the arena", {.missionType = std::string(Words::arenaMissionType), .tellOfNextBoss = tell}, map},
        {"an event", {.missionType = std::string(Words::zombieMissionType), .hasOpenedRegion = true}, eventMission},
        {"a boss who opens a region",
         {.missionType = boss, .isNewBoss = true, .hasOpenedRegion = true, .tellOfNextBoss = tell},
         mugShotLineUp},
        {"a boss", {.missionType = boss, .isNewBoss = true, .tellOfNextBoss = tell}, mugShotLineUp},
        {"the next boss", {.tellOfNextBoss = tell}, storyBoard},
        {"a lesson that needs the map", {.hasLessonValue = Set("skipCampaignMission")}, map},
        {"any other mission", {.missionType = std::string(Words::rifleMissionType)}, armory},
    };
    for (const Case& each : cases)
        EXPECT_EQ(ChooseNextScreen(each.review).mode, each.screen) << each.name;
}

} // namespace
