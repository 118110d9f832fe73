/*
 * Checks the engine's physics from outside: rays, sweeps and closest points, bodies under forces,
 * contacts, layers and joints. A test starts from a world that the fixture has just reset, puts
 * colliders and bodies in it, lets frames of 0.02 seconds pass and compares where things are with
 * values worked out by hand. Gravity, the running flag and the length of a step belong to the
 * whole program, not to a test. Whoever changes them has to do so after a reset, and again after
 * another one.
 */
#include "engine/physics/Physics.h"

#include <random>

#include <btBulletCollisionCommon.h>

#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/graphics/Mesh.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Rigidbody.h"

/// Writes down which contacts it hears of.
class ContactListener final : public Component
{
    REFLECTED_OBJECT(ContactListener)

public:
    // Keeps a copy, which each new beginning replaces. A test that means the very first contact
    // has to read it before another begins.
    void WhenContactBegins(const Contact& contact) override
    {
        heard += "begins ";
        first = contact;
    }
    void WhenContactLasts(const Contact&) override { ++lasting; }
    // A contact without a collider means that the other side was destroyed rather than moved away.
    // The space at the end keeps the words apart when several events are strung together.
    void WhenContactEnds(const Contact& contact) override { heard += contact.collider ? "ends " : "is gone "; }

    std::string heard;
    int lasting = 0;
    Contact first;
};

DESCRIBE(ContactListener, Component){};

/// Counts how often its shape is made.
class ShapelessCollider final : public Collider
{
    REFLECTED_OBJECT(ShapelessCollider)

public:
    // Mutable because MakeShape is const and still has to count.
    mutable int timesAsked = 0;

private:
    // Gives no shape at all. Whoever took null to mean "not made yet" would ask again, and the
    // count would show it.
    std::unique_ptr<btCollisionShape> MakeShape(Vector3 /*scale*/, bool /*mayBeHollow*/) const override
    {
        ++timesAsked;
        return nullptr;
    }
};

DESCRIBE(ShapelessCollider, Collider){};

namespace
{

struct PhysicsTest : testing::Test {
    PhysicsTest() { World::Reset(); }

