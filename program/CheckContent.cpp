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

/// As the game does, which would only log what is wrong, and not before somebody sees it.
bool LoadAssets(const std::filesystem::path& package)
{
    bool isWell = true;
    Log::AddSink([&](LogLevel level, std::string_view) { isWell &= level != LogLevel::Error; });
    Files::packageFolder = package;
    for (const char* folder : {"animations", "fonts", "materials", "meshes"})
        for (const auto& file : std::filesystem::recursive_directory_iterator(package / folder)) {
            if (file.path().extension() != ".json")
                continue;
            Object* asset = Assets::LoadAny(file.path().lexically_relative(package));
            if (file.path().parent_path() == package / "materials/cards")
                CheckSize(std::filesystem::path(file.path()).replace_extension(".svg"), CastTo<Material>(asset));
        }
    Assets::LoadAny("sounds/Sounds.json");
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
