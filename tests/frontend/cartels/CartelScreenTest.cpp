/*
 * Plays through the cartel screen as a player would: searching, joining, leaving, founding,
 * changing ranks and being thrown out, also with a server that fails. The fixture's helpers press
 * real buttons and answer dialogs, and Rest lets requests and movements end before the next step.
 * Some tests send a request past the screen, so that the server changes something the screen has
 * to notice by itself. Others start the program again as another player, by swapping the stored
 * identity between BeginAnew and Open.
 */
#include "devtools/DebugRequests.h"
#include "engine/Assets.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "flow/menus/MenuController.h"
#include "frontend/cartels/CartelDataManager.h"
#include "frontend/cartels/CartelHelpers.h"
#include "frontend/cartels/MemberColumn.h"
#include "frontend/cartels/MenuMode_Cartel.h"
#include "frontend/cartels/edit/XUICartelEdit.h"
#include "frontend/cartels/edit/XUIEmblemPicker.h"
#include "frontend/cartels/search/XUICartelPanel_Cartel.h"
#include "frontend/cartels/search/XUICartelSearch.h"
#include "frontend/cartels/view/MemberMenu.h"
#include "frontend/cartels/view/XUICartelMembers.h"
#include "frontend/cartels/view/XUICartelPanel_Member.h"
#include "frontend/cartels/view/XUICartelView.h"
#include "frontend/cartels/view/XUIProfileView_Cartel.h"
#include "frontend/profiles/ModalDialog_ProfileView.h"
#include "frontend/social/foldout/MenuOverlay_SocialFoldout.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "server/RequestHandle.h"
#include "server/ServerDataManager.h"
#include "tests/support/ProgramTest.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/SocialServices.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/XUITextEntry.h"

namespace
{

using PageID = MenuMode_Cartel::PageID;

/// As if an event could be played only so often.
const MemberColumn plays(
    "TX_CARTEL_Legend_Plays", [] { return true; }, [](const CartelData&, const MetaCartelMember&) -> std::int64_t { return 7; },
    {.replacesTrophies = true});

class CartelScreenTest : public ProgramTest
{
protected:
    static void Open()
    {
        // Goes by way of the map, as the cartel mode is opened from there. With an empty id and no
        // cartel of his own, the player lands on the search.
        Start();
        ASSERT_TRUE(AwaitMode(MenuModes::map));
        Show("");
        ASSERT_TRUE(AwaitMode(MenuModes::cartel));
        Rest();
    }

    // Can be used only while the cartel mode exists, since the pointer is followed unchecked.
    static MenuMode_Cartel& Screen() { return *MenuController::RawLogicMode<MenuMode_Cartel>(); }
    template<class T>
    static T& Find()
    {
        // The social foldout holds cartel widgets of its own, and templates are loaded too. Both
        // are passed over, so that presses reach the screen itself.
        for (T* each : World::FindAllLoaded<T>())
            if (!each->GetSceneObject().IsTemplate() &&
                !each->GetSceneObject().template GetComponentInParent<MenuOverlay_SocialFoldout>(true))
                return *each;
        throw std::runtime_error("The screen isn't there.");
    }
    static void Show(const std::string& cartel) { MenuMode_Cartel::ShowForCartel(MetaID(cartel)); }
    static void Rest()
    {
        // Waits for the requests and then 0.3 s more for what the replies set going.
        AwaitThat([] { return !UIHelper::IsWaitingForServer() && ServerDataManager::Instance()->RequestsInQueue() == 0; });
        Run(0.3f);
    }
    static void Press(const XUIButtonHelper& button) { Touch(button.GetSceneObject()); }
    /// The title of the question, which gets that answer.
    static std::string Answer(bool isPositive = true)
    {
        // The order matters: the dialog must be there, the waiting sign gone and the opening over
        // before a touch can reach the button. If no dialog comes, the title is empty and the
        // caller's comparison fails.
        AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); });
        AwaitThat([] { return !UIHelper::IsWaitingForServer(); }); // That sign takes all touches.
        Run(0.5f);
        auto* dialog = ModalDialog_GenericConfirmation::GetInstance();
        const std::string title = dialog ? dialog->payload.title : "";
        if (dialog)
            Press(isPositive ? *dialog->buttonPositiveAction : *dialog->buttonNegativeAction);
        // Waits until the dialog has closed, so that the next call can't take it for a new one.
        AwaitThat([] { return !ModalDialog_GenericConfirmation::IsActive(); });
        Rest();
        return title;
    }
    static std::string GetStrip() { return SocialServices::playerCartel().name; }
    static void Found(const std::string& name)
    {
        MenuMode_Cartel::ShowForCreate();
        Run(0.3f);
        auto& page = Find<XUICartelEdit>();
        page.buttonName->Show({.text = name});
        page.buttonMotto->Show({.text = "We rise early."});
        page.buttonAction->Press();
        // The strip shows the name only once the server has founded the cartel, so this waits for
        // the whole way there and back.
        AwaitThat([&] { return GetStrip() == name; });
        Rest();
    }
};

} // namespace

