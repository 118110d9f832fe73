/*
 * Reduces expanded links to the differences between their copies and the templates, so that the
 * copies needn't be written. Record pairs copied objects and components with their originals,
 * compares them link by link, notes references from the document's own objects into copies, and
 * last hands the results to the links and destroys the copies. The order matters, as the indexes
 * of referring components count on from the finished list of changed ones. The members changes,
 * component and isRecorded say what is being compared, so the comparison handles one component at
 * a time.
 */
#include "authoring/LinkRecorder.h"

#include <unordered_set>

#include "core/Hashes.h"
#include "data/TypeNames.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "sceneio/SceneForms.h"
#include "sceneio/WholeWriter.h"
#include "sceneio/links/PrefabLinkGlobals.h"
#include "sceneio/links/PrefabRoot.h"

using namespace PrefabLinkInternals;
using reflect::Kind;
using reflect::Type;
using reflect::Value;

namespace
{

/// Calls visit(object, original, link) for an object and all below it, parents first. Those that a link has copied have an original, which
/// is in the link's template, and the link; those of the document itself have neither. So has what an author has added to a copy.
template<class Visit>
void VisitWithOriginals(SceneObject& object, const SceneObject* original, PrefabLink* link, const Visit& visit)
{
    visit(object, original, link);
    // A link inside a copy isn't followed as one of its own: the template holds that nested copy
    // too, so it pairs up child by child under the outer link.
    auto* own = original ? nullptr : object.GetComponent<PrefabLink>();
    const auto children = object.GetTransform().GetChildren();
    // Children pair up by position. If the original has two and the copy three, the third has no
    // original and counts as added.
    for (std::size_t i = 0; i < children.size(); ++i) {
        SceneObject& child = children[i]->GetSceneObject();
        if (own && own->PrefabInstance() == &child)
            VisitWithOriginals(child, own->PrefabLinkObject(), own, visit);
        else if (original && i < original->GetTransform().GetChildren().size())
            VisitWithOriginals(child, &original->GetTransform().GetChildren()[i]->GetSceneObject(), link, visit);
        else
            VisitWithOriginals(child, nullptr, nullptr, visit);
    }
}

/// "Gate/Bell#1": the second child of that name.
std::string PathOf(const Transform& transform)
{
    // The top object gives an empty path, so its child Gate becomes "/Gate#0". With children Bell,
    // Rope, Bell, the last is "/Bell#1", as just the siblings before it are counted.
    const Transform* parent = transform.GetParent();
    if (!parent)
        return "";
    int before = 0;
    for (const Transform* sibling : parent->GetChildren().first(static_cast<std::size_t>(transform.GetSiblingIndex())))
        before += sibling->GetName() == transform.GetName();
    return fmt::format("{}/{}#{}", PathOf(*parent), transform.GetName(), before);
}

// These two make up the linking itself, so they are left out of the comparison with originals and
// of the search for references.
bool IsRecorded(const Type& type)
{
    return &type != reflect::TypeOf<PrefabLink>() && &type != reflect::TypeOf<PrefabRoot>();
}

/// Null for an asset.
const SceneObject* GetSceneObjectOf(Object* object)
{
    const auto* component = CastTo<Component>(object);
    return component ? &component->GetSceneObject() : CastTo<SceneObject>(object);
}

std::vector<const void*> GetElements(const Type& type, const void* list)
{
    std::vector<const void*> elements;
    type.elements->ForEach(const_cast<void*>(list), [&](const void*, const void* element) { elements.push_back(element); });
    return elements;
}

} // namespace

/// References within a copy count as those of its original.
class LinkRecorder::Writer final : public WholeWriter
{
public:
    explicit Writer(const LinkRecorder& recorder) : recorder(recorder) {}

