#include "ai/brain/AIBrain.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "content/GameAssetManager.h"
#include "engine/Log.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/loadout/LoadoutScreen.h"
#include "frontend/loadout/MenuMode_Loadout.h"
#include "frontend/loadout/ModalDialog_LoadoutStatsOverlay.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "missions/ArmoryRequest.h"
#include "player/CardRequests.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/CardMaterialManager.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/SpawnViewer.h"
#include "world/weapons/WeaponController.h"

namespace
{

/// The player has Mila, and Otto as his partner.
class HubTest : public MissionTest
{
protected:
    HubTest()
    {
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(1);
    }

    static UIElementCollection_Loadout& GetElements() { return World::FindObject<MenuMode_ElementCollection_Loadout>()->elements; }
    static const SceneObject& GetButton(const Ref<XUIPanelMapDetails_HQItem>& item) { return item->button->GetSceneObject(); }
    static bool Back(MenuModes mode)
    {
        Touch("Button: Back");
        return AwaitThat([&] {
            if (MenuController::GetMode() != mode && MenuController::IsDialogOpen())
                Press(KeyCode::Escape); // Such as a new level.
            return MenuController::GetMode() == mode && !MenuController::GenericTransitionActive();
        });
    }
    /// "Mila rifle": who stands there, and what he holds.
    static std::string Describe(const SpawnViewer& viewer)
    {
        const auto* skin = viewer.GetSceneObject().GetComponentInChildren<CharacterSkinInstance>(true);
        const WeaponController* weapon = viewer.Brain() ? viewer.Brain()->GetWeapon() : nullptr;
        std::string name = skin ? skin->fid.substr(5, skin->fid.find('_') - 5) : "-";
        return weapon ? name + " " + weapon->weaponType : name;
    }
    static std::string DescribeFigures()
    {
        const XUIPanelLoadout_Characters& figures = *GetElements().loadoutCharactersUI;
        return Describe(*figures.spawnViewerPlayer) + ", " + Describe(*figures.spawnViewerPartner);
    }

    const LogCapture log;
};

TEST_F(HubTest, EachButtonLeadsToItsScreenAndBackWhereTheChangeShows)
{
    Touch("Button: Customise");
    ASSERT_TRUE(AwaitMode(MenuModes::loadout));
    EXPECT_EQ(DescribeFigures(), "Mila rifle, Otto");

    const UIElementCollection_Loadout& elements = GetElements();
    const struct {
        const char* name;
        const Ref<XUIPanelMapDetails_HQItem>& item;
        MenuModes mode;
        const char* weapon;
    } cases[]{{"perks", elements.perksUI, MenuModes::perks, ""},
              {"squad", elements.squadUI, MenuModes::squad, ""},
              {"rifle", elements.rifleUI, MenuModes::armory, "weaponRifle"},
              {"pistol", elements.pistolUI, MenuModes::armory, "weaponPistol"},
              {"shotgun", elements.shotgunUI, MenuModes::armory, "weaponShotgun"},
              {"automatic", elements.automaticUI, MenuModes::armory, "weaponAutomatic"}};
    for (const auto& [name, item, mode, weapon] : cases) {
        SCOPED_TRACE(name);
        Run(0.5f);
        Touch(GetButton(item));
        ASSERT_TRUE(AwaitMode(mode));
        if (mode == MenuModes::armory)
            EXPECT_EQ(MenuMode_Armory::GetInstance()->GetView().weapon->friendlyID, weapon);
        else
            EXPECT_TRUE(static_cast<LoadoutScreen*>(MenuController::RawLogicMode(mode))->GetSlots().HasLoadout());
        Run(0.5f);
        ASSERT_TRUE(Back(MenuModes::loadout));
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
