/*
 * Checks which texts the word filter marks, replaces or lets through. The first tests build small
 * lists and hand them to OnLoadData in the form of the real file, while the last one loads the
 * game's own. The filter keeps its state between calls and accepts one file, so each load for a
 * new case follows a World::Reset. The selected language decides which lists apply besides the
 * common ones.
 */
#include "ui/text/BadWordChecker.h"

#include "data/Base64.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "ui/text/LanguageManager.h"

namespace
{

// The content lies between 64 filler bytes on either side, so even an empty file is 128 bytes
// long.
std::string MakeFile(std::string_view content)
{
    const std::string padding(64, '\xFF');
    return padding + std::string(content) + padding;
}

// The words are in Base64, so line breaks and letters of other scripts need no escaping in the
// JSON.
std::string MakeList(std::string_view name, std::string_view words)
{
    return fmt::format(R"({{"s": "", "n": "{}", "t": "{}"}})", name, ToBase64(words));
}

void Load(const std::vector<std::string>& lists)
{
    std::string all;
    for (const std::string& list : lists)
        all += (all.empty() ? "" : ",") + list;
    BadWordChecker::OnLoadData(MakeFile(fmt::format(R"({{"bwTable": [{}]}})", all)));
}

} // namespace

TEST(BadWordCheckerTest, FindsWholeWordsAndPartsOfTextsWithoutSpaces)
{
    World::Reset();
    EXPECT_EQ(BadWordChecker::Replace("darn"), "darn") << "The lists haven't arrived.";
    // The words are separated by commas as well as by both kinds of line break. The signs in
    // "a.*b" stand for themselves, so "aab" passes, while "~" lets a word match inside others, as
    // in "abother".
    Load({MakeList("english", "darn, Heck\r\ndarn it,a.*b,été,~bother"), MakeList("_global", "ばか,баран"), MakeList("_emoji", "💩"),
          MakeList("iana", "com\nuk")});
    // Case doesn't matter, but an accent written as a separate character does. An underscore ends
    // a word. Spelled-out letters match if they are separated throughout, so "D.A.R.N" is found
    // and "d.a.rn" isn't. Endings from "iana" need a name right before the dot.
    for (const auto& [text, marked] : {std::pair("darn! DARN darning undarn", "[darn]! [DARN] darning undarn"),
                                       {"heck,darn it_heck", "[heck],[darn it]_[heck]"},
                                       {"aab a.*b", "aab [a.*b]"},
                                       {"ÉTÉ étés e\u0301te", "[ÉTÉ] étés e\u0301te"},
                                       {"баран баранка", "[баран] баранка"},
                                       {"おばかさん", "お[ばか]さん"},
                                       {"so💩💩darn", "so[💩][💩][darn]"},
                                       {"See www.Example.co.UK/me or x-y.com.", "See [www.Example.co.UK]/me or [x-y.com]."},
                                       {"Botherface abother both_er", "[Bother]face a[bother] both_er"},
                                       {"d4rn D.A.R.N!d-4-r-n d.a.rn 4 d.a.r", "[d4rn] [D.A.R.N]![d-4-r-n] d.a.rn 4 d.a.r"},
                                       {"com .com a..com example.computer", "com .com a..com example.computer"},
                                       {"", ""}}) {
        EXPECT_EQ(BadWordChecker::Mark(text, "[", "]"), marked);
        EXPECT_EQ(BadWordChecker::Contains(text), std::string_view(text) != marked);
    }
    // One star stands for one character, not one byte: the two Japanese letters give two stars and
    // "x.com" gives five.
    EXPECT_EQ(BadWordChecker::Replace("a ばか at x.com"), "a ** at *****");
    BadWordChecker::SetReplaceCharacters("★!", "");
    // The pattern repeats up to the length of the word, so four letters become "★!★!". Addresses
    // have a pattern of their own; as it is empty, they vanish.
    EXPECT_EQ(BadWordChecker::Replace("a darn x.com"), "a ★!★! ");

    BadWordChecker::isPlayerTrusted = Bind([] { return true; });
    EXPECT_EQ(BadWordChecker::Replace("darn"), "darn");
}

