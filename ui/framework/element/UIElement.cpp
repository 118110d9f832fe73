/*
 * Stores what is set on an element and works out what has to be done again because of it; the work
 * itself is left to the passes. A changed property goes through NotifyPropertyChanged to the
 * handlers, which call Invalidate or one of the functions behind it. Measuring and arranging wait
 * in queues of the root, whereas rendering and meshes are found by flags that climb through the
 * parents. An element remembers its place in each queue, so that it waits there only once.
 */
#include "ui/framework/element/UIElement.h"

#include "core/LinkedListPool.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

using Flags = UIElement::InvalidateFlags;

namespace
{

constexpr std::uint32_t exclusionBit = 1u << 30;

// True if the two have at least one bit in common.
bool Has(UIElement::InvalidateFlags flags, UIElement::InvalidateFlags wanted)
{
    return static_cast<std::uint32_t>(flags) & static_cast<std::uint32_t>(wanted);
}

} // namespace

// What each property makes stale. Those that only move the element within its parent, such as
// OffsetX, ask the parent to arrange again and spare the element a measure of its own.
const UIPropertyHandlers<UIElement> UIElement::propertyHandlers{
    {UIProperty::Visibility, [](UIElement& element) { element.OnVisibilityChanged(); }},
    {UIProperty::HorizontalAlignment, [](UIElement& element) { element.Invalidate(Flags::Arrange | Flags::Render | Flags::Mesh); }},
    {UIProperty::VerticalAlignment, [](UIElement& element) { element.Invalidate(Flags::Arrange | Flags::Render | Flags::Mesh); }},
    {UIProperty::Dock, [](UIElement& element) { element.Invalidate(Flags::Mesh | Flags::ParentMeasure); }},
    {UIProperty::ZIndex, [](UIElement& element) { element.InvalidateRender(); }},
    {UIProperty::Width, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Mesh); }},
    {UIProperty::Height, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Mesh); }},
    {UIProperty::MarginMode, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Arrange | Flags::Render | Flags::Mesh); }},
    {UIProperty::Margin,
     [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh | Flags::ParentMeasure); }},
    {UIProperty::MarginFloat, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh); }},
    {UIProperty::MinWidth, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Mesh | Flags::ParentArrange); }},
    {UIProperty::MinHeight, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Mesh | Flags::ParentArrange); }},
    {UIProperty::MaxWidth, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Mesh | Flags::ParentArrange); }},
    {UIProperty::MaxHeight, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Mesh | Flags::ParentArrange); }},
    {UIProperty::Row, [](UIElement& element) { element.OnCellChanged(); }},
    {UIProperty::Column, [](UIElement& element) { element.OnCellChanged(); }},
    {UIProperty::RowSpan, [](UIElement& element) { element.OnCellChanged(); }},
    {UIProperty::ColumnSpan, [](UIElement& element) { element.OnCellChanged(); }},
    {UIProperty::ContributeToMeasure, [](UIElement& element) { element.Invalidate(Flags::Measure | Flags::Mesh | Flags::ParentMeasure); }},
    {UIProperty::HorizontalOffset, [](UIElement& element) { element.Invalidate(Flags::Mesh | Flags::ParentArrange); }},
    {UIProperty::VerticalOffset, [](UIElement& element) { element.Invalidate(Flags::Mesh | Flags::ParentArrange); }},
    {UIProperty::OffsetX, [](UIElement& element) { element.Invalidate(Flags::ParentArrange); }},
    {UIProperty::OffsetY, [](UIElement& element) { element.Invalidate(Flags::ParentArrange); }},
    {UIProperty::OffsetXY, [](UIElement& element) { element.Invalidate(Flags::ParentArrange); }},
    {UIProperty::Angle,
     [](UIElement& element) {
         // Turning moves the element and its contents against the edges of whatever clips them.
         // Where nothing does, no pass is asked for here, and ApplyRotation is all that happens.
         element.InvalidateIfClipped(Flags::RenderRecursive);
         element.ApplyRotation();
     }},
    {UIProperty::Rotation,
     [](UIElement& element) {
         element.InvalidateIfClipped(Flags::RenderRecursive);
         element.ApplyRotation();
     }},
    {UIProperty::Pivot, [](UIElement& element) { element.InvalidateRenderRecursive(); }},
    {UIProperty::Scale,
     [](UIElement& element) {
         element.InvalidateIfClipped(Flags::RenderRecursive);
         element.ApplyScale();
         // Unlike a new angle, a new scale has the element rendered again whether or not something
         // clips it.
         element.InvalidateRender();
     }},
    {UIProperty::Offset,
     [](UIElement& element) { element.InvalidateIfClipped(Flags::Render | Flags::RenderRecursive | Flags::ParentMeasure); }},
    {UIProperty::Skew, [](UIElement& element) { element.Invalidate(Flags::Render | Flags::Mesh); }},
    {UIProperty::ClipContents, [](UIElement& element) { element.InvalidateRenderRecursive(); }},
    {UIProperty::ClipMethod, [](UIElement& element) { element.InvalidateRenderRecursive(); }},
};

