/*
 * Opens the cartel screen on a cartel, on the search and on the page for founding one, and
 * compares each with its stored pictures. Before each picture the screen has to come to rest.
 */
#include "flow/menus/MenuController.h"
#include "frontend/cartels/MenuMode_Cartel.h"
#include "frontend/cartels/search/XUICartelSearch.h"
#include "server/ServerDataManager.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

using CartelPicturesTest = ScreenPictureTest;

void Rest()
{
    // First the server must have answered, as replies change the page; then 100 frames of 0.02 s
    // give movements 2 s to end.
    AwaitThat([] { return !UIHelper::IsWaitingForServer() && ServerDataManager::Instance()->RequestsInQueue() == 0; });
    for (int i = 0; i < 100; ++i)
        World::Frame(0.02f);
}

} // namespace

TEST_F(CartelPicturesTest, ACartelTheSearchAndTheEmblem)
{
    MenuMode_Cartel::ShowForCartel(MetaID("cartelSummit"));
    ASSERT_TRUE(AwaitMode(MenuModes::cartel));
    Rest();
    ExpectPictures("frontend/cartels/View");
    // Without an id, and with no cartel of his own, the player gets the search.
    MenuMode_Cartel::ShowForCartel({});
    Rest();
    const auto pages = World::FindAllLoaded<XUICartelSearch>();
    // Several search pages can be loaded at once, and only the active one can be touched.
    const auto page = std::ranges::find_if(pages, [](const XUICartelSearch* each) { return each->GetSceneObject().IsActive(); });
    ASSERT_NE(page, pages.end());
    (*page)->buttonEditText->Show({.text = "i"}); // Those found at random come in another order each time.
    Touch((*page)->buttonDoSearch->GetSceneObject());
    Rest();
    ExpectPictures("frontend/cartels/Search");
    MenuMode_Cartel::ShowForCreate();
    Rest();
    ExpectPictures("frontend/cartels/Create");
}
