/*
 * Runs whole logins against a test server and checks which profile the player ends up with. Boot
 * is the core: it resets the player, starts ServerBoot, answers the dialogs in turn and tells
 * whether the boot went well. Refuse makes the server reject one message beforehand, and
 * TestAccount plays the platform's account. The device's files, the server's players and the
 * account outlive a boot within a test, so each boot continues from what the one before has left.
 */
#include "data/DataFileManager.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "player/LoginHandler.h"
#include "player/PlatformAccount.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerDataFileProvider.h"
#include "server/ServerDataManager.h"
#include "tests/support/AwaitThat.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"
#include "ui/shell/ProfileLinkedStatusHelper.h"
#include "ui/text/TextManager.h"

using Permutation = ProfileManager::ProfilePermutationEnum;

namespace
{

/// The player is signed in as soon as somebody asks for it.
class TestAccount : public MonoSingletonAuto<TestAccount>, public IPlatformAccount
{
    REFLECTED_OBJECT(TestAccount)

public:
    bool IsSupported() const override { return true; }
    std::string GetUserID() const override { return id; }
    bool IsSigningIn() const override { return false; }
    bool AppShouldAutoSignIn() const override { return true; }
    bool IsFirstTimeSignIn() const override { return id.empty(); }
    bool CanSilentSignIn() const override { return true; }
    // It takes a frame to sign in, so the login has to wait for the result. The two ways leave
    // different IDs, by which a test can tell which of them was used.
    Task<> TrySilentSignIn() override
    {
        co_await NextFrame{};
        id = "silent";
    }
    Task<> SignIn() override
    {
        co_await NextFrame{};
        id = "asked";
    }
    void SignOut() override { id.clear(); }

    std::string id;
};

class LoginTest : public StandInTest
{
protected:
    LoginTest()
    {
        MetaConstsManager::isLoaded = true;
        TextManager::Load(R"({"en": {}})"); // Each key shows itself.
        DataFileManager::Instance()->RegisterProviderFactory(Bind(&ServerDataFileProvider::Create));
    }

    static ProfileManager& Player() { return *ProfileManager::Instance(); }

    /// Whether it went well. Each answer is the number of a button, for the dialogs in their order.
    bool Boot(std::deque<int> answers = {})
    {
        dialogs.clear();
        Player().BootReset();
        const auto boot = World::StartTask(ServerBoot::BootServer({}));
        // A dialog is answered only while answers are left. One too many stays open and keeps the
        // boot from ending, and one too few leaves an answer over, which fails the check below.
        AwaitThat([&] {
            if (MessageBox::GetTop() && !answers.empty()) {
                dialogs += MessageBox::GetTop()->title + " ";
                MessageBox::Answer(answers.front());
                answers.pop_front();
            }
            return !boot.IsRunning();
        });
        EXPECT_TRUE(answers.empty());
        // The task's value tells of a failure: the boot went well only if it has finished and that
        // value is false.
        return boot.GetResult() && !*boot.GetResult();
    }

    /// In place of the first reply.
    void Refuse(std::string_view message, std::string_view error) const
    {
        // The doubled braces stand for single ones in the JSON. The fault applies once, so a
        // second attempt within the same boot gets through.
        SetFaults(fmt::format(R"({{"faults": [{{"message": "{}", "error": "{}", "times": 1}}]}})", message, error));
    }

    std::string dialogs; ///< titles, each with a space behind it
    const LogCapture log;
};

} // namespace

DESCRIBE(TestAccount, MonoSingletonAuto<TestAccount>, IPlatformAccount){};

