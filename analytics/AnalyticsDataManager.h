// AnalyticsDataManager.h: what players do, told to us, so that we see where they get stuck and what they like.
//
//     AnalyticsDataManager::Instance()->LogCurrencySpent({.purchase = "perkUpgrade", .currencyUsed = before.GetDeltas(), .itemRank = 2});
//
// Each kind of event is reported by a part of the players only, and nothing leaves before the player has agreed: see ConsentGate.h.
// None of these functions throws: a game goes on without its analytics.
#pragma once

#include <optional>

#include "analytics/SessionData.h"
#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Hook.h"
#include "server/ServerProbe.h"

class RequestHandle;
class Transform;
class UIElement;
enum class ClientDataIndex : std::int32_t;
struct Attribution;
struct FlowEvent;

/// What he owned of each currency before he bought something.
class PurchasePreCommodities
{
public:
    /// As things are now.
    static PurchasePreCommodities PrepareForPurchase();
    /// What has gone since then, by the names that we report: {"gold": 50}. Below zero for what came; without what stayed.
    EventTable GetPurchaseDeltas() const;

private:
    Map<std::string, std::int64_t> amounts;
};

/// Where a boss of a raid was found.
enum class RaidBossDiscoveryLocation : std::int32_t { purchased = 0, arena = 1, campaign = 2, pvp = 3 };

class AnalyticsDataManager final : public MonoSingletonAuto<AnalyticsDataManager>, public IGameFlow
{
    REFLECTED_OBJECT(AnalyticsDataManager)

public:
    // ---- What events tell

    /// Where in the menus the player is: "map/armory|Root/Dialog|Root/Panel/Button|data". Empty without menus.
    static std::string BuildContextInformation(const Transform* place = nullptr, std::string_view userData = {});
    static std::string BuildUIContextInformation(const UIElement* element, std::string_view userData = {});
    /// The screens on the way to the present one, by their names. Nothing if there are no menus.
    static inline Hook<std::optional<std::vector<std::string>>()> modeStack{[] { return std::optional<std::vector<std::string>>(); }};

    /// Of rewards such as "commodityCash:100". Nothing if there are none.
    static std::optional<EventTable> BuildRewardTable(const std::vector<std::string>& rewards);
    /// The levels of the weapons among them.
    static std::optional<EventTable> BuildRewardLevelTable(const std::vector<std::string>& rewards);
    /// The name by which a card is reported: "gold" for "commodityHard".
    static std::string RemapFriendlyIdToName(std::string_view friendlyId);

    // ---- Money, rewards and offers: EconomyEvents.cpp

    struct CurrencySpent {
        std::string purchase;         ///< "perkUpgrade"
        EventTable currencyUsed = {}; ///< from PurchasePreCommodities
        std::int32_t quantityPurchased = 0;
        std::string context = {};
        std::string weaponId = {};
        std::string partId = {};
        std::string perkId = {};
        std::string gearId = {};
        std::int32_t timeUpgrade = 0; ///< in seconds
        std::int32_t timeSkipped = 0;
        std::int32_t perkPoints = 0;
        std::int32_t goldSlot = 0;
        std::int32_t goldLevel = 0;
        float goldBoost = 0;
        std::int32_t itemRank = 0;
        std::int32_t itemLevel = 0;
        std::string offerId = {}; ///< "id;...;amount"
    };
    void LogCurrencySpent(const CurrencySpent& spent);

    struct StoreInteraction {
        std::string context = {};
        double timeSpent = 0; ///< in seconds
        std::vector<std::string> outcome = {};
        std::string storeType = {};
    };
    void LogStoreInteraction(const StoreInteraction& interaction);
    void LogTopStripTap(const std::string& type);

    struct Offer {
        std::string offerType = {};
        std::string offerId = {};
        std::string outcome = {}; ///< only of popups
        std::optional<EventTable> reward = {};
        std::string context = {};
    };
    void LogOfferShow(const Offer& offer);
    void LogOfferPopup(const Offer& offer);
    void LogOfferDeclined(const std::string& offerType, const std::string& outcome);

