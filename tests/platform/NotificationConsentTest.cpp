#include "platform/NotificationConsent.h"

#include "data/Settings.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/platform/Preferences.h"
#include "platform/PlatformEvents.h"
#include "platform/PushMessages.h"
#include "platform/PushTopics.h"
#include "player/ProfileManager.h"
#include "player/ServerBoot.h"
#include "tests/support/StandInTest.h"
#include "tuning/MetaConsts.h"

using namespace PushNotifType;

namespace
{

// Records what it is told in place of a real push service. It has no token before Start, so a
// token in the profile proves that the service was started first.
class MadeUpMessages final : public IPushMessages
{
public:
    void Start() override { isStarted = true; }
    std::string GetToken() const override { return isStarted ? token : ""; }
    void Subscribe(const std::string& topic) override { heard += "+" + topic + " "; }
    void Unsubscribe(const std::string& topic) override { heard += "-" + topic + " "; }
    void SetUserProperty(const std::string& name, bool value) override { properties[name] = value; }

    std::string token = "t1";
    std::string heard;
    std::map<std::string, bool> properties;

private:
    bool isStarted = false;
};

/// A new player, whom nobody has asked yet.
class NotificationConsentTest : public StandInTest
{
protected:
    NotificationConsentTest()
    {
        // Answers saved by an earlier run would make the player look as if already asked.
        Preferences::DeleteAll();
        Settings::Set("serverShortName", "prd");
        MetaConstsManager::isLoaded = true;
        MetaConstsManager::metaConsts->serverNotifsEnabled = AlertsMask;
        MetaConstsManager::metaConsts->enableFBaseNotif = true;
        MetaConstsManager::metaConsts->enableFBaseTopicCache = true;
        // Must be in place before the boot and before any question, since consent speaks to
        // whichever service is set here.
        IPushMessages::service = messages;
        PlatformEvents::notificationFlagsSaved->Add(Bind([this](std::int32_t, const std::string&) { ++saved; }));
        ProfileManager::Instance()->BootReset();
        Await(World::StartTask(ServerBoot::BootServer({})));
    }
    ~NotificationConsentTest() override { Preferences::DeleteAll(); }

    static Outcome Run(Task<Outcome> task)
    {
        const auto handle = World::StartTask(std::move(task));
        Await(handle);
        // A task that ends without a result counts as failed, so it can't pass for Done.
        return handle.GetResult() ? *handle.GetResult() : Outcome::Failed;
    }
    static const Profile& GetProfile() { return ProfileManager::Instance()->GetProfile(); }
    /// What the service was told since the last call.
    std::string Hear() { return std::exchange(messages->heard, {}); }

