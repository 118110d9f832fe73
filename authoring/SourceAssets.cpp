/*
 * Turns the files that scene sources name into objects and keeps them by path. Load puts the path
 * on a stack of files in work while Read makes the object. An ObjectBuilder gets this same
 * SourceAssets, so loading one template can lead to loading others inside it. Images and sounds
 * become bare objects, without their contents being taken over.
 */
#include "authoring/SourceAssets.h"

#include "authoring/SceneSource.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Texture.h"
#include "engine/sound/AudioClip.h"

Object* SourceAssets::Load(const std::string& path)
{
    // A file that failed has a null entry, so it is neither read nor reported a second time.
    if (const Ref<Object>* known = assets.TryGet(path))
        return *known;
    if (!std::filesystem::is_regular_file(folder / path))
        throw std::runtime_error(fmt::format("there is no file {}", path));
    loading.push_back(path);
    try {
        Read(path);
    } catch (...) {
        Log::Exception(path);
    }
    // Reached after a failure too, or IsLoading would go on naming this path. Loads nested in this
    // one have taken theirs off by now.
    loading.pop_back();
    return assets[path];
}

const SceneObject* SourceAssets::LoadTemplate(const std::string& path)
{
    Object* asset = Load(path);
    const auto* found = CastTo<SceneObject>(asset);
    if (asset && !found)
        Log::Error(fmt::format("{}: This is no object template.", path));
    return found;
}

void SourceAssets::Read(const std::string& path)
{
    const std::string text = Files::Read(folder / path).value();
    if (path.ends_with(".png") || path.ends_with(".jpg")) {
        assets[path] = &World::CreateAsset<Texture2D>(1, 1, Texture::Format::Color);
    } else if (path.ends_with(".wav")) {
        assets[path] = &World::CreateAsset<AudioClip>();
    } else if (const JsonValue className = JsonValue::Parse(text, path)["class"]; !className.IsNull()) {
        const reflect::Type* type = reflect::Type::Find(className.As<std::string>());
        if (!type || !type->IsA(*reflect::TypeOf<Object>()))
            throw std::runtime_error(fmt::format("There is no class {}.", className.As<std::string>()));
        assets[path] = &ObjectTable::Make(*type);
    } else {
        auto stored = FromJson<StoredObject>(text, {.file = path, .handWritten = true});
        if (stored.name.empty())
            stored.name = std::filesystem::path(path).stem();
        ObjectBuilder builder(path, *this);
        // The object is entered before its fields are read, so a reference back to this file finds
        // it here.
        assets[path] = &builder.Make(stored);
        builder.ReadFields();
    }
}

bool SourceAssets::IsLoading(const std::string& path) const
{
    return std::ranges::find(loading, path) != loading.end();
}

std::string SourceAssets::FindPath(const Object& asset) const
{
    for (const auto& [path, object] : assets)
        if (object == &asset)
            return path;
    return "";
}
