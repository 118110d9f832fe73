/*
 * Leads the player along the wall of weapons, through its skins and bullets, and into missions, by
 * touching the controls and reading what they show. Open brings him from the map to the armoury
 * and looks up its widgets anew on each visit, so the members belong to the latest one. Press
 * waits until the server has answered, while a bare Touch doesn't, and some tests depend on that
 * difference. A refusal is arranged with SetFaults before the press that it's meant for, and
 * ReadRefusal then closes the message. Two tests go on into the mission, to see that what he
 * equipped is on the weapon in his hands.
 */
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedSkins.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/Files.h"
#include "engine/graphics/Camera.h"
#include "engine/input/Input.h"
#include "flow/FlowServices.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/WeaponSkinCardGrid.h"
#include "frontend/armory/XUIArmoryNewWeapon.h"
#include "frontend/armory/XUIArmorySalesInfo.h"
#include "frontend/armory/XUIArmoryWall.h"
#include "frontend/armory/XUIArmoryWeaponOptions.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV4.h"
#include "frontend/armory/XUIMissionWeaponSkinMode.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "frontend/armory/XUIPartOptions.h"
#include "frontend/cards/XUIFullScreenCard.h"
#include "frontend/cards/XUILoadoutMode_Global.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/store/ModalDialog_PurchaseCommodityLite.h"
#include "frontend/store/packs/ModalDialog_CardPack.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/player/PlayerController.h"
#include "world/weapons/ProjectileInfo.h"
#include "world/weapons/WeaponController.h"
#include "world/weapons/models/MetaWeaponRoot.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

/// The player looks for another rifle, and dresses the one that he has.
class ArmoryWallTest : public MissionTest
{
protected:
    // The game is started only if it isn't running, so a test may call Start itself and prepare
    // something before the armoury opens, or come here several times. He has to be on the map or
    // on his way there. A failed ASSERT in here ends this method alone; the test that called it
    // goes on.
    void Open(const ArmoryRequest& request = {})
    {
        if (!MenuController::ValidInstance(false))
            Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        MenuController::TransitionToMode(MenuModes::armory, request);
        ASSERT_TRUE(AwaitMode(MenuModes::armory));
        wall = World::FindObject<XUIArmoryWall>();
        options = World::FindObject<XUIArmoryWeaponOptions>();
        skins = World::FindObject<XUIMissionWeaponSkinMode>();
        Run(0.3f);
    }

    static MenuMode_Armory& GetScreen() { return *MenuMode_Armory::GetInstance(); }
    static const std::string& GetWeapon() { return GetScreen().GetView().weapon->friendlyID; }
    static bool IsShown(const Component& widget)
    {
        const auto& element = widget.GetSceneObject().RequireComponent<UIElement>();
        return element.GetVisibility() == UIElement::VisibilityType::Visible;
    }
    // Null if the wall has no panel for the weapon.
    XUIPanelArmory* FindPanel(std::string_view weapon) const
    {
        for (auto* panel : wall->uiStackPanel->GetSceneObject().GetComponentsInChildren<XUIPanelArmory>())
            if (panel->GetWeaponDefinition()->friendlyID == weapon)
                return panel;
        return nullptr;
    }
    // Goes past the wall and asks the screen directly. It waits for the model because
    // GetSkinInRoom uses the loaded weapon without a test for null.
    void Choose(const std::string& weapon) const
    {
        GetScreen().ShowWeapon(weapon);
        EXPECT_TRUE(AwaitThat([] { return GetScreen().GetLoadedWeapon() != nullptr; }));
        Run(0.1f);
    }
    /// Until the server has answered.
    static void Press(const Component& button)
    {
        // This Press hides the inherited one that takes a key, hence ProgramTest::Press wherever
        // Escape is meant.
        Touch(button.GetSceneObject());
        EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
        Run(0.3f);
    }
    /// Whoever wants to buy what the server declines is told.
    static void ReadRefusal()
    {
        EXPECT_TRUE(ModalDialog_GenericConfirmation::IsActive());
        ProgramTest::Press(KeyCode::Escape);
        Run(0.5f);
    }
    // The dialog is removed without a touch on its own button. Whatever is equipped afterwards was
    // therefore not equipped by that button.
    static void CloseNewItem()
    {
        EXPECT_TRUE(ModalDialog_NewItem::IsActive());
        ModalDialog_NewItem::ForceRemove();
        Run(0.1f);
    }
    // Read from the model that stands in the room, not from the profile: a skin that he merely
    // tries on counts as well.
    static const std::string& GetSkinInRoom() { return GetScreen().GetLoadedWeapon()->WeaponRoot()->WeaponSkinID(); }

