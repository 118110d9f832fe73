// AnimatedPose.h: mixes the clips that play, and gives the result to what they drive.
#pragma once

#include "engine/Transform.h"
#include "engine/animation/StatePlayer.h"

/// What no clip drives any more gets its old value back: a bone the one with which it was found, a parameter or field the one that it had
/// when a clip began to drive it.
class AnimatedPose
{
public:
    /// Finds what is driven, below the root. The bones stay as they are until the next Apply.
    void Bind(Transform& newRoot, const AnimatorStates& states, std::shared_ptr<const AnimatorTargets> newTargets);
    /// Finds it anew if objects have come, gone or moved below the root, such as a weapon that the figure takes.
    void Refresh(const AnimatorStates& states);
    void Apply(const std::vector<StatePlayer>& layers, std::vector<float>& parameters);
    /// Gives all fields their old values, but no bones.
    void ReleaseMembers();

private:
    struct Bone {
        Ref<Transform> transform;
        std::uint8_t changed = 0; ///< what clips have done to it
    };
    static constexpr std::uint8_t turned = 1, moved = 2, scaled = 4;
    /// The pose in which a bone was found. Seldom needed, it doesn't lie between what each frame reads.
    struct Origin {
        Ref<Transform> parent;
        Vector3 position;
        Vector4 rotation; ///< as clips have it
        Vector3 scale;
    };
    struct Driven {
        int parameter = -1;
        Ref<Object> object;
        reflect::Member member;
        float old = 0;
        bool isDriven = false;

        bool Exists() const { return parameter >= 0 || object; }
        float Get(const std::vector<float>& parameters) const;
        void Set(float value, std::vector<float>& parameters) const;
    };

    struct Mixes;
    /// Of the layers together and of one alone, while they are mixed. All animators share their memory.
    static Mixes whole;
    static Mixes ofLayer;

    void BindBones(const AnimatorStates& states);
    void BindCurves(const AnimatorStates& states);
    Driven FindMember(std::string_view path) const;
    static void Release(Driven& member);
    void MixLayer(const StatePlayer& player, Mixes& mixes) const;
    void WriteBones();
    void GiveBack(std::uint32_t place, std::uint8_t kinds);
    void WriteCurves(std::vector<float>& parameters);

    Ref<Transform> root;
    std::uint64_t changes = 0;   ///< of all hierarchies, when this one was looked at
    std::uint64_t hierarchy = 0; ///< then: see HashHierarchy
    std::shared_ptr<const AnimatorTargets> targets;
    std::vector<Bone> bones;              ///< all that were found and are still in their places
    std::vector<Origin> origins;          ///< one for each
    std::uint8_t changed = 0;             ///< whatever clips have done to any bone
    std::vector<std::uint32_t> places;    ///< among them of the targets' bones
    std::vector<std::uint32_t> others;    ///< of those that only an earlier controller has changed
    std::vector<std::vector<bool>> masks; ///< which of the targets' bones belong to each layer; empty for all
    std::vector<Driven> driven;           ///< the targets' curves
};
