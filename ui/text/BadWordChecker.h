// BadWordChecker.h: keeps bad words and addresses of web pages out of what players write to each other.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/GlobalState.h"
#include "engine/Hook.h"

class BadWordFilter;
class IDataFileProvider;

/// Until its lists have arrived, it finds nothing.
class BadWordChecker
{
public:
    static void LoadData(IDataFileProvider& provider);
    /// The content of that file. Later ones are ignored. One that can't be read is logged, and then nothing is ever found.
    static void OnLoadData(std::string_view file);

    /// Whether the player may write what he likes, as those may who look after the others. Nobody may until it is set.
    static inline Hook<bool()> isPlayerTrusted{[] { return false; }};

    static bool Contains(std::string_view text);
    static std::string Replace(std::string_view text);
    static std::string Mark(std::string_view text, std::string_view prefix, std::string_view postfix);

    /// What Replace writes, letter by letter, over and over.
    static void SetReplaceCharacters(std::string_view badword, std::string_view domain);

    /// The lists that count in the game's language.
    static std::vector<std::string> SourceNames();

private:
    static inline Global<std::shared_ptr<const BadWordFilter>> filter;
    static inline Global<std::u32string> badWordCharacters{U"*"};
    static inline Global<std::u32string> domainCharacters{U"*"};
};
