// EventOverview.h: the page with all stages or bosses of an event, the bars that he fills there, the first places, and packs of what helps.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "engine/Task.h"

class MenuMode_EventMission;
class UIElementCollection_EventMission;
class XUIPanelLeaderboardEntryItem;
class XUIPanelPurchaseCardPack;

/// A part of the event's screen, whose situation it shows.
class EventOverview final : public std::enable_shared_from_this<EventOverview>
{
public:
    /// Both outlive it.
    EventOverview(MenuMode_EventMission& screen, UIElementCollection_EventMission& elements) : screen(screen), elements(elements) {}
    /// Once: from then on its buttons work.
    void Connect();

    /// The player comes to a page, this one or another.
    void BeginPage() { visit = {}; }
    /// Also while another page is shown.
    void ShowStages() const;
    /// The round is that of EventBosses.
    void Show(int round);
    /// Before the event's end that of the first place, afterwards the player's, once it's known.
    void ShowReward();
    /// Overkill takes the star bar's place once he has seen that long enough, or has collected all that it had.
    bool HasNextBar() const;
    /// In each frame until then in which nothing disturbs him.
    void TurnBars();
    void CleanUp() const;

    // ---- A closed stage

    /// Tells what the next one costs, and sells it.
    Task<> OfferStage(int closed);
    Task<> BuyStage(int closed);

private:
    void ShowStarBar();
    void ShowPacks();
    void OnClickEntry(XUIPanelLeaderboardEntryItem& row) const;

    MenuMode_EventMission& screen;
    UIElementCollection_EventMission& elements;
    Ref<XUIPanelPurchaseCardPack> packPanel; ///< from when he first looks at it

    /// What begins anew whenever he comes to a page.
    struct Visit {
        bool showsPacks = false; ///< in place of the ranking
        std::optional<int> round;
        std::optional<std::int32_t> rewardPlace;   ///< whose reward shows; 0 for nobody's
        std::optional<std::int64_t> starBarPoints; ///< that it was last told
        float starBarTime = 0;                     ///< that it has had its turn, in seconds
    };
    Visit visit;
};
