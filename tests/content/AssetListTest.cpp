/*
 * Checks the lookups that lead from an asset's name to its record, its bundle or its pack, and the
 * settings for local packs. A small list with a duplicate record serves the first tests; its maps
 * are built after its packs were added, since the lookups rely on them. The settings test writes a
 * file, loads it and then asks for variants.
 */
#include "content/AssetList.h"
#include "content/AssetAddressMap.h"
#include "content/PlayerPatchSettings.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

AssetList MakeList()
{
    AssetList list;
    AssetInfoList pack;
    for (const char* path : {"Bells/Bell.png", "Bells/Gong.png", "Bells/Bell.png"})
        pack.assetInfoList.push_back(std::make_shared<AssetInfo>("Bells", path, path, "OS/Base", std::vector<std::string>()));
    list.assetInfo.AddPack("base", pack);
    list.assetInfo.AddPack("base", {});
    list.BuildAssetMaps();
    return list;
}

TEST(AssetListTest, FindsAssetsAndBundles)
{
    const AssetList list = MakeList();
    const AssetList::Record bell = list.FindAsset("BELLS/bell.PNG");
    ASSERT_TRUE(bell);
    EXPECT_EQ(bell, list.assetInfo.assetInfoList[2]) << "The last one counts";
    EXPECT_EQ(list.FindAsset(bell->sourcePathHash), bell);
    EXPECT_EQ(list.FindAssetByShortName("bells/bell.png"), bell);
    EXPECT_FALSE(list.FindAssetByShortName("Bells/Bell.png"));
    // The record hidden by its duplicate still counts for the bundle.
    EXPECT_EQ(list.FindAllAssetInfoByBundle("BELLS").size(), 3);
    EXPECT_EQ(list.FindAssetInfoByBundle("os/base/bells"), list.assetInfo.assetInfoList[0]);
    EXPECT_EQ(list.assetInfo.packListIDs, std::vector<std::string>{"base"});
}

TEST(AssetListTest, OtherAssetsStandForMissingOnes)
{
    AssetList list = MakeList();
    // A rule applies to paths that start with the root followed by one of the slash lines,
    // whatever the case: horns/Loud.png matches Horns and /LOUD. The plain line at the start is
    // ignored. pipes/1.png goes to Horns/Loud.png, which is absent too, and from there to the
    // gong.
    list.BuildAssetFallbacks({"a comment", "fallback:Bells/Gong.png", "root:Horns", "/LOUD", "/soft", //
                              "fallback:Horns/Loud.png", "root:pipes", "/"});
    const auto find = [&](const char* path) {
        const AssetList::Record found = list.FindAsset(path);
        return found ? found->sourcePath : "";
    };
    EXPECT_EQ(find("horns/Loud.png"), "bells/gong.png");
    EXPECT_EQ(find("horns/other.png"), "");
    EXPECT_EQ(find("pipes/1.png"), "bells/gong.png") << "A fallback may have one itself";
    EXPECT_EQ(find(""), "");

    // These rules replace the former ones and send the path to itself; the search must end with
    // nothing.
    list.BuildAssetFallbacks({"fallback:Horns/Loud.png", "root:horns", "/"});
    EXPECT_EQ(find("horns/Loud.png"), "") << "But not for ever";
    EXPECT_THROW(list.BuildAssetFallbacks({"fallback:Bells/Gong.png"}), std::invalid_argument);
    EXPECT_THROW(list.BuildAssetFallbacks({"fallback:Bells/Gong.png", "root"}), std::invalid_argument);
}

TEST(AssetListTest, AddressesNameThePack)
{
    const LogCapture log;
    const AssetAddressMap map = AssetAddressMap::Parse(
        R"({"indexedPackIDs": ["base", "yard"], "assetAddresses": [{"h": 96354, "i": 1}, {"h": 97, "i": 7}, {"h": 98, "i": -1}]})");
    // The hash is taken of the lower-case name, multiplying by 31 and adding each character: a is
    // 97, ab 3105 and abc 96354.
    EXPECT_EQ(map.AssetPackID("Abc"), "yard");
    EXPECT_EQ(log.lines.size(), 0);
    // An index past the end, a negative one and an unlisted hash each log one error.
    for (const char* unknown : {"a", "b", "c"})
        EXPECT_EQ(map.AssetPackID(unknown), "") << unknown;
    EXPECT_EQ(log.Count(LogLevel::Error), 3);
}

TEST(AssetListTest, NamesThatLeadOutside)
{
    for (const char* path : {"", "..", "a/../../b", "/a", "a\\b"})
        EXPECT_FALSE(StaysInFolder(path)) << path;
    // Two dots matter only as a whole part of the path.
    EXPECT_TRUE(StaysInFolder("a/b..c/d"));
}

TEST(PlayerPatchSettingsTest, LocalPacksHaveVariants)
{
    World::Reset();
    const TemporaryPackageFolder package;
    const LogCapture log;
    const auto load = [&](std::string_view text) {
        Files::ReplaceInCache(package.path / "pps.json", text);
        PlayerPatchSettingsManager::LoadPatchSettings();
    };
    PlayerPatchSettingsManager::LoadPatchSettings();
    EXPECT_EQ(PlayerPatchSettingsManager::LocalPackCompressionVariant("a"), -1);
    load(R"({"localPackages": ["a", "b"], "localCompressionVariants": ["a:ultra", "c:app"]})");
    EXPECT_EQ(PlayerPatchSettingsManager::LocalPackCompressionVariant("a"), 2);
    // A local pack without an entry gets 3; a pack that isn't local gets -1, even if it has an
    // entry.
    EXPECT_EQ(PlayerPatchSettingsManager::LocalPackCompressionVariant("b"), 3);
    EXPECT_EQ(PlayerPatchSettingsManager::LocalPackCompressionVariant("c"), -1);
    // Wrong are a missing colon, an unknown variant and a pack named twice. Loading accepts them;
    // the error comes with the question, even if that is about another pack.
    for (const char* wrong : {"a", "a:small", "b:app"}) {
        load(fmt::format(R"({{"localPackages": ["a"], "localCompressionVariants": ["b:app", "{}"]}})", wrong));
        EXPECT_THROW(PlayerPatchSettingsManager::LocalPackCompressionVariant("a"), std::logic_error) << wrong;
    }
    EXPECT_EQ(log.lines.size(), 0);
    load("{");
    EXPECT_EQ(PlayerPatchSettingsManager::Get().localPackages.size(), 0);
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

} // namespace
