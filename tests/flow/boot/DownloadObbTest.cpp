/*
 * Plays the first start of a build that needs an expansion file, against a store that keeps its
 * files in a temporary folder. The folder and the fetch counter carry over from step to step: no
 * file needed, a failed download, a second try that works, and a start that finds the file in
 * place.
 */
#include "flow/boot/DownloadObb.h"

#include <set>

#include "engine/Files.h"
#include "engine/World.h"
#include "engine/platform/MessageBox.h"
#include "flow/boot/ZubBuildSettings.h"
#include "platform/ExpansionStore.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

struct FakeStore final : ExpansionStore {
    std::filesystem::path GetFolder() const override { return folder.path; }
    std::string GetPackageName() const override { return "game"; }
    Task<Outcome> Fetch(std::filesystem::path file) override
    {
        ++fetches;
        co_await NextFrame{};
        // Only the first download fails, which brings up the message box; the next one writes the
        // file.
        if (fetches == 1)
            co_return Outcome::Failed;
        Files::ReplaceInCache(file, "new");
        co_return Outcome::Done;
    }

    const TemporaryFolder folder;
    int fetches = 0;
};

TEST(DownloadObbTest, TheFirstStartWaitsForItsFile)
{
    World::Reset();
    const auto store = std::make_shared<FakeStore>();
    ExpansionStore::service = store;
    for (const char* name : {"main.11.game.obb", "notes.txt"})
        Files::ReplaceInCache(store->folder.path / name, "old");
    // Five frames leave room for the one that Fetch() waits. The handle then tells whether the
    // start went through or is still held up.
    const auto begin = [] {
        const TaskHandle task = World::StartTask(DownloadObb::DownloadObb_Async());
        for (int frame = 0; frame < 5; ++frame)
            World::Frame(0.1f);
        return task;
    };
    EXPECT_FALSE(begin().IsRunning());
    EXPECT_EQ(store->fetches, 0) << "Most builds have no such file.";

    ZubBuildSettings::Instance().useAPKExpansionFiles = true;
    ZubBuildSettings::Instance().androidBundleVersionCode = 12;
    const TaskHandle waiting = begin();
    EXPECT_TRUE(waiting.IsRunning());
    ASSERT_TRUE(MessageBox::GetTop());
    // The answer lets the task try again, which is the second fetch.
    MessageBox::Answer(0);
    for (int frame = 0; frame < 5; ++frame)
        World::Frame(0.1f);
    EXPECT_FALSE(waiting.IsRunning());
    std::set<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(store->folder.path))
        names.insert(file.path().filename());
    // The name holds the version code 12 and the package name. The file of version 11 is gone, but
    // notes.txt has to survive.
    EXPECT_EQ(names, (std::set<std::string>{"main.12.game.obb", "notes.txt"}));
    EXPECT_FALSE(begin().IsRunning());
    EXPECT_EQ(store->fetches, 2);
    World::Reset();
}

} // namespace
