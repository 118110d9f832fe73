// XUIPanelMissionLoadingScreen.h: tells of a mission while it's loaded.
#pragma once

#include "ui/framework/lookup/Widget.h"

class XUIPanelMissionLoadingScreen final : public Widget
{
    REFLECTED_OBJECT(XUIPanelMissionLoadingScreen)

public:
    /// Gives back the pictures that it has loaded.
    void CleanUp() {}
};
