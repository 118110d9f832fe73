/*
 * Makes a copy of a template, found by its id, and puts it at the origin of its object.
 */
#include "vfx/VFXInstantiator.h"

#include "core/GameResourceHolder.h"

void VFXInstantiator::WhenEnabled()
{
    const GameResourceHolder* resources = GameResourceHolder::Instance();
    // While there is a copy, no template is looked up. If none was found, the next enabling tries
    // again.
    const SceneObject* prefab = resources && !prefabInstance ? resources->GetReferencedVFXPrefab(vfxPrefabID) : nullptr;
    if (!prefab)
        return;
    prefabInstance = &World::Instantiate(*prefab);
    prefabInstance->GetTransform().SetParent(&GetTransform());
    prefabInstance->GetTransform().SetLocalPosition({});
}

#include "vfx/VFXInstantiator.described.h"
