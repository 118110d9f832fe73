/*
 * Loads assets by path and keeps each under its path for later requests. A path is offered to the
 * findFile hook before the package folder, and its extension chooses how the content is read; text
 * goes to the registered reader of scene objects first and is otherwise taken as a single object
 * with a class and fields. Loading can nest, since a field may refer to another file. Objects of a
 * source that is loaded anew move from the cache to a second list, where DestroyAll finds them.
 */
#include "engine/Assets.h"

#include "engine/Files.h"
#include "engine/GlobalState.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/NearNames.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "engine/sound/AudioClip.h"

namespace
{

struct KnownAsset {
    Ref<Object> object;
    std::string source; ///< empty for the package folder
};

Global<std::unordered_map<std::string, KnownAsset>> assets;
Global<std::vector<KnownAsset>> replaced;        ///< by others of the same path, or to be
Global<std::unordered_set<std::string>> missing; ///< looked for once, and told once

// Set by the constructor of a static variable elsewhere. Constant initialization puts the null
// here before any such constructor runs, so it can't overwrite what one has registered.
constinit SceneObjectForm::Read readSceneObjects = nullptr;

// Compares whole parts of the path: "a/../b" is refused even though it would end up inside, while
// "a..b" is an ordinary name.
bool CanLeaveItsFolder(const std::filesystem::path& path)
{
    return path.has_root_path() || std::ranges::any_of(path, [](const std::filesystem::path& part) { return part == ".."; });
}

std::optional<Assets::SourceFile> FindFile(const std::string& path)
{
    if (CanLeaveItsFolder(path)) // Paths come from the server, too.
        return std::nullopt;
    if (std::optional<Assets::SourceFile> file = Assets::findFile(path))
        return file;
    std::optional<std::string> content = Files::Read(Assets::FindInPackage(Files::packageFolder, path));
    return content ? std::optional(Assets::SourceFile{*std::move(content), ""}) : std::nullopt;
}

void ReadJsonAsset(const std::string& path, const std::string& name, const std::string& text)
{
    // Called while the text is still being read. Entering the template at this point lets a file
    // that refers back to this path find it instead of loading it again.
    const auto takeTemplate = [&](std::span<SceneObject* const> roots) {
        if (roots.size() != 1) {
            // The objects exist already and nobody else would take them, so they go before the
            // error is thrown.
            std::ranges::for_each(roots, World::DestroyImmediate);
            throw std::runtime_error("One object with all below it is expected.");
        }
        (*assets)[path].object = roots.front();
    };
    if (readSceneObjects && readSceneObjects(text, path, takeTemplate))
        return;
    JsonValue json = JsonValue::Parse(text, path);
    const JsonValue className = json["class"];
    const reflect::Type* type = reflect::Type::Find(className.As<std::string>());
    if (!type || !type->IsA(*reflect::TypeOf<Object>()) || type->IsA(*reflect::TypeOf<Component>()))
        throw std::runtime_error(fmt::format("There is no class {} of assets.", className.As<std::string>()));
    // Entered under its path before its fields are read, for the same reason as a template: two
    // files that refer to each other would otherwise load each other without end.
    Object& asset = ObjectTable::Make(*type);
    asset.SetName(name);
    (*assets)[path].object = &asset;
    // ReadFields would take this member for a field and log that there is none of that name.
    json.TryGet<JsonValue::Members>()->erase("class");
    Assets::ReadFields(asset, json, {.file = path, .handWritten = true, .readReference = Assets::ReadReference});
}

void ReadAsset(const std::string& path)
{
    const std::optional<Assets::SourceFile> file = FindFile(path);
    // Thrown before the cache is touched. A file that is found but can't be decoded, however,
    // leaves an entry with a source and no object.
    if (!file)
        throw std::runtime_error("There is no such file.");
    (*assets)[path].source = file->source;
    // The name is the file's without folder and extension: "textures/door.png" becomes "door".
    const std::string name = std::filesystem::path(path).stem();
    if (path.ends_with(".png") || path.ends_with(".jpg")) {
        auto& texture = World::CreateAsset<Texture2D>(Image::Decode(file->content), true);
        texture.SetName(name);
        (*assets)[path].object = &texture;
    } else if (path.ends_with(".wav")) {
        (*assets)[path].object = &AudioClip::Read(name, file->content);
    } else {
        ReadJsonAsset(path, name, file->content);
    }
}

} // namespace

SceneObjectForm::SceneObjectForm(Read read)
{
    readSceneObjects = read;
}

Object* Assets::LoadAny(const std::string& path)
{
    // An entry alone is not enough, as a failed load leaves one without an object.
    if (const auto known = assets->find(path); known != assets->end() && known->second.object)
        return known->second.object;
    if (missing->contains(path))
        return nullptr;
    try {
        ReadAsset(path);
    } catch (...) {
        Log::Exception(path);
        // Later requests neither read the file nor log the problem again until ForgetMissing is
        // called.
        missing->insert(path);
    }
    return (*assets)[path].object;
}

