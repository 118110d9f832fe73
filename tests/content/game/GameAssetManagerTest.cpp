/*
 * The fixture writes small JSON prefabs and animator controllers into a folder, installs them as a
 * bound pack, and hands the tests the tuning constants and the captured log. A test typically
 * starts a request on GameAssetManager, pumps world frames until its handle stops waiting, and
 * then checks the result, the reference counts or the logged errors. The constants are shared with
 * the manager, so changing them between calls is how a test changes what the manager loads. The
 * last test stands apart: it builds a GameResourceHolder in the scene by hand and needs no pack.
 */
#include "content/GameAssetManager.h"

#include "content/ProgressData.h"
#include "content/game/AnimResourceHolder.h"
#include "core/GameResourceHolder.h"
#include "core/Layers.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/animation/AnimatorController.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/ShaderVariantCollection.h"
#include "engine/platform/Device.h"
#include "engine/platform/MessageBox.h"
#include "server/RequestHandle.h"
#include "tests/content/game/InstalledPack.h"
#include "timeline/TimelineTransformProxy.h"
#include "tuning/MetaConsts.h"
#include "ui/text/TextManager.h"

namespace
{

// Members are initialised in the order of their declaration and before the constructor body. So
// the pack resets the world first, and the reference to the constants is taken after that.
class GameAssetManagerTest : public testing::Test
{
protected:
    GameAssetManagerTest()
    {
        for (const char* type : {"GoldChest", "ChestCommon"})
            pack.WriteObject(fmt::format("Assets/Content/Base/Interface/Chests/PrefabsNew/PF_CON_{}.prefab", type), type);
        // Both holders have the key "Idle", and each has one more key of its own, "Men" or "Guns".
        // The shared key is what gives a duplicate once both are loaded.
        for (const char* suffix : {"Men", "Guns"}) {
            // Doubled braces are literal ones to fmt, and {0} puts the suffix in several times.
            const std::string components = fmt::format(R"([{{"t": "AnimResourceHolder", "i": 2, "p": {{"animControllerData": [
                    {{"key": "Idle", "controller": "Assets/Idle{0}.json"}}, {{"key": "{0}", "controller": "Assets/Idle{0}.json"}}]}}}}])",
                                                       suffix);
            pack.Write(GameAssetManager::AnimatorAssetPath(suffix),
                       fmt::format(R"({{"root": true, "g": [{{"n": "{}", "i": 1, "c": {}}}]}})", suffix, components));
            pack.Write(fmt::format("Assets/Idle{}.json", suffix), R"({"class": "AnimatorController"})");
        }
        pack.WriteObject("Assets/Resources.prefab", "Resources", "GameResourceHolder");
        // Must come after all the writes, since the packs are made from what lies in the folder at
        // this moment.
        pack.Bind();
    }

    static GameAssetManager& Manager() { return *GameAssetManager::Instance(); }
    static void Wait(const std::shared_ptr<ZubYieldInstruction>& handle)
    {
        // At most 100 frames, one second of world time, so that a request that never ends fails
        // the test instead of hanging it.
        for (int i = 0; i < 100 && handle->KeepWaiting(); ++i)
            World::Frame(0.01f);
        EXPECT_FALSE(handle->KeepWaiting());
    }

    // The inner quotes belong to the text: it is put between the brackets of a JSON list.
    const InstalledPack pack{R"("Assets")"};
    const LogCapture log;
    MetaConsts& consts = *MetaConstsManager::metaConsts;
};

TEST_F(GameAssetManagerTest, FindsAnimatorControllersOfAllPacks)
{
    // "Missing" has no holder in the pack. The request must end all the same and still deliver the
    // controllers of "Men".
    consts.animContentPacks = {"Men", "Missing"};
    Wait(Manager().LoadAnimators());
    // The key was written as "Idle". Lookups ignore case, as "idle" here and "IDLE" below show.
    const AnimatorController* idle = Manager().AnimController("idle");
    ASSERT_TRUE(idle);
    EXPECT_FALSE(Manager().AnimController("guns"));
    // Loading again after the list has grown adds the new pack to those already there.
    consts.animContentPacks.push_back("Guns");
    Wait(Manager().LoadAnimators());
    EXPECT_TRUE(Manager().AnimController("guns"));
    EXPECT_EQ(Manager().AnimController("IDLE"), idle) << "The first one stays";
    EXPECT_TRUE(log.Has("[ANIM] Duplicate key IDLE in animcontroller map (adding from) Guns", LogLevel::Error));
    // A repeated call has nothing to wait for, although "Missing" is still listed and was never
    // found.
    EXPECT_FALSE(Manager().LoadAnimators()->KeepWaiting());
    // Nothing is expected of the result; the call only has to get through the loaded controllers.
    World::FindObject<AnimResourceHolder>()->WarmUpAnimControllers();
}

