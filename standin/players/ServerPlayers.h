// ServerPlayers.h: all players of the stand-in server, each in a file of his own.
#pragma once

#include <filesystem>
#include <map>

#include "standin/players/ServerPlayer.h"

class ServerPlayers
{
public:
    /// Reads those that an earlier run has left there. The file has a list of made-up ones, whom others meet; it needn't be there.
    ServerPlayers(std::filesystem::path folder, const std::filesystem::path& madeUp, DateTime now);

    /// By the ids by which they log in.
    const std::map<std::string, ServerPlayer>& GetAll() const { return players; }
    /// The functions return null if there is none.
    const ServerPlayer* Find(const std::string& id) const;
    const ServerPlayer* FindPublic(std::string_view publicID) const;
    const ServerPlayer* FindBySession(std::string_view session) const;
    /// Who sent a request that is equal in all but how often it was sent, and when.
    const ServerPlayer* FindByLastRequest(std::string_view request) const;

    /// Takes the place of what was known of him. It is on the disk before the function returns, unless the request and its reply are all
    /// that is new, and it has changed nothing else either: to do that one again after a restart harms nobody.
    void Keep(ServerPlayer player, bool hasChangedMore = false);

private:
    const ServerPlayer* FindBy(std::string ServerPlayer::* field, std::string_view value) const;

    std::filesystem::path folder;
    std::map<std::string, ServerPlayer> players;
};
