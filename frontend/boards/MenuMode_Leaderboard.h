// MenuMode_Leaderboard.h: the leaderboards of players and of cartels, and beside them who has won the last season. It also shows the board
// of an event:
//
//     MenuController::TransitionToMode(MenuModes::leaderboard, EventRequest{.event = event});
#pragma once

#include "cards/LeaderboardCategory.h"
#include "flow/menus/MenuMode.h"
#include "server/ServerTime.h"
#include "ui/widgets/panels/ListedRows.h"

class UIImage;
class UIPanel;
class UITextBlock;
class XUIBoardEntries;
class XUIBoardWinner;
class XUIButtonHelper;
class XUIButtonSecondaryA;
class XUIPanelLeaderboardEntryItem;
class XUIPanelReward3D;
class XUIRemoteImageLoader;
struct EventItem;
struct LeaderboardItem;
struct MetaLB;

class UIElementCollection_Leaderboard final : public UIElementCollection
{
    REFLECTED_OBJECT(UIElementCollection_Leaderboard)

public:
    Ref<UIElement> uiElementBoards;                         ///< the next one
    std::vector<Ref<XUIButtonSecondaryA>> buttonBoards;     ///< those of the category. There are no more boards than buttons
    std::vector<Ref<XUIButtonSecondaryA>> buttonCategories; ///< of players, of cartels
    Ref<UITextBlock> uiTextBlockEntriesHeaderGroup;         ///< what the columns are
    Ref<XUIBoardEntries> entries;
    Ref<UITextBlock> uiTextBlockBoardPrompt; ///< why there is nothing
    Ref<XUIButtonHelper> buttonEntriesMe;
    Ref<XUIButtonHelper> buttonEntriesTop;
    Ref<XUIButtonHelper> buttonEntriesRefresh;
    Ref<XUIBoardWinner> winner;

    // Of events that reward places.
    Ref<UIElement> uiElementRewards;
    Ref<UIPanel> uiStackPanelRewards;
    Ref<UIImage> uiImageRewardBkgnd;
    Ref<XUIPanelReward3D> firstReward;
    Ref<UITextBlock> uiTextBlockFurtherRewards;
};

/// In the screen's template.
class MenuMode_ElementCollection_Leaderboard final : public MenuMode_ElementCollectionBase
{
    REFLECTED_OBJECT(MenuMode_ElementCollection_Leaderboard)

public:
    UIElementCollection* GetElements() override { return &elements; }
    UIElementCollection_Leaderboard elements;
};

class MenuMode_Leaderboard final : public MenuModeWith<UIElementCollection_Leaderboard>
{
public:
    /// Which the player has looked at last. Who leads him here may set it before.
    static inline Global<LeaderboardCategory> activeCategory = LeaderboardCategory::Personal;

    const UIElementCollection_Leaderboard& Elements() const { return elements; }
    void ShowCategory(LeaderboardCategory category);
    /// Nothing happens if there is no such button. A load that still goes on ends.
    void ShowBoard(std::size_t button);
    /// Asks the server again.
    void Refresh();
    bool IsLoading() const { return load.IsRunning(); }

    void Awake() override;
    void Begin(int prevMode) override;
    void Update() override;
    void End(int nextMode) override;
    void Shutdown() override;

protected:
    std::vector<std::string> DoEnumerateAssets() const override;

private:
    void ShowBoards();
    void Populate();
    Task<> LoadBoard(std::shared_ptr<const LeaderboardItem> shown);
    Task<> LoadEvent(std::shared_ptr<const EventItem> shown);
    void ShowEntries(const MetaLB* page, const std::string& commodity, bool isTouchable);
    void ShowLastWinner();
    void ShowRewards(std::int32_t rank);
    void OnClickEntryPanel(XUIPanelLeaderboardEntryItem& row);
    void ShowTimeLeft();
    LeaderboardCategory GetDisplayCategory() const;
    void Leave();

    std::shared_ptr<const EventItem> eventItem; ///< null while it shows the boards
    std::vector<std::shared_ptr<const LeaderboardItem>> boards;
    std::shared_ptr<const LeaderboardItem> board; ///< null if there is none
    std::shared_ptr<const MetaLB> lastSeason;
    bool showsLastSeason = false; ///< and nobody whom the player has touched
    TaskHandle load;
    ListedRows rewards;
    std::shared_ptr<XUIRemoteImageLoader> imageRewardLoader;
    std::int64_t shownSecond = -1;
    ServerTime shownSeason; ///< its start, of the board
};
