/*
 * Builds a row of tabs in a grid and keeps track of the active one. Setup makes a button and a
 * column for each ID, and nothing is highlighted until SelectTab or HighlightTab is called.
 * SelectTab highlights and then tells the owner, while HighlightTab changes the look alone. The
 * other methods look a tab up by its ID and do nothing, or return an empty result, if there is
 * none.
 */
#include "ui/widgets/options/XUITabBar.h"

#include "flow/menus/MenuController.h"
#include "ui/framework/controls/UIButton.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/render/UIAtlas.h"

namespace
{

constexpr float widthWithoutName = 0.6f;

} // namespace

void XUITabBar::Setup(const std::vector<int>& tabIDs, XUITabButton::Style style, Callback<void(int tabID)> onClick, Options options)
{
    onClickDelegate = std::move(onClick);
    const UIPrefabContainer* prefabs = MenuController::uiPrefabs();
    auto& grid = GetSceneObject().RequireComponent<UIGrid>();
    const int count = int(tabIDs.size());
    const auto get = [](const auto& list, int index) {
        // Beyond the end of a list, or for a negative index, it returns an empty value. So there
        // may be fewer names or images than tabs.
        return index >= 0 && index < int(list.size()) ? list[std::size_t(index)] : typename std::decay_t<decltype(list)>::value_type();
    };

    std::vector<bool> hasName;
    bool hasAnyImage = false;
    for (int i = 0; i < count; ++i) {
        const int tabID = tabIDs[std::size_t(i)];
        // For the tab IDs 4 and 7, the option picks names and images 4 and 7; without it they are
        // 0 and 1.
        const int index = options.useIDasNameAndImageIndex ? tabID : i;
        const std::string name = get(buttonNames, index);
        UIAtlasSprite* image = get(buttonImages, index);
        hasName.push_back(!name.empty());
        hasAnyImage |= image != nullptr;

        auto& tab = Make<XUITabButton>(*prefabs->prefabTabButton, GetTransform());
        using enum XUITabButton::Position;
        // The first test wins, so a tab that is alone counts as Left.
        tab.Setup(*this, i, tabID, style, i == 0 ? Left : i == count - 1 ? Right : Middle);
        tab.GetUIButton().SetMargin({i > 0 ? -1 : 0, i < count - 1 ? -1 : 0, 0, 0}); // Neighbours share their outline.
        tab.ShowName(name);
        tab.SetImage(image);
        tab.Show(false);
        tabButtons.emplace_back(&tab);
    }

    // Narrow columns need the option, an image somewhere and a name somewhere. If no tab has a
    // name there is nothing to make room for, and all keep the same width.
    const bool isIrregular = options.useIrregularWidths && hasAnyImage && std::ranges::find(hasName, true) != hasName.end();
    std::vector<UIGridColumn> columns(tabIDs.size());
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (isIrregular && !hasName[i])
            columns[i].width.value = widthWithoutName;
    grid.SetColumnDefinitions(columns);
}

void XUITabBar::SelectTab(int tabID, bool force)
{
    if (tabID == activeTabID && !force)
        return;
    // Highlights before the owner is told, so that the handler already finds the new tab active.
    // The force is passed on, as HighlightTab makes the same check and would otherwise skip the
    // repaint.
    HighlightTab(tabID, force);
    if (const auto action = onClickDelegate)
        action(tabID);
}

void XUITabBar::HighlightTab(int tabID, bool force)
{
    if (tabID == activeTabID && !force)
        return;
    activeTabID = tabID;
    // Goes through all tabs, which also turns off the one that was active. An ID that isn't in the
    // bar leaves none highlighted.
    for (const Ref<XUITabButton>& tab : tabButtons)
        tab->Show(tab->GetID() == tabID);
}

XUITabButton* XUITabBar::Find(int tabID) const
{
    const auto found = std::ranges::find_if(tabButtons, [tabID](const Ref<XUITabButton>& tab) { return tab && tab->GetID() == tabID; });
    return found == tabButtons.end() ? nullptr : found->Get();
}

UIButton* XUITabBar::GetTabButtonUI(int tabID) const
{
    const XUITabButton* tab = Find(tabID);
    return tab ? &tab->GetUIButton() : nullptr;
}

UIElement::VisibilityType XUITabBar::GetTabButtonVisibility(int tabID) const
{
    const UIButton* button = GetTabButtonUI(tabID);
    // A tab that doesn't exist counts as hidden, so callers needn't check for it first.
    return button ? button->GetVisibility() : UIElement::VisibilityType::Hidden;
}

void XUITabBar::SetTabButtonVisibility(int tabID, UIElement::VisibilityType visibility)
{
    SafeUI::SetVisibility(GetTabButtonUI(tabID), visibility);
    // Whatever the new visibility is, the active tab is forgotten, so the next SelectTab for it
    // goes through without force. Its highlight isn't touched here.
    if (tabID == activeTabID)
        activeTabID = -1;
}

void XUITabBar::SetTabButtonName(int tabID, const std::string& name)
{
    if (XUITabButton* tab = Find(tabID))
        tab->ShowName(name);
}

void XUITabBar::ShowTabButtonNotification(int tabID, bool hasPending, XUINotifyIcon::Badge badge)
{
    // A tab may come without an icon, and is then passed over.
    if (const XUITabButton* tab = Find(tabID); tab && tab->GetNotifyIcon())
        tab->GetNotifyIcon()->Show(hasPending, badge);
}

void XUITabBar::ShowTabButtonNotification(int tabID, int pendingCount, XUINotifyIcon::Badge badge)
{
    if (const XUITabButton* tab = Find(tabID); tab && tab->GetNotifyIcon())
        tab->GetNotifyIcon()->Show(pendingCount, badge, XUINotifyIcon::ShowOptions{});
}

void XUITabBar::RemoveTabButtonNotification(int tabID)
{
    if (const XUITabButton* tab = Find(tabID); tab && tab->GetNotifyIcon())
        tab->GetNotifyIcon()->Hide(false);
}

#include "ui/widgets/options/XUITabBar.described.h"
