/*
 * Takes the asset manager through the life of its assets, with packs built afresh for each test:
 * binding, loading, counting references, unloading and dealing with failures. An asset is reached
 * through a counted reference that the manager keeps for its path; loading it also opens the
 * bundle it lies in and those it depends on, which have counts of their own. Packs must be bound
 * before anything is found in them. Loading ends within the call unless asyncLoading is set or a
 * bundle has to be tried again; then the test must run frames by hand.
 */
#include "content/AssetManager.h"

#include "content/AssetBlob.h"
#include "content/AssetBundleRef.h"
#include "core/Core.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Time.h"
#include "engine/graphics/Material.h"
#include "standin/packs/PackBuilder.h"
#include "tests/engine/Machine.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

/// Two packs are installed: "base" with the bundle bells, and "yard" with gates, which refer to a bell, and scenes.
class AssetManagerTest : public testing::Test
{
protected:
    AssetManagerTest()
    {
        World::Reset();
        WriteContent("packs.json", R"({"base": ["Bells"], "yard": ["gates", "scenes"]})");
        // The references form a chain from Yard to Gate to Bell that crosses from one pack into
        // the other, so dependencies between packs are covered.
        WriteObject("Bells/Bell.json", "Bell", "");
        WriteObject("Bells/Gong.json", "Gong", "");
        WriteObject("gates/Gate.json", "Gate", "Bells/Bell.json");
        WriteObject("scenes/Yard.json", "Yard", "gates/Gate.json");
        for (const auto& [pack, files] : PackBuilder::MakePacks(content.path, platform))
            for (const auto& [path, file] : files)
                Files::ReplaceInCache(GetFolder(pack) / path, file);
    }

    void WriteContent(const char* path, std::string_view text) const { Files::ReplaceInCache(content.path / path, text); }
    void WriteObject(const char* path, std::string_view name, std::string_view reference) const
    {
        // Doubled braces are literal ones for fmt; the two single pairs take the object's name and
        // the path its Machine refers to.
        constexpr const char* document = R"({{"root": true, "g": [{{"n": "{}", "c": [{{"t": "Machine", "p": {{"self": "{}"}}}}]}}]}})";
        WriteContent(path, fmt::format(document, name, reference));
    }
    std::filesystem::path GetFolder(const std::string& pack) const { return folder.path / "StreamingAssets" / platform / pack; }
    static AssetManager& Manager() { return *AssetManager::Instance(); }
    // Hides the global Bind inside the tests, which is why they make callbacks with ::Bind.
    static void Bind(const std::vector<std::string>& packs) { Manager().BindContent(packs, false); }

    /// So many references each bundle has, and whether it is open.
    static std::string DescribeBundles()
    {
        std::string bundles;
        // Bundles whose count fell to 0 stay in the array, so the expected texts still name them,
        // without "open".
        for (const auto& bundle : Manager().BundleRefArray())
            bundles += fmt::format("{} {}{}, ", bundle->BundleName(), bundle->RefCount(), bundle->Bundle() ? " open" : "");
        return bundles;
    }

    const std::string platform = AssetManager::ResolveContentPlatform();
    const TemporaryPackageFolder package; ///< empty, so that all comes from the packs
    const TemporaryFolder content;
    const TemporaryPersistentFolder folder;
    const LogCapture log;
};

