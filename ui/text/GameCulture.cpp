/*
 * Upper-cases and compares texts and makes their sort keys by ICU's rules for the locale that
 * gameCulture names. The comparison and the sort keys share one collator and both skip leading
 * white space, so the two ways of sorting agree. The collator and the store of keys each remember
 * the culture they belong to and are renewed at the first call after it has changed, so a change
 * needs no announcement.
 */
#include "ui/text/GameCulture.h"

#include <unordered_map>

#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <unicode/unistr.h>

#include "engine/Utf8.h"

namespace
{

icu::Locale GetLocale()
{
    UErrorCode error = U_ZERO_ERROR;
    icu::Locale locale = icu::Locale::forLanguageTag(*gameCulture, error);
    return U_SUCCESS(error) ? locale : icu::Locale::getUS();
}

/// That of the current culture, which is made when it changes.
const icu::Collator& GetCollator()
{
    static std::string culture;
    static std::unique_ptr<icu::Collator> collator;
    if (!collator || culture != *gameCulture) {
        UErrorCode error = U_ZERO_ERROR;
        collator.reset(icu::Collator::createInstance(GetLocale(), error));
        if (U_FAILURE(error))
            throw std::runtime_error(fmt::format("There are no rules to compare texts: {}", u_errorName(error)));
        // Noted only once the collator exists, so that after a throw the next call tries again.
        culture = *gameCulture;
    }
    return *collator;
}

std::string_view SkipSpace(std::string_view text)
{
    // NextCodePoint moves next behind one character; the loop's step then cuts those bytes off and
    // sets next back to 0, as the view now begins there. The break leaves out that step, so the
    // first visible character stays.
    for (std::size_t next = 0; next < text.size(); text.remove_prefix(std::exchange(next, 0)))
        if (!u_isUWhiteSpace(static_cast<UChar32>(NextCodePoint(text, next))))
            break;
    return text;
}

icu::StringPiece ToPiece(std::string_view text)
{
    return {text.data(), static_cast<std::int32_t>(text.size())};
}

} // namespace

std::string ToUpperForGameCulture(std::string_view text)
{
    std::string upper;
    icu::UnicodeString::fromUTF8(ToPiece(text)).toUpper(GetLocale()).toUTF8String(upper);
    return upper;
}

int CompareStringsForGameCulture(std::string_view first, std::string_view second)
{
    UErrorCode error = U_ZERO_ERROR;
    return GetCollator().compareUTF8(ToPiece(SkipSpace(first)), ToPiece(SkipSpace(second)), error);
}

const std::string& GetSortKeyForGameCulture(const std::string& text)
{
    static std::string culture;
    static std::unordered_map<std::string, std::string> keys;
    if (culture != *gameCulture) {
        keys.clear();
        culture = *gameCulture;
    }
    const auto [found, isNew] = keys.try_emplace(text);
    std::string& key = found->second;
    if (isNew) {
        const icu::UnicodeString wide = icu::UnicodeString::fromUTF8(ToPiece(SkipSpace(text)));
        const icu::Collator& collator = GetCollator();
        // The call without a buffer only tells the length; the second one writes the bytes.
        key.resize(std::size_t(collator.getSortKey(wide, nullptr, 0))); // With a zero at the end.
        collator.getSortKey(wide, reinterpret_cast<std::uint8_t*>(key.data()), std::int32_t(key.size()));
    }
    // The reference outlasts later insertions, since unordered_map doesn't move its elements, but
    // not the clear() after a change of culture.
    return key;
}
