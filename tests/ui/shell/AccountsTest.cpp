/*
 * Checks how the game reacts when a player signs in, signs out or changes the account of the
 * platform's game services. MadeUpServices takes the place of these services: a test changes its
 * fields as if the player had done something, and the program notices while frames run.
 * AccountsTest starts the whole program, and its tests wait for questions, answer them by touching
 * buttons and then compare the id of the profile. The last test needs no menus and drives
 * ZubVantorSocialHelper alone, frame by frame.
 */
#include "core/MenuModes.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "flow/menus/MenuController.h"
#include "platform/GameServices.h"
#include "platform/ZubVantorSocialHelper.h"
#include "player/ProfileManager.h"
#include "tests/support/ProgramTest.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/shell/ProfileLinkedStatusHelper.h"
#include "ui/shell/ZubVantorSocialUserMonitor.h"
#include "ui/shell/dialogs/ModalDialog_GenericConfirmation.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

// Services that obey the test. Sign-in ends at once unless isStuck is set, and reports are written
// to one string in the order they come.
class MadeUpServices final : public IGameServices
{
public:
    bool IsSupported() const override { return true; }
    std::string GetUserID() const override { return id; }
    Task<bool> SignIn(bool isSilent) override
    {
        // Counted before the wait, so an attempt that gets stuck counts as well.
        ++asked;
        // Looked at again in each frame, so a test can let a waiting sign-in go on by clearing
        // isStuck.
        while (isStuck)
            co_await NextFrame{};
        // A silent attempt changes nothing and succeeds only if somebody is signed in already. The
        // other kind acts as if the player had picked the wanted account.
        if (!isSilent)
            id = wanted;
        co_return !id.empty();
    }
    void SignOut() override { id.clear(); }
    void ShowLeaderboards(const std::string& board) override { reported += "show " + board + ", "; }
    Task<bool> ReportScore(std::string board, std::int64_t score) override
    {
        reported += fmt::format("{} {}, ", board, score);
        co_return true;
    }
    void ShowAchievements() override {}
    // One achievement, "done", which the player has already reached.
    Task<std::vector<Achievement>> LoadAchievements() override { co_return std::vector<Achievement>{{"done", true}}; }
    Task<bool> ReportProgress(std::string achievement, double percent) override
    {
        reported += fmt::format("{} {}%, ", achievement, percent);
        co_return true;
    }
    Task<bool> Increment(std::string, std::int32_t) override { co_return true; }

    // id is the account that is signed in, and empty if there is none; wanted is who comes in when
    // the player is asked.
    std::string id, wanted = "ann", reported;
    bool isStuck = false;
    int asked = 0;
};

class AccountsTest : public ProgramTest
{
protected:
    AccountsTest()
    {
        // Preferences outlast a test, so they are cleared before and after. Otherwise a sign-in
        // from one test would change how the next begins.
        Preferences::DeleteAll();
        IGameServices::service = services;
    }
    ~AccountsTest() override { Preferences::DeleteAll(); }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }
    /// Presses a button of each question, and returns their titles.
    static std::string Answer(const std::vector<bool>& answers)
    {
        std::string titles;
        for (const bool answer : answers) {
            // If an expected question doesn't come, the titles so far are returned, and the
            // comparison in the test shows which one is missing.
            if (!AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }))
                return titles;
            Run(0.5f);
            auto* dialog = ModalDialog_GenericConfirmation::GetInstance();
            // Leaves just the end of the title, which tells the questions apart:
            // "TX_SRVERR_TITLE_LoginProfileError4_GPG" becomes "4_GPG ".
            titles += dialog->payload.title.substr(std::string_view("TX_SRVERR_TITLE_LoginProfileError").size()) + " ";
            Touch((answer ? dialog->buttonPositiveAction : dialog->buttonNegativeAction)->GetSceneObject());
            // Waits for this dialog to be gone, not for there to be none, because the next
            // question may follow at once. The old pointer is only compared, not used.
            AwaitThat([=] { return ModalDialog_GenericConfirmation::GetInstance() != dialog; });
        }
        return titles;
    }
    /// Until the menus are there again.
    static bool AwaitBoot()
    {
        // The old profile has to go first. Without that wait the menu that is still there would
        // end the second one at once.
        return AwaitThat([] { return !ProfileManager::ProfileValid(); }) && AwaitMenu();
    }

    const std::shared_ptr<MadeUpServices> services = std::make_shared<MadeUpServices>();
    const LogCapture log;
};

