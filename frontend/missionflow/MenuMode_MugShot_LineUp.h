// MenuMode_MugShot_LineUp.h: the bosses of a region side by side. One is presented before he is first fought, and crossed out once he is
// beaten.
#pragma once

#include <memory>

#include "flow/menus/MenuMode.h"

class MissionInstance;

class MenuMode_MugShot_LineUp final : public MenuMode
{
public:
    enum class StoryType { Intro = 0, Win = 1 };

    /// For the next visit: the mission in which the player fights him, or has just beaten him.
    static void SetStory(std::shared_ptr<MissionInstance> mission, StoryType type);
};