    Ref<XUIArmoryWall> wall;
    Ref<XUIArmoryWeaponOptions> options;
    Ref<XUIMissionWeaponSkinMode> skins;
};

TEST_F(ArmoryWallTest, AWeaponIsChosenBoughtAndTakenAlong)
{
    Open({.focusOnWeapon = "weaponRifle", .purchaseAtOnce = true}); // Which he has already, so nothing is bought unasked.
    EXPECT_EQ(GetWeapon(), "weaponRifle");
    EXPECT_EQ(options->buttonEquip->GetUITextBlock()->GetText(), TextManager::Msg("TX_WeaponPurchase_Equipped"));
    const XUIPanelArmory* panel = FindPanel("weaponRifleSparrow");
    ASSERT_TRUE(panel);
    Touch(panel->button->GetSceneObject());
    Run(0.5f);
    EXPECT_EQ(GetWeapon(), "weaponRifleSparrow");
    EXPECT_TRUE(panel->GetIsSelected());
    EXPECT_FALSE(FindPanel("weaponRifle")->GetIsSelected());
    EXPECT_FALSE(IsShown(*options->buttonEquip));

    // With "times" at 1 the first purchase is declined and the next one goes through, without
    // another call of SetFaults.
    SetFaults(R"({"faults": [{"message": "PurchaseItem", "error": "GracefulFail:No", "times": 1}]})");
    const std::int64_t cash = ProfileManager::Instance()->Cash();
    Press(*options->buttonPurchase.front());
    EXPECT_FALSE(ModalDialog_NewItem::IsActive()) << "The server has declined.";
    ReadRefusal();
    // Touch doesn't wait, so the press that follows can meet a purchase still under way. If both
    // counted, 800 would be gone instead of 400.
    Touch(options->buttonPurchase.front()->GetSceneObject());
    Press(*options->buttonPurchase.front());
    CloseNewItem();
    EXPECT_EQ(ProfileManager::Instance()->Cash(), cash - 400) << "He has it once, however often he presses.";
    EXPECT_TRUE(IsShown(*panel->uiElementOwned));
    EXPECT_FALSE(IsShown(*panel->uiImageEquipped));
    const auto& card = GetScreen().GetPanel<XUIArmoryNewWeapon>();
    EXPECT_TRUE(IsShown(card));
    // Nothing is touched in these four seconds; the card has to go by itself.
    Run(4);
    EXPECT_FALSE(IsShown(card)) << "It lies over the weapon.";
    Touch(options->buttonEquip->GetSceneObject());
    Run(0.1f);
    EXPECT_TRUE(IsShown(*panel->uiImageEquipped));
    EXPECT_FALSE(IsShown(*FindPanel("weaponRifle")->uiImageEquipped));

    World::SetPaused(true); // Phones may end it then.
    World::SetPaused(false);
    // He hasn't left the armoury, and yet his choice has to reach the profile.
    EXPECT_TRUE(AwaitThat([] { return GetEquippedProfileWeaponByType("rifle", "rifle", false) == "weaponRifleSparrow"; }));
}

