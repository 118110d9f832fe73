// Looks for mistakes in what people have written in the content, and ends the build if there are any.
#include <cstdio>

#include "data/Settings.h"
#include "engine/Assets.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "standin/CardContent.h"

namespace
{

/// Of a drawn card. Those of weapons are made of their models, and have sizes of their own.
void CheckSize(const std::filesystem::path& drawing, const Material* material)
{
    constexpr int width = 300, height = 366;
    const Texture* picture = material && std::filesystem::exists(drawing) ? material->GetTexture("_MainTex") : nullptr;
    if (picture && (picture->GetWidth() != width || picture->GetHeight() != height))
        Log::Error(fmt::format("{}: it is {} wide and {} high, and the picture of a card {} and {}", drawing.string(), picture->GetWidth(),
                               picture->GetHeight(), width, height));
}

/// As the game does, which would only log what is wrong, and not before somebody sees it. False if there is a mistake in it, or in what it
/// names.
bool Load(const std::filesystem::path& package, const std::string& path)
{
    const LogCapture log;
    Object* asset = Assets::LoadAny(path);
    if (path.starts_with("materials/cards/"))
        CheckSize((package / path).replace_extension(".svg"), CastTo<Material>(asset));
    for (const auto& [level, line] : log.lines) {
        const std::string mistake = line.substr(0, line.find('\n')); // Without the code that has found it.
        fmt::print(stderr, "{}{}\n", mistake.starts_with(path) ? "" : path + ": ", mistake);
    }
    return log.Count(LogLevel::Error) == 0;
}

bool LoadAssets(const std::filesystem::path& package)
{
    Files::packageFolder = package;
    bool isWell = Load(package, "sounds/Sounds.json");
    for (const char* folder : {"animations", "fonts", "materials", "meshes"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(package / folder))
            if (file.path().extension() == ".json")
                isWell &= Load(package, file.path().lexically_relative(package));
    return isWell;
}

} // namespace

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
        return LoadAssets(package) && mistakes.empty() ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
