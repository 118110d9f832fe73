#include "server/GameServer.h"

#include <sstream>

#include "core/NumberText.h"
#include "data/Settings.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace
{

constexpr std::string_view indexFile = "SuInd.JSON"; ///< holds nothing but the index of the next run's address

std::vector<std::string> ListAddresses()
{
    std::istringstream setting(Settings::Get("serverAddresses"));
    std::vector<std::string> addresses(std::istream_iterator<std::string>(setting), {});
    if (addresses.empty())
        throw std::runtime_error("the setting serverAddresses names no server");
    return addresses;
}

std::int32_t ReadIndex()
{
    try {
        const std::optional<std::string> text = Files::Read(Files::persistentFolder / indexFile);
        return std::max(FromText<std::int32_t>(text.value_or("")).value_or(0), 0);
    } catch (const std::exception&) {
        Log::Exception("GameServer");
        return 0;
    }
}

} // namespace

void GameServer::SelectServer()
{
    if (!serverUrl->empty())
        return;
    const std::vector<std::string> addresses = ListAddresses();
    const std::int32_t index = ReadIndex() % addresses.size();
    serverUrl = addresses[index];
    SetSvrUrlInd(index + 1);
}

void GameServer::SetSvrUrlInd(std::int32_t index)
{
    if (index < 0)
        return;
    const std::size_t next = index % ListAddresses().size();
    try {
        Files::Replace(Files::persistentFolder / indexFile, std::to_string(next));
    } catch (const std::exception&) {
        Log::Exception("GameServer"); // The next run then takes the same address again.
    }
}
