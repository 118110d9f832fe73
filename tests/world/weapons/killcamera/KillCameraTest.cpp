// The last shot of a mission with its camera, whatever goes wrong with that and whatever the player does meanwhile.
#include "content/GameAssetManager.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "levelscript/messages/MessagerAction_Level.h"
#include "missions/scenario/ScenarioData.h"
#include "tests/support/KillShotTest.h"
#include "timeline/GameTimeManager.h"
#include "timeline/TimelineController.h"
#include "world/characters/CharController.h"
#include "world/player/PlayerController.h"
#include "world/player/cameras/CameraManager.h"
#include "world/weapons/Projectile.h"
#include "world/weapons/killcamera/ProjectileCameraParts.h"
#include "world/weapons/killcamera/ProjectileCameraTimeline.h"

namespace
{

/// Always has the same template.
class BulletFactory final : public IGameAssetFactory
{
public:
    // The template is made once, here, and the data is ignored, so whatever name reaches this
    // factory gets the same bullet.
    explicit BulletFactory(const std::string& /*data*/) : prefab(&SceneObject::CreateTemplate("bullet")) {}

    std::shared_ptr<ZubYieldInstruction> Load() override { return nullptr; }
    std::shared_ptr<ZubYieldInstruction> Unload() override { return nullptr; }
    void BlockingUnload() override {}
    // Reports itself as loaded from the start, as there is nothing to wait for.
    int LoadedRefs() const override { return 1; }
    // Makes no copies itself: what wants a bullet has to copy the template that Prefab returns.
    IGameAssetInstance* Instantiate() override { return nullptr; }
    IGameAssetInstance* InstantiateDisabled() override { return nullptr; }
    SceneObject* Prefab() const override { return prefab; }
    void ApplyMaterialColours(IGameAssetInstance& /*instance*/, const std::string& /*colourSet*/) override {}
    PoolObject* WarmUpPool() override { return nullptr; }
    bool AssetExists() const override { return true; }
    void Release() override {}

private:
    Ref<SceneObject> prefab;
};

/// What the template of the camera, or the shot, lacks.
struct Lack {
    // Null is registered in place of the camera.
    bool camera = false;
    // The camera is there but knows no timeline by name.
    bool timeline = false;
    // The timeline has no event that tells when the bullet arrives.
    bool marker = false;
    // Nothing on the timeline slows the world down, only the projectile.
    bool worldTime = false;
    // The weapon keeps the bullet it was made with, instead of the factory's template.
    bool projectile = false;
};

// A test calls MakeCamera first, then FireLastShot, which returns as soon as the shot has become
// the kill shot. Run then lets the camera play, and ExpectAllIsOver checks that nothing of it is
// left behind.
class KillCameraTest : public KillShotTest
{
protected:
    /// In a level with two objectives, so that the mission goes on after the shot.
    KillCameraTest()
    {
        GameAssetManager::Instance()->RegisterAssetFactory<BulletFactory>("TEST");
        ScenarioManager::Instance()->LoadScenario(ScenarioData::Read(R"({"completeLevelMessageCount": 2})", "test"), nullptr, 0);
        level = World::FindObject<MessagerAction_Level>();
        // 4410 samples at 44100 a second last 0.1 seconds, so a step that is played ends soon
        // unless it is paused.
        auto& noise = World::CreateAsset<AudioClip>("noise", std::vector<std::int16_t>(4410, 100), 1, 44100);
        auto& bank = World::CreateAsset<SoundBank>();
        // The song and the sound of the slow motion loop, so they don't run out by themselves:
        // when one is no longer active, something has stopped it. The step belongs to the group of
        // sounds in the game, the slow motion to none.
        bank.sounds = {{.name = "Group/Sfx_Ingame"},
                       {.name = "Step", .group = "Group/Sfx_Ingame", .clips = {&noise}},
                       {.name = "Group/Music"},
                       {.name = "Song", .group = "Group/Music", .clips = {&noise}, .looping = true},
                       {.name = "Hud/Killshot_Slowmo", .clips = {&noise}, .looping = true}};
        bank.presets = {{.name = "Mute_Music"}};
        Sound::Load(bank);
    }

    template<class T>
    static T& AddPart(TimelineController& timeline, const std::string& name, float start, float end)
    {
        // Each part gets an object of its own below the timeline, with a thread that says from
        // when to when it counts.
        SceneObject& object = SceneObject::Create(name, &timeline.GetTransform());
        TimelineThreadAnimation& span = *object.AddComponent<TimelineThread>().GetThreadAnimation();
        span.startTime = start;
        span.endTime = end;
        return object.AddComponent<T>();
    }