// ---- Settings

void UIElement::NotifyPropertyChanged(UIProperty property)
{
    PropertyChanged->Call(property, *this);
}

int UIElement::GetZIndex() const
{
    // Gives bit 30 the value of the sign again, as in any plain number of the allowed range. An
    // excluded 5 is stored as 2^30 + 5 and read as 5.
    const auto word = static_cast<std::uint32_t>(zIndex);
    return static_cast<int>(zIndex < 0 ? word | exclusionBit : word & ~exclusionBit);
}

void UIElement::SetZIndex(int value)
{
    if (value == GetZIndex())
        return;
    // Has to be read before the new number overwrites the bit, and is put back afterwards. A value
    // outside the range loses its bit 30 there: 2^30 would be read as 0.
    const bool excluded = IsExcludedFromModalZ();
    zIndex = value;
    SetExcludedFromModalZ(excluded);
    NotifyPropertyChanged(UIProperty::ZIndex);
}

bool UIElement::IsExcludedFromModalZ() const
{
    // In a number of the allowed range, bit 30 equals the sign. If they differ, the element is
    // excluded.
    return bool(static_cast<std::uint32_t>(zIndex) & exclusionBit) != (zIndex < 0);
}

void UIElement::SetExcludedFromModalZ(bool excluded)
{
    const auto word = static_cast<std::uint32_t>(zIndex);
    // To exclude 5 the bit is set, to exclude -1 it's cleared; GetZIndex returns the same number
    // before and after.
    zIndex = static_cast<std::int32_t>(excluded != (zIndex < 0) ? word | exclusionBit : word & ~exclusionBit);
}

void UIElement::SetOffsetXY(Vector2 value)
{
    if (value == GetOffsetXY())
        return;
    offsetX = value.x;
    offsetY = value.y;
    // Raises this property alone, once for both coordinates; listeners for OffsetX or OffsetY hear
    // nothing.
    NotifyPropertyChanged(UIProperty::OffsetXY);
}

void UIElement::SetRowSpan(std::uint16_t value)
{
    Change(rowSpan, std::max<std::uint16_t>(value, 1), UIProperty::RowSpan);
}

void UIElement::SetColumnSpan(std::uint16_t value)
{
    Change(columnSpan, std::max<std::uint16_t>(value, 1), UIProperty::ColumnSpan);
}

void UIElement::SetMinMaxFromScrollViewport(Size viewport)
{
    const bool follows = GetSceneObject().IsActiveSelf() && visibility != VisibilityType::Collapsed;
    // The viewport comes in scaled units, but the limits are settings in layout units: with a
    // scalar of 2, a viewport of 800 by 600 sets 400 by 300.
    const Size size = follows ? viewport * (1 / UIManager::GetDefinitionScalar()) : Size{};
    // Repeated calls with the same viewport must not ask for another measure each time.
    if (size == Size{minWidth, minHeight} && size == Size{maxWidth, maxHeight})
        return;
    minWidth = maxWidth = size.width;
    minHeight = maxHeight = size.height;
    InvalidateMeasure();
}

void UIElement::OnCellChanged()
{
    // Only the parent knows what a cell means, so nothing of the element itself is marked.
    if (parent)
        parent->OnChildCellChanged();
}

// ---- What has to be done again

void UIElement::Queue(Pass pass)
{
    QueueEntry& entry = queueEntries[static_cast<std::size_t>(pass)];
    // The callers have made sure that there is a root. It's stored with the place, because the
    // place is only valid in that root's list.
    if (!entry.holder && ReadFlag(CoreFlags::ActiveInHierarchy))
        entry = {root, LinkedListPool<Ref<UIElement>>::Pop(root->queues[static_cast<std::size_t>(pass)], this)};
}

