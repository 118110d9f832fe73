/*
 * Patches are published into a server folder and applied to a game folder, and the installed files
 * are compared with the expected ones. The fixture holds two versions of a pack, and a patch can
 * come as a whole or as a delta from the first to the second. A run reads the headers and then
 * applies them. The installed version is the key to all checks: it is empty while the files are in
 * between, so a pack that has a version must be complete. The tests damage, abort, stop and kill
 * the patcher to show that this holds and that a later run recovers.
 */
#include "content/patch/Apply.h"

#include <random>

#include <sys/wait.h>
#include <unistd.h>

#include "data/LibPack.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/content/patch/PatchTest.h"

using namespace std::string_literals;

namespace
{

// The seed fixes the content, so it is the same in each process. Noise hardly packs, so the sizes
// of downloads can be predicted, and noise of different seeds gives a delta nothing to share.
std::string MakeNoise(std::size_t size, unsigned seed)
{
    std::string noise(size, ' ');
    std::ranges::generate(noise, std::mt19937(seed));
    return noise;
}

class ApplyTest : public PatchTest
{
protected:
    ApplyTest()
    {
        // Each file stands for one kind of change, which the edits below make: altered, altered at
        // equal length, moved, deleted, or left alone as the empty one.
        old = {{"contentinfo.txt", "first"},
               {"bundles/changed", MakeNoise(30'000, 1) + std::string(30'000, 'a')},
               {"bundles/same-length", MakeNoise(3000, 2)},
               {"bundles/moved", MakeNoise(50'000, 3)},
               {"gone/folder/file", "x"},
               {"empty", ""}};
        wanted = old;
        wanted["contentinfo.txt"] = "second";
        // Position 40,000 lies in the run of "a" after the 30,000 bytes of noise. Everything
        // behind it shifts by 8 bytes, so a delta has to find content at a new place.
        wanted["bundles/changed"].insert(40'000, "inserted");
        // One flipped bit leaves the length at 3000, so only the content can show that the file
        // has changed.
        wanted["bundles/same-length"][1000] ^= 1;
        // The content stays while the path changes, to a new folder with a letter outside ASCII.
        wanted["ünter/neu/moved"] = old["bundles/moved"];
        wanted["bundles/copy"] = old["bundles/same-length"];
        wanted["new"] = MakeNoise(10'000, 4);
        wanted.erase("bundles/moved");
        // This was the only file below "gone", so its folders have to vanish as well.
        wanted.erase("gone/folder/file");
    }

    void Publish(std::vector<PackBuilder::Variant> variants = {{1, CompressionTypes::None}}) const
    {
        const PackBuilder builder(server.path, "linux", std::move(variants));
        // Version 2 can be reached in two ways: by the delta from 1, or by the whole pack from 0.
        // Tests choose between them by what they allow in the ApplyInfo.
        builder.WritePatch("ui", 0, 1, {}, old);
        builder.WritePatch("ui", 1, 2, old, wanted);
        builder.WritePatch("ui", 0, 2, {}, wanted);
    }

    /// In a process of its own, which is killed in that frame. This process must not have worked in the background yet, for threads don't
    /// survive a fork. Whether the patcher came to its end before.
    bool PatchUntil(int lastFrame, bool isDelta) const
    {
        const pid_t patcher = fork();
        if (patcher == 0) {
            const auto info = MakeInfo(2);
            // With no valid old version the delta can't be used, and the whole pack is taken.
            if (!isDelta)
                info->applySets[0].validOldVersions.clear();
            if (lastFrame > 0)
                info->settings.yieldAfterMs = 0; // Little happens in a frame.
            // Leaving by _exit skips all destructors, which would otherwise delete the temporary
            // folders that the parent still uses.
            _exit(Run(*std::make_shared<Apply>(), info, 0, lastFrame) ? 0 : 1);
        }
        int status = 0;
        waitpid(patcher, &status, 0);
        // True for either exit code, and false only if a signal ended the process. So it tells
        // that the patcher got to its end, not that it succeeded.
        return WIFEXITED(status);
    }

    /// What was wrong, or nothing.
    std::string KillAtManyMoments(bool isDelta) const
    {
        // The frames tried are 1, 2, 3, 5, 7, 10, 14, 19 and so on: close together at the start
        // and wider later, until a patcher ends before its frame comes.
        for (int frame = 1;; frame += 1 + frame / 3) {
            std::filesystem::remove_all(game.path / "ui");
            std::filesystem::copy(game.path / "installed", game.path / "ui", std::filesystem::copy_options::recursive);
            const bool hasFinished = PatchUntil(frame, isDelta);
            const std::string version = GetInstalledVersion();
            // No version is allowed here, as it admits that the pack is incomplete. A version with
            // files that don't match it is the fault.
            if (!version.empty() && ReadPack() != (version == "000001" ? old : wanted))
                return fmt::format("Not all of version {} is there after {} frames", version, frame);
            // With -1 no frame is the last, so this run goes to its end.
            PatchUntil(-1, isDelta);
            if (GetInstalledVersion() != "000002" || ReadPack() != wanted)
                return fmt::format("The next run doesn't mend what was left after {} frames", frame);
            if (hasFinished)
                return "";
        }
    }

    PackFiles old;
    PackFiles wanted;
};

} // namespace

TEST_F(ApplyTest, InstallsAPackAndThenWhatHasChanged)
{
    Publish({{1, CompressionTypes::ZSTDStr}, {2, CompressionTypes::LZMA2Str}, {3, CompressionTypes::LZ4Str}, {4, CompressionTypes::None}});
    for (const std::int32_t variant : {1, 2, 3, 4}) {
        SCOPED_TRACE(variant);
        const auto apply = std::make_shared<Apply>();
        std::int64_t toDownload = 0;
        std::vector<float> progress;
        const auto makeInfo = [&](int version) {
            auto info = MakeInfo(version, variant);
            // Notes how many bytes the headers announce. The callbacks refer to locals of the
            // loop, so an info must not outlive its round.
            info->cbHeader = Bind([&](std::string_view, std::int64_t bytes) { toDownload = bytes; });
            info->cbProgress = Bind([&](std::string_view name, float value) {
                EXPECT_EQ(name, "Apply");
                progress.push_back(value);
            });
            return info;
        };
        ASSERT_TRUE(Run(*apply, makeInfo(1))) << GetMessage(apply->ResultException());
        EXPECT_EQ(ReadPack(), old);
        EXPECT_EQ(GetInstalledVersion(), "000001");
        // The old pack has 30,000 + 3,000 + 50,000 = 83,000 bytes of noise, which no compression
        // brings below this bound.
        EXPECT_GT(toDownload, 80'000);
        EXPECT_TRUE(std::ranges::is_sorted(progress));
        EXPECT_EQ(progress.back(), 1);

        ASSERT_TRUE(Run(*apply, makeInfo(2))) << GetMessage(apply->ResultException());
        EXPECT_EQ(ReadPack(), wanted);
        EXPECT_FALSE(std::filesystem::exists(game.path / "ui/gone"));
        EXPECT_EQ(GetInstalledVersion(), "000002");
        // The delta needs the 10,000 bytes of new noise and little else. Sending the moved or the
        // copied file would break the bound, or come close to it.
        EXPECT_LT(toDownload, 15'000);

        // Cleared, so that the figure of the run before can't be mistaken for one of this run.
        toDownload = 0;
        const auto again = makeInfo(2);
        ASSERT_TRUE(Run(*apply, again));
        EXPECT_TRUE(again->applySets[0].skipApply);
        EXPECT_EQ(toDownload, 0);
        // The next variant has to start with nothing installed.
        std::filesystem::remove_all(game.path / "ui");
    }
}

TEST_F(ApplyTest, TakesTheFirstRootThatHasThePatch)
{
    Publish();
    const auto apply = std::make_shared<Apply>();
    ASSERT_TRUE(Run(*apply, MakeInfo(1)));
    const TemporaryFolder empty;

    auto info = MakeInfo(2);
    // The empty folder comes first and has no header, so the search must go on to the real server.
    info->applySets[0].deltaPatchDataSrcPaths.insert(info->applySets[0].deltaPatchDataSrcPaths.begin(), empty.path);
    ASSERT_TRUE(Run(*apply, info)) << GetMessage(apply->ResultException());
    EXPECT_EQ(info->applySets[0].oldVersionId, "000001");
    // The root that was used is noted as a URL with a slash at its end.
    EXPECT_EQ(info->applySets[0].patchDataSrcPath2, "file://" + server.path.string() + "/");
    EXPECT_EQ(ReadPack(), wanted);

    // Without a delta the whole pack comes, and what lay in its folder goes.
    for (const bool isValid : {false, true}) {
        // Two ways to be without a delta: the installed version isn't among the valid ones, or it
        // is, but the only root for deltas is empty. Both must fall back to version 0.
        info = MakeInfo(2);
        info->applySets[0].forceInstalledVersion = "000001";
        info->applySets[0].deltaPatchDataSrcPaths = {empty.path};
        if (!isValid)
            info->applySets[0].validOldVersions = {"000000"};
        // No patch knows this file, so it can only vanish if the folder is emptied before the
        // whole pack is written.
        Files::Replace(game.path / "ui/foreign", "x");
        ASSERT_TRUE(Run(*apply, info));
        EXPECT_EQ(info->applySets[0].oldVersionId, "000000");
        EXPECT_EQ(ReadPack(), wanted);
    }

    // Version 3 was never published, so there is neither a delta nor a whole pack.
    info = MakeInfo(3);
    EXPECT_FALSE(Run(*apply, info));
    EXPECT_TRUE(apply->ResultError());
    EXPECT_EQ(GetMessage(apply->ResultException()), "[pta] NoZeroHdr");
    EXPECT_EQ(GetInstalledVersion(), "000002") << "Nothing was touched.";
}

TEST_F(ApplyTest, AppliesWhatWasFoundOnce)
{
    Publish();
    const auto apply = std::make_shared<Apply>();
    ASSERT_TRUE(Run(*apply, MakeInfo(1)));
    const auto info = MakeInfo(2);
    // First nothing has been found yet, so there is nothing to apply. Then a full run uses up what
    // it found, and applying again must fail, as it must once more in the last round.
    for (const bool isFound : {false, true, false}) { // A delta on its own result would spoil the pack.
        if (isFound)
            ASSERT_TRUE(Run(*apply, info));
        const ResultHandle<bool> running = World::StartTask(apply->ApplyPatchAsync(info));
        while (running.IsRunning())
            World::Frame(0);
        EXPECT_FALSE(*running.GetResult());
        // An empty old version means that no headers have been read for this info, so version 1 is
        // still installed.
        EXPECT_EQ(GetInstalledVersion(), info->applySets[0].oldVersionId.empty() ? "000001" : "000002");
    }
    EXPECT_EQ(ReadPack(), wanted);
}

TEST_F(ApplyTest, DamageIsFoundAndTheNextRunMendsIt)
{
    Publish();
    const auto apply = std::make_shared<Apply>();
    // The first fragment of the first file in variant 1, belonging to the delta from version 1 to
    // 2.
    const std::string fragment = "Tav_linux/000001_000002_00/ui/01/0000_0000.zub";
    const std::string header = "Tav_linux/000001_000002_00/ui/_hdr_.zub";
    // Starts from the real header and changes one thing, so the result can still be read and only
    // its content is wrong.
    const auto variant = [&](const auto& change) {
        PatchHeader changed = PatchHeader::Read(*Files::Read(server.path / header)).value();
        change(changed.vars[0]);
        return changed.Write();
    };
    // Header text takes two bytes per character, so the literals need the suffix s to keep their
    // zero bytes. The one without it ends at its first zero: a single byte is left, half a
    // character. A fragment of the wrong length and one with a changed byte fail in different
    // ways. The last two cases call unpacked data LZ4, so the error only comes when it is to be
    // unpacked.
    const struct {
        std::string file, content, message;
    } cases[] = {
        {fragment, "short", "[pta] DnldTaskErr : " + fragment},
        {fragment, Files::Read(server.path / fragment)->replace(500, 1, "?"), "[pta] crcDnld exp:0x"},
        {header, "n\0u\0l\0l\0"s, "[pta] BadHdr ui:1"},
        {header, "{\0}\0"s, "[pta] BadVariantId ui:1"},
        {header, "{\0}", "Half a character"},
        {header, variant([](VariantInfo& info) { info.uLens.clear(); }), "[pta] BadHdr ui:1"},
        {header, variant([](VariantInfo& info) { info.pLens[0][0] = -1; }), "[pta] BadHdr ui:1"},
        {header, variant([](VariantInfo& info) { info.crcs[0].clear(); }), "[pta] BadHdr ui:1"},
        {header, variant([](VariantInfo& info) { info.pTyp = CompressionTypes::LZ4; }), "[pta] UnpackAlloc"},
        {header, variant([](VariantInfo& info) { info.pTyp = CompressionTypes::LZ4Str; }), "[pta] UnpackRet LZ4Str -1"},
    };
    for (const auto& [file, content, message] : cases) {
        SCOPED_TRACE(message);
        ASSERT_TRUE(Run(*apply, MakeInfo(1))) << GetMessage(apply->ResultException());
        const std::string whole = Files::Read(server.path / file).value();
        Files::Replace(server.path / file, content);
        {
            const LogCapture log;
            EXPECT_FALSE(Run(*apply, MakeInfo(2)));
            // Only the beginning is compared, as some messages go on with values such as
            // checksums.
            EXPECT_TRUE(GetMessage(apply->ResultException()).starts_with(message)) << GetMessage(apply->ResultException());
        }
        // A bad header is noticed before anything is touched, so version 1 remains. Damaged
        // fragments and failures to unpack show up during the work, when the version has already
        // been taken away.
        EXPECT_EQ(GetInstalledVersion(),
                  file == header && !message.starts_with("[pta] u") && !message.starts_with("[pta] U") ? "000001" : "");
        Files::Replace(server.path / file, whole);
        // Works from either state: from version 1 if it is still there, and otherwise with the
        // whole pack.
        ASSERT_TRUE(Run(*apply, MakeInfo(2))) << GetMessage(apply->ResultException());
        EXPECT_EQ(ReadPack(), wanted);
        std::filesystem::remove_all(game.path / "ui");
    }
}

TEST_F(ApplyTest, CanBeAbortedOrStopped)
{
    Publish();
    for (const bool isStopped : {false, true}) {
        const auto apply = std::make_shared<Apply>();
        const auto info = MakeInfo(1);
        // Yielding as often as possible spreads the work over many frames, so that it can be
        // caught halfway.
        info->settings.yieldAfterMs = 0;
        ASSERT_TRUE(Run(*apply, info));
        const auto next = MakeInfo(2);
        next->settings.yieldAfterMs = 0;
        // Forces the whole pack, though version 1 is installed and a delta exists.
        next->applySets[0].forceInstalledVersion = "000000";
        const ResultHandle<bool> headers = World::StartTask(apply->GetHeadersAsync(next));
        while (headers.IsRunning())
            World::Frame(0);
        const ResultHandle<bool> running = World::StartTask(apply->ApplyPatchAsync(next));
        // The old pack has this file too, so its presence alone proves nothing. Only when version
        // 1 is no longer recorded as well is the patcher in the middle of writing.
        while (!std::filesystem::exists(game.path / "ui/bundles/changed") || GetInstalledVersion() == "000001")
            World::Frame(0);
        ASSERT_TRUE(running.IsRunning());
        EXPECT_FALSE(apply->ResultError());
        if (isStopped) {
            running.Stop();
        } else {
            // The abort takes effect in the next frame, and the task then ends by itself with
            // false. A stopped task gives no result, yet the error flag is set in both cases.
            apply->Abort();
            World::Frame(0);
            EXPECT_EQ(*running.GetResult(), false);
            EXPECT_THROW(std::rethrow_exception(apply->ResultException()), PatchCancelled);
        }
        EXPECT_TRUE(apply->ResultError());
        EXPECT_EQ(GetInstalledVersion(), "");
        // An aborted Apply refuses further runs, while a stopped one can be used again. A new
        // Apply works after either.
        EXPECT_EQ(Run(*apply, MakeInfo(1)), isStopped);
        ASSERT_TRUE(Run(*std::make_shared<Apply>(), MakeInfo(2)));
        EXPECT_EQ(ReadPack(), wanted);
        std::filesystem::remove_all(game.path / "ui");
    }
}

TEST_F(ApplyTest, CopiesAPatchWithoutInstallingIt)
{
    Publish();
    const auto apply = std::make_shared<Apply>();
    ASSERT_TRUE(Run(*apply, MakeInfo(1)));
    const TemporaryFolder copy;
    const auto info = MakeInfo(2);
    // With this path set the patch is only stored there, and the installed pack keeps its version
    // and files.
    info->applySets[0].localDnldPath = copy.path;
    // Makes it the whole pack that is copied. A delta would be of no use below, where nothing is
    // installed any more.
    info->applySets[0].validOldVersions.clear();
    ASSERT_TRUE(Run(*apply, info)) << GetMessage(apply->ResultException());
    EXPECT_EQ(ReadPack(), old);
    EXPECT_EQ(GetInstalledVersion(), "000001");

    std::filesystem::remove_all(game.path / "ui");
    const auto fromCopy = MakeInfo(2);
    // The copy has the same layout as a server, so it can serve as a root.
    fromCopy->applySets[0].zeroPatchDataSrcPaths = {copy.path};
    ASSERT_TRUE(Run(*apply, fromCopy)) << GetMessage(apply->ResultException());
    EXPECT_EQ(ReadPack(), wanted);
}

TEST_F(ApplyTest, AKilledPatcherLosesNothing)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // The patchers' parent is then a new process.
    const auto killAll = [this] {
        Publish();
        // Laid down by hand and not by Apply, which could start background threads before the
        // forks.
        for (const auto& [path, content] : old)
            Files::ReplaceInCache(game.path / "installed" / path, content);
        Files::ReplaceInCache(game.path / "installed/_pver_.ver", "000001");
        const std::string fault = KillAtManyMoments(true) + KillAtManyMoments(false);
        // The folders are removed here because _exit below runs no destructors.
        std::filesystem::remove_all(server.path);
        std::filesystem::remove_all(game.path);
        fmt::print(stderr, "Fault: {}.", fault);
        _exit(0);
    };
    // The exit code is always 0, so the verdict is in the text: the pattern fits only if nothing
    // stands between "Fault: " and the full stop.
    EXPECT_EXIT(killAll(), testing::ExitedWithCode(0), "Fault: \\.");
}
