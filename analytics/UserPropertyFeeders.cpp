/*
 * Collects facts that the rest of the program reports through static methods of
 * AnalyticsDataManager, and hands them over when analytics fill in a player's properties. Most
 * setters only write into one shared object, told. The function registered as a UserPropertySource
 * copies that object into a UserProperties, so a new value shows up only the next time it runs.
 * The attribution and the last tutorial step also go to Preferences, and an attribution with a
 * network is tracked as an install at once. The message keys and the opened notification bypass
 * told and go straight into members of AnalyticsDataManager.
 */
#include "analytics/AnalyticsDataManager.h"
#include "analytics/DataCollection.h"
#include "analytics/ZubAdjustManager.h"
#include "core/StringHelper.h"
#include "engine/Log.h"
#include "engine/platform/Preferences.h"
#include "player/ProfileManager.h"

namespace
{

/// The bits are those of the profile's flags. Most switch a kind of notification off.
std::string NameAllowed(std::int32_t flags)
{
    constexpr std::int32_t permitted = 0x6000'0000; ///< by the player and by the system
    // Both bits have to be set. With 0x2000'0000 alone the masked value differs from permitted,
    // and the list is empty.
    if ((flags & permitted) != permitted)
        return "";
    struct Kind {
        std::string_view name;
        std::int32_t bit;
        // The state of the bit in which the name is listed. By default that is a clear bit, as
        // most bits switch something off; "Opted Out" is listed when its bit is set.
        bool isSet = false;
    };
    constexpr Kind kinds[] = {{"AdHocAlerts", 0x80}, {"ClanAlerts", 0x10},    {"ComebackAlerts", 0x1}, {"CraftingAlerts", 0x2},
                              {"EnergyAlerts", 0x4}, {"FriendAlerts", 0x200}, {"OfferAlerts", 0x40},   {"Opted Out", 0x100'0000, true},
                              {"PMAlerts", 0x20},    {"QuietTime", 0x100},    {"RewardAlerts", 0x8}};
    std::string names;
    for (const auto& [name, bit, isSet] : kinds) {
        // For 0x6000'0000 this lists all names but "Opted Out"; for 0x6100'03FD it gives
        // "CraftingAlerts,Opted Out".
        if (((flags & bit) != 0) == isSet)
            names.append(names.empty() ? "" : ",").append(name);
    }
    return names;
}

/// What others have told. It stays for the next session.
struct ToldProperties {
    std::string pushId;
    std::optional<std::int32_t> notifyFlags; ///< newer than those in the profile
    std::string gameCentreId;
    std::string gpGamesId;
    Attribution attribution;
    std::int32_t atlasResets = 0;
    std::int32_t memWarns = 0;
    std::int32_t memWarnsSize = 0;
    std::string lastMission;
    std::optional<std::string> lastTutorial; ///< nothing: it is still to be read
};
Global<ToldProperties> told;

constexpr std::string_view lastTutorialKey = "LastTut";
constexpr std::string_view pendingInviteKey = "FriendManager:PIID"; ///< the friends' side reads it there

const UserPropertySource source([](UserProperties& user) {
    user.pushId = told->pushId;
    // The profile's flags count until UpdateNotifyFlags has brought newer ones, and again after
    // ForgetPlayer. The profile is looked up in either case, since value_or evaluates its argument
    // first.
    user.notifAllowed = NameAllowed(told->notifyFlags.value_or(ProfileManager::Instance()->GetProfile().pushNotifs));
    user.gameCentreId = told->gameCentreId;
    user.gpGamesId = told->gpGamesId;
    user.adjustNetwork = told->attribution.network;
    user.adjustTrackerToken = told->attribution.trackerToken;
    user.adjustTrackerName = told->attribution.trackerName;
    user.adjustCampaign = told->attribution.campaign;
    user.adjustAdgroup = told->attribution.adGroup;
    user.adjustCreative = told->attribution.creative;
    user.adjustClickLabel = told->attribution.clickLabel;
    user.atlasResets = told->atlasResets;
    user.memWarns = told->memWarns;
    user.memWarnsSize = told->memWarnsSize;
    user.lastMission = told->lastMission;
    // An empty text counts as read, too, so Preferences aren't asked again each time the
    // properties are filled.
    if (!told->lastTutorial)
        told->lastTutorial = Preferences::GetText(lastTutorialKey);
    user.lastTutorialStep = *told->lastTutorial;
});

} // namespace

void AnalyticsDataManager::UpdateNotifyFlags(std::int32_t flags, const std::string& pushId)
{
    told->pushId = pushId;
    told->notifyFlags = flags;
}

void AnalyticsDataManager::UpdateSocialProperties(const std::string& userId, const std::string& provider)
{
    if (provider == "A")
        told->gameCentreId = userId;
    else if (provider == "G")
        told->gpGamesId = userId;
}

void AnalyticsDataManager::UpdateAdjustProperties(const Attribution& attribution)
{
    told->attribution = attribution;
    // Without this test an attribution that has no label would wipe out an invitation that still
    // waits to be read.
    if (!attribution.clickLabel.empty())
        Preferences::SetText(pendingInviteKey, attribution.clickLabel);
    // "ORGANIC" becomes "Organic"; a network "ads" with the campaign "spring" becomes
    // "[ads].[spring]".
    if (!attribution.network.empty() && DataCollection::ValidInstance())
        DataCollection::Instance()->TrackAppInstall(StringHelper::EqualsIgnoreCase(attribution.network, "organic")
                                                        ? "Organic"
                                                        : fmt::format("[{}].[{}]", attribution.network, attribution.campaign));
}

void AnalyticsDataManager::AtlasCountUpdate()
{
    ++told->atlasResets;
}

void AnalyticsDataManager::MemWarnsUpdate(std::int32_t size)
{
    ++told->memWarns;
    // The size is replaced, not summed: after warnings with 300 and 200, memWarns is 2 and
    // memWarnsSize 200.
    told->memWarnsSize = size;
}

void AnalyticsDataManager::SetLastMission(const std::string& mission)
{
    told->lastMission = mission;
}

void AnalyticsDataManager::ForgetPlayer()
{
    // Only what belongs to the player goes. The push id, the attribution and the counters stay.
    told->notifyFlags.reset();
    told->lastMission.clear();
}

void AnalyticsDataManager::SetLastTutorial(const std::string& step)
{
    // Both are needed: the source no longer looks into Preferences once told has a value.
    told->lastTutorial = step;
    Preferences::SetText(lastTutorialKey, step);
}

void AnalyticsDataManager::UpdateMsgKeyRemaps(const std::vector<std::string>& keys, const std::vector<std::string>& values)
{
    // Lists that come too early are dropped, not kept for later.
    if (!SafeToLog())
        return;
    sessionData->user.experimentMsgKeys = keys;
    sessionData->user.experimentMsgVals = values;
}

void AnalyticsDataManager::NotificationOpened(const std::string& type, const std::string& context)
{
    openedType = type;
    openedContext = context;
}
