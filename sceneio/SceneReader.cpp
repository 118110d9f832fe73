// Reads the documents of SceneSerialization.h: first all objects with their components, then the components' fields, so that references may
// lead anywhere.
#include <simdjson.h>

#include "core/Layers.h"
#include "data/Base64.h"
#include "data/TypeNames.h"
#include "engine/JsonReader.h"
#include "engine/Log.h"
#include "engine/NumberText.h"
#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"
#include "engine/particles/MinMaxCurve.h"
#include "sceneio/SceneForms.h"
#include "sceneio/SceneSerialization.h"
#include "sceneio/StoredMesh.h"

namespace
{

using reflect::Kind;
using reflect::Type;
using simdjson::dom::element;

/// More than any real hierarchy has, and not too many for functions that go down it.
constexpr int maximumDepth = 500;

// Declared ahead because DocumentValue points to it. The members that call into the reader are
// defined after its class.
class SceneReader;

/// A value of the document. What is wrong with one that is part of another costs only itself.
class DocumentValue
{
public:
    DocumentValue(element json, SceneReader& scene) : json(json), scene(&scene) {}

    bool IsNull() const { return json.is_null(); }
    bool IsText() const { return json.is_string(); }

    // Empty if the value is of another type, so callers can try one type after another. Simdjson
    // gives an integer as a double too, but never a fraction as an integer.
    template<class T>
    std::optional<T> Get() const
    {
        T value;
        return json.get(value) == simdjson::SUCCESS ? std::optional(value) : std::nullopt;
    }
    // FailReading is relied on to throw; T() only gives the expression its type. The nearest Try
    // then logs the problem.
    template<class T>
    T Expect(const char* otherwise) const
    {
        const std::optional<T> value = Get<T>();
        return value ? *value : (FailReading(otherwise), T());
    }

    // For JsonReader.

    std::optional<bool> GetBool() const { return Get<bool>(); }
    std::optional<std::int64_t> GetInteger() const { return Get<std::int64_t>(); }
    std::optional<std::uint64_t> GetUnsigned() const { return Get<std::uint64_t>(); }
    std::optional<double> GetDouble() const { return Get<double>(); }
    // The view points into the parser's own texts, so no buffer is needed and it holds as long as
    // the reader does.
    std::optional<std::string_view> GetText(std::string& /*buffer*/) const { return Get<std::string_view>(); }

    // False, without any visit, if this is no list. Each visit has its own Try, so one bad element
    // is logged and the next is still read.
    template<class Visit>
    bool ForEachElement(Visit visit) const;
    template<class Visit>
    bool ForEachMember(Visit visit) const;

    // True means that the value is done, false leaves it to the usual way of JsonReader.
    bool ReadSpecially(JsonReader<DocumentValue>& reader, const Type& type, void* value) const;

private:
    element json;
    SceneReader* scene;
};

/// One reading of a document.
class SceneReader
{
public:
    // Keeps only a reference, so the settings must outlive the reader.
    explicit SceneReader(const SceneReading& how) : how(how) {}

    /// Returns the objects that have no parent. If the document has a "root", that is the first one alone, which is the existing object if
    /// there is one.
    std::vector<SceneObject*> Read(std::string_view text, SceneObject* existing = nullptr);
    bool HasRoot() const { return hasRoot; }
    /// Those that the document held itself.
    std::span<Mesh* const> GetMeshes() const { return meshes; }

private:
    friend class DocumentValue;

    /// The way from the document to what is being read.
    struct Step {
        std::string_view key; ///< null for the element of a list
        std::size_t index = 0;
        // Lies on the stack of an enclosing Try, so the chain may be followed only while those
        // calls run.
        const Step* above = nullptr;
        std::size_t depth = 0;
    };
    // What an id stands for. The depth lets a child be checked against maximumDepth without
    // climbing up its parents.
    struct Made {
        Component* component;
        int depth; ///< of its object
    };
    // Fields that wait until all objects exist. Holds plain pointers, so the components must live
    // until the second pass is over.
    struct Fields {
        Component* component;
        DocumentValue json;
    };

    void Parse(std::string_view text);
    void MakeObject(DocumentValue json);
    void SetLayer(SceneObject& object, DocumentValue json);
    void MakeComponent(DocumentValue json, SceneObject& object, int depth);
    Component& FindOrAdd(SceneObject& object, const Type& type);

