/*
 * Turns source files into the documents that the game reads, in two passes over the same paths.
 * The first builds scenes and templates in memory, and the second writes from a copy of each, so
 * that what is done for saving doesn't reach the originals. Exceptions are caught per path, so one
 * bad source doesn't stop the others.
 */
#include "authoring/SceneCompiler.h"

#include "authoring/LinkRecorder.h"
#include "authoring/SceneSource.h"
#include "authoring/TextGraph.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "sceneio/Hierarchy.h"
#include "sceneio/SceneSerialization.h"

std::map<std::string, std::string> SceneCompiler::Compile(const std::vector<std::string>& paths)
{
    // Only when all are read, it's known to which templates there are links.
    for (const std::string& path : paths)
        Make(path);
    std::map<std::string, std::string> documents;
    for (const std::string& path : paths) {
        try {
            // If this throws, the path gets no entry at all, while a source without an object gets
            // an empty document.
            documents[path] = Write(path);
        } catch (...) {
            Log::Exception(path);
        }
    }
    return documents;
}

void SceneCompiler::Make(const std::string& path)
{
    try {
        const std::optional<std::string> text = Files::Read(folder / path);
        if (text && text->starts_with('['))
            scenes[path] = &MakeScene(path, *text);
        else
            assets.LoadTemplate(path);
    } catch (...) {
        Log::Exception(path);
    }
}

std::string SceneCompiler::Write(const std::string& path)
{
    const Ref<SceneObject>* scene = scenes.TryGet(path);
    const SceneObject* original = scene ? *scene : assets.LoadTemplate(path);
    if (!original)
        return "";
    // Others copy the template as it was written, without what is done to save it.
    SceneObject& object = World::CopyTemplate(*original);
    // Comes first, so that the steps below work on the document without the copies.
    LinkRecorder(path).Record(object);
    TextGraph::StoreAll(object, folder);
    if (scene)
        Hierarchy::InvokeMethod(object, "OnPostProcessScene");
    // The top object of a scene is just a holder from MakeScene, so it's left out.
    return SceneSerialization::Serialize(
        object, {.includeRoot = !scene, .findPath = [this](const Object& asset) { return assets.FindPath(asset); }});
}

SceneObject& SceneCompiler::MakeScene(const std::string& path, const std::string& text)
{
    // The builder keeps pointers into this list, so it has to live until ReadFields is done.
    const auto stored = FromJson<std::vector<StoredObject>>(text, {.file = path, .handWritten = true});
    SceneObject& scene = SceneObject::CreateTemplate(path);
    ObjectBuilder builder(path, assets);
    for (const StoredObject& each : stored) {
        builder.Make(each).GetTransform().SetParent(&scene.GetTransform(), false);
        if (each.components.contains("LevelController"))
            for (const StoredObject& child : each.children)
                if (!child.active.value_or(true))
                    Log::Error(
                        fmt::format("{}: {}: a level shows whatever is directly below its top. What is to begin inactive belongs below "
                                    "another object",
                                    path, child.name));
    }
    // By now the objects exist and hang below the scene, so a field can name one that comes later
    // in the file.
    builder.ReadFields();
    return scene;
}
