/*
 * Turns window and system events into calls on the world, and hands web addresses and mails to the
 * system to open. Update goes through the events that Window holds and passes those of the window
 * on to Translate. OpenAddress and WriteMail both end in Open, but only the former checks the
 * scheme, since a mailto address would fail that test.
 */
#include "engine/platform/Application.h"

#include <SDL.h>

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Window.h"
#include "engine/platform/Preferences.h"
#include "engine/web/WebRequest.h"

namespace
{

/// Most devices end a program that the player has left without a word.
void Pause()
{
    World::SetPaused(true);
    Preferences::Save();
}

void Translate(const SDL_WindowEvent& event)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
        Pause();
        break;
    case SDL_WINDOWEVENT_RESTORED:
        World::SetPaused(false);
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // Focus is told apart from pausing: losing it alone neither pauses the world nor saves
        // here.
        World::SetFocused(event.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        break;
    }
}

bool IsWebAddress(std::string_view address)
{
    return std::ranges::any_of(std::array{"https://", "http://"}, [&](std::string_view scheme) {
        // The size is compared first, so that the comparison stays within the view; a bare scheme
        // with nothing behind it is refused.
        return address.size() > scheme.size() && SDL_strncasecmp(address.data(), scheme.data(), scheme.size()) == 0;
    });
}

/// What comes after that may say who the player is, which is no matter of the log.
std::string_view GetServer(std::string_view address)
{
    const std::size_t scheme = address.find("://");
    return address.substr(0, address.find_first_of("/?#", scheme == std::string_view::npos ? 0 : scheme + 3));
}

bool Open(const std::string& address)
{
    // Set even if opening fails or there is no window.
    Application::lastOpened = address;
    return Window::IsOpen() && SDL_OpenURL(address.c_str()) == 0;
}

} // namespace

bool Application::OpenAddress(const std::string& address)
{
    if (!IsWebAddress(address)) {
        Log::Warning(fmt::format("This is no web address: {}", GetServer(address)));
        return false;
    }
    Log::Info(fmt::format("Opening {}", GetServer(address)));
    return Open(address);
}

bool Application::WriteMail(std::string_view recipient, std::string_view subject, std::string_view text)
{
    Log::Info("Opening a mail"); // What the player writes, and to whom, is no matter of the log.
    // Each part is escaped by itself, because & and ? divide the fields of the address.
    return Open(
        fmt::format("mailto:{}?subject={}&body={}", WebRequest::Escape(recipient), WebRequest::Escape(subject), WebRequest::Escape(text)));
}

void Application::KeepAwake(bool awake)
{
    awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Application::Update()
{
    for (const SDL_Event& event : Window::GetEvents()) {
        if (event.type == SDL_QUIT)
            World::Quit();
        else if (event.type == SDL_APP_LOWMEMORY)
            lowMemory->Broadcast("Application::lowMemory");
        else if (event.type == SDL_WINDOWEVENT)
            Translate(event.window);
    }
}
