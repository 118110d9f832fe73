/*
 * Takes the player to his weapons by requests, by a link, from a mission that asks for more and
 * after one that he gave up, and checks what is shown and where the way back leads. Open hands
 * over a request and waits for the screen, and Describe turns its view into a short text to
 * compare. AskForDamage passes changed region data to the running MissionManager, so it must come
 * after Start. The last test leaves while weapons are still being loaded and counts what remains.
 */
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "flow/menus/MenuController.h"
#include "flow/sessions/GameSession.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/ModalDialog_WeaponCriteria.h"
#include "missions/data/MissionManager.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/MissionTest.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/links/CustomLinkHandler.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/models/WeaponInstance.h"

namespace
{

using State = CriteriaPanelData::State;

/// The player goes to his weapons and back.
class ArmoryScreenTest : public MissionTest
{
protected:
    // Only for use while the armory is there: the instance is null again once he is back on the
    // map.
    static MenuMode_Armory& GetScreen() { return *MenuMode_Armory::GetInstance(); }
    static bool Open(ArmoryRequest request = {})
    {
        MenuController::TransitionToMode(MenuModes::armory, std::move(request));
        return AwaitMode(MenuModes::armory);
    }
    /// As "weaponRifle barrel".
    static std::string Describe()
    {
        // Part, panel and "after" are added only where they apply, so a bare "weaponRifle" also
        // says that no part and no panel is open and that he doesn't come from a mission.
        const ArmoryView& view = GetScreen().GetView();
        return view.weapon->friendlyID + (view.partType.empty() ? "" : " " + view.partType) +
               (view.panel == ArmoryPanel::Skins    ? " skins"
                : view.panel == ArmoryPanel::Copies ? " copies"
                                                    : "") +
               (view.isAfterMission ? " after" : "");
    }
    static void AddCard(const char* friendlyID, int value = 0)
    {
        MetaCard card;
        card.fID = friendlyID;
        card.value = value;
        ProfileManager::Instance()->AddCard(card);
    }
    /// The first mission asks for more than his rifle has.
    static void AskForDamage(std::string_view field)
    {
        std::string region = Files::Read("sample/data/RegionMDE.JSON").value();
        // Takes the first place where the field occurs, and there everything from the next [ to
        // the next ], brackets included. The old list mustn't contain a ] of its own.
        const std::size_t spec = region.find('[', region.find(field));
        region.replace(spec, region.find(']', spec) + 1 - spec, R"(["Type:rifle", "Damage:120"])");
        constexpr std::string_view story = R"(, "storyIntro": "TX_STORY_RegionMDE_First")"; // It would come before the mission.
        // The sample data must contain this text in just this spelling: if it is not found, erase
        // gets npos and throws std::out_of_range.
        region.erase(region.find(story), story.size());
        MissionManager::Instance()->OnRegionDataLoaded("RegionMDE", R"({"data": )" + region + "}");
    }
    /// Goes down there, as a part of the screen, moves on by that, and is lifted.
    static void Drag(Vector2 from, Vector2 way)
    {
        // Six events: one that begins, four that move and one that ends at from + way. From 0.5 by
        // 0.1 they lie at 0.5, 0.52 and so on up to 0.6 of the width. If way is zero, all six fall
        // on one point, which makes it a tap.
        constexpr int steps = 5;
        for (int i = 0; i <= steps; ++i) {
            const Vector2 point = from + way * (static_cast<float>(i) / steps);
            Input::Send(::Touch{.fingerId = 1,
                                .position = {point.x * static_cast<float>(Screen::width), point.y * static_cast<float>(Screen::height)},
                                .phase = i == 0       ? TouchPhase::Began
                                         : i == steps ? TouchPhase::Ended
                                                      : TouchPhase::Moved});
            World::Frame(0.02f);
        }
    }

