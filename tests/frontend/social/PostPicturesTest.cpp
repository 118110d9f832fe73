/*
 * Compares pictures of the news ticker, the inbox and the news dialog with stored ones. The
 * fixture rewrites the server's sample post before the program starts, waits for the map and halts
 * the ticker; the test then shows the three in turn in that one running program. What moves or is
 * still loading would spoil a picture, so it is hidden, stopped or awaited first.
 */
#include "engine/graphics/Camera.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/social/news/ModalDialog_NewsView.h"
#include "frontend/social/news/TickerTapeManager.h"
#include "frontend/social/news/XUIPanelTickerTape.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/lookup/UIHelper.h"

namespace
{

/// Times that stay the same for half an hour.
class PostPicturesTest : public ScreenPictureTest
{
protected:
    PostPicturesTest() : ScreenPictureTest(false)
    {
        const std::filesystem::path content = serverFolder.path / "content";
        std::string post = Files::Read("sample/server/Post.json").value();
        // Times move away from the edge of a unit: -2h becomes -150m, which stays between two and
        // three hours for another 30 minutes. The search goes on at the place of the replacement,
        // so a new text must not contain the marker it replaces, or the loop would not end.
        for (const auto& [time, longer] : {std::pair("<time>", "<time-90m>"),
                                           {"-1m>", "-150m>"},
                                           {"-2m>", "-3h>"},
                                           {"-3m>", "-4h>"},
                                           {"-2h>", "-150m>"},
                                           {"+1d>", "+1470m>"},
                                           {"+8d>", "+11550m>"}})
            for (std::size_t place = 0; (place = post.find(time, place)) != post.npos;)
                post.replace(place, std::string_view(time).size(), longer);
        Files::ReplaceInCache(content / "server/Post.json", post);
        std::filesystem::copy_file("sample/data/TickerTape.JSON", content / "data/TickerTape.JSON",
                                   std::filesystem::copy_options::overwrite_existing);
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        ticker = World::FindObject<XUIPanelTickerTape>();
        ticker->messageSpeed = 0;
        Run(1);
    }

    Ref<XUIPanelTickerTape> ticker;
};

TEST_F(PostPicturesTest, PostAndNewsLookRight)
{
    auto& mapCamera = World::FindSceneObject("Map Camera")->RequireComponent<Camera>();
    const int world = std::exchange(mapCamera.cullingMask, 0); // What lies behind the line moves.
    MenuMode_Map::GetInstance()->HideDetails(true);
    TickerTapeManager::Instance()->OnBootComplete(0); // It begins anew.
    // Lets the ticker move for one second from its fresh start and halts it again, so that the
    // picture shows it at about the same place in each run.
    ticker->messageSpeed = 600;
    Run(1);
    ticker->messageSpeed = 0;
    ExpectPictures("frontend/social/Ticker");
    mapCamera.cullingMask = world;

    MenuOverlay_SocialFoldout::ShowChatWindow(SocialPage::Inbox);
    ASSERT_TRUE(AwaitThat([] { return MenuOverlay_SocialFoldout::GetPage() == SocialPage::Inbox && !UIHelper::IsWaitingForServer(); }));
    Run(2);
    ExpectPictures("frontend/social/Inbox");
    ModalDialog_NewsView::Show(false, false);
    Run(2);
    ExpectPictures("frontend/social/News");
}

} // namespace
