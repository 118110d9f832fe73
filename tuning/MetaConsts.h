// MetaConsts.h: the numbers and texts by which the server tunes the whole game: "Tweak….JSON".
//
//     const float health = MetaConstsManager::metaConsts->playerHealth;
#pragma once

#include "engine/GlobalState.h"
#include "server/ServerTime.h"
#include "tuning/MetaABTest.h"

class IDataFileProvider;

/// The names are those of the server's file. What it doesn't name keeps the value that it has here.
struct MetaConsts {
    REFLECTED(MetaConsts)

    std::int32_t tweakVersion = 0;
    std::int32_t bootTweakVersion = 0;
    std::string revServer;
    std::int32_t svrUrlInd = 0; ///< which of the server's addresses the next run takes; negative for the next one: see GameServer
    bool loadingParallax = false;
    bool loadingGame = false;
    std::int32_t loadingGameTriggerMB = 0;
    float loadingGameCashPerSecond = 0;
    std::string defaultRegion; ///< of a player who hasn't chosen one
    std::int32_t numRegions = 0;
    std::vector<std::string> renameCost; ///< "commodityHard:1"; free if empty
    std::int32_t renameCoolDownMins = 0;
    std::int32_t languageTextEntryMaxWordLength = 0;      ///< of a word that a player types
    std::vector<std::string> languageSortedAvailableList; ///< their names, in the order in which they are offered
    std::vector<std::string> profileStartingCards;
    std::vector<std::string> enterpriseExtraCards;

    // Cartels
    std::int32_t cartelMaxMembers = 0;
    std::vector<bool> cartelLeaderPermit; ///< what each rank may do, by the number of the permit
    std::vector<bool> cartelCoLeaderPermit;
    std::vector<bool> cartelElderPermit;
    std::vector<bool> cartelMemberPermit;
    std::int32_t cartelMaxNameLength = 0;
    std::int32_t cartelMaxNameLength_Zub = 0; ///< for our own people
    std::int32_t cartelMaxMottoLength = 0;
    std::int32_t cartelMaxSearchLength = 0;
    std::string cartelCostToCreate2;
    std::int32_t cartelCreateMinPlayerTrophy = 0;
    std::int32_t cartelCreateMaxPlayerTrophy = 0;
    std::int32_t cartelCreateMinTrophyStep = 0;
    std::int32_t cartelMemberUpdateMinutes = 0;
    std::int32_t cartelMinHeroLevel = 0;
    std::vector<std::string> cartelIconColours; ///< "FF8000": red, green and blue
    std::int32_t cartelIconBackgroundCount = 0;
    std::int32_t cartelIconForegroundCount = 0;
    std::int32_t cartelEditTypeBlockInDays = 0;
    std::int32_t cartelEditMinTrophiesBlockInDays = 0;
    std::int32_t cartelMaxClipboardSize = 0;

    // Chat
    std::int32_t chatCartelMessagesRefresh_IntervalMin = 0; ///< seconds between polls; what brings nothing adds Delta, up to Max
    std::int32_t chatCartelMessagesRefresh_IntervalMax = 0;
    std::int32_t chatCartelMessagesRefresh_IntervalDelta = 0;
    std::int32_t chatCartelMaxMessageCount = 0;
    std::int32_t chatGlobalMessagesRefresh_IntervalMin = 0;
    std::int32_t chatGlobalMessagesRefresh_IntervalMax = 0;
    std::int32_t chatGlobalMessagesRefresh_IntervalDelta = 0;
    std::int32_t chatGlobalMaxMessageCount = 0;
    std::int32_t chatGlobalRoomType = 0; ///< 1 for the global room, 2 for that where cartels recruit, others for none
    std::int32_t chatCartelRecruitMsgCooldown = 0;
    std::int32_t chatSeekCartelMsgCooldown = 0;
    std::int32_t chatMaxMessageLength = 0;
    std::int32_t chatMaxMessageLength_Zub = 0;
    std::int32_t chatMaxPlayerNameWidth = 0; ///< on the screen; 0 for any
    std::int32_t chatNewPostCheck_IntervalMin = 0;
    std::int32_t chatNewPostCheck_IntervalMax = 0;
    std::int32_t chatNewPostCheck_IntervalDelta = 0;
    std::int32_t chatLifetimeBanMinDays = 0;
    float chatCartelDelayBetweenHelpRequests = 0;
    float chatMaximumMessageTextHeight = 0; ///< longer texts are cut
    std::int32_t chatPMMaxRoomCount = 0;
    std::int32_t chatPMMaxMessageCount = 0;
    std::int32_t chatPMMaxMessageLength = 0;
    std::int32_t chatPMMaxMessageLength_Zub = 0;
    std::int32_t chatPMMessagesRefresh_IntervalMin = 0;
    std::int32_t chatPMMessagesRefresh_IntervalMax = 0;
    std::int32_t chatPMMessagesRefresh_IntervalDelta = 0;
    std::int32_t chatDirectPMHideDays = 0; ///< after the first login, in which there are no direct messages
    std::int32_t chatDirectPMRestrictDays = 0;
    std::int32_t chatMaxMuteUsers = 0;
    std::int32_t chatMaxSnapshotNameLength = 0;
    std::int32_t chatTranslateEnabled = 0;               ///< 1 for everybody, 2 for those who have paid or may, others for nobody
    std::vector<std::string> chatTranslateRegionEnabled; ///< codes of the regions
    std::int32_t chatRecruitMaxInvites = 0;
    std::int32_t chatRecruitMaxInvitesTimeSeconds = 0;
    float bragChatVisibleTimeout = 0; ///< in seconds
    bool chatAbuseReportEnabled = false;
    bool chatAbuseCheckConfirm = false;
    std::int32_t chatAbuseCooldown = 0;
    std::int32_t chatAbuseDailyQuota = 0;
    std::vector<std::string> chatAbuseCategories; ///< endings of the keys of their texts