    void ReadText(std::string_view text, const Type& type, void* value) const;
    void ReadRecord(DocumentValue json, const Type& type, void* record, bool isComponent);
    bool ReadMultiplier(DocumentValue json, const Type& type, void* record, std::string_view name);
    void ReadRect(DocumentValue json, Rect& rect);
    void ReadTransform(DocumentValue json, Transform& transform);
    void ReadReference(DocumentValue json, const Type& type, void* reference);

    template<class T>
    T ReadValue(DocumentValue json)
    {
        T value{};
        reader.Read(json, *reflect::TypeOf<T>(), &value);
        return value;
    }
    /// What the function throws is logged with the place.
    template<class Function>
    void Try(Step step, Function function)
    {
        // Links this step, which lives in this call, to the one around it. Both the normal way and
        // the catch lead to the line that unlinks it.
        step.above = innermost;
        step.depth = innermost ? innermost->depth + 1 : 1;
        innermost = &step;
        try {
            // Checked inside the try, so that this too is logged with its path and costs only the
            // value that lies too deep.
            if (step.depth > MaximumJsonDepth)
                FailReading("this is nested too deeply");
            function();
        } catch (const std::exception& problem) {
            // Must come before innermost is set back, because the logged path is built from it.
            LogProblem(problem.what());
        }
        innermost = step.above;
    }
    void LogProblem(std::string_view problem) const;

    const SceneReading& how;
    // Stands before reader, whose initializer takes it: members are made in the order of their
    // declaration.
    const JsonReading valueReading;
    JsonReader<DocumentValue> reader{valueReading};
    // Owns the parsed document. The records, the waiting fields and the remembered names all point
    // into it, so it must not parse again during a reading.
    simdjson::dom::parser parser;
    // Empty if the document has no usable "g"; Read then makes nothing.
    std::optional<simdjson::dom::array> records;
    bool hasRoot = false;
    bool remap = false;

    // Set only if the document has a "root" and the caller gave an object for it.
    SceneObject* existingObject = nullptr;
    std::unordered_set<const Component*> taken; ///< of its components, those that the document describes
    std::vector<SceneObject*> roots;
    std::unordered_map<std::int64_t, Made> components; ///< by id
    std::vector<Fields> allFields;
    std::vector<Mesh*> meshes;

    // What was found last: most often it is asked for again.
    std::string_view lastTypeName, lastLayerName;
    // Null is remembered as well, so a type that wasn't found isn't searched again for the next
    // component of that name.
    const Type* lastType = nullptr;
    int lastLayer = 0;