TEST_F(GameAssetManagerTest, ShowsChests)
{
    SceneObject& node = SceneObject::Create("Node");
    SceneObject& hand = SceneObject::Create("Hand", &node.GetTransform());
    // "Child" is the child that WriteObject gives each prefab, so the proxy has something to move
    // to the place of the hand.
    hand.AddComponent<TimelineTransformProxy>().targetName = "Child";
    hand.GetTransform().SetPosition({1, 2, 3});
    const auto gold = Manager().LoadAndInstantiateChest("GoldChest", node, Layers::ZubUI_3D);
    // No prefab exists for "Other", so ChestCommon is shown in its place. Both requests are under
    // way before either is waited for.
    const auto unknown = Manager().LoadAndInstantiateChest("Other", node, Layers::ZubUI_3D);
    Wait(gold);
    Wait(unknown);
    // One more frame with both chests in the scene, so that the proxy has had its turn before the
    // position is read.
    World::Frame(0.01f);
    ASSERT_TRUE(gold->returnParam && unknown->returnParam);
    EXPECT_EQ(gold->returnParam->GetTransform().GetParent(), &node.GetTransform());
    EXPECT_EQ(gold->returnParam->GetLayer(), static_cast<int>(Layers::ZubUI_3D));
    EXPECT_EQ(unknown->returnParam->GetTransform().GetChildren()[0]->GetPosition(), Vector3(1, 2, 3));
    const std::string standard = "Assets/Content/Base/Interface/Chests/PrefabsNew/PF_CON_ChestCommon.prefab";
    EXPECT_EQ(InstalledPack::References(standard), 1);
    // The release takes the name that was asked for, "Other", and still gives back the reference
    // to the ChestCommon prefab: 1 becomes 0.
    GameAssetManager::ReleaseChest("Other");
    EXPECT_EQ(InstalledPack::References(standard), 0);

    // Unlike chests, a card pack has no substitute here: the request ends with an empty result and
    // an error that names the prefab.
    const auto missing = Manager().LoadAndInstantiateCardPack("Bronze", node, Layers::ZubUI_3D);
    Wait(missing);
    EXPECT_FALSE(missing->returnParam);
    EXPECT_TRUE(log.Has("PF_Bronze.prefab", LogLevel::Error));
}

TEST_F(GameAssetManagerTest, LoadsSingletonsOnce)
{
    const auto load = [](const char* path) { Wait(Manager().LoadSingletonAsset<GameResourceHolder>(path, true)); };
    // A failed load leaves no valid reference behind and doesn't keep a later load from
    // succeeding.
    load("Assets/None.prefab");
    EXPECT_TRUE(log.Has("There is no template Assets/None.prefab", LogLevel::Error));
    EXPECT_FALSE(Manager().ValidSingletonAssetRef<GameResourceHolder>());
    load("Assets/Resources.prefab");
    load("Assets/Resources.prefab");
    EXPECT_TRUE(Manager().ValidSingletonAssetRef<GameResourceHolder>());
    EXPECT_TRUE(GameResourceHolder::Instance());
    // A second instance from the repeated load would make this 2.
    EXPECT_EQ(SingletonGlobals::GetRoot().GetComponentsInChildren<GameResourceHolder>(true).size(), 1);
}

TEST_F(GameAssetManagerTest, KnowsWhichPacksTheServerWants)
{
    using Packs = std::vector<std::string>;
    consts.bootContentPacks = {"common"};
    consts.animContentPacks = {"anim1", "a"};
    consts.regionContentPacks = {"r1:a+b", "r2:b+c"};
    // Regions come first, then boot packs, then animation packs, and a repeated name keeps its
    // first place. So "b" of r2 is dropped after r1 gave it, and "a" of the animation packs is
    // dropped too, which leaves "anim1" last.
    EXPECT_EQ(Manager().AllContentPacks(), (Packs{"a", "b", "c", "common", "anim1"}));
    EXPECT_EQ(Manager().RegionContentPacks("r2"), (Packs{"b", "c"}));
    EXPECT_TRUE(Manager().RegionContentPacks("r3").empty());
    // The first wrong entry names region r1 a second time, the other has no colon and so no packs.
    for (const char* wrong : {"r1:d", "r3"}) {
        World::StartTask(Manager().OnBootStart(0)); // Each boot reads the constants anew.
        // Setting the constants after the boot call is early enough: they are read when
        // AllContentPacks asks for them, and that call throws.
        consts.regionContentPacks = {"r1:a", wrong};
        EXPECT_THROW(Manager().AllContentPacks(), std::invalid_argument);
    }
    EXPECT_FALSE(GameAssetManager::BindAssetAddressMaps()->KeepWaiting()) << "This build has no patches";
}