TEST_F(AssetManagerTest, LoadsAssetsWithWhatTheyReferTo)
{
    Bind({"base", "yard"});
    std::string called;
    const auto note = [&](const char* who) {
        return ::Bind([&called, who](AssetRef& asset) { called += who + std::to_string(asset.Loaded()); });
    };
    const auto gate = AssetManager::LoadAsset("gates/GATE.json", note("a"), false);
    const Ref<SceneObject> original = gate->GetAsset<SceneObject>();
    ASSERT_TRUE(original);
    EXPECT_EQ(original->GetName(), "Gate");
    EXPECT_EQ(original->RequireComponent<Machine>().self->GetName(), "Bell");
    EXPECT_FALSE(gate->GetAsset<Material>());
    // The asset is there already, so the same reference comes back and the callback runs at once.
    // Only the reference's own count rises, not that of its bundle.
    EXPECT_EQ(AssetManager::LoadAsset("Gates/Gate.json", note("b"), true), gate);
    EXPECT_EQ(called, "a1b1") << "Each once, and within the call";
    const auto gong = AssetManager::LoadAsset("bells/Gong.json", false);
    EXPECT_EQ(DescribeBundles(), "gates.bundle 1 open, bells.bundle 2 open, ");

    // Gate was loaded twice, so the first unload only lowers its count. The second frees the
    // object and gives back the bundles; bells stays open for the gong.
    EXPECT_FALSE(gate->UnloadAsset());
    EXPECT_TRUE(original);
    EXPECT_TRUE(AssetManager::UnloadAsset("gates/gate.json"));
    EXPECT_FALSE(AssetManager::UnloadAsset(gate)) << "More often than it was loaded";
    EXPECT_FALSE(original);
    EXPECT_FALSE(gate->Loaded());
    EXPECT_EQ(DescribeBundles(), "gates.bundle 0, bells.bundle 1 open, ");
    EXPECT_TRUE(gong->GetAsset<SceneObject>());
    AssetManager::LoadAsset("gates/Gate.json", false);
    EXPECT_TRUE(gate->GetAsset<SceneObject>());
}

TEST_F(AssetManagerTest, LoadsBesideTheFrames)
{
    Bind({"base", "yard"});
    Manager().asyncLoading = true;
    std::string called;
    const auto note = ::Bind([&](AssetRef& asset) { called += asset.Asset() ? "asset " : "nothing "; });
    const auto gate = AssetManager::LoadAsset("gates/Gate.json", note, true);
    AssetManager::LoadAsset("gates/Gate.json", note, false);
    const auto gong = AssetManager::LoadAsset("bells/Gong.json", note, true);
    EXPECT_FALSE(gate->Loaded());
    // The gong is given back before it has come. Its callback still runs, with nothing and before
    // the others, and its hold on the bundle is released.
    EXPECT_TRUE(gong->UnloadAsset());
    while (gate->KeepWaiting() || gong->KeepWaiting())
        World::Frame(0);
    EXPECT_EQ(called, "nothing asset asset ");
    EXPECT_EQ(DescribeBundles(), "gates.bundle 1 open, bells.bundle 1 open, ");
    gate->UnloadAsset();
    EXPECT_TRUE(gate->UnloadAsset());
    EXPECT_EQ(DescribeBundles(), "gates.bundle 0, bells.bundle 0, ");

    const auto bundle = AssetManager::LoadBundle("bells.bundle");
    EXPECT_TRUE(bundle->Loaded());
    EXPECT_TRUE(bundle->Unload());
    EXPECT_FALSE(AssetManager::LoadBundle("horns.bundle"));
}

TEST_F(AssetManagerTest, LooksAgainOnceAPackIsBound)
{
    // Nothing is bound, yet a reference comes back: it counts as loaded, with an error. The next
    // load after binding fills the same one and clears the error.
    const auto gate = AssetManager::LoadAsset("gates/Gate.json", false);
    EXPECT_TRUE(log.Has("Filelist is null", LogLevel::Error));
    EXPECT_TRUE(gate->Loaded() && gate->Error() && gate->MissingAsset());
    EXPECT_FALSE(Assets::Load<SceneObject>("Bells/Bell.json"));
    Bind({"base", "yard"});
    EXPECT_EQ(AssetManager::LoadAsset("gates/Gate.json", false), gate);
    EXPECT_TRUE(gate->Asset());
    EXPECT_FALSE(gate->Error());
    EXPECT_TRUE(Assets::Load<SceneObject>("Bells/Bell.json"));

    // The gate stays with those who have it.
    Bind({"base"});
    // Binding replaces the list, which no longer has the gate, but the loaded reference can still
    // be found by its path.
    EXPECT_FALSE(AssetManager::AssetExists("gates/Gate.json"));
    EXPECT_TRUE(AssetManager::FindAsset("gates/Gate.json")->Asset());
    EXPECT_TRUE(Manager().ContentPacksBound({"base", "yard"}));
}

