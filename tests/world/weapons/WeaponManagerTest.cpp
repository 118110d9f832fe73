/*
 * Checks which model a weapon part gets at a given level, and that effect prefabs are loaded once
 * and then found by name. The fixture defines a rifle, two levels of sights and a list of prefab
 * sets; the first test asks for them by part and then by weapon. The second test brings its own
 * pack with one effect in it, and loading has to run over several frames before the effect can be
 * looked up.
 */
#include "world/weapons/WeaponManager.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "tests/content/game/InstalledPack.h"
#include "tests/support/CardsTest.h"
#include "world/weapons/WeaponEffects.h"

namespace
{

class WeaponManagerTest : public CardsTest
{
protected:
    WeaponManagerTest()
    {
        Define<WeaponCardDefinition>(R"([{"friendlyID": "rifle", "initialParts": ["sights0"]}])");
        Define<WeaponPartCardDefinition>(R"([
            {"friendlyID": "sights0", "wpart": "sights", "prefabSet": "scope", "levelUpID": "sights2"},
            {"friendlyID": "sights2", "wpart": "sights", "level": 2}
        ])");
        UseDefinitions();
        // The entries for levels 1 and 2 have no friendlyID and are still found under "scope", the
        // name given before them. "other" begins a new set, so "scope" ends at level 2.
        WeaponManager::SetPrefabSets({{.friendlyID = "scope", .prefab = "Scope0"},
                                      {.level = 1, .prefab = "Scope1", .crosshairsOverlayPrefab = "Cross1"},
                                      {.level = 2, .prefab = "Scope2"},
                                      {.friendlyID = "other", .level = 3, .prefab = "Other"}});
    }
};

TEST_F(WeaponManagerTest, EachLevelOfAPartHasItsModel)
{
    const auto& sights = Get<WeaponPartCardDefinition>("sights0");
    EXPECT_EQ(WeaponManager::GetPrefabSet(sights, 1)->GetPrefabPaths(), (std::vector<std::string>{"Scope1", "Cross1"}));
    EXPECT_EQ(WeaponManager::GetPrefabSet(sights, 3), nullptr) << "That is another set.";

    const auto& rifle = Get<WeaponCardDefinition>("rifle");
    EXPECT_EQ(WeaponManager::GetWeaponPartPrefabSet(rifle, "sights", false), nullptr) << "The player has no rifle.";
    // With true the answer comes from the initialParts, whether or not the player owns anything.
    EXPECT_EQ(WeaponManager::GetWeaponPartPrefabSet(rifle, "sights", true)->prefab, "Scope0");
    Own("rifle");
    // sights2 names no prefabSet of its own. It is reached through the levelUpID of sights0, so
    // level 2 of "scope" gives Scope2.
    Own("sights2", 0);
    EXPECT_EQ(WeaponManager::GetWeaponPartPrefabSet(rifle, "sights", false)->prefab, "Scope2") << "The first rank names the set.";
    EXPECT_EQ(WeaponManager::GetWeaponPartPrefabSet(rifle, "barrel", true), nullptr);
}

TEST_F(WeaponManagerTest, EachGameLoadsTheEffectsOnce)
{
    const std::string path = "Assets/Content/Base/Effects/Game/PVPGlint/PF_PVP_Glint.prefab";
    const InstalledPack pack(R"("Assets")");
    pack.WriteObject(path, "Glint");
    pack.Bind();
    // The second round asks for the same effects again. The count has to stay at 1 and not grow to
    // 2.
    for (int game = 0; game < 2; ++game) {
        World::StartTask(WeaponManager::LoadMiscWeaponsAsync());
        for (int i = 0; i < 5; ++i)
            World::Frame(0.01f);
        EXPECT_EQ(InstalledPack::References(path), 1);
    }
    // The folder and the extension don't matter for the lookup: the pack has the prefab in neither
    // of these places.
    for (const char* name : {"PF_PVP_Glint", "Elsewhere/PF_PVP_Glint", "Elsewhere/PF_PVP_Glint.prefab"})
        EXPECT_TRUE(WeaponManager::GetWeaponHitEffectPrefab(name)) << name;
    EXPECT_FALSE(WeaponManager::GetWeaponHitEffectPrefab("SuicideBomb")) << "No pack has it.";
    const SceneObject* glint = WeaponEffects::CreateSpotVFX("PF_PVP_Glint", {1, 2, 3}, {});
    ASSERT_TRUE(glint);
    EXPECT_EQ(glint->GetTransform().GetPosition(), Vector3(1, 2, 3));
    EXPECT_FALSE(WeaponEffects::CreateVFX("SuicideBomb", {}, nullptr));
}

} // namespace