    // The object is in its place before the component comes, so the component doesn't start at the
    // origin and jump.
    template<class T>
    static T& Add(Vector3 position, const char* name = "")
    {
        SceneObject& object = SceneObject::Create(name);
        object.GetTransform().SetPosition(position);
        return object.AddComponent<T>();
    }
    static Rigidbody& AddBox(Vector3 position, Vector3 size = Vector3::one)
    {
        auto& box = Add<BoxCollider>(position);
        box.SetSize(size);
        return box.GetSceneObject().AddComponent<Rigidbody>();
    }
    /// Its top is at height 0.
    static BoxCollider& AddFloor()
    {
        auto& floor = Add<BoxCollider>({0, -0.5f, 0}, "floor");
        floor.SetSize({100, 1, 100});
        return floor;
    }
    // The millisecond of slack keeps rounding in the sum from adding a frame. Run(0.02f) is
    // exactly one frame: 0 is below 0.019, 0.02 is not.
    static void Run(float seconds)
    {
        for (float time = 0; time < seconds - 0.001f; time += 0.02f)
            World::Frame(0.02f);
    }
    /// Two triangles, a metre square, in the plane z = 0, whose front looks along -z.
    static Mesh& MakeSquare()
    {
        auto& mesh = World::CreateAsset<Mesh>();
        // The uvs below equal x and y, so a hit's uv can be read off its place. The order of the
        // corners decides the front: for the first triangle (0, 1, 0) x (1, 1, 0) = (0, 0, -1).
        const Vector3 vertices[] = {{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}};
        const Vector2 uvs[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        const int triangles[] = {0, 1, 2, 0, 2, 3};
        mesh.SetVertices(vertices);
        mesh.SetUvs(uvs);
        mesh.SetTriangles(triangles);
        return mesh;
    }
};

constexpr Vector3 left{-1, 0, 0};

} // namespace

TEST_F(PhysicsTest, RaysHitTheNearSideOfWhatTheyMeet)
{
    auto& sphere = Add<SphereCollider>({10, 0, 0});
    sphere.SetRadius(2);
    auto& capsule = Add<CapsuleCollider>({20, 0, 0});
    capsule.SetHeight(6);
    capsule.SetDirection(0);
    auto& box = Add<BoxCollider>({30, 0, 0});
    box.SetCenter({1, 0, 0});
    box.GetTransform().SetLocalScale({2, 2, 2});

    const Ray ray{{0, 0.1f, 0}, {1, 0, 0}};
    std::vector<CastHit> hits;
    Physics::CastAll(ray, 100, Physics::allLayers, hits);
    ASSERT_EQ(hits.size(), 3);
    // The ray runs 0.1 above the centres. Sphere: 10 - sqrt(4 - 0.01) = 8.0025. Capsule, whose
    // height includes its ends: the near end is centred at 20 - 3 + 0.5 = 17.5, and 17.5 -
    // sqrt(0.25 - 0.01) = 17.01. Box: its centre is scaled too, to 30 + 2 * 1 = 32, less half its
    // doubled size.
    const std::pair<Collider*, float> expected[] = {{&sphere, 8.0025f}, {&capsule, 17.01f}, {&box, 31}};
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(hits[i].collider, expected[i].first);
        EXPECT_NEAR(hits[i].distance, expected[i].second, 0.002f);
        EXPECT_NEAR(hits[i].point.x, hits[i].distance, 1e-4f);
        EXPECT_LT(hits[i].normal.x, -0.9f);
    }
    EXPECT_EQ(Physics::Cast(ray, 100)->collider, &sphere);
    EXPECT_FALSE(Physics::Cast(ray, 7));
    // The ray leaves the sphere at 12 and ends at 13, so a hit on the way out would show.
    EXPECT_FALSE(Physics::Cast({{10, 0, 0}, {1, 0, 0}}, 3)) << "from inside";

    // Where things are now counts, not where they were in the last frame.
    sphere.GetTransform().SetPosition({10, 5, 0});
    EXPECT_EQ(Physics::Cast(ray, 100)->collider, &capsule);
    capsule.GetSceneObject().SetLayer(3);
    // The mask has a bit for each layer that counts; with bit 3 cleared the ray passes the
    // capsule.
    EXPECT_EQ(Physics::Cast(ray, 100, ~(1u << 3))->collider, &box);
    capsule.GetSceneObject().SetActive(false);
    EXPECT_EQ(Physics::Cast(ray, 100)->collider, &box);
    EXPECT_EQ(box.GetBounds().center, (Vector3{32, 0, 0}));
    box.GetTransform().SetLocalScale({4, 4, 4});
    // The scale moves the near side as well as the centre: 30 + 4 * 1 - 2 = 32.
    EXPECT_NEAR(Physics::Cast(ray, 100)->distance, 32, 0.001f);
    EXPECT_FALSE(Physics::Cast({{0, 0, 0}, {NAN, 0, 0}}, 100));
}

TEST_F(PhysicsTest, RaysGoThroughTheBackOfAMesh)
{
    auto& wall = Add<MeshCollider>({0, 0, 5});
    wall.SetSharedMesh(&MakeSquare());
    wall.GetTransform().SetLocalScale({2, 1, 1});
    // The wall is stretched to twice its width, so x = 0.5 is 0.25 in the mesh, and so is u. With
    // y = 0.75 the point is above the diagonal, in triangle 0.
    const auto hit = wall.Cast({{0.5f, 0.75f, 0}, {0, 0, 1}}, 100);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->triangle, 0);
    EXPECT_NEAR(hit->distance, 5, 1e-4f);
    EXPECT_TRUE(IsNear(hit->normal, {0, 0, -1}));
    EXPECT_NEAR(hit->uv.x, 0.25f, 1e-5f);
    EXPECT_NEAR(hit->uv.y, 0.75f, 1e-5f);
    EXPECT_FALSE(wall.Cast({{0.5f, 0.75f, 10}, {0, 0, -1}}, 100));

    std::vector<int> triangles;
    // The bounds are in the collider's own space: the wall stands at z = 5, yet a box around z = 0
    // is what finds it. This one begins above the square's top at 1.
    wall.FindTriangles(Bounds::FromCorners({0, 1.1f, -1}, {1, 2, 1}), triangles);
    EXPECT_EQ(triangles, std::vector<int>());
    wall.FindTriangles(Bounds::FromCorners({0, 0.8f, -1}, {1, 2, 1}), triangles);
    EXPECT_EQ(triangles, (std::vector{0, 1}));
    // A mesh that changes is taken up with the next shape.
    wall.GetSharedMesh()->Clear();
    wall.SetConvex(false);
    EXPECT_FALSE(wall.Cast({{0.5f, 0.75f, 0}, {0, 0, 1}}, 100));
}

