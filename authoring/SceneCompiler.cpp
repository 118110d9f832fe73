#include "authoring/SceneCompiler.h"

#include "authoring/SceneSource.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "sceneio/Hierarchy.h"
#include "sceneio/SceneSerialization.h"

std::string SceneCompiler::Compile(const std::string& path)
{
    SceneWriting how{.findPath = [this](const Object& asset) { return assets.FindPath(asset); }};
    try {
        const std::optional<std::string> text = Files::Read(folder / path);
        if (text && text->starts_with('[')) {
            how.includeRoot = false;
            return SceneSerialization::Serialize(MakeScene(path, *text), how);
        }
        // Others copy the template as it was written, without what is done to save it.
        const SceneObject* original = assets.LoadTemplate(path);
        return original ? SceneSerialization::Serialize(World::CopyTemplate(*original), how) : "";
    } catch (...) {
        Log::Exception(path);
        return "";
    }
}

SceneObject& SceneCompiler::MakeScene(const std::string& path, const std::string& text)
{
    const auto stored = FromJson<std::vector<StoredObject>>(text, {.file = path, .handWritten = true});
    SceneObject& scene = SceneObject::CreateTemplate(path);
    ObjectBuilder builder(path, assets);
    for (const StoredObject& each : stored)
        builder.Make(each).GetTransform().SetParent(&scene.GetTransform(), false);
    builder.ReadFields();
    Hierarchy::InvokeMethod(scene, "OnPostProcessScene");
    return scene;
}
