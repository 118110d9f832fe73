/*
 * Checks that card definitions are read from the data files of a package and can be found by id
 * and kind. LoadCards plays the part of a boot: it hands a provider to the manager, finalizes it
 * and runs one frame before a test looks anything up.
 */
#include "cards/CardDefinitionManager.h"

#include "cards/kinds/WeaponPartCardDefinition.h"
#include "data/PackageFileProvider.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/support/TemporaryFolder.h"

namespace
{

void LoadCards()
{
    const auto provider = PackageFileProvider::Create("Boot1");
    CardDefinitionManager::LoadData(*provider);
    provider->Finalize();
    World::Frame(0);
}

} // namespace

TEST(CardDefinitionManagerTest, FindsDefinitionsOfAllFiles)
{
    World::Reset();
    // Asking before anything is loaded gives null.
    EXPECT_EQ(CardDefinitionManager::CardDefinition("commodityCash"), nullptr);

    const LogCapture log;
    const TemporaryPackageFolder package;
    Files::Replace(package.path / "data/CommodityCards.JSON", R"([{"friendlyID": "commodityCash", "cardType": "commodity"}])");
    // Two parts share an id and the third has none, for the lookups below.
    Files::Replace(package.path / "data/SniperWeaponPart.JSON",
                   R"([{"friendlyID": "part", "level": 5}, {"friendlyID": "part"}, {"level": 1}])");
    Files::Replace(package.path / "data/SniperWeapon.JSON", R"([{"friendlyID": "gun"}])");
    // Broken off after the bracket, so it can't be parsed.
    Files::Replace(package.path / "data/PerkCards.JSON", "[");
    LoadCards();
    ASSERT_NE(CardDefinitionManager::CardDefinition("commodityCash"), nullptr) << "A damaged file costs only its own cards.";
    EXPECT_EQ(CardDefinitionManager::CardDefinition("commodityCash")->cardType, "commodity");
    EXPECT_EQ(CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>("part")->level, 5) << "the first of two";
    EXPECT_EQ(CardDefinitionManager::CardDefinition(""), nullptr) << "One has no friendly id.";
    // The id exists, but as another kind, so the typed lookup gives null.
    EXPECT_EQ(CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>("commodityCash"), nullptr);

    Files::Replace(package.path / "data/CommodityCards.JSON", "[]");
    LoadCards();
    EXPECT_EQ(CardDefinitionManager::CardDefinition("commodityCash"), nullptr) << "Each boot begins anew.";
}
