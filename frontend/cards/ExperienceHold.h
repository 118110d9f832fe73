// ExperienceHold.h: while rewards are shown, the counter of the player's experience stands still, so that it grows when they reach it.
#pragma once

#include "engine/Object.h"

class XUIPanelPlayerInfo;

/// Until this goes.
class ExperienceHold
{
public:
    ExperienceHold();
    ~ExperienceHold();
    ExperienceHold(const ExperienceHold&) = delete;
    ExperienceHold& operator=(const ExperienceHold&) = delete;

private:
    Ref<XUIPanelPlayerInfo> counter;
};
