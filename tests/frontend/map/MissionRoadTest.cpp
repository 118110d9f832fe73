/*
 * Plays the road from the map into a mission by touching the screen's own buttons, then checks the
 * map's state, the energy, the log and the dialogs. The fixture starts the game and reaches the
 * menu, OpenMap() brings up the mission details, and from there each test takes one turning: the
 * mission begins, energy is lacking, the level fails to load, or the player walks away. The last
 * test leaves the map's buttons aside and asks CheckWeapons() directly, with a table of weapon
 * needs. Game and profile are shared singletons, so the order of steps within a test matters.
 */
#include "frontend/map/MissionRoad.h"
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "core/FlowAnalytics.h"
#include "engine/Log.h"
#include "flow/FlowServices.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSessionController.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/ModalDialog_WeaponCriteria.h"
#include "frontend/map/XUIPanelWeaponCriteria.h"
#include "frontend/store/ModalDialog_MissingEnergy.h"
#include "missions/ArmoryRequest.h"
#include "missions/data/MissionManager.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

/// From the map into a mission.
class MissionRoadTest : public MissionTest
{
protected:
    // The menu is checked with EXPECT, since ASSERT returns from the function and so doesn't
    // compile in a constructor. A failure here is reported, but the test body still runs.
    MissionRoadTest()
    {
        Start();
        EXPECT_TRUE(AwaitMenu());
        FlowServices::checkAndSetStoryDone("TX_STORY_RegionMDE_First"); // It would come before the first mission.
    }

    static std::string GetText(std::string_view name) { return World::FindSceneObject(name)->RequireComponent<UITextBlock>().GetText(); }
    static MenuMode_Map& GetMap() { return *MenuMode_Map::GetInstance(); }
    /// With the details of what the player will want to play.
    static bool OpenMap()
    {
        // The mode changes before the details are filled in, so both are awaited; && keeps
        // GetMap() from being asked before the map is there.
        const bool isOpen = AwaitMode(MenuModes::map) && AwaitThat([] { return GetMap().GetShownDetails() != nullptr; });
        Run(1);
        return isOpen;
    }
    // Copies the whole card, so that only its value changes, and hands it back. The card must
    // exist already. The tests count on AddCard() to replace the amount, not to add to it:
    // SetEnergy(0) has to turn 10 into 0.
    static void SetEnergy(int value)
    {
        MetaCard energy = *ProfileManager::Instance()->FindCard("commodityEnergy");
        energy.value = value;
        ProfileManager::Instance()->AddCard(energy);
    }
    // The button becomes enabled once the level is ready to begin. Its object is dereferenced at
    // each poll, so it must be in the scene from the first one, though it may still be disabled.
    static bool AwaitStartButton()
    {
        return AwaitThat(
            [] { return World::FindSceneObject("Button: Overlay Continue")->RequireComponent<XUIButtonHelper>().IsEnabled(); });
    }

    // Members are made before the constructor's body runs, so the log is already there when
    // Start() and the way to the menu do their work.
    const LogCapture log;
};

TEST_F(MissionRoadTest, TheDetailsLeadThroughTheLoadingScreenIntoTheMission)
{
    ASSERT_TRUE(OpenMap());
    EXPECT_EQ(GetText("TextBlock: Mission Name"), "Magpies in the brickyard");
    EXPECT_EQ(GetText("TextBlock: Energy Value"), "1");
    // The handler stays in the static event after the test body has ended. Sharing the counter
    // keeps it alive for as long as the handler is; a reference to a local would dangle.
    const auto loadings = std::make_shared<int>();
    // The comparison adds 1 for the wanted event and 0 for others, so the count also shows a
    // transition that was started twice.
    FlowAnalytics::logged->Add(Bind([loadings](const FlowEvent& event) { *loadings += event.type == "startTransitionToLoadingScreen"; }));
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitThat([] { return GetMap().GetState() == MenuMode_Map::State::Loading; }));
    EXPECT_EQ(*loadings, 1);
    EXPECT_EQ(GetText("TextBlock: Overlay Title"), "Magpies in the brickyard");
    EXPECT_FALSE(World::FindSceneObject("Button: Overlay Continue")->RequireComponent<XUIButtonHelper>().IsEnabled());
    EXPECT_EQ(ProfileManager::Instance()->Commodity("commodityEnergy"), 10) << "He pays when he begins.";
    ASSERT_TRUE(AwaitStartButton());
    EXPECT_FALSE(World::FindSceneObject("Marksman")) << "The level waits out of sight.";
    Touch("Button: Overlay Continue");
    // The mode can change before there is a current mission, so Current() is tested before it is
    // dereferenced.
    ASSERT_TRUE(AwaitThat([] {
        return MenuController::GetMode() == MenuModes::inGame && MissionManager::Current() && MissionManager::Current()->missionStarted;
    }));
    EXPECT_EQ(MissionManager::Current()->missionHash, "mdeRifle");
    // 10 before, less the price of 1 that the details showed, makes 9.
    EXPECT_EQ(ProfileManager::Instance()->Commodity("commodityEnergy"), 9);
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    // The message is evaluated only if the check fails, so back() isn't called on an empty log
    // after a good run.
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionRoadTest, WhoLacksEnergyIsToldSo)
{
    SetEnergy(0);
    ASSERT_TRUE(OpenMap());
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitThat(&ModalDialog_MissingEnergy::IsShowing));
    Run(0.5f);
    Touch("Button: Wait");
    Run(1);
    // Refusing to go on must leave the map where it was, with no session begun.
    EXPECT_EQ(GetMap().GetState(), MenuMode_Map::State::Missions);
    EXPECT_FALSE(MenuController::Instance()->gamePlayGameSession);
}

