/*
 * Plays through the squad screen, where members are chosen like perks but also stand there as
 * figures that load in the background. The tests turn and zoom a figure by touch, buy and upgrade
 * a member, fill the slots, and follow the choice into a mission and over a restart. Others leave
 * before a figure has loaded, or view a member whose figure can't be made. They check that waits
 * end and that objects and loaded models don't pile up.
 */
#include "content/GameAssetManager.h"
#include "flow/menus/MenuController.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/loadout/MenuMode_Squad.h"
#include "frontend/loadout/XUISelectedSquad.h"
#include "frontend/rewards/ModalDialog_CardLevelUp.h"
#include "frontend/rewards/ModalDialog_CardReward_V2.h"
#include "missions/ArmoryRequest.h"
#include "player/CardRequests.h"
#include "tests/frontend/loadout/LoadoutScreenTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/viewport/UIViewport3D.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/pictures/CardMaterialManager.h"
#include "world/characters/CharacterSkinInstance.h"
#include "world/characters/SpawnViewer.h"
#include "world/player/PlayerController.h"

namespace
{

/// The player has Mila and Otto, who is his partner.
class SquadScreenTest : public LoadoutScreenTest
{
protected:
    static MenuMode_Squad& GetScreen() { return *MenuController::RawLogicMode<MenuMode_Squad>(); }
    // The cast is unchecked and holds only while the squad screen's elements are the ones found.
    static XUISelectedSquad& GetDetails() { return static_cast<XUISelectedSquad&>(*GetElements().details); }
    static bool Open()
    {
        MenuController::TransitionToMode(MenuModes::squad, ArmoryRequest{.missionType = "story"});
        return AwaitMode(MenuModes::squad);
    }
    /// He may rise a level on the way.
    static bool AwaitMap()
    {
        return AwaitThat([] {
            if (MenuController::IsDialogOpen())
                Press(KeyCode::Escape);
            return MenuController::GetMode() == MenuModes::map && !MenuController::GenericTransitionActive();
        });
    }
    using LoadoutScreenTest::DescribeSlots;
    static std::string DescribeSlots() { return DescribeSlots(GetScreen().GetSlots().GetIDs()); }
    static std::string DescribeServersSlots() { return DescribeSlots(GetLoadoutCard("story", "squad")->assignedIIDs); }
    /// Without crowns.
    static std::string GetLook(const SceneObject& object)
    {
        // "squadOtto_Head+squadOtto_Body+skProp..." becomes "squadOtto_Head+squadOtto_Body".
        // Without "+skProp", find returns npos and the whole text stays. No skin at all gives an
        // empty text.
        const auto* skin = object.GetComponentInChildren<CharacterSkinInstance>(true);
        return skin ? skin->fid.substr(0, skin->fid.find("+skProp")) : "";
    }
    static std::string GetFigure() { return GetLook(GetDetails().figure->spawnViewer->GetSceneObject()); }

    /// Fingers in the middle of the screen's left half.
    static void Slide(std::initializer_list<Vector2> from, Vector2 way)
    {
        // Step 0 puts the fingers down, steps 1 to 10 move them, and step 11 lifts them where step
        // 10 left them.
        for (int step = 0; step <= 11; ++step) {
            int finger = 0;
            for (const Vector2 start : from) {
                ++finger;
                const TouchPhase phase = step == 0 ? TouchPhase::Began : step == 11 ? TouchPhase::Ended : TouchPhase::Moved;
                // The first finger goes the given way and the others go the opposite way, so two
                // fingers make a pinch.
                Input::Send(::Touch{.fingerId = finger,
                                    .position = start + way * (float(std::min(step, 10)) / 10) * (finger == 1 ? 1.f : -1.f),
                                    .phase = phase});
            }
            World::Frame(0.02f);
        }
    }
};

} // namespace

