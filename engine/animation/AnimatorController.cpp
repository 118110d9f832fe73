/*
 * Turns a controller's data into states that an animator can play, and numbers the bones and
 * curves that its clips drive. Set lets Connect resolve the names and collect the clips, then
 * builds the targets from that list, so a clip's index in the states is also its place in the
 * targets. An override controller shares the other's states and builds only targets of its own,
 * with replacements at the same places, which keeps those indices valid.
 */
#include "engine/animation/AnimatorController.h"

#include "engine/Assets.h"
#include "engine/Json.h"

namespace
{

template<class T>
T Read(const JsonValue& json)
{
    return json.As<T>({.handWritten = true, .readReference = Assets::ReadReference});
}

/// The number of each name, in a list that grows by those which are new.
class Numbering
{
public:
    explicit Numbering(std::vector<std::string>& names) : names(names) {}

    // A new name gets the current size of the list, which is the place where push_back then puts
    // it; a known one keeps its number. This only fits if the list is empty when the numbering
    // starts.
    std::uint32_t operator()(const std::string& name)
    {
        const auto [known, isNew] = numbers.emplace(name, static_cast<std::uint32_t>(names.size()));
        if (isNew)
            names.push_back(name);
        return known->second;
    }
    std::vector<std::uint32_t> operator()(const std::vector<std::string>& all)
    {
        std::vector<std::uint32_t> found;
        for (const std::string& name : all)
            found.push_back((*this)(name));
        return found;
    }

private:
    std::vector<std::string>& names;
    std::unordered_map<std::string, std::uint32_t> numbers;
};

} // namespace

AnimatorTargets::AnimatorTargets(std::span<AnimationClip* const> allClips)
{
    Numbering numberBone(bones), numberCurve(curves);
    for (AnimationClip* clip : allClips) {
        // A null clip takes up a place, too, or the indices of the clips after it would shift.
        Clip& added = clips.emplace_back();
        if (!clip)
            continue;
        added.clip = clip;
        added.rotations = numberBone(clip->GetRotations().bones);
        added.positions = numberBone(clip->GetPositions().bones);
        added.scales = numberBone(clip->GetScales().bones);
        moves |= !added.positions.empty();
        scales |= !added.scales.empty();
        for (const AnimationClip::Curve& curve : clip->GetCurves())
            added.curves.push_back(numberCurve(curve.target));
        // The clip is in the list already, so the search ends at itself at the latest. If clips 0
        // and 2 turn bones 0, 1 and clip 1 turns 1, 0, they get 0, 1, 0.
        added.turned = static_cast<std::size_t>(std::ranges::find(clips, added.rotations, &Clip::rotations) - clips.begin());
    }
}

void AnimatorController::FromJson(const JsonValue& json)
{
    Set(Read<AnimatorStates>(json));
}

void AnimatorController::Set(AnimatorStates newStates)
{
    // Connect stores pointers into the states, so they are put in their final place first. If it
    // throws, the controller keeps what it had.
    const auto made = std::make_shared<AnimatorStates>(std::move(newStates));
    made->Connect();
    states = made;
    targets = std::make_shared<AnimatorTargets>(std::vector<AnimationClip*>(made->clips.begin(), made->clips.end()));
}

std::vector<AnimationClip*> AnimatorController::GetClips() const
{
    std::vector<AnimationClip*> clips;
    for (std::size_t i = 0; targets && i < targets->clips.size(); ++i)
        clips.push_back(targets->clips[i].clip);
    return clips;
}

void AnimatorOverrideController::FromJson(const JsonValue& json)
{
    Set(Read<Data>(json));
}

void AnimatorOverrideController::Set(const Data& data)
{
    if (!data.controller || !data.controller->GetStates())
        throw std::runtime_error("the controller whose clips are replaced is missing or damaged");
    states = data.controller->GetStates();
    overrides.clear();
    std::vector<AnimationClip*> clips;
    // If that controller has replacements itself, those are the originals here.
    for (AnimationClip* original : data.controller->GetClips()) {
        const auto found = std::ranges::find(data.overrides, original, [](const Override& each) { return each.original.Get(); });
        // Without the test for null, a destroyed original could match an override whose own
        // original is null.
        AnimationClip* replacement = original && found != data.overrides.end() ? found->replacement.Get() : nullptr;
        overrides.push_back({original, replacement});
        clips.push_back(replacement ? replacement : original);
    }
    targets = std::make_shared<AnimatorTargets>(clips);
}

#include "engine/animation/AnimatorController.described.h"
