// SceneSerialization.h: scene objects as one JSON document. Object templates, screens and levels are stored so.
//
//     {"version": "1.0", "root": true, "remap": true, "g": [
//         {"n": "Gate", "i": 1, "p": 0, "l": "Default", "c": [{"t": "Door", "i": 2, "p": {"delay": 4.0, "bell": 3}}]},
//         {"n": "Bell", "i": 3, "p": 1, "l": "Default"}]}
//
// An object has a name, an id, the id of its parent, a layer and components ("c"), each with a type, an id and its fields ("p"). Left out
// is what is as in a new one: "a": false for an inactive object, "e": false for a disabled component, "tag", and most fields.
// - Parents come before their children. Without "root", the first objects are several, or the children of one that isn't stored.
// - A reference is an id, which for an object is that of its transform, or the path of an asset. 0 is none.
// - With "remap", some fields of components have short names.
// - Enumerations go by name, bytes are Base64, a record holds what differs from a new one. See SceneForms.h.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Assets.h"

class Mesh;
class SceneObject;
class Transform;

struct SceneReading {
    std::string file = {}; ///< named in the log
    /// Finds what a path in the document names, or null, which the reference then is.
    std::function<Object*(const std::string& path)> loadAsset = Assets::LoadAny;
    /// Called once all objects and components are there, but have no values yet: assets that these refer to may refer back.
    std::function<void(std::span<SceneObject* const> roots)> whenMade = {};
    /// Gets the meshes that the document holds itself. They stay until somebody destroys them.
    std::vector<Ref<Mesh>>* meshes = nullptr;
};

struct SceneWriting {
    bool includeRoot = true; ///< otherwise the document begins with what is directly below it
    bool format = false;     ///< in lines, for people
    bool remapPropertyNames = true;
    /// The path of an asset, or of a component's template; empty for what has none, which no document can refer to.
    std::function<std::string(const Object& asset)> findPath = Assets::FindPath;
};

class SceneSerialization
{
public:
    /// Calls the methods OnWillSaveScene, then OnFinaliseSaveScene, of all components that have them, and writes what there is then. Ids
    /// count from 1.
    static std::string Serialize(SceneObject& root, const SceneWriting& how = {});

    /// Makes the objects outside every scene, and returns those without a parent, in their order. A value that can't be read costs its own
    /// field and a line in the log, a component of an unknown type itself. Throws JsonError, and makes nothing, if the text is no JSON.
    static std::vector<SceneObject*> Deserialize(std::string_view json, const SceneReading& how = {});
    /// Makes them below the parent. Returns the first object, which is inactive, or null if there is none. Of a document with "root", that
    /// is the parent's own object, which gets the components and values of the first one.
    static SceneObject* Deserialize(std::string_view json, Transform& parent, const SceneReading& how = {});

    /// The paths of all assets that the document refers to, each once: for who has to fetch them first.
    static std::vector<std::string> FindAssets(std::string_view json);
};

/// Components of these classes, and of those derived from them, are in no document. A static variable, beside the class.
struct ExcludeComponent {
    explicit ExcludeComponent(const reflect::Type& type);

    const reflect::Type& type;
    const ExcludeComponent* const next;
};
