#include "analytics/AnalyticsDataManager.h"
#include "engine/Files.h"
#include "engine/web/WebRequest.h"
#include "platform/NotificationConsent.h"
#include "platform/SettingsManager.h"
#include "player/AccountRequests.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "server/ServerClock.h"
#include "tests/support/AnalyticsRecorder.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"
#include "tuning/MetaExperiments.h"
#include "ui/shell/SocialServices.h"

namespace
{

class SessionTest : public StandInTest
{
protected:
    SessionTest() { Begin(); }

    /// The player opens the program.
    void Begin()
    {
        // The recorder has to stand before Boot, which already sends events. Each beginning
        // installs one that starts empty, so after KillAndBegin Told leaves out what was told
        // before.
        recorder = AnalyticsRecorder::Install();
        MetaConstsManager::isLoaded = true;
        MetaConsts& consts = *MetaConstsManager::metaConsts;
        consts.analyticsSaveOnBg = consts.analyticsSaveOnQuit = true;
        Boot();
    }
    static void Boot()
    {
        // Each task is awaited before the next step: the profile is reset before the server boots,
        // and the hub hears of the profile after that. Calling Boot again without a reset ends the
        // running session in the regular way.
        AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
        Await(World::StartTask(hub.OnBootStart(0)));
        ProfileManager::Instance()->BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
        Await(World::StartTask(hub.OnProfileReady(0)));
        hub.LogFirstLaunch(false);
    }
    /// The program ends without a word, and begins anew.
    void KillAndBegin()
    {
        // The server must be set up again between the reset and Begin, because Boot awaits the
        // server's answers.
        World::Reset();
        UseServer();
        Begin();
    }

    /// In such long frames a busy server's answer would come minutes late.
    static void Play(float seconds)
    {
        // Play(25) makes frames of 10, 10 and 5 seconds, and waits after each until no request is
        // open.
        for (float played = 0; played < seconds; played += 10) {
            World::Frame(std::min(10.f, seconds - played));
            AwaitThat([] { return !WebRequest::IsAnyOpen(); });
        }
    }
    static UserProperties& User() { return AnalyticsDataManager::Instance()->Session().user; }

    /// Of all sessions that were told, in whole seconds, with "loaded" behind those that the program's end had cut off.
    std::string Told() const
    {
        std::string told;
        for (const auto& [name, event] : recorder->events) {
            if (name == "session_account")
                told += fmt::format("{}{} ", event.TryGet("duration")->As<int>(), event.TryGet("loaded")->As<bool>() ? " loaded" : "");
        }
        return told;
    }

    std::shared_ptr<AnalyticsRecorder> recorder;
};

} // namespace

TEST_F(SessionTest, TheNextBootTellsHowLongThePlayerPlayed)
{
    Play(100);
    EXPECT_EQ(Told(), "");
    AnalyticsDataManager::SetLastMission("rifle:a:b:1");
    Boot();
    // A session is told when the next one begins, hence nothing before this second Boot. The
    // process lived on, so "loaded" is missing.
    EXPECT_EQ(Told(), "100 ");
    AnalyticsDataManager::Instance()->Session().UpdateGlobalProps();
    EXPECT_EQ(User().lastMission, "") << "It may be another player.";
    EXPECT_EQ(User().sessionCounter, 2);
    // Time in the program adds up over the sessions, while the time of the session starts again at
    // 0.
    EXPECT_NEAR(User().inAppTime, 100, 1);
    EXPECT_NEAR(User().sessionTime, 0, 1);
    ASSERT_FALSE(recorder->userIds.empty());
    EXPECT_EQ(recorder->userIds.front(), ProfileManager::Instance()->InviteID());
}

TEST_F(SessionTest, WhatTheEndOfTheProgramCutsOffIsToldLater)
{
    Play(70); // It is stored once a minute.
    KillAndBegin();
    // Of the 70 seconds, the last 10 came after the save at 60 and are lost.
    EXPECT_EQ(Told(), "60 loaded ");
    EXPECT_EQ(User().sessionCounter, 2);

    Play(30);
    // Pausing saves at once, as analyticsSaveOnBg is set. Without it these 30 seconds would be
    // lost, being less than a minute.
    World::SetPaused(true);
    KillAndBegin();
    EXPECT_EQ(Told(), "30 loaded ");

    Play(30);
    AnalyticsDataManager::Instance()->WhenQuitting();
    // The save made on quitting is overwritten with JSON that breaks off. The next beginning must
    // get over it: it tells nothing, but starts a session of its own.
    for (const auto& file : std::filesystem::directory_iterator(Files::persistentFolder)) {
        if (file.path().extension() == ".ad0")
            Files::ReplaceInCache(file.path(), "{\"version\":18,\"session\":[");
    }
    KillAndBegin();
    EXPECT_EQ(Told(), "");
    KillAndBegin(); // Of the one before, which had no time.
    EXPECT_EQ(Told(), "0 loaded ");
}