    const LogCapture log;
    const std::shared_ptr<MadeUpMessages> messages = std::make_shared<MadeUpMessages>();
    int saved = 0; ///< how often the server was told
};

TEST_F(NotificationConsentTest, ThePlayerAgreesOnce)
{
    EXPECT_TRUE(NotificationConsent::CanShowAskPermissionNativeDialog(0));
    EXPECT_EQ(Run(NotificationConsent::ShowAskPermissionNativeDialog(0)), Outcome::Done);
    EXPECT_EQ(GetProfile().pushNotifs, GamePermission | DevicePermission | Android | QuietTimeAllowed);
    EXPECT_EQ(GetProfile().pushFBaseID, "t1");
    EXPECT_FALSE(NotificationConsent::CanShowAskPermissionNativeDialog(0));
    EXPECT_TRUE(NotificationConsent::IsQuietTimeEnabled());
    // The prefix comes from the server's short name, prd. Of two opposite topics one is joined and
    // the other left, so a player without a clan gets -Prd-InAClan and +Prd-NotInAClan.
    EXPECT_EQ(Hear(), "+AllUsers +Prd-AllUsers -Prd-IosUsers +Prd-AndroidUsers -Prd-InAClan +Prd-NotInAClan -Prd-VIPMember +Prd-Offers ");

    EXPECT_EQ(Run(NotificationConsent::DoPostBootEnableNotifications()), Outcome::Done);
    EXPECT_EQ(saved, 1) << "The server knew everything";
    PushTopics::isVIP = Bind(+[] { return true; });
    // OfferAlerts and QuietTime work in reverse: setting them switches the offers and the quiet
    // time off.
    EXPECT_EQ(Run(NotificationConsent::SaveServerProfileNotifFlags(GetProfile().pushNotifs | OfferAlerts | QuietTime)), Outcome::Done);
    EXPECT_EQ(saved, 2);
    // The topic cache holds back what hasn't changed, so neither the boot step nor this save
    // repeats the other topics.
    EXPECT_EQ(Hear(), "+Prd-VIPMember -Prd-Offers ");
    EXPECT_FALSE(NotificationConsent::IsQuietTimeEnabled());

    // The server now refuses to register. The count of saves must stay at 2 and no topic may
    // change, so that the push service doesn't run ahead of the server.
    SetFaults(R"({"faults": [{"message": "RegisterNotificationsFB", "error": "Fail:no"}]})");
    EXPECT_NE(Run(NotificationConsent::SaveServerProfileNotifFlags(0)), Outcome::Done);
    EXPECT_EQ(saved, 2);
    EXPECT_EQ(Hear(), "");
}

TEST_F(NotificationConsentTest, ThePlayerOptsOutAndIn)
{
    Run(NotificationConsent::ShowAskPermissionNativeDialog(0));
    // Drops the topics joined by agreeing, so that the next list shows the opt-out alone.
    Hear();
    EXPECT_EQ(Run(NotificationConsent::SaveGDPROptedOutFlag(true)), Outcome::Done);
    // Only topics that were joined are left; those already left at the start are not named again.
    EXPECT_EQ(Hear(), "-AllUsers -Prd-AllUsers -Prd-AndroidUsers -Prd-NotInAClan -Prd-Offers ");
    EXPECT_FALSE(messages->properties["notif_opt_in"]);
    EXPECT_FALSE(NotificationConsent::HasGameGivenNotificationPermission());
    // While the player is opted out, neither a new question nor the step after booting can bring
    // the permission back.
    EXPECT_EQ(Run(NotificationConsent::ShowAskPermissionNativeDialog(1)), Outcome::Declined);
    EXPECT_EQ(Run(NotificationConsent::DoPostBootEnableNotifications()), Outcome::Declined);
    EXPECT_FALSE(*NotificationConsent::isSchedulingEnabled);
    EXPECT_EQ(Run(NotificationConsent::SaveGDPROptedOutFlag(false)), Outcome::Done);
    EXPECT_TRUE(*NotificationConsent::isSchedulingEnabled);
    EXPECT_TRUE(messages->properties["notif_opt_in"]);
}

TEST_F(NotificationConsentTest, WaitsForATokenOnlyIfOneCanCome)
{
    // The service starts but never has a token, so the question waits about 5 seconds and still
    // ends with Done. Without a service there is nothing to wait for.
    messages->token.clear();
    const auto measure = [] {
        const double start = Time::unscaledTime;
        EXPECT_EQ(Run(NotificationConsent::ShowAskPermissionNativeDialog(0)), Outcome::Done);
        return Time::unscaledTime - start;
    };
    EXPECT_NEAR(measure(), 5, 0.5);
    IPushMessages::service = nullptr;
    EXPECT_LT(measure(), 0.5);
}

TEST(PushMessagesTest, TellWhatHasBroughtThePlayer)
{
    World::Reset();
    std::string told;
    PlatformEvents::notificationOpened->Add(
        Bind([&](const std::string& type, const std::string& context) { told += fmt::format("{} {}, ", type, context); }));
    IPushMessages::Receive({{"TYPE", "gift"}, {"CO", "clan"}});
    // A message without TYPE and CO is reported as remote and MISC, while one without any data is
    // not reported.
    IPushMessages::Receive({{"other", ""}});
    IPushMessages::Receive({});
    EXPECT_EQ(told, "gift clan, remote MISC, ");
}

} // namespace
