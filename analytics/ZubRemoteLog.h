// ZubRemoteLog.h: the log lines of some players come to us, so that we can follow what goes wrong on their devices.
#pragma once

#include <deque>
#include <mutex>
#include <thread>

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Log.h"

class MessageLine;
struct BootTweak;

/// The server decides whose: see BootTweak. Outside our production servers it's everybody. Lines go as syslog over TLS, but in the clear to
/// this machine, and not before the player has agreed.
class ZubRemoteLog final : public MonoSingletonAuto<ZubRemoteLog>, public IGameFlow
{
    REFLECTED_OBJECT(ZubRemoteLog)

public:
    /// To us and to the device's own log.
    static void Log(LogLevel level, std::string_view line, std::string_view group);
    /// Only to us.
    void Send(LogLevel level, std::string_view line, std::string_view group) const;

    /// Once set it stays so until the program ends.
    bool IsEnabled() const { return isEnabled; }
    /// Takes the server's settings.
    void Init(const BootTweak& tweak);
    /// Who plays. The next start knows him before his login.
    void SaveId(const std::string& id, float sample, bool adminEnable);

    void OnCreate() override;
    void EachFrame() override;
    void WhenPaused(bool paused) override { isPaused = paused; }
    Task<> OnProfileReady(int bootCount) override;

private:
    struct Line {
        std::chrono::system_clock::time_point time;
        LogLevel level;
        std::string text;
        std::string group;
    };
    /// Any thread may add to it, at any time.
    struct Queue {
        void Add(LogLevel level, std::string_view text, std::string_view group);

        std::mutex mutex;
        std::thread::id mainThread;
        std::deque<Line> linesOfMainThread; ///< all go out with the next frame
        std::deque<Line> lines;             ///< of other threads
        std::size_t limit = 0;              ///< of those; 0 if none are wanted at all
        bool dropsOldest = false;           ///< when it is full
    };
    /// Catches what all others log.
    struct ConsoleHook {
        explicit ConsoleHook(std::shared_ptr<Queue> queue);
        ~ConsoleHook() { ::Log::RemoveSink(sink); }
        ConsoleHook(const ConsoleHook&) = delete;
        ConsoleHook& operator=(const ConsoleHook&) = delete;
        int sink;
    };
    /// As the file keeps it.
    struct Identity {
        REFLECTED(Identity)
        std::string playerId;
        float sample = 0; ///< from 0 to 100
        std::int32_t testValue = 0;
        bool adminEnable = false;
    };

    void LoadId();
    void UpdateEnable();
    bool IsWanted(const std::string& text) const;
    void Send(const Line& line);

    std::shared_ptr<Queue> queue = std::make_shared<Queue>();
    std::shared_ptr<MessageLine> service; ///< null if the server wants none
    std::string serviceAddress;
    std::unique_ptr<ConsoleHook> consoleHook;
    Identity identity;
    std::string serviceName;
    std::string installTimestamp;
    std::int32_t messageNumber = 0;

    std::vector<std::string> ids; ///< of the players whose lines we want, or "*"
    std::vector<std::string> include;
    std::vector<std::string> exclude;
    float threshold = 0; ///< players with a sample below it are wanted, too
    std::int32_t flags = 0;
    std::int32_t linesInFrame = 0;
    bool withMemory = false;
    bool isEnabled = false;
    bool hasBegun = false;
    bool isPaused = false;
};
