// AvatarReparenter.h: effects that come with a part of a figure, and move with its bones.
#pragma once

#include <vector>

#include "engine/Component.h"

class CharacterAvatarRoot;
class CharacterSkinInstance;

/// Stands in a part, below an object that is called like a bone. All that is directly below goes to that bone, keeps its place relative to
/// it, and ends with the part. Without such a bone it stays.
class AvatarReparenter final : public Component
{
    REFLECTED_OBJECT(AvatarReparenter)

public:
    void Reparent(const CharacterSkinInstance& skin);
    void Reparent(CharacterAvatarRoot& avatar);
    /// Also before they have moved.
    void SetRenderState(bool shown);
    const std::vector<Ref<SceneObject>>& ChildObjects() const { return childObjects; }

    void WhenDestroyed() override;

private:
    void Reparent(Transform* bone);

    STORED std::vector<Ref<SceneObject>> childObjects; ///< as it last found them
};
