#include "frontend/boards/RowsInView.h"

#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/widgets/panels/ListedRows.h"

namespace
{

/// From the upper edge of what the viewer scrolls.
float GetPlace(const UIElement& row, const UIScrollViewer& viewer)
{
    float place = 0;
    for (const UIElement* each = &row; each && each->GetParent() != &viewer; each = each->GetParent())
        place += each->GetFinalRect().y;
    return place;
}

} // namespace

void RowsInView::Update(const UIScrollViewer& viewer, std::initializer_list<const ListedRows*> lists)
{
    const Vector2 newPosition = viewer.GetScrollPosition();
    const Rect newArea = viewer.GetFinalRect();
    if (newPosition != position || newArea != area)
        framesToLook = std::max(framesToLook, 1);
    if (framesToLook <= 0)
        return;
    --framesToLook;
    position = newPosition;
    area = newArea;
    for (const ListedRows* rows : lists)
        for (std::size_t i = 0; i < rows->GetCount(); ++i) {
            const SceneObject& row = rows->GetRow<Widget>(i).GetSceneObject();
            const auto& element = row.RequireComponent<UIElement>();
            const float height = element.GetFinalRect().height;
            const float top = GetPlace(element, viewer) + position.y;
            const bool isInView = top < area.height + height && top + 2 * height > 0; // The next one is ready, too.
            SceneObject& content = row.GetTransform().GetChildren().front()->GetSceneObject();
            if (content.IsActiveSelf() != isInView)
                content.SetActive(isInView);
        }
}
