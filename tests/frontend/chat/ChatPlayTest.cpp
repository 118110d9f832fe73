/*
 * Plays whole chat sessions through the screens, against a server whose data outlasts a change of
 * player. Enter begins the program anew as a given or a new player, so that what one has sent can
 * be read by the next. Open, Write, OpenMenu, Choose and AnswerQuestion then do what a finger
 * would do, and FindRow looks at what is shown. Replies come later than touches, so nearly each
 * step waits for its effect before the next. Some tests have the server fail certain requests, to
 * see that no text is lost or sent twice.
 */
#include "data/PlayerPrefsHelper.h"
#include "engine/Assets.h"
#include "engine/platform/Clipboard.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/CartelMembership.h"
#include "frontend/chat/ChatRooms.h"
#include "frontend/chat/ModalDialog_MessagePlayer.h"
#include "frontend/chat/TellCartel.h"
#include "frontend/chat/XUIBragButton.h"
#include "frontend/chat/XUIChatMessage.h"
#include "frontend/chat/XUIChatWindow.h"
#include "frontend/chat/XUIPanelSocialFoldout_Private.h"
#include "frontend/social/Inbox.h"
#include "frontend/social/PlayerMenu.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "player/PlayerIdentity.h"
#include "player/PostRequests.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "tests/support/ProgramTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/BlackSpotMask.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/shell/dialogs/ModalDialog_GenericEnterText.h"
#include "ui/shell/dialogs/ModalDialog_PopupMenu.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

/// Two players take turns on this device.
class ChatPlayTest : public ProgramTest
{
protected:
    ChatPlayTest() { Files::ReplaceInCache(serverFolder.path / "content/server/Chat.json", "{}"); } // Nobody else writes.

