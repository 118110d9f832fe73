// AnimMotionSMB.h: tells, from the states of a figure's animator, whether the figure follows its path or its clips.
#pragma once

#include "engine/animation/StateBehaviour.h"

/// Each state that walks needs one that sets "turnMult" to 1, or the figure walks straight on.
class AnimMotionSMB final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimMotionSMB)

public:
    /// In place, the clips lead the figure: its text needs "moveaniminplace".
    enum class AnimMotionType : std::int32_t { NONE = -1, NORMAL = 0, INPLACE = 1, CUTSCENE = 2 };

    AnimMotionType motionTypeOnEnter = AnimMotionType::NORMAL;
    AnimMotionType motionTypeOnExit = AnimMotionType::NORMAL;
    AnimMotionType motionTypeOnUpdate = AnimMotionType::NONE; ///< only those after NORMAL are set in each frame
    // Share of its turning speed from then on; it stays as it is below 0.
    float forceTurnMultOnEnter = -1;
    float forceTurnMultOnExit = -1;
    bool allowPathTurning = false;        ///< it turns towards its way, also in place
    float randomChanceOfRunExtra = 0.15f; ///< after each run of the state, from 0 to 1

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void EachFrame(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenLeft(Animator& animator, const AnimatorStateInfo& state, int layer) override;

private:
    float previousPhase = -1; ///< of the run, from 0 to 1
};
