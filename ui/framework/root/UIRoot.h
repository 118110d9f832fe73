// UIRoot.h: the top of one tree of elements: a screen, a dialog, the HUD, a marker in the world.
#pragma once

#include "ui/framework/element/UIDecorator.h"

class Camera;
class UIBinding;
class UICamera;
struct UIRaycastHit;
enum class TouchPhase;

namespace Zub
{
struct TouchInformation;
}

/// Late in each frame, before everything else that is late, it lays out and renders what changed in its tree.
class UIRoot final : public UIDecorator
{
    REFLECTED_OBJECT(UIRoot)

public:
    enum class DisplayModeType { Orthographic, Perspective };

    /// The layer on which all objects of the tree are.
    CALLABLE int GetLayer() const { return layer; }
    CALLABLE void SetLayer(int value) { Change(layer, value, UIProperty::Layer); }
    CALLABLE DisplayModeType GetDisplayMode() const { return displayMode; }
    CALLABLE void SetDisplayMode(DisplayModeType value);
    /// The name of the skin that it's drawn with.
    CALLABLE std::string GetSkin() const { return skin; }
    CALLABLE void SetSkin(const std::string& value) { Change(skin, value, UIProperty::Skin); }
    /// For who registered that skin, and those that it's derived from, for this root alone.
    void SetReleaseSkinOnDestroy(bool release) { releaseSkinOnDestroy = release; }
    /// It stands before all other roots and takes every touch.
    CALLABLE bool GetModal() const { return modal; }
    CALLABLE void SetModal(bool value) { Change(modal, value, UIProperty::Modal); }
    /// It is no root at all, but a decorator in the tree around it. Set it before the root is enabled.
    CALLABLE bool GetPassthrough() const { return passthrough; }
    CALLABLE void SetPassthrough(bool value) { Change(passthrough, value, UIProperty::Passthrough); }
    /// In metres, in perspective.
    CALLABLE float GetWorldWidth() const { return worldWidth; }
    CALLABLE void SetWorldWidth(float value) { Change(worldWidth, value, UIProperty::WorldWidth); }
    CALLABLE float GetWorldHeight() const { return worldHeight; }
    CALLABLE void SetWorldHeight(float value) { Change(worldHeight, value, UIProperty::WorldHeight); }
    /// How far apart the z-indices are, in 3D.
    CALLABLE float GetZIndexScale() const { return zindexScale; }
    CALLABLE void SetZIndexScale(float value) { Change(zindexScale, value, UIProperty::ZIndexScale); }
    /// It stands in the world rather than flat on the screen.
    CALLABLE bool GetIs3DUI() const { return is3DUI; }
    CALLABLE void SetIs3DUI(bool value) { Change(is3DUI, value, UIProperty::Is3DUI); }
    /// The camera that is only this tree's, or null.
    CALLABLE Camera* GetCameraUI() const { return cameraUI; }
    CALLABLE void SetCameraUI(Camera* value);
    /// Kept for who asks.
    CALLABLE float GetMinimumSize() const { return minimumSize; }
    CALLABLE void SetMinimumSize(float value) { Change(minimumSize, value, UIProperty::MinimumSize); }
    /// How far a touch must move before a scroll viewer may take it over, in layout units.
    CALLABLE float GetScrollTolerance() const { return scrollTolerance; }
    CALLABLE void SetScrollTolerance(float value) { Change(scrollTolerance, value, UIProperty::ScrollTolerance); }
    /// Whether it's laid out as soon as it's enabled.
    CALLABLE bool GetUpdateOnEnable() const { return updateOnEnable; }
    CALLABLE void SetUpdateOnEnable(bool value) { Change(updateOnEnable, value, UIProperty::UpdateOnEnable); }
    /// Whether the camera's viewport is kept on the screen.
    CALLABLE bool GetViewportClipAdjust() const { return viewportClipAdjust; }
    CALLABLE void SetViewportClipAdjust(bool value) { Change(viewportClipAdjust, value, UIProperty::ViewportClipAdjust); }
    CALLABLE bool GetPreserveCameraZ() const { return preserveCameraZ; }
    CALLABLE void SetPreserveCameraZ(bool value) { Change(preserveCameraZ, value, UIProperty::PreserveCameraZ); }
    /// Whether modal roots ignore it when they place themselves before all others.
    CALLABLE bool GetExcludeFromModalDepth() const { return excludeFromModalDepth; }
    CALLABLE void SetExcludeFromModalDepth(bool value) { Change(excludeFromModalDepth, value, UIProperty::ExcludeFromModalDepth); }
    CALLABLE bool GetAllowMultiTouch() const { return allowMultiTouch; }
    CALLABLE void SetAllowMultiTouch(bool value) { Change(allowMultiTouch, value, UIProperty::AllowMultiTouch); }

    // ---- Layout

