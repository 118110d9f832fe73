// SceneSource.h: how people write scene objects. The file of an object template holds one, that of a scene a list of them.
//
//     {"name": "Gate", "position": [0, 0, 5], "components": {"Door": {"delay": 4, "bell": "Bell"}},
//      "children": [{"name": "Bell", "template": "bells/Small.json"}]}
//
// A link keeps the copy out of the file: the game makes it, of what the other template is by then. The copy is a child, which can be
// changed like any other.
//
//     {"name": "Left", "link": "bells/Small.json", "children": [{"name": "Small", "components": {"Bell": {"pitch": 2}}}]}
//
// What lies deeper in a copy is changed by its path, which in a link's copy begins below the top.
//
//     {"name": "Button: Buy", "link": "templates/widgets/Button.json", "children": [{"name": "Border/TextBlock", ...}]}
//
// References that the source of a widget leaves out are found by the names of their fields: see WidgetFields.h.
//
// Elements of the interface are placed by margins and alignment, which are the same in SD and HD. Offsets in a canvas, limits of star
// columns, and limits across the direction of a stack aren't scaled: those are for code that computes them.
#pragma once

#include "engine/Json.h"
#include "engine/Math.h"

class Component;
class Object;
class SceneObject;
class SourceAssets;

/// What is left out has its default value or, in a copy of another file's template, that of the original.
struct StoredObject {
    REFLECTED(StoredObject)

    std::string name = {};
    std::string id = {};                       ///< for references, where several objects of the file have the same name
    KEY("template") std::string original = {}; ///< the path of another file in the package: this object is a copy of its template
    std::string link = {};                     ///< the same for a template whose copy is below this object: see PrefabLink
    std::optional<bool> active = {};
    JsonValue layer = {}; ///< a number, or a name in the game's enumeration Layers. By default that of the object above
    std::optional<std::string> tag = {};
    std::optional<Vector3> position = {};
    std::optional<Vector3> rotation = {}; ///< in degrees: see Quaternion::Euler
    std::optional<Vector3> scale = {};
    /// Fields by class, or a list of such for several of one class. What the original has already gets these fields.
    /// A reference is the id, the name or a path below one ("Gate/Bell") of an object in this file, or the path of an asset's file.
    Map<std::string, JsonValue> components = {};
    /// One that has the name of a child of the original changes that child, unless it is a copy of a template itself.
    std::vector<StoredObject> children = {};
};

/// Makes the objects of one file, outside every scene. What is wrong with any of them is logged with the file and the place, and left
/// out.
class ObjectBuilder
{
public:
    ObjectBuilder(std::string file, SourceAssets& assets) : file(std::move(file)), assets(assets) {}

    /// Makes an object with all below it, whose components have no values yet. Keep what is stored until ReadFields.
    SceneObject& Make(const StoredObject& stored);
    /// Once all objects are there, so that references may lead anywhere.
    void ReadFields();

private:
    struct Fields {
        Component* component;
        const JsonValue* json;
    };

    SceneObject& MakeOne(const StoredObject& stored);
    /// Null if the path is empty or wrong.
    const SceneObject* LoadTemplate(const StoredObject& stored, const std::string& path);
    void AddLink(SceneObject& object, const SceneObject& original);
    void Fill(SceneObject& object, const StoredObject& stored);
    void SetLayer(SceneObject& object, const JsonValue& layer) const;
    void AddComponents(SceneObject& object, const std::string& className, const JsonValue& json);
    void ReadReference(const JsonValue& json, const reflect::Type& type, void* reference) const;
    SceneObject* Find(std::string_view path) const;
    void LogError(const Object& object, std::string_view problem) const;

    const std::string file;
    SourceAssets& assets;
    std::vector<Fields> allFields;
    std::unordered_map<std::string, SceneObject*> objects; ///< by id or name; null for a name that several have
};
