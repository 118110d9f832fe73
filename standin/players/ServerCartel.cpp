/*
 * Merges the cartels of the content's file with the records kept since, where a record replaces
 * the cartel of the file that has the same id. Find and GetAll give copies, while Get puts the
 * merged cartel into the message's records and returns it there, for Join and Remove to change.
 * Which players are in a cartel is told by their profiles, not by the map of members, which adds
 * ranks and times and holds the residents. Joining and leaving therefore change both the profile
 * and the map.
 */
#include "standin/players/ServerCartel.h"

#include "core/Hashes.h"
#include "standin/CardRules.h"
#include "standin/DataTimes.h"
#include "standin/MessageRegistration.h"
#include "standin/StandIn.h"
#include "standin/messages/ChatMessages.h"

namespace
{

/// Ids are of plain ASCII: games would take those of other letters for one another.
ServerCartel MakeIDsPlain(ServerCartel cartel)
{
    constexpr std::size_t digits = 12;
    // A space fails this too, as do the bytes of UTF-8 letters beyond ASCII, whether char is
    // signed or not.
    const auto isPlain = [](std::string_view id) { return std::ranges::all_of(id, [](char each) { return each > ' ' && each <= '~'; }); };

    Map<std::string, ServerCartelMember> members;
    for (auto& [id, member] : cartel.members) {
        std::string plain = id;
        // Ids of players stay as they are, since they are looked up by them. An id made here is
        // plain itself, so a second pass over a kept cartel changes nothing.
        if (cartel.IsResident(id) && !isPlain(id)) {
            // The name can't be got back from a digest, so it moves into the member first. In
            // cartel "12", "12.Zoë" leaves the name "Zoë" and becomes "12." with twelve digits.
            // The same name gives the same digits at each reading, so that ids given out earlier
            // still match.
            member.name = id.substr(cartel.id.size() + 1);
            plain = fmt::format("{}.{}", cartel.id, MD5Digits(member.name).substr(0, digits));
        }
        members[plain] = std::move(member);
    }
    cartel.members = std::move(members);
    return cartel;
}

std::vector<ServerCartel> ReadFile(const ServerMessage& message)
{
    const auto file = message.server.GetContent() / "server/Cartels.json";
    auto cartels = std::filesystem::exists(file) ? ReadWithTimes<std::vector<ServerCartel>>(file, message.server.GetTime())
                                                 : std::vector<ServerCartel>();
    std::ranges::transform(cartels, cartels.begin(), &MakeIDsPlain);
    return cartels;
}

} // namespace

std::vector<ServerCartel> ServerCartel::GetAll(const ServerMessage& message)
{
    std::vector<ServerCartel> cartels = ReadFile(message);
    for (ServerCartel& kept : message.records.GetAll<ServerCartel>()) {
        // The record takes the cartel's place as a whole. Once there is one, edits of that cartel
        // in the file no longer show.
        const auto known = std::ranges::find(cartels, kept.id, &ServerCartel::id);
        if (known == cartels.end())
            cartels.push_back(MakeIDsPlain(std::move(kept)));
        else
            *known = MakeIDsPlain(std::move(kept));
    }
    return cartels;
}

std::optional<ServerCartel> ServerCartel::Find(const ServerMessage& message, const std::string& id)
{
    if (id.empty())
        return std::nullopt;
    if (std::optional<ServerCartel> kept = message.records.Find<ServerCartel>(id))
        return MakeIDsPlain(*std::move(kept));
    for (ServerCartel& cartel : ReadFile(message))
        if (cartel.id == id)
            return std::move(cartel);
    return std::nullopt;
}

ServerCartel& ServerCartel::Get(ServerMessage& message, const std::string& id)
{
    const std::optional<ServerCartel> known = Find(message, id);
    if (!known)
        throw Declined("NoSuchCartel");
    // A cartel that so far stands just in the file has no record yet; the assignment makes one
    // that can be changed.
    return message.records.Get<ServerCartel>(id) = *known;
}

