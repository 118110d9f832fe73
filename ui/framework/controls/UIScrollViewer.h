// UIScrollViewer.h: a window to an element that may be larger, and that is moved behind it with a finger.
#pragma once

#include "ui/framework/controls/UIControl.h"
#include "ui/framework/controls/UIScroller.h"
#include "ui/framework/drawing/IAtlas.h"
#include "ui/framework/drawing/UIDrawing.h"

class UIAtlas;
class UIStackPanel;
struct UIQuads;

/// A position tells where the content's upper left corner is, in scaled units from that of the window: x to the left and y downwards. So
/// x grows from 0 to what doesn't fit in the width, and y falls from 0. A coordinate that isn't finite is ignored by all that take one.
class UIScrollViewer final : public UIControl, public UIScroller, public IAtlas
{
    REFLECTED_OBJECT(UIScrollViewer)

public:
    enum class ScrollBarVisibilityType : std::uint8_t {
        Disabled, ///< the content doesn't scroll this way
        Auto,     ///< there is a bar if the content is too large
        Hidden,   ///< it scrolls without a bar
        Visible
    };
    enum class ScrollBarLocationType : std::uint8_t { Bottom, Top };
    enum class SnapLocationType : std::uint8_t {
        VerticalTop,
        VerticalCenter,
        VerticalBottom,
        HorizontalLeft,
        HorizontalCenter,
        HorizontalRight
    };

    CALLABLE ScrollBarVisibilityType GetVerticalScrollBarVisibility() const { return verticalScrollBarVisibility; }
    CALLABLE void SetVerticalScrollBarVisibility(ScrollBarVisibilityType value)
    {
        Change(verticalScrollBarVisibility, value, UIProperty::VerticalScrollBarVisibility);
    }
    CALLABLE ScrollBarVisibilityType GetHorizontalScrollBarVisibility() const { return horizontalScrollBarVisibility; }
    CALLABLE void SetHorizontalScrollBarVisibility(ScrollBarVisibilityType value)
    {
        Change(horizontalScrollBarVisibility, value, UIProperty::HorizontalScrollBarVisibility);
    }
    CALLABLE ScrollBarLocationType GetHorizontalScrollBarLocation() const { return horizontalScrollBarLocation; }
    CALLABLE void SetHorizontalScrollBarLocation(ScrollBarLocationType value)
    {
        Change(horizontalScrollBarLocation, value, UIProperty::HorizontalScrollBarLocation);
    }

    // The bars are drawn by sprites of the atlas. Without it there are none. An adjustment, in scaled units, moves both ends of a
    // background inwards and those of a slider outwards.

    CALLABLE UIAtlas* GetAtlas() const { return atlas; }
    CALLABLE void SetAtlas(UIAtlas* value);
    CALLABLE std::string GetVerticalBackground() const { return verticalBackground; }
    CALLABLE void SetVerticalBackground(const std::string& value) { Change(verticalBackground, value, UIProperty::VerticalBackground); }
    CALLABLE float GetVerticalBackgroundAdjust() const { return verticalBackgroundAdjust; }
    CALLABLE void SetVerticalBackgroundAdjust(float value)
    {
        Change(verticalBackgroundAdjust, value, UIProperty::VerticalBackgroundAdjust);
    }
    CALLABLE std::string GetVerticalSlider() const { return verticalSlider; }
    CALLABLE void SetVerticalSlider(const std::string& value) { Change(verticalSlider, value, UIProperty::VerticalSlider); }
    CALLABLE float GetVerticalSliderAdjust() const { return verticalSliderAdjust; }
    CALLABLE void SetVerticalSliderAdjust(float value) { Change(verticalSliderAdjust, value, UIProperty::VerticalSliderAdjust); }
    CALLABLE std::string GetHorizontalBackground() const { return horizontalBackground; }
    CALLABLE void SetHorizontalBackground(const std::string& value)
    {
        Change(horizontalBackground, value, UIProperty::HorizontalBackground);
    }
    CALLABLE float GetHorizontalBackgroundAdjust() const { return horizontalBackgroundAdjust; }
    CALLABLE void SetHorizontalBackgroundAdjust(float value)
    {
        Change(horizontalBackgroundAdjust, value, UIProperty::HorizontalBackgroundAdjust);
    }
    CALLABLE std::string GetHorizontalSlider() const { return horizontalSlider; }
    CALLABLE void SetHorizontalSlider(const std::string& value) { Change(horizontalSlider, value, UIProperty::HorizontalSlider); }
    CALLABLE float GetHorizontalSliderAdjust() const { return horizontalSliderAdjust; }
    CALLABLE void SetHorizontalSliderAdjust(float value) { Change(horizontalSliderAdjust, value, UIProperty::HorizontalSliderAdjust); }
    /// A stack of pages has a row of dots in place of bars: the sprite for each, and how far above the lower edge they are, in layout
    /// units.
    CALLABLE std::string GetPageIndicator() const { return pageIndicator; }
    CALLABLE void SetPageIndicator(const std::string& value) { Change(pageIndicator, value, UIProperty::PageIndicator); }
    CALLABLE float GetPageIndicatorAdjust() const { return pageIndicatorAdjust; }
    CALLABLE void SetPageIndicatorAdjust(float value) { Change(pageIndicatorAdjust, value, UIProperty::PageIndicatorAdjust); }