TEST_F(PhysicsTest, SpheresSweep)
{
    // A sphere of radius 1 meets a capsule of radius 0.5 when their axes come within 1.5 of each
    // other. This one is 0.8 away at the start, the next is 1 to the side, and the third, at 2.5,
    // is out of reach.
    auto& near = Add<CapsuleCollider>({0, 0, 0.8f});
    auto& far = Add<CapsuleCollider>({1, 0, 10});
    Add<CapsuleCollider>({2.5f, 0, 5});
    std::vector<CastHit> hits;
    Physics::SweepAll(1, {{0, 0, 0}, {0, 0, 1}}, 100, Physics::allLayers, hits);
    ASSERT_EQ(hits.size(), 2);
    EXPECT_EQ(hits[0].collider, &near);
    EXPECT_EQ(hits[0].distance, 0) << "It touches it already.";
    EXPECT_EQ(hits[1].collider, &far);
    EXPECT_NEAR(hits[1].distance, 10 - std::sqrt(1.5f * 1.5f - 1), 0.01f);

    auto& wall = Add<MeshCollider>({-0.5f, 19.5f, 2});
    wall.SetSharedMesh(&MakeSquare());
    wall.GetTransform().SetLocalScale({2, 2, 2});
    // The wall is in the plane z = 2. From 0 the sphere goes 2 - 1 = 1 until it touches; from 1.5
    // it is only half a metre away and touches at once. A height of 20 keeps the capsules out of
    // it.
    for (const auto& [start, distance] : {std::pair(0.f, 1.f), {1.5f, 0.f}}) {
        Physics::SweepAll(1, {{0, 20, start}, {0, 0, 1}}, 100, Physics::allLayers, hits);
        ASSERT_EQ(hits.size(), 1);
        EXPECT_NEAR(hits[0].distance, distance, 0.01f);
    }
}

TEST_F(PhysicsTest, FindsTheClosestPoint)
{
    auto& sphere = Add<SphereCollider>({5, 0, 0});
    auto& box = Add<BoxCollider>({5, 0, 0});
    auto& mesh = Add<MeshCollider>({5, 0, 0});
    mesh.SetSharedMesh(&MakeSquare());
    // A point inside a solid is its own closest point. A mesh has no inside, and its back counts
    // here as well: the last point lies behind the square and is drawn to its edge at x = 6.
    const std::tuple<Collider*, Vector3, Vector3> cases[] = {
        {&sphere, {0, 0, 0}, {4.5f, 0, 0}},         {&box, {0, 3, 0}, {4.5f, 0.5f, 0}},  {&box, {5.1f, 0, 0}, {5.1f, 0, 0}},
        {&mesh, {5.2f, 0.3f, -2}, {5.2f, 0.3f, 0}}, {&mesh, {9, 0.5f, 1}, {6, 0.5f, 0}},
    };
    for (const auto& [collider, point, closest] : cases)
        EXPECT_LT(Distance(collider->GetClosestPoint(point), closest), 0.002f) << collider->GetType().name << " " << point.x;
}

