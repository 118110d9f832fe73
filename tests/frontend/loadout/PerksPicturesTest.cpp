#include "flow/menus/MenuController.h"
#include "frontend/loadout/MenuMode_Perks.h"
#include "missions/ArmoryRequest.h"
#include "player/MetaCard.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"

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
    nextArmoryRequest = ArmoryRequest{.missionType = "story"};
    MenuController::TransitionToMode(MenuModes::perks);
    ASSERT_TRUE(AwaitMode(MenuModes::perks));
    Run(2);
    ExpectPictures("frontend/loadout/Perks");
    MenuController::RawLogicMode<MenuMode_Perks>()->ViewCard(ProfileManager::Instance()->FindCard("perkHunter_2_0"));
    Run(2);
    ExpectPictures("frontend/loadout/Perk");
}
