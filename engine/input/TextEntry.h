// TextEntry.h: a text that the player is typing.
#pragma once

#include <string>

#include "engine/input/KeyCode.h"

/// While it is open, the keyboard belongs to it and the game sees none of its keys; phones show the keyboard on the screen. Return ends
/// it as Done, Escape as Canceled, a click or touch as LostFocus, and so does a newer entry. The cursor stays behind the text.
class TextEntry
{
public:
    enum class Status { Visible, Done, Canceled, LostFocus };

    /// The limit is in code points. A longer initial text stays as it is.
    explicit TextEntry(std::string text, std::size_t maximumLength = 8192);
    ~TextEntry();
    TextEntry(const TextEntry&) = delete;
    TextEntry& operator=(const TextEntry&) = delete;

    Status GetStatus() const { return status; }
    const std::string& GetText() const { return text; }
    void SetText(std::string newText) { text = std::move(newText); }

    // ---- What Input reports to it

    /// The open entry, or null.
    static TextEntry* GetCurrent();
    void Type(std::string_view typed);
    void Press(KeyCode key);
    void End(Status newStatus);

private:
    std::string text;
    const std::size_t maximumLength;
    Status status = Status::Visible;
};