TEST_F(PhysicsTest, BodiesFallRestAndFallOn)
{
    BoxCollider& floor = AddFloor();
    Rigidbody& crate = AddBox({0, 2, 0});
    crate.GetSceneObject().GetComponent<BoxCollider>()->SetCenter({0, 0.5f, 0}); // Its origin is at its bottom.
    Run(0.5f);
    // The tolerance is there because a body that falls in steps of 0.02 seconds is a little off
    // the exact 1.23 m.
    EXPECT_NEAR(crate.GetPosition().y, 2 - 9.81f * 0.25f / 2, 0.15f);
    EXPECT_NEAR(crate.GetVelocity().y, -9.81f * 0.5f, 0.1f);
    Run(5);
    EXPECT_NEAR(crate.GetPosition().y, 0, 0.02f);
    EXPECT_NEAR(crate.GetWorldCenterOfMass().y, 0.5f, 0.02f);
    EXPECT_TRUE(crate.IsSleeping());
    // The crate sleeps by now. Taking away what it rests on has to wake it, or it would hang in
    // the air.
    floor.GetSceneObject().SetActive(false);
    Run(1);
    EXPECT_LT(crate.GetPosition().y, -1);

    // Whoever moves the object moves the body.
    crate.GetTransform().SetPosition({0, 50, 0});
    Run(0.02f);
    EXPECT_NEAR(crate.GetPosition().y, 50, 0.5f);
    Physics::isRunning = false;
    const Vector3 before = crate.GetPosition();
    Run(0.5f);
    EXPECT_EQ(crate.GetPosition(), before);
}

TEST_F(PhysicsTest, ForcesMoveBodies)
{
    Physics::gravity = Vector3();
    struct Case {
        ForceMode mode;
        float speed;
    };
    // The body weighs 2 and a step lasts 0.02 seconds. Only Force and Acceleration are multiplied
    // by the time, and only Force and Impulse divided by the mass: 3 / 2 * 0.02 = 0.03, 3 * 0.02 =
    // 0.06, 3 / 2 = 1.5, and 3 as it is.
    for (const auto& [mode, speed] : {Case{ForceMode::Force, 0.03f}, Case{ForceMode::Acceleration, 0.06f}, Case{ForceMode::Impulse, 1.5f},
                                      Case{ForceMode::VelocityChange, 3}}) {
        Rigidbody& body = AddBox({0, 0, 0});
        body.SetMass(2);
        body.AddForce({3, 0, 0}, mode);
        Run(0.02f);
        EXPECT_NEAR(body.GetVelocity().x, speed, 1e-4f) << static_cast<int>(mode);
        EXPECT_EQ(body.GetAngularVelocity(), Vector3());
        // The next body starts at the same place and would be pushed out of this one.
        World::DestroyImmediate(&body.GetSceneObject());
    }
    Rigidbody& body = AddBox({0, 0, 0});
    // An arm of (0, 1, 0) and a force along x give a torque of (0, 1, 0) x (1, 0, 0) = (0, 0, -1).
    // An impulse works at once, so no frame is needed before the question.
    body.AddForceAtPosition({1, 0, 0}, {0, 1, 0}, ForceMode::Impulse);
    EXPECT_LT(body.GetAngularVelocity().z, 0) << "The top goes forward.";
    // A force that isn't a number has to be dropped whole: a single NaN in the velocity would
    // spread to the position and fail the check below.
    body.AddForce({NAN, 0, 0});
    Run(0.02f);
    EXPECT_GT(body.GetPosition().x, 0);
    body.SetFreezeRotation(true);
    Run(0.02f);
    EXPECT_EQ(body.GetAngularVelocity(), Vector3());
}

