// Measuring, arranging and rendering one element.

#include "engine/Log.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"

namespace
{

// Each side is taken by itself, so the result can be neither of the two: {3, 8} and {5, 2} give
// {3, 2}.
Size Smaller(Size a, Size b)
{
    return {std::min(a.width, b.width), std::min(a.height, b.height)};
}

Size Larger(Size a, Size b)
{
    return {std::max(a.width, b.width), std::max(a.height, b.height)};
}

/// What is left of the size, at least nothing.
Size Shrink(Size size, Size by)
{
    return Larger({size.width - by.width, size.height - by.height}, {});
}

/// What a class of elements throws costs that element alone: the pass goes on.
template<class Override>
void Guard(const UIElement& element, Override override)
{
    try {
        override();
    } catch (...) {
        Log::Exception(element.GetName());
    }
}

} // namespace

const UIRoot* UIElement::AsRoot() const
{
    // Type objects are compared by identity, so a class derived from UIRoot that has a type of its
    // own gives null here.
    return &GetType() == reflect::TypeOf<UIRoot>() ? static_cast<const UIRoot*>(this) : nullptr;
}

// ---- Measuring

Size UIElement::ComputeMarginSize() const
{
    const Size size = marginMode == MarginModeType::Integer
                          ? Size{float(margin.GetHorizontal()), float(margin.GetVertical())}
                          : Size{marginFloat.x + marginFloat.GetRight(), marginFloat.y + marginFloat.GetTop()};
    return size * UIManager::GetDefinitionScalar();
}

// NaN as width or height means that none is set, which leaves the range from 0 to infinity; a set
// one closes the range to itself. The minimum is applied last and wins: width 100 with maximum 80
// gives 80 for both limits, but 90 if the minimum is 90.
void UIElement::ComputeLimits()
{
    const UIRoot* self = AsRoot();
    // A root in 3D or passthrough keeps its limits unscaled.
    const float scalar = self && (self->GetIs3DUI() || self->GetPassthrough()) ? 1 : UIManager::GetDefinitionScalar();
    const Size minimum{minWidth, minHeight};
    const Size maximum{maxWidth, maxHeight};
    const Size least{std::isnan(width) ? 0 : width, std::isnan(height) ? 0 : height};
    const Size most{std::isnan(width) ? INFINITY : width, std::isnan(height) ? INFINITY : height};
    limits = {Larger(Smaller(maximum, least), minimum) * scalar, Larger(Smaller(maximum, most), minimum) * scalar};
}

void UIElement::Measure(Size available)
{
    const bool changed = available != previousAvailableSize;
    if (visibility == VisibilityType::Collapsed) {
        LeaveQueue(Pass::Measure);
        // The new size is stored without measuring, so a later call with the same size would see
        // no change. The flag makes that call measure after all.
        if (changed) {
            previousAvailableSize = available;
            WriteFlag(CoreFlags::MeasureDirty, true);
        }
        return;
    }
    if (!changed && !ReadFlag(CoreFlags::MeasureDirty) && !ReadFlag(CoreFlags::NeverMeasured))
        return;
    // The rect from the parent may stay the same while desired size or limits change; without
    // this, Arrange would return early.
    InvalidateArrange();
    const Size oldDesiredSize = desiredSize;
    WriteFlag(CoreFlags::NeverMeasured, false);
    MeasureCore(available);
    previousAvailableSize = available;
    // Cleared only after MeasureCore, so a request raised meanwhile, such as by a child whose
    // desired size changed, doesn't leave this element dirty.
    WriteFlag(CoreFlags::MeasureDirty, false);
    LeaveQueue(Pass::Measure);
    if (desiredSize != oldDesiredSize && parent)
        parent->OnChildDesiredSizeChanged(*this);
}

