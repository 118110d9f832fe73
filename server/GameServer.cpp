/*
 * Chooses the game server's address for this run and leaves the index of the following one in a
 * file for the next run. Successive runs thus go through the addresses in turn. Only the first
 * successful call of SelectServer chooses; later ones keep the address.
 */
#include "server/GameServer.h"

#include <regex>
#include <sstream>

#include "data/Settings.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/NumberText.h"

namespace
{

constexpr std::string_view indexFile = "SuInd.JSON"; ///< holds nothing but the index of the next run's address

std::vector<std::string> ListAddresses()
{
    std::istringstream setting(Settings::Get("serverAddresses"));
    std::vector<std::string> addresses(std::istream_iterator<std::string>(setting), {});
    if (addresses.empty())
        throw std::runtime_error("the setting serverAddresses names no server");
    if (!std::ranges::all_of(addresses, &GameServer::IsPrivate))
        throw std::runtime_error("the setting serverAddresses has an address without https");
    return addresses;
}

std::int32_t ReadIndex()
{
    try {
        const std::optional<std::string> text = Files::Read(Files::persistentFolder / indexFile);
        // A missing file, a text that isn't a number and a negative number all give the first
        // address.
        return std::max(FromText<std::int32_t>(text.value_or("")).value_or(0), 0);
    } catch (const std::exception&) {
        Log::Exception("GameServer");
        return 0;
    }
}

} // namespace

bool GameServer::IsPrivate(std::string_view address)
{
    static const std::regex beginning(R"(https://|http://(localhost|127\.0\.0\.1|\[::1\])(:\d+)?/)", std::regex::icase);
    return std::regex_search(address.begin(), address.end(), beginning, std::regex_constants::match_continuous);
}

std::string GameServer::ServerShortName()
{
    return Settings::Has("serverShortName") ? Settings::Get("serverShortName") : "prd";
}

void GameServer::SelectServer()
{
    if (!serverUrl->empty())
        return;
    const std::vector<std::string> addresses = ListAddresses();
    // The setting may list fewer addresses than in the last run: a stored 5 with three addresses
    // gives 2.
    const std::int32_t index = ReadIndex() % addresses.size();
    serverUrl = addresses[index];
    serverUrlInd = index;
    SetSvrUrlInd(index + 1);
}

void GameServer::SetSvrUrlInd(std::int32_t index)
{
    // A negative index would turn into a huge unsigned number in the remainder below.
    if (index < 0)
        return;
    // Past the last address it starts over: with three, 3 becomes 0. A bad setting throws here,
    // outside the try block.
    const std::size_t next = index % ListAddresses().size();
    try {
        Files::Replace(Files::persistentFolder / indexFile, std::to_string(next));
    } catch (const std::exception&) {
        Log::Exception("GameServer"); // The next run then takes the same address again.
    }
}