    /// Measures, arranges and renders what is waiting for it.
    void UpdateUI();
    /// Measures, arranges and renders all, whether or not something changed.
    void ForceUpdate() override;
    void ForceCleanup() override;
    void ResetAllEvents() override;
    /// Something changed, so that the next frame lays it out.
    void RequireUpdate() { requiresUpdate = true; }
    /// Another one after each layout: whoever depends on sizes, or on what is shown, looks at them when this has changed.
    std::int32_t GetLayoutVersion() const { return layoutVersion; }
    /// Lays everything out anew, at the scale that it has now.
    void OnDefinitionChanged();

    /// Switches a whole screen off and on. Its elements stay where they are in the queues.
    void Activate(bool setActiveState = true);
    void Deactivate(bool setActiveState = true);
    bool IsDeactivated() const { return deactivated; }

    /// Enabled and not passthrough, in the order in which they were enabled.
    static std::span<const Ref<UIRoot>> GetActiveRoots() { return *activeUIRoots; }
    /// A bit for each layer of an active root.
    static int CalculateRootLayers();

    /// Its own, or else the main one; null if there is neither.
    Camera* GetActiveCamera() const;
    /// What is moved to place its own camera; null without one.
    Transform* GetCameraTransform() const;
    /// Where the point (1, 1, 0) of the world is on the screen, y downwards, and one divided by both. All 1 in perspective.
    Vector4 GetWorldToScreenScaler() const { return worldToScreenScaler; }
    int GetPreviousLayer() const { return previousLayer; }

    // ---- Elements by the names that UIBinding components give them

    void RegisterBinding(UIBinding& binding);
    void DeregisterBinding(UIBinding& binding);
    std::vector<UIElement*> GetBinding(std::string_view id) const;
    UIElement* GetFirstBinding(std::string_view id) const;
    template<class T>
    std::vector<T*> GetBinding(std::string_view id) const
    {
        std::vector<T*> found;
        for (UIElement* element : GetBinding(id))
            if (T* match = element->GetSceneObject().GetComponent<T>())
                found.push_back(match);
        return found;
    }
    template<class T>
    T* GetFirstBinding(std::string_view id) const
    {
        const std::vector<T*> found = GetBinding<T>(id);
        return found.empty() ? nullptr : found.front();
    }

    // ---- Touches. What follows is defined in UIRootTouch.cpp.

    enum class TouchEvent {
        Click,   ///< the touch went down on the element
        Drag,    ///< in each frame in which it's held
        Release, ///< it ended there
        Leave    ///< it ended elsewhere or was cancelled, or a scroll viewer took it over
    };
    /// Takes the position of the touch, in scaled units from the element's upper left corner, y downwards.
    using TouchEventHandler = Callback<void(Vector2 position)>;

    /// For elements with a UICollisionPlane, as controls and modal roots have. A handler isn't added twice. Null is ignored, as is an
    /// empty handler.
    static void AddTouchEvent(TouchEvent event, UIElement* element, const TouchEventHandler& handler);
    static void RemoveTouchEvent(TouchEvent event, UIElement* element, const TouchEventHandler& handler);
    /// Calls the operation of a control, then the handlers.
    static void SendTouchEvent(TouchEvent event, UIElement& element, Vector2 position);

    /// Gives the touches of this frame to the roots. UIManager calls it before anything else in the frame moves.
    static void ProcessInputs();
    /// Appends what this frame's touches hit in this tree, the nearest first.
    void CollectRaycastHits(std::vector<UIRaycastHit>& hits) const;

    /// A touch does nothing if it follows another one at the same place, and a root has just come or gone there: nobody is to buy what has
    /// opened under his finger. After this, the next touch is that of a player who has looked.
    static void ExpectTouch() { *lastTouch = {}; }

    static bool HasInputControl();
    /// The first element that holds a touch, or null.
    UIElement* GetInputControl() const;
    /// Whether a touch goes on that the element got, in any root.
    static bool HoldsTouch(const UIElement& element);
    /// Whether any element has that finger, in any root.
    static bool HoldsFinger(std::int32_t finger);
    /// The scroll viewer behind the element takes its touch over. Returns whether there is one.
    bool PassTouchOn(const UIElement& from);
    /// The current touches have no further events here.
    void ClearInput() { heldTouches.clear(); }
    bool GetBlockInput() const { return blockInput; }
    void SetBlockInput(bool block) { blockInput = block; }

    /// While there are any, only they and what is below them can be touched. One that is destroyed allows everything again.
    static std::span<const Ref<UIElement>> GetAllowedElements() { return *allowedElements; }
    static void SetAllowedElements(std::vector<Ref<UIElement>> allowed) { *allowedElements = std::move(allowed); }

    /// What a touch there would go to if everything were allowed, or null. The point is in pixels from the lower left corner of the screen.
    static UIElement* FindTouchedElement(Vector2 screenPosition);

    static bool IsModalActive() { return !GetActiveModalRoots().empty(); }
    static std::vector<UIRoot*> GetActiveModalRoots();
    /// The one with the highest z-index, or null.
    static UIRoot* GetTopActiveModalRoot();

