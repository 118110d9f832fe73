#include "ai/brain/BrainTargetPositions.h"

#include "engine/Transform.h"

#include "ai/brain/BrainTargetPositions.described.h"
