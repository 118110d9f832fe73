// Helper.h: finding scene objects by name, and changing whole branches of them. What concerns a single object is in the engine, such as
// World::InstantiateInactive and Transform::IsChildOf.
#pragma once

#include <string_view>
#include <vector>

#include "core/Layers.h"
#include "engine/Callback.h"
#include "engine/SceneObject.h"

namespace Helper
{

// ---- Searches in an object and all below it, inactive ones included

/// The first component that is a T, or implements it, on an object of exactly that name, depth first. Null if there is none,
/// or no object to begin at.
template<class T>
T* FindInChildren(const SceneObject* root, std::string_view name)
{
    if (!root)
        return nullptr;
    if (root->GetName() == name)
        if (T* found = root->GetComponent<T>())
            return found;
    for (const Transform* child : root->GetTransform().GetChildren())
        if (T* found = FindInChildren<T>(&child->GetSceneObject(), name))
            return found;
    return nullptr;
}
template<class T>
T* FindInChildren(const Component* root, std::string_view name)
{
    return FindInChildren<T>(root ? &root->GetSceneObject() : nullptr, name);
}
/// The first object of that name.
SceneObject* FindInChildren(const SceneObject* root, std::string_view name);
SceneObject* FindInChildren(const Component* root, std::string_view name);

/// All such components.
template<class T>
std::vector<T*> FindAllInChildren(const SceneObject* root, std::string_view name)
{
    std::vector<T*> found;
    if (root)
        root->VisitSubtree([&](const SceneObject& object) {
            if (object.GetName() != name)
                return;
            for (Component* component : object.GetComponents())
                if (T* match = CastTo<T>(component))
                    found.push_back(match);
        });
    return found;
}

// ---- Searches among all loaded objects, with inactive ones and templates

SceneObject* FindIncludingInactive(std::string_view name);
std::vector<SceneObject*> FindAllTagIncludingInactive(std::string_view tag);

// ---- Children

/// The objects directly below, in their order.
std::vector<Ref<SceneObject>> FetchChildList(const Transform& transform);
void SetChildrenActive(const Transform& transform, bool makeActive);
void DestroyAllChildren(const SceneObject& parent);

/// Its position, rotation and scale now count from the new parent.
inline void SetParentLocal(const SceneObject& object, Transform* parent)
{
    object.GetTransform().SetParent(parent, false);
}

// ---- Single objects, or whole branches

template<class T>
T& GetOrAddComponent(SceneObject& object)
{
    T* found = object.GetComponent<T>();
    return found ? *found : object.AddComponent<T>();
}

void SetLayer(SceneObject& object, int layer, bool recursive);
void SetLayer(SceneObject& object, Layers layer, bool recursive);
/// Objects on the excluded layer stay there.
void SetLayer(SceneObject& object, int layer, int excludeLayer, bool includeChildren);

// ---- Time

/// Calls back in every frame with how far it is: from 0 to 1, slowly at both ends.
Task<> Step(float seconds, Callback<void(float)> step);

} // namespace Helper