    // Inbox and news
    std::int32_t inboxNewPostCheck_IntervalMin = 0; ///< in seconds, as for the chat
    std::int32_t inboxNewPostCheck_IntervalMax = 0;
    std::int32_t inboxNewPostCheck_IntervalDelta = 0;
    float inboxUnreadMessageLifetime = 0; ///< in days, like the next three
    float inboxReadMessageLifetime = 0;
    float inboxUnreadNewsMessageLifetime = 0;
    float inboxReadNewsMessageLifetime = 0;
    bool inboxClientCheckMsgCriteria = false; ///< whether the client judges who sees a message
    float newsTimeLimitedMissionDuration = 0;

    // Player names
    std::int32_t playerMaxNameLength = 0;
    std::int32_t playerMaxNameLengthAdmin = 0;
    std::int32_t playerProfilePromptXPLevel = 0; ///< from which on a player is asked for a name
    std::vector<std::string> nameBlackListCodes; ///< "0600,06FF": ranges of characters that no name may have

    // Store overlays and rate data
    std::vector<std::string> purchaseOverlays; ///< friendly id of an item, then "0" great deal, "1" best deal, "2" twice as much
    std::string rateDataUrl;
    std::int32_t rateDataMaxAge = 0;
    std::int32_t rateDataTimeout = 0;

    // Dynamic offers
    std::string dynamicOfferStarterOfferExperiment;
    std::string dynamicOfferZone2OfferExperiment;
    std::int32_t dynamicOfferAvailabilityHours = 0;
    std::int32_t dynamicOfferRepeatHours = 0;
    std::int32_t dynamicOfferCooldownMinutes = 0;                ///< between two offers
    std::vector<std::int32_t> dynamicOfferCooldownRegionMinutes; ///< in place of those minutes, by the highest region that is open
    std::int32_t dynamicOfferConsecutiveDeathsCooldownReset = 0; ///< after so many the next offer may come at once
    float dynamicOfferRemoteContentCacheTimeout = 0;
    std::int32_t dynamicOfferLowCash = 0; ///< below which the player is short of it
    std::int32_t dynamicOfferLowHard = 0;
    bool dynamicOfferDisableBootOffer = false;
    std::vector<std::string> dynamicOfferRepeatCounts; ///< "type:count"
    std::int32_t dynamicOfferCacheVersion = 0;         ///< another one makes devices forget the offers that they have stored

    // Offer types and sale hints
    std::vector<std::string> offerTypes_MET_Hard; ///< the types of offer that each shop shows
    std::vector<std::string> offerTypes_MET_Cash;
    std::vector<std::string> offerTypes_MET_Consumables;
    std::vector<std::string> offerTypes_MET_SpecialOffers;
    std::vector<std::string> offerTypes_MET_Gacha;
    std::vector<std::string> offerTypes_InGame_SlowMo;
    std::vector<std::string> offerTypes_InGame_Scanner;
    std::vector<std::string> offerTypes_InGame_SuperCharge;
    std::vector<std::string> offerTypes_MET_Hard_v2;
    std::vector<std::string> offerTypes_MET_Cash_v2;
    std::vector<std::string> offerTypes_InGame_SlowMo_v2;
    std::vector<std::string> offerTypes_InGame_Scanner_v2;
    std::vector<std::string> offerTypes_InGame_SuperCharge_v2;
    std::vector<std::string> saleHintDates_Hard; ///< in pairs: the start and the end of a sale
    std::vector<std::string> saleHintDates_Cash;
    std::vector<std::string> saleHintDates_SpecialOffers;
    std::vector<std::string> saleHintDates_Gacha;
    std::vector<std::string> saleHintDates_Consumables;
    std::vector<std::string> saleHintDates_VIP;

    // Gacha and spending
    MetaABTestBool gachaShowChance;
    std::vector<std::string> gachaSupplyDropNormalPIDs; ///< ids of purchases, by region
    std::vector<std::string> gachaSupplyDropEpicPIDs;
    std::int32_t commodityCashSpendTrigger = 0; ///< who spends that much within so many minutes may get an offer
    std::int32_t commodityCashSpendTime = 0;
    std::int32_t commodityHardSpendTrigger = 0;
    std::int32_t commodityHardSpendTime = 0;
    bool debugSubsMenu = false;

    // Storage and content contexts
    std::vector<std::string> contentContexts;
    std::string storageTempDir;
    std::string storageCacheDir;

    // Notifications
    std::vector<std::string> comebackNotifText; ///< keys of texts, each for so many days of absence
    std::vector<float> comebackNotifDays;
    std::vector<std::string> serverNotifsText;     ///< keys of texts, by the number of the notification's bit
    std::int32_t serverNotifsEnabled = 0;          ///< 0 for none
    std::vector<std::int32_t> serverNotifsUIOrder; ///< the numbers of the bits
    std::int32_t defaultNotifFlags = 0;            ///< of a profile that has none of its own
    bool notifLogging = false;
    bool notifStats = false;
    float pvpChestForgotNotifHours = 0;
    std::int32_t clanChestNotifEnabled = 0;
    std::int32_t starNagNotifEnabled = 0;
    std::int32_t notifAskFirstAfterSupplyDrops = 0;
    std::int32_t notifAskThenEverySupplyDrops = 0;
    std::int32_t notifAskUntilSupplyDrops = 0;
    float notifDailyLoginRemindHours = 0;
    bool notifAddTitles = false;
    bool enableFBaseNotif = false;
    bool enableFBaseTopicCache = false;
    std::int32_t qtNotifWeekdayStartTime = 0; ///< these eight in seconds, from midnight or between two
    std::int32_t qtNotifWeekdayEndTime = 0;
    std::int32_t qtNotifWeekdayReleaseTime = 0;
    std::int32_t qtNotifWeekdayReleaseGapTime = 0;
    std::int32_t qtNotifWeekendStartTime = 0;
    std::int32_t qtNotifWeekendEndTime = 0;
    std::int32_t qtNotifWeekendReleaseTime = 0;
    std::int32_t qtNotifWeekendReleaseGapTime = 0;
    std::int32_t qtNotifPriorityEnergy = 0;
    std::int32_t qtNotifPriorityPvPChestReady = 0;
    std::int32_t qtNotifPriorityPvPChestForgot = 0;
    std::int32_t qtNotifPriorityLootDropChest = 0;
    std::int32_t qtNotifPriorityWeaponUpgrade = 0;
    std::int32_t qtNotifPriorityComeback = 0;
    std::int32_t qtNotifPriorityDailyLogin = 0;
    std::int32_t qtNotifPriorityArenaPotFull = 0;

