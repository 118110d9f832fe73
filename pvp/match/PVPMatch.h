// PVPMatch.h: a match against another player, from the lobby to its result.
//
// The two games never talk to each other: each tells the server twice in a second what its player has done, and gets the whole lobby back.
// Besides PVPMatch.cpp, its functions stand in MatchPush (what the server is told), MatchReplicas (what is done with what it tells),
// MatchRounds and MatchAnalytics. What happens in which phase is in modes/.
#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <tuple>
#include <vector>

#include "flow/logic/LogicController.h"
#include "pvp/lobby/MetaPvP.h"
#include "pvp/match/MatchTimes.h"
#include "pvp/match/MatchTrophies.h"
#include "pvp/replicas/IReplicator.h"
#include "pvp/replicas/ReplicaHash.h"

class PVPMatchDefinition;
class RequestHandle;
class SceneObject;
struct MatchReport;
struct MetaEndMissionData;

class PVPMatch final : public IReplicator, public std::enable_shared_from_this<PVPMatch>
{
public:
    enum Mode : int {
        matchMode_lobby,
        matchMode_missionIntro,
        matchMode_missionPlay,
        matchMode_missionWaitKillResponse, ///< the player's bullet flies slower and slower, while the server decides
        matchMode_missionWaitRoundEnd,
        matchMode_missionOutro,
        matchMode_missionMatchEnd,
        matchMode_missionMatchEndResumed ///< it was over before the player came back
    };
    using Lobby = std::shared_ptr<const MetaPvPSearch>;

    struct Beginning {
        std::shared_ptr<const PVPMatchDefinition> definition;
        Lobby lobby;
        int cost = -1;                         ///< what the player has paid; -1 if he has come back to it
        std::optional<DateTime> resumed = {};  ///< when it was made, if he has
        std::vector<std::string> botUIDs = {}; ///< of that match: see GetBotUIDs
    };
    static std::shared_ptr<PVPMatch> Make(Beginning beginning);

    // ---- What it is

    const std::shared_ptr<const PVPMatchDefinition>& Definition() const { return definition; }
    /// By which this player's seat is known.
    const std::string& MatchKey() const { return matchKey; }
    /// By which all its players know the match.
    std::string CommonMatchKey() const { return matchKey.substr(0, matchKey.find(' ')); }
    DateTime MatchCreateTime() const { return createTime; }
    /// Whether this game looks after the lobby, and plays its bots.
    bool LobbyOwner() const { return isOwner; }
    bool IsResumed() const { return isResumed; }

    // ---- Who takes part. The lobby is never null; each change brings another object

    const Lobby& PVPSearch() const { return lobby; }
    /// Null if there is none.
    const MetaPvPProfile* MyProfile() const { return lobby->Seat(lobby->MySeat()); }
    const MetaPvPProfile* OpponentProfile1v1() const { return lobby->Seat(lobby->OpponentSeat()); }
    /// The member of that place in his team. Null if there is none.
    const MetaPvPProfile* Profile(int team, int member) const;
    const MetaPvPProfile* Profile(const ReplicaKey& key) const { return lobby->Seat(lobby->FindSeat(key)); }
    /// Not valid without such a seat.
    const ReplicaKey& MyKey() const;
    const ReplicaKey& OpponentKey() const;
    /// -1 for a stranger.
    int GetTeam(const ReplicaKey& key) const;
    /// As he was called when he came. Empty for a stranger.
    std::string ClientName(const ReplicaKey& key) const;
    /// Of his figure here. Nothing if there is none.
    std::optional<Vector3> ProfilePosition(int seat) const;
    int EmptySlots() const;
    bool HasDisconnected(const ReplicaKey& key) const { return disconnected.contains(key); }
    /// In how many seconds the server counts the opponent out, of whom nothing is heard any more. Nothing while all is well.
    std::optional<int> GetSecondsToReturn() const;

    // ---- The lobby

    /// The server has begun the match.
    bool LobbyMatchStarted() const { return lobby->state == MetaPvPState::Playing; }
    /// Nobody else may come in from now on.
    void CloseMatch() { isClosed = true; }
    bool MatchClosed() const { return isClosed; }
    /// A bot that this game plays.
    Task<Outcome> BotJoinLobby(std::vector<std::string> assets, std::string name, std::string clan);
    /// By which the server knows them, from bot 1 on.
    std::vector<std::string> GetBotUIDs() const;
    /// Only the lobby's owner may do it.
    Task<Outcome> StartMatch();
    /// Before the start the server gives back the stake. Afterwards the player has lost.
    Task<Outcome> LeaveMatch();
    /// Until no message of the match is on its way.
    Task<> WaitForMessages() const;

    // ---- Its course. PVPManager calls these

    void UpdateMatch();
    void OnMissionStart();
    void OnSessionStart();
    void OnMissionEnd();
    /// The game will boot: nothing happens any more.
    void OnNetworkErrorRestart() { isRestartRaised = true; }

