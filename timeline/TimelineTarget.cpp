/*
 * Follows a dotted path from a scene object, a thread or a component to one value, and reads or
 * writes that as up to four floats. The constructor walks all parts but the last with GoOn;
 * FindMember or FindMaterialValue turns the last into a form and a size, and the form tells Read
 * and Write how to convert. With a size of 0 there is no target and owner stays null. The holder
 * is a plain pointer into the owner, so Exists must be true before Read or Write is called.
 */
#include "timeline/TimelineTarget.h"

#include <bit>
#include <cstring>

#include "core/StringHelper.h"
#include "engine/SceneObject.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "timeline/TimelineThread.h"

namespace
{

/// Where a path has led so far.
struct Place {
    Object* owner = nullptr; ///< null if it leads nowhere
    void* holder = nullptr;  ///< the owner, or a struct in it
    const reflect::Type* type = nullptr;

    Place() = default;
    Place(Object* object) : owner(object), holder(object), type(object ? &object->GetType() : nullptr) {}
    Place(Object* owner, void* holder, const reflect::Type& type) : owner(owner), holder(holder), type(&type) {}

    template<class T>
    T* As() const
    {
        return holder == owner ? CastTo<T>(owner) : nullptr;
    }
};

// Base classes count too, so a path can name a base and get a component derived from it. The order
// of the components decides: an earlier one that matches by its base wins over a later one of
// exactly that class.
Object* FindComponent(const SceneObject& object, std::string_view className)
{
    for (Component* component : object.GetComponents())
        for (const reflect::Type* type = &component->GetType(); type; type = type->base)
            if (StringHelper::EqualsIgnoreCase(type->name, className))
                return component;
    return nullptr;
}

Place GoOn(const Place& from, std::string_view name)
{
    if (auto* renderer = from.As<Renderer>()) {
        if (StringHelper::EqualsIgnoreCase(name, "material")) // Others may show the same one, and must not change.
            return renderer->GetOwnMaterial();
        if (StringHelper::EqualsIgnoreCase(name, "sharedMaterial"))
            return renderer->GetMaterial();
    }
    if (const auto* object = from.As<SceneObject>())
        if (Object* component = FindComponent(*object, name))
            return component;
    const reflect::Member member = from.type->FindMember(name);
    if (!member)
        return nullptr;
    const reflect::Type& type = member.GetType();
    // A struct in a field is part of its owner, so only the holder moves on. One behind a property
    // isn't entered: it fails the next test, and the path ends.
    if (type.kind == reflect::Kind::Class && !member.property)
        return {from.owner, member.field->In(from.holder), type};
    if (type.kind != reflect::Kind::Object)
        return nullptr;
    const reflect::Value reference = member.Get(from.holder);
    return type.elements->getObject(reference.Data());
}

} // namespace

TimelineTarget::TimelineTarget(const TimelineAnimationProperty& animation, TimelineThread& thread)
{
    std::string_view path = animation.propertyName;
    Place place = &thread.GetSceneObject();
    if (path.starts_with('.')) {
        place = &thread;
        path.remove_prefix(1);
    }
    // A component that the animation names beats both other starts, but a leading dot has been
    // taken off by then.
    if (Component* component = animation.propertyObject)
        place = component;
    // For a path a.b.c this steps through a and b and leaves c for FindMember. Without a dot it
    // does nothing, and a missing object ends it with a null owner.
    for (std::size_t dot; place.owner && (dot = path.find('.')) != std::string_view::npos; path.remove_prefix(dot + 1))
        place = GoOn(place, path.substr(0, dot));
    if (!place.owner)
        return;

    holder = place.holder;
    FindMember(*place.type, path);
    // A member of the material itself goes first. Only a name that gave no size there is tried as
    // one of the material's values.
    if (const auto* material = place.As<Material>(); material && size == 0 && material->HasProperty(path))
        FindMaterialValue(animation, path);
    if (size > 0)
        owner = place.owner;
}

void TimelineTarget::FindMember(const reflect::Type& type, std::string_view name)
{
    const bool isEulerAngles = &type == reflect::TypeOf<Transform>() && StringHelper::EqualsIgnoreCase(name, "localEulerAngles");
    if (isEulerAngles)
        name = "localRotation";
    member = type.FindMember(name);
    // What has no setter can't be animated: the size stays 0, and the constructor then leaves the
    // owner null.
    if (!member || (member.property && !member.property->set))
        return;

    struct Animatable {
        const reflect::Type* type;
        Form form;
        std::uint8_t size;
    };
    static constexpr Animatable all[] = {
        {reflect::TypeOf<float>(), Form::Numbers, 1},       {reflect::TypeOf<bool>(), Form::Flag, 1},
        {reflect::TypeOf<Vector2>(), Form::Numbers, 2},     {reflect::TypeOf<Vector3>(), Form::Numbers, 3},
        {reflect::TypeOf<Vector4>(), Form::Numbers, 2}, // What is stored was made with z and w standing still.
        {reflect::TypeOf<Quaternion>(), Form::Rotation, 4}, {reflect::TypeOf<Color>(), Form::Numbers, 4},
        {reflect::TypeOf<Rect>(), Form::Corners, 4}};
    const auto found = std::ranges::find(all, &member.GetType(), &Animatable::type);
    if (found == std::end(all))
        return;
    form = isEulerAngles ? Form::EulerAngles : found->form;
    size = isEulerAngles ? 3 : found->size;
}