TEST_F(AssetManagerTest, TriesABundleAgain)
{
    Bind({"base", "yard"});
    std::filesystem::remove(GetFolder("yard") / "gates.bundle");
    // Two further tries, 500 milliseconds apart, make about one second; the waits end at whole
    // frames of 0.1, hence 1.1 with some tolerance.
    Manager().SetBundleRetries(2, 500);
    Manager().SetNullBundleDiagnosticLevel(2);
    const auto gate = AssetManager::LoadAsset("gates/Gate.json", false);
    const double begin = Time::unscaledTime;
    while (!gate->Loaded())
        World::Frame(0.1f);
    EXPECT_NEAR(Time::unscaledTime - begin, 1.1, 0.15);
    EXPECT_TRUE(gate->Error());
    // A load after the final failure must not start the tries again, and the whole series logs the
    // absent file once.
    AssetManager::LoadAsset("gates/Gate.json", false);
    EXPECT_EQ(std::ranges::count_if(log.lines, [](const auto& line) { return line.second.find("FILE NOT FOUND!") != line.second.npos; }),
              1);
    EXPECT_TRUE(log.Has("[AMGR] NullBundleDiagnostics - scenes.bundle "));
}

TEST_F(AssetManagerTest, LeavesAssetsOfClosedBundlesUntilThereIsTime)
{
    Bind({"base", "yard"});
    const auto gate = AssetManager::LoadAsset("gates/Gate.json", false);
    const Ref<Object> original = gate->Asset();
    // Closes the bundles but keeps their counts, as the asset is still in use.
    gate->UnloadCompressedData();
    EXPECT_EQ(DescribeBundles(), "gates.bundle 1, bells.bundle 1, ");
    const auto unloadUnused = [] {
        const TaskHandle task = World::StartTask(Core::UnloadUnusedAssets());
        while (task.IsRunning())
            World::Frame(0);
    };
    unloadUnused();
    EXPECT_TRUE(original);
    // In the first test the object went at once, as its bundle was open. Here the bundle is
    // closed, so the object remains until unused assets are cleared.
    gate->UnloadAsset();
    EXPECT_TRUE(original);
    unloadUnused();
    EXPECT_FALSE(original);
}

TEST_F(AssetManagerTest, ScenesAreLoadedByTheirName)
{
    Bind({"base", "yard"});
    const auto scene = AssetManager::LoadAsset("scenes/Yard.json", false);
    // A scene yields no asset, and that is no error: loading it makes its bundle available, and
    // Scene::Load then finds it by name.
    EXPECT_TRUE(scene->Loaded() && !scene->Asset() && !scene->Error());
    const auto load = Scene::Load("Yard", SceneLoadMode::Replace);
    while (!load->IsDone())
        World::Frame(0);
    EXPECT_EQ(World::FindSceneObject("Yard")->RequireComponent<Machine>().self->GetName(), "Gate");
}

