/*
 * Compares pictures of the squad screen, first the list and then the details of a member with his
 * figure. The second waits for the figure, which takes some frames to load.
 */
#include "flow/menus/MenuController.h"
#include "frontend/loadout/FigureStage.h"
#include "frontend/loadout/MenuMode_Squad.h"
#include "frontend/loadout/XUISelectedSquad.h"
#include "missions/ArmoryRequest.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"

namespace
{

using SquadPicturesTest = ScreenPictureTest;

} // namespace

// The alias gives these tests a suite name of their own without a new class.
TEST_F(SquadPicturesTest, TheListAndAMember)
{
    ProfileManager::Instance()->AddCard(MetaCard{.fID = "squadJun_2_0", .iID = MetaID("ownJun"), .value = 1});
    MenuController::TransitionToMode(MenuModes::squad, ArmoryRequest{.missionType = "story"});
    ASSERT_TRUE(AwaitMode(MenuModes::squad));
    Run(0.5f);
    ExpectPictures("frontend/loadout/Squad");
    MenuController::RawLogicMode<MenuMode_Squad>()->ViewCard(ProfileManager::Instance()->FindCard("squadJun_2_0"));
    const auto* details = World::FindObject<XUISelectedSquad>();
    // A fixed time might end before the figure is there, and the picture would lack it.
    ASSERT_TRUE(AwaitThat([&] { return details->figure->IsShown(); }));
    details->uiElementBuy->GetSceneObject().SetActive(false); // That card sways since the figure began to load.
    ExpectPictures("frontend/loadout/SquadMember");
}
