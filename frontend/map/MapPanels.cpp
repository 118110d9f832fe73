#include "frontend/map/MapPanels.h"

#include "frontend/map/MapPanels.described.h"
