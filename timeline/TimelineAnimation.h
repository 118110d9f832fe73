// TimelineAnimation.h: what a timeline does to each of its objects, as an author has drawn it.
#pragma once

#include <memory>

#include "engine/AnimationCurve.h"
#include "engine/Component.h"
#include "timeline/TimelineTarget.h"

class TimelineThread;

/// Several may share a curve: whoever wants another one replaces it.
struct TimelineAnimationCurve {
    REFLECTED(TimelineAnimationCurve)

    KEY("c") std::shared_ptr<const AnimationCurve> curve;
    KEY("h") std::int32_t hashcode = 0; ///< of the keys; 0 if not computed yet

    std::span<const Keyframe> GetKeys() const { return curve ? curve->keys : std::span<const Keyframe>(); }
    std::int32_t GetHashCode();
    void OnBeforeSerialize() { GetHashCode(); }
    static std::int32_t GenerateHashCode(const AnimationCurve& curve);
    /// Takes an equal curve that is in use already, if it is long enough for that to pay.
    void Share();
};

/// One animated value, with a curve for each of its numbers.
struct TimelineAnimationProperty {
    REFLECTED(TimelineAnimationProperty)

    enum class PropertyReflectedTypes : std::uint8_t {
        NonDefined,
        MaterialColor,
        MaterialVector,
        MaterialFloat,
        MaterialRange,
        MaterialTexEnv
    };
    enum class CurveTypes : std::uint8_t { AnimCurve, EasingFunction };

    KEY("n") std::string propertyName;      ///< a path of members, as in "Transform.localPosition"
    KEY("o") Ref<Component> propertyObject; ///< where the path begins, if not at the thread's object
    KEY("c") std::vector<TimelineAnimationCurve> curves;
    KEY("cv") std::int32_t curvePropertyValue = 0; ///< the kind of easing, for CurveTypes::EasingFunction
    KEY("t") PropertyReflectedTypes propertyReflectedType = PropertyReflectedTypes::NonDefined;
    KEY("ct") CurveTypes curveType = CurveTypes::AnimCurve;
    TRANSIENT TimelineTarget target; ///< found by Animate

    /// Shows the value at that time of the thread.
    void Animate(TimelineThread& thread, float time);
    float EvaluateCurve(std::size_t index, float time) const;

    /// A copy for another thread, whose object has components of the same types.
    TimelineAnimationProperty DeepClone(const TimelineThread& thread) const;

    // The nearest key before or behind the time, if it is nearer than the one that is given. They tell whether there is one.
    bool FindPrevKeyframe(float time, float& nearestKeyFrame) const;
    bool FindNextKeyframe(float time, float& nearestKeyFrame) const;
};

/// The thread is active from startTime until just before endTime, in seconds of the timeline.
struct TimelineThreadAnimation {
    REFLECTED(TimelineThreadAnimation)

    KEY("tc") Ref<TimelineThread> threadComponent;
    KEY("tid") std::int32_t threadID = 0; ///< different for each thread of a timeline
    KEY("st") float startTime = 0;
    KEY("et") float endTime = 30;
    KEY("h") bool isHidden = false; ///< never active
    KEY("ap") std::vector<TimelineAnimationProperty> animationProperties;

    bool IsActiveAt(float time) const { return !isHidden && startTime <= time && time < endTime; }
    TimelineThreadAnimation DeepClone(TimelineThread& thread) const;

    // They move the time to the key, and tell whether there is one.
    bool FindPrevKeyframe(float& localTime) const;
    bool FindNextKeyframe(float& localTime) const;
};