TEST_F(AccountsTest, AnotherAccountBringsItsProfile)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    const MetaID anns = Player().GetUID();
    // The profile has no account yet, so it becomes hers without a question.
    services->id = "ann";
    ASSERT_TRUE(AwaitThat([] { return Player().DoesProfilePermutationInferSocialAccount(); })) << "The profile belongs to her.";

    services->id = "bob"; // Who has none yet.
    // The new account has no profile. Agreeing to the question starts the program again with a
    // fresh one.
    EXPECT_EQ(Answer({true}), "4_GPG ");
    ASSERT_TRUE(AwaitBoot());
    const MetaID bobs = Player().GetUID();
    EXPECT_NE(bobs, anns);

    services->id = "ann";
    // This account has a profile from before, so another question comes, and agreeing brings that
    // profile back.
    EXPECT_EQ(Answer({true}), "7_GPG ");
    ASSERT_TRUE(AwaitBoot());
    EXPECT_EQ(Player().GetUID(), anns);
}

TEST_F(AccountsTest, TheStatusOfHisProfileLetsHimSignInAndOut)
{
    const auto choose = [](std::string_view caption) {
        World::StartTask(ProfileLinkedStatusHelper::ShowLinkedStatusDialog());
        ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
        Run(0.5f);
        const auto& dialog = *ModalDialog_GenericConfirmation::GetInstance();
        // The caption shows which state the dialog found: it offers to sign in or to sign out,
        // both on the same button.
        EXPECT_EQ(dialog.payload.positivePrompt, caption);
        Touch(dialog.buttonPositiveAction->GetSceneObject());
        ASSERT_TRUE(AwaitThat([] { return !ModalDialog_GenericConfirmation::IsActive(); }));
    };
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // Set before the button is pressed, so that the sign-in stays open long enough to see that the
    // player is shown the waiting.
    services->isStuck = true;
    choose("Sign in");
    Run(1);
    EXPECT_TRUE(UIHelper::IsWaitingForServer());
    services->isStuck = false;
    // Waits for both: the profile is secured and the waiting display is gone.
    ASSERT_TRUE(AwaitThat([] { return Player().IsProfileSecured() && !UIHelper::IsWaitingForServer(); }));
    EXPECT_EQ(services->id, "ann");
    choose("Sign out");
    EXPECT_TRUE(AwaitThat([&] { return services->id.empty(); }));
}

TEST_F(AccountsTest, RemindersAreRare)
{
    // Has to be done before the program starts, so that it runs without game services from the
    // beginning.
    IGameServices::service = nullptr;
    Start();
    ASSERT_TRUE(AwaitMode(MenuModes::map));
    // The clock is shared with other tests. It is kept here and set back at the end; the checks
    // that can stop the test come before it is moved.
    const std::int64_t start = Time::unixStart;
    MetaConstsManager::metaConsts->savePopupIntervalHours = 24;
    MetaConstsManager::metaConsts->savePopupsEnabled = false;
    EXPECT_FALSE(ProfileLinkedStatusHelper::CanShowProfileNotLinkedDialog()) << "The server wants none.";
    MetaConstsManager::metaConsts->savePopupsEnabled = true;
    // No reminder has been shown yet, so there is no interval to wait for.
    EXPECT_TRUE(ProfileLinkedStatusHelper::CanShowProfileNotLinkedDialog());

    // Showing the reminder is what starts the interval of 24 hours.
    World::StartTask(ProfileLinkedStatusHelper::ShowProfileNotLinkedDialog());
    ASSERT_TRUE(AwaitThat([] { return ModalDialog_GenericConfirmation::IsActive(); }));
    EXPECT_EQ(ModalDialog_GenericConfirmation::GetInstance()->payload.layout, ModalDialog_GenericConfirmation::Layout::OneButtonPositive)
        << "There are no game services.";
    // The clock counts milliseconds, 3'600'000 to the hour. After 23 hours it is too early for the
    // next reminder, after 25 it is time.
    Time::unixStart = start + 23 * 3'600'000;
    EXPECT_FALSE(ProfileLinkedStatusHelper::CanShowProfileNotLinkedDialog());
    Time::unixStart = start + 25 * 3'600'000;
    EXPECT_TRUE(ProfileLinkedStatusHelper::CanShowProfileNotLinkedDialog());
    // The interval is over, but a profile that is linked to an account needs no reminder.
    Player().profilePermutation = ProfileManager::ProfilePermutationEnum::AuthAccountLinkedToThisProf;
    EXPECT_FALSE(ProfileLinkedStatusHelper::CanShowProfileNotLinkedDialog());
    Time::unixStart = start;
}

