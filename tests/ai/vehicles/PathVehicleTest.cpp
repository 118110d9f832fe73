// How vehicles drive along the paths of a level.
#include "ai/vehicles/AIAction_PathVehiclePause.h"
#include "core/Rand.h"
#include "engine/physics/Collider.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundBank.h"
#include "levelscript/cutscenes/CutsceneManager.h"
#include "tests/ai/vehicles/VehicleTest.h"
#include "world/weapons/HitInfo.h"

namespace
{

using PathVehicleTest = VehicleTest;

// The length of a usual frame. Several tests use longer ones beside it, as what a vehicle does
// mustn't depend on it.
constexpr float frame = 1 / 60.f;

/// Round a square of forty metres: a stop that lets it go a second later, one that never holds it, a corner where tanks turn, a place where
/// it goes slowly, and waypoints so near to each other that a slow frame passes several.
constexpr const char* round = R"({
    "paths": [{"pathID": "Round", "pathType": 6, "waypointList": [
        {"markupID": "start", "markUpPos": {"x": 0, "z": 0}},
        {"markupID": "stop", "markUpPos": {"x": 0, "z": 38}, "navigateType": 3},
        {"markupID": "near", "markUpPos": {"x": 0, "z": 38.5}},
        {"markupID": "open", "markUpPos": {"x": 0, "z": 39}, "navigateType": 3},
        {"markupID": "corner", "markUpPos": {"x": 0, "z": 40}, "behaviourFlags": 4096},
        {"markupID": "slow", "markUpPos": {"x": 40, "z": 40}, "radius": 10, "value1": 0.2, "radius2": 5, "value2": 1},
        {"markupID": "last", "markUpPos": {"x": 40, "z": 0}}]}],
    "messages": [
        {"fromMarkupName": "start", "toMarkupName": "start", "messageParams": "ON:ARRIVE@->NOTE:1"},
        {"fromMarkupName": "stop", "toMarkupName": "stop", "messageParams": "ON:ARRIVE@->NOTE:1 ON:ARRIVE@->1->GO_RESET ON:PATHGO->NOTE:go"},
        {"fromMarkupName": "near", "toMarkupName": "near", "messageParams": "ON:ARRIVE@->NOTE:1"},
        {"fromMarkupName": "open", "toMarkupName": "open", "messageParams": "ON:ARRIVE@->GO ON:ARRIVE@->NOTE:1 ON:PATHGO->NOTE:go"},
        {"fromMarkupName": "corner", "toMarkupName": "corner", "messageParams": "ON:ARRIVE@->NOTE:1"},
        {"fromMarkupName": "slow", "toMarkupName": "slow", "messageParams": "ON:ARRIVE@->NOTE:1"},
        {"fromMarkupName": "last", "toMarkupName": "last", "messageParams": "ON:ARRIVE@->NOTE:1"}]})";

