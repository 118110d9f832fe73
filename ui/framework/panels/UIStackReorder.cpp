// How the children of a stack are put in order by dragging them.

#include "ui/framework/controls/UIDragControl.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

/// Along the stack, in scaled units. The offset that children are given after the layout is in layout units.
struct Axis {
    bool vertical;

    float Of(Vector2 vector) const { return vertical ? vector.y : vector.x; }
    Vector2 With(Vector2 vector, float value) const { return vertical ? Vector2{vector.x, value} : Vector2{value, vector.y}; }

    float GetSize(const UIElement& child) const { return vertical ? child.GetRenderSize().height : child.GetRenderSize().width; }
    float GetSlot(const UIElement& child) const { return vertical ? child.GetFinalRect().y : child.GetFinalRect().x; }
    float GetLength(const UIElement& child) const { return vertical ? child.GetFinalRect().height : child.GetFinalRect().width; }
    float GetPlace(const UIElement& child) const { return Of(child.GetRenderOffset()); }
    // Where the child is seen, with the offset that dragging or easing gave it. GetPlace leaves
    // this offset out.
    float GetShownPlace(const UIElement& child) const { return GetPlace(child) + Of(child.GetOffset()) * UIManager::GetDefinitionScalar(); }
    float GetMiddle(const UIElement& child) const { return GetPlace(child) + GetSize(child) / 2; }
    float GetMargin(const UIElement& child, bool trailing) const
    {
        const RectOffset margin = child.GetMargin();
        const int side = vertical ? (trailing ? margin.bottom : margin.top) : (trailing ? margin.right : margin.left);
        return float(side) * UIManager::GetDefinitionScalar();
    }
};

} // namespace

// While a drag goes on, MakeWay works out in each call where the child would land. The first call
// that finds no drag control any more uses the result of the call before it to move the child.
void UIStackPanel::EachFrame()
{
    if (!dragToReorder || !GetRoot())
        return;
    auto* control = CastTo<UIDragControl>(GetRoot()->GetInputControl());
    if (control) {
        checkForReorder = true;
        observedDragControl = control;
    }
    // The remembered control still names its target after the input has let go of it. A target
    // that isn't in this stack gives the index -1, and nothing moves.
    UIElement* dragged = observedDragControl ? &observedDragControl->GetDragTarget() : nullptr;
    const auto place = std::find(children.begin(), children.end(), dragged);
    const int index = dragged && place != children.end() ? int(place - children.begin()) : -1;
    // Must come before newChildIndex is reset below, as it still holds the place from the last
    // call. The list may have become shorter since then, hence the limit.
    if (!control && checkForReorder && index >= 0 && newChildIndex >= 0) {
        MoveChild(index, std::min(newChildIndex, int(children.size()) - 1));
        checkForReorder = false;
        return;
    }
    // Starts from the child's own place, which MakeWay lowers or raises. It also runs after the
    // drag, and so the others ease back.
    newChildIndex = index;
    if (index >= 0)
        MakeWay(index);
}

void UIStackPanel::MakeWay(int draggedIndex)
{
    const Axis axis{orientation == OrientationType::Vertical};
    const UIElement& dragged = *children[std::size_t(draggedIndex)];
    const float begin = axis.GetShownPlace(dragged);
    const float size = axis.GetSize(dragged);
    // The part of the remaining way that is covered now. A delta time of 0.02 gives 0.2, and from
    // 0.1 on the cap keeps the child from overshooting.
    const float step = std::min(UIManager::GetDeltaTime() * 10, 1.f);
    int index = -1;
    VisitChildren([&](UIElement& child) {
        ++index;
        float way = 0;
        // Compares with the middle of the child's place in the layout, not of where it is shown,
        // so making way doesn't change the outcome. Take three children of 50 at 0, 50 and 100,
        // without margins: the first, dragged to 60, ends at 110. That is past the middle at 75
        // but not the one at 125, so its new index is 1.
        if (index < draggedIndex && begin < axis.GetMiddle(child)) {
            newChildIndex = std::min(newChildIndex, index);
            way = size + axis.GetMargin(dragged, true);
        } else if (index > draggedIndex && begin + size > axis.GetMiddle(child)) {
            newChildIndex = std::max(newChildIndex, index);
            way = -size - axis.GetMargin(dragged, false);
        }
        const Vector2 target = axis.With({}, way / UIManager::GetDefinitionScalar());
        // The dragged child's offset isn't eased here, and children that have arrived needn't be
        // drawn anew.
        if (&child == &dragged || child.GetOffset() == target)
            return;
        child.SetOffset(Lerp(child.GetOffset(), target, step));
        child.InvalidateRecursive(InvalidateFlags::Render);
    });
}

// Needs observedDragControl to be set, which holds when the caller has found the dragged child.
// Moving from 0 to 2 turns A, B, C, D into B, C, A, D, and equal indices change nothing.
void UIStackPanel::MoveChild(int from, int to)
{
    const auto first = children.begin();
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);

    // All are still shown where they were, and find to their new places from there.
    const Axis axis{orientation == OrientationType::Vertical};
    // Adds up the lengths in the new order, as ArrangeOverride will. A child keeps its distance
    // from the start of its slot, and its offset becomes what lies between the new place and where
    // it is shown. Say two children of 50 have swapped, at a scalar of 1: the one dragged from 0
    // to 60 now belongs at 50 and gets the offset 10.
    float slot = 0;
    VisitChildren([&](UIElement& child) {
        const float place = slot + axis.GetPlace(child) - axis.GetSlot(child);
        child.SetOffset(axis.With(child.GetOffset(), (axis.GetShownPlace(child) - place) / UIManager::GetDefinitionScalar()));
        slot += axis.GetLength(child);
    });
    // The former offset counted from the slot that the child has left, so the control is given the
    // new one.
    observedDragControl->SetReleaseOffset(observedDragControl->GetDragTarget().GetOffset());
    InvalidateMeasure();
    if (from != to)
        onReordered.Broadcast("onReordered");
}
