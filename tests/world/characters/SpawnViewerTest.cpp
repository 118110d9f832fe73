/*
 * Puts figures on the stages of menus, first straight from a spawn point and then through
 * ManagedCharacters, which loads a figure under a name, spawns it into a viewer and releases it
 * again. The fixture registers the skin factories on top of the sample's data. Tests judge a stage
 * by the number of children under its root and by the id of the skin shown. Loading and releasing
 * return handles, and Await lets frames pass until they are done.
 */
#include "world/characters/SpawnViewer.h"

#include "ai/brain/AIBrain.h"
#include "ai/character/BrainOverrides.h"
#include "content/GameAssetManager.h"
#include "core/Layers.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/markers/MarkUpManager.h"
#include "levelscript/markers/SMk_Spawn.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinEditor.h"
#include "world/characters/ManagedCharacters.h"

namespace
{

constexpr const char* behaviour = "PRESET: addcomponent_charcontroller";

class SpawnViewerTest : public testing::Test
{
protected:
    SpawnViewerTest()
    {
        // The sample is a member and has reset the world before this body runs, so the factories
        // registered here remain.
        GameAssetManager& assets = *GameAssetManager::Instance();
        assets.RegisterAssetFactory<CharacterSkinFactory>("SK");
        for (const char* prefix : {"SE", "SE0", "SE1", "SE2", "SE3"})
            assets.RegisterAssetFactory<CharacterSkinEditor>(prefix);
    }

    static SpawnViewer& MakeViewer()
    {
        SceneObject& stage = SceneObject::Create("viewer");
        // The stage sleeps until its components and root are in place, so the viewer never wakes
        // without a root.
        stage.SetActive(false);
        stage.AddComponent<MarkUp>();
        auto& viewer = stage.AddComponent<SpawnViewer>();
        viewer.objectRoot = &SceneObject::Create("root", &stage.GetTransform());
        stage.SetActive(true);
        return viewer;
    }
    static std::size_t CountFigures(const SpawnViewer& viewer) { return viewer.objectRoot->GetTransform().GetChildren().size(); }
    static std::string GetLook(const SpawnViewer& viewer)
    {
        // The cast gives null for an empty viewer as well as for another kind of instance, and
        // both count as no look.
        const auto* figure = dynamic_cast<CharacterSkinInstance*>(viewer.AssetInstance(0));
        return figure ? figure->fid : "";
    }

    const SampleFigures sample;
    ManagedCharacters& managed = *ManagedCharacters::Instance();
};

} // namespace

TEST_F(SpawnViewerTest, ShowsWhomASpawnPointBrings)
{
    // The enemy is loaded beforehand because the viewer is expected to have him directly after
    // SpawnItem.
    SampleFigures::Await(*EnemyManager::Instance()->GetEnemyAssetFactory("playerUI", "")->Load());
    SpawnViewer& viewer = MakeViewer();
    const auto point = std::make_shared<SMk_Spawn>();
    point->aiOverride = "+brain:weaponID=weaponPistol";
    // An unknown enemy leaves the viewer empty and doesn't throw.
    viewer.SpawnItem(point, {1, 0, 0}, behaviour, "", "nobody");
    EXPECT_EQ(viewer.Brain(), nullptr);
    for (int i = 0; i < 2; ++i) {
        viewer.SpawnItem(point, {1, 0, 0}, behaviour, "", "playerUI");
        ASSERT_TRUE(viewer.Brain());
        EXPECT_EQ(CountFigures(viewer), 1) << "He takes the place of whoever was there.";
    }
    EXPECT_EQ(viewer.Brain()->overrides->weaponID, "weaponPistol") << "Also with another behaviour.";
    EXPECT_EQ(viewer.Brain()->GetTransform().GetLocalPosition(), (Vector3{1, 0, 0}));
    EXPECT_EQ(viewer.Brain()->GetSceneObject().GetLayer(), static_cast<int>(Layers::ZubUI_Character));
    EXPECT_EQ(point->GetBrain(), nullptr) << "The level's spawn point knows nothing of it.";
    viewer.ReleaseItem();
    EXPECT_EQ(CountFigures(viewer), 0);
}

