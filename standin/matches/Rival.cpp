/*
 * Seats a made-up opponent beside a player who waits alone, and then acts for him. RivalPlan::Read
 * gets the settings, JoinRival chooses whose look he has, and PlayRival adds what he has done
 * since its last call. His seat's rivalUpdate holds how far that goes, and a value of 0 means that
 * nobody is to be played there. Events have fixed times after the start of the match or round, and
 * only those after rivalUpdate are added, so none comes twice however far apart the calls are.
 */
#include "standin/matches/Rival.h"

#include <cmath>

#include "cards/CardCatalogue.h"
#include "cards/kinds/SquadCardDefinition.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "engine/Files.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"
#include "standin/matches/MatchSeats.h"
#include "standin/players/PlayerLook.h"
#include "world/characters/CharacterManager.h"

namespace
{

std::chrono::milliseconds ToTime(float seconds)
{
    return std::chrono::milliseconds(std::llround(seconds * 1000));
}

/// As others see his first squad member.
std::vector<std::string> GetLooks(const ServerPlayer& player, const CardCatalogue& catalogue)
{
    // Takes the first card that is a squad member with a known base. The look is that of the base,
    // not of the card he owns.
    for (const MetaCard& card : player.cards) {
        const auto* member = catalogue.Find<SquadCardDefinition>(card.fID);
        if (const auto* base = member ? catalogue.Find<SquadCardDefinition>(member->baseID) : nullptr)
            return base->ResolvedSkinPartsList(false);
    }
    return {};
}

/// His own, unless the other one has brought another type, as the match asks for that.
std::string ChooseWeapon(const std::string& own, const MetaPvPProfile& other, const CardCatalogue& catalogue)
{
    // If the types differ, or his own weapon isn't found, he takes the very weapon that the other
    // one has brought. If the other one's data can't be read, he keeps his own.
    const std::optional<PVPClientData> data = PVPClientData::Read(other.data);
    const auto* brought = data ? catalogue.Find<WeaponCardDefinition>(data->weaponID) : nullptr;
    const auto* weapon = catalogue.Find<WeaponCardDefinition>(own);
    return brought && (!weapon || weapon->weaponType != brought->weaponType) ? brought->friendlyID : own;
}

/// Null for nobody.
const ServerPlayer* FindRival(const ServerMessage& message, const RivalPlan& plan, const CardCatalogue& catalogue)
{
    // Both lists grow together, so the index that ChooseRival finds among the levels fits the
    // players, too. Unknown ids are in neither.
    std::vector<const ServerPlayer*> players;
    std::vector<std::int32_t> levels;
    for (const std::string& id : plan.players)
        if (const ServerPlayer* player = message.server.GetPlayers().FindPublic(id)) {
            players.push_back(player);
            levels.push_back(PlayerLook(*player, catalogue).level);
        }
    // ChooseRival divides by a number that would be 0 for an empty list.
    if (players.empty())
        return nullptr;
    const ServerPlayer& me = message.player;
    // The sum serves as a counter that leads ChooseRival on to the next one after a match.
    const std::int64_t matches = me.GetAmount("commodityWinPvP") + me.GetAmount("commodityLosePvP") + me.GetAmount("commodityQuitPvP");
    return players[ChooseRival(levels, PlayerLook(me, catalogue).level, matches)];
}

/// Others play, too, and may look for somebody.
bool IsAnybodyThere(const ServerMessage& message)
{
    constexpr std::int64_t longest = 120; // In seconds, between two requests of a game.

    const std::int64_t now = UnixTimeSeconds(message.server.GetTime());
    return std::ranges::any_of(message.server.GetPlayers().GetAll(), [&](const auto& each) {
        return each.first != message.player.id && each.second.madeUpPace == 0 && now - each.second.lastAsked <= longest;
    });
}

/// The times k * every after the start that lie between two moments.
template<class Function>
void ForEachTime(DateTime start, float every, DateTime after, DateTime until, Function function)
{
    // An interval of 0 in the plan turns these events off.
    if (every <= 0)
        return;
    // At least a tenth of a second, so that a tiny interval can't bring a flood of events.
    const auto step = std::max(ToTime(every), std::chrono::milliseconds(100));
    // Begins behind what is already done instead of at the start: with a step of 10 seconds and
    // after at 25, k is 2 + 1, so the first time is 30. If after lies before the start, k begins
    // with 1.
    for (auto k = std::max<std::int64_t>((after - start) / step, 0) + 1; start + k * step <= until; ++k)
        if (start + k * step > after)
            function(start + k * step, static_cast<std::int32_t>(k));
}

/// In his body, where the kill camera looks.
std::int32_t MakeHit(std::int32_t damage)
{
    constexpr std::int32_t mostDamage = 255; // As many as a message can hold.
    const int bone = CharacterManager::BoneIDFromName("Spine");
    // The damage is clamped before the cast, as 300 would otherwise turn into 44.
    const PvPShotData hit{.boneID = static_cast<std::uint8_t>(bone),
                          .hitRegion = static_cast<std::uint8_t>(CharacterManager::HitRegionFromBoneID(bone)),
                          .damage = static_cast<std::uint8_t>(std::clamp(damage, 0, mostDamage))};
    return hit.Pack();
}

// The taunts 0 to 3 take turns. Each call replaces data3, so of several in one PlayRival only the
// last is seen.
void Speak(MetaPvPProfile& profile, std::int32_t number, DateTime time)
{
    PVPClientData3 data;
    data.sequence = number;
    data.AddTaunts({{number % 4, 0, time}});
    profile.data3 = data.ToJson();
}

} // namespace

