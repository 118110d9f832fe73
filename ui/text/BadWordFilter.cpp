#include "ui/text/BadWordFilter.h"

#include <unicode/uchar.h>
#include <unicode/uscript.h>

#include "engine/Utf8.h"

namespace
{

constexpr char32_t partSign = U'~'; ///< before a word that also counts within others

char32_t Fold(char32_t codePoint)
{
    return static_cast<char32_t>(u_foldCase(static_cast<UChar32>(codePoint), U_FOLD_CASE_DEFAULT));
}

/// Whether it belongs to words that have spaces between them.
bool IsWordLetter(char32_t codePoint, bool afterWordLetter)
{
    const auto character = static_cast<UChar32>(codePoint);
    const auto category = U_GET_GC_MASK(character);
    if (category & U_GC_M_MASK)
        return afterWordLetter;
    UErrorCode error = U_ZERO_ERROR;
    return category & (U_GC_L_MASK | U_GC_N_MASK) && !uscript_breaksBetweenLetters(uscript_getScript(character, &error));
}

/// A text as it is compared.
struct FoldedText {
    explicit FoldedText(std::string_view text)
    {
        for (std::size_t i = 0; i < text.size();) {
            offsets.push_back(i);
            letters += Fold(NextCodePoint(text, i));
            isWordLetter.push_back(IsWordLetter(letters.back(), !isWordLetter.empty() && isWordLetter.back()));
        }
        offsets.push_back(text.size());
    }
    /// Whether a word can begin or end before the letter of that index.
    bool IsBetweenWords(std::size_t index) const
    {
        return index == 0 || index == letters.size() || !isWordLetter[index - 1] || !isWordLetter[index];
    }

    bool IsSingleLetter(std::size_t index) const
    {
        return index < letters.size() && isWordLetter[index] && IsBetweenWords(index) && IsBetweenWords(index + 1);
    }
    /// Whether it only stands between the letters of a word, as in "f.o.o".
    bool IsSpelling(std::size_t index) const
    {
        constexpr std::u32string_view marks = U".-_";
        return index < letters.size() && marks.find(letters[index]) != std::u32string_view::npos && IsSingleLetter(index - 1) &&
               IsSingleLetter(index + 1);
    }

    std::u32string letters;
    std::vector<bool> isWordLetter;
    std::vector<std::size_t> offsets; ///< of each letter in the text, and the text's end
};

/// Which letter somebody means who writes a digit in its place. Anything else means itself.
char32_t ReadDigit(char32_t letter)
{
    constexpr std::u32string_view meant = U"oizeasgtbg";
    return letter >= U'0' && letter <= U'9' ? meant[letter - U'0'] : letter;
}

/// Whether it can be a number with its unit, such as "600k", or a short name, such as "F49".
bool IsNumber(std::u32string_view word)
{
    constexpr std::size_t longestName = 4;
    const auto areDigits = [](std::u32string_view part) { return part.find_first_not_of(U"0123456789.") == std::u32string_view::npos; };
    return areDigits(word.substr(0, word.size() - 1)) || (word.size() <= longestName && areDigits(word.substr(1)));
}

/// Those that have the letter at that place. All of them are longer, and the same up to there.
std::span<const std::u32string> Narrow(std::span<const std::u32string> words, std::size_t place, char32_t letter)
{
    const auto found = std::ranges::equal_range(words, letter, {}, [place](const std::u32string& word) { return word[place]; });
    return {found.begin(), found.end()};
}

/// Where the longest of the words ends that begin at the index; the index itself if there is none. Of parts, only those that count within
/// other words.
std::size_t FindEnd(std::span<const std::u32string> words, const FoldedText& text, std::size_t index, bool isPart)
{
    std::size_t longest = index;
    bool hasReadDigits = false;
    if (isPart)
        words = Narrow(words, 0, partSign);
    for (std::size_t end = index, length = isPart ? 1 : 0; !words.empty(); ++end, ++length) {
        // All these words begin as the text does up to here. If one of them ends here, it is the first.
        if (words.front().size() == length) {
            if ((isPart || text.IsBetweenWords(end)) &&
                !(hasReadDigits && IsNumber(std::u32string_view(text.letters).substr(index, end - index))))
                longest = end;
            words = words.subspan(1);
        }
        if (end > index && text.IsSpelling(end))
            ++end;
        if (end == text.letters.size())
            break;
        const std::span<const std::u32string> next = Narrow(words, length, text.letters[end]);
        hasReadDigits = hasReadDigits || next.empty();
        words = next.empty() ? Narrow(words, length, ReadDigit(text.letters[end])) : next;
    }
    return longest;
}

/// The same for a domain such as "www.example.com", whose last part is in the list.
std::size_t FindDomainEnd(const std::vector<std::u32string>& domains, const FoldedText& text, std::size_t index)
{
    const auto belongsToPart = [&](std::size_t i) { return i < text.letters.size() && (text.isWordLetter[i] || text.letters[i] == '-'); };
    if (index > 0 && (belongsToPart(index - 1) || text.letters[index - 1] == '.'))
        return index; // Only the whole of it.
    std::size_t longest = index;
    for (std::size_t begin = index, end = index;; begin = end + 1) {
        for (end = begin; belongsToPart(end);)
            ++end;
        if (end == begin)
            return longest;
        if (begin > index && std::ranges::binary_search(domains, text.letters.substr(begin, end - begin)))
            longest = end;
        if (end == text.letters.size() || text.letters[end] != '.')
            return longest;
    }
}

} // namespace

void BadWordFilter::Add(Words& list, std::string_view words)
{
    constexpr std::string_view separators = ",\r\n";
    while (!words.empty()) {
        const std::size_t end = std::min(words.find_first_of(separators), words.size());
        std::u32string word = FoldedText(words.substr(0, end)).letters;
        while (word.ends_with(' '))
            word.pop_back();
        word.erase(0, std::min(word.find_first_not_of(U' '), word.size()));
        if (!word.empty())
            list.push_back(std::move(word));
        words.remove_prefix(std::min(end + 1, words.size()));
    }
    std::ranges::sort(list);
    list.erase(std::ranges::unique(list).begin(), list.end());
}

void BadWordFilter::AddWords(std::string_view list, std::string_view words)
{
    Add(lists[list], words);
}

void BadWordFilter::AddDomains(std::string_view words)
{
    Add(domains, words);
}

std::vector<BadWordFilter::Match> BadWordFilter::Find(std::string_view text, const std::vector<std::string>& listNames) const
{
    std::vector<Match> matches;
    const FoldedText folded(text);
    for (std::size_t i = 0; i < folded.letters.size();) {
        const bool canBegin = folded.IsBetweenWords(i);
        std::size_t end = canBegin ? FindDomainEnd(domains, folded, i) : i;
        const bool isDomain = end > i;
        for (const std::string& name : listNames)
            if (const Words* words = lists.TryGet(name); words && !isDomain)
                end = std::max({end, FindEnd(*words, folded, i, true), canBegin ? FindEnd(*words, folded, i, false) : i});
        if (end > i)
            matches.push_back({folded.offsets[i], folded.offsets[end], isDomain});
        i = std::max(end, i + 1);
    }
    return matches;
}