TEST_F(GameAssetManagerTest, AsksBeforeLargeDownloads)
{
    TextManager::Load(
        {{"PATCHERR_BODY_SizeCheck", "Load <DATASIZE>?"}, {"TX_DLC_Progress", "Loading <STAT>"}, {"TX_UNITSVALUE_Percent", "<VALUE>%"}},
        "en");
    consts.carrierDataCheckLimitMb = 1.5f;
    // 1.5 MB in bytes: 1.5 * 1024 * 1024 = 1536 * 1024 = 1,572,864.
    constexpr std::int64_t limit = 1536 * 1024;
    Device::pretendedNetwork = Network::Local;
    EXPECT_FALSE(GameAssetManager::CarrierDataSizeCheck(100 * limit, true)->KeepWaiting());
    Device::pretendedNetwork = Network::Mobile;
    // The limit itself already counts as too large: one byte less passes without a question, while
    // exactly the limit asks.
    EXPECT_FALSE(GameAssetManager::CarrierDataSizeCheck(limit - 1, true)->KeepWaiting());
    for (const int answer : {0, 1}) {
        const auto question = GameAssetManager::CarrierDataSizeCheck(limit, true);
        ASSERT_TRUE(MessageBox::GetTop());
        EXPECT_EQ(MessageBox::GetTop()->text, "Load 1.5?");
        MessageBox::Answer(answer);
        Wait(question);
        EXPECT_EQ(question->returnParam, answer);
    }
    // With false there is nothing to choose, so the box has a single button. Nobody answers it,
    // which keeps it on top for the next line.
    GameAssetManager::CarrierDataSizeCheck(limit, false);
    EXPECT_EQ(MessageBox::GetTop()->buttons.size(), 1);

    ProgressData data;
    // OnProfileReady has to run after the constant is set, as the manager takes up the experiment
    // there.
    const auto text = [&](const char* experiment) {
        consts.exp07Data = MetaABTestString(JsonValue(experiment));
        World::StartTask(Manager().OnProfileReady(0));
        return Manager().ResolveProgressText(data);
    };
    EXPECT_EQ(text("pct"), "Loading 0%");
    data.AddProgressGroup("DLC", "pack");
    data.SetGroupDataSize("pack", 8 << 20);
    // 3/8 of 8 MB is 3 MB, or 37.5 percent, which is cut to 37 and not rounded up.
    data.SetProgress("pack", 3 / 8.f);
    EXPECT_EQ(text("pct"), "Loading 37%");
    EXPECT_EQ(text("size"), "Loading (3.00Mb / 8.00Mb)");
    EXPECT_EQ(text("off"), "???");
}

TEST(GameResourceHolderTest, FindsWhatTheSceneLists)
{
    // This test has no fixture to reset the world, and a holder left by an earlier test could be
    // the one that Instance() finds.
    World::Reset();
    auto& holder = SceneObject::Create("Resources").AddComponent<GameResourceHolder>();
    SceneObject& smoke = SceneObject::CreateTemplate("Smoke");
    SceneObject& fire = SceneObject::CreateTemplate("Fire");
    // The empty entry comes first, so the search has to step over it to reach "Lit".
    holder.shaderReferences = {nullptr, Shader::Find("Lit")};
    auto& variants = World::CreateAsset<ShaderVariantCollection>();
    variants.variants = {{"Lit", {}}};
    // "Odd" refers to an object of another type. Asking for it gives null, while a name that isn't
    // listed at all throws.
    holder.shaderVariantCollections = {{"UI", &variants}, {"Odd", &smoke}};
    // Of two entries with the same name the later one counts, the reverse of the animator
    // controllers, where the first stays.
    holder.vfxPrefabReferences = {{"hit", &smoke}, {"hit", &fire}};
    const GameResourceHolder& found = *GameResourceHolder::Instance();
    EXPECT_EQ(found.GetReferencedShader("Lit"), Shader::Find("Lit"));
    EXPECT_FALSE(found.GetReferencedShader("Unlit"));
    EXPECT_EQ(found.GetShaderVariantCollection("UI"), &variants);
    found.GetShaderVariantCollection("UI")->WarmUp();
    EXPECT_FALSE(found.GetShaderVariantCollection("Odd"));
    EXPECT_THROW(found.GetShaderVariantCollection("Game"), std::out_of_range);
    EXPECT_EQ(found.GetReferencedVFXPrefab("hit"), &fire);
    EXPECT_FALSE(found.GetReferencedVFXPrefab("miss"));
}

} // namespace
