// BrainTurn.h: which actions of a brain have their turn, and since when. It ends with each life.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "ai/brain/AIAction.h"
#include "engine/Math.h"

struct BrainTurn {
    REFLECTED(BrainTurn)

    std::vector<std::shared_ptr<AIAction>> removedActions; ///< have left
    TRANSIENT std::vector<AIAction*> activeActions;        ///< have won their groups
    TRANSIENT std::vector<AIAction*> backgroundActions;    ///< stay until an action wants no others, also when they have left
    std::string actionString;                              ///< the text that has made them
    std::string activeMultiAction = "NONE";
    int multiActionIndex = -1; ///< that is wanted
    int previousMultiActionIndex = -1;

    bool isFirstFrame = false;
    float moveSpeed = 0;                      ///< over the ground, in metres per second
    std::optional<Vector3> vPreviousPosition; ///< nothing before its first frame
};
