// TextManager.h: the game's texts in the player's language.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/GlobalState.h"
#include "engine/Map.h"

class IDataFileProvider;

/// Texts are found by keys such as "TX_TAP".
class TextManager
{
public:
    /// Takes the place of all languages. The JSON has an object of texts for each: {"en": {"TX_TAP": "Tap"}}. If there is an "en",
    /// it becomes the language.
    static void Load(std::string_view database);
    /// Requests the data file with all languages.
    static void LoadData(IDataFileProvider& provider);

    /// Nothing changes if no such language is loaded.
    static void SetLanguage(std::string_view id);

    /// Whether there is a language, and it has texts.
    static bool HasLocalMessages() { return *language && !(*language)->empty(); }
    /// The key itself if the language has no such text.
    static std::string Msg(std::string_view key);
    /// With values in place of tokens: Msg("TX_UNITSVALUE_Percent", {{"<VALUE>", "45"}})
    static std::string Msg(std::string_view key, std::initializer_list<std::pair<std::string_view, std::string_view>> values);

private:
    using Texts = Map<std::string, std::string>;

    static inline Global<Map<std::string, std::shared_ptr<const Texts>>> languages;
    static inline Global<std::shared_ptr<const Texts>> language;
};
