/*
 * Scrolls one child by way of three positions: targetPos is where the content should go,
 * currentPos is drawn towards it within the limits, and scrollPosition is what is shown and moves
 * the child. Measuring decides on the bars; arranging sets the viewport and the extent, which
 * UpdateViewExtents must turn into bounds before ClampPos reads them. Touches change targetPos and
 * velocity while the viewer has the focus; afterwards EachFrame lets it roll, snap and ease back.
 * x grows to the right, but y is 0 at the top and negative further down.
 */
#include "ui/framework/controls/UIScrollViewer.h"

#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/render/UIAtlas.h"

using Flags = UIElement::InvalidateFlags;

namespace
{

/// For what changes the room that the bars take.
void Renew(UIScrollViewer& viewer)
{
    viewer.Invalidate(Flags::Measure | Flags::Render | Flags::Mesh);
}

/// The times that it takes to draw a frame as quickly as is intended.
float CountTicks()
{
    const float delta = UIManager::GetDeltaTime();
    // A frame of 0.05 seconds at a target rate of 60 counts as 3. Without a target rate the
    // smoothed frame time is the measure, and if no time has passed, nothing moves.
    if (Screen::targetFrameRate >= 1)
        return delta * float(Screen::targetFrameRate);
    const float usual = UIManager::GetSmoothDeltaTime();
    return usual > 0 ? delta / usual : delta > 0 ? 1.f : 0.f;
}

/// Where the place isn't known, the other one.
Vector2 Choose(Vector2 place, Vector2 other)
{
    // Lets a caller leave an axis alone by giving NaN for it: (NaN, -50) with (20, 0) makes (20,
    // -50).
    return {std::isfinite(place.x) ? place.x : other.x, std::isfinite(place.y) ? place.y : other.y};
}

} // namespace

const UIPropertyHandlers<UIScrollViewer> UIScrollViewer::propertyHandlers{
    {UIProperty::VerticalScrollBarVisibility, [](UIScrollViewer& viewer) { viewer.Invalidate(Flags::Measure | Flags::Mesh); }},
    {UIProperty::HorizontalScrollBarVisibility, [](UIScrollViewer& viewer) { viewer.Invalidate(Flags::Measure | Flags::Mesh); }},
    {UIProperty::HorizontalScrollBarLocation,
     [](UIScrollViewer& viewer) { viewer.Invalidate(Flags::Measure | Flags::Arrange | Flags::Mesh); }},
    {UIProperty::Atlas, Renew},
    {UIProperty::VerticalBackground, Renew},
    {UIProperty::VerticalBackgroundAdjust, Renew},
    {UIProperty::VerticalSlider, Renew},
    {UIProperty::VerticalSliderAdjust, Renew},
    {UIProperty::HorizontalBackground, Renew},
    {UIProperty::HorizontalBackgroundAdjust, Renew},
    {UIProperty::HorizontalSlider, Renew},
    {UIProperty::HorizontalSliderAdjust, Renew},
    {UIProperty::PageIndicator, [](UIScrollViewer& viewer) { viewer.InvalidateMesh(); }},
    {UIProperty::PageIndicatorAdjust, [](UIScrollViewer& viewer) { viewer.InvalidateMesh(); }},
    {UIProperty::SnapLocation, [](UIScrollViewer& viewer) { viewer.InvalidateArrange(); }},
    {UIProperty::VerticalLimitMin, [](UIScrollViewer& viewer) { viewer.UpdateViewPosition(); }},
    {UIProperty::VerticalLimitMax, [](UIScrollViewer& viewer) { viewer.UpdateViewPosition(); }},
    {UIProperty::HorizontalLimitMin, [](UIScrollViewer& viewer) { viewer.UpdateViewPosition(); }},
    {UIProperty::HorizontalLimitMax, [](UIScrollViewer& viewer) { viewer.UpdateViewPosition(); }},
    {UIProperty::ScrollPosition, [](UIScrollViewer& viewer) { viewer.InvalidateScrollPosition(); }},
    {UIProperty::Scale, [](UIScrollViewer& viewer) { viewer.InvalidateScrollPosition(); }},
    {UIProperty::Visibility,
     [](UIScrollViewer& viewer) {
         // EachFrame doesn't move a hidden viewer, so an unfinished glide or roll would go on when
         // it's shown again.
         viewer.targetPos = viewer.currentPos;
         viewer.velocity = {};
     }},
};

void UIScrollViewer::SetAtlas(UIAtlas* value)
{
    Change(atlas, value, UIProperty::Atlas);
}

