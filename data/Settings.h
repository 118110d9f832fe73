// Settings.h: what an installation sets for itself, such as its keys.
#pragma once

#include <string>
#include <string_view>

class Settings
{
public:
    /// Takes the place of all earlier settings. The text is a JSON object whose values are texts; anything else throws std::exception.
    static void Load(std::string_view json);

    /// Throws std::runtime_error if it isn't set.
    static const std::string& Get(std::string_view name);
};