TEST_F(CartelScreenTest, APlayerAmongMadeUpOnes)
{
    Open();
    EXPECT_EQ(Screen().GetPage(), PageID::Search);
    const auto& view = Find<XUICartelView>();
    Show("cartelMillers");
    Rest();
    EXPECT_FALSE(view.buttonAction->IsEnabled()) << "It has no room.";

    Show("cartelLastTrain");
    Rest();
    // The same button joins, asks for admission or leaves, depending on the cartel and the player.
    // This cartel takes players by invitation only, so it asks first.
    Press(*view.buttonAction);
    EXPECT_EQ(Answer(), "TX_CARTEL_JoinInviteOnly_Title");
    EXPECT_FALSE(view.buttonAction->IsEnabled()) << "He waits for the answer.";
    Press(*view.buttonSearch);
    Rest();
    // He has left the page when he is admitted, so the strip has to learn of it without the view.
    Press(*Find<XUICartelSearch>().buttonDoSearch);
    EXPECT_TRUE(AwaitThat([] { return GetStrip() == "Last Train"; }));
    Rest();
    EXPECT_EQ(Find<XUICartelSearch>().buttonCreate->GetVisibility(), UIElement::VisibilityType::Collapsed);

    Show("cartelLastTrain");
    Rest();
    Press(*view.buttonAction);
    // Declining must leave him in the cartel; the next press then goes through with it.
    EXPECT_EQ(Answer(false), "TX_CARTEL_LeavePrompt_Title");
    EXPECT_TRUE(CartelHelpers::GetIsPlayerCartelValid());
    Press(*view.buttonAction);
    Answer();
    EXPECT_TRUE(AwaitThat([] { return GetStrip().empty(); }));
    Rest();
    EXPECT_EQ(Screen().GetPage(), PageID::Search);

    // He looks at his cartel while somebody throws him out.
    Show("cartelOwls");
    Rest();
    Press(*view.buttonAction);
    EXPECT_TRUE(AwaitThat([] { return !GetStrip().empty(); }));
    Rest();
    EXPECT_TRUE(AwaitThat([&] { return view.membersUI->IsComplete(); }));
    // Kept to compare the object: when the aged cache is renewed, another one takes its place,
    // even if its contents are equal.
    const CartelPtr before = CartelDataManager::Instance()->GetCachedPlayerCartel();
    CartelDataManager::Instance()->AgePlayerCache(); // The chat tells that somebody has come.
    EXPECT_TRUE(AwaitThat([&] { return CartelDataManager::Instance()->GetCachedPlayerCartel() != before; }));
    Rest();
    EXPECT_TRUE(AwaitThat([&] { return view.membersUI->IsComplete(); }));
    const auto countMembers = [&] { return view.membersUI->uiStackPanel->GetChildren().size(); };
    // Counted only after the list is complete, since rows are added over time.
    const std::size_t memberCount = countMembers();
    // Sent past the screen, so to the screen it looks as if the server had put him out.
    // Acknowledged only after the loss has been noticed, so that the notice can't come from this
    // reply.
    const auto leave = SendRequest("LeaveCartel");
    EXPECT_TRUE(AwaitThat([] { return !CartelHelpers::GetIsPlayerCartelValid(); }));
    leave->Acknowledge();
    EXPECT_EQ(Answer(), "SRVERR_TITLE_KickedFromCartel");
    // His row goes, and the others stay, as the page still shows that cartel.
    EXPECT_TRUE(AwaitThat([&] { return countMembers() == memberCount - 1; })) << memberCount;
    MenuOverlay_SocialFoldout::HideChatWindow(); // It has opened as he joined.
    Rest();

    Show("cartelOwls");
    Rest();
    Press(*view.buttonSearch);
    Rest();
    Press(*Find<XUICartelSearch>().buttonCreate);
    const XUICartelEdit& page = Find<XUICartelEdit>();
    // A wide space and a no-break space: blanks, though not the ordinary one. Such a name has to
    // count as empty.
    page.buttonName->Show({.text = "\u3000\u00A0"});
    page.buttonMotto->Show({.text = "We have no name."});
    page.buttonAction->Press();
    EXPECT_EQ(Answer(), "TX_CARTEL_BlankName_Title");
    page.buttonName->Show({.text = "Bakers"});
    // Opening the page that is already open must not clear what he has typed.
    MenuMode_Cartel::ShowForCreate();
    EXPECT_EQ(page.buttonName->GetText(), "Bakers") << "It's shown already.";
    Found("Bakers");
    EXPECT_EQ(Screen().GetPage(), PageID::View);
    // Founding costs all the cash a new player has.
    EXPECT_EQ(ProfileManager::Instance()->Cash(), 0);
    // Whoever has a cartel can't found another and is led to the search instead.
    MenuMode_Cartel::ShowForCreate();
    EXPECT_EQ(Screen().GetPage(), PageID::Search) << "One is enough.";

    // Somebody throws him out.
    ProfileManager::Instance()->HandleMessages(
        JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseProfile)}, {"D", R"({"CartelUID": "0"})"}});
    // The message gives 0 as his cartel, which means none. The server itself still has him among
    // the Bakers, which the restart below relies on.
    EXPECT_EQ(Answer(), "SRVERR_TITLE_KickedFromCartel");
    EXPECT_EQ(GetStrip(), "");

    BeginAnew();
    // The first request for the cartel's data fails, once. The name can only appear if it's asked
    // for again.
    SetFaults(R"({"faults": [{"message": "CartelDataQ", "error": "GracefulFail:Not now", "times": 1}]})");
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_TRUE(AwaitThat([] { return GetStrip() == "Bakers"; })) << "The server knows better, and is asked again.";
}

