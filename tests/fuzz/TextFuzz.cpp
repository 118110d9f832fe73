/*
 * Runs text through fallback fonts, shaping, drawing and direction, and at last through a whole
 * text block. Each stage has its own check: indices must lie within the text or the table, and the
 * levels must be as many as the letters. The targets that need a fresh world reset it at their
 * start.
 */
#include "engine/Utf8.h"
#include "engine/World.h"
#include "engine/text/Bidi.h"
#include "engine/text/FontFile.h"
#include "engine/text/GlyphPicture.h"
#include "engine/text/Shaping.h"
#include "tests/fuzz/Fuzz.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/text/FontFallbacks.h"
#include "ui/render/text/UITextBlock.h"

/// The server sends such texts.
FUZZ(FontFallbacks)
{
    World::Reset();
    FontFallbacks::Register(input);
    // A script without a fallback passes, but one that is found must have an index from 1 to 63.
    for (const ScriptTag script : {MakeScript("Arab"), MakeScript("Beng"), MakeScript("Latn"), MakeScript("Zyyy")})
        if (const auto found = FontFallbacks::Get(script); found && (found->index < 1 || found->index > 63))
            std::abort();
}

/// Players write anything.
FUZZ(Letters)
{
    std::u32string text;
    // NextCodePoint moves i forward, so the loop has no step of its own.
    for (std::size_t i = 0; i < input.size();)
        text += NextCodePoint(input, i);
    const auto font = FontFile::FindInSystem("DejaVuSans.ttf");
    const auto scripts = Shaping::GetScripts(text, true);
    // The parity of the input's length sets a flag, and empty text has no script to take.
    for (const ShapedGlyph& each : Shaping::Shape(text, *font, 16, input.size() % 2 != 0, scripts.empty() ? 0 : scripts[0]))
        if (each.cluster >= text.size())
            std::abort();
    for (const bool isEmoji : {false, true})
        DrawGlyph(font.get(), {.codePoint = ' ', .cluster = input, .isEmoji = isEmoji}, {.size = 16, .outline = 1, .shadow = 1});
    if (Bidi::Resolve(text, ParagraphDirection::Neutral, true).levels.size() != text.size())
        std::abort();
    Bidi::ShapeArabic(text, ParagraphDirection::Neutral, true);
}

/// And it is shown: in a narrow space, by an element that is set up in one of several ways.
FUZZ(TextBlock)
{
    World::Reset();
    UIManager::Create();
    auto& block = UIElement::Create<UITextBlock>(&UIElement::Create<UIRoot>());
    auto& style = World::CreateAsset<UIFontStyle>();
    style.font.name = "DejaVuSans";
    style.font.boldStyle = &style;
    block.SetFontStyle(&style);
    block.SetFontStyles({nullptr, &style});
    // A hash chooses the set-up, so that no byte of the text is spent on it.
    const std::size_t kind = std::hash<std::string_view>()(input);
    // Each divisor is the product of the counts before it, which makes the choices independent: 3,
    // then 3 * 5 = 15, then 15 * 7 = 105. A kind of 100 gives 1 here, then 33 % 5 = 3, then 6 % 7
    // = 6, and 0 for the rest.
    block.SetWrappingMode(UITextBlock::WrappingModeType(kind % 3));
    block.SetScaleToFit(UITextBlock::ScaleToFitType(kind / 3 % 5));
    block.SetTextHorizontalAlignment(UITextBlock::TextHorizontalAlignmentType(kind / 15 % 7));
    block.SetTextDirection(UITextBlock::TextDirectionType(kind / 105 % 4));
    block.SetVerticalPack(UITextBlock::PackingModeType(kind / 420 % 4));
    block.SetMaterialOutline(kind / 1680 % 2 == 0);
    block.SetTextOrientation(UITextBlock::TextOrientationType(kind / 3360 % 4));
    if (kind / 13440 % 2 == 0)
        block.SetTextWithCaretCursor("", 2, 8, Color::white);
    block.SetWidth(100);
    block.SetHeight(100);
    block.SetText(std::string(input));
    World::Frame(0);
    const auto letterCount = std::int32_t(block.GetTextCodepointsDisplay().size());
    // The end is inclusive, so an empty line that starts at 5 ends at 4.
    for (const TextLineInfo& line : block.GetLineInfoDisplay())
        if (line.startIndex < 0 || line.endIndex < line.startIndex - 1 || line.endIndex >= letterCount)
            std::abort();
    // With its tags escaped the input is plain letters, so the last one must carry no change of
    // format.
    block.SetText(UITextBlock::EscapeTags(input, true));
    World::Frame(0);
    if (!input.empty() && block.GetFormat(block.GetTextCodepointsDisplay().back()).changeFlags != 0)
        std::abort();
}
