/*
 * Loads the settings from a good and a broken file and expects defaults wherever the file gives
 * nothing.
 */
#include "data/ZubPluginSettings.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

TEST(ZubPluginSettingsTest, ComeFromTheirFileIfItCanBeRead)
{
    const TemporaryPackageFolder package;
    const LogCapture log;
    const struct {
        const char *file, *key, *identifier;
    } cases[] = {{R"({"amplitudeAPIKeyProd": "k1"})", "k1", "com.dwo.*"}, {"[1", "", "com.dwo.*"}};
    for (const auto& [file, key, identifier] : cases) {
        // Without a reset the second case would get the instance that was loaded for the first.
        World::Reset();
        Files::Replace(package.path / "ZubPluginSettings.json", file);
        EXPECT_EQ(ZubPluginSettings::Instance().amplitudeAPIKeyProd, key);
        EXPECT_EQ(ZubPluginSettings::Instance().steamBundleIdentifier, identifier);
    }
    // Only the broken file is an error; a missing key silently keeps its default.
    EXPECT_EQ(log.Count(LogLevel::Error), 1U);
}
