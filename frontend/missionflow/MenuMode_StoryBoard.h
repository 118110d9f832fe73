// MenuMode_StoryBoard.h: tells a short story between missions, page by page. Who wants one told sets it, and goes there:
//
//     MenuMode_StoryBoard::SetStory(mission.GetStoryWin(), MenuMode_StoryBoard::StoryType::Win);
//     MenuController::TransitionToMode(MenuModes::storyBoard, {});
#pragma once

#include <string>

#include "engine/GlobalState.h"
#include "flow/menus/MenuMode.h"

class MenuMode_StoryBoard final : public MenuMode
{
public:
    /// On which occasion it's told, which decides where the player goes afterwards. Analytics know the names.
    enum class StoryType { Intro = 0, Win = 1, Fail = 2, NewOrders = 4, Unlock = 5 };

    /// By the key of its text. The paths are those of materials with a boss, which only NewOrders show.
    static void SetStory(const std::string& key, StoryType type, const std::string& bossImage = {},
                         const std::string& bossFallbackImage = {});
};