    // Loot drops, gear, perks and squads
    std::int32_t lootDropTime = 0; ///< in seconds
    bool lootDropShowAsToast = false;
    std::vector<std::string> gearVisibleSlots;
    std::string gearCardGroupSortFields; ///< "L|N|R": by level, name or rarity
    std::vector<std::string> gearHiddenCards;
    std::vector<std::string> gearVisibleBuffs;
    std::vector<std::string> perkHiddenCards; ///< friendly ids of those that are shown only to who has them
    std::string perkCardGroupSortFields;
    std::vector<std::int32_t> perkSlotUnlockGearRatings; ///< by slot
    std::vector<std::string> squadHiddenCards;           ///< like the perks
    std::string squadCardGroupSortFields;

    // Save pop-ups
    bool savePopupsEnabled = false;
    bool savePopupAfterLevelUp = false;
    std::vector<std::int32_t> savePopupAtLevelUps;
    std::int32_t savePopupLevelIncrement = 0;
    std::int32_t savePopupEverySupplyDrops = 0;
    float savePopupIntervalHours = 0; ///< at least, between two

    // Role permits
    std::int64_t permit0F = 0;    ///< of ordinary players: one bit for each thing that a role may do
    std::int64_t permit4730F = 0; ///< the others by the number of the role
    std::int64_t permit6307F = 0;
    std::int64_t permit5148F = 0;
    std::int64_t permit8514F = 0;

    // Hard-currency tables
    std::vector<std::int32_t> timeToHard; ///< pairs, as PieceWiseLinear reads them: seconds, or an amount, and what they cost
    std::vector<std::int32_t> timeChestToHard;
    std::vector<std::int32_t> coolTimeToHard;
    std::vector<std::int32_t> cashToHard;
    std::vector<std::int32_t> goldToHard;
    std::vector<std::int32_t> oilToHard;
    std::vector<std::int32_t> elixirToHard;
    std::vector<std::int32_t> medalToHard;
    std::int32_t freeUpgradeTime = 0; ///< in seconds; to skip less costs nothing

    // Option links and app rating
    std::string appUpdateURL;
    std::string optionsURL_Dev;
    std::string optionsURL_Facebook;
    std::string optionsURL_FAQs;
    std::string optionsURL_Forums;
    std::string optionsURL_Instagram;
    std::string optionsURL_Legal;
    std::string optionsURL_Mobcrush;
    std::string optionsURL_PrivacyPolicy;
    std::string optionsURL_Reddit;
    std::string optionsURL_TermsOfService;
    std::string optionsURL_AdNetworkPartners;
    std::string optionsURL_Twitch;
    std::string optionsURL_Twitter;
    std::string optionsURL_Updates;
    std::string optionsURL_YouTube;
    std::string options_FacebookApp;
    std::string options_ReportEmail;            ///< an address
    std::string optionsURL_ZenDeskReport;       ///< a template
    std::int32_t optionsHAS_VisibilityMask = 0; ///< bit 0 shows the help centre
    float optionsSSDuration = 0;
    bool options_FacebookLike = false;
    std::string optionsURL_SubsActive_Android; ///< may hold "<SUBID>"
    std::string optionsURL_SubsInactive_Android;
    std::string appRateURL;
    std::string appRateLeiaURL;
    std::int32_t appFeedbackLimit = 0; ///< the most characters; 0 for any number

    // Device capabilities and fonts
    std::vector<std::string> devCapsOverride; ///< "model|memory level|performance level"
    std::int32_t devCapsMemDefaultLevelMax = 0;
    std::int32_t devCapsPerfDefaultLevelMax = 0;
    std::int32_t devCapsMips = 0;
    std::vector<std::int32_t> devCapsData; ///< in threes: the year of a device, its memory level, its performance level
    std::int32_t devCapsLowMemID = 0;
    std::int32_t devCapsHighPPI = 0;
    std::int32_t deviceSettings_LowMemFSDivisor = 0;
    std::vector<std::string> deviceSettings_gameLODBiasLevels; ///< "level|bias"
    std::vector<std::string> deviceSettings_NoTouchPressure;
    bool dumpCardIcons_512 = false;
    bool dumpCardIcons_1Gb = false;
    bool warmupShaders = false;
    std::vector<std::string> fontFallback; ///< fonts by script
    float fontImgScale = 0;

    // Screens and widgets
    float uiSpinnerVisDelay = 0;                        ///< in seconds
    std::int32_t bragBlockerDuration_Generic = 0;       ///< in seconds
    std::vector<std::string> uiMissionGridVisibleTypes; ///< types of weapons, in the order of their slots
    std::vector<std::string> uiMissionSelectVisibleCampaignRegionsForDisplayONLY;
    std::int32_t uiMissionSelectBottomBarDuration_PromptBar = 0;
    std::int32_t uiMissionSelectBottomBarDuration_StarBar = 0;
    std::int32_t uiMissionMaxPlayableRegion = 0;
    std::vector<std::string> showIntroHashes;
    std::vector<std::string> cutsceneMissions;
    std::vector<std::string> uiModeCompatibilityOverridesH;
    std::vector<std::string> uiModeCompatibilityOverridesL;
    std::vector<std::string> uiMissionTypesSortedForDisplayONLY;
    std::int32_t uiMainMenuPanelTimer_Default = 0; ///< these two in seconds
    std::int32_t uiMainMenuPanelTimer_Score = 0;
    std::int32_t uiMissionsFailedBeforeFreeRetryAd = 0; ///< an advert is offered every so many missions; 0 for never
    std::int32_t uiMissionsCompletedBeforeDoubleRewardsAd = 0;
    bool uiNewsEnabled = false;
    std::int32_t uiBootNewsCheckTimeout = 0;           ///< in seconds
    std::int32_t uiPvPChestTimeReduceMinRemaining = 0; ///< in seconds
    bool uiCrownsEnabled = false;
    std::vector<std::string> uiEventEnemies;
    bool uiVIPEnabled = false;
    bool uiVIPEnabledZubOnly = false;
    bool uiVIPShowBadgeForPlayer = false;
    bool uiVIPShowBadgeForOthers = false;
    bool uiVIPAutoRefreshPerks = false;
    float uiVIPSubCheckPeriodInMinutes = 0;
    std::vector<std::string> uiVIPCharacterA;
    std::vector<std::string> uiVIPCharacterB;
    std::string vipOfferID_Default;
    float vipPopupRepeatDays = 0;
    std::int32_t vipPopupRepeatMissionsPlayed = 0;
    bool uiWeaponSkinsEnabled = false;
    std::int32_t uiBlackSpotMask = 0; ///< features that players with a black spot don't have
    bool uiAllowCustomControls = false;
    std::int32_t uiEventMissionDuration_SuggestedCriteria = 0;
    bool uiShowWeaponLevels = false;
    std::string uiSkinOnlyPremiumWeaponsStartDate; ///< "31-1-2024": the first login of those whom it concerns
    bool uiEventMission_ShowGunBonusBreakdown = false;
    bool uiAllowC123 = false;
    std::string uiFallbackCharacter;
    std::string uiFallbackWeapon;                        ///< a friendly id
    std::vector<std::string> uiPointReticuleWeaponTypes; ///< need no dot where the player aims; without any, the HUD's template decides

