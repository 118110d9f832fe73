// XUISelectFirstScrollHelper.h: chooses one of the equally large items of a scroll viewer.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIGrid;
class UIScrollViewer;
class UIStackPanel;

/// Each item has a text, its user data, in the order of the stack panel.
class XUISelectFirstScrollHelper final : public Widget
{
    REFLECTED_OBJECT(XUISelectFirstScrollHelper)

public:
    using OnSelect = Callback<void(const std::string& userData)>;

    /// With clampSelectionToOrigin, the callback is told which item has come to rest at the beginning, and selects it if it agrees.
    void Initialise(std::vector<std::string> list, OnSelect onSelect, const std::string& selectUserData);
    void SetDataList(std::vector<std::string> list) { userDataList = std::move(list); }
    /// Scrolls there. Nothing happens if no item has that text.
    void SelectItem(const std::string& userData) { selectionPending = userData; }
    const std::string& GetSelectedItem() const { return selectedID; }
    /// Whether that item lies before the selected one.
    bool IsLeftOrRight(const std::string& newUserData) const { return FindIndex(newUserData) < selectedIndex; }

    bool isVertical = true;
    bool clampSelectionToOrigin = false; ///< the selected item is the first that shows, otherwise it is in the middle
    MARKED(SafeUIAttribute) Ref<UIScrollViewer> uiScrollViewer;
    MARKED(SafeUIAttribute) Ref<UIStackPanel> uiStackPanel;
    Ref<UIGrid> uiGridLayout; ///< around the panel. Its second row, or column, is free and lets the last item get to the beginning
    MARKED(SafeUIAttribute) Ref<UIElement> uiSelectedHighlight;
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderFaderLeftTop; ///< hide the ends while there is more
    MARKED(SafeUIAttribute) Ref<UIBorder> uiBorderFaderRightBottom;

    void EachFrame() override;
    void EachFrameLate() override;

private:
    /// -1 if there is none.
    int FindIndex(const std::string& userData) const;
    /// Whether the sizes are known.
    bool Measure();
    void SetSpacer(float length);
    /// From the beginning of the content, in scaled units.
    void ScrollTo(float distance);
    void Rest();

    std::vector<std::string> userDataList;
    OnSelect selectDel;
    int selectedIndex = -1;
    std::string selectionPending;
    std::string selectedID;
    float viewerSize = 0;    ///< along the axis, in scaled units, as the next one
    float panelItemSize = 0; ///< 0 until it's known
    bool isPlaced = false;   ///< the selected item is, or will be, where it belongs
};
