// How wheels and tracks follow what a vehicle does.
#include "ai/vehicles/TankWheelControls.h"
#include "ai/vehicles/TiltOnSpeed.h"
#include "ai/vehicles/TrackDeformer.h"
#include "ai/vehicles/WheelControl.h"
#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/particles/ParticleSystem.h"
#include "levelscript/markers/SplineFollower.h"

namespace
{

// Moves a vehicle by hand and checks what its wheels, tracks, dust and body make of the motion.
// The fixture builds an empty vehicle in a fresh world; tests add parts and components, then set
// positions directly or call Drive, which turns and moves it frame by frame. Where a component is
// added while the vehicle is inactive, its fields are filled before it comes alive.
constexpr float frame = 1 / 60.f;

class WheelTest : public testing::Test
{
protected:
    // The comma operator runs World::Reset before the vehicle is created, and vehicle is declared
    // ahead of place, which is read from it.
    WheelTest() : vehicle((World::Reset(), SceneObject::Create("vehicle"))), place(vehicle.GetTransform()) {}

    Transform& AddPart(const char* name, Vector3 position = {}) const
    {
        Transform& part = SceneObject::Create(name, &place).GetTransform();
        part.SetLocalPosition(position);
        return part;
    }
    /// In metres and degrees a second.
    void Drive(float speed, float turn, float seconds, float length = frame) const
    {
        // Half a frame of slack keeps rounding in the sum from adding a frame: 1 s at 0.05 gives
        // 20.
        for (float time = 0; time < seconds - length / 2; time += length) {
            place.SetRotation(Quaternion::AngleAxis(turn * length, Vector3::up) * place.GetRotation());
            place.SetPosition(place.GetPosition() + place.GetForward() * (speed * length));
            World::Frame(length);
        }
    }