    /// Nothing for a new one.
    PlayerIdentity Enter(const std::optional<PlayerIdentity>& identity)
    {
        // The first call finds nothing to end. The flag is set afterwards, so that it is the
        // second call that begins anew.
        if (hasBegun)
            BeginAnew();
        hasBegun = true;
        Preferences::Load(folder.path / "Preferences");
        // The identity has to be settled before Start. If the old one stayed, an empty argument
        // would bring back the previous player instead of a new one.
        PlayerIdentity::DeleteUIDFile();
        if (identity)
            identity->SaveUID();
        Start();
        EXPECT_TRUE(AwaitMode(MenuModes::map));
        Run(0.5f);
        // Whoever keeps this can enter as the same player again.
        return {.profileID = ProfileManager::Instance()->GetUID(), .profileSecret = ProfileManager::Instance()->GetSecret()};
    }
    static void Rest()
    {
        // The result isn't looked at, so running out of time here fails nothing by itself. The
        // expectations that follow have to notice it.
        AwaitThat([] { return !UIHelper::IsWaitingForServer() && ServerDataManager::Instance()->RequestsInQueue() == 0; });
        Run(0.3f);
    }
    static void Open(SocialPage page)
    {
        EXPECT_TRUE(AwaitThat([page] {
            // Asked again at each look while another page is in front, so a single call without
            // effect doesn't decide it.
            if (MenuOverlay_SocialFoldout::GetPage() != page)
                MenuOverlay_SocialFoldout::ShowChatWindow(page);
            return MenuOverlay_SocialFoldout::GetPage() == page && !UIHelper::IsWaitingForServer();
        }));
        Run(0.5f);
    }
    static XUIChatWindow& Window()
    {
        // Several windows can be loaded at once, and the one whose object is active is meant. It
        // throws instead of returning null, so the helpers can use the result unchecked. Ask again
        // after a change of page rather than keeping the reference.
        for (XUIChatWindow* each : World::FindAllLoaded<XUIChatWindow>())
            if (each->GetSceneObject().IsActive())
                return *each;
        throw std::runtime_error("No chat is shown.");
    }
    // Finds the first row from the top whose text contains the given one, or null. Rows can be
    // filled with another message later, so look the row up again instead of keeping the pointer.
    static XUIChatMessage* FindRow(std::string_view text)
    {
        for (std::size_t i = 0; i < Window().CountRows(); ++i)
            if (Window().GetRow(i).uiTextBlockMessage->GetText().find(text) != std::string::npos)
                return &Window().GetRow(i);
        return nullptr;
    }
    static bool AwaitRow(std::string_view text)
    {
        return AwaitThat([&] { return FindRow(text) != nullptr; });
    }
    static void Write(const std::string& text)
    {
        // The window can be there before its room, and what is written needs a room to go to.
        EXPECT_TRUE(AwaitThat([] { return Window().GetRoom() != nullptr; }));
        Window().buttonEnterMessage->Begin(text);
        Touch(Window().buttonSend->GetSceneObject());
        // The reply has come by now, but the row may not have, so callers go on with AwaitRow. If
        // the request was declined, a dialog is open instead and wants AnswerQuestion.
        Rest();
    }
    /// Of the menu that is open.
    static void Choose(std::string_view option)
    {
        // A failed assertion leaves just this helper. The test goes on and fails again at its next
        // step.
        ASSERT_TRUE(AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_PopupMenu>() != nullptr; }));
        Run(0.5f);
        // The label has to be equal, not just contain the option. Buttons without a text are
        // passed over.
        for (const XUIButtonHelper* button :
             ModalDialogPrefabBase::FindOpen<ModalDialog_PopupMenu>()->GetSceneObject().GetComponentsInChildren<XUIButtonHelper>())
            if (button->GetUITextBlock() && button->GetUITextBlock()->GetText() == option) {
                Touch(button->GetSceneObject());
                // Gives a menu or dialog that the option opens time to appear, so that calls in a
                // row walk down nested menus, as "Staff", "Ban" and "Chat ban: 3 days" do.
                Run(0.5f);
                // The loop must not go on, since the touch may have closed the menu whose buttons
                // it goes through.
                return;
            }
        FAIL() << option;
    }
    /// What the menu of that message has. It stays open.
    static std::string OpenMenu(std::string_view text)
    {
        // There has to be such a row, as null isn't checked here. Callers await it first.
        Touch(FindRow(text)->buttonMenu->GetSceneObject());
        std::string options;
        // If no menu comes, the result stays empty, and callers take that as a failure.
        if (AwaitThat([] { return ModalDialogPrefabBase::FindOpen<ModalDialog_PopupMenu>() != nullptr; }))
            for (const auto& option : ModalDialogPrefabBase::FindOpen<ModalDialog_PopupMenu>()->payload.optionList)
                options += option.text + ", ";
        return options;
    }
    // Joins by a bare request, without the question and the elder's consent that the screens would
    // bring.
    static void JoinOwls()
    {
        const auto join = SendRequest("JoinCartel", {.u = CardMessage::Ids{MetaID("cartelOwls")}});
        ASSERT_TRUE(AwaitThat([&] { return join->ResponseComplete(); }));
        ASSERT_EQ(join->Acknowledge(), Outcome::Done);
        Rest();
    }
    // Touches the positive button, whatever is asked. Notices of a failed request are dialogs of
    // the same kind, so it closes those as well.
    static void AnswerQuestion()
    {
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
        Run(0.5f);
        Touch(ModalDialog_GenericConfirmation::GetInstance()->buttonPositiveAction->GetSceneObject());
        Run(0.5f);
    }

    bool hasBegun = false;
};

// A brag has the key of its text first and the weapon second, so in
// {"TX_CARTELMESSAGE_Brag_Gacha", "weaponRifle"} it is number 1 that counts. It serves as a
// projection when messages are counted.
bool IsAboutRifle(const MetaChatMessage& message)
{
    return message.Text(1) == "weaponRifle";
}

} // namespace

