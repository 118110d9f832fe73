// AnimatorMovement.h: hands the way that clips make a figure go to its brain, whose actions decide what becomes of it.
#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

class AIBrain;

/// Beside the figure's animator. Without a brain the clips move the object, but don't turn it.
class AnimatorMovement final : public Component
{
    REFLECTED_OBJECT(AnimatorMovement)

public:
    Ref<Transform> rootTransform;
    std::vector<std::string> boneApplyList; ///< bones whose places ApplyInitialOffset makes up for
    TRANSIENT Ref<AIBrain> brain;           ///< it says so itself

    /// In the next pose, puts the root where the bones are at the world's origin, or at that of their parents.
    void ApplyInitialOffset(bool localOffsets);

    void WhenRootMoves() override;
    void EachFrameLate() override;

private:
    bool setInitialPos = false;
    bool isLocal = false;
};
