// ConsentCheck.h: in some countries players must accept how the game treats their data before they play.
#pragma once

#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/GlobalState.h"
#include "engine/Hook.h"
#include "engine/Task.h"
#include "player/ServerDialog.h"

/// What a player has accepted, he is asked again when one of the two pages has a new address. The server tells where, and which pages.
class ConsentCheck
{
public:
    /// Ends when the player has accepted, or needn't be asked.
    static Task<> GDPRCheck();

    /// The first answer accepts, the next two open the page about privacy and that with the terms. Without a panel a message box asks.
    static inline Hook<Task<int>(std::string title, std::string text, std::vector<std::string> answers)> panel{
        [](std::string title, std::string text, std::vector<std::string> answers) {
            return AskPlayer(std::move(title), std::move(text), std::move(answers));
        }};

    /// For analytics. The views are those of both pages.
    static inline Global<Event<void()>> asked;
    static inline Global<Event<void(int linkViews, double seconds)>> given;
    /// From now on the game may tell others what the player does: he has accepted, or needn't be asked.
    static inline Global<Event<void()>> over;
};