void UIElement::LeaveQueue(Pass pass)
{
    QueueEntry& entry = queueEntries[static_cast<std::size_t>(pass)];
    // The root may be another one by now; the node has to go back to the list that it came from.
    if (UIRoot* holder = entry.holder) {
        LinkedListPool<Ref<UIElement>>::Push(holder->queues[static_cast<std::size_t>(pass)], entry.place);
        entry = {};
    }
}

void UIElement::Invalidate(InvalidateFlags flags)
{
    if (Has(flags, Flags::Measure))
        InvalidateMeasure();
    if (Has(flags, Flags::Arrange))
        InvalidateArrange();
    if (Has(flags, Flags::Render))
        InvalidateRender();
    if (Has(flags, Flags::RenderRecursive))
        InvalidateRenderRecursive();
    if (Has(flags, Flags::Mesh))
        InvalidateMesh();
    // These flags reach just one level up, and without a parent they have no effect.
    if (UIElement* above = parent) {
        if (Has(flags, Flags::ParentMeasure))
            above->InvalidateMeasure();
        if (Has(flags, Flags::ParentArrange))
            above->InvalidateArrange();
        if (Has(flags, Flags::ParentRender))
            above->InvalidateRender();
    }
}

void UIElement::InvalidateMeasure()
{
    // Marked even if nothing is queued below, because the element is inactive, has no root or was
    // never measured.
    WriteFlag(CoreFlags::MeasureDirty, true);
    if (!ReadFlag(CoreFlags::ActiveInHierarchy)) {
        if (parent) // It takes space there all the same.
            parent->InvalidateMeasure();
    } else if (root && !ReadFlag(CoreFlags::NeverMeasured)) {
        Queue(Pass::Measure);
        root->RequireUpdate();
    }
}

void UIElement::InvalidateArrange()
{
    WriteFlag(CoreFlags::ArrangeDirty, true);
    if (root && !ReadFlag(CoreFlags::NeverArranged)) {
        Queue(Pass::Arrange);
        root->RequireUpdate();
    }
}

void UIElement::MarkAbove()
{
    // Whatever stands above a marked element has been marked already, so the climb can end there.
    // If many elements of one panel change, the first marks the way to the top and the others stop
    // at the panel at the latest.
    for (UIElement* above = parent; above && !above->ReadFlag(CoreFlags::DirtyBelow); above = above->parent)
        above->WriteFlag(CoreFlags::DirtyBelow, true);
}

void UIElement::InvalidateRender()
{
    WriteFlag(CoreFlags::RenderDirty, true);
    // Rendering has no queue. Without the marks above it, the pass wouldn't find its way down to
    // this element.
    MarkAbove();
    if (root)
        root->RequireUpdate();
}

void UIElement::InvalidateMesh()
{
    if (HasMesh()) {
        WriteFlag(CoreFlags::MeshDirty, true);
        MarkAbove();
    }
    if (root)
        root->RequireUpdate();
}

void UIElement::InvalidateRenderRecursive()
{
    WriteFlag(CoreFlags::AllDirtyBelow, true);
    // The flag for the contents takes effect only when the element itself is rendered, so that has
    // to be asked for as well.
    InvalidateRender();
}

void UIElement::InvalidateIfClipped(InvalidateFlags flags)
{
    for (UIElement* above = parent; above; above = above->parent) {
        if (above->GetClipContents()) {
            Invalidate(flags);
            return;
        }
        // A root that lays itself out and lets things pass through ends the search, so clipping
        // further up doesn't count. Whether it clips by itself was asked just before.
        const auto* aboveRoot = CastTo<UIRoot>(above);
        if (aboveRoot && aboveRoot->root == aboveRoot && aboveRoot->GetPassthrough())
            break;
    }
    // Nothing clips, so the remaining flags are dropped: a new offset then neither renders the
    // contents again nor has the parent measured.
    if (Has(flags, Flags::Render))
        InvalidateRender();
}

void UIElement::InvalidateRecursive(InvalidateFlags flags, bool refreshRelationships)
{
    // Goes by the scene objects instead of the lists of children, and so also reaches elements
    // that aren't listed yet. Each is invalidated before its refresh, which means that flags for
    // the parent go to the one it had so far.
    VisitElements(GetSceneObject(), [&](UIElement& element) {
        element.Invalidate(flags);
        if (refreshRelationships)
            element.RefreshParentChildRelationships();
    });
}

void UIElement::ForceCleanup()
{
    // There is nothing to give back in this class. It marks the whole subtree, so that what
    // derived classes give up is built again.
    InvalidateRecursive(Flags::Render | Flags::Mesh);
}

#include "ui/framework/element/UIElement.described.h"
