/*
 * Turns a text with markup into a stream of characters, while formats and images are appended to
 * the target's lists. GetCharacter passes over tags until one stands for a character or plain text
 * follows. ReadTag recognizes a tag and ReadParameter carries it out, mostly by pushing a format.
 * The stack holds indices into the formats, so GetFormat is to be asked after each GetCharacter,
 * for the character just returned.
 */
#include "ui/render/text/TextMarkup.h"

#include "core/TextClusters.h"
#include "engine/NumberText.h"
#include "engine/Utf8.h"

namespace
{

constexpr std::int32_t popDirectionalIsolate = 0x2069;
constexpr std::string_view zeroWidthSpace = "\u200B";
constexpr std::string_view fullWidthNumberSign = "\uFF03";
/// Where the widest part without line breaks isn't said.
constexpr int anyWidth = 10000;

/// What begins a tag with a parameter, and how many UTF-16 units that may have.
struct TagKind {
    std::string_view begin;
    char letter;
    // With four units "<s1.25>" is a tag, but "<s1.255>" is shown as text. "</b>" is text, too, as
    // "/" allows no parameter.
    std::size_t longest;
};
constexpr TagKind kinds[] = {{"#", '#', 8}, {fullWidthNumberSign, '#', 8}, {"s", 's', 4}, {"f", 'f', 2}, {"!", '!', 4}, {"/", '/', 0},
                             {"?", '?', 99}};

/// What isn't a number, or not a finite one, is none.
std::optional<float> ReadNumber(std::string_view text)
{
    const auto number = FromText<float>(text);
    return number && std::isfinite(*number) ? number : std::nullopt;
}

/// Where the tag ends that begins the text; npos if nothing closes it.
std::size_t FindTagClosingIndex(std::string_view text)
{
    // The search skips the tag's own "<". Another "<" before the ">" leaves the tag unclosed, and
    // so does a space without width inside it.
    const std::size_t end = text.find_first_of("<>", 1);
    const bool isClosed = end != text.npos && text[end] == '>' && text.substr(0, end).find(zeroWidthSpace) == text.npos;
    return isClosed ? end : text.npos;
}

std::optional<Color> ReadColor(std::string_view text)
{
    const auto digits = FromHexText(text);
    if (!digits)
        return std::nullopt;
    const auto part = [&](int shift) { return float(*digits >> shift & 0xFF) / 255; };
    // Only eight digits carry alpha, in the highest byte: 80FF8000 gives alpha 128/255, red 1,
    // green 128/255 and blue 0.
    return Color{part(16), part(8), part(0), text.size() == 8 ? part(24) : 1};
}

} // namespace

bool TextMarkup::BeginsTag(std::string_view text)
{
    return text.starts_with('b') || text.starts_with('i') ||
           std::ranges::any_of(kinds, [=](const TagKind& each) { return text.starts_with(each.begin); });
}

TextMarkup::TextMarkup(std::string_view text, bool readsTags, const Target& target) : text(text), readsTags(readsTags), target(target)
{
    // Top() reads this entry, so the target must already hold the format of the whole text.
    formatStack.push_back(0);
}

TextMarkup::Character TextMarkup::GetCharacter()
{
    for (;;) {
        Character character{.start = index};
        const bool mayBeTag = readsTags && index + 1 < text.size() && text[index] == '<';
        const Tag tag = mayBeTag ? ReadTag(character.codePoint) : Tag::None;
        if (tag == Tag::Read) {
            // A text that ends with a tag such as "</>" gives a last character with code point 0,
            // which the caller must take as none.
            if (character.codePoint != 0 || IsAtEnd())
                return character;
            continue;
        }
        // In "<<b>" the first "<" begins no tag and is returned as a letter. The second is found
        // escaped and skipped here, so "<b>" is shown.
        if (tag == Tag::Escaped)
            character.start = ++index;
        const StringHelper::TextCluster cluster = StringHelper::SplitMultiCodePointString(text, index);
        character.codePoint = cluster.charCP != specialImageChar ? cluster.charCP : 0; // No image made it.
        character.cluster = cluster.text;
        return character;
    }
}

TextMarkup::Tag TextMarkup::ReadTag(std::int32_t& codePoint)
{
    const std::string_view rest = text.substr(index);
    const bool isEscaped = index > 0 && text[index - 1] == '<';
    for (const std::string_view simple : {"<b>", "<i>", "<br>"}) {
        if (!rest.starts_with(simple))
            continue;
        if (isEscaped)
            return Tag::Escaped;
        index += simple.size();
        // Bold sets the Font flag as well, because PushFormat takes over a font style only with
        // it.
        if (simple == "<br>")
            codePoint = '\n';
        else if (simple == "<i>")
            PushFormat(FormatFlags::Italic, {});
        else
            PushFormat(FormatFlags::Bold | FormatFlags::Font, {.fontStyle = ChooseBold(Top().fontStyle)});
        return Tag::Read;
    }

    const auto kind = std::ranges::find_if(kinds, [&](const TagKind& each) { return rest.substr(1).starts_with(each.begin); });
    if (kind == std::end(kinds))
        return Tag::None;
    // Counted in bytes: the full-width sign has three in UTF-8, so its parameter begins at 4.
    const std::size_t begin = 1 + kind->begin.size();
    const std::size_t end = FindTagClosingIndex(rest);
    if (end != rest.npos && isEscaped)
        return Tag::Escaped;
    const std::string_view parameter = end != rest.npos ? rest.substr(begin, end - begin) : std::string_view{};
    // The length is checked before ReadParameter, which already pushes formats. If either fails,
    // the index hasn't moved and the tag can still be shown as text.
    if (end != rest.npos && Utf16Length(parameter) <= kind->longest && ReadParameter(kind->letter, parameter, codePoint)) {
        index += end + 1;
        return Tag::Read;
    }
    if (kind->letter != '!')
        return Tag::None;
    // It has no effect, and neither has what stands before the next end of a tag.
    const std::size_t nextEnd = rest.find('>');
    // Only the "<" is dropped then: "<!ab" is shown as "!ab".
    if (nextEnd == rest.npos) {
        readsTags = false; // There are no more of them.
        return Tag::Escaped;
    }
    index += nextEnd + 1;
    return Tag::Read;
}

