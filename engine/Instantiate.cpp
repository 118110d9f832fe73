// Copies scene objects with all below them.
#include "engine/Scene.h"
#include "engine/World.h"

namespace
{

/// How to copy the authored fields of one class.
struct CopyPlan {
    struct Range {
        std::uint32_t offset;
        std::uint32_t size;
    };

    std::vector<Range> bytes;
    std::vector<const reflect::Field*> values;     ///< that need their own assignment
    std::vector<const reflect::Field*> references; ///< that hold references, after they were copied
};

/// The outer types are those that led here: a type may hold a list of itself.
bool HoldsReferences(const reflect::Type& type, std::vector<const reflect::Type*> outer = {})
{
    if (type.kind == reflect::Kind::Object)
        return true;
    if (type.kind == reflect::Kind::Reference || std::ranges::find(outer, &type) != outer.end())
        return false;
    outer.push_back(&type);
    if (type.elements)
        return HoldsReferences(*type.elements->value, outer);
    return std::ranges::any_of(type.AllFields(), [&](const reflect::Field* field) { return HoldsReferences(*field->type, outer); });
}

CopyPlan MakePlan(const reflect::Type& type)
{
    CopyPlan plan;
    for (const reflect::Field* field : type.AllFields()) {
        const reflect::Type& value = *field->type;
        if (!field->serialized || value.kind == reflect::Kind::Callback || !value.lifetime.assign)
            continue;
        if (!value.lifetime.isTrivial)
            plan.values.push_back(field);
        else if (!plan.bytes.empty() && plan.bytes.back().offset + plan.bytes.back().size == field->offset)
            plan.bytes.back().size += value.size;
        else
            plan.bytes.push_back({field->offset, value.size});
        if (HoldsReferences(value))
            plan.references.push_back(field);
    }
    return plan;
}

const CopyPlan& PlanFor(const reflect::Type& type)
{
    static std::unordered_map<const reflect::Type*, CopyPlan> plans;
    const auto found = plans.find(&type);
    return found != plans.end() ? found->second : plans.emplace(&type, MakePlan(type)).first->second;
}

} // namespace

/// One run of Instantiate.
class ObjectCopier
{
public:
    ObjectCopier() = default;
    ObjectCopier(const ObjectCopier&) = delete;
    ~ObjectCopier()
    {
        for (const auto& [original, copy] : pairs)
            copyBySlot[detail::KeyOf(original).slot] = nullptr;
    }

    /// Copies the object with all below it, outside every scene.
    SceneObject& Copy(const SceneObject& original)
    {
        try {
            CopyStructure(original, nullptr);
            CopyFields();
        } catch (...) {
            if (!pairs.empty())
                World::DestroyImmediate(pairs.front().second);
            throw;
        }
        return static_cast<SceneObject&>(*pairs.front().second);
    }

private:
    /// Makes the objects, still without their fields.
    void CopyStructure(const SceneObject& original, Transform* parent)
    {
        auto& copy = *new SceneObject(original.GetName());
        Transform& transform = copy.GetTransform();
        if (parent) {
            transform.parent = parent;
            parent->children.push_back(&transform);
        }
        Add(original, copy);
        Add(original.GetTransform(), transform);
        copy.components.reserve(original.components.size());
        for (const Component* component : original.GetComponents().subspan(1))
            Add(*component, copy.Attach(component->GetType()));
        transform.children.reserve(original.GetTransform().GetChildren().size());
        for (const Transform* child : original.GetTransform().GetChildren())
            CopyStructure(child->GetSceneObject(), &transform);
    }

    void Add(const Object& original, Object& copy)
    {
        const std::uint32_t slot = detail::KeyOf(&original).slot;
        if (copyBySlot.size() <= slot)
            copyBySlot.resize(ObjectTable::GetAll().size());
        copyBySlot[slot] = &copy;
        pairs.emplace_back(const_cast<Object*>(&original), &copy); // Only because fields are read through a void*.
    }

    void CopyFields() const
    {
        for (const auto& [original, copy] : pairs) {
            const CopyPlan& plan = PlanFor(original->GetType());
            for (const CopyPlan::Range& range : plan.bytes)
                std::memcpy(At(copy, range.offset), At(original, range.offset), range.size);
            for (const reflect::Field* field : plan.values)
                field->type->lifetime.assign(field->In(copy), field->In(original));
            for (const reflect::Field* field : plan.references)
                Redirect(*field->type, field->In(copy));
        }
    }

    static std::byte* At(Object* object, std::uint32_t offset) { return reinterpret_cast<std::byte*>(object) + offset; }

    /// Makes references to the originals lead to their copies.
    void Redirect(const reflect::Type& type, void* value) const
    {
        if (type.kind == reflect::Kind::Object) {
            auto& reference = *static_cast<detail::RawRef*>(value);
            const auto [slot, id] = reference.key;
            Object* copy = id != 0 && slot < copyBySlot.size() && detail::livingIds[slot] == id ? copyBySlot[slot] : nullptr;
            if (!copy)
                return;
            // The reference may be to an interface, which lies somewhere within the object.
            const auto place = static_cast<std::byte*>(reference.target) - reinterpret_cast<std::byte*>(ObjectTable::GetAll()[slot]);
            reference = {reinterpret_cast<std::byte*>(copy) + place, detail::KeyOf(copy)};
        } else if (type.kind == reflect::Kind::Class) {
            for (const reflect::Field* field : PlanFor(type).references)
                Redirect(*field->type, field->In(value));
        } else {
            struct Context {
                const ObjectCopier& copier;
                const reflect::Type& type;
            } context{*this, *type.elements->value};
            type.elements->visit(value, &context, [](void* given, const void*, void* element) {
                const auto& [copier, elementType] = *static_cast<Context*>(given);
                copier.Redirect(elementType, element);
            });
        }
    }

    std::vector<std::pair<Object*, Object*>> pairs; ///< each original and its copy
    /// By the original's slot in the ObjectTable. Kept for the next run, all nulls.
    static inline std::vector<Object*> copyBySlot;
};

SceneObject& World::InstantiateInactive(const SceneObject& original, Transform* parent)
{
    SceneObject& copy = ObjectCopier().Copy(original);
    copy.SetName(original.GetName() + "(Clone)");
    copy.activeSelf = false;
    if (parent)
        copy.GetTransform().SetParent(parent, false);
    else
        Scene::GetActive().Adopt(copy);
    return copy;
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
    copy.SetActive(original.activeSelf);
    return copy;
}

Component& World::InstantiateComponent(const Component& original, Transform* parent)
{
    const SceneObject& object = original.GetSceneObject();
    const auto place = std::ranges::find(object.components, &original) - object.components.begin();
    SceneObject& copy = InstantiateInactive(object, parent);
    Component& component = *copy.components[place];
    copy.SetActive(object.activeSelf);
    return component;
}
