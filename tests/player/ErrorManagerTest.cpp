/*
 * Checks what the player gets to see when the server fails, and whether the game then restarts,
 * tries again or ends. Most tests put an error into ServerDataManager, let ErrorManager react, and
 * read and answer the dialog with Answer. Others make the server refuse requests, so that the
 * automatic retries run first. Restart::forced, the constants and the dialogs are shared by all of
 * this, so a boot is begun anew between cases. As no texts are loaded, most dialogs show their
 * keys.
 */
#include "player/ErrorManager.h"

#include "core/Restart.h"
#include "engine/Log.h"
#include "engine/platform/MessageBox.h"
#include "player/MaintenanceSchedule.h"
#include "player/NetworkErrorIcon.h"
#include "player/ProfileManager.h"
#include "server/BundleVersion.h"
#include "server/RequestHandle.h"
#include "server/ServerClock.h"
#include "server/ServerDataManager.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaHotConsts.h"
#include "ui/text/TextManager.h"

namespace
{

constexpr std::int64_t now = 1'700'000'000;

// The server writes times in nanoseconds, hence the nine zeros behind the seconds. 51 hours from
// now give 1700183600 followed by them.
std::string TimeIn(std::chrono::minutes time)
{
    return fmt::format("{}000000000", now + std::chrono::seconds(time).count());
}

class ErrorManagerTest : public StandInTest
{
protected:
    ErrorManagerTest()
    {
        SetFaults(R"({"faults": [{"message": "TC2", "failure": "RequestLost"}]})"); // So that the clock stays as it is.
        ServerClock::SetServerTime(ServerTime::FromSeconds(now).Time());
        TextManager::Load(R"({"en": {}})"); // Each key shows itself.
        MetaConstsManager::isLoaded = true;
        ErrorManager::Create();
    }

    static MetaConsts& Consts() { return *MetaConstsManager::metaConsts; }

    static void BeginBoot()
    {
        // Gives the value a definite false. The tests read it with an asterisk, which needs a
        // value to be there.
        Restart::forced = false;
        ServerDataManager::Instance()->Initialise();
        World::Frame(0);
    }

    /// What the server says to a request that somebody has acknowledged.
    static void Fail(ServerErrorType type, std::string message)
    {
        // The error has to be set before the response is handled, as the request takes its failure
        // from there. AckResponse returns true for a request that went wrong.
        ServerDataManager::Instance()->SetServerError(type, std::move(message));
        RequestHandle request("A");
        request.ResponseHandler(true);
        EXPECT_TRUE(request.AckResponse());
    }

    /// Presses the button. Returns what the player could read.
    static std::string Answer(int button = 0)
    {
        // Everything is read before the button is pressed, as the box may be gone afterwards. The
        // parts are joined by bars: title, text, then each button. Without a box the result is
        // empty, which the tests use to show that nothing came up.
        const MessageBox* box = MessageBox::GetTop();
        if (!box)
            return "";
        std::string text = fmt::format("{}|{}", box->title, box->text);
        for (const std::string& caption : box->buttons)
            text += "|" + caption;
        MessageBox::Answer(button);
        // What follows an answer, such as a restart or another dialog, happens in later frames and
        // not within the call.
        World::Frame(0);
        World::Frame(0);
        return text;
    }

    const LogCapture log;
};

} // namespace

