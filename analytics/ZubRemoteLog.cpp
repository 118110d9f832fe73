/*
 * Sends log lines to a remote service as syslog messages. Lines arrive from any thread, through
 * DebugLog's hook, Log or the console sink, and wait in a Queue guarded by a mutex. EachFrame
 * takes them out on the main thread, drops those that aren't wanted and sends the rest through
 * ConsentGate. Init applies the server's settings and may run again when the profile is ready;
 * SaveId then sets who is playing. Whether the player is wanted is decided only when lines are
 * taken out, not when they are added.
 */
#include "analytics/ZubRemoteLog.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "analytics/AnalyticsDataManager.h"
#include "analytics/ConsentGate.h"
#include "analytics/ZubAnalyticsManager.h"
#include "core/DebugLog.h"
#include "engine/Files.h"
#include "engine/web/MessageLine.h"
#include "platform/DeviceSettings.h"
#include "player/ProfileManager.h"
#include "server/BootTweaks.h"
#include "server/GameServer.h"

namespace
{

const HookFiller<ZubRemoteLog> channels(DebugLog::remoteLog, [](const ZubRemoteLog& log, LogLevel level, std::string_view line,
                                                                std::string_view group) { log.Send(level, line, group); });

constexpr std::size_t longestMessage = 512; ///< in bytes; a longer line is sent in several
// Counts lines, not the pieces they are cut into. Once it is reached, nothing more is sent.
constexpr std::int32_t mostMessages = 10'000;
constexpr std::string_view consoleGroup = "Con";

enum RemoteFlags : std::int32_t { ConsoleToRemote = 1, LogInit = 4, LogIntIp = 8, LogQModeDumpOldest = 16 };

std::filesystem::path IdPath()
{
    return Files::persistentFolder / "Rlid9.JSON";
}

/// A syslog priority, a colour of terminals and a name.
struct Style {
    int priority;
    int colour;
    std::string_view label;
};

Style GetStyle(LogLevel level)
{
    switch (level) {
    case LogLevel::Error:
        // A syslog priority is the facility times 8 plus the severity: 16 * 8 + 3 is an error of
        // facility local0. Warnings have severity 4, information 6.
        return {131, 31, "Err"};
    case LogLevel::Warning:
        return {132, 33, "Wrn"};
    case LogLevel::Info:
        break;
    }
    return {134, 37, "Inf"};
}

/// The device's own address in its network. Nothing is sent for that.
std::string FindLocalAddress()
{
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(65530);
    inet_pton(AF_INET, "10.0.2.4", &address.sin_addr);
    socklen_t size = sizeof(address);
    const int probe = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    std::array<char, INET_ADDRSTRLEN> text{"0.0.0.0"};
    if (connect(probe, reinterpret_cast<const sockaddr*>(&address), size) == 0 &&
        getsockname(probe, reinterpret_cast<sockaddr*>(&address), &size) == 0)
        inet_ntop(AF_INET, &address.sin_addr, text.data(), text.size());
    if (probe >= 0)
        close(probe);
    return text.data();
}

std::string GetMemoryText(int colour)
{
    const auto memory = DeviceSettings::GetMemStats();
    const auto mebibytes = [](std::int64_t bytes) { return static_cast<double>(bytes) / (1 << 20); };
    // Pads with zeros, so 12.34 MiB reads "0012.3". The line's own colour is restored at the end.
    return fmt::format("\x1b[35;1m[h:{:06.1f},a:{:06.1f},t:{:06.1f}] \x1b[{};1m", mebibytes(memory.resident), mebibytes(memory.allocated),
                       mebibytes(memory.total), colour);
}

/// Cuts off at most that many bytes, but no character in two.
std::string_view TakePiece(std::string_view& text, std::size_t size)
{
    size = std::min(size, text.size());
    std::size_t end = size;
    // In UTF-8 a byte of the form 10xxxxxx continues a character. To cut "aé", which has three
    // bytes, at 2, the end moves back to 1 and the piece is "a".
    while (end > 0 && end < text.size() && (text[end] & 0xC0) == 0x80)
        --end;
    // If no character starts within reach, the cut is made at size after all. An empty piece from
    // a text that isn't empty would keep the loop in Send going forever.
    const std::string_view piece = text.substr(0, end > 0 ? end : size);
    text.remove_prefix(piece.size());
    return piece;
}

bool ContainsAny(const std::string& text, const std::vector<std::string>& parts)
{
    return std::ranges::any_of(parts, [&](const std::string& part) { return text.find(part) != std::string::npos; });
}

} // namespace

// ---- From any thread

