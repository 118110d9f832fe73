#include "engine/Assets.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

TEST(AssetsTest, ComeFromOtherSourcesThanThePackage)
{
    World::Reset();
    const TemporaryPackageFolder folder;
    Files::ReplaceInCache(folder.path / "Bell.json", R"({"name": "Old bell"})");
    Files::ReplaceInCache(folder.path / "Wall.json", "{}");
    const LogCapture log;
    EXPECT_FALSE(Assets::Load<SceneObject>("Gate.json"));

    Assets::findFile = Bind([](const std::string& path) -> std::optional<Assets::SourceFile> {
        const std::map<std::string, Assets::SourceFile> files{
            {"Bell.json", {R"({"name": "New bell"})", "bells"}},
            {"Gate.json", {R"({"children": [{"template": "Bell.json"}, {"template": "Wall.json"}]})", "gates"}},
            {"scenes/Yard.json", {R"([{"template": "Gate.json"}])", "scenes"}},
        };
        const auto found = files.find(path);
        return found == files.end() ? std::nullopt : std::optional(found->second);
    });
    EXPECT_FALSE(Assets::Load<SceneObject>("Gate.json")) << "It is looked for only once";
    Assets::ForgetMissing();
    const auto load = Scene::Load("Yard", SceneLoadMode::Replace);
    while (!load->IsDone())
        World::Frame(0);
    EXPECT_TRUE(World::FindSceneObject("Gate/New bell"));
    EXPECT_TRUE(World::FindSceneObject("Gate/Wall"));

    const Ref<SceneObject> gate = Assets::Load<SceneObject>("Gate.json");
    const Ref<SceneObject> bell = Assets::Load<SceneObject>("Bell.json");
    Assets::DestroyAll("gates");
    EXPECT_FALSE(gate);
    EXPECT_TRUE(bell);
    EXPECT_TRUE(World::FindSceneObject("Gate/New bell")) << "Copies stay";
    EXPECT_TRUE(Assets::Load<SceneObject>("Gate.json"));
}

} // namespace
