/*
 * Cleans typed text under options that the input chooses, and reads the texts of a consent popup.
 * The cleaned text must be sound UTF-8 and keep to the limits that were set, or the target aborts.
 */
#include "engine/Utf8.h"
#include "tests/fuzz/Fuzz.h"
#include "ui/framework/input/OSKHelper.h"
#include "ui/shell/AdConsentPopup.h"

/// Players paste anything. The first byte chooses the options.
FUZZ(TypedText)
{
    if (input.empty())
        return;
    const auto choice = static_cast<unsigned char>(input[0]);
    // Each bit sets one option: 33 is 1 + 32, which means upper case and a limit of 12.
    OSKHelper::EditOptions options{.forceUpperCase = (choice & 1) != 0,
                                   .digitsOnly = (choice & 2) != 0,
                                   .richText = (choice & 4) != 0,
                                   .allowNewlines = (choice & 8) != 0,
                                   .excludeEmojis = (choice & 16) != 0,
                                   .maxLength = choice & 32 ? 12 : 144,
                                   .countType =
                                       choice & 64 ? OSKHelper::OSKCountType::GraphemeCluster : OSKHelper::OSKCountType::Codepoint};
    options.blackList.AddRange(0x4E00, 0x9FFF);
    const std::string text = OSKHelper::ProcessText(input.substr(1), options, true);
    // Broken UTF-8 would not survive the way to UTF-16 and back unchanged.
    if (ToUtf8(ToUtf16(text)) != text)
        std::abort();
    // A counted cluster may have several UTF-16 units, so the bound is loose: a limit of 12 allows
    // 384.
    if (!options.richText && Utf16Length(text) > std::size_t(options.maxLength) * 32)
        std::abort();
    if (!options.richText && !options.allowNewlines && text.find_first_of("\r\n") != std::string::npos)
        std::abort();
}

/// A service sends them.
FUZZ(ConsentTexts)
{
    try {
        const auto texts = AdConsentPopup::ConsentText::Read(input);
        texts.Choose("GERMAN");
    } catch (const std::runtime_error&) {
    }
}
