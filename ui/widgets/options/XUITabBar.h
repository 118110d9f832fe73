// XUITabBar.h: a row of tabs, one of which is active.
//
//     tabs->Setup({0, 1, 2}, XUITabButton::Style::Primary, Bind<&ChallengeScreen::ShowPage>(this));
//     tabs->SelectTab(0, true);
#pragma once

#include "engine/Callback.h"
#include "ui/framework/element/UIElement.h"
#include "ui/widgets/options/XUITabButton.h"

/// Stands beside a UIGrid, which gets a column for each tab. What concerns a tab that there isn't does nothing.
class XUITabBar final : public Widget
{
    REFLECTED_OBJECT(XUITabBar)

public:
    struct Options {
        bool useIrregularWidths = false;       ///< tabs that only have an image are narrower, if others have a name
        bool useIDasNameAndImageIndex = false; ///< otherwise names and images belong to the places in the bar
    };
    /// Once for each bar. No tab is active yet.
    void Setup(const std::vector<int>& tabIDs, XUITabButton::Style style, Callback<void(int tabID)> onClick, Options options);
    void Setup(const std::vector<int>& tabIDs, XUITabButton::Style style, Callback<void(int tabID)> onClick)
    {
        Setup(tabIDs, style, std::move(onClick), {});
    }

    /// As if the player had touched it. Nothing happens if it's active already, unless that is forced.
    void SelectTab(int tabID, bool force);
    /// As SelectTab, but nobody is told.
    void HighlightTab(int tabID, bool force);
    /// -1 if none is.
    int GetActiveTabID() const { return activeTabID; }

    /// Null if there is none.
    UIButton* GetTabButtonUI(int tabID) const;
    /// Hidden if there is none.
    UIElement::VisibilityType GetTabButtonVisibility(int tabID) const;
    /// It isn't active any more, whatever it was.
    void SetTabButtonVisibility(int tabID, UIElement::VisibilityType visibility);
    void SetTabButtonName(int tabID, const std::string& name);
    void ShowTabButtonNotification(int tabID, bool hasPending, XUINotifyIcon::Badge badge);
    void ShowTabButtonNotification(int tabID, int pendingCount, XUINotifyIcon::Badge badge);
    void RemoveTabButtonNotification(int tabID);

    std::vector<std::string> buttonNames; ///< keys of texts
    MARKED(SafeUIAttribute) std::vector<Ref<UIAtlasSprite>> buttonImages;

private:
    XUITabButton* Find(int tabID) const;

    std::vector<Ref<XUITabButton>> tabButtons;
    int activeTabID = -1;
    Callback<void(int tabID)> onClickDelegate;
};
