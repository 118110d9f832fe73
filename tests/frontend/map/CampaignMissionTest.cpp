/*
 * Walks from the map through the mission screen to the armoury, the loading screen and a played
 * mission by touches and keys, and reads the screen's elements after each step. Most tests go
 * through Open, which waits for the map's details and touches Prepare, so region data has to be
 * changed before it. Where a lesson may lead elsewhere, the test touches Prepare itself and awaits
 * the mode it expects. Lessons and energy are simulated by callbacks put into LessonServices and
 * ShopServices.
 */
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "flow/FlowServices.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/XUIPanelWeaponStat.h"
#include "frontend/map/MenuMode_CampaignMission.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/ModalDialog_WeaponCriteria.h"
#include "frontend/map/XUIPanelMissionLoadingScreen.h"
#include "frontend/tutorial/TutorialManager.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MissionManager.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/ShopServices.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using enum UIElement::VisibilityType;

/// From the map's details to all missions of the strand.
class CampaignMissionTest : public MissionTest
{
protected:
    // Looks the collection up anew at each call, as the tests leave the screen and come back. The
    // result is dereferenced unchecked, so the screen's objects must exist by then.
    static UIElementCollection_CampaignMission& GetElements()
    {
        return World::FindObject<MenuMode_ElementCollection_CampaignMission>()->elements;
    }
    static const MenuMode_CampaignMission& GetScreen() { return *MenuController::RawLogicMode<MenuMode_CampaignMission>(); }
    // A failed ASSERT returns from this function alone, not from the test. Callers wrap it in
    // ASSERT_NO_FATAL_FAILURE, or they would go on touching a screen that never came.
    static void Open()
    {
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
        Run(1);
        Touch("Button: Prepare");
        ASSERT_TRUE(AwaitMode(MenuModes::campaignMission));
        Run(0.5f);
    }
    /// The first mission asks for more than his rifle has.
    static void AskForDamage(int damage = 120)
    {
        std::string region = Files::Read("sample/data/RegionMDE.JSON").value();
        // The list is found by its brackets, whatever it holds, but a bracket nested in it would
        // end it too early. With '[' at 100 and ']' at 113, 113 + 1 - 100 = 14 characters go, both
        // brackets included.
        const std::size_t spec = region.find('[', region.find("minWeaponSpec6"));
        region.replace(spec, region.find(']', spec) + 1 - spec, fmt::format(R"(["Type:rifle", "Damage:{}"])", damage));
        MissionManager::Instance()->OnRegionDataLoaded("RegionMDE", R"({"data": )" + region + "}");
    }
    static std::string GetName() { return GetElements().uiTextBlockMissionName->GetText(); }
    static std::string GetButton() { return GetElements().buttonContinue->GetUITextBlock()->GetText(); }

    const LogCapture log;
};

