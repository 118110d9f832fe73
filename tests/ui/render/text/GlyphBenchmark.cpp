// What 200 new letters with an outline take: at most 1.3 times as long as what FreeType does for them.
#include <benchmark/benchmark.h>

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/World.h"
#include "engine/text/FontFile.h"
#include "ui/render/text/UIFont.h"
#include "ui/render/text/UIFontManager.h"

namespace
{

// With 200 letters the range goes from 913 to 1112, or 0x391 to 0x458.
constexpr int firstLetter = 0x391; // Greek and Cyrillic.
constexpr int letterCount = 200;
constexpr int size = 32;
constexpr float outline = 2;

// The base time: loads each letter, strokes its outer border and renders both the plain and the
// outlined form.
void NewGlyphsByFreeType(benchmark::State& state)
{
    const auto font = FontFile::FindInSystem("DejaVuSans.ttf");
    const FT_Face face = font->GetFace();
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(FontFile::GetLibrary(), &stroker);
    // FreeType counts in 64ths of a pixel here, so an outline of 2 is passed as 128.
    FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Set_Pixel_Sizes(face, 0, size);
    for (auto _ : state) {
        for (int letter = firstLetter; letter < firstLetter + letterCount; ++letter) {
            FT_Load_Char(face, letter, FT_LOAD_NO_HINTING);
            FT_Glyph plain = nullptr, outlined = nullptr;
            FT_Get_Glyph(face->glyph, &plain);
            outlined = plain;
            // Starts from the plain glyph, but does not destroy it: outlined now points to a new
            // glyph and plain stays valid for its own bitmap.
            FT_Glyph_StrokeBorder(&outlined, stroker, false, false);
            // Here the source is destroyed and replaced by its bitmap, so one FT_Done_Glyph for
            // each pointer frees everything.
            FT_Glyph_To_Bitmap(&outlined, FT_RENDER_MODE_NORMAL, nullptr, true);
            FT_Glyph_To_Bitmap(&plain, FT_RENDER_MODE_NORMAL, nullptr, true);
            FT_Done_Glyph(outlined);
            FT_Done_Glyph(plain);
        }
    }
    FT_Stroker_Done(stroker);
}
BENCHMARK(NewGlyphsByFreeType)->Unit(benchmark::kMicrosecond);

void NewGlyphsInAtlas(benchmark::State& state)
{
    World::Reset();
    UIFont& font = World::CreateAsset<UIFontStyle>().font;
    font.name = "DejaVuSans";
    font.dynamicFontSizeSD = size;
    font.outlineSize = outline;
    // Comes after the size and the outline are set, so that the font starts with them.
    font.Init(UIDefinition::SD);
    for (auto _ : state) {
        for (int letter = firstLetter; letter < firstLetter + letterCount; ++letter)
            benchmark::DoNotOptimize(font.GetCharacterInformation(letter, {.character = letter}));
        // Each round needs letters that are new again. The atlas is reset and two frames run while
        // the clock stands still, so none of this counts.
        state.PauseTiming();
        UIFontManager::Instance()->ForceDelayedFontChange();
        UIFontManager::Instance()->ResetFontAtlasRefreshing();
        World::Frame(0.01f);
        World::Frame(0.01f);
        state.ResumeTiming();
    }
}
BENCHMARK(NewGlyphsInAtlas)->Unit(benchmark::kMicrosecond);

} // namespace