TEST_F(AssetManagerTest, BlobsAreLoadedTogether)
{
    Bind({"base"});
    // The horn is in no pack and the last path differs from the first only in case, so two assets
    // remain.
    const auto blob =
        std::make_shared<AssetBlob>(std::vector<std::string>{"bells/Bell.json", "bells/Horn.json", "bells/Gong.json", "BELLS/bell.json"});
    EXPECT_EQ(blob->NumAssets(), 2);
    EXPECT_TRUE(blob->Compare(AssetBlob({"bells/Gong.json", "bells/Bell.json"})));
    int calls = 0;
    blob->onLoadedCallback = ::Bind([&](AssetBlob& loaded) { calls += loaded.Loaded() && loaded.GetAssetRef("bells/gong.json"); });
    World::StartTask(blob->LoadAndYield(false));
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(DescribeBundles(), "bells.bundle 2 open, ");
    blob->Unload();
    EXPECT_EQ(DescribeBundles(), "bells.bundle 0, ");

    // A screen is left while they load, and comes again.
    Manager().asyncLoading = true;
    // The first round is given up while it loads, and the second asks for the same assets. The
    // first must neither call back nor keep references, so calls goes from 1 to 2 and not to 3.
    for (const bool isFirst : {true, false}) {
        blob->AddAssets({"bells/Bell.json", "bells/Gong.json"});
        World::StartTask(blob->LoadAndYield(true));
        if (isFirst)
            blob->Unload();
    }
    while (!blob->Loaded())
        World::Frame(0);
    // Gives tasks that still wait a turn, so that a late extra call would be counted.
    World::Frame(0);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(DescribeBundles(), "bells.bundle 2 open, ");
}

TEST_F(AssetManagerTest, NoticesDamageInsideABundle)
{
    const std::filesystem::path file = GetFolder("base") / "bells.bundle";
    std::string bundle = Files::Read(file).value();
    // Turns the G into an F. The test then asks for the bell, which shows that damage to one
    // object spoils the whole bundle.
    bundle[bundle.find("Gong")] ^= 1;
    for (const bool isInstalled : {false, true}) { // At first it is still being patched.
        // The version file marks the pack as installed. Only then is the damaged bundle deleted;
        // before, it is left alone.
        if (isInstalled)
            Files::ReplaceInCache(GetFolder("base") / "_pver_.ver", "000001");
        Files::ReplaceInCache(file, bundle);
        Bind({"base"});
        const auto bell = AssetManager::LoadAsset("bells/Bell.json", false);
        EXPECT_TRUE(bell->Error());
        bell->UnloadAsset();
        EXPECT_EQ(std::filesystem::exists(file), !isInstalled);
    }
    Manager().ClearDeployedContentPacks();
    EXPECT_TRUE(Manager().IsContentPackDamaged("base")) << "The next boot installs it anew";
}

TEST_F(AssetManagerTest, BindsOnlyWhatMakesSense)
{
    const std::string good = Files::Read(GetFolder("base") / "contentinfo.txt").value();
    // Changes the first occurrence in a copy. If the part isn't there, replace throws, so a
    // changed format can't go unnoticed.
    const auto replace = [&](std::string_view part, std::string_view replacement) {
        std::string text = good;
        return text.replace(text.find(part), part.size(), replacement);
    };
    // Refused are another system version or none, a cut or null description, and a bundle or
    // folder that leads outside. An unknown field is ignored, and as the last case it leaves the
    // bell bound for the checks after the loop.
    const struct {
        std::string description;
        bool isBound;
    } cases[] = {
        {replace("contentSystemVersion\":1", "contentSystemVersion\":2"), false},
        {replace("contentSystemVersion\"", "other\""), false},
        {good.substr(0, good.size() / 2), false},
        {"null", false},
        {replace("bells.bundle", "../../bells.bundle"), false},
        {replace(platform + "/base", "/etc"), false},
        {replace("{", "{\"new\": 1, "), true},
    };
    for (const auto& [description, isBound] : cases) {
        Files::ReplaceInCache(GetFolder("base") / "contentinfo.txt", description);
        Bind({"base"});
        EXPECT_EQ(AssetManager::AssetExists("bells/Bell.json"), isBound) << description;
    }
    // Without bundles BindContent refuses and leaves what is bound as it was.
    Manager().useAssetBundles = false;
    EXPECT_FALSE(Manager().BindContent({"yard"}, false));
    EXPECT_TRUE(AssetManager::AssetExists("bells/Bell.json"));
}

} // namespace
