/*
 * Evaluates the curves of an animated value at a time and writes the numbers to its target, which
 * is looked for on the first call and again until it exists. Long curves with equal keys are
 * joined by their hash once the target is found. Copies for another thread drop the target, so
 * that they look for their own. The key searches hand one bound from curve to curve and property
 * to property, which leaves the nearest key of the thread.
 */
#include "timeline/TimelineAnimation.h"

#include <bit>

#include "core/Hashes.h"
#include "core/WeakValueDictionary.h"
#include "timeline/EaseValue.h"
#include "timeline/TimelineThread.h"

std::int32_t TimelineAnimationCurve::GetHashCode()
{
    // Once computed, the hash is kept: whoever puts in a curve with other keys must set it back to
    // 0. Without a curve, 0 stays 0.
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

void TimelineAnimationCurve::Share()
{
    static Global<WeakValueDictionary<std::int32_t, const AnimationCurve>> curvesInUse;
    // A missing curve has no keys, so below this line the curve can be dereferenced.
    if (GetKeys().size() <= 8)
        return;
    const std::shared_ptr<const AnimationCurve> same = curvesInUse->TryGetValue(GetHashCode());
    // Different keys can have the same hash, so the keys themselves decide.
    if (same && *same == *curve)
        curve = same;
    else
        curvesInUse->Add(GetHashCode(), curve);
}

void TimelineAnimationProperty::Animate(TimelineThread& thread, float time)
{
    if (!target.Exists()) {
        target = TimelineTarget(*this, thread);
        if (!target.Exists())
            return;
        for (TimelineAnimationCurve& each : curves)
            each.Share();
    }
    // Numbers without keys keep what the object shows: with keys for the second of three, the
    // first and third are written back as read.
    const TimelineTarget::Numbers shown = target.Read();
    TimelineTarget::Numbers numbers = shown;
    for (std::size_t i = 0; i < std::min(curves.size(), target.GetSize()); ++i)
        if (!curves[i].GetKeys().empty())
            numbers[i] = EvaluateCurve(i, time);
    if (numbers != shown)
        target.Write(numbers);
}

float TimelineAnimationProperty::EvaluateCurve(std::size_t index, float time) const
{
    const std::span<const Keyframe> keys = curves[index].GetKeys();
    if (curveType == CurveTypes::AnimCurve || keys.size() < 2)
        return curves[index].curve->Evaluate(time);
    // The second key says where the value goes, and when it arrives.
    const EaseValue ease{static_cast<EasingFunctions::EaseType>(curvePropertyValue)};
    // The third argument is the distance, not the goal: from 2 to 10 it is 8. The first key's time
    // and keys behind the second have no effect.
    return ease.Calculate(time, keys[0].value, keys[1].value - keys[0].value, keys[1].time);
}

TimelineAnimationProperty TimelineAnimationProperty::DeepClone(const TimelineThread& thread) const
{
    TimelineAnimationProperty clone = *this;
    clone.target = {};
    if (propertyObject)
        clone.propertyObject = thread.GetSceneObject().GetComponent(propertyObject->GetType());
    return clone;
}

// A key at the time itself doesn't count, or stepping would stay there: from 3, with keys at 1, 3
// and 5, it finds 1.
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
