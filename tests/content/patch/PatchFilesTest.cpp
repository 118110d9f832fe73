/*
 * Checks the parts on which patching rests: names of versions and files, checksums, paths, the
 * version file, deletion, settings, buffer windows and progress. No patch is applied here; the
 * tests call these parts directly and compare plain values or a temporary folder. Some of the
 * state is global, such as the settings and the frame, so the tests that depend on it call
 * World::Reset() first. The published names and numbers are written out as literals, because packs
 * already on a server must still be found.
 */
#include "content/patch/ApplyInfo.h"
#include "content/patch/MyPath.h"
#include "content/patch/PatchProgress.h"
#include "content/patch/VirtualBuffer.h"
#include "data/ZubJson.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

using namespace std::string_literals;

TEST(PatchFilesTest, NamesAndChecksumsAreThoseOfThePublishedPacks)
{
    // Digits are kept, cut after the first six and filled with zeros on the left. "1.2.3" becomes
    // 123 and then 000123, "2021.10.05" becomes 20211005 and then 202110. Different versions can
    // therefore share an id.
    const std::pair<std::string, std::string> versions[] = {
        {"", "000000"}, {"abc", "000000"}, {"1.2.3", "000123"}, {"1234567", "123456"}, {"2021.10.05", "202110"}};
    for (const auto& [text, id] : versions)
        EXPECT_EQ(PatchCommon::FormatVersionId(text), id);

    // An empty old version stands for a whole pack and appears as 000000.
    const std::string folder = PatchCommon::VersionBaseFolder("Tav", "android", "", "7", "ui");
    EXPECT_EQ(folder, "Tav_android/000000_000007_00/ui/");
    EXPECT_EQ(PatchCommon::FragmentFilename(folder, 3, 0, 12), "Tav_android/000000_000007_00/ui/03/0000_0012.zub");

    EXPECT_EQ(PatchCommon::Crc32("abc"), 0x562F9CCD);
    // The sum of the first part is the start for the next, so data can be checked as it arrives
    // and gives the same result as in one go.
    EXPECT_EQ(PatchCommon::Crc32("bc", PatchCommon::Crc32("a")), 0x562F9CCD);
    EXPECT_EQ(PatchCommon::Crc32(""), 0);

    const auto header = ZubJson::ToObject<PatchHeader>(
        R"({"Vars":[{"Id":1,"PTyp":8,"ULens":[9],"PLens":[[4,3]],"Crcs":[[4294967295,2]],"New":1}]})", ZubJson::JsonLib::MapperJson);
    ASSERT_NE(header.FindVariant(1), nullptr);
    EXPECT_EQ(header.FindVariant(2), nullptr);
    EXPECT_EQ(header.FindVariant(1)->pTyp, CompressionTypes::LZ4Str);
    // 4294967295 doesn't fit into a signed 32-bit number, so checksums have to be read as
    // unsigned.
    EXPECT_EQ(header.FindVariant(1)->crcs[0][0], 0xFFFFFFFF);
    EXPECT_NE(ZubJson::ToJson(header, ZubJson::JsonLib::MapperJson).find(R"("PTyp":8)"), std::string::npos);
}

TEST(PatchFilesTest, PathsHaveOneForm)
{
    // The server and its two backslashes stay as they are in a network path; separators after the
    // share become slashes.
    const std::pair<std::string, std::string> paths[] = {
        {R"(a\b\c)", "a/b/c"}, {R"(\\srv\share\a)", R"(\\srv\share/a)"}, {R"(\\srv)", R"(\\srv)"}, {"", ""}};
    for (const auto& [path, expected] : paths)
        EXPECT_EQ(MyPath::MakePath(path), expected);
    // An empty path gets no separator, as "/" would be the root of the file system.
    EXPECT_EQ(MyPath::MakePathEnsureEndSeparator(""), "");
    EXPECT_EQ(MyPath::MakePathEnsureEndSeparator(R"(a\)"), "a/");
    EXPECT_EQ(MyPath::MakeAbsPath("/root", R"(a\b)"), "/root/a/b");
    EXPECT_EQ(MyPath::MakeAbsPath("/root/", "/abs"), "/abs");
    EXPECT_EQ(MyPath::MakeAbsPath("", "a"), "a");

    // Of the three slashes, the last goes before a drive letter but stays where it is the root:
    // C:/a, but /home/a.
    const std::pair<std::string, std::string> addresses[] = {
        {"FILE:///C:/a", "C:/a"}, {"file:///home/a", "/home/a"}, {"file://x", "x"}, {"https://x", "https://x"}};
    for (const auto& [address, path] : addresses)
        EXPECT_EQ(MyPath::StripFileProtocol(address), path);
    EXPECT_TRUE(MyPath::UsesHttpProtocol("HTTP://a"));
    EXPECT_FALSE(MyPath::UsesHttpProtocol("http"));
}