TEST_F(CartelScreenTest, AFounderAndAMember)
{
    Open();
    Found("Bakers");
    // Read before the player changes, as the helper then answers for the other one.
    const MetaID own = CartelHelpers::GetPlayerCartelID();

    // Anna.
    const PlayerIdentity identity{.profileID = ProfileManager::Instance()->GetUID(),
                                  .profileSecret = ProfileManager::Instance()->GetSecret()};
    // Without the stored id, the next start makes a new player. It's deleted between the two runs,
    // and the founder's identity was copied before.
    BeginAnew();
    PlayerIdentity::DeleteUIDFile();
    Open();
    const MetaID anna = ProfileManager::Instance()->GetAnalID();
    Show(own.Text());
    Rest();
    // The fault applies once: the first press is refused, and the second one must work, so the
    // button has to be usable again after the refusal.
    SetFaults(R"({"faults": [{"message": "JoinCartel", "error": "GracefulFail:CartelFull", "times": 1}]})");
    Press(*Find<XUICartelView>().buttonAction);
    EXPECT_EQ(Answer(), "TX_CARTEL_Error_CartelFull_Title");
    Press(*Find<XUICartelView>().buttonAction);
    EXPECT_TRUE(AwaitThat([] { return GetStrip() == "Bakers"; }));
    Rest();

    BeginAnew();
    // Must come before Open, since the start reads who the player is.
    identity.SaveUID();
    Open();
    Show(own.Text());
    Rest();
    const auto& members = Find<XUICartelMembers>();
    // Looks the cartel up anew at each call, because a change of rank puts another object into the
    // cache. Anna has to be a member, or there is nothing to follow.
    const auto getOptions = [&] {
        const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
        return ListRankOptions(*cartel, *cartel->FindMember(anna));
    };
    ASSERT_EQ(getOptions().size(), 3) << "elder, leader, out";
    const auto getTrophies = [] { return CartelDataManager::Instance()->GetCachedPlayerCartel()->GetPlayer()->trophies; };
    const std::int64_t trophies = getTrophies();
    // Leaves the page, so that coming back after the reward has to bring the new trophies.
    Show("");
    ASSERT_TRUE(Await(*DebugRequestAddReward({"commodityTrophy:30"})));
    Show(own.Text());
    Rest();
    EXPECT_EQ(getTrophies(), trophies + 30) << "He sees what he has won since.";
    // The first option raises her rank and asks nothing, unlike the last one, which throws her out
    // and asks first.
    getOptions()[0].action();
    Rest();
    EXPECT_EQ(CartelDataManager::Instance()->GetCachedPlayerCartel()->FindMember(anna)->rank, MetaCartelRank::Elder);
    EXPECT_EQ(members.uiStackPanel->GetChildren().size(), 2);
    getOptions().back().action();
    EXPECT_EQ(Answer(), "TX_CARTEL_Kick_Title");
    // The founder's row is left.
    EXPECT_EQ(members.uiStackPanel->GetChildren().size(), 1);
}

