#include "ui/framework/input/OSKHelper.h"

#include <unicode/uchar.h>

#include "core/StringHelper.h"
#include "core/TextClusters.h"
#include "engine/Utf8.h"
#include "engine/input/TextEntry.h"
#include "ui/render/text/UITextBlock.h"

namespace
{

/// Some keyboards put one between words.
constexpr std::string_view autoSplitSpace = "\u205F";

enum class FormatFlags { FormatDefault, FormatNoBR, FormatPop };

/// A tag of rich text begins with "<" and this character, and has up to that many more UTF-16 units before its ">".
struct Tag {
    char32_t character;
    int parameters;
    FormatFlags change = FormatFlags::FormatDefault;
};
constexpr Tag tags[] = {{'!', 4, FormatFlags::FormatNoBR},
                        {'#', 8},
                        {U'＃', 8},
                        {'/', 0, FormatFlags::FormatPop},
                        {'?', 99},
                        {'b', 1},
                        {'f', 2},
                        {'i', 0},
                        {'s', 4}};

constexpr bool IsNewline(char32_t codePoint)
{
    return codePoint == '\r' || codePoint == '\n';
}

/// What is taken or left as a whole.
struct Unit {
    std::int32_t key;   ///< see StringHelper::TextCluster
    char32_t codePoint; ///< the first one
    std::string_view text;
    int count;
};

/// One run through a valid text.
class TextFilter
{
public:
    TextFilter(std::string_view text, const OSKHelper::EditOptions& options, bool testLength)
        : text(text), options(options), testLength(testLength)
    {
    }

    std::string Run()
    {
        while (index < text.size()) {
            const std::size_t start = index;
            const Unit unit = TakeUnit();
            if (testLength && !HasRoomFor(unit))
                break;
            if (options.richText && unit.key == '<' && CopyMarkup(start))
                continue;
            if (!IsAllowed(unit))
                continue;
            isEscaped = false;
            if (options.digitsOnly && !u_isdigit(unit.key))
                continue;
            if (testLength && !FitsIntoWord(unit))
                continue;
            const std::string allowed = options.forceUpperCase ? StringHelper::ToUpper(unit.text) : std::string(unit.text);
            if (testLength && options.textBlock && options.textBlock->CalculateTextSizeScale(result + allowed) < 1)
                break;
            Append(allowed, unit.count);
        }
        return std::move(result);
    }

private:
    Unit TakeUnit()
    {
        const std::size_t start = index;
        const StringHelper::TextCluster cluster = StringHelper::SplitMultiCodePointString(text, index);
        const bool countsCodePoints = options.countType == OSKHelper::OSKCountType::Codepoint;
        std::size_t end = index;
        if (cluster.text.empty() && !countsCodePoints) {
            index = start + StringHelper::GetNextTextElementLength(text, start);
            end = EndAfter(start, 8); // A letter is drawn with seven marks at most.
        }
        std::size_t afterFirst = start;
        Unit unit{cluster.charCP, NextCodePoint(text, afterFirst), text.substr(start, std::min(index, end) - start), cluster.cpCount};
        if (!cluster.text.empty() && countsCodePoints) {
            unit.count = 0;
            for (std::size_t i = 0; i < unit.text.size(); i += StringHelper::GetNextTextElementLength(unit.text, i))
                ++unit.count;
        }
        if (!options.allowNewlines && IsNewline(unit.codePoint))
            unit = {' ', ' ', " ", unit.count};
        return unit;
    }

    /// What counts as one may still be long.
    bool HasRoomFor(const Unit& unit) const
    {
        const std::int64_t unitsEach = options.countType == OSKHelper::OSKCountType::Codepoint ? 32 : 4;
        return count + unit.count <= options.maxLength && std::int64_t(length + Utf16Length(unit.text)) <= options.maxLength * unitsEach;
    }

    /// The rest of a word that is too long is left out, as if nobody had typed it.
    bool FitsIntoWord(const Unit& unit)
    {
        if (options.maxWordLength <= 0 || IsBetweenWords(unit.codePoint)) {
            wordLength = 0;
            return true;
        }
        if (wordLength + unit.count > options.maxWordLength)
            return false;
        wordLength += unit.count;
        return true;
    }