// Example for one side: 100 available, margins 20 and a maximum of 60 offer 60 to MeasureOverride.
// If it returns 90, unclippedDesiredSize is 90, the size is cut to 60, and desiredSize is 80 with
// margins. As 80 differs from 90 + 20, the element counts as clipped.
void UIElement::MeasureCore(Size available)
{
    const Size margins = ComputeMarginSize();
    ComputeLimits();
    const Size space = Larger(limits.minimum, Smaller(Shrink(available, margins), limits.maximum));
    Size size;
    Guard(*this, [&] { size = MeasureOverride(space); });
    size = unclippedDesiredSize = Larger(size, limits.minimum);
    size = Smaller(size, limits.maximum);
    size = Smaller({size.width + margins.width, size.height + margins.height}, available);
    clipped = size != Size{unclippedDesiredSize.width + margins.width, unclippedDesiredSize.height + margins.height};
    // Negative margins can take the sum below zero.
    desiredSize = Larger(size, {});
}

void UIElement::OnChildDesiredSizeChanged(UIElement& /*child*/)
{
    InvalidateMeasure();
}

// ---- Arranging

void UIElement::Arrange(Rect rect)
{
    if (visibility == VisibilityType::Collapsed) {
        LeaveQueue(Pass::Arrange);
        // As finalRect takes the new rect without arranging, only the flag keeps the next Arrange
        // from returning early.
        if (rect != finalRect) // For when it's shown again.
            WriteFlag(CoreFlags::ArrangeDirty, true);
        finalRect = rect;
        return;
    }
    if (rect == finalRect && !ReadFlag(CoreFlags::ArrangeDirty) && !ReadFlag(CoreFlags::NeverArranged))
        return;
    WriteFlag(CoreFlags::NeverArranged, false);
    ArrangeCore(rect);
    WriteFlag(CoreFlags::ArrangeDirty, false);
    LeaveQueue(Pass::Arrange);
    finalRect = rect;
}

// A clipped element is laid out at its full unclipped size, even if that exceeds the space: 60 of
// space and 90 wanted give 90. The overflow is then placed by the alignment.
void UIElement::ArrangeCore(Rect rect)
{
    const Size margins = ComputeMarginSize();
    const Size space = Shrink({rect.width, rect.height}, margins);
    const Size wanted = clipped ? unclippedDesiredSize : Shrink(desiredSize, margins);
    Size size = Larger(space, wanted);
    if (horizontalAlignment != HorizontalAlignmentType::Stretch)
        size.width = wanted.width;
    if (verticalAlignment != VerticalAlignmentType::Stretch)
        size.height = wanted.height;
    // Stretching ends at the maximum, but never cuts below what is wanted: space 60, wanted 40 and
    // maximum 50 give 50.
    size = Smaller(size, Larger(wanted, limits.maximum));

    const Size oldSize = renderSize;
    const Vector2 oldOffset = renderOffset;
    // Stands as the result if ArrangeOverride throws, since the assignment below then doesn't
    // happen.
    renderSize = size;
    Guard(*this, [&] { renderSize = ArrangeOverride(size); });

    renderOffset = ComputeRenderOffset(rect);
    const bool resized = renderSize != oldSize;
    if (!resized && IsNear(renderOffset, oldOffset))
        return;
    InvalidateIfClipped(InvalidateFlags::Render | InvalidateFlags::RenderRecursive);
    if (resized) {
        InvalidateMesh();
        // Their places count from this element's pivot, which has moved.
        VisitChildren([](UIElement& child) { child.InvalidateRender(); });
        if (GetClipContents()) // They show through another window now.
            InvalidateRenderRecursive();
    }
}

// Moves the element without arranging it again, so the size of the rect must still hold. finalRect
// is updated as well, which lets a later Arrange with the moved rect return early.
void UIElement::MoveFinalRect(Vector2 corner)
{
    finalRect.x = corner.x;
    finalRect.y = corner.y;
    renderOffset = ComputeRenderOffset(finalRect);
    InvalidateIfClipped(InvalidateFlags::Render | InvalidateFlags::RenderRecursive);
}

