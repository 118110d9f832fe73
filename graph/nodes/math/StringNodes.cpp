// Nodes that search, cut and join texts. Positions and lengths count UTF-16 units.
#define U_SHOW_CPLUSPLUS_API 0 // It takes long to compile.
#include <unicode/usearch.h>

#include "core/StringHelper.h"
#include "engine/Utf8.h"
#include "graph/runtime/Calculation.h"

namespace Zub
{

namespace
{

constexpr ConnectorText single[] = {{"INA", "String", "String"}};
constexpr ConnectorText dual[] = {{"INA", "String 1", "String"}, {"INB", "String 2", "String"}};
constexpr ConnectorText result[] = {{"R", "Result", "Result"}};

/// A graph that joins a text to itself again and again must not fill the memory.
constexpr std::size_t maximumLength = 1'000'000;
/// So many units are searched, at least, in the time in which a short calculation runs.
constexpr std::size_t unitsPerRun = 8;
/// The same for how often two units are compared in the worst case, which few searches come near.
constexpr std::size_t comparisonsPerRun = 256;

void SpendOnEachUnit(const std::string& text)
{
    detail::Effort::spent += static_cast<int>(text.size() / unitsPerRun);
}

std::u16string GetUnits(const std::string& text)
{
    SpendOnEachUnit(text);
    return ToUtf16(text);
}

void Append(std::u16string& units, std::u16string_view more)
{
    if (units.size() + more.size() > maximumLength)
        throw std::length_error("A graph has made a text too long.");
    units += more;
}

/// To be called before a search, which can't be stopped. In the worst case the whole part is compared at each place of the text.
void SpendOnSearch(std::u16string_view units, std::u16string_view part)
{
    const std::size_t places = units.size() - std::min(part.size(), units.size()) + 1;
    const std::size_t runs = places * part.size() / comparisonsPerRun;
    if (runs > detail::Effort::maximum)
        throw std::length_error("A graph searches too long a text for too long a part.");
    detail::Effort::spent += static_cast<int>(runs);
}

// ---- By the rules of the language, which is always English: "é" is found whether it is one character or two.

const UCollator* GetRules()
{
    static const UCollator* const rules = [] {
        UErrorCode error = U_ZERO_ERROR;
        return ucol_open("en_US", &error);
    }();
    return rules;
}

bool IsNothing(std::u16string_view units)
{
    return ucol_strcoll(GetRules(), units.data(), static_cast<std::int32_t>(units.size()), u"", 0) == UCOL_EQUAL;
}

struct Match {
    std::int32_t begin;
    bool isAtBeginning;
    bool isAtEnd;
};

/// The first or last place of the part, if there is one.
std::optional<Match> Search(const std::string& text, const std::string& part, decltype(usearch_first)& find)
{
    const std::u16string units = GetUnits(text);
    const std::u16string wanted = GetUnits(part);
    if (IsNothing(wanted))
        return Match{0, true, true};
    if (units.empty())
        return {};
    SpendOnSearch(units, wanted);
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UStringSearch, decltype(&usearch_close)> search(
        usearch_openFromCollator(wanted.data(), static_cast<std::int32_t>(wanted.size()), units.data(),
                                 static_cast<std::int32_t>(units.size()), GetRules(), nullptr, &error),
        usearch_close);
    const std::int32_t begin = find(search.get(), &error);
    if (U_FAILURE(error))
        throw std::runtime_error(u_errorName(error));
    if (begin == USEARCH_DONE)
        return {};
    const std::u16string_view all = units;
    return Match{begin, IsNothing(all.substr(0, begin)), IsNothing(all.substr(begin + usearch_getMatchedLength(search.get())))};
}

std::int32_t IndexOf(const std::string& text, const std::string& part)
{
    const auto match = Search(text, part, usearch_first);
    return match ? match->begin : -1;
}

bool StartsWith(const std::string& text, const std::string& part)
{
    const auto match = Search(text, part, usearch_first);
    return match && match->isAtBeginning;
}

bool EndsWith(const std::string& text, const std::string& part)
{
    const auto match = Search(text, part, usearch_last);
    return match && match->isAtEnd;
}

// ---- Unit by unit

std::string Join(const Text& a, const Text& b)
{
    std::u16string joined = GetUnits(a.value_or(""));
    Append(joined, GetUnits(b.value_or("")));
    return ToUtf8(joined);
}

bool Contains(const std::string& text, const std::string& part)
{
    const std::u16string units = GetUnits(text);
    const std::u16string wanted = GetUnits(part);
    SpendOnSearch(units, wanted);
    return units.find(wanted) != std::u16string::npos;
}

/// Calls visit(piece) for what stands between the places of the separator.
template<class Visit>
void ForEachPiece(std::u16string_view units, std::u16string_view separator, Visit visit)
{
    SpendOnSearch(units, separator);
    for (;;) {
        const std::size_t end = units.find(separator);
        visit(units.substr(0, end));
        if (end == std::u16string_view::npos)
            return;
        units.remove_prefix(end + separator.size());
    }
}

std::string Replace(const std::string& text, const std::string& part, const Text& with)
{
    if (part.empty())
        throw std::invalid_argument("Nothing can't be replaced.");
    const std::u16string replacement = GetUnits(with.value_or(""));
    std::u16string replaced;
    ForEachPiece(GetUnits(text), GetUnits(part), [&, isFirst = true](std::u16string_view piece) mutable {
        if (!std::exchange(isFirst, false))
            Append(replaced, replacement);
        Append(replaced, piece);
    });
    detail::Effort::spent += static_cast<int>(replaced.size() / unitsPerRun);
    return ToUtf8(replaced);
}

std::vector<std::string> Split(const std::string& text, const Text& separator)
{
    std::vector<std::string> pieces;
    if (!separator || separator->empty()) {
        if (!text.empty())
            pieces.push_back(text);
        return pieces;
    }
    ForEachPiece(GetUnits(text), GetUnits(*separator), [&](std::u16string_view piece) {
        if (!piece.empty())
            pieces.push_back(ToUtf8(piece));
    });
    return pieces;
}

std::string GetEnd(const std::string& text, std::int32_t from)
{
    return ToUtf8(GetUnits(text).substr(static_cast<std::size_t>(from))); // Throws for what lies outside.
}

std::string GetPart(const std::string& text, std::int32_t from, std::int32_t length)
{
    const std::u16string units = GetUnits(text);
    if (from < 0 || length < 0 || std::int64_t{from} + length > std::ssize(units))
        throw std::out_of_range("That part lies outside the text.");
    return ToUtf8(units.substr(from, length));
}

std::string ToLower(const std::string& text)
{
    SpendOnEachUnit(text);
    return StringHelper::ToLower(text);
}
std::string ToUpper(const std::string& text)
{
    SpendOnEachUnit(text);
    return StringHelper::ToUpper(text);
}

const NodeType nodes[] = {
    Calculation("GraphNodeStringquals", "String/Equals", AreEqual, dual, result),
    Calculation("GraphNodeStringConcat", "String/Concat", Join, dual, result),
    Calculation("GraphNodeStringIndexOf", "String/IndexOf", IndexOf, dual, result),
    Calculation("GraphNodeStringContains", "String/Contains", Contains, dual, result),
    Calculation("GraphNodeStringStartsWith", "String/Starts With", StartsWith, dual, result),
    Calculation("GraphNodeStringEndsWith", "String/Ends With", EndsWith, dual, result),
    Calculation("GraphNodeStringReplace", "String/Replace", Replace,
                {{"INA", "String", "String"}, {"INB", "Replace", "Replace"}, {"INC", "With", "With"}}, result),
    Calculation("GraphNodeStringSubStringX", "String/SubString(X)", GetEnd, {{"INA", "String", "String"}, {"INB", "From", "Index"}},
                result),
    Calculation("GraphNodeStringSubStringXY", "String/SubString(X, Y)", GetPart,
                {{"INA", "String", "String"}, {"INB", "From", "Index"}, {"INC", "Length", "Length"}}, result),
    Calculation("GraphNodeStringToLower", "String/To Lower", ToLower, single, result),
    Calculation("GraphNodeStringToUpper", "String/To Upper", ToUpper, single, result),
    Calculation("GraphNodeStringSplit", "String/Split", Split, {{"INA", "String", "String"}, {"INB", "SplitOn", "Split On"}}, result),
};

} // namespace

} // namespace Zub
