// Window.h: the window on the player's screen, and what happens to it.
#pragma once

#include <span>

union SDL_Event;

/// There is one window, with OpenGL ES 3, for the main thread.
class Window
{
public:
    enum class Place { OnScreen, Offscreen };

    /// Throws std::runtime_error, which tells the player what is missing, if there is no screen or no usable OpenGL. Off screen it
    /// needs neither display nor graphics card.
    static void Open(const char* title, int width, int height, Place place);
    static void Close();
    static bool IsOpen();
    /// Another number each time the window opens or closes. What the graphics driver held before is then gone.
    static int GetSession();
    /// Whether anybody looks at this frame: otherwise nothing is drawn of what the next one draws anew. Without a graphics card that takes
    /// most of a frame's time, so who plays off screen only watches frames of which he takes pictures. True again when the window opens or
    /// closes.
    static inline bool isWatched = true;

    /// Collects what has happened since the last call. The frame loop does this once, at its beginning. F11 lets the window fill the
    /// screen, and gives it back its size.
    static void PollEvents();
    /// The collected events, oldest first, until the next PollEvents. Positions are in pixels from the upper left corner.
    static std::span<const SDL_Event> GetEvents();

    /// Shows what was drawn, then waits for as long as Screen::targetFrameRate asks.
    static void Present();
};
