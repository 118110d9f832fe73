// AnimToBrainMessage.h: tells the actions of a figure's brain that its animator enters and leaves a state.
#pragma once

#include "engine/animation/StateBehaviour.h"

class AnimToBrainMessage final : public StateBehaviour
{
    REFLECTED_OBJECT(AnimToBrainMessage)

public:
    std::string dbgID; ///< for authors
    // Sent also if they are empty.
    std::string messageOnEnter;
    std::string messageOnExit;
    bool boolOnEnter = false;
    bool boolOnExit = false;

    void WhenEntered(Animator& animator, const AnimatorStateInfo& state, int layer) override;
    void WhenLeft(Animator& animator, const AnimatorStateInfo& state, int layer) override;

private:
    static void Send(const Animator& animator, std::string_view message, bool flag);
};
