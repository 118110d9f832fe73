/*
 * Holds the players in memory by login id and mirrors them as files. The constructor loads the
 * files, then adds made-up players who aren't there yet. Later changes go through Keep, which
 * writes to the disk before it touches the map, so if writing throws, the map stays as it was.
 */
#include "standin/players/ServerPlayers.h"

#include "engine/Files.h"
#include "engine/Log.h"
#include "standin/DataTimes.h"

namespace
{

std::string WriteWithoutLastRequest(ServerPlayer player)
{
    // The player is a copy, so the kept one loses nothing. A new field that changes with each
    // request must be cleared here too, or each request would write the file.
    player.lastRequest.clear();
    player.lastReply.clear();
    player.lastNumber = 0;
    player.lastAsked = 0;
    return ToJson(player);
}

} // namespace

ServerPlayers::ServerPlayers(std::filesystem::path folder, const std::filesystem::path& madeUp, DateTime now) : folder(std::move(folder))
{
    using std::filesystem::perms;

    // The parameter of the same name has been moved from, hence the member.
    const std::filesystem::path place = this->folder / "players";
    std::filesystem::create_directories(place);
    std::filesystem::permissions(place, perms::owner_all); // The files hold what it takes to log in.
    for (const auto& file : std::filesystem::directory_iterator(place)) {
        if (file.path().extension() != ".json")
            continue;
        try {
            auto player = FromJsonFile<ServerPlayer>(file.path());
            if (player.publicID.empty()) { // Earlier versions gave players one id.
                player.publicID = MakeServerId();
                // Written at once, or he would get another public id at each start and lose what
                // is kept under it.
                Keep({std::move(player)});
            } else {
                players[player.id] = std::move(player);
            }
        } catch (const JsonError&) {
            Log::Exception("A player"); // Whom somebody has edited, perhaps. The others can still play.
        }
    }
    if (!std::filesystem::exists(madeUp))
        return;
    try {
        for (ServerPlayer& player : ReadWithTimes<std::vector<ServerPlayer>>(madeUp, now)) {
            if (players.erase(player.publicID) > 0) // Of an earlier version, which gave players one id.
                std::filesystem::remove(place / (player.publicID + ".json"));
            // Who is known keeps what has happened to him since; later edits of his entry don't
            // reach him. A second entry with the same public id is passed over, too.
            if (FindPublic(player.publicID))
                continue;
            player.Begin(MakeServerId(), now);
            Keep({std::move(player)});
        }
    } catch (const JsonError&) {
        Log::Exception("The made-up players");
    }
}

const ServerPlayer* ServerPlayers::Find(const std::string& id) const
{
    const auto player = players.find(id);
    return player == players.end() ? nullptr : &player->second;
}

const ServerPlayer* ServerPlayers::FindPublic(std::string_view publicID) const
{
    return FindBy(&ServerPlayer::publicID, publicID);
}

const ServerPlayer* ServerPlayers::FindBySession(std::string_view session) const
{
    return FindBy(&ServerPlayer::session, session);
}

const ServerPlayer* ServerPlayers::FindByLastRequest(std::string_view request) const
{
    return FindBy(&ServerPlayer::lastRequest, request);
}

const ServerPlayer* ServerPlayers::FindBy(std::string ServerPlayer::* field, std::string_view value) const
{
    // The map is sorted by login id alone, so other fields need a walk through it.
    const auto player = std::ranges::find_if(players, [&](const auto& entry) { return entry.second.*field == value; });
    return player == players.end() ? nullptr : &player->second;
}

void ServerPlayers::Keep(std::vector<ServerPlayer> changed, FileChanges changes)
{
    const bool isNew = !changes.IsEmpty() || std::ranges::any_of(changed, [this](const ServerPlayer& player) {
        const ServerPlayer* known = Find(player.id);
        return !known || WriteWithoutLastRequest(*known) != WriteWithoutLastRequest(player);
    });
    // One real change is enough to write all the players given, then with their last requests.
    if (isNew)
        for (const ServerPlayer& player : changed)
            changes.written[GetFile(player)] = ToJson(player);
    changes.Keep(folder);
    for (ServerPlayer& player : changed)
        players[player.id] = std::move(player);
}
