// UIElement.h: the base of everything that the interface consists of.
//
// An element is a component; the elements above it in the hierarchy of scene objects are those it belongs to. Its settings are
// properties. Who sets one only marks what has to be measured, arranged or rendered again: UIRoot does that once, late in the frame.
#pragma once

#include <list>

#include "engine/GlobalState.h"
#include "engine/Math.h"
#include "engine/SceneObject.h"
#include "ui/framework/element/Size.h"
#include "ui/framework/element/UIProperty.h"
#include "ui/framework/element/UIPropertyHandlers.h"
#include "ui/framework/element/UITransform.h"
#include "ui/framework/view/UIClipper.h"

class UIRoot;

/// Also the side of a tab panel on which its headers are.
KNOWN_AS("UIDockPanel+DockType")
enum class UIDockType : std::uint8_t { Left, Top, Right, Bottom };

/// Settings are in layout units. The passes multiply them by UIManager's definition scalar, and what they compute is in scaled units:
/// from the parent's upper left corner, y downwards.
class UIElement : public Component
{
    REFLECTED_OBJECT(UIElement)

public:
    enum class VisibilityType : std::uint8_t {
        Visible,
        Hidden,   ///< not drawn, but keeps its space
        Collapsed ///< takes no space
    };
    enum class HorizontalAlignmentType : std::uint8_t { Left, Center, Right, Stretch };
    enum class VerticalAlignmentType : std::uint8_t { Top, Center, Bottom, Stretch };
    enum class HorizontalOffsetType : std::uint8_t { Left, Right };
    enum class VerticalOffsetType : std::uint8_t { Top, Bottom };
    enum class MarginModeType : std::uint8_t { Integer, FloatingPoint };
    enum class FillDirectionType : std::uint8_t { Solid, LeftToRight, RightToLeft, TopToBottom, BottomToTop, Radial, RadialReverse };

    /// What an element remembers between the passes.
    enum class CoreFlags : std::uint32_t {
        None = 0,
        MeasureDirty = 0x1,
        ArrangeDirty = 0x2,
        RenderDirty = 0x4,
        MeshDirty = 0x8,
        NeverMeasured = 0x10, ///< its parent will, so it needn't wait for it by itself
        NeverArranged = 0x20,
        ActiveInHierarchy = 0x40, ///< enabled, on an active object
        DirtyBelow = 0x80,        ///< something that it contains has to be rendered
        AllDirtyBelow = 0x100     ///< everything that it contains has to be, as soon as it's rendered itself
    };
    enum class InvalidateFlags : std::uint32_t {
        Measure = 0x1,
        Arrange = 0x2,
        Render = 0x4,
        RenderRecursive = 0x8,
        Mesh = 0x10,
        ParentMeasure = 0x20,
        ParentArrange = 0x40,
        ParentRender = 0x80
    };
    friend constexpr InvalidateFlags operator|(InvalidateFlags a, InvalidateFlags b)
    {
        return static_cast<InvalidateFlags>(static_cast<std::uint32_t>(a) | static_cast<std::uint32_t>(b));
    }

    // ---- Settings. Each setter compares, stores, and raises the property of that name if the value is another.

    CALLABLE VisibilityType GetVisibility() const { return visibility; }
    CALLABLE void SetVisibility(VisibilityType value) { Change(visibility, value, UIProperty::Visibility); }
    CALLABLE HorizontalAlignmentType GetHorizontalAlignment() const { return horizontalAlignment; }
    CALLABLE void SetHorizontalAlignment(HorizontalAlignmentType value)
    {
        Change(horizontalAlignment, value, UIProperty::HorizontalAlignment);
    }
    CALLABLE VerticalAlignmentType GetVerticalAlignment() const { return verticalAlignment; }
    CALLABLE void SetVerticalAlignment(VerticalAlignmentType value) { Change(verticalAlignment, value, UIProperty::VerticalAlignment); }
    /// From -2^30 up to 2^30 - 1. Higher ones are nearer to the viewer; those of all ancestors add up.
    CALLABLE int GetZIndex() const;
    CALLABLE void SetZIndex(int value);
    /// Whether modal roots ignore this element, and those below it, when they place themselves before everything else.
    bool IsExcludedFromModalZ() const;
    void SetExcludedFromModalZ(bool excluded);

