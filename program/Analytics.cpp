/*
 * Turns events from the rest of the program into analytics calls, so that the modules that raise
 * them need not know who listens. ConnectAnalytics adds the listeners; those that go through the
 * hub look it up anew at each event and do nothing if it is gone. Two hooks work by question
 * instead of event: the analytics can ask for the stack of menu modes, and FlowServices can ask
 * for the mission events.
 */
#include "program/Analytics.h"

#include "analytics/AnalyticsDataManager.h"
#include "analytics/ConsentGate.h"
#include "analytics/ZubAdjustManager.h"
#include "content/ContentApplySession.h"
#include "core/EnumHelper.h"
#include "core/FlowAnalytics.h"
#include "flow/FlowServices.h"
#include "flow/boot/BootSteps.h"
#include "flow/boot/ConsentCheck.h"
#include "flow/menus/MenuController.h"
#include "frontend/cards/LootDropManager.h"
#include "platform/PlatformEvents.h"
#include "player/ErrorManager.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "ui/render/text/UIFontManager.h"
#include "ui/shell/ZubVantorSocialUserMonitor.h"

namespace
{

/// Null while the program ends, when nobody counts any more.
AnalyticsDataManager* Hub()
{
    return AnalyticsDataManager::NullableInstance();
}

// No value means that there is no menu controller; an empty list means that there is one without
// open modes. The names come from EnumName, so what is logged follows the enumerators.
std::optional<std::vector<std::string>> GetModeStack()
{
    if (!MenuController::NullableInstance())
        return std::nullopt;
    std::vector<std::string> names;
    for (const auto& entry : MenuController::GetModeStack())
        names.emplace_back(EnumHelper::EnumName(entry.mode));
    return names;
}

// The first launch is passed on at each login, true or false. The platform and device links are
// logged only if this login made them, which the player's profile manager remembers until then.
void TellLogin(bool isFirstLaunch)
{
    AnalyticsDataManager* hub = Hub();
    if (!hub)
        return;
    hub->LogFirstLaunch(isFirstLaunch);
    ProfileManager& player = *ProfileManager::Instance();
    if (player.ProfilePlatformLinkedDuringLogin())
        hub->LogPlatformSignUp("During Login");
    if (const std::string linked = player.ProfileDeviceLinkedResultDuringLogin(); !linked.empty())
        hub->LogDeviceLinked(linked);
}

void TellSupplyDrop(const LootDropManager::Opened& opened)
{
    if (AnalyticsDataManager* hub = Hub())
        hub->LogSupplyDrop({.reward = AnalyticsDataManager::BuildRewardTable(opened.rewards),
                            .supplyType = opened.type == LootDropManager::ChestType::Epic ? "epic" : "non-epic",
                            .supplyQueued = opened.queued,
                            .timeAfter = static_cast<float>(opened.sinceLastDrop.count()),
                            .context = AnalyticsDataManager::BuildContextInformation(),
                            .supplyNumber = static_cast<std::int32_t>(opened.openDrops)});
}

// The old clan is read from the profile at the moment of the event, so kickedFromCartel has to be
// raised while the profile still holds the cartel's UID.
void TellKick()
{
    AnalyticsDataManager* hub = Hub();
    if (hub && ProfileManager::ValidInstance())
        hub->LogClanChange({.oldClanId = ProfileManager::Instance()->GetProfile().cartelUID.Text(), .action = "kicked"});
}

void ConnectConsent()
{
    // The gate closes before the popup is logged, and closes even without a hub. It opens again
    // with the event "over", not with "given", which only logs the consent.
    ConsentCheck::asked->Add(Bind([] {
        ConsentGate::Close();
        if (AnalyticsDataManager* hub = Hub())
            hub->LogGdprPopupShown();
    }));
    ConsentCheck::given->Add(Bind([](int linkViews, double seconds) {
        if (AnalyticsDataManager* hub = Hub())
            hub->LogGdprPopupAccepted(linkViews, seconds);
    }));
    ConsentCheck::over->Add(Bind(&ConsentGate::Open));
}

// These functions are bound without an object and without a look at the hub, so a missing instance
// is theirs to deal with, unlike in the lambdas of this module.
void ConnectPlatform()
{
    PlatformEvents::memoryWarned->Add(Bind(&AnalyticsDataManager::MemWarnsUpdate));
    PlatformEvents::notificationOpened->Add(Bind(&AnalyticsDataManager::NotificationOpened));
    PlatformEvents::notificationFlagsSaved->Add(Bind(&AnalyticsDataManager::UpdateNotifyFlags));
    PlatformEvents::accountChanged->Add(Bind(&AnalyticsDataManager::UpdateSocialProperties));
    UIFontManager::atlasWasFull->Add(Bind(&AnalyticsDataManager::AtlasCountUpdate));
}

void ConnectAccounts()
{
    // The same sign-up event as in TellLogin; the text tells a link made later from one made
    // "During Login".
    ZubVantorSocialUserMonitor::accountLinked->Add(Bind([] {
        if (AnalyticsDataManager* hub = Hub())
            hub->LogPlatformSignUp("Post Boot");
    }));
    // LogPreDeviceLinked comes first, so that it is logged before the hub handles the change of
    // profile. OnProfileChanging follows whether or not a device is linked.
    ZubVantorSocialUserMonitor::profileChanging->Add(Bind([](bool isDeviceLinked) {
        AnalyticsDataManager* hub = Hub();
        if (hub && isDeviceLinked)
            hub->LogPreDeviceLinked();
        if (hub)
            hub->OnProfileChanging();
    }));
}

// Filled as static variables are set up, so these answers don't wait for ConnectAnalytics.
const HookFiller<> answers[]{
    {AnalyticsDataManager::modeStack, &GetModeStack},
    {FlowServices::requestMissionEvents, &AnalyticsDataManager::UpdateMissionUACEvents},
};

} // namespace

void ConnectAnalytics()
{
    ConnectConsent();
    ConnectPlatform();
    ConnectAccounts();
    FlowAnalytics::logged->Add(Bind([](const FlowEvent& event) {
        if (AnalyticsDataManager* hub = Hub())
            hub->LogGameFlow(event);
    }));
    MenuController::changeRequested->Add(Bind([](MenuModes oldMode, MenuModes newMode) {
        if (AnalyticsDataManager* hub = Hub())
            hub->LogModeChange(std::string(EnumHelper::EnumName(oldMode)), std::string(EnumHelper::EnumName(newMode)));
    }));
    ContentApplySession::patchReported->Add(Bind([](const PatchReport& report) {
        if (AnalyticsDataManager* hub = Hub())
            hub->LogDlcEvent({.state = report.state, .message = report.message, .nonPatch = report.isWhole, .time = report.seconds});
    }));
    BootSteps::loggedIn->Add(Bind(&TellLogin));
    LootDropManager::chestOpened->Add(Bind(&TellSupplyDrop));
    ServerDataManager::kickedFromCartel->Add(Bind(&TellKick));
    ErrorManager::profileBlocked->Add(Bind(&AnalyticsDataManager::LogBlockedProfile));
    // A blocked device is reported twice, to the analytics and to ZubAdjustManager; a blocked
    // profile goes to the analytics alone.
    ErrorManager::deviceBlocked->Add(Bind([] {
        AnalyticsDataManager::LogBlockedDevice();
        ZubAdjustManager::LogEvent(ZubAdjustManager::EventInds::DeviceBlocked);
    }));
}