    // The last copy met while writing, or null. RecordOwnReferences asks for it after writing a
    // value that it can't take apart.
    const Object* leadsToCopy = nullptr;

protected:
    // The text is just for comparing, so an instance ID will do. If a template's field refers to
    // object 7 and the copy's field to the copy of 7, both write 7 and count as unchanged. Null
    // writes 0.
    void WriteReference(const Type& type, const void* reference) override
    {
        const Object* object = type.elements->getObject(reference);
        if (const Copied* copied = recorder.FindCopied(object)) {
            leadsToCopy = object;
            object = copied->original;
        }
        text += std::to_string(object ? object->GetInstanceId() : 0);
    }

private:
    const LinkRecorder& recorder;
};

// Numbers the components by path, type and order, so that a link can name them in a copy. The two
// lists run in parallel: fileIDs[i] belongs to fileComponents[i]. A second link to the same
// template finds the root and changes nothing.
void LinkRecorder::Number(SceneObject& original, std::string_view path)
{
    if (original.GetComponent<PrefabRoot>())
        return;
    auto& root = original.AddComponent<PrefabRoot>();
    root.prefabGuid = StringHelper::GetHashCode(path);
    std::unordered_set<std::int32_t> taken{0};
    VisitWithOriginals(original, nullptr, nullptr, [&](const SceneObject& object, const SceneObject* copied, PrefabLink*) {
        if (copied)
            return; // Its own template numbers it.
        const std::string place = PathOf(object.GetTransform());
        std::unordered_map<const Type*, int> counts;
        for (Component* each : object.GetComponents()) {
            const Type& type = each->GetType();
            std::int32_t id = StringHelper::GetHashCode(fmt::format("{}:{}#{}", place, type.name, counts[&type]++));
            // If two texts share a hash, or one hashes to 0, the number moves up to the next free
            // one. The wrap from INT32_MAX to INT32_MIN is explicit because signed overflow is
            // undefined.
            while (!taken.insert(id).second)
                id = id == INT32_MAX ? INT32_MIN : id + 1;
            root.fileIDs.push_back(id);
            root.fileComponents.emplace_back(each);
        }
    });
}

// The lists filled here are never cleared, so a recorder serves for a single document.
void LinkRecorder::Record(SceneObject& root)
{
    VisitWithOriginals(root, nullptr, nullptr, [&](SceneObject& object, const SceneObject* original, PrefabLink* link) {
        if (!original) {
            ownObjects.push_back(&object);
            if (auto* own = object.GetComponent<PrefabLink>(); own && own->PrefabInstance())
                allChanges.push_back({own});
            return;
        }
        copiedObjects.push_back(&object);
        copies[&object] = {original, link};
        const auto components = original->GetComponents();
        // Components pair up by position as well. Those beyond the original's count stay out of
        // copies, and CompareComponents takes them as new.
        for (std::size_t i = 0; i < components.size(); ++i)
            copies[object.GetComponents()[i]] = {components[i], link};
    });
    for (Changes& each : allChanges) {
        changes = &each;
        for (const SceneObject* object : copiedObjects)
            if (const Copied& copied = copies.at(object); copied.link == each.link) {
                const auto& original = static_cast<const SceneObject&>(*copied.original);
                CompareObjects(*object, original);
                CompareComponents(*object, original);
            }
    }
    // This has to follow the comparison for every link, since the indexes it gives out start after
    // the last changed component.
    RecordOwnReferences();
    // Only now, as they may refer to each other's copies.
    for (Changes& each : allChanges)
        Replace(each);
    // Replace has moved the added objects out of the copies by now, so they aren't destroyed along
    // with them.
    for (const Changes& each : allChanges) {
        World::DestroyImmediate(each.link->PrefabInstance());
        each.link->Renew();
    }
}

