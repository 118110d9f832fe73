/*
 * Reads the settings once, when they are first asked for, and keeps them for all later calls.
 */
#include "data/ZubPluginSettings.h"

#include "engine/Files.h"
#include "engine/GlobalState.h"
#include "engine/Json.h"
#include "engine/Log.h"

namespace
{

Global<std::optional<ZubPluginSettings>> loaded;

ZubPluginSettings Load()
{
    try {
        const std::filesystem::path file = Files::packageFolder / "ZubPluginSettings.json";
        if (std::filesystem::exists(file))
            return FromJsonFile<ZubPluginSettings>(file);
    } catch (const std::exception&) {
        // A file that can't be read is logged, and the defaults are kept in its place, so it isn't
        // tried again.
        Log::Exception("ZubPluginSettings");
    }
    return {};
}

} // namespace

const ZubPluginSettings& ZubPluginSettings::Instance()
{
    if (!*loaded)
        *loaded = Load();
    return **loaded;
}

#include "data/ZubPluginSettings.described.h"