    // What is being read, for the log.
    const Object* current = nullptr;
    const Step* innermost = nullptr;
};

// ---- Values

template<class Visit>
bool DocumentValue::ForEachElement(Visit visit) const
{
    simdjson::dom::array list;
    if (json.get(list) != simdjson::SUCCESS)
        return false;
    // Counted before the visit, so an element that fails doesn't shift the logged places of those
    // after it.
    std::size_t index = 0;
    for (const element each : list)
        scene->Try({{}, index++}, [&] { visit(DocumentValue(each, *scene)); });
    return true;
}

template<class Visit>
bool DocumentValue::ForEachMember(Visit visit) const
{
    simdjson::dom::object object;
    if (json.get(object) != simdjson::SUCCESS)
        return false;
    // Members come in the order of the document. A name that occurs twice is visited twice, so for
    // plain values the last one counts.
    for (const auto [name, member] : object)
        scene->Try({name}, [&] { visit(name, DocumentValue(member, *scene)); });
    return true;
}

bool DocumentValue::ReadSpecially(JsonReader<DocumentValue>& /*reader*/, const Type& type, void* value) const
{
    switch (type.kind) {
    case Kind::Float:
    case Kind::Double:
    case Kind::Enum:
    case Kind::Bytes:
        // Numbers take the usual way. A text here is the name of an enumerator, Base64, or a
        // floating-point value that JSON can't write as a number.
        if (!json.is_string())
            return false;
        scene->ReadText(*Get<std::string_view>(), type, value);
        return true;
    case Kind::Object:
        scene->ReadReference(*this, type, value);
        return true;
    case Kind::List: // Some renderers name their only material.
        if (!json.is_string() || type.elements->value->kind != Kind::Object)
            return false;
        // One text replaces the list by a single reference; an empty text leaves the list as it
        // was.
        if (!Get<std::string_view>()->empty()) {
            type.elements->clear(value);
            scene->ReadReference(*this, *type.elements->value, type.elements->add(value, nullptr));
        }
        return true;
    case Kind::Class:
        // Classes with a hook of their own are read by that, and what is no object is left to
        // JsonReader.
        if (type.hooks.fromJson || !json.is_object())
            return false;
        if (type.lifetime.construct) { // Each record begins as a new one.
            // Fields that the document leaves out thus get their defaults. Components don't come
            // this way: Read hands them to ReadRecord directly, so their omitted fields keep their
            // values.
            type.lifetime.destroy(value);
            type.lifetime.construct(value);
        }
        scene->ReadRecord(*this, type, value, false);
        return true;
    default:
        return false;
    }
}

void SceneReader::ReadText(std::string_view text, const Type& type, void* value) const
{
    if (type.kind == Kind::Enum) {
        ReadEnumerators(text, type, value);
    } else if (type.kind == Kind::Bytes) {
        const std::optional<std::string> bytes = FromBase64(text);
        if (!bytes)
            FailReading("this is no Base64");
        static_cast<std::vector<std::uint8_t>*>(value)->assign(bytes->begin(), bytes->end());
    } else {
        // A finite number in quotes, such as "1.5", is refused even though it can be converted.
        const std::optional<double> number = FromText<double>(text);
        if (!number || std::isfinite(*number)) // Only the others have no form in JSON.
            FailReading("a number is expected");
        if (type.kind == Kind::Float)
            *static_cast<float*>(value) = static_cast<float>(*number);
        else
            *static_cast<double*>(value) = *number;
    }
}

// Looks for each name first among the SceneKeys, then as a field spelled exactly so, then as a
// multiplier, and last in any case of letters. Names that fit nothing are skipped without a
// message.
void SceneReader::ReadRecord(DocumentValue json, const Type& type, void* record, bool isComponent)
{
    if (&type == reflect::TypeOf<Rect>())
        return ReadRect(json, *static_cast<Rect*>(record));
    if (&type == reflect::TypeOf<Transform>())
        return ReadTransform(json, *static_cast<Transform*>(record));
    const std::span<const SceneKeys::Place> keys = SceneKeys::Find(type);
    JsonFieldFinder fields(type);
    const bool isObject = json.ForEachMember([&](std::string_view name, DocumentValue member) {
        // The offset counts from the start of the record, so "px" of a UITransform goes straight
        // into pivot.x.
        if (const auto place = std::ranges::find(keys, name, &SceneKeys::Place::key); place != keys.end())
            return reader.Read(member, *place->type, static_cast<std::byte*>(record) + place->offset);
        // Only the names of a component itself have short forms here; records within it are read
        // with isComponent false.
        if (isComponent && remap && name.starts_with('^'))
            name = RemapPropertyName(name);
        const reflect::Field* field = fields.Find(name);
        // Tried only when no field has the exact name, so a field that really ends in "m" keeps
        // its own value.
        if (!field && ReadMultiplier(member, type, record, name))
            return;
        if (!field)
            field = type.FindMember(name).field; // In any case of letters.
        if (field && field->serialized)
            reader.Read(member, *field->type, field->In(record));
    });
    if (!isObject)
        FailReading("an object is expected");
    // Runs once all members have been visited, even if some of them failed, since their problems
    // end in their own Try.
    if (type.hooks.afterDeserialize)
        type.hooks.afterDeserialize(record);
}

/// "slm" is the multiplier of the curve "sl".
bool SceneReader::ReadMultiplier(DocumentValue json, const Type& type, void* record, std::string_view name)
{
    const reflect::Field* curve = name.ends_with('m') ? type.FindField(name.substr(0, name.size() - 1)) : nullptr;
    // A field of any other type is no match, and ReadRecord goes on searching with the full name.
    if (!curve || curve->type != reflect::TypeOf<MinMaxCurve>())
        return false;
    static_cast<MinMaxCurve*>(curve->In(record))->curveMultiplier = ReadValue<float>(json);
    return true;
}

/// Each edge moves alone, so that they may come in any order.
void SceneReader::ReadRect(DocumentValue json, Rect& rect)
{
    // The opposite edge is worked out before the rect is replaced. From an empty rect, "l" 2 gives
    // x 2 and width -2, and "r" 10 then makes the width 8. With "r" first, the width is 10 and
    // then also 8.
    json.ForEachMember([&](std::string_view edge, DocumentValue member) {
        const auto place = ReadValue<float>(member);
        if (edge == "l")
            rect = {place, rect.y, rect.GetRight() - place, rect.height};
        else if (edge == "r")
            rect.width = place - rect.x;
        else if (edge == "t")
            rect = {rect.x, place, rect.width, rect.GetTop() - place};
        else if (edge == "b")
            rect.height = place - rect.y;
    });
}

// Goes through the setters of the transform instead of its fields. "r" and "q" set the same
// rotation, so the later one counts.
void SceneReader::ReadTransform(DocumentValue json, Transform& transform)
{
    json.ForEachMember([&](std::string_view name, DocumentValue member) {
        if (name == "p")
            transform.SetLocalPosition(ReadValue<Vector3>(member));
        else if (name == "r") // In degrees.
            transform.SetLocalRotation(Quaternion::Euler(ReadValue<Vector3>(member)));
        else if (name == "q")
            transform.SetLocalRotation(ReadValue<Quaternion>(member));
        else if (name == "s")
            transform.SetLocalScale(ReadValue<Vector3>(member));
    });
}

// An integer is the id of a component in this document, a text is an asset, an object is a mesh
// stored in place, and null is no reference. Ids can lead forward because this runs after all
// objects are made.
void SceneReader::ReadReference(DocumentValue json, const Type& type, void* reference)
{
    const Type& wanted = *type.elements->value;
    Object* object = nullptr;
    if (const auto id = json.Get<std::int64_t>()) {
        // An id that belongs to nothing, such as that of a component whose type is unknown, gives
        // null without a message.
        const auto found = components.find(*id);
        object = found == components.end() ? nullptr : found->second.component;
        // A scene object goes by the id of its transform.
        if (const auto* transform = CastTo<Transform>(object); transform && !wanted.IsA(*reflect::TypeOf<Component>()))
            object = &transform->GetSceneObject();
    } else if (const auto text = json.Get<std::string_view>()) {
        // Shaders are found by name and not through loadAsset, so FindAssets doesn't list them.
        if (&wanted == reflect::TypeOf<Shader>())
            object = Shader::Find(*text);
        else if (!text->empty())
            object = how.loadAsset(std::string(*text));
    } else if (&wanted == reflect::TypeOf<Mesh>() && !json.IsNull()) {
        StoredMesh mesh;
        reader.Read(json, *reflect::TypeOf<StoredMesh>(), &mesh);
        // Noted in meshes because it belongs to no asset: FindAssets has to destroy it again.
        object = meshes.emplace_back(&mesh.Make());
    } else if (!json.IsNull()) {
        FailReading("an id or the path of an asset is expected");
    }
    Assets::SetReference(type, reference, object);
}

// ---- Objects

std::vector<SceneObject*> SceneReader::Read(std::string_view text, SceneObject* existing)
{
    Parse(text);
    // Returns before whenMade is called, which is how ReadFile learns that the text was no scene
    // document.
    if (!records)
        return {};
    // Switched off before anything is added to it. Nothing in the reader switches it on again;
    // that is left to the caller.
    if (hasRoot && existing) {
        existing->SetActive(false);
        existingObject = existing;
    }
    components.reserve(records->size() * 2);
    std::size_t index = 0;
    Try({"g"}, [&] {
        for (const element record : *records)
            Try({{}, index++}, [&] { MakeObject({record, *this}); });
    });
    // All objects and components exist by now, but their fields have not been read. The callback
    // must not destroy components, since allFields still points to them.
    if (how.whenMade)
        how.whenMade(roots);
    for (const auto& [component, json] : allFields) {
        // From here on problems are logged with the name of the object, as the path begins only at
        // the component.
        current = &component->GetSceneObject();
        Try({component->GetType().name}, [&] { ReadRecord(json, component->GetType(), component, true); });
    }
    return roots;
}

void SceneReader::Parse(std::string_view text)
{
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    element document;
    // Simdjson keeps its own copy of all texts, so no view taken later depends on the text passed
    // in.
    if (const auto error = parser.parse(text.data(), text.size()).get(document)) {
        JsonValue::Parse(text, how.file); // It tells the line, too.
        // Reached only if JsonValue accepts what simdjson refuses.
        throw JsonError(fmt::format("{}: {}", how.file, simdjson::error_message(error)));
    }
    // The keys may come in any order, since they are only noted here. One with a wrong type is
    // logged and keeps its default; only a text that is no JSON object throws.
    const bool isObject = DocumentValue(document, *this).ForEachMember([&](std::string_view key, DocumentValue value) {
        if (key == "root")
            hasRoot = value.Expect<bool>("true or false is expected");
        else if (key == "remap")
            remap = value.Expect<bool>("true or false is expected");
        else if (key == "g")
            records = value.Expect<simdjson::dom::array>("a list is expected");
    });
    if (!isObject)
        throw JsonError(fmt::format("{}: An object is expected.", how.file));
}

void SceneReader::MakeObject(DocumentValue json)
{
    std::string_view name, tag;
    std::int64_t id = 0, parentId = 0;
    bool isActive = true;
    std::optional<DocumentValue> layer, componentList;
    // Everything is collected first, because the members may come in any order while the steps
    // below depend on each other.
    const bool isObject = json.ForEachMember([&](std::string_view key, DocumentValue value) {
        if (key == "n")
            name = value.Expect<std::string_view>("a text is expected");
        else if (key == "i")
            id = value.Expect<std::int64_t>("an id is expected");
        else if (key == "p")
            parentId = value.Expect<std::int64_t>("an id is expected");
        else if (key == "l")
            layer = value;
        else if (key == "a")
            isActive = value.Expect<bool>("true or false is expected");
        else if (key == "tag")
            tag = value.Expect<std::string_view>("a text is expected");
        else if (key == "c")
            componentList = value;
    });
    if (!isObject)
        FailReading("an object is expected");

    // Id 0 is never stored, so a record without "p" finds no parent. Nor does one that stands
    // before its parent in the document. The id may be that of any component of the parent.
    const auto parent = components.find(parentId);
    const int depth = parent == components.end() ? 1 : parent->second.depth + 1;
    // Checked before the object is made, so a refused record leaves nothing behind.
    if (depth > maximumDepth)
        FailReading("the object lies too deep below others");
    // The first record that gets this far describes the existing object. As no ids are known yet,
    // it always ends up in roots, so this is true only once.
    const bool isExisting = existingObject && roots.empty();
    SceneObject& object = isExisting ? *existingObject : SceneObject::CreateTemplate({});
    object.SetName(std::string(name));
    // If the document has a "root", whatever has no parent goes below the first object and roots
    // keeps a single entry. Otherwise each such object is a root itself.
    if (parent != components.end())
        object.GetTransform().SetParent(&parent->second.component->GetTransform(), false);
    else if (hasRoot && !roots.empty())
        object.GetTransform().SetParent(&roots.front()->GetTransform(), false);
    else
        roots.push_back(&object);
    // Stored before the components are read, so that children find their parent even if its
    // component list is wrong. If an id occurs twice, the first one stays.
    if (id != 0)
        components.emplace(id, Made{&object.GetTransform(), depth});
    if (!isActive)
        object.SetActive(false);
    if (!tag.empty())
        object.SetTag(std::string(tag));
    // Has a Try of its own, so that a wrong layer doesn't cost the object its components.
    if (layer)
        Try({"l"}, [&] { SetLayer(object, *layer); });
    if (componentList)
        Try({"c"}, [&] {
            if (!componentList->ForEachElement([&](DocumentValue each) { MakeComponent(each, object, depth); }))
                FailReading("a list is expected");
        });
}

void SceneReader::SetLayer(SceneObject& object, DocumentValue json)
{
    const auto name = json.Get<std::string_view>();
    if (name && name->empty())
        return;
    // Only names are remembered. A number leaves lastLayerName empty, which can't match later
    // because empty names have returned above.
    if (!name || *name != lastLayerName) {
        Layers layer{};
        reader.Read(json, *reflect::TypeOf<Layers>(), &layer);
        lastLayer = static_cast<int>(layer);
        lastLayerName = name.value_or("");
    }
    object.SetLayer(lastLayer);
}

void SceneReader::MakeComponent(DocumentValue json, SceneObject& object, int depth)
{
    std::string_view typeName;
    std::int64_t id = 0;
    bool isEnabled = true;
    std::optional<DocumentValue> fields;
    const bool isObject = json.ForEachMember([&](std::string_view key, DocumentValue value) {
        if (key == "t")
            typeName = value.Expect<std::string_view>("a text is expected");
        else if (key == "i")
            id = value.Expect<std::int64_t>("an id is expected");
        else if (key == "e")
            isEnabled = value.Expect<bool>("true or false is expected");
        else if (key == "p")
            fields = value;
    });
    if (!isObject)
        FailReading("an object is expected");
    // A component without "t" has an empty name, which equals the initial one, so lastType is
    // still null or is looked up anew, and the check below decides.
    if (typeName != lastTypeName) {
        lastType = TypeNames::Find(typeName);
        lastTypeName = typeName;
    }
    if (!lastType || !lastType->IsA(*reflect::TypeOf<Component>()))
        throw std::runtime_error(fmt::format("there is no component {:.100}", typeName));

    Component& component = FindOrAdd(object, *lastType);
    // The component shares the depth of its object, since a child may name this id as its parent
    // as well.
    if (id != 0)
        components.emplace(id, Made{&component, depth});
    if (!isEnabled)
        component.SetEnabled(false);
    // Only noted, because the fields may refer to objects that come later in the document.
    if (fields)
        allFields.push_back({&component, *fields});
}

/// Only an object that was there before has components already. Each is taken once, so that several of one type keep their own values.
Component& SceneReader::FindOrAdd(SceneObject& object, const Type& type)
{
    // An object has its transform from the start, so a record of this type never adds one.
    if (&type == reflect::TypeOf<Transform>())
        return object.GetTransform();
    if (&object != existingObject)
        return object.AddComponent(type);
    // Compares the exact type, and insert fails for a component already taken. If the object has
    // two of a type and the document three, the first two records take those and the third adds
    // one.
    for (Component* component : object.GetComponents())
        if (&component->GetType() == &type && taken.insert(component).second)
            return *component;
    Component& added = object.AddComponent(type);
    // Without this, the next record of the same type would find the added component and overwrite
    // it.
    taken.insert(&added);
    return added;
}

void SceneReader::LogProblem(std::string_view problem) const
{
    std::string path;
    // Goes from the innermost step outwards and puts each in front, which gives for example
    // "g[3].c[0].t". List elements are told by a null key, so a member with an empty name still
    // counts as a member.
    for (const Step* step = innermost; step; step = step->above)
        path.insert(0, step->key.data() ? fmt::format("{}{:.100}", step->above ? "." : "", step->key) : fmt::format("[{}]", step->index));
    Log::Error(fmt::format("{}: {}{}{}: {}", how.file, current ? current->GetName() : "", current ? ": " : "", path, problem));
}

// The result tells whether the text had a list of objects, even an empty one. A text that is no
// JSON object makes Deserialize throw instead.
bool ReadFile(std::string_view text, const std::string& file, const SceneObjectForm::WhenMade& whenMade)
{
    bool isDocument = false;
    SceneSerialization::Deserialize(text, {.file = file, .whenMade = [&](std::span<SceneObject* const> roots) {
                                               isDocument = true;
                                               whenMade(roots);
                                           }});
    return isDocument;
}
const SceneObjectForm form(&ReadFile);

} // namespace

