// PVPManager.h: matches against another player. Which one is on, how the player comes into one, and the one in which he is:
//
//     const auto match = PVPManager::Instance()->ScheduledMatch1v1();
//     if (co_await PVPManager::Instance()->CreateJoinLobby(PVPLobbyWish::OfPlayer(match)) == Outcome::Done)
//         ... // SessionMatch() has the lobby, and follows it by itself.
#pragma once

#include <limits>

#include "core/IGameFlow.h"
#include "core/ResourceController.h"
#include "flow/sessions/IGameSession.h"
#include "missions/MatchServices.h"
#include "pvp/lobby/MetaPvP.h"

class IDataFileProvider;
class MissionInstance;
class PVPMatch;
class PVPMatchDefinition;
struct MetaCard;
struct MissionWeaponSpec;

/// How the player wants to come into a lobby.
struct PVPLobbyWish {
    std::shared_ptr<const PVPMatchDefinition> match;
    PVPClientData player; ///< as the other one will see him
    int cost = 0;         ///< the stake
    MetaPvPType type = MetaPvPType::Team;
    bool create = false; ///< one of his own, in place of one in which somebody waits

    /// With the name, looks, weapon and buffs that he has for matches.
    static PVPLobbyWish OfPlayer(std::shared_ptr<const PVPMatchDefinition> match, int cost = 0);
};

/// Who takes the empty seats.
struct PVPBots {
    std::vector<std::string> assets = {}; ///< their looks; the player's own if there are none
    std::string name = {};
    std::string clan = {};
};

/// The player has lost a match on the way, and may go on with it.
struct PVPSessionInfo {
    REFLECTED(PVPSessionInfo)

    KEY("u") std::string uid;
    KEY("f") std::string friendlyID;
    KEY("t") std::int64_t ticks = 0;        ///< when the match was made: ten millions in a second, from the beginning of the year 1
    KEY("b") std::vector<std::string> bots; ///< by which the server knows those of this game, from bot 1 on
};

class PVPManager final : public ResourceControllerAuto<PVPManager>, public IGameFlow, public IGameSession
{
    REFLECTED_OBJECT(PVPManager)

public:
    // ---- What matches there are. Null if there is none

    std::vector<std::shared_ptr<const PVPMatchDefinition>> AllMatches1v1() const;
    std::shared_ptr<const PVPMatchDefinition> GetPVPMatchDefinition(std::string_view friendlyID) const;
    std::shared_ptr<const PVPMatchDefinition> GetPVPMatchDefinition(std::string_view region, std::string_view mission,
                                                                    std::string_view stage) const;
    /// That of a lesson, also of one that the player hasn't come to yet. Empty if there is none.
    static inline Hook<std::string()> lessonMatch{[] { return std::string(); }};
    /// That which is on now. A lesson may have another one in store.
    std::shared_ptr<const PVPMatchDefinition> ScheduledMatch1v1() const;
    /// For developers: it's on for 90 minutes, whatever the schedule says. Empty to end that.
    void SetScheduledMatchOverride1v1(std::string friendlyID);
    /// That which the player wants to play, or plays.
    std::shared_ptr<const PVPMatchDefinition> SelectedMatch1v1() const { return GetPVPMatchDefinition(selectedMatch1v1); }
    void SelectMatch1v1(std::string friendlyID) { selectedMatch1v1 = std::move(friendlyID); }
    /// Its region must be loaded.
    std::shared_ptr<GameSession> MakeSession(std::shared_ptr<const PVPMatchDefinition> match) const;

    // ---- The match in which the player is

    /// Null without one.
    const std::shared_ptr<PVPMatch>& SessionMatch() const { return sessionMatch; }
    Task<Outcome> CreateJoinLobby(PVPLobbyWish wish);
    /// Lets nobody else in, puts bots into the empty seats and starts the match.
    Task<Outcome> FinalizeLobby(PVPBots bots);
    /// Against a bot, in place of a mission of the campaign. The session may say in its user data who that is: "BotSkin", "BotName" and
    /// "BotClan". The match ends with the session.
    Task<Outcome> StartAliasedPVPMatch(std::shared_ptr<GameSession> session);
    /// The player is done with it.
    void EndPVPSession();

    /// How the player stood before a match: after it, the lobby shows what has changed.
    struct Standing {
        std::int64_t trophies = 0; ///< all that he has ever won: the league's begin anew each month
        std::vector<std::int64_t> chestSlots = {};
    };
    void NoteStanding();
    const Standing& GetStandingBefore() const { return standing; }

    // ---- A match that was lost on the way, such as by an error of the server

    static constexpr std::chrono::seconds matchLifeTime{900};

    void WriteSessionFile(const PVPMatch& match) const;
    static void DeleteSessionFile();
    /// Whether the player may go on with one. No match survives the program.
    static bool SessionOpen(bool isColdBoot);
    /// Makes it the present match, and its level the next session. False if that fails.
    Task<bool> ResumeOpenSession(bool isColdBoot);

    // ---- The player

    /// What a rifle must have for matches.
    std::shared_ptr<const MissionWeaponSpec> MinimumWeaponSpec() const;
    MatchEntryTest TestEntrySpecs() const;
    static int CalculatePVPHealth();
    /// What each victory brings in the highest region that he has opened. -1 if that makes no difference.
    static int GetRegionBonusTrophies();
    static bool LoggingEnabled();
    static bool TauntsEnabled();
    static bool CanSkipProjectileCamera(bool isBeginning);

    // ---- The first match, against a bot that a lesson has chosen

    bool TutorialBotMatch() const { return TutorialBotLevel() >= 0; }
    /// From 0 to 2; -1 without such a lesson.
    int TutorialBotLevel() const;
    /// Drawn anew each time. Empty without such a lesson.
    std::string TutorialBotName() const;
    std::vector<std::string> TutorialBotAssets() const;

    // ---- Chests, which are cards

    static bool GetIsChestCard(const MetaCard& card);
    struct Chest {
        int rank = 0;
        int level = 0; ///< 0 while it's locked
    };
    /// Nothing if it is none.
    static std::optional<Chest> GetChestRankAndLevel(const MetaCard& card);
    static bool HasLockedChest();
    /// In seconds.
    static std::int64_t GetChestUnlockTime(std::string_view friendlyID);

    static constexpr int costStaminaMin = 1; ///< the smallest stake, whose multipliers are the first ones
    /// How long the player must look where his deciding shot went, in seconds.
    static constexpr float killShotForceAimTime = 1.5f;

    /// Whether the lobby's list of bonuses is open.
    bool bonusDropdownState = false;

    void OnCreate() override;
    void EachFrame() override;
    Task<> OnBootStart(int bootCount) override;
    void OnScheduleRestart(const RestartReason& reason) override;
    void OnMissionStart(SessionMission& mission) override;
    void OnMissionEnd(SessionMission& mission) override;
    void OnSessionStart(GameSession& session) override;
    void OnSessionReleaseEnd(GameSession& session) override;

private:
    std::string selectedMatch1v1;
    double overrideEnd = std::numeric_limits<double>::infinity(); ///< in seconds of real time
    TRANSIENT std::shared_ptr<PVPMatch> sessionMatch;
    std::weak_ptr<GameSession> aliasedSession; ///< with which the match ends, if it stands in for a mission
    Standing standing;
};
