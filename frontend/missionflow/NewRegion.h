// NewRegion.h: tells the player of a region that the server has opened for him, which MissionManager::newRegion notes.
#pragma once

#include <any>

/// After a mission: to the map, over the film of the new region if there is one. The request is for the map.
void LeaveForMap(std::any request = {});