TEST_F(AccountsTest, AnUnsecuredProfileIsGivenUpOnlyWithThePlayersWord)
{
    Start();
    ASSERT_TRUE(AwaitMenu());
    const MetaID anns = Player().GetUID();
    services->id = "ann";
    // Ties the first profile to the account, so that it can be found again through it later.
    ASSERT_TRUE(AwaitThat([] { return Player().DoesProfilePermutationInferSocialAccount(); }));

    // Signed out first, so that the new start doesn't find the account and gets a profile of its
    // own.
    services->id.clear();
    std::filesystem::remove_all(folder.path); // As on another device.
    std::filesystem::create_directories(folder.path);
    Preferences::DeleteAll();
    BeginAnew();
    // The services are set again after BeginAnew and before Start, so that the new run works with
    // the same account.
    IGameServices::service = services;
    Start();
    ASSERT_TRUE(AwaitMenu());
    const MetaID fresh = Player().GetUID();
    EXPECT_NE(fresh, anns);
    services->id = "ann";
    // The player agrees, then refuses when asked again, and is given advice, which he confirms.
    // One refusal is enough to keep the fresh profile.
    EXPECT_EQ(Answer({true, false, true}), "5_GPG 5Again_GPG 5Advise_GPG ");
    // Leaves time for a change of profile that would be wrong here; without it the check might
    // come too early.
    Run(1);
    EXPECT_EQ(Player().GetUID(), fresh);
    // The account has to be gone for a moment. Its return then counts as a new sign-in, and the
    // questions start from the beginning.
    services->id.clear();
    Run(0.5f);
    services->id = "ann";
    // Two agreements in a row give up the fresh profile, and the one that belongs to the account
    // comes back.
    EXPECT_EQ(Answer({true, true}), "5_GPG 5Again_GPG ");
    ASSERT_TRUE(AwaitBoot());
    EXPECT_EQ(Player().GetUID(), anns);
}

TEST(ZubVantorSocialHelperTest, SignsInOnce)
{
    World::Reset();
    Preferences::DeleteAll();
    const auto services = std::make_shared<MadeUpServices>();
    ZubVantorSocialHelper& account = *ZubVantorSocialHelper::Instance();
    // Nobody has set any services since the reset.
    EXPECT_FALSE(account.IsSupported());
    IGameServices::service = services;
    // Runs frames of half a second each, so 30 seconds are 60 frames.
    const auto run = [](float seconds) {
        for (float time = 0; time < seconds; time += 0.5f)
            World::Frame(0.5f);
    };

    services->isStuck = true;
    const auto first = World::StartTask(account.SignIn());
    // The second call joins the first instead of asking the services again, which is why asked is
    // 1 below although both tasks run.
    const auto second = World::StartTask(account.SignIn());
    run(30);
    EXPECT_TRUE(first.IsRunning() && second.IsRunning());
    // Both still wait after 30 seconds and have given up after 40, so the limit lies between the
    // two.
    run(10);
    EXPECT_FALSE(first.IsRunning() || second.IsRunning()) << "It takes too long.";
    EXPECT_EQ(services->asked, 1);
    // A sign-in that failed must not be tried by itself at the next start.
    EXPECT_FALSE(account.AppShouldAutoSignIn());

    services->asked = 0;
    const auto silent = World::StartTask(account.TrySilentSignIn());
    run(1);
    // Comes while the silent attempt is still stuck. It can't join that one, which isn't allowed
    // to ask the player, so the services are called a second time.
    World::StartTask(account.SignIn());
    run(1);
    EXPECT_EQ(services->asked, 2) << "The silent one may not ask him.";
    run(40);
    EXPECT_FALSE(silent.IsRunning());

    services->isStuck = false;
    World::StartTask(account.SignIn());
    run(2);
    EXPECT_EQ(account.GetUserID(), "ann");
    EXPECT_TRUE(account.AppShouldAutoSignIn());

    // An entry gives the game's name first and that of the services behind the sign. One without
    // the sign must do no harm.
    MetaConstsManager::metaConsts->socialLeaderboards = {"kills=board1=old", "damaged"};
    MetaConstsManager::metaConsts->socialAchievements = {"first=done"};
    // "first" stands for "done", which the services list as complete.
    EXPECT_TRUE(account.IsAchievementComplete("first"));
    World::StartTask(account.ReportScore(7, "kills"));
    World::StartTask(account.ReportScore(8, "other"));
    World::StartTask(account.ReportAchievementProgress("first", 50));
    World::StartTask(account.ReportAchievementProgress("second", 7, 4));
    run(1);
    // "kills" is reported under its other name, and "other", which has no entry, under its own.
    // "first" is missing since it is complete already. For "second", 7 of 4 would be 175 percent,
    // but no more than 100 is reported.
    EXPECT_EQ(services->reported, "board1 7, other 8, second 100%, ");
    account.SignOut();
    // Who signs out himself isn't signed in again by the program.
    EXPECT_FALSE(account.AppShouldAutoSignIn());
    // No fixture clears the preferences for this test, so it does so itself at both ends.
    Preferences::DeleteAll();
}

} // namespace
