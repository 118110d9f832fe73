// CardFiles.h: the data files in which the definitions of cards stand.
#pragma once

#include <array>
#include <filesystem>
#include <string_view>

#include "engine/Reflect.h"

class CardCatalogue;
struct CardDefinition;

struct CardFile {
    const char* name;
    const reflect::Type* type; ///< of its definitions
    /// Reads what the server has sent. What is wrong is logged and left out, be it the whole file; throws JsonError only if the game needs
    /// it.
    void (*add)(std::string_view json, std::string_view file, CardCatalogue& catalogue);
    /// Reads what people have written, a list of definitions. Throws JsonError at the first mistake.
    void (*addHandWritten)(const std::filesystem::path& path, CardCatalogue& catalogue);
};

extern const std::array<CardFile, 12> cardFiles;
/// "PerkCards.JSON". Empty for a class that has none.
std::string_view GetFileOf(const CardDefinition& definition);
