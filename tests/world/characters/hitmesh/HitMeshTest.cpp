/*
 * Checks hits on the triangles of meshes, from single ones up to whole figures. Squares at known
 * depths give distances that can be worked out by hand, for stiff meshes that follow their object
 * and for bent ones that follow bones. A mesh is posed when it is first asked and keeps that pose
 * within the frame, unless something like ResetTransformed or a new frame makes it pose again.
 * DRCS asks the registered meshes together with the ordinary colliders, and the last tests shoot
 * at figures of the sample.
 */
#include <random>

#include "engine/Log.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/physics/Collider.h"
#include "tests/world/characters/SampleFigures.h"
#include "world/characters/CharacterSkinFactory.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/hitmesh/DRCMesh.h"
#include "world/characters/hitmesh/DRCS.h"
#include "world/characters/hitmesh/SRCMesh.h"

namespace
{

// It starts at -5, so a square at z is hit after z + 5.
constexpr Ray ahead{{0, 0, -5}, {0, 0, 1}};

/// Squares of 2 m, one behind the other at those places. They face where z is negative.
Mesh& MakeSquares(std::initializer_list<float> places)
{
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;
    std::vector<int> triangles;
    for (const float z : places) {
        // The indices of a square count from its own first corner, as all squares share one list.
        const int first = static_cast<int>(vertices.size());
        vertices.insert(vertices.end(), {{-1, -1, z}, {-1, 1, z}, {1, 1, z}, {1, -1, z}});
        uvs.insert(uvs.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
        triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    auto& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(vertices);
    mesh.SetUvs(uvs);
    mesh.SetTriangles(triangles);
    return mesh;
}

SRCMesh& AddStiff(Mesh& mesh, Vector3 position = {})
{
    SceneObject& object = SceneObject::Create("Stiff");
    object.GetTransform().SetPosition(position);
    object.AddComponent<MeshFilter>().mesh = &mesh;
    auto& renderer = object.AddComponent<MeshRenderer>();
    auto& made = object.AddComponent<SRCMesh>();
    // Initialize reads the mesh through the renderer, so the filter and the renderer must be there
    // before it.
    made.Initialize(renderer, object.GetTransform());
    return made;
}

struct HitMeshTest : testing::Test {
    HitMeshTest() { World::Reset(); }

    DRCHitInfo hit;
    const LogCapture log;
};

TEST_F(HitMeshTest, StiffOnesMoveWithTheirObject)
{
    SRCMesh& mesh = AddStiff(MakeSquares({0, 0.5f}));
    // Scaled by 2 the squares stand at 0 and 1 and reach 2 m to each side.
    mesh.GetTransform().SetLocalScale({2, 2, 2});
    EXPECT_TRUE(mesh.RayCast({{1.5f, 0.5f, -5}, {0, 0, 1}}, 100, hit));
    EXPECT_FLOAT_EQ(hit.hitDistance, 5);
    EXPECT_TRUE(IsNear(hit.hitNormal, Vector3{0, 0, -1}));
    // The hit at (1.5, 0.5) is (0.75, 0.25) in the mesh, and adding 1 and halving gives the
    // coordinates.
    EXPECT_TRUE(IsNear(hit.textureCoordinates, Vector2{0.875f, 0.625f}));
    EXPECT_EQ(hit.hitObject, &mesh.GetSceneObject());

    // There is one tag for each triangle, so the first two belong to the first square. RayCast
    // passes those with tag 1 and reaches the second square after 6.
    mesh.trianglesTags = {1, 1, 64, 64};
    EXPECT_TRUE(mesh.RayCast(ahead, 100, hit));
    EXPECT_FLOAT_EQ(hit.hitDistance, 6) << "A thin shot passes the first square.";
    EXPECT_EQ(hit.drcTag, 64);
    DRCHitInfo ofBall;
    // Asked together with a ball, the thin ray does stop at the first square. The ball touches
    // half a metre earlier, as its radius isn't scaled with the mesh.
    EXPECT_TRUE(mesh.RaySphereCast(ahead, 100, 0.5f, hit, ofBall));
    EXPECT_FLOAT_EQ(hit.hitDistance, 5);
    EXPECT_FLOAT_EQ(ofBall.hitDistance, 4.5f) << "The ball is as large as in the world.";
    EXPECT_EQ(ofBall.drcTag, 1);
    EXPECT_TRUE(mesh.RaySphereCast({{2.2f, 0, -5}, {0, 0, 1}}, 100, 0.5f, hit, ofBall));
    EXPECT_EQ(hit.hitDistance, DRCHitInfo().hitDistance) << "Only the ball hits, and nothing is left of the hit before.";
    // The ball would touch only after 4.5, so a range of 4 is too short.
    EXPECT_FALSE(mesh.RaySphereCast(ahead, 4, 0.5f, hit, ofBall));
    // The largest float as a range mustn't spoil the sums.
    EXPECT_TRUE(mesh.RaySphereCast(ahead, std::numeric_limits<float>::max(), 0.5f, hit, ofBall));
    EXPECT_FLOAT_EQ(ofBall.hitDistance, 4.5f);

    // Mirroring turns the winding of the triangles round, which has to be made up for, or the
    // front would be at the back. The second square, at 0.5 + 2, is hit after 7.5.
    mesh.GetTransform().SetLocalScale({-1, 1, 1});
    mesh.GetTransform().SetPosition({0, 0, 2});
    EXPECT_TRUE(mesh.RayCast(ahead, 100, hit)) << "A mirrored one still has its front there.";
    EXPECT_FLOAT_EQ(hit.hitDistance, 7.5f);
    EXPECT_TRUE(IsNear(hit.hitNormal, Vector3{0, 0, -1}));
    EXPECT_FALSE(mesh.RayCast({{0, 0, 9}, {0, 0, -1}}, 100, hit));
}

TEST_F(HitMeshTest, AnswersBallsAndOverlaps)
{
    // The further square comes first in the mesh, so the order of the hits can be told from their
    // distance.
    SRCMesh& mesh = AddStiff(MakeSquares({2, 0}));
    std::vector<DRCHitInfo> hits;
    EXPECT_TRUE(mesh.SphereCast(0.5f, {0, 0.1f, -5}, {0, 0.1f, 5}, false, hit, hits));
    // The ball touches both triangles of both squares. The single hit is the nearest of them,
    // while the list starts with the first in the mesh.
    ASSERT_EQ(hits.size(), 4);
    EXPECT_FLOAT_EQ(hits.front().hitDistance, 6.5f) << "They keep the order of the mesh.";
    EXPECT_FLOAT_EQ(hit.hitDistance, 4.5f);
    EXPECT_TRUE(mesh.SphereCast(0.5f, {0, 0.1f, -5}, {0, 0.1f, 5}, true, hit, hits));
    EXPECT_EQ(hits.size(), 1);

    // With false at the end the box around the mesh is enough, and with true a triangle has to be
    // touched.
    EXPECT_TRUE(mesh.OverlapSphere({0, 0, 1}, 0.5f, false, false));
    EXPECT_FALSE(mesh.OverlapSphere({0, 0, 1}, 0.5f, false, true)) << "It is between the squares.";
    EXPECT_TRUE(mesh.OverlapSphere({0, 0, 1}, 1, false, true));
    const Quaternion turn = Quaternion::Euler(0, 45, 0);
    // Turned by 45 degrees it reaches 0.8 times 1.414, or 1.13, and so touches the squares 1 m
    // away. With the default axes it reaches only 0.8.
    OBB box{{0, 0, 1}, {turn * Vector3::right, turn * Vector3::up, turn * Vector3::forward}, {0.8f, 0.1f, 0.8f}};
    EXPECT_TRUE(mesh.OverlapBox(box, false, true));
    box.d = OBB().d;
    EXPECT_TRUE(mesh.OverlapBox(box, false, false));
    EXPECT_FALSE(mesh.OverlapBox(box, false, true));

    // An excluded mesh can still be asked on purpose, with true as the third argument. A disabled
    // one doesn't answer even then.
    mesh.excludeFromSystem = true;
    EXPECT_FALSE(mesh.RayCast(ahead, 100, hit) || mesh.OverlapSphere({}, 1, false, true));
    EXPECT_TRUE(mesh.OverlapSphere({}, 1, true, true));
    mesh.SetEnabled(false);
    EXPECT_FALSE(mesh.OverlapSphere({}, 1, true, true));
}

TEST_F(HitMeshTest, RefusesWhatDoesNotFit)
{
    SRCMesh& mesh = AddStiff(MakeSquares({0}));
    // The square has two triangles and so two tags. A third one makes the mesh refuse to work and
    // not answer at all.
    mesh.trianglesTags.push_back(8);
    mesh.Initialization();
    EXPECT_TRUE(log.Has("Tags count does not match triangles count: 3 ||| 2"));
    EXPECT_FALSE(mesh.RayCast(ahead, 100, hit));

    SceneObject& object = SceneObject::Create("Bent", &mesh.GetTransform());
    // A bent mesh needs a skinned renderer and gets a plain one. The message names the object and
    // then its parent.
    object.AddComponent<DRCMesh>().Initialize(*mesh.renderComponent, object.GetTransform());
    EXPECT_TRUE(log.Has("not of type 'SkinnedMeshRenderer' Bent < Stiff"));

    // Whoever changes a mesh later costs hits, and nothing else.
    SRCMesh& changed = AddStiff(MakeSquares({0, 1}));
    EXPECT_TRUE(changed.RayCast(ahead, 100, hit));
    changed.renderComponent->GetMesh()->SetVertices({});
    // Without the test of the box around the mesh, the triangles themselves are asked.
    changed.aabbIntersectionTest = false;
    // The pose from before is still in use, so the emptied mesh isn't noticed yet. The new scale
    // below forces another pose, and then nothing is left to hit.
    EXPECT_TRUE(changed.RayCast(ahead, 100, hit));
    EXPECT_EQ(changed.GetTrianglesFromTag(0).vertices.size(), 0);
    changed.GetTransform().SetLocalScale({2, 2, 2});
    EXPECT_FALSE(changed.RayCast(ahead, 100, hit));
}

TEST_F(HitMeshTest, BentOnesArePosedOnceInAFrame)
{
    Mesh& shown = MakeSquares({0});
    // All four corners hang on bone 0 with full weight, so the square goes exactly where the bone
    // goes.
    shown.SetBoneWeights(std::vector<BoneWeight>(4, {{0}, {1}}));
    shown.SetBindPoses(std::array{Matrix4x4{}});
    SceneObject& object = SceneObject::Create("Bent");
    Transform& bone = SceneObject::Create("Bone").GetTransform();
    auto& renderer = object.AddComponent<SkinnedMeshRenderer>();
    renderer.mesh = &shown;
    renderer.bones = {&bone};
    auto& mesh = object.AddComponent<DRCMesh>();
    mesh.Initialize(renderer, object.GetTransform());
    const auto getDistance = [&] {
        mesh.RayCast(ahead, 100, hit);
        return hit.hitDistance;
    };
    mesh.aabbIntersectionTest = false;
    EXPECT_EQ(getDistance(), 5);
    // The bone has moved, but the pose of this frame is kept until it is reset or the next frame
    // begins.
    bone.SetPosition({0, 0, 3});
    EXPECT_EQ(getDistance(), 5);
    mesh.ResetTransformed();
    EXPECT_EQ(getDistance(), 8);
    bone.SetPosition({0, 0, 4});
    World::Frame(0);
    EXPECT_EQ(getDistance(), 9);

    EXPECT_EQ(mesh.GetClosestBone(hit.triangleIndex, hit.barycentricCoordinate), &bone);
    bone.SetPosition({0, 0, 6});
    // This follows the bones as they are now, at 6, while the pose of the frame is still at 4.
    const auto face = mesh.GetPointOnSkinnedMesh(hit.triangleIndex, hit.barycentricCoordinate);
    ASSERT_TRUE(face);
    EXPECT_TRUE(IsNear(face->point, Vector3{0, 0, 6}) && IsNear(face->normal, Vector3{0, 0, -1}));
    // The square has only the triangles 0 and 1, so there is no answer for 2.
    EXPECT_FALSE(mesh.GetPointOnSkinnedMesh(2, {}));

    Mesh& coarse = MakeSquares({-1, 1});
    coarse.SetBoneWeights(std::vector<BoneWeight>(8, {{0}, {1}}));
    coarse.SetBindPoses(std::array{Matrix4x4{}});
    // Another mesh can take the hits while the renderer goes on showing its own. With the bone at
    // 6 the nearer square stands at 5, which gives 10.
    mesh.Initialize(renderer, object.GetTransform(), &coarse);
    EXPECT_EQ(getDistance(), 10);
    EXPECT_EQ(renderer.mesh, &shown);
}

TEST_F(HitMeshTest, AllAreAskedAtOnce)
{
    // Made before there is a DRCS, this one isn't registered later either: the rays below reach
    // 100 m and never report it.
    AddStiff(MakeSquares({0}), {0, 0, 50});
    World::Frame(0);
    EXPECT_TRUE(DRCS::GetObjects().empty()) << "Nobody has asked for it.";
    auto& settings = SceneObject::Create("Set").AddComponent<DRCS>();
    SRCMesh& far = AddStiff(MakeSquares({0}), {0, 0, 4});
    SRCMesh& near = AddStiff(MakeSquares({0}), {0, 0, 1});
    near.DRCGroupID = "glass";
    SceneObject& wall = SceneObject::Create("Wall");
    wall.AddComponent<BoxCollider>();
    // The wall stands between the two squares and hides the far one, unless colliders are ignored.
    wall.GetTransform().SetPosition({0, 0, 3});
    World::Frame(0);

    std::vector<DRCHitInfo> hits;
    // The string keeps the order of the hits: the meshes by distance, then the collider, even
    // where it is nearer than a mesh.
    const auto ask = [&](bool ignoreColliders, const DRCS::Groups* groups = nullptr) {
        std::string found;
        DRCS::RayCastAll(ahead, 100, hits, ignoreColliders, groups);
        for (const DRCHitInfo& each : hits)
            found += each.drcmObject == &far ? "far " : each.drcmObject == &near ? "near " : each.hitObject->GetName() + " ";
        return found;
    };
    // Groups narrow down the meshes only, so the wall is still reported.
    const DRCS::Groups glass{"glass"};
    EXPECT_EQ(ask(false), "near Wall ");
    EXPECT_EQ(ask(true), "near far Wall ");
    EXPECT_EQ(ask(true, &glass), "near Wall ");
    // With no layer in the mask the wall isn't seen and hides nothing.
    settings.mask = 0;
    EXPECT_EQ(ask(false), "near far ");
    near.GetSceneObject().SetActive(false);
    EXPECT_EQ(ask(false), "far ");
    EXPECT_FALSE(DRCS::RayCastAll(ahead, 8.9f, hits, true)) << "It is 9 m away.";

    // Within a frame the same question gets the same answer, even though near is back. A question
    // with another argument is asked afresh, and the next frame forgets the old answers.
    settings.cachingRays = true;
    EXPECT_EQ(ask(false), "far ");
    near.GetSceneObject().SetActive(true);
    EXPECT_EQ(ask(false), "far ");
    EXPECT_EQ(ask(true), "near far ");
    World::Frame(0);
    EXPECT_EQ(ask(false), "near far ");

    EXPECT_TRUE(DRCS::SphereCast(0.5f, {0, 0, -5}, {0, 0, 5}, hits));
    EXPECT_EQ(hits.front().drcmObject, &near);
    std::vector<DRCM*> overlapped;
    EXPECT_TRUE(DRCS::OverlapSphere({0, 0, 4}, 1, overlapped, false, true));
    EXPECT_EQ(overlapped, (std::vector<DRCM*>{&far}));
    // A destroyed mesh leaves the list by the next frame, and only near remains.
    World::Destroy(&far.GetSceneObject());
    World::Frame(0);
    EXPECT_EQ(DRCS::GetObjects().size(), 1);
}

class FigureHitTest : public testing::Test
{
protected:
    CharacterSkinInstance& Take(const std::string& skin)
    {
        factory = std::make_shared<CharacterSkinFactory>(skin);
        SampleFigures::Await(*factory->Load());
        auto& figure = dynamic_cast<CharacterSkinInstance&>(*factory->Instantiate());
        // One frame lets the figure take its pose before anything is aimed at it.
        World::Frame(0.1f);
        return figure;
    }

    const SampleFigures sample;
    std::shared_ptr<CharacterSkinFactory> factory;
    const LogCapture log;
};

TEST_F(FigureHitTest, KnowsWhatPartWasHit)
{
    SceneObject::Create("Set").AddComponent<DRCS>();
    CharacterSkinInstance& figure = Take("guard_1");
    for (const auto& [bone, name] : {std::pair{"Head", "Head"}, {"Spine", "Body"}, {"L_Arm_Lower", "Arm"}, {"R_Leg_Lower", "Leg"}}) {
        const Transform* target = figure.BoneTransform(CharacterSkinInstance::BoneID(bone));
        ASSERT_TRUE(target) << bone;
        // Bones lie inside the body, so a ray through one from 5 m in front has to meet the skin
        // of that part first.
        const Vector3 from = target->GetPosition() + Vector3{0, 0.02f, 5};
        DRCHitInfo hit;
        EXPECT_TRUE(DRCS::RayCast({from, {0, 0, -1}}, 10, hit, true)) << bone;
        EXPECT_EQ(hit.drcTagName, name);
        EXPECT_EQ(hit.hitObject->GetComponentInParent<CharacterSkinInstance>(), &figure);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
}

/// The boxes around its triangles hide none.
TEST_F(FigureHitTest, FindsTheSameAsALookAtAllTriangles)
{
    CharacterSkinInstance& figure = Take("squadMila_Head+squadMila_Body");
    // Away from the origin and turned, a mix-up of local and world space shows up as a wrong
    // distance.
    figure.GetTransform().SetPosition({30, 0, -20});
    figure.GetTransform().SetLocalRotation(Quaternion::Euler(0, 70, 0));
    World::Frame(0.1f);
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> range(-1, 1);
    int hits = 0;
    for (DRCM* mesh : figure.DRCMs()) {
        auto& renderer = dynamic_cast<SkinnedMeshRenderer&>(*mesh->renderComponent);
        auto& baked = World::CreateAsset<Mesh>();
        renderer.Bake(baked);
        PosedTriangles all;
        // This takes the renderer's place and turn, but not its scale.
        all.Take(baked, Matrix4x4::FromPose(renderer.GetTransform().GetPosition(), renderer.GetTransform().GetRotation()));
        const Bounds bounds = renderer.GetBounds();
        for (int i = 0; i < 200; ++i) {
            // The targets lie anywhere in the box around the mesh and the rays come from any side,
            // so some hit and some miss.
            const Vector3 target = bounds.center + Scale(bounds.extents, {range(random), range(random), range(random)});
            const Vector3 from = target + Normalize(Vector3{range(random), range(random), range(random)}) * 5;
            const Ray ray{from, Normalize(target - from)};
            // It starts as the distance of a hit that never was, so a miss can be compared in the
            // same way as a hit.
            float expected = DRCHitInfo().hitDistance;
            for (std::size_t triangle = 0; triangle < all.GetCount(); ++triangle)
                expected = std::min(expected, RayTriangleIntersect(ray, all.Get(int(triangle))).value_or(expected));
            DRCHitInfo hit;
            mesh->RayCast(ray, 100, hit);
            EXPECT_NEAR(hit.hitDistance, expected, 0.001f);
            hits += hit.hitDistance < 100;
        }
    }
    // If nearly all rays missed, the comparison would show nothing.
    EXPECT_GT(hits, 100);
}

} // namespace