TEST_F(ErrorManagerTest, ErrorsOfTheServerEndInARestart)
{
    // <TIME> is replaced by the time that is left. The key ending in _NoTime is for messages from
    // which no time can be read.
    TextManager::Append(TextManager::Texts{{"SRVERR_TITLE_ProfileBlocked", "Blocked"},
                                           {"SRVERR_BODY_ProfileBlocked", "For a while."},
                                           {"SRVERR_BTN_ProfileBlocked", "OK"},
                                           {"SRVERR_TITLE_BeingAttacked", "Attack"},
                                           {"SRVERR_BODY_BeingAttacked", "Come back in <TIME>."},
                                           {"SRVERR_BODY_BeingAttacked_NoTime", "Come back later."},
                                           {"SRVERR_BTN_BeingAttacked", "OK"}});
    std::string blocked;
    ErrorManager::profileBlocked->Add(Bind([&](const std::string& id) { blocked += id; }));
    using namespace std::chrono_literals;
    // A block of 51 hours is shown as 2d 3h, while one of 400 days, like a message with nothing
    // but the ID, gets the built-in text without a time. An attack counts in hours only, so 51
    // hours and 7 minutes stay 51h 7m. A cancellation by the user shows nothing but restarts all
    // the same.
    const struct {
        ServerErrorType type;
        std::string message;
        std::string dialog;
    } cases[] = {
        {ServerErrorType::MalformedData, "",
         "Network Error|Unable to connect with the server.\nPlease check your connection and try again. [7]|Try Again"},
        {ServerErrorType::ProfileBlocked, "me:" + TimeIn(51h) + ":spam", "Blocked|For a while.\nID : me\n2d 3h |OK"},
        {ServerErrorType::ProfileBlocked, "me:" + TimeIn(400 * 24h), "Profile Blocked|This profile has been blocked.\nID : me|OK"},
        {ServerErrorType::ProfileBlocked, "me", "Profile Blocked|This profile has been blocked.\nID : me|OK"},
        {ServerErrorType::BeingAttacked, TimeIn(51h + 7min), "Attack|Come back in 51h 7m. [21]|OK"},
        {ServerErrorType::BeingAttacked, "BeingAttacked", "Attack|Come back later. [21]|OK"},
        {ServerErrorType::UserCancel, "", ""},
    };
    for (const auto& [type, message, dialog] : cases) {
        BeginBoot();
        Fail(type, message);
        if (!dialog.empty())
            Fail(ServerErrorType::AppStoreError, ""); // Nothing more is shown meanwhile.
        EXPECT_EQ(Answer(), dialog);
        EXPECT_TRUE(*Restart::forced) << message;
        // If the second error had only been put off, its dialog would be on top now.
        EXPECT_EQ(MessageBox::GetTop(), nullptr);
    }
    // Three of the cases block the profile "me", but the event has come just once.
    EXPECT_EQ(blocked, "me");

    BeginBoot();
    // A request that timed out and was acknowledged leads neither to a dialog nor to a restart.
    Fail(ServerErrorType::TimeOut, "");
    EXPECT_FALSE(*Restart::forced || MessageBox::GetTop()) << "Who waited for the request may have something to say.";
}

TEST_F(ErrorManagerTest, NoErrorIsForgotten)
{
    ProfileManager& player = *ProfileManager::Instance();
    for (const ServerErrorType type : {ServerErrorType::ServerRefused, ServerErrorType::TimeOut}) {
        BeginBoot();
        // Once the login has ended, ErrorManager looks at the server's error by itself. No request
        // is made here, so the frame below is what has to notice it. The refusal shows a dialog
        // first, the timeout restarts without one.
        player.logInStatus = ProfileManager::LogInStatus::Ended;
        ServerDataManager::Instance()->SetServerError(type, "");
        World::Frame(0);
        EXPECT_EQ(Answer().starts_with("Network Error"), type == ServerErrorType::ServerRefused);
        EXPECT_TRUE(*Restart::forced) << "Nobody has acknowledged a request, but no other can be sent.";
    }
    BeginBoot();
    Fail(ServerErrorType::ServerMaintenance, "");
    // The error was already handled when the request was acknowledged, and this frame must not
    // find it a second time.
    World::Frame(0);
    Answer();
    EXPECT_EQ(MessageBox::GetTop(), nullptr) << "Once is enough.";
}

TEST_F(ErrorManagerTest, ARestartClosesTheDialogs)
{
    // With this handler registered, a request that keeps failing ends in a question to the player
    // instead of an error.
    ErrorManager::Instance()->RegisterServerRetryHandler();
    SetFaults(R"({"faults": [{"message": "TC2", "status": "503 Busy"}]})");
    SendRequest("Connect");
    AwaitThat([] { return MessageBox::GetTop() != nullptr; });
    EXPECT_TRUE(ErrorManager::Instance()->ErrorDialogOpen());
    // The restart closes the box in the next frame. The manager's own record of an open dialog has
    // to go with it.
    ErrorManager::Instance()->ScheduleRestart({.errorData = "inactive"});
    World::Frame(0);
    EXPECT_FALSE(MessageBox::GetTop() || ErrorManager::Instance()->ErrorDialogOpen());
}

