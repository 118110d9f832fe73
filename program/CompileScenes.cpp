// Makes documents, which the game loads, of the files in which people write scenes and object templates.
#include <cstdio>

#include "authoring/SceneCompiler.h"
#include "engine/Files.h"
#include "engine/Log.h"

namespace
{

constexpr const char* help = R"(Usage: compile_scenes PACKAGE SOURCE...
Writes PACKAGE/built/scenes/Range.json for the source scenes/Range.json of the package. Name all sources that there are.
)";

} // namespace

int main(int argumentCount, char** arguments)
{
    if (argumentCount < 3) {
        std::fputs(help, stderr);
        return 2;
    }
    bool isWell = true;
    // The compiler's mistakes are heard of through the log. One error is enough to fail the run;
    // warnings aren't.
    Log::AddSink([&](LogLevel level, std::string_view) { isWell &= level != LogLevel::Error; });
    const std::filesystem::path package = arguments[1];
    SceneCompiler compiler(package);
    const auto documents = compiler.Compile({arguments + 2, arguments + argumentCount});
    // All sources are compiled before the first document is written, so after a mistake this
    // leaves the folder as it was.
    if (!isWell)
        return 1;
    const std::filesystem::path built = package / "built";
    for (const auto& [path, document] : documents)
        Files::ReplaceInCache(built / path, document);
    // Removes each file that this run hasn't made. With only some of the sources named, the
    // documents of the others would go, too.
    for (const auto& file : std::filesystem::recursive_directory_iterator(built))
        if (file.is_regular_file() && !documents.contains(file.path().lexically_relative(built)))
            std::filesystem::remove(file); // Its source is gone.
    return 0;
}
