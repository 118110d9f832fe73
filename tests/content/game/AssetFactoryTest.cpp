/*
 * Loads models through factories and counts the references they leave behind. A key such as
 * "PF:models/A.json" names the kind of factory before the colon and its data after it, and a
 * factory belongs to one context. Loads and unloads are queued in the order of the calls, for a
 * single factory as for whole lists. A slow factory that writes down its calls makes that order
 * visible, while real models from an installed pack show the counts.
 */
#include "content/AssetManager.h"
#include "content/GameAssetManager.h"
#include "content/game/PrefabFactory.h"
#include "engine/Log.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/content/game/InstalledPack.h"

namespace
{

/// Each load takes two frames.
class SlowFactory final : public AssetFactoryBase
{
public:
    explicit SlowFactory(const std::string& data) : AssetFactoryBase(data), name(data) {}

    void BlockingUnload() override {}
    int LoadedRefs() const override { return loaded; }
    IGameAssetInstance* Instantiate() override { return nullptr; }
    IGameAssetInstance* InstantiateDisabled() override { return nullptr; }
    SceneObject* Prefab() const override { return nullptr; }
    void ApplyMaterialColours(IGameAssetInstance&, const std::string&) override {}
    PoolObject* WarmUpPool() override { return nullptr; }
    bool AssetExists() const override { return true; }
    void Release() override {}

    // Shared by the slow factories, so that the order between them shows as well. A load writes
    // "+" and the name when it starts, an unload "-" and the name.
    static inline Global<std::string> calls;

private:
    Task<> LoadAssets() override
    {
        *calls += "+" + name;
        co_await NextFrame{};
        co_await NextFrame{};
        // Counted only after both frames, so LoadedRefs tells a finished load from one that has
        // merely begun.
        ++loaded;
        if (name == "bad")
            throw std::runtime_error("a part is missing");
    }
    Task<> UnloadAssets() override
    {
        *calls += "-" + name;
        --loaded;
        co_return;
    }

    const std::string name;
    int loaded = 0;
};

class AssetFactoryTest : public testing::Test
{
protected:
    AssetFactoryTest()
    {
        for (const char* name : {"A", "B", "C", "D"})
            pack.WriteObject(fmt::format("models/{}.json", name), name, "MeshRenderer");
        pack.Bind();
        Manager().RegisterAssetFactory<SlowFactory>("SLOW");
    }

    static GameAssetManager& Manager() { return *GameAssetManager::Instance(); }
    static void Wait(const std::shared_ptr<ZubYieldInstruction>& handle)
    {
        // Gives up after 100 frames, so a handle that never finishes fails the test instead of
        // hanging it.
        for (int i = 0; i < 100 && handle->KeepWaiting(); ++i)
            World::Frame(0.01f);
        EXPECT_FALSE(handle->KeepWaiting());
    }
    static std::string TakeCalls() { return std::exchange(*SlowFactory::calls, ""); }
    /// Of the models A to D.
    static std::string References()
    {
        // One number for each model, so "1000" means that A has one reference and the others none.
        std::string references;
        for (const char* name : {"A", "B", "C", "D"})
            references += std::to_string(InstalledPack::References(fmt::format("models/{}.json", name)));
        return references;
    }
    static std::vector<std::string> Keys(std::string_view names)
    {
        std::vector<std::string> keys;
        // One letter is one model, and a repeated letter gives the same key twice: "AAB" asks for
        // A two times.
        for (const char name : names)
            keys.push_back(fmt::format("PF:models/{}.json", name));
        return keys;
    }

