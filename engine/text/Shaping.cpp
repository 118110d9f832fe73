/*
 * Turns code points into placed glyphs with HarfBuzz, and tells their scripts so that a caller can
 * cut a text into runs of one script. Both functions hand out views of static vectors that they
 * fill anew, so only one thread may use them. The language stays set between calls, and each Shape
 * reads it.
 */
#include "engine/text/Shaping.h"

#include <hb.h>

#include "engine/GlobalState.h"
#include "engine/text/FontFile.h"

namespace
{

Global<std::string> language(std::string("en"));

/// Positions come in these parts of a pixel.
constexpr int partsOfPixel = 1024;

// Unassigned code points are unknown, so they too take the script of their neighbours.
bool HasScript(ScriptTag script)
{
    return script != HB_SCRIPT_COMMON && script != HB_SCRIPT_INHERITED && script != HB_SCRIPT_UNKNOWN;
}

} // namespace

std::span<const ShapedGlyph> Shaping::Shape(std::span<const char32_t> codePoints, const FontFile& font, int size, bool rightToLeft,
                                            ScriptTag script)
{
    static hb_buffer_t* const buffer = hb_buffer_create();
    static std::vector<ShapedGlyph> glyphs;

    // This also drops direction, script and language, so all three are set again below.
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_utf32(buffer, reinterpret_cast<const std::uint32_t*>(codePoints.data()), int(codePoints.size()), 0, -1);
    hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, hb_script_t(script));
    hb_buffer_set_language(buffer, hb_language_from_string(language->data(), int(language->size())));
    // HarfBuzz answers in whole numbers, hence the scale: at size 16 an em is 16384 units, and an
    // advance of 8192 becomes 8 pixels. The font keeps its scale, so each call sets its own.
    hb_font_set_scale(font.GetShaper(), size * partsOfPixel, size * partsOfPixel);
    hb_shape(font.GetShaper(), buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    constexpr float pixel = 1.f / partsOfPixel;
    glyphs.resize(count);
    for (unsigned i = 0; i < count; ++i)
        glyphs[i] = {infos[i].codepoint, infos[i].cluster, positions[i].x_advance * pixel, positions[i].x_offset * pixel,
                     positions[i].y_offset * pixel};
    return glyphs;
}

std::span<const ScriptTag> Shaping::GetScripts(std::span<const char32_t> codePoints, bool resolve)
{
    static std::vector<ScriptTag> scripts;
    scripts.resize(codePoints.size());
    hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
    std::ranges::transform(codePoints, scripts.begin(), [&](char32_t each) { return ScriptTag(hb_unicode_script(unicode, each)); });
    const auto first = std::ranges::find_if(scripts, HasScript);
    if (!resolve || first == scripts.end())
        return scripts;
    // Beginning with the first real script gives it to the signs before it: "(a, б" becomes four
    // times 'Latn', then 'Cyrl'.
    ScriptTag last = *first;
    for (ScriptTag& script : scripts)
        last = script = HasScript(script) ? script : last;
    return scripts;
}

void Shaping::SetLanguage(std::string_view isoName)
{
    language = std::string(isoName);
}
