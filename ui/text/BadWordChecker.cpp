/*
 * Turns a data file into one filter and uses it to find, replace or mark words in texts.
 * OnLoadData sets the filter once, and from then on it is only read. Contains, Replace and Mark
 * all search through the same Find, which decides whether the player is checked at all and which
 * lists count. Replace and Mark then hand the matches to Rewrite and differ only in what they
 * write for each.
 */
#include "ui/text/BadWordChecker.h"

#include "core/StringHelper.h"
#include "data/Base64.h"
#include "data/DataFileProvider.h"
#include "data/ZubJson.h"
#include "engine/Utf8.h"
#include "ui/text/BadWordFilter.h"
#include "ui/text/LanguageManager.h"

namespace
{

constexpr std::string_view domainList = "iana";
constexpr std::size_t paddingSize = 64; ///< bytes without meaning, at the beginning and at the end of the file

struct WordList {
    REFLECTED(WordList)

    std::string name;    ///< one of the lists that always count, or the code of a language
    std::string content; ///< the words in Base64
};

struct WordLists {
    REFLECTED(WordLists)

    std::vector<WordList> bwTable;
};

DESCRIBE(WordList){.fields = {FIELD(name, .key = "n"), FIELD(content, .key = "t")}};
DESCRIBE(WordLists){.fields = {FIELD(bwTable)}};

BadWordFilter ReadFile(std::string_view file)
{
    BadWordFilter filter;
    // This also keeps the subtraction below from wrapping around. A file of 128 bytes gives an
    // empty filter, one of 129 leaves a single byte to parse.
    if (file.size() <= 2 * paddingSize)
        return filter;
    file = file.substr(paddingSize, file.size() - 2 * paddingSize);
    for (const WordList& list : ZubJson::ToObject<WordLists>(file, ZubJson::JsonLib::MapperJson).bwTable) {
        const std::optional<std::string> words = FromBase64(list.content);
        // One damaged list discards the whole file: the exception leaves with the half-filled
        // filter, and OnLoadData puts an empty one in its place.
        if (!words)
            throw std::runtime_error(fmt::format("The list {} is damaged.", list.name));
        if (list.name == domainList)
            filter.AddDomains(*words);
        else
            filter.AddWords(list.name, *words);
    }
    return filter;
}

std::vector<BadWordFilter::Match> Find(const BadWordFilter* filter, std::string_view text)
{
    return filter && !BadWordChecker::isPlayerTrusted() ? filter->Find(text, BadWordChecker::SourceNames())
                                                        : std::vector<BadWordFilter::Match>();
}

/// The text with something else in place of what was found.
template<class Write>
std::string Rewrite(std::string_view text, const std::vector<BadWordFilter::Match>& matches, Write write)
{
    std::string result;
    std::size_t place = 0;
    // The matches must be in order and must not overlap, as the filter delivers them. With "a bad
    // b" and a match from 2 to 5, "a " is copied, write receives "bad", and " b" follows after the
    // loop.
    for (const BadWordFilter::Match& match : matches) {
        result += text.substr(place, match.begin - place);
        write(result, text.substr(match.begin, match.end - match.begin), match.isDomain);
        place = match.end;
    }
    return result.append(text.substr(place));
}

} // namespace

void BadWordChecker::LoadData(IDataFileProvider& provider)
{
    provider.RequestDataFile("Common/UI/Misc/bwdata.json", Bind([](const std::string& file) { OnLoadData(file); }));
}

void BadWordChecker::OnLoadData(std::string_view file)
{
    if (*filter)
        return;
    try {
        filter = std::make_shared<const BadWordFilter>(ReadFile(file));
    } catch (const std::exception&) {
        Log::Exception("The list of bad words");
        // Empty, but not null, so the check at the top turns away later files after a failure too.
        filter = std::make_shared<const BadWordFilter>();
    }
}

bool BadWordChecker::Contains(std::string_view text)
{
    return !Find(filter->get(), text).empty();
}

std::string BadWordChecker::Replace(std::string_view text)
{
    return Rewrite(text, Find(filter->get(), text), [](std::string& result, std::string_view found, bool isDomain) {
        const std::u32string& characters = isDomain ? *domainCharacters : *badWordCharacters;
        // Counted in code points, not bytes, so a letter of several bytes gets one character. With
        // "#$", five letters become "#$#$#". Without any characters the length is 0, and what was
        // found is simply removed.
        const std::size_t length = characters.empty() ? 0 : StringHelper::ConvertToUtf32(found).size();
        for (std::size_t i = 0; i < length; ++i)
            AppendCodePoint(result, characters[i % characters.size()]);
    });
}

std::string BadWordChecker::Mark(std::string_view text, std::string_view prefix, std::string_view postfix)
{
    return Rewrite(text, Find(filter->get(), text), [&](std::string& result, std::string_view found, bool /*isDomain*/) {
        result.append(prefix).append(found).append(postfix);
    });
}

void BadWordChecker::SetReplaceCharacters(std::string_view badword, std::string_view domain)
{
    badWordCharacters = StringHelper::ConvertToUtf32(badword);
    domainCharacters = StringHelper::ConvertToUtf32(domain);
}

std::vector<std::string> BadWordChecker::SourceNames()
{
    std::vector<std::string> names = {"english", "_global", "_names", "_emoji", std::string(domainList)};
    const LanguageManager* manager = LanguageManager::Instance();
    const std::string code = manager->GetLanguageCode(manager->GameLanguage());
    // English is already among the names above, and a language without a list of its own adds
    // nothing.
    if (code != "en" && *filter && (*filter)->HasList(code))
        names.push_back(code);
    return names;
}