Vector2 UIElement::ComputeRenderOffset(Rect rect) const
{
    const float scalar = UIManager::GetDefinitionScalar();
    // Scaled integer margins are cut to whole units here, though not in ComputeMarginSize: 3 at a
    // scalar of 1.5 moves the element by 4, not 4.5.
    const Vector2 leading = marginMode == MarginModeType::Integer
                                ? Vector2{std::trunc(margin.left * scalar), std::trunc(margin.top * scalar)}
                                : Vector2{marginFloat.x, marginFloat.y} * scalar;
    return rect.GetMinimum() + leading + ComputeAlignmentOffset(Shrink({rect.width, rect.height}, ComputeMarginSize()));
}

// Free space is negative when the element overflows. With 60 of space and a size of 90, Right
// gives -30 and Center -15, while Stretch stays at 0 and overflows at the far end only. Stretch
// centres an element that its maximum keeps smaller than the space.
Vector2 UIElement::ComputeAlignmentOffset(Size space) const
{
    const float freeWidth = space.width - renderSize.width;
    const float freeHeight = space.height - renderSize.height;
    Vector2 offset;
    if (horizontalAlignment == HorizontalAlignmentType::Right)
        offset.x = freeWidth;
    else if (horizontalAlignment == HorizontalAlignmentType::Center)
        offset.x = freeWidth / 2;
    else if (horizontalAlignment == HorizontalAlignmentType::Stretch)
        offset.x = std::max(freeWidth, 0.f) / 2;
    if (verticalAlignment == VerticalAlignmentType::Bottom)
        offset.y = freeHeight;
    else if (verticalAlignment == VerticalAlignmentType::Center)
        offset.y = freeHeight / 2;
    else if (verticalAlignment == VerticalAlignmentType::Stretch)
        offset.y = std::max(freeHeight, 0.f) / 2;
    return offset;
}

// ---- Rendering

void UIElement::Render()
{
    // The flags stay as they are, so pending work is still marked when the element is rendered
    // again.
    if (visibility != VisibilityType::Visible || !ReadFlag(CoreFlags::ActiveInHierarchy))
        return;
    using enum UIClipper::ClipStatus;
    bool rendersChildren = ReadFlag(CoreFlags::DirtyBelow);
    if (ReadFlag(CoreFlags::RenderDirty)) {
        PlaceObject();
        activeClipStatus = UIClipper::NeedsClipping() ? UIClipper::CalculateClipStatus(*this, UIClipper::GetClipPolygon()) : None;
        // On turning totally clipped, the children are rendered once more so that they take over
        // the status; after that they are skipped. DirtyBelow then stays set until they get their
        // turn.
        rendersChildren = activeClipStatus != Total || previousClipStatus != Total;
    } else {
        activeClipStatus = previousClipStatus;
        rendersChildren = rendersChildren && activeClipStatus != Total;
    }
    if (rendersChildren) {
        // Cleared ahead of RenderOverride, so that a flag raised during it isn't lost.
        WriteFlag(CoreFlags::DirtyBelow, false);
        // The mark goes down one level at a time: each child hands it on when it renders its own
        // children.
        if (ReadFlag(CoreFlags::AllDirtyBelow)) {
            VisitChildren([](UIElement& child) {
                child.WriteFlag(CoreFlags::RenderDirty, true);
                child.WriteFlag(CoreFlags::AllDirtyBelow, true);
            });
            WriteFlag(CoreFlags::AllDirtyBelow, false);
        }
        Guard(*this, [&] { RenderOverride(); });
    }
    if (!ReadFlag(CoreFlags::RenderDirty) && !ReadFlag(CoreFlags::MeshDirty))
        return;
    if (parent && parent->activeClipStatus == Total)
        activeClipStatus = Total;
    // A partly clipped mesh depends on where the clip edge cuts it, so it's rebuilt on each move.
    // An unclipped one that only moved keeps its mesh and needs just its new position.
    if (ReadFlag(CoreFlags::MeshDirty) || activeClipStatus == Partial || activeClipStatus != previousClipStatus) {
        Guard(*this, [&] { BuildMesh(activeClipStatus); });
        previousClipStatus = activeClipStatus;
    }
    WriteFlag(CoreFlags::RenderDirty, false);
    WriteFlag(CoreFlags::MeshDirty, false);
}

