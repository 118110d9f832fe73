// FigureObjects.h: searches in figures, which are often templates or wait in a pool, where nothing counts as active.
#pragma once

#include <vector>

#include "engine/SceneObject.h"
#include "engine/physics/PuppetController.h"

namespace FigureObjects
{

/// The object itself and all below it, depth first, without branches that are switched off. Whether the object itself is doesn't matter.
template<class Visitor>
void VisitShown(SceneObject& root, const Visitor& visitor)
{
    visitor(root);
    for (const Transform* child : root.GetTransform().GetChildren())
        if (child->GetSceneObject().IsActiveSelf())
            VisitShown(child->GetSceneObject(), visitor);
}

template<class T>
std::vector<T*> FindShown(SceneObject& root)
{
    std::vector<T*> found;
    VisitShown(root, [&](const SceneObject& object) {
        for (Component* component : object.GetComponents())
            if (T* match = CastTo<T>(component))
                found.push_back(match);
    });
    return found;
}

/// As VisitShown, but only what belongs to the figure: its ragdoll has bones of the same names.
template<class Visitor>
void VisitBones(SceneObject& root, const Visitor& visitor)
{
    visitor(root);
    for (const Transform* child : root.GetTransform().GetChildren())
        if (child->GetSceneObject().IsActiveSelf() && !child->GetSceneObject().GetComponent<PuppetController>())
            VisitBones(child->GetSceneObject(), visitor);
}

} // namespace FigureObjects