    struct ReceivedItem {
        std::optional<EventTable> reward = {};
        bool adBoosted = false;
        std::string reason = {};
        std::string context = {};
        std::optional<EventTable> rewardLevels = {}; ///< only for LogReceiveItem
    };
    void LogReceiveItem(const ReceivedItem& item);
    void LogReceiveItemDailyReward(const ReceivedItem& item, std::int64_t dayIndex, std::int64_t minutesSinceAvailable);
    void LogReceiveItemStarBar(const ReceivedItem& item, std::int64_t regionIndex, std::int64_t starIndex);

    struct ReceivedRaidBoss {
        std::string raidCode = {};
        std::int32_t level = 0;
        std::int32_t slot = 0;
        std::int64_t timeFound = 0;
        bool visible = false;
        RaidBossDiscoveryLocation location = RaidBossDiscoveryLocation::purchased;
        std::string context = {};
    };
    void LogReceiveItemRaidBoss(const ReceivedRaidBoss& boss);

    struct ReceivedItemPvp {
        std::optional<EventTable> reward = {};
        EventTable currencyUsed = {};
        std::string context = {};
        std::int32_t timeSkipped = 0;
    };
    void LogReceiveItemPvp(const ReceivedItemPvp& item);

    struct SupplyDrop {
        std::optional<EventTable> reward = {};
        std::string supplyType = {}; ///< "epic" or "non-epic"
        std::int32_t supplyQueued = 0;
        float timeAfter = 0;
        std::string context = {};
        std::int32_t supplyNumber = 0;
    };
    void LogSupplyDrop(const SupplyDrop& drop);

    struct MissingResource {
        std::string resourceType = {};
        std::string outcome = {};
        float needed = 0;
        float had = 0;
        std::string context = {};
    };
    void LogOutOfResource(const MissingResource& missing);

    struct MissingEnergy {
        std::string energyType = {};
        std::vector<std::string> outcome = {};
        float needed = 0;
        float had = 0;
        std::string context = {};
    };
    void LogOutOfEnergy(const MissingEnergy& missing);
    void LogCantAffordUpgrade(const std::string& upgradeId, std::int64_t cashShortfall);
    void LogCantAffordOutcome(const std::string& outcome);

    // ---- Missions, screens and the way into the game: PlayEvents.cpp

    /// What a mission's end tells. Whoever knows something adds it before one of the four complete events, which empty it.
    static inline Global<EventTable> missionCompleteDic;

    /// Without a table nothing is sent, but the mission's time begins.
    void LogMissionStart(const std::optional<EventTable>& start);
    void LogMissionCompleteSingle();
    void LogMissionCompletePvp();
    void LogMissionCompleteArena();
    void LogMissionCompleteEvent();

    void LogModeChange(const std::string& oldMode, const std::string& newMode);
    void LogGameFlow(const FlowEvent& event);

    void LogTutorialComplete(const std::string& stepName);
    void LogTutorialStarted(const std::string& stepName);
    void LogOnboarding(const std::string& type, const std::string& action, const std::string& stage);

    void LogPVPMatchMaking(const std::string& type, const std::string& info, std::int32_t secondsTaken);
    void TrackTaunt(std::string_view tauntId);
    void ResetPvpTaunts();
    void LogPVPTaunts();

    struct ChallengeReward {
        std::int32_t pointsThreshold = 0;
        std::string reward = {};
        std::string rewardVip = {};
        std::string season = {};
    };
    void LogChallengeRewardMet(const ChallengeReward& met);

    struct CompletedChallenge {
        std::string challengeSet = {};
        std::string challenge = {};
        std::int32_t pointsReceived = 0;
        std::int32_t totalPoints = 0;
        std::int32_t triggerValue = 0;
        std::int32_t dayOfSeason = 0;
        std::int32_t timeElapsed = 0;
    };
    void LogChallengeComplete(const CompletedChallenge& completed);

    void LogShowRegionDownloadUI(const std::string& regionId);
    void LogShowNewRegionUnlocked(const std::string& regionId);
    void LogRegionDownloadFailed(const std::string& regionId, const std::string& failure);
    void LogRegionDownloadSuccess(const std::string& regionId);
    void LogPinTouchAfterRegionDownload(const std::string& regionId, const std::string& missionType);

    struct DlcEvent {
        std::string state = {};
        std::string message = {};
        bool nonPatch = false;
        float time = 0;
        std::string extra = {};
    };
    void LogDlcEvent(const DlcEvent& event);

