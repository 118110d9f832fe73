// StandIn.h: a game server for developers and tests, in place of the real one.
#pragma once

#include <filesystem>
#include <mutex>

#include "core/UnixTime.h"
#include "standin/EventLog.h"
#include "standin/LoopbackServer.h"
#include "standin/ServerFaults.h"
#include "standin/ServerRecords.h"
#include "standin/packs/PublishedPacks.h"
#include "standin/players/ServerPlayers.h"

/// It serves clients on this machine only, and plays the rules of the game as far as a player would notice. All that it knows is in files,
/// so that it can end and begin again at any moment. Its keys are those of the settings.
class StandIn
{
public:
    /// The content is such as `sample`: it has the data files in `data`, what new players begin with in `server`, and the folders that
    /// `packs.json` makes content packs of. The other folder is for the players, the packs, and for `Faults.json`: see ServerFaults. Port 0
    /// is any free one.
    StandIn(std::filesystem::path content, const std::filesystem::path& folder, std::uint16_t port = 0);

    /// For the setting serverAddresses.
    std::string GetAddress() const { return fmt::format("http://{}/", web.GetHost()); }

    bool IsBusy() const { return web.IsBusy(); }
    /// When a client last asked for something.
    std::chrono::steady_clock::time_point GetLastRequestTime() const { return lastRequest; }

    /// For the handlers of messages.
    const std::filesystem::path& GetContent() const { return content; }
    /// Where developers put files that tell what is to happen.
    const std::filesystem::path& GetFolder() const { return folder; }
    const ServerPlayers& GetPlayers() const { return players; }
    /// A line "1a2b3c4d 4730" in the file Staff.txt makes the player with that AdminID, which dialogs about errors tell, one of our own
    /// people: 4730 is a game admin, 6307 a chat moderator, 8514 customer support. Nothing without such a line.
    std::optional<std::int32_t> FindRole(std::string_view adminID) const;
    /// Testers may ask for anything that helps to test, and begin any mission. The file Testers.txt has their AdminIDs, or "all".
    bool IsTester(const ServerPlayer& player) const;
    /// Whether somebody has shown that this account of the platform's game services is his. No such services are here to vouch for it: the
    /// file Accounts.txt does in their place, with the names of accounts, or "all".
    bool IsProven(const std::string& account) const { return Lists("Accounts.txt", account); }
    DateTime GetTime() const;
    /// What all servers go by, besides what ServerFaults say: this machine's clock, if tests don't set another one before there are any.
    static inline DateTime (*readClock)() = [] { return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now()); };
    /// When it began for the first time with this folder: what its data files announce goes on when it begins again.
    DateTime GetStart() const { return start; }
    class DataFolder GetData() const;
    /// As clients get it: the settings tell them where the content packs are. Nothing unless the folder has it.
    std::optional<std::string> ReadDataFile(const DataFolder& data, const std::string& name) const;

private:
    bool Lists(const char* file, std::string_view name) const;
    void Serve(const WebServerRequest& request, LoopbackConnection& connection);
    /// Nothing if there is no such page.
    std::optional<std::string> Answer(const std::string& type, const WebServerRequest& request);
    /// The whole answer to a request for a file of a content pack, or for a picture.
    std::string AnswerWithContent(const WebServerRequest& request) const;
    /// The JSON text of the reply.
    std::string Reply(const std::string& type, std::string_view text);
    std::string Handle(const std::string& type, const class MessageRegistration& registration, const struct CardMessage& message,
                       const struct CardMessageHeader& header, const std::string& request);
    /// If the settings that may change in a running game have changed.
    void AddHotTweakNews(ServerPlayer& player, JsonValue::List& lines) const;
    /// Whom a message has changed that wasn't his own. His game hears of it with its next reply.
    ServerPlayer RememberTold(ServerPlayer other) const;

    const std::filesystem::path content;
    const std::filesystem::path folder;
    mutable ServerFaults faults;
    const DateTime start;
    std::mutex mutex; ///< held while a message is handled
    ServerPlayers players;
    ServerRecords records;
    PublishedPacks packs;
    EventLog events;
    std::atomic<std::chrono::steady_clock::time_point> lastRequest;
    LoopbackServer web; ///< the last, so that it ends first
};
