// Texts that are read, laid out and meshed, beside what HarfBuzz alone takes to shape them.
#include <hb.h>

#include "engine/text/FontFile.h"
#include "tests/engine/Allocations.h"
#include "tests/ui/framework/Interface.h"
#include "ui/framework/panels/UICanvas.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

using Texts = std::array<std::vector<std::string>, 2>;

/// Two sets of texts of the same length, so that each frame brings others.
Texts MakeTexts(std::size_t count, std::string_view first, std::string_view second)
{
    return {std::vector(count, std::string(first)), std::vector(count, std::string(second))};
}

/// 2,500 letters.
Texts MakeLatinChat()
{
    return MakeTexts(50, "Who wants to join our raid tonight? We need one...", "That was close! Three seconds later it was over.  ");
}
Texts MakeArabicChat()
{
    return MakeTexts(50, "من يريد أن ينضم إلى غارتنا الليلة؟ نحتاج واحدا آخر", "كان ذلك قريبا جدا! بعد ثلاث ثوان كان كل شيء انتهى.");
}
Texts MakeLabels()
{
    return MakeTexts(500, "Level 17", "12,480");
}

// The base time: shapes each text with HarfBuzz and does nothing with the result, neither layout
// nor mesh.
void Shape(benchmark::State& state, const Texts& texts, const char* fontName)
{
    const auto font = FontFile::FindInSystem(fontName);
    hb_font_set_scale(font->GetShaper(), 16 * 64, 16 * 64);
    // One buffer serves all texts, so its memory is not taken anew for each of them.
    hb_buffer_t* buffer = hb_buffer_create();
    int turn = 0;
    for (auto _ : state) {
        // Switches between the two sets, beginning with the second, just as Show does.
        turn = 1 - turn;
        for (const std::string& text : texts[turn]) {
            hb_buffer_clear_contents(buffer);
            hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, -1);
            // Clearing the buffer also drops its script, direction and language, so they are
            // guessed again for each text. Arabic gets its direction from right to left this way.
            hb_buffer_guess_segment_properties(buffer);
            hb_shape(font->GetShaper(), buffer, nullptr, 0);
        }
    }
    hb_buffer_destroy(buffer);
}

// Measures the whole way of a text through UITextBlock, from SetText to the end of a frame.
// Creating the style, the canvas and the blocks is left out of the time.
void Show(benchmark::State& state, const Texts& texts)
{
    const Interface ui;
    auto& style = World::CreateAsset<UIFontStyle>();
    style.font.name = "DejaVuSans";
    std::vector<UITextBlock*> blocks;
    auto& canvas = UIElement::Create<UICanvas>(ui.root);
    // One block for each text. Both sets must have the same number of texts, since the loop below
    // uses the block's index for either of them.
    for (std::size_t i = 0; i < texts[0].size(); ++i) {
        blocks.push_back(&UIElement::Create<UITextBlock>(&canvas));
        blocks.back()->SetFontStyle(&style);
        blocks.back()->SetWidth(200);
        blocks.back()->SetHeight(100);
    }
    int turn = 0;
    MeasureWithoutAllocating(state, [&] {
        turn = 1 - turn;
        // Every block gets another text than in the frame before, so a result kept from that frame
        // is of no use to it.
        for (std::size_t i = 0; i < blocks.size(); ++i)
            blocks[i]->SetText(texts[turn][i]);
        // Setting a text is not enough to measure; the frame belongs to the time as well.
        World::Frame(0.01f);
    });
}

// ---- At most twice as long.

void LatinChatByHarfBuzz(benchmark::State& state)
{
    Shape(state, MakeLatinChat(), "DejaVuSans.ttf");
}
BENCHMARK(LatinChatByHarfBuzz)->Unit(benchmark::kMicrosecond);

void LatinChat(benchmark::State& state)
{
    Show(state, MakeLatinChat());
}
BENCHMARK(LatinChat)->Unit(benchmark::kMicrosecond);

// ---- Three times as long.

void ArabicChatByHarfBuzz(benchmark::State& state)
{
    // The font is given by name here, whereas Show names DejaVuSans for all texts.
    Shape(state, MakeArabicChat(), "NotoNaskhArabic-Regular.ttf");
}
BENCHMARK(ArabicChatByHarfBuzz)->Unit(benchmark::kMicrosecond);

void ArabicChat(benchmark::State& state)
{
    Show(state, MakeArabicChat());
}
BENCHMARK(ArabicChat)->Unit(benchmark::kMicrosecond);

// ---- Four times as long, without taking memory.

void LabelsByHarfBuzz(benchmark::State& state)
{
    // 500 short texts in place of 50 longer ones, so what each text costs by itself weighs more
    // than its letters.
    Shape(state, MakeLabels(), "DejaVuSans.ttf");
}
BENCHMARK(LabelsByHarfBuzz)->Unit(benchmark::kMicrosecond);

void Labels(benchmark::State& state)
{
    Show(state, MakeLabels());
}
BENCHMARK(Labels)->Unit(benchmark::kMicrosecond);

} // namespace