void LinkRecorder::Replace(Changes& record) const
{
    PrefabLink& link = *record.link;
    const Modifications& modifications = record.modifications;
    if (!modifications.componentPropertyInfo.empty() || !modifications.prefabComponentInfo.empty() ||
        !modifications.componentGameObjectInfo.empty())
        link.modifications = std::make_shared<const Modifications>(modifications);
    if (record.added.empty())
        return;
    // The added objects move below an inactive child of the link's object, where they outlast the
    // copy. The parent they had there is kept as numbers in their info, not as a pointer.
    SceneObject& container = SceneObject::CreateTemplate("Added");
    container.SetActive(false);
    container.GetTransform().SetParent(&link.GetTransform(), false);
    for (const PrefabGameObjectInfo& info : record.added)
        info.gameObject->GetTransform().SetParent(&container.GetTransform(), false);
    link.prefabGameObjectContainer = &container;
    link.prefabGameObjectInfo.assign(record.added.rbegin(), record.added.rend());
}

// ---- Differences

void LinkRecorder::CompareObjects(const SceneObject& object, const SceneObject& original)
{
    using enum ComponentGameObjectFlags;
    ComponentGameObjectInfo info;
    Identify(object.GetTransform(), *changes->link, info);
    int flags = 0;
    if (object.IsActiveSelf() != original.IsActiveSelf())
        flags |= static_cast<int>(object.IsActiveSelf() ? hasActiveEnabled : hasActiveDisabled);
    // Tested before layer and tag are looked at, so flags can only stem from the active state
    // here.
    if (flags && &object == changes->link->PrefabInstance())
        LogError(object, "active", "the copy is as active as its template; the object with the link can be changed");
    if (object.GetLayer() != original.GetLayer())
        flags |= static_cast<int>(hasLayer);
    if (object.GetTag() != original.GetTag())
        flags |= static_cast<int>(hasTag);
    if (flags) {
        // Layer and tag are filled in even if just one of them differs, and the flags tell which
        // is a change. An empty tag is 0 instead of a hash.
        info.componentGameObjectFlags = static_cast<ComponentGameObjectFlags>(flags);
        info.layer = object.GetLayer();
        info.tagStringReference = object.GetTag().empty() ? 0 : AddText(object.GetTag());
        changes->modifications.componentGameObjectInfo.push_back(info);
    }
    // Expects at least as many children as the original has, with additions at the end. If the
    // original has two and the copy three, the third is noted with this object as its parent.
    for (const Transform* child : object.GetTransform().GetChildren().subspan(original.GetTransform().GetChildren().size())) {
        PrefabGameObjectInfo added;
        Identify(object.GetTransform(), *changes->link, added);
        added.gameObject = &child->GetSceneObject();
        changes->added.push_back(added);
    }
}

void LinkRecorder::CompareComponents(const SceneObject& object, const SceneObject& original)
{
    const std::size_t originalCount = original.GetComponents().size();
    for (std::size_t i = 0; i < object.GetComponents().size(); ++i) {
        component = object.GetComponents()[i];
        const Type& type = component->GetType();
        // Starts anew for each component, so that Record makes an entry at the first difference
        // and an unchanged component gets none.
        isRecorded = false;
        if (i < originalCount) {
            if (IsRecorded(type))
                CompareFields(type, component, original.GetComponents()[i], "");
            continue;
        }
        PrefabComponentInfo info;
        // A new component has no number from the template, so the entry names its object and,
        // further down, the type to create.
        Identify(object.GetTransform(), *changes->link, info);
        info.create = true;
        info.typeReference = AddText(TypeNames::GetFullName(type));
        changes->modifications.prefabComponentInfo.push_back(info);
        // The entry has just been made. Without this, the first differing field would make a
        // second one.
        isRecorded = true;
        // A fresh component takes the place of the missing original, so just the fields that
        // differ from their initial values are recorded.
        SceneObject& helper = SceneObject::CreateTemplate("New");
        CompareFields(type, component, &helper.AddComponent(type), "");
        World::DestroyImmediate(&helper);
    }
}

