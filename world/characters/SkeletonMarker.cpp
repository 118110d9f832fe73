#include "world/characters/SkeletonMarker.h"

#include "engine/Transform.h"

#include "world/characters/SkeletonMarker.described.h"
