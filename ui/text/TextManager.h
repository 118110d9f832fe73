// TextManager.h: the game's texts in the player's language.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Map.h"
#include "engine/NumberText.h"

class IDataFileProvider;
class TextTable;

/// Texts are found by keys such as "TX_TAP".
///
/// A database is a JSON object that has an object of texts for each language: {"en": {"TX_TAP": "Tap"}}. Loading one takes the place of all
/// languages, and "en" becomes the current one if it is there. A damaged one throws JsonError and changes nothing.
class TextManager
{
public:
    using Texts = Map<std::string, std::string>;

    // ---- Languages

    /// Only "en", without texts, so that each key shows itself.
    static void Init();
    static void Load(std::string_view database);
    /// One language, which takes the place of all others.
    static void Load(const Texts& texts, std::string_view languageId);
    /// Requests the data file with all languages.
    static void LoadData(IDataFileProvider& provider);
    /// A database of the package: the JSON file of that name, or else "LocalisedTextJson", in its folder "texts". Nothing happens if there
    /// is none.
    static void LoadFromNamedResource(std::string_view name);
    /// Loads that database if no texts were loaded before.
    static void ValidateGameText(std::string_view fallbackResource);
    /// Loads the texts that the program begins with, in the language that the player chose in an earlier run, or else in the device's.
    static void ForceLoadMinimalTextRaw(std::string_view database);
    /// Whether texts were ever loaded.
    static inline Global<bool> gameTextLoaded = false;

    /// Adds texts to the current language, or replaces them. Of a database the other languages are ignored.
    static void Append(std::string_view database);
    static void Append(const Texts& texts);

    /// Nothing changes if no such language is loaded.
    static void SetLanguage(std::string_view id);
    static const std::string& GetLanguage() { return *selectedLanguageId; }
    /// There is no current language until one is set again.
    static void Unload();

    // ---- Texts

    /// The key itself if the language has no such text.
    static std::string Msg(std::string_view key);
    /// With values in place of tokens: Msg("TX_UNITSVALUE_Percent", {{"<VALUE>", "45"}})
    static std::string Msg(std::string_view key, std::initializer_list<std::pair<std::string_view, std::string_view>> values);
    /// With texts or numbers in place of "{0}", "{1}" and so on.
    template<class... Arguments>
        requires(sizeof...(Arguments) > 0)
    static std::string Msg(std::string_view key, const Arguments&... arguments)
    {
        return Fill(Msg(key), {ToArgument(arguments)...});
    }
    /// The text that this platform has of its own, if there is one: that of the key with "_ANDROID".
    static std::string MsgPlatform(std::string_view key);
    /// Whether the language has a text of exactly this key.
    static bool GetHasMessage(std::string_view key);
    /// Whether there is a language, and it has texts.
    static bool HasLocalMessages();

    /// Finds the text that stands for a token, such as "<TAP>", in the text of that key.
    using TokenDelegate = Callback<std::string(std::string_view token, std::string_view key)>;
    static void RegisterTokenDelegate(std::string_view token, TokenDelegate replace);
    static void RemoveTokenDelegate(std::string_view token);
    /// Replaces the registered tokens, in their order.
    static std::string TokenisedMsg(std::string_view key);

    /// Whoever asks for keys[i] gets the text of values[i]. Takes the place of earlier ones, unless the lists differ in length.
    static void SetMsgKeyRemaps(const std::vector<std::string>& keys, const std::vector<std::string>& values);

private:
    template<class T>
    static std::string ToArgument(const T& argument)
    {
        if constexpr (std::is_convertible_v<T, std::string_view>)
            return std::string(std::string_view(argument));
        else
            return ToText(argument);
    }
    static std::string Fill(std::string_view text, std::initializer_list<std::string> arguments);

    static inline Global<Map<std::string, std::shared_ptr<TextTable>>> languages;
    static inline Global<std::shared_ptr<TextTable>> language;
    static inline Global<std::string> selectedLanguageId;
    static inline Global<Map<std::string, std::string>> dicMsgKeyRemap;
    static inline Global<Map<std::string, TokenDelegate>> tokenDelegates;
};