    /// Once the player is logged in. Only a first launch is an event.
    void LogFirstLaunch(bool isFirstLaunch);
    void LogPlatformSignUp(const std::string& context);
    void LogDeviceLinked(const std::string& context);
    void LogPreDeviceLinked();
    static void LogBlockedDevice();
    static void LogBlockedProfile(const std::string& profileId);

    // ---- Advertisements, news, friends, cartels and consent: SocialEvents.cpp

    void LogAdEvent(const std::string& zoneId);
    void LogAdWatchedEvent(bool didStart, const std::string& context);
    void LogAdReturnedEvent(const std::string& outcome);
    // The next go into the session's own event.
    void LogAdRequested(std::string_view network);
    void LogAdStarted(std::string_view network);
    void LogAdSeen(std::string_view network);
    void LogAdClicked(std::string_view network);
    void LogAdUnfilled(std::string_view network);
    void LogAdSeenWhy(std::string_view zone);
    void LogXpromoMap(const std::vector<std::string>& shown);
    void LogXpromoPopup(const std::vector<std::string>& shown);
    void LogXpromoFollowed(const std::string& followed);
    /// Clicks that follow belong to news that were opened in the same way.
    void LogNewsFeed_Opened(bool automatic);
    void LogNewsFeed_Clicked(std::string_view articleId);
    void LogNewsFeed_Followed(std::string_view articleId);
    void LogInbox_Clicked(std::string_view actionId);
    void LogTicker_Clicked(std::string_view tickerId);

    struct SocialEvent {
        std::string eventType = {}; ///< "friendLinkCreate"
        std::optional<std::vector<std::string>> targetIds = {};
        std::string senderId = {};
        std::string giftSent = {};
    };
    void LogSocialEvent(const SocialEvent& event);

    struct ClanChange {
        std::string oldClanId = {};
        std::string newClanId = {};
        std::string action = {}; ///< "join", "leave", "kick", "kicked" or "create"
        std::string actingUserId = {};
        std::int64_t membershipDuration = 0;
    };
    void LogClanChange(const ClanChange& change);

    void LogGdprPopupShown();
    void LogGdprPopupAccepted(std::int32_t termsViews, double seconds);
    void LogRateGame(const std::string& outcome, const std::string& context);
    void LogFeedbackEvent(const std::string& message);
    /// By which the player came into the game.
    static void NotificationOpened(const std::string& type, const std::string& context);
    static inline Global<std::string> openedType;
    static inline Global<std::string> openedContext;

    // ---- What user properties come from: UserPropertyFeeders.cpp

    static void UpdateNotifyFlags(std::int32_t flags, const std::string& pushId);
    static void UpdateSocialProperties(const std::string& userId, const std::string& provider);
    static void UpdateAdjustProperties(const Attribution& attribution);
    static void AtlasCountUpdate();
    static void MemWarnsUpdate(std::int32_t size);
    static void SetLastMission(const std::string& mission);
    /// Kept between runs.
    static void SetLastTutorial(const std::string& step);
    /// Texts that an experiment replaces by others.
    void UpdateMsgKeyRemaps(const std::vector<std::string>& keys, const std::vector<std::string>& values);

    // ---- Sessions. One begins with the player's login and ends with the next boot, or once nothing has happened for a while.

    Task<> OnBootStart(int bootCount) override;
    Task<> OnEarlyTweakLoaded() override;
    Task<> OnProfileReady(int bootCount) override;
    void OnScheduleRestart(const RestartReason& reason) override;

    /// Another player comes.
    void OnProfileChanging();
    /// What was just counted mustn't be lost: the session is stored in the next frame.
    void ForceSessionSave();

    /// The present one. It may not have started.
    SessionData& Session() { return *sessionData; }
    /// Whether there is a player whose doings count now.
    static bool SafeToLog();
    /// Before the player is known, and during a boot.
    static bool IsPaused();
    /// Seconds of the present session, or 0 if there is none.
    double TotalSessionTime() const;

    void OnCreate() override;
    void EachFrame() override;
    void WhenPaused(bool paused) override;
    void WhenQuitting() override;

    // ---- What the server keeps for us of each player