TEST_F(SquadScreenTest, AMemberIsTurnedRisesARankAndBecomesThePlayersFigure)
{
    ASSERT_TRUE(Open());
    Run(1);
    Tap("squadOtto");
    ASSERT_TRUE(AwaitThat([] { return GetDetails().figure->IsShown(); }));
    EXPECT_EQ(GetFigure(), "squadOtto_Head+squadOtto_Body");
    Run(0.5f);
    Slide({{300, 300}}, {200, 0});
    // The figure starts at a turn of 180, so a finger sliding from x = 300 to x = 500 must have
    // changed it.
    EXPECT_NE(GetDetails().figure->GetView().GetTurn(), 180);
    const float before = GetDetails().figure->cameraCharacter->fieldOfView;
    // The first finger goes from x = 250 to 150, the second from 400 to 500. The gap grows from
    // 150 to 350, which zooms in, so the field of view gets smaller.
    Slide({{250, 300}, {400, 300}}, {-100, 0});
    Run(0.5f);
    EXPECT_LT(GetDetails().figure->cameraCharacter->fieldOfView, before);

    // The second purchase must wait until the first has arrived and the server is no longer
    // awaited.
    for (const int value : {1, 2}) {
        Touch(GetDetails().buttonBuy->GetSceneObject());
        ASSERT_TRUE(AwaitThat([&] { return GetDetails().GetCard()->value >= value && !UIHelper::IsWaitingForServer(); }));
        Run(0.5f);
    }
    EXPECT_NE(GetDetails().uiTextBlockStatsAdditional->GetText(), "");
    Touch(GetDetails().buttonUpgrade->GetSceneObject());
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_CardLevelUp>() != nullptr; }));
    Run(0.5f);
    Press(KeyCode::Escape);
    ASSERT_TRUE(AwaitThat([] {
        if (auto* rewards = World::FindObject<ModalDialog_CardReward_V2>())
            rewards->ForceNextCard();
        return GetDetails().GetCard()->fID == "squadOtto_2_0";
    }));
    // The card was replaced by the one of rank 2, and the figure must have outlived that.
    EXPECT_EQ(GetFigure(), "squadOtto_Head+squadOtto_Body") << "He is still there.";
    Run(0.5f);
    // The first Back closes the details, the second leaves the screen.
    Touch("Button: Back");
    EXPECT_FALSE(GetDetails().IsShown());
    Touch("Button: Back");
    ASSERT_TRUE(AwaitMap());

    MenuController::TransitionToMode(MenuModes::squad, ArmoryRequest{.missionType = "story", .slot = 0});
    ASSERT_TRUE(AwaitMode(MenuModes::squad));
    Run(0.5f);
    GetScreen().EquipCard(ProfileManager::Instance()->FindCard("squadOtto_2_0"));
    ASSERT_TRUE(AwaitMap()) << "He came to fill that slot.";
    ASSERT_TRUE(Play());
    // In the mission his own figure wears the "_BodyFP" part where the menu's figure has "_Body".
    EXPECT_EQ(GetLook(PlayerController::GetActivePlayer()->GetSceneObject()), "squadOtto_Head+squadOtto_BodyFP");
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(SquadScreenTest, TheSlotsStayAsHeLeftThemUnlessTheServerRefuses)
{
    // With Jun he has three members for two slots, so equipping one means replacing another.
    World::StartTask([]() -> Task<> { co_await RequestPurchaseItem("squadJun"); }());
    ASSERT_TRUE(AwaitThat([] { return ProfileManager::Instance()->HasCard("squadJun_1_0"); }));
    // Used twice. The button in the list changes nothing yet, and the touch on slot 1 puts Jun
    // there.
    const auto equipJun = [] {
        ASSERT_TRUE(Open());
        Run(1);
        Touch(GetThumbnail("squadJun").buttonEquip->GetSceneObject());
        Run(0.1f);
        EXPECT_EQ(DescribeSlots().find("Jun"), std::string::npos) << "He is asked for a slot.";
        Touch(GetSlot(1).buttonEquip->GetSceneObject());
    };
    const std::string before = DescribeServersSlots();
    // A failed ASSERT inside the lambda returns from the lambda alone, so this macro is needed to
    // end the test as well.
    ASSERT_NO_FATAL_FAILURE(equipJun());
    EXPECT_EQ(DescribeSlots(), "Mila, Jun");
    // Back sends the slots, and the fault refuses them. The loadout card must then read as it did
    // before Jun was equipped.
    SetFaults(R"({"faults": [{"message": "AssignIIDs", "error": "GracefulFail:no"}]})");
    Touch("Button: Back");
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); })) << "He is told.";
    Run(1);
    ASSERT_TRUE(AwaitMap());
    EXPECT_EQ(DescribeServersSlots(), before);
    SetFaults("{}");

    ASSERT_NO_FATAL_FAILURE(equipJun());
    // A member dropped on a filled slot replaces the one in it: Mila goes, Otto comes.
    Drag("squadOtto", 0);
    EXPECT_EQ(DescribeSlots(), "Otto, Jun");
    Drag(GetSlot(0).GetUIElement(), GetSlot(1).GetUIElement());
    EXPECT_EQ(DescribeSlots(), "Jun, Otto");
    Touch("Button: Back");
    ASSERT_TRUE(AwaitMap());
    RestartServer();
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Checked twice after the restart, in the loadout card and then in the slots that the screen
    // makes from it.
    EXPECT_EQ(DescribeServersSlots(), "Jun, Otto");
    ASSERT_TRUE(Open());
    EXPECT_EQ(DescribeSlots(), "Jun, Otto");
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
}

