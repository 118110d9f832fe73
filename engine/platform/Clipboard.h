// Clipboard.h: the text that programs copy and paste.
#pragma once

#include <string>

class Clipboard
{
public:
    /// Empty if there is no text.
    static std::string GetText();
    /// False if the system refuses it, and for an empty text, which leaves the clipboard as it was.
    static bool SetText(const std::string& text);
};
