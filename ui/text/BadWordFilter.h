// BadWordFilter.h: finds words of lists in texts, whatever their case.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Map.h"

class BadWordFilter
{
public:
    /// The words stand between commas or line breaks. One that begins with "~" also counts within other words. A list that comes twice
    /// has the words of both.
    void AddWords(std::string_view list, std::string_view words);
    /// Adds the last parts of domains, such as "com", which stand between commas or line breaks.
    void AddDomains(std::string_view words);
    bool HasList(std::string_view list) const { return lists.contains(list); }

    /// Bytes of a text.
    struct Match {
        std::size_t begin = 0;
        std::size_t end = 0;
        bool isDomain = false;
    };
    /// Whole words, but in scripts without spaces, and among emojis, any part of the text. Also those with some digits that look like
    /// letters, and those that are spelt out, as "f.o.o". What is found doesn't overlap.
    std::vector<Match> Find(std::string_view text, const std::vector<std::string>& listNames) const;

private:
    using Words = std::vector<std::u32string>; ///< folded, sorted, each once

    static void Add(Words& list, std::string_view words);

    Map<std::string, Words> lists;
    Words domains;
};