    LogicControllerBase& Modes() { return modes; }
    bool IsInMode(Mode mode) const { return modes.CurrentMode() == mode; }
    bool MatchPlayModeActive() const { return IsInMode(matchMode_missionPlay); }
    bool MatchMissionStarted() const { return isMissionStarted; }
    bool MatchMissionEnded() const { return isMissionEnded; }
    /// Players wear their crowns and medals, but for the time between.
    bool ShowCrowns() const { return !isSessionStarted || isMissionEnded; }
    MatchTimes& Times() { return times; }
    const MatchTimes& Times() const { return times; }

    // ---- Rounds and result

    /// From 1 on.
    int MatchRound() const { return round; }
    /// That of which a panel tells: between two rounds it's the next one.
    int UIMatchRound() const { return round + (IsInMode(matchMode_missionOutro) ? 1 : 0); }
    /// Whoever falls now has lost.
    bool FinalRound() const;
    bool MatchComplete() const;
    /// Not valid for a draw, also while it goes on.
    const ReplicaKey& MatchWinner() const;
    bool MatchWon() const;
    bool MatchDrawn() const { return !MatchWinner().Valid(); }
    int GetTeamNumDeaths(int team) const;
    /// The player's last shot that has killed. Null if there is none.
    const MetaPvPShot* WinningShot() const { return FindLastKill(lobby->MySeat()); }
    /// The last shot of that seat that has killed. Null if there is none.
    const MetaPvPShot* FindLastKill(int shooterSeat) const;
    /// The last shot of that seat that has killed in this round, or null. Who has left has fallen without one.
    const MetaPvPShot* FindRoundKill(int shooterSeat) const;
    /// Whether such a shot would decide the match.
    bool IsCompletionShot(const ReplicaKey& from, const ReplicaKey& to) const;
    /// The opponent's last shot is being shown to the player, and the match waits for it.
    void OnReplicaTakesCompletionShot() { isCompletionShotShown = true; }
    bool IsCompletionShotShown() const { return isCompletionShotShown; }
    /// Both have fired the last shot, and his was too late.
    bool MatchOverlappedCompletionShot() const { return hasOverlappedCompletion; }
    bool RoundLocalKillShotFired() const { return hasFiredKillShot; }
    int LocalNumHeadShots() const { return numHeadShots; }
    const MatchTrophies& Trophies() const { return trophies; }
    /// Stands the player, or one of this game's bots, up again.
    Task<Outcome> Respawn(ReplicaKey key);
    /// Tells the server of the end, and of what the player has earned beyond the usual.
    std::shared_ptr<RequestHandle> EndMatch();
    MetaEndMissionData BuildPVPMissionEndData() const;

    // ---- What this game's players do, until the server hears of it

    void ReplicateLook(const ReplicaKey& key, Vector2 look) override;
    void ReplicateSplineFollow(const ReplicaKey& key, const SplineFollowData& step) override;
    void ReplicateRenderState(const ReplicaKey& key, bool localState, bool remoteState) override;
    /// Only while a round is played, and up to the first that kills.
    void ReplicateShot(const ReplicaKey& from, const ReplicaKey& to, MetaPvPShotType type, PvPShotData data) override;
    void ReplicateScopeOver(const ReplicaKey& from, const ReplicaKey& to, Vector3 distance) override;
    void ReplicateScopeZoomed(const ReplicaKey& from, bool state) override;
    /// Its time is now.
    void SendTaunt(const ReplicaKey& source, const ReplicaKey& target, int id);
    bool CanReplicateShots() const { return canReplicateShots; }

    /// The server has told something. Whoever takes messages in client data knows by their numbers which are new: see IsNewSequence.
    Event<void(PVPMatch& match)> lobbyChanged;
    /// Whether that seat's message wasn't taken yet. From now on it was.
    bool IsNewSequence(const ReplicaKey& key, int sequence);

    // ---- For the HUD

    struct Countdown {
        std::string header;
        std::string text;
        bool isShown = false;
    };
    Countdown MatchDisplayTime() const;

    // ---- For analytics

    MatchReport Describe() const;
    void AnalyticsRecordScopeOver() { ++numScopeOvers; }
    std::vector<std::string> userSpawnPoints, enemySpawnPoints; ///< in the order in which they were used

    /// For the log, if the server wants it.
    void PVPLog(std::string_view text) const;

private:
    friend class MatchMode;
    friend class MatchMode_Lobby;
    friend class MatchMode_MissionIntro;
    friend class MatchMode_MissionPlay;
    friend class MatchMode_MissionWaitKillResponse;
    friend class MatchMode_MissionWaitRoundEnd;
    friend class MatchMode_MissionOutro;
    friend class MatchMode_MissionMatchEnd;
    friend class MatchMode_MissionMatchResumedEnded;

    /// What becomes of a frame's time: the lobby is watched, or the server is told what happens.
    enum class UpdateMode { None, Lobby, Match };