void LinkRecorder::CompareFields(const Type& type, const void* object, const void* original, const std::string& path)
{
    for (const reflect::Field* field : type.AllFields()) {
        if (!field->serialized || field->type->kind == Kind::Callback)
            continue;
        const std::string name = path + std::string(field->name);
        // The game sets it through the setter, if there is one.
        const reflect::Member member = type.FindMember(field->name);
        if (member.property && member.property->set) {
            // Both sides go through the getter, so what is compared and stored is in the form that
            // the setter takes, even if the field holds it differently.
            const Value value = member.Get(const_cast<void*>(object)), before = member.Get(const_cast<void*>(original));
            Compare(*value.GetType(), value.Data(), before.Data(), name);
        } else {
            Compare(*field->type, field->In(object), field->In(original), name);
        }
    }
}

void LinkRecorder::Compare(const Type& type, const void* value, const void* original, const std::string& path)
{
    if (ToText(type, value) == ToText(type, original))
        return;
    switch (type.kind) {
    case Kind::Float:
        // The bits are kept as they are: 1.0f is recorded as 1065353216.
        return Record(path, std::bit_cast<std::int32_t>(*static_cast<const float*>(value)));
    case Kind::Bool:
        return Record(path, *static_cast<const bool*>(value));
    case Kind::Integer:
        return RecordWhole(reflect::GetInteger(type, value), path);
    case Kind::String:
        return Record(path, StoreText(*static_cast<const std::string*>(value)));
    case Kind::Enum:
        return Record(path, StoreText(EnumeratorsToText(type, value)));
    case Kind::Object:
        return Record(path, StoreReference(type.elements->getObject(value)));
    case Kind::List:
        return CompareLists(type, value, original, path);
    case Kind::Class:
        // These are stored whole, so a change of x alone stores the other components too.
        if (&type == reflect::TypeOf<Vector2>() || &type == reflect::TypeOf<Vector3>() || &type == reflect::TypeOf<Vector4>() ||
            &type == reflect::TypeOf<Quaternion>())
            return Record(path, Store(value, type.size));
        if (!type.hooks.fromJson)
            return CompareFields(type, value, original, path + ".");
        break;
    case Kind::Reference: {
        const reflect::Pointee pointee = type.elements->getPointee(value), before = type.elements->getPointee(original);
        // Going into the fields needs an object of the same class on both sides. If the reference
        // has become null or leads to another class, changes of fields can't express that, and it
        // ends at the error below.
        if (!type.elements->isConst && pointee.object && pointee.type == before.type && pointee.type->kind == Kind::Class)
            return CompareFields(*pointee.type, pointee.object, before.object, path + ".");
        break;
    }
    default:
        break;
    }
    LogError(*component, path, "a link can't record this; use a \"template\"");
}

void LinkRecorder::CompareLists(const Type& type, const void* list, const void* original, const std::string& path)
{
    const std::vector<const void*> elements = GetElements(type, list), before = GetElements(type, original);
    const Type& elementType = *type.elements->value;
    // The count comes before the elements. If items grows from two to three, "items$" records 3
    // and "items[2]" what differs from a default. If it shrinks to one, "items$" records 1 and
    // just the first element is compared.
    if (elements.size() != before.size())
        Record(path + "$", static_cast<std::int32_t>(elements.size()));
    for (std::size_t i = 0; i < elements.size(); ++i) {
        const std::string name = fmt::format("{}[{}]", path, i);
        if (i < before.size()) {
            Compare(elementType, elements[i], before[i], name);
            continue;
        }
        Value added = Value::DefaultOf(elementType);
        // Compare goes into a reference only if both sides have an object of the same class, so
        // the default gets one to compare with.
        if (elementType.kind == Kind::Reference)
            elementType.elements->setPointee(added.Data(), elementType.elements->value->Create());
        Compare(elementType, elements[i], added.Data(), name);
    }
}

void LinkRecorder::RecordWhole(std::int64_t number, const std::string& path)
{
    // The cast shows whether the number fits: 3000000000 would become -1294967296, so it's logged
    // instead.
    if (number != static_cast<std::int32_t>(number))
        return LogError(*component, path, "a link can't record a number that large");
    Record(path, static_cast<std::int32_t>(number));
}

