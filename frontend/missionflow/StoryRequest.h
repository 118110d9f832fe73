// StoryRequest.h: what the screen "storyBoard" tells:
//
//     MenuController::TransitionToMode(MenuModes::storyBoard, StoryRequest{.key = mission.GetStoryWin(), .type = StoryType::Win});
#pragma once

#include <string>

/// On which occasion it's told, which decides what comes afterwards. Analytics know the names.
enum class StoryType {
    Intro = 0,
    Win = 1,
    Fail = 2,
    EnterName = 3,
    NewOrders = 4,
    Unlock = 5,
    RateGame = 6,
    RateGameGood = 7,
    RateGameBad = 8
};

struct StoryRequest {
    std::string key; ///< of its text
    StoryType type = StoryType::Intro;

    // ---- Only for some occasions

    std::string bossImage = {}; ///< these two are materials with the boss, whom NewOrders show
    std::string bossFallbackImage = {};
    std::string region = {}; ///< these two are what the map selects after Fail, NewOrders and Unlock. The type is such as "boss"
    std::string missionType = {};
};
