/*
 * Keeps a lobby's state from Waiting to Playing, or to Finished if it's given up before the first
 * round, and counts rounds, deaths and shots. The index of a seat is also that of its profile, so
 * both lists must grow and shrink together. A kill comes in through Update and AddShot, which
 * marks the target as fallen; IsRoundOver reads that mark, and Restart clears it for the next
 * round. Once IsComplete holds, GetWinner compares the deaths. Refusals are thrown before anything
 * is changed.
 */
#include "standin/matches/MatchRules.h"

#include <cmath>

#include "engine/NumberText.h"
#include "standin/MessageRegistration.h"

// ---- Seats and keys

std::size_t MatchLobby::FindSeat(const std::string& uid, const std::string& publicID) const
{
    // Of "m1 abc" the secret is "abc". Without a blank it's empty, which is refused below even if
    // a seat had an empty one.
    const std::size_t blank = uid.find(' ');
    const std::string secret = blank == uid.npos ? "" : uid.substr(blank + 1);
    const auto found = std::ranges::find(seats, secret, &MatchSeat::secret);
    if (secret.empty() || found == seats.end() || found->publicID != publicID)
        throw Declined("That isn't the player's seat");
    return static_cast<std::size_t>(found - seats.begin());
}

MetaPvPSearch MatchLobby::ShowTo(std::size_t seat) const
{
    // A copy, so that the secret is added for this one player alone, in the form that FindSeat
    // takes apart again.
    MetaPvPSearch shown = search;
    shown.uid += " " + seats[seat].secret;
    return shown;
}

// ---- The lobby

void MatchRules::NoteSign(std::size_t seat)
{
    constexpr std::int64_t patience = 30'000; // In milliseconds. By then the other one's game tells that he is gone.

    const std::int64_t time = UnixTimeMilliseconds(now);
    // The exchange notes the new sign and gives back the one before. Only who was heard of in the
    // last 30 seconds may judge the others: if both were away for a minute, the first to come back
    // doesn't win by that request.
    const bool wasHere = time - std::exchange(lobby.seats[seat].askedAt, time) <= patience; // Or it's he whom nobody has heard of.
    if (search.state != MetaPvPState::Playing || !wasHere)
        return;
    // Seats with the asker's own publicID are passed over, as a bot's seat bears that of the
    // lobby's owner. IsComplete is asked again for each seat, since one Leave can decide the
    // match.
    for (std::size_t i = 0; i < lobby.seats.size(); ++i)
        if (lobby.seats[i].publicID != lobby.seats[seat].publicID && time - lobby.seats[i].askedAt > patience && !IsComplete())
            Leave(i);
}

std::size_t MatchRules::Join(MetaPvPProfile profile, MatchSeat seat)
{
    if (search.state != MetaPvPState::Waiting || IsFull())
        throw Declined("No seat is free");
    profile.updated = ServerTime(now);
    profile.state = MetaPvPProfileState::Active;
    // Fills one team after the other: with two members each, the first two get team 0 and the next
    // two team 1. It has to be reckoned before the profile is added.
    profile.team = static_cast<std::int32_t>(search.profiles.size()) / search.numMembers;
    search.profiles.push_back(std::move(profile));
    search.updateTime = ServerTime(now);
    seat.askedAt = UnixTimeMilliseconds(now);
    lobby.seats.push_back(std::move(seat));
    return lobby.seats.size() - 1;
}

void MatchRules::Start(std::size_t seat)
{
    if (seat != 0)
        throw Declined("Only the lobby's owner starts the match");
    // A repeated request mustn't move the start time.
    if (search.state == MetaPvPState::Playing)
        return;
    if (!IsFull() || search.state != MetaPvPState::Waiting)
        throw Declined("A seat is empty");
    search.state = MetaPvPState::Playing;
    search.startTime = ServerTime(now + startDelay);
    // This stays at the moment of the request, while startTime lies five seconds ahead and may be
    // replaced by SetFirstRound.
    lobby.startedAt = UnixTimeMilliseconds(now);
    for (MetaPvPProfile& profile : search.profiles) // In the lobby they have only watched, for however long.
        profile.updated = ServerTime(now);
}

