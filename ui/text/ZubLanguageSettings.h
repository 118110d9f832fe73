// ZubLanguageSettings.h: in which languages the game is published, and under which names.
#pragma once

#include <string>
#include <vector>

#include "engine/Object.h"

/// How a device is set.
struct ZubLanguageEntry {
    std::string countryCode;
    std::string languageCode;
};

/// An asset of the package.
class ZubLanguageSettings final : public Object
{
    REFLECTED_OBJECT(ZubLanguageSettings)

public:
    /// That of the package, or empty settings if it has none.
    static ZubLanguageSettings& Instance();

    std::vector<std::string> projectLanguages;
    std::vector<std::string> projectNames;
};
