#include "ai/movement/AIPathBrain.h"

void AIPathBrain::StopDead() {}

void AIPathBrain::SetCanMove(bool /*can*/) {}

void AIPathBrain::CheckLocationReached() {}

void AIPathBrain::SetClampHeightProperties(bool /*dropToCollision*/, float /*tolerance*/) {}

void AIPathBrain::InPlaceAnimTurning() {}

#include "ai/movement/AIPathBrain.described.h"