TEST_F(SessionTest, EndsWhenNothingHappensForLong)
{
    // 890 seconds stay just below the 900 without any event that end a session. The 500 seconds of
    // pause don't end it either, and are counted as background time.
    Play(890);
    World::SetPaused(true);
    Play(500);
    World::SetPaused(false);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(*AnalyticsDataManager::backgroundCount, 1);
    EXPECT_NEAR(*AnalyticsDataManager::backgroundSeconds, 500, 1);

    World::SetPaused(true);
    Play(900);
    World::SetPaused(false);
    // A pause of 900 seconds is long enough. The session is told with the 890 seconds played,
    // without the pauses.
    EXPECT_EQ(Told(), "890 ");
    AwaitThat([] { return User().sessionCounter == 2; });
    Play(1000);
    // Left idle, the second session ends by itself after 900 of the 1000 seconds. The first 7
    // characters leave out whatever follows it.
    EXPECT_EQ(Told().substr(0, 7), "890 900") << Told();
}

TEST_F(SessionTest, TheServerDecidesWhoReportsWhat)
{
    SessionData& session = AnalyticsDataManager::Instance()->Session();
    session.user.userSamplingAssignment = 37;
    const std::string id = ProfileManager::Instance()->InviteID();
    using enum EventIndexes;
    // An entry reads kind:rate:players, where * means everybody and several players may be listed.
    // The player's assignment is 37, so a rate of 37 shuts him out and 38 lets him in. Without a
    // matching entry ReceiveItem has 100 and Onboarding has none. An entry with his id beats the
    // one for everybody, "few" as a rate silences the kind, and the malformed or unknown entries
    // of the last case change nothing.
    const struct {
        std::vector<std::string> sampling;
        EventIndexes kind;
        std::optional<int> rate;
    } cases[] = {
        {{}, ReceiveItem, 100},
        {{}, Onboarding, {}},
        {{"Onboarding:100:*"}, Onboarding, 100},
        {{"ReceiveItem:37:*"}, ReceiveItem, {}},
        {{"ReceiveItem:38:*"}, ReceiveItem, 38},
        {{"ReceiveItem:0:*", "ReceiveItem:100:somebody:" + id}, ReceiveItem, 100},
        {{"ReceiveItem:0:somebody"}, ReceiveItem, 100},
        {{"ReceiveItem:few:*"}, ReceiveItem, {}},
        {{"ReceiveItem:0", "receiveItem:0:*", "", "Count:0:*"}, ReceiveItem, 100},
    };
    for (const auto& [sampling, kind, rate] : cases) {
        MetaConstsManager::metaConsts->analyticsEventSampling = sampling;
        SessionData::InitSamplingRates();
        // This must run before the next check, as it also leaves the rate of this kind in the
        // shared eventProps, or null if the event is refused.
        EXPECT_EQ(session.CanLogEvent(kind), rate.has_value()) << testing::PrintToString(sampling);
        EXPECT_EQ((*SessionData::eventProps)["sampling_rate"], rate ? JsonValue(*rate) : JsonValue()) << testing::PrintToString(sampling);
    }
}