void LinkRecorder::RecordOwnReferences()
{
    for (const SceneObject* object : ownObjects)
        for (const Component* each : object->GetComponents()) {
            component = each;
            if (IsRecorded(each->GetType()))
                RecordOwnReferences(each->GetType(), each, "");
        }
}

void LinkRecorder::RecordOwnReferences(const Type& type, const void* value, const std::string& path)
{
    switch (type.kind) {
    case Kind::Object:
        // The lookup goes by the scene object, so a reference to a component that was added to a
        // copied object is found as well.
        if (Object* object = type.elements->getObject(value); const Copied* copied = FindCopied(GetSceneObjectOf(object)))
            RecordOwnReference(object, *copied->link, path);
        return;
    case Kind::Class:
        for (const reflect::Field* field : type.AllFields())
            if (field->serialized && field->type->kind != Kind::Callback)
                RecordOwnReferences(*field->type, field->In(value), fmt::format("{}{}{}", path, path.empty() ? "" : ".", field->name));
        return;
    case Kind::List: {
        const Kind kind = type.elements->value->kind;
        if (kind != Kind::Object && kind != Kind::Class)
            return;
        const std::vector<const void*> elements = GetElements(type, value);
        for (std::size_t i = 0; i < elements.size(); ++i)
            RecordOwnReferences(*type.elements->value, elements[i], fmt::format("{}[{}]", path, i));
        return;
    }
    case Kind::Set:
    case Kind::Map:
    case Kind::Optional:
    case Kind::Reference: {
        // No path is built into these kinds, so the value is written just to learn whether it
        // leads to a copy. The text is dropped.
        Writer writer(*this);
        writer.Write(type, value);
        if (writer.leadsToCopy)
            LogError(*component, path, fmt::format("{} belongs to a link, so this can't refer to it", writer.leadsToCopy->GetName()));
        return;
    }
    default:
        return;
    }
}

void LinkRecorder::RecordOwnReference(Object* object, const PrefabLink& link, const std::string& path)
{
    // The entry is sure to exist: a link gets into copies only through its instance, and Record
    // made an entry for each link that has one.
    changes = &*std::ranges::find(allChanges, &link, &Changes::link);
    std::vector<Ref<Component>>& referring = changes->link->referringComponents;
    // Components are searched one after the other, so a look at the last entry is enough to list
    // each once per link.
    if (referring.empty() || referring.back() != component)
        referring.emplace_back(const_cast<Component*>(component));
    // Referring components are numbered after the changed ones. With three changed components, the
    // second that refers gets 3 + 2 - 1 = 4.
    const std::size_t index = changes->modifications.prefabComponentInfo.size() + referring.size() - 1;
    changes->modifications.componentPropertyInfo.push_back({static_cast<std::int32_t>(index), AddText(path), StoreReference(object)});
}

// Packs three cases into one number: -1 is null, 0 and above an index in objectReferenceInfo, -2
// and below a place in the data stream. Place 0 becomes -2 and place 20 becomes -22; subtracting
// from -2 again gives the place back.
std::int32_t LinkRecorder::StoreReference(Object* object)
{
    if (!object)
        return -1;
    const SceneObject* sceneObject = GetSceneObjectOf(object);
    const Copied* copied = FindCopied(sceneObject);
    if (!copied)
        return Remember(object);
    const auto* target = object == sceneObject ? &sceneObject->GetTransform() : CastTo<Component>(object);
    PrefabReferenceInfo info;
    Identify(*target, *copied->link, info);
    // The type's hash is needed because a component that is new in a copy is identified by its
    // object's numbers alone. The link is added as the copy may belong to another one than the
    // link being changed.
    const std::int32_t words[]{info.prefabLinkHash, info.prefabGuid, info.fileID, StringHelper::GetHashCode(target->GetType().name),
                               Remember(copied->link)};
    return -2 - Store(words, sizeof(words));
}

