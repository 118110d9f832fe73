// Application.h: the program as the system sees it.
#pragma once

#include <string>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

class Application
{
public:
    /// Ends the program with the next frame, unless one of mayQuit says no. The player's closing the window does the same.
    static void Quit();
    /// Everybody has been told of the end: the frame loop stops.
    static bool HasEnded();
    static inline Global<Event<bool()>> mayQuit;

    /// Whether the player has put the program away, and whether it gets the keys. Components are told of each change.
    static bool IsPaused();
    static bool HasFocus();
    /// The window reports these, and tests may.
    static void SetPaused(bool paused);
    static void SetFocus(bool focus);

    /// The system is running out of memory.
    static inline Global<Event<void()>> lowMemory;

    /// Shows a web page in the player's browser. False if there is none.
    static bool OpenAddress(const std::string& address);
    /// Keeps the screen from going dark while nobody touches it.
    static void KeepAwake(bool awake);

    /// Once a frame.
    static void Update();
};