// Olga founds a cartel and writes to Anna, who asks to join. Olga accepts, Anna enters, writes and
// leaves, and Olga's program learns of it. Each change of player starts the program anew, so what
// one sees of the other has to come from the server.
TEST_F(ChatPlayTest, TwoPlayersFindEachOther)
{
    const PlayerIdentity anna = Enter(std::nullopt);
    const MetaID annaID = ProfileManager::Instance()->GetAnalID();
    const PlayerIdentity olga = Enter(std::nullopt);
    const auto found =
        SendRequest("CreateCartel4", {.s = CardMessage::Texts{MetaUTF8String::Encode("Bakers"), MetaUTF8String::Encode("We rise."), "1"},
                                      .i = CardMessage::Numbers{0, 1, 0}});
    ASSERT_TRUE(AwaitThat([&] { return found->ResponseComplete(); }));
    ASSERT_EQ(found->Acknowledge(), Outcome::Done);
    // Kept because Anna needs it for her request, when the program no longer runs as a member of
    // this cartel.
    const MetaID cartel = CartelHelpers::GetPlayerCartelID();
    // The room comes after the cartel itself, and can be there before its content is known.
    EXPECT_TRUE(AwaitThat([] {
        const auto& room = ChatRooms::Instance()->CartelRoom();
        return room && room->IsKnown();
    }));
    Open(SocialPage::Global);
    Write("Is anybody here?");
    EXPECT_TRUE(AwaitRow("Is anybody here?"));

    std::string longest;
    // Adds five characters as long as the result stays below the limit. With a limit of 100 it
    // would stop at 95, since 95 + 5 isn't less than 100. Wide letters in short words fill the
    // most lines.
    while (std::ssize(longest) + 5 < MetaConstsManager::metaConsts->chatMaxMessageLength)
        longest += "WWWW ";
    Write(longest);
    ASSERT_TRUE(AwaitRow("WWWW"));
    Run(0.1f);
    // The constant is in the units of the definitions, so the rendered height is divided by their
    // scale before the two are compared.
    EXPECT_LT(FindRow("WWWW")->uiElementText->GetRenderSize().height / UIManager::GetDefinitionScalar(),
              MetaConstsManager::metaConsts->chatMaximumMessageTextHeight)
        << "Nobody loses its end.";

    // The task runs as long as the dialog is open, so its end tells below that the message has
    // gone.
    const auto writing = World::StartTask(ModalDialog_MessagePlayer::Write(annaID, "Anna"));
    Run(0.5f);
    auto& dialog = *ModalDialogPrefabBase::FindOpen<ModalDialog_MessagePlayer>();
    EXPECT_NE(dialog.uiTextBlockHeaderTitle->GetText().find("Anna"), std::string::npos);
    // Just the first attempt is declined. The dialog has to keep the text, and the second touch
    // sends the same one with success.
    SetFaults(R"({"faults": [{"message": "PrivateChatDirectPM", "times": 1, "error": "GracefulFail:no"}]})");
    dialog.buttonStartMessage->Begin("Join us");
    Touch(dialog.buttonSend->GetSceneObject());
    AnswerQuestion();
    EXPECT_EQ(dialog.buttonStartMessage->GetText(), "Join us") << "It isn't lost.";
    Touch(dialog.buttonSend->GetSceneObject());
    EXPECT_TRUE(AwaitThat([&] { return !writing.IsRunning(); }));

    Enter(anna);
    // Looked at before she opens the page, since reading would take the alert away.
    EXPECT_TRUE(AwaitThat([] { return SocialTab::Find(SocialPage::Private)->Count().alert == 1; }));
    Open(SocialPage::Private);
    ASSERT_TRUE(AwaitThat([] { return !ChatRooms::Instance()->PrivateRooms().empty(); }));
    World::FindObject<XUIPanelSocialFoldout_Private>()->OpenRoom(ChatRooms::Instance()->PrivateRooms().front());
    EXPECT_TRUE(AwaitRow("Join us"));
    // A draft that isn't sent. It has to be there again after the visit to the other page.
    Window().buttonEnterMessage->Begin("Glad");
    Open(SocialPage::Global);
    Open(SocialPage::Private);
    EXPECT_TRUE(AwaitRow("Join us")) << "She has only looked at another page.";
    EXPECT_EQ(Window().buttonEnterMessage->GetText(), "Glad");
    Press(KeyCode::Escape);
    EXPECT_FALSE(World::FindObject<XUIChatWindow>()) << "Only the way back closes it.";
    Open(SocialPage::Global);
    EXPECT_TRUE(AwaitRow("Is anybody here?"));
    // The task asks her first, so it can't end before the question is answered.
    const auto asking = World::StartTask(JoinCartel(cartel));
    AnswerQuestion();
    EXPECT_TRUE(AwaitThat([&] { return !asking.IsRunning(); }));

    Enter(olga);
    EXPECT_TRUE(AwaitThat([] { return SocialTab::Find(SocialPage::Cartel)->Count().alert == 1; })) << "While her chat is closed.";
    Open(SocialPage::Cartel);
    ASSERT_TRUE(AwaitRow("would like to join"));
    // A copy, because the row goes once the request is accepted, and Anna's program is asked about
    // the same message further below.
    const MetaChatMessage request = FindRow("would like to join")->GetMessage();
    EXPECT_TRUE(OpenMenu("would like to join").starts_with("Reply"));
    // Closes the menu that OpenMenu has left open, which would otherwise lie over the row's
    // button.
    Choose("Copy");
    EXPECT_EQ(SocialTab::Find(SocialPage::Cartel)->Count().alert, 0);
    Touch(FindRow("would like to join")->buttonPositive->GetSceneObject());
    EXPECT_TRUE(AwaitThat([] { return !FindRow("would like to join"); }));
    // The closure owns the task, so it lives until the waiting is over.
    EXPECT_TRUE(AwaitThat([telling = World::StartTask(TellCartel({"TX_CARTELMESSAGE_Brag_Gacha", "weaponRifle"},
                                                                 std::chrono::minutes(5)))] { return !telling.IsRunning(); }));
    EXPECT_TRUE(AwaitRow("Look what was in my pack"));

    Enter(anna);
    const auto& inbox = *InboxManager::Instance();
    ASSERT_TRUE(AwaitThat([&] { return !inbox.GetMessages(MetaMessage::InBoxGroup::Default).empty(); }));
    // The consent lies in her inbox as a post. Joining takes place when she acts on that post, not
    // when the elder accepts.
    const auto joining =
        World::StartTask(AwaitJoin(RequestActionPost({inbox.GetMessages(MetaMessage::InBoxGroup::Default).front().internalID})));
    ASSERT_TRUE(AwaitThat([&] { return !joining.IsRunning(); }));
    Open(SocialPage::Cartel);
    ASSERT_TRUE(AwaitRow("Look what was in my pack"));
    EXPECT_EQ(FindRow("Look what was in my pack")->uiElementMiniCard->GetVisibility(), UIElement::VisibilityType::Visible);

    // Anna is a member by now but no elder, so the request that Olga's chat showed must not appear
    // in hers.
    EXPECT_FALSE(IsForPlayer(request)) << "Those are for elders.";

    // What she can't send stays.
    SetFaults(R"({"faults": [{"message": "CartelChatPut2", "times": 1, "error": "GracefulFail:no"}]})");
    Write("Here I am");
    AnswerQuestion();
    // The text was declined and is back in its field, so another touch is enough to send it.
    EXPECT_EQ(Window().buttonEnterMessage->GetText(), "Here I am");
    Touch(Window().buttonSend->GetSceneObject());
    EXPECT_TRUE(AwaitRow("Here I am"));
    EXPECT_EQ(Window().buttonEnterMessage->GetText(), "");

    // Who leaves doesn't see it any more.
    const auto leave = SendRequest("LeaveCartel");
    // The window has to close by itself, as nobody touches anything after the request.
    EXPECT_TRUE(AwaitThat([&] { return leave->ResponseComplete() && !World::FindObject<XUIChatWindow>(); }));

    Enter(olga);
    // Not awaited, as it has to be there as soon as the map is entered.
    EXPECT_TRUE(CartelDataManager::Instance()->GetCachedPlayerCartelMember()) << "The boot has brought it.";
    EXPECT_TRUE(AwaitThat([&] {
        const auto& room = ChatRooms::Instance()->CartelRoom();
        return room && room->TellsThatLeft(annaID);
    }));
}