    // Rewards, advert rewards, event boosts and renewals
    std::vector<std::string> filterRewardCards;          ///< beginnings of friendly ids that lists of rewards leave out
    std::vector<std::string> filterRewardCards_ForceIn;  ///< these are shown nevertheless
    std::vector<std::string> filterRewardCards_ForceOut; ///< and these aren't, whatever the others say
    float failMissionRewardPercent = 0;                  ///< a fraction of the cash
    std::int32_t winMissionAdvertHighRewards = 0;
    std::int32_t advertChestTimeReduce = 0; ///< in seconds, like the next
    std::int32_t advertChestTimeReduceB = 0;
    float pointsTargetEventBoostMult = 0;              ///< of the points
    std::int32_t pointsTargetEventBoostAdDuration = 0; ///< in minutes, like all of these
    std::int32_t pointsTargetEventBoostAdCooldown = 0;
    std::string pointsTargetEventBoostPurchaseCost; ///< "commodityHard:50"
    std::int32_t pointsTargetEventBoostPurchaseDuration = 0;
    std::int32_t subsHardRenewalDays = 0;
    std::vector<std::string> subsHardRenewalReward; ///< the first is "commodityHard:50"

    // Daily login and daily events
    std::vector<std::string> day2Rewards;
    std::vector<std::string> day3Rewards;
    std::vector<std::string> day4Rewards;
    std::vector<std::string> day5Rewards;
    std::vector<std::string> day6Rewards;
    std::vector<std::string> dailyLoginRewards; ///< one for each day
    std::vector<std::string> dailyLoginCosts;
    std::vector<std::string> dailyLoginCostsABGroup1;
    std::vector<std::string> dailyLoginCostsABGroup2;
    std::vector<std::string> dailyLoginModesSingle;
    std::vector<std::string> dailyLoginModesToAndFrom;
    MetaABTestBool dailyLoginEnabled;
    MetaABTestBool dailyLoginHideUpcomingRewards;
    MetaABTestBool dailyLoginCloseAfterCollect;
    MetaABTestBool dailyLoginAllowRewardChoice;
    std::string dailyLoginBlocksEventStartDate; ///< "31-1-2024": the first login of those whom it concerns
    std::int32_t debugDailyEventHour = 0;
    std::int32_t debugDailyEventDuration = 0;
    bool dailyEventPassthrough = false;
    bool dailyEventIgnoreCooldown = false;

    // Platform sign-in and social
    bool gameCenterAppPrompt = false;
    float gameCenterPostScoreTimeout = 0;
    bool silentRecoverEnabled = false;
    std::int32_t amazonLoginStrategy = 0;
    float amazonToastTimeout = 0;
    float amazonSignInTimeout = 0;
    bool showProfileStatusDialogToConnect = false;
    bool showProfileStatusDialogToDisconnect = false;
    std::vector<std::string> socialAchievements;
    std::vector<std::string> socialLeaderboards;

    // Assets and error retries
    std::vector<std::string> assetFallbacks;
    bool asyncLoading = false;
    std::vector<std::string> weaponFallbacks;   ///< "type:friendly id": a weapon to show where the right one is missing
    std::int32_t nullBundleDiagnosticLevel = 0; ///< 1 logs asset packs that can't be opened, 2 also lists their folder
    std::int32_t errMaxAutoRetries = 0;         ///< of a request, before the player is asked
    float errIconShowDelay = 0;                 ///< in seconds, before the network icon tells of a bad line
    float errAutoRetryPeriod = 0;               ///< in seconds; one retry in each is free
    bool errShowRetryRestart = false;

    // Invites and social rewards
    std::vector<std::string> rewardForRedeem;
    std::vector<std::string> rewardForInvite;
    std::int32_t inviteRewardAtLevel = 0;
    std::int32_t inviteCodeLength = 0;
    float inviteMediaWaitTimeout = 0;
    std::int32_t inviteEnabledSocialPlatformsMask = 0;
    std::string inviteAppLink;
    std::vector<std::string> facebookLoginReward;
    std::vector<std::string> facebookLikeReward;
    std::int32_t poslInd0 = 0;

    // Adverts, interstitials and loading screens
    bool enableVideoAd = false;
    bool enableVideoAd_512 = false;
    bool dumpResourcesVideoAd_1Gb = false;
    bool dumpResourcesVideoAd_512 = false;
    std::int32_t adDebugFlags = 0;
    bool adLoadApi = false;
    std::vector<std::string> adPlacementsRetailEarly;
    std::vector<std::string> adPlacementsRetail;
    std::vector<std::string> adPlacementsDevEarly;
    std::vector<std::string> adPlacementsDev;
    float availableAdDelay = 0; ///< in seconds: how long a button waits for its advert, and how often it asks
    float availableAdDelayFrequency = 0;
    bool adDelayWhenEnabled = false;
    bool interstitialsEnabled = false;
    std::int32_t interstitialsEnableAfterDays = 0;
    std::vector<std::string> interstitialsEnableAfterMission;
    std::int32_t interstitialsShowEveryN_Arena = 0;
    std::int32_t interstitialsShowEveryN_Campaign = 0;
    std::int32_t interstitialsShowEveryN_Event = 0;
    std::int32_t interstitialsShowEveryN_PvP = 0;
    std::vector<std::string> loadingScreenMap;