    /// Whether it begins at the start again when it comes into another tree.
    CALLABLE bool GetResetScrollOnEnable() const { return resetScrollOnEnable; }
    CALLABLE void SetResetScrollOnEnable(bool value) { Change(resetScrollOnEnable, value, UIProperty::ResetScrollOnEnable); }
    /// Whether the content comes to rest with a child of its stack panel at the snap location.
    CALLABLE bool GetSnapToNearestChild() const { return snapToNearestChild; }
    CALLABLE void SetSnapToNearestChild(bool value) { Change(snapToNearestChild, value, UIProperty::SnapToNearestChild); }
    /// Whether a quick flick turns pages, too.
    CALLABLE bool GetDetectSwipeSnap() const { return detectSwipeSnap; }
    CALLABLE void SetDetectSwipeSnap(bool value) { Change(detectSwipeSnap, value, UIProperty::DetectSwipeSnap); }
    /// Whether a viewer behind it gets the touches that move in a direction in which this one doesn't scroll.
    CALLABLE bool GetDragPassThrough() const { return dragPassThrough; }
    CALLABLE void SetDragPassThrough(bool value) { Change(dragPassThrough, value, UIProperty::DragPassThrough); }
    CALLABLE SnapLocationType GetSnapLocation() const { return snapLocation; }
    CALLABLE void SetSnapLocation(SnapLocationType value) { Change(snapLocation, value, UIProperty::SnapLocation); }
    /// Below which speed it snaps, in layout units per second.
    CALLABLE float GetSnapVelocity() const { return snapVelocity; }
    CALLABLE void SetSnapVelocity(float value) { Change(snapVelocity, value, UIProperty::SnapVelocity); }
    /// How near to an edge a UIDragControl begins to push the content, in layout units, and how fast it does at the edge, per second.
    CALLABLE float GetDragPushDistance() const { return dragPushDistance; }
    CALLABLE void SetDragPushDistance(float value) { Change(dragPushDistance, value, UIProperty::DragPushDistance); }
    CALLABLE float GetDragPushSpeed() const { return dragPushSpeed; }
    CALLABLE void SetDragPushSpeed(float value) { Change(dragPushSpeed, value, UIProperty::DragPushSpeed); }

    /// The part of the content that can be shown, in scaled units; NaN for no limit. Horizontal limits count from its left edge, vertical
    /// ones upwards from its lower edge or, if it's top aligned, downwards from its upper one, where the maximum is the upper limit.
    CALLABLE float GetVerticalLimitMin() const { return verticalLimitMin; }
    CALLABLE void SetVerticalLimitMin(float value) { Change(verticalLimitMin, value, UIProperty::VerticalLimitMin); }
    CALLABLE float GetVerticalLimitMax() const { return verticalLimitMax; }
    CALLABLE void SetVerticalLimitMax(float value) { Change(verticalLimitMax, value, UIProperty::VerticalLimitMax); }
    CALLABLE float GetHorizontalLimitMin() const { return horizontalLimitMin; }
    CALLABLE void SetHorizontalLimitMin(float value) { Change(horizontalLimitMin, value, UIProperty::HorizontalLimitMin); }
    CALLABLE float GetHorizontalLimitMax() const { return horizontalLimitMax; }
    CALLABLE void SetHorizontalLimitMax(float value) { Change(horizontalLimitMax, value, UIProperty::HorizontalLimitMax); }
    bool contentIsTopAligned = false;