    /// NaN for none.
    CALLABLE float GetWidth() const { return width; }
    CALLABLE void SetWidth(float value) { Change(width, value, UIProperty::Width); }
    CALLABLE float GetHeight() const { return height; }
    CALLABLE void SetHeight(float value) { Change(height, value, UIProperty::Height); }
    CALLABLE float GetMinWidth() const { return minWidth; }
    CALLABLE void SetMinWidth(float value) { Change(minWidth, value, UIProperty::MinWidth); }
    CALLABLE float GetMinHeight() const { return minHeight; }
    CALLABLE void SetMinHeight(float value) { Change(minHeight, value, UIProperty::MinHeight); }
    CALLABLE float GetMaxWidth() const { return maxWidth; }
    CALLABLE void SetMaxWidth(float value) { Change(maxWidth, value, UIProperty::MaxWidth); }
    CALLABLE float GetMaxHeight() const { return maxHeight; }
    CALLABLE void SetMaxHeight(float value) { Change(maxHeight, value, UIProperty::MaxHeight); }

    /// Says which of the two margins counts.
    CALLABLE MarginModeType GetMarginMode() const { return marginMode; }
    CALLABLE void SetMarginMode(MarginModeType value) { Change(marginMode, value, UIProperty::MarginMode); }
    CALLABLE RectOffset GetMargin() const { return margin; }
    CALLABLE void SetMargin(RectOffset value) { Change(margin, value, UIProperty::Margin); }
    /// Its edges are the margins: x is the left one, y the upper, x + width the right and y + height the lower.
    CALLABLE Rect GetMarginFloat() const { return marginFloat; }
    CALLABLE void SetMarginFloat(Rect value) { Change(marginFloat, value, UIProperty::MarginFloat); }

    /// In a dock panel.
    CALLABLE UIDockType GetDock() const { return dock; }
    CALLABLE void SetDock(UIDockType value) { Change(dock, value, UIProperty::Dock); }
    /// In a canvas: the edges from which the offsets count.
    CALLABLE HorizontalOffsetType GetHorizontalOffset() const { return horizontalOffset; }
    CALLABLE void SetHorizontalOffset(HorizontalOffsetType value) { Change(horizontalOffset, value, UIProperty::HorizontalOffset); }
    CALLABLE VerticalOffsetType GetVerticalOffset() const { return verticalOffset; }
    CALLABLE void SetVerticalOffset(VerticalOffsetType value) { Change(verticalOffset, value, UIProperty::VerticalOffset); }
    CALLABLE float GetOffsetX() const { return offsetX; }
    CALLABLE void SetOffsetX(float value) { Change(offsetX, value, UIProperty::OffsetX); }
    CALLABLE float GetOffsetY() const { return offsetY; }
    CALLABLE void SetOffsetY(float value) { Change(offsetY, value, UIProperty::OffsetY); }
    CALLABLE Vector2 GetOffsetXY() const { return {offsetX, offsetY}; }
    CALLABLE void SetOffsetXY(Vector2 value);

    /// In a grid.
    CALLABLE std::uint16_t GetRow() const { return row; }
    CALLABLE void SetRow(std::uint16_t value) { Change(row, value, UIProperty::Row); }
    CALLABLE std::uint16_t GetColumn() const { return column; }
    CALLABLE void SetColumn(std::uint16_t value) { Change(column, value, UIProperty::Column); }
    /// 0 becomes 1.
    CALLABLE std::uint16_t GetRowSpan() const { return rowSpan; }
    CALLABLE void SetRowSpan(std::uint16_t value);
    CALLABLE std::uint16_t GetColumnSpan() const { return columnSpan; }
    CALLABLE void SetColumnSpan(std::uint16_t value);
    /// Whether a grid counts it for the sizes of automatic rows and columns.
    CALLABLE bool GetContributeToMeasure() const { return contributeToMeasure; }
    CALLABLE void SetContributeToMeasure(bool value) { Change(contributeToMeasure, value, UIProperty::ContributeToMeasure); }