    static void MakeCamera(const Lack& lack)
    {
        // The camera hangs below an object of its own, and that is what gets moved. The tests
        // therefore ask for the parent of the camera's transform.
        SceneObject& mover = SceneObject::Create("mover");
        auto& camera = SceneObject::Create("camera", &mover.GetTransform()).AddComponent<Camera>();
        auto& way = camera.GetSceneObject().AddComponent<ProjectileCameraTimeline>();
        auto& timeline = SceneObject::Create("timeline").AddComponent<TimelineController>();
        timeline.endTime = 4;
        // One key for the whole timeline, 1 above and 2 behind the bullet. The tests find these
        // numbers again in the distance between mover and projectile.
        AddPart<ProjectileCameraTransform>(timeline, "key", 0, 4).GetTransform().SetLocalPosition({0, 1, -2});
        // Half-way through the timeline, just where the spans of slow time below end.
        if (!lack.marker)
            AddPart<TimelineEvent>(timeline, "ImpactMarker", 2, 2.1f);
        // Holds a time context down to the given scale from 0 to 2, that is, until the impact.
        const auto slow = [&](std::string_view context, float scale) {
            auto& time = AddPart<ProjectileCameraTime>(timeline, std::string(context), 0, 2);
            time.context = context;
            time.maxTimeScale = scale;
        };
        if (!lack.worldTime)
            slow(GameTimeManager::globalTimeContextID, 0);
        // The world stands still while the projectile goes on at a tenth, so that it alone is seen
        // to move.
        slow(GameTimeManager::projectileTimeContextID, 0.1f);
        if (!lack.timeline)
            way.timelineAssets = {{"Camera01_Campaign", &timeline}};
        CameraManager::Instance()->RegisterCamera(CameraManager::cameraProjectile, lack.camera ? nullptr : &camera);
    }

    std::shared_ptr<Shell> FireLastShot(const Lack& lack, float distance)
    {
        // Two enemies in line, 2 apart, so that one bullet kills both.
        victims = {&MakeEnemy({0, 0, distance}), &MakeEnemy({0, 0, distance + 2})};
        WeaponController& weapon = MakeWeapon(bullet);
        // Only with a parent does the weapon belong to somebody, so a test that needs a shooter
        // has to set him before this call.
        if (shooter)
            weapon.GetTransform().SetParent(&shooter->GetTransform());
        if (!lack.projectile) {
            // Stats and projectile info are held by shared pointers. Both are copied, changed and
            // set anew, so that others who hold the old ones don't see the change.
            WeaponStats stats = *weapon.GetWeaponStats();
            ProjectileInfo info = *stats.projectileInfo;
            info.bullet = info.bulletKillShot = "TEST:bullet";
            stats.projectileInfo = std::make_shared<ProjectileInfo>(info);
            weapon.SetWeaponStats(std::make_shared<WeaponStats>(stats));
        }
        const auto shell = Fire(weapon);
        weapon.InitBuffFlags();
        // At most 40 frames of 0.02, which is 0.8 seconds. The limit keeps a shot that never
        // becomes the kill shot from hanging the test; the check below then reports it.
        for (int i = 0; i < 40 && !shell->IsKillshot(); ++i)
            World::Frame(0.02f);
        EXPECT_TRUE(shell->IsKillshot());
        return shell;
    }

    /// With the mission, as its session does.
    void Run(float seconds) const
    {
        // Counts its own steps and not the game's time, which may stand still. With 0 seconds no
        // frame runs, as in the cases that name no time.
        for (float time = 0; time < seconds; time += 0.02f) {
            World::Frame(0.02f);
            mission->LateUpdateMission();
        }
    }