// Converts from corners, with y counting down, to the offset between pivots, with y counting up.
// Size 40 with pivot 0.5 at offset 10, in a parent of size 100 with pivot 0.5, gives 10 + 20 - 50
// = -20.
void UIElement::PlaceObject()
{
    const auto fromPivot = [](const UIElement& element) {
        const Vector2 pivot = element.renderTransform.pivot;
        return Vector2{pivot.x * element.renderSize.width, pivot.y * element.renderSize.height};
    };
    Vector2 place = renderOffset + fromPivot(*this) + renderTransform.offset * UIManager::GetDefinitionScalar();
    if (parent)
        place -= fromPivot(*parent);
    const UIRoot* self = AsRoot();
    float depth = GetZIndex();
    if (self)
        depth *= GetTransform().GetWorldScale().z;
    else if (root && root->GetIs3DUI())
        depth *= root->GetZIndexScale() * UIManager::GetDefinitionScalar();
    const Vector3 position{place.x, -place.y, -depth};
    // A root in 3D keeps the position its transform already has; for others an unchanged position
    // isn't written again.
    if (position == prevPosition || (self && self->GetIs3DUI()))
        return;
    GetTransform().SetLocalPosition(position);
    prevPosition = position;
}

void UIElement::ApplyRotation()
{
    const Vector3 rotation = renderTransform.rotation;
    // The angle adds to the rotation about z: 10 and 20 turn it by -30.
    GetTransform().SetLocalRotation(Quaternion::Euler(-rotation.x, -rotation.y, -rotation.z - renderTransform.angle));
}

void UIElement::ApplyScale()
{
    const Vector2 scale = renderTransform.scale;
    // Depth follows the larger of the two scales but never grows beyond 1: {0.5, 0.2} gives 0.5
    // and {2, 3} gives 1.
    GetTransform().SetLocalScale({scale.x, scale.y, std::min(1.f, std::max(scale.x, scale.y))});
}

void UIElement::SkewVertices(Vector2 skew, std::span<Vector3> vertices) const
{
    const Size size = GetRenderSize();
    // Avoids dividing by zero below.
    if (size.width == 0 || size.height == 0)
        return;
    skew = skew * UIManager::GetDefinitionScalar();
    for (Vector3& vertex : vertices) {
        // Both parts are taken before the vertex changes, so the shift in x doesn't feed into y.
        // With height 50 and a scaled skew.x of 10, a vertex at y 25 moves by 5.
        const Vector2 part{vertex.x / size.width, vertex.y / size.height};
        vertex.x += part.y * skew.x;
        vertex.y -= part.x * skew.y;
    }
}

void UIElement::OnCastShadowsChanged(bool cast)
{
    if (auto* renderer = GetSceneObject().GetComponent<Renderer>())
        renderer->SetCastShadows(cast);
}

void UIElement::OnReceiveShadowsChanged(bool receive)
{
    if (auto* renderer = GetSceneObject().GetComponent<Renderer>())
        renderer->receiveShadows = receive;
}

// Empties the meshes of elements below a totally clipped one whose own status isn't Total. Once
// clear is true it holds for the whole branch; a Total element keeps its mesh here, but its
// children find its status through parent.
void UIElement::ForceClearTotallyClipped(bool clear)
{
    if (activeClipStatus != UIClipper::ClipStatus::Total) {
        clear = clear || (parent && parent->activeClipStatus == UIClipper::ClipStatus::Total);
        const auto* filter = clear ? GetSceneObject().GetComponent<MeshFilter>() : nullptr;
        if (filter && filter->mesh)
            filter->mesh->Clear();
    }
    VisitChildren([&](UIElement& child) { child.ForceClearTotallyClipped(clear); });
}