void ServerCartel::Join(ServerMessage& message, const std::string& id, bool isInvited)
{
    ServerPlayer& player = message.player;
    ServerCartel& cartel = Get(message, id);
    const std::int32_t capacity = CardRules(message).GetConsts().cartelMaxMembers;
    // Counted before the profile names this cartel, so the sender isn't among them: 0 means that
    // he is the first, and becomes leader below.
    const std::size_t count = cartel.CountMembers(message);
    // Remove leaves "0" in the profile. That must not be a valid id here, or nobody who has left a
    // cartel could join one again.
    if (MetaID(player.GetText("CartelUID")).Valid())
        throw Declined("AlreadyInCartel");
    if (!isInvited && cartel.access != MetaCartelAccess::AnyoneCanJoin)
        throw Declined("Invite only");
    if (!isInvited && player.GetAmount("commodityTrophy") < cartel.minTrophies)
        throw Declined("Not enough trophies");
    // A capacity of 0 or less sets no limit. With 50, the fiftieth still gets in, as the count is
    // 49 then.
    if (capacity > 0 && count >= static_cast<std::size_t>(capacity))
        throw Declined("CartelFull");
    const ServerTime now(message.server.GetTime());
    cartel.members[player.publicID] = {
        .rank = count == 0 ? MetaCartelRank::Leader : MetaCartelRank::Member, .joined = now, .lastActive = now};
    player.profile["CartelUID"] = id;
    if (const auto asked = message.records.Find<ServerCartelRequest>(player.publicID)) { // Another one doesn't let him in later.
        // He may have asked another cartel than the one he joins now, so this goes by the request
        // and not by id.
        RemoveJoinRequests(message, asked->cartel, player.publicID);
        message.records.Remove<ServerCartelRequest>(player.publicID);
    }
    TellCartelRoom(message, id, player, "TX_CARTELMESSAGE_JoinCartel");
}

std::vector<const ServerPlayer*> ServerCartel::GetPlayers(const ServerMessage& message) const
{
    std::vector<const ServerPlayer*> players;
    // Goes through every player of the server, in the order of login ids, so each call costs more
    // the more players there are.
    for (const auto& [login, known] : message.server.GetPlayers().GetAll()) {
        const ServerPlayer& player = message.GetPresent(known);
        if (player.GetText("CartelUID") == id)
            players.push_back(&player);
    }
    return players;
}

void ServerCartel::Remove(ServerMessage& message, const std::string& id, ServerPlayer& player)
{
    ServerCartel& cartel = Get(message, id);
    // This must come before GetPlayers below, which goes by the profile and would still find him
    // among the others.
    player.profile["CartelUID"] = "0";
    // Read before the entry is erased; afterwards GetMember would answer with the default rank,
    // Member.
    const bool wasLeader = cartel.GetMember(player.publicID).rank == MetaCartelRank::Leader;
    cartel.members.erase(player.publicID);

    std::vector<std::string> others;
    // Residents come from the map, but players from their profiles, since a player may be a member
    // without an entry.
    for (const auto& [member, record] : cartel.members)
        if (cartel.IsResident(member))
            others.push_back(member);
    for (const ServerPlayer* each : cartel.GetPlayers(message))
        others.push_back(each->publicID);
    if (others.empty()) {
        message.records.Remove<ServerCartel>(id);
        return;
    }
    if (!wasLeader)
        return;
    // The least pair wins: first the lowest value of the rank, then the earliest joining. Of two
    // with equal ranks who joined on Monday and Tuesday, Monday's is next. If both parts are
    // equal, the first in the list is taken, and residents stand before players there.
    const std::string next = *std::ranges::min_element(others, {}, [&](const std::string& each) {
        const ServerCartelMember member = cartel.GetMember(each);
        return std::pair(member.rank, member.joined);
    });
    // The next leader may have no entry. GetMember then gives a default one, and the assignment
    // below adds it to the map.
    ServerCartelMember member = cartel.GetMember(next);
    member.rank = MetaCartelRank::Leader;
    cartel.members[next] = member;
}

bool ServerCartel::IsResident(std::string_view member) const
{
    // For the id "12", "12.Mila" is a resident, but "123.Mila" isn't, as its third sign is no dot.
    // The check of the size comes first, so that the index stays inside the text.
    return member.size() > id.size() && member.starts_with(id) && member[id.size()] == '.';
}

