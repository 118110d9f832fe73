// AnimEventProxy.h: brings what the clips of a figure tell to its brain. The events of clips call these methods by name.
#pragma once

#include <string_view>

#include "engine/Component.h"

class AIBrain;
struct AnimationEvent;

/// Beside the figure's animator. The brain adds it.
class AnimEventProxy final : public Component
{
    REFLECTED_OBJECT(AnimEventProxy)

public:
    TRANSIENT Ref<AIBrain> brain; ///< null for a figure without one

    // Empty texts do nothing.
    CALLABLE void OnAnimEvent_MessageRelay(const std::string& message);
    CALLABLE void OnAnimEvent_AIBrainHandler(const std::string& event);
    /// To the level's script.
    CALLABLE void OnAnimEvent_LevelMessage(const std::string& message);
    CALLABLE void AnimEventPlaySound(const std::string& sound);
    /// The chance is from 0 to 1.
    CALLABLE void ActivateRagdollFromAnim(float chance);

    void WhenPosed(int layer) override;
};