TEST_F(SessionTest, PlayersStayInTheirGroups)
{
    const DateTime now = ServerClock::GetServerTime();
    const auto at = [&](int days) { return ServerTime(now + std::chrono::days(days)); };
    const auto experiment = [&](std::string name, std::vector<std::string> groups, int begin, int end) {
        return MetaExperiments{
            .experimentName = std::move(name), .groupNames = std::move(groups), .startDT = at(begin), .endDT = at(end), .winningIndex = -1};
    };
    // Three should remain: "running", "kept", which goes on after its end because it persists, and
    // "old". The others drop out because they are over, have a winner, are meant for another
    // country or have no groups.
    std::vector<MetaExperiments> experiments{experiment("running", {"a"}, -1, 1),         experiment("over", {"a"}, -2, -1),
                                             experiment("kept", {"a"}, -2, -1),           experiment("won", {"a"}, -2, -1),
                                             experiment("elsewhere", {"a"}, -1, 1),       experiment("empty", {}, -1, 1),
                                             experiment("old", {"a", "b", "c"}, -5000, 1)};
    experiments[2].persist = experiments[3].persist = true;
    experiments[3].winningIndex = 0;
    experiments[4].testCountries = {"XX"};
    MetaExperimentsManager::experiments = experiments;
    SessionData& session = AnalyticsDataManager::Instance()->Session();
    // These are the edges of the three groups of "old": 0 to 32 is a, 33 to 65 is b, and c gets 66
    // to 99, one slot more. With one group, every slot gives a.
    for (const auto& [slot, group] : {std::pair{0, "a"}, {32, "a"}, {33, "b"}, {65, "b"}, {66, "c"}, {99, "c"}}) {
        session.user.experimentSamplingAssignment.at(0) = slot;
        session.BuildExperiments();
        EXPECT_EQ(session.user.experimentList, (std::vector<std::string>{"running:a", "kept:a", std::string("old:") + group})) << slot;
    }
}

TEST_F(SessionTest, SendsWhatHasChangedOfThePlayer)
{
    AnalyticsDataManager& hub = *AnalyticsDataManager::Instance();
    const auto send = [&] {
        recorder->batches.clear();
        hub.SendEvent(EventIndexes::RateGame, "rate_game", [](EventTable& event) { event["outcome"] = "good"; });
        return recorder->batches.empty() ? EventTable() : recorder->batches.front();
    };
    // The first event brings the whole player along, later ones just the properties that differ
    // from what was sent. The event's own table stays free of them.
    EXPECT_EQ(send().size(), reflect::TypeOf<UserProperties>()->AllFields().size());
    EXPECT_EQ(*recorder->Find("rate_game"), (EventTable{{"sampling_rate", 100}, {"outcome", "good"}}));
    SocialServices::playerCartel = Bind([] { return PlayerCartel{.name = "Owls"}; });
    User().eventIds = {"a", "b"};
    User().sessionTime = 0.125;
    const EventTable changed = send();
    EXPECT_EQ(*changed.TryGet("clan_name"), JsonValue("Owls"));
    EXPECT_EQ(*changed.TryGet("event_ids"), JsonValue(JsonValue::List{"a", "b"}));
    // Numbers are sent with two decimals, so 0.125 goes out as 0.12.
    EXPECT_EQ(*changed.TryGet("session_time"), JsonValue(0.12));
    EXPECT_FALSE(changed.contains("user_id"));
    EXPECT_FALSE(send().contains("event_ids"));
}

TEST_F(SessionTest, EachMilestoneIsToldOnce)
{
    // Without a new milestone there is no request at all. Otherwise the stored list is read after
    // the answer has been acknowledged.
    const auto tell = [](const std::vector<std::string>& names) {
        const auto request = AnalyticsDataManager::UpdateUACEvents(names);
        if (!request)
            return std::string("nothing new");
        Await(*request);
        request->AckResponse();
        return AnalyticsDataManager::GetClientData(ClientDataIndex::UAC);
    };
    EXPECT_EQ(tell({}), "nothing new");
    // The repeated name is stored once, and Zone9Complete is dropped without spoiling the others.
    EXPECT_EQ(tell({"Zone1Complete", "PlayerLevel10", "Zone1Complete", "Zone9Complete"}), R"(["Zone1Complete","PlayerLevel10"])");
    EXPECT_EQ(tell({"PlayerLevel10"}), "nothing new");
    EXPECT_EQ(tell({"PlayerLevel10", "JoinClan"}), R"(["Zone1Complete","PlayerLevel10","JoinClan"])");
}

TEST_F(SessionTest, WhatHeAllowsIsKnownInTheNextOne)
{
    MetaConstsManager::metaConsts->serverNotifsEnabled = 1;
    Await(World::StartTask(NotificationConsent::ShowAskPermissionNativeDialog(0)));
    // The answer to the dialog has to outlive the end of the program, since the new session reads
    // it.
    KillAndBegin();
    SettingsManager::Instance();
    SessionData& session = AnalyticsDataManager::Instance()->Session();
    session.UpdateGlobalProps();
    EXPECT_NE(session.user.notifAllowed, "");
    EXPECT_EQ(session.user.volLevel, 1);
}
