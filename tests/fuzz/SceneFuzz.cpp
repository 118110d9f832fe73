/*
 * Reads scene objects, writes a copy of each root and reads that again. One text must give exactly
 * one root with the same name, or the target aborts. The same input is also searched for assets.
 */
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "sceneio/SceneSerialization.h"
#include "tests/fuzz/Fuzz.h"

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
