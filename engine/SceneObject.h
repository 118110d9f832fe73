// SceneObject.h: a named thing in a scene, or in an object template.
#pragma once

#include "engine/Component.h"
#include "engine/ComponentList.h"
#include "engine/Transform.h"

class Scene;

/// What it does is up to its components. Layers are numbers from 0 to 31 that cameras and physics choose by.
class SceneObject final : public Object
{
    REFLECTED_OBJECT(SceneObject)

public:
    /// A new active object in the active scene, or under the parent.
    static SceneObject& Create(std::string name, Transform* parent = nullptr);
    /// An object outside every scene, to be copied by Instantiate. Its components are never called.
    static SceneObject& CreateTemplate(std::string name);

    CALLABLE Transform& GetTransform() const { return *transform; }

    bool IsActiveSelf() const { return activeSelf; }
    /// Active itself and below active ancestors only, in a scene.
    bool IsActive() const { return active; }
    CALLABLE void SetActive(bool newActive);
    /// During the last calls of its components, when it can neither be moved nor become active again.
    bool IsBeingDestroyed() const { return ending; }
    /// Whether World::Destroy was called for it, or for something above it: it still works, but ends with this frame.
    bool IsCondemned() const;

    CALLABLE int GetLayer() const { return layer; }
    /// Throws std::out_of_range for a layer that doesn't exist.
    CALLABLE void SetLayer(int newLayer);
    CALLABLE const std::string& GetTag() const { return tag; }
    CALLABLE void SetTag(std::string newTag) { tag = std::move(newTag); }

    /// Null for a template.
    Scene* GetScene() const;
    bool IsTemplate() const { return !GetScene(); }

    template<class T>
    T& AddComponent()
    {
        static_assert(reflect::Access::ClassType<T>(), "A component's class needs REFLECTED_OBJECT.");
        return static_cast<T&>(AddComponent(*reflect::TypeOf<T>()));
    }
    /// Throws std::invalid_argument for a type that can't be added.
    Component& AddComponent(const reflect::Type& type);

    /// In the order in which they were added, the transform first.
    std::span<Component* const> GetComponents() const { return components.Get(); }

    /// The first component that is a T or implements it; null if there is none.
    template<class T>
    T* GetComponent() const;
    Component* GetComponent(const reflect::Type& type) const;
    /// The first component that is a T or implements it. Throws std::logic_error if there is none.
    template<class T>
    T& RequireComponent() const;

    /// In this object or below it, depth first and itself included. Inactive objects only count when asked for.
    template<class T>
    T* GetComponentInChildren(bool includeInactive = false) const;
    template<class T>
    std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const;
    /// Puts the components into a list that the caller keeps: it is emptied first.
    template<class T>
    void GetComponentsInChildren(std::vector<T*>& found, bool includeInactive = false) const;
    /// In this object or the nearest ancestor that has one.
    template<class T>
    T* GetComponentInParent(bool includeInactive = false) const;

    /// This object and all below it, depth first. The visitor must not move any.
    template<class Visitor>
    void VisitSubtree(Visitor&& visitor) const
    {
        visitor(const_cast<SceneObject&>(*this));
        for (const Transform* child : GetTransform().GetChildren())
            child->GetSceneObject().VisitSubtree(visitor);
    }

private:
    friend class Component;
    friend class ObjectCopier;
    friend class Scene;
    friend class Transform;
    friend class World;

    /// So that by name, "active" is what SetActive was given.
    CALLABLE bool GetActive() const { return activeSelf; }

    explicit SceneObject(std::string name);

    /// Adds to the list what this object and those below it have.
    template<class T>
    void Collect(std::vector<T*>& found, bool includeInactive) const;
    /// Adds the component without calling it.
    Component& Attach(const reflect::Type& type);
    [[noreturn]] void ThrowNoComponent(const char* prettyFunction) const;
    /// Brings IsActive up to date after these objects or something above them changed, and calls the components concerned.
    static void UpdateActive(std::span<SceneObject* const> objects);
    void MarkActive(bool newActive, std::vector<SceneObject*>& changed);
    /// Also safe while the visitor adds and removes components; it then may be given the same one again.
    template<class Visitor>
    void VisitComponents(Visitor visitor);
    /// Ends this object and all below it.
    void End();
    void End(Component& component);
    void LetGo() override { components.Clear(); }

    // What searches read comes first, as it then lies together.
    bool active = false;
    bool hasRoutines = false;
    bool condemned = false;
    bool ending = false;
    Ref<Transform> transform;
    ComponentList components;
    std::uint32_t calls = 0; ///< all that any of its components overrides, by ComponentCall
    STORED bool activeSelf = true;
    STORED std::int32_t layer = 0;
    STORED std::string tag;
    Ref<Scene> scene; ///< only of a root
};

template<class T>
T* SceneObject::GetComponent() const
{
    std::size_t place = 0;
    return components.FindNext<T>(place);
}

template<class T>
T& SceneObject::RequireComponent() const
{
    if (T* found = GetComponent<T>())
        return *found;
    ThrowNoComponent(__PRETTY_FUNCTION__);
}

template<class T>
T* SceneObject::GetComponentInChildren(bool includeInactive) const
{
    if (active || includeInactive)
        if (T* found = GetComponent<T>())
            return found;
    for (const Transform* child : GetTransform().GetChildren())
        if (T* found = child->GetSceneObject().GetComponentInChildren<T>(includeInactive))
            return found;
    return nullptr;
}

template<class T>
std::vector<T*> SceneObject::GetComponentsInChildren(bool includeInactive) const
{
    std::vector<T*> found;
    GetComponentsInChildren(found, includeInactive);
    return found;
}

template<class T>
void SceneObject::GetComponentsInChildren(std::vector<T*>& found, bool includeInactive) const
{
    found.clear();
    transform->GetSceneObject().Collect(found, includeInactive); // Which throws if the object was destroyed.
}

template<class T>
void SceneObject::Collect(std::vector<T*>& found, bool includeInactive) const
{
    if (active || includeInactive)
        for (std::size_t place = 0; T* match = components.FindNext<T>(place);)
            found.push_back(match);
    for (const Transform* child : transform.GetLiving()->GetChildren())
        child->sceneObject.GetLiving()->Collect(found, includeInactive);
}

template<class T>
T* SceneObject::GetComponentInParent(bool includeInactive) const
{
    for (const Transform* at = &GetTransform(); at; at = at->GetParent())
        if (at->GetSceneObject().active || includeInactive)
            if (T* found = at->GetSceneObject().GetComponent<T>())
                return found;
    return nullptr;
}