    const InstalledPack pack{R"("models")"};
    const LogCapture log;
};

TEST_F(AssetFactoryTest, AreSharedWithinAContext)
{
    const auto factory = Manager().GetAssetFactory("PF:models/A.json", "menu");
    EXPECT_EQ(Manager().GetAssetFactory("PF:models/A.json", "menu"), factory);
    EXPECT_NE(Manager().GetAssetFactory("PF:models/A.json", "mission"), factory);
    // The factory exists but is of another type, which gives null instead of a wrong cast. An
    // unregistered kind gives null too, whereas a key without a colon throws.
    EXPECT_EQ(Manager().GetAssetFactory<SlowFactory>("PF:models/A.json", "menu"), nullptr);
    EXPECT_EQ(Manager().GetAssetFactory("NEW:a", "menu"), nullptr);
    Manager().RegisterAssetFactory<SlowFactory>("NEW");
    EXPECT_NE(Manager().GetAssetFactory("NEW:a", "menu"), nullptr);
    EXPECT_THROW(Manager().RegisterAssetFactory<SlowFactory>("NEW"), std::invalid_argument);
    EXPECT_THROW(Manager().GetAssetFactory("models/A.json", "menu"), std::invalid_argument);

    EXPECT_EQ(Manager().GetFreeContextID("card"), "card0");
    EXPECT_EQ(Manager().GetFreeContextID("card"), "card1");
    // The number that was given back is handed out again before a higher one.
    Manager().FreeGearCardID("card0");
    EXPECT_EQ(Manager().GetFreeContextID("card"), "card0");
}

TEST_F(AssetFactoryTest, CopyTheirTemplate)
{
    const auto factory = Manager().GetAssetFactory("PF:models/A.json", "menu");
    // Before the load there is no template to copy, so the result is null. The early unload has
    // nothing to give back and must not push the count below zero.
    EXPECT_FALSE(factory->Instantiate());
    factory->Unload();
    Wait(factory->Load());
    IGameAssetInstance* copy = factory->Instantiate();
    ASSERT_TRUE(copy);
    EXPECT_EQ(ZubComponentExtensions::AssetInstance(copy->GetRoot().GetTransform()), copy);
    copy->Show(false);
    ASSERT_EQ(copy->Renderers().size(), 1);
    EXPECT_FALSE(copy->Renderers()[0]->IsEnabled());
    EXPECT_FALSE(factory->InstantiateDisabled()->GetRoot().IsActiveSelf());
    // The copy's root is passed as the parent, so the new object hangs below it.
    SceneObject* below = Helper::InstanceAsset(&copy->GetRoot(), AssetManager::FindAsset("models/A.json").get());
    EXPECT_EQ(below->GetTransform().GetParent(), &copy->GetRoot().GetTransform());

    // It never gives back what others hold.
    Wait(Manager().GetAssetFactory("PF:models/A.json", "mission")->Load());
    factory->Unload();
    // The second unload has no load of its own. If it counted, it would take the reference held by
    // "mission" and leave "0000".
    Wait(factory->Unload());
    EXPECT_EQ(References(), "1000");
    EXPECT_FALSE(factory->Instantiate());
}

TEST_F(AssetFactoryTest, LoadAndUnloadInTheOrderOfTheCalls)
{
    const auto factory = Manager().GetAssetFactory("SLOW:a", "menu");
    const auto handle = factory->Load();
    factory->Unload();
    factory->Load();
    // The first load starts within the call. The unload and the second load wait for it.
    EXPECT_EQ(TakeCalls(), "+a");
    // The first handle waits for the whole queue: a count of 1 after "-a+a" means that the second
    // load has finished too.
    Wait(handle);
    EXPECT_EQ(TakeCalls(), "-a+a");
    EXPECT_EQ(factory->LoadedRefs(), 1);

    // An exception in a load is logged, and the handle still finishes, so nobody waits for ever.
    Wait(Manager().GetAssetFactory("SLOW:bad", "menu")->Load());
    EXPECT_TRUE(log.Has("a part is missing", LogLevel::Error));

    // So do lists: the second load comes after the first, and an unload after both.
    TakeCalls();
    const auto first = Manager().DeltaLoadFactoryAssets("first", "mission", false, {"SLOW:x", "SLOW:y"});
    const auto second = Manager().DeltaLoadFactoryAssets("second", "mission", false, {"SLOW:y", "SLOW:z"});
    const auto release = Manager().ReleaseFactoryAssets("mission");
    // The second list is queued and has not begun, so it has no assets yet.
    EXPECT_EQ(second->AssetList().size(), 0);
    Wait(release);
    // The first list loads x and y. The second gives back x, takes y and z, and only then gives
    // back the first list's y, so y is held throughout. The release ends with y and z.
    EXPECT_EQ(TakeCalls(), "+x+y-x+y+z-y-y-z");
    EXPECT_EQ(first->returnParam.hardLoads, 2);
    EXPECT_FALSE(Manager().ReleaseFactoryAssets("other")->KeepWaiting());
}

TEST_F(AssetFactoryTest, LoadersChangeOnlyWhatDiffers)
{
    const struct {
        std::string_view before, after;
        bool merge;
        std::string references;
        int hardLoads, hardUnloads;
    } cases[] = {
        {"", "ABC", false, "1110", 3, 0}, {"ABC", "BCD", false, "0111", 1, 1}, {"ABC", "BCD", true, "1111", 1, 0},
        {"ABC", "", false, "0000", 0, 3}, {"AAB", "A", false, "1000", 0, 1},   {"AAB", "B", false, "0100", 0, 1},
        {"A", "BB", false, "0200", 1, 1},
    };
    // The hard counts are for assets, not references: going from "A" to "BB" leaves "0200" but is
    // one hard load and one hard unload. From "ABC" to "BCD" only D is loaded and only A dropped,
    // and with merge A stays.
    for (const auto& [before, after, merge, references, hardLoads, hardUnloads] : cases) {
        SCOPED_TRACE(fmt::format("{} {}", before, after));
        // A context of its own keeps the cases apart, as a loader compares with what its context
        // already holds.
        const std::string context = fmt::format("{} {} {}", before, after, merge);
        Wait(Manager().DeltaLoadFactoryAssets("before", context, false, Keys(before)));
        const auto loader = Manager().DeltaLoadFactoryAssets("after", context, merge, Keys(after));
        Wait(loader);
        EXPECT_EQ(References(), references);
        EXPECT_EQ(loader->returnParam.hardLoads, hardLoads);
        EXPECT_EQ(loader->returnParam.hardUnloads, hardUnloads);
        Wait(Manager().ReleaseFactoryAssets(context));
        EXPECT_EQ(References(), "0000");
    }

    // An unknown kind is logged and left out, and the rest of the list still loads.
    const auto loader = Manager().LoadFactoryAssets("mixed", "menu", {"PF:models/A.json", "??:a"});
    Wait(loader);
    EXPECT_TRUE(log.Has("there is no factory for \"??:a\"", LogLevel::Error));
    EXPECT_EQ(loader->AssetList(), Keys("A"));
    EXPECT_THROW(Manager().DeltaLoadFactoryAssets("odd", "odd", false, {"no key"}), std::invalid_argument);
    // The list that threw must not stay in the queue of its context, or this release would wait in
    // vain.
    Wait(Manager().ReleaseFactoryAssets("odd"));
    Wait(Manager().DeltaLoadFactoryAssets("mission", "mission", false, Keys("AB")));
    // "menu" still holds A, so the counts stand at "2100". The boot gives back what "mission"
    // loaded, which leaves "1000".
    const TaskHandle boot = World::StartTask(Manager().OnBootStart(1));
    while (boot.IsRunning())
        World::Frame(0.01f);
    EXPECT_EQ(References(), "1000") << "What others have loaded stays";
}

} // namespace