    /// Whether it takes touches over from what it holds only if they move in a direction in which it scrolls.
    CALLABLE bool GetIgnoreDisabledScrollTolerance() const { return ignoreDisabledScrollTolerance; }
    CALLABLE void SetIgnoreDisabledScrollTolerance(bool value)
    {
        Change(ignoreDisabledScrollTolerance, value, UIProperty::IgnoreDisabledScrollTolerance);
    }

    // ---- Where the content is

    /// What shows. Who sets it moves the content there at once.
    CALLABLE Vector2 GetScrollPosition() const { return scrollPosition; }
    CALLABLE void SetScrollPosition(Vector2 position);
    /// Lets the content glide there or, if immediate, shows it there, within its range.
    void SetTargetPosition(Vector2 position, bool immediate);
    /// Shows it there, and lets it glide back into its range from there.
    void SetFocusPosition(Vector2 position);
    /// Brings an area of the content that begins there to the middle. It glides back into its range from there.
    void SetFocusPositionCentred(Vector2 position, Size size);
    Vector2 GetTargetPosition() const { return targetPos; }
    Vector2 GetCurrentPosition() const { return currentPos; }
    /// Faster than 50 units per second.
    bool IsMoving() const override { return GetIsMoving(50); }
    bool GetIsMoving(float tolerance) const { return Length(velocity) > tolerance; }
    void ResetVelocity() { velocity = {}; }

    /// What the bars leave for the content, and how large that is.
    Size GetViewportSize() const { return viewportSize; }
    Size GetExtentSize() const { return extentSize; }
    /// Counts as the content's size, if valid, from the next layout on.
    Size GetExtentSizeOverride() const { return extentSizeOverride; }
    void SetExtentSizeOverride(Size value) { extentSizeOverride = value; }
    bool GetExtentSizeOverrideValid() const { return extentSizeOverrideValid; }
    void SetExtentSizeOverrideValid(bool value) { extentSizeOverrideValid = value; }
    /// The lowest position before the window's size and the limits count. Each frame computes it anew.
    Vector2 GetPanelMin() const { return panelMin; }
    void SetPanelMin(Vector2 value) { panelMin = value; }

    /// Of the stack panel in it, the child that is nearest to the snap location, or null; and how far that is away, in widths of the child.
    UIElement* GetNearestChildElement() const { return nearestChildElement; }
    float GetNearestChildDistance() const;
    /// Makes a page of the child of a stack panel.
    void SetChildMinMaxForViewport(UIElement* page) const;

    // ---- Touches

    /// Whether it holds a touch.
    bool HasFocus() const { return hasFocus; }
    /// Whether the content follows it, as soon as the finger is within the window. In directions without this constraint that is wider.
    bool GetMouseCaptured() const { return mouseCaptured; }
    void SetConstrainMouseCaptureX(bool value) { constrainMouseCaptureX = value; }
    void SetConstrainMouseCaptureY(bool value) { constrainMouseCaptureY = value; }

    void OnClick(Vector2 position) override;
    void OnDrag(Vector2 position) override;
    void OnRelease(Vector2 position) override;
    void OnLeave(Vector2 position) override;
    Vector2 GetScrollMovement(Vector2 movement) const override;
    /// Goes up and down, or sideways if it only scrolls so.
    bool OnWheel(float notches) override;

    void ReleaseAtlasReferences() override;
    void ForceCleanup() override;

    void WhenEnabled() override;
    void WhenDisabled() override;
    void EachFrame() override;
    void ForceUpdate() override { EachFrame(); }

protected:
    Size MeasureOverride(Size available) override;
    Size ArrangeOverride(Size size) override;
    bool HasMesh() const override;
    void BuildMesh(UIClipper::ClipStatus status) override;

