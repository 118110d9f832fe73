/*
 * Drives one scene object from a timeline: for a given time it switches the object on or off, sets
 * the thread's own time, moves the animated values and then brings particles, sound and a nested
 * timeline into step. Animate is the way in, and the span and the curves come from the entry that
 * the controller keeps for this thread. UpdateIsActiveInHierarchy looks up the components when the
 * active state changes, and AnimateComponents works with those. WhenDisabled stops them through
 * the same references before it clears the active state.
 */
#include "timeline/TimelineThread.h"

#include "engine/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioComponents.h"
#include "timeline/TimelineController.h"
#include "timeline/TimelineObjectReference.h"

namespace
{

/// Starts the sound anew if it isn't where it should be.
void KeepInStep(AudioSource& source, float time)
{
    const float length = source.clip ? source.clip->GetLength() : 0;
    if (length <= 0)
        return;
    float lead = source.GetTime() - time;
    if (source.looping) {
        time -= std::floor(time / length) * length;
        // With a clip of 4 seconds, a source at 3.9 and a time of 8.1 are 4.2 apart, which the
        // remainder turns into 0.2: near enough. Without it, a sound in a later round of its loop
        // would be started anew again and again.
        lead = std::remainder(lead, length);
    } else if (time >= length) {
        return;
    }
    constexpr float tolerance = 0.25f;
    if (source.IsPlaying() && std::abs(lead) <= tolerance)
        return;
    source.Stop();
    source.SetTime(time);
    source.Play();
}

void KeepInStep(ParticleSystem& system, float time)
{
    const float duration = system.main.duration;
    const float place = time - system.GetStartDelay();
    if (duration <= 0 || (place >= duration && !system.main.loop))
        return;
    const float lead = system.GetTime() - std::max(place, 0.f);
    constexpr float tolerance = 0.25f;
    if (system.IsPlaying() && std::abs(system.main.loop ? std::remainder(lead, duration) : lead) <= tolerance)
        return;
    system.Play(); // This may draw another delay.
    // The place is worked out again with the delay that now holds: for a duration of 5, a time of
    // 13 and a delay of 1, the system is set to 12 modulo 5, which is 2. A negative place is
    // passed on as it is.
    const float newPlace = time - system.GetStartDelay();
    system.SetTime(newPlace > 0 ? std::fmod(newPlace, duration) : newPlace);
}

/// How fast the time of a thread goes for the player's ears. No sound runs backwards.
float GetSoundSpeed(const TimelineThread& thread)
{
    // Sound is measured against real seconds, not the game's. With a maximum of 0.1, a frame of 1
    // second in which the thread went on by 0.1 gives a speed of 1 instead of 0.1.
    const float realSeconds = std::min<float>(Time::unscaledDelta, Time::maximumDelta);
    return realSeconds > 0 ? std::max(thread.GetDeltaTime() / realSeconds, 0.f) : 0;
}

/// It runs by the thread's time anyway. To set its time in each frame would skip its events.
void KeepInStep(TimelineController& nested, float time)
{
    constexpr float tolerance = 0.01f;
    nested.GetTimeModifierComponent().CalculateValues();
    if (std::abs(nested.GetTime() - time) > tolerance)
        nested.SetLocalTime(time);
}

} // namespace

TimelineController* TimelineThread::FindTimelineController()
{
    // The search starts at the parent and prefers what is near: first the objects above, then what
    // lies below each of them from the nearest up, and last the whole world.
    const Transform* parent = GetTransform().GetParent();
    TimelineController* found = parent ? parent->GetSceneObject().GetComponentInParent<TimelineController>(true) : nullptr;
    for (const Transform* above = parent; above && !found; above = above->GetParent())
        found = above->GetSceneObject().GetComponentInChildren<TimelineController>();
    if (!found)
        found = World::FindObject<TimelineController>();
    // A timeline below its own thread would switch itself off.
    if (found && found->GetTransform().IsChildOf(&GetTransform()))
        found = nullptr;
    SetTimelineController(found);
    return found;
}

void TimelineThread::SetTimelineController(TimelineController* timeline)
{
    controllerObject = timeline;
    // An index holds for one controller only; -1 makes GetThreadAnimation ask the new one.
    animationIndex = -1;
}

TimelineThreadAnimation* TimelineThread::GetThreadAnimation()
{
    TimelineController* timeline = GetTimelineController();
    if (!timeline)
        return nullptr;
    if (animationIndex < 0)
        animationIndex = timeline->ValidateThreadID(*this);
    return &timeline->threadAnimations[animationIndex];
}

void TimelineThread::SetThreadID(std::int32_t id)
{
    // The number must be in place before GetThreadAnimation, which hands this thread to the
    // timeline to find or make the entry.
    threadID = id;
    animationIndex = -1;
    GetThreadAnimation();
}