// What a moderator chooses has to hit the message and the player for whom he opened the menu, even
// if the row has changed since. The ban is then seen from the other side, by the player who got
// it.
TEST_F(ChatPlayTest, AModeratorDeletesAndBansWhomeverHeHasChosen)
{
    const PlayerIdentity anna = Enter(std::nullopt);
    const MetaID annaID = ProfileManager::Instance()->GetAnalID();
    Open(SocialPage::Global);
    Write("First");
    Write("Second");

    // This first visit serves to get an adminID, which the staff's list needs. The second one is
    // by the same player, who is on the list by then.
    Enter(std::nullopt);
    Files::ReplaceInCache(serverFolder.path / "Staff.txt", ProfileManager::Instance()->GetProfile().adminID + " 4730");
    Enter(PlayerIdentity{.profileID = ProfileManager::Instance()->GetUID(), .profileSecret = ProfileManager::Instance()->GetSecret()});
    Open(SocialPage::Global);
    ASSERT_TRUE(AwaitRow("First") && AwaitRow("Second"));
    Touch(FindRow("First")->buttonPanel->GetSceneObject());
    Choose("Staff");
    // The row shows something else by the time he chooses.
    FindRow("First")->Populate(Window().GetRoom(), FindRow("Second")->GetMessage());
    // The row now shows "Second", but the menu was opened for "First". An action that asked the
    // row for its message at this moment would delete the wrong one.
    Choose("Delete message");
    // The two rows are "Second" and the notice.
    EXPECT_TRUE(AwaitThat([] { return !FindRow("First") && Window().CountRows() == 2; })) << "With the notice.";
    ASSERT_TRUE(FindRow("Second"));
    Touch(FindRow("Second")->buttonPanel->GetSceneObject());
    Choose("Staff");
    Choose("Ban");
    Choose("Chat ban: 3 days");
    AnswerQuestion();
    Rest();
    // Lists of members have such a menu, too.
    const auto options =
        ListPlayerMenu({.player = annaID, .staffPlace = &Window().buttonSend->GetSceneObject().RequireComponent<UIElement>()});
    ASSERT_EQ(options.back().text, "Staff");
    const auto countOwn = [](UIElement* staffPlace) {
        const auto own =
            ListPlayerMenu({.player = ProfileManager::Instance()->GetAnalID(), .canBeHimself = true, .staffPlace = staffPlace});
        return own.size();
    };
    // A place for the staff's menu is what brings the further options. Without one, a single
    // option is left for himself.
    EXPECT_EQ(countOwn(Window().buttonSend->GetUI()), 4U) << "His profile, his details, a gift and the staff's menu.";
    EXPECT_EQ(countOwn(nullptr), 1U);
    // Calls the option without a touch. It opens the staff's menu, from which the next line
    // chooses.
    options.back().action();
    Choose("Rename player");
    ASSERT_TRUE(ModalDialogPrefabBase::FindOpen<ModalDialog_GenericEnterText>());

    Enter(anna);
    Open(SocialPage::Global);
    ASSERT_TRUE(AwaitRow("Second"));
    Window().buttonEnterMessage->Begin("Third");
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    // Three days are 72 hours. Some seconds have passed since the ban, so 71 full hours are left,
    // which is 2 days and 23 hours.
    EXPECT_NE(ModalDialog_GenericConfirmation::GetInstance()->payload.prompts.at(0).find("in 2d 23h"), std::string::npos)
        << ModalDialog_GenericConfirmation::GetInstance()->payload.prompts.at(0);
    EXPECT_FALSE(Window().buttonEnterMessage->IsTyping());
}

