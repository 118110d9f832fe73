// SceneObject.h: a named thing in a scene, or in an object template.
#pragma once

#include <vector>

#include "engine/Component.h"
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

    Transform& GetTransform() const { return *transform; }

    bool IsActiveSelf() const { return activeSelf; }
    /// Active itself and below active ancestors only, in a scene.
    bool IsActive() const;
    void SetActive(bool active);

    int GetLayer() const { return layer; }
    void SetLayer(int newLayer);
    const std::string& GetTag() const { return tag; }
    void SetTag(std::string newTag);

    /// Null for a template.
    Scene* GetScene() const;
    bool IsTemplate() const;

    template<class T>
    T& AddComponent()
    {
        return static_cast<T&>(AddComponent(*reflect::TypeOf<T>()));
    }
    Component& AddComponent(const reflect::Type& type);

    /// In the order in which they were added, the transform first.
    std::span<Component* const> GetComponents() const { return components; }

    /// The first component that is a T or implements it; null if there is none.
    template<class T>
    T* GetComponent() const;
    Component* GetComponent(const reflect::Type& type) const;

    /// In this object or below it, depth first and itself included. Inactive objects only count when asked for.
    template<class T>
    T* GetComponentInChildren(bool includeInactive = false) const;
    template<class T>
    std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const;
    /// The same into a list that the caller keeps: it is emptied first.
    template<class T>
    void GetComponentsInChildren(std::vector<T*>& found, bool includeInactive = false) const;
    /// In this object or the nearest ancestor that has one.
    template<class T>
    T* GetComponentInParent(bool includeInactive = false) const;

private:
    friend class World;

    bool activeSelf = true;
    int layer = 0;
    std::string tag;
    TRANSIENT Transform* transform = nullptr;
    TRANSIENT std::vector<Component*> components;
    TRANSIENT Scene* scene = nullptr;
};