    // Lives as long as the fixture, so errors count from Start on.
    const LogCapture log;
};

TEST_F(ArmoryScreenTest, OpensOnWhatItsCallerWants)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // A wish that can't be met is dropped, and the rest holds. The heavy rifle that he hasn't got
    // is shown, but without its part or its copies. A weapon that doesn't exist gives way to his
    // rifle, and Zone, which belongs to no part, leaves the weapon as a whole.
    const struct {
        const char* name;
        ArmoryRequest request;
        const char* shown;
    } cases[]{
        {"nothing", {}, "weaponRifle"},
        {"a weapon that he hasn't got", {.focusOnWeapon = "weaponRifleHeavy"}, "weaponRifleHeavy"},
        {"one that there isn't", {.focusOnWeapon = "weaponNothing", .focusOnType = "rifle"}, "weaponRifle"},
        {"a part", {.focusOnWeapon = "weaponRifle", .focusOnStat = WeaponStatID::Range}, "weaponRifle barrel"},
        {"a part of one that he hasn't got", {.focusOnWeapon = "weaponRifleHeavy", .focusOnStat = WeaponStatID::Range}, "weaponRifleHeavy"},
        {"what is no part", {.focusOnWeapon = "weaponRifle", .focusOnStat = WeaponStatID::Zone}, "weaponRifle"},
        {"skins", {.panel = ArmoryPanel::Skins}, "weaponRifle skins"},
        {"copies of one that he hasn't got", {.focusOnWeapon = "weaponRifleHeavy", .panel = ArmoryPanel::Copies}, "weaponRifleHeavy"},
        {"after a mission", {.ending = ArmoryRequest::Ending::Won}, "weaponRifle after"},
    };
    for (const auto& [name, request, shown] : cases) {
        SCOPED_TRACE(name);
        ASSERT_TRUE(Open(request));
        EXPECT_EQ(Describe(), shown);
        EXPECT_TRUE(GetScreen().GetLoadedWeapon());
        // Home after each case, so that the next request meets a new screen and not what the last
        // one has left open.
        MenuController::TransitionToHome();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        EXPECT_FALSE(MenuMode_Armory::GetInstance());
    }

    CustomLinkHandler handler;
    // The link's last field is the weapon. It is followed from the map, where the loop has ended.
    handler.Init("GOTO:CAMPAIGN:WEAPON:weaponRifleHeavy", nullptr, {});
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_EQ(Describe(), "weaponRifleHeavy");
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(ArmoryScreenTest, FingersTurnTheWeaponAndATapLeavesThePart)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(Open());
    // The camera has to stand still before its place is noted, or its own movement could pass for
    // the effect of the finger.
    Run(2);
    const Transform& camera = GetScreen().GetRoomCamera().GetTransform();
    const Vector3 before = camera.GetPosition();
    Drag({0.5f, 0.5f}, {0.1f, 0});
    EXPECT_TRUE(GetScreen().WasDragged());
    Run(1);
    EXPECT_GT(Distance(before, camera.GetPosition()), 0.3f);

    GetScreen().ShowPart("sights");
    Run(1);
    // A drag over the part's view must not be taken for the tap that leaves it. The next one,
    // without any way, is that tap.
    Drag({0.5f, 0.5f}, {0.1f, 0});
    EXPECT_EQ(Describe(), "weaponRifle sights");
    Drag({0.5f, 0.8f}, {});
    EXPECT_EQ(Describe(), "weaponRifle");

    GetScreen().ShowPanel(ArmoryPanel::Skins);
    Press(KeyCode::Escape);
    EXPECT_EQ(Describe(), "weaponRifle") << "The back key leaves the panel first.";
    Press(KeyCode::Escape);
    EXPECT_TRUE(AwaitMode(MenuModes::map));
}