TEST_F(CartelScreenTest, HastyPlayersLeaveNothingBehind)
{
    Open();
    const auto& view = Find<XUICartelView>();
    const auto& members = Find<XUICartelMembers>();
    // Counts the transforms outside templates. A widget that is made and never destroyed raises
    // this number.
    const auto count = [] {
        return std::ranges::count_if(World::FindAllLoaded<Transform>(),
                                     [](const Transform* each) { return !each->GetSceneObject().IsTemplate(); });
    };
    // Shows each page twice and leaves it after 0.04 s, so that replies come when another page is
    // open. It ends on a full cartel of 50, which makes the counts after two tours comparable.
    const auto tour = [&] {
        for (const char* cartel : {"cartelMillers", "cartelOwls", "cartelMillers", "cartelSummit", ""}) {
            Show(cartel);
            Show(cartel);
            Run(0.04f);
        }
        MenuMode_Cartel::ShowForCreate();
        Run(0.1f);
        Show("cartelMillers");
        AwaitThat([&] { return members.uiStackPanel->GetChildren().size() == 50; });
        Rest();
    };
    // The first tour comes before counting, so that what is made once and kept isn't taken for a
    // leak.
    tour();
    const auto before = count();
    EXPECT_NE(view.uiTextBlockName->GetText().find("Millers"), std::string::npos);

    // Sorting makes no row anew.
    const auto getRows = [&] { return members.uiStackPanel->GetChildren(); };
    // A copy, as the panel's own list is reordered by the presses below.
    const std::vector<Ref<UIElement>> rows(getRows().begin(), getRows().end());
    for (const XUIButtonHelper* heading : {&*members.buttonLegendName, &*members.buttonMenu, &*members.buttonLegendTrophies}) {
        Press(*heading);
        Run(0.1f);
        // The same row objects in whatever order: sorting may move them but not replace them.
        EXPECT_TRUE(std::ranges::is_permutation(getRows(), rows));
    }
    EXPECT_FALSE(std::ranges::equal(getRows(), rows)) << "They stand in another order.";
    EXPECT_EQ(count(), before);

    // The server declines some, and others are lost.
    CartelDataManager::Instance()->DropAllCaches();
    // The cases differ: an error is answered, a lost request never reaches the server, and a lost
    // reply was carried out without the player hearing of it. The caches were dropped before, or
    // these requests might not be sent.
    SetFaults(R"({"faults": [{"message": "CartelMembers", "error": "GracefulFail:NoSuchCartel", "times": 2},
                             {"message": "CartelDataQ", "failure": "RequestLost", "times": 1},
                             {"message": "RandomCartels", "failure": "ReplyLost", "times": 1}]})");
    for (const char* cartel : {"cartelOwls", "cartelSummit", "", "cartelFuji"}) {
        Show(cartel);
        Rest();
        // The waiting sign takes all touches, so if it stayed after a failure the game would be
        // stuck.
        EXPECT_FALSE(UIHelper::IsWaitingForServer()) << cartel;
    }
    tour();
    // Leaves the mode and enters it again; the count must be the same as before, so neither the
    // faults nor the leaving may keep widgets.
    MenuController::TransitionToPreviousMode();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    EXPECT_FALSE(UIHelper::IsWaitingForServer());
    Show("");
    ASSERT_TRUE(AwaitMode(MenuModes::cartel));
    tour();
    EXPECT_EQ(count(), before);
}

