#include "engine/graphics/Window.h"

#include <chrono>
#include <thread>

#include <SDL.h>
#include <epoxy/gl.h>

#include "engine/Log.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"

namespace
{

using Clock = std::chrono::steady_clock;

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
int session = 0;
std::vector<SDL_Event> events;
Clock::time_point nextFrame;

void Require(bool succeeded, const char* what)
{
    if (succeeded)
        return;
    const std::string reason = SDL_GetError();
    Window::Close();
    throw std::runtime_error(reason.empty() ? what : fmt::format("{} ({})", what, reason));
}

/// Where SDL finds no screen it goes off screen by itself, and the player would wait for ever.
bool IsUnseen()
{
    return std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen" && !std::getenv("SDL_VIDEODRIVER");
}

ScreenOrientation ToOrientation(SDL_DisplayOrientation orientation)
{
    switch (orientation) {
    case SDL_ORIENTATION_PORTRAIT:
        return ScreenOrientation::Portrait;
    case SDL_ORIENTATION_PORTRAIT_FLIPPED:
        return ScreenOrientation::PortraitUpsideDown;
    case SDL_ORIENTATION_LANDSCAPE:
        return ScreenOrientation::LandscapeLeft;
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED:
        return ScreenOrientation::LandscapeRight;
    default:
        return ScreenOrientation::Unknown;
    }
}

void ReadScreen()
{
    SDL_GL_GetDrawableSize(window, &Screen::width, &Screen::height);
    const int display = SDL_GetWindowDisplayIndex(window);
    if (SDL_GetDisplayDPI(display, &Screen::density, nullptr, nullptr) != 0)
        Screen::density = 0;
    Screen::orientation = ToOrientation(SDL_GetDisplayOrientation(display));
}

void SwitchFullScreen()
{
    const bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
    if (SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP) != 0)
        Log::Warning(fmt::format("The window can't change its size ({})", SDL_GetError()));
}

/// OpenGL ignores calls that it can't follow, and would say nothing. For players it is quicker without this.
void ReportWrongCalls()
{
#ifndef NDEBUG
    if (!epoxy_has_gl_extension("GL_KHR_debug"))
        return;
    const auto report = [](GLenum, GLenum type, GLuint, GLenum, GLsizei, const char* message, const void*) {
        if (type == GL_DEBUG_TYPE_ERROR_KHR)
            Log::Error(fmt::format("OpenGL: {}", message));
    };
    glEnable(GL_DEBUG_OUTPUT_KHR);
    glEnable(GL_DEBUG_OUTPUT_SYNCHRONOUS_KHR);
    glDebugMessageCallbackKHR(report, nullptr);
#endif
}

void WaitForNextFrame()
{
    if (Screen::targetFrameRate <= 0)
        return;
    const auto length = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(1.0 / Screen::targetFrameRate));
    nextFrame = std::max(nextFrame + length, Clock::now()); // A late frame is not made up for.
    std::this_thread::sleep_until(nextFrame);
}

} // namespace

void Window::Open(const char* title, int width, int height, Place place)
{
    Close();
    const bool onScreen = place == Place::OnScreen;
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1"); // It turns fingers into the mouse anyway.
    Require(SDL_VideoInit(onScreen ? nullptr : "offscreen") == 0, "There is no screen to open a window on.");
    SDL_ClearError(); // Left by drivers that it tried on its way.
    Require(!onScreen || !IsUnseen(), "There is no screen to open a window on.");
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | (onScreen ? SDL_WINDOW_RESIZABLE : SDL_WINDOW_HIDDEN));
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    Require(context && epoxy_gl_version() >= 30, "The graphics driver offers no OpenGL ES 3.");
    ReportWrongCalls();
    SDL_StopTextInput(); // It begins at once, and input methods would take the game's keys for their own.
    SDL_GL_SetSwapInterval(onScreen ? 1 : 0);
    SDL_EventState(SDL_DROPFILE, SDL_DISABLE); // The text in such an event would have to be freed by whoever reads it.
    ReadScreen();
    glClear(GL_COLOR_BUFFER_BIT); // Frames without a camera would show what this memory held before.
    nextFrame = {};
    ++session;
}

void Window::Close()
{
    SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (window)
        SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_VideoQuit();
    events.clear();
    isWatched = true;
    ++session;
}

bool Window::IsOpen()
{
    return context;
}

int Window::GetSession()
{
    return session;
}

void Window::PollEvents()
{
    events.clear();
    if (!IsOpen())
        return;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_DISPLAYEVENT || (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED))
            ReadScreen();
        if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat)
            SwitchFullScreen();
        events.push_back(event);
    }
}

std::span<const SDL_Event> Window::GetEvents()
{
    return events;
}

void Window::Present()
{
    RenderTexture::ShowScreen();
    SDL_GL_SwapWindow(window);
    WaitForNextFrame();
}