    /// Empty if there is nothing.
    static std::string GetClientData(ClientDataIndex place);
    static std::shared_ptr<RequestHandle> SetClientData(ClientDataIndex place, std::string text);

    /// The attribution service learns of each milestone once, on whatever device the player reaches it. Names are those of
    /// ZubAdjustManager::EventInds. Null if he had reached all before.
    static std::shared_ptr<RequestHandle> UpdateUACEvents(const std::vector<std::string>& names);
    /// With all that MilestoneSources know, as after each mission.
    static std::shared_ptr<RequestHandle> UpdateMissionUACEvents();

    // ---- What events and properties share

    // How often, and for how many seconds, the program was in the background.
    static inline Global<std::int32_t> backgroundCount = 0;
    static inline Global<double> backgroundSeconds = 0;

    /// The server's time once there is a player, before that the device's.
    static DateTime GetServerTime();
    /// Whole seconds since 1970; half a one goes to the even neighbour.
    static std::int64_t UnixTime(DateTime time);
    /// Bits: 1 for one of our testers, 4 for a player from whom some features are hidden.
    static std::int32_t TestUserVal();

    /// Lines about analytics themselves, for the remote log.
    static void LogInfo(std::string_view line);
    static void LogWarning(std::string_view line);
    static void LogError(std::string_view line);
    /// Within a catch.
    static void LogException();

    /// Sends an event if this player reports its kind. The function fills the table: SendEvent(kind, name, [&](EventTable& event) { ... });
    template<class Fill>
    void SendEvent(EventIndexes kind, std::string_view name, Fill fill)
    {
        try {
            if (!sessionData->CanLogEvent(kind))
                return;
            fill(*SessionData::eventProps);
            sessionData->DoLogEvent(name);
        } catch (...) {
            LogException();
        }
    }

private:
    void LogMissionComplete(EventIndexes kind, std::string_view name);
    void LogRegion(EventIndexes kind, std::string_view name, const std::string& regionId);
    /// Counts it also while nothing is logged.
    void Count(TypeCounter& counter, std::string_view id);

    Task<> StartSession();
    /// False if there is no session now.
    bool FillSession(const std::string& userId);
    void EndSession();
    /// The present one ends, and a new one begins.
    Task<> ForceSendSession();
    /// What was told of a player who may not be the next one.
    static void ForgetPlayer();
    void TakeSettings();
    /// One that the program's end has cut off.
    void SendSavedSession(const std::string& userId);
    void UpdateSessionTime(DateTime now, double seconds);
    void SaveNow();

    /// What the complete events compare with.
    struct MissionStart {
        ProbedClocks clocks;
        std::int64_t uptime = 0; ///< in microseconds
        std::int32_t backgroundCount = 0;
        double backgroundSeconds = 0;
    };
    MissionStart missionStart;
    std::vector<EventTable> gameFlowBuf; ///< those that came before there was a session
    TypeCounter tauntData;
    std::string adContext; ///< of the advertisement that was watched last
    std::int32_t adCount = 0;

    /// Tasks that wait hold the session that they began with.
    std::shared_ptr<SessionData> sessionData = std::make_shared<SessionData>();
    std::string lastProfileId;      ///< of the session before
    double lastSessionDuration = 0; ///< in seconds; 0 once the server knows of it

    bool isManagerPaused = true;
    bool firstLaunchReached = false; ///< the boot has told of the login, without which no session ends by itself
    bool isAppBackgrounded = false;
    DateTime appBackgroundStartTime{}; ///< these four by GetServerTime
    DateTime lastUpdateTime{};
    DateTime lastTouchTime{};
    std::optional<DateTime> sessionLastSaveTime; ///< nothing: it is due

    std::int32_t sessionIdleTimeoutTime = 900; ///< in seconds, like the next
    std::int32_t saveDataSaveRate = 60;
    bool saveOnBg = true;
    bool saveOnQuit = true;
    std::int32_t maxModeChanges = 32;
};

/// Who knows milestones of a player names all that he has reached:
///     const MilestoneSource regions([](std::vector<std::string>& names) { ... });
class MilestoneSource
{
public:
    using Name = void (*)(std::vector<std::string>& names);
    explicit MilestoneSource(Name name);
};
