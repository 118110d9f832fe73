// ServerFaults.h: what goes wrong at the stand-in server, on purpose, so that one sees what the game makes of it.
#pragma once

#include <chrono>
#include <filesystem>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Reflect.h"

enum class ServerFailure {
    None,
    RequestLost, ///< the server never hears of it
    ReplyLost,   ///< it has done what was asked
    CutOff,      ///< half of the reply arrives
    Nonsense,    ///< in place of the reply
    ForeignPage  ///< such as a hotel's, where guests sign in
};

struct ServerFault {
    REFLECTED(ServerFault)

    std::string message;    ///< its type, such as "Profile", "TC2", "BootTweak" or "content"; empty for all
    std::string path;       ///< what the address has in it, such as "/range/" for one pack of the content; empty for all
    std::int32_t times = 0; ///< so often, and then no more; 0 for always
    std::int32_t every = 1; ///< 10 for each tenth of these messages, the tenth first
    float delay = 0;        ///< in seconds
    ServerFailure failure = ServerFailure::None;
    std::string status; ///< an HTTP error in place of the reply, such as "503 Service Unavailable"
    /// What the server says in place of doing what was asked, such as "Server maintenance:1767225600000000000". Its times are those that
    /// `date -d "10 minutes" +%s%N` writes.
    std::string error;

    TRANSIENT std::int32_t passed = 0; ///< so many messages have gone well since the last one
};

struct ServerFaultList {
    REFLECTED(ServerFaultList)

    std::int32_t secondsAhead = 0; ///< of the server's clock. Games that go on know within a minute if it moves by hours
    std::vector<ServerFault> faults;
};

/// Reads them from a text file whenever that has changed:
///
///     {"secondsAhead": 3600, "faults": [{"message": "Profile", "failure": "ReplyLost", "times": 1}]}
class ServerFaults
{
public:
    explicit ServerFaults(std::filesystem::path file) : file(std::move(file)) {}

    /// What is to happen to this message: the first that fits, or a fault that is none.
    ServerFault Take(std::string_view message, std::string_view address);
    std::chrono::seconds GetTimeAhead();

private:
    void ReadAnew();

    const std::filesystem::path file;
    std::filesystem::file_time_type lastWrite;
    std::string text; ///< which tells of changes in the same moment; empty if there is no file
    std::mutex mutex;
    ServerFaultList list;
};
