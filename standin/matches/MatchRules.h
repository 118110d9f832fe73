// MatchRules.h: what two players may do in a match, and who wins it. The moment is told to it, so that tests can go through a match at
// once.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "pvp/lobby/MetaPvP.h"

/// What only the server knows of a seat.
struct MatchSeat {
    REFLECTED(MatchSeat)

    std::string secret;   ///< behind the match's key, it tells whose seat it is
    std::string publicID; ///< of the player who speaks for it: of a bot, the lobby's owner
    std::int32_t stake = 0;
    std::int32_t price = 0;       ///< what he has paid for it
    float liveFactor = 1;         ///< of the trophies for a victory, as he was promised them
    std::int32_t loseTrophy = 0;  ///< by how much his buffs change what a defeat costs
    std::int64_t askedAt = 0;     ///< when his game last asked for anything, in milliseconds since 1970
    std::int64_t fallenAt = 0;    ///< the same, in this round; 0 while he stands
    std::int64_t rivalUpdate = 0; ///< the same: until then it's known what a made-up player has done. 0 for others
    bool hasEnded = false;        ///< his result is counted
};

struct MatchLobby {
    REFLECTED(MatchLobby)

    MetaPvPSearch search;         ///< as its players see it, but for its key, which is the common part
    std::vector<MatchSeat> seats; ///< those of its profiles
    std::int32_t modes = 0;
    std::int32_t roundSeconds = 0;
    bool isVehicle = false;     ///< it's over after three rounds, whoever has fallen
    bool isOwn = false;         ///< its owner has asked for one of his own: nobody finds it, and he may bring bots
    std::int64_t startedAt = 0; ///< in milliseconds since 1970; 0 before that
    bool hasFirstRound = false; ///< its players have agreed on when it begins

    /// That of the key "match secret". Throws a ServerRefusal if it isn't the player's.
    std::size_t FindSeat(const std::string& uid, const std::string& publicID) const;
    /// As the one in that seat is told of it.
    MetaPvPSearch ShowTo(std::size_t seat) const;
};

/// In which lobby a player is, by his public id.
struct MatchPlace {
    REFLECTED(MatchPlace)

    std::string lobby; ///< empty for none
};

class MatchRules
{
public:
    MatchRules(MatchLobby& lobby, DateTime now) : lobby(lobby), search(lobby.search), now(now) {}

    static constexpr std::chrono::seconds startDelay{5}; ///< from the server's word to the beginning of a match or round
    static constexpr std::chrono::seconds introTime{4};  ///< in which the players look around before each round but the first
    static constexpr std::int32_t deathsToLose = 2;

    /// Throw a ServerRefusal for what nobody may do. Then nothing has changed.
    std::size_t Join(MetaPvPProfile profile, MatchSeat seat);
    void Start(std::size_t seat);
    /// Before the start he was never there; afterwards he has lost. If the countdown for the first round still runs, there is no match.
    void Leave(std::size_t seat);
    /// Whoever leaves now has lost nothing.
    bool IsWaiting() const;
    /// The players have agreed on when the first round begins.
    void SetFirstRound(std::size_t seat, DateTime start);
    /// What his game says that he has done. Empty texts leave what there is.
    void Update(std::size_t seat, const std::array<std::string, 4>& data, std::array<float, 2> rot,
                const std::vector<MetaPvPShotRequest>& shots);
    /// The next round, if the present one is over. Both may ask for it.
    void Restart();

    /// His game has asked for something. Who plays, and is heard of no more, has lost the match: the other one needn't wait for him.
    void NoteSign(std::size_t seat);
    bool IsFull() const { return search.profiles.size() >= static_cast<std::size_t>(search.numTeams * search.numMembers); }
    bool IsComplete() const;
    /// When the players can begin to shoot in this round.
    DateTime GetRoundStart() const;
    bool IsRoundOver() const;
    /// Nothing for a draw, or if it still goes on.
    std::optional<std::size_t> GetWinner() const;
    void AddShot(std::size_t seat, std::size_t target, DateTime time, std::int32_t data, MetaPvPShotType type);

private:
    void ExpectPlaying() const;
    bool AreRoundsOver() const;
    /// Whether he could still fire at that moment.
    bool IsAlive(std::size_t seat, DateTime time) const;

    MatchLobby& lobby;
    MetaPvPSearch& search;
    const DateTime now;
};