RivalPlan RivalPlan::Read(const ServerMessage& message)
{
    const std::filesystem::path own = message.server.GetFolder() / "Rival.json";
    const std::filesystem::path usual = message.server.GetContent() / "server/Rival.json";
    // The file in the server's own folder goes before the usual one. If the chosen file can't be
    // read, the defaults hold.
    const std::filesystem::path& file = std::filesystem::exists(own) ? own : usual;
    const std::optional<std::string> text = Files::Read(file);
    return text ? FromJson<RivalPlan>(*text, {.file = file}) : RivalPlan();
}

std::size_t ChooseRival(const std::vector<std::int32_t>& levels, std::int32_t level, std::int64_t matches)
{
    // The levels must be sorted, as lower_bound relies on it, and there must be at least one.
    const std::size_t turns = std::min<std::size_t>(levels.size(), 3);
    const auto above = static_cast<std::size_t>(std::ranges::lower_bound(levels, level) - levels.begin());
    // The choice begins one place below the first who isn't weaker than the player, but leaves
    // room for all turns. With the levels 1, 3, 5, 7, 9 and a player at 6, above is 3 and first is
    // 2, so 5, 7 and 9 take turns.
    const std::size_t first = std::min(above - std::min<std::size_t>(above, 1), levels.size() - turns);
    // By the place in the whole list, so that nobody comes twice in a row when the player has reached the next level.
    const std::size_t turn = static_cast<std::size_t>(matches) % turns;
    // Finds the place in that range whose remainder by turns is turn. In the same example, after 4
    // matches turn is 1, and 2 + (1 + 3 - 2) % 3 gives place 4, where the 9 stands.
    return first + (turn + turns - first % turns) % turns;
}

void JoinRival(const ServerMessage& message, MatchLobby& lobby, const RivalPlan& plan, const CardCatalogue& catalogue)
{
    constexpr std::chrono::seconds alone{5}, withOthers{15}; // Two friends never press the button at the same moment.

    const DateTime now = message.server.GetTime();
    const bool wantsPeople = lobby.search.type == MetaPvPType::Team || lobby.search.type == MetaPvPType::TimedTeam;
    // A single profile is required, so another call after he has sat down does nothing.
    if (!wantsPeople || lobby.search.state != MetaPvPState::Waiting || lobby.search.profiles.size() != 1 ||
        now - lobby.search.createTime.Time() < (IsAnybodyThere(message) ? withOthers : alone))
        return;
    const ServerPlayer* player = FindRival(message, plan, catalogue);
    if (!player)
        return;
    const PVPClientData data{.assetIDs = GetLooks(*player, catalogue),
                             .name = MetaUTF8String::Decode(player->GetText("Name")),
                             .buffs = plan.buffs,
                             .weaponID = ChooseWeapon(PlayerLook(*player, catalogue).weapon, lobby.search.profiles[0], catalogue),
                             .publicID = player->publicID,
                             .health = 1000};
    MetaPvPProfile profile = DescribeSeat(message, *player, catalogue);
    profile.data = data.ToJson();
    // The rivalUpdate given here is what lets PlayRival act for this seat, from this moment on.
    MatchRules(lobby, now)
        .Join(std::move(profile), {.secret = MakeServerId(), .publicID = player->publicID, .rivalUpdate = UnixTimeMilliseconds(now)});
}