// ---- Its life

void UIScrollViewer::WhenEnabled()
{
    // Has to be asked before the base class enables it. The position is reset only if there was no
    // root yet, not whenever it's switched on again.
    const bool isNew = !GetRoot();
    UIControl::WhenEnabled();
    if (isNew && resetScrollOnEnable)
        currentPos = targetPos = {};
    const Camera* camera = GetRoot() ? GetRoot()->GetCameraUI() : nullptr;
    if (camera && !camera->orthographic)
        clipContents = true;
    EndMouseCapture();
    drawing.WhenEnabled();
}

void UIScrollViewer::WhenDisabled()
{
    drawing.WhenDisabled();
    UIControl::WhenDisabled();
}

void UIScrollViewer::ForceCleanup()
{
    UIControl::ForceCleanup();
    drawing.ForceCleanup();
}

void UIScrollViewer::ReleaseAtlasReferences()
{
    drawing.End();
    Renew(*this);
}

void UIScrollViewer::EachFrame()
{
    // ClampPos reads these bounds, so they come first. While a finger has the viewer, OnDrag moves
    // the content instead.
    UpdateViewExtents();
    if (hasFocus && !UIRoot::HoldsTouch(*this)) // Nobody need have told it, as when the root forgot its touches.
        EndMouseCapture();
    if (!hasFocus && GetIsVisibleInHierarchy())
        UpdateViewPosition();
}

// ---- Layout

Size UIScrollViewer::MeasureOverride(Size available)
{
    using enum ScrollBarVisibilityType;
    if (!child[0])
        return {};
    RecalculateScrollBarSizes();
    showsHorizontalBar = horizontalScrollBarVisibility == Visible;
    showsVerticalBar = verticalScrollBarVisibility == Visible;

    // On an axis that scrolls, the content may be as large as it needs, so it's measured without a
    // bound.
    Size space{ScrollsHorizontally() ? INFINITY : available.width, ScrollsVertically() ? INFINITY : available.height};
    if (ScrollsHorizontally() || ScrollsVertically()) {
        prevChildConstraint = space;
    } else { // What scrolled before keeps its layout.
        space = {std::isinf(prevChildConstraint.width) ? INFINITY : available.width,
                 std::isinf(prevChildConstraint.height) ? INFINITY : available.height};
    }
    const auto measure = [&] {
        child[0]->Measure({space.width - (showsVerticalBar ? verticalScrollBarWidth : 0),
                           space.height - (showsHorizontalBar ? horizontalScrollBarHeight : 0)});
        return child[0]->GetDesiredSize();
    };
    // Automatic bars can be judged only by the size of the content, so it's measured without them
    // first and, if one is needed, again with the room that is left.
    Size content = measure();
    const bool isTooWide = horizontalScrollBarVisibility == Auto && content.width > available.width;
    const bool isTooHigh = verticalScrollBarVisibility == Auto && content.height > available.height;
    if (isTooWide || isTooHigh) {
        showsHorizontalBar = showsHorizontalBar || isTooWide;
        showsVerticalBar = showsVerticalBar || isTooHigh;
        content = measure();
    }
    return {std::min(content.width + (showsVerticalBar ? verticalScrollBarWidth : 0), available.width),
            std::min(content.height + (showsHorizontalBar ? horizontalScrollBarHeight : 0), available.height)};
}

Size UIScrollViewer::ArrangeOverride(Size size)
{
    const Size oldExtent = extentSize;
    if (child[0]) {
        const float right = showsVerticalBar ? verticalScrollBarWidth : 0;
        const float above = showsHorizontalBar ? horizontalScrollBarHeight : 0;
        const bool isAtTop = horizontalScrollBarLocation == ScrollBarLocationType::Top;
        const Size viewport{std::max(size.width - right, 0.f), std::max(size.height - above, 0.f)};
        if (std::exchange(viewportSize, viewport) != viewport && HasPages())
            child[0]->InvalidateArrange();
        extentSize = child[0]->GetDesiredSize();
        // Must come before the corner is computed, as it may change scrollPosition, and after the
        // new viewport and extent are stored, as it clamps by them.
        AdjustPositions(oldExtent);
        const Vector2 corner = GetContentCorner();
        child[0]->Arrange(
            {corner.x, corner.y, std::max(extentSize.width, viewportSize.width), std::max(extentSize.height, viewportSize.height)});
        clipBorder.right = int(right);
        clipBorder.top = isAtTop ? int(above) : 0;
        clipBorder.bottom = isAtTop ? 0 : int(above);
    }
    // Only after the child got its real size: the override changes how far one can scroll, not the
    // layout.
    if (extentSizeOverrideValid)
        extentSize = extentSizeOverride;
    InvalidateRenderRecursive();
    if (drawing.HasBegun() || HasMesh()) // Bars that are no more mustn't be seen.
        WriteFlag(CoreFlags::MeshDirty, true);
    return size;
}