void ZubRemoteLog::Queue::Add(LogLevel level, std::string_view text, std::string_view group)
{
    const std::lock_guard lock(mutex);
    // The limit is 0 until Init has found a service, so earlier lines are lost.
    if (limit == 0)
        return;
    const bool isOfMainThread = std::this_thread::get_id() == mainThread;
    // The main thread's lines have no limit, as EachFrame takes all of them. With a limit of 100,
    // the 101st line of other threads is lost, or the first if dropsOldest is set.
    if (!isOfMainThread && lines.size() >= limit) {
        if (!dropsOldest)
            return;
        // There is a line to remove, since the limit isn't 0 here.
        lines.pop_front();
    }
    (isOfMainThread ? linesOfMainThread : lines)
        .push_back({std::chrono::system_clock::now(), level, std::string(text), std::string(group)});
}

// The sink has its own share of the queue, so the queue lives at least as long as the sink.
ZubRemoteLog::ConsoleHook::ConsoleHook(std::shared_ptr<Queue> queue)
    : sink(::Log::AddSink([queue = std::move(queue)](LogLevel level, std::string_view line) {
          if (!line.starts_with(DebugLog::channelLogPrefix)) // Those have come already.
              queue->Add(level, line, consoleGroup);
      }))
{
}

void ZubRemoteLog::Send(LogLevel level, std::string_view line, std::string_view group) const
{
    queue->Add(level, line, group);
}

void ZubRemoteLog::Log(LogLevel level, std::string_view line, std::string_view group)
{
    if (const ZubRemoteLog* log = NullableInstance())
        log->Send(level, line, group);
    // The prefix lets ConsoleHook recognise the line and skip it; otherwise it would be queued a
    // second time.
    const std::string marked = fmt::format("{}{}", DebugLog::channelLogPrefix, line);
    switch (level) {
    case LogLevel::Error:
        return ::Log::Error(marked);
    case LogLevel::Warning:
        return ::Log::Warning(marked);
    case LogLevel::Info:
        return ::Log::Info(marked);
    }
}

// ---- Whose lines we want

void ZubRemoteLog::OnCreate()
{
    if (const BootTweak* tweak = BootTweaks::BootTweakData())
        Init(*tweak);
}

Task<> ZubRemoteLog::OnProfileReady(int /*bootCount*/)
{
    const ProfileManager& player = *ProfileManager::Instance();
    // Init has to come before SaveId. Its first run with a service loads the stored identity,
    // which would overwrite the new one, and SaveId writes the file only if there is a service.
    if (const BootTweak* tweak = BootTweaks::BootTweakData())
        Init(*tweak);
    SaveId(player.InviteID(), player.Random2(), player.GetProfile().rL);
    co_return;
}

void ZubRemoteLog::Init(const BootTweak& tweak)
{
    constexpr std::int32_t allFlags = ConsoleToRemote | LogInit | LogIntIp | LogQModeDumpOldest;
    ids = GameServer::IsProduction() ? tweak.rlogIds : std::vector<std::string>{"*"};
    flags = GameServer::IsProduction() ? tweak.rlogFlags : allFlags;
    include = tweak.rlogInclude;
    exclude = tweak.rlogExclude;
    threshold = tweak.rlogThreshold;
    withMemory = tweak.rlogMem;
    // At least one, or the lines of other threads would never leave the queue.
    linesInFrame = std::max(tweak.rlogQDrain, 1);

    std::string address;
    if ((tweak.rlogSvcMask & 1) != 0 && tweak.rlogQSize > 0 && !tweak.rlogIps.empty() && !tweak.rlogPorts.empty()) {
        const std::string& host = tweak.rlogIps.front();
        const bool isIPv6 = host.find(':') != host.npos;
        address = fmt::format("http://{}:{}/", isIPv6 ? fmt::format("[{}]", host) : host, tweak.rlogPorts.front());
        // Position 4 is just behind "http", so this makes it "https".
        if (!GameServer::IsPrivate(address))
            address.insert(4, "s");
    }
    // An unchanged address keeps its MessageLine when Init runs again.
    if (address != serviceAddress)
        service = address.empty() ? nullptr : std::make_shared<MessageLine>(address);
    serviceAddress = address;
    {
        // Other threads read these fields in Add, hence the lock. Init must run on the main
        // thread, as it records its own thread as that one.
        const std::lock_guard lock(queue->mutex);
        queue->limit = service ? static_cast<std::size_t>(tweak.rlogQSize) : 0;
        queue->dropsOldest = (flags & LogQModeDumpOldest) != 0;
        queue->mainThread = std::this_thread::get_id();
    }
    // hasBegun is set only if there is a service, so what follows runs once, in the first Init
    // that has one.
    if (!service || std::exchange(hasBegun, true))
        return;

    serviceName = fmt::format("Tolvo.Android.{}.{}", GlobalVersion::Version, GameServer::ServerShortName());
    // The low 16 bits of each time in milliseconds, as four hex digits: 0x12345678 gives "5678".
    installTimestamp = fmt::format("{:04x}{:04x}", UnixTimeMilliseconds(ZubAnalyticsManager::FirstInstallTime()) & 0xFFFF,
                                   UnixTimeMilliseconds(ZubAnalyticsManager::LastUpdateTime()) & 0xFFFF);
    // UpdateEnable judges by the identity, so that must be loaded first.
    LoadId();
    UpdateEnable();
    if ((flags & ConsoleToRemote) != 0)
        consoleHook = std::make_unique<ConsoleHook>(queue);
    if ((flags & LogInit) != 0)
        Log(LogLevel::Info, "RemoteLog i:" + ((flags & LogIntIp) != 0 ? FindLocalAddress() : ""), "Init");
}