TEST_F(CartelScreenTest, WhoThinksAboutLeavingIsThrownOut)
{
    Open();
    Show("cartelOwls");
    Rest();
    const auto& view = Find<XUICartelView>();
    Press(*view.buttonAction);
    EXPECT_TRUE(AwaitThat([] { return !GetStrip().empty(); }));
    Rest();
    MenuOverlay_SocialFoldout::HideChatWindow(); // It has opened as he joined.
    Rest();
    // Pressed twice in haste. Just one question may be open, which the last check of this test
    // shows.
    Press(*view.buttonAction);
    Press(*view.buttonAction);
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    const auto leave = SendRequest("LeaveCartel");
    EXPECT_TRUE(AwaitThat([] { return !CartelHelpers::GetIsPlayerCartelValid(); }));
    leave->Acknowledge();
    // The question about leaving has to give way to the notice, as there is nothing left to leave.
    EXPECT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::GetInstance()->payload.title != "TX_CARTEL_LeavePrompt_Title"; }));
    EXPECT_EQ(Answer(), "SRVERR_TITLE_KickedFromCartel") << "The question is needless.";
    EXPECT_EQ(GetStrip(), "");
    EXPECT_FALSE(ModalDialog_GenericConfirmation::IsActive());
}

TEST_F(CartelScreenTest, TwoPlayersOfWhoseRequestsEachTenthFails)
{
    const auto fail = [this] {
        // One in twenty is refused and one in twenty loses its reply, which makes a tenth
        // together. With a lost reply the server has done what was asked, so trying again must not
        // do it twice.
        SetFaults(R"({"faults": [{"every": 20, "error": "GracefulFail:Not now"}, {"every": 20, "failure": "ReplyLost"}]})");
    };
    // He tries again until it has worked, and reads what he is told.
    const auto insist = [](const auto& action, const auto& isDone) {
        // Looks first and acts then, so an action that worked without a reply isn't repeated once
        // the screen knows of it. After ten tries it gives up, and the check fails.
        for (int i = 0; i < 10 && !isDone(); ++i) {
            action();
            Rest();
            // Failures open dialogs, sometimes several in a row, and each would cover the buttons
            // for the next try.
            while (ModalDialog_GenericConfirmation::IsActive())
                Answer();
        }
        EXPECT_TRUE(isDone());
        EXPECT_FALSE(UIHelper::IsWaitingForServer());
    };
    // Gives back a condition for insist to ask again and again; the name is copied into it.
    const auto isAt = [](const char* name) { return [name] { return GetStrip() == name; }; };
    Open();
    fail();
    insist(
        [] {
            MenuMode_Cartel::ShowForCreate(true);
            Run(0.3f);
            auto& page = Find<XUICartelEdit>();
            page.buttonName->Show({.text = "Bakers"});
            page.buttonMotto->Show({.text = "We rise early."});
            page.buttonAction->Press();
        },
        isAt("Bakers"));
    EXPECT_EQ(ProfileManager::Instance()->Cash(), 0) << "She has paid once.";
    const MetaID own = CartelHelpers::GetPlayerCartelID();
    const PlayerIdentity founder{.profileID = ProfileManager::Instance()->GetUID(),
                                 .profileSecret = ProfileManager::Instance()->GetSecret()};
    // Starts the program as the given player, or as a new one for null. The faults are off until
    // the screen is open, because Open doesn't try again.
    const auto enter = [&](const PlayerIdentity* player) {
        SetFaults("{}");
        BeginAnew();
        PlayerIdentity::DeleteUIDFile();
        if (player)
            player->SaveUID();
        Open();
        fail();
    };
    const auto open = [&] {
        MenuMode_Cartel::ShowForCartel(own, true);
        Rest();
    };

    enter(nullptr);
    const PlayerIdentity anna{.profileID = ProfileManager::Instance()->GetUID(), .profileSecret = ProfileManager::Instance()->GetSecret()};
    const MetaID annaID = ProfileManager::Instance()->GetAnalID();
    insist(
        [&] {
            open();
            Press(*Find<XUICartelView>().buttonAction);
        },
        isAt("Bakers"));

    enter(&founder);
    // Null if she is no member and also if no cartel is cached, which faults can bring about. The
    // pointer belongs to the cached cartel and is to be used at once.
    const auto getAnna = [&]() -> const MetaCartelMember* {
        const CartelPtr cartel = CartelDataManager::Instance()->GetCachedPlayerCartel();
        return cartel ? cartel->FindMember(annaID) : nullptr;
    };
    const auto choose = [&](std::size_t option) {
        // The option is copied, as the action runs after choose has returned. Where Anna isn't
        // found it does nothing, and insist opens the page again.
        return [&, option] {
            open();
            if (getAnna())
                ListRankOptions(*CartelDataManager::Instance()->GetCachedPlayerCartel(), *getAnna()).at(option).action();
        };
    };
    // As an elder she gets one more option than as a plain member, so throwing her out is now the
    // fourth, index 3.
    insist(choose(0), [&] { return getAnna() && getAnna()->rank == MetaCartelRank::Elder; });
    // The cartel has to be there as well, or an empty cache would pass for her being gone.
    insist(choose(3), [&] { return CartelDataManager::Instance()->GetCachedPlayerCartel() && !getAnna(); });

    enter(&anna);
    // She learns it from the server at her start, having been away when it happened.
    EXPECT_EQ(GetStrip(), "");
    EXPECT_FALSE(CartelHelpers::GetIsPlayerCartelValid());
}

