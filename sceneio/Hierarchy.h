// Hierarchy.h: walks through scene objects and all below them, parents first. SceneObject::VisitSubtree is quicker where nothing is moved.
#pragma once

#include <string_view>

#include "engine/SceneObject.h"

class Hierarchy
{
public:
    /// The function gets each object and says whether to go on below it. It may destroy objects; children that come or go meanwhile shift
    /// the places of the others.
    template<class Functor>
    static void TraverseApplyFunctor(SceneObject& root, const Functor& func)
    {
        const Ref<SceneObject> object = &root;
        if (!func(root) || !object)
            return;
        const std::size_t count = root.GetTransform().GetChildren().size();
        for (std::size_t i = 0; i < count && object && i < root.GetTransform().GetChildren().size(); ++i)
            TraverseApplyFunctor(root.GetTransform().GetChildren()[i]->GetSceneObject(), func);
    }
    /// Calls it with the object and all below it: the children that each had once it returned, wherever they have gone since.
    template<class Functor>
    static void TraverseApplyFunctorSafe(SceneObject& root, const Functor& func)
    {
        const Ref<SceneObject> object = &root;
        if (!func(root) || !object)
            return;
        const auto children = root.GetTransform().GetChildren();
        for (const Ref<Transform>& child : std::vector<Ref<Transform>>(children.begin(), children.end()))
            if (child)
                TraverseApplyFunctorSafe(child->GetSceneObject(), func);
    }

    /// Calls the CALLABLE method of that name on every component that has one, in all active objects. Null for no argument.
    static void SendMessageAll(std::string_view func, Object* msg);
    /// Calls a method in an object and all below it, on components that are a T. It must take what is given.
    template<class T = Component>
    static void InvokeMethod(SceneObject& root, std::string_view func, const reflect::Value& msg = {})
    {
        InvokeMethod(root, *reflect::TypeOf<T>(), func, msg);
    }

private:
    static void InvokeMethod(SceneObject& root, const reflect::Type& type, std::string_view func, const reflect::Value& msg);
};

/// Objects that stay listed whatever becomes of the list from which they were copied.
struct ListGameObject {
    REFLECTED(ListGameObject)

    ListGameObject() = default;
    explicit ListGameObject(std::vector<Ref<SceneObject>> objects) : list(std::move(objects)) {}

    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }

    std::vector<Ref<SceneObject>> list;
};
