/*
 * Logs shots under two indices, before and after the display is turned on, and compares the
 * rendered traces with a stored picture.
 */
#include "world/player/controls/ShotTrace.h"

#include "engine/World.h"
#include "engine/graphics/Camera.h"
#include "tests/support/PictureTest.h"

namespace
{

using ShotTraceTest = PictureTest;

TEST_F(ShotTraceTest, ShowsTheLastShot)
{
    // Half a unit in front of the plane z = 0, in which the traces lie.
    SceneObject::Create("Camera").AddComponent<Camera>().GetTransform().SetPosition({0, 0, -0.5f});
    const ShotTrace earlier{{-1, -0.2f, 0}, {1, -0.2f, 0}, {0, -0.2f, 0}, {0, 1, 0}};
    ShotTrace::Log(0, earlier);
    ShotTrace::isShown = true;
    ShotTrace::Log(0, earlier);
    ShotTrace::Log(0, {{-0.3f, 0.1f, 0}, {0.3f, 0.1f, 0}, {0.2f, 0.1f, 0}, {-1, 1, 0}});
    ShotTrace::Log(1, {{-0.3f, -0.1f, 0}, {0.3f, -0.1f, 0}, {0.1f, -0.1f, 0}, {-1, 1, 0}});
    World::Frame(0.25f);
    ShotTrace::Render();
    World::Frame(0.25f);
    ShotTrace::Render();
    ExpectFrame("world/player/controls/pictures/ShotTrace.png");
}

} // namespace
