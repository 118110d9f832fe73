/*
 * Plays through the loadout hub in the running program: its buttons, what changes on other
 * screens, hasty visits, and the pin on the map that leads to it. The constructor starts the
 * program and waits for the map, from where each test sets out. Screens are driven by touches or
 * by MenuController, and after each change the tests wait for the mode before they look at
 * anything. The two figures are read back as a short text, and a log capture, which lives as long
 * as the fixture, shows whether errors were written on the way.
 */
#include "ai/brain/AIBrain.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "content/GameAssetManager.h"
#include "engine/Log.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/arena/map/XUIPanelArenaMini.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/cards/XUIPanelGearPerkStatSlider.h"
#include "frontend/loadout/LoadoutScreen.h"
#include "frontend/loadout/MenuMode_Loadout.h"
#include "frontend/loadout/ModalDialog_LoadoutStatsOverlay.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/XUIMapPin.h"
#include "frontend/map/XUIMapPinHQ.h"
#include "missions/ArmoryRequest.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/dialogs/ModalDialog_ToolTip.h"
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
        // EXPECT rather than ASSERT, because ASSERT returns from the function with a value, which
        // a constructor can't do.
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(1);
        MenuMode_Map::GetInstance()->HideDetails(); // They take the place of the button.
        Run(0.5f);
    }

    // Looks up the collection at each call and needs it to be there, so the loadout screen must
    // have been reached first.
    static UIElementCollection_Loadout& GetElements() { return World::FindObject<MenuMode_ElementCollection_Loadout>()->elements; }
    static const SceneObject& GetButton(const Ref<XUIPanelMapDetails_HQItem>& item) { return item->button->GetSceneObject(); }
    static bool Back(MenuModes mode)
    {
        Touch("Button: Back");
        // Being in the right mode isn't enough: the transition must be over too, or the next touch
        // would come too early. Dialogs are closed as long as the mode hasn't been reached.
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
        // Takes what stands between "squad" and the first underscore: in
        // "squadMila_Head+squadMila_Body" that is at 9, so 9 - 5 = 4 letters from the fifth on
        // give "Mila". A viewer without a skin gives "-".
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
    // The text after << is evaluated on failure alone, when there is at least one line to show.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(HubTest, WhatHeChangesElsewhereShowsHere)
{
    Touch("Button: Customise");
    ASSERT_TRUE(AwaitMode(MenuModes::loadout));
    // The purchases run one after the other, so once the perk is there, the squad member is there
    // as well.
    World::StartTask([]() -> Task<> {
        co_await RequestPurchaseItem("squadJun");
        co_await RequestPurchaseItem("perkBounty");
    }());
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::Instance()->HasCard("perkBounty_1_0"); }));
    // An ASSERT in here leaves just the lambda. The callers wrap it in ASSERT_NO_FATAL_FAILURE to
    // end the test too.
    const auto equip = [](MenuModes mode, const char* friendlyID) {
        ASSERT_TRUE(AwaitMode(mode));
        Run(1);
        static_cast<LoadoutScreen*>(MenuController::RawLogicMode(mode))->EquipCard(ProfileManager::Instance()->FindCard(friendlyID));
        ASSERT_TRUE(AwaitMode(MenuModes::loadout)) << "He came to fill that slot.";
        Run(0.5f);
    };
    Touch(GetElements().loadoutSquad->buttonPartner->GetSceneObject());
    ASSERT_NO_FATAL_FAILURE(equip(MenuModes::squad, "squadJun_1_0"));
    EXPECT_EQ(DescribeFigures(), "Mila rifle, Jun");
    // The second slot is filled and the first stays empty, so the sum must show the row with index
    // 1 and hide the one with index 0: perks keep their places and don't move up.
    Touch(GetElements().loadoutPerksUI->perkSlots[1]->buttonAction->GetSceneObject());
    ASSERT_NO_FATAL_FAILURE(equip(MenuModes::perks, "perkBounty_1_0"));

    Touch(GetElements().loadoutStatsUI->buttonMenu->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_LoadoutStatsOverlay>() != nullptr; }));
    Run(1);
    const auto& perks = World::FindObject<ModalDialog_LoadoutStatsOverlay>()->perkSlotBuffs;
    const auto isShown = [](const XUIPanelGearPerkStatSlider* slider) {
        return slider->GetSceneObject().RequireComponent<UIElement>().GetVisibility() == UIElement::VisibilityType::Visible;
    };
    EXPECT_FALSE(isShown(perks[0]));
    EXPECT_TRUE(isShown(perks[1]));
    Press(KeyCode::Escape);
    // The first Escape closes the sum, the second leaves the hub. Without the wait between them
    // both could go to the dialog.
    ASSERT_TRUE(AwaitThat([] { return !MenuController::IsDialogOpen(); }));
    Run(0.5f);
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(HubTest, WhoDoesntWaitForTheFiguresLeavesNothingBehind)
{
    const auto goHome = [] {
        MenuController::TransitionToHome();
        ASSERT_TRUE(AwaitThat([] {
            if (MenuController::IsDialogOpen())
                Press(KeyCode::Escape);
            return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive();
        }));
        Run(1);
        // Card pictures that are still loaded would blur the comparison of the object counts.
        CardMaterialManager::Instance()->UnloadAllAssets();
        World::Frame(0);
    };
    const auto countObjects = [] { return World::FindAllLoaded<SceneObject>().size(); };
    const auto countRefs = [] {
        int count = 0;
        for (const char* name : {"squadMila", "squadOtto"}) {
            // The name is used twice: "SE0:squadMila_Head+squadMila_Body". The sum of both
            // figures' references must be 0 whenever the hub has been left.
            const std::string key = fmt::format("SE0:{0}_Head+{0}_Body", name);
            count += GameAssetManager::Instance()->GetAssetFactory(key, GameAssetManager::assetContextGameSessionAll)->LoadedRefs();
        }
        return count;
    };
    constexpr std::array modes{MenuModes::loadout, MenuModes::squad, MenuModes::loadout, MenuModes::armory,
                               MenuModes::loadout, MenuModes::perks, MenuModes::loadout};
    // A first, patient round through all the modes. What the screens create once and keep is then
    // part of the count that the hasty rounds are compared with.
    for (const MenuModes mode : modes) {
        MenuController::TransitionToMode(mode, ArmoryRequest{.missionType = "rifle"});
        ASSERT_TRUE(AwaitMode(mode));
    }
    goHome();
    const std::size_t before = countObjects();
    EXPECT_EQ(countRefs(), 0);

    // From 0.01 to 0.3 seconds for each mode, so that a screen is left at different stages of
    // loading. The last mode is the hub, where both figures must still appear in full.
    for (const int frames : {1, 3, 10, 30}) {
        SCOPED_TRACE(frames);
        for (const MenuModes mode : modes) {
            MenuController::SetMode(mode); // Also while the figures load.
            for (int i = 0; i < frames; ++i)
                World::Frame(0.01f);
        }
        ASSERT_TRUE(AwaitMode(MenuModes::loadout));
        EXPECT_EQ(DescribeFigures(), "Mila rifle, Otto");
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        goHome();
        EXPECT_EQ(countObjects(), before);
        EXPECT_EQ(countRefs(), 0);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(HubTest, ItsPinTellsWhenItOpensAndLeadsThere)
{
    const auto touchPin = [] {
        MenuMode_Map::GetInstance()->HideDetails(true);
        Run(0.5f);
        Touch(World::FindObject<XUIMapPinHQ>()->GetSceneObject().RequireComponent<XUIMapPin>().button->GetSceneObject());
        Run(0.5f);
    };
    // Both lessons are open, and two missions are missing for any lesson. The plus turns the
    // lambda into a plain function pointer for Bind.
    LessonServices::isLessonDone = Bind(+[](std::string_view lesson) { return lesson != "hqUnlock" && lesson != "arenaUnlock"; });
    LessonServices::missionsUntilLesson = Bind(+[](std::string_view) { return 2; });
    XUIMapPinHQ& pin = *World::FindObject<XUIMapPinHQ>();
    // The pin has to be filled again after the lessons change, here and below, before it is
    // touched.
    pin.Populate();
    touchPin();
    const auto* tip = World::FindObject<ModalDialog_ToolTip>();
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->payload.texts, std::vector<std::string>{"Loadout: 2 more missions"});
    Press(KeyCode::Escape);
    Run(1);
    const UIElement* arena = MenuMode_Map::GetInstance()->FindMiniPanelElement<XUIPanelArenaMini>();
    Touch(arena->GetSceneObject());
    Run(0.5f);
    // The first tip has been closed, so the pointer to it is of no more use and the new one is
    // looked up.
    tip = World::FindObject<ModalDialog_ToolTip>();
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->payload.uiFocus, arena) << "A tile stands for the panel.";
    Press(KeyCode::Escape);
    Run(1);

    LessonServices::isLessonDone = Bind(+[](std::string_view) { return true; });
    pin.Populate();
    touchPin();
    EXPECT_TRUE(AwaitMode(MenuModes::loadout));
}

} // namespace