    // Inactivity, profile transfer, key chain, confirmations and input
    std::int32_t inactivityTimeOutSeconds = 0;
    bool profTransferEnabled = false;
    bool profTransferMakeBackup = false;
    std::int32_t profTransferSourceRoleMinLevel = 0;
    std::int32_t profTransferSourceRoleMaxLevel = 0;
    std::int32_t profTransferTargetRoleMinLevel = 0;
    std::int32_t profTransferTargetRoleMaxLevel = 0;
    std::vector<std::string> profTransferPeekList;
    bool keychainRecovery = false;
    bool keychainIDEnabled = false;
    std::vector<std::string> confirmationCommoditySpend; ///< "commodityHard:100": who spends more is asked whether he means it
    std::vector<std::int32_t> confirmationCommodityGoldSpendOptions;
    std::int32_t confirmationArchUnlockHexPrompt = 0;
    float swipeMinDragDistance = 0;
    float swipeMinSwipeDistance = 0;
    float swipeMinSwipeSpeed = 0;
    bool screenCaptureEnabled = false;
    bool oskEnablePreload = false;
    std::int32_t homeBaseMaxPossibleATK = 0;
    std::int32_t homeBaseMaxPossibleHP = 0;

    // Analytics
    std::vector<std::string> analyticsEventSampling; ///< "group:rate:target"
    float analyticsPulseTime = 0;                    ///< in seconds
    bool analyticsSaveOnBg = false;
    bool analyticsSaveOnQuit = false;
    std::int32_t analyticsPersistTime = 0;
    std::int32_t analyticsTimeoutTime = 0;
    std::int32_t analyticsMaxModeChanges = 0;
    std::vector<std::string> adjustSkips; ///< names of events that aren't sent

    // Experiment data
    MetaABTestString exp02Data; ///< texts whose meaning each feature knows
    MetaABTestString exp03Data;
    MetaABTestString exp04Data;
    MetaABTestString exp05Data;
    MetaABTestString exp06Data;
    MetaABTestString exp07Data;
    MetaABTestString exp08Data;
    MetaABTestString exp09Data;
    MetaABTestString exp10Data;
    MetaABTestString exp11Data;
    MetaABTestString exp12Data;
    MetaABTestString exp13Data;
    MetaABTestString exp14Data;
    MetaABTestString exp15Data;
    MetaABTestString exp16Data;
    MetaABTestString exp17Data;
    MetaABTestString exp18Data;
    MetaABTestString exp19Data;
    MetaABTestString exp20Data;
    MetaABTestString exp21Data;
    MetaABTestString exp22Data;
    MetaABTestString exp24Data;
    MetaABTestString exp25Data;
    MetaABTestString exp26Data;
    MetaABTestString exp27Data;
    MetaABTestString exp28Data;
    MetaABTestString exp34Data;
    MetaABTestString exp35Data;
    MetaABTestString exp36Data;
    MetaABTestString exp37Data;
    MetaABTestString exp38Data;
    MetaABTestString exp39Data;
    MetaABTestString exp40Data;
    MetaABTestString exp41Data;
    MetaABTestString exp42Data;
    MetaABTestString exp43Data;
    MetaABTestString exp44Data;
    MetaABTestString exp45Data;
    MetaABTestString exp46Data;
    MetaABTestString exp47Data;
    MetaABTestString exp48Data;
    MetaABTestString exp49Data;
    MetaABTestString exp50Data;
    MetaABTestString exp51Data;
    MetaABTestString exp52Data;
    MetaABTestString exp53Data;
    MetaABTestString exp54Data;
    MetaABTestString exp55Data;
    MetaABTestString expm01Data;
    MetaABTestString expm02Data;
    MetaABTestString expm03Data;
    MetaABTestString expm04Data;
    MetaABTestString expm05Data;
    MetaABTestString expm06Data;
    MetaABTestString expm07Data;
    MetaABTestString expm08Data;
    MetaABTestString expm09Data;
    MetaABTestString expm10Data;

    // Flow switches
    std::string fixedFlowStartDate; ///< "2024-1-31": the first login of those whom it concerns
    bool z1RifleFlow = false;
    bool echoFlowAnalytics = false;
    bool echoFlowAnalyticsLive = false;

    // Content delivery and patching
    std::vector<std::string> cdnRootURLArray; ///< addresses of the content server, the best first
    std::int32_t cdnSwitchRetryCount = 0;
    std::vector<std::string> appIDPatchVersionMap;
    std::vector<std::string> appIDOverridePatchVersionMap;
    float carrierDataCheckLimitMb = 0; ///< larger downloads ask first, if the phone company brings them
    std::int32_t patchDnldChunkBufSizeKb = 0;
    std::int32_t patchMiscBufSizeKb = 0;
    std::int32_t patchStreamBufSizeKb = 0;
    std::int32_t patchUnpackChunkSizeKb = 0;
    std::int32_t patchFileCopyChunkSizeKb = 0;
    std::int32_t patchYieldAfterMs = 0;
    bool patchUseNativeBuffer = false;
    std::int32_t patchRetryCntMax = 0;
    float patchRetryMin = 0;
    float patchRetryMax = 0;
    float patchRetryGoodStep = 0;
    float patchRetryBadStep = 0;
    std::vector<std::int32_t> patchRcOk;
    std::vector<std::int32_t> patchRcErr;
    bool patchCrcCheckDnld = false;
    bool patchCrcCheckFile = false;
    bool patchUseNativeFile = false;
    std::vector<std::string> bootContentPacks;   ///< packs that everybody needs; the first is the common one
    std::vector<std::string> regionContentPacks; ///< "region:packs"
    std::vector<std::string> postOnboardingContentPacks;
    std::vector<std::string> animContentPacks;

