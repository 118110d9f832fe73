/*
 * Takes pictures of the loadout hub and of the sum of its bonuses, with one perk equipped. The
 * perk is bought and put into its slot first, and the hub opens once the loadout card holds it.
 */
#include "cards/loadouts/LoadoutCards.h"
#include "flow/menus/MenuController.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "player/CardRequests.h"
#include "player/ProfileManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using HubPicturesTest = ScreenPictureTest;

} // namespace

TEST_F(HubPicturesTest, TheHubAndTheSumOfItAll)
{
    // The lambda is gone before its task ends, so it must not capture anything. The purchase has
    // to be complete before FindCard can find the perk.
    World::StartTask([]() -> Task<> {
        co_await RequestPurchaseItem("perkBounty");
        const MetaID perk = ProfileManager::Instance()->FindCard("perkBounty_1_0")->iID;
        co_await SetMissionPerks({perk, MetaID::Empty(), MetaID::Empty(), MetaID::Empty()}, "rifle", "perk");
    }());
    ASSERT_TRUE(AwaitThat([] {
        const SharedCard perks = GetLoadoutCard("rifle", "perk");
        return perks && !perks->assignedIIDs.empty() && perks->assignedIIDs[0] != MetaID::Empty();
    }));
    MenuController::TransitionToMode(MenuModes::loadout);
    ASSERT_TRUE(AwaitMode(MenuModes::loadout));
    ExpectPictures("frontend/loadout/Hub");
    Touch(World::FindObject<XUIPanelLoadout_Stats>()->buttonMenu->GetSceneObject());
    // Gives the sum a second to open before its picture.
    Run(1);
    ExpectPictures("frontend/loadout/HubSum");
}