// Nothing is entered under the path, so each call makes new objects, which belong to the caller.
std::vector<SceneObject*> Assets::LoadScene(const std::string& path)
{
    const std::optional<SourceFile> file = FindFile(path);
    if (!file)
        throw std::runtime_error(fmt::format("There is no file {}.", path));
    std::vector<SceneObject*> objects;
    const auto take = [&](std::span<SceneObject* const> roots) { objects.assign(roots.begin(), roots.end()); };
    if (!readSceneObjects || !readSceneObjects(file->content, path, take))
        throw std::runtime_error(fmt::format("{} holds no scene objects.", path));
    return objects;
}

std::string Assets::FindPath(const Object& asset)
{
    // Searches the whole cache for this very object. One that LoadAnew has set aside is no longer
    // in it and has no path.
    const auto found = std::ranges::find_if(*assets, [&](const auto& known) { return known.second.object == &asset; });
    return found == assets->end() ? "" : found->first;
}

std::optional<std::string> Assets::ReadFile(const std::string& path)
{
    std::optional<SourceFile> file = FindFile(path);
    return file ? std::optional(std::move(file->content)) : std::nullopt;
}

void Assets::DestroyAll(const std::string& source)
{
    // Moves the current objects to those replaced earlier, so that one pass over a single list
    // gets both.
    LoadAnew(source);
    // Puts the entries to keep in front, in their order: with sources a, b, a, b and b to be
    // destroyed, the list becomes a, a, b, b and rest points to the first b.
    const auto rest = std::stable_partition(replaced->begin(), replaced->end(), [&](const auto& known) { return known.source != source; });
    // Copied out and erased before anything is destroyed, so that the loop below doesn't depend on
    // the shared list if a destruction leads back here.
    const std::vector<KnownAsset> destroyed(rest, replaced->end());
    replaced->erase(rest, replaced->end());
    for (const KnownAsset& known : destroyed)
        if (known.object)
            World::DestroyImmediate(known.object);
}

void Assets::LoadAnew(const std::string& source)
{
    // Entries are set aside rather than dropped, because DestroyAll could not find their objects
    // otherwise.
    std::erase_if(*assets, [&](const auto& known) {
        if (known.second.source != source)
            return false;
        replaced->push_back(known.second);
        return true;
    });
}

void Assets::ForgetMissing()
{
    missing->clear();
}

std::filesystem::path Assets::FindInPackage(const std::filesystem::path& package, const std::string& path)
{
    std::filesystem::path built = package / "built" / path;
    return std::filesystem::exists(built) ? built : package / path;
}

void Assets::ReadFields(Object& object, const JsonValue& json, const JsonReading& how)
{
    const reflect::Type& type = object.GetType();
    const auto logError = [&](std::string_view field, std::string_view problem) {
        Log::Error(fmt::format("{}: {}: {}{}{}: {}", how.file, object.GetName(), type.name, field.empty() ? "" : ".", field, problem));
    };
    const auto* members = json.TryGet<JsonValue::Members>();
    if (!members)
        return logError("", "an object is expected");
    // A class with this hook reads the whole object itself: neither the loop over the fields nor
    // afterDeserialize follows.
    if (type.hooks.fromJson) {
        try {
            type.hooks.fromJson(&object, json);
        } catch (const std::exception& problem) {
            logError("", problem.what());
        }
        return;
    }
    for (const auto& [name, value] : *members) {
        const reflect::Field* field = type.FindField(name);
        if (!field || !field->serialized) {
            logError(name, "there is no such field" + ListNearFields(name, type));
            continue;
        }
        try {
            value.Read(*field->type, field->In(&object), how);
        } catch (const std::exception& problem) {
            logError(name, problem.what());
        }
    }
    // Runs once all members have been tried, even if some of them failed and kept their former
    // values or part of the new ones.
    if (type.hooks.afterDeserialize)
        type.hooks.afterDeserialize(&object);
}

void Assets::ReadReference(const JsonValue& json, const reflect::Type& type, void* reference)
{
    const auto* path = json.TryGet<std::string>();
    if (!path)
        throw std::runtime_error("the name of an object or the path of a file is expected");
    // The extension tells a path from a name: "door.png" is loaded, while "door" counts as the
    // name of an object, which can't be looked up here.
    if (!std::filesystem::path(*path).has_extension())
        throw std::runtime_error(fmt::format("there is no object {}", *path));
    // A failed load leaves the reference as it was.
    if (Object* asset = LoadAny(*path)) // Otherwise the log says already what is wrong.
        SetReference(type, reference, asset);
}

void Assets::SetReference(const reflect::Type& type, void* reference, Object* object)
{
    if (!reflect::SetReference(type, reference, object))
        throw std::runtime_error(fmt::format("{} is nothing that this field can refer to", object->GetName()));
}

void Assets::LogOtherClass(const std::string& path, const Object& asset)
{
    Log::Error(fmt::format("{}: This {} was taken for something else.", path, asset.GetType().name));
}
