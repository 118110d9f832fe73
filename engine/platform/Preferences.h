// Preferences.h: small values that stay on the device between runs.
#pragma once

#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

/// Tells what was wrong, and where the file was put.
class DamagedPreferences : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

/// A key has one value. Where it is none of the kind asked for, the fallback is given.
class Preferences
{
public:
    /// Reads the file, in which Save will keep them. Without it they begin empty and stay in memory. A damaged file is renamed, so that
    /// nothing is lost; then this throws DamagedPreferences, and they begin empty, too.
    static void Load(const std::filesystem::path& file);
    /// For a change that must be on the disk now. Otherwise that happens some seconds later, when the player leaves the program, and at
    /// its end. If it can't be written, as on a full disk, that is logged, and the next save tries again.
    static void Save();
    /// Whether the last save failed.
    static bool HasSaveFailed();

    static std::int32_t GetInt(std::string_view key, std::int32_t fallback = 0);
    static float GetFloat(std::string_view key, float fallback = 0);
    static std::string GetText(std::string_view key, std::string_view fallback = "");
    static void SetInt(std::string_view key, std::int32_t value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string value);

    static bool Has(std::string_view key);
    static void Delete(std::string_view key);
    static void DeleteAll();
};