TEST_F(LoginTest, APlayerIsFoundAgain)
{
    std::string groups;
    Player().bootFileGroups = {"Boot1", "Boot2"};
    // The handler is called for each group in the order of the list.
    ServerBoot::requestFiles = Bind([&](std::string_view group, IDataFileProvider&) { groups += group; });
    ASSERT_TRUE(Boot()) << ServerDataManager::Instance()->GetErrorString();
    EXPECT_EQ(groups, "Boot1Boot2");
    EXPECT_TRUE(ProfileManager::ProfileValid());
    EXPECT_TRUE(Player().ProfileCreatedDuringLogin());
    // A new profile was made because the device knew none. After the restart below, the result is
    // empty.
    EXPECT_EQ(Player().ProfileDeviceLinkedResultDuringLogin(), "fresh app install");
    EXPECT_EQ(Player().profilePermutation, Permutation::NoAuthAccountProfNotLinked);
    EXPECT_EQ(Player().InstallCountry(), "GB");
    const MetaID id = Player().GetUID();
    const MetaID session = Player().GetSessionID();

    // Profile and device record must survive this: the player's ID stays the same, while the
    // session is a new one.
    RestartServer();
    ASSERT_TRUE(Boot());
    EXPECT_EQ(Player().GetUID(), id);
    EXPECT_NE(Player().GetSessionID(), session);
    EXPECT_FALSE(Player().ProfileCreatedDuringLogin());
    EXPECT_EQ(Player().ProfileDeviceLinkedResultDuringLogin(), "");
}

// In the dialog for ProfileError5, button 0 accepts the other profile, which then has to be
// confirmed in "5Again". Refusing in either of the two leads to "5Advise", and the player keeps
// his profile without a link to the account.
TEST_F(LoginTest, ThePlayerDecidesWhereProfilesContradictEachOther)
{
    const struct {
        const char* error;
        std::deque<int> answers;
        const char* dialogs;
        bool isOther;
        Permutation permutation;
    } cases[] = {
        {"ProfileError4", {0}, "4", true, Permutation::NoAuthAccountProfNotLinked},
        {"ProfileError5", {0, 0}, "5 5Again", true, Permutation::NoAuthAccountProfNotLinked},
        {"ProfileError5", {1, 0}, "5 5Advise", false, Permutation::AuthAccountLinkedProfNotLinked},
        {"ProfileError5", {0, 1, 0}, "5 5Again 5Advise", false, Permutation::AuthAccountLinkedProfNotLinked},
        {"ProfileError7", {0}, "7", true, Permutation::NoAuthAccountProfNotLinked},
    };
    ASSERT_TRUE(Boot());
    for (const auto& [error, answers, expected, isOther, permutation] : cases) {
        // Read anew in each round, since the round before may have switched to another profile.
        const MetaID id = Player().GetUID();
        Refuse("LogIn2", error);
        EXPECT_TRUE(Boot(answers)) << error;
        std::string titles;
        // Looks for whole titles, with the ending _GPG and the space behind it, so that "5" isn't
        // found in "5Again". The names come out in the order of this list, whatever the order of
        // the dialogs.
        for (const char* name : {"4", "5", "5Again", "5Advise", "7"})
            if (dialogs.find(fmt::format("TX_SRVERR_TITLE_LoginProfileError{}_GPG ", name)) != std::string::npos)
                titles += (titles.empty() ? "" : " ") + std::string(name);
        EXPECT_EQ(titles, expected);
        EXPECT_EQ(Player().ProfileChangedDuringLogin(), isOther) << error;
        EXPECT_EQ(Player().GetUID() != id, isOther) << error;
        EXPECT_EQ(Player().profilePermutation, permutation) << error;
    }
    // With this flag set, the other profile is taken without a question. The flag serves for one
    // login and is cleared by it.
    Player().ProfileError5Notified = true;
    Refuse("LogIn2", "ProfileError5");
    EXPECT_TRUE(Boot()) << "He isn't asked again.";
    EXPECT_TRUE(Player().ProfileChangedDuringLogin());
    EXPECT_FALSE(Player().ProfileError5Notified);
}

TEST_F(LoginTest, ALostProfileIsReplacedOnlyWithThePlayersWord)
{
    ASSERT_TRUE(Boot());
    const MetaID first = Player().GetUID();
    Refuse("LogIn2", "ForceNewProfile");
    // The new profile is made only after the dialog has been answered.
    EXPECT_TRUE(Boot({0}));
    EXPECT_EQ(dialogs, "TX_SRVERR_TITLE_ForceNewProfile ");
    const MetaID second = Player().GetUID();
    EXPECT_NE(second, first);

    const auto record = folder.path / "Tav_ExternalProduction1_UID.json";
    const std::string good = Files::Read(record).value();
    Files::Replace(record, "damaged");
    // The copy is damaged too, since a good one could still give the profile back.
    Files::Replace(folder.path / "Tav_ExternalProduction1_UID.json.bak", "damaged");
    // Button 0 reads the record again, meets the same damage and asks once more. Button 1 then
    // gives the profile up for a new one.
    EXPECT_TRUE(Boot({0, 1})) << "Trying again doesn't help.";
    EXPECT_EQ(dialogs, "TX_SRVERR_TITLE_UnreadableProfile TX_SRVERR_TITLE_UnreadableProfile ");
    EXPECT_NE(Player().GetUID(), second);
}

