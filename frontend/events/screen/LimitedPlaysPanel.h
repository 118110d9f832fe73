// LimitedPlaysPanel.h: how often the player can still play an event that allows it only so often, and how he gets more.
//
// sample/templates/events/LimitedPlays.json is what it looks like.
#pragma once

#include <optional>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "frontend/events/EventPhase.h"
#include "ui/framework/lookup/Widget.h"

class UITextBlock;
class XUIButtonHelper;
class XUIProgressBar;

/// When he can watch another film for plays: at the beginning of the next period, if he has watched one in this. Nothing if at once.
std::optional<ServerTime> GetNextPlaysAdvert(DateTime start, DateTime lastAdvert, DateTime now, std::chrono::seconds period);

/// It keeps up to date by itself.
class LimitedPlaysPanel final : public Widget
{
    REFLECTED_OBJECT(LimitedPlaysPanel)

public:
    /// Null, or an event that allows any number of plays, hides it.
    void Show(LiveEvent newEvent);

    Ref<XUIProgressBar> progressBar;
    Ref<UITextBlock> uiTextBlockValueLeft;
    Ref<UITextBlock> uiTextBlockValueRight; ///< when none is left
    Ref<UITextBlock> uiTextBlockInfo;
    Ref<XUIButtonHelper> buttonAdd;

    TRANSIENT Callback<void()> onChanged; ///< he has more, or fewer

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    std::optional<ServerTime> FindNextAdvert() const;
    void Refresh();
    void ShowInfo() const;
    Task<> Watch();
    void ExplainAdvert();

    LiveEvent event;
    LimitedPlays plays;
    std::int64_t shownSecond = -1;
    TaskHandle watching;
};
