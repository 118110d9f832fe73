/*
 * Loads the settings from the package once and keeps them for later calls, creating an empty asset
 * if the load gives none.
 */
#include "ui/text/ZubLanguageSettings.h"

#include "engine/Assets.h"
#include "engine/GlobalState.h"
#include "engine/World.h"

ZubLanguageSettings& ZubLanguageSettings::Instance()
{
    static Global<Ref<ZubLanguageSettings>> instance;
    if (!*instance)
        instance = Assets::Load<ZubLanguageSettings>("texts/ZubLanguageSettings.json");
    if (!*instance)
        instance = &World::CreateAsset<ZubLanguageSettings>();
    return **instance;
}

#include "ui/text/ZubLanguageSettings.described.h"
