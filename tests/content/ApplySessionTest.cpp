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
    EXPECT_TRUE(session.ContentPackRequiresUpdate("other", "99"));
    EXPECT_FALSE(session.ContentPackRequiresUpdate("other", "1.0.0"));
    EXPECT_FALSE(session.VersionDataExists("missing"));
    EXPECT_EQ(session.ContentURL("new"), "https://a.b/c/Tav_" + AssetManager::ResolveContentPlatform() + "/000000_000102_00/new/");
    EXPECT_TRUE(open({"older"}).ContainsZeroPatch());
    EXPECT_TRUE(open({"missing"}).ContainsZeroPatch());

    install("new", "000102", R"({"contentSystemVersion": 1, )");
    EXPECT_EQ(open({"new"}).PacksToUpdate(), Packs{"new"}) << "Its assets can't be found";
    EXPECT_THROW(open({"../new"}), std::invalid_argument);
}

} // namespace
