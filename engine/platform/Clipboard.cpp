/*
 * Copies and pastes through SDL's clipboard while a window is open, and otherwise through a string
 * in memory; a text set in one is not carried to the other.
 */
#include "engine/platform/Clipboard.h"

#include <SDL_clipboard.h>
#include <SDL_stdinc.h>

#include "engine/GlobalState.h"
#include "engine/graphics/Window.h"

namespace
{

/// The system's clipboard comes with the window.
Global<std::string> withoutWindow;

} // namespace

std::string Clipboard::GetText()
{
    if (!Window::IsOpen())
        return withoutWindow;
    // SDL allocates this copy, so SDL_free must release it.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

bool Clipboard::SetText(const std::string& text)
{
    if (text.empty())
        return false;
    if (Window::IsOpen())
        return SDL_SetClipboardText(text.c_str()) == 0;
    withoutWindow = text;
    return true;
}
