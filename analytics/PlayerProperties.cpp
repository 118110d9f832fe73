// What the folders below this one know of the player. Others bring sources of their own.

#include <bit>

#include "analytics/AnalyticsDataManager.h"
#include "analytics/ZubAnalyticsManager.h"
#include "cards/HeroExperience.h"
#include "cards/LeagueManager.h"
#include "engine/NumberText.h"
#include "engine/Time.h"
#include "engine/graphics/Screen.h"
#include "engine/platform/Device.h"
#include "platform/SettingsManager.h"
#include "player/ProfileManager.h"
#include "server/ServerDataManager.h"
#include "ui/text/LanguageManager.h"

namespace
{

// Without a league, or with one that has no event name, nothing is added to the list.
const MilestoneSource milestones([](std::vector<std::string>& names) {
    if (const LeagueItem* league = LeagueManager::GetPlayerLeague(); league && !league->uacEvent.empty())
        names.push_back(league->uacEvent);
});

// Pairs a field of UserProperties with the commodity that it shows. The pointer to member lets one
// loop fill them all, but it takes only fields of type std::int64_t.
struct CommodityProperty {
    std::int64_t UserProperties::* property;
    std::string_view friendlyID;
};

// A further commodity needs just a row here. The rows for received gold, cash and crystals have to
// stay as long as the spent amounts are worked out from them.
constexpr CommodityProperty commodities[] = {
    {&UserProperties::currentGold, "commodityHard"},
    {&UserProperties::currentCash, "commodityCash"},
    {&UserProperties::currentCrystals, "commodityCrystals"},
    {&UserProperties::goldReceived, "commodityGHard"},
    {&UserProperties::cashReceived, "commodityGCash"},
    {&UserProperties::crystalsReceived, "commodityGCrystals"},
    {&UserProperties::currentTrophies, "commodityTrophy"},
    {&UserProperties::currentLeagueTrophies, "commodityLTrophy"},
    {&UserProperties::currentVip, "commodityVIP"},
    {&UserProperties::currentXp, "commodityXP"},
    {&UserProperties::currentPointsWeapon, "commodityWpnPts"},
    {&UserProperties::currentPointsGear, "commodityGearPts"},
    {&UserProperties::currentPointsPerk, "commodityPerkPts"},
    {&UserProperties::currentConsumablesSlomo, "commoditySlowMo"},
    {&UserProperties::currentConsumablesGacha, "commodityTEpicChest"},
    {&UserProperties::currentConsumablesScanner, "commodityScanner"},
    {&UserProperties::currentConsumablesSupercharge, "commoditySupercharge"},
    {&UserProperties::currentClanPoints, "commodityCPGiven"},
    {&UserProperties::currentChatMsgsGlobal, "commodityPostGlbChat"},
    {&UserProperties::currentChatMsgsClan, "commodityPostClnChat"},
    {&UserProperties::currentChatMsgsPrivate, "commodityPostPMChat"},
    {&UserProperties::battleSingleWin, "commodityWinSingle"},
    {&UserProperties::battleSingleLoss, "commodityLoseSingle"},
    {&UserProperties::battleSingleQuit, "commodityQuitSingle"},
    {&UserProperties::battlePvpWin, "commodityWinPvP"},
    {&UserProperties::battlePvpLoss, "commodityLosePvP"},
    {&UserProperties::battlePvpDraw, "commodityDrawPvP"},
    {&UserProperties::battlePvpQuit, "commodityQuitPvP"},
    {&UserProperties::battleArenaWin, "commodityWinArena"},
    {&UserProperties::battleArenaLoss, "commodityLoseArena"},
    {&UserProperties::battleArenaQuit, "commodityQuitArena"},
    {&UserProperties::zombieWin, "commodityWinZomb"},
    {&UserProperties::zombieLose, "commodityLoseZomb"},
    {&UserProperties::zombieQuit, "commodityQuitZomb"},
    {&UserProperties::zombieKills, "commodityZombKills"},
    {&UserProperties::zombieDamage, "commodityZombDamage"},
    {&UserProperties::furthestMissionRegion, "commoditySniperRgn"},
    {&UserProperties::furthestMissionLevel, "commoditySniperLevel"},
    {&UserProperties::currentOfferCohort, "commodityCohort"},
    {&UserProperties::currentOfferCount, "commodityCohortCount"},
    {&UserProperties::ingameInvites, "commodityCFInvite"},
    {&UserProperties::ingameAccepted, "commodityCFAccept"},
    {&UserProperties::ingameCashReceived, "commodityCFCash"},
};

const UserPropertySource cards([](UserProperties& user) {
    const ProfileManager& player = *ProfileManager::Instance();
    // This loop has to come first, since the spent amounts and the mission ordinal below are
    // computed from the fields it fills.
    for (const auto& [property, friendlyID] : commodities)
        user.*property = player.Commodity(friendlyID);
    // Spent is what was ever received less what is left: 500 received and 120 held give 380. Cash
    // and crystals follow the same rule.
    user.goldSpent = user.goldReceived - user.currentGold;
    user.cashSpent = user.cashReceived - user.currentCash;
    user.crystalsSpent = user.crystalsReceived - user.currentCrystals;
    // Puts region and level into one number that sorts by region first: region 3, level 12 gives
    // 3012. The order holds as long as levels stay below 1000.
    user.furthestMissionOrdinal = user.furthestMissionRegion * 1000 + user.furthestMissionLevel;
    user.currentEnergySingle = player.Energy();
    user.currentEnergyPvp = player.PvPEnergy();
    user.currentEnergyEvent = player.EventEnergy();
    user.currentLevel = GetHeroLevel();
    // The fields above are filled in any case; those below keep the values they had until logging
    // is possible.
    if (!AnalyticsDataManager::SafeToLog())
        return;
    const std::uint64_t crowns = ProfileManager::GetCrownMask(player.MiscCards());
    user.medalMask = static_cast<std::int64_t>(crowns);
    // One is counted for each set bit: a mask of binary 1011 gives 3.
    user.medalCount = std::popcount(crowns);
    user.currentHeroPoints = player.ArenaHero();
});

const UserPropertySource profile([](UserProperties& user) {
    const Profile& profile = ProfileManager::Instance()->GetProfile();
    user.userName = profile.name.text;
    // An invalid id is told as an empty text, so that a player without a clan doesn't show up with
    // a meaningless one.
    user.currentClanId = profile.cartelUID.Valid() ? std::string_view(profile.cartelUID.Text()) : "";
    user.inviterId = profile.inviterID;
    const auto played = AnalyticsDataManager::GetServerTime() - profile.firstLogin.Time();
    // Whole days that have passed, not calendar days: 47 hours after the first login is still 1.
    user.daysSinceFirstGame = static_cast<std::int32_t>(played / std::chrono::days(1));
});

const UserPropertySource clocks([](UserProperties& user) {
    const DateTime server = AnalyticsDataManager::GetServerTime();
    // Read right after the server's time, so that the difference below compares the two clocks at
    // nearly the same moment.
    const DateTime device{std::chrono::milliseconds(Time::UnixMilliseconds())};
    const ProbedClocks& probed = ServerDataManager::Instance()->GetClocks();
    user.timeServer = AnalyticsDataManager::UnixTime(server);
    user.timeDev = AnalyticsDataManager::UnixTime(device);
    // In seconds, and positive when the device is ahead of the server.
    user.timeDelta = std::chrono::duration<double>(device - server).count();
    // These two come as a pair from ServerDataManager, the same source that mission events use for
    // their start and end times.
    user.timeSdmL = AnalyticsDataManager::UnixTime(probed.local);
    user.timeSdmS = AnalyticsDataManager::UnixTime(probed.server);
    user.timeUp = Device::GetUptime();
    // Running totals, whereas LogMissionComplete tells only what was added during the mission.
    user.bgCount = *AnalyticsDataManager::backgroundCount;
    user.bgTime = *AnalyticsDataManager::backgroundSeconds;
});

Global<Network> network = Network::None;
Global<std::optional<double>> networkTime; ///< when it was asked for, in seconds since the start

/// Asking the system takes longer than all else together.
Network GetNetwork()
{
    const double now = Time::RealtimeSinceStart();
    // An answer is used for one second: after asking at 10.0, a call at 10.9 gets the old one and
    // a call at 11.0 asks again. An empty time means that the system was never asked, so the
    // initial None isn't taken for an answer.
    if (!*networkTime || now - **networkTime >= 1) {
        networkTime = now;
        network = Device::GetNetwork();
    }
    return network;
}

const UserPropertySource device([](UserProperties& user) {
    constexpr std::array names{"NotReachable", "CarrierDataNetwork", "LocalAreaNetwork"};
    // The value of Network is the index, unchecked, so the names must follow the order of its
    // values, and a new value needs a name here.
    user.connectType2 = names[static_cast<std::size_t>(GetNetwork())];
    user.appLanguage = LanguageManager::Instance()->GameLanguage();
    user.screenWidth = Screen::width;
    user.screenHeight = Screen::height;
    user.bid = ZubAnalyticsManager::BundleIdentifier;
    user.engineVersion = GlobalVersion::Version;
    // The manager's existence is tested first, and the settings are read only if both conditions
    // hold. Otherwise the two fields below are 0.
    const bool isKnown = SettingsManager::ValidInstance() && AnalyticsDataManager::SafeToLog();
    // 1 stands for music that is switched on; 0 means that it is off or that the setting isn't
    // known yet.
    user.volLevel = isKnown && SettingsManager::Instance()->GetEnableMusic() ? 1 : 0; // Systems tell nobody how loud they are.
    // Unlike the music, an unknown theme has a value of its own: 0 for unknown, 1 for dark and 2
    // for the other.
    user.chatTheme = !isKnown ? 0 : SettingsManager::Instance()->GetDarkTheme() ? 1 : 2;
});

} // namespace
