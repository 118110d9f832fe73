#include "data/ProjectKeys.h"

#include "data/Settings.h"
#include "engine/Files.h"
#include "engine/World.h"

TEST(ProjectKeysTest, TheSampleSettingsHaveAll)
{
    World::Reset();
    EXPECT_THROW(ProjectKeys::ServerAuthentication(), std::runtime_error) << "a key that was built in";

    Settings::Load(Files::Read("sample/settings.json").value());
    EXPECT_EQ(ProjectKeys::ServerAuthentication().size(), 16);
    for (const CipherKey& key : {ProjectKeys::DataFiles(), ProjectKeys::ServerMessages()})
        EXPECT_EQ(DecryptAes(EncryptAes("card", key), key), "card");
    EXPECT_NE(ProjectKeys::DataFiles().key, ProjectKeys::ServerMessages().key);
}

TEST(ProjectKeysTest, WrongSettingsThrowWithoutTheirValue)
{
    World::Reset();
    EXPECT_THROW(Settings::Load(R"({"dataFileKey": 5})"), std::exception);
    for (const std::string value : {"0a0b", "a key of thirty-two characters.."}) {
        Settings::Load(fmt::format(R"({{"serverAuthenticationKey": "{}"}})", value));
        try {
            ProjectKeys::ServerAuthentication();
            ADD_FAILURE() << value;
        } catch (const std::runtime_error& error) {
            EXPECT_EQ(std::string(error.what()).find(value), std::string::npos) << error.what();
        }
    }
}