void UIScrollViewer::AdjustPositions(Size oldExtent)
{
    const float scalar = UIManager::GetDefinitionScalar();
    // Positions are in scaled units. When the scalar goes from 1 to 1.5, a position of 200 becomes
    // 300, so the same content stays in view.
    const float factor = arrangedScalar > 0 ? scalar / arrangedScalar : 1;
    arrangedScalar = scalar;
    if (factor != 1) {
        currentPos *= factor;
        targetPos *= factor;
        velocity *= factor;
        Show(scrollPosition * factor);
    }
    UpdateViewExtents();
    // The old extent is converted, too, or a smaller scalar alone would look like less content.
    const bool isSmaller = extentSize.width < oldExtent.width * factor || extentSize.height < oldExtent.height * factor;
    if (isSmaller && !hasFocus) { // Or it would return to a place that is gone, as soon as there is more again.
        const Vector2 clamped = ClampPos(targetPos);
        forceInterp = forceInterp || clamped != targetPos;
        targetPos = clamped;
    }
}

Vector2 UIScrollViewer::GetContentCorner() const
{
    const bool isBelowBar = showsHorizontalBar && horizontalScrollBarLocation == ScrollBarLocationType::Top;
    // Scrolled down by 100, y is -100, and the content's corner is 100 above the window's.
    return {-scrollPosition.x, scrollPosition.y + (isBelowBar ? horizontalScrollBarHeight : 0)};
}

void UIScrollViewer::InvalidateScrollPosition()
{
    if (atlas && HasMesh())
        Invalidate(Flags::Render | Flags::Mesh);
    if (child[0])
        child[0]->MoveFinalRect(GetContentCorner());
}

// ---- Motion

void UIScrollViewer::SetScrollPosition(Vector2 position)
{
    currentPos = targetPos = Choose(position, scrollPosition);
    Show(currentPos);
}

void UIScrollViewer::SetTargetPosition(Vector2 position, bool immediate)
{
    UpdateViewExtents();
    targetPos = Choose(position, targetPos);
    // If not immediate, this only notes the target, and later updates ease towards it. Otherwise
    // it jumps within the limits and shows the result before it returns, which
    // UIDragControl::PushContent relies on.
    forceInterp = !immediate;
    if (!immediate)
        return;
    const Vector2 clamped = ClampPos(targetPos);
    if (ScrollsHorizontally())
        currentPos.x = targetPos.x == 0 ? 0 : clamped.x; // The content's corner is shown whatever the limits are.
    if (ScrollsVertically())
        currentPos.y = targetPos.y == 0 ? 0 : clamped.y;
    UpdateViewPosition();
}

void UIScrollViewer::SetFocusPosition(Vector2 position)
{
    UpdateViewExtents();
    forceInterp = true;
    currentPos = targetPos = Choose(position, targetPos);
}

void UIScrollViewer::SetFocusPositionCentred(Vector2 position, Size size)
{
    // Leaves half of the spare room on either side: something 100 wide at 400 in a window of 300
    // gives 300. In y the sign turns: with the same sizes, -400 gives -300.
    SetFocusPosition(position + Vector2{size.width - viewportSize.width, viewportSize.height - size.height} / 2);
}

void UIScrollViewer::SetChildMinMaxForViewport(UIElement* page) const
{
    if (page)
        page->SetMinMaxFromScrollViewport(viewportSize);
}

void UIScrollViewer::Show(Vector2 position)
{
    Change(scrollPosition, position, UIProperty::ScrollPosition);
}

void UIScrollViewer::UpdateViewExtents()
{
    const Size size = extentSizeOverrideValid ? extentSizeOverride : extentSize;
    // At least the height of the window, so that short content rests at 0 and its lowest position
    // isn't above the top.
    panelMin = {-5000, -std::max(size.height, viewportSize.height)};
    panelMax = {size.width, 0};
}

