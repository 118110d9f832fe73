// The step "Animation" with 30 figures of 60 bones that mix five clips each, against the same poses mixed in plain arrays and given to the
// same bones. Mixing is quicker, as it computes four bones at once; the rest goes into states, transitions and events.
#include <benchmark/benchmark.h>
#include <fmt/core.h>

#include "engine/Time.h"
#include "engine/World.h"
#include "engine/animation/Animator.h"
#include "tests/SpeedGoals.h"

namespace
{

// Both benchmarks use these numbers, so they move the same bones through the same poses.
constexpr int figures = 30;
constexpr int bones = 60;
constexpr int clips = 5;
constexpr int frames = 30;

/// The pose of a bone in a clip, in degrees.
Vector3 GetAngles(int clip, int bone, int frame)
{
    // Bone 2 of clip 1 at frame 3 gets (16, 16, 5): 7 + 6 + 3, 10 + 6, and 5 * 1. The remainders
    // keep the angles small, and the last one differs from clip to clip.
    return {float((clip * 7 + bone * 3 + frame) % 40), float((bone * 5 + frame * 2) % 30), float(clip * 5)};
}

/// Five bones with a limb of eleven on each.
std::vector<Transform*> MakeFigure()
{
    std::vector<Transform*> made;
    Transform* root = &SceneObject::Create("figure").GetTransform();
    // Bones 0, 12, 24, 36 and 48 hang on the root, and any other on the bone made just before it.
    // The root itself isn't in the list.
    for (int i = 0; i < bones; ++i)
        made.push_back(&SceneObject::Create(fmt::format("bone{}", i), i % 12 == 0 ? root : made.back()).GetTransform());
    return made;
}

AnimationClip& MakeClip(int number)
{
    AnimationClipData data{.length = 1, .isLooping = true};
    for (int bone = 0; bone < bones; ++bone) {
        AnimationClipData::Track& track = data.tracks.emplace_back();
        track.bone = fmt::format("bone{}", bone);
        // Runs up to and including the last frame, so a track has 31 keys, from second 0 to second
        // 1.
        for (int frame = 0; frame <= frames; ++frame)
            track.rotations.push_back({float(frame) / frames, GetAngles(number, bone, frame)});
    }
    data.events.push_back({.time = 0.5f, .method = "Step"});
    auto& clip = World::CreateAsset<AnimationClip>();
    clip.Set(data);
    return clip;
}

void AnimateFigures(benchmark::State& state)
{
    World::Reset();
    AnimatorState move;
    move.name = "Move";
    move.blendedBy = {"speed"};
    for (int i = 0; i < clips; ++i) {
        // All stand at one place, so that all take part.
        AnimatorMotion& motion = move.motions.emplace_back();
        motion.clip = &MakeClip(i);
    }
    // The speed stays at zero, so this condition can be tested but is never met, and the figures
    // stay in their blend.
    move.transitions.push_back({.to = "Move", .conditions = {{.parameter = "speed", .test = AnimatorCondition::Test::Above, .value = 1}}});
    AnimatorStates states;
    states.parameters["speed"] = 0;
    states.layers.emplace_back().states.push_back(move);
    auto& controller = World::CreateAsset<AnimatorController>();
    controller.Set(std::move(states));
    for (int i = 0; i < figures; ++i) {
        // The first bone hangs directly on the root, so its parent is the figure that gets the
        // animator.
        auto& animator = MakeFigure()[0]->GetParent()->GetSceneObject().AddComponent<Animator>();
        animator.logsWarnings = false;
        animator.SetController(&controller);
    }
    // UpdateAll is called without a frame of the world around it, so the time that passes must be
    // set by hand.
    Time::delta = 0.016f;
    for (auto _ : state)
        Animator::UpdateAll();
    World::Reset();
}

void MixPlainArrays(benchmark::State& state)
{
    World::Reset();
    std::vector<std::vector<Transform*>> transforms;
    for (int i = 0; i < figures; ++i)
        transforms.push_back(MakeFigure());
    // The pose of a bone lies at (clip * 31 + frame) * 60 + bone.
    std::vector<Vector4> poses; // by clip, frame and bone
    for (int clip = 0; clip < clips; ++clip)
        for (int frame = 0; frame <= frames; ++frame)
            for (int bone = 0; bone < bones; ++bone) {
                const Quaternion turn = Quaternion::Euler(GetAngles(clip, bone, frame));
                poses.push_back({turn.x, turn.y, turn.z, turn.w});
            }
    float time = 0;
    std::array<Vector4, bones> sums;
    for (auto _ : state) {
        time = std::fmod(time + 0.016f, 1.f);
        const int frame = static_cast<int>(time * frames);
        // Both shares already contain the weight of a clip, a fifth. At 0.25 s the position is
        // 7.5, so frame 7 and the one after it get 0.1 each.
        const float second = (time * frames - float(frame)) / clips, first = 1.f / clips - second;
        for (const std::vector<Transform*>& figure : transforms) {
            sums.fill({});
            for (int clip = 0; clip < clips; ++clip) {
                // Time stays below one second, so the frame is at most 29 and the pose that
                // follows it exists.
                const Vector4* pose = &poses[std::size_t((clip * (frames + 1) + frame) * bones)];
                for (int bone = 0; bone < bones; ++bone) {
                    const Vector4 turn = pose[bone] * first + pose[bone + bones] * second;
                    // A quaternion and its negative are the same turn. Without the change of sign,
                    // two that lie on opposite sides would cancel each other out. The first clip
                    // meets a sum of zero and is added as it is.
                    sums[std::size_t(bone)] += Dot(turn, sums[std::size_t(bone)]) < 0 ? -turn : turn;
                }
            }
            for (int bone = 0; bone < bones; ++bone) {
                const auto [x, y, z, w] = sums[std::size_t(bone)];
                // The weighted sum is shorter than one in general, and a rotation needs unit
                // length.
                figure[std::size_t(bone)]->SetLocalRotation(Normalize(Quaternion{x, y, z, w}));
            }
        }
    }
    World::Reset();
}

} // namespace

BENCHMARK(AnimateFigures)->Unit(benchmark::kMicrosecond);
BENCHMARK(MixPlainArrays)->Unit(benchmark::kMicrosecond);
// The second and the fourth text repeat the names of the two functions, so they must change
// together with them.
const SpeedGoal figures30("30 animated figures", "AnimateFigures", "plain arrays", "MixPlainArrays", 1.2);