    static bool IsBetweenWords(char32_t codePoint)
    {
        const auto lineBreak = u_getIntPropertyValue(std::int32_t(codePoint), UCHAR_LINE_BREAK);
        constexpr std::int32_t breaking[] = {U_LB_IDEOGRAPHIC, U_LB_CONDITIONAL_JAPANESE_STARTER, U_LB_COMPLEX_CONTEXT, U_LB_H2, U_LB_H3};
        return u_isUWhiteSpace(std::int32_t(codePoint)) || std::ranges::find(breaking, lineBreak) != std::end(breaking);
    }

    bool IsAllowed(const Unit& unit) const
    {
        // Whatever follows a joiner is part of an emoji.
        const auto isControl = [&](char byte) { return (byte > 16 && byte < 32) || (!options.allowNewlines && IsNewline(byte)); };
        return !(options.excludeEmojis && StringHelper::IsEmojiCharCP(unit.key, unit.text)) && std::ranges::none_of(unit.text, isControl) &&
               options.blackList.IsValid(unit.codePoint);
    }

    /// Copies the whole tag that begins there, or a "<" that stands alone. False if it's a character like others.
    bool CopyMarkup(std::size_t start)
    {
        if (index == text.size())
            return Copy(start, index);
        std::size_t afterSecond = index;
        const char32_t second = NextCodePoint(text, afterSecond);
        if (second == '<') {
            isEscaped = true;
            return Copy(start, index);
        }
        const Tag* tag = std::ranges::find(tags, second, &Tag::character);
        const bool isTag = tag != std::end(tags);
        if (isTag && !isEscaped)
            PushFormat(tag->change);
        if (isEscaped || tagStack.back() == FormatFlags::FormatNoBR)
            return false;

        const std::size_t last = EndAfter(index, isTag ? tag->parameters + 2 : 1);
        const std::size_t close = text.substr(0, last).find('>', index);
        if (close != std::string_view::npos)
            return Copy(start, close + 1);
        return Copy(start, last == text.size() ? last : index); // It may still be typed.
    }

    void PushFormat(FormatFlags change)
    {
        if (change != FormatFlags::FormatPop)
            tagStack.push_back(std::max(change, tagStack.back()));
        else if (tagStack.size() > 1)
            tagStack.pop_back();
    }

    /// The index behind that many UTF-16 units, or before the character that has the last of them and more.
    std::size_t EndAfter(std::size_t from, std::size_t units) const
    {
        for (std::size_t next = from; from < text.size(); from = next) {
            const std::size_t width = NextCodePoint(text, next) >= 0x10000 ? 2 : 1;
            if (width > units)
                break;
            units -= width;
        }
        return from;
    }

    bool Copy(std::size_t start, std::size_t end)
    {
        const std::string_view part = text.substr(start, end - start);
        Append(part, int(Utf16Length(part)));
        index = end;
        return true;
    }
    void Append(std::string_view part, int partCount)
    {
        result += part;
        length += Utf16Length(part);
        count += partCount;
    }

    const std::string_view text;
    const OSKHelper::EditOptions& options;
    const bool testLength;

    std::size_t index = 0;
    std::string result;
    std::size_t length = 0; ///< of the result, in UTF-16 units
    int count = 0;          ///< as the options have it
    int wordLength = 0;     ///< the same, of the word at its end
    bool isEscaped = false; ///< the last character was the first of two "<"
    std::vector<FormatFlags> tagStack{FormatFlags::FormatDefault};
};

bool HasLongWord(std::string_view text, OSKHelper::EditOptions options)
{
    const std::string allowed = OSKHelper::ProcessText(text, options, true);
    options.maxWordLength = 0;
    return OSKHelper::ProcessText(text, options, true) != allowed;
}

} // namespace

// ---- An edit