    /// See UITransform. These change no other element's place.
    const UITransform& GetRenderTransform() const { return renderTransform; }
    CALLABLE float GetAngle() const { return renderTransform.angle; }
    CALLABLE void SetAngle(float value) { Change(renderTransform.angle, value, UIProperty::Angle); }
    CALLABLE Vector3 GetRotation() const { return renderTransform.rotation; }
    CALLABLE void SetRotation(Vector3 value) { Change(renderTransform.rotation, value, UIProperty::Rotation); }
    CALLABLE Vector2 GetPivot() const { return renderTransform.pivot; }
    CALLABLE void SetPivot(Vector2 value) { Change(renderTransform.pivot, value, UIProperty::Pivot); }
    CALLABLE Vector2 GetScale() const { return renderTransform.scale; }
    CALLABLE void SetScale(Vector2 value) { Change(renderTransform.scale, value, UIProperty::Scale); }
    CALLABLE Vector2 GetOffset() const { return renderTransform.offset; }
    CALLABLE void SetOffset(Vector2 value) { Change(renderTransform.offset, value, UIProperty::Offset); }
    CALLABLE Vector2 GetSkew() const { return renderTransform.skew; }
    CALLABLE void SetSkew(Vector2 value) { Change(renderTransform.skew, value, UIProperty::Skew); }

    /// Whether it draws its children only within its own rectangle. Elements without children ignore what is set.
    CALLABLE virtual bool GetClipContents() const { return false; }
    CALLABLE virtual void SetClipContents(bool /*value*/) {}
    CALLABLE virtual UIClipper::ClipMethod GetClipMethod() const { return UIClipper::ClipMethod::Simple; }
    CALLABLE virtual void SetClipMethod(UIClipper::ClipMethod /*value*/) {}

    /// Calls what the element's classes announced for the property: see UIPropertyHandlers.
    void NotifyPropertyChanged(UIProperty property);
    /// The listeners of all elements. PropertyChangedSubscriber adds to them.
    static inline Global<UIPropertyListeners> PropertyChanged;

    // ---- The tree

    /// The nearest element above it, or null.
    UIElement* GetParent() const { return parent; }
    /// The root whose pass lays it out, or null.
    UIRoot* GetRoot() const { return root; }
    /// In the order in which they are laid out. Some may be null. The list may change whenever something else is called.
    virtual std::span<const Ref<UIElement>> GetChildren() const { return {}; }
    /// Calls the visitor with each living child. The list may change meanwhile.
    template<class Visitor>
    void VisitChildren(Visitor visit) const
    {
        for (std::size_t i = 0; i < GetChildren().size(); ++i)
            if (UIElement* child = GetChildren()[i])
                visit(*child);
    }
    bool HasChild(const UIElement* element) const { return element && element->lister == this; }

    /// A new element on an object of its own, in the parent if there is one.
    template<class T>
    static T& Create(UIElement* parent = nullptr)
    {
        T& element = SceneObject::Create("New Game Object").AddComponent<T>();
        if (parent)
            parent->AddChild(&element);
        return element;
    }
    /// Those with children move the child's object below their own and list it before they call this. Null is ignored by all of these.
    /// What comes on the layers Default and ZubUI takes that of its root, without which it could neither be seen nor touched.
    virtual void AddChild(UIElement* child);
    /// The child's object becomes one without a parent.
    virtual void RemoveChild(UIElement* child);
    virtual void DestroyChild(UIElement* child);
    /// The child now at order[k] comes to place k.
    virtual void ReOrderChildren(std::span<const int> order);

    /// Looks for its parent, root and children again, after objects were moved by other means than these.
    void RefreshParentChildRelationships();

    /// Whether it and all above it are visible.
    bool GetIsVisibleInHierarchy() const;
    /// Moves the objects from the root's previous layer to its layer.
    void TraverseApplyLayer();

    /// A root that takes touches on this element for its own, though it stands elsewhere.
    Ref<UIRoot> UIRootOverride;

    // ---- The passes

    /// Asks how large the element wants to be, margins included, where that much space is left. Infinity is allowed.
    void Measure(Size available);
    /// Gives it a rectangle of its parent.
    void Arrange(Rect rect);
    /// Moves its object to its place, and renders its children. Builds its mesh anew if that is necessary.
    void Render();

