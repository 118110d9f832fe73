#include "ui/widgets/options/XUICountdown.h"

#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/TimeFormats.h"

void XUICountdown::Show(Setup newSetup)
{
    setup = std::move(newSetup);
    isRunning = true;
    shown.reset();
    // Whoever waits for the end hears of it in the next frame: he may call this again with a time that is over.
    ShowTime(std::max(std::chrono::ceil<std::chrono::seconds>(setup.end.SpanToServer()), std::chrono::seconds(0)));
}

void XUICountdown::Stop()
{
    isRunning = false;
    setup.done = {};
}

void XUICountdown::EachFrame()
{
    if (!isRunning)
        return;
    // A second that has begun counts, so that it's over when 0 shows.
    const auto left = std::max(std::chrono::ceil<std::chrono::seconds>(setup.end.SpanToServer()), std::chrono::seconds(0));
    if (shown == left)
        return;
    shown = left;
    ShowTime(left);
    if (left.count() > 0)
        return;
    isRunning = false;
    if (const auto action = std::exchange(setup.done, {}))
        action(); // It may begin the next one.
}

void XUICountdown::ShowTime(std::chrono::seconds left)
{
    const std::string time = FormatTimeCountdown(left);
    auto& text = GetSceneObject().RequireComponent<UITextBlock>();
    const std::string icon = setup.icon.empty() ? "" : fmt::format("<?{}> ", setup.icon);
    text.SetText(icon + (setup.key.empty() ? time : UIPalette::Expand(TextManager::Msg(setup.key, {{"<TIME>", time}, {"<VALUE>", time}}))));
    text.SetFontColour(left > setup.soon ? setup.colour : setup.colourEndingSoon);
}

#include "ui/widgets/options/XUICountdown.described.h"