TEST_F(ArmoryWallTest, ALessonThatAsksHimToBuyOneTellsWhyItIsBetter)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Set before the armoury opens, so that it's there when the screen asks. Other keys get an
    // empty answer. The plus sign turns the lambda into a plain function pointer for Bind.
    LessonServices::lessonValue = Bind(+[](std::string_view key) { return std::string(key == "buyWeapon" ? "weaponRifleMagpie" : ""); });
    Open({.focusOnWeapon = "weaponRifleMagpie"});
    const auto& info = GetScreen().GetPanel<XUIArmorySalesInfo>();
    EXPECT_TRUE(IsShown(*info.uiElementSalesInfo)) << "He can touch nothing but the price.";
    const auto* damage = info.uiStackPanelSalesInfoStats->GetSceneObject().GetComponentInChildren<XUISalesInfoStat>();
    ASSERT_TRUE(damage);
    // The first line of the list compares the 105 of his own rifle with the 137 of the one on
    // offer. The expected text goes through Expand too, so the test needn't know the colour behind
    // the tag.
    EXPECT_EQ(damage->uiTextBlockStatValue->GetText(), UIPalette::Expand("105 > <C:G>137"));
}

TEST_F(ArmoryWallTest, TellsWhatSellsAWeapon)
{
    // The request holds for the whole visit, though it matters only at the end, when the Sparrow
    // is bought.
    Open({.equipAfterPurchase = true});
    struct Case {
        const char* weapon;
        std::string prices; ///< or what is said in their place
    };
    const std::string soldOut = TextManager::Msg("TX_WeaponPurchase_Unavailable");
    for (const Case& expected :
         std::initializer_list<Case>{{"weaponRifle", ""},
                                     {"weaponRifleKestrel", "<?MET_commodityCash> 3,500 <?MET_commodityHard> 15 "},
                                     {"weaponRifleLynx", "<#000000>" + TextManager::Msg("TX_GENERIC_GOELITE") + "</> "},
                                     {"weaponRifleOwl", "<#000000>" + TextManager::Msg("TX_WeaponPurchase_Pack") + "</> "},
                                     {"weaponRiflePhoenix", soldOut + " "}}) {
        SCOPED_TRACE(expected.weapon);
        Choose(expected.weapon);
        // The texts of the visible buttons are joined in their order with a blank after each,
        // hence the blank at the end of the expected strings. A weapon that he has already shows
        // no such button and gives an empty string.
        std::string prices;
        for (const auto& button : options->buttonPurchase)
            if (IsShown(*button))
                prices += button->GetSceneObject().RequireComponent<XUIButtonHelper>().GetUITextBlock()->GetText() + " ";
        EXPECT_EQ(prices, expected.prices);
    }

    Choose("weaponRifleOwl");
    Touch(options->buttonPurchase.front()->GetSceneObject());
    // Both are awaited, so that Escape reaches a dialog which is done with the server.
    EXPECT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_CardPack>() && !UIHelper::IsWaitingForServer(); }));
    Run(0.5f);
    ProgramTest::Press(KeyCode::Escape);
    Run(0.5f);
    // The first price is 3,500 in cash, which a new player doesn't have, so the touch opens
    // another dialog instead of buying.
    Choose("weaponRifleKestrel");
    Touch(options->buttonPurchase.front()->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] {
        return ModalDialogPrefabBase::FindOpen<ModalDialog_PurchaseCommodityLite>() && !UIHelper::IsWaitingForServer();
    })) << "There he gets what he lacks.";
    Run(0.5f);
    ProgramTest::Press(KeyCode::Escape);
    Run(0.5f);
    Choose("weaponRifleSparrow");
    SetFaults(R"({"faults": [{"message": "PurchaseItem", "error": "GracefulFail:No", "times": 1}]})");
    Press(*options->buttonPurchase.front());
    EXPECT_EQ(GetScreen().GetEquippedWeapon(), "weaponRifle") << "What he hasn't got isn't taken along.";
    ReadRefusal();
    Press(*options->buttonPurchase.front());
    CloseNewItem();
    // CloseNewItem touched no button, so it's equipAfterPurchase that has put the rifle into his
    // hands.
    EXPECT_EQ(GetScreen().GetEquippedWeapon(), "weaponRifleSparrow");
}