    /// Zero while collapsed, as is its render size.
    Size GetDesiredSize() const { return visibility == VisibilityType::Collapsed ? Size{} : desiredSize; }
    Size GetRenderSize() const { return visibility == VisibilityType::Collapsed ? Size{} : renderSize; }
    Size GetPreviousConstraint() const { return previousAvailableSize; }
    Rect GetFinalRect() const { return finalRect; }
    /// Moves that rectangle, and the element with it, without arranging it again: for what scrolls.
    void MoveFinalRect(Vector2 corner);
    /// Its upper left corner in its parent.
    Vector2 GetRenderOffset() const { return renderOffset; }
    /// By how much the area to which it clips its children is smaller than itself.
    RectOffset GetClipBorder() const { return clipBorder; }
    UIClipper::ClipStatus GetActiveClipStatus() const { return activeClipStatus; }
    /// Four corners, for UIClipper alone.
    std::array<Vector2, 4>& GetClipRect() { return clipRect; }

    bool ReadFlag(CoreFlags flags) const { return coreFlags & static_cast<std::uint32_t>(flags); }
    void WriteFlag(CoreFlags flags, bool set)
    {
        const auto bits = static_cast<std::uint32_t>(flags);
        coreFlags = set ? coreFlags | bits : coreFlags & ~bits;
    }

    void Invalidate(InvalidateFlags flags);
    void InvalidateMeasure();
    void InvalidateArrange();
    void InvalidateRender();
    /// Only of elements that have a mesh.
    void InvalidateMesh();
    /// For what only matters where something above clips its contents. Without that, at most itself is rendered again.
    void InvalidateIfClipped(InvalidateFlags flags);
    /// Also everything below it, active or not.
    void InvalidateRecursive(InvalidateFlags flags, bool refreshRelationships = false);
    /// Marks it and what it contains. That takes no longer if it contains much.
    void InvalidateRenderRecursive();

    /// Lays out now what else would wait for the end of the frame: for roots and some panels.
    virtual void ForceUpdate() {}
    /// Gives back what it draws with.
    virtual void ForceCleanup();
    virtual void ResetAllEvents() {}

    /// Writes its position the next time, even if nothing seems to have changed.
    void ResetPrevPosition() { prevPosition = InvalidPosition; }
    /// Empties the meshes of those that came back into view below something that had been out of it.
    void ForceClearTotallyClipped(bool clear = false);
    /// For builders of meshes: shears vertices in the coordinates of the mesh.
    void SkewVertices(Vector2 skew, std::span<Vector3> vertices) const;
    void OnCastShadowsChanged(bool cast);
    void OnReceiveShadowsChanged(bool receive);
    /// Holds it to the size of a scroll viewer's viewport, or to none while it's collapsed or switched off. Raises nothing.
    void SetMinMaxFromScrollViewport(Size viewport);

    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

protected:
    // ---- What classes of elements override

    /// How much its content needs within the space. Measures the children.
    virtual Size MeasureOverride(Size /*available*/) { return {}; }
    /// Arranges the children within the size, and returns the one at which it's rendered.
    virtual Size ArrangeOverride(Size size) { return size; }
    /// Renders the children.
    virtual void RenderOverride() {}
    virtual bool HasMesh() const { return false; }
    virtual void BuildMesh(UIClipper::ClipStatus /*status*/) {}

    virtual void OnChildDesiredSizeChanged(UIElement& child);
    /// Something in a grid moved to another cell, or covers others.
    virtual void OnChildCellChanged() {}
    /// It, or something above it, was hidden or shown.
    virtual void VisibilityChanged(bool /*visible*/) {}
    /// Finds parent and root.
    virtual void RefreshParent();
    /// To be called for each child that comes into the list: it leaves that of another element.
    void TakeOver(UIElement& child);
    /// Takes the child out of the list again.
    void LetGoOf(UIElement& child);
    /// The part of it that the class does.
    virtual void Unlist(UIElement& /*child*/) {}
    /// Brings its list in line with the hierarchy.
    virtual void RefreshChildren() {}
    /// Lists an element below it that was enabled before the list has it. With long lists this must be quick.
    virtual void ListNewChild(UIElement& /*child*/) { RefreshChildren(); }

    /// The one way to set a property. A NaN always counts as another value; vectors may differ in their last digits.
    template<class T>
    void Change(T& field, const std::type_identity_t<T>& value, UIProperty property)
    {
        if constexpr (Vector<T>) {
            if (IsNear(field, value))
                return;
        } else if (field == value) {
            return;
        }
        field = value;
        NotifyPropertyChanged(property);
    }

