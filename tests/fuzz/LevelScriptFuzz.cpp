/*
 * Sends messages through links between objects, and runs waypoint scripts in a brain, while the
 * world's frames let their effects happen. Both targets reset the world at their start, so each
 * begins without what the last input left.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "levelscript/messages/LevelObjects.h"
#include "levelscript/messages/Messager.h"
#include "levelscript/nodescripts/AIAction_NodeScript.h"
#include "tests/fuzz/Fuzz.h"

/// Each line is a link between two of three objects, which its first two letters choose. Then all get messages for some seconds.
FUZZ(LevelScript)
{
    World::Reset();
    const LogCapture log;
    Ref<SceneObject> objects[3];
    for (Ref<SceneObject>& object : objects)
        object = &SceneObject::Create("Marker");
    // The letter's code is reduced to an index: 'A' is 65 and gives 2, 'B' gives 0 and 'C' gives
    // 1.
    const auto choose = [&](char letter) -> SceneObject* { return objects[static_cast<unsigned char>(letter) % std::size(objects)]; };

    // The limit bounds the number of links, and so the work that one message can cause.
    input = input.substr(0, 1000);
    while (!input.empty()) {
        const std::string_view line = input.substr(0, input.find('\n'));
        // The newline goes with its line, but the last line may have none.
        input.remove_prefix(std::min(line.size() + 1, input.size()));
        // "ABx" links objects[2] to objects[0] with the text "x". Shorter lines are skipped.
        if (SceneObject* source = line.size() > 2 ? choose(line[0]) : nullptr)
            Messager::Get(*source).SetTriggerMessage(line.substr(2), choose(line[1]));
    }
    for (const char* message : {"A", "B", "A", ""}) {
        // A message may have destroyed an object, so each is tested before it is used.
        for (const Ref<SceneObject>& object : objects)
            if (object)
                Messager::Get(*object).MessageSend(message);
        for (int frame = 0; frame < 5; ++frame)
            World::Frame(0.3f);
    }
    LevelObjects::PutBack();
}

/// As the script of a waypoint.
FUZZ(NodeScript)
{
    World::Reset();
    const LogCapture log;
    AIBrain* brain = AIBrainManager::Instance()->CreateBrain(nullptr, SceneObject::Create("figure"), "PRESET: nodescript sethealth");
    auto& script = *brain->FindAction<AIAction_NodeScript>();
    script.ProcessWayPointScript(input);
    // The callback comes after each frame, so the script can go on between them.
    for (int frame = 0; frame < 10; ++frame) {
        World::Frame(0.3f);
        script.ProcessCallbackMessage("");
    }
}