void LinkRecorder::Record(const std::string& path, std::int32_t data)
{
    Modifications& modifications = changes->modifications;
    if (!std::exchange(isRecorded, true)) {
        PrefabComponentInfo info;
        Identify(*component, *changes->link, info);
        modifications.prefabComponentInfo.push_back(info);
    }
    // The current component's entry is the last one, which holds as long as no other component is
    // compared in between.
    const auto index = static_cast<std::int32_t>(modifications.prefabComponentInfo.size()) - 1;
    modifications.componentPropertyInfo.push_back({index, AddText(path), data});
}

// ---- What is recorded

void LinkRecorder::Identify(const Component& target, const PrefabLink& link, PrefabReferenceInfo& info)
{
    const PrefabRoot* root = PrefabRoot::FindOf(target);
    // What no root knows goes by its transform. A root must know that one, as the recursion relies
    // on it.
    if (!root)
        return Identify(target.GetTransform(), link, info);
    // The copy's root sits directly below the object whose link made it. In a nested copy that is
    // the inner link, so the hash is built from both.
    const auto& maker = root->GetTransform().GetParent()->GetSceneObject().RequireComponent<PrefabLink>();
    info.prefabLinkHash = link.BuildPrefabLinkHash(maker);
    info.prefabGuid = root->prefabGuid;
    info.fileID = root->FindFileID(target);
}

std::int32_t LinkRecorder::AddText(std::string_view text)
{
    // A record keeps just this hash, so the text must be in the global strings or in the link's
    // pool. Equal text is looked for first; a match of hashes after that means a different text.
    const std::int32_t hash = StringHelper::GetHashCode(text);
    std::vector<std::string>& pool = changes->modifications.stringPool;
    if (PrefabLinkGlobals::FindString(hash) == text || std::ranges::find(pool, text) != pool.end())
        return hash;
    if (std::ranges::find(pool, hash, [](const std::string& each) { return StringHelper::GetHashCode(each); }) != pool.end())
        LogError(*changes->link, text, "another name in this link has the same hash");
    pool.emplace_back(text);
    return hash;
}

std::int32_t LinkRecorder::Store(const void* bytes, std::size_t count)
{
    std::vector<std::uint8_t>& stream = changes->modifications.dataStream;
    // Taken before the bytes are added, so it's the place of the first. If the stream holds 6
    // bytes, the next value starts at 6, without padding.
    const auto place = static_cast<std::int32_t>(stream.size());
    const auto* begin = static_cast<const std::uint8_t*>(bytes);
    stream.insert(stream.end(), begin, begin + count);
    return place;
}

std::int32_t LinkRecorder::StoreText(std::string_view text)
{
    // The length is a signed number of two bytes, hence the limit of 32767. "Bell" takes six
    // bytes, and its place is that of the length.
    if (text.size() > INT16_MAX)
        LogError(*component, text.substr(0, 100), "a link can't record a text that long");
    const auto length = static_cast<std::int16_t>(text.size());
    const std::int32_t place = Store(&length, sizeof(length));
    Store(text.data(), text.size());
    return place;
}

std::int32_t LinkRecorder::Remember(Object* object)
{
    std::vector<Ref<Object>>& objects = changes->link->objectReferenceInfo;
    // An object is listed once per link, however many fields refer to it, so they share an index.
    const auto known = std::ranges::find(objects, Ref<Object>(object));
    if (known != objects.end())
        return static_cast<std::int32_t>(known - objects.begin());
    objects.emplace_back(object);
    return static_cast<std::int32_t>(objects.size()) - 1;
}

std::string LinkRecorder::ToText(const Type& type, const void* value) const
{
    Writer writer(*this);
    writer.Write(type, value);
    return std::move(writer.text);
}

const LinkRecorder::Copied* LinkRecorder::FindCopied(const Object* object) const
{
    // Null, assets and the document's own objects have no entry, so the result is null for them,
    // too.
    const auto found = copies.find(object);
    return found == copies.end() ? nullptr : &found->second;
}

void LinkRecorder::LogError(const Object& object, std::string_view path, std::string_view problem) const
{
    Log::Error(fmt::format("{}: {}: {}: {}", file, object.GetName(), path, problem));
}
