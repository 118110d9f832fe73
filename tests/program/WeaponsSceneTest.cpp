/*
 * Starts the program in its weapons scene and steers the weapon stand by keyboard, reading the
 * results from the panel and the models on the stand. It covers an upgrade, a change of skin and
 * the move to a weapon shown as a pair. The constructor waits for the first model, so the tests
 * can look up the stand and panel at once. Changes to models are awaited.
 */
#include "core/Helper.h"
#include "engine/Scene.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/Input.h"
#include "player/ProfileManager.h"
#include "program/weapons/WeaponStand.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/options/XUIPanelStatistic.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

class WeaponsSceneTest : public ProgramTest
{
protected:
    WeaponsSceneTest()
    {
        Start("Weapons");
        EXPECT_TRUE(AwaitThat([&] { return CountWeapons() == 1; }));
    }

    static std::size_t CountWeapons()
    {
        const auto* stand = World::FindObject<WeaponStand>();
        // A missing stand counts as none, so this can be polled while the scene is still loading.
        return stand ? stand->GetSceneObject().GetComponentsInChildren<WeaponInstance>().size() : 0;
    }
    static void Press(KeyCode key)
    {
        for (const bool down : {true, false}) {
            Input::Send(KeyChange{key, down});
            World::Frame(0.01f);
        }
    }
};

TEST_F(WeaponsSceneTest, ShowsEachWeaponWithItsNumbers)
{
    const WeaponPanel& panel = *World::FindObject<WeaponPanel>();
    World::Frame(0.6f);
    EXPECT_EQ(panel.textBlockName->GetText(), "Fieldmouse");
    EXPECT_EQ(panel.textBlockRegions->GetText(), "Regions 1 to 2");
    const UITextBlock& damage = *panel.statistics.at(0)->uiTextBlockValue;
    EXPECT_EQ(damage.GetText(), "100");
    EXPECT_EQ(panel.statistics.at(0)->uiTextBlockDelta->GetText(), "160");
    // The added card must raise the damage from 100 to the 160 that the delta text already showed.
    ProfileManager::Instance()->AddCard({.fID = "wpartRifleAmmo_1", .iID = MetaID("upgrade")});
    World::Frame(0.6f);
    EXPECT_EQ(damage.GetText(), "160") << "An upgrade shows.";

    Press(KeyCode::S);
    const auto& body = Helper::FindInChildren(World::FindObject<WeaponStand>(), "Rifle_Body")->RequireComponent<Renderer>();
    // The skin reaches the material some time after the key press, and its keywords are the sign
    // of it.
    EXPECT_TRUE(AwaitThat([&] { return !body.GetMaterial()->GetKeywords().empty(); }));
    EXPECT_EQ(panel.textBlockSkin->GetText(), "Meadow");

    // Three steps to the right lead from the Fieldmouse to the Nutcracker.
    for (int i = 0; i < 3; ++i)
        Press(KeyCode::RightArrow);
    EXPECT_TRUE(AwaitThat([] { return CountWeapons() == 2; })) << "Pistols come as a pair.";
    EXPECT_EQ(panel.textBlockName->GetText(), "Nutcracker");
}

} // namespace
