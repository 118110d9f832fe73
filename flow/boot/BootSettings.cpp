/*
 * Copies the developer switches of the scene into static flags of the content, script and layout
 * services.
 */
#include "flow/boot/BootSettings.h"

#include "content/ContentApplySession.h"
#include "sceneio/layouts/XSceneDeserializer.h"
#include "scripting/miniscript/MiniScriptManager.h"

void BootSettings::OnCoreInit()
{
    const BootSettings* settings = Instance();
    // Without an instance the services keep their own defaults, and patchContent isn't touched
    // either.
    if (!settings)
        return;
    // Not a switch of the scene: it is turned on whenever there are settings.
    ContentApplySession::patchContent = true;
    MiniScriptManager::useLocalMiniScripts = settings->useLocalMiniScripts;
    MiniScriptManager::useLocalCompiledMiniScripts = settings->useLocalCompiledMiniScripts;
    XSceneDeserializer::useLocalUIDeserialize = settings->useLocalUIDeserialize;
}

#include "flow/boot/BootSettings.described.h"
