/*
 * Checks the sample text files against each other: the early, minimal texts against the full file
 * of their language, and the German texts against the English ones by their placeholders. Keys
 * that one side lacks are passed over, so a missing translation doesn't fail here.
 */
#include <regex>
#include <set>

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/Json.h"
#include "ui/text/TextManager.h"

namespace
{

using Texts = TextManager::Texts;

Texts Read(std::string_view language)
{
    return FromJsonFile<Texts>(fmt::format("sample/data/LocalisedText_{}.JSON", language));
}

/// "<VALUE><NAME>", each once. Colours may differ: a language can have its words in another order.
std::string ListTokens(const std::string& text)
{
    // Three letters are needed behind the <, so <VALUE> counts while <C:Y> and <N> don't.
    static const std::regex token("<[A-Z][A-Za-z]{2,}[^>]*>");
    // The set also sorts, which makes two lists equal when the tokens come in another order.
    std::set<std::string> tokens;
    for (std::sregex_iterator each(text.begin(), text.end(), token), end; each != end; ++each)
        tokens.insert(each->str());
    std::string list;
    for (const std::string& each : tokens)
        list += each;
    return list;
}

TEST(SampleTextsTest, AreTheSameBeforeAndAfterTheServerAnswers)
{
    const auto early = FromJsonFile<Map<std::string, Texts>>("sample/texts/MinimalTextJSON.json");
    for (const auto& [language, texts] : early) {
        const Texts later = Read(language);
        // A difference would make a text change on screen once the full file is loaded.
        for (const auto& [key, text] : texts)
            if (const std::string* other = later.TryGet(key))
                EXPECT_EQ(text, *other) << language << ": " << key;
    }
}

TEST(SampleTextsTest, TranslationsHaveTheSamePlaceholders)
{
    const Texts english = Read("en");
    for (const auto& [key, text] : Read("de")) {
        const std::string* original = english.TryGet(key);
        if (original)
            EXPECT_EQ(ListTokens(text), ListTokens(*original)) << key;
    }
}

} // namespace
