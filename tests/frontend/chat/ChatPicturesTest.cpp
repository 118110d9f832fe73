/*
 * Compares the list of private rooms and three scroll positions of the global chat with stored
 * pictures. The fixture puts a prepared set of messages into the server's folder and restarts the
 * server before it enters the map. A picture of the chat depends on the server's clock as well, so
 * the clock is set relative to the newest message and the rows renew their times just before it is
 * taken.
 */
#include "engine/Files.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ModalDialog_MessageCartel.h"
#include "frontend/chat/XUIChatMessage.h"
#include "frontend/chat/XUIChatWindow.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "server/ServerClock.h"
#include "tests/support/ScreenPictureTest.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/text/TextManager.h"

namespace
{

class ChatPicturesTest : public ScreenPictureTest
{
protected:
    ChatPicturesTest() : ScreenPictureTest(false)
    {
        // It has each kind of message, and nobody answers in private, which would come at any time.
        Files::ReplaceInCache(serverFolder.path / "content/server/Chat.json", Files::Read("tests/frontend/chat/Chat.json").value());
        RestartServer(); // The made-up players come with it.
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        TextManager::Append(
            {{"TX_Positive", "<T:Pos>has won ten duels in a row. Well done, <RawText:0>!"},
             {"TX_Negative", "<T:Neg>lost a bet against <RawText:0>."},
             {"TX_Donations", "<TroopDonations:0>I gave away:\n"},
             {"TX_Tokens",
              "<Button:Go><PackType:Clan><ChestType:Gold><Icon:Star><TCol:FFB300><PCol:3A2F55><Mission:1>Is that <Tag:0> for you? "
              "It has colours of its own."}});
    }
    static void Open(SocialPage page)
    {
        MenuOverlay_SocialFoldout::ShowChatWindow(page);
        // The page can be in front while its data is still on the way, so a picture has to wait
        // for both.
        EXPECT_TRUE(AwaitThat([page] { return MenuOverlay_SocialFoldout::GetPage() == page && !UIHelper::IsWaitingForServer(); }));
        Run(1);
    }
    /// The last message came four minutes and a half ago, however long it took until here.
    static void ExpectMessages(const XUIChatWindow& window, const std::string& path)
    {
        // 270 seconds lie thirty away from either whole minute, so some frames more or less don't
        // change an age that is told in minutes. The room must have a message already, since
        // back() needs one.
        ServerClock::SetServerTime(window.GetRoom()->GetMessages().back().timeStamp.Time() + std::chrono::seconds(270));
        // Rows that were filled before the clock was set would still tell the old age.
        for (std::size_t i = 0; i < window.CountRows(); ++i)
            window.GetRow(i).ShowTime();
        ExpectPictures(path);
    }
    static void Send(const std::string& type, CardMessage message)
    {
        // The message is moved from, so the caller's copy is spent.
        const auto request = SendRequest(type, std::move(message));
        EXPECT_TRUE(AwaitThat([&] { return request->ResponseComplete(); }));
        EXPECT_EQ(request->Acknowledge(), Outcome::Done);
    }
};

} // namespace

TEST_F(ChatPicturesTest, EachKindOfMessageAndTheRooms)
{
    // Without this message there would be no private room, and the list in the first picture would
    // be empty.
    Send("PrivateChatDirectPM", {.s = CardMessage::Texts{MetaUTF8String::Encode("TX_CHATMESSAGE_Player"), MetaUTF8String::Encode("Hello")},
                                 .u = CardMessage::Ids{MetaID("madeupAda")}});
    Open(SocialPage::Private);
    EXPECT_TRUE(AwaitThat([] { return !ChatRooms::Instance()->PrivateRooms().empty(); }));
    Run(1);
    ExpectPictures("frontend/chat/Rooms");

    Open(SocialPage::Global);
    const XUIChatWindow& window = *World::FindObject<XUIChatWindow>();
    EXPECT_TRUE(AwaitThat([&] { return window.CountRows() > 10; }));
    Run(1);
    ExpectMessages(window, "frontend/chat/End");
    // The chat has opened at its newest message, so this is the far end of the way. Half of it is
    // the middle and 0 the oldest message, whatever the length of the rows.
    const float end = window.uiScrollViewer->GetScrollPosition().y;
    window.uiScrollViewer->SetScrollPosition({0, end / 2});
    Run(1);
    ExpectMessages(window, "frontend/chat/Middle");
    window.uiScrollViewer->SetScrollPosition({0, 0});
    Run(1);
    ExpectMessages(window, "frontend/chat/Beginning");
}