TEST_F(PhysicsTest, NothingSpoilsABodyForEver)
{
    const LogCapture log;
    AddFloor();
    Rigidbody& crate = AddBox({0, 2, 0});
    using Damage = void (*)(Rigidbody&);
    // All four are done to the same crate, one after another, so what one leaves behind would
    // spoil the next as well.
    for (const Damage damage :
         {Damage([](Rigidbody& body) { body.SetMass(NAN); }), Damage([](Rigidbody& body) { body.GetTransform().SetPosition({NAN, 0, 0}); }),
          Damage([](Rigidbody& body) { body.AddForce({1e18f, 0, 0}, ForceMode::Impulse); }),
          Damage([](Rigidbody& body) { body.GetSceneObject().AddComponent<CharacterJoint>().anchor = {NAN, 0, 0}; })}) {
        damage(crate);
        Run(0.1f);
        if (auto* joint = crate.GetSceneObject().GetComponent<CharacterJoint>())
            World::DestroyImmediate(joint);
        // Only the place is put back. The mass and the speed are not, so the crate comes to rest
        // on the floor at 0.5 only if the body itself got over them.
        crate.SetPosition({0, 2, 0});
        Run(2);
        EXPECT_NEAR(crate.GetPosition().y, 0.5f, 0.02f);
    }
}

TEST_F(PhysicsTest, TellsOfContacts)
{
    BoxCollider& floor = AddFloor();
    Rigidbody& crate = AddBox({0, 0.6f, 0});
    auto& listener = crate.GetSceneObject().AddComponent<ContactListener>();
    auto& below = floor.GetSceneObject().AddComponent<ContactListener>();
    Run(1);
    EXPECT_EQ(listener.heard, "begins ");
    EXPECT_EQ(below.heard, "begins ");
    EXPECT_GT(listener.lasting, 10);
    const Contact& contact = listener.first;
    EXPECT_EQ(contact.collider, &floor);
    // The floor has no body, so the crate hears of a collider alone, while the floor hears of the
    // crate's body.
    EXPECT_EQ(contact.body, nullptr);
    EXPECT_EQ(below.first.body, &crate);
    ASSERT_FALSE(contact.points.empty());
    // The normal points from the other side towards the listener: up for the crate, down for the
    // floor.
    EXPECT_GT(contact.points[0].normal.y, 0.99f);
    EXPECT_LT(below.first.points[0].normal.y, -0.99f);
    EXPECT_GT(contact.impulse.y, 0);
    // The velocity is that of the other side as the listener sees it, hence upwards: sqrt(2 * 9.81
    // * 0.1) = 1.4.
    EXPECT_NEAR(contact.relativeVelocity.y, std::sqrt(2 * 9.81f * 0.1f), 0.2f) << "The floor came up after a fall of 10 cm.";
    crate.GetTransform().SetPosition({0, 5, 0});
    Run(0.02f);
    EXPECT_EQ(listener.heard, "begins ends ");
    crate.GetTransform().SetPosition({0, 0.5f, 0});
    Run(0.1f);
    // Here the collider goes while the contact lasts. The listener has to hear of the end without
    // being handed a collider that is no more.
    World::DestroyImmediate(&floor.GetSceneObject());
    Run(0.1f);
    EXPECT_EQ(listener.heard, "begins ends begins is gone ");

    BoxCollider& plate = AddFloor();
    auto& pressed = plate.GetSceneObject().AddComponent<ContactListener>();
    crate.GetTransform().SetPosition({0, 0.5f, 0});
    Run(0.1f);
    World::DestroyImmediate(&crate.GetSceneObject());
    Run(0.1f);
    EXPECT_EQ(pressed.heard, "begins is gone ") << "It was the last body.";
}

TEST_F(PhysicsTest, TriggersAndLayersLetBodiesThrough)
{
    BoxCollider& floor = AddFloor();
    Rigidbody& crate = AddBox({0, 0.5f, 0});
    Run(0.5f);
    EXPECT_NEAR(crate.GetPosition().y, 0.5f, 0.02f);
    crate.GetSceneObject().SetLayer(5);
    Physics::SetLayersCollide(0, 5, false);
    // A body at rest may have fallen asleep, and a sleeping one would stay where it is whatever
    // the layers say.
    crate.WakeUp();
    Run(0.5f);
    EXPECT_LT(crate.GetPosition().y, 0);
    // The pair is given the other way round on purpose: the order of the two layers mustn't
    // matter.
    Physics::SetLayersCollide(5, 0, true);
    crate.SetPosition({0, 1, 0});
    floor.SetIsTrigger(true);
    Run(1);
    EXPECT_LT(crate.GetPosition().y, -1);
    // A trigger lets bodies through but still stops a ray.
    EXPECT_EQ(Physics::Cast({{0, 2, 0}, {0, -1, 0}}, 5)->collider, &floor);
}

