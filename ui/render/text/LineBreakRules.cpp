/*
 * Decides between which two characters a line of East Asian or spaceless text may end, by lists of
 * what must not stand last or first. CanLineBreak asks CanEndLine about the previous character and
 * then checks the next one against the lists for a line's start. The lists are built at compile
 * time and nothing changes later, so the functions keep no state.
 */
#include "ui/render/text/LineBreakRules.h"

namespace
{

constexpr std::int32_t zeroWidthSpace = 0x200B;
constexpr ScriptTag han = MakeScript("Hani"), hiragana = MakeScript("Hira"), katakana = MakeScript("Kana"), hangul = MakeScript("Hang");
/// Their texts have spaces without width between words, if any.
constexpr ScriptTag withoutSpaces[] = {MakeScript("Thai"), MakeScript("Laoo"), MakeScript("Khmr"), MakeScript("Mymr")};

template<std::size_t size>
class Characters
{
public:
    // Each UTF-16 unit becomes one entry, so the lists can hold only characters up to U+FFFF.
    // Sorting lets them be written in any order, and Contain needs it.
    consteval Characters(const char16_t (&text)[size])
    {
        std::copy_n(text, count, sorted.begin());
        std::ranges::sort(sorted);
    }
    constexpr bool Contain(std::int32_t character) const { return std::ranges::binary_search(sorted, character); }

private:
    static constexpr std::size_t count = size - 1; // Without the zero at its end.
    std::array<std::int32_t, count> sorted{};
};

// What must not be the last of a line, and what must not be the first. Chinese has the Japanese rules, too.

constexpr Characters japaneseNotLast = u"$([\\{¢£‘“〈《「『【〔＄（［｛￥｢";
constexpr Characters japaneseNotFirst =
    u"!%),.?]}｡｣､･ｧｨｩｪｫｬｭｮｯｰﾞﾟ’”‰′″℃、。々〉》」』】〕ぁぃぅぇぉっゃゅょゎ゛゜ゝゞァィゥェォッャュョヮヵヶ・ーヽヾ！％），．：；？］｝";
constexpr Characters simplifiedNotLast = u"〖．０１２３４５６７８９";
constexpr Characters simplifiedNotFirst = u":;·ˇˉ—‖∶⋯〃〗〜＂＇｀｜";
constexpr Characters traditionalNotLast = u"‵〝︵︷︹︻︽︿﹁﹃﹙﹛﹝";
constexpr Characters traditionalNotFirst = u":;·–—‥⋯〞︰︱︳︴︶︸︺︼︾﹀﹂﹄﹏﹐﹒﹔﹕﹖﹗﹚﹜﹞｜､";
constexpr Characters koreanNotLast = u"\"#$([\\{£¥‘〈《「『【〔＄（［｛｠￥￦";
constexpr Characters koreanNotFirst = u"!\"%),.:;?]}¢°’†‡℃〉》」』】〕！％），．：；？］｝";

} // namespace

bool LineBreakRules::HasOwnRules(ScriptTag script)
{
    return script == han || script == hiragana || script == katakana;
}

bool LineBreakRules::CanEndLine(ScriptTag script, std::int32_t character, UITextBlock::GameLanguage language)
{
    using enum UITextBlock::GameLanguage;
    if (script == hangul)
        return !koreanNotLast.Contain(character);
    if (!HasOwnRules(script))
        return true;
    // The language matters only for Han: a Japanese text or a kana letter has just the first list.
    return !japaneseNotLast.Contain(character) &&
           !(script == han && language == ChineseSimplified && simplifiedNotLast.Contain(character)) &&
           !(script == han && language == ChineseTraditional && traditionalNotLast.Contain(character));
}

bool LineBreakRules::CanLineBreak(ScriptTag script, std::int32_t previous, std::int32_t character, UITextBlock::GameLanguage language)
{
    using enum UITextBlock::GameLanguage;
    // This comes first, since the last return refuses these scripts.
    if (previous == zeroWidthSpace && std::ranges::find(withoutSpaces, script) != std::end(withoutSpaces))
        return true;
    if (script == hangul)
        return CanEndLine(script, previous, language) && !koreanNotFirst.Contain(character);
    // CanEndLine is true for scripts without rules, so HasOwnRules must be asked as well, or lines
    // could end within Latin words.
    return HasOwnRules(script) && CanEndLine(script, previous, language) && !japaneseNotFirst.Contain(character) &&
           !(script == han && language == ChineseSimplified && simplifiedNotFirst.Contain(character)) &&
           !(script == han && language == ChineseTraditional && traditionalNotFirst.Contain(character));
}
