// ZubClipboard.h: the clipboard, as the game's screens use it.
#pragma once

#include "engine/platform/Clipboard.h"

class ZubClipboard
{
public:
    /// False if the system refuses it, and for an empty text, which leaves the clipboard as it was.
    static bool SetClipboard(const std::string& text) { return Clipboard::SetText(text); }
    /// Empty if there is no text.
    static std::string GetClipboard() { return Clipboard::GetText(); }
};
