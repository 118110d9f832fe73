// Matches of two players: who meets whom, and what they win.
#include <cmath>

#include "cards/buffs/BuffStats.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "data/ZubJson.h"
#include "engine/NumberText.h"
#include "missions/schedule/PVPMatchDefinition.h"
#include "player/MetaMissions.h"
#include "player/MissionRequests.h"
#include "player/ProfileManager.h"
#include "pvp/match/VictoryTrophies.h"
#include "standin/AdvertRegistration.h"
#include "standin/CardRules.h"
#include "standin/Post.h"
#include "standin/StandIn.h"
#include "standin/matches/MatchSeats.h"
#include "standin/matches/Rival.h"
#include "standin/messages/MissionMessages.h"
#include "standin/messages/PlayerEvents.h"
#include "standin/messages/RaidBosses.h"
#include "tuning/LiveTweakItem.h"

namespace
{

// Finding a match takes the price from this card and GiveBack returns it to the same one, so both
// must go on using this name.
constexpr const char* stakeCommodity = "commodityPvPEnergy";

// The lobby is a reference into the message's records, so a Seat is of use only while that record
// exists.
struct Seat {
    MatchLobby& lobby;
    std::size_t index;
};

// The message's first string names the seat. Its part before the first space is the key of the
// lobby's record, so "abc 1" looks up "abc", and without a space the whole string is the key. The
// whole string, together with the player's public ID, then picks the seat. Handlers that start
// here also get NoteSign called for that seat.
Seat FindSeat(ServerMessage& message)
{
    const std::string& uid = message.s.at(0);
    const std::string common = uid.substr(0, uid.find(' '));
    // This has to come before Get, which PvPFind also uses with ids that have no record yet.
    if (!message.records.Find<MatchLobby>(common))
        throw Declined("There is no such match");
    auto& lobby = message.records.Get<MatchLobby>(common);
    const std::size_t index = lobby.FindSeat(uid, message.player.publicID);
    MatchRules(lobby, message.server.GetTime()).NoteSign(index);
    return {lobby, index};
}

void Reply(ServerMessage& message, const Seat& seat)
{
    // The rival has his turn before the lobby is shown, so that the answer includes what he has
    // just done.
    PlayRival(seat.lobby, RivalPlan::Read(message), message.server.GetTime());
    message.AddRecord(MetaMessageResponseID::ResponsePvP, seat.lobby.ShowTo(seat.index));
}

MatchRules MakeRules(const ServerMessage& message, MatchLobby& lobby)
{
    return {lobby, message.server.GetTime()};
}

// ---- What a match brings

/// For a stake from 1 on: the nearest entry if the list is too short.
float GetMultiplier(const std::vector<float>& multipliers, std::int32_t stake)
{
    // With three entries, stake 1 takes the first and stake 5 the third. Stake 0 would give index
    // -1, which is raised to 0. An empty list leaves the amount as it is.
    return multipliers.empty() ? 1
                               : multipliers[static_cast<std::size_t>(std::clamp<std::int64_t>(stake - 1, 0, std::ssize(multipliers) - 1))];
}

void ChangeTrophies(ServerPlayer& player, std::int64_t change)
{
    // Both cards change by the same amount, and neither falls below 0: from 5, a change of -8
    // leads to 0.
    for (const char* trophies : {"commodityTrophy", "commodityLTrophy"}) {
        std::int64_t& value = player.GetCard(trophies).value;
        value = std::max<std::int64_t>(value + change, 0);
    }
}

/// A winner has room for four. Some of his victories bring better ones.
void GiveChest(ServerPlayer& player)
{
    constexpr std::int64_t slots = 4, better = 4, best = 12;

    // CountResult raises this count before it calls GiveChest, so the present victory is part of
    // it. Victories 12 and 24 give rank 3, victories 4, 8 and 16 give rank 2, and those between
    // give rank 1. The test for 12 comes first, because multiples of 12 are multiples of 4 as
    // well.
    const std::int64_t wins = player.GetAmount("commodityWinPvP");
    const int rank = wins % best == 0 ? 3 : wins % better == 0 ? 2 : 1;
    // A chest's value is the number of its slot. The new one takes the lowest number from 0 to 3
    // that no other chest has, and if all four are taken the victory brings none.
    for (std::int64_t slot = 0; slot < slots; ++slot) {
        const auto isThere = [&](const MetaCard& card) { return card.fID.starts_with("miscChest_") && card.value == slot; };
        if (std::ranges::none_of(player.cards, isThere)) {
            player.cards.push_back({.fID = fmt::format("miscChest_{}_0", rank), .iID = MetaID(MakeServerId()), .value = slot});
            return;
        }
    }
}

/// Of the victories in a row, as many as the weapon allows that he has brought.
std::int64_t GetCountedStreak(const ServerPlayer& player, const CardRules& rules, const MetaPvPProfile& seat, std::int32_t buff)
{
    constexpr std::int32_t highestBuff = 10;

    // The weapon is read from the data that the player's game sent for the seat. It counts only if
    // he owns that card and the catalogue has it as a weapon. Otherwise the limit is 0, and so is
    // the streak.
    const std::optional<PVPClientData> data = PVPClientData::Read(seat.data);
    const CardDefinition* card = data && player.Has(data->weaponID) ? rules.GetCatalogue().Find(data->weaponID) : nullptr;
    // The catalogue returns the general CardDefinition, so this test must succeed before the cast
    // below may be made.
    const bool isWeapon = card && card->GetType().IsA(*reflect::TypeOf<WeaponCardDefinition>());
    const std::int64_t limit = isWeapon ? static_cast<const WeaponCardDefinition*>(card)->maxPVPWinStreak +
                                              rules.CountBuff(BuffStats::PVPWinStreakHash, buff, highestBuff)
                                        : 0;
    // While the crown is active the whole limit counts, however short the streak is. Otherwise the
    // smaller number does: a streak of 7 with a limit of 5 counts as 5.
    return rules.IsActive("miscCrown_MaxPStreak") ? limit : std::min(player.GetAmount("commodityPvPStreak"), limit);
}

// Adds up what stake, region and streak bring, then the bonuses from the end message. Those are
// limited as a sum, and the crown doubles the whole, bonuses included.
std::int64_t GetVictoryTrophies(const ServerPlayer& player, const CardRules& rules, const MatchSeat& seat, const MetaPvPProfile& profile,
                                const MetaEndMissionData& end)
{
    const TrophyRates rates{rules.GetConsts(), seat.liveFactor};
    // A region's rate below 0 counts as 0, so it never lowers what the other parts bring.
    std::int64_t sum = rates.GetOfStake(seat.stake) + std::max(rates.GetOfRegion(player.GetAmount("commoditySniperRgn")), 0) +
                       rates.GetOfStreak(GetCountedStreak(player, rules, profile, end.winStreakBuff));
    const std::int32_t most = rates.consts.pvpBaseWinTrophies; // Buffs never bring more than the match itself.
    std::int64_t bonus = rates.Scale(rules.CountBuff(BuffStats::PVPHeadshotTrophyHash, end.headShotTrophies, most));
    for (const std::int32_t each : {end.buffTrophies, end.perkTrophies, end.squadTrophies})
        bonus += rates.Scale(rules.CountBuff(BuffStats::PVPTrophyHash, each, most));
    // Each bonus has been counted on its own, so together they could still exceed the limit. If
    // the scaled limit is 30 and the bonuses come to 45, only 30 are added.
    sum += std::min<std::int64_t>(bonus, rates.Scale(most));
    return (rules.IsActive("miscCrown_TrophyBst") ? 2 : 1) * sum;
}

/// Throws a ServerRefusal if they can't be.
void CheckTrophies(const MetaEndMissionData& end)
{
    // Four 32-bit amounts can add up to more than 32 bits hold, so the sum is wider.
    std::int64_t sum = 0;
    for (const std::int32_t each : {end.buffTrophies, end.perkTrophies, end.squadTrophies, end.headShotTrophies}) {
        // Without this test a negative part could make up for one that is too large, and the sum
        // would still fit.
        if (each < 0)
            throw Declined("No match takes trophies from its winner");
        sum += each;
    }
    // Parts of 5, 3, 0 and 2 need a total of exactly 10.
    if (end.trophiesWon != sum)
        throw Declined("The trophies don't add up");
}

/// A match against a bot decides the mission in whose place it was.
void EndCampaignMatch(ServerMessage& message, CardRules& rules, const MatchLobby& lobby, bool hasWon)
{
    constexpr std::size_t fields = 4; // Of the region, the set, the mission and the match.

    const std::filesystem::path data = message.server.GetContent() / "data";
    std::vector<std::string> regions;
    // FindDefinition builds the same list from the same file. MatchMap needs it in both places, so
    // that the map here compares with the one that was accepted when the match was looked for.
    for (const MetaCampaignData& region : FromJsonFile<std::vector<MetaCampaignData>>(data / "Campaign.JSON"))
        regions.push_back(region.regionID);
    const auto matches = FromJsonFile<std::vector<PVPMatchDefinition>>(data / "PVPMatchDefs1v1.JSON");
    // An alias has its parts between colons. In "r:s:4:m" the set is "s", the mission "4" and the
    // match's friendlyID "m".
    for (const std::string& alias : rules.GetConsts().pvpOnboardingMissionAlias) {
        std::vector<std::string> parts;
        for (const auto part : std::views::split(alias, ':'))
            parts.emplace_back(part.begin(), part.end());
        // An alias of fewer than four parts is treated like an unknown match, so that parts[3] is
        // never read beyond the end.
        const auto match = parts.size() < fields ? matches.end() : std::ranges::find(matches, parts[3], &PVPMatchDefinition::friendlyID);
        // The loop goes on after a hit, so each alias whose match has the lobby's modes and map
        // decides its mission. DecideMission passes over those that are closed to the player or
        // already completed.
        if (match != matches.end() && match->MatchModes() == lobby.modes && match->MatchMap(regions) == lobby.search.map)
            DecideMission(message, rules, parts[1], parts[2], hasWon);
    }
}

/// What the match has brought the player, which counts once. Who leaves it before its end has lost it. Returns whether he has won; nothing
/// if it doesn't count, such as a draw. In place of a mission that is a defeat.
std::optional<bool> CountResult(ServerMessage& message, ServerPlayer& player, CardRules& rules, MatchLobby& lobby, std::size_t index,
                                const MetaEndMissionData& data)
{
    MatchRules match = MakeRules(message, lobby);
    const bool hasQuit = !match.IsComplete();
    // Leaving comes before the question of who has won, so that GetWinner judges the match as it
    // stands without him.
    if (hasQuit)
        match.Leave(index);
    MatchSeat& seat = lobby.seats[index];
    // This is set before any of the returns below. A draw is thereby settled too, and neither
    // PvPMatchEnd nor LeaveLast counts the match a second time.
    seat.hasEnded = true;
    const std::optional<std::size_t> winner = match.GetWinner();
    // An empty winner equals no index, so a draw makes this false.
    const bool hasWon = winner == index;
    // Such a match changes no trophies, streak or chests. If the player has quit, the mission
    // stays undecided, though the result is still returned.
    if (lobby.search.type == MetaPvPType::CampaignBot) {
        if (!hasQuit)
            EndCampaignMatch(message, rules, lobby, hasWon);
        return hasWon;
    }
    const bool isAlone = std::ranges::count(lobby.seats, seat.publicID, &MatchSeat::publicID) > 1; // He has played the other one himself.
    if (!winner || isAlone)
        return std::nullopt;
    if (hasWon) {
        // The order matters. The trophies are worked out from the streak before this victory, so
        // it is raised only afterwards, while GiveChest needs the number of victories with this
        // one in it.
        ChangeTrophies(player, GetVictoryTrophies(player, rules, seat, lobby.search.profiles[index], data));
        ++player.GetCard("commodityPvPStreak").value;
        ++player.GetCard("commodityWinPvP").value;
        GiveChest(player);
    } else {
        const MetaConsts& consts = rules.GetConsts();
        // PvPMatchStart keeps loseTrophy between minus and plus the base, so this is never below 0
        // for a base that isn't. With a base of 20, a change of -5 and a multiplier of 1.5 the
        // loss is 22.5, which lround makes 23.
        const auto lost = static_cast<float>(consts.pvpBaseLoseTrophies + seat.loseTrophy);
        ChangeTrophies(player, -std::lround(lost * GetMultiplier(consts.pvpStaminaLoseMultipliers, seat.stake)));
        constexpr std::int32_t certain = 100;
        // The roll must be below the chance: with a chance of 30, a roll of 29 keeps the streak
        // and one of 30 doesn't. A negative roll never keeps it.
        const bool isKept =
            data.winStreakRoll >= 0 && data.winStreakRoll < rules.CountBuff(BuffStats::PVPKeepWinStreakHash, data.keepWinStreak, certain);
        if (!isKept && !rules.IsActive("miscCrown_581310"))
            player.GetCard("commodityPvPStreak").value = 0;
        ++player.GetCard(hasQuit ? "commodityQuitPvP" : "commodityLosePvP").value;
    }
    return hasWon;
}

// ---- Coming and going

ServerPlayer& GetPlayer(ServerMessage& message, const MatchSeat& seat)
{
    // The sender is already at hand in the message, and others are looked up. A bot that came by
    // PvPJoin has its owner's public ID, so for its seat this returns the owner.
    return seat.publicID == message.player.publicID ? message.player : message.GetOther(MetaID(seat.publicID));
}

void GiveBack(ServerMessage& message, const MatchSeat& seat)
{
    // The price is what was really paid, which may be less than the stake. Seats that paid
    // nothing, such as those of bots, stop here without a search for their player.
    if (seat.price != 0)
        GetPlayer(message, seat).GetCard(stakeCommodity).value += seat.price;
}

/// The player learns from his post how a match has ended that his game didn't end, since it was closed, for instance.
void EndWithoutHim(ServerMessage& message, MatchLobby& lobby, std::size_t index)
{
    ServerPlayer& player = GetPlayer(message, lobby.seats[index]);
    // The rules are made for the seat's player and not for the sender, since RemoveOld may come
    // here for somebody else.
    CardRules rules(message, player);
    // No end message came from his game, so the data is empty and names no bonuses.
    const std::optional<bool> hasWon = CountResult(message, player, rules, lobby, index, {});
    if (hasWon && lobby.search.type != MetaPvPType::CampaignBot)
        SendPost(message, player.publicID,
                 {.msgType = MetaMessageType::MsgTypeNewText,
                  .strs = {{"TX_INBOXMESSAGE_MatchOver_Title"},
                           {*hasWon ? "TX_INBOXMESSAGE_MatchOver_Won" : "TX_INBOXMESSAGE_MatchOver_Lost"},
                           {"TX_GENERIC_OK"}}});
}

// Whether leaving costs anything depends on how far the match is. While it waits, stakes go back.
// Once it is being played and has its first round, it is counted as ended by him. In between, he
// just goes.
void Leave(ServerMessage& message, MatchLobby& lobby, std::size_t index)
{
    // This is a copy because leaving a waiting lobby takes the seat away, while the prices are
    // still needed for giving back.
    const std::vector<MatchSeat> seats = lobby.seats;
    // This has to be asked first, since leaving changes the state that the answer depends on.
    const bool wasWaiting = MakeRules(message, lobby).IsWaiting();
    if (!wasWaiting && lobby.search.state == MetaPvPState::Playing && lobby.hasFirstRound && !seats[index].hasEnded)
        EndWithoutHim(message, lobby, index);
    MakeRules(message, lobby).Leave(index);
    if (wasWaiting)
        for (std::size_t i = 0; i < seats.size(); ++i)
            if (i == index || lobby.search.state == MetaPvPState::Finished)
                GiveBack(message, seats[i]);
}

void LeaveLast(ServerMessage& message)
{
    // The place is emptied at once, so a later call finds nothing to leave. The lobby itself may
    // be gone by then, as RemoveOld takes old ones away.
    const std::string last = std::exchange(message.records.Get<MatchPlace>(message.player.publicID).lobby, {});
    if (last.empty() || !message.records.Find<MatchLobby>(last))
        return;
    auto& lobby = message.records.Get<MatchLobby>(last);
    // A bot in the lobby has the same public ID, but PvPJoin accepts only an owner in seat 0, so
    // the search meets his own seat first.
    const auto seat = std::ranges::find(lobby.seats, message.player.publicID, &MatchSeat::publicID);
    if (seat != lobby.seats.end() && !seat->hasEnded && lobby.search.state != MetaPvPState::Finished)
        Leave(message, lobby, static_cast<std::size_t>(seat - lobby.seats.begin()));
}

const PlayerEventRegistration arrivals(PlayerEvent::CameIn, [](ServerMessage& message) {
    // A message without that number counts as a fresh arrival, and the last match is left.
    const bool goesOn = !message.i.empty() && message.i[0] != 0; // With the match that an error has interrupted.
    if (!goesOn)
        LeaveLast(message);
});

/// Throws a ServerRefusal if there is no match of those modes on that map.
PVPMatchDefinition FindDefinition(const ServerMessage& message, std::int32_t modes, std::int32_t map)
{
    const std::filesystem::path data = message.server.GetContent() / "data";
    std::vector<std::string> regions;
    for (const MetaCampaignData& region : FromJsonFile<std::vector<MetaCampaignData>>(data / "Campaign.JSON"))
        regions.push_back(region.regionID);
    for (const PVPMatchDefinition& match : FromJsonFile<std::vector<PVPMatchDefinition>>(data / "PVPMatchDefs1v1.JSON"))
        if (match.MatchModes() == modes && match.MatchMap(regions) == map)
            return match;
    throw Declined("There is no such match");
}

/// The server's scheduled tweak of that type. Nothing while there is none.
std::optional<float> GetLiveTweak(const ServerMessage& message, LiveTweakItem::ItemType type)
{
    const std::filesystem::path file = message.server.GetContent() / "data/LiveTweaks.JSON";
    if (std::filesystem::exists(file))
        for (const SSLiveTweakInfo& info : FromJsonFile<std::vector<SSLiveTweakInfo>>(file))
            if (const LiveTweakItem tweak(info); tweak.GetItemType() == type && tweak.GetIsScheduled(message.server.GetTime()))
                return tweak.GetIsActive(message.server.GetTime()) ? std::optional(tweak.GetValue(0, 1)) : std::nullopt;
    return std::nullopt;
}

/// Whose game was closed in it may come back much later, and finds in his post how it has ended.
void RemoveOld(ServerMessage& message, const std::string& id)
{
    auto& lobby = message.records.Get<MatchLobby>(id);
    for (std::size_t i = lobby.seats.size(); i-- > 0;) { // Who leaves while it still waits takes his seat away.
        const ServerPlayer* player = message.server.GetPlayers().FindPublic(lobby.seats[i].publicID);
        // The state is read anew for each seat, since one player's leaving can finish the lobby
        // for the rest. Seats of unknown players, of bots and of players with a madeUpPace are
        // passed over.
        if (player && player->madeUpPace == 0 && !lobby.seats[i].hasEnded && lobby.search.state != MetaPvPState::Finished &&
            lobby.search.type != MetaPvPType::CampaignBot && !lobby.search.profiles[i].IsBot())
            Leave(message, lobby, i);
    }
    // This comes last, because the loop and Leave work on the record itself.
    message.records.Remove<MatchLobby>(id);
}

/// The oldest one that waits for somebody like him. Those that nobody needs any more go.
std::string FindWaiting(ServerMessage& message, const MetaPvPSearch& wanted, std::int32_t modes)
{
    constexpr std::chrono::hours oldest{2};
    constexpr std::int64_t patience = 10'000; // In milliseconds.

    const DateTime now = message.server.GetTime();
    std::optional<MetaPvPSearch> found;
    for (const MatchLobby& lobby : message.records.GetAll<MatchLobby>()) {
        const MetaPvPSearch& search = lobby.search;
        if (now - search.updateTime.Time() > oldest)
            RemoveOld(message, search.uid);
        else if (search.state == MetaPvPState::Waiting && search.type == wanted.type && search.map == wanted.map && lobby.modes == modes &&
                 !lobby.isOwn && search.profiles.size() == 1 && UnixTimeMilliseconds(now) - lobby.seats[0].askedAt <= patience &&
                 lobby.seats[0].publicID != message.player.publicID && (!found || search.createTime < found->createTime))
            found = search;
    }
    return found ? found->uid : "";
}

const MessageRegistration find("PvPFind", [](ServerMessage& message) {
    CardRules rules(message);
    // The other numbers are the teams and the members of each, which must be 2 and 1, and in
    // fourth place whether the lobby is the player's own.
    const std::int32_t type = message.i.at(0), map = message.i.at(1), modes = message.i.at(5), stake = message.i.at(6);
    const auto maxStake = static_cast<std::int32_t>(rules.GetConsts().pvpStaminaWinMultipliers.size());
    const std::int32_t leastStake = type == static_cast<std::int32_t>(MetaPvPType::CampaignBot) ? 0 : 1; // That is a mission.
    // With three win multipliers, stakes from 1 to 3 are taken, and with none only 1. A mission
    // may also have 0.
    if (type < 0 || type > 4 || message.i.at(2) != 2 || message.i.at(3) != 1 || stake < leastStake || stake > std::max(maxStake, 1))
        throw Declined("There is no such match");
    // The request is checked before the last match is left, so a match that doesn't exist costs
    // the player nothing. Leaving comes before paying, because a stake that it gives back can then
    // pay for this match.
    const PVPMatchDefinition definition = FindDefinition(message, modes, map);
    LeaveLast(message);
    // The tweak takes 1 off whatever its value is: a stake of 3 costs 2, and a stake of 1 nothing.
    // For a stake of 0 the price becomes -1, so it is tested here and raised to 0 for the seat.
    const std::int32_t price = stake - (GetLiveTweak(message, LiveTweakItem::ItemType::NoPvPEnergyCost) ? 1 : 0);
    if (price > 0)
        rules.Pay(fmt::format("{}:{}", stakeCommodity, price));

    const ServerTime now(message.server.GetTime());
    const MetaPvPSearch wanted{.uid = MakeServerId(),
                               .createTime = now,
                               .updateTime = now,
                               .type = static_cast<MetaPvPType>(type),
                               .numTeams = 2,
                               .numMembers = 1,
                               .map = map};
    const bool isOwn = message.i.at(4) != 0 || wanted.type == MetaPvPType::CampaignBot;
    std::string id = isOwn ? "" : FindWaiting(message, wanted, modes);
    if (id.empty()) {
        // The record's key and the uid within the search must be the same, since RemoveOld is
        // called with the uid and finds the lobby by it.
        id = wanted.uid;
        message.records.Get<MatchLobby>(id) = {
            .search = wanted, .modes = modes, .roundSeconds = definition.roundTime, .isVehicle = definition.IsVehicle(), .isOwn = isOwn};
    }
    auto& lobby = message.records.Get<MatchLobby>(id);
    MetaPvPProfile profile = DescribeSeat(message, message.player, rules.GetCatalogue());
    // GetCountedStreak reads the weapon from this text when the match is over.
    profile.data = message.s.at(0);
    const std::size_t seat =
        MakeRules(message, lobby)
            .Join(std::move(profile), {.secret = MakeServerId(),
                                       .publicID = message.player.publicID,
                                       .stake = stake,
                                       .price = std::max(price, 0),
                                       .liveFactor = GetLiveTweak(message, LiveTweakItem::ItemType::PvPTrophyMult).value_or(1)});
    // LeaveLast finds the lobby by this note when the player looks for another match or comes in
    // again.
    message.records.Get<MatchPlace>(message.player.publicID).lobby = id;
    Reply(message, {lobby, seat});
});

/// A bot, which the lobby's owner plays.
const MessageRegistration join("PvPJoin", [](ServerMessage& message) {
    const Seat owner = FindSeat(message);
    if (owner.index != 0 || message.i.at(0) == 0)
        throw Declined("Only bots come that way, and only by the lobby's owner");
    if (!owner.lobby.isOwn)
        throw Declined("No bot plays in this match");
    MetaPvPProfile bot;
    bot.data = message.s.at(1);
    // The bot sits under its owner's public ID. CountResult therefore counts such a match only as
    // a mission, and otherwise takes it as one that he has played against himself.
    const std::size_t seat =
        MakeRules(message, owner.lobby).Join(std::move(bot), {.secret = MakeServerId(), .publicID = message.player.publicID});
    Reply(message, {owner.lobby, seat});
});

const MessageRegistration leave("PvPLeave", [](ServerMessage& message) {
    const Seat seat = FindSeat(message);
    // The answer is made before he leaves, since his seat may be gone afterwards and the index
    // with it.
    message.AddRecord(MetaMessageResponseID::ResponsePvP, seat.lobby.ShowTo(seat.index));
    if (seat.lobby.search.state != MetaPvPState::Finished)
        Leave(message, seat.lobby, seat.index);
    message.records.Get<MatchPlace>(message.player.publicID).lobby.clear();
});

const MessageRegistration watch("PvPWatchQ", [](ServerMessage& message) {
    const Seat seat = FindSeat(message);
    // Here a rival may join, before Reply, so that the answer can already show him. The heartbeat
    // below leaves that out.
    JoinRival(message, seat.lobby, RivalPlan::Read(message), CardRules(message).GetCatalogue());
    Reply(message, seat);
});
const MessageRegistration heartBeat("PvPHeartBeatQ", [](ServerMessage& message) { Reply(message, FindSeat(message)); });

const MessageRegistration update("PvPUpdate", [](ServerMessage& message) {
    const Seat seat = FindSeat(message);
    // With 0 the message only asks for the state.
    if (message.i.at(0) != 0)
        MakeRules(message, seat.lobby).Start(seat.index);
    Reply(message, seat);
});

// ---- The match

const MessageRegistration start("PvPMatchStart", [](ServerMessage& message) {
    const Seat seat = FindSeat(message);
    const std::int32_t base = CardRules(message).GetConsts().pvpBaseLoseTrophies, change = message.i.at(0);
    // CountResult adds this change to the base, so with a base of 20 a defeat costs between 0 and
    // 40 before the multiplier.
    if (change < -base || change > base)
        throw Declined("No perk does that");
    seat.lobby.seats[seat.index].loseTrophy = change;
    Reply(message, seat);
});

const MessageRegistration info("PvPMatchInfo", [](ServerMessage& message) {
    const Seat seat = FindSeat(message);
    // The time comes as text, in milliseconds since 1970. Text that is no number, a negative time
    // and one more than an hour ahead are refused before it becomes a DateTime.
    const std::optional<std::int64_t> time = FromText<std::int64_t>(message.s.at(1));
    if (!time || *time < 0 || *time > UnixTimeMilliseconds(message.server.GetTime() + std::chrono::hours(1)))
        throw Declined("The first round can't begin then");
    MakeRules(message, seat.lobby).SetFirstRound(seat.index, DateTime(std::chrono::milliseconds(*time)));
    Reply(message, seat);
});

void TakeUpdate(ServerMessage& message)
{
    const Seat seat = FindSeat(message);
    // The message has y before x, and Update gets them in that order as well.
    const std::optional<float> y = FromText<float>(message.s.at(3)), x = FromText<float>(message.s.at(4));
    if (!x || !y)
        throw Declined("Nobody looks there");
    MakeRules(message, seat.lobby)
        .Update(seat.index, {message.s.at(1), message.s.at(2), message.s.at(6), message.s.at(7)}, {*y, *x},
                ZubJson::ToObject<std::vector<MetaPvPShotRequest>>(message.s.at(5), ZubJson::JsonLib::MapperJson));
    Reply(message, seat);
}
// Both names share one handler, so a change to TakeUpdate affects both.
const MessageRegistration matchUpdate("PvPMatchUpdate", &TakeUpdate);
const MessageRegistration matchUpdateQuick("PvPMatchUpdateQ", &TakeUpdate);

const MessageRegistration respawn("PvPMatchRespawn", [](ServerMessage& message) { Reply(message, FindSeat(message)); });

const MessageRegistration restart("PvPMatchRestart", [](ServerMessage& message) {
    const Seat seat = FindSeat(message);
    MakeRules(message, seat.lobby).Restart();
    Reply(message, seat);
});

// ---- Its end

const MessageRegistration end("PvPMatchEnd", [](ServerMessage& message) {
    const Seat seat = FindSeat(message);
    CardRules rules(message);
    const auto data = FromJson<MetaEndMissionData>(message.s.at(1));
    CheckTrophies(data);
    // This and CheckTrophies stand before CountResult, so a refused message changes no cards. A
    // second end of the same match is refused here.
    if (seat.lobby.search.state != MetaPvPState::Playing || seat.lobby.seats[seat.index].hasEnded)
        throw Declined("The player has ended it already");
    const bool isMission = seat.lobby.search.type == MetaPvPType::CampaignBot; // Then he has looked for one by now.
    // The comparison with true leaves out both a defeat and a result that doesn't count, which is
    // empty.
    if (CountResult(message, message.player, rules, seat.lobby, seat.index, data) == true && !isMission)
        LookForBoss(message, RaidBossDiscoveryLocation::pvp, data.raidBossChance);
    // With the place empty, the next arrival has no match to leave.
    message.records.Get<MatchPlace>(message.player.publicID).lobby.clear();
    Reply(message, seat);
});

// ---- Adverts for chests

/// The one that is being opened is ready sooner.
const AdvertRegistration hurryChest("PvPChestTime", [](ServerMessage& message) {
    const std::chrono::seconds time(CardRules(message).GetConsts().advertChestTimeReduceB);
    const auto chest = std::ranges::find_if(
        message.player.cards, [](const MetaCard& card) { return card.fID.starts_with("miscChest") && card.ValidTimeTillUpgrade(); });
    if (chest == message.player.cards.end())
        throw Declined("No chest is being opened");
    // The time at which the chest is ready moves forward: with 1800 seconds, 12:00 becomes 11:30.
    chest->levelUpTime = ServerTime(chest->levelUpTime->Time() - time);
    // Nothing reads this object. It is made for what its constructor does, and so must come after
    // the time has changed.
    const CardRules endIfOver(message);
});

} // namespace
