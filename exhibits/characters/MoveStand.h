// MoveStand.h: shows how a figure moves that a developer steers.
#pragma once

#include "engine/Component.h"

class AnimatorController;
class CharacterSkinFactory;

/// The figure walks by the arrow keys, from a cross that marks where it began. With a jetpack it flies on the spot instead, as the pointer
/// is dragged.
class MoveStand final : public Component
{
    REFLECTED_OBJECT(MoveStand)

public:
    std::string skin;
    Ref<AnimatorController> controller; ///< has the parameters "moveLR" and "moveFB"
    Ref<SceneObject> jetPack;           ///< a template; null for none
    Ref<Transform> lookAtObject;        ///< for who flies; a cross marks it

    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    Task<> Show();

    std::shared_ptr<CharacterSkinFactory> factory;
};