    SceneObject& vehicle;
    Transform& place;
};

TEST_F(WheelTest, CarWheelsRollSteerAndRaiseDust)
{
    auto& follower = vehicle.AddComponent<SplineFollower>();
    Transform& wheel = AddPart("front");
    auto& dust = AddPart("dust").GetSceneObject().AddComponent<ParticleSystem>();
    dust.SetEmissionRate(40);
    vehicle.SetActive(false);
    // The wheel "none" has no object in the vehicle and must be passed over.
    vehicle.AddComponent<WheelControl>().wheelList = {{.wheelName = "front", .vfxName = "dust", .maxTurn = 30}, {.wheelName = "none"}};
    vehicle.SetActive(true);
    World::Frame(frame);
    struct Case {
        Vector3 ahead;
        float drift, steering, rate;
    };
    // Steering is the sideways angle of vDirAhead, height left out: atan(1 / 5) is 11.3 degrees,
    // while atan(-5 / 1) is far past maxTurn and stops at -30. Dust sets in at a drift of 0.25 and
    // is full at 1, so 0.625 to either side gives (0.625 - 0.25) / 0.75 = half of 40.
    for (const auto& [ahead, drift, steering, rate] :
         {Case{{0, 0, 1}, 0.25f, 0, 0}, Case{{1, 5, 5}, 1, 11.3f, 40}, Case{{-5, 0, 1}, -0.625f, -30, 20}}) {
        follower.vDirAhead = ahead;
        follower.normalisedDrift = drift;
        place.SetPosition({0, 0, 0});
        World::Frame(frame);
        const Quaternion before = wheel.GetLocalRotation();
        place.SetPosition({0, 0, 0.1f});
        World::Frame(frame);
        // 0.1 m of travel in 11.46 degrees, or 0.2 radians, means a wheel radius of 0.5 m.
        EXPECT_NEAR(AngleBetween(before, wheel.GetLocalRotation()), 11.46f, 0.05f);
        const Vector3 axle = wheel.GetLocalRotation() * Vector3::right; // Rolling doesn't change it.
        EXPECT_NEAR(std::atan2(-axle.z, axle.x) * RadiansToDegrees, steering, 0.1f);
        EXPECT_NEAR(dust.GetEmissionRate(), rate, 0.1f);
    }
}

TEST_F(WheelTest, TracksRunFasterOnTheOuterSide)
{
    Transform* const wheels[] = {&AddPart("left"), &AddPart("right")};
    vehicle.SetActive(false);
    auto& tracks = vehicle.AddComponent<TankWheelControls>();
    tracks.speedPositioner = &place;
    tracks.leftWheels = {{.wheel = wheels[0], .radius = 1}};
    tracks.rightWheels = {{.wheel = wheels[1], .radius = 1}};
    tracks.rightTrack = &AddPart("right track", {1.5f, 0, 0}).GetSceneObject();
    vehicle.SetActive(true);
    World::Frame(frame);
    // 1 m a second on a circle of 10 m is 0.1 radians a second, about 5.73 degrees. A positive
    // turn goes right, which puts the left track on the outside.
    constexpr float roundTenMetres = RadiansToDegrees / 10; // At a metre a second.
    struct Case {
        float speed, turn, left, right; ///< the last two in radians
    };
    for (const float length : {frame, 0.05f})
        for (const auto& [speed, turn, left, right] :
             {Case{1, 0, 0.707f, 0.707f}, Case{-1, 0, -0.707f, -0.707f}, Case{1, roundTenMetres, 0.804f, 0.594f},
              Case{1, -roundTenMetres, 0.594f, 0.804f}, Case{-1, roundTenMetres, -0.594f, -0.804f}}) {
            const Quaternion before[] = {wheels[0]->GetLocalRotation(), wheels[1]->GetLocalRotation()};
            Drive(speed, turn, 1, length);
            for (int side = 0; side < 2; ++side) {
                // The roll since the start, read from how far forward has tipped down. It must
                // stay below half a turn, where atan2 changes sign.
                const Vector3 down = Inverse(before[side]) * wheels[side]->GetLocalRotation() * Vector3::forward;
                EXPECT_NEAR(std::atan2(-down.y, down.z), side ? right : left, 0.02f) << speed << " " << turn << " " << side;
            }
        }
    // On the spot.
    tracks.speedPositioner = &AddPart("left track", {-1.5f, 0, 0});
    // The speed point now sits 1.5 m off the centre, where turning on the spot moves it; this
    // frame lets its jump pass before the wheels are read.
    Drive(0, 0, frame);
    const Quaternion before[] = {wheels[0]->GetLocalRotation(), wheels[1]->GetLocalRotation()};
    Drive(0, 30, 1);
    EXPECT_GT((wheels[0]->GetLocalRotation() * Inverse(before[0])).x, 0.1f) << "forwards";
    EXPECT_LT((wheels[1]->GetLocalRotation() * Inverse(before[1])).x, -0.1f) << "backwards";
}

TEST_F(WheelTest, EachTrackBendsItsOwnMesh)
{
    auto& shared = World::CreateAsset<Mesh>();
    shared.SetVertices(std::vector<Vector3>{{0, 0, 0}, {0, 0, 0.6f}, {0, 0, 2}});
    shared.SetTriangles(std::vector<int>{0, 1, 2});
    Transform& first = AddPart("first");
    Transform& second = AddPart("second", {0, 0, 0.8f});
    vehicle.SetActive(false);
    auto& filter = vehicle.AddComponent<MeshFilter>();
    filter.mesh = &shared;
    vehicle.AddComponent<TrackDeformer>().Anchor_Array = {&first, &second, nullptr};
    // With anchors at z 0 and 0.8, the first vertex follows just the first anchor, the one at 0.6
    // follows both, 0.1 + 0.2 = 0.3, and the one at 2 neither.
    vehicle.RequireComponent<TrackDeformer>().toleranceZ = 0.7f;
    vehicle.SetActive(true);
    first.SetLocalPosition({0, 0.1f, 0});
    second.SetLocalPosition({0, 0.2f, 0.8f});
    World::Frame(frame);
    World::Frame(frame);
    const Ref<Mesh> bent = filter.mesh;
    EXPECT_NEAR(bent->GetVertices()[0].y, 0.1f, 1e-5f);
    EXPECT_NEAR(bent->GetVertices()[1].y, 0.3f, 1e-5f) << "Both anchors move it.";
    EXPECT_EQ(bent->GetVertices()[2].y, 0);
    EXPECT_EQ(shared.GetVertices()[1].y, 0);
    World::Destroy(&vehicle);
    World::Frame(frame);
    // The bent copy must go with its vehicle.
    EXPECT_FALSE(bent);
}

TEST_F(WheelTest, BodyTiltsWithSpeed)
{
    Transform& body = AddPart("body");
    vehicle.AddComponent<TiltOnSpeed>().tiltTargets = {
        {.tiltTargetTransform = &body, .tiltMin = {-10, 0, 0}, .tiltMax = {30, 0, 0}, .maxSpeed = 10, .tiltTime = 0.1f}};
    // Speed over maxSpeed, held between 0 and 1, picks a tilt from tiltMin to tiltMax: 5 of 10 is
    // half way from -10 to 30, which is 10.
    for (const auto& [speed, tilt] : {std::pair(5.f, 10.f), std::pair(20.f, 30.f), std::pair(-8.f, -10.f)}) {
        Drive(speed, 0, 1);
        World::Frame(0);
        EXPECT_NEAR(DeltaAngle(0, body.GetLocalRotation().GetEuler().x), tilt, 0.5f) << speed;
    }
}

} // namespace