void TimelineThread::SetIsHidden(bool isHidden)
{
    if (TimelineThreadAnimation* animation = GetThreadAnimation()) {
        animation->isHidden = isHidden;
        controllerObject->UpdateThreads();
    }
}

bool TimelineThread::Animate(float timelineTime)
{
    TimelineThreadAnimation* animation = GetThreadAnimation();
    if (!animation)
        return false;
    const bool isActive = animation->IsActiveAt(timelineTime);
    // Copied now, since the callback and the switch below may lead to new threads, after which the
    // pointer may no longer be valid.
    const float startTime = animation->startTime;
    if (isActive != isLocalActive) {
        using CallbackTypes = TimelineThreadCallbackData::CallbackTypes;
        const auto& ask = controllerObject->threadCallback;
        // A refusal leaves isLocalActive as it was, so the next call asks again.
        if (!ask.IsEmpty() && !ask({{*controllerObject, this}, isActive ? CallbackTypes::OnEnable : CallbackTypes::OnDisable}))
            return false;
        SetIsLocalActive(isActive);
    }
    // Needed even if nothing was switched here, as an object above may have been.
    UpdateIsActiveInHierarchy();
    if (!isActive)
        return false;

    if (inheritMethod == InheritMethods::CombineParent) {
        if (!parentTimeModifier && controllerObject)
            parentTimeModifier = &controllerObject->GetTimeModifierComponent();
        SetLocalTime(timelineTime - startTime);
    } else {
        CalculateValues();
    }
    // What is animated may do anything, also make new threads, for which the timeline moves its animations.
    for (std::size_t i = 0; (animation = GetThreadAnimation()) && i < animation->animationProperties.size(); ++i)
        animation->animationProperties[i].Animate(*this, GetTime());
    AnimateComponents();
    return true;
}

void TimelineThread::UpdateIsActiveInHierarchy()
{
    const bool isActive = isLocalActive && GetSceneObject().IsActive();
    if (isActive == std::exchange(isActiveInHierarchy, isActive))
        return;
    animator = GetSceneObject().GetComponent<Animator>();
    audioSource = GetSceneObject().GetComponent<AudioSource>();
    // The sound is counted from 0 again: a thread that becomes active at 3 seconds, with a pitch
    // of 2, gets a sound place of 6.
    soundTime = soundPlace = 0;
    particleSystem = GetSceneObject().GetComponent<ParticleSystem>();
    objectReference = GetSceneObject().GetComponent<TimelineObjectReference>();
    if (TimelineObjectReference* reference = objectReference)
        isActive ? reference->CreateInstance() : reference->DestroyInstance();
}

void TimelineThread::AnimateComponents()
{
    // This is relative to the game's time: 0.02 seconds of the thread in a delta of 0.01 give 2.
    // Time that runs backwards gives a positive speed, too.
    const float speed = Time::delta > 0 ? std::abs(GetDeltaTime() / Time::delta) : 0;
    if (Animator* driven = animator; driven && inheritMethod == InheritMethods::CombineParent)
        driven->speed = speed;
    if (ParticleSystem* system = particleSystem) {
        KeepInStep(*system, GetTime());
        system->main.simulationSpeed = speed;
    }
    if (AudioSource* source = audioSource) {
        // One of twice the pitch goes through its clip twice as fast, and the pitch may change on the way.
        const float time = GetTime();
        // After a jump back, the pitches added up so far no longer fit, so the place is counted
        // from 0 with the present one.
        if (time < soundTime)
            soundTime = soundPlace = 0;
        soundPlace += (time - std::exchange(soundTime, time)) * source->pitch;
        KeepInStep(*source, soundPlace);
        source->speed = GetSoundSpeed(*this);
    }
    const TimelineObjectReference* reference = objectReference;
    const SceneObject* instance = reference ? reference->objectInstance.Get() : nullptr;
    if (instance && inheritMethod == InheritMethods::CombineParent)
        if (auto* nested = instance->GetComponent<TimelineController>())
            KeepInStep(*nested, GetTime());
}

void TimelineThread::SetIsLocalActive(bool active)
{
    isLocalActive = active;
    GetSceneObject().SetActive(active);
}

void TimelineThread::WhenDisabled()
{
    if (AudioSource* source = audioSource) {
        source->Stop();
        source->speed = 1;
    }
    if (ParticleSystem* system = particleSystem)
        system->Stop();
    if (Animator* driven = animator; driven && GetSceneObject().IsActive()) // Otherwise it begins anew anyway.
        driven->Play(0, 0);
    // With this cleared, the update below sees a thread that was active as switched off and
    // destroys the instance of its object reference. The next Animate within the span switches the
    // thread on again.
    isLocalActive = false;
    UpdateIsActiveInHierarchy();
    TimeModifier::WhenDisabled();
}

#include "timeline/TimelineThread.described.h"