TEST(PatchFilesTest, TheVersionFileTellsWhatIsInstalled)
{
    const TemporaryFolder folder;
    ApplyInfo info{.applySets = {{.zeroPatchDataSrcPaths = {R"(file:///a\b)"},
                                  .patchDataFolder = "ui",
                                  .newVersionPath = folder.path,
                                  .newVersionId = "1.3"}},
                   .projectName = "Tav",
                   .platformName = "linux"};
    ApplySet& set = info.applySets[0];
    // Without a version file the pack counts as 000000, the same id as no version at all.
    EXPECT_EQ(info.GetInstalledVersion(set), "000000");
    set.WriteVersionFile();
    EXPECT_EQ(info.GetInstalledVersion(set), "000013");
    EXPECT_EQ(Files::Read(folder.path / "ui/_pver_.ver"), "000013");
    set.DeleteVersionFile();
    // The second call finds nothing to delete and must not fail.
    set.DeleteVersionFile();
    EXPECT_EQ(set.ReadVersionFromFile(), "");

    // The key is the version the patch starts from, the folder in the address holds the one it
    // leads to.
    EXPECT_EQ(info.ContentURLs("ui"), (std::map<std::string, std::string>{{"000000", "file:///a/b/Tav_linux/000000_000013_00/ui/"}}));
    EXPECT_TRUE(info.ContentURLs("other").empty());

    // An id names a folder that is deleted and written.
    Files::Replace(folder.path / "_pver_.ver", "000013");
    const LogCapture log;
    // The suffix s keeps the zero byte in the last id, which would otherwise end at "ui".
    for (const std::string& id : {""s, "."s, ".."s, "ui/.."s, "/ui"s, R"(..\ui)"s, "ui\0"s}) {
        set.patchDataFolder = id;
        EXPECT_THROW(info.ValidateSet(set), std::invalid_argument) << id;
        EXPECT_EQ(info.GetInstalledVersion(set), "000000") << id;
    }
}

TEST(PatchFilesTest, DeletesFoldersWhole)
{
    const TemporaryFolder folder;
    const auto write = [&](const std::string& name) { Files::Replace(folder.path / name, "x"); };
    write("kept");
    write("pack/a/b/read-only");
    std::filesystem::permissions(folder.path / "pack/a/b/read-only", std::filesystem::perms::owner_read);
    // Removing a file needs write permission for its folder, so the permissions have to be changed
    // before the content can go.
    std::filesystem::permissions(folder.path / "pack/a/b", std::filesystem::perms::owner_read | std::filesystem::perms::owner_exec);
    // Points back to the folder above the pack. If deletion followed the link, "kept" would be
    // lost.
    std::filesystem::create_directory_symlink(folder.path, folder.path / "pack/link");
    MyPath::DeleteDir(folder.path / "pack/");
    EXPECT_FALSE(std::filesystem::exists(folder.path / "pack"));
    EXPECT_TRUE(std::filesystem::exists(folder.path / "kept"));

    const std::filesystem::path current = std::filesystem::current_path();
    // An empty or relative name could be taken for the current folder, so that is moved to where a
    // mistake would show. It belongs to the whole process and is set back below.
    std::filesystem::current_path(folder.path);
    for (const char* name : {"", ".", "./", "kept", "missing"})
        MyPath::DeleteDir(name);
    std::filesystem::current_path(current);
    EXPECT_TRUE(std::filesystem::exists(folder.path / "kept"));

    // The source of a whole pack goes, but nothing if it came from the web.
    write("Tav_linux/000000_000013_00/ui/_hdr_.zub");
    write("Tav_linux/000000_000013_00/maps/_hdr_.zub");
    const LogCapture log;
    ApplyInfo info{.applySets = {{.patchDataFolder = "ui", .newVersionPath = "/nowhere", .newVersionId = "13"}},
                   .projectName = "Tav",
                   .platformName = "linux"};
    info.applySets[0].patchDataSrcPath2 = "file://" + folder.path.string() + "/";
    info.DeleteSourceData(info.applySets[0]);
    EXPECT_FALSE(std::filesystem::exists(folder.path / "Tav_linux/000000_000013_00/ui"));
    // Another pack of the same version stays.
    EXPECT_TRUE(std::filesystem::exists(folder.path / "Tav_linux/000000_000013_00/maps"));
}