/// A story may begin while the mission's scenario is still there.
TEST_F(SpawnViewerTest, StaysWhenAScenarioEnds)
{
    auto& markers = SceneObject::Create("level").AddComponent<MarkUpManager>();
    // The viewer's stage carries a MarkUp, yet resetting the markers mustn't take it along. The
    // reference would turn false if it did.
    const Ref<SpawnViewer> viewer = &MakeViewer();
    World::Frame(0.01f);
    markers.Reset();
    EXPECT_TRUE(viewer);
}

TEST_F(SpawnViewerTest, MenusPutFiguresTogether)
{
    const std::vector<std::string> squad{"squadMila", "squadOtto", "squadJun", "squadRandall"};
    // These characters also have a meaning in override texts such as
    // "+brain:weaponID=weaponPistol". The id must reach the brain whole, which is checked further
    // down.
    const std::string weapon = "a:b=c|d,e"; // Ids of the server may have all that.
    std::vector<SpawnViewer*> viewers;
    std::vector<std::shared_ptr<ZubYieldInstruction>> loads;
    // All four loads are begun before the first is waited for, so they run side by side.
    for (const std::string& name : squad)
        loads.push_back(managed.LoadManagedCharacter(name, {.skinParts = {name + "_Head", name + "_Body"}, .weaponID = weapon}));
    // A name can be loaded only once at a time, even if other parts are asked for.
    EXPECT_THROW(managed.LoadManagedCharacter(squad[0], {}), std::logic_error);
    for (std::size_t i = 0; i < squad.size(); ++i) {
        SampleFigures::Await(*loads[i]);
        viewers.push_back(&MakeViewer());
        managed.SpawnManagedCharacter(squad[i], *viewers[i], {}, behaviour);
    }
    // A loaded character can stand on one stage only; a second viewer is refused while the first
    // has him.
    EXPECT_THROW(managed.SpawnManagedCharacter(squad[0], MakeViewer(), {}, behaviour), std::logic_error);
    for (std::size_t i = 0; i < squad.size(); ++i)
        EXPECT_EQ(GetLook(*viewers[i]), fmt::format("{0}_Head+{0}_Body", squad[i]));

    EXPECT_EQ(viewers[3]->Brain()->overrides->weaponID, weapon);
    // The parts are given by slot and may belong to different characters. The third viewer shows
    // the owner of the borrowed head, and his look must stay as it was.
    const auto refresh = viewers[0]->RefreshSkin({{"Head", "squadJun_Head"}, {"Body", "squadMila_Body"}});
    SampleFigures::Await(*refresh);
    EXPECT_EQ(GetLook(*viewers[0]), "squadJun_Head+squadMila_Body");
    EXPECT_EQ(GetLook(*viewers[2]), "squadJun_Head+squadJun_Body");

    // This takes the figure off the stage but keeps what was loaded, so the next spawn needs no
    // waiting. ReleaseManagedCharacter below gives up both.
    managed.ReleaseManagedCharacterSpawn(squad[1]);
    EXPECT_EQ(CountFigures(*viewers[1]), 0);
    managed.SpawnManagedCharacter(squad[1], *viewers[1], {}, behaviour);
    EXPECT_EQ(CountFigures(*viewers[1]), 1) << "It stayed loaded.";
    SampleFigures::Await(*managed.ReleaseManagedCharacter(squad[1]));
    EXPECT_EQ(CountFigures(*viewers[1]), 0);
}

TEST_F(SpawnViewerTest, AFigureMayGoWhileItLoads)
{
    // The factory of the part is fetched only to count its references: none may remain when a load
    // is cut short.
    const auto factory = GameAssetManager::Instance()->GetAssetFactory("SE0:squadMila_Head", GameAssetManager::assetContextGameSessionAll);
    const auto load = managed.LoadManagedCharacter("hero", {.skinParts = {"squadMila_Head"}});
    EXPECT_TRUE(load->KeepWaiting());
    const auto release = managed.ReleaseManagedCharacter("hero");
    EXPECT_TRUE(release->KeepWaiting());
    SampleFigures::Await(*release);
    // The handle of the abandoned load must end too, or whoever waits for it would wait forever.
    EXPECT_FALSE(load->KeepWaiting());
    EXPECT_EQ(factory->LoadedRefs(), 0);
    // The name is free again after its release. A part that doesn't exist must still let the wait
    // end, and so must the release of a name that was never loaded.
    SampleFigures::Await(*managed.LoadManagedCharacter("hero", {.skinParts = {"nonsense"}}));
    SampleFigures::Await(*managed.ReleaseManagedCharacter("nobody"));
}
