// Scene.h: a set of scene objects that is loaded and unloaded as a whole.
#pragma once

#include "engine/Object.h"

class SceneObject;
class Transform;

class Scene final : public Object
{
    REFLECTED_OBJECT(Scene)

public:
    /// A new, empty scene beside the others.
    static Scene& Create(std::string name);
    /// The scene that new objects join. There always is one.
    static Scene& GetActive();
    /// The loaded scene of that name, or null.
    static Scene* Find(std::string_view name);
    static std::span<Scene* const> GetAll();

    void MakeActive();
    /// In their order.
    std::span<Transform* const> GetRoots() const { return roots; }
    /// Moves an object here, with all below it. It leaves its parent.
    void Adopt(SceneObject& object);

private:
    friend class Transform;

    explicit Scene(std::string name);
    void LetGo() override;

    TRANSIENT std::vector<Transform*> roots;
};
