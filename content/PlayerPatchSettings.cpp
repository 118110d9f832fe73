/*
 * Loads the settings that come with the build and looks up the compression variant of a local pack
 * in them. LoadPatchSettings has to run first for the lookup to see the file's values.
 */
#include "content/PlayerPatchSettings.h"

#include "content/AssetManager.h"
#include "data/ZubJson.h"
#include "engine/Files.h"

void PlayerPatchSettingsManager::LoadPatchSettings()
{
    // Defaults go in first, so they remain if reading or parsing throws.
    playerPatchSettings = PlayerPatchSettings();
    try {
        const std::string text = Files::Read(Files::packageFolder / PlayerPatchSettings::fileName).value_or("");
        playerPatchSettings = ZubJson::ToObject<PlayerPatchSettings>(text, ZubJson::JsonLib::VantorJson);
    } catch (const std::exception&) {
        Log::Exception(PlayerPatchSettings::fileName);
    }
}

// All entries are checked before the lookup, so a bad or repeated one throws whichever local pack
// is asked for. With "a:x", pack "a" gets the variant of "x"; a local pack without an entry gets
// compressionVariantNone.
std::int32_t PlayerPatchSettingsManager::LocalPackCompressionVariant(const std::string& pack)
{
    const auto isPack = [&](const std::string& id) { return id == pack; };
    if (std::ranges::none_of(playerPatchSettings->localPackages, isPack))
        return -1;
    std::map<std::string, std::int32_t> variants;
    for (const std::string& entry : playerPatchSettings->localCompressionVariants) {
        const std::size_t colon = entry.find(':');
        if (colon == std::string::npos ||
            !variants.emplace(entry.substr(0, colon), AssetManager::CompressionVariantFromVariantID(entry.substr(colon + 1))).second)
            throw std::invalid_argument(fmt::format("\"{}\" is no variant of a local pack, or its second.", entry));
    }
    const auto variant = variants.find(pack);
    return variant == variants.end() ? AssetManager::compressionVariantNone : variant->second;
}

#include "content/PlayerPatchSettings.described.h"