bool MatchRules::IsWaiting() const
{
    // Playing alone doesn't mean that the match has begun: the countdown set by Start still counts
    // as waiting, until it runs out or SetFirstRound is called.
    return search.state == MetaPvPState::Waiting ||
           (search.state == MetaPvPState::Playing && search.round == 0 && !lobby.hasFirstRound && now < search.startTime.Time());
}

void MatchRules::Leave(std::size_t seat)
{
    search.updateTime = ServerTime(now);
    if (search.state == MetaPvPState::Playing && IsWaiting()) {
        search.state = MetaPvPState::Finished;
    } else if (search.state == MetaPvPState::Playing) {
        // Once the match is decided, leaving changes only the profile's state and not the result.
        if (!IsComplete()) {
            // Set to the limit instead of counted up, so that the match is lost at once, whatever
            // the score was.
            search.profiles[seat].deaths = deathsToLose;
            lobby.seats[seat].fallenAt = 1; // Before any shot of which he may still tell.
        }
        search.profiles[seat].state = MetaPvPProfileState::Inactive;
    } else if (seat == 0) {
        search.state = MetaPvPState::Finished; // The others look for another one.
    } else if (search.state == MetaPvPState::Waiting) {
        // Whoever sat behind him moves up by one in both lists, so an index found before may no
        // longer fit.
        search.profiles.erase(search.profiles.begin() + static_cast<std::ptrdiff_t>(seat));
        lobby.seats.erase(lobby.seats.begin() + static_cast<std::ptrdiff_t>(seat));
    }
}

// ---- Rounds

void MatchRules::ExpectPlaying() const
{
    if (search.state != MetaPvPState::Playing)
        throw Declined("The match hasn't begun");
}

void MatchRules::SetFirstRound(std::size_t seat, DateTime start)
{
    constexpr std::chrono::minutes farthest{2};

    ExpectPlaying();
    // Rounds count from 0. The start may lie up to two minutes away in either direction, so one
    // that has just passed is accepted, too.
    if (seat != 0 || search.round != 0 || std::chrono::abs(start - now) > farthest)
        throw Declined("The first round can't begin then");
    search.startTime = ServerTime(start);
    lobby.hasFirstRound = true;
}

DateTime MatchRules::GetRoundStart() const
{
    // From the second round on, a startTime of 12:00:05 means that shots count from 12:00:09.
    return search.startTime.Time() + (search.round == 0 ? std::chrono::seconds(0) : introTime);
}

bool MatchRules::IsRoundOver() const
{
    constexpr std::chrono::seconds clockError{1};

    // A round also ends by time, one second early: with 60 seconds, it's over from the 59th on, so
    // a game whose clock runs slightly ahead isn't turned away.
    return std::ranges::any_of(lobby.seats, [](const MatchSeat& each) { return each.fallenAt != 0; }) ||
           now + clockError >= GetRoundStart() + std::chrono::seconds(lobby.roundSeconds);
}

void MatchRules::Restart()
{
    ExpectPlaying();
    if (!IsRoundOver() || IsComplete())
        return; // The other one has asked already, or there is none: whoever has lost stays down.
    ++search.round;
    // With the new start and the cleared fallenAt, IsRoundOver is false again, so the second
    // player's request doesn't skip a round.
    search.startTime = ServerTime(now + startDelay);
    for (std::size_t i = 0; i < lobby.seats.size(); ++i) {
        lobby.seats[i].fallenAt = 0;
        // Only the killed stand up again; whoever has left stays Inactive.
        if (search.profiles[i].state == MetaPvPProfileState::Killed)
            search.profiles[i].state = MetaPvPProfileState::Active;
    }
}

bool MatchRules::AreRoundsOver() const
{
    constexpr std::int32_t vehicleRounds = 3;

    // The third round has the number 2, so 3 is reached when Restart is called after it.
    return lobby.isVehicle && search.round >= vehicleRounds;
}

bool MatchRules::IsComplete() const
{
    return AreRoundsOver() || std::ranges::any_of(search.profiles, [](const MetaPvPProfile& each) { return each.deaths >= deathsToLose; });
}