// Drives three rounds in each of twenty rides and compares all that the waypoints tell. At 20
// metres a second a frame of 0.8 covers 16 metres, while stop, near, open and corner lie within
// two, so one frame may have to tell of several, in order and with none left out or told twice.
TEST_F(PathVehicleTest, TellsTheSameHoweverLongFramesAre)
{
    // At open the message asks to go before it notes the arrival, yet the arrival is expected
    // first and the going after it.
    constexpr const char* once = "start:1 stop:1 stop:go near:1 open:1 open:go corner:1 slow:1 last:1 ";
    const std::string expected = fmt::format("{0}{0}{0}", once);
    for (int ride = 0; ride < 20; ++ride) {
        SCOPED_TRACE(ride);
        Load(round);
        AIBrain& car = MakeVehicle("pathvehicle:pathName=Round:speed=20 pathvehiclepause");
        Follower(car).vehicleSpeed = 20;
        std::string told;
        float slowest = 20;
        // It ends as soon as enough is told. A round is 160 metres, 8 seconds at full speed, and a
        // second at the stop, so a minute is ample for three, and a car that is stuck still ends
        // the loop.
        for (float time = 0; time < 60 && told.size() < expected.size();) {
            // The first ride has even frames, the next nine have random ones up to a tenth of a
            // second, and the last ten up to 0.8.
            const float length = ride == 0 ? frame : Rand::RandomFloat(0.001f, ride < 10 ? 0.1f : 0.8f);
            World::Frame(length);
            time += length;
            told += NotingAction::Take();
            // Speed is looked at just between the corner and the slow waypoint, while the corner
            // is the last that was told.
            if (told.ends_with("corner:1 "))
                slowest = std::min(slowest, Follower(car).speed);
        }
        // The last frame may already tell of the fourth round, so what goes beyond the third is
        // cut off.
        EXPECT_EQ(told.substr(0, expected.size()), expected);
        // The waypoint's 0.2 of the speed of 20 is 4. Rides with long frames may jump over most of
        // its radius of ten metres between two looks, hence the wide bound.
        EXPECT_NEAR(slowest, 4, ride < 10 ? 2 : 14) << "where it has to be slow";
        World::DestroyImmediate(&car.GetSceneObject());
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

// Swaps the path in the middle of the way, once going on from the nearest place and once from the
// start. Both ways run along x, two metres apart in z, so x alone shows whether the car has
// jumped.
TEST_F(PathVehicleTest, GoesOnWhereAnotherPathIsNearest)
{
    Load(R"({"paths": [
        {"pathID": "First", "pathType": 5, "waypointList": [{"markupID": "a", "markUpPos": {"x": 0}}, {"markupID": "b", "markUpPos": {"x": 5}},
            {"markupID": "c", "markUpPos": {"x": 6}}, {"markupID": "d", "markUpPos": {"x": 40}}]},
        {"pathID": "Second", "pathType": 5, "waypointList": [{"markupID": "e", "markUpPos": {"x": 0, "z": 2}},
            {"markupID": "f", "markUpPos": {"x": 4, "z": 2}}, {"markupID": "g", "markUpPos": {"x": 40, "z": 2}, "navigateType": 6}]}],
        "messages": [{"fromMarkupName": "a", "toMarkupName": "a", "messageParams": "ON:ARRIVE@->NOTE:1"},
            {"fromMarkupName": "c", "toMarkupName": "c", "messageParams": "ON:ARRIVE@->NOTE:1"},
            {"fromMarkupName": "e", "toMarkupName": "e", "messageParams": "ON:ARRIVE@->NOTE:1"},
            {"fromMarkupName": "f", "toMarkupName": "f", "messageParams": "ON:ARRIVE@->NOTE:1"},
            {"fromMarkupName": "g", "toMarkupName": "g", "messageParams": "ON:ARRIVE@->NOTE:1"}]})");
    AIBrain& car = MakeVehicle("pathvehicle:pathName=First pathvehiclepause");
    // The car is past a but not yet at c, which stands at 6 and would have told.
    Run(1);
    EXPECT_EQ(NotingAction::Take(), "a:1 ");
    const float x = car.GetTransform().GetPosition().x;
    // With false the car keeps its place along the way. It has to take up the new path in the
    // middle, where e lies behind it.
    Drive(car).SwapPath(scenario.GetPathByName("Second", false), false);
    EXPECT_NEAR(car.GetTransform().GetPosition().x, x, 0.1f);
    World::Frame(frame);
    EXPECT_EQ(NotingAction::Take(), "f:1 ") << "and not those before it";
    // Twenty seconds are more than it needs to the end at 40, so the rest shows that it neither
    // turns back nor tells again.
    Run(20);
    EXPECT_EQ(NotingAction::Take(), "g:1 ");
    EXPECT_NEAR(car.GetTransform().GetPosition().x, 40, 0.1f) << "It stays there for ever.";
    // With true it goes to the first waypoint of the path at once, from 40 to 0, without a frame
    // in between.
    Drive(car).SwapPath(scenario.GetPathByName("First", false), true);
    EXPECT_NEAR(car.GetTransform().GetPosition().x, 0, 0.1f);
}

// Flies in at 12 metres with one of offset, so at 13, and has to hang at 3 above the floor when it
// stands at b. The ground's top is at zero: its middle is half a metre down, and it is one metre
// high.
TEST_F(PathVehicleTest, BringsItsRopeToTheFloor)
{
    SceneObject& ground = SceneObject::Create("ground");
    ground.GetTransform().SetPosition({50, -0.5f, 0});
    ground.AddComponent<BoxCollider>().SetSize({200, 1, 20});
    // A frame of 0.3 carries it 2.4 metres at once, and still the descent has to end at the same
    // height.
    for (const float length : {frame, 0.3f}) {
        Load(R"({"paths": [{"pathID": "Way", "pathType": 5, "waypointList": [{"markupID": "a", "markUpPos": {"y": 12}},
            {"markupID": "b", "markUpPos": {"x": 30, "y": 12}, "radius": 15, "behaviourFlags": 512, "navigateType": 6},
            {"markupID": "c", "markUpPos": {"x": 60, "y": 12}}]}]})");
        AIBrain& helicopter = MakeVehicle("pathvehicle:pathName=Way:speed=8:heightOffset=1 pathvehiclepause");
        Run(1, length);
        EXPECT_NEAR(helicopter.GetTransform().GetPosition().y, 13, 0.01f);
        // The floor has to be known while it still flies at full height, as the value is read
        // without asking whether there is one.
        EXPECT_NEAR(*Drive(helicopter).GetAbseilFloorHeight(), 0, 0.01f);
        // Thirty metres at 8 a second take under four seconds, and the rest is for slowing and
        // sinking.
        Run(8, length);
        EXPECT_NEAR(helicopter.GetTransform().GetPosition().x, 30, 0.1f);
        EXPECT_NEAR(helicopter.GetTransform().GetPosition().y, 3, 0.1f) << length;
        World::DestroyImmediate(&helicopter.GetSceneObject());
    }
}

