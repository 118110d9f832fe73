/*
 * Stores typed values under keys and reads them back from disk, then damages the stored files on
 * purpose. A read survives damage to either the main file or its backup, and throws only once both
 * are unusable.
 */
#include "data/ZubKeyChain.h"

#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

TEST(ZubKeyChainTest, KeepsSecretsFromOtherUsers)
{
    World::Reset();
    const TemporaryPersistentFolder folder;
    EXPECT_EQ(ZubKeyChain::ReadString("name", "none"), "none");
    ZubKeyChain::WriteString("name", "a \"secret\"");
    ZubKeyChain::WriteFloat("share", 0.1f);
    ZubKeyChain::WriteBool("open", true);
    EXPECT_EQ(ZubKeyChain::ReadString("name", ""), "a \"secret\"");
    EXPECT_EQ(ZubKeyChain::ReadFloat("share", 0), 0.1f);
    EXPECT_TRUE(ZubKeyChain::ReadBool("open", false));
    // A key that holds another type is treated like a missing one, so the default 3 comes back.
    EXPECT_EQ(ZubKeyChain::ReadInt("name", 3), 3);
    EXPECT_EQ(std::filesystem::status(folder.path / "KeyChain").permissions(), std::filesystem::perms::owner_all);
    ZubKeyChain::DeleteKey("name");
    EXPECT_FALSE(ZubKeyChain::ContainsKey("name"));
    EXPECT_TRUE(ZubKeyChain::ContainsKey("open"));

    const std::filesystem::path file = folder.path / "KeyChain/Entries.json", backup = folder.path / "KeyChain/Entries.json.bak";
    std::string damaged = Files::Read(file).value();
    // The text is still valid JSON after this change of one letter, so parsing alone wouldn't
    // notice the damage.
    damaged[damaged.find("open")] = 'O';
    for (const std::filesystem::path& path : {file, backup}) {
        Files::Replace(path, damaged);
        // The second round spoils the backup as well, so the first read must have put the main
        // file right.
        EXPECT_TRUE(ZubKeyChain::ReadBool("open", false)) << path;
    }
    Files::Replace(file, damaged);
    Files::Replace(backup, "{");
    EXPECT_THROW(ZubKeyChain::ReadBool("open", false), std::runtime_error) << "Damage isn't taken for an empty key chain.";
    // Writing is possible even when neither file can be read, which ends the failing state.
    ZubKeyChain::WriteInt("count", 7);
    EXPECT_EQ(ZubKeyChain::ReadInt("count", 0), 7);
}

} // namespace
