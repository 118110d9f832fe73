// UserProperties.h: who a player is and where he stands. The analytics service keeps the latest value of each property.
//
// Whoever knows a property fills it in:
//     static UserPropertySource clan([](UserProperties& user) { user.clanName = CartelDataManager::GetCachedName(); });
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/Reflect.h"

/// The short names are those that the service knows, and their order is that in which they are sent.
struct UserProperties {
    REFLECTED(UserProperties)

    KEY("user_id") std::string userId;          ///< by which friends invite him
    KEY("last_user_id") std::string lastUserId; ///< of who played here before him
    KEY("game_centre_id") std::string gameCentreId;
    KEY("gp_games_id") std::string gpGamesId;
    KEY("user_name") std::string userName;
    KEY("current_gold") std::int64_t currentGold = 0;
    KEY("current_cash") std::int64_t currentCash = 0;
    KEY("current_trophies") std::int64_t currentTrophies = 0;
    KEY("current_league_trophies") std::int64_t currentLeagueTrophies = 0;
    KEY("current_vip") std::int64_t currentVip = 0;
    KEY("current_level") std::int64_t currentLevel = 0;
    KEY("current_xp") std::int64_t currentXp = 0;
    KEY("current_points_weapon") std::int64_t currentPointsWeapon = 0;
    KEY("current_points_gear") std::int64_t currentPointsGear = 0;
    KEY("current_points_perk") std::int64_t currentPointsPerk = 0;
    KEY("current_energy_single") float currentEnergySingle = 0;
    KEY("current_energy_pvp") float currentEnergyPvp = 0;
    KEY("current_energy_event") float currentEnergyEvent = 0;
    KEY("current_consumables_slomo") std::int64_t currentConsumablesSlomo = 0;
    KEY("current_consumables_gacha") std::int64_t currentConsumablesGacha = 0;
    KEY("current_consumables_scanner") std::int64_t currentConsumablesScanner = 0;
    KEY("current_consumables_supercharge") std::int64_t currentConsumablesSupercharge = 0;
    KEY("current_clan_points") std::int64_t currentClanPoints = 0;
    KEY("current_clan_id") std::string currentClanId;
    KEY("clan_name") std::string clanName;
    KEY("current_chat_msgs_global") std::int64_t currentChatMsgsGlobal = 0;
    KEY("current_chat_msgs_clan") std::int64_t currentChatMsgsClan = 0;
    KEY("current_chat_msgs_private") std::int64_t currentChatMsgsPrivate = 0;
    KEY("battle_single_win") std::int64_t battleSingleWin = 0;
    KEY("battle_single_loss") std::int64_t battleSingleLoss = 0;
    KEY("battle_single_quit") std::int64_t battleSingleQuit = 0;
    KEY("battle_pvp_win") std::int64_t battlePvpWin = 0;
    KEY("battle_pvp_loss") std::int64_t battlePvpLoss = 0;
    KEY("battle_pvp_draw") std::int64_t battlePvpDraw = 0;
    KEY("battle_pvp_quit") std::int64_t battlePvpQuit = 0;
    KEY("battle_arena_win") std::int64_t battleArenaWin = 0;
    KEY("battle_arena_loss") std::int64_t battleArenaLoss = 0;
    KEY("battle_arena_quit") std::int64_t battleArenaQuit = 0;
    KEY("push_id") std::string pushId;
    KEY("furthest_mission_region") std::int64_t furthestMissionRegion = 0;
    KEY("furthest_mission_level") std::int64_t furthestMissionLevel = 0;
    KEY("furthest_mission_ordinal") std::int64_t furthestMissionOrdinal = 0;
    KEY("current_offer_cohort") std::int64_t currentOfferCohort = 0;
    KEY("current_offer_count") std::int64_t currentOfferCount = 0;
    std::int64_t zombieWin = 0;
    std::int64_t zombieLose = 0;
    std::int64_t zombieQuit = 0;
    std::int64_t zombieKills = 0;
    std::int64_t zombieDamage = 0;
    KEY("invites_completed") std::int32_t invitesCompleted = 0;
    KEY("inviter_id") std::string inviterId;
    KEY("ingame_invites") std::int64_t ingameInvites = 0;
    KEY("ingame_accepted") std::int64_t ingameAccepted = 0;
    KEY("ingame_cash_received") std::int64_t ingameCashReceived = 0;
    KEY("ingame_friends") std::int32_t ingameFriends = 0;
    KEY("ingame_links") std::int32_t ingameLinks = 0;
    KEY("clan_rank") std::string clanRank;
    KEY("cash_spent") std::int64_t cashSpent = 0;
    KEY("cash_received") std::int64_t cashReceived = 0;
    KEY("gold_spent") std::int64_t goldSpent = 0;
    KEY("gold_received") std::int64_t goldReceived = 0;
    KEY("crystals_spent") std::int64_t crystalsSpent = 0;
    KEY("crystals_received") std::int64_t crystalsReceived = 0;
    std::string aaid; ///< by which advertisers know the device
    std::string server;
    KEY("server_ind") std::int32_t serverInd = 0;
    KEY("time_server") std::int64_t timeServer = 0;
    KEY("time_sdm_l") std::int64_t timeSdmL = 0; ///< the device's time when the server was last probed
    KEY("time_sdm_s") std::int64_t timeSdmS = 0; ///< and what the server's clock said
    KEY("time_delta") double timeDelta = 0;      ///< how far the device's clock is ahead of the server's, in seconds
    KEY("tweak_ver") std::int32_t tweakVer = 0;
    KEY("rev_server") std::string revServer;
    KEY("vol_level") float volLevel = 0;        ///< from 0 to 1
    KEY("test_user") std::int32_t testUser = 0; ///< see AnalyticsDataManager::TestUserVal
    KEY("dev_caps") std::string devCaps;        ///< "m:2 p:5 y:2016 d:SM-G930F"
    KEY("days_since_first_game") std::int32_t daysSinceFirstGame = 0;
    KEY("atlas_resets") std::int32_t atlasResets = 0;
    std::string bid; ///< of the program, for its shop
    KEY("mem_warns") std::int32_t memWarns = 0;
    KEY("mem_warns_size") std::int32_t memWarnsSize = 0; ///< what the program had at the last one, in bytes
    KEY("last_mission") std::string lastMission;
    KEY("event_contribution") std::int64_t eventContribution = 0;
    KEY("event_ids") std::vector<std::string> eventIds; ///< of the live events
    KEY("connect_type2") std::string connectType2;      ///< "NotReachable", "CarrierDataNetwork" or "LocalAreaNetwork"
    KEY("time_up") std::int64_t timeUp = 0;             ///< since the device was switched on, in microseconds
    KEY("time_dev") std::int64_t timeDev = 0;
    KEY("chat_theme") std::int32_t chatTheme = 0; ///< 1 dark, 2 light, 0 not known
    KEY("bg_count") std::int32_t bgCount = 0;     ///< how often the program was in the background, and for how many seconds
    KEY("bg_time") double bgTime = 0;
    KEY("last_tutorial_step") std::string lastTutorialStep;
    KEY("pvp_shield_remaining") double pvpShieldRemaining = 0; ///< in seconds
    KEY("medal_mask") std::int64_t medalMask = 0;              ///< a bit for each crown
    KEY("medal_count") std::int32_t medalCount = 0;
    KEY("current_hero_points") std::int64_t currentHeroPoints = 0;
    KEY("current_crystals") std::int64_t currentCrystals = 0;
    KEY("arena_cash_pot") std::int64_t arenaCashPot = 0;
    KEY("arena_cash_pot_max") std::int64_t arenaCashPotMax = 0;
    KEY("engine_version") std::string engineVersion;
    KEY("battle_pass") bool battlePass = false;
    KEY("gold_pass") bool goldPass = false;
    std::string store;
    KEY("user_sampling_assignment") std::int64_t userSamplingAssignment = 0; ///< 0 to 99: see SessionData::CanLogEvent
    KEY("experiment_sampling_assignment") std::vector<std::int64_t> experimentSamplingAssignment;
    KEY("experiment_names") std::vector<std::string> experimentNames;
    KEY("experiment_groups") std::vector<std::string> experimentGroups;
    KEY("experiment_list") std::vector<std::string> experimentList; ///< "name:group"
    KEY("experiment_msg_keys") std::vector<std::string> experimentMsgKeys;
    KEY("experiment_msg_vals") std::vector<std::string> experimentMsgVals;
    KEY("session_counter") std::int64_t sessionCounter = 0;
    KEY("session_time") double sessionTime = 0;    ///< of this session, in seconds
    KEY("in_app_time") double inAppTime = 0;       ///< of all sessions, in seconds
    KEY("notif_allowed") std::string notifAllowed; ///< "ClanAlerts,OfferAlerts"
    KEY("app_language") std::string appLanguage;
    KEY("screen_width") std::int32_t screenWidth = 0;
    KEY("screen_height") std::int32_t screenHeight = 0;
    KEY("adjust_network") std::string adjustNetwork;
    KEY("adjust_tracker_token") std::string adjustTrackerToken;
    KEY("adjust_tracker_name") std::string adjustTrackerName;
    KEY("adjust_campaign") std::string adjustCampaign;
    KEY("adjust_adgroup") std::string adjustAdgroup;
    KEY("adjust_creative") std::string adjustCreative;
    KEY("adjust_click_label") std::string adjustClickLabel;

    bool operator==(const UserProperties&) const = default;
};

/// Asked before each event that is sent, and when a session is saved, in no particular order. What a source leaves alone keeps its value.
/// One that throws costs only itself.
class UserPropertySource
{
public:
    using Fill = void (*)(UserProperties& user);
    explicit UserPropertySource(Fill fill);

    static void AskAll(UserProperties& user);
};
