// UIStackPanel.h: a panel whose children stand in a column or a row.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/panels/UIPanel.h"

class UIDragControl;

class UIStackPanel final : public UIPanel
{
    REFLECTED_OBJECT(UIStackPanel)

public:
    enum class OrientationType : std::uint8_t { Horizontal, Vertical };

    CALLABLE OrientationType GetOrientation() const { return orientation; }
    CALLABLE void SetOrientation(OrientationType value) { Change(orientation, value, UIProperty::Orientation); }
    /// Whether each child is a page of the scroll viewer that holds the panel, as large as its window.
    CALLABLE bool GetPaginate() const { return paginate; }
    CALLABLE void SetPaginate(bool value) { Change(paginate, value, UIProperty::Paginate); }
    /// Whether a child can be moved to another place by the UIDragControl that it is, or that moves it.
    CALLABLE bool GetDragToReorder() const { return dragToReorder; }
    CALLABLE void SetDragToReorder(bool value) { Change(dragToReorder, value, UIProperty::DragToReorder); }
    /// A child was let go at another place than its own.
    TRANSIENT Event<void()> onReordered;

    void EachFrame() override;
    void ForceUpdate() override { EachFrame(); }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;

    OrientationType orientation = OrientationType::Vertical;
    bool paginate = false;
    bool dragToReorder = false;

private:
    void OnPaginationChanged();
    /// The other children ease out of the way of a dragged one, and back.
    void MakeWay(int draggedIndex);
    void MoveChild(int from, int to);

    static const UIPropertyHandlers<UIStackPanel> propertyHandlers;

    TRANSIENT Ref<UIDragControl> observedDragControl; ///< the last one that was dragged in this interface
    TRANSIENT bool checkForReorder = false;           ///< it hasn't been seen to end yet
    TRANSIENT int newChildIndex = -1;                 ///< where the dragged child would come to if it were let go now; -1 if there is none
};
