// TimelineThread.h: a scene object that a timeline switches on and off, and animates.
#pragma once

#include "timeline/TimeModifier.h"
#include "timeline/TimelineAnimation.h"

class Animator;
class AudioSource;
class ParticleSystem;
class TimelineController;
class TimelineObjectReference;

/// Its timeline keeps what it does. It has a time of its own, which by default follows the timeline's from the start of its span. The sound
/// of an AudioSource beside it keeps to that time, too, and an Animator to its pace.
class TimelineThread : public TimeModifier
{
    REFLECTED_OBJECT(TimelineThread)

public:
    std::int32_t threadID = 0; ///< of its TimelineThreadAnimation

    /// The one that is above it or near it. Null if there is none.
    TimelineController* GetTimelineController()
    {
        TimelineController* known = controllerObject;
        return known ? known : FindTimelineController();
    }
    void SetTimelineController(TimelineController* timeline);
    /// Null without a timeline; new if that doesn't know the thread yet. It stays valid until the timeline gets to know another thread.
    TimelineThreadAnimation* GetThreadAnimation();
    /// Takes over what the timeline has under that number.
    void SetThreadID(std::int32_t id);

    float GetStartTime() { return GetThreadAnimation() ? GetThreadAnimation()->startTime : 0; }
    float GetEndTime() { return GetThreadAnimation() ? GetThreadAnimation()->endTime : 0; }
    CALLABLE bool GetIsHidden() { return GetThreadAnimation() && GetThreadAnimation()->isHidden; }
    /// Takes effect with the timeline's next update.
    CALLABLE void SetIsHidden(bool isHidden);

    /// Shows how things are at that time of the timeline. False if the thread isn't active then.
    bool Animate(float timelineTime);
    /// Whether the timeline has switched it on, and whether it then is active in the scene.
    bool IsLocalActive() const { return isLocalActive; }
    bool IsActiveInHierarchy() const { return isActiveInHierarchy; }
    void SetIsLocalActive(bool active);

    void WhenDisabled() override;

private:
    TimelineController* FindTimelineController();
    /// Whether the timeline shows it, and everything above it is active.
    void UpdateIsActiveInHierarchy();
    void AnimateComponents();

    Ref<TimelineController> controllerObject;
    std::int32_t animationIndex = -1; ///< in the timeline's threadAnimations, which only grow
    bool isLocalActive = false;
    bool isActiveInHierarchy = false;
    // While it is active in the scene, what stands beside it.
    Ref<Animator> animator;
    Ref<AudioSource> audioSource;
    Ref<ParticleSystem> particleSystem;
    Ref<TimelineObjectReference> objectReference;
    // In seconds, of the thread when its sound was last looked after, and of the clip then.
    float soundTime = 0;
    float soundPlace = 0;
};
