/*
 * Checks that a mesh reports its bounds and refuses to draw a part whose triangles don't fit its
 * vertices, whether set in code or read from JSON.
 */
#include "engine/graphics/Mesh.h"

#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/World.h"

TEST(MeshTest, RefusesTrianglesWithoutVertices)
{
    World::Reset();
    Mesh& mesh = World::CreateAsset<Mesh>();
    mesh.SetVertices(std::array<Vector3, 3>{{{-1, 0, 0}, {0, 2, 0}, {3, 0, 0}}});
    mesh.SetTriangles(std::array{0, 1, 2});
    EXPECT_TRUE(mesh.CanDraw(0));
    EXPECT_FALSE(mesh.CanDraw(1));
    EXPECT_EQ(mesh.GetBounds(), Bounds::FromCorners({-1, 0, 0}, {3, 2, 0}));
    EXPECT_THROW(mesh.SetTriangles(std::array{0, 1}), std::invalid_argument);

    const LogCapture log;
    // With three vertices the indices 0 to 2 are valid, so 3 is one too high; such indices are
    // logged, while an incomplete triangle throws.
    for (const int wrong : {3, -1}) {
        mesh.SetTriangles(std::array{0, 1, wrong}, 1);
        EXPECT_FALSE(mesh.CanDraw(1)) << wrong;
    }
    auto& fromFile = World::CreateAsset<Mesh>();
    ReadJson(R"({"vertices": [{}, {}, {}], "parts": [[0, 1, 2, 0]]})", mesh.GetType(), &fromFile);
    EXPECT_FALSE(fromFile.CanDraw(0));
    mesh.Clear();
    EXPECT_FALSE(mesh.CanDraw(0));
    EXPECT_EQ(mesh.GetPartCount(), 1);
    // The two wrong indices and the file's four indices, which make no whole triangles, give three
    // errors.
    EXPECT_EQ(log.Count(LogLevel::Error), 3);
}