// Figures are asked for in quick succession and left after different numbers of frames, so that
// loading is interrupted at different points. Each time the count of objects must return to its
// first value.
TEST_F(SquadScreenTest, WhoDoesntWaitForAFigureLeavesNothingBehind)
{
    const auto countObjects = [] { return World::FindAllLoaded<SceneObject>().size(); };
    const auto goHome = [] {
        MenuController::TransitionToHome();
        ASSERT_TRUE(AwaitMap());
        Run(1);
        CardMaterialManager::Instance()->UnloadAllAssets();
        World::Frame(0);
    };
    const auto view = [](const char* friendlyID) { GetScreen().ViewCard(ProfileManager::Instance()->FindCard(friendlyID)); };
    ASSERT_TRUE(Open());
    // Both figures are loaded fully once, so what they leave in memory is already in the first
    // count.
    for (const char* friendlyID : {"squadMila_1_0", "squadOtto_1_0"}) { // Their models stay as long as their pack.
        view(friendlyID);
        ASSERT_TRUE(AwaitThat([] { return GetDetails().figure->IsShown(); }));
    }
    goHome();
    const auto before = countObjects();

    // With 0 frames the three requests come with no frame between them. With 100 there is a second
    // for each.
    for (const int frames : {0, 1, 3, 10, 30, 100}) {
        SCOPED_TRACE(frames);
        ASSERT_TRUE(Open());
        // Mila is asked for again after Otto, so a result from her first request may come while
        // her second one is running.
        for (const char* friendlyID : {"squadMila_1_0", "squadOtto_1_0", "squadMila_1_0"}) {
            view(friendlyID);
            for (int i = 0; i < frames; ++i)
                World::Frame(0.01f);
        }
        // True for 0, 3 and 30 frames. Closing the details must end the wait at once, and Otto,
        // asked for next, must appear and not a late Mila.
        if (frames % 3 == 0) {
            GetScreen().CloseDetails();
            EXPECT_FALSE(UIHelper::IsWaitingForServer());
            view("squadOtto_1_0");
            ASSERT_TRUE(AwaitThat([] { return GetDetails().figure->IsShown(); }));
            EXPECT_EQ(GetFigure(), "squadOtto_Head+squadOtto_Body");
        }
        goHome();
        EXPECT_EQ(countObjects(), before);
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
    }
    for (const char* name : {"squadMila", "squadOtto"}) {
        // For squadMila the key is "SE0:squadMila_Head+squadMila_Body". A count of 0 means that
        // abandoned loads gave back their references too.
        const std::string key = fmt::format("SE0:{0}_Head+{0}_Body", name);
        EXPECT_EQ(GameAssetManager::Instance()->GetAssetFactory(key, GameAssetManager::assetContextGameSessionAll)->LoadedRefs(), 0);
    }
    EXPECT_EQ(log.Count(LogLevel::Error), 0) << log.lines.back().second;
}

TEST_F(SquadScreenTest, AMemberWithoutAFigureStillHasHisNumbers)
{
    // Written before the new start, so that the program reads it then. The only skin part is one
    // for which no figure can be made.
    WriteDataFile("SquadCards.JSON", R"([{"friendlyID": "squadMila_1_0", "cardType": "squad", "baseID": "squadMila_1_0", "rank": 1,
        "cardIcon": "materials/cards/Mila", "unlockRank": 1, "uiGroup": "Campaign", "weapon": "weaponNone", "health": 100,
        "skinParts": ["Head:nobody"]}])");
    BeginAnew();
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    ASSERT_TRUE(Open());
    GetScreen().ViewCard(ProfileManager::Instance()->FindCard("squadMila_1_0"));
    EXPECT_TRUE(GetDetails().IsShown());
    // The wait must end even though no figure comes, or he would be stuck. The numbers are there
    // without it, and Back still works.
    EXPECT_TRUE(AwaitThat([] { return !UIHelper::IsWaitingForServer(); }));
    EXPECT_FALSE(GetDetails().figure->IsShown());
    EXPECT_TRUE(GetDetails().statSlider->detailsStats.front()->GetSceneObject().IsActive());
    Touch("Button: Back");
    EXPECT_FALSE(GetDetails().IsShown());
}