TEST_F(CampaignMissionTest, WhatTheWeaponLacksLeadsToTheArmouryAndThenTheMissionIsPlayed)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    FlowServices::checkAndSetStoryDone("TX_STORY_RegionMDE_First"); // It would come before the mission.
    // This has to come before Open, so that the mission screen is entered with the stricter demand
    // already in place.
    AskForDamage();
    ASSERT_NO_FATAL_FAILURE(Open());
    EXPECT_EQ(GetName(), "Magpies in the brickyard");
    EXPECT_EQ(GetElements().uiTextBlockBossProgress->GetText(), "2 more until the final mission");
    // There is no way on while the first mission is unplayed. Once it has been won, the same
    // button leads from it to the second one, as checked further down.
    EXPECT_FALSE(GetElements().buttonMissionNext->IsEnabled());
    EXPECT_EQ(GetButton(), "Upgrade");
    Touch(GetElements().weaponCriteriaPanelList[0]->button->GetSceneObject());
    Run(1);
    Touch("Button: Primary");
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    // Damage is what the rifle lacks, and the armoury opens at the part that helps, not at the
    // weapon as a whole.
    EXPECT_EQ(MenuMode_Armory::GetInstance()->GetView().partType, "ammo");
    // The card goes straight into the profile, without a purchase. It is enough for the 120
    // damage, so back on the mission screen the criteria are gone and the button has changed from
    // Upgrade to Start.
    ProfileManager::Instance()->AddCard(MetaCard{.fID = "wpartRifleAmmo_1"});
    Run(0.5f);
    Press(KeyCode::Escape); // From the part,
    Run(0.5f);
    Press(KeyCode::Escape); // and from the armoury.
    ASSERT_TRUE(AwaitMode(MenuModes::campaignMission));
    Run(0.5f);
    EXPECT_EQ(GetElements().uiElementWeaponCriteria->GetVisibility(), Collapsed);
    EXPECT_EQ(GetButton(), "Start");

    Touch(GetElements().buttonContinue->GetSceneObject());
    // A second touch straight after the first must not keep the screen from reaching its Loading
    // state.
    Touch(GetElements().buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return GetScreen().GetState() == MenuMode_CampaignMission::State::Loading; }));
    const XUIButtonHelper& begin = *GetElements().loadingScreenUI->buttonOverlayContinue;
    ASSERT_TRUE(AwaitThat([&] { return begin.IsEnabled(); }));
    Touch(begin.GetSceneObject());
    // The mode changes before the mission need have begun, so both are awaited before anyone is
    // shot.
    ASSERT_TRUE(AwaitMode(MenuModes::inGame) && AwaitThat([] { return GetMission().missionStarted; }));
    EXPECT_EQ(GetMission().missionHash, "mdeRifle");
    ShootEnemies(5);
    EXPECT_NE(LeaveResult(), "");

    ASSERT_NO_FATAL_FAILURE(Open());
    // With the first mission won, the screen opens at the next one, and the count has gone down
    // from two to one.
    EXPECT_EQ(GetName(), "Keep your head");
    EXPECT_EQ(GetElements().uiTextBlockBossProgress->GetText(), "One more until the final mission");
    Touch(GetElements().buttonMissionPrev->GetSceneObject());
    EXPECT_EQ(GetName(), "Magpies in the brickyard");
    Touch(GetElements().buttonMissionNext->GetSceneObject());
    EXPECT_EQ(GetName(), "Keep your head");
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    // The message is built only when the check fails, so back() isn't called on an empty list when
    // nothing was logged.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(CampaignMissionTest, SomePlayersAreShownAWeaponForCashAndWhatItIsFor)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    AskForDamage(170);
    ASSERT_NO_FATAL_FAILURE(Open());
    // Each row holds the test group, the weapon offered to it and the stat the armoury points out.
    // The empty group gets the heavy rifle with no stat, and "noPremium" gets the other one with
    // its damage in focus.
    for (const auto& [group, weapon, stat] :
         {std::tuple("", "weaponRifleHeavy", WeaponStatID::None), {"noPremium", "weaponRifleMagpie", WeaponStatID::Damage}}) {
        MetaConstsManager::metaConsts->exp17Data = MetaABTestString(JsonValue(group));
        Touch(GetElements().weaponCriteriaPanelList[0]->button->GetSceneObject());
        Run(1);
        Touch("Button: Primary");
        ASSERT_TRUE(AwaitMode(MenuModes::armory));
        EXPECT_EQ(MenuMode_Armory::GetInstance()->GetView().weapon->friendlyID, weapon);
        EXPECT_EQ(MenuMode_Armory::GetInstance()->GetRequest().focusOnStat, stat);
        // Nothing was bought, so the demand is still unmet and the next round finds the same
        // criteria panel to touch.
        MenuController::TransitionToMode(MenuModes::campaignMission);
        ASSERT_TRUE(AwaitMode(MenuModes::campaignMission));
        Run(0.5f);
    }
}

