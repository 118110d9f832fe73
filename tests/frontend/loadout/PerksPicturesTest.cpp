/*
 * Compares pictures of the perks screen, first the list with its slots and then the details of one
 * perk. The cards and the loadout go into the profile before the screen opens, so it shows them
 * from its first frame. The second picture builds on the screen that the first one left open.
 */
#include "cards/loadouts/LoadoutCards.h"
#include "flow/menus/MenuController.h"
#include "frontend/loadout/MenuMode_Perks.h"
#include "missions/ArmoryRequest.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/widgets/pictures/CardMotionSway.h"

namespace
{

class PerksPicturesTest : public ScreenPictureTest
{
protected:
    static void AddCard(const char* friendlyID, int value = 0)
    {
        MetaCard card;
        card.fID = friendlyID;
        card.iID = MetaID(std::string("own") + friendlyID);
        card.value = value;
        ProfileManager::Instance()->AddCard(card);
    }
};

} // namespace

TEST_F(PerksPicturesTest, TheListAndAPerk)
{
    AddCard("perkHunter_2_0", 1);
    AddCard("perkSidestep_1_0", 2);
    AddCard("perkGlory_1_0");
    const ProfileManager& player = *ProfileManager::Instance();
    // A copy is changed and then added back to the profile.
    MetaCard loadout = *GetLoadoutCard("story", "perk");
    loadout.assignedIIDs = {player.FindCard("perkCalm_1_0")->iID, player.FindCard("perkHunter_2_0")->iID}; // An empty slot pulses.
    ProfileManager::Instance()->AddCard(loadout);
    MenuController::TransitionToMode(MenuModes::perks, ArmoryRequest{.missionType = "story"});
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    Run(2);
    ExpectPictures("frontend/loadout/Perks");

    MenuController::RawLogicMode<MenuMode_Perks>()->ViewCard(player.FindCard("perkHunter_2_0"));
    // A swaying card would look different from run to run, so it is stopped and its rotation reset
    // before the picture.
    for (CardMotionSway* sway : World::FindAllLoaded<CardMotionSway>()) {
        sway->SetEnabled(false);
        sway->GetTransform().SetLocalRotation({});
    }
    Run(2);
    ExpectPictures("frontend/loadout/Perk");
}
