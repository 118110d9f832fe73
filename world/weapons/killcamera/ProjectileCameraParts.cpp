#include "world/weapons/killcamera/ProjectileCameraParts.h"

#include "timeline/TimelineThread.h"

#include "world/weapons/killcamera/ProjectileCameraParts.described.h"
