/*
 * Takes the keys from a settings file, which has to be loaded before the first use. Loading does
 * not check the keys; asking for one does, and throws if it is missing or malformed.
 */
#include "data/ProjectKeys.h"

#include "data/Settings.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

TEST(ProjectKeysTest, TheSampleSettingsHaveAll)
{
    World::Reset();
    EXPECT_THROW(ProjectKeys::ServerAuthentication(), std::runtime_error) << "a key that was built in";

    Settings::Load("sample/settings.json");
    EXPECT_EQ(ProjectKeys::ServerAuthentication().size(), 16);
    // Both keys have to be usable by the cipher, not merely present.
    for (const CipherKey& key : {ProjectKeys::DataFiles(), ProjectKeys::ServerMessages()})
        EXPECT_EQ(DecryptAes(EncryptAes("card", key), key), "card");
    EXPECT_NE(ProjectKeys::DataFiles().key, ProjectKeys::ServerMessages().key);
}

TEST(ProjectKeysTest, WrongSettingsThrowWithoutTheirValue)
{
    World::Reset();
    const TemporaryFolder folder;
    EXPECT_THROW(Settings::Load(folder.path / "missing.json"), JsonError);
    // The first is hexadecimal but gives 2 bytes instead of 16. The second has the right 32
    // characters, but they are not hexadecimal digits.
    for (const std::string value : {"0a0b", "a key of thirty-two characters.."}) {
        Files::Replace(folder.path / "settings.json", fmt::format(R"({{"serverAuthenticationKey": "{}"}})", value));
        Settings::Load(folder.path / "settings.json");
        try {
            ProjectKeys::ServerAuthentication();
            ADD_FAILURE() << value;
        } catch (const std::runtime_error& error) {
            // Error messages may end up in logs, where a key must not appear.
            EXPECT_EQ(std::string(error.what()).find(value), std::string::npos) << error.what();
        }
    }
}
