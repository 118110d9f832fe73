#include "engine/Utf8.h"
#include "engine/World.h"
#include "engine/text/Bidi.h"
#include "engine/text/FontFile.h"
#include "engine/text/GlyphPicture.h"
#include "engine/text/Shaping.h"
#include "tests/fuzz/Fuzz.h"
#include "ui/render/text/FontFallbacks.h"

/// The server sends such texts.
FUZZ(FontFallbacks)
{
    World::Reset();
    FontFallbacks::Register(input);
    for (const ScriptTag script : {MakeScript("Arab"), MakeScript("Beng"), MakeScript("Latn"), MakeScript("Zyyy")})
        if (const auto found = FontFallbacks::Get(script); found && (found->index < 1 || found->index > 63))
            std::abort();
}

/// Players write anything.
FUZZ(Letters)
{
    std::u32string text;
    for (std::size_t i = 0; i < input.size();)
        text += NextCodePoint(input, i);
    const auto font = FontFile::FindInSystem("DejaVuSans.ttf");
    const auto scripts = Shaping::GetScripts(text, true);
    for (const ShapedGlyph& each : Shaping::Shape(text, *font, 16, input.size() % 2 != 0, scripts.empty() ? 0 : scripts[0]))
        if (each.cluster >= text.size())
            std::abort();
    for (const bool isEmoji : {false, true})
        DrawGlyph(font.get(), {.codePoint = ' ', .cluster = input, .isEmoji = isEmoji}, {.size = 16, .outline = 1, .shadow = 1});
    if (Bidi::Resolve(text, ParagraphDirection::Neutral, true).levels.size() != text.size())
        std::abort();
    Bidi::ShapeArabic(text, ParagraphDirection::Neutral, true);
}