// Limits of NaN don't count. Without any, content 1000 high in a window of 400 allows y from -600
// to 0. A finger that has moved 100 down widens that to -700 and 100; once it's gone the pull is
// 0, and UpdateViewPosition eases the content back.
Vector2 UIScrollViewer::ClampPos(Vector2 position) const
{
    const auto [width, height] = viewportSize;
    const auto read = [](float limit, float none) { return std::isnan(limit) ? none : limit; };
    // As long as the finger holds it, the content can be pulled beyond its ends.
    const Vector2 way = mouseCaptured ? mouseCapturePrevPos - mouseCaptureStartPos : Vector2();
    const Vector2 pull{std::min(std::abs(way.x), width / 2),
                       std::min(std::abs(way.y), panelMax.y - panelMin.y > height ? height / 2 : height / 4)};

    const float right = std::min(read(horizontalLimitMax, INFINITY), std::max(width, panelMax.x)) - width;
    const float left = std::max(read(horizontalLimitMin, 0), panelMin.x);
    const float x = std::max(std::min(position.x, right + pull.x), left - pull.x);
    if (contentIsTopAligned) {
        // Here limits count downwards from the top: with a window of 400, a verticalLimitMin of
        // 800 gives -800 + 400 = -400.
        const float bottom = std::max(-read(verticalLimitMin, INFINITY), panelMin.y) + height;
        const float top = std::min(-read(verticalLimitMax, -INFINITY), panelMax.y);
        return {x, std::min(std::max(position.y, bottom - pull.y), top + pull.y)};
    }
    // Here they count upwards from the lower end: with content of 1000 and a window of 400, a
    // verticalLimitMin of 200 gives 200 - 1000 + 400 = -400.
    const float bottom = std::max(read(verticalLimitMin, 0), 0.f) + panelMin.y + height;
    const float top = std::min(read(verticalLimitMax, INFINITY) + panelMin.y, panelMax.y);
    return {x, std::max(std::min(position.y, top + pull.y), bottom - pull.y)};
}

void UIScrollViewer::UpdateViewPosition()
{
    const float ticks = CountTicks();
    if (!hasFocus && ticks > 0) {
        // However long the frame, it rolls as far as in so many frames of the usual length.
        constexpr float kept = 0.9f; // Of its speed, in each of them.
        const float rest = std::pow(kept, ticks);
        // The sum of a geometric series: in two ticks it goes 1 + 0.9 = 1.9 times as far as in
        // one, and (1 - 0.81) / 0.1 is the same 1.9.
        targetPos += velocity * (UIManager::GetDeltaTime() / ticks * (1 - rest) / (1 - kept));
        velocity = velocity * rest;
    }
    // Before the clamp, as it may set a new target.
    if (snapToNearestChild)
        SnapToNearestChild();

    const Vector2 clamped = ClampPos(targetPos);
    const Vector2 place{ScrollsHorizontally() ? clamped.x : currentPos.x, ScrollsVertically() ? clamped.y : currentPos.y};
    const bool isWithinRange = (!ScrollsHorizontally() || place.x == targetPos.x) && (!ScrollsVertically() || place.y == targetPos.y);
    // Within the limits it follows the target at once; it eases only beyond them or if forceInterp
    // asks for it.
    if (isWithinRange && !forceInterp) {
        currentPos = place;
    } else {
        // Under the finger 90% of the way is covered in a tick, otherwise 10%. Because of the
        // power, two short frames come as far as one of twice the length.
        const float rest = mouseCaptured ? 0.1f : 0.9f; // Of the way, after each tick.
        currentPos = Lerp(currentPos, place, 1 - std::pow(rest, ticks));
    }
    Show(currentPos);
}

// ---- Touches

void UIScrollViewer::OnClick(Vector2 position)
{
    UIControl::OnClick(position);
    hasFocus = true;
    checkPassThrough = true;
    // Kept for the whole touch: PassOn and OnRelease measure the finger's way from here, and
    // TurnPages needs the time and the scroll position of the start.
    startingInputPos = position;
    startInputTime = Time::unscaledTime;
    startingScrollPos = scrollPosition;
    BeginMouseCapture(position);
}

// OnDrag calls this, too, for a finger that went down outside and came in later. With
// scrollPosition as the target and no velocity, a glide or roll stops where it's seen.
void UIScrollViewer::BeginMouseCapture(Vector2 position)
{
    const auto isWithin = [](float place, float length, bool isConstrained) {
        const float margin = isConstrained ? 0 : 2048;
        return place >= -margin && place < length + margin;
    };
    const Size size = GetRenderSize();
    if (!isWithin(position.x, size.width, constrainMouseCaptureX) || !isWithin(position.y, size.height, constrainMouseCaptureY))
        return;
    mouseCaptured = true;
    mouseCaptureStartPos = mouseCapturePrevPos = position;
    trail = {{Time::unscaledTime, position}};
    forceInterp = false;
    targetPos = scrollPosition;
    velocity = {};
}

