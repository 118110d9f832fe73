#include "engine/platform/Application.h"

#include <SDL.h>

#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Window.h"

namespace
{

void Translate(const SDL_WindowEvent& event)
{
    switch (event.event) {
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
        World::SetPaused(event.event == SDL_WINDOWEVENT_MINIMIZED);
        break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
    case SDL_WINDOWEVENT_FOCUS_LOST:
        World::SetFocused(event.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        break;
    }
}

} // namespace

bool Application::OpenAddress(const std::string& address)
{
    Log::Info(fmt::format("Opening {}", address));
    return Window::IsOpen() && SDL_OpenURL(address.c_str()) == 0;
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