void ZubRemoteLog::LoadId()
{
    // The device's id stands in for the player's until a login is stored, and remains if the file
    // can't be read or parsed.
    identity = {.playerId = Device::GetUniqueId()};
    try {
        if (const std::optional<std::string> text = Files::Read(IdPath()))
            identity = FromJson<Identity>(*text);
    } catch (const std::exception&) {
        ::Log::Exception("ZubRemoteLog");
    }
    DebugLog::playerSample = identity.sample;
}

void ZubRemoteLog::SaveId(const std::string& id, float sample, bool adminEnable)
{
    DebugLog::playerSample = sample;
    // Must be taken before identity is replaced. It is empty if the player is the same.
    const std::string previous = identity.playerId == id ? "" : identity.playerId;
    identity = {.playerId = id, .sample = sample, .testValue = AnalyticsDataManager::TestUserVal(), .adminEnable = adminEnable};
    UpdateEnable();
    if (!service)
        return;
    Log(LogLevel::Warning, fmt::format("[IdSet] id0={},id1={},id2={}", id, previous, Device::GetUniqueId()), "Rlg");
    try {
        Files::ReplaceInCache(IdPath(), ToJson(identity));
    } catch (const std::exception&) {
        ::Log::Exception("ZubRemoteLog");
    }
}

void ZubRemoteLog::UpdateEnable()
{
    // It only ever switches on, so a player who was wanted stays so after a change of identity or
    // settings. A threshold of 5 takes a sample of 4.9 but not 5.
    isEnabled |= identity.adminEnable || identity.testValue != 0 || identity.sample < threshold ||
                 std::ranges::any_of(ids, [&](const std::string& id) { return id == "*" || id == identity.playerId; });
}

// ---- Sending

void ZubRemoteLog::EachFrame()
{
    // While paused, lines stay in the queue.
    if (!service || isPaused)
        return;
    // Lines are moved out under the lock and sent after it is released, so other threads wait only
    // briefly and whatever is logged during sending can be queued.
    std::deque<Line> lines;
    {
        const std::lock_guard lock(queue->mutex);
        // At most linesInFrame lines of other threads go out, ahead of all those of the main
        // thread. The messages are thus not strictly in order of time.
        for (std::int32_t i = 0; i < linesInFrame && !queue->lines.empty(); ++i) {
            lines.push_back(std::move(queue->lines.front()));
            queue->lines.pop_front();
        }
        std::ranges::move(std::exchange(queue->linesOfMainThread, {}), std::back_inserter(lines));
    }
    for (const Line& line : lines) {
        // Lines that fail here are gone; being enabled later doesn't bring them back.
        if (isEnabled && IsWanted(line.text) && messageNumber < mostMessages)
            Send(line);
    }
}

bool ZubRemoteLog::IsWanted(const std::string& text) const
{
    // An empty include list admits everything, and exclude has the last word: with "net" included
    // and "ping" excluded, "net ping" is refused.
    return (include.empty() || ContainsAny(text, include)) && !ContainsAny(text, exclude);
}

void ZubRemoteLog::Send(const Line& line)
{
    const Style style = GetStyle(line.level);
    std::string time = ZubAnalyticsManager::ToISO8601(std::chrono::floor<std::chrono::milliseconds>(line.time));
    // Cuts the milliseconds off: "05:06:07.089Z" becomes "05:06:07Z". ToISO8601 always writes a
    // point, so find succeeds.
    time.replace(time.find('.'), std::string::npos, "Z");
    // The header of RFC 5424: version 1, the time, serviceName as the host and the player's id as
    // the application, then three empty fields. The number rises once per line, so the pieces of a
    // long line share it.
    std::string header = fmt::format("<{}>1 {} {} {} - - - \x1b[{};1m|{}|{}|{:5}:{} ", style.priority, time, serviceName, identity.playerId,
                                     style.colour, style.label, line.group, ++messageNumber, installTimestamp);
    if (withMemory)
        header += GetMemoryText(style.colour);
    // At least 256 bytes remain for text however long the header is, so each piece makes progress.
    // A header of 100 bytes leaves 412.
    const std::size_t room = longestMessage - std::min(header.size(), longestMessage / 2);
    std::string_view left = line.text;
    do {
        // The piece is cut while the function is being made, not when the gate runs it, so left
        // advances in this loop. An empty line still sends its header once.
        ConsentGate::Send([receiver = service, message = header + std::string(TakePiece(left, room))] { receiver->Send(message); });
    } while (!left.empty());
}

#include "analytics/ZubRemoteLog.described.h"
