/*
 * Finds objects by name or tag, changes children and layers, and runs timed steps. Searches below
 * a root go through the Transform search of the header, so a null root gives null; the others scan
 * everything that is loaded. The SetLayer overloads all end in the one with an excluded layer.
 */
#include "core/Helper.h"

#include "engine/Time.h"
#include "engine/World.h"

namespace Helper
{

SceneObject* FindInChildren(const SceneObject* root, std::string_view name)
{
    const auto* found = FindInChildren<Transform>(root, name); // Every object has one.
    return found ? &found->GetSceneObject() : nullptr;
}

SceneObject* FindInChildren(const Component* root, std::string_view name)
{
    return FindInChildren(root ? &root->GetSceneObject() : nullptr, name);
}

SceneObject* FindIncludingInactive(std::string_view name)
{
    const std::vector<SceneObject*> all = World::FindAllLoaded<SceneObject>();
    // If several objects share the name, the one that World::FindAllLoaded lists first is taken.
    const auto found = std::ranges::find(all, name, &SceneObject::GetName);
    return found == all.end() ? nullptr : *found;
}

std::vector<SceneObject*> FindAllTagIncludingInactive(std::string_view tag)
{
    std::vector<SceneObject*> found = World::FindAllLoaded<SceneObject>();
    std::erase_if(found, [tag](const SceneObject* object) { return object->GetTag() != tag; });
    return found;
}

std::vector<Ref<SceneObject>> FetchChildList(const Transform& transform)
{
    std::vector<Ref<SceneObject>> children;
    for (const Transform* child : transform.GetChildren())
        children.emplace_back(&child->GetSceneObject());
    return children;
}

void SetChildrenActive(const Transform& transform, bool makeActive)
{
    // Goes through a copied list, because switching an object can run code such as
    // EnableGameobject::WhenEnabled, which may change the children. The check skips references
    // that have become empty meanwhile.
    for (const Ref<SceneObject>& child : FetchChildList(transform))
        if (child)
            child->SetActive(makeActive);
}

void DestroyAllChildren(const SceneObject& parent)
{
    for (const Transform* child : parent.GetTransform().GetChildren())
        World::Destroy(&child->GetSceneObject());
}

void SetLayer(SceneObject& object, int layer, bool recursive)
{
    // Excluding the target layer itself passes over only the objects that are already there.
    SetLayer(object, layer, layer, recursive);
}

void SetLayer(SceneObject& object, Layers layer, bool recursive)
{
    SetLayer(object, static_cast<int>(layer), recursive);
}

void SetLayer(SceneObject& object, int layer, int excludeLayer, bool includeChildren)
{
    const auto move = [=](SceneObject& moved) {
        if (moved.GetLayer() != excludeLayer)
            moved.SetLayer(layer);
    };
    // An excluded object keeps its layer, but the objects below it are still visited and may move.
    if (includeChildren)
        object.VisitSubtree(move);
    else
        move(object);
}

Task<> Step(float seconds, Callback<void(float)> step)
{
    for (float progress = 0; progress < 1;) {
        progress = std::min(1.f, progress + Time::delta / seconds); // In this order 0 / 0 counts as the end.
        // The curve turns 0.25 into 0.15625, leaves 0.5 as it is and ends at exactly 1. The first
        // call comes before any wait and already includes one frame's progress; after the last
        // call the task waits one more frame.
        step(progress * progress * (3 - 2 * progress));
        co_await NextFrame{};
    }
}

} // namespace Helper