// Leaves velocity as it is, so the content rolls on after a drag.
void UIScrollViewer::EndMouseCapture()
{
    hasFocus = false;
    mouseCaptured = false;
}

void UIScrollViewer::OnDrag(Vector2 position)
{
    UIControl::OnDrag(position);
    if (!hasFocus || PassOn(position)) // While clicks are blocked, it has none.
        return;
    if (!mouseCaptured) {
        BeginMouseCapture(position);
    } else if (ScrollsHorizontally() || ScrollsVertically()) {
        const Vector2 way = position - std::exchange(mouseCapturePrevPos, position);
        // The content goes with the finger: 10 to the right lowers x by 10, 10 down raises y by
        // 10.
        targetPos += Vector2{-way.x, way.y};
        velocity = MeasureSpeed(position);
    }
    UpdateViewPosition();
}

Vector2 UIScrollViewer::MeasureSpeed(Vector2 position)
{
    constexpr double span = 0.045; // In seconds.
    const double now = Time::unscaledTime;
    trail.push_back({now, position});
    // Drops the oldest point while the next is old enough, so in a longer drag the speed is an
    // average over at least 45 ms. With points every 20 ms from 0 to 80, the one at 20 becomes the
    // first, and 60 ms are measured.
    while (trail.size() > 2 && now - trail[1].time >= span)
        trail.erase(trail.begin());
    const auto duration = float(now - trail.front().time);
    const Vector2 way = position - trail.front().position;
    return duration > 0 ? Vector2{-way.x, way.y} / duration : Vector2();
}

bool UIScrollViewer::PassOn(Vector2 position)
{
    const Vector2 way = position - startingInputPos;
    // Decided once, when the finger is more than 10 from the start; until then the drag scrolls as
    // usual. If it goes mainly along an axis that scrolls, it stays here, otherwise the root
    // passes the touch on.
    if (!dragPassThrough || !checkPassThrough || Length(way) <= 10)
        return false;
    checkPassThrough = false;
    if (std::abs(way.x) > std::abs(way.y) ? ScrollsHorizontally() : ScrollsVertically())
        return false;
    if (GetRoot())
        GetRoot()->PassTouchOn(*this);
    return true;
}

void UIScrollViewer::OnRelease(Vector2 position)
{
    UIControl::OnRelease(position);
    if (snapToNearestChild && detectSwipeSnap)
        TurnPages(position - startingInputPos);
    EndMouseCapture();
}

void UIScrollViewer::OnLeave(Vector2 position)
{
    UIControl::OnLeave(position);
    EndMouseCapture();
}

Vector2 UIScrollViewer::GetScrollMovement(Vector2 movement) const
{
    if (!ignoreDisabledScrollTolerance)
        return movement;
    return {ScrollsHorizontally() ? movement.x : 0, ScrollsVertically() ? movement.y : 0};
}

// Returns whether the wheel was used: true while a touch holds the viewer, false if the limits
// leave nothing to move. Horizontal scrolling gets the wheel only if there is no vertical.
bool UIScrollViewer::OnWheel(float notches)
{
    constexpr float step = 80; // For a notch, in layout units.

    if (hasFocus || !(ScrollsVertically() || ScrollsHorizontally()))
        return hasFocus;
    // With snapping, a notch goes at least one child far, or the viewer could snap back to the one
    // it came from: at a scalar of 1, children 300 high make it 300, not 80.
    const Size page = snapToNearestChild && nearestChildElement ? nearestChildElement->GetRenderSize() : Size();
    const float scaled = step * UIManager::GetDefinitionScalar();
    const Vector2 way =
        ScrollsVertically() ? Vector2{0, notches * std::max(scaled, page.height)} : Vector2{-notches * std::max(scaled, page.width), 0};
    UpdateViewExtents();
    // Starts from the target, so that quick notches add up during the glide.
    const Vector2 from = ClampPos(targetPos), to = ClampPos(from + way);
    if (from == to)
        return false;
    velocity = {};
    SetTargetPosition(to, false);
    return true;
}

#include "ui/framework/controls/UIScrollViewer.described.h"
