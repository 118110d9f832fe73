/*
 * Asks the game server for one tweak file and stores what it decodes in the DataFileCache, under
 * the name it was asked for. Lateness, a network or HTTP error and a failed write are only logged,
 * so the caller goes on with the copy it had. A reply without a decodable tweak throws out of the
 * task instead.
 */
#include "tuning/TweakLoader.h"

#include <filesystem>

#include "data/Base85.h"
#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/web/WebRequest.h"
#include "server/DataFileCache.h"
#include "server/GameServer.h"
#include "server/MetaResponse.h"

namespace
{

std::string ReadTweak(std::string_view reply)
{
    const MetaResponse response(reply);
    const JsonValue::List& lines = response.data;
    // Only the first entry counts, and in it the second element under "S".
    const auto* text = lines.empty() ? nullptr : lines.front()["S"][1].TryGet<std::string>();
    std::optional<std::string> tweak = text ? Base85V2::Decode(*text) : std::nullopt;
    if (!tweak)
        throw std::runtime_error("The response holds no tweak file");
    return *std::move(tweak);
}

} // namespace

Task<> TweakLoader::CacheTweakAsync(std::string tweakfile)
{
    GameServer::SelectServer();
    // With the one at the end of the address that makes two slashes, as the server expects them.
    WebRequest request(GameServer::ServerUrl() + "/BootTweak?v=" + tweakfile);
    request.Send();
    const double deadline = Time::RealtimeSinceStart() + *patience;
    while (!request.IsDone() && Time::RealtimeSinceStart() <= deadline)
        co_await NextFrame{};
    // IsDone is asked again because the loop also ends when patience runs out.
    if (!request.IsDone() || request.IsNetworkError() || request.IsHttpError()) {
        Log::Info("[SDATA] Using cached tweak");
        co_return; // Which aborts the request.
    }
    const std::string tweak = ReadTweak(request.GetBody());
    try {
        DataFileCache().SaveDataFile(tweakfile, tweak);
    } catch (const std::filesystem::filesystem_error& error) {
        Log::Error(fmt::format("[SDATA] Using cached tweak: {}", error.what()));
    }
}
