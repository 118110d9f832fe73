/*
 * Steers the figures of the Brains scene with the mouse and keys and follows them through aiming,
 * changing weapons, death and replacement. Find picks a living figure by the start of its name, so
 * after the deaths the same call finds the successor. GetAimError measures how well a figure
 * follows the pointer, which the test leaves on the sniper's chest for its whole length.
 */
#include "ai/brain/AIBrain.h"
#include "ai/brain/AIBrainManager.h"
#include "ai/brain/AIBrainStatus.h"
#include "engine/Scene.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/text/UITextBlock.h"
#include "world/weapons/WeaponController.h"

namespace
{

class BrainsSceneTest : public ProgramTest
{
protected:
    BrainsSceneTest()
    {
        Start("Brains");
        // Four brains are the full cast; a test that began earlier could get null from Find.
        EXPECT_TRUE(AwaitThat([] { return Scene::Find("Brains") && AIBrainManager::Instance()->BrainList().size() == 4; }));
        Run(0.1f);
    }

    /// The living one of that kind, or null.
    static AIBrain* Find(std::string_view kind)
    {
        for (AIBrain* brain : AIBrainManager::Instance()->BrainList())
            if (brain->GetName().starts_with(kind) && brain->GetSceneObject().IsActive() && !brain->IsDead())
                return brain;
        return nullptr;
    }
    /// How far its weapon points beside the pointer, in degrees.
    static float GetAimError(const AIBrain& brain)
    {
        const Transform& weapon = brain.GetWeapon()->GetTransform();
        // The pointer is only a direction in the world, so a point 1.5 along its ray serves as the
        // target.
        const Vector3 target = Camera::GetMain()->ScreenToRay(Input::GetMousePosition()).GetPoint(1.5f);
        return AngleBetween(weapon.GetForward(), target - weapon.GetPosition());
    }
};

} // namespace

TEST_F(BrainsSceneTest, FiguresObeyDieAndComeBackAsNew)
{
    AIBrain& sniper = *Find("sniper");
    const Vector3 chest = sniper.GetTransform().GetPosition() + Vector3::up * 1.2f;
    const Vector3 place = Camera::GetMain()->WorldToScreen(chest);
    Input::Send(MouseMove{{place.x, place.y}, {}});
    Press(KeyCode::Mouse0);
    Run(0.1f);
    // The click on the sniper makes the status text name what it is doing.
    EXPECT_NE(World::FindSceneObject("Status")->RequireComponent<UITextBlock>().GetText().find("AIAction_Idle"), std::string::npos);

    EXPECT_GT(GetAimError(sniper), 30);
    Press(KeyCode::A);
    // Two seconds give the weapon time to turn: more than 30 degrees off before, less than 5
    // after.
    Run(2);
    EXPECT_LT(GetAimError(sniper), 5);
    EXPECT_LT(GetAimError(*Find("guard")), 5);
    EXPECT_EQ(sniper.GetWeapon()->GetBaseID(), "weaponRifle");
    Press(KeyCode::W);
    EXPECT_EQ(sniper.GetWeapon()->GetBaseID(), "weaponShotgun");

    const AIBrain& civilian = *Find("civilian");
    // A Ref and not a plain pointer, because the parrot is destroyed during the test and the Ref
    // then tests as false.
    const Ref<AIBrain> parrot = Find("parrot");
    EXPECT_TRUE(parrot->GetTransform().IsChildOf(&civilian.GetTransform()));
    Press(KeyCode::K);
    Run(0.5f);
    EXPECT_TRUE(sniper.IsDead());
    EXPECT_TRUE(civilian.IsDead());
    EXPECT_FALSE(parrot->IsDead());
    // The parrot outlives the civilian that carried it, so it must have been let go rather than
    // have died along.
    EXPECT_FALSE(parrot->GetTransform().IsChildOf(&civilian.GetTransform()));
    EXPECT_LT(parrot->GetTransform().GetPosition().y, 1) << "It falls.";

    Run(6);
    EXPECT_FALSE(parrot) << "It has vanished.";
    EXPECT_TRUE(Find("parrot")) << "The next civilian has one, too.";
    // Full health, no alarm, the first weapon and a weapon that points elsewhere show that this
    // one starts afresh and took over nothing from the dead sniper.
    const AIBrain* next = Find("sniper");
    ASSERT_TRUE(next);
    EXPECT_EQ(next->GetHealth(), 100);
    EXPECT_FALSE(next->BrainStatus()->IsAlert());
    EXPECT_EQ(next->GetWeapon()->GetBaseID(), "weaponRifle");
    EXPECT_GT(GetAimError(*next), 30);
}