TEST_F(ArmoryWallTest, WhatAMissionAsksForDecidesWhichWeaponHeTakesAlong)
{
    struct Case {
        const char* damage; ///< that the mission asks for. His rifle has 105, and 165 at most
        const char* notices;
        const char* button;
    };
    // 100 is below the 105 that he has, so he may start. 150 lies between 105 and 165: an upgrade
    // can reach it, and he is told so. 400 is more than the rifle can ever have, so the other
    // notice appears. In the last two cases there is no button to start with.
    for (const Case& expected : std::initializer_list<Case>{
             {"100", "", "TX_WEAPONCRITERIA_ButtonText_StartMission"}, {"150", "upgrade", ""}, {"400", "region", ""}}) {
        SCOPED_TRACE(expected.damage);
        // Written before BeginAnew and Start, so that each case begins with its own demand. fmt
        // turns the doubled braces into single ones and puts the damage into the remaining pair.
        WriteDataFile("RegionMDE.JSON", fmt::format(R"([{{"UID": "mdeRifle", "missionID": "1", "missionScene": "Yard",
            "scenarioAsset": "sc_yard1", "objective1": "enemyKills>=5", "minWeaponSpec6": ["Type:rifle", "Damage:{}"]}}])",
                                                    expected.damage));
        BeginAnew();
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Open({.focusOnWeapon = "weaponRifle",
              .missionType = "rifle",
              .mission = std::make_shared<MissionInstance>("RegionMDE", "mdeRifle", "1")});
        GetScreen().ShowPart("");
        Run(0.1f);
        // Both notices are joined into one text, so a case also fails if they appear together, as
        // "upgraderegion".
        EXPECT_EQ(std::string(IsShown(*options->uiElementNeedsUpgrading) ? "upgrade" : "") +
                      (IsShown(*options->uiElementWrongRegion) ? "region" : ""),
                  expected.notices);
        // The star looks at the first character: an empty name means that the button must not be
        // shown.
        EXPECT_EQ(IsShown(*options->buttonEquip) ? options->buttonEquip->GetUITextBlock()->GetText() : "",
                  *expected.button ? TextManager::Msg(expected.button) : "");
    }
}

TEST_F(ArmoryWallTest, WhatIsBoughtForAMissionCanBeUpgradedBeforeItBegins)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    FlowServices::checkAndSetStoryDone("TX_STORY_RegionMDE_First"); // It would come before the mission.
    // With purchaseAtOnce the rifle is bought without a touch, so the next thing to wait for is
    // the dialog that shows it.
    Open({.focusOnWeapon = "weaponRifleSparrow",
          .missionType = "rifle",
          .equipAfterPurchase = true,
          .playAfterPurchase = true,
          .purchaseAtOnce = true,
          .mission = std::make_shared<MissionInstance>("RegionMDE", "mdeRifle", "1")});
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_NewItem::IsActive(); }));
    // The flag is taken out of the stored request. If it stayed, a screen opened again with that
    // request would find the order to buy still in it.
    EXPECT_FALSE(MenuController::RequestOf<ArmoryRequest>().purchaseAtOnce);
    EXPECT_EQ(GetScreen().GetEquippedWeapon(), "weaponRifleSparrow");
    CloseNewItem();
    Run(1);
    // A second after the dialog has gone he is still here, although the request says
    // playAfterPurchase. The mission begins only when he presses the button himself, which leaves
    // him time for an upgrade.
    ASSERT_EQ(MenuController::GetMode(), MenuModes::armory);
    Press(*options->buttonEquip);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(MenuMode_Map::GetInstance()->GetState(), MenuMode_Map::State::Loading);
}

