// Mistakes.h: what is wrong in a folder of data files, for tests.
#pragma once

#include "standin/CardContent.h"

/// Without the similar names that the lines list, too.
inline std::vector<std::string> FindMistakes(const std::filesystem::path& data)
{
    std::vector<std::string> lines = CardContent(data).FindMistakes();
    for (std::string& line : lines)
        line.resize(std::min(line.find(" (did you mean "), line.size()));
    return lines;
}
