// How vehicles shake, and how they fall.
#include "ai/vehicles/MovementSpring.h"
#include "levelscript/markers/MarkUp.h"
#include "tests/ai/vehicles/VehicleTest.h"
#include "timeline/TimelineController.h"

namespace
{

using VehicleMotionTest = VehicleTest;

// Tests a spring that trails a moving target, a car body that judders, and a helicopter that falls
// once its health is gone. The spring is tested alone and must lag by nearly the same distance at
// 20, 60 and 144 frames a second. The other two build a vehicle with MakeVehicle, set its speed,
// height or health, and then watch the follower's driftObject and the vehicle itself, which move
// separately.
TEST(MovementSpringTest, LagsAsFarWhateverTheFramesLast)
{
    MovementSpring steps;
    EXPECT_NEAR(steps.UpdateSpring({}, 100, 1 / 60.f).x, 0, 1e-6f);
    steps.InitialiseSpringPosition({10, 0, 0});
    EXPECT_EQ(steps.UpdateSpring({5, 0, 0}, 100, 0).x, 10) << "a frame without length";
    std::vector<float> lags;
    for (const float rate : {20.f, 60.f, 144.f}) {
        MovementSpring spring;
        spring.springConstant = 0.15f;
        spring.springInertia = 0.5f;
        float target = 0;
        for (int i = 0; i < 3 * rate; ++i)
            spring.UpdateSpring({target += 10 / rate, 0, 0}, 100, 1 / rate);
        lags.push_back(target - spring.GetPosition().x);
    }
    EXPECT_GT(lags[1], 0.5f);
    EXPECT_NEAR(lags[0], lags[1], lags[1] / 8);
    EXPECT_NEAR(lags[2], lags[1], lags[1] / 8);

    MovementSpring spring;
    spring.springMaxExtents = 2;
    // A limit of 2 lets the spring trail the target at 10 by no more than that, so it lands at 8.
    EXPECT_NEAR(spring.UpdateSpring({10, 0, 0}, 100, 1 / 60.f).x, 8, 1e-5f);
    spring.springMaxExtents = -1;
    // The limit on the distance is off now, and the 1 passed as the largest step takes it from 8
    // to 9.
    EXPECT_NEAR(spring.UpdateSpring({100, 0, 0}, 1, 1 / 60.f).x, 9, 1e-5f) << "no faster than allowed";
}

TEST_F(VehicleMotionTest, ShakesOnlyWhatOneSees)
{
    const struct {
        const char* what;
        const char* values;
        float speed, height;
        float least, most;      ///< how far up it comes, in metres
        const char* scale = ""; ///< that a script wants
    } cases[] = {
        {"waves", "wRate=20:wAmount=0.5:wSpeed=0", 0, 0, 0.4f, 0.5f},
        {"only when it's fast", "wRate=20:wAmount=0.5:wSpeed=1", 0, 0, 0, 0},
        {"the more", "wRate=20:wAmount=0.5:wSpeed=1", 5, 0, 0.2f, 0.25f},
        {"only when it's slow", "wRate=20:wAmount=0.5:wSpeed=-1", 10, 0, 0, 0},
        {"only high up", "wRate=20:wAmount=0.5:wHeight=5", 0, 4, 0, 0},
        {"no amount", "wRate=20,30", 0, 0, 0, 0},
        {"shaken", "shake=0,0,0.5,0,0.1,0.2", 0, 0, 0.1f, 0.5f},
        {"calmed by a script", "shake=0,0,0.5,0,0.1,0.2", 0, 0, 0, 0, "0"},
        {"too few values", "shake=0,0,0.5,0,0.1", 0, 0, 0, 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        AIBrain& car = MakeVehicle(fmt::format("sethealth vehiclejudder:{}", each.values));
        car.SetFullHealth(1, 1);
        if (*each.scale)
            car.FindAIAction("vehiclejudder")->RunAction("shakeScale", each.scale);
        // Speed is judged against this top speed: at 5 of 10 a wave of 0.5 with wSpeed=1 comes up
        // to 0.25, and with wSpeed=-1 it dies out at 10.
        Follower(car).vehicleSpeed = 10;
        Follower(car).speed = each.speed;
        car.GetTransform().SetPosition({0, each.height, 0});
        float highest = 0;
        for (int i = 0; i < 120; ++i) {
            World::Frame(1 / 60.f);
            highest = std::max(highest, Follower(car).driftObject->GetTransform().GetLocalPosition().y);
        }
        EXPECT_GE(highest, each.least);
        EXPECT_LE(highest, each.most + 1e-5f);
        // The judder belongs to the body alone; the vehicle must keep its exact height.
        EXPECT_EQ(car.GetTransform().GetPosition().y, each.height);
    }
}

TEST_F(VehicleMotionTest, AHelicopterFallsOntoItsCover)
{
    const struct {
        const char* cover;    ///< of its spawn point
        const char* wildcard; ///< of its own
        std::optional<float> x;
    } cases[] = {
        {"Rock", "", 20},           {"AUTOCOVER", "", 30},  {"WILDCARD", "", 30},
        {"NONE", "", std::nullopt}, {"", "", std::nullopt}, {"NONE", "Roc", 20},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(fmt::format("'{}' '{}'", each.cover, each.wildcard));
        // The second cover bears the spawn point's name, and AUTOCOVER and WILDCARD lead to it at
        // x 30; "Roc" as the helicopter's own wildcard finds Rock at 20. Doubled braces are how
        // fmt writes a single one.
        Load(fmt::format(R"({{
            "coverpoints": [{{"markupID": "Rock", "markUpPos": {{"x": 20}}}}, {{"markupID": "Heli_1 crash", "markUpPos": {{"x": 30}}}}],
            "spawnPoints": [{{"markupID": "Heli_1", "coverID": "{}"}}]}})",
                         each.cover));
        AIBrain& helicopter =
            MakeVehicle(fmt::format("pathvehicle helicopterdeath{}{}", *each.wildcard ? ":coverWildcard=" : "", each.wildcard),
                        scenario.FindSpawnByMarkupID("Heli_1"));
        helicopter.GetTransform().SetPosition({0, 10, 0});
        World::Frame(0.01f);
        helicopter.SetHealth(0);
        Run(1.9f);
        // For nearly two seconds after its death it must hang exactly where it was.
        EXPECT_EQ(helicopter.GetTransform().GetPosition(), (Vector3{0, 10, 0}));
        Run(20);
        const Vector3 end = each.x ? Vector3{*each.x, 0, 0} : Vector3{0, 10, 0};
        EXPECT_LT(Distance(helicopter.GetTransform().GetPosition(), end), 1);
        const Quaternion rotation = Follower(helicopter).driftObject->GetTransform().GetRotation();
        Run(0.2f);
        // Two rotations are alike if their dot product is near 1 or -1, as q and -q turn the same
        // way; 0.999 stands for about 5 degrees.
        const bool spins = std::abs(Dot(rotation, Follower(helicopter).driftObject->GetTransform().GetRotation())) < 0.999f;
        EXPECT_EQ(spins, !each.x) << "until it has crashed";
        helicopter.SetAIActions("pathvehicle"); // Its next life.
        EXPECT_TRUE(Follower(helicopter).splineFollowerActive);
        World::DestroyImmediate(&helicopter.GetSceneObject());
    }
}

} // namespace