TEST_F(PhysicsTest, KinematicBodiesPushOthers)
{
    Physics::gravity = Vector3();
    Rigidbody& ram = AddBox({0, 0, 0});
    ram.SetIsKinematic(true);
    Rigidbody& crate = AddBox({1.2f, 0, 0});
    for (int i = 0; i < 50; ++i) {
        ram.GetTransform().SetPosition({i * 0.02f, 0, 0});
        Run(0.02f);
    }
    // The ram ends at 49 * 0.02 = 0.98, and two boxes of size 1 can't be closer than 1, so the
    // crate has to be near 1.98.
    EXPECT_GT(crate.GetPosition().x, 1.9f);
    EXPECT_NEAR(ram.GetPosition().x, 0.98f, 1e-5f);
    ram.SetIsKinematic(false);
    ram.SetVelocity(left);
    Run(1);
    EXPECT_NEAR(ram.GetPosition().x, -0.02f, 0.05f);
}

TEST_F(PhysicsTest, CollidersBelongToWhatTheirObjectsAreGivenTo)
{
    Physics::gravity = Vector3();
    Rigidbody& body = AddBox({0, 0, 0});
    auto& plate = Add<BoxCollider>({3, 0, 0});
    Run(0.02f);
    plate.GetTransform().SetParent(&body.GetTransform());
    // Two boxes of the same size, at 0 and 3, share their centre at 1.5 as soon as the parent is
    // set, without a frame between.
    EXPECT_NEAR(body.GetWorldCenterOfMass().x, 1.5f, 1e-3f);
    body.SetVelocity({1, 0, 0});
    Run(1);
    EXPECT_NEAR(plate.GetTransform().GetPosition().x, 4, 0.01f);

    plate.GetTransform().SetParent(nullptr);
    EXPECT_NEAR(body.GetWorldCenterOfMass().x, 1, 0.01f);
    Run(5);
    // Alone again, the body would go from 1 to 6 in these five seconds. The plate stayed at 4 and
    // stops it at about 3.
    EXPECT_LT(body.GetPosition().x, 3.1f) << "It's in the way.";
}

/// Single colliders are brought up to date alone, as the others take long.
TEST_F(PhysicsTest, EachColliderIsAsCurrentAloneAsWithAllOthers)
{
    Physics::gravity = Vector3();
    const Rigidbody& other = AddBox({50, 0, 0});
    std::vector<Collider*> colliders;
    for (int i = 0; i < 12; ++i)
        colliders.push_back(i % 3 == 0 ? AddBox({3.f * i, 0, 0}).GetSceneObject().GetComponent<Collider>()
                                       : &Add<BoxCollider>({3.f * i, 0, 0}));
    std::mt19937 random(7);
    // The generator's numbers are fixed by the standard, while those of its distributions differ
    // between libraries. The remainder keeps a failing round the same everywhere.
    const auto pick = [&](int count) { return static_cast<int>(random() % count); };
    const auto change = [&](Collider& collider) {
        Transform& transform = collider.GetTransform();
        Transform& parent = colliders[pick(12)]->GetTransform();
        auto* body = collider.GetSceneObject().GetComponent<Rigidbody>();
        switch (pick(8)) {
        case 0:
            return transform.SetLocalScale(Vector3::one * (0.5f + pick(3)));
        case 1:
            // If the one that was picked already hangs below this one, the two would form a ring,
            // so this one is set free instead.
            return transform.SetParent(parent.IsChildOf(&transform) ? nullptr : &parent);
        case 2:
            return collider.GetSceneObject().SetActive(!collider.GetSceneObject().IsActiveSelf());
        case 3:
            return static_cast<BoxCollider&>(collider).SetCenter({0, static_cast<float>(pick(3)), 0});
        case 4:
            // Two colliders in three have no body. For them cases 4 and 5 fall through to a change
            // of place.
            if (body)
                return body->SetIsKinematic(!body->GetIsKinematic());
            [[fallthrough]];
        case 5:
            if (body)
                return body->SetVelocity({0, 1, 0});
            [[fallthrough]];
        default:
            return transform.SetPosition({static_cast<float>(pick(40)), static_cast<float>(pick(40)), 0});
        }
    };
    for (int round = 0; round < 2000; ++round) {
        for (int i = pick(4); i >= 0; --i)
            change(*colliders[pick(12)]);
        const Collider& asked = *colliders[pick(12)];
        // This has to be asked before the line below, which would otherwise do the work and leave
        // nothing to compare.
        const Bounds alone = asked.GetBounds();
        other.GetWorldCenterOfMass(); // Which brings all up to date.
        const Bounds withAll = asked.GetBounds();
        ASSERT_TRUE(IsNear(alone.center, withAll.center) && IsNear(alone.extents, withAll.extents)) << "in round " << round;
        // Frames come only now and then, so that changes also pile up over several rounds.
        if (pick(5) == 0)
            World::Frame(0.02f);
    }
}