void OSKHelper::BeginEdit(std::string_view initialText, EditOptions options)
{
    std::string begun = ProcessText(initialText, options, false);
    if (isActive) {
        text = ProcessText(text, edit, true);
        Call({&EditOptions::delDisplayText, GetFocusDelegate()});
    }
    edit = std::move(options);
    if (edit.maxWordLength > 0)
        edit.maxWordLength += 2;
    ++editNumber;
    isActive = true;
    hasTextBlock = bool(edit.textBlock);
    caretClusterIndex = 0x40000000;
    text = std::move(begun);
    if (onScreenKeyboard && onScreenKeyboard->GetStatus() == TextEntry::Status::Visible)
        onScreenKeyboard->SetText(text);
    else
        onScreenKeyboard = std::make_unique<TextEntry>(text);
}

void OSKHelper::EachFrame()
{
    if (hasTextBlock && !edit.textBlock && !caretTextBlock)
        Finish(false);
    if (!isActive)
        return;
    std::string typed = onScreenKeyboard->GetText();
    bool isWordCut = false;
    if (typed != text) {
        for (std::size_t at = 0; (at = typed.find(autoSplitSpace, at)) != std::string::npos;)
            typed.erase(at, autoSplitSpace.size());
        text = ProcessText(typed, edit, !edit.adminEditText);
        onScreenKeyboard->SetText(text);
        isWordCut = !edit.adminEditText && HasLongWord(typed, edit);
    }
    const TextEntry::Status status = onScreenKeyboard->GetStatus();
    if (status == TextEntry::Status::LostFocus)
        End({&EditOptions::delDisplayText, GetFocusDelegate()});
    else if (status != TextEntry::Status::Visible)
        Finish(status == TextEntry::Status::Done);
    else if (edit.delDisplayText)
        edit.delDisplayText(std::string(text));
    if (isWordCut && edit.delLongWord)
        edit.delLongWord(std::string(text));
}

void OSKHelper::Finish(bool accept)
{
    if (accept)
        End({&EditOptions::delDisplayText, &EditOptions::delFinalise});
    else
        End({&EditOptions::delReject});
}

void OSKHelper::Hide()
{
    End({&EditOptions::delDisplayText, &EditOptions::delHide});
}

void OSKHelper::End(std::initializer_list<OSKDelegate EditOptions::*> delegates)
{
    if (!isActive)
        return;
    text = ProcessText(text, edit, true);
    const int ended = editNumber;
    Call(delegates);
    if (ended == editNumber)
        Close();
}

void OSKHelper::Call(std::initializer_list<OSKDelegate EditOptions::*> delegates)
{
    const std::string current = text;
    const int called = editNumber;
    for (const auto delegate : delegates)
        if (const OSKDelegate once = called == editNumber ? std::exchange(edit.*delegate, {}) : OSKDelegate())
            once(current);
}

void OSKHelper::Close()
{
    isActive = hasTextBlock = false;
    edit = {};
    text.clear();
    onScreenKeyboard = nullptr;
    RemoveTextBlockCaretCursor();
}

void OSKHelper::EnableTextBlockCaretCursor(UITextBlock* textBlock, Color colour, float width, float height)
{
    RemoveTextBlockCaretCursor();
    if (!textBlock)
        return;
    caretTextBlock = textBlock;
    hasTextBlock = isActive;
    textBlock->SetTextWithCaretCursor(text, width, height, colour);
}

void OSKHelper::RemoveTextBlockCaretCursor()
{
    if (caretTextBlock)
        caretTextBlock->RemoveCaretCursor();
    caretTextBlock = nullptr;
    hasTextBlock = bool(edit.textBlock); // Otherwise the edit goes on without one.
}

// ---- Texts

std::string OSKHelper::ProcessText(std::string_view text, const EditOptions& options, bool testLength)
{
    return TextFilter(StringHelper::StripInvalidUnicodeCharacters(text), options, testLength).Run();
}

std::string OSKHelper::PurgeUnicodeCharacters(std::string_view unicodeText)
{
    std::string asciiText;
    for (std::size_t i = 0; i < unicodeText.size();) {
        const char32_t codePoint = NextCodePoint(unicodeText, i);
        asciiText += codePoint < 0x80 ? static_cast<char>(codePoint) : '?';
    }
    return asciiText;
}

void OSKHelper::PurgeNonDigits(std::string& asciiText)
{
    std::erase_if(asciiText, [](char character) { return character < '0' || character > '9'; });
}

#include "ui/framework/input/OSKHelper.described.h"
