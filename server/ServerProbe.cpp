#include "server/ServerProbe.h"

#include "core/Rand.h"
#include "data/Settings.h"
#include "engine/Time.h"
#include "engine/web/WebRequest.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"
#include "server/ServerClock.h"
#include "server/ServerTime.h"

namespace
{

constexpr double secondsBetween = 30;
constexpr double longestPause = 5; ///< after a failure
constexpr double longestRoundTrip = 60;

/// An answer is a word that only the game server knows, "|", and the time in tenths of a second since 1970.
std::optional<ServerTime> ReadAnswer(std::string_view answer)
{
    const std::string beginning = Settings::Get("serverProbeAnswer") + "|";
    if (!answer.starts_with(beginning) || answer.size() == beginning.size())
        return std::nullopt;
    try {
        return ServerTime::FromText(std::string(answer.substr(beginning.size())) + "00000000");
    } catch (const std::invalid_argument&) {
        return std::nullopt;
    }
}

} // namespace

ServerProbe::ServerProbe()
{
    RetryConnectivity();
}

ServerProbe::~ServerProbe() = default;

void ServerProbe::RetryConnectivity()
{
    request.reset();
    connectivity = MetaConnectivity::Undefined;
    nextStart = failures == 0 ? 0 : start + std::min<double>(failures, longestPause); // A server in trouble needs its rest.
    bestTime = longestRoundTrip;
}

void ServerProbe::Update()
{
    const double now = Time::RealtimeSinceStart();
    if (request) {
        if (!request->IsDone() && now - start <= BootTweaks::BootTweakData()->requestTimeout)
            return;
        Receive(now - start);
        request.reset();
    }
    if (now < nextStart)
        return;
    start = now;
    localStart = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
    nextStart = now + secondsBetween;
    // The number keeps caches on the way from answering.
    request = std::make_unique<WebRequest>(fmt::format("{}TC2/?P={}", GameServer::ServerUrl(), Rand::Unrepeatable().Random31()));
    request->Send();
}

void ServerProbe::Receive(double roundTrip)
{
    ++failures;
    if (!request->IsDone() || !request->GetError().empty() || request->GetBody().empty()) {
        connectivity = MetaConnectivity::Unreachable;
        return;
    }
    const std::optional<ServerTime> time = ReadAnswer(request->GetBody());
    connectivity = time ? MetaConnectivity::OK : MetaConnectivity::Wrong;
    if (time) {
        failures = 0;
        clocks = {localStart, time->Time()};
    }
    if (!time || roundTrip >= bestTime)
        return;
    bestTime = roundTrip;
    // A clock that is late never asks for what isn't ready yet.
    ServerClock::SetServerTime(time->Time() - std::chrono::milliseconds(std::llround(roundTrip * 500)));
}
