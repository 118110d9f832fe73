/*
 * Hangs the objects directly below it on the figure's bone that has the same name as its own
 * parent. Both public overloads look that bone up, each in its own source, and the private one
 * lists the children and moves them. The list is how showing, hiding and destroying still reach
 * them afterwards.
 */
#include "world/characters/AvatarReparenter.h"

#include "core/Helper.h"
#include "core/ScratchList.h"
#include "engine/World.h"
#include "engine/graphics/Renderer.h"
#include "world/characters/CharacterAvatarRoot.h"
#include "world/characters/CharacterSkinInstance.h"

namespace
{

std::string GetBoneName(const Component& reparenter)
{
    const Transform* parent = reparenter.GetTransform().GetParent();
    return parent ? parent->GetName() : "";
}

} // namespace

void AvatarReparenter::Reparent(const CharacterSkinInstance& skin)
{
    Reparent(skin.BoneTransform(CharacterSkinInstance::BoneID(GetBoneName(*this))));
}

void AvatarReparenter::Reparent(CharacterAvatarRoot& avatar)
{
    Reparent(avatar.FindBone(GetBoneName(*this)));
}

void AvatarReparenter::Reparent(Transform* bone)
{
    // Listed before the move, for afterwards they are no longer below this object.
    childObjects = Helper::FetchChildList(GetTransform());
    if (bone)
        for (const Ref<SceneObject>& child : childObjects)
            child->GetTransform().SetParent(bone, false);
}

void AvatarReparenter::SetRenderState(bool shown)
{
    if (childObjects.empty())
        childObjects = Helper::FetchChildList(GetTransform());
    for (const Ref<SceneObject>& child : childObjects)
        if (child)
            for (Renderer* renderer : GetComponentsInChildren<Renderer>(*child, true))
                renderer->SetEnabled(shown);
}

void AvatarReparenter::WhenDestroyed()
{
    // Those that have moved hang below bones and wouldn't go with this object.
    for (const Ref<SceneObject>& child : childObjects)
        World::Destroy(child);
}

#include "world/characters/AvatarReparenter.described.h"
