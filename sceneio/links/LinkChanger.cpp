/*
 * Brings recorded changes into a copy that has just been made. ApplyModifications first changes
 * tags, layers and active states, then finds or adds the components, and last sets their members,
 * each named by an index into that list of components and by a path of names. Set, SetWithin and
 * SetElement call each other along the path, one name at a time, until Decode turns the recorded
 * 32 bits into a value of the type found there. What doesn't fit in 32 bits is read from the data
 * stream. Damaged records throw, and SetMembers catches that for each record, so the others are
 * still applied.
 */
#include "sceneio/links/LinkChanger.h"

#include "core/Hashes.h"
#include "data/TypeNames.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "sceneio/SceneForms.h"
#include "sceneio/links/PrefabLinkGlobals.h"

using namespace PrefabLinkInternals;
using reflect::Kind;
using reflect::Type;
using reflect::Value;

namespace
{

/// Nobody adds more elements to a list by hand, nor writes deeper paths.
constexpr std::int32_t maximumSize = 100'000;
// Set goes one call deeper with each dot, so this also limits the recursion: 30 dots are 31 names.
constexpr std::ptrdiff_t maximumDots = 30;

// In the data stream this takes five words, 20 bytes: the three of the base, then these two.
struct ObjectReference : PrefabReferenceInfo {
    std::int32_t objectType; ///< the hash of its class's name, or 0 for the link itself
    std::int32_t objectLink; ///< in objectReferenceInfo
};

} // namespace

LinkChanger::LinkChanger(PrefabLink& link, const Modifications& changes) : link(link), changes(changes)
{
    // The views point into the pool, so the Modifications have to outlive this object. Of two
    // texts with the same hash the first is kept.
    for (const std::string& text : changes.stringPool)
        strings.emplace(StringHelper::GetHashCode(text), text);
}

void LinkChanger::ApplyModifications()
{
    for (const ComponentGameObjectInfo& info : changes.componentGameObjectInfo)
        ChangeObject(info);
    // All are there before the first gets a value, which may refer to another.
    std::vector<Ref<Component>> components;
    // A component that isn't found still gets its null entry. Without it, the componentIndex of
    // all later records would lead to the wrong component.
    for (const PrefabComponentInfo& info : changes.prefabComponentInfo)
        components.emplace_back(FindComponent(info));
    // The indices go on here: behind three entries of prefabComponentInfo, index 3 is the first
    // referring component.
    components.insert(components.end(), link.referringComponents.begin(), link.referringComponents.end());
    SetMembers(changes.componentFieldInfo, components);
    SetMembers(changes.componentPropertyInfo, components);
}

void LinkChanger::ChangeObject(const ComponentGameObjectInfo& info)
{
    using enum ComponentGameObjectFlags;
    // Whichever component is found, it only serves to reach its object.
    const Component* component = link.GetComponentFromPrefabInfo(info, transforms);
    if (!component)
        return;
    SceneObject& object = component->GetSceneObject();
    // A reference to an unknown text gives an empty one, and the object keeps its tag.
    if (const std::string_view tag = GetStringFromStringPool(info.tagStringReference); info.Has(hasTag) && !tag.empty())
        object.SetTag(std::string(tag));
    // Layers are 0 to 31. A record with another number changes nothing.
    if (info.Has(hasLayer) && info.layer >= 0 && info.layer < 32)
        object.SetLayer(info.layer);
    // With both flags the object becomes active, with neither it keeps its state.
    if (info.Has(hasActiveEnabled) || info.Has(hasActiveDisabled))
        object.SetActive(info.Has(hasActiveEnabled));
}

