// Copies scene objects with all below them.
#include "engine/Scene.h"
#include "engine/ValueCopier.h"
#include "engine/World.h"

using reflect::CopyPlan;

/// One run of Instantiate.
class ObjectCopier final : ValueCopier
{
public:
    /// Copies the object with all below it, outside every scene.
    SceneObject& Copy(const SceneObject& original)
    {
        withReferences.clear();
        try {
            CopyTree(original, nullptr);
            // References wait until each object has its copy, since one may point to a sibling
            // that is copied later.
            for (const auto& [object, plan] : withReferences)
                SeparateFields(*plan, object);
        } catch (...) {
            World::DestroyImmediate(top); // Nobody would ever find the half that is there.
            throw;
        }
        return *top;
    }

private:
    // Goes depth first: the object itself, its other components, then its children, each of which
    // hangs itself below the new transform.
    void CopyTree(const SceneObject& original, Transform* parent)
    {
        auto& copy = *new SceneObject(original.GetName());
        Transform& transform = copy.GetTransform();
        if (parent) {
            transform.parent = parent;
            parent->children.Add(transform);
        } else {
            // Set before any field is copied, so that Copy can destroy the unfinished tree if
            // something throws.
            top = &copy;
        }
        CopyFields(*reflect::TypeOf<SceneObject>(), original, copy);
        CopyFields(*reflect::TypeOf<Transform>(), original.GetTransform(), transform);
        // Leaves out the first component, the Transform, which a new SceneObject already has and
        // which was copied just above.
        for (const Component* component : original.GetComponents().subspan(1)) {
            const reflect::Type& type = component->GetType();
            CopyFields(type, *component, copy.Attach(type));
        }
        transform.children.Reserve(original.GetTransform().GetChildren().size());
        for (const Transform* child : original.GetTransform().GetChildren())
            if (!child->GetSceneObject().condemned)
                CopyTree(child->GetSceneObject(), &transform);
    }

    // Notes which copy belongs to the original, then copies the fields. References still lead to
    // the originals afterwards, so an object that has some is put on the list for the second pass.
    void CopyFields(const reflect::Type& type, const Object& original, Object& copy)
    {
        const auto [slot, id] = detail::KeyOf(&original);
        if (copies.size() <= slot)
            copies.resize(ObjectTable::GetAll().size());
        copies[slot] = {run, id, &original, &copy};

        const CopyPlan& plan = CopyPlan::Of(type);
        plan.CopyFields(&original, &copy);
        if (!plan.references.empty() || !plan.holders.empty())
            withReferences.emplace_back(&copy, &plan);
    }

    // Turns a reference to something within the copied tree to its copy. One that leads out of the
    // tree stays as it is, so original and copy share its target.
    void Redirect(detail::RawRef& reference) const override
    {
        const auto [slot, id] = reference.key;
        if (slot >= copies.size())
            return;
        const Copied& copied = copies[slot];
        // An entry of an earlier run is out of date, and another id means that the reference is to
        // a different object than the one copied from this slot.
        if (copied.run != run || copied.id != id)
            return;
        // The reference may be to an interface, which lies somewhere within the object.
        const auto place = static_cast<std::byte*>(reference.target) - reinterpret_cast<const std::byte*>(copied.original);
        // Original and copy have the same type and so the same layout. If the original is at 1000
        // and the target at 1016, place is 16, and with a copy at 5000 the reference goes to 5016.
        reference = {reinterpret_cast<std::byte*>(copied.copy) + place, detail::KeyOf(copied.copy)};
    }

    struct Copied {
        std::int64_t run = 0; ///< another run's copies don't count
        std::int32_t id = 0;  ///< the original's
        const Object* original = nullptr;
        Object* copy = nullptr;
    };
    /// By the original's slot in the ObjectTable. Kept between the runs, as making it takes time.
    static inline std::vector<Copied> copies;
    static inline std::int64_t lastRun = 0;
    /// Those of this run. Kept for its memory.
    static inline std::vector<std::pair<Object*, const CopyPlan*>> withReferences;

    // The first run is 1, so an entry that was never filled, whose run is 0, matches none.
    const std::int64_t run = ++lastRun;
    SceneObject* top = nullptr; ///< of the copy
};

SceneObject& World::InstantiateInactive(const SceneObject& original, Transform* parent)
{
    SceneObject& copy = ObjectCopier().Copy(original);
    copy.SetName(original.GetName() + "(Clone)");
    // Stays inactive while it gets its parent and place. The callers activate it when that is
    // done, if the original is active itself.
    copy.activeSelf = false;
    try {
        if (parent)
            copy.GetTransform().SetParent(parent, false);
        else
            Scene::GetActive().Adopt(copy);
    } catch (...) {
        DestroyImmediate(&copy); // The parent was destroyed.
        throw;
    }
    return copy;
}

// Unlike Instantiate, keeps the original's name and leaves the copy outside every scene.
SceneObject& World::CopyTemplate(const SceneObject& original)
{
    return ObjectCopier().Copy(original);
}

SceneObject& World::Instantiate(const SceneObject& original, Transform* parent)
{
    SceneObject& copy = InstantiateInactive(original, parent);
    copy.SetActive(original.activeSelf);
    return copy;
}

SceneObject& World::Instantiate(const SceneObject& original, Vector3 position, Quaternion rotation, Transform* parent)
{
    SceneObject& copy = InstantiateInactive(original, parent);
    copy.GetTransform().SetPosition(position);
    copy.GetTransform().SetRotation(rotation);
    // Last, so that whatever runs on activation finds the object at its final place.
    copy.SetActive(original.activeSelf);
    return copy;
}

Component& World::InstantiateComponent(const Component& original, Transform* parent)
{
    const SceneObject& object = original.GetSceneObject();
    // CopyTree attaches components in the original's order, so the same index finds the copy:
    // place 2 is the third component in both.
    const auto place = std::ranges::find(object.GetComponents(), &original) - object.GetComponents().begin();
    SceneObject& copy = InstantiateInactive(object, parent);
    Component& component = *copy.GetComponents()[place];
    copy.SetActive(object.activeSelf);
    return component;
}
