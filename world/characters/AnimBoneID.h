// AnimBoneID.h: the bones of a figure for which code asks.
#pragma once

#include <cstdint>

enum class AnimBoneID : std::int32_t {
    Root = 0,
    Spine = 1,
    Shoulders = 2,
    CameraProp = 3,
    RightHand = 4,
    LeftHand = 5,
    RightProp = 6, ///< what the hand holds
    LeftProp = 7,
    RightFoot = 8,
    LeftFoot = 9,
    Head = 10
};