TEST_F(PhysicsTest, WhatIsPutElsewhereHasNoSpeed)
{
    Physics::gravity = Vector3();
    Rigidbody& body = AddBox({0, 0, 0});
    body.SetIsKinematic(true);
    Run(0.02f);
    // Taken as a movement this would be 100 m in 0.02 seconds, or 5000 m/s, and the body would fly
    // off once it is free.
    body.SetPosition({100, 0, 0});
    Run(0.02f);
    body.SetIsKinematic(false);
    Run(1);
    EXPECT_EQ(body.GetPosition(), Vector3(100, 0, 0));
}

TEST_F(PhysicsTest, WhatIsStuckComesOutAsSlowlyAsItMust)
{
    Physics::gravity = Vector3();
    // The box reaches up to 2 and the crate is centred at 1.2, so it has to rise 1.3 to be free.
    // In 0.2 seconds a limit of 1 m/s allows 0.2 of that.
    const auto measure = [](float limit) {
        Add<BoxCollider>({0, 0, 0}).SetSize({10, 4, 10});
        Rigidbody& crate = AddBox({0, 1.2f, 0});
        crate.SetMaximumDepenetrationVelocity(limit);
        Run(0.2f);
        return crate.GetPosition().y - 1.2f;
    };
    const float free = measure(std::numeric_limits<float>::infinity());
    World::Reset();
    // Set again because the reset came after the first time.
    Physics::gravity = Vector3();
    const float slow = measure(1);
    EXPECT_GT(free, 0.4f);
    EXPECT_GT(slow, 0.1f);
    EXPECT_LT(slow, 0.25f);
}

TEST_F(PhysicsTest, QuickBodiesStopAtThinWalls)
{
    Physics::gravity = Vector3();
    Add<BoxCollider>({5, 0, 0}).SetSize({0.02f, 5, 5});
    Rigidbody& bullet = AddBox({0, 0, 0}, {0.2f, 0.2f, 0.2f});
    bullet.SetCollisionDetectionMode(CollisionDetectionMode::ContinuousDynamic);
    // That is 1.2 m in a step: from 4.8 to 6, with the wall at 5 in between. Looking only at where
    // steps end, nothing would touch.
    bullet.SetVelocity({60, 0, 0});
    Run(1);
    EXPECT_LT(bullet.GetPosition().x, 5);
}