std::deque<ServerPlayer> ServerCartel::GetResidents() const
{
    std::deque<ServerPlayer> residents;
    for (const auto& [member, record] : members) {
        if (!IsResident(member))
            continue;
        // All figures come from the hash of the id, so a resident looks the same at each call
        // though nothing of him is stored. The seed is unsigned, so pick gives 0 to count - 1.
        // With the seed 1000, pick(7, 15) is 142 % 15 = 7, which makes the card heroHero_1_8.
        const std::uint32_t seed = static_cast<std::uint32_t>(StringHelper::GetHashCode(member));
        const auto pick = [seed](std::uint32_t salt, std::int64_t count) { return std::int64_t((seed / salt) % std::uint64_t(count)); };
        ServerPlayer& player = residents.emplace_back();
        player.publicID = member;
        player.madeUpPace = 1;
        player.profile["Name"] = MetaUTF8String::Encode(record.name.empty() ? member.substr(id.size() + 1) : record.name);
        player.profile["CartelUID"] = id;
        player.GetCard(fmt::format("heroHero_1_{}", 1 + pick(7, 15)));
        // The arena's slot names the squad card by its instance id, so both lines must have the
        // same one.
        player.GetCard(fmt::format("squad{}_1_0", record.figure)).iID = MetaID("1");
        player.GetCard("equipSquadArena").assignedIIDs = {MetaID("1")};
        player.GetCard("miscLeagueLevel").value = 1 + pick(13, 3);
        // The salt comes from the limit and is at least 2, never 0, by which pick would divide.
        // For 900 it is 27 + 2 = 29, so the seed 1000 gives 34 trophies.
        for (const auto& [commodity, most] :
             {std::pair("commodityTrophy", 900), std::pair("commodityClanPoints", 400), std::pair("commodityWpnPts", 5000),
              std::pair("commodityGearPts", 3000), std::pair("commodityPerkPts", 2000), std::pair("commodityArenaHero", 60)})
            player.GetCard(commodity).value = pick(std::uint32_t(most) % 97 + 2, most);
    }
    return residents;
}

std::optional<ServerPlayer> ServerCartel::FindResident(const ServerMessage& message, const std::string& member)
{
    // What stands before the first dot is taken for the cartel's id. An id without a dot is looked
    // up whole, and then matches no resident.
    const std::optional<ServerCartel> cartel = Find(message, member.substr(0, member.find('.')));
    std::deque<ServerPlayer> residents = cartel ? cartel->GetResidents() : std::deque<ServerPlayer>();
    const auto found = std::ranges::find(residents, member, &ServerPlayer::publicID);
    if (found == residents.end())
        return std::nullopt;
    ServerPlayer& player = *found;
    player.GetCard("equipSquadPVP").assignedIIDs = player.GetCard("equipSquadArena").assignedIIDs;
    for (const auto& [card, holder] : {std::pair("weaponRifle", "equipWeaponPVP"), {"perkCalm_1_0", "equipPerkPVP"}}) {
        const MetaID id = player.GetCard(card).iID;
        player.GetCard(holder).assignedIIDs = {id};
    }
    // The counts of matches are worked back from the trophies, so that they fit together: 600 give
    // 40 wins and 24 losses in PvP, 20 and 30 in the arena. The division rounds down.
    const std::int64_t trophies = player.GetAmount("commodityTrophy");
    player.GetCard("miscLeagueLevel").genericI = trophies;
    for (const auto& [commodity, trophiesPerMatch] :
         {std::pair("commodityWinPvP", 15), {"commodityLosePvP", 25}, {"commodityWinArena", 30}, {"commodityLoseArena", 20}})
        player.GetCard(commodity).value = trophies / trophiesPerMatch;
    return std::move(player);
}

std::size_t ServerCartel::CountMembers(const ServerMessage& message) const
{
    // Entries of players are left out here, because GetPlayers has counted them by their profiles.
    const auto residents = std::ranges::count_if(members, [&](const auto& member) { return IsResident(member.first); });
    return GetPlayers(message).size() + static_cast<std::size_t>(residents);
}

ServerCartelMember ServerCartel::GetMember(const std::string& player) const
{
    const ServerCartelMember* member = members.TryGet(player);
    return member ? *member : ServerCartelMember();
}

#include "standin/players/ServerCartel.described.h"
