// XUIPanelLeaderboardEntryItem.h: a place on a leaderboard: who has it, and how much he has.
//
//     rows.Show<XUIPanelLeaderboardEntryItem>(page->topN, *uiStackPanelList, *prefab, &GetKey, [&](auto& row, const MetaLBSlot& slot) {
//         row.Populate({.slot = slot, .position = ++position, .commodityType = board->commodity}, Bind<&Screen::Select>(this));
//     });
//
// The prefab is MenuController::uiPrefabs()->prefabPanelLeaderboardEntryItem, or its small version.
#pragma once

#include "cards/LeaderboardCategory.h"
#include "cards/LeaderboardEventType.h"
#include "cards/ProfileCardsHelper.h"
#include "cards/ThemeManager.h"
#include "engine/Callback.h"
#include "frontend/boards/LeaderboardEntries.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIPanel;
class XUIButtonHelper;
class XUIImageSourceHelper;
class XUIPanelPlayerInfo;
class XUIProfileIcon;
struct PlayerMenuSubject;

class XUIPanelLeaderboardEntryItem final : public Widget
{
    REFLECTED_OBJECT(XUIPanelLeaderboardEntryItem)

public:
    struct Place {
        MetaLBSlot slot = {};
        std::int32_t position = 0; ///< from 1
        LeaderboardCategory category = LeaderboardCategory::Personal;
        std::string commodityType = {}; ///< what counts, by its friendly id. For hidden targets and points also a picture
        LeaderboardEventType eventType = LeaderboardEventType::Unknown;
        ThemeManager::Theme theme = ThemeManager::Theme::Unknown;
        bool addSpacer = false;                                  ///< above it, where places are left out
        bool showMenu = true;                                    ///< what can be done with him
        LoadoutPanelType playerDataType = LoadoutPanelType::PvP; ///< what his profile shows first
    };

    /// Null if there is no such template.
    static XUIPanelLeaderboardEntryItem* Create(UIPanel& uiParent, bool miniVersion = false);

    void Populate(Place place, Callback<void(XUIPanelLeaderboardEntryItem&)> onClick = {});
    const Place& GetPlace() const { return place; }
    /// Whether it's the player's own, or his cartel's. Such a row never looks selected.
    bool GetIsHighlighted() const { return isHighlighted; }
    /// A cartel that is no more.
    bool GetIsDisbanded() const;
    void SetSelected(bool isSelected);
    /// The same as the touch on its button.
    void ShowMenu();

    /// Of equal values, how much later this one was reached than the first, as exactly as it takes to tell it from the row above.
    void ShowTime(ServerTime timeThis, ServerTime timePrevious, ServerTime timeBase);
    /// Below the value. Empty for nothing.
    void PopulateCommodityInfo(const std::string& text);
    void ShowCartelIcon(bool show);
    void SetBackgroundColour(Color colour);
    /// The value takes as much room as it needs.
    void CompressCommodityWidth();

    Ref<XUIButtonHelper> buttonPanel;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonMenu;
    Ref<UIBorder> uiBorderBackground;
    Ref<UIBorder> uiBorderPosition; ///< coloured for the first three
    Ref<UITextBlock> uiTextBlockPosition;
    MARKED(SafeUIAttribute) Ref<XUIProfileIcon> profileIcon;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementCartelIcon; ///< has an ICartelEmblem
    MARKED(SafeUIAttribute) Ref<XUIPanelPlayerInfo> playerInfoUI;
    Ref<UITextBlock> uiTextBlockName; ///< where that doesn't show it
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockMembers;
    Ref<UIElement> uiElementCommodity;
    Ref<UIElement> uiElementCommodityLayout;
    Ref<XUIImageSourceHelper> imageCommodity;
    Ref<UITextBlock> uiTextBlockCommodity;
    Ref<UITextBlock> uiTextBlockCommodityInfo;
    Ref<UIElement> uiElementSelected;
    MARKED(SafeUIAttribute) Ref<UIElement> uiElementGlow;
    bool setCommodityWidth = true;

protected:
    void WhenBound() override;

private:
    void ShowPosition();
    void ShowCommodity();
    void ShowPlayer();
    void ShowCartel();
    PlayerMenuSubject GetMenuSubject() const;

    Place place;
    Callback<void(XUIPanelLeaderboardEntryItem&)> onClick;
    bool isHighlighted = false;
};
