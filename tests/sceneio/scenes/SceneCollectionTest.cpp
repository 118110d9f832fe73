/*
 * Loads groups of scenes as collections, shares scenes between them and unloads them, and checks
 * how scene roots wake their meshes and show their sections. The scenes come from code: Provide
 * registers a function that builds the roots of a named scene, and Make turns a list of paths into
 * a collection. Loading runs over frames, so a test starts an operation, steps the world with Wait
 * until it ends, and then looks at the roots, the remaining scenes and the log. The world is
 * shared state, which is why the fixture resets it first.
 */
#include "sceneio/scenes/SceneCollection.h"

#include "core/ContentAsset.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "sceneio/scenes/SceneSection.h"

namespace
{

// It counts the call before it throws, so a load that completes with loaded at 1 shows that a
// failing listener doesn't stop it.
class Listener final : public Component, public ISceneRoot
{
    REFLECTED_OBJECT(Listener)

public:
    void OnSceneLoaded() override
    {
        ++loaded;
        throw std::runtime_error("a listener failed");
    }
    int loaded = 0;
};

// It starts with one user, the load that made it. One release too many would take it to -1, which
// the comparisons with 0 catch.
struct Pack : ContentAsset {
    Object* Asset() const override { return nullptr; }
    bool Error() const override { return false; }
    bool UnloadAsset() override { return --users == 0; }
    int users = 1;
};

class SceneCollectionTest : public testing::Test
{
protected:
    SceneCollectionTest() { World::Reset(); }

    /// A scene that can be loaded, with a root of each of these names. "!" before one means that it stays inactive.
    static void Provide(const std::string& scene, const std::vector<std::string>& roots)
    {
        Scene::Provide(scene, Bind([roots] {
                           std::vector<SceneObject*> objects;
                           for (const std::string& name : roots) {
                               const bool isDisabled = name.starts_with('!');
                               // The bool serves as the start index: "!Cellar" is cut from 1 and
                               // gives "Cellar", "Yard" is taken whole from 0.
                               SceneObject& object = SceneObject::CreateTemplate(name.substr(isDisabled));
                               object.AddComponent<SceneRoot>().sceneRootName = object.GetName();
                               object.AddComponent<Listener>();
                               if (isDisabled)
                                   object.AddComponent<SceneSection>();
                               objects.push_back(&object);
                           }
                           return objects;
                       }));
    }
    static SceneCollection& Make(const std::vector<std::string>& paths)
    {
        return SceneCollection::CreateFromSceneList("Level", paths).RequireComponent<SceneCollection>();
    }
    static void Wait(const std::shared_ptr<SceneCollectionAsyncOperation>& operation)
    {
        // A hundred frames are 10 seconds of game time. The limit turns an operation that never
        // ends into a failed expectation instead of a hang.
        for (int i = 0; i < 100 && operation->KeepWaiting(); ++i)
            World::Frame(0.1f);
        EXPECT_FALSE(operation->KeepWaiting());
    }
    static std::vector<std::string> ActiveRoots(const SceneCollection& collection)
    {
        std::vector<std::string> names;
        for (const SceneObject* object : collection.RootObjects())
            if (object->IsActive())
                names.push_back(object->GetName());
        return names;
    }
    using Names = std::vector<std::string>;

