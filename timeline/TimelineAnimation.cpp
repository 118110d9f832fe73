#include "timeline/TimelineAnimation.h"

#include <bit>

#include "core/Hashes.h"
#include "timeline/TimelineThread.h"

std::int32_t TimelineAnimationCurve::GetHashCode()
{
    if (hashcode == 0 && curve)
        hashcode = GenerateHashCode(*curve);
    return hashcode;
}

std::int32_t TimelineAnimationCurve::GenerateHashCode(const AnimationCurve& curve)
{
    std::vector<std::int32_t> numbers{static_cast<std::int32_t>(curve.keys.size())};
    for (const Keyframe& key : curve.keys) {
        for (const float number : {key.inTangent, key.outTangent, key.value, key.time})
            numbers.push_back(number == 0 ? 0 : std::bit_cast<std::int32_t>(number)); // Both zeros are equal.
        numbers.push_back(key.tangentMode);
    }
    return MD5GenerateHash(std::as_bytes(std::span(numbers)));
}

TimelineAnimationProperty TimelineAnimationProperty::DeepClone(const TimelineThread& thread) const
{
    TimelineAnimationProperty clone = *this;
    if (propertyObject)
        clone.propertyObject = thread.GetSceneObject().GetComponent(propertyObject->GetType());
    return clone;
}

bool TimelineAnimationProperty::FindPrevKeyframe(float time, float& nearestKeyFrame) const
{
    const float before = nearestKeyFrame;
    for (const TimelineAnimationCurve& each : curves)
        for (const Keyframe& key : each.GetKeys())
            if (key.time < time)
                nearestKeyFrame = std::max(nearestKeyFrame, key.time);
    return nearestKeyFrame != before;
}

bool TimelineAnimationProperty::FindNextKeyframe(float time, float& nearestKeyFrame) const
{
    const float before = nearestKeyFrame;
    for (const TimelineAnimationCurve& each : curves)
        for (const Keyframe& key : each.GetKeys())
            if (key.time > time)
                nearestKeyFrame = std::min(nearestKeyFrame, key.time);
    return nearestKeyFrame != before;
}

TimelineThreadAnimation TimelineThreadAnimation::DeepClone(TimelineThread& thread) const
{
    TimelineThreadAnimation clone = *this;
    clone.threadComponent = &thread;
    for (TimelineAnimationProperty& property : clone.animationProperties)
        property = property.DeepClone(thread);
    return clone;
}

bool TimelineThreadAnimation::FindPrevKeyframe(float& localTime) const
{
    float nearest = std::numeric_limits<float>::lowest();
    bool isFound = false;
    for (const TimelineAnimationProperty& property : animationProperties)
        isFound |= property.FindPrevKeyframe(localTime, nearest);
    if (isFound)
        localTime = nearest;
    return isFound;
}

bool TimelineThreadAnimation::FindNextKeyframe(float& localTime) const
{
    float nearest = std::numeric_limits<float>::max();
    bool isFound = false;
    for (const TimelineAnimationProperty& property : animationProperties)
        isFound |= property.FindNextKeyframe(localTime, nearest);
    if (isFound)
        localTime = nearest;
    return isFound;
}

#include "timeline/TimelineAnimation.described.h"
