/*
 * Checks how an update of content packs is planned and carried out. Version maps first yield the
 * old versions that can be patched and the one they lead to; a session built from these compares
 * them with the version files of the installed packs to tell which are outdated. The last test
 * copies a bypassed pack from a local folder, frame by frame, and reads the result back. Packs are
 * files in temporary folders, so they must be written before a session is asked about them.
 */
#include "content/ApplySession.h"

#include <fmt/format.h>

#include "content/AssetManager.h"
#include "engine/Log.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

TEST(ApplySessionTest, FindsTheVersionsThatPatchesLeadTo)
{
    World::Reset();
    const LogCapture log;
    using VersionMaps = std::vector<std::vector<std::string>>;
    // An entry counts if the part before the bar is 42 or a wildcard. An exact match beats a
    // wildcard, even one in a later list; of two lists with wildcards the later is used alone, and
    // an empty list changes nothing. If nothing matches, both results are empty without an error,
    // but two targets, an empty target, or a missing bar or colon throw.
    const struct {
        VersionMaps maps;
        const char* paths;
    } cases[] = {
        {{{"****|000100:000102", "****|000101:000102"}, {}}, "000100 000101 > 000102"},
        {{{"****|000100:000102"}, {"*|000101:000102"}}, "000101 > 000102"},
        {{{"42|000100:000103"}, {"****|000100:000102", "41|1:2"}}, "000100 > 000103"},
        {{{"****|000100:000102", "****|000100:000102"}}, "000100 > 000102"},
        {{{"41|000100:000102"}, {}}, " > "},
        {{{"****|000100:000102", "****|000101:000103"}}, "Multiple target patch data versions!"},
        {{{"****|000100:"}}, "Failed to find target patch data version"},
        {{{"****|000100"}}, "\"000100\" is no part of a version map."},
        {{{"000100:000102"}}, "\"000100:000102\" is no part of a version map."},
    };
    for (const auto& [maps, paths] : cases) {
        std::string found;
        try {
            const UpdatePaths result = ApplySession::ResolvePatchUpdatePaths("42", maps);
            found = fmt::format("{} > {}", fmt::join(result.oldVersions, " "), result.newVersion);
        } catch (const std::invalid_argument& problem) {
            found = problem.what();
        }
        EXPECT_EQ(found, paths);
    }
}

TEST(ApplySessionTest, KnowsWhichPacksAreOld)
{
    World::Reset();
    const TemporaryPersistentFolder folder;
    const auto install = [&](const std::string& pack, std::string_view version, std::string_view description) {
        const std::filesystem::path path = folder.path / "StreamingAssets" / AssetManager::ResolveContentPlatform() / pack;
        Files::ReplaceInCache(path / "_pver_.ver", version);
        Files::ReplaceInCache(path / "contentinfo.txt", description);
    };
    // Versions are compared as numbers: 102 equals the target 000102 despite the missing zeros.
    install("new", "102", "{}");
    install("old", "000100", "{}");
    install("older", "000099", "{}");
    install("other", "000100", "{}");
    const auto open = [](const std::vector<std::string>& packs) {
        Map<std::string, PackSource> sources;
        for (const std::string& id : packs)
            sources[id] = {{"https://a.b/c"}, {}, 1};
        return ApplySession({{"000100"}, "000102"}, sources);
    };
    using Packs = std::vector<std::string>;
    const ApplySession session = open({"old", "new"});
    EXPECT_EQ(session.PacksToUpdate(), Packs{"old"});
    EXPECT_FALSE(session.ContainsZeroPatch());
    EXPECT_FALSE(session.ContentPackRequiresUpdate("new", ""));
    // The version given decides here, not the session's: 99 is below the installed 000100 and
    // still asks for an update.
    EXPECT_TRUE(session.ContentPackRequiresUpdate("other", "99"));
    EXPECT_FALSE(session.ContentPackRequiresUpdate("other", "1.0.0"));
    EXPECT_FALSE(session.VersionDataExists("missing"));
    EXPECT_EQ(session.ContentURL("new"), "https://a.b/c/Tav_" + AssetManager::ResolveContentPlatform() + "/000000_000102_00/new/");
    // A patch can start only from 000100, so a pack at 000099 or an absent one needs the zero
    // patch.
    EXPECT_TRUE(open({"older"}).ContainsZeroPatch());
    EXPECT_TRUE(open({"missing"}).ContainsZeroPatch());

    install("new", "000102", R"({"contentSystemVersion": 1, )");
    EXPECT_EQ(open({"new"}).PacksToUpdate(), Packs{"new"}) << "Its assets can't be found";
    EXPECT_THROW(open({"../new"}), std::invalid_argument);
}

TEST(ApplySessionTest, CopiesBypassedPacksAsTheyAre)
{
    World::Reset();
    const LogCapture log;
    const TemporaryPersistentFolder folder;
    const TemporaryFolder source;
    const std::string platform = AssetManager::ResolveContentPlatform();
    const std::filesystem::path pack = source.path / fmt::format("Tav_{}/000000_000102_00/bells", platform);
    const auto copy = [&] {
        const Map<std::string, PackSource> packs{{"bells", {{"file://" + source.path.string()}, {}, 1}}};
        const auto session = std::make_shared<ApplySession>(UpdatePaths{{}, "000102"}, packs, std::vector<std::string>{"bells"});
        // The callback writes here by reference, so this must outlive the task, which the loop
        // below runs to its end.
        float progress = 0;
        const TaskHandle task = World::StartTask(session->ApplyPassThroughContentAsync(Bind([&](float done) { progress = done; })));
        while (task.IsRunning())
            World::Frame(0);
        EXPECT_EQ(progress == 1, !task.GetError());
        return session->PacksToUpdate().empty();
    };
    // Both assets lie in one file, a/b, so a single file completes the pack.
    Files::ReplaceInCache(pack / "contentinfo.txt", R"({"contentSystemVersion": 1, "packageID": "bells", "assetList": {"assetInfo":
        {"assetInfoList": [{"bp": "a/b", "pr": "x", "sp": "bell"}, {"bp": "a/b", "pr": "x", "sp": "gong"}]}}})");
    Files::ReplaceInCache(pack / "_pver_.ver", "000102");
    EXPECT_FALSE(copy()) << "A file is missing";
    Files::ReplaceInCache(pack / "a/b", "ding");
    EXPECT_TRUE(copy());
    EXPECT_EQ(Files::Read(folder.path / "StreamingAssets" / platform / "bells/a/b"), "ding");
}

} // namespace
