// ServerPlayers.h: all players of the stand-in server, each in a file of his own.
#pragma once

#include <filesystem>
#include <map>

#include "standin/FileChanges.h"
#include "standin/players/ServerPlayer.h"

class ServerPlayers
{
public:
    /// Reads those that an earlier run has left in the server's folder. The file has a list of made-up ones, whom others meet; it needn't
    /// be there.
    ServerPlayers(std::filesystem::path folder, const std::filesystem::path& madeUp, DateTime now);

    /// By the ids by which they log in.
    const std::map<std::string, ServerPlayer>& GetAll() const { return players; }
    /// The functions return null if there is none.
    const ServerPlayer* Find(const std::string& id) const;
    const ServerPlayer* FindPublic(std::string_view publicID) const;
    const ServerPlayer* FindBySession(std::string_view session) const;
    /// Who sent a request that is equal in all but how often it was sent, and when.
    const ServerPlayer* FindByLastRequest(std::string_view request) const;

    /// They take the place of what was known of them. With what else has changed they are on the disk before the function returns, all or
    /// none of it. If their requests and replies are all that is new, they aren't: to do those again after a restart harms nobody.
    void Keep(std::vector<ServerPlayer> changed, FileChanges changes = {});

private:
    static std::string GetFile(const ServerPlayer& player) { return "players/" + player.id + ".json"; }
    const ServerPlayer* FindBy(std::string ServerPlayer::* field, std::string_view value) const;

    std::filesystem::path folder;
    std::map<std::string, ServerPlayer> players;
};
