// TextCodepoint.h: the letters and lines of a text while it is laid out. They stand in arrays: no letter takes memory of its own.
#pragma once

#include "engine/text/Shaping.h"
#include "ui/render/text/CharInformation.h"

/// A letter, an emoji, an inline image, or a glyph that shaping has made of some letters.
struct TextCodepoint {
    std::int32_t character = 0; ///< a code point, or the key of a cluster: see StringHelper::TextCluster
    std::uint16_t charType = 0; ///< bits of CharType
    std::uint16_t format = 0;   ///< its index among the formats of the text
    ScriptTag script = 0;
    /// Where it stands in the text that was read, in bytes. The glyph of a cluster is made from there.
    std::uint32_t textStart = 0;
    std::uint16_t textLength = 0;
    std::uint8_t embeddingLevel = 0; ///< odd if it runs from right to left
    CharInformation characterInfo = {};

    bool Has(std::uint16_t charTypes) const { return (charType & charTypes) != 0; }
    /// Whether it takes four vertices in the mesh of its text, one letter after the other. What changes finished meshes counts on that.
    bool IsDrawn() const { return characterInfo.HasGlyph() && characterInfo.uvW != 0 && !Has(CharType::WhiteSpace); }
    std::string_view GetCluster(std::string_view text) const
    {
        return Has(CharType::Cluster) ? text.substr(textStart, textLength) : std::string_view{};
    }
};

/// Sizes are in layout units.
struct TextLineInfo {
    std::int32_t startIndex = 0;
    std::int32_t endIndex = -1; ///< of the last letter; startIndex - 1 if the line is empty
    std::int16_t words = 0;
    bool lineBreak = false; ///< it ended because it was full; only such lines are justified
    float width = 0;
    float height = 0;    ///< to the next line
    float yAdjust = 0;   ///< from the top of the line to its base line, before the text's scale
    float lineScale = 0; ///< the largest scale among its letters
};