TEST(BadWordCheckerTest, AddsTheListOfTheGamesLanguage)
{
    World::Reset();
    Load({MakeList("en", "tea"), MakeList("fr", "zut")});
    LanguageManager* manager = LanguageManager::Instance();
    manager->SetLanguageDic({{"French", {.languageName = "French", .languageCodeISO = "fr", .isSupported2 = 1}},
                             {"German", {.languageName = "German", .languageCodeISO = "de", .isSupported2 = 1}}});
    // "tea" passes even in English, so the list called "en" isn't used there. German comes after
    // French to show that the French list goes when the language changes.
    for (const auto& [language, result] : {std::pair("English", "zut tea"), {"French", "*** tea"}, {"German", "zut tea"}}) {
        manager->SetDefaultLanguage(language);
        manager->SelectLanguage();
        EXPECT_EQ(BadWordChecker::Replace("zut tea"), result) << language;
    }
}

TEST(BadWordCheckerTest, FindsNothingWithoutAReadableFile)
{
    // No content, broken JSON, and a word list that isn't Base64.
    for (const std::string& file : {MakeFile(""), MakeFile("{"), MakeFile(R"({"bwTable": [{"n": "english", "t": "?"}]})")}) {
        World::Reset();
        const LogCapture log;
        BadWordChecker::OnLoadData(file);
        Load({MakeList("english", "darn")});
        EXPECT_FALSE(BadWordChecker::Contains("darn")) << "Only the first file counts.";
        // The file without content has exactly 128 bytes and logs nothing; the other two are
        // longer and log one error each.
        EXPECT_EQ(log.Count(LogLevel::Error), file.size() > 128 ? 1u : 0u);
    }
}

TEST(BadWordCheckerTest, TheGamesOwnListsKnowInsultsOfBothLanguages)
{
    World::Reset();
    BadWordChecker::OnLoadData(Files::Read("sample/data/Common/UI/Misc/bwdata.json").value());
    LanguageManager* manager = LanguageManager::Instance();
    manager->SetLanguageDic({{"German", {.languageName = "German", .languageCodeISO = "de", .isSupported2 = 1}}});
    for (const char* language : {"English", "German"}) {
        manager->SetDefaultLanguage(language);
        manager->SelectLanguage();
        // Insults of both languages must be found whichever is selected, also with digits for
        // letters or dots between them.
        for (const char* insult : {"You ASSHOLE!", "fuck off, idiot", "kill yourself", "Du Hurensohn", "ARSCHLÖCHER", "halt die Fresse",
                                   "FuckfacAnn", "sh1t", "5h17", "n1663r", "f46607", "f.u.c.k"})
            EXPECT_TRUE(BadWordChecker::Contains(insult)) << language << ": " << insult;
        // These contain insults as parts of longer words, or numbers and abbreviations that
        // resemble disguised ones.
        for (const char* innocent : {"Scunthorpe United", "Johnny Depp", "Das Ass ist ein dicker Klassiker", "Marschieren im Schrank",
                                     "A classic assassin in the cockpit", "Ich bin hell begeistert",
                                     "Level 4.5 at 1.7 p.m., u.a. in S.H.I.P. 17", "600k in F49", "Im Heck des Boots"})
            EXPECT_FALSE(BadWordChecker::Contains(innocent)) << language << ": " << innocent;
    }
    // German was the last language of the loop and is still selected. The same word is harmless in
    // English, so it must pass after the switch.
    EXPECT_TRUE(BadWordChecker::Contains("So ein Mist"));
    manager->SetDefaultLanguage("English");
    manager->SelectLanguage();
    EXPECT_FALSE(BadWordChecker::Contains("I can't see him in the mist"));
}