TEST(PatchFilesTest, SettingsOfTheServerHoldForLaterRuns)
{
    World::Reset();
    // Made before the change, to show at the end that existing objects keep their settings.
    const ApplyInfo earlier;
    // A 0 for the buffer size or the longest wait and an empty list leave the defaults in place,
    // but a 0 for yieldAfterMs is a value like others.
    PatchSettings::ApplyTweakPatchSettings(
        {.dnldChunkBufSize = 0, .unpackChunkSize = 100, .yieldAfterMs = 0, .retryMax = 0, .rcOk = {}, .rcErr = {500}});
    const ApplyInfo info;
    EXPECT_EQ(info.settings.dnldChunkBufSize, 65'536);
    EXPECT_EQ(info.settings.retryMax, 60);
    EXPECT_EQ(info.settings.unpackChunkSize, 100);
    EXPECT_EQ(info.settings.yieldAfterMs, 0);
    EXPECT_EQ(info.settings.rcOk, (std::vector<std::int32_t>{200, 206}));
    EXPECT_EQ(info.settings.rcErr, std::vector<std::int32_t>{500});
    EXPECT_EQ(earlier.settings.unpackChunkSize, 65'536);
}

TEST(PatchFilesTest, WindowsShareOneBuffer)
{
    std::string memory = "0123456789";
    VirtualBuffer packed, unpacked;
    EXPECT_TRUE(packed.IsEmpty());
    EXPECT_FALSE(packed.IsFull() || packed.IsExhausted()) << "There is no memory yet.";
    packed.SetBuffer(memory);
    unpacked.SetBuffer(memory);
    // Covers the bytes 6 to 9. "ab" then goes to 6 and 7, and two places are left, too few for
    // "cde".
    packed.SetRange(6, 4);
    packed.Enqueue("ab");
    packed.Dequeue(2);
    // IsEmpty() stays false though all that was added has been taken out again.
    EXPECT_FALSE(packed.IsEmpty());
    EXPECT_EQ(packed.GetAdded(), "ab");
    EXPECT_EQ(packed.GetQueued(), "");
    EXPECT_THROW(packed.Enqueue("cde"), std::out_of_range);
    EXPECT_THROW(packed.Dequeue(1), std::out_of_range);
    // 7 + 4 = 11 is more than the 10 bytes of memory.
    EXPECT_THROW(packed.SetRange(7, 4), std::out_of_range);
    // With a number, nothing is copied: the bytes already in memory count as added, here "89".
    packed.Enqueue(2);
    EXPECT_TRUE(packed.IsFull());
    EXPECT_EQ(packed.GetQueued(), "89");
    packed.Dequeue(2);
    EXPECT_TRUE(packed.IsExhausted());
    EXPECT_EQ(memory, "012345ab89");
    unpacked.Enqueue(7);
    // This window starts at 0 and sees the "a" that the other one wrote at 6.
    EXPECT_EQ(unpacked.GetQueued(), "012345a");
}

TEST(PatchFilesTest, ProgressIsToldOnceInAFrame)
{
    World::Reset();
    std::vector<float> told;
    const PatchProgress::Report report = Bind([&](std::string_view, float value) { told.push_back(value); });
    // The parts add up to 1000, so a step of 10 is 0.01.
    PatchProgress progress{.download = {.total = 100}, .unpack = {.total = 400}, .patch = {.total = 500}};
    // Only the first of these steps is told, the other two fall into the same frame.
    for (int i = 0; i < 3; i++)
        progress.Update(&PatchProgress::download, 10, report);
    // The first step of another part is told in the same frame: 30 + 70 = 100 of 1000 gives 0.1.
    progress.Update(&PatchProgress::unpack, 70, report);
    progress.Update(&PatchProgress::download, 70, report); // It is complete.
    World::Frame(0);
    progress.Update(&PatchProgress::unpack, 30, report);
    EXPECT_EQ(told, (std::vector<float>{0.01f, 0.1f, 0.17f, 0.2f}));
    // With a total of 0 there is nothing to divide by, and the result must still be 0.
    EXPECT_EQ(PatchProgress().Get(), 0);
}
