// Application.h: the program as one of many on the player's device.
#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/GlobalState.h"

class Application
{
public:
    /// The system is running out of memory.
    static inline Global<Event<void()>> lowMemory;

    /// The program ends, of which all components have heard by WhenQuitting.
    static inline Global<Event<void()>> quitting;

    /// Shows a web page in the player's browser. False if there is none, and for anything but "https://" and "http://", since addresses
    /// come from outside and the system would start other programs, too.
    static bool OpenAddress(const std::string& address);
    /// Begins an e-mail, which the player may change and send. False if there is no program for it.
    static bool WriteMail(std::string_view recipient, std::string_view subject, std::string_view text);
    /// What the system was asked to show last, for tests.
    static inline Global<std::string> lastOpened;
    /// Keeps the screen from going dark while nobody touches it.
    static void KeepAwake(bool awake);

    /// Passes on what the window reports: the player closes it, leaves it or comes back. The frame loop does this first.
    static void Update();
};
