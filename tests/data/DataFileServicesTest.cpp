/*
 * Runs the copying, reading and version notes of the data files against temporary folders. A test
 * puts files into the package folder, Deploy adds the manifest and lets the copying task run for
 * some frames, and the test then compares the persistent folder and the task's error with what it
 * expects. Reading and the version notes are called without any frames.
 */
#include "data/DataFileServices.h"

#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class DataFileServicesTest : public testing::Test
{
protected:
    // The folders are members, so they exist before this body resets the world.
    DataFileServicesTest() { World::Reset(); }

    TaskHandle Deploy(const std::string& manifest)
    {
        Files::Replace(package.path / "mf.json", manifest);
        const TaskHandle task = World::StartTask(DataFileServices::DeployFromStreamingAssets("mf.json"));
        // Half a second in five frames has to be enough, since a task that still runs fails the
        // test.
        for (int frame = 0; frame < 5; frame++)
            World::Frame(0.1f);
        EXPECT_FALSE(task.IsRunning());
        return task;
    }

    const TemporaryPackageFolder package;
    const TemporaryPersistentFolder persistent;
};

} // namespace

TEST_F(DataFileServicesTest, ReadsPathsAndAddresses)
{
    const std::string path = package.path / "a";
    Files::Replace(path, "content");
    const LogCapture log;
    const std::pair<std::string, std::optional<std::string>> cases[] = {
        {path, "content"}, {"file://" + path, "content"}, {path + "b", std::nullopt}, {package.path, std::nullopt}};
    for (const auto& [source, content] : cases) {
        // Neither content nor nullopt, so a read that has not finished within StartTask fails the
        // comparison.
        std::optional<std::string> read = "not read yet";
        // The source and the target are parameters because the lambda object is gone after this
        // statement, while a coroutine keeps its parameters.
        World::StartTask([](std::string from, std::optional<std::string>& to) -> Task<> {
            to = co_await DataFileServices::ReadAllBytesAsync(from);
        }(source, read));
        EXPECT_EQ(read, content) << source;
    }
}

TEST_F(DataFileServicesTest, CopiesWhatTheManifestLists)
{
    Files::Replace(package.path / "data/x.bin", "new");
    Files::Replace(package.path / "b", "b");
    // Longer than the new content, so a copy that did not cut the file would leave a tail.
    Files::Replace(persistent.path / "cache/x.bin", "an older one");
    // The backslash separates folders, and the target gets the bare file name: cache/x.bin, not
    // cache/data/x.bin.
    EXPECT_EQ(Deploy(R"([{"p": "data\\x.bin", "d": "cache", "l": 3}, {"p": "b", "d": ""}])").GetError(), nullptr);
    EXPECT_EQ(Files::Read(persistent.path / "cache/x.bin"), "new");
    EXPECT_EQ(Files::Read(persistent.path / "b"), "b");
}

TEST_F(DataFileServicesTest, TheFirstFailureEndsTheCopying)
{
    const LogCapture log;
    Files::Replace(package.path / "a", "a");
    EXPECT_NE(Deploy(R"([{"p": "a"}, {"p": "missing"}, {"p": "a", "d": "later"}])").GetError(), nullptr);
    EXPECT_EQ(Files::Read(persistent.path / "a"), "a");
    EXPECT_EQ(Files::Read(persistent.path / "later/a"), std::nullopt);
    EXPECT_NE(Deploy("[{").GetError(), nullptr);
}

TEST_F(DataFileServicesTest, RemembersTheVersionOfEachProject)
{
    EXPECT_FALSE(DataFileServices::CheckStreamingAssetsCacheContentVersion("game", "12"));
    DataFileServices::WriteStreamingAssetsCacheContentVersion("game", "12");
    EXPECT_TRUE(DataFileServices::CheckStreamingAssetsCacheContentVersion("game", "12"));
    // A version that is just the beginning of the stored one does not match.
    EXPECT_FALSE(DataFileServices::CheckStreamingAssetsCacheContentVersion("game", "1"));
    EXPECT_FALSE(DataFileServices::CheckStreamingAssetsCacheContentVersion("tool", "12"));
    EXPECT_EQ(Files::Read(persistent.path / "game_ccver.txt"), "12");
}