// Writes, deletes, scrolls and changes pages while requests fail at regular intervals, and
// restarts in the middle. At the end the chat must show the messages that weren't deleted, each
// once and in order, with nothing left open.
TEST_F(ChatPlayTest, ARestlessModeratorOfWhoseRequestsEachTenthFails)
{
    Enter(std::nullopt);
    Files::ReplaceInCache(serverFolder.path / "Staff.txt", ProfileManager::Instance()->GetProfile().adminID + " 4730");
    Enter(PlayerIdentity{.profileID = ProfileManager::Instance()->GetUID(), .profileSecret = ProfileManager::Instance()->GetSecret()});
    // One failure can follow another, so it goes on until no dialog is left, and then waits for
    // what the answers have set off.
    const auto readAll = [] {
        while (ModalDialog_GenericConfirmation::IsActive())
            AnswerQuestion();
        Rest();
    };
    // One in twenty is declined and one in twenty loses its reply, which together makes one in
    // ten.
    const auto fail = [this] {
        SetFaults(R"({"faults": [{"every": 20, "error": "GracefulFail:Not now"}, {"every": 20, "failure": "ReplyLost"}]})");
    };
    const auto open = [&](SocialPage page) {
        Open(page);
        readAll();
    };
    fail();
    std::vector<std::string> expected;
    for (int i = 0; i < 9; ++i) { // Who writes more often is declined.
        SCOPED_TRACE(i);
        open(SocialPage::Global);
        const std::string text = fmt::format("Number {}.", i);
        // A message counts as sent when its row is there. Looking before each attempt keeps one
        // that arrived in spite of an error from being written again.
        for (int attempt = 0; attempt < 5 && !FindRow(text); ++attempt) {
            if (AwaitThat([] { return Window().GetRoom() != nullptr; }))
                Write(text);
            readAll();
        }
        // Added even if all five attempts failed. The comparison at the end would tell.
        expected.push_back(text);
        // This happens at 2, 5 and 8. At 2 the list is 0, 1, 2 and loses 1. At 5 it is 0, 2, 3, 4,
        // 5 and loses 4. At 8 it loses 7, so 0, 2, 3, 5, 6, 8 are left. The list has at least
        // three entries here, so the last but one exists.
        if (i % 3 == 2) { // The last but one goes, while the menu about the last is open, too.
            const std::string gone = expected.at(expected.size() - 2);
            for (int attempt = 0; attempt < 5 && FindRow(gone); ++attempt) {
                Touch(FindRow(gone)->buttonPanel->GetSceneObject());
                Choose("Staff");
                Choose("Delete message");
                Rest();
                readAll();
            }
            expected.erase(expected.end() - 2);
        }
        Window().uiScrollViewer->SetScrollPosition({0, i % 2 ? 0.f : -50.f});
        Run(0.1f);
        if (i == 5) {
            // The restart comes while this is on its way. Whether it arrives is left open, and as
            // it doesn't begin with "Number", the comparison at the end passes over it.
            Window().buttonEnterMessage->Begin("Nobody reads this");
            Touch(Window().buttonSend->GetSceneObject());
            // The restart itself is to go without failures, so they are switched off for it and on
            // again afterwards.
            SetFaults("{}");
            MenuController::ForceRestart();
            // The old map is still there right after the call. Without waiting for its end, the
            // next line would be content with it at once.
            ASSERT_TRUE(AwaitThat([] { return MenuController::GetMode() != MenuModes::map; }));
            ASSERT_TRUE(AwaitMode(MenuModes::map));
            fail();
        }
        // Deliberately not awaited. After a twentieth of a second the next round asks for the
        // global page, so the change is interrupted halfway.
        MenuOverlay_SocialFoldout::ShowChatWindow(i % 2 ? SocialPage::Private : SocialPage::Cartel);
        Run(0.05f);
    }
    // From here on nothing may fail, as the result is looked at and not repeated.
    SetFaults("{}");
    open(SocialPage::Global);
    EXPECT_TRUE(AwaitRow(expected.back()));
    std::vector<std::string> shown;
    // Other rows, such as notices of deleted messages, aren't compared.
    for (std::size_t i = 0; i < Window().CountRows(); ++i)
        if (const std::string text = Window().GetRow(i).uiTextBlockMessage->GetText(); text.starts_with("Number"))
            shown.push_back(text);
    EXPECT_EQ(shown, expected) << "Each once, in its order.";
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    EXPECT_FALSE(ModalDialogPrefabBase::FindOpen<ModalDialog_PopupMenu>());
    // Counts the rows of all windows that are loaded, apart from templates. More than the open
    // window has would mean that some were left behind by the restart or the changes of page.
    const auto rows = World::FindAllLoaded<XUIChatMessage>();
    EXPECT_EQ(std::ranges::count_if(rows, [](const XUIChatMessage* each) { return !each->GetSceneObject().IsTemplate(); }),
              static_cast<std::ptrdiff_t>(Window().CountRows()));
}

