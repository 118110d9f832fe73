// XUIEventMissionLeaderboard.h: the first places of an event, that of the player, and what the winner gets.
//
//     leaderboard->Populate(event);
#pragma once

#include <optional>

#include "engine/Callback.h"
#include "engine/Task.h"
#include "frontend/events/EventItem.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class XUIButtonHelper;
class XUICardInfoTypeA;
class XUIMiniCard;
class XUIPanelLeaderboardEntryItem;
struct MetaLB;

class XUIEventMissionLeaderboard final : public Widget
{
    REFLECTED_OBJECT(XUIEventMissionLeaderboard)

public:
    struct Setup {
        Callback<void()> onClickReward = {};
        Callback<void(XUIPanelLeaderboardEntryItem&)> onClickEntry = {};
        UIElement::VisibilityType emptyRows = UIElement::VisibilityType::Hidden;
        std::optional<std::pair<Color, Color>> colours = {}; ///< of odd and even places; without them they look as ever
    };
    void Configure(Setup newSetup);

    /// The places come later. Null for no event.
    void Populate(const LiveEvent& event);
    /// For who looks at it while the event ends: from then on nothing brings more points.
    void Follow(const EventItem& event);
    /// The player's, as it shows it: -1 before it has come, and 0 if he has none.
    std::int32_t GetPlayerRank() const { return playerRank; }
    /// Whether it's worth filling it anew: not while the places are on their way, nor soon after they couldn't be had.
    bool NeedsPlaces() const;

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockTitle;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo; ///< explains cards that bring more points
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonReward;
    MARKED(SafeUIAttribute) Ref<XUIMiniCard> miniCard;
    MARKED(SafeUIAttribute) Ref<XUICardInfoTypeA> cardInfo; ///< beside the card
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockFurtherRewards;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockEntriesHeader;
    std::vector<Ref<XUIPanelLeaderboardEntryItem>> rows; ///< the last one is the player's

protected:
    void WhenBound() override;

private:
    void ShowReward(const EventItem* event);
    void ShowPointBooster(const std::string& booster) const;
    Task<> FetchRows(LiveEvent event);
    void ShowRows(const EventItem& event, const MetaLB& board);
    void HideRows();

    Setup setup;
    bool isOver = false; ///< the event, when its reward was shown
    std::int32_t playerRank = -1;
    double nextTry = 0; ///< in unscaled time
    TaskHandle fetching;
};
