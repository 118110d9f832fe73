/*
 * Stores files by address below StorageRoot in a temporary persistent folder. Names become paths
 * that stay inside the folder they are meant for. A cache file begins with 32 characters of its
 * hash, which reading compares before it returns the rest; plain files have no such prefix. Create
 * removes outdated cache folders, and DeleteCacheDir the current one.
 */
#include "data/LocalStorageManager.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Image.h"
#include "engine/graphics/Texture.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class LocalStorageManagerTest : public testing::Test
{
protected:
    LocalStorageManagerTest()
    {
        World::Reset();
        // A static member, set here for each test; it names the folder that WriteCacheFile and
        // ReadCacheFile use.
        LocalStorageManager::cacheFolder = "cache_12";
    }

    const TemporaryPersistentFolder folder;
    // 32 characters, exactly the length of the prefix in a cache file.
    const std::string hash = "0123456789abcdef0123456789abcdef";
    const std::string address = "https://pictures.com/img/a.png";
};

} // namespace

TEST_F(LocalStorageManagerTest, NoNameLeadsOutOfItsFolder)
{
    // Parts with .com vanish wherever they stand, while the .org host stays as a folder. Parts of
    // dots are dropped and not resolved, which is why x remains in the last case.
    const std::pair<std::string, std::string> cases[] = {
        {"https://host.com/x/y.png", "x/y.png"}, {"https://host.org/data.com/x.png", "host.org/x.png"}, {"img\\a.png", "img/a.png"},
        {"/etc/passwd", "etc/passwd"},           {"https://host.com/../../../a.png", "a.png"},          {"x/..\\.././/a.png", "x/a.png"},
    };
    for (const auto& [name, path] : cases)
        EXPECT_EQ(LocalStorageManager::FullPath(name, "cache"), folder.path / "StorageRoot/cache" / path) << name;
}

TEST_F(LocalStorageManagerTest, CachedContentIsReadUnderItsHash)
{
    using Result = std::pair<std::optional<std::string>, std::string>;
    ASSERT_TRUE(LocalStorageManager::Instance()->WriteCacheFile(address, hash, "a longer picture"));
    // Replaces the longer content of the same address, of which no tail may remain. Of the longer
    // hash just the first 32 characters are stored, and reading compares no more than those.
    ASSERT_TRUE(LocalStorageManager::Instance()->WriteCacheFile(address, hash + "more", "a picture"));
    EXPECT_EQ(Files::Read(folder.path / "StorageRoot/cache_12/img/a.png"), hash + "a picture");
    EXPECT_EQ(LocalStorageManager::Instance()->ReadCacheFile(address, hash), Result("a picture", "ok"));
    EXPECT_EQ(LocalStorageManager::Instance()->ReadCacheFile(address, hash + "more"), Result("a picture", "ok"));
    // The message names the stored hash first and then the one asked for.
    EXPECT_EQ(LocalStorageManager::Instance()->ReadCacheFile(address, "other"),
              Result(std::nullopt, "Hash Mismatch FH : " + hash + " SH : other"));
}

TEST_F(LocalStorageManagerTest, KeepsPlainFilesAndPictures)
{
    const LocalStorageManager& storage = *LocalStorageManager::Instance();
    EXPECT_FALSE(storage.FileExists(address, "temporary"));
    EXPECT_EQ(storage.ReadFile(address, "temporary"), std::nullopt);
    EXPECT_EQ(storage.ReadTexture(address, "temporary"), nullptr);
    // Longer than the 255 characters that common file systems allow for a name; the answer must be
    // no and not an exception.
    EXPECT_FALSE(storage.FileExists(std::string(300, 'a'), "temporary"));

    // Three pixels of four bytes.
    const std::string picture = Image{3, 1, std::vector<std::uint8_t>(12)}.EncodePng();
    storage.WriteFile(address, "temporary", picture);
    EXPECT_TRUE(storage.FileExists(address, "temporary"));
    // It exists since a.png was written into it.
    EXPECT_FALSE(storage.FileExists("img", "temporary")) << "a folder";
    EXPECT_EQ(storage.ReadFile(address, "temporary"), picture);
    EXPECT_EQ(storage.ReadTexture(address, "temporary")->GetWidth(), 3);
}

TEST_F(LocalStorageManagerTest, LongNamesAreKeptApart)
{
    const LocalStorageManager& storage = *LocalStorageManager::Instance();
    // Too long for a file name, and the second name differs in its last character alone, so merely
    // cutting them would put both into one file.
    const std::string name = address + "?token=" + std::string(300, 'a');
    storage.WriteFile(name, "temporary", "first");
    storage.WriteFile(name + "b", "temporary", "second");
    EXPECT_EQ(storage.ReadFile(name, "temporary"), "first");
    EXPECT_EQ(storage.ReadFile(name + "b", "temporary"), "second");
}

TEST_F(LocalStorageManagerTest, FailuresAreReportedAndNotThrown)
{
    const LogCapture log;
    // Without its host the address is an empty path, which would be the cache folder itself.
    EXPECT_FALSE(LocalStorageManager::Instance()->WriteCacheFile("https://pictures.com", hash, "it must not take the folder's place"));
    EXPECT_EQ(LocalStorageManager::Instance()->ReadCacheFile(address, hash).first, std::nullopt);
    // Puts a plain file where the cache file would be. Its ten bytes are too few for the 32 of a
    // hash, so reading must give nothing.
    LocalStorageManager::Instance()->WriteFile(address, "cache_12", "ten bytes.");
    EXPECT_EQ(LocalStorageManager::Instance()->ReadCacheFile(address, hash).first, std::nullopt);
    EXPECT_EQ(LocalStorageManager::Instance()->ReadCacheFile("img", hash).first, std::nullopt) << "a folder";

    // With 31 characters the hash would not fill the prefix, and content would be taken for a part
    // of it.
    EXPECT_FALSE(LocalStorageManager::Instance()->WriteCacheFile(address, hash.substr(1), "a picture"));
    // The folder img exists by now and cannot be replaced by a file.
    EXPECT_FALSE(LocalStorageManager::Instance()->WriteCacheFile("img", hash, "a picture"));
    // As many as there are failed writes; the reads that find nothing are not errors.
    EXPECT_EQ(log.Count(LogLevel::Error), 3);
    EXPECT_TRUE(log.Has("[RC] WriteCacheFile exception " + address, LogLevel::Error));
}

TEST_F(LocalStorageManagerTest, OnlyWhatIsOutOfDateIsDeleted)
{
    // Lists files and not folders, so it makes no difference whether an emptied folder stays.
    const auto remaining = [&] {
        std::set<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path))
            if (entry.is_regular_file())
                names.insert(entry.path().lexically_relative(folder.path));
        return names;
    };
    for (const char* name :
         {"StorageRoot/cache_11/a", "StorageRoot/cache_12/a", "StorageRoot/a", "Common_UI_Skin_a", "Common_UI_Layout_a", "Common_a"})
        Files::Replace(folder.path / name, "x");

    // Removes cache_11 because it is not the current cacheFolder. Files outside the cache folders
    // stay.
    LocalStorageManager::Create();
    EXPECT_EQ(remaining(),
              (std::set<std::string>{"StorageRoot/cache_12/a", "StorageRoot/a", "Common_UI_Skin_a", "Common_UI_Layout_a", "Common_a"}));
    // Takes the current cache and also the files with the two Common_UI prefixes, but not
    // Common_a.
    LocalStorageManager::Instance()->DeleteCacheDir();
    EXPECT_EQ(remaining(), (std::set<std::string>{"StorageRoot/a", "Common_a"}));
}
