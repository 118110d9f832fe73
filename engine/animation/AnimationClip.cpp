/*
 * Turns the keys of a stored clip into values at even moments, so that a moment is found by
 * arithmetic instead of a search. Set refuses bad data first, then settles the length and the
 * number of intervals that all sampled lists share. A Sampler smooths the keys and reads them off
 * at those moments, and Collect and JoinFours arrange the results frame by frame. GetMotion works
 * on the sampled way alone, joining poses through Then and Back.
 */
#include "engine/animation/AnimationClip.h"

#include "engine/Json.h"

namespace
{

constexpr float framesPerSecond = 30;
constexpr float longest = 3600; ///< in seconds
/// Of all bones and frames together: more than any clip needs, and little enough that a damaged one can't fill the memory.
constexpr std::size_t mostValues = 1'000'000;
constexpr float largest = 1e6f;

using Key = AnimationClipData::Key;

void Require(bool isSound, std::string_view problem)
{
    if (!isSound)
        throw std::runtime_error(std::string(problem));
}

void CheckTime(float time)
{
    Require(time >= 0 && time <= longest, "a time is out of range");
}

void Check(const std::vector<Key>& keys)
{
    for (const Key& key : keys) {
        CheckTime(key.time);
        // NaN fails this comparison, and a square that overflows is infinite, so both are refused.
        Require(SquaredLength(key.value) < largest * largest, "a value is out of range");
    }
    Require(std::ranges::is_sorted(keys, {}, &Key::time), "the keys are not in the order of their times");
}

void Check(const AnimationCurve& curve)
{
    // Curves are held less strictly than tracks: times may be negative and tangents infinite, but
    // nothing may be NaN.
    for (const Keyframe& key : curve.keys)
        Require(std::abs(key.time) <= longest && std::isfinite(key.value) && !std::isnan(key.inTangent) && !std::isnan(key.outTangent),
                "a key of a curve is out of range");
    Require(std::ranges::is_sorted(curve.keys, {}, &Keyframe::time), "the keys of a curve are not in the order of their times");
}

/// Between the slopes to both neighbours. Flat where the value turns or begins to rest, so that a foot on the ground stays there.
float FindSlope(float before, float behind)
{
    if (before * behind <= 0)
        return 0;
    // The limit of three times the gentler slope keeps a cubic from swinging past its keys. Slopes
    // of 2 and 4 give their mean, 3; slopes of 1 and 10 have the mean 5.5, but give 3.
    const float mean = (before + behind) / 2;
    return std::copysign(std::min(std::abs(mean), 3 * std::min(std::abs(before), std::abs(behind))), mean);
}

void Smooth(AnimationCurve& curve, bool isLooping)
{
    std::vector<Keyframe>& keys = curve.keys;
    const auto slopeBehind = [&](std::size_t i) {
        const float seconds = keys[i + 1].time - keys[i].time;
        // Two keys at the same time would divide by zero. With 0 instead, FindSlope returns 0 too,
        // so inner keys beside a jump are flat.
        return seconds > 0 ? (keys[i + 1].value - keys[i].value) / seconds : 0;
    };
    if (keys.size() < 2)
        return;
    const float first = slopeBehind(0), last = slopeBehind(keys.size() - 2);
    // A loop that ends on its first value gets the same slope at both ends, from the last interval
    // into the first, so that the repeat shows no kink.
    const bool isRound = isLooping && keys.front().value == keys.back().value;
    keys.front().outTangent = isRound ? FindSlope(last, first) : first;
    keys.back().inTangent = isRound ? FindSlope(last, first) : last;
    for (std::size_t i = 1; i + 1 < keys.size(); ++i)
        keys[i].inTangent = keys[i].outTangent = FindSlope(slopeBehind(i - 1), slopeBehind(i));
}

Vector4 ToVector(Quaternion rotation)
{
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

Quaternion ToRotation(Vector4 v)
{
    return Normalize(Quaternion{v.x, v.y, v.z, v.w});
}

/// The values at the moments from 0 to the length.
class Sampler
{
public:
    Sampler(const AnimationClipData& data, float length, int intervals) : isLooping(data.isLooping), length(length), intervals(intervals) {}

    std::vector<Vector4> SampleRotations(const std::vector<Key>& keys) const
    {
        std::vector<Vector4> turns;
        for (const Key& key : keys) {
            const Vector4 turn = ToVector(Quaternion::Euler(key.value));
            // A quaternion and its negative are the same rotation. Taking the one on the side of
            // the turn chosen before lets the parts go the short way between keys.
            turns.push_back(!turns.empty() && Dot(turns.back(), turn) < 0 ? -turn : turn);
        }
        std::vector<Vector4> sampled = Sample(keys, turns);
        for (Vector4& turn : sampled)
            turn = ToVector(ToRotation(turn));
        return sampled;
    }

    std::vector<Vector3> SampleVectors(const std::vector<Key>& keys) const
    {
        std::vector<Vector4> values;
        for (const Key& key : keys)
            values.push_back({key.value.x, key.value.y, key.value.z, 0});
        std::vector<Vector3> sampled;
        for (const Vector4& value : Sample(keys, values))
            sampled.push_back({value.x, value.y, value.z});
        return sampled;
    }

private:
    // Both ends count: with a length of 2 and 60 intervals there are 61 values, and i = 15 reads
    // the curve at 0.5 seconds. An empty list of keys gives as many, on which Set relies for the
    // way.
    std::vector<Vector4> Sample(const std::vector<Key>& keys, const std::vector<Vector4>& values) const
    {
        std::vector<Vector4> sampled(static_cast<std::size_t>(intervals) + 1);
        for (float Vector4::* part : {&Vector4::x, &Vector4::y, &Vector4::z, &Vector4::w}) {
            AnimationCurve curve;
            for (std::size_t i = 0; i < keys.size(); ++i)
                curve.keys.push_back({.time = keys[i].time, .value = values[i].*part});
            Smooth(curve, isLooping);
            for (int i = 0; i <= intervals; ++i)
                sampled[static_cast<std::size_t>(i)].*part = curve.Evaluate(length * static_cast<float>(i) / static_cast<float>(intervals));
        }
        return sampled;
    }

    bool isLooping;
    float length;
    int intervals;
};

float FindLength(const AnimationClipData& data)
{
    // A length that is given stands, even if keys lie beyond it or it is negative; Set refuses the
    // latter.
    if (data.length != 0)
        return data.length;
    float length = 0;
    const auto hold = [&](const auto& keys) {
        if (!keys.empty())
            length = std::max(length, keys.back().time);
    };
    const auto holdTrack = [&](const AnimationClipData::Track& track) {
        hold(track.rotations);
        hold(track.positions);
        hold(track.scales);
    };
    std::ranges::for_each(data.tracks, holdTrack);
    holdTrack(data.way);
    for (const auto* curves : {&data.parameters, &data.members})
        for (const auto& [name, curve] : *curves)
            hold(curve.keys);
    for (const AnimationEvent& event : data.events)
        length = std::max(length, event.time);
    // A clip with nothing later than 0, such as a single key that holds a pose, lasts one second,
    // as Set would refuse a length of 0.
    return length > 0 ? length : 1;
}

/// Those of one kind, frame by frame.
template<class T, class Sample>
AnimationClip::Frames<T> Collect(const AnimationClipData& data, std::vector<Key> AnimationClipData::Track::* keys, Sample sample)
{
    AnimationClip::Frames<T> frames;
    std::vector<std::vector<T>> columns;
    for (const AnimationClipData::Track& track : data.tracks) {
        // Bones without keys of this kind are left out, so rotations, positions and scales may
        // each name different bones.
        if ((track.*keys).empty())
            continue;
        frames.bones.push_back(track.bone);
        columns.push_back(sample(track.*keys));
    }
    // Two bones over three frames come out as A0 B0 A1 B1 A2 B2. All columns are equally long, as
    // one Sampler made them.
    for (std::size_t i = 0; !columns.empty() && i < columns[0].size(); ++i)
        for (const std::vector<T>& column : columns)
            frames.values.push_back(column[i]);
    return frames;
}

AnimationClip::Frames<AnimationClip::FourRotations> JoinFours(AnimationClip::Frames<Vector4> single)
{
    AnimationClip::Frames<AnimationClip::FourRotations> joined{.bones = std::move(single.bones)};
    const std::size_t count = joined.bones.size();
    for (std::size_t i = 0; i < single.values.size(); ++i) {
        // Each frame begins a new four. With six bones, value 11 is bone 5 of frame 1 and goes to
        // place 1 of that frame's second four. Without bones there are no values, so count is
        // never 0 here.
        const std::size_t place = i % count % 4;
        if (place == 0)
            joined.values.emplace_back();
        AnimationClip::FourRotations& four = joined.values.back();
        const auto [x, y, z, w] = single.values[i];
        four.x[place] = x;
        four.y[place] = y;
        four.z[place] = z;
        four.w[place] = w;
    }
    return joined;
}

// Takes the second pose as seen from the first. Normalizing keeps rounding errors from growing
// when GetMotion joins many.
AnimationClip::Pose Then(const AnimationClip::Pose& first, const AnimationClip::Pose& second)
{
    return {first.position + first.rotation * second.position, Normalize(first.rotation * second.rotation)};
}

AnimationClip::Pose Back(const AnimationClip::Pose& pose)
{
    const Quaternion rotation = Inverse(pose.rotation);
    return {-(rotation * pose.position), rotation};
}

} // namespace

void AnimationClip::FromJson(const JsonValue& json)
{
    Set(json.As<AnimationClipData>({.handWritten = true}));
}

void AnimationClip::Set(const AnimationClipData& data)
{
    // All checks come before the first member is changed, so refused data leaves the clip as it
    // was.
    for (const AnimationClipData::Track& track : data.tracks)
        for (const auto* keys : {&track.rotations, &track.positions, &track.scales})
            Check(*keys);
    Check(data.way.rotations);
    Check(data.way.positions);
    for (const auto* all : {&data.parameters, &data.members})
        for (const auto& [name, curve] : *all)
            Check(curve);
    for (const AnimationEvent& event : data.events)
        CheckTime(event.time);
    const float newLength = FindLength(data);
    Require(newLength > 0 && newLength <= longest, "the length is out of range");
    // The small deduction keeps rounding from adding an interval: 60.0001 still gives 60. The
    // range check above keeps the number within an int, and FindMoment needs at least one
    // interval.
    const int newIntervals = std::max(1, static_cast<int>(std::ceil(newLength * framesPerSecond - 1e-3f)));
    Require(static_cast<std::size_t>(newIntervals) * data.tracks.size() <= mostValues, "the clip is too large");

    length = newLength;
    isLooping = data.isLooping;
    intervals = newIntervals;
    const Sampler sampler(data, length, intervals);
    const auto sampleRotations = [&](const std::vector<Key>& keys) { return sampler.SampleRotations(keys); };
    const auto sampleVectors = [&](const std::vector<Key>& keys) { return sampler.SampleVectors(keys); };
    rotations = JoinFours(Collect<Vector4>(data, &AnimationClipData::Track::rotations, sampleRotations));
    positions = Collect<Vector3>(data, &AnimationClipData::Track::positions, sampleVectors);
    scales = Collect<Vector3>(data, &AnimationClipData::Track::scales, sampleVectors);

    way.clear();
    if (!data.way.rotations.empty() || !data.way.positions.empty()) {
        const std::vector<Vector3> places = sampler.SampleVectors(data.way.positions);
        const std::vector<Vector4> turns = sampler.SampleRotations(data.way.rotations);
        for (std::size_t i = 0; i < places.size(); ++i)
            way.push_back({places[i], ToRotation(turns[i])});
    }
    curves.clear();
    for (const auto& [name, curve] : data.parameters)
        curves.push_back({name, curve});
    for (const auto& [name, curve] : data.members)
        curves.push_back({name, curve});
    events = data.events;
    // Events at the same time keep the order in which they were stored.
    std::ranges::stable_sort(events, {}, &AnimationEvent::time);
}

AnimationClip::Pose AnimationClip::GetWay(float time) const
{
    // Needs a way that isn't empty. The frame is at most intervals - 1, so there is one after it.
    const auto [frame, part] = FindMoment(time);
    return {Lerp(way[frame].position, way[frame + 1].position, part), Lerp(way[frame].rotation, way[frame + 1].rotation, part)};
}

AnimationClip::Pose AnimationClip::GetMotion(double from, double to) const
{
    if (way.empty())
        return {};
    if (!isLooping)
        return Then(Back(GetWay(static_cast<float>(from))), GetWay(static_cast<float>(to)));
    // From 0.9 to 1.2 one boundary is crossed: the way up to 0.9 is undone, one whole run follows,
    // then the way up to 0.2. From 1.2 back to 0.9, the inverse of a run stands in between.
    const double runs = std::floor(to) - std::floor(from);
    Pose motion = Back(GetWay(static_cast<float>(from - std::floor(from))));
    const Pose run = Then(way.back(), Back(way.front()));
    constexpr double mostRuns = 10; // More, in one frame, would be a fault.
    for (int i = 0; i < std::min(std::abs(runs), mostRuns); ++i)
        motion = Then(motion, runs > 0 ? run : Back(run));
    return Then(motion, GetWay(static_cast<float>(to - std::floor(to))));
}

#include "engine/animation/AnimationClip.described.h"