TEST_F(LoginTest, AFullDiskCostsNoProfile)
{
    const auto keys = folder.path / "KeyChain";
    // An ordinary file under this name makes it impossible to save the new profile's ID, just as a
    // full disk would.
    Files::Replace(keys, "in the way");
    Player().BootReset();
    const auto boot = World::StartTask(ServerBoot::BootServer({}));
    const auto waitForDialog = [&] { return AwaitThat([] { return MessageBox::GetTop() != nullptr; }) ? MessageBox::GetTop()->title : ""; };
    EXPECT_EQ(waitForDialog(), "TX_SRVERR_TITLE_UnsavedProfile");
    // The server has already created the player, and only the saving has failed. The ID is kept to
    // show that it isn't lost.
    const MetaID id = Player().GetUID();
    // Button 0 tries to save again. That must not create a second player on the server, which the
    // count below checks.
    MessageBox::Answer(0);
    World::Frame(0);
    EXPECT_EQ(waitForDialog(), "TX_SRVERR_TITLE_UnsavedProfile") << "There still is no room.";
    EXPECT_EQ(server->GetPlayers().GetAll().size(), 1);
    // Ends the boot in the middle, as if the player had closed the game with the dialog still
    // open.
    boot.Stop();
    World::Frame(0);

    std::filesystem::remove(keys);
    // The profile comes back although it was never reported as saved: the ID is the same, it is
    // now on the device, and the server still has one player.
    EXPECT_TRUE(Boot()) << "as after a restart meanwhile";
    EXPECT_EQ(PlayerIdentity::LoadUID().value().profileID, id);
    EXPECT_EQ(server->GetPlayers().GetAll().size(), 1);
}

TEST_F(LoginTest, OtherErrorsEndTheBoot)
{
    std::string acknowledged;
    // Collects the requests whose errors were acknowledged. The string compared below shows that
    // each failure is acknowledged once and by one place only.
    RequestHandle::acknowledged->Add(Bind([&](RequestHandle& handle) {
        if (handle.ResponseState() == ResponseStatus::error)
            acknowledged += handle.RequestID() + " ";
    }));
    // A player is created only if the device knows none, so CreateProfile2 has to be refused
    // before the round for Profile, in which the login gets past that step.
    for (const char* message : {"Connect", "DFHR", "CreateProfile2", "Profile"}) {
        Refuse(message, "Server maintenance:1577836800000000000");
        EXPECT_FALSE(Boot()) << message;
        EXPECT_EQ(Player().logInStatus, ProfileManager::LogInStatus::Failed);
        EXPECT_EQ(ServerDataManager::Instance()->GetErrorType(), ServerErrorType::ServerMaintenance) << message;
    }
    // Creating a profile belongs to the login request, so its failure appears as LogIn.
    EXPECT_EQ(acknowledged, "Connect DFHR LogIn Profile ");
    // Without the tuning the boot fails even though the server refuses nothing.
    MetaConstsManager::isLoaded = false;
    EXPECT_FALSE(Boot());
    EXPECT_EQ(ServerDataManager::Instance()->GetErrorType(), ServerErrorType::DataUpdate);
}