TEST_F(PathVehicleTest, HasOneSoundAtATime)
{
    auto& clip = World::CreateAsset<AudioClip>("hum", std::vector<std::int16_t>(44100), 1, 44100);
    auto& bank = World::CreateAsset<SoundBank>();
    // Both sounds share one silent clip, as the test asks for their names alone. They loop, so a
    // sound ends just when somebody stops it.
    for (const char* name : {"Drive", "Idle"})
        bank.sounds.push_back({.name = name, .clips = {&clip}, .looping = true});
    Sound::Load(bank);
    Load(round);
    AIBrain& car = MakeVehicle("pathvehicle:pathName=Round:speed=20:audioStart=Drive:audioPause=Idle:audioContinue=Drive pathvehiclepause");
    // Names both if both play, so an overlap fails as well as silence.
    const auto getSounds = [] {
        return fmt::format("{}{}", Sound::IsActive("Drive") ? "drive " : "", Sound::IsActive("Idle") ? "idle " : "");
    };
    // The stop at 38 metres is about 1.9 seconds away and holds the car for one more. So it drives
    // at 1.5, stands at 2.5 and drives again at 3.5.
    Run(1.5f);
    EXPECT_EQ(getSounds(), "drive ");
    Run(1);
    EXPECT_EQ(getSounds(), "idle ");
    Run(1);
    EXPECT_EQ(getSounds(), "drive ");
    car.HitBrainWithKillDamage(DamageType::ForceKill, nullptr);
    // No frame runs after the kill: the sound has to end within the call.
    EXPECT_EQ(getSounds(), "");
}

// While a film plays, the car's place follows from the film's progress and not from its speed:
// half of the film is half of the 20 metres. Afterwards it drives by itself. The first car sees
// its film broken off, the second sees it skipped to the end.
TEST_F(PathVehicleTest, DrivesAsFarAsTheFilmHasCome)
{
    Load(
        R"({"paths": [{"pathID": "Way", "pathType": 5, "waypointList": [{"markupID": "a"}, {"markupID": "b", "markUpPos": {"x": 50}}]}]})");
    auto& films = SceneObject::Create("Films").AddComponent<CutsceneManager>();
    films.SetEnabled(false); // The test plays it.
    for (const bool isSkipped : {false, true}) {
        SCOPED_TRACE(isSkipped);
        AIBrain& car = MakeVehicle("pathvehicle:pathName=Way:startSpeed=0:cutsceneDriveDistance=20");
        const auto getX = [&] { return car.GetTransform().GetPosition().x; };
        Run(1);
        EXPECT_NEAR(getX(), 0, 0.01f) << "It hasn't begun.";
        films.cutscenePlaying = true;
        // Sixty frames bring the film to 60 / 120, so the car makes 10 metres in one second. That
        // is the speed which it has to keep afterwards.
        for (int i = 1; i <= 60; ++i) {
            films.cutsceneProgressNorm = i / 120.f;
            World::Frame(frame);
        }
        EXPECT_NEAR(getX(), 10, 0.1f);
        films.cutsceneProgressNorm = isSkipped ? 1 : 0.5f; // Or somebody ends it early.
        films.DeactivateCutscene();
        // The car learns in its next frame that the film is over, and the negative distance tells
        // that it no longer follows one.
        World::Frame(frame);
        EXPECT_LT(Drive(car).cutsceneDriveDistance, 0);
        const float x = getX();
        // A skipped film takes it to the full 20 metres at once; one that ends early leaves it at
        // 10.
        EXPECT_NEAR(x, isSkipped ? 20 : 10, 0.1f);
        Run(1);
        EXPECT_NEAR(getX(), x + 10, 0.5f) << "It drives on as fast as in the film.";
        World::DestroyImmediate(&car.GetSceneObject());
    }

    AIBrain& car = MakeVehicle("pathvehicle:pathName=Way:startSpeed=0:cutsceneDriveDistance=20");
    Run(0.1f);
    // The film begins and ends between two frames, so the car is never updated while it plays. It
    // still has to cover the 20 metres and then drive on.
    films.cutscenePlaying = true;
    films.cutsceneProgressNorm = 1;
    films.DeactivateCutscene();
    Run(1);
    EXPECT_GT(car.GetTransform().GetPosition().x, 21) << "A film that is skipped ends in the frame in which it begins.";
}

} // namespace