    LogCapture log;
};

TEST_F(SceneCollectionTest, LoadsItsScenesOneAfterTheOther)
{
    Provide("Yard", {"Yard", "!Cellar"});
    Provide("Trees", {"Trees"});
    Provide("Sky", {"Sky"});
    // Folder and ending are dropped, so "levels/Yard.vantor" gives "Yard". The repeated Yard stays
    // in the list of names but must not add its roots twice.
    SceneCollection& collection = Make({"levels/Yard.vantor", "Missing", "scenes/Trees.json", "Yard"});
    EXPECT_EQ(collection.SceneNames(), (Names{"Yard", "Missing", "Trees", "Yard"}));
    bool isReady = false;
    Scene::whenLoaded->Add(Bind([&](Scene& scene, SceneLoadMode) {
        for (const Transform* root : scene.GetRoots())
            root->GetSceneObject().RequireComponent<SceneRoot>().isSceneReady.Add(Bind([&] { return isReady; }));
    }));

    const auto operation = collection.LoadAsync(true);
    EXPECT_EQ(operation->ToString(), "YI : SceneCollection Level");
    Scene::Load("Sky", SceneLoadMode::Add); // Somebody else's, at the same time.
    std::vector<float> progress;
    for (int i = 0; i < 30; ++i) {
        if (progress.empty() || progress.back() != operation->progress)
            progress.push_back(operation->progress);
        World::Frame(0.1f);
    }
    // Four names make steps of a quarter, the missing and the repeated one included. Sky adds no
    // step, and 1 isn't reached while the roots aren't ready.
    EXPECT_EQ(progress, (std::vector<float>{0, 0.25f, 0.5f, 0.75f}));
    EXPECT_TRUE(operation->KeepWaiting()) << "The roots aren't ready.";
    EXPECT_FALSE(collection.Loaded());
    isReady = true;
    Wait(operation);
    EXPECT_EQ(operation->missingScenes, Names{"Missing"});
    // The operation has ended, but a collection that lacks one of its scenes doesn't count as
    // loaded.
    EXPECT_FALSE(collection.Loaded());
    EXPECT_TRUE(log.Has("\"Missing\" can't be loaded", LogLevel::Error));
    // These are Yard, Cellar and Trees. The second Yard adds nothing, and Sky isn't part of the
    // collection.
    EXPECT_EQ(collection.RootObjects().size(), 3);
    EXPECT_EQ(collection.RootObjects()[0]->RequireComponent<Listener>().loaded, 1);

    collection.ActivateRootNodes(false);
    EXPECT_EQ(ActiveRoots(collection), Names{});
    collection.ActivateRootNodes(true);
    EXPECT_EQ(ActiveRoots(collection)[0], "Yard");
    EXPECT_FALSE(collection.EnumerateRootObjects().at("Cellar")->IsActive()) << "It's disabled on load.";
    collection.ActivateRootNodes(true, true);
    EXPECT_TRUE(collection.EnumerateRootObjects().at("Cellar")->IsActive());

    // Without scenes the operation is over at once, before any frame.
    EXPECT_FALSE(Make({}).LoadAsync(true)->KeepWaiting());
}

TEST_F(SceneCollectionTest, CollectionsHandOverWhatBothNeed)
{
    // The loader below captures nothing, so it can reach the map only if that is static. A static
    // map also needs clearing in case the test is repeated.
    static std::map<std::string, std::shared_ptr<Pack>> packs;
    packs.clear();
    ContentAsset::load =
        Bind([](const std::string& path) -> std::shared_ptr<ContentAsset> { return packs[path] = std::make_shared<Pack>(); });
    for (const char* name : {"A", "B", "C"})
        Provide(name, {name, std::string(name) + "2"});
    SceneCollection& first = Make({"A", "B"});
    SceneCollection& second = Make({"B", "C"});
    Wait(first.LoadAsync(false));
    EXPECT_EQ(ActiveRoots(first), Names{});
    const SceneObject* b = first.EnumerateRootObjects().at("B");
    // B stays because the second collection lists it, although that one hasn't been loaded yet.
    Wait(first.UnloadAsync(&second));
    EXPECT_FALSE(Scene::Find("A"));
    Wait(second.LoadAsync(true));
    EXPECT_EQ(second.EnumerateRootObjects().at("B"), b);
    // The object was built once but told twice, by the load of each collection.
    EXPECT_EQ(b->RequireComponent<Listener>().loaded, 2);
    EXPECT_EQ(packs["A"]->users, 0) << "Both roots of the scene together hold its pack once.";
    EXPECT_EQ(packs["B"]->users, 1);

    // This time the load is given the other collection, and B is taken from it instead of being
    // built again.
    Wait(first.LoadAsync(true, &second));
    EXPECT_EQ(first.EnumerateRootObjects().at("B"), b);
    // Unloading by name pays no heed to the first collection, so B goes although that one uses it.
    // A name that the collection doesn't have does no harm.
    Wait(second.UnloadAsync({"C", "Unknown", "B"}));
    EXPECT_FALSE(Scene::Find("B"));
    EXPECT_FALSE(second.Loaded());
    Wait(first.LoadAsync(true));
    EXPECT_TRUE(Scene::Find("B")) << "The other collection has unloaded it.";
    Wait(first.UnloadAsync());
    for (const auto& [path, pack] : packs)
        EXPECT_EQ(pack->users, 0) << path;
    EXPECT_EQ(Scene::GetAll().size(), 1);

    // One that is destroyed leaves only what another has.
    Wait(first.LoadAsync(true));
    Wait(second.LoadAsync(true, &first));
    const auto destroy = [](const SceneCollection& collection) {
        World::Destroy(&collection.GetSceneObject());
        for (int i = 0; i < 5; ++i)
            World::Frame(0.1f);
    };
    destroy(first);
    EXPECT_TRUE(!Scene::Find("A") && Scene::Find("B") && Scene::Find("C"));
    destroy(second);
    for (const auto& [path, pack] : packs)
        EXPECT_EQ(pack->users, 0) << path;
    EXPECT_EQ(Scene::GetAll().size(), 1);
}

TEST_F(SceneCollectionTest, FlattenedScenesBecomeSeveral)
{
    Provide("All", {"Trees", "ALL", "Yard", "Yard"});
    SceneCollection& collection = Make({"Trees", "Yard"});
    collection.flattenedScene = "levels/All.vantor";
    Wait(collection.LoadAsync(true));
    EXPECT_EQ(ActiveRoots(collection), (Names{"Trees", "ALL", "Yard"}));
    const SceneObject& yard = *collection.EnumerateRootObjects().at("Yard");
    EXPECT_EQ(yard.GetScene(), Scene::Find("Yard"));
    EXPECT_TRUE(yard.RequireComponent<SceneRoot>().FlattenedProxy());
    // Trees and the first Yard have left for scenes of their own. ALL, the main root, and the
    // second Yard remain.
    EXPECT_EQ(Scene::Find("All")->GetRoots().size(), 2) << "The second Yard has no place of its own.";
    EXPECT_TRUE(log.Has("several roots named Yard"));
    Wait(collection.UnloadAsync());
    EXPECT_EQ(Scene::GetAll().size(), 1);

    Provide("Trees", {"Trees"});
    Provide("Yard", {"Yard"});
    collection.flattenedScene = "levels/Missing";
    const auto operation = collection.LoadAsync(true);
    Wait(operation);
    EXPECT_EQ(operation->missingScenes, Names{"levels/Missing"});
    EXPECT_FALSE(collection.Loaded()) << "The others are there, but its main root isn't.";
}

TEST_F(SceneCollectionTest, WhoWaitsGoesOnIfTheCollectionEnds)
{
    Provide("Yard", {"Yard"});
    SceneCollection& collection = Make({"Yard"});
    const auto operation = collection.LoadAsync(true);
    EXPECT_TRUE(operation->KeepWaiting());
    // The collection goes in the middle of its load. Its operation must still end, or whoever
    // waits for it would hang.
    World::DestroyImmediate(&collection.GetSceneObject());
    Wait(operation);
    // A load that was under way gets time to finish here, so that a Yard left behind would show.
    for (int i = 0; i < 10; ++i)
        World::Frame(0.1f);
    EXPECT_FALSE(Scene::Find("Yard"));
}

// ---- Roots

TEST_F(SceneCollectionTest, ObjectsWithMeshesMayAwakeLater)
{
    SceneObject& object = SceneObject::Create("Level");
    auto& root = object.AddComponent<SceneRoot>();
    const auto add = [&](const char* name) {
        auto& filter = SceneObject::Create(name, &object.GetTransform()).AddComponent<MeshFilter>();
        if (name[0] == '\0')
            return;
        filter.mesh = &World::CreateAsset<Mesh>();
        filter.mesh->SetName(name);
    };
    for (const char* name : {"Combined 1", "Combined 2", "", "combined", "Combined 1"})
        add(name);
    // These 408, the filter without a mesh and "combined", whose small letter keeps it from
    // counting as a combined mesh, make 410: eight lists of 51 and one of 2.
    for (int i = 0; i < 8 * 51; ++i)
        add("Stone");
    root.OnPostProcessScene();
    EXPECT_TRUE(root.combinedMeshAwakeList.empty()) << "It isn't asked for.";
    root.asyncAwake = true;
    root.OnPostProcessScene();
    // One list is for "Combined 1" with two objects, the other for "Combined 2" with one.
    ASSERT_EQ(root.combinedMeshAwakeList.size(), 2);
    EXPECT_EQ(root.combinedMeshAwakeList[0].list.size(), 2);
    ASSERT_EQ(root.nonCombinedMeshAwakeList.size(), 9);
    EXPECT_EQ(root.nonCombinedMeshAwakeList[0].list.size(), 51);
    EXPECT_EQ(root.nonCombinedMeshAwakeList[8].list.size(), 2);

    const auto countActive = [&] {
        return std::ranges::count_if(object.GetTransform().GetChildren(),
                                     [](const Transform* each) { return each->GetSceneObject().IsActive(); });
    };
    EXPECT_EQ(countActive(), 0);
    const auto handle = root.AsyncAwake_Async();
    std::vector<std::ptrdiff_t> counts;
    while (handle->KeepWaiting() && counts.size() < 20) {
        World::Frame(0.1f);
        counts.push_back(countActive());
    }
    // A frame wakes up to four plain lists or one combined mesh: 4 * 51 = 204, then 2 of "Combined
    // 1", 204 more, 1 of "Combined 2" and the last list of 2. The sixth frame wakes nothing more,
    // and the wait ends with it.
    EXPECT_EQ(counts, (std::vector<std::ptrdiff_t>{204, 206, 410, 411, 413, 413}));
    root.OnPostProcessScene();
    // No frame passes before the count, so this variant has to wake them all within the call.
    root.AsyncAwake();
    EXPECT_EQ(countActive(), 413);
}

TEST_F(SceneCollectionTest, SectionsAreShownByName)
{
    SceneObject& object = SceneObject::Create("Level");
    auto& sections = object.AddComponent<SceneSectionRoot>();
    for (const char* name : {"Roof", "Roof", "Street"})
        sections.sceneSections.emplace_back(&SceneObject::Create(name, &object.GetTransform()).AddComponent<SceneSection>());
    const auto isActive = [&](std::size_t i) { return sections.sceneSections[i]->GetSceneObject().IsActive(); };
    EXPECT_FALSE(sections.ShowNamedSection("roof", false));
    // Of two sections with the same name the later one is hidden and the first stays. The lookup
    // heeds case, as "roof" found none.
    EXPECT_TRUE(sections.ShowNamedSection("Roof", false));
    EXPECT_TRUE(isActive(0) && !isActive(1) && isActive(2));
    sections.ShowAllSections(false);
    EXPECT_FALSE(isActive(0) || isActive(2));
}

} // namespace

DESCRIBE(Listener, Component){.fields = {FIELD(loaded)}};
