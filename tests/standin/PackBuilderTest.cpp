/*
 * Builds packs from a folder of assets and publishes them as versions for games to download.
 * PackBuilder sorts the folders into bundles and notes which others each asset needs;
 * PublishedPacks compares the result with what the server's folder already has and adds a version
 * if something differs. What was published lives in that folder alone, so a new object goes on
 * where the last one stopped. The tests change single assets and look at the version map and the
 * sizes of the files.
 */
#include "standin/packs/PackBuilder.h"

#include <future>
#include <random>

#include "content/AssetList.h"
#include "data/Archive.h"
#include "data/ZubJson.h"
#include "engine/NumberText.h"
#include "server/BundleVersion.h"
#include "standin/packs/PublishedPacks.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

class PackBuilderTest : public testing::Test
{
protected:
    // A chain across two packs: the scene needs the gate's template, and the template needs a
    // material of the other pack.
    PackBuilderTest()
    {
        Write("packs.json", R"({"base": ["materials"], "yard": ["templates", "scenes"]})");
        Write("materials/Red.json", R"({"class": "Material"})");
        Write("templates/Gate.json", R"({"components": {"MeshRenderer": {"materials": ["materials/Red.json"]}}})");
        Write("templates/Gate.svg", "the build makes a picture of it");
        Write("scenes/Yard.json", R"([{"template": "templates/Gate.json"}])");
    }

    void Write(const char* path, std::string_view text) const { Files::ReplaceInCache(content.path / path, text); }
    // A new object each time, as if the server had been started again; it knows earlier versions
    // from the folder.
    std::vector<std::string> Publish() const { return PublishedPacks(content.path, server.path).GetVersionMap(); }
    // Looks into the folder of version 4, so it has a meaning only after four versions have been
    // published.
    auto GetSize(const std::string& file) const { return std::filesystem::file_size(server.path / "4/patches" / file); }

    const TemporaryFolder content;
    const TemporaryFolder server;
};

TEST_F(PackBuilderTest, TellsWhichBundlesAnAssetNeeds)
{
    const ContentPacks packs = PackBuilder::MakePacks(content.path, "os");
    AssetList list = ZubJson::ToObject<ContentPackage>(packs.at("yard").at("contentinfo.txt"), ZubJson::JsonLib::VantorJson).assetList;
    // FindAsset searches the maps that this builds from the list.
    list.BuildAssetMaps();
    const AssetList::Record scene = list.FindAsset("scenes/Yard.json");
    ASSERT_TRUE(scene);
    EXPECT_EQ(scene->NormalisedBundlePath(), "os/yard/scenes.bundle");
    // The material is needed only through the template, yet it is listed; the scene's own bundle
    // isn't.
    EXPECT_EQ(scene->dependencyBundles, (std::vector<std::string>{"os/base/materials.bundle", "os/yard/templates.bundle"}));
    const auto templates = ReadArchive(packs.at("yard").at("templates.bundle"));
    // Two files lie in that folder, but the picture isn't packed.
    ASSERT_EQ(templates.size(), 1);
    EXPECT_EQ(templates[0].path, "templates/Gate.json");

    // A folder in two packs would leave open which bundle its assets come from, so it is refused.
    Write("packs.json", R"({"base": ["materials"], "yard": ["materials"]})");
    EXPECT_THROW(PackBuilder::MakePacks(content.path, "os"), std::runtime_error);
}

TEST_F(PackBuilderTest, ServersThatBeginAtOncePublishOneVersion)
{
    std::vector<std::future<std::vector<std::string>>> published;
    // launch::async gives each call a thread of its own; the default policy could run them one
    // after the other at get() and prove nothing.
    for (int i = 0; i < 4; ++i)
        published.push_back(std::async(std::launch::async, [&] { return Publish(); }));
    for (auto& versions : published)
        EXPECT_EQ(versions.get(), std::vector{ToText(GetBundleVersionCode()) + "|00000:000001"});
}

TEST_F(PackBuilderTest, PublishesOnlyWhatHasChanged)
{
    std::string noise(10000, ' '); // It can't be packed.
    // The generator has its default seed, so the noise is the same in each run.
    std::ranges::generate(noise, std::mt19937());
    Write("materials/Noise.png", noise);
    const std::string game = ToText(GetBundleVersionCode());
    using Versions = std::vector<std::string>;
    EXPECT_EQ(Publish(), Versions{game + "|00000:000001"});
    // Nothing has changed in between, so the version stays at 1.
    EXPECT_EQ(Publish(), Versions{game + "|00000:000001"});
    // Three changes make the versions 2, 3 and 4.
    for (const char* colour : {"red", "green", "blue"}) {
        Write("materials/Red.json", fmt::format(R"({{"class": "Material", "colour": "{}"}})", colour));
        Publish();
    }
    // The whole content, and patches from the two versions before the newest. Whoever has version
    // 1 finds no patch and takes the whole.
    EXPECT_EQ(Publish(), (Versions{game + "|00000:000004", game + "|000002:000004", game + "|000003:000004"}));
    EXPECT_GT(GetSize("Tav_linux/000000_000004_00/base/01/0000_0000.zub"), 10000);
    // The noise alone has 10000 bytes, so a patch this small can't contain it and has just the
    // changed material.
    EXPECT_LT(GetSize("Tav_linux/000002_000004_00/base/01/0000_0000.zub"), 200);
    EXPECT_LT(GetSize("Tav_linux/000003_000004_00/yard/01/0000_0000.zub"), 20) << "Nothing has changed there";
    EXPECT_FALSE(std::filesystem::exists(server.path / "1")) << "Nobody is told of it any more";
}

} // namespace