Component* LinkChanger::FindComponent(const PrefabComponentInfo& info)
{
    Component* found = link.GetComponentFromPrefabInfo(info, transforms);
    // A fileID names the component itself. Without one, only a Transform was found by its object's
    // name, and the type has to tell which component beside it is meant. For a new one, the
    // component found tells where to add it.
    if (!found || (!info.create && info.fileID != 0))
        return found;
    const Type* type = TypeNames::Find(GetStringFromStringPool(info.typeReference));
    if (!type || !type->IsA(*reflect::TypeOf<Component>()))
        return nullptr;
    SceneObject& object = found->GetSceneObject();
    // A class that can't be added costs this one entry, which becomes null, and SetMembers then
    // skips its records.
    try {
        return info.create ? &object.AddComponent(*type) : object.GetComponent(*type);
    } catch (...) {
        Log::Exception(link.GetName());
        return nullptr;
    }
}

void LinkChanger::SetMembers(std::span<const ComponentPropertyInfo> infos, std::span<const Ref<Component>> components)
{
    for (const ComponentPropertyInfo& info : infos) {
        // A negative index becomes a huge one here, so the single comparison with the size rejects
        // both ends.
        const auto index = static_cast<std::size_t>(info.componentIndex);
        Component* component = index < components.size() ? components[index].Get() : nullptr;
        const std::string_view path = GetStringFromStringPool(info.propertyPathReference);
        if (!component || path.empty())
            continue;
        // Within the loop, so that a damaged record doesn't keep the following ones from being
        // applied.
        try {
            if (std::ranges::count(path, '.') > maximumDots)
                throw std::runtime_error("the path is too long");
            // The result isn't needed: a member that isn't there is left out without a line in the
            // log.
            Set(component->GetType(), component, path, info.valueData);
        } catch (...) {
            Log::Exception(fmt::format("{}: {}.{:.100}", link.GetName(), component->GetType().name, path));
        }
    }
}

// ---- Paths

bool LinkChanger::Set(const Type& type, void* object, std::string_view path, std::int32_t data)
{
    // "materials[0].tint.r" gives the element "materials[0]", the rest "tint.r" and the name
    // "materials". Without a dot, the element is the whole path and the rest is empty.
    const std::size_t end = std::min(path.find('.'), path.size());
    const std::string_view element = path.substr(0, end);
    const std::string_view rest = path.substr(std::min(end + 1, path.size()));
    const std::string_view name = element.substr(0, element.find_first_of("$["));
    const reflect::Member member = type.FindMember(name);
    // If a class has no member a, the path "a.b" goes on as "b" in the same object. An unknown
    // last name gives false.
    if (!member) // What the class doesn't have any more is skipped.
        return !rest.empty() && Set(type, object, rest, data);

    // A bare name at the end of the path: the member is replaced as a whole. A value without a
    // type means that Decode can't make one for this member, which then stays as it is.
    if (name.size() == element.size() && rest.empty()) {
        const Value value = Decode(member.GetType(), data);
        if (value.GetType())
            member.Set(object, value);
        return value.GetType();
    }
    // Handles what remains: a bare name with more path behind it, a list's size behind "$", or an
    // element in brackets.
    const auto setWithin = [&](const Type& valueType, void* value) {
        if (name.size() == element.size())
            return SetWithin(valueType, value, rest, data);
        if (element[name.size()] == '$')
            return Resize(valueType, value, data);
        // In "materials[12]" the name has 9 characters and the closing bracket is at 12, so 12 - 9
        // - 1 = 2 characters are read from position 10.
        const auto index = FromText<std::uint32_t>(element.substr(name.size() + 1, element.find(']') - name.size() - 1));
        return index && SetElement(valueType, value, *index, rest, data);
    };
    // A field has an address and is changed in place. A property has only its getter and setter,
    // so its value is fetched, changed and handed back.
    if (!member.property)
        return setWithin(*member.field->type, member.field->In(object));
    Value value = member.Get(object);
    if (!setWithin(*value.GetType(), value.Data()))
        return false;
    // The setter has to learn of it, unless what changed belongs to another object.
    if (value.GetType()->kind != Kind::Object && (value.GetType()->kind != Kind::Reference || member.property->set))
        member.Set(object, value);
    return true;
}

