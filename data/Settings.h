// Settings.h: what an installation sets for itself, such as its keys.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

class Settings
{
public:
    /// Takes the place of all earlier settings. The file is a JSON object whose values are texts; anything else throws JsonError.
    static void Load(const std::filesystem::path& file);

    /// For this run, in place of what the file says.
    static void Set(const std::string& name, std::string value);
    /// Whether it is set, if only to an empty text.
    static bool Has(std::string_view name);
    /// Throws std::runtime_error if it isn't set.
    static const std::string& Get(std::string_view name);
};
