/*
 * Sends the player to the armoury from a campaign mission, a lobby for matches, the arena and an
 * event, and checks what the armoury knows of their demands and where a new rifle is equipped.
 * ArmoryWay adds the shared steps to a fixture that knows the way to one kind of mission. A test
 * goes there first, then calls TouchWeaponButton, and BuyNewRifle last. The latter sums up the
 * purchase in a short text such as "asked: pvp", which one comparison can check.
 */
#include "cards/loadouts/EquippedWeapons.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/WeaponPartMarker.h"
#include "frontend/armory/XUIArmoryWeaponOptions.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV4.h"
#include "frontend/armory/XUIPanelWeaponStat.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "frontend/rewards/ModalDialog_NewItem.h"
#include "frontend/tutorial/ArenaTarget.h"
#include "frontend/tutorial/MenuOverlay_Tutorial.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "tests/frontend/arena/ArenaVisit.h"
#include "tests/frontend/events/EventVisit.h"
#include "tests/pvp/MatchVisit.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

using State = CriteriaPanelData::State;

constexpr const char* newRifle = "weaponRifleSparrow";

/// The player comes to the armoury from the screen of a kind of mission.
template<class Visit>
class ArmoryWay : public Visit
{
protected:
    // The base depends on the template's argument, so its members need Visit:: in front; without
    // it the compiler wouldn't look for them there.
    static MenuMode_Armory& GetArmory() { return *MenuMode_Armory::GetInstance(); }
    static bool TouchWeaponButton()
    {
        Visit::Run(1);
        // The root is that of the current mode, so the same steps serve for each kind of mission.
        // The screen must have a panel for squad and weapon, as it's used without a test for null.
        const SceneObject& screen = *MenuController::ModeRoot(MenuController::GetMode());
        Visit::Touch(screen.GetComponentInChildren<XUIPanelLoadout_SquadAndWeapon>()->buttonWeapon->GetSceneObject());
        return Visit::AwaitMode(MenuModes::armory);
    }
    /// And takes it along, if he is asked. Says for which loadouts it's equipped then.
    static std::string BuyNewRifle()
    {
        GetArmory().ShowWeapon(newRifle);
        AwaitThat([] { return GetArmory().GetLoadedWeapon() != nullptr; });
        Visit::Run(1);
        Visit::Touch(GetArmory().template GetPanel<XUIArmoryWeaponOptions>().buttonPurchase.front()->GetSceneObject());
        // The failure comes back as text in place of the loadouts, so the caller's comparison
        // fails and shows the reason.
        if (!AwaitThat([] { return ModalDialog_NewItem::IsActive() && !UIHelper::IsWaitingForServer(); }))
            return "nothing was bought";
        Visit::Run(2);
        const XUIButtonHelper& equip = *ModalDialogPrefabBase::FindOpen<ModalDialog_NewItem>()->buttonAction;
        // Noted before the touch, because the dialog may be gone after it. An active button means
        // that he is asked; otherwise the rifle must have been equipped without him.
        std::string loadouts = equip.GetSceneObject().IsActive() ? "asked:" : "at once:";
        if (equip.GetSceneObject().IsActive())
            Visit::Touch(equip.GetSceneObject());
        Visit::Run(0.1f);
        AwaitThat([] { return !UIHelper::IsWaitingForServer(); });
        // Each loadout that holds the rifle adds its name, so one that was changed by mistake
        // shows up too: "asked: pvp arena" instead of "asked: pvp". If none holds it, the text
        // ends with the colon.
        for (const char* type : {"story", "pvp", "arena", "zombie"})
            if (GetEquippedLocalWeaponByType(type, "rifle") == newRifle)
                loadouts += fmt::format(" {}", type);
        return loadouts;
    }
};

class ArmoryForCampaignTest : public ArmoryWay<MissionTest>
{
protected:
    /// By the campaign's screen, whose mission asks for more damage than his rifle does.
    bool GoThere()
    {
        // 110 is just above the 105 of his rifle, so the demand is open at first and an upgrade
        // can meet it. It has to be written before Start.
        WriteDataFile("RegionMDE.JSON", R"([{"UID": "mdeRifle", "missionID": "1", "missionScene": "Yard", "scenarioAsset": "sc_yard1",
            "objective1": "enemyKills>=5", "minWeaponSpec6": ["Type:rifle", "Damage:110"]}])");
        Start();
        if (!AwaitMode(MenuModes::map) || !AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }))
            return false;
        Run(1);
        Touch("Button: Prepare");
        return AwaitMode(MenuModes::campaignMission) && TouchWeaponButton();
    }
    static void TouchAmmunition()
    {
        Run(1);
        Touch(GetArmory().GetPanel<XUIMissionWeaponMode_DetailsV4>().GetMarker("ammo")->xuiPanelWeaponStat->button->GetSceneObject());
        Run(0.1f);
    }
};
using ArmoryForMatchesTest = ArmoryWay<MatchVisit>;
using ArmoryForArenaTest = ArmoryWay<ArenaVisitTest>;
using ArmoryForEventsTest = ArmoryWay<EventVisitTest>;

TEST_F(ArmoryForCampaignTest, KnowsTheChosenMission)
{
    ASSERT_TRUE(GoThere());
    EXPECT_EQ(GetArmory().GetDemand("ammo"), State::Required);

    // Set by hand, as if he had come from the arena with a sum to spend. Opening the part has to
    // clear it.
    SetArenaTargetCash({.cash = 1});
    TouchAmmunition();
    EXPECT_FALSE(HasArenaTargetCash()) << "He looks at what he has won it for.";
    EXPECT_EQ(BuyNewRifle(), "at once: story");
}