/// A chain of three that hangs from a fixed place and swings. The same in every run, to the last bit.
static std::vector<Vector3> Swing()
{
    World::Reset();
    std::vector<Rigidbody*> links;
    for (int i = 0; i < 3; ++i) {
        auto& capsule = SceneObject::Create("link", i == 0 ? nullptr : &links.back()->GetTransform()).AddComponent<CapsuleCollider>();
        capsule.SetRadius(0.1f);
        capsule.SetHeight(1);
        capsule.SetDirection(0);
        capsule.GetTransform().SetPosition({i + 0.5f, 0, 0});
        links.push_back(&capsule.GetSceneObject().AddComponent<Rigidbody>());
        links.back()->SetAngularDrag(3);
        auto& joint = capsule.GetSceneObject().AddComponent<CharacterJoint>();
        // Links are 1 long and centred at i + 0.5, so this is the end at x = i, where the link
        // before it stops. For the first it is the origin, and without a connected body it is held
        // there.
        joint.anchor = {-0.5f, 0, 0};
        joint.connectedBody = i == 0 ? nullptr : links[i - 1];
        joint.swingAxis = {0, 0, 1};
        joint.swing1Limit.limit = 80;
        // The joint's settings are plain fields, so it is made anew once all of them are written.
        joint.Rebuild();
    }
    std::vector<Vector3> places;
    for (int i = 0; i < 300; ++i)
        World::Frame(0.02f);
    for (const Rigidbody* link : links)
        places.push_back(link->GetPosition());
    return places;
}

TEST_F(PhysicsTest, JointsHoldWithinTheirLimits)
{
    const std::vector<Vector3> places = Swing();
    EXPECT_NEAR(Length(places[0]), 0.5f, 0.02f);
    // Gravity would pull the first link to 90 degrees; the limit holds it at 80.
    EXPECT_NEAR(AngleBetween(places[0], {1, 0, 0}), 80, 4);
    EXPECT_LT(places[2].y, -2);
    // Compared without tolerance: a second run from a reset world has to give the same bits.
    EXPECT_EQ(Swing(), places);
}

TEST_F(PhysicsTest, ShapesAreThereBeforeTheFirstQuestion)
{
    Physics::isRunning = false; // As while a level loads.
    auto& collider = Add<ShapelessCollider>({});
    World::Frame(0);
    // A frame of no length, with physics stopped, has to make the shape all the same. The ray
    // below then mustn't ask for it again.
    EXPECT_EQ(collider.timesAsked, 1);
    Physics::Cast({{}, Vector3::up}, 1);
    EXPECT_EQ(collider.timesAsked, 1);
}

TEST_F(PhysicsTest, ALongerStepCountsFromTheNextOneOn)
{
    struct Slower {
        static void Slow() { Time::fixedStep = 0.05f; }
    };
    int steps = 0;
    World::GetFrameLoop().Find("Physics")->parts.push_back({.name = "Count", .update = Bind([&steps] {
                                                                                 ++steps;
                                                                                 Slower::Slow();
                                                                             })});
    World::Frame(0.1f);
    // At the old length 0.1 seconds would hold five steps. After the first one each takes 0.05,
    // and a third would end at 0.12, past the frame.
    EXPECT_EQ(steps, 2) << "0.02 and 0.05 seconds";
}

TEST_F(PhysicsTest, AJointTwistsFurtherToOneSide)
{
    Physics::gravity = Vector3();
    Rigidbody& wall = AddBox({0, 0, 0}, {0.1f, 0.1f, 0.1f});
    wall.SetIsKinematic(true);
    for (const float side : {1.f, -1.f}) {
        Rigidbody& arm = AddBox({1, 0, 0}, {0.1f, 0.1f, 0.1f});
        auto& joint = arm.GetSceneObject().AddComponent<CharacterJoint>();
        joint.connectedBody = &wall;
        // The two limits differ so that a mix-up of sides or signs shows.
        joint.lowTwistLimit.limit = -20;
        joint.highTwistLimit.limit = 70;
        joint.Rebuild();
        for (int i = 0; i < 100; ++i) {
            // Without the joint, 2 rad/s² would turn the arm by about 4 radians in two seconds,
            // far beyond either limit, so it ends up pressed against its stop.
            arm.AddTorque({side * 2, 0, 0}, ForceMode::Acceleration);
            Run(0.02f);
        }
        const Vector3 up = arm.GetRotation() * Vector3::up;
        EXPECT_NEAR(SignedAngleBetween(Vector3::up, up, Vector3::right), side > 0 ? 70 : -20, 6);
        World::DestroyImmediate(&arm.GetSceneObject());
    }
}