    VisibilityType visibility = VisibilityType::Visible;
    HorizontalAlignmentType horizontalAlignment = HorizontalAlignmentType::Stretch;
    VerticalAlignmentType verticalAlignment = VerticalAlignmentType::Stretch;
    bool contributeToMeasure = true;
    std::int32_t zIndex = 0; ///< bit 30 holds "excluded from modal z" xor the sign
    float width = NAN;
    float height = NAN;
    float minWidth = 0;
    float minHeight = 0;
    float maxWidth = INFINITY;
    float maxHeight = INFINITY;
    RectOffset margin;
    Rect marginFloat;
    MarginModeType marginMode = MarginModeType::Integer;
    UIDockType dock = UIDockType::Top;
    HorizontalOffsetType horizontalOffset = HorizontalOffsetType::Left;
    VerticalOffsetType verticalOffset = VerticalOffsetType::Top;
    float offsetX = 0;
    float offsetY = 0;
    std::uint16_t row = 0;
    std::uint16_t column = 0;
    std::uint16_t rowSpan = 1;
    std::uint16_t columnSpan = 1;
    UITransform renderTransform;

    TRANSIENT RectOffset clipBorder;

private:
    friend class UIManager;
    friend class UIRoot;

    static constexpr Vector3 InvalidPosition{INFINITY, INFINITY, INFINITY};

    /// Where it waits in one of its root's queues.
    struct QueueEntry {
        Ref<UIRoot> holder; ///< null if it doesn't wait
        std::list<Ref<UIElement>>::iterator place;
    };
    enum class Pass : std::uint8_t { Measure, Arrange };

    void MeasureCore(Size available);
    void ArrangeCore(Rect rect);
    Size ComputeMarginSize() const;
    void ComputeLimits();
    /// Where in the space the element's render size begins.
    Vector2 ComputeAlignmentOffset(Size space) const;
    Vector2 ComputeRenderOffset(Rect rect) const;

    /// Lets Render find it. Those above a marked element are marked, too, unless something between them is hidden.
    void MarkAbove();
    /// Appends it to the root's queue, unless it waits already.
    void Queue(Pass pass);
    void LeaveQueue(Pass pass);

    /// The elements on the object and below it, active or not.
    template<class Visitor>
    static void VisitElements(const SceneObject& top, Visitor visit)
    {
        top.VisitSubtree([&](SceneObject& object) {
            if (UIElement* element = object.GetComponent<UIElement>())
                visit(*element);
        });
    }

    void OnCellChanged();
    void OnVisibilityChanged();
    void OnVisibilityChangedRecursive(bool visible);
    /// What it draws with, and what takes touches for it.
    void ShowParts(bool visible);
    /// Moves the objects to the root's layer, unless theirs has a purpose of its own.
    void JoinLayer();
    void ApplyRotation();
    void ApplyScale();
    void PlaceObject();
    /// Null if it isn't one.
    const UIRoot* AsRoot() const;

    static const UIPropertyHandlers<UIElement> propertyHandlers;

    /// The smallest and largest size as of the last measure, without margins.
    struct Limits {
        Size minimum, maximum;
    };

    Ref<UIElement> parent;
    Ref<UIRoot> root;
    Ref<UIElement> lister;                  ///< whose list of children it stands in
    std::array<QueueEntry, 2> queueEntries; ///< by Pass
    std::uint32_t coreFlags = static_cast<std::uint32_t>(CoreFlags::NeverMeasured) | static_cast<std::uint32_t>(CoreFlags::NeverArranged);
    Size desiredSize;
    Size unclippedDesiredSize; ///< of the content, before the space and the largest size cut it
    bool clipped = false;      ///< whether they did
    UIClipper::ClipStatus activeClipStatus = UIClipper::ClipStatus::Invalid;
    UIClipper::ClipStatus previousClipStatus = UIClipper::ClipStatus::Invalid; ///< for which the mesh was built
    Rect finalRect;
    Size renderSize;
    Vector2 renderOffset;
    Size previousAvailableSize{INFINITY, INFINITY};
    Vector3 prevPosition = InvalidPosition; ///< the last one written to the transform
    Limits limits;
    std::int32_t meshReleased = 0; ///< UIManager's number for the release of its mesh components; 0 while they are in use
    std::array<Vector2, 4> clipRect;
};