TEST_F(CartelScreenTest, WhoJoinsFromAProfileComesToTheChat)
{
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // The task is only started: the test goes on while the dialog is open, and waits until it can
    // be found.
    World::StartTask(ModalDialog_ProfileView::ShowCartel(MetaID("cartelOwls")));
    ASSERT_TRUE(AwaitThat([] { return World::FindObject<ModalDialog_ProfileView>() != nullptr; }));
    Rest();
    Run(0.5f);
    Press(*World::FindObject<ModalDialog_ProfileView>()->cartelUI->uiView->buttonAction);
    // Joining closes the way back to the profile: the player ends up on the cartel screen with its
    // chat open.
    EXPECT_TRUE(AwaitThat([] { return MenuOverlay_SocialFoldout::GetPage() == SocialPage::Cartel; }));
    EXPECT_EQ(MenuController::GetMode(), MenuModes::cartel);
}

TEST_F(CartelScreenTest, TheListStandsStillWhileALessonPointsAtIt)
{
    Open();
    // Finds the page anew at each call and reads whether its list can be scrolled.
    const auto scrolls = [] {
        return Find<XUICartelSearch>().uiScrollViewer->GetVerticalScrollBarVisibility() !=
               UIScrollViewer::ScrollBarVisibilityType::Disabled;
    };
    TutorialManager::enableTutorial = true;
    TutorialManager& lessons = *TutorialManager::Instance();
    // A single lesson, which points at the list. While it runs, scrolling would move the thing it
    // points at.
    lessons.SetData(FromJson<std::vector<TutorialData>>(R"([{"onBoardingSet": [1], "friendlyID": "joinClan", "profileID": "new"}])"));
    lessons.StartTutorial("joinClan");
    Run(0.1f);
    EXPECT_FALSE(scrolls());
    // Ending the lesson has to bring scrolling back, after a few frames and without opening the
    // page again.
    lessons.ConsumeAndClear("joinClan");
    Run(0.1f);
    EXPECT_TRUE(scrolls());
}

TEST_F(CartelScreenTest, AProfileShowsACartelWithItsPlays)
{
    Open();
    int closed = 0;
    // Put beside the search page, under the same parent, so that it's laid out as part of a real
    // screen.
    auto& profile = Widget::Make<XUIProfileView_Cartel>(*Assets::Load<SceneObject>("templates/cartels/ProfileView.json"),
                                                        *Find<XUICartelSearch>().GetTransform().GetParent());
    profile.Show({MetaID("cartelSummit"), true}, Bind([&] { ++closed; }));
    const XUICartelMembers& members = *profile.uiView->membersUI;
    ASSERT_TRUE(AwaitThat([&] { return members.uiStackPanel->GetChildren().size() == 8; }));
    // The column plays, defined at the top, takes the place of the trophies: its heading stands
    // here and its fixed 7 in the rows.
    EXPECT_EQ(members.buttonLegendTrophies->GetUITextBlock()->GetText(), "Plays");
    const auto* row = members.uiStackPanel->GetSceneObject().GetComponentInChildren<XUICartelPanel_Member>(true);
    EXPECT_EQ(row->uiTextBlockTrophies->GetText(), "7");
    EXPECT_EQ(profile.uiView->buttonSearch->GetVisibility(), UIElement::VisibilityType::Collapsed);
    // Calls the button's handler directly. Closing only tells the owner, who has to hide the view
    // himself.
    profile.buttonClose->XUIButtonOnClick(*profile.buttonClose->GetUIButton());
    EXPECT_EQ(closed, 1);
    profile.Hide();
    // Hiding removes the rows at once, with no frame in between.
    EXPECT_TRUE(members.uiStackPanel->GetChildren().empty());
}
