// MovedTransforms.h: for who takes the list of moved objects in each frame.
#pragma once

#include <vector>

#include "engine/Object.h"

class Transform;

/// A list from Transform::TakeMoved, whose memory serves for the next one.
void ReturnMoved(std::vector<Ref<Transform>> list);
