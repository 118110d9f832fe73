// Mistakes.h: what is wrong in a folder of data files, for tests.
#pragma once

#include "standin/CardContent.h"

/// Without the other names that the lines list, too.
inline std::vector<std::string> FindMistakes(const std::filesystem::path& data)
{
    std::vector<std::string> lines = CardContent(data).FindMistakes();
    for (std::string& line : lines)
        for (const char* others : {" (did you mean ", " (there are ", " (there is "})
            line.resize(std::min(line.find(others), line.size()));
    return lines;
}