TEST_F(ErrorManagerTest, SomeErrorsEndTheGame)
{
    Fail(ServerErrorType::ForcedUpdate, "file:///etc/passwd");
    EXPECT_EQ(Answer(), "SRVERR_TITLE_ForcedUpdate|SRVERR_BODY_ForcedUpdate|SRVERR_BTN_ForcedUpdate");
    // Answering brings the same dialog up again, and the game is not ended either.
    EXPECT_EQ(Answer(), "SRVERR_TITLE_ForcedUpdate|SRVERR_BODY_ForcedUpdate|SRVERR_BTN_ForcedUpdate") << "There is no way past it.";
    EXPECT_EQ(World::GetExitCode(), std::nullopt);
    // The second failure of the same kind is not announced again.
    int blocked = 0;
    ErrorManager::deviceBlocked->Add(Bind([&] { ++blocked; }));
    Fail(ServerErrorType::DeviceUnsupported, "");
    Fail(ServerErrorType::DeviceUnsupported, "");
    EXPECT_EQ(blocked, 1);
    EXPECT_EQ(Answer(), "SRVERR_TITLE_DeviceUnsupported|SRVERR_BODY_DeviceUnsupported|SRVERR_BTN_DeviceUnsupported");
    // Here the button does end the game, with code 0.
    EXPECT_EQ(World::GetExitCode(), 0);
}

TEST_F(ErrorManagerTest, RequestsAreSentAgainBeforeThePlayerIsAsked)
{
    // The first attempt and two retries make three failures before the player is asked.
    Consts().errMaxAutoRetries = 2;
    Consts().errAutoRetryPeriod = 2;
    Consts().errIconShowDelay = 0.1f;
    // The changed constants take effect only with this call, which is why it is repeated below
    // when the period changes.
    ErrorManager::Instance()->OnTweakLoaded();
    ErrorManager::Instance()->RegisterServerRetryHandler();
    const auto answerAfterFailures = [&](int button) {
        // The log also holds the failures of earlier rounds, so only the lines added from here on
        // are counted.
        const std::size_t before = log.lines.size();
        AwaitThat([] { return MessageBox::GetTop() != nullptr; }, 0.25f);
        const auto isFailure = [](const auto& line) { return line.second.starts_with("[SR] /Connect"); };
        EXPECT_GE(std::count_if(log.lines.begin() + std::ptrdiff_t(before), log.lines.end(), isFailure), 3);
        EXPECT_TRUE(NetworkErrorIcon::Instance()->Showing());
        return Answer(button);
    };
    SetFaults(R"({"faults": [{"message": "Connect", "status": "503 Busy"}]})");
    ServerDataManager::Instance()->Initialise();
    // Just "Connect" is refused. The connection itself is set up first, so that the failures
    // counted below are those of the request.
    AwaitThat([] { return ServerDataManager::Instance()->GetConnectivity() == MetaConnectivity::OK; });
    const auto request = SendRequest("Connect");
    // As long as errShowRetryRestart is off, there is one button. It gives up: the request ends as
    // cancelled by the user and the game restarts.
    const std::string dialog = "SRVERR_TITLE_Retry_NetworkError|SRVERR_BODY_Retry_NetworkError|SRVERR_BTNB_Retry_NetworkError";
    EXPECT_EQ(answerAfterFailures(0), dialog) << "The server may forbid to try again.";
    EXPECT_EQ(request->ErrorType(), ServerErrorType::UserCancel);
    EXPECT_TRUE(*Restart::forced) << "although nobody has acknowledged the request";

    // Now there is a second button, number 1, which sends the request again.
    Consts().errShowRetryRestart = true;
    Restart::forced = false;
    ServerDataManager::Instance()->Initialise();
    const auto second = SendRequest("Connect");
    EXPECT_EQ(answerAfterFailures(1), dialog + "|SRVERR_BTNA_Retry_NetworkError");
    // The server recovers only after the player has chosen to try again, so the success below
    // belongs to the same request.
    SetFaults("{}");
    Await(*second, 0.25f);
    // False means that there was no error to acknowledge.
    EXPECT_FALSE(second->AckResponse());
    EXPECT_FALSE(*Restart::forced);
    World::Frame(0);
    EXPECT_FALSE(NetworkErrorIcon::Instance()->Showing());

    // Five failures are more than the two retries allowed, but within one long period they use up
    // a single one, and the request gets through before the player has to be asked.
    Consts().errAutoRetryPeriod = 1'000'000;
    ErrorManager::Instance()->OnTweakLoaded();
    SetFaults(R"({"faults": [{"message": "Connect", "status": "503 Busy", "times": 5}]})");
    const auto third = SendRequest("Connect");
    // Waits for whichever comes first, so that an unwanted dialog is noticed instead of blocking
    // the test.
    AwaitThat([&] { return !third->KeepWaiting() || MessageBox::GetTop(); }, 0.25f);
    EXPECT_FALSE(MessageBox::GetTop()) << "Failures in one period count as one.";
}

