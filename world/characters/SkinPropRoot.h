// SkinPropRoot.h: a part of a figure that hangs on one of its bones, such as a crown or a medal.
#pragma once

#include "engine/Component.h"

class CharacterAvatarRoot;

/// On the top object of the part.
class SkinPropRoot final : public Component
{
    REFLECTED_OBJECT(SkinPropRoot)

public:
    static constexpr const char* medalBone = "Shoulders";

    std::string parentBoneID;
    Ref<SceneObject> reparentRoot; ///< what goes to the bone, and keeps its place relative to it

    /// Only the first call does something. Without such a bone the prop stays in its part.
    void OnAdd(CharacterAvatarRoot& avatar);
    bool IsReparented() const { return reparented; }
    /// Gives the prop its place among all medals: eleven on one side of the chest, the others on the other.
    void PositionMedal(int medal) const;

    /// The prop ends with its part.
    void WhenDestroyed() override;

private:
    STORED bool reparented = false;
};