    bool UIElementBelongsToUs(UIElement* element) const;
    /// Whether the element shows at the point, in root space.
    static bool IsPointInsideClippedControl(Vector2 uiPoint, UIElement* control);
    static Vector2 ConvertWorldPointToControlPoint(const UIElement& control, Vector3 worldPoint);
    /// Of those that are drawn there, or null.
    UIElement* GetClosestElementFromPoint(Vector2 uiPoint, const UIElement* ignoredElement) const;

    /// A touch outside the content of this modal root began, or ended.
    TRANSIENT Event<void(UIRoot&)> onModalCancelClickEvent;
    TRANSIENT Event<void(UIRoot&)> onModalCancelReleaseEvent;

    /// After input and UIManager, before everything else that is late: so viewports and followers find finished rectangles.
    static constexpr int frameOrder = -1000;
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;
    void EachFrameLate() override;

protected:
    void RefreshParent() override;

    int layer = 0;
    DisplayModeType displayMode = DisplayModeType::Orthographic;
    std::string skin;
    float worldWidth = 0;
    float worldHeight = 0;
    Ref<Camera> cameraUI;
    bool modal = false;
    bool passthrough = false;
    float minimumSize = 640;
    float scrollTolerance = 25;
    bool updateOnEnable = false;
    bool excludeFromModalDepth = false;
    bool viewportClipAdjust = false;
    bool preserveCameraZ = false;
    bool allowMultiTouch = false;
    float zindexScale = 1;
    bool is3DUI = false;

private:
    friend class UIElement; // For the queues.

    void ScaleUI();
    void CalculateModalZIndex();
    void PlaceCamera(Camera& camera);
    void KeepViewportOnScreen();
    void PlaceModalPlane();
    /// Measures or arranges what waits, and what that adds to the queue.
    void Drain(Pass pass);

    /// A finger, from where it went down on an element until it's lifted.
    struct HeldTouch {
        std::int32_t finger;
        Ref<UIElement> control;
        Vector2 start;    ///< on the screen
        Vector2 position; ///< on the screen, as of the last frame
        Vector3 startHit; ///< in the world
    };
    /// The last one that went down on an element.
    struct LastTouch {
        double time;      ///< 0 if there was none
        Vector2 position; ///< on the screen
        Ref<UIRoot> root;
        double rootGoneAt; ///< 0 if it's still there
    };
    static void ProcessTouch(const Zub::TouchInformation& touch, bool isFirst);
    static void NoteChangedRoots();
    bool IsTouchedBySurprise(const UIElement& element, Vector2 screenPosition) const;
    /// It scrolls what the pointer is on.
    static void ProcessWheel();
    static bool IsAllowed(const UIElement& element);
    std::vector<HeldTouch>::iterator FindTouch(std::int32_t finger);
    std::vector<HeldTouch>::iterator FindTouch(const UIElement& control);
    void BeginTouch(const Zub::TouchInformation& touch, std::span<const UIRaycastHit> hits);
    void ContinueTouch(const Zub::TouchInformation& touch, std::span<const UIRaycastHit> hits);
    void EndTouch(std::int32_t finger, TouchPhase phase, std::span<const UIRaycastHit> hits);
    /// The scroll viewer that takes the touch over, if one does.
    const UIRaycastHit* FindScroller(const HeldTouch& touch, std::span<const UIRaycastHit> hits) const;
    bool IsOurScroller(const UIRaycastHit& hit) const;
    void GiveToScroller(std::int32_t finger, const UIRaycastHit& scroller);
    /// Where the touch is on the element.
    Vector2 ComputeControlPoint(const UIElement& element, Vector2 screenPosition) const;
    void CastTouch(Vector2 screenPosition, std::vector<UIRaycastHit>& hits) const;
    /// Tells who waits for touches beside the content of this modal root.
    void RaiseModalCancel(TouchEvent event, Vector2 position);

    static const UIPropertyHandlers<UIRoot> propertyHandlers;
    static inline Global<std::vector<Ref<UIRoot>>> activeUIRoots;

    /// The elements waiting for a pass, the longest waiting first, by UIElement::Pass.
    std::array<std::list<Ref<UIElement>>, 2> queues;
    bool requiresUpdate = true;
    std::int32_t layoutVersion = 0;
    bool deactivated = false;
    bool releaseSkinOnDestroy = false;
    int previousLayer = -1;
    DisplayModeType originalDisplayMode = DisplayModeType::Orthographic;
    Vector4 worldToScreenScaler{1, 1, 1, 1};
    std::vector<Ref<UIBinding>> bindings;
    Vector3 cameraShift;   ///< what KeepViewportOnScreen added to the position of its own camera
    Rect viewportOnScreen; ///< the last one that it made
    Vector2 viewportShift; ///< by how much, as parts of the screen

    std::vector<HeldTouch> heldTouches;
    double shownSince = 0; ///< in unscaled time, as are those of the last touch
    static inline Global<LastTouch> lastTouch;
    static inline Global<bool> haveRootsChanged = false; ///< since the last frame
    bool blockInput = false;
    static inline Global<std::vector<Ref<UIElement>>> allowedElements;
};
