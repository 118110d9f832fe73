#include "frontend/map/XUIPanelMissionLoadingScreen.h"

#include "frontend/map/XUIPanelMissionLoadingScreen.described.h"
