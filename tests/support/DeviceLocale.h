// DeviceLocale.h: how the player has set his device.
#pragma once

#include <cstdlib>
#include <optional>
#include <string>

/// Until the test ends. Who has asked before may not ask again.
class DeviceLocale
{
public:
    explicit DeviceLocale(const std::string& locale) { Set(locale); }
    ~DeviceLocale() { before ? setenv("LANG", before->c_str(), 1) : unsetenv("LANG"); }
    DeviceLocale(const DeviceLocale&) = delete;
    DeviceLocale& operator=(const DeviceLocale&) = delete;

    /// "de_DE"
    void Set(const std::string& locale) const { setenv("LANG", (locale + ".UTF-8").c_str(), 1); }

private:
    const std::optional<std::string> before = getenv("LANG") ? std::optional<std::string>(getenv("LANG")) : std::nullopt;
};
