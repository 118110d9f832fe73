/*
 * Plays the "Weapons" scene by keys and shots and checks what its panel, stand and walls show
 * afterwards. The fixture starts the scene and waits until one weapon stands there, so a test
 * begins with a loaded stand. Tests then send input or fire, let short frames pass and read the
 * result from objects that they find in the world. A new weapon takes some frames to appear, which
 * is why the number of weapons is awaited rather than compared at once.
 */
#include "core/Helper.h"
#include "devtools/WeaponPresets.h"
#include "engine/Scene.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/Input.h"
#include "exhibits/weapons/GunTrial.h"
#include "exhibits/weapons/PresetChoice.h"
#include "exhibits/weapons/WeaponStand.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/widgets/options/XUIPanelStatistic.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/WeaponStats.h"
#include "world/weapons/marks/DecalManager.h"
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

    // Gives 0 while there is no stand, so it can be polled from the start of loading. A pair of
    // pistols counts as two.
    static std::size_t CountWeapons()
    {
        const auto* stand = World::FindObject<WeaponStand>();
        return stand ? stand->GetSceneObject().GetComponentsInChildren<WeaponInstance>().size() : 0;
    }
    static void Press(KeyCode key)
    {
        // Down and up get a frame each. Sent within one frame, the scene might not see the key
        // held at all, and the next press must find it released.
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
    // A reference, so the check after the new card reads the refreshed text of the same block.
    const UITextBlock& damage = *panel.statistics.at(0)->uiTextBlockValue;
    EXPECT_EQ(damage.GetText(), "100");
    // The second block holds the value after the upgrade, not the difference: 100 would become
    // 160, not grow by 160. Once the card is there, the first block shows that 160.
    EXPECT_EQ(panel.statistics.at(0)->uiTextBlockDelta->GetText(), "160");
    ProfileManager::Instance()->AddCard({.fID = "wpartRifleAmmo_1", .iID = MetaID("upgrade")});
    World::Frame(0.6f);
    EXPECT_EQ(damage.GetText(), "160") << "An upgrade shows.";

    Press(KeyCode::S);
    const auto& body = Helper::FindInChildren(World::FindObject<WeaponStand>(), "Fieldmouse_Body")->RequireComponent<Renderer>();
    EXPECT_TRUE(AwaitThat([&] { return !body.GetMaterial()->GetKeywords().empty(); }));
    EXPECT_EQ(panel.textBlockSkin->GetText(), "Meadow");

    // A limit of 100 presses lets a weapon that isn't in the list end in the assertion below
    // instead of an endless loop.
    for (int i = 0; i < 100 && panel.textBlockName->GetText() != "Nutcracker"; ++i)
        Press(KeyCode::RightArrow);
    ASSERT_EQ(panel.textBlockName->GetText(), "Nutcracker");
    EXPECT_TRUE(AwaitThat([] { return CountWeapons() == 2; })) << "Pistols come as a pair.";
}

TEST_F(WeaponsSceneTest, ItsWallsAreThereToBeShotAt)
{
    auto& trial = *World::FindObject<GunTrial>();
    ASSERT_TRUE(AwaitThat([&] { return trial.IsReady(); }));
    // Counts meshes, not marks. A later mark may join a mesh that is there already, so the second
    // shot is recognised by the growing number of vertices.
    const auto countMarks = [] { return DecalManager::Instance()->GetSceneObject().GetComponentsInChildren<MeshFilter>().size(); };
    const Transform& plank = Helper::FindInChildren(World::FindSceneObject("Walls"), "Plank 3")->GetTransform();

    trial.Fire({-6, 1, 0.3f});
    for (int i = 0; i < 30; ++i)
        World::Frame(0.02f);
    ASSERT_EQ(countMarks(), 1);
    const auto* marks = DecalManager::Instance()->GetSceneObject().GetComponentInChildren<MeshFilter>();
    // The shot was aimed at x = -6, but its mark lies beyond -7, so something behind the aimed
    // point stopped it.
    EXPECT_LT(marks->mesh->GetBounds().center.x, -7) << "Shots pass through the curtain.";
    const std::size_t vertices = marks->mesh->GetVertices().size();
    trial.Fire({-6, 1, -2.6f});
    for (int i = 0; i < 30; ++i)
        World::Frame(0.02f);
    EXPECT_GT(marks->mesh->GetVertices().size(), vertices) << "The next one is in the brick.";

    EXPECT_EQ(plank.GetLocalRotation(), Quaternion::identity);
    // The throw gets 2 seconds (100 frames of 0.02) to go off beside the plank. The shot that
    // follows goes to almost the same point, so it's the kind of hit that decides whether the
    // plank turns.
    trial.Throw({-6, 1, 2.5f});
    for (int i = 0; i < 100; ++i)
        World::Frame(0.02f);
    EXPECT_EQ(plank.GetLocalRotation(), Quaternion::identity) << "It only explodes.";
    trial.Fire({-6, 1, 2.6f});
    for (int i = 0; i < 50; ++i)
        World::Frame(0.02f);
    EXPECT_GT(AngleBetween(plank.GetLocalRotation(), Quaternion::identity), 80);
}

TEST_F(WeaponsSceneTest, KeysTryOtherValues)
{
    const WeaponPresets& presets = *WeaponPresets::Instance();
    // Looks the first weapon up anew and returns a copy of its numbers, since the instance is
    // replaced when the weapon changes. There must be a weapon, so the wait below asks
    // CountWeapons() first.
    const auto getStats = [] { return *World::FindObject<WeaponStand>()->GetWeapons().at(0)->GetWeaponStats(); };
    World::Frame(0);
    EXPECT_EQ(getStats().shotDamage, 100);
    Press(KeyCode::DownArrow);
    EXPECT_EQ(getStats().shotDamage, 1000);
    Press(KeyCode::K);
    // K has stored the current numbers under the name of the weapon, behind the three names before
    // it, hence index 3 below.
    EXPECT_EQ(presets.GetPresetNames(), (std::vector<std::string>{"None", "IdealRifle", "IdealAuto", getStats().baseID}));
    EXPECT_EQ(World::FindObject<PresetChoice>()->GetPreset(), 3);
    EXPECT_EQ(getStats().shotDamage, 1000);

    const std::string weapon = getStats().baseID;
    Press(KeyCode::RightArrow);
    EXPECT_TRUE(AwaitThat([&] { return CountWeapons() > 0 && getStats().baseID != weapon; }));
    EXPECT_EQ(getStats().shotDamage, 1000) << "The next weapon has them, too.";
    Press(KeyCode::Backspace);
    EXPECT_EQ(presets.GetNumPresets(), 3);
    Press(KeyCode::DownArrow);
    // The expected number is worked out from the profile, as the weapon is no longer the first
    // one, whose damage was 100.
    EXPECT_EQ(getStats().shotDamage, WeaponStats::FromProfileWeapon(getStats().baseID, "")->shotDamage) << "As the player has it.";
}

} // namespace