TEST_F(ArmoryForCampaignTest, NoLessonWaitsForAnUpgradeThatHeCannotPay)
{
    WriteDataFile("TutorialData.JSON", R"([
        {"onBoardingSet": [1], "friendlyID": "2ndUpgrade", "profileID": "2ndUpgrade", "activateModes": ["none"]},
        {"onBoardingSet": [1], "friendlyID": "arenaIntro", "profileID": "arenaIntro", "activateModes": ["none"]}])");
    // The cards of this player include no cash, so he has nothing to pay an upgrade with. The
    // rifle, a hero, a squad and the story's loadout are there, since the way to the armoury needs
    // a mission that he can prepare.
    Files::ReplaceInCache(
        serverFolder.path / "content/server/NewPlayer.json",
        R"({"profile": {"Name": "Mila"}, "cards": [{"fID": "weaponRifle"}, {"fID": "heroHero_1_1"}, {"fID": "squadMila_1_0"},
                              {"fID": "equipWeaponStory"}, {"fID": "equipSquadStory"}, {"fID": "equipPerkStory"}]})");
    TutorialManager::enableTutorial = true;
    ASSERT_TRUE(GoThere());
    TutorialManager::Instance()->StartTutorial("2ndUpgrade");
    ASSERT_EQ(TutorialManager::Instance()->GetActiveTutorialID(), "2ndUpgrade");
    TouchAmmunition();
    // Opening the part has to end the lesson, or it would wait for a purchase that he can't make.
    EXPECT_EQ(TutorialManager::Instance()->GetActiveTutorialID(), "");
}

TEST_F(ArmoryForCampaignTest, ALessonAboutANewRifleShowsTheCheaperWayFirst)
{
    ASSERT_TRUE(GoThere());
    // Turned on only now that he is in the armoury, so no lesson can get in the way of GoThere.
    TutorialManager::enableTutorial = true;
    TutorialManager::Instance()->StartTutorial("buyWeapon");
    const auto getTarget = [] { return MenuOverlay_Tutorial::GetInstance()->GetTrackingElement(); };
    const UIElement* start = GetArmory().GetPanel<XUIArmoryWeaponOptions>().buttonEquip->GetUI();
    // Follows the lesson by touching whatever it points at, until that is the button to start.
    // Five steps are the limit, so a lesson that goes round in circles fails below and doesn't run
    // on for ever.
    for (int step = 0; step < 5 && getTarget() != start; ++step) {
        ASSERT_TRUE(AwaitThat([&] { return getTarget() != nullptr; }));
        EXPECT_TRUE(UIRoot::GetAllowedElements().empty()) << "He may want something else.";
        Touch(getTarget()->GetSceneObject());
        Run(3);
    }
    EXPECT_EQ(getTarget(), start);
    // The demand is met by the rifle that he had, now upgraded to 110 or more, and no other was
    // bought for it.
    EXPECT_EQ(GetArmory().GetDemand("ammo"), State::Met);
    EXPECT_FALSE(ProfileManager::Instance()->HasCard("weaponRifleMagpie"));
}

TEST_F(ArmoryForCampaignTest, WhatIsBoughtAfterAMissionIsEquipped)
{
    ASSERT_TRUE(Play());
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Quit");
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    // He comes from a mission that he has quit and not from its screen, but the rifle still goes
    // to the story's loadout unasked.
    EXPECT_EQ(BuyNewRifle(), "at once: story");
}

TEST_F(ArmoryForMatchesTest, KnowsWhatTheyAskAndLetsHimTakeAnyWeapon)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map) && OpenLobby() && TouchWeaponButton());
    EXPECT_EQ(GetArmory().GetDemand("ammo"), State::Met);
    // Changed while he is in the armoury, so he goes back to the lobby and comes in again for the
    // new demand to count. His rifle is far from 9000, yet that doesn't keep him from equipping
    // what he buys.
    MetaConstsManager::metaConsts->pvpEntryWeaponSpecs = {"Type:rifle", "Damage:9000"};
    Run(1);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::pvp1v1Lobby) && TouchWeaponButton());
    EXPECT_EQ(GetArmory().GetDemand("ammo"), State::Required);
    EXPECT_EQ(BuyNewRifle(), "asked: pvp");
}

TEST_F(ArmoryForArenaTest, EquipsForItAlone)
{
    Start();
    ASSERT_TRUE(GoThere() && TouchWeaponButton());
    EXPECT_EQ(BuyNewRifle(), "asked: arena");
}

TEST_F(ArmoryForEventsTest, KnowsWhatTheStageAsks)
{
    // One commodityHard is now the only price, so it's the first button that BuyNewRifle touches.
    WriteDataFile("Purchase.JSON", R"([{"id": "weaponRifleSparrow", "items": ["weaponRifleSparrow"], "costs": ["commodityHard:1"]}])");
    Start();
    ASSERT_TRUE(GoThere(LeaderboardEventType::KillCount) && ChooseStage(0) && TouchWeaponButton());
    EXPECT_TRUE(GetArmory().GetRecommendedStats());
    // The loadout for events goes by the name "zombie" here.
    EXPECT_EQ(BuyNewRifle(), "asked: zombie");
}

} // namespace
