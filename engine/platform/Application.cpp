#include "engine/platform/Application.h"

#include <SDL.h>

#include "engine/ComponentCalls.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "engine/graphics/Window.h"

namespace
{

struct State {
    bool quitting = false;
    bool ended = false;
    bool paused = false;
    bool focus = true;
};
Global<State> state;

template<class... Parameters>
void TellComponents(ComponentCall call, void (Component::*function)(Parameters...), Parameters... arguments)
{
    const std::vector<Component*> components = World::FindAllLoaded<Component>();
    for (const Ref<Component> component : std::vector<Ref<Component>>(components.begin(), components.end()))
        if (component && component->IsActiveAndEnabled())
            ComponentCalls::Make(call, function, *component, arguments...);
}

void Translate(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_QUIT:
        Application::Quit();
        break;
    case SDL_APP_LOWMEMORY:
        (*Application::lowMemory)();
        break;
    case SDL_APP_WILLENTERBACKGROUND:
    case SDL_APP_DIDENTERFOREGROUND:
        Application::SetPaused(event.type == SDL_APP_WILLENTERBACKGROUND);
        break;
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED || event.window.event == SDL_WINDOWEVENT_RESTORED)
            Application::SetPaused(event.window.event == SDL_WINDOWEVENT_MINIMIZED);
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED || event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            Application::SetFocus(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        break;
    }
}

} // namespace

void Application::Quit()
{
    state->quitting = true;
}

bool Application::HasEnded()
{
    return state->ended;
}

bool Application::IsPaused()
{
    return state->paused;
}

bool Application::HasFocus()
{
    return state->focus;
}

void Application::SetPaused(bool paused)
{
    if (std::exchange(state->paused, paused) != paused)
        TellComponents(ComponentCall::Paused, &Component::WhenPaused, paused);
}

void Application::SetFocus(bool focus)
{
    if (std::exchange(state->focus, focus) != focus)
        TellComponents(ComponentCall::Focused, &Component::WhenFocused, focus);
}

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
    for (const SDL_Event& event : Window::GetEvents())
        Translate(event);
    if (!std::exchange(state->quitting, false) || state->ended)
        return;
    const std::vector<bool> answers = mayQuit->AskAll();
    if (std::ranges::find(answers, false) != answers.end())
        return;
    state->ended = true;
    TellComponents(ComponentCall::Quitting, &Component::WhenQuitting);
}
