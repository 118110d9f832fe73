/*
 * Feeds raw fuzzer input to the word checker, the word filter and the token parsers, and aborts
 * once a result breaks a rule. Both targets reset the world before they touch the input.
 */
#include "data/Base64.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "tests/fuzz/Fuzz.h"
#include "ui/text/BadWordChecker.h"
#include "ui/text/BadWordFilter.h"
#include "ui/text/TextTokens.h"
#include "ui/text/UIPalette.h"

/// The server sends the file, and players write the texts.
FUZZ(BadWords)
{
    World::Reset();
    BadWordChecker::OnLoadData(input);
    const std::string marked = BadWordChecker::Mark(input, "", "");
    if (marked != input)
        std::abort();

    BadWordFilter filter;
    // One input drives both sides: 5 bytes give 2 for the words and domains and 3 for the searched
    // text.
    const std::size_t half = input.size() / 2;
    filter.AddWords("words", input.substr(0, half));
    filter.AddDomains(input.substr(0, half));
    std::size_t place = 0;
    for (const BadWordFilter::Match& match : filter.Find(input.substr(half), {"words"})) {
        // Matches must come in order, without overlap, not empty, and with positions that count
        // from the searched half.
        if (match.begin < place || match.end <= match.begin || match.end > input.size() - half)
            std::abort();
        place = match.end;
    }
}

/// Texts of the server and of players.
FUZZ(TextTokens)
{
    World::Reset();
    std::string text(input);
    std::int32_t number = 0;
    while (ExtractToken("V", text, number)) {
    }
    ParseControlCodes(text);
    text = ReplaceCommonTokens(text);
    SplitTextsAroundToken(text, "X");
    GetCommaSeparatedProperty(text, "type");
    ExtractIndicesFromCommaSeparatedString(text.substr(0, 100));
    RemoveAllTokens(text);
    // A lone '<' may remain, but not one with a '>' somewhere behind it.
    const std::size_t opening = text.find('<');
    if (opening != text.npos && text.find('>', opening) != text.npos)
        std::abort();
}