/// The value is a record, or leads to one.
bool LinkChanger::SetWithin(const Type& type, void* value, std::string_view path, std::int32_t data)
{
    if (type.kind == Kind::Class)
        return Set(type, value, path, data);
    // Goes on in the object referred to, by its actual class, so that members of derived classes
    // are found too.
    if (type.kind == Kind::Object) {
        Object* object = type.elements->getObject(value);
        return object && Set(object->GetType(), object, path, data);
    }
    if (type.kind == Kind::Reference && !type.elements->isConst) {
        const reflect::Pointee pointee = type.elements->getPointee(value);
        return pointee.object && Set(*pointee.type, pointee.object, path, data);
    }
    // The path can't go on in a number, a text or a list without an index.
    return false;
}

bool LinkChanger::SetElement(const Type& type, void* list, std::size_t index, std::string_view path, std::int32_t data)
{
    if (type.kind != Kind::List)
        return false;
    // An index behind the last element leaves this false, as the list doesn't grow here. A record
    // with "$" has to come earlier to make room.
    bool isSet = false;
    std::size_t at = 0;
    type.elements->ForEach(list, [&](const void*, void* element) {
        if (at++ != index)
            return;
        const Type& elementType = *type.elements->value;
        if (!path.empty()) {
            isSet = SetWithin(elementType, element, path, data);
        } else if (const Value value = Decode(elementType, data); value.GetType()) {
            // Replaces the element where it is, through its type's own assignment, as its bytes
            // alone may not be all that it owns.
            elementType.lifetime.assign(element, value.Data());
            isSet = true;
        }
    });
    return isSet;
}

bool LinkChanger::Resize(const Type& type, void* list, std::int32_t size)
{
    if (type.kind != Kind::List || !type.elements->add)
        return false;
    // Checked before the list is touched, so a damaged size leaves it as it was.
    if (size < 0 || size > maximumSize)
        throw std::runtime_error(fmt::format("a list can't have {} elements", size));
    const auto wanted = static_cast<std::size_t>(size);
    while (type.elements->size(list) > wanted)
        type.elements->takeBack(list, nullptr);
    while (type.elements->size(list) < wanted) {
        void* added = type.elements->add(list, nullptr);
        // A new reference would lead nowhere, and SetWithin would fail for paths into it. So each
        // gets an object of its own.
        if (const Type& value = *type.elements->value; value.kind == Kind::Reference)
            value.elements->setPointee(added, value.elements->value->Create());
    }
    return true;
}

// ---- Values

Value LinkChanger::Decode(const Type& type, std::int32_t data) const
{
    switch (type.kind) {
    case Kind::Float:
        // The same bits, not the same number: 1065353216, which is 0x3F800000, becomes 1.0.
        return std::bit_cast<float>(data);
    case Kind::Bool:
    case Kind::Integer:
    case Kind::Double:
        // Here the number itself counts, for a double as well: 3 becomes 3.0.
        return reflect::Convert(data, type);
    case Kind::String:
        return ReadText(data);
    case Kind::Enum: {
        Value value = Value::DefaultOf(type);
        // Enums are recorded as text in the data stream, not as a number.
        ReadEnumerators(ReadText(data), type, value.Data());
        return value;
    }
    case Kind::Object:
        return DecodeReference(type, data);
    case Kind::Class:
        // They consist of floats, in this order.
        if (&type == reflect::TypeOf<Vector2>() || &type == reflect::TypeOf<Vector3>() || &type == reflect::TypeOf<Vector4>() ||
            &type == reflect::TypeOf<Quaternion>()) {
            Value value = Value::DefaultOf(type);
            ReadBytes(data, value.Data(), type.size);
            return value;
        }
        return {};
    default:
        return {};
    }
}