TEST_F(ArmoryScreenTest, AMissionThatAsksForMoreLeadsHereAndBack)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(AwaitThat([] { return MenuMode_Map::GetInstance()->GetShownDetails() != nullptr; }));
    Run(1);
    // Changed only while the map already shows the mission's details, so the new demand has to
    // reach a screen that is open.
    AskForDamage("minWeaponSpec6");
    // The second between the touches gives what Continue opens the time to show its primary
    // button.
    const auto goToArmory = [] {
        Touch("Button: Continue");
        Run(1);
        Touch("Button: Primary");
        return AwaitMode(MenuModes::armory);
    };
    ASSERT_TRUE(goToArmory());
    // A copy, as it is needed again below, when this screen is long gone.
    const ArmoryRequest request = GetScreen().GetRequest();
    EXPECT_EQ(request.focusOnStat, WeaponStatID::Damage);
    EXPECT_EQ(Describe(), "weaponRifle ammo");
    EXPECT_EQ(GetScreen().GetDemand("ammo"), State::Required);
    EXPECT_EQ(GetScreen().FindLackingPart(), "ammo");
    // With the ammo left out nothing is lacking, since damage is the only value that the mission
    // asks for.
    EXPECT_EQ(GetScreen().FindLackingPart("ammo"), "");
    GetScreen().StartMission();
    Run(1);
    EXPECT_EQ(MenuController::GetMode(), MenuModes::armory) << "The rifle isn't good enough.";

    // The screen is open while the card comes, and must take note of it without being opened
    // again.
    AddCard("wpartRifleAmmo_1");
    Run(0.1f);
    EXPECT_EQ(GetScreen().GetDemand("ammo"), State::Met);
    EXPECT_TRUE(GetScreen().CanStartMission());
    Press(KeyCode::Escape); // Leaves the part.
    Run(0.3f);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_EQ(MenuMode_Map::GetInstance()->GetState(), MenuMode_Map::State::Missions) << "He didn't want to play.";

    ASSERT_TRUE(Open(request));
    // Started twice in a row, as by a hasty double touch. The second call mustn't disturb the way
    // to the mission that the first one has begun.
    GetScreen().StartMission();
    GetScreen().StartMission();
    ASSERT_TRUE(AwaitThat([] {
        return MenuController::GetMode() == MenuModes::map && MenuMode_Map::GetInstance()->GetState() == MenuMode_Map::State::Loading;
    }));
    // Seeing the state Loading isn't enough: this button is enabled only if the loading gets
    // through.
    EXPECT_TRUE(
        AwaitThat([] { return World::FindSceneObject("Button: Overlay Continue")->RequireComponent<XUIButtonHelper>().IsEnabled(); }));
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(ArmoryScreenTest, WhoHasGivenUpAMissionIsShownWhatToUpgrade)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    // This demand doesn't keep him from playing, as Play shows, unlike minWeaponSpec6 in the test
    // above.
    AskForDamage("recWeaponSpec6");
    ASSERT_TRUE(Play());
    Press(KeyCode::Escape);
    Run(0.5f);
    Touch("Button: Quit");
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_EQ(Describe(), "weaponRifle after");
    EXPECT_EQ(World::FindSceneObject("Element: Post Mission Upgrade Prompt")->RequireComponent<UIElement>().GetVisibility(),
              UIElement::VisibilityType::Visible);
    Touch("Button: Post Mission Upgrade");
    EXPECT_EQ(Describe(), "weaponRifle ammo");
    Press(KeyCode::Escape);
    EXPECT_EQ(Describe(), "weaponRifle after") << "He came to the part in one step.";
    Run(1);
    Touch("Button: Post Mission Upgrade");
    // From the part he goes on to another weapon, and yet one press of the back key leads to the
    // view after the mission, not to the part in between.
    GetScreen().ShowWeapon("weaponRifleHeavy");
    Run(1);
    Press(KeyCode::Escape);
    EXPECT_EQ(Describe(), "weaponRifle after");
    Run(1);
    MenuController::TransitionToMode(MenuModes::perks);
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    MenuController::TransitionToPreviousMode();
    ASSERT_TRUE(AwaitMode(MenuModes::armory));
    EXPECT_EQ(Describe(), "weaponRifle") << "The mission is forgotten.";
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(ArmoryScreenTest, NothingIsLeftOfWhoLeavesAtAnyMoment)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    std::size_t objects = 0;
    for (int visit = 0; visit < 6; ++visit) {
        SCOPED_TRACE(visit);
        MenuController::TransitionToMode(MenuModes::armory);
        ASSERT_TRUE(AwaitThat([] { return MenuMode_Armory::GetInstance() != nullptr; }));
        // Three wishes in a row without a frame between them, so a weapon may still be loading
        // when the next one is asked for.
        for (const char* weapon : {"weaponRifleHeavy", "weaponRifle", "weaponRifleHeavy"})
            GetScreen().ShowWeapon(weapon);
        // From 0 s on the first visit to 0.1 s on the last, so that he leaves at a different stage
        // of the loading each time.
        Run(static_cast<float>(visit) * 0.02f);
        if (visit == 3) {
            MenuController::ForceRestart();
            // Without this wait AwaitMode could still be satisfied by the old controller.
            ASSERT_TRUE(AwaitThat([] { return !MenuController::NullableInstance(); }));
        } else {
            MenuController::SetMode(MenuModes::map);
        }
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Run(2);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
        EXPECT_EQ(World::FindObject<WeaponInstance>(), nullptr);
        const std::size_t count = World::FindAllLoaded<SceneObject>().size();
        // Visits 1 and 2 are compared with visit 0, and visit 5 with visit 4. Visit 3 restarts the
        // program, which lets go of the template, and visit 4 loads it again, so each of these two
        // sets a new count.
        if (visit == 0 || visit == 3 || visit == 4) // The screen's template stays loaded until a restart.
            objects = count;
        EXPECT_EQ(count, objects);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

} // namespace