    /// The mission goes on as if nothing had been, but for what the shot has done.
    void ExpectAllIsOver(int objectivesDone)
    {
        for (const AIBrain* victim : victims)
            EXPECT_TRUE(victim->IsDead());
        EXPECT_EQ(CountKills(), 2) << "Each counts once.";
        // The level starts with two objectives, and the shot takes off one or none.
        EXPECT_EQ(level->objectiveCount, 2 - objectivesDone);
        EXPECT_FALSE(ShellManager::Instance()->GetKillshotShell());
        EXPECT_FALSE(KillShotCameraCreator::Instance()->HasKillCamBeenTriggered()) << "The player can act.";
        EXPECT_FALSE(CameraManager::Instance()->CameraShowing(CameraManager::cameraProjectile));
        EXPECT_EQ(Time::scale, 1);
        for (const std::string_view context : {GameTimeManager::projectileTimeContextID, GameTimeManager::impactCameraTimeContextID})
            EXPECT_EQ(GameTimeManager::Instance()->TimeScale(context), 1) << context;
        EXPECT_FALSE(Sound::IsActive("Hud/Killshot_Slowmo"));
        EXPECT_FALSE(Sound::IsPresetActive("Mute_Music"));
        // Played only now, when the camera is gone. The step lasts 0.1 seconds, so after 0.3 it
        // must have ended; if its group were still paused, it would stay active.
        Sound::Play("Step");
        EXPECT_TRUE(Sound::IsActive("Step"));
        Run(0.3f);
        EXPECT_FALSE(Sound::IsActive("Step")) << "It isn't paused.";
    }

    // The two in the line of fire, nearest first, set by FireLastShot.
    std::vector<AIBrain*> victims;
    // Null unless a test sets him; the weapon then stands alone in the world.
    AIBrain* shooter = nullptr;
    Ref<MessagerAction_Level> level;
};

} // namespace

TEST_F(KillCameraTest, FollowsTheShotAndShowsItsVictims)
{
    MakeCamera({});
    // Two who died before the last shot. This one lies about 1.8 from both victims, the other at
    // least 6 away, so only the first is in the way and gets hidden.
    AIBrain& near = MakeEnemy({1.5f, 0, 41});
    AIBrain& far = MakeEnemy({6, 0, 40});
    for (AIBrain* earlier : {&near, &far}) {
        earlier->GetSceneObject().AddComponent<CharController>();
        earlier->SetHealth(0);
    }
    auto& player = SceneObject::Create("player").AddComponent<PlayerController>();
    // The mission has to know its song, and the song has to be playing, for the test to see it
    // stop for the camera and come back afterwards.
    mission->lastPlayedMissionMusic = "Song";
    Sound::Play("Song");
    const auto shell = FireLastShot({}, 40);
    Run(0.3f);
    player.killShotTaken = true; // The HUD tells him.
    EXPECT_FALSE(Sound::IsActive("Song"));
    EXPECT_FALSE(near.IsRendering()) << "The victims would fall into that body.";
    for (const AIBrain* seen : {&far, victims[0], victims[1]})
        EXPECT_TRUE(seen->IsRendering());
    const Transform& mover = *CameraManager::Instance()->GetCameraTransform(CameraManager::cameraProjectile)->GetParent();
    const Projectile* projectile = shell->GetKillProjectile();
    ASSERT_TRUE(projectile);
    // Both places are copied in the same frame, since the bullet flies on; their difference is the
    // offset of the timeline's key.
    const Vector3 flying = projectile->GetTransform().GetPosition(), place = mover.GetPosition();
    // It has left the muzzle but not yet reached the first victim at 40.
    EXPECT_GT(flying.z, 1);
    EXPECT_LT(flying.z, 39);
    EXPECT_NEAR(place.y, flying.y + 1, 0.01f);
    EXPECT_NEAR(place.z, flying.z - 2, 0.01f);
    EXPECT_EQ(Time::scale, 0) << "Everything else stands still.";
    EXPECT_TRUE(Sound::IsActive("Hud/Killshot_Slowmo"));
    // 2.3 seconds in all, just past the marker at 2: the first victim is hit, and the world moves
    // again.
    Run(2);
    EXPECT_TRUE(victims[0]->IsDead());
    EXPECT_EQ(Time::scale, 1) << "They fall.";
    EXPECT_FALSE(CameraManager::Instance()->IsProjectileCameraFinished());
    // 8.3 seconds in all, more than twice the timeline's 4, which leaves time for both victims.
    Run(6);
    ExpectAllIsOver(1);
    EXPECT_FALSE(player.IsImmune()) << "He goes on with the next objective.";
    EXPECT_TRUE(Sound::IsActive("Song"));
}