    /// What a seat of this device has done since the server last heard of it.
    struct SeatNews {
        std::vector<MetaPvPShotRequest> shots;
        std::optional<Vector2> look;
        std::optional<bool> renderState;
        std::optional<std::pair<ReplicaKey, Vector3>> scopeOver; ///< the closest one
        bool isScopeZoomed = false;                              ///< goes on, as does the next one
        std::optional<SplineFollowData> splineFollow;
        std::vector<PVPTauntEvent> taunts;
        double unheardUntil = 0; ///< in seconds of real time: until then the other game may not have heard the last ones
    };
    struct SeatMessage {
        ReplicaKey key;
        std::string uid;
        bool isQuick = true;
        Vector2 look;
        std::vector<MetaPvPShotRequest> shots;
        std::optional<PVPClientData2> data2; ///< nothing leaves it as the server has it
        PVPClientData3 data3;
    };

    static const ReplicaKey nobody;
    /// So long the server waits for somebody who has fallen silent.
    static constexpr std::chrono::seconds patience{30};

    explicit PVPMatch(Beginning beginning);
    void RegisterMatchModes();

    /// It keeps the match until it has ended: the player may be done with it before the server has answered.
    TaskHandle StartTask(Task<> (PVPMatch::*task)());

    // ---- The lobby

    void TakeLobby(Lobby newLobby);
    /// Sends the request and takes the lobby that it brings.
    Task<Outcome> Ask(std::shared_ptr<RequestHandle> request);
    void WatchLobby();
    Task<> WatchLobby_Async();
    void UpdateKeepAlive();
    /// Empty for a stranger.
    std::string GetUID(const ReplicaKey& key) const;
    bool IsPlayedHere(const MetaPvPProfile& profile) const { return profile.IsMe() || (isOwner && profile.IsBot()); }
    bool HasEnded() const { return isRestartRaised || isMissionEnded || isCancelled; }

    // ---- What the server is told

    void UpdatePush();
    void ScheduleNextMatchPush(double seconds);
    Task<> Push_Async();
    SeatMessage TakeNews(const ReplicaKey& key);
    /// The server keeps only the last words of a seat. So these wait until the other game has asked for those before.
    static bool CanSpeak(const SeatNews& ofSeat);
    static void TakeTaunts(SeatNews& ofSeat, PVPClientData3& data);
    /// The server declines when messages of both players cross. Then it hears of shots and taunts once more.
    Task<Outcome> Tell(SeatMessage message);
    void ForgetNews();

    // ---- What it tells

    void UpdateReplicas();
    void UpdateReplicaLook() const;
    void ProcessReplicaShots();
    void ProcessScopes();

    // ---- Rounds

    void BeginRound();
    void OnRoundStart();
    void OnRoundEnd(const ReplicaKey& winner);
    /// In this round, also if this game has come back only after that.
    bool HasFallen(std::size_t seat) const;
    /// Somebody has fallen or left, or the server counts the next one.
    bool HasRoundEnded() const;
    /// Not valid for a draw: both have fallen, or nobody.
    const ReplicaKey& RoundWinner1v1() const;
    /// The server counts the next one.
    bool HasNextRound() const { return lobby->round >= round; }
    /// After a push.
    void CheckRoundEnd(bool hadKillShot);
    void UpdateMatchTimes();
    void TagLobbyMembers();
    Task<> RestartRound_Async();
    void ReportResult();
    void RegisterIntroEnd(DateTime end);

    std::shared_ptr<const PVPMatchDefinition> definition;
    Lobby lobby;
    std::string matchKey;
    DateTime createTime;
    int costOnJoin = -1;
    bool isOwner = false;
    bool isResumed = false;
    int nextBotID = 1;
    Map<int, std::string> botUIDs; ///< by which the server knows this game's bots
    Map<ReplicaKey, std::string> clientNames;

    bool isClosed = false;
    bool isCancelled = false;
    bool isSessionStarted = false;
    bool isMissionStarted = false;
    bool isMissionEnded = false;
    bool isRestartRaised = false;

    LogicControllerBase modes;
    MatchTimes times;
    UpdateMode updateMode = UpdateMode::None;
    TaskHandle messages;  ///< of the lobby's watch or of a push: one at a time
    double nextWatch = 0; ///< in seconds of real time, as the next one
    double nextPush = 0;
    double nextKeepAlive = 0;
    Set<ReplicaKey> disconnected;

    Map<ReplicaKey, SeatNews> news;
    std::optional<DateTime> matchSyncTime; ///< when the player was ready for the first round
    bool canReplicateShots = false;

    std::set<std::tuple<int, DateTime, MetaPvPShotType>> processedShots; ///< by shooter, time and type
    Map<ReplicaKey, int> sequences;                                      ///< the last that was taken from each seat

    int round = 1;
    Lobby roundStart; ///< the lobby as the round began
    bool hasRoundTimedOut = false;
    bool hasFiredKillShot = false;
    bool isCompletionShotShown = false;
    bool hasOverlappedCompletion = false;
    bool isAutoTagComplete = false;
    int lastTimerSecond = -1; ///< that was heard, as the next one
    int lastAutoTagSecond = -1;
    int numHeadShots = 0;
    MatchTrophies trophies;

    int numEnemyShots = 0;
    int numScopeOvers = 0;
    int numOnScreenFrames = 0;
    int numDisconnects = 0;
    std::vector<int> roundTimes; ///< in seconds
    std::vector<MetaID> startingChests;
};