TEST_F(ErrorManagerTest, MaintenancesAreAnnounced)
{
    using namespace std::chrono_literals;
    MetaHotConsts& hot = *MetaHotConstsManager::metaConsts;
    EXPECT_EQ(MaintenanceSchedule::SpanUntilServerDown(), std::nullopt);
    EXPECT_FALSE(MaintenanceSchedule::InServerMaintenanceNotifyPeriod());
    hot.scheduleDownDate = "2023-11-14"; // The time is 22:13:20 on that day.
    // 22:43:20, exactly 30 minutes after the fixed time.
    hot.scheduleDownTime = 22 * 3600 + 43 * 60 + 20;
    Consts().scheduleDownWarning = 30;
    Consts().scheduleDownLockout = 10;
    // In the raw string the line break is still a backslash and an n. The text manager turns it
    // into a real one, as the expected warning shows.
    TextManager::Append(
        TextManager::Texts{{"SRVERR_BODY_ServerMaintenance_Warning", R"(In\n<TIME>)"}, {"TX_TIME_RemainingShort_Mins", "<MINS>m"}});
    EXPECT_EQ(MaintenanceSchedule::SpanUntilServerDown(), 30min);
    // The limit belongs to the period: 30 minutes before the start with a warning time of 30 is
    // already inside.
    EXPECT_TRUE(MaintenanceSchedule::InServerMaintenanceWarningPeriod());
    EXPECT_FALSE(MaintenanceSchedule::InServerMaintenanceLockoutPeriod());

    // Starts the dialog and answers it at once. The task must also end when there is nothing to
    // show, which is then seen as an empty text.
    const auto show = [](bool always) {
        const TaskHandle task = World::StartTask(MaintenanceSchedule::ShowServerPreMaintenanceDialog(always));
        std::string text = Answer();
        EXPECT_FALSE(task.IsRunning());
        return text;
    };
    const std::string warning = "SRVERR_TITLE_ServerMaintenance_Warning|In\n30m|SRVERR_BTN_ServerMaintenance_Warning";
    // The warning is shown once, and after that only to callers who insist on it with true.
    EXPECT_EQ(show(false), warning);
    EXPECT_EQ(show(false), "");
    EXPECT_EQ(show(true), warning);
    // This leaves 10 minutes, exactly the lockout limit. Unlike the warning, the lockout is shown
    // each time.
    hot.scheduleDownTime -= 20 * 60;
    EXPECT_TRUE(show(false).starts_with("SRVERR_TITLE_ServerMaintenance_Lockout"));
    EXPECT_TRUE(show(false).starts_with("SRVERR_TITLE_ServerMaintenance_Lockout"));
    // The start now lies one minute in the past, and not even true brings up a dialog.
    hot.scheduleDownTime -= 11 * 60;
    EXPECT_EQ(show(true), "") << "It has begun.";
}

TEST_F(ErrorManagerTest, DialogsNameThePlayer)
{
    // The profile's data is a JSON text inside the message, just as the server sends it.
    ProfileManager::Instance()->HandleMessages(
        JsonValue::Members{{"CID", static_cast<int>(MetaMessageResponseID::ResponseProfile)}, {"D", R"({"AdminID": "Ann1"})"}});
    World::StartTask(ErrorManager::Instance()->OnProfileReady(0));
    Fail(ServerErrorType::DeviceUnsupported, "");
    // The dialog's own text comes first and something more follows the version, so only the part
    // between them is compared.
    EXPECT_NE(Answer().find(fmt::format("\n\nID: Ann1\nV: {}-", bundleVersion)), std::string::npos);
}