TEST_F(ChatPlayTest, EachKindOfMessageHasItsMenu)
{
    Files::ReplaceInCache(serverFolder.path / "content/server/Chat.json", R"({"global": [
        {"player": "madeupAda", "time": "<time-3m>", "texts": ["Jun: \u001fWer <b>spielt?"]},
        {"player": "madeupElif", "time": "<time-2m>", "type": "SeekCartel", "texts": ["TX_CHATMESSAGE_SeekCartel", "90", "", "", "0"]},
        {"player": "madeupElif", "time": "<time-1m>", "texts": ["TX_CHATMESSAGE_Sample_Link", ""]},
        {"player": "madeupElif", "time": "<time-1m>", "texts": ["Bis gleich"]}],
        "translations": {"en": {"Wer <b>spielt?": "Who plays?", "The shop has new chests.": "Chests!"}}})");
    RestartServer(); // The made-up players come with it.
    Enter(std::nullopt);
    JoinOwls();
    Open(SocialPage::Global);
    ASSERT_TRUE(AwaitRow("spielt"));
    OpenMenu("spielt");
    Choose("Copy");
    EXPECT_EQ(Clipboard::GetText(), "Jun: Wer <b>spielt?");
    OpenMenu("spielt");
    Choose("Translate");
    ASSERT_TRUE(AwaitRow("Who plays?"));
    EXPECT_TRUE(FindRow("Jun")) << "Whom it answers stays.";
    Rest();

    constexpr std::string_view invite = "Invite to my cartel";
    EXPECT_NE(OpenMenu("new chests").find(invite), std::string::npos);
    Choose("Translate");
    EXPECT_TRUE(AwaitRow("Chests!"));
    Rest();
    OpenMenu("Bis gleich");
    Choose("Translate");
    AnswerQuestion(); // It says that there is no translation.
    EXPECT_TRUE(FindRow("Bis gleich"));
    // The same button is looked at before and after the touch, so the reference is kept this time.
    const XUIButtonHelper& button = *FindRow("looking for a cartel")->buttonPositive;
    Touch(button.GetSceneObject());
    AnswerQuestion();
    EXPECT_FALSE(button.IsEnabled()) << "Each is invited once,";
    EXPECT_EQ(OpenMenu("looking for a cartel").find(invite), std::string::npos) << "and there is no way round that.";
    // OpenMenu leaves the menu open, and nothing is chosen from it here.
    Press(KeyCode::Escape);
    Run(0.5f);

    Await(World::StartTask(TellCartel({"TX_CARTELMESSAGE_RaidBossDiscovered", "1"}, std::chrono::minutes(5))));
    Open(SocialPage::Cartel);
    ASSERT_TRUE(AwaitRow("found a level"));
    EXPECT_NE(OpenMenu("found a level"), "") << "A touch elsewhere leads to the boss.";

    ChatRoom& room = *Window().GetRoom();
    // Goes to the room directly, without the server. It is one second later than the last message
    // seen, so it counts as new, and its type has no row that could be scrolled into view.
    room.Take({.hash = "another",
               .messages = {{.internalID = MetaID("cards"),
                             .timeStamp = ServerTime(room.GetSeen().Time() + std::chrono::seconds(1)),
                             .msgType = MetaChatType::CartelRequestCards}}});
    EXPECT_EQ(room.CountUnseen(), 1);
    // One frame without any time passing is enough for the open window to mark it as seen.
    World::Frame(0);
    EXPECT_EQ(room.CountUnseen(), 0) << "It has no row, but he has seen all that there is.";
}