std::optional<std::size_t> MatchRules::GetWinner() const
{
    if (!IsComplete() || search.profiles.size() != 2 || search.profiles[0].deaths == search.profiles[1].deaths)
        return std::nullopt;
    return search.profiles[0].deaths < search.profiles[1].deaths ? 0 : 1;
}

// ---- What happens in them

bool MatchRules::IsAlive(std::size_t seat, DateTime time) const
{
    const std::int64_t fallenAt = lobby.seats[seat].fallenAt;
    // The moment of the fall still counts, so two who hit each other in the same millisecond can
    // both fall. It also lets a shot count that was fired before the fall but told of later.
    return fallenAt == 0 || UnixTimeMilliseconds(time) <= fallenAt;
}

void MatchRules::Update(std::size_t seat, const std::array<std::string, 4>& data, std::array<float, 2> rot,
                        const std::vector<MetaPvPShotRequest>& shots)
{
    constexpr std::chrono::seconds clockError{1};
    struct Shot {
        std::size_t target;
        DateTime time;
    };

    // All shots are checked before the profile is touched, so a refused message leaves nothing
    // behind. A negative targetSeat becomes a huge number by the cast and fails the comparison
    // with the size.
    std::vector<Shot> checked;
    for (const MetaPvPShotRequest& shot : shots) {
        const std::optional<std::int64_t> time = FromText<std::int64_t>(shot.time);
        const auto target = static_cast<std::size_t>(shot.targetSeat);
        if (!time || *time <= 0 || *time > UnixTimeMilliseconds(now + clockError) || target >= search.profiles.size() || target == seat)
            throw Declined("Nobody can have fired that shot");
        checked.push_back({target, DateTime(std::chrono::milliseconds(*time))});
    }
    if (!std::isfinite(rot[0]) || !std::isfinite(rot[1]))
        throw Declined("Nobody looks there");

    MetaPvPProfile& profile = search.profiles[seat];
    std::string* const slots[]{&profile.data, &profile.data2, &profile.data3, &profile.data4};
    for (std::size_t i = 0; i < data.size(); ++i)
        if (!data[i].empty())
            *slots[i] = data[i];
    profile.rot = rot;
    profile.updated = search.updateTime = ServerTime(now);
    // The messages count rounds from 1, search.round from 0. Late shots of an earlier round, or
    // those from more than a second before this one began, are dropped without a refusal, as they
    // may come from an honest game.
    if (search.state == MetaPvPState::Playing)
        for (std::size_t i = 0; i < shots.size(); ++i)
            if (shots[i].round == search.round + 1 && checked[i].time + clockError >= GetRoundStart())
                AddShot(seat, checked[i].target, checked[i].time, shots[i].data, shots[i].type);
}

void MatchRules::AddShot(std::size_t seat, std::size_t target, DateTime time, std::int32_t data, MetaPvPShotType type)
{
    constexpr std::size_t capacity = 200; // All that happens between two messages, many times over.

    if (type == MetaPvPShotType::Kill) {
        // Once a result is counted, the score behind it mustn't change. A kill that is dropped
        // here doesn't get into the list of shots either.
        const bool isCounted = std::ranges::any_of(lobby.seats, &MatchSeat::hasEnded);
        if (isCounted || AreRoundsOver() || !IsAlive(seat, time) || lobby.seats[target].fallenAt != 0 ||
            search.profiles[target].deaths >= deathsToLose)
            return;
        lobby.seats[target].fallenAt = UnixTimeMilliseconds(time);
        search.profiles[target].state = MetaPvPProfileState::Killed;
        ++search.profiles[target].deaths;
        ++search.profiles[seat].kills;
    }
    search.shots.push_back({ServerTime(time), static_cast<std::int32_t>(seat), static_cast<std::int32_t>(target), data, type});
    // One has come in, so dropping the oldest entry is enough to stay at 200.
    if (search.shots.size() > capacity)
        search.shots.erase(search.shots.begin());
}

#include "standin/matches/MatchRules.described.h"
