// Assets.h: objects that are stored in files of the package.
#pragma once

#include <filesystem>
#include <optional>
#include <span>

#include "engine/Hook.h"

class JsonValue;
class SceneObject;
struct JsonReading;

/// Scene objects have a form in files that a higher layer reads. A static variable there, of this type, makes it known.
class SceneObjectForm
{
public:
    using WhenMade = std::function<void(std::span<SceneObject* const> roots)>;
    /// Makes the objects of a text, outside every scene. Those without a parent are handed over before they have values, so that what these
    /// refer to may refer back. False if the text holds no scene objects. Throws if it can't be read.
    using Read = bool (*)(std::string_view text, const std::string& file, const WhenMade& whenMade);

    explicit SceneObjectForm(Read read);
};

/// Textures (.png, .jpg), sounds (.wav) and what is JSON: object templates, or any other object by its class and fields.
class Assets
{
public:
    /// The object in that file, which all who ask share. Null, with an error in the log, if the file is missing, damaged or something
    /// else than a T. A file that is missing or damaged is looked for only once.
    template<class T>
    static T* Load(const std::string& path)
    {
        Object* asset = LoadAny(path);
        T* found = CastTo<T>(asset);
        if (asset && !found)
            LogOtherClass(path, *asset);
        return found;
    }
    static Object* LoadAny(const std::string& path);
    /// The path from which it was loaded. Empty for objects that have no file.
    static std::string FindPath(const Object& asset);
    /// Outside every scene. Throws if the file is missing or damaged.
    static std::vector<SceneObject*> LoadScene(const std::string& path);

    /// A file that is not in the package folder, and the name of what it is part of.
    struct SourceFile {
        std::string content;
        std::string source;
    };
    /// Asked for the file of each path before the package folder is looked into.
    static inline Hook<std::optional<SourceFile>(const std::string& path)> findFile{
        [](const std::string&) { return std::optional<SourceFile>(); }};
    /// The file of a path, from either. Nothing if there is none.
    static std::optional<std::string> ReadFile(const std::string& path);
    /// Destroys all objects that came from that source. Who loads one of them later gets a new one.
    static void DestroyAll(const std::string& source);
    /// Who loads an object of that source later gets a new one. The old ones stay with those who have them, until DestroyAll.
    static void LoadAnew(const std::string& source);
    /// Files that were missing or damaged are looked for again, as there is a new source.
    static void ForgetMissing();

    /// Where a package has the file of a path. What the build made of one, which lies under its path in the folder "built", counts in its
    /// place.
    static std::filesystem::path FindInPackage(const std::filesystem::path& package, const std::string& path);

    /// Fills the fields that hand-written JSON names. What is wrong with one is logged, and costs no other.
    static void ReadFields(Object& object, const JsonValue& json, const JsonReading& how);
    /// For JsonReading: the text is the path of an asset. A reference to a component takes that of a template.
    static void ReadReference(const JsonValue& json, const reflect::Type& type, void* reference);
    /// Lets a reference lead to that object. Throws std::runtime_error if it can't.
    static void SetReference(const reflect::Type& type, void* reference, Object* object);

private:
    static void LogOtherClass(const std::string& path, const Object& asset);
};
