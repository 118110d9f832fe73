// TextClusters.h: which code points of a text are drawn together as one glyph, and which are emoji.
#pragma once

#include <cstdint>
#include <string_view>

namespace StringHelper
{

struct TextCluster {
    /// The key of the glyph: a code point, or a number from 0x40000000 up that stands for several. 0 at the end of the text.
    std::int32_t charCP = 0;
    std::string_view text; ///< empty for a single code point
    int cpCount = 1;       ///< one more for each emoji that a joiner adds
};

/// Reads the cluster at the index, a position in bytes, and moves the index behind it.
TextCluster SplitMultiCodePointString(std::string_view text, std::size_t& index);

/// The characters from # to 9 are emoji only if the cluster makes them keycaps.
bool IsEmojiCodepoint(std::int32_t codePoint, std::string_view cluster = {});
/// Whether the key of a glyph is that of an emoji.
bool IsEmojiCharCP(std::int32_t charCP, std::string_view cluster);
/// Boxes, arrows and other shapes that must keep their proportions.
bool IsAspectCorrectCodepoint(std::int32_t codePoint);

/// The bytes that a letter at the index takes together with the marks that follow it.
std::size_t GetNextTextElementLength(std::string_view text, std::size_t index);

} // namespace StringHelper