TEST_F(CampaignMissionTest, LessonsGuideThePlayerAndHearWhatHeBegins)
{
    Start();
    ASSERT_NO_FATAL_FAILURE(Open());
    EXPECT_EQ(GetScreen().GetTutorialState(), "missionSetup");
    const UIElement* button = GetElements().buttonContinue->GetUI();
    // A target's name is made of the screen's tutorial state, the mission and its number. It leads
    // to the button only while that very mission is the one on view.
    EXPECT_EQ(TutorialTarget::Find("missionSetup:mdeRifle:1").element, button);
    EXPECT_FALSE(TutorialTarget::Find("missionSetup:mdeRifle:2").element) << "He looks at another one.";
    // Tells the screen to hide the play button for all missions but the given one, then lets it
    // run a moment to take that in. The hiding case is tried first, so the second call also shows
    // that the button comes back.
    const auto isShown = [&](const char* mission) {
        TutorialManager::Instance()->RegisterAliasedKeys(fmt::format("hideOtherPlay=1,mission={}", mission));
        Run(0.1f);
        return button->GetVisibility() == Visible;
    };
    EXPECT_FALSE(isShown("mdeBoss:1"));
    EXPECT_TRUE(isShown("mdeRifle:1"));

    // Both callbacks write into this one string, so it also proves the order: the lesson hears of
    // the tap before the mission is reported as chosen.
    std::string chosen;
    LessonServices::missionChosen->Add(
        Bind([&chosen](const std::string& set, const std::string& mission) { chosen += set + ":" + mission; }));
    LessonServices::lessonEventHappened->Add(
        Bind([&chosen](std::string_view lesson, std::string_view event) { chosen += fmt::format("{} {}, ", lesson, event); }));
    Touch(GetElements().buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    EXPECT_EQ(chosen, "playRifle6 tapPlay, mdeRifle:1");
}

TEST_F(CampaignMissionTest, ALessonCanChooseForThePlayer)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Every lesson value but these two is empty. The weapon is captured by value, as the callback
    // is called long after teach has returned.
    const auto teach = [](const std::string& weapon) {
        LessonServices::lessonValue = Bind([weapon](std::string_view key) -> std::string {
            return key == "skipCampaignMission" ? "1" : key == "buyWeapon" ? weapon : "";
        });
    };
    // Unlike Open it awaits no mode afterwards, since each of the three calls below leads to a
    // different one.
    const auto prepare = [] {
        ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
        Run(1);
        Touch("Button: Prepare");
    };
    teach("weaponRifleMagpie");
    ASSERT_NO_FATAL_FAILURE(prepare());
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_EQ(MenuMode_Armory::GetInstance()->GetView().weapon->friendlyID, "weaponRifleMagpie");
    Run(0.5f);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::map)) << "Nothing sends him back there.";

    // Without a weapon to buy, the way leads on to the mission, and the answer about energy
    // decides how far: no value leaves him on the mission screen, 0 lets the mission begin.
    teach("");
    // The parameters are taken by value because a coroutine copies them into its frame, while
    // references could dangle once it is suspended.
    ShopServices::getEnergy =
        Bind([](std::string, std::vector<std::string>) -> Task<std::optional<std::int32_t>> { co_return std::nullopt; });
    ASSERT_NO_FATAL_FAILURE(prepare());
    ASSERT_TRUE(AwaitMode(MenuModes::campaignMission));
    Run(0.5f);
    EXPECT_TRUE(GetElements().buttonContinue->GetUI()->GetIsVisibleInHierarchy()) << "He can do something else.";
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::map));

    ShopServices::getEnergy = Bind([](std::string, std::vector<std::string>) -> Task<std::optional<std::int32_t>> { co_return 0; });
    ASSERT_NO_FATAL_FAILURE(prepare());
    EXPECT_TRUE(AwaitMode(MenuModes::mugShotLineUp)) << "The mission begins, with its story.";
}

TEST_F(CampaignMissionTest, TheBossesTellItsStory)
{
    Start();
    ASSERT_NO_FATAL_FAILURE(Open());
    Touch(GetElements().buttonContinue->GetSceneObject());
    ASSERT_TRUE(AwaitMode(MenuModes::mugShotLineUp));
    Run(1);
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitThat([] {
        // Leaving the line-up doesn't call the mission off, as the map is loading next. The mode
        // is asked first, so the map's instance is used only once the map is the current mode.
        return MenuController::GetMode() == MenuModes::map && MenuMode_Map::GetInstance()->GetState() == MenuMode_Map::State::Loading;
    }));
}

} // namespace