TEST_F(MissionRoadTest, TheDetailsJudgeTheWeaponThatHeHasNow)
{
    ASSERT_TRUE(OpenMap());
    const auto* row = World::FindSceneObject("Campaign Details")->GetComponentsInChildren<XUIPanelWeaponCriteria>().front();
    const auto isMet = [&] { return row->uiElementTick->GetVisibility() == UIElement::VisibilityType::Visible; };
    EXPECT_TRUE(isMet());
    // No Run() follows, so the row has to take up the new weapon at once and not with a later
    // frame.
    EquipWeaponLocal("story", "rifle", "weaponGadgetScanner");
    EXPECT_FALSE(isMet());
}

TEST_F(MissionRoadTest, ALevelThatCannotBeLoadedLeadsBackToTheMissions)
{
    ASSERT_TRUE(OpenMap());
    // Replaces the region's missions after the details are on screen. The mission keeps its UID,
    // so the same button starts it, but its scene can't be found.
    MissionManager::Instance()->OnRegionDataLoaded(
        "RegionMDE", R"({"data": [{"UID": "mdeRifle", "missionID": "1", "missionScene": "Nowhere", "objective1": "enemyKills>=1"}]})");
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    // The failure alone doesn't change the state. The map stays in Loading behind the dialog until
    // the player confirms.
    EXPECT_EQ(GetMap().GetState(), MenuMode_Map::State::Loading);
    Run(0.5f);
    Touch("Button: Positive Action");
    EXPECT_TRUE(AwaitThat([] { return GetMap().GetState() == MenuMode_Map::State::Missions; }));
    EXPECT_FALSE(MenuController::Instance()->gamePlayGameSession);
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
}

