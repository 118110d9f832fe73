// What shots leave behind in a mission.
#include "engine/Assets.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "tests/support/MissionTest.h"
#include "world/player/PlayerController.h"
#include "world/weapons/HitTypes.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/looks/EjectedRounds.h"
#include "world/weapons/marks/DecalManager.h"

namespace
{

class SurfacesTest : public MissionTest
{
};

TEST_F(SurfacesTest, AWallTakesAHoleAndTheBoltThrowsOutTheCase)
{
    ASSERT_TRUE(Play());
    Run(1);
    // Adds up the vertices of all decal meshes below the manager, because marks can share a mesh
    // and counting objects could miss a new one.
    const auto countCorners = [] {
        std::size_t count = 0;
        for (const auto* filter : DecalManager::Instance()->GetSceneObject().GetComponentsInChildren<MeshFilter>())
            count += filter->mesh->GetVertices().size();
        return count;
    };
    PlayerController& player = *PlayerController::GetActivePlayer();
    // Templates are left out, since the model that cases are copied from could otherwise count as
    // one.
    const auto countCases = [] {
        return std::ranges::count_if(World::FindAllLoaded<SceneObject>(),
                                     [](const SceneObject* each) { return !each->IsTemplate() && each->GetName().starts_with("Case"); });
    };
    // Nothing may be marked before the shot, or the count after it would prove nothing.
    ASSERT_EQ(countCorners(), 0);
    WeaponController& rifle = *player.GetWeapon();
    rifle.SetSourcePosition(true, {-4, 2, 15}); // Before the house of the kilns.
    // Only z differs from the source, so the shot goes straight along that axis.
    rifle.SetTargetPosition({-4, 2, 18});
    rifle.FireNow(*rifle.GetWeaponStats(), nullptr, HitTestType::Normal);
    Run(0.3f);
    // Four corners make one rectangular mark.
    EXPECT_GE(countCorners(), 4);
    // The case appears later than the hole, so it gets 0.7 seconds after the shot in all.
    Run(0.4f);
    EXPECT_GE(countCases(), 1);
}

} // namespace
