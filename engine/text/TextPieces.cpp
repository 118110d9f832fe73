/*
 * Cuts UTF-8 text into pieces with ICU. The pieces are views into the caller's text, in its order
 * and without gaps, so that text must outlive them; an empty text has none.
 */
#include "engine/text/TextPieces.h"

#include <memory>
#include <stdexcept>

#define U_SHOW_CPLUSPLUS_API 0 // It takes long to compile.
#include <unicode/ubrk.h>

namespace
{

std::vector<std::string_view> Cut(std::string_view text, UBreakIteratorType where)
{
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UText, decltype(&utext_close)> letters(
        utext_openUTF8(nullptr, text.data(), static_cast<std::int64_t>(text.size()), &error), utext_close);
    const std::unique_ptr<UBreakIterator, decltype(&ubrk_close)> cuts(ubrk_open(where, "en", nullptr, 0, &error), ubrk_close);
    ubrk_setUText(cuts.get(), letters.get(), &error);
    // ICU functions do nothing once the error holds a failure, so one check covers the three calls
    // above.
    if (U_FAILURE(error))
        throw std::runtime_error(u_errorName(error));
    std::vector<std::string_view> pieces;
    std::int32_t begin = 0;
    for (std::int32_t end = ubrk_next(cuts.get()); end != UBRK_DONE; end = ubrk_next(cuts.get())) {
        // Over UTF-8, ICU counts in bytes: for "e" with a combining accent and then "a" the ends
        // are 3 and 4, which gives pieces of 3 and 1 bytes.
        pieces.push_back(text.substr(begin, end - begin));
        begin = end;
    }
    return pieces;
}

} // namespace

std::vector<std::string_view> TextPieces::Signs(std::string_view text)
{
    return Cut(text, UBRK_CHARACTER);
}

std::vector<std::string_view> TextPieces::Lines(std::string_view text)
{
    return Cut(text, UBRK_LINE);
}