bool TextMarkup::ReadParameter(char letter, std::string_view parameter, std::int32_t& codePoint)
{
    switch (letter) {
    case '#':
        if (const auto color = ReadColor(parameter))
            return PushFormat(FormatFlags::Color, {.color = *color}), true;
        return false;
    case 's':
        if (const auto scale = ReadNumber(parameter))
            return PushFormat(FormatFlags::Size, {.scale = *scale}), true;
        return false;
    case 'f': {
        const auto number = FromText<std::uint32_t>(parameter);
        if (!number)
            return false;
        // Fonts count from 1, so "<f2>" takes fontStyles[1]. For 0, a number beyond the list or an
        // empty entry the style of the whole text is used, and a format is still pushed for the
        // "</>" to close.
        UIFontStyle* style = *number > 0 && *number <= target.fontStyles.size() ? target.fontStyles[*number - 1].Get() : nullptr;
        if (!style)
            style = target.formats.front().fontStyle;
        const bool isBold = Top().formatFlags & FormatFlags::Bold;
        PushFormat(FormatFlags::Font, {.fontStyle = isBold ? ChooseBold(style) : style});
        return true;
    }
    case '!':
        // This tag can't fail here: without a readable number it gets the widest width.
        PushFormat(FormatFlags::NoBreak, {.maxNoBr = FromText<int>(parameter).value_or(anyWidth) * UIManager::GetDefinitionScalar()});
        return true;
    case '/':
        // The end of an encapsulated part is returned as a character of its own. The format is
        // closed by then, so that character already has the outer one.
        if (PopFormat() & FormatFlags::Encapsulates)
            codePoint = popDirectionalIsolate;
        return true;
    default:
        ReadImage(parameter);
        codePoint = specialImageChar;
        return true;
    }
}

void TextMarkup::ReadImage(std::string_view parameter)
{
    const std::size_t nameEnd = std::min(parameter.find(':'), parameter.size());
    TextTokenInfo image{.token = std::string(parameter.substr(0, nameEnd))};
    const float unit = UIManager::GetDefinitionScalar();
    // "Star:s1.5:x-2:cn" gives the sprite Star at scale 1.5, two units to the left, coloured and
    // as nine slices. Parts are applied in order, so an x behind an e replaces its offset.
    for (std::size_t begin = nameEnd + 1, end; begin < parameter.size(); begin = end + 1) {
        end = std::min(parameter.find(':', begin), parameter.size());
        const std::string_view part = parameter.substr(begin, end - begin);
        if (part.empty())
            continue;
        // An unreadable number counts as 0, for the scale as well.
        const float number = ReadNumber(part.substr(1)).value_or(0);
        switch (part[0]) {
        case 'e':
            image.offset.x = -number * unit;
            // This format stays open behind the image until its "</>". The width is handed on
            // because the NoBreak flag makes PushFormat take it from the change, where it would
            // otherwise be the default.
            PushFormat(FormatFlags::NoBreak | FormatFlags::Encapsulates, {.maxNoBr = Top().maxNoBr});
            break;
        case 's':
            image.scale = number;
            break;
        case 'x':
            image.offset.x = number * unit;
            break;
        case 'y':
            image.offset.y = number * unit;
            break;
        default:
            // These letters count anywhere in the part, but a part that begins with e, s, x or y
            // never gets here.
            image.isColourised = image.isColourised || part.find('c') != part.npos;
            image.isNineSlice = image.isNineSlice || part.find('n') != part.npos;
        }
    }
    // One entry for each image character, in the same order.
    target.tokens.push_back(std::move(image));
}

// ---- Formats

UIFontStyle* TextMarkup::ChooseBold(UIFontStyle* style)
{
    return style && style->font.boldStyle ? style->font.boldStyle.Get() : style;
}

void TextMarkup::PushFormat(std::uint8_t changeFlags, const TextFormat& change)
{
    constexpr std::size_t mostFormats = std::numeric_limits<std::uint16_t>::max();
    if (target.formats.size() < mostFormats) { // Letters can't tell more of them apart.
        // A copy, so that it inherits all that isn't changed, and because push_back may move the
        // formats to which Top() refers.
        TextFormat format = Top();
        format.changeFlags = changeFlags;
        format.formatFlags |= changeFlags & FormatFlags::Inherited;
        if (changeFlags & FormatFlags::Size)
            format.scale = change.scale;
        if (changeFlags & FormatFlags::NoBreak)
            format.maxNoBr = change.maxNoBr;
        if (changeFlags & FormatFlags::Color)
            format.color = change.color;
        if (changeFlags & FormatFlags::Font)
            format.fontStyle = change.fontStyle;
        target.formats.push_back(format);
    }
    // Also pushed when the list is full, with the last format's index, so that each "</>" still
    // closes its own tag.
    formatStack.push_back(std::uint16_t(target.formats.size() - 1));
}

std::uint8_t TextMarkup::PopFormat()
{
    // Read before the pop, after which Top() is the outer format.
    const std::uint8_t changeFlags = Top().changeFlags;
    if (formatStack.size() > 1)
        formatStack.pop_back();
    return changeFlags;
}