    // Message keys
    std::vector<MetaABTestString> abMsgKeys; ///< pairs: the key of a text, and the key of that which takes its place

    // Pause-menu settings
    bool pauseMenuSettings_enableBlood = true; ///< these are what the settings begin with
    bool pauseMenuSettings_forceDisableBlood = false;
    std::vector<std::string> pauseMenuSettings_forceDisableBlood_perCountry; ///< codes of countries
    bool pauseMenuSettings_forceDisableFlipControls = false;
    bool pauseMenuSettings_forceDisableFlipZoomControl = false;
    bool pauseMenuSettings_enablePressureTouchShoot = false;
    bool pauseMenuSettings_enablePinchToZoom = true;
    bool pauseMenuSettings_enableHapticFeedback = true;
    bool pauseMenuSettings_defaultToDarkScheme = false;
    bool pauseMenuSettings_controlTips = false;
    float pauseMenuSettings_touchSensitivity = 0.5f;
    float pauseMenuSettings_touchPressureFireSensitivity = 0.7f;

    // Player settings
    float playerSettings_baseFOV = 34; ///< angles in degrees
    float playerSettings_aimPitchAngleLimit = 60;
    float playerSettings_aimDirAngleLimit = 95;
    float playerSettings_aimTouchDamping = 0.4f;
    float playerSettings_aimSensitivityMin = 0.75f;
    float playerSettings_aimSensitivityMid = 3.875f;
    float playerSettings_aimSensitivityMax = 7;
    float playerSettings_aimSensitivityMouseMin = 0.75f;
    float playerSettings_aimSensitivityMouseMid = 3.875f;
    float playerSettings_aimSensitivityMouseMax = 7;
    float playerSettings_padMinDiagonalInches = 7; ///< from which on a device counts as a pad
    float playerSettings_pinchZoomSensitivityMin = 0.16f;
    float playerSettings_pinchZoomSensitivityMid = 1;
    float playerSettings_pinchZoomSensitivityMax = 1.5f;
    float playerSettings_pinchZoomSensitivityPadMin = 0.16f;
    float playerSettings_pinchZoomSensitivityPadMid = 1;
    float playerSettings_pinchZoomSensitivityPadMax = 1.5f;
    float playerSettings_sightsZoomBlendTime = 0.2f; ///< times in seconds
    float playerSettings_sightsZoomTargetBlendTime = 0.1f;
    float playerSettings_weaponDamageOutOfRangeScalar = 0.5f;

    // Health, power-ups, slow motion, hits and projectiles
    float playerHealth = 20;
    float playerSquadHealthScale = 0.25f;
    float playerHealthRegenRate = 5;       ///< per second
    float playerHealthTimeBeforeRegen = 2; ///< in seconds without damage
    float powerUpSlowMoScale = 0.1f;       ///< of the time of the world, and of that of the player
    float powerUpSlowMoScalePlayer = 0.75f;
    float powerUpSlowMoDuration = 5; ///< in seconds, like all durations here
    float powerUpSuperchargeDuration = 5;
    float powerUpSuperchargeROFIncrease = 5; ///< rate of fire
    float powerUpSuperchargeDamageIncrease = 2;
    float powerUpScannerDuration = 5;
    float breachSlowMoScale = 0.2f;
    float breachSlowMoScalePlayer = 0.75f;
    std::int32_t spawnControllerCheck = 1; ///< 1 to end those that have spawned all they had to
    bool rejectFirstFrameHits = true;      ///< whether those who have just appeared can't be hit
    bool applyStopPositionFailsafe = true; ///< whether who stops at a place stands exactly there
    float criticalHitScale = 3;
    float criticalHitRagdollScale = 1.5f;
    bool canSkipFinalKillshotNormal = true;
    bool canSkipFinalKillshotPvP = true;
    bool projectileAssetExistsCheck = false;
    bool projectileAssetExistsWarning = false;
    std::int32_t projectileCameraRampMs = 0;
    std::int32_t projectileExplosiveHitBias = 35; ///< how explosives compare with parts of the body that a shot hits, too

    // Leaderboards and leagues
    std::int32_t leaderboardsFetchInterval_PlayerRank = 0; ///< these four in minutes
    std::int32_t leaderboardsFetchInterval_TopN = 0;
    std::int32_t leaderboardsFetchInterval_ArenaHighscore = 0;
    std::int32_t leaderboardsFetchInterval_Highscore = 0;
    std::int32_t leaderboardsDefaultFetchCount = 0;
    std::int32_t leaderboardsDefaultHistoryFetchCount = 0;
    float leaderboardsDefaultHistoryCycleTime = 0; ///< in seconds
    std::string leaderboardsID_PlayerTrophies;
    std::vector<std::string> leaderboardsIDs_List;
    std::vector<std::string> leaderboardsIDs_PvPHighscore;
    std::int32_t leaderboardsEvent_DaysPreview = 0;
    std::int32_t leaderboardsEvent_DaysFinished = 0;
    std::string leaderboardsEvent_RewardBkgndExtPath;
    std::int32_t leaderboardsEvent_CartelChestUIVersion = 0;
    bool leaderboardsEvent_ModCartelReq190122 = false; ///< whether who joins a cartel during an event doesn't score for it
    std::int32_t leaderboardsEvent_ModCartelReq190122_WarningCooldownHours = 0;
    std::vector<std::int32_t> leaderboardsEvent_PointBooster_Base; ///< these three by rarity, from 1
    std::vector<std::int32_t> leaderboardsEvent_PointBooster_Increment;
    std::vector<std::int32_t> leaderboardsEvent_PointBooster_Max;
    std::int32_t leagueTrophyResetValue = 0;

