// Copies scene objects with all below them.
#include "engine/Scene.h"
#include "engine/World.h"

/// How to copy the authored fields of one class.
struct reflect::CopyPlan {
    struct Range {
        std::uint32_t offset;
        std::uint32_t size;
    };

    std::vector<Range> bytes;
    std::vector<const Field*> values; ///< that need their own assignment
    /// To be redirected once all copies are there: the offsets of references, and fields that hold some within.
    std::vector<std::uint32_t> references;
    std::vector<const Field*> holders;
};

namespace
{

using reflect::CopyPlan;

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
        if (value.kind == reflect::Kind::Object)
            plan.references.push_back(field->offset);
        else if (HoldsReferences(value))
            plan.holders.push_back(field);
    }
    return plan;
}

const CopyPlan& PlanFor(const reflect::Type& type)
{
    if (!type.copyPlan)
        type.copyPlan = new CopyPlan(MakePlan(type)); // Types live as long as the program, and so do their plans.
    return *type.copyPlan;
}

} // namespace

/// One run of Instantiate.
class ObjectCopier
{
public:
    /// Copies the object with all below it, outside every scene.
    SceneObject& Copy(const SceneObject& original)
    {
        withReferences.clear();
        SceneObject& copy = CopyTree(original, nullptr);
        for (const auto& [object, plan] : withReferences)
            RedirectFields(*plan, object);
        return copy;
    }

private:
    SceneObject& CopyTree(const SceneObject& original, Transform* parent)
    {
        auto& copy = *new SceneObject(original.GetName(), original.components.size());
        Transform& transform = copy.GetTransform();
        if (parent) {
            transform.parent = parent;
            parent->children.push_back(&transform);
        }
        CopyFields(*reflect::TypeOf<SceneObject>(), original, copy);
        CopyFields(*reflect::TypeOf<Transform>(), original.GetTransform(), transform);
        for (const Component* component : original.GetComponents().subspan(1)) {
            const reflect::Type& type = component->GetType();
            CopyFields(type, *component, copy.Attach(type));
        }
        transform.children.reserve(original.GetTransform().GetChildren().size());
        for (const Transform* child : original.GetTransform().GetChildren())
            CopyTree(child->GetSceneObject(), &transform);
        return copy;
    }

    void CopyFields(const reflect::Type& type, const Object& original, Object& copy)
    {
        auto* from = const_cast<Object*>(&original); // Only because fields are read through a void*.
        const auto [slot, id] = detail::KeyOf(&original);
        if (copies.size() <= slot)
            copies.resize(ObjectTable::GetAll().size());
        copies[slot] = {run, id, from, &copy};

        const CopyPlan& plan = PlanFor(type);
        for (const CopyPlan::Range& range : plan.bytes)
            std::memcpy(At(&copy, range.offset), At(from, range.offset), range.size);
        for (const reflect::Field* field : plan.values)
            field->type->lifetime.assign(field->In(&copy), field->In(from));
        if (!plan.references.empty() || !plan.holders.empty())
            withReferences.emplace_back(&copy, &plan);
    }

    static std::byte* At(void* object, std::uint32_t offset) { return static_cast<std::byte*>(object) + offset; }

    void RedirectFields(const CopyPlan& plan, void* object) const
    {
        for (const std::uint32_t offset : plan.references)
            Redirect(*reinterpret_cast<detail::RawRef*>(At(object, offset)));
        for (const reflect::Field* field : plan.holders)
            RedirectWithin(*field->type, field->In(object));
    }

    /// Makes a reference to an original lead to its copy.
    void Redirect(detail::RawRef& reference) const
    {
        const auto [slot, id] = reference.key;
        if (slot >= copies.size())
            return;
        const Copied& copied = copies[slot];
        if (copied.run != run || copied.id != id)
            return;
        // The reference may be to an interface, which lies somewhere within the object.
        const auto place = static_cast<std::byte*>(reference.target) - reinterpret_cast<std::byte*>(copied.original);
        reference = {At(copied.copy, static_cast<std::uint32_t>(place)), detail::KeyOf(copied.copy)};
    }

    void RedirectWithin(const reflect::Type& type, void* value) const
    {
        if (type.kind == reflect::Kind::Object) {
            Redirect(*static_cast<detail::RawRef*>(value));
        } else if (type.kind == reflect::Kind::Class) {
            RedirectFields(PlanFor(type), value);
        } else {
            struct Context {
                const ObjectCopier& copier;
                const reflect::Type& type;
            } context{*this, *type.elements->value};
            type.elements->visit(value, &context, [](void* given, const void*, void* element) {
                const auto& [copier, elementType] = *static_cast<Context*>(given);
                copier.RedirectWithin(elementType, element);
            });
        }
    }

    struct Copied {
        std::int64_t run = 0; ///< another run's copies don't count
        std::int32_t id = 0;  ///< the original's
        Object* original = nullptr;
        Object* copy = nullptr;
    };
    /// By the original's slot in the ObjectTable. Kept between the runs, as making it takes time.
    static inline std::vector<Copied> copies;
    static inline std::int64_t lastRun = 0;
    /// Those of this run. Kept for its memory.
    static inline std::vector<std::pair<Object*, const CopyPlan*>> withReferences;

    const std::int64_t run = ++lastRun;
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
