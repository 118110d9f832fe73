/*
 * Checks where assets are read from and which paths are refused. The first test fills a package
 * folder, then puts Assets::findFile in front of it and loads a scene whose objects refer to each
 * other through files from both. It ends by destroying the assets of one source. The second test
 * puts real files inside and outside the package, so that a refusal can't be mistaken for a file
 * that is absent.
 */
#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "tests/engine/Machine.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

TEST(AssetsTest, ComeFromOtherSourcesThanThePackage)
{
    World::Reset();
    const TemporaryPackageFolder folder;
    Files::ReplaceInCache(folder.path / "Bell.json", R"({"root": true, "g": [{"n": "Old bell"}]})");
    // This text is no JSON, so loading the wall can succeed only if the file under built is
    // preferred.
    Files::ReplaceInCache(folder.path / "Wall.json", "A source, of which the build has made this:");
    Files::ReplaceInCache(folder.path / "built/Wall.json", R"({"root": true, "g": [{"n": "Wall"}]})");
    const LogCapture log;
    // This failure is remembered. It is what makes the same load fail below even after findFile
    // can supply the gate.
    EXPECT_FALSE(Assets::Load<SceneObject>("Gate.json"));

    // The second text of each file names its source, by which DestroyAll later picks what to
    // destroy. Bell.json is in the package too, so its name tells which of the two was taken;
    // Wall.json is not listed and falls back to the package.
    Assets::findFile = Bind([](const std::string& path) -> std::optional<Assets::SourceFile> {
        const std::map<std::string, Assets::SourceFile> files{
            {"Bell.json", {R"({"root": true, "g": [{"n": "New bell"}]})", "bells"}},
            {"Gate.json", {R"({"root": true, "g": [{"n": "Gate", "c": [{"t": "Machine", "p": {"self": "Bell.json"}}]}]})", "gates"}},
            {"scenes/Yard.json", {R"({"g": [{"n": "Door", "c": [{"t": "Machine", "p": {"self": "Gate.json"}}]}]})", "scenes"}},
        };
        const auto found = files.find(path);
        return found == files.end() ? std::nullopt : std::optional(found->second);
    });
    EXPECT_FALSE(Assets::Load<SceneObject>("Gate.json")) << "It is looked for only once";
    Assets::ForgetMissing();
    const auto load = Scene::Load("Yard", SceneLoadMode::Replace);
    // Loading goes on over several frames, and the door can be found only when it is done.
    while (!load->IsDone())
        World::Frame(0);
    const Ref<SceneObject> gate = World::FindSceneObject("Door")->RequireComponent<Machine>().self;
    ASSERT_TRUE(gate);
    const Ref<SceneObject> bell = gate->RequireComponent<Machine>().self;
    ASSERT_TRUE(bell);
    EXPECT_EQ(bell->GetName(), "New bell");
    EXPECT_EQ(Assets::FindPath(*bell), "Bell.json");
    EXPECT_EQ(Assets::Load<SceneObject>("Wall.json")->GetName(), "Wall");

    // Only the gate came from this source. The bell stays, although the gate was what referred to
    // it, and the gate can be loaded anew afterwards.
    Assets::DestroyAll("gates");
    EXPECT_FALSE(gate);
    EXPECT_TRUE(bell);
    EXPECT_TRUE(Assets::Load<SceneObject>("Gate.json"));
}

TEST(AssetsTest, NoPathLeadsOutOfThePackage)
{
    World::Reset();
    const TemporaryPackageFolder folder;
    Files::packageFolder = folder.path / "package";
    // The second name merely begins with two dots. It is a plain file in the package and must
    // load, so a check that looks for dots anywhere would be too strict.
    for (const char* path : {"Outside.json", "package/bells/..Bell.json"})
        Files::ReplaceInCache(folder.path / path, R"({"root": true, "g": [{"n": "Bell"}]})");
    const LogCapture log;
    // Three ways out: straight up, up by way of a subfolder, and an absolute path. Each leads to
    // the file written above.
    for (const std::string& path : std::vector<std::string>{"../Outside.json", "bells/../../Outside.json", folder.path / "Outside.json"}) {
        EXPECT_FALSE(Assets::LoadAny(path)) << path;
        EXPECT_FALSE(Assets::ReadFile(path)) << path;
    }
    EXPECT_TRUE(Assets::LoadAny("bells/..Bell.json"));
}

} // namespace