void TimelineTarget::FindMaterialValue(const TimelineAnimationProperty& animation, std::string_view name)
{
    using Types = TimelineAnimationProperty::PropertyReflectedTypes;
    const Types type = animation.propertyReflectedType;
    materialValue = PropertyId(name);
    form = type == Types::MaterialTexEnv ? Form::TextureScaleOffset : Form::MaterialValue;
    size = type == Types::NonDefined ? 0 : type == Types::MaterialFloat || type == Types::MaterialRange ? 1 : 4;
}

template<class T>
T TimelineTarget::Load() const
{
    // Zeroed first, since a member may be smaller than T: a Vector2 read as Numbers fills two
    // floats and leaves the others 0.
    T value{};
    if (member.property) {
        const reflect::Value got = member.property->get(holder, nullptr);
        std::memcpy(&value, got.Data(), member.GetType().size);
    } else {
        std::memcpy(&value, member.field->In(holder), member.GetType().size);
    }
    return value;
}

template<class T>
void TimelineTarget::Save(T value) const
{
    // The plain copy below takes only the member's size, so the spare floats of Numbers don't
    // overwrite what lies behind a Vector2.
    void* const argument = &value;
    if (member.property)
        member.property->set(holder, &argument);
    else
        std::memcpy(member.field->In(holder), &value, member.GetType().size);
}

TimelineTarget::Numbers TimelineTarget::Read()
{
    switch (form) {
    case Form::Flag:
        return {Load<bool>() ? 1.f : 0.f};
    case Form::Rotation:
    case Form::EulerAngles: {
        const auto rotation = Load<Quaternion>();
        // While the object still has the rotation last written, the numbers behind it are given
        // back: 370 degrees stay 370, though the rotation is the same as for 10. The four zeros at
        // the start are no rotation, so a first read gets past this.
        if (rotation == lastRotation)
            return lastNumbers;
        if (form == Form::Rotation)
            return std::bit_cast<Numbers>(rotation);
        const Vector3 angles = rotation.GetEuler();
        return {angles.x, angles.y, angles.z};
    }
    case Form::Corners: {
        const auto rectangle = Load<Rect>();
        return {rectangle.x, rectangle.y, rectangle.GetRight(), rectangle.GetTop()};
    }
    case Form::MaterialValue:
        return std::bit_cast<Numbers>(static_cast<Material*>(holder)->GetVector(*materialValue));
    case Form::TextureScaleOffset: {
        const auto* material = static_cast<Material*>(holder);
        const Vector2 scale = material->GetTextureScale(*materialValue), offset = material->GetTextureOffset(*materialValue);
        return {scale.x, scale.y, offset.x, offset.y};
    }
    default:
        return Load<Numbers>();
    }
}

void TimelineTarget::Write(const Numbers& numbers)
{
    const auto [x, y, z, w] = numbers;
    switch (form) {
    case Form::Flag:
        return Save(x > 0);
    case Form::Rotation:
    case Form::EulerAngles:
        lastNumbers = numbers;
        // Numbers that change one by one needn't make a unit rotation: {0, 0, 0, 2} is saved as
        // {0, 0, 0, 1}, while lastNumbers keeps the 2 for Read.
        lastRotation = form == Form::Rotation ? Normalize(Quaternion{x, y, z, w}) : Quaternion::Euler(x, y, z);
        return Save(lastRotation);
    case Form::Corners:
        // Each edge moves alone: with x at 10 and a width of 30, a new left edge of 20 leaves the
        // right one at 40 and makes the width 20.
        return Save(Rect::FromCorners({x, y}, {z, w}));
    case Form::MaterialValue:
        return static_cast<Material*>(holder)->SetVector(*materialValue, {x, y, z, w});
    case Form::TextureScaleOffset:
        static_cast<Material*>(holder)->SetTextureScale(*materialValue, {x, y});
        return static_cast<Material*>(holder)->SetTextureOffset(*materialValue, {z, w});
    default:
        return Save(numbers);
    }
}
