// Device.h: what the program runs on.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/GlobalState.h"

/// All in bytes; 0 where the system doesn't tell.
struct MemoryStatistics {
    std::int64_t total = 0;
    std::int64_t available = 0; ///< without pushing others out
    std::int64_t threshold = 0; ///< below this the system is short of memory
    std::int64_t resident = 0;  ///< the program's share of the memory
    std::int64_t reserved = 0;  ///< the addresses it has asked for
    std::int64_t allocated = 0; ///< what its objects take
};

enum class Network {
    None,
    Mobile, ///< the player may pay for each megabyte
    Local   ///< wireless or by cable
};

/// Texts are empty where the system doesn't tell.
class Device
{
public:
    static MemoryStatistics GetMemory();

    static std::string GetModel();
    static std::string GetOperatingSystem();
    /// Stays the same between runs. It is made for this program, so that it tells others nothing.
    static std::string GetUniqueId();
    /// Two letters each, such as "en" and "GB".
    static std::string GetLanguage();
    static std::string GetCountry();

    /// A network need not lead to the server: only a request tells that.
    static Network GetNetwork();
    /// What GetNetwork gives in place of the truth, for tests.
    static inline Global<std::optional<Network>> pretendedNetwork;

    static int GetProcessorCount();
    /// In megahertz, the highest; 0 where the system doesn't tell.
    static int GetProcessorFrequency();

    /// Microseconds since the device was switched on, with the time it slept.
    static std::int64_t GetUptime();
};
