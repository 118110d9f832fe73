/*
 * Checks that files are replaced as a whole or not at all. The tests read back what was written,
 * count what lies in the folder to find leftovers, and provoke failures with a folder and an
 * overlong name. One leaves an unfinished file behind and has it deleted. The last kills a writing
 * process again and again and looks at what remains.
 */
#include "engine/Files.h"

#include <csignal>
#include <fstream>

#include <sys/wait.h>
#include <unistd.h>

#include "tests/support/TemporaryFolder.h"

TEST(FilesTest, ReadsWhatWasReplaced)
{
    const TemporaryFolder folder;
    const auto path = folder.path / "made" / "on the way" / "a.bin";
    // A file that doesn't exist is no error, and neither is its missing folder, which Replace then
    // makes.
    EXPECT_EQ(Files::Read(path), std::nullopt);

    // Each content is shorter than the one before, so a rest of the old one would show. The second
    // has a zero byte, hence the explicit length of 5.
    for (const std::string& content : {std::string("longer than the next"), std::string("a\0b\r\n", 5), std::string()}) {
        Files::Replace(path, content);
        EXPECT_EQ(Files::Read(path), content);
    }
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(path.parent_path()), {}), 1) << "something was left beside the file";
}

TEST(FilesTest, FailuresThrowAndLeaveNothing)
{
    const TemporaryFolder folder;
    std::filesystem::create_directory(folder.path / "a");
    EXPECT_THROW(Files::Replace(folder.path / "a", "new"), std::filesystem::filesystem_error);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.path), {}), 1) << "something was left beside the folder";
    // 300 characters are more than common file systems allow in a name. Writing throws, but
    // reading only finds that there is no such file.
    EXPECT_THROW(Files::Replace(folder.path / std::string(300, 'a'), "new"), std::filesystem::filesystem_error);
    EXPECT_EQ(Files::Read(folder.path / std::string(300, 'a')), std::nullopt);
    EXPECT_THROW(Files::Read(folder.path), std::filesystem::filesystem_error) << "a folder is no file";
}

TEST(FilesTest, UnfinishedFilesTakeNoOthersNameAndAreDeletedAtTheStart)
{
    const TemporaryFolder folder;
    const std::filesystem::path left = folder.path / "a" / fmt::format("{}7-1", Files::unfinishedPrefix);
    // Names with this prefix are reserved, as a file called so would be deleted at the next start.
    EXPECT_THROW(Files::Replace(left, "x"), std::filesystem::filesystem_error);
    Files::ReplaceInCache(folder.path / "a" / "b", "whole");
    Files::Flush(folder.path);
    // Written with a plain stream, since Replace refuses the name. The stream makes no folders, so
    // it needs the one that b was written into.
    std::ofstream(left) << "ha";

    Files::DeleteUnfinished(folder.path);
    Files::DeleteUnfinished(folder.path / "none");
    EXPECT_FALSE(std::filesystem::exists(left));
    EXPECT_EQ(Files::Read(folder.path / "a" / "b"), "whole");
}

TEST(FilesTest, AKilledWriterLeavesAWholeFile)
{
    const TemporaryFolder folder;
    const auto path = folder.path / "a.bin";
    // Lengths and letters both differ, so neither a cut file nor a mixed one can pass for whole.
    const std::string contents[] = {std::string(3'000'000, 'a'), std::string(2'000'000, 'b')};
    Files::Replace(path, contents[0]);

    for (int attempt = 0; attempt < 30; attempt++) {
        const pid_t writer = fork();
        ASSERT_NE(writer, -1);
        // The child never leaves this loop and so never returns into the tests; only the signal
        // ends it. It starts with the b's, as the a's are there already.
        if (writer == 0)
            for (int i = 1;; i++)
                Files::Replace(path, contents[i % 2]);
        // From 0.5 ms up to 15.9 ms in the last attempt, so that the kill hits different moments
        // of the writing.
        usleep(500 + attempt * 531);
        kill(writer, SIGKILL);
        // The writer must be gone before the file is read, or it could still be changing it.
        waitpid(writer, nullptr, 0);

        const std::string content = Files::Read(path).value();
        ASSERT_TRUE(content == contents[0] || content == contents[1]) << content.size() << " bytes after attempt " << attempt;
    }
}
