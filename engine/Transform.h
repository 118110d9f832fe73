// Transform.h: where a scene object stands, and what it belongs to.
#pragma once

#include <span>

#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Siblings.h"

class Scene;

/// Every scene object has exactly one, its first component. Positions are in metres, the system is left-handed with y up.
class Transform final : public Component
{
    REFLECTED_OBJECT(Transform)

public:
    CALLABLE Vector3 GetLocalPosition() const { return localPosition; }
    CALLABLE Quaternion GetLocalRotation() const { return localRotation; }
    CALLABLE Vector3 GetLocalScale() const { return localScale; }
    CALLABLE void SetLocalPosition(Vector3 position)
    {
        localPosition = position;
        MarkMoved();
    }
    CALLABLE void SetLocalRotation(Quaternion rotation)
    {
        localRotation = rotation;
        MarkMoved();
    }
    CALLABLE void SetLocalScale(Vector3 scale)
    {
        localScale = scale;
        MarkMoved();
    }

    CALLABLE Vector3 GetPosition() const { return GetLocalToWorld().GetPosition(); }
    CALLABLE Quaternion GetRotation() const;
    /// Exact only where nothing is rotated below an uneven scale.
    Vector3 GetWorldScale() const;
    CALLABLE void SetPosition(Vector3 position);
    CALLABLE void SetRotation(Quaternion rotation);

    Vector3 GetRight() const;
    Vector3 GetUp() const;
    Vector3 GetForward() const;

    const Matrix4x4& GetLocalToWorld() const
    {
        if (moved)
            UpdateLocalToWorld();
        return localToWorld;
    }
    Matrix4x4 GetWorldToLocal() const;
    Vector3 TransformPoint(Vector3 local) const;
    Vector3 InverseTransformPoint(Vector3 world) const;
    /// Directions are turned, not scaled.
    Vector3 TransformDirection(Vector3 local) const;
    Vector3 InverseTransformDirection(Vector3 world) const;
    void LookAt(Vector3 target, Vector3 up = {0, 1, 0});

    Transform* GetParent() const { return parent; }
    /// Null makes it a root of its scene. With keepWorldPose the object stays where it is in the world.
    /// Throws std::invalid_argument if the new parent is below this one.
    void SetParent(Transform* newParent, bool keepWorldPose = true);
    std::span<Transform* const> GetChildren() const { return children.Get(); }
    int GetSiblingIndex() const;
    void SetSiblingIndex(int index);
    /// Whether the other is this one or one of its ancestors.
    bool IsChildOf(const Transform* other) const;
    /// From now on its moves are listed, also those of what is above it.
    void ListMoves();
    /// Those listed since the last call, each once. Who takes one asks for its GetLocalToWorld, or misses its next move.
    static std::vector<Ref<Transform>> TakeMoved();
    /// Grows along a walk through all scenes, parents before their children. It may change when any object is moved.
    int GetHierarchyOrder() const;

private:
    enum class Listing : std::uint8_t { No, Due, Done }; ///< Due: its next move is to be listed

    friend class ObjectCopier;
    friend class Scene;
    friend class SceneObject;

    /// Makes it the last child of the new parent or, without one, the last root of the scene; null for a template.
    void MoveTo(Transform* newParent, Scene* newScene, bool keepWorldPose);
    /// The list that this one stands in: its parent's children or its scene's roots. Null for the root of a template.
    Siblings* GetSiblings() const;
    void Attach(Transform* newParent, Scene* newScene);
    void Detach();
    void MarkMoved()
    {
        if (!moved)
            TellOfMove();
    }
    void TellOfMove();
    void UpdateLocalToWorld() const;
    static void CountThrough(std::span<Transform* const> transforms, int& count);
    void LetGo() override;

    // At the beginning, near what searches read, lies all that a move looks at.
    mutable bool moved = true; ///< localToWorld is out of date, and so are those below
    Listing listing = Listing::No;
    int hierarchyOrder = 0;
    Siblings children;
    Transform* parent = nullptr;
    STORED Vector3 localPosition;
    STORED Quaternion localRotation;
    STORED Vector3 localScale{1, 1, 1};
    mutable Matrix4x4 localToWorld;
};