TEST_F(LoginTest, AnAccountSecuresTheProfile)
{
    TestAccount& account = *TestAccount::Instance();
    // Allows a sign-in without asking, which happens only when the device has no profile that
    // could be lost. The new profile is linked to the account at once.
    MetaConstsManager::metaConsts->silentRecoverEnabled = true;
    ASSERT_TRUE(Boot());
    EXPECT_EQ(account.id, "silent");
    EXPECT_EQ(Player().profilePermutation, Permutation::AuthAccountJustLinkedToThisProf);
    EXPECT_TRUE(Player().ProfilePlatformLinkedDuringLogin());

    account.id.clear();
    ASSERT_TRUE(Boot());
    EXPECT_EQ(account.id, "") << "The device holds a profile: there is nothing to recover.";
    // With this handler the player is signed in openly at each login, even though the device holds
    // a profile.
    LoginHandler::current = std::make_shared<LoginHandlerVantorSocial>("G", LoginHandlerVantorSocial::SocialLoginMethod::Always);
    const MetaID id = Player().GetUID();
    ASSERT_TRUE(Boot({0})) << "That is another account, which has no profile yet.";
    EXPECT_EQ(account.id, "asked");
    EXPECT_NE(Player().GetUID(), id);
    Player().ProfileCreatedDuringLogin();
    // The account that was linked at the first boot. Logging in with it leads back to the first
    // profile, after one dialog.
    account.id = "silent";
    ASSERT_TRUE(Boot({0})) << "And this one has the first.";
    EXPECT_EQ(Player().GetUID(), id);
    EXPECT_EQ(Player().profilePermutation, Permutation::AuthAccountLinkedToThisProf);

    account.id.clear();
    // The plain handler asks for no account, so the ID stays empty.
    LoginHandler::current = std::make_shared<LoginHandler>();
    ASSERT_TRUE(Boot());
    EXPECT_EQ(account.id, "");
    EXPECT_EQ(LoginHandler::Get().AuthProvider2(), "A2");
}

// The texts depend on the permutation and on whether somebody is signed in now. A linked profile
// stays secured without a sign-in, and only the message changes. When the account belongs to
// another profile, the advice is to use another account, but once signed out the player is treated
// like anybody without a link.
TEST_F(LoginTest, ThePlayerLearnsWhetherHisProfileIsSecured)
{
    TestAccount& account = *TestAccount::Instance();
    const struct {
        Permutation permutation;
        bool isSignedIn;
        const char* status;
        const char* message;
        const char* advice;
    } cases[] = {
        {Permutation::Unknown0, false, "Unknown", "Unknown", "SignIn"},
        {Permutation::NoAuthAccountProfNotLinked, false, "Unsecured", "NotLinked", "SignIn"},
        {Permutation::AuthAccountLinkedToThisProf, true, "Secured", "LinkedToAuthAcct", "SignIn"},
        {Permutation::AuthAccountLinkedToThisProf, false, "Secured", "LinkedButNoAuthAcct", "SignIn"},
        {Permutation::AuthAccountLinkedProfLinkedToOther, true, "Secured", "LinkedToOtherAuthAcct", "SignIn"},
        {Permutation::AuthAccountLinkedProfNotLinked, true, "Unsecured", "CannotLinkToAuthAcct", "SignInOtherAccount"},
        {Permutation::AuthAccountLinkedProfNotLinked, false, "Unsecured", "NotLinked", "SignIn"},
    };
    for (const auto& [permutation, isSignedIn, status, message, advice] : cases) {
        // Both conditions are set directly, so no boot is needed to make the texts.
        account.id = isSignedIn ? "me" : "";
        Player().profilePermutation = permutation;
        // Only the end is compared, as the body begins with other lines.
        EXPECT_TRUE(ProfileLinkedStatusHelper::GenerateProfileStatusDialogText().body.ends_with(
            fmt::format(" : TX_PROFILESTATUS_{}\n\nTX_PROFILESTATUS_{}_GPG", status, message)));
        EXPECT_TRUE(ProfileLinkedStatusHelper::GenerateProfileNotLinkedDialogText().body.ends_with(fmt::format("Advice_{}_GPG", advice)));
    }
}

TEST_F(LoginTest, TwoCornersCanBeTouched)
{
    const auto touch = [](int finger, Vector2 place) {
        // Places are given as parts of the screen's size. No touch is ended, so the fingers add up
        // from call to call.
        Input::Send(Touch{.fingerId = finger, .position = {place.x * Screen::width, place.y * Screen::height}, .phase = TouchPhase::Began});
        World::Frame(0);
        return LoginHandler::TestKeychainTouchCombination();
    };
    // One corner isn't enough, nor are two at the same height. Only the third finger, at the other
    // height, completes the combination.
    EXPECT_FALSE(touch(1, {0.9f, 0.9f}));
    EXPECT_FALSE(touch(2, {0.1f, 0.9f}));
    EXPECT_TRUE(touch(3, {0.1f, 0.1f}));
}