TEST_F(ArmoryWallTest, WhoTapsOnAtThePriceOfAnUpgradeBeginsNoMission)
{
    const auto newPlayer = serverFolder.path / "content/server/NewPlayer.json";
    // The server's data for new players is changed before Start, when his profile is made. With
    // 100000 in cash, money isn't what stops the upgrades. If the passage isn't found, replace
    // throws std::out_of_range, and the test can't go on with the old sum by mistake.
    std::string player = Files::Read(newPlayer).value();
    constexpr std::string_view cash = R"("commodityCash", "value": 1000)";
    Files::ReplaceInCache(newPlayer, player.replace(player.find(cash), cash.size(), R"("commodityCash", "value": 100000)"));
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    for (const auto& [set, mission, end] :
         {std::tuple("mdeRifle", "2", "his rifle is good enough"), {"mdeBoss", "1", "the next level takes time"}}) {
        SCOPED_TRACE(end);
        Open({.focusOnWeapon = "weaponRifle",
              .focusOnStat = WeaponStatID::Damage,
              .mission = std::make_shared<MissionInstance>("RegionMDE", set, mission)});
        Run(2);
        const SceneObject& price = GetScreen().GetPanel<XUIMissionWeaponMode_DetailsV4>().partOptions->buttonPurchaseA->GetSceneObject();
        // The spot is worked out once, before the first tap. The taps then go to this place on the
        // screen, whatever lies there by that time, whereas a Touch on the widget would follow the
        // widget.
        const Vector3 point =
            price.RequireComponent<UIElement>().GetRoot()->GetActiveCamera()->WorldToScreen(price.GetTransform().GetPosition());
        // One tap takes two frames of 0.02 seconds and a pause of 0.7, so the fifteen last about
        // 11 seconds. That is enough to tap on after the price has gone.
        for (int tap = 0; tap < 15; ++tap) {
            for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
                // The finger goes down in one frame and up in the next, so that each phase gets a
                // frame of its own. The colons choose the global type, as Touch is also a function
                // of the fixture.
                Input::Send(::Touch{.fingerId = 1, .position = {point.x, point.y}, .phase = phase});
                World::Frame(0.02f);
            }
            Run(0.7f);
            // Asked after each tap, so a mission that begins in between is noticed at once and not
            // only at the end.
            ASSERT_TRUE(MenuController::GetMode() == MenuModes::armory && !MenuController::IsLeavingScreen());
        }
        // Open waits for the map, so the next case needs him back there.
        MenuController::TransitionToMode(MenuModes::map);
    }
}