std::vector<SceneObject*> SceneSerialization::Deserialize(std::string_view json, const SceneReading& how)
{
    return SceneReader(how).Read(json);
}

// With a "root" the document describes the object of the parent itself, which is then returned.
// Otherwise new objects are hung below the parent and the first of them is returned.
SceneObject* SceneSerialization::Deserialize(std::string_view json, Transform& parent, const SceneReading& how)
{
    SceneReader reader(how);
    const std::vector<SceneObject*> roots = reader.Read(json, &parent.GetSceneObject());
    // Either there was no list of objects or none of its records could be made.
    if (roots.empty())
        return nullptr;
    if (!reader.HasRoot()) {
        roots.front()->SetActive(false);
        for (const SceneObject* root : roots)
            root->GetTransform().SetParent(&parent, false);
    }
    return roots.front();
}

std::vector<std::string> SceneSerialization::FindAssets(std::string_view json)
{
    // Only the types of the fields tell which texts are paths, so it is read once for nothing.
    Set<std::string> paths;
    // Notes each path and loads nothing, so all asset references stay null during this reading.
    const SceneReading how{.loadAsset = [&](const std::string& path) {
        paths.insert(path);
        return nullptr;
    }};
    SceneReader reader(how);
    for (SceneObject* root : reader.Read(json))
        World::DestroyImmediate(root);
    // These meshes lie below no object, so destroying the roots doesn't reach them. They go last,
    // after the components that refer to them.
    for (Mesh* mesh : reader.GetMeshes())
        World::DestroyImmediate(mesh);
    return {paths.begin(), paths.end()};
}