TEST_F(KillCameraTest, BeginsWhereWhoFiresCanBeSeen)
{
    MakeCamera({});
    // Has to be set before the shot, so that the weapon becomes his.
    shooter = &MakeBrain("sethealth");
    SceneObject& railing = SceneObject::Create("railing"); // Between him and the first key.
    // With its size it reaches from 0.3 to 0.7 in height and from -1.2 to -0.8 in depth. The line
    // from the origin to the key at (0, 1, -2) passes through (0, 0.5, -1), right in its middle.
    railing.GetTransform().SetPosition({0.45f, 0.5f, -1});
    railing.AddComponent<BoxCollider>().SetSize({1.1f, 0.4f, 0.4f});
    const auto shell = FireLastShot({}, 40);
    Run(0.1f);
    const Transform& mover = *CameraManager::Instance()->GetCameraTransform(CameraManager::cameraProjectile)->GetParent();
    const Vector3 place = mover.GetPosition() - shell->GetKillProjectile()->GetTransform().GetPosition();
    // From below 0.3 at a distance of 2, the line to the bullet is lower than 0.15 half-way, and
    // so under the railing, which begins at 0.3.
    EXPECT_LT(place.y, 0.3f) << "It looks past the railing, and not from above.";
    EXPECT_NEAR(place.z, -2, 0.01f);
    EXPECT_NEAR((mover.GetRotation() * Vector3::right).y, 0, 0.001f) << "The horizon is level.";
}

namespace
{

// Skip is the player's click; CutOff takes the camera away by force.
enum class Action { None, Skip, CutOff };

struct Case {
    // Becomes part of the test's name, so it must be unique and made of letters, digits and
    // underscores.
    const char* name;
    Lack lack;
    float distance = 40; ///< of the first victim
    Action action = Action::None;
    float time = 0; ///< after which the player does it
};

class KillCameraCases : public KillCameraTest, public testing::WithParamInterface<Case>
{
};

// The first five lack one thing each, and in the sixth the victim stands almost at the muzzle. The
// times of the others lie around the marker at 2: 0.04 and 0.5 are before the impact, 2.5 is at
// the first victim, and 5 is past the timeline's end at 4, when the second is shown.
const Case cases[]{
    {"WithoutCamera", {.camera = true}},
    {"WithoutTimeline", {.timeline = true}},
    {"WithoutMarker", {.marker = true}},
    {"WithoutTimeOfTheWorld", {.worldTime = true}},
    {"WithoutProjectile", {.projectile = true}},
    {"AtTheMuzzle", {}, 0.6f},
    {"SkippedAtOnce", {}, 40, Action::Skip, 0.04f},
    {"SkippedInFlight", {}, 40, Action::Skip, 0.5f},
    {"SkippedAtTheFirstVictim", {}, 40, Action::Skip, 2.5f},
    {"SkippedAtTheSecondVictim", {}, 40, Action::Skip, 5},
    {"CutOffAtOnce", {}, 40, Action::CutOff, 0.04f},
    {"CutOffInFlight", {}, 40, Action::CutOff, 0.5f},
    {"CutOffAtTheFirstVictim", {}, 40, Action::CutOff, 2.5f},
};

} // namespace

TEST_P(KillCameraCases, TheShotIsCompletedOnce)
{
    const Case& each = GetParam();
    MakeCamera(each.lack);
    FireLastShot(each.lack, each.distance);
    Run(each.time);
    CameraManager& cameras = *CameraManager::Instance();
    // Otherwise the camera might be over already, and skipping it would prove nothing.
    if (each.action != Action::None)
        ASSERT_TRUE(cameras.CameraShowing(CameraManager::cameraProjectile));
    if (each.action == Action::Skip) {
        cameras.SkipClicked();
        // Two frames have to be enough to finish a shot that is skipped.
        Run(0.04f);
    } else if (each.action == Action::CutOff) { // As at the end of a round, in which nobody counts objectives.
        // The world is stopped first and the camera released only after 0.2 seconds, so the
        // release also has to undo this stop.
        cameras.SetProjectileCameraGlobalTimeScale(0);
        Run(0.2f);
        cameras.ForceReleaseProjectileCamera(true);
        Run(1);
    } else {
        Run(10);
    }
    // Whoever watches to the end or skips gets the objective. When cut off, it counts only if the
    // impact at 2 has passed: at 0.5 two objectives remain, at 2.5 one.
    ExpectAllIsOver(each.action != Action::CutOff || each.time > 2);
}
INSTANTIATE_TEST_SUITE_P(All, KillCameraCases, testing::ValuesIn(cases), [](const auto& info) { return std::string(info.param.name); });
