/*
 * Plays arbitrary clips and controllers to see that each is either refused with an exception or
 * yields finite positions and rotations. Each target pairs the input with a fixed counterpart, and
 * Play hands both to the animator through Assets::findFile. Store adds the class name to the
 * input.
 */
#include "engine/Assets.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "tests/fuzz/Fuzz.h"

namespace
{

/// Plays the clip or controller on a figure with two bones. Whatever is accepted must end, and leave finite numbers.
template<class T>
void Play(std::string_view input, std::string_view clip, std::string_view controller)
{
    const LogCapture log;
    const std::string files[]{std::string(clip), std::string(controller)};
    // The comparison serves as the index: "controller.json" is 1, and every other path gets the
    // clip at 0. The array is captured by reference, so the handler is valid only during this
    // call.
    Assets::findFile = Bind([&files](const std::string& path) -> std::optional<Assets::SourceFile> {
        return Assets::SourceFile{files[path == "controller.json"], "fuzz"};
    });
    try {
        // The input is read directly first, so malformed text is refused before a figure is made.
        World::CreateAsset<T>().FromJson(JsonValue::Parse(input));
        SceneObject& figure = SceneObject::Create("figure");
        const Transform& arm = SceneObject::Create("arm", &figure.GetTransform()).GetTransform();
        auto& animator = figure.AddComponent<Animator>();
        animator.SetController(Assets::Load<AnimatorController>("controller.json"));
        // The steps include no time at all and one longer than the half second of the fixed clip,
        // so loops and ends are passed within a single step.
        for (const float seconds : {0.f, 0.1f, 1.f, 0.3f}) {
            animator.Advance(seconds);
            // Each parameter flips between 0 and 1 after each step, so that conditions on it
            // change both ways.
            for (const std::int32_t parameter : animator.GetParameters())
                animator.SetNumber(parameter, animator.GetNumber(parameter) == 0 ? 1 : 0);
        }
        const Quaternion turn = arm.GetLocalRotation();
        // A NaN or an infinity in any component carries through the sum, so one check covers them
        // all.
        if (!std::isfinite(SquaredLength(arm.GetPosition() + figure.GetTransform().GetPosition()) + Dot(turn, turn)))
            std::abort();
    } catch (const JsonError&) {
    } catch (const std::runtime_error&) {
    }
    // Reached after a refusal too, so the next input begins with an empty world.
    World::Reset();
}

std::string Store(std::string_view className, std::string_view json)
{
    // {"length": 1} becomes {"class": "AnimationClip", "length": 1}. Input without a brace is
    // passed on unchanged, for the parser to refuse.
    const std::size_t begin = json.find('{');
    return begin == std::string_view::npos ? std::string(json) : fmt::format("{{\"class\": \"{}\", {}", className, json.substr(begin + 1));
}

} // namespace

FUZZ(AnimationClip)
{
    // State B plays the same clip backwards, so the input's keys are read in both directions and
    // blended.
    Play<AnimationClip>(input, Store("AnimationClip", input), R"({"class": "AnimatorController", "parameters": {"a": 0}, "layers": [
        {"states": [{"name": "A", "clip": "clip.json", "transitions": [{"to": "B", "exitTime": 0.5, "duration": 0.2}]},
                    {"name": "B", "clip": "clip.json", "speed": -1}]}]})");
}

FUZZ(AnimatorController)
{
    Play<AnimatorController>(input, R"({"class": "AnimationClip", "length": 0.5, "isLooping": true,
        "tracks": [{"bone": "arm", "rotations": [[0, [0, 0, 0]], [0.5, [0, 90, 0]]]}], "way": {"positions": [[0, [0, 0, 0]], [0.5, [0, 0, 1]]]},
        "parameters": {"a": {"keys": [[0, 1]]}}, "events": [{"time": 0.2, "method": "Step"}]})",
                             Store("AnimatorController", input));
}
