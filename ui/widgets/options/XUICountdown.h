// XUICountdown.h: a text that tells how much time is left.
//
//     countdown->Show({.key = "TX_ARENA_Pot_Info", .end = pot.timeOfNextTopUp, .done = Bind<&ArenaPot::Refresh>(this)});
#pragma once

#include "engine/Callback.h"
#include "server/ServerTime.h"
#include "ui/framework/lookup/Widget.h"
#include "ui/text/UIPalette.h"

/// Stands beside a UITextBlock, and changes it at most once a second. While it's hidden, it rests.
class XUICountdown final : public Widget
{
    REFLECTED_OBJECT(XUICountdown)

public:
    struct Setup {
        std::string key = {};  ///< of a text with "<TIME>" or "<VALUE>" in it. Without one, only the time shows.
        std::string icon = {}; ///< a sprite before it
        ServerTime end = {};
        Color colour = UIPalette::cW;
        Color colourEndingSoon = UIPalette::cW;
        std::chrono::seconds soon{}; ///< from how many seconds before the end on it has that colour
        Callback<void()> done = {};  ///< once, when the time is over
    };
    void Show(Setup newSetup);
    /// The text stays as it is, and nobody is told any more.
    void Stop();
    bool IsRunning() const { return isRunning; }

    void EachFrame() override;

private:
    void ShowTime(std::chrono::seconds left);

    Setup setup;
    bool isRunning = false;
    std::optional<std::chrono::seconds> shown;
};
