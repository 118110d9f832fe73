/*
 * Translates between components and their numbers by two parallel lists: a position found in one
 * is looked up in the other.
 */
#include "sceneio/links/PrefabRoot.h"

#include <algorithm>

#include "engine/SceneObject.h"

const PrefabRoot* PrefabRoot::FindOf(const Component& component)
{
    // Between the two, there may be copies of other templates to which the component was added.
    for (const Transform* at = &component.GetTransform(); at; at = at->GetParent()) {
        const auto* root = at->GetSceneObject().GetComponent<PrefabRoot>();
        if (root && root->FindFileID(component) != 0)
            return root;
    }
    return nullptr;
}

Component* PrefabRoot::FindComponent(std::int32_t fileID) const
{
    // A search without a hit gives the size of the list, which the next line turns into null. The
    // shorter list sets the limit: with 3 numbers and 2 components, a hit at position 2 is null,
    // too.
    const auto place = static_cast<std::size_t>(std::ranges::find(fileIDs, fileID) - fileIDs.begin());
    return place < std::min(fileIDs.size(), fileComponents.size()) ? fileComponents[place].Get() : nullptr;
}

std::int32_t PrefabRoot::FindFileID(const Component& component) const
{
    const auto place = static_cast<std::size_t>(std::ranges::find(fileComponents, &component) - fileComponents.begin());
    return place < std::min(fileIDs.size(), fileComponents.size()) ? fileIDs[place] : 0;
}

#include "sceneio/links/PrefabRoot.described.h"