    ScrollBarVisibilityType verticalScrollBarVisibility = ScrollBarVisibilityType::Visible;
    ScrollBarVisibilityType horizontalScrollBarVisibility = ScrollBarVisibilityType::Auto;
    ScrollBarLocationType horizontalScrollBarLocation = ScrollBarLocationType::Top;
    Ref<UIAtlas> atlas;
    std::string verticalBackground;
    float verticalBackgroundAdjust = 0;
    std::string verticalSlider;
    float verticalSliderAdjust = 0;
    std::string horizontalBackground;
    float horizontalBackgroundAdjust = 0;
    std::string horizontalSlider;
    float horizontalSliderAdjust = 0;
    std::string pageIndicator;
    float pageIndicatorAdjust = 0;
    bool resetScrollOnEnable = true;
    bool snapToNearestChild = false;
    bool detectSwipeSnap = false;
    bool dragPassThrough = true;
    SnapLocationType snapLocation = SnapLocationType::VerticalTop;
    float snapVelocity = 50;
    float dragPushDistance = 50;
    float dragPushSpeed = 500;
    float verticalLimitMin = NAN;
    float verticalLimitMax = NAN;
    float horizontalLimitMin = NAN;
    float horizontalLimitMax = NAN;
    bool ignoreDisabledScrollTolerance = false;

private:
    bool ScrollsHorizontally() const { return horizontalScrollBarVisibility != ScrollBarVisibilityType::Disabled; }
    bool ScrollsVertically() const { return verticalScrollBarVisibility != ScrollBarVisibilityType::Disabled; }

    /// After a layout: the positions that count at this scale, and with content that has become smaller.
    void AdjustPositions(Size oldExtent);
    void BeginMouseCapture(Vector2 position);
    /// How fast the finger is, as of its way in the last hundredths of a second: not every frame need bring a report of it.
    Vector2 MeasureSpeed(Vector2 position);
    void EndMouseCapture();
    /// Whether the touch was given to another viewer, as it moves in a direction in which this one doesn't scroll.
    bool PassOn(Vector2 position);

    void UpdateViewExtents();
    /// A step of the motion.
    void UpdateViewPosition();
    Vector2 ClampPos(Vector2 position) const;
    void Show(Vector2 position);
    /// Where its rectangle begins.
    Vector2 GetContentCorner() const;
    void InvalidateScrollPosition();

    // What follows is defined in UIScrollPages.cpp.

    UIStackPanel* FindStack() const;
    /// Of its children that show, the one nearest to the snap location if the content were at that position.
    UIElement* FindNearestChild(Vector2 position) const;
    /// Once it has become slow, it goes on to the nearest child.
    void SnapToNearestChild();
    /// Where in an element of that size the snap location is.
    Vector2 ComputeAnchor(Size size) const;
    void TurnPages(Vector2 swipe);
    /// Puts it at the snap location. Null is ignored.
    void GlideToChild(const UIElement* child);
    void GlideTo(Vector2 position);

    // And this in UIScrollBars.cpp.

    void RecalculateScrollBarSizes();
    bool HasPages() const;
    void AppendBar(bool isVertical, UIClipper::ClipStatus status, UIQuads& quads);
    void DrawPageIndicator(UIClipper::ClipStatus status, Mesh& mesh);

    static const UIPropertyHandlers<UIScrollViewer> propertyHandlers;

    bool showsHorizontalBar = false;
    bool showsVerticalBar = false;
    float verticalScrollBarWidth = 0;
    float horizontalScrollBarHeight = 0;
    Size viewportSize;
    Size extentSize;
    Size extentSizeOverride;
    bool extentSizeOverrideValid = false;
    Size prevChildConstraint; ///< the space that the content had when it last could scroll
    float arrangedScalar = 0; ///< the definition scalar that positions are for; 0 before the first layout

    Vector2 scrollPosition; ///< what the content was last moved to
    Vector2 currentPos;
    Vector2 targetPos;        ///< what the motion heads for; it may lie beyond the range
    Vector2 velocity;         ///< in scaled units per second
    Vector2 panelMin;         ///< the range: the lowest position is minus the content's height
    Vector2 panelMax;         ///< and the highest x its width
    bool forceInterp = false; ///< it glides even within its range

    bool hasFocus = false;
    bool mouseCaptured = false;
    bool constrainMouseCaptureX = true;
    bool constrainMouseCaptureY = true;
    bool checkPassThrough = false; ///< the direction of the touch isn't known yet
    Vector2 startingInputPos;      ///< of the touch
    Vector2 startingScrollPos;
    double startInputTime = 0; ///< in unscaled time
    Vector2 mouseCaptureStartPos;
    Vector2 mouseCapturePrevPos;
    struct Mark {
        double time; ///< unscaled
        Vector2 position;
    };
    std::vector<Mark> trail; ///< where the finger was lately, the oldest first

    Ref<UIElement> nearestChildElement;
    UIDrawing drawing{*this};
};
