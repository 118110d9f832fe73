// ProfileManager.h: the player, as the game server knows him: who he is, what he has, and how far he has come.
//
//     const auto* player = ProfileManager::Instance();
//     if (player->Cash() >= price && player->HasCard("weaponRifle")) ...
//
// Requests stand in headers of their own, and so does what only one feature needs: see ProfileRegistration.h. Scripts ask its CALLABLE
// functions by name.
#pragma once

#include "core/Singletons.h"
#include "engine/Hook.h"
#include "player/CardStore.h"
#include "player/MetaMissions.h"
#include "player/MetaProfiles.h"
#include "player/PlayerIdentity.h"
#include "player/Profile.h"
#include "server/CardMessage.h"
#include "server/GlobalVersion.h"

class ExpressionContext;

/// Nothing of it stays on the device but the identity: each login brings the rest.
class ProfileManager : public MonoSingletonAuto<ProfileManager>, public CardStore
{
    REFLECTED_OBJECT(ProfileManager)

public:
    static constexpr std::string_view idBoot1 = "Boot1", idBoot2 = "Boot2", idBoot3 = "Boot3", idBoot4 = "Boot4", idBootPost = "PostBoot";
    /// The groups of data files, in the order in which boots load them.
    static constexpr std::array AllServerFileGroups{idBoot1, idBoot2, idBoot3, idBoot4, idBootPost};

    static constexpr std::string_view commodityCashS = "commodityCash", commodityHardS = "commodityHard",
                                      commodityCrystalsS = "commodityCrystals", commodityChestTokensS = "commodityTEpicChest",
                                      commodityArenaWinStreakS = "commodityArenaStreak", commodityPvPWinStreakS = "commodityPvPStreak",
                                      commodityWeaponPointsS = "commodityWpnPts", commodityPerkPointsS = "commodityPerkPts",
                                      commoditySquadPointsS = "commodityGearPts";

    enum class LogInStatus : std::int32_t { Stopped = 0, InProgress = 1, Ended = 2, Failed = 3 };

    /// How the profile stands towards the player's account with the platform's game services.
    enum class ProfilePermutationEnum : std::int32_t {
        Unknown = -1,
        Unknown0 = 0, ///< while the login is under way
        NoAuthAccountProfNotLinked = 1,
        NoAuthAccountProfLinked = 2,
        AuthAccountJustLinkedToThisProf = 3,
        AuthAccountNotLinkedProfLinked = 4,
        AuthAccountLinkedProfNotLinked = 5,
        AuthAccountLinkedToThisProf = 6,
        AuthAccountLinkedProfLinkedToOther = 7 ///< both are linked, but not to each other
    };

    // ---- The login

    /// Forgets the player, as each boot does before its login.
    void BootReset();
    /// From then on messages are sent in his name, and his preferences are read.
    void SetIdentity(const PlayerIdentity& newIdentity);
    /// From then on messages belong to that session.
    void SetSession(MetaID session, MetaID analytics);

    const MetaID& GetUID() const { return identity.profileID; }        ///< not valid before the login
    const MetaID& GetSecret() const { return identity.profileSecret; } ///< only for the login
    const MetaID& GetSessionID() const { return sessionID; }
    const MetaID& GetAnalID() const { return analID; } ///< by which analytics know him

    /// Whether he is logged in, and the server takes requests.
    CALLABLE bool SafeToRequest() const;
    /// Whether the player is logged in, and the server takes requests. Makes no service.
    CALLABLE static bool ProfileValid();
    /// Whether he can get the profile back on another device.
    CALLABLE bool IsProfileSecured() const;
    /// Whether he can get it back with the account that he has signed in to.
    CALLABLE bool IsProfileSecuredAgainstCurrentSocialAccount() const;
    /// Whether the server knows of such an account.
    CALLABLE bool DoesProfilePermutationInferSocialAccount() const;