TEST_F(ArmoryWallTest, ASkinIsBoughtPutOnTakenOffAndSeenInTheMission)
{
    Open();
    Touch(options->buttonWeaponSkinMode->GetSceneObject());
    Run(0.3f);
    EXPECT_FALSE(IsShown(*wall->uiGridPanels));
    // Looks the text up anew on each call, because the price changes when the server answers.
    const auto getPrice = [&] { return skins->buttonOptionPurchase->GetSceneObject().GetComponentInChildren<UITextBlock>()->GetText(); };
    skins->SelectSkin("wpnskinMeadow");
    // No frame has run since SelectSkin, so the placeholder has to be there as soon as the skin is
    // selected.
    EXPECT_EQ(getPrice(), "Loading …") << "The server hasn't said yet whether it offers this one.";
    EXPECT_TRUE(AwaitThat([&] { return getPrice().ends_with(" 250"); }));
    skins->SelectSkin("wpnskinWalnut");
    Run(0.1f);
    EXPECT_FALSE(IsShown(*skins->buttonOptionEquip));
    Press(*skins->buttonOptionPurchase);
    CloseNewItem();
    EXPECT_EQ(GetSkinInRoom(), "wpnskinWalnut") << "It shows as soon as he chooses it.";
    // Putting on a skin is an AssignIIDs message. The first is declined and the second goes
    // through.
    SetFaults(R"({"faults": [{"message": "AssignIIDs", "error": "GracefulFail:No", "times": 1}]})");
    Press(*skins->buttonOptionEquip);
    ReadRefusal();
    Press(*skins->buttonOptionEquip);
    EXPECT_EQ(GetSkinInRoom(), "wpnskinWalnut");
    // The room showed this skin even before he equipped it, so that alone proves nothing. The
    // disabled button tells that it's on now.
    EXPECT_FALSE(skins->buttonOptionEquip->IsEnabled());
    const XUIFullScreenCard& card = *skins->globalUI->GetFullScreenCard();
    EXPECT_TRUE(card.GetSceneObject().IsActive());
    // The empty name stands for no skin. It's selected and equipped like the others, and that
    // takes the old one off.
    skins->SelectSkin("");
    Press(*skins->buttonOptionEquip);
    EXPECT_EQ(GetSkinInRoom(), "");
    EXPECT_FALSE(card.GetSceneObject().IsActive());
    skins->SelectSkin("wpnskinWalnut");
    Press(*skins->buttonOptionEquip);

    GetScreen().ShowPanel(ArmoryPanel::None);
    // Another weapon stays without the skin, as it was put on the rifle alone. Coming back loads
    // the rifle anew, and the skin has to return with it.
    Choose("weaponRifleHeavy");
    EXPECT_EQ(GetSkinInRoom(), "");
    Choose("weaponRifle");
    EXPECT_EQ(GetSkinInRoom(), "wpnskinWalnut") << "It's on whenever the weapon is loaded.";
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(Play());
    const auto* rifle = PlayerController::GetActivePlayer()->GetWeapon();
    // The mission has a model of its own, so this shows that the skin came along and wasn't just
    // left from the armoury.
    EXPECT_EQ(rifle->GetSceneObject().GetComponentInChildren<MetaWeaponRoot>(true)->WeaponSkinID(), "wpnskinWalnut");
}

TEST_F(ArmoryWallTest, BulletsThatHeDidNotEquipAtOnceCanBeChosenLater)
{
    // The group belongs to the screen that is open now. Each result is used at once, and the group
    // is fetched again after BeginAnew.
    const auto openBullets = [&]() -> const UICardGroup& {
        Open();
        Touch(options->buttonWeaponSkinMode->GetSceneObject());
        Run(0.5f);
        return *skins->cardGrid->GetCards().FindGroup(WeaponSkinCardGrid::groupNameBullets);
    };
    const auto touch = [](const XUIGroupedCardListBase::SharedItem& card) {
        Touch(card->miniCard->GetSceneObject());
        Run(0.1f);
    };
    // Three lists of the group are used in turn: GetCardFIDs for bullets that he can still buy,
    // GetCards for those that he has bought, and GetSpecials for the entry that takes them off
    // again, as the empty slot at the end shows.
    touch(openBullets().GetCardFIDs().front());
    Press(*skins->buttonOptionPurchase);
    CloseNewItem();
    // Buying alone equips nothing, because CloseNewItem passes over the dialog's own button.
    EXPECT_EQ(GetEquippedBulletSkinCardFID("story"), "");

    // The game begins anew between the steps, so the bullets and the choice have to come from what
    // was kept and not from the last screen.
    BeginAnew();
    touch(openBullets().GetCards().front());
    Press(*skins->buttonOptionEquip);
    MenuController::TransitionToMode(MenuModes::map);
    ASSERT_TRUE(Play());
    EXPECT_EQ(PlayerController::GetActivePlayer()->GetWeapon()->GetProjectileInfo()->overrideProjectileID, "bltskinTracer");

    BeginAnew();
    touch(openBullets().GetSpecials().front());
    Press(*skins->buttonOptionEquip);
    EXPECT_EQ(GetEquippedBulletSkinCardFID("story"), "");
}

} // namespace