void PlayRival(MatchLobby& lobby, const RivalPlan& plan, DateTime now)
{
    constexpr std::size_t player = 0, rival = 1;
    constexpr float turnTime = 3; // In seconds.

    if (lobby.search.state != MetaPvPState::Playing || lobby.seats.size() != 2 || lobby.seats[rival].rivalUpdate == 0)
        return;
    MatchSeat& seat = lobby.seats[rival];
    MetaPvPProfile& profile = lobby.search.profiles[rival];
    const DateTime start(std::chrono::milliseconds(lobby.startedAt));
    // With silentAfter he acts up to that moment and no further. Then his askedAt stands still, so
    // NoteSign can take him for gone, like a player whose connection broke.
    const DateTime until = plan.silentAfter > 0 ? std::min(now, start + ToTime(plan.silentAfter)) : now;
    const DateTime after(std::chrono::milliseconds(seat.rivalUpdate));
    if (until <= after)
        return;
    // Moved on at once, so that it also holds if the function returns early below. The old moment
    // lives on in after.
    seat.rivalUpdate = seat.askedAt = UnixTimeMilliseconds(until);
    profile.updated = ServerTime(until);
    // Depends on the time since the start alone, so his view sways between -10 and 10 without a
    // jump between calls.
    profile.rot = {std::sin(std::chrono::duration<float>(until - start).count() / turnTime) * 10, 0};
    PVPClientData2 data;
    data.AddMatchSync(start);
    data.scopeZoomed = true;
    profile.data2 = data.ToJson();
    ForEachTime(start, plan.tauntsEvery, after, until, [&](DateTime time, std::int32_t number) { Speak(profile, number, time); });

    // Until the first round is agreed on, startTime may still change, so no shots can be placed by
    // it.
    if (lobby.search.round == 0 && !lobby.hasFirstRound)
        return;
    MatchRules rules(lobby, until);
    const DateTime roundStart = rules.GetRoundStart();
    const auto round = static_cast<std::size_t>(lobby.search.round);
    // The last entry holds for all further rounds: with 10 and 8, the third round takes 8, too. An
    // empty list gives 0, which means that he never kills.
    const float delay = plan.killsAfter.empty() ? 0 : plan.killsAfter[std::min(round, plan.killsAfter.size() - 1)];
    const DateTime kill = roundStart + ToTime(delay);
    // Misses and hits end a millisecond before the kill, so that none falls on the same moment or
    // comes after it.
    const DateTime end = delay > 0 ? std::min(until, kill - std::chrono::milliseconds(1)) : until;
    ForEachTime(roundStart, plan.missesEvery, after, end, [&](DateTime time, std::int32_t) {
        if (!rules.IsRoundOver())
            rules.AddShot(rival, player, time, 0, MetaPvPShotType::Miss);
    });
    if (delay <= 0)
        return;
    if (lobby.isVehicle) {               // There nobody falls at the first hit.
        constexpr std::int32_t hits = 4; // With the deadly one.
        const std::int32_t health = PVPClientData::Read(lobby.search.profiles[player].data).value_or(PVPClientData()).health;
        // With a delay of 8 seconds and a health of 1000, he takes 250 at 2, 4 and 6 seconds. The
        // fourth would be the kill, which is added below.
        ForEachTime(roundStart, delay / hits, after, end, [&](DateTime time, std::int32_t number) {
            if (number < hits && !rules.IsRoundOver())
                rules.AddShot(rival, player, time, MakeHit(health / hits), MetaPvPShotType::Hit);
        });
    }
    // True for the one call whose span holds the kill. AddShot still decides whether it counts: if
    // he himself fell before that moment, it's dropped.
    if (kill > after && kill <= until)
        rules.AddShot(rival, player, kill, MakeHit(std::numeric_limits<std::int32_t>::max()), MetaPvPShotType::Kill);
}

#include "standin/matches/Rival.described.h"