    LogInStatus logInStatus = LogInStatus::Stopped;
    ProfilePermutationEnum profilePermutation = ProfilePermutationEnum::Unknown;
    std::vector<std::string> bootFileGroups; ///< those that the login loads

    // What the login did to the profile. Each function tells it once.
    bool ProfileChangedDuringLogin() { return std::exchange(profileChanged, false); }
    bool ProfileCreatedDuringLogin() { return std::exchange(profileCreated, false); }
    bool ProfilePlatformLinkedDuringLogin() { return std::exchange(profileLinked, false); }
    bool ProfileRecoveredDuringLogin() { return std::exchange(profileRecovered, false); }
    std::string ProfileDeviceLinkedResultDuringLogin() { return std::exchange(profileDeviceLinked, {}); }
    bool profileChanged = false; ///< it is another one than before
    bool profileCreated = false;
    bool profileLinked = false;      ///< to the player's account
    bool profileRecovered = false;   ///< by means of his account
    std::string profileDeviceLinked; ///< why the device now has another one; empty if it hasn't

    // The player knows of that conflict, and isn't asked about it again by the next login.
    bool ProfileError4Notified = false;
    bool ProfileError5Notified = false;
    bool ProfileError7Notified = false;

    // ---- What the server tells

    /// A line of a reply. Throws JsonError, and changes nothing, if it is damaged.
    void HandleMessages(const JsonValue& dataLine);

    CALLABLE const Profile& GetProfile() const { return profile; }
    /// The version of his cards, or 0 while there is no ProfileManager.
    CALLABLE static std::int32_t CardsVersion() { return ValidInstance() ? Instance()->Version() : 0; }

    std::optional<MetaVeryRawRewards> veryRawRewards; ///< what the last reply with rewards brought
    bool newHotTweak = false;                         ///< there are new settings to be loaded
    bool iDidIt = false;                              ///< the server's word that it was this player who did it; cleared by who asks

    /// By the ids of the sets of missions.
    CALLABLE const Map<std::string, MetaMissionStat>& MissionStats() const { return missionStats; }
    /// Null for a set that he hasn't played.
    const MetaMissionStat* GetMissionStat(std::string_view hash) const { return missionStats.TryGet(hash); }
    /// An empty one then.
    CALLABLE const MetaMissionStat& GetMissionStatOrBlank(std::string_view hash) const;

    // ---- The player himself

    KNOWN_AS("GetName")
    CALLABLE const std::string& GetPlayerName() const { return profile.name.text; }
    CALLABLE const std::string& InviteID() const { return profile.inviteID; }
    CALLABLE const std::string& InstallCountry() const { return profile.country; }
    DateTime FirstLogin() const { return profile.firstLogin.Time(); }
    /// A number from 0 to 100 that stays the same for him, to tell players apart. 0 if he has none of that index.
    CALLABLE float Random(std::size_t index) const;
    CALLABLE float Random2() const { return profile.random2; }
    /// The codex of his cartel's emblem. -1 while no cartel is known.
    CALLABLE static std::int32_t GetCartelIcon() { return findCartelIcon(); }
    /// Whether his role allows it.
    static bool CheckPermit(MetaUserPermitIndex index);
    /// Whether he may begin a private chat.
    CALLABLE bool CanDirectPM() const;

    // ---- His cards