TEST_F(MissionRoadTest, ThePlayerMayLeaveWhileHeIsAskedOrALevelLoads)
{
    // Goes to another screen and back, and tells whether both worked. It waits until the loading
    // session is gone before looking for leftovers, as a level still loading could appear later.
    // The checks are EXPECT because ASSERT can't return from a lambda that gives a bool.
    const auto leave = [] {
        MenuController::TransitionToMode(MenuModes::perks);
        const bool hasLeft = AwaitMode(MenuModes::perks) && AwaitThat([] { return !GameSessionController::LoadingSession(); });
        Run(0.1f);
        EXPECT_FALSE(World::FindSceneObject("Marksman")) << "The level is of no use here.";
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        EXPECT_FALSE(MenuController::IsDialogOpen());
        MenuController::TransitionToHome();
        return hasLeft && OpenMap();
    };
    SetEnergy(0);
    ASSERT_TRUE(OpenMap());
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitThat(&ModalDialog_MissingEnergy::IsShowing));
    ASSERT_TRUE(leave());

    SetEnergy(10);
    Touch("Button: Continue");
    ASSERT_TRUE(AwaitThat([] { return GameSessionController::LoadingSession() != nullptr; }));
    ASSERT_TRUE(leave());
    EXPECT_EQ(GetMap().GetState(), MenuMode_Map::State::Missions);
    // The third attempt must get as far as the start button, which shows that the abandoned load
    // doesn't block a new one.
    Touch("Button: Continue");
    EXPECT_TRUE(AwaitStartButton());
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(MissionRoadTest, ADialogOffersWhatHelpsAWeaponThatFallsShort)
{
    using enum ModalDialog_WeaponCriteria::Actions;
    // The heavy rifle gets the far region before the cases run, as the last two depend on it. They
    // ask for a damage of 100, which the first case shows to be good enough, so there the region
    // alone decides.
    constexpr int anyRegion = -1, farRegion = 5; // The rifle isn't made for that one, the heavy one is.
    const_cast<WeaponCardDefinition*>(CardDefinitionManager::CardDefinition<WeaponCardDefinition>("weaponRifleHeavy"))->maxRegion =
        farRegion;
    const char *first = "Button: Primary", *second = "Button: Secondary", *cancel = "Button: Cancel";
    // Unknown stands for no dialog at all, and an empty inArmory for staying out of the armory.
    // The order counts: the heavy rifle stays in the profile once added, so the cases without it
    // come first. The case that equips it comes last, because the one before must still find the
    // old rifle in hand.
    const struct {
        const char* name;
        std::int32_t damage, region;
        bool isRequired, ownsHeavy;
        ModalDialog_WeaponCriteria::Actions actions;
        const char* button;
        bool goesOn;
        const char* inArmory = ""; ///< what he looks at there
    } cases[] = {
        {"good enough", 100, anyRegion, true, false, Unknown, "", true},
        {"should be upgraded", 110, anyRegion, false, false, Upgrade_Proceed, second, true},
        {"must be upgraded", 110, anyRegion, true, false, Upgrade, first, false, "weaponRifle"},
        {"must be bought", 170, anyRegion, true, false, Armory, first, false, "weaponRifleHeavy"},
        {"nothing helps, and nothing has to", 999, anyRegion, false, false, Unknown, "", true},
        {"nothing helps", 999, anyRegion, true, false, Unknown, "", false, "weaponRifle"},
        {"another one should be upgraded", 170, anyRegion, false, true, Armory_Proceed, cancel, false},
        {"another one should be taken", 100, farRegion, false, true, Equip_Proceed, second, true},
        {"another one must be taken", 100, farRegion, true, true, Equip_Armory, first, true},
    };
    for (const auto& [name, damage, region, isRequired, ownsHeavy, actions, button, goesOn, inArmory] : cases) {
        SCOPED_TRACE(name);
        if (ownsHeavy && !ProfileManager::Instance()->FindCard("weaponRifleHeavy")) {
            MetaCard heavy;
            heavy.fID = "weaponRifleHeavy";
            ProfileManager::Instance()->AddCard(heavy);
        }
        // The first spec is what must be met, the second what is advised. With isRequired false,
        // the first asks for the type alone: at 110 the dialog then lets him proceed, while with
        // true it offers just the upgrade.
        const auto wanted = std::make_shared<MissionWeaponSpec>();
        wanted->type = "rifle";
        wanted->region = region;
        wanted->stats[WeaponStatID::Damage] = static_cast<float>(damage);
        const auto any = std::make_shared<MissionWeaponSpec>();
        any->type = "rifle";
        std::optional<bool> result;
        // What the task needs goes in as parameters, which live in the coroutine's frame. Captures
        // would belong to the lambda, a temporary that is gone after this statement.
        World::StartTask([](WeaponNeeds needs, std::optional<bool>* answer) -> Task<> {
            *answer = co_await CheckWeapons(std::move(needs));
        }({"rifle", isRequired ? wanted : any, wanted}, &result));
        Run(1);
        const auto* dialog = World::FindObject<ModalDialog_WeaponCriteria>();
        ASSERT_EQ(dialog ? dialog->payload.actions : Unknown, actions);
        if (dialog)
            Touch(button);
        ASSERT_TRUE(AwaitThat([&] { return result.has_value(); }));
        EXPECT_EQ(*result, goesOn);
        // The way to the armory may still be under way or already finished by now, so either
        // counts.
        EXPECT_EQ(MenuController::IsLeavingScreen() || MenuController::GetMode() == MenuModes::armory, *inArmory != 0);
        if (*inArmory) {
            ASSERT_TRUE(AwaitMode(MenuModes::armory));
            EXPECT_EQ(MenuController::RequestOf<ArmoryRequest>().focusOnWeapon, inArmory);
            MenuController::TransitionToHome();
            ASSERT_TRUE(AwaitMode(MenuModes::map));
        }
    }
    // Only the last case takes the offered swap. The one before answered with the second button
    // and went on with the old rifle.
    EXPECT_EQ(GetEquippedLocalWeaponByType("rifle", "rifle"), "weaponRifleHeavy");
}

} // namespace
