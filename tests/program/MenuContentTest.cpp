/*
 * Checks what the menus borrow and must give back: the interface and sound during an advert, the
 * viewers for characters, and the one globe with the pack it came from. The advert test drives a
 * zone that ends on command, so it can look at the menus before, during and after. The other two
 * need no running game, only a world.
 */
#include "engine/Log.h"
#include "engine/sound/Sound.h"
#include "flow/menus/AdvertPlayback.h"
#include "flow/menus/CharacterViewers.h"
#include "flow/menus/EarthSphere.h"
#include "flow/menus/MenuController.h"
#include "tests/content/game/InstalledPack.h"
#include "tests/support/ProgramTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIAtlas.h"

namespace
{

/// Ends when the test says so.
class Zone final : public AdvertZone
{
public:
    // An empty value lets the advert play; any other is the reason why it doesn't.
    std::optional<AdvertResult> WhyNot() const override { return whyNot; }
    Task<AdvertResult> Show() override
    {
        isShown = true;
        // Suspends until a test sets the result, so the advert lasts as long as the test wants.
        // The flag is set before, as tests wait for it.
        co_return co_await result;
    }

    std::optional<AdvertResult> whyNot;
    bool isShown = false;
    const TaskSource<AdvertResult> result;
};

} // namespace

TEST_F(ProgramTest, AdvertsHideTheMenusUntilTheyEnd)
{
    const LogCapture log;
    Start();
    // Being on the map isn't enough: a transition still going on could change the same things that
    // the advert hides.
    ASSERT_TRUE(AwaitThat([] { return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive(); }));
    MetaConstsManager::metaConsts->dumpResourcesVideoAd_512 = MetaConstsManager::metaConsts->dumpResourcesVideoAd_1Gb = true;
    SceneObject& root = SceneObject::Create("Root");
    UIAtlas* atlas = World::FindAllLoaded<UIAtlas>().at(0);
    const auto hasPictures = [&] { return atlas->GetActiveMaterial(false) != nullptr; };
    ASSERT_TRUE(hasPictures());

    // Paused before the advert, so it has to be paused afterwards too, while the effects, which
    // weren't, have to play again.
    Sound::SetPaused("Group/MusicMaster", true); // As in a pause.
    const auto zone = std::make_shared<Zone>();
    const auto playing = World::StartTask(AdvertPlayback::PlayUIAdMovie(zone, {&root}));
    ASSERT_TRUE(AwaitThat([&] { return zone->isShown; }));
    EXPECT_FALSE(root.IsActive() || UIManager::GetProcessControlEvents() || hasPictures());
    zone->result.Set(AdvertResult::Skipped);
    ASSERT_TRUE(AwaitThat([&] { return !playing.IsRunning(); }));
    EXPECT_EQ(*playing.GetResult(), AdvertResult::Skipped);
    EXPECT_TRUE(root.IsActive() && UIManager::GetProcessControlEvents() && hasPictures());
    EXPECT_TRUE(Sound::IsPaused("Group/MusicMaster") && !Sound::IsPaused("Group/SfxMaster"));

    const auto endless = std::make_shared<Zone>();
    const auto stopped = World::StartTask(AdvertPlayback::PlayUIAdMovie(endless, {&root}));
    ASSERT_TRUE(AwaitThat([&] { return endless->isShown; }));
    // Nobody sets a result here. The menus have to be back as soon as Stop returns, since no frame
    // runs before the check.
    stopped.Stop();
    EXPECT_TRUE(root.IsActive() && UIManager::GetProcessControlEvents() && hasPictures()) << "As by a restart.";

    // The result is read straight after the start, so a zone that refuses and a missing zone both
    // have to end without waiting for a frame.
    zone->whyNot = AdvertResult::QuantityBlocked;
    EXPECT_EQ(*World::StartTask(AdvertPlayback::PlayUIAdMovie(zone)).GetResult(), AdvertResult::QuantityBlocked);
    EXPECT_EQ(*World::StartTask(AdvertPlayback::PlayUIAdMovie(nullptr)).GetResult(), AdvertResult::Failure);
}

TEST(CharacterViewers, AreTakenAndGivenBack)
{
    World::Reset();
    auto& viewers = SceneObject::Create("Menus").AddComponent<CharacterViewers>();
    // There are three collections, numbered from 0, and -1 says that none is left. A number that
    // was released is handed out again.
    for (const int expected : {0, 1, 2, -1})
        EXPECT_EQ(viewers.AllocateSpawnViewerCollection(), expected);
    viewers.ReleaseSpawnViewerCollection(1);
    EXPECT_EQ(viewers.AllocateSpawnViewerCollection(), 1);
    // An index past the last gives an empty collection.
    EXPECT_TRUE(viewers.SpawnViewerCollection(3).empty());
}

TEST(EarthSphere, ThereIsOne)
{
    const InstalledPack pack(R"("assets")");
    // The folders are in lower case, while the test also asks for "Island", so the loader has to
    // find the pack whatever the case.
    const auto getPath = [](std::string_view region) {
        return fmt::format("assets/content/{}/interface/earthsphere/prefabs/pf_earthsphere.prefab", region);
    };
    pack.WriteObject(getPath("island"), "Earth");
    pack.WriteObject(getPath("desert"), "Dry earth");
    pack.Bind();
    const auto load = [](const char* region) {
        const auto loading = World::StartTask(EarthSphere::LoadAndCreateEarthSphere(region));
        // Two seconds of game time for the task to end, as its result is read right after.
        for (int frame = 0; frame < 20; ++frame)
            World::Frame(0.1f);
        return *loading.GetResult();
    };
    // Loaded one after the other. The second takes the place of the first although the region is
    // the same, so the first reference is null by then.
    const Ref<SceneObject> first = load("Island"), second = load("Island");
    EXPECT_TRUE(!first && second);
    EXPECT_TRUE(load("desert") && !second);
    // The globe that was replaced has returned its pack, and only the current one still holds a
    // reference.
    EXPECT_EQ(pack.References(getPath("island")), 0);
    EXPECT_EQ(pack.References(getPath("desert")), 1);
    EarthSphere::ReleaseEarthSphere();
    World::Frame(0.1f);
    EXPECT_EQ(pack.References(getPath("desert")), 0);
    EXPECT_FALSE(World::FindSceneObject("Dry earth(Clone)"));
}