    /// The value of the card, such as how much there is of a commodity. 0 if he has none.
    CALLABLE std::int64_t Commodity(std::string_view friendlyID) const;
    CALLABLE std::int64_t Gems() const { return Commodity("commodityGem"); }
    CALLABLE std::int64_t Hard() const { return Commodity(commodityHardS); }
    CALLABLE std::int64_t Cash() const { return Commodity(commodityCashS); }
    CALLABLE std::int64_t Crystals() const { return Commodity(commodityCrystalsS); }
    CALLABLE std::int64_t ChestTokens() const { return Commodity(commodityChestTokensS); }
    CALLABLE std::int64_t XP() const { return Commodity("commodityXP"); }
    CALLABLE std::int64_t CachedGold() const { return Commodity("commodityGold"); }
    CALLABLE std::int64_t HeroPoints() const { return Commodity("commodityHero"); }
    CALLABLE std::int64_t Trophies() const { return Commodity("commodityTrophy"); }
    CALLABLE std::int64_t LeagueTrophies() const { return Commodity("commodityLTrophy"); }
    CALLABLE std::int64_t SquadPoints() const { return Commodity(commoditySquadPointsS); }
    CALLABLE std::int64_t PerkPoints() const { return Commodity(commodityPerkPointsS); }
    CALLABLE std::int64_t WeaponPoints() const { return Commodity(commodityWeaponPointsS); }
    CALLABLE std::int64_t PvPWinStreak() const { return Commodity(commodityPvPWinStreakS); }
    CALLABLE std::int64_t ArenaWinStreak() const { return Commodity(commodityArenaWinStreakS); }
    CALLABLE std::int64_t ArenaHero() const { return Commodity("commodityArenaHero"); }
    CALLABLE std::int64_t MaxUnlockedRegion() const { return Commodity("commoditySniperRgn"); }
    CALLABLE std::int64_t PersonalLeague() const { return Commodity("miscLeagueLevel"); }

    /// With what has been produced since it was last collected.
    CALLABLE float CommodityProduction(std::string_view friendlyID) const;
    CALLABLE float Energy() const { return CommodityProduction("commodityEnergy"); }
    CALLABLE float PvPEnergy() const { return CommodityProduction("commodityPvPEnergy"); }
    CALLABLE float EventEnergy() const { return CommodityProduction("commodityEventEnergy"); }

    CALLABLE const SharedCards& GearCards() const { return Cards(GearCardType); }
    CALLABLE const SharedCards& PerkCards() const { return Cards(PerkCardType); }
    CALLABLE const SharedCards& HeroCardCards() const { return Cards(HeroCardType); }
    CALLABLE const SharedCards& CommodityCards() const { return Cards(CommodityCardType); }
    CALLABLE const SharedCards& WeaponCards() const { return Cards(WeaponCardType); }
    CALLABLE const SharedCards& WeaponPartCards() const { return Cards(WeaponPartCardType); }
    CALLABLE const SharedCards& MiscCards() const { return Cards(MiscCardType); }
    CALLABLE const SharedCards& BulletSkinCards() const { return Cards(BulletSkinType); }
    CALLABLE const SharedCards& WeaponSkinCards() const { return Cards(WeaponSkinCardType); }
    CALLABLE const SharedCards& SquadCards() const { return Cards(SquadCardType); }

    /// How long the card goes on: of several with that friendly id the longest, and zero if none does.
    ServerTime::Span GetMiscCardTimeSpan(std::string_view cardID) const;
    CALLABLE bool IsMiscCardActive(std::string_view cardID) const { return GetMiscCardTimeSpan(cardID) > ServerTime::Span::zero(); }
    /// A bit for each of the numbered crowns among those cards that goes on: bit 5 for "miscCrown_5".
    static std::uint64_t GetCrownMask(const SharedCards& cards);

    // ---- Criteria. They are expressions, or texts such as "commodityCash:100", which asks for so many at least.

    /// 0 for an empty expression.
    CALLABLE float EvaluateExpression(std::string_view expression);
    /// Whether it is 1.
    bool EvaluateExpressionBool(std::string_view expression);
    /// Whether he meets all criteria.
    bool EvaluateExpressionBool(const std::vector<std::string>& criterias);
    /// Whether he meets all criteria. The second list then has those that he doesn't meet.
    bool EvaluateExpressionBool(const std::vector<std::string>& criterias, std::vector<std::string>& failed);
    /// What he needs in addition to meet criteria with amounts: "commodityCash:30". Throws std::invalid_argument for others.
    std::vector<std::string> CheckCriteria(const std::vector<std::string>& criterias) const;
    /// How many missions of the set he has done before the first that he hasn't.
    CALLABLE std::int32_t GetNextMissionNum(std::string_view setID) const;

