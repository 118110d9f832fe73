/*
 * Answers questions about the device from Linux's text files under /proc, /sys and /etc, and
 * through SDL, the C library and the list of network interfaces. Nothing is kept between calls, so
 * each one asks again. The small readers at the top turn a file that can't be opened into an empty
 * text or 0, which the methods pass on as their sign for "unknown".
 */
#include "engine/platform/Device.h"

#include <ctime>
#include <fstream>
#include <thread>

#include <SDL_locale.h>
#include <SDL_stdinc.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <net/if.h>
#include <openssl/sha.h>

namespace
{

std::string ReadLine(const char* path)
{
    std::string line;
    std::getline(std::ifstream(path), line);
    return line;
}

std::int64_t ReadNumber(const char* path)
{
    std::int64_t number = 0;
    std::ifstream(path) >> number;
    return number;
}

/// The value behind a name at the beginning of a line, or nothing.
std::string FindValue(const char* path, std::string_view name)
{
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);)
        if (line.starts_with(name))
            return line.substr(name.size());
    return "";
}

std::int64_t FindKilobytes(const char* path, std::string_view name)
{
    // The files pad the number and put a unit behind it: strtoll skips the spaces and stops at "
    // kB", so "   16384 kB" becomes 16384 * 1024 = 16777216 bytes. An empty text gives 0.
    return std::strtoll(FindValue(path, name).c_str(), nullptr, 10) * 1024;
}

std::string GetLocalePart(const char* SDL_Locale::* part)
{
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(), SDL_free);
    // SDL lists the preferred locales in order, so this reads the first. Its country may be null
    // even if its language is known.
    return locales && locales.get()->*part ? locales.get()->*part : "";
}

} // namespace

MemoryStatistics Device::GetMemory()
{
    return {.total = FindKilobytes("/proc/meminfo", "MemTotal:"),
            .available = FindKilobytes("/proc/meminfo", "MemAvailable:"),
            .threshold = ReadNumber("/proc/sys/vm/min_free_kbytes") * 1024,
            .resident = FindKilobytes("/proc/self/status", "VmRSS:"),
            .reserved = FindKilobytes("/proc/self/status", "VmSize:"),
            .allocated = static_cast<std::int64_t>(mallinfo2().uordblks)};
}

std::string Device::GetModel()
{
    return ReadLine("/sys/devices/virtual/dmi/id/product_name");
}

std::string Device::GetOperatingSystem()
{
    std::string name = FindValue("/etc/os-release", "PRETTY_NAME=");
    std::erase(name, '"');
    return name;
}

std::string Device::GetUniqueId()
{
    const std::string machine = ReadLine("/etc/machine-id");
    if (machine.empty())
        return "";
    // The prefix makes the hash differ from one of the bare machine number. Changing it, or the 16
    // bytes taken below, gives each device a new id.
    const std::string text = "Tolvo " + machine;
    unsigned char hash[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), hash);
    std::string id;
    for (std::size_t i = 0; i < 16; ++i)
        id += fmt::format("{:02x}", hash[i]);
    return id;
}

std::string Device::GetLanguage()
{
    return GetLocalePart(&SDL_Locale::language);
}

std::string Device::GetCountry()
{
    return GetLocalePart(&SDL_Locale::country);
}

Network Device::GetNetwork()
{
    if (*pretendedNetwork)
        return **pretendedNetwork;
    ifaddrs* first = nullptr;
    // If the interfaces can't be listed, a connection is assumed rather than ruled out.
    if (getifaddrs(&first) != 0)
        return Network::Local;
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> all(first, freeifaddrs);
    for (const ifaddrs* each = first; each; each = each->ifa_next) {
        const bool isConnected = (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
        // An interface appears once for each address, and ifa_addr may be null. Without an IPv4 or
        // IPv6 address it doesn't count, even if it is running.
        if (isConnected && each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6))
            return Network::Local;
    }
    return Network::None;
}

int Device::GetProcessorCount()
{
    return static_cast<int>(std::thread::hardware_concurrency());
}

int Device::GetProcessorFrequency()
{
    // This file is in kilohertz: 3600000 gives 3600. Where it is missing, the 0 leads on to
    // /proc/cpuinfo.
    if (const std::int64_t kilohertz = ReadNumber("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq"))
        return static_cast<int>(kilohertz / 1000);
    return std::atoi(FindValue("/proc/cpuinfo", "cpu MHz\t\t: ").c_str());
}

std::int64_t Device::GetUptime()
{
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    // 5 s and 2500000 ns give 5002500. The 64-bit factor keeps the product from overflowing where
    // time_t is narrower.
    return time.tv_sec * std::int64_t{1'000'000} + time.tv_nsec / 1000;
}
