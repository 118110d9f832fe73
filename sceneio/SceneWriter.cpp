// Writes the documents of SceneSerialization.h.
#include "core/Layers.h"
#include "data/Base64.h"
#include "data/TypeNames.h"
#include "engine/JsonWriter.h"
#include "engine/NumberText.h"
#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Shader.h"
#include "sceneio/Hierarchy.h"
#include "sceneio/SceneForms.h"
#include "sceneio/SceneMarkers.h"
#include "sceneio/SceneSerialization.h"
#include "sceneio/StoredMesh.h"
#include "sceneio/WholeWriter.h"
#include "ui/framework/element/UIElement.h"

namespace
{

using reflect::Field;
using reflect::Kind;
using reflect::Type;

// With constinit the list is there before any dynamic initialisation, so the ExcludeComponent
// variables of other source files can enter themselves in whatever order they are constructed.
constinit const ExcludeComponent* excluded = nullptr;

bool IsExcluded(const Type& type)
{
    for (const ExcludeComponent* each = excluded; each; each = each->next)
        if (type.IsA(each->type))
            return true;
    return false;
}

// Writes one document. WriteDocument first collects the objects, then appends everything to the
// inherited text; each value goes through Write, which comes back to the overrides here for
// records, enumerators, references and bytes. The ids and the helper object belong to that one
// document, so a second one needs a new writer.
class SceneWriter final : public WholeWriter
{
public:
    explicit SceneWriter(const SceneWriting& how) : how(how) {}
    ~SceneWriter() override { World::DestroyImmediate(helperObject); }
    // A copy would refer to the same helper object, and both destructors would destroy it.
    SceneWriter(const SceneWriter&) = delete;
    SceneWriter& operator=(const SceneWriter&) = delete;