    /// What the names in expressions stand for, read anew after each change of the cards.
    ExpressionContext& GetExpressionContext();
    /// To be called when something else has changed that parameters tell.
    void RenewParameters();
    /// Features set parameters of their own here.
    static inline Global<Event<void(ExpressionContext& context)>> addingParameters;
    /// The region in which a set of missions lies, or null.
    static inline Hook<const MetaCampaignData*(const std::string& hash)> findRegion{
        [](const std::string&) -> const MetaCampaignData* { return nullptr; }};
    static inline Hook<std::int32_t()> findCartelIcon{[] { return -1; }};

    // ---- Versions, and forms of values

    /// 0 if there is no number in it.
    CALLABLE static std::int64_t GetNumericGlobalVersion();
    static std::int64_t GetNumericClientVersion(std::string_view version = GlobalVersion::ClientVersion);
    /// In milliseconds since 1970.
    static std::string EncodeDateTimeUnixNano(DateTime time) { return std::to_string(UnixTimeMilliseconds(time)); }
    /// Where the value lies between two points of the first list, the result lies between those of the second. Others stay as they are.
    static std::int32_t AttributeRemapValue(std::int32_t raw, const std::vector<std::int32_t>& from, const std::vector<std::int32_t>& to);
    static std::string BuildIDAndValue(std::string_view id, std::int64_t value) { return fmt::format("{}:{}", id, value); }

    void OnCreate() override;
    void EachFrame() override { CheckUpgradeCards(); }

private:
    // Only for scripts, which can't tell overloads apart, and don't reach the functions of CardStore.
    KNOWN_AS("HasCard")
    CALLABLE bool HasCardByName(std::string_view friendlyID) const { return HasCard(friendlyID); }
    KNOWN_AS("FindCard")
    CALLABLE SharedCard FindCardByName(std::string_view friendlyID) const { return FindCard(friendlyID); }
    KNOWN_AS("Cards")
    CALLABLE const SharedCards& CardsOfType(std::string_view type) const { return Cards(type); }
    KNOWN_AS("GetFriendlyCards")
    CALLABLE SharedCards CardsByName(std::string_view friendlyID) const { return GetFriendlyCards(friendlyID); }
    KNOWN_AS("EvaluateExpressionBool")
    CALLABLE bool IsExpressionTrue(std::string_view expression) { return EvaluateExpressionBool(expression); }
    KNOWN_AS("GetNumericClientVersion")
    CALLABLE static std::int64_t OwnClientVersion() { return GetNumericClientVersion(); }
    KNOWN_AS("GetMissionStat")
    CALLABLE std::optional<MetaMissionStat> CopyMissionStat(std::string_view hash) const;
    CALLABLE std::int64_t FindCardValue(std::string_view friendlyID) const { return Commodity(friendlyID); }
    CALLABLE std::int64_t CachedXP() const { return XP(); }
    CALLABLE const std::string& AdminID() const { return profile.adminID; }
    CALLABLE bool InviteUsed() const { return profile.inviteUsed; }
    CALLABLE std::int32_t InitialRewardIndex() const { return profile.initialRewardIndex; }
    CALLABLE std::int32_t ConstantRewardIndex() const { return profile.constantRewardIndex; }
    CALLABLE const std::vector<std::string>& ConsumedOffers() const { return profile.consumedOffers; }

    void UpdateSender() const;
    void RunCommand(std::string_view command);
    void AddParameters(ExpressionContext& context) const;

    PlayerIdentity identity;
    MetaID sessionID;
    MetaID analID;
    std::string sessionRandom; ///< the number of the boot, which every message tells
    Profile profile;
    Map<std::string, MetaMissionStat> missionStats;
    std::shared_ptr<ExpressionContext> expressionContext; ///< null until an expression is evaluated
};