Value LinkChanger::DecodeReference(const Type& type, std::int32_t data) const
{
    Value value = Value::DefaultOf(type);
    Object* object = nullptr;
    // Three ranges share the number: from 0 on it is an index into objectReferenceInfo, -1 is
    // null, and below that it is a place in the data stream, where -2 means offset 0 and -22 means
    // offset 20.
    if (data >= 0)
        object = GetReferenced(data);
    else if (data != -1)
        object = FindReferenced(*type.elements->value, -2 - std::int64_t{data});
    if (!reflect::SetReference(type, value.Data(), object))
        throw std::runtime_error(fmt::format("{} is nothing that this can refer to", object->GetName()));
    return value;
}

/// Something in the copy of a link, which may be another one.
Object* LinkChanger::FindReferenced(const Type& wanted, std::int64_t offset) const
{
    ObjectReference reference;
    std::array<std::int32_t, 5> words{};
    ReadBytes(offset, words.data(), sizeof(words));
    reference.prefabLinkHash = words[0];
    reference.prefabGuid = words[1];
    reference.fileID = words[2];
    reference.objectType = words[3];
    reference.objectLink = words[4];

    auto* other = CastTo<PrefabLink>(GetReferenced(reference.objectLink));
    if (!other || reference.objectType == 0)
        return other;
    // The other link may not have had its turn yet, and without a copy nothing could be found in
    // it. If it is expanded already, this does nothing.
    other->Expand();
    // The keys contain hashes as seen from the other link, so this map can't be shared with the
    // one for our own copy.
    PrefabLink::ModelTransforms otherTransforms;
    Component* found = other->GetComponentFromPrefabInfo(reference, otherTransforms);
    if (!found || &wanted == reflect::TypeOf<SceneObject>())
        return found ? &found->GetSceneObject() : nullptr;
    // Without a fileID the search gives a Transform, while the class that is meant may be another
    // one on the same object. If none there has that class, what was found is kept, and
    // SetReference decides whether it fits.
    const auto isWanted = [&](const Component* each) { return StringHelper::GetHashCode(each->GetType().name) == reference.objectType; };
    const auto beside = found->GetSceneObject().GetComponents();
    const auto first = std::ranges::find_if(beside, isWanted);
    return isWanted(found) || first == beside.end() ? found : *first;
}

Object* LinkChanger::GetReferenced(std::int32_t index) const
{
    // A negative index becomes a huge one and throws as well.
    if (static_cast<std::size_t>(index) >= link.objectReferenceInfo.size())
        throw std::runtime_error("it refers to something that isn't recorded");
    return link.objectReferenceInfo[static_cast<std::size_t>(index)];
}

/// Behind its length, of 16 bits.
std::string LinkChanger::ReadText(std::int64_t offset) const
{
    // With a length of 3 at offset 8, the characters are those from 10 to 12. A negative length
    // gives an empty text.
    std::int16_t length = 0;
    ReadBytes(offset, &length, sizeof(length));
    std::string text(static_cast<std::size_t>(std::max<std::int16_t>(length, 0)), '\0');
    ReadBytes(offset + 2, text.data(), text.size());
    return text;
}

void LinkChanger::ReadBytes(std::int64_t offset, void* to, std::size_t count) const
{
    const auto size = static_cast<std::int64_t>(changes.dataStream.size());
    // Compares with what is left instead of adding to the offset: of 20 bytes, 4 are left at
    // offset 16, so a count of 8 throws. A count of 0 at the very end is allowed, as for an empty
    // text.
    if (offset < 0 || offset > size || static_cast<std::int64_t>(count) > size - offset)
        throw std::runtime_error("its value isn't recorded");
    std::memcpy(to, changes.dataStream.data() + offset, count);
}

std::string_view LinkChanger::GetStringFromStringPool(std::int32_t reference) const
{
    // The link's own texts come before the common ones. If neither has it, the result is empty,
    // which the callers take for something that isn't there.
    const auto own = strings.find(reference);
    return own != strings.end() ? own->second : PrefabLinkGlobals::FindString(reference);
}