    std::string WriteDocument(SceneObject& root);

protected:
    void WriteClass(const Type& type, void* object) override;
    void WriteEnumerator(const Type& type, const void* value) override;
    void WriteReference(const Type& type, const void* reference) override;
    void WriteBytes(const std::vector<std::uint8_t>& bytes) override
    {
        WriteText(ToBase64({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
    }

private:
    void FindObjects(SceneObject& object, bool includeThis);
    void WriteObject(const SceneObject& object);
    void WriteLayer(int layer);
    void WriteComponent(Component& component);
    void WriteTransform(const Transform& transform);
    void WriteRect(const Rect& rect);
    void WriteFields(const Type& type, const void* object, const void* newObject, bool remap);
    void WriteAsset(const Object& asset);

    // The value has to follow at once, as nothing but the key and the colon is written. The
    // elements of arrays have no key, so their loops call Separate themselves.
    void WriteName(std::string_view key)
    {
        Separate();
        WriteText(key);
        text += ':';
    }
    template<class T>
    void WriteMember(std::string_view key, const T& value)
    {
        WriteName(key);
        Write(*reflect::TypeOf<T>(), &value);
    }

    /// A new object of the class: what is like there isn't written.
    const void* GetNew(const Type& type);
    /// They count from 1 in the order in which they are asked for. 0 for what isn't in the document.
    int GetComponentID(const Component* component);

    // Only a reference: the settings have to outlive the writer.
    const SceneWriting& how;
    std::vector<SceneObject*> objects;
    std::unordered_set<const SceneObject*> included; ///< the same
    std::unordered_map<const Component*, int> componentIDs;
    std::unordered_map<const Type*, std::shared_ptr<void>> newRecords;
    Ref<SceneObject> helperObject; ///< has a new component of each class
};

std::string SceneWriter::WriteDocument(SceneObject& root)
{
    FindObjects(root, how.includeRoot);
    // This has to be complete before the first object is written. A field may refer to an object
    // that comes later, which would otherwise be taken for an asset.
    included.insert(objects.begin(), objects.end());
    text = "{";
    // WriteMember takes the reflected type from T, which for a bare literal would be an array of
    // characters.
    WriteMember("version", std::string("1.0"));
    WriteMember("root", how.includeRoot);
    WriteMember("remap", how.remapPropertyNames);
    WriteName("g");
    text += '[';
    for (const SceneObject* object : objects) {
        Separate();
        WriteObject(*object);
    }
    text += "]}";
    // A member isn't moved by itself on return. The writer's text is used up after this.
    return std::move(text);
}

// Collects an object before its children, which gives the order that the document needs. The flag
// only concerns the object of the first call; below it, each child is asked for with true, and
// only its own hint can keep it out.
void SceneWriter::FindObjects(SceneObject& object, bool includeThis)
{
    const auto* hint = object.GetComponent<SceneSerializerHint>();
    if (includeThis && !(hint && hint->doNotSerialize))
        objects.push_back(&object);
    // The two flags of the hint are independent: an object can be left out while its children are
    // stored, or stored without them. This one ends the whole branch, not just the next level.
    if (hint && hint->doNotSerializeChildren)
        return;
    for (const Transform* child : object.GetTransform().GetChildren())
        FindObjects(child->GetSceneObject(), true);
}

void SceneWriter::WriteObject(const SceneObject& object)
{
    text += '{';
    WriteMember("n", object.GetName());
    WriteMember("i", GetComponentID(&object.GetTransform()));
    // A parent that isn't in the document gives 0. So if the root is left out, the objects
    // directly below it have "p": 0, just like a root without a parent.
    WriteMember("p", GetComponentID(object.GetTransform().GetParent()));
    WriteName("l");
    WriteLayer(object.GetLayer());
    if (!object.IsActiveSelf())
        WriteMember("a", false);
    if (!object.GetTag().empty())
        WriteMember("tag", object.GetTag());

    // On a running interface, the elements have made these themselves.
    const bool isLaidOut = !object.IsTemplate() && object.GetComponent<UIElement>();
    // Gathered first, so that an object of which no component is left gets no "c" at all.
    std::vector<Component*> components;
    for (Component* component : object.GetComponents()) {
        const Type& type = component->GetType();
        const bool isLayout =
            type.IsA(*reflect::TypeOf<Transform>()) || type.IsA(*reflect::TypeOf<Renderer>()) || type.IsA(*reflect::TypeOf<MeshFilter>());
        // Even if the Transform is left out here, its id was written above as that of the object,
        // so references to it still lead somewhere.
        if (!(isLaidOut && isLayout) && !IsExcluded(type))
            components.push_back(component);
    }
    if (!components.empty()) {
        WriteName("c");
        text += '[';
        for (Component* component : components) {
            Separate();
            WriteComponent(*component);
        }
        text += ']';
    }
    text += '}';
}

// A layer that the enumeration doesn't name is written as a bare number instead of a string.
void SceneWriter::WriteLayer(int layer)
{
    const reflect::Enumerator* enumerator = reflect::TypeOf<Layers>()->FindEnumerator(layer);
    enumerator ? WriteText(enumerator->name) : void(text += std::to_string(layer));
}

void SceneWriter::WriteComponent(Component& component)
{
    const Type& type = component.GetType();
    text += '{';
    WriteMember("t", TypeNames::GetShortName(type));
    WriteMember("i", GetComponentID(&component));
    if (!component.IsEnabled())
        WriteMember("e", false);
    // The hook may bring fields up to date, so it has to run before they are compared and written.
    // What it does to the enabled state comes too late for "e".
    if (type.hooks.beforeSerialize)
        type.hooks.beforeSerialize(&component);
    WriteName("p");
    text += '{';
    // Only the class Transform itself has the short form. One derived from it would be written
    // field by field like other components.
    if (&type == reflect::TypeOf<Transform>())
        WriteTransform(static_cast<const Transform&>(component));
    else
        WriteFields(type, &component, GetNew(type), how.remapPropertyNames);
    text += "}}";
}

void SceneWriter::WriteTransform(const Transform& transform)
{
    if (transform.GetLocalPosition() != Vector3::zero)
        WriteMember("p", transform.GetLocalPosition());
    // At most one of "q" and "r" is written. Angles are preferred if they give back an equal
    // rotation, and are left out if they are zero.
    const Quaternion rotation = transform.GetLocalRotation();
    if (const Vector3 degrees = rotation.GetEuler(); Quaternion::Euler(degrees) != rotation)
        WriteMember("q", rotation); // The angles would turn it a little.
    else if (degrees != Vector3::zero)
        WriteMember("r", degrees);
    if (transform.GetLocalScale() != Vector3::one)
        WriteMember("s", transform.GetLocalScale());
}

// Writes those fields whose value differs from the one in the new object, or all that can be
// written if there is no new object. Offsets are applied to both alike, so both have to be of the
// given type.
void SceneWriter::WriteFields(const Type& type, const void* object, const void* newObject, bool remap)
{
    static const Field* const enabled = reflect::TypeOf<Component>()->FindField("enabled"); // Told already.
    const std::span<const SceneKeys::Place> keys = SceneKeys::Find(type);
    const auto write = [&](std::string_view key, const Type& fieldType, std::uint32_t offset) {
        const void* value = static_cast<const std::byte*>(object) + offset;
        // Compared as texts of a separate WholeWriter, which names references by instance id.
        // Writing them with this writer would give out document ids, and so change the numbering,
        // for values that are then left out.
        if (newObject && ToText(fieldType, value) == ToText(fieldType, static_cast<const std::byte*>(newObject) + offset))
            return;
        WriteName(key);
        Write(fieldType, value);
    };
    for (const Field* field : type.AllFields()) {
        if (!field->serialized || !CanWrite(*field->type) || field == enabled)
            continue;
        bool hasKey = false;
        // A field can have several places, each with a key, type and offset of its own, and each
        // is compared and left out separately. Their offsets count from the start of the object,
        // not of the field.
        for (const SceneKeys::Place& place : keys)
            if (place.field == field) {
                write(place.key, *place.type, place.offset);
                hasKey = true;
            }
        // Without a place, the field's own key goes before the remapped name. Records come here
        // with remap off, so their fields keep their full names whatever the settings say.
        if (!hasKey)
            write(!field->key.empty() ? field->key : remap ? RemapPropertyName(field->name) : field->name, *field->type, field->offset);
    }
}

void SceneWriter::WriteClass(const Type& type, void* object)
{
    // A class with its own JSON form is left to the base class; neither the hook below nor the
    // comparison with a new one is applied here.
    if (type.hooks.toJson)
        return JsonWriter::WriteClass(type, object);
    if (type.hooks.beforeSerialize)
        type.hooks.beforeSerialize(object);
    text += '{';
    if (&type == reflect::TypeOf<Rect>())
        WriteRect(*static_cast<const Rect*>(object));
    else
        WriteFields(type, object, GetNew(type), false);
    text += '}';
}

// Writes edges instead of sizes: a left edge of 0 and a right one of 40 give only "r": 40. A
// missing edge thus means 0, not the value of a new object. "t" holds y and "b" holds what GetTop
// returns, so reading has to pair them the same way.
void SceneWriter::WriteRect(const Rect& rect)
{
    const std::pair<std::string_view, float> edges[] = {{"l", rect.x}, {"r", rect.GetRight()}, {"t", rect.y}, {"b", rect.GetTop()}};
    for (const auto& [key, edge] : edges)
        if (edge != 0)
            WriteMember(key, edge);
}

void SceneWriter::WriteEnumerator(const Type& type, const void* value)
{
    // The one enumeration that is written as a number rather than by name.
    if (&type == reflect::TypeOf<Camera::ClearFlags>())
        return WriteInteger(type, value);
    WriteText(EnumeratorsToText(type, value));
}

// What is in the document becomes an id, anything else that exists an asset, and null 0. An object
// and its transform give the same id, so the number alone doesn't tell which of them was meant.
void SceneWriter::WriteReference(const Type& type, const void* reference)
{
    const Object* object = type.elements->getObject(reference);
    const auto* component = CastTo<Component>(const_cast<Object*>(object));
    const auto* sceneObject = component ? &component->GetSceneObject() : CastTo<SceneObject>(const_cast<Object*>(object));
    // The set holds no null, so an empty reference fails here and ends at the last branch.
    if (included.contains(sceneObject))
        text += std::to_string(GetComponentID(component ? component : &sceneObject->GetTransform()));
    else if (object)
        WriteAsset(sceneObject ? *sceneObject : *object);
    else
        text += '0';
}

// Tries the forms in turn: a shader goes by its name without being asked for a path, others by
// path, and a mesh without one is written out in full, again for each reference to it.
void SceneWriter::WriteAsset(const Object& asset)
{
    if (&asset.GetType() == reflect::TypeOf<Shader>())
        return WriteText(asset.GetName());
    if (const std::string path = how.findPath(asset); !path.empty())
        return WriteText(path);
    if (&asset.GetType() == reflect::TypeOf<Mesh>()) {
        const StoredMesh mesh = StoredMesh::Of(static_cast<const Mesh&>(asset));
        return Write(*reflect::TypeOf<StoredMesh>(), &mesh);
    }
    text += '0'; // It can't be found again.
}

const void* SceneWriter::GetNew(const Type& type)
{
    if (type.IsA(*reflect::TypeOf<Component>())) {
        if (!helperObject)
            helperObject = &SceneObject::CreateTemplate("helper");
        Component* known = nullptr;
        // Looks for the very class, since a derived one may begin with other values. The helper
        // object serves all components, so each class is added to it once at most.
        for (Component* each : helperObject->GetComponents())
            if (&each->GetType() == &type)
                known = each;
        return known ? known : &helperObject->AddComponent(type);
    }
    // Stays valid while the map grows, as an unordered_map doesn't move its elements.
    std::shared_ptr<void>& known = newRecords[&type];
    if (!known)
        known = type.Create();
    return known.get();
}

int SceneWriter::GetComponentID(const Component* component)
{
    if (!component || !included.contains(&component->GetSceneObject()))
        return 0;
    // The size is read before the entry goes in, so the first gets 1; a known component keeps its
    // number. In the example of the header, Door has 2 and its field asks for Bell, which gets 3
    // before Bell itself is written.
    return componentIDs.emplace(component, int(componentIDs.size()) + 1).first->second;
}

/// For people: a level in each line.
std::string Indent(std::string_view json)
{
    std::string text;
    std::size_t depth = 0;
    bool inString = false;
    // Sees the current depth, so brackets have to change it before they break the line: a closing
    // one then stands as far in as the line that opened it.
    const auto breakLine = [&] { text.append("\n").append(depth * 2, ' '); };
    for (std::size_t i = 0; i < json.size(); ++i) {
        const char letter = json[i];
        const bool isEmpty = i + 1 < json.size() && (json[i + 1] == '}' || json[i + 1] == ']');
        if (letter == '"' || inString) {
            text += letter;
            // The escaped letter is copied along with the backslash, so that \" doesn't end the
            // string.
            if (letter == '\\')
                text += json[++i];
            inString ^= letter == '"';
        } else if (letter == '{' || letter == '[') {
            text += letter;
            ++depth;
            if (!isEmpty)
                breakLine();
        } else if (letter == '}' || letter == ']') {
            --depth;
            // Nothing was broken after an opening bracket directly before this one, so {} and []
            // stay together.
            if (json[i - 1] != '{' && json[i - 1] != '[')
                breakLine();
            text += letter;
        } else {
            text += letter;
            if (letter == ',')
                breakLine();
            else if (letter == ':')
                text += ' ';
        }
    }
    return text;
}

} // namespace

// The variables are the list themselves: each new one becomes its head and points to the former.
// Nothing takes them out again, so they have to last as long as documents are written.
ExcludeComponent::ExcludeComponent(const reflect::Type& type) : type(type), next(std::exchange(excluded, this)) {}

std::string SceneSerialization::Serialize(SceneObject& root, const SceneWriting& how)
{
    // Both rounds come before the objects are collected, because the methods may still add or
    // remove some.
    Hierarchy::InvokeMethod(root, "OnWillSaveScene");
    Hierarchy::InvokeMethod(root, "OnFinaliseSaveScene");
    const std::string text = SceneWriter(how).WriteDocument(root);
    return how.format ? Indent(text) : text;
}