    // Arena and campaign scoring
    float hitBonusFastKillTime = 5;              ///< in seconds
    float hitBonusLongDistanceKillDistance = 50; ///< in metres
    float arenaModeRespawnTime = 10;             ///< in seconds, like all times and periods here
    float arenaModeRespawnPurchaseValidTime = 10;
    std::int32_t arenaModeScoreBonusHeadshot = 10;
    std::int32_t arenaModeScoreBonusBodyshot = 5;
    std::int32_t arenaModeScoreBonusArmshot = 5;
    std::int32_t arenaModeScoreBonusLegshot = 5;
    std::int32_t arenaModeScoreBonusOneShotKill = 10;
    std::int32_t arenaModeScoreBonusFastKill = 10;
    std::int32_t arenaModeScoreBonusLongDistanceKill = 10;
    std::int32_t arenaModeOpponentScoreMinIncrement = 10; ///< the step in which opponents' scores move
    float arenaModeOpponentFinaliseScoresPeriod = 5;
    float arenaModeOpponentRandScoreTimeAdjust = 1;
    float arenaMultiKillInterval = 0.5f;
    std::vector<std::int32_t> arenaMultiKillBonuses; ///< by the number of kills
    std::vector<std::string> arenaRankRewards2;      ///< by rank
    std::string arenaHeadShotReward;
    std::string arenaNoDeathReward;
    std::vector<std::string> arenaKillingSpreeReward;
    std::vector<std::string> arenaWinningStreakReward; ///< by win streak, like the next
    std::vector<std::string> arenaFirstPlaceReward;
    std::vector<std::string> arenaRankClanRewardBase;
    std::vector<std::string> arenaHeroRewards;
    std::vector<std::string> arenaHeroRewardsEmpty;
    std::vector<std::string> arenaHeroRewardsStreakBonus;
    std::vector<std::string> arenaHeroRewardsStreakBonusEmpty;
    std::string arenaPickupReward;
    float arenaPickupInvulnerabilityTime = 0;
    float arenaPickupFrenzyTime = 0;
    std::vector<float> arenaStaminaWinMultipliers;
    std::string arenaPickupsWeights; ///< "c#2,f=0.5": how often each pickup comes
    bool arenaResultsDebugLog = false;
    std::string arenaWinStreakShieldPurchaseID;
    std::int32_t arenaBaseContextNumWins = 0;
    std::vector<std::int32_t> arenaFirstPlayCashBonus; ///< by the number of matches played
    std::vector<std::int32_t> arenaPotMaxCash;         ///< these two by region
    std::vector<std::int32_t> arenaPotTopUpCash;
    std::int32_t arenaPotTopUpMinutes = 0;
    std::string arenaBonusGachaID_Panel;
    std::int32_t campaignMaxHeadshots = 0;
    std::int32_t campaignMaxMultikills = 0;

    // Onboarding
    bool onboardingForceOff = false;
    std::string onboardingCharSkin;
    std::string onboardingCharAnim;
    std::string onboardingInitialOfferMission;
    std::string onboardingInitialOfferWeapon;
    std::string onboardingInitialOfferMissionOpen;
    float onboardingTapHereTimer = 0;
    bool newWeaponPremiumFirst = false;
    std::int32_t eventHeroLevelUnlock = 0;

    // PvP
    std::vector<std::string> pvpEntryWeaponSpecs;
    std::int32_t pvpBaseWinTrophies = 0;
    std::int32_t pvpBaseLoseTrophies = 0;
    std::vector<float> pvpStaminaWinMultipliers; ///< by stake, from 1
    std::vector<float> pvpStaminaLoseMultipliers;
    std::vector<std::int32_t> pvpWinStreakTrophies2; ///< by win streak
    std::vector<std::string> pvpStreakBuyBack;
    std::vector<std::string> arenaStreakBuyBack;
    std::vector<float> pvpEnergyBonus;
    float pvpQuickKillTime = 0; ///< in seconds
    std::vector<std::int32_t> pvpRegionBonusTrophies;
    std::string pvpWinStreakShieldPurchaseID;
    std::string pvpBonusGachaID_Panel;
    std::vector<std::string> pvpEnergyCost; ///< what one unit costs: "commodityHard:5"
    std::vector<std::string> eventEnergyCost;
    std::vector<std::string> energyCost;
    std::int32_t pvpMatchUpdateFrequency = 0; ///< these two in milliseconds
    std::int32_t pvpLobbyUpdateFrequency = 0;
    bool pvpEnabled = false;
    std::vector<std::string> pvpTutorialBotNames1;
    std::vector<std::string> pvpTutorialBotNames2;
    std::vector<std::string> pvpTutorialBotNames3;
    std::string pvpTutorialBotSkin1;
    std::string pvpTutorialBotSkin2;
    std::string pvpTutorialBotSkin3;
    std::string pvpTutorialMap;
    std::vector<float> pvpDirectionFreq; ///< seconds between two arrows, by the number of matches played
    bool pvpLoggingEnabled = false;
    bool pvpTauntsEnabled = false;
    bool pvpShowDisconnectNotifications = false;
    std::int32_t pvpBaseHealth = 0;
    std::vector<std::int32_t> pvpGearHealth; ///< pairs, as PieceWiseLinear reads them: points of the gear, and the health that they give
    std::vector<std::string> pvpHideVehicleBuffs; ///< friendly ids
    std::vector<std::string> pvpOnboardingMissionAlias;

    // Event over-kill and bonus gacha
    std::vector<std::int32_t> zombOverKillThresh; ///< these lists by how often it happened; the last entry stands for all others
    std::vector<std::int32_t> zombOverKillThreshSingle;
    std::int32_t zombOverKillSeconds = 0; ///< how long it lasts
    std::int32_t zombOverKillMultiplier = 0;
    std::int32_t zombOverKillKillMultiplier = 0;
    std::vector<std::int32_t> zombOverKillPurchase2;
    std::vector<std::int32_t> zombOverKillPurchaseSingle2;
    std::vector<std::string> zombOverKillCost; ///< "commodityHard:50"
    std::vector<std::string> zombOverKillCostSingle;
    std::vector<float> zombStaminaMultipliers;         ///< by stake, from 1
    std::vector<std::int32_t> zombKillCountLevelAward; ///< these lists by stage
    std::vector<float> zombKillCountLevelAwardMultiplier;
    std::vector<std::int32_t> zombKillCountLevelUnlock;
    std::vector<std::int32_t> zombLevelUnlockCost;
    std::int32_t zombLevelUnlockDisableTimeout = 0; ///< in seconds
    std::string alienBonusGachaID_Weapon;
    std::string alienBonusGachaID_Gear;
    std::string alienBonusGachaID_Perk;
    std::string alienBonusGachaID_Panel;
    std::string doboBonusGachaID_Weapon;
    std::string doboBonusGachaID_Gear;
    std::string doboBonusGachaID_Perk;
    std::string doboBonusGachaID_Panel;
    std::string polarBonusGachaID_Weapon;
    std::string polarBonusGachaID_Gear;
    std::string polarBonusGachaID_Perk;
    std::string polarBonusGachaID_Panel;
    std::string robotBonusGachaID_Weapon;
    std::string robotBonusGachaID_Gear;
    std::string robotBonusGachaID_Perk;
    std::string robotBonusGachaID_Panel;
    std::string zombBonusGachaID_Weapon;
    std::string zombBonusGachaID_Gear;
    std::string zombBonusGachaID_Perk;
    std::string zombBonusGachaID_Panel;
    float robotHeadShotDamageMult = 0; ///< 0 for none
    bool failsafe_kconks = true;

