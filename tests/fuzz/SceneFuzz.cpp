#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/StoredObject.h"
#include "engine/World.h"
#include "sceneio/SceneSerialization.h"
#include "tests/fuzz/Fuzz.h"

/// A list of objects, as scenes are stored. A template is one of them.
FUZZ(Scene)
{
    Files::packageFolder = "sample"; // It may refer to what lies there.
    const LogCapture log;
    try {
        const auto stored = FromJson<std::vector<StoredObject>>(input, {.file = "scene", .handWritten = true});
        ObjectBuilder builder("scene");
        std::vector<SceneObject*> objects;
        for (const StoredObject& each : stored)
            objects.push_back(&builder.Make(each));
        builder.ReadFields();
        for (const SceneObject* object : objects)
            World::CopyTemplate(*object);
    } catch (const JsonError&) {
    }
    World::Reset();
}

/// What was read is written so that it reads back as the same.
FUZZ(SceneDocument)
{
    Files::packageFolder = "sample";
    const LogCapture log;
    try {
        for (SceneObject* root : SceneSerialization::Deserialize(input)) {
            const std::string text = SceneSerialization::Serialize(World::CopyTemplate(*root));
            const auto copies = SceneSerialization::Deserialize(text);
            if (copies.size() != 1 || copies[0]->GetName() != root->GetName())
                std::abort();
        }
        SceneSerialization::FindAssets(input);
    } catch (const JsonError&) {
    }
    World::Reset();
}
