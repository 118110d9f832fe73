/*
 * Keeps no more than one entry open and edits its text by what is typed and pressed. The
 * constructor closes an older entry and takes its place in current. End empties current, so an
 * entry ends once and keeps its first final status, even when it is destroyed later.
 */
#include "engine/input/TextEntry.h"

#include <SDL_keyboard.h>

#include "engine/GlobalState.h"
#include "engine/text/TextPieces.h"

namespace
{

Global<TextEntry*> current;

bool ContinuesCodePoint(char byte)
{
    return (byte & 0xC0) == 0x80;
}

std::size_t CountCodePoints(std::string_view text)
{
    return text.size() - std::ranges::count_if(text, ContinuesCodePoint);
}

} // namespace

TextEntry::TextEntry(std::string text, std::size_t maximumLength) : text(std::move(text)), maximumLength(maximumLength)
{
    // This comes before current changes, because End ignores an entry that isn't the current one.
    if (current)
        (*current)->End(Status::LostFocus);
    current = this;
    SDL_StartTextInput();
}

TextEntry::~TextEntry()
{
    End(Status::Canceled);
}

TextEntry* TextEntry::GetCurrent()
{
    return current;
}

void TextEntry::Type(std::string_view typed)
{
    // A text over the limit leaves no room: 10 code points with a limit of 8 give 8 - 8 = 0, where
    // plain subtraction would wrap around.
    std::size_t room = maximumLength - std::min(maximumLength, CountCodePoints(text));
    for (const char byte : typed) {
        // Room is counted at the first byte of a code point, so none is cut in two: with room for
        // 1, "éa" adds both bytes of é and stops before a.
        if (!ContinuesCodePoint(byte) && room-- == 0)
            break;
        text += byte;
    }
}

void TextEntry::Press(KeyCode key)
{
    if (key == KeyCode::Return || key == KeyCode::KeypadEnter)
        End(Status::Done);
    else if (key == KeyCode::Escape)
        End(Status::Canceled);
    else if (key == KeyCode::Backspace && !text.empty())
        text.resize(text.size() - TextPieces::Signs(text).back().size());
}

void TextEntry::End(Status newStatus)
{
    if (current != this)
        return;
    current = nullptr;
    status = newStatus;
    SDL_StopTextInput();
}