    // Raid bosses and limited events
    std::vector<std::string> raidBossUnlockCost;
    std::vector<std::int32_t> raidBossOverKillThresh;
    std::vector<std::int32_t> raidBossOverKillThreshSingle;
    std::int32_t raidBossOverKillSeconds = 0;
    std::vector<std::int32_t> raidBossOverKillPurchase2;
    std::vector<std::int32_t> raidBossOverKillPurchaseSingle2;
    std::vector<std::string> raidBossOverKillCost;
    std::vector<std::string> raidBossOverKillCostSingle;
    std::vector<double> raidBossHPCurve; ///< these two by level
    std::vector<double> raidBossCoinCurve;
    float raidBossVIPBoost = 0; ///< of the chance, in percentage points
    std::int32_t raidBossRespinCycle = 0;
    std::int32_t raidBossMinRewardDamagePcnt = 0;
    float raidBossSafeAttackTimeRemaining = 0; ///< these three in seconds
    float raidBossCartelHealthUpdateTimer = 0;
    float raidBossEscapedCollectBuffer = 0;
    std::int32_t eventLimitedPlayLimit = 0;        ///< in each period
    std::int32_t eventLimitedPlayRestoreTimer = 0; ///< that period, in seconds
    std::int32_t eventLimitedPlayAdRestore = 0;
    float eventOverviewPageDuration = 0;

    // Scheduled maintenance
    std::int32_t scheduleDownWarning = 0; ///< in minutes before a maintenance: when it is announced, and when nobody can begin anything
    std::int32_t scheduleDownLockout = 0;

    // Friends
    bool friendsEnabled = false;
    bool friendsEnabledForZubOnly = false;
    std::int32_t friendsMaxCount_Game = 0; ///< requests count, too
    std::int32_t friendsMaxCount_Link = 0;
    std::vector<std::int32_t> friendsCommodityPerRegion; ///< the cash of a gift, by the highest region that is open
    std::string friendsShareURL;                         ///< a template; empty for no invitations
    std::int32_t friendsSendPerDay = 0;                  ///< gifts
    std::int32_t friendsPingMinutes = 0;                 ///< between two gifts to the same friend
    std::int32_t friendsRequestTimeout = 0;              ///< in minutes
    std::int32_t friendsUseInvitePoint = 0;              ///< the player's level at which his invitation counts
    std::int32_t friendsFirstPlayedMinutes = 0;
    std::int32_t friendsCandidateCount = 0;
    std::int32_t friendsCandidateTimeout = 0; ///< in minutes, like the next duration
    bool friendsFlushPanelsOnFocusChange = false;
    float friendsCacheDuration = 0;
    bool friendsGiveFriendPoints = false; ///< whether gifts are crystals, not cash
    std::int32_t friendsCreditsPerPing = 0;

    // Physics, colliders and path tokens
    bool physicsNaNCheck = true;
    bool physicsRagdollDPVelocityOverride = true; ///< whether the next one applies
    float physicsRagdollDPVelocity = 3;
    float physicsArenaDeathDistCheck = 1000; ///< in metres; 0 for any distance, also below
    float physicsWeaponDropLifetime = 10;
    float physicsWeaponDropDistCheck = 250;
    bool useCharacterManualColliders = false;
    std::vector<std::string> pathTokens; ///< "key:value": see TokenizePath
};

/// Holds the current constants. A load replaces them all, so keep no reference to one of them.
class MetaConstsManager
{
public:
    /// As above until the device's copy has been read, early in the first boot.
    static Global<MetaConsts> metaConsts;
    /// For those who do something else, or nothing, without the server's word.
    static inline Global<bool> isLoaded;

    /// Requests the file. When it has come, every IGameFlow hears of it. With `cached` it reads the device's copy from an earlier run
    /// before it returns, and the BootTweaks, which stand in the same file.
    static void LoadData(IDataFileProvider& provider, bool cached = false);

    /// To be called whenever the player's profile has come: from then on he has his variants of the constants that are tried out.
    static void ConcreteABTests();

    /// What something costs in the hard currency. -1 for more than the server's tables know.
    static std::int32_t TimeToHard(ServerTime::Span span);
    static std::int32_t TimeChestToHard(ServerTime::Span span);
    static std::int64_t GoldToHard(std::int64_t value);
    static std::int64_t CashToHard(std::int64_t value);
    /// 0 for all but "commodityCash" and "commodityGold".
    static std::int64_t CommodityToHard(std::string_view commodity, std::int64_t value);
    /// -1 for more points than the server's table knows.
    static std::int32_t GearPointsToPVPHealth(std::int64_t value);

    /// Goes from numMin to numMax while the value goes from valMin to valMax, and on beyond them.
    static float Lerp(float valMin, float valMax, float numMin, float numMax, float value);
    /// The ranges are corners of a line, x0, y0, x1, y1 and so on, with ascending x. -1 from the last x on.
    static float PieceWiseLinear(std::int64_t value, const std::vector<std::int32_t>& ranges);
    static float PieceWiseLinear(float value, const std::vector<float>& ranges);

    /// Replaces the tokens that the server names, one after the other, in a path of the game's data.
    static std::string TokenizePath(std::string_view path);
};
