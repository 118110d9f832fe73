// Looks for mistakes in what people have written in the content, and ends the build if there are any.
#include <cstdio>

#include "data/Settings.h"
#include "standin/CardContent.h"

int main(int argumentCount, char** arguments)
{
    if (argumentCount != 2) {
        std::fputs("Usage: check_content PACKAGE\n", stderr);
        return 2;
    }
    try {
        const std::filesystem::path package = arguments[1];
        Settings::Load(package / "settings.json");
        const std::vector<std::string> mistakes = CardContent::FindMistakes(package / "data");
        for (const std::string& mistake : mistakes)
            fmt::print(stderr, "{}\n", mistake);
        return mistakes.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