TEST_F(ChatPlayTest, WhoIsBlockedCannotRecruit)
{
    Enter(std::nullopt);
    // 2 makes the global room the one for recruiting. Both constants have to be set before the
    // page is opened.
    MetaConstsManager::metaConsts->chatGlobalRoomType = 2;
    MetaConstsManager::metaConsts->uiBlackSpotMask = bsMaskChatGlobal;
    Open(SocialPage::Global);
    const XUIButtonHelper& button = *Window().buttonRestrictedEnterMessage;
    ASSERT_TRUE(AwaitThat([&] { return Window().GetRoom() && button.IsEnabled(); }));
    // Changes the profile under the open window, without a request or a reply. The button has to
    // notice it by itself, so the test waits instead of opening the page again.
    const_cast<Profile&>(ProfileManager::Instance()->GetProfile()).specere = true;
    EXPECT_TRUE(AwaitThat([&] { return !button.IsEnabled(); }));
    EXPECT_EQ(button.GetUITextBlock()->GetText(), "You can't write here.");
}

TEST_F(ChatPlayTest, TheButtonTellsTheCartelOnce)
{
    Enter(std::nullopt);
    auto& button = Widget::Make<XUIBragButton>(*Assets::Load<SceneObject>("templates/widgets/BragButton.json"),
                                               World::FindSceneObject("Element: Region Bar")->GetTransform());
    auto& control = button.GetSceneObject().RequireComponent<XUIButtonHelper>();
    // Calls the handler itself, so two presses follow each other with no frame and no reply
    // between them.
    const auto press = [&] { control.XUIButtonOnClick(*control.GetUIButton()); };
    const auto show = [&] { button.Show("Test_LastBrag", {"TX_CARTELMESSAGE_Brag_Gacha", "weaponRifle"}); };
    show();
    EXPECT_FALSE(control.IsEnabled()) << "He is in no cartel.";
    JoinOwls();
    // Joining alone has to enable it, without another call of show.
    ASSERT_TRUE(control.IsEnabled());
    SetFaults(R"({"faults": [{"message": "CartelChatPut2", "times": 1, "error": "GracefulFail:no"}]})");
    // Two presses may send a single request. The fault hits just one, so a second request would
    // get through and the button would be disabled below.
    press();
    press();
    Rest();
    EXPECT_TRUE(control.IsEnabled()) << "He can try again.";
    press();
    press();
    Rest();
    EXPECT_FALSE(control.IsEnabled());
    // Shown again under the same key, it has to remember that the cartel was told.
    show();
    EXPECT_FALSE(control.IsEnabled()) << "Also the next time.";
    const auto& room = ChatRooms::Instance()->CartelRoom();
    // The room is held by reference, so the test also sees one that is filled later. Five calls
    // were made to press or show since he joined, and exactly one message may come of them.
    EXPECT_TRUE(AwaitThat([&] { return room && std::ranges::count(room->GetMessages(), true, &IsAboutRifle) == 1; }));
}
