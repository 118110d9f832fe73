// TextMarkup.h: reads the characters of a text and its markup.
//
// <b> bold   <i> italic   <#FF8000> or <#80FF8000> (with alpha) colour   <s1.5> size   <f1> font   <!200> no line breaks
// </> ends the last of these   <br> a new line   <?Star> the sprite of that name   << before a tag shows it as it stands
#pragma once

#include "core/ScratchList.h"
#include "ui/render/UIAtlas.h"
#include "ui/render/text/TextFormat.h"

/// An image within a text. Offsets are in scaled units.
struct TextTokenInfo {
    std::string token; ///< the name of the sprite
    float scale = 1;
    bool isColourised = false; ///< it has the colour of the text around it
    bool isNineSlice = false;  ///< it keeps the size of its borders
    Vector2 offset;            ///< to the right and downwards
    std::int32_t letter = -1;  ///< the textStart of the one that stands for it; -1 if no atlas has the sprite
    Ref<UIAtlas> atlas;
    Rect rect; ///< where it was drawn last, from the element's pivot, y downwards
};

class TextMarkup
{
public:
    /// Characters with a meaning of their own.
    static constexpr std::int32_t specialImageChar = 0x11;   ///< stands for an image
    static constexpr std::int32_t richTextMarkerChar = 0x12; ///< from here on the element reads markup
    static constexpr std::int32_t unitSeparatorChar = 0x1F;  ///< what stands before it says how the text runs

    /// Where it finds and leaves what belongs to the text. The first format is that of the whole text.
    struct Target {
        std::span<const Ref<UIFontStyle>> fontStyles; ///< those of <f1>, <f2> ...
        std::vector<TextFormat>& formats;
        std::vector<TextTokenInfo>& tokens;
    };

    struct Character {
        std::int32_t codePoint = 0; ///< or the key of a cluster; 0 for none
        std::string_view cluster;   ///< the text of several code points that are one letter
        std::size_t start = 0;      ///< in the text
    };

    /// Whether a text behind a "<" would make it a tag, with the right end.
    static bool BeginsTag(std::string_view text);

    /// All must stay while it reads.
    TextMarkup(std::string_view text, bool readsTags, const Target& target);

    bool IsAtEnd() const { return index >= text.size(); }
    /// The next character that is no markup.
    Character GetCharacter();
    /// The format that is open now, by its index.
    std::uint16_t GetFormat() const { return formatStack.back(); }
    void SetReadsTags(bool reads) { readsTags = reads; }

private:
    enum class Tag { None, Escaped, Read };

    /// Reads the tag at the index, and moves the index behind it. Some tags stand for a character.
    Tag ReadTag(std::int32_t& codePoint);
    /// False if the parameter has no meaning.
    bool ReadParameter(char letter, std::string_view parameter, std::int32_t& codePoint);
    void ReadImage(std::string_view parameter);

    static UIFontStyle* ChooseBold(UIFontStyle* style);
    const TextFormat& Top() const { return target.formats[formatStack.back()]; }
    void PushFormat(std::uint8_t changeFlags, const TextFormat& change);
    /// Returns what the format had changed. The first one stays.
    std::uint8_t PopFormat();

    std::string_view text;
    bool readsTags;
    Target target;
    std::size_t index = 0;
    ScratchList<std::uint16_t> formatStack;
};
