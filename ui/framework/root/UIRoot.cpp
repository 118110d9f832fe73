/*
 * Runs one tree of elements from being enabled to being drawn. Property changes rescale or
 * invalidate it, and late in the frame UpdateUI places the camera, measures and arranges from the
 * top, works off the two queues and renders. Enabled roots stand in a shared list, from which
 * modal roots find what they must stand before. A passthrough root stays out of that list and
 * skips these passes, leaving its layout to the tree around it.
 */
#include "ui/framework/root/UIRoot.h"

#include "core/LinkedListPool.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Screen.h"
#include "ui/framework/element/UIBinding.h"
#include "ui/framework/root/UICamera.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/view/UICollisionPlane.h"
#include "ui/render/UISkin.h"

using Flags = UIElement::InvalidateFlags;

const UIPropertyHandlers<UIRoot> UIRoot::propertyHandlers{
    {UIProperty::Layer,
     [](UIRoot& root) {
         // GetPreviousLayer still gives the old layer while the tree is traversed.
         root.TraverseApplyLayer();
         root.previousLayer = root.layer;
     }},
    {UIProperty::DisplayMode, [](UIRoot& root) { root.ScaleUI(); }},
    {UIProperty::CameraUI, [](UIRoot& root) { root.InvalidateMeasure(); }},
    {UIProperty::Skin, [](UIRoot& root) { root.InvalidateRecursive(Flags::Measure | Flags::Arrange | Flags::Render | Flags::Mesh); }},
    {UIProperty::Modal,
     [](UIRoot& root) {
         root.CalculateModalZIndex();
         if (!root.modal) // Its plane would cover what is behind it.
             World::DestroyImmediate(root.GetSceneObject().GetComponent<UICollisionPlane>());
     }},
    {UIProperty::Passthrough, [](UIRoot& root) { root.SetModal(false); }},
    {UIProperty::WorldWidth,
     [](UIRoot& root) {
         // Set directly, since SetWorldHeight would run the other handler, which derives the width
         // in turn. At 1136 by 640, a world width of 28.4 gives a height of 16.
         root.worldHeight = root.worldWidth * root.height / root.width;
         root.ScaleUI();
     }},
    {UIProperty::WorldHeight,
     [](UIRoot& root) {
         root.worldWidth = root.worldHeight * root.width / root.height;
         root.ScaleUI();
     }},
    {UIProperty::ZIndexScale,
     [](UIRoot& root) { root.InvalidateRecursive(Flags::Measure | Flags::Arrange | Flags::Render | Flags::Mesh); }},
    {UIProperty::Is3DUI, [](UIRoot& root) { root.OnDefinitionChanged(); }},
};

void UIRoot::SetDisplayMode(DisplayModeType value)
{
    // Remembered because WhenEnabled goes back to it.
    originalDisplayMode = value;
    Change(displayMode, value, UIProperty::DisplayMode);
}

void UIRoot::SetCameraUI(Camera* value)
{
    Change(cameraUI, value, UIProperty::CameraUI);
}

// ---- Coming and going

void UIRoot::WhenCreated()
{
    UIDecorator::WhenCreated();
    originalDisplayMode = displayMode;
    // ScaleUI divides by width and height, so a root can't do without them.
    if (std::isnan(width))
        width = UIManager::referenceSize.width;
    if (std::isnan(height))
        height = UIManager::referenceSize.height;
    previousLayer = layer;
}

void UIRoot::WhenEnabled()
{
    UIDecorator::WhenEnabled();
    if (passthrough) {
        // Takes away the size, including the default from WhenCreated, so that the root brings
        // none of its own into the tree around it.
        width = height = NAN;
        return;
    }
    displayMode = originalDisplayMode;
    ScaleUI();
    if (std::find(activeUIRoots->begin(), activeUIRoots->end(), this) == activeUIRoots->end())
        activeUIRoots->push_back(this);
    shownSince = INFINITY;
    haveRootsChanged = true;
    // Takes into account the roots that are active at this moment, so the list must be up to date.
    CalculateModalZIndex();
    if (updateOnEnable)
        ForceUpdate();
}

void UIRoot::WhenDisabled()
{
    std::erase(*activeUIRoots, this);
    // Held touches are forgotten without a Release or Leave event.
    ClearInput();
    if (lastTouch->root == this) {
        lastTouch->rootGoneAt = INFINITY;
        haveRootsChanged = true;
    }
    UIDecorator::WhenDisabled();
}

void UIRoot::WhenDestroyed()
{
    ResetAllEvents();
    std::shared_ptr<UISkin> current = releaseSkinOnDestroy ? UIManager::GetSkin(skin) : nullptr;
    // Goes up the chain of skins until a name isn't registered. The shared pointer keeps each skin
    // alive after its release, so that derivedFrom can still be read.
    for (; current; current = UIManager::GetSkin(current->derivedFrom))
        UIManager::ReleaseSkin(*current);
    UIDecorator::WhenDestroyed();
}

void UIRoot::RefreshParent()
{
    if (passthrough) {
        UIDecorator::RefreshParent();
        return;
    }
    // A real root ends the way up, even if its object lies below another element.
    parent = nullptr;
    root = this;
}

void UIRoot::Activate(bool setActiveState)
{
    // The exchange makes repeated calls harmless: only the one that changes the flag touches the
    // object. Without setActiveState just the flag changes.
    if (std::exchange(deactivated, false) && setActiveState)
        GetSceneObject().SetActive(true);
}

void UIRoot::Deactivate(bool setActiveState)
{
    if (!std::exchange(deactivated, true) && setActiveState)
        GetSceneObject().SetActive(false);
}

void UIRoot::ResetAllEvents()
{
    UIDecorator::ResetAllEvents();
    onModalCancelClickEvent.Clear();
    onModalCancelReleaseEvent.Clear();
}

void UIRoot::ForceCleanup()
{
    VisitElements(GetSceneObject(), [](UIElement& element) {
        // Roots are left out, among them this one, whose ForceCleanup would start the visit again.
        if (!CastTo<UIRoot>(&element))
            element.ForceCleanup();
    });
}

int UIRoot::CalculateRootLayers()
{
    int layers = 0;
    // The mask keeps the shift within the bits of an int: layer 5 gives 32, and 33 counts as 1.
    for (const Ref<UIRoot>& root : *activeUIRoots)
        layers |= 1 << (root->layer & 31);
    return layers;
}

// ---- The passes

void UIRoot::EachFrameLate()
{
    if (passthrough)
        return;
    if (requiresUpdate)
        UpdateUI();
    // Done after the layout, because PlaceCamera puts the camera back without its shift. It runs
    // in frames without a layout as well, as the viewport can change at any time.
    if (viewportClipAdjust && cameraUI)
        KeepViewportOnScreen();
}

void UIRoot::ForceUpdate()
{
    UpdateUI();
}

void UIRoot::UpdateUI()
{
    if (passthrough)
        return;
    Size size{width, height};
    if (cameraUI) {
        PlaceCamera(*cameraUI);
        size = UIManager::GetAspectCorrectReferenceSize();
        // The limits are in layout units, the size passed to Measure is already scaled. In HD a
        // size of 2272 by 1280 is pinned to 1136 by 640.
        minWidth = maxWidth = size.width / UIManager::GetDefinitionScalar();
        minHeight = maxHeight = size.height / UIManager::GetDefinitionScalar();
    } else {
        // Lifts the limits that a camera may have left behind.
        minWidth = minHeight = 0;
        maxWidth = maxHeight = INFINITY;
    }

    const UIClipper::Suspension unclipped; // The pass may run within that of another root.
    Measure(size);
    Arrange({0, 0, size.width, size.height});
    // Arranging can make elements wait for measuring again, hence the second cycle. Stopping there
    // keeps two passes that call for each other from going round without end.
    for (int cycle = 0; cycle < 2; ++cycle) {
        Drain(Pass::Measure);
        Drain(Pass::Arrange);
    }
    // What is still waiting, and what rendering changes, is for the next frame.
    requiresUpdate = !queues[0].empty() || !queues[1].empty();
    Render();
    if (modal)
        PlaceModalPlane();
    ++layoutVersion;
}

void UIRoot::Drain(Pass pass)
{
    auto& queue = queues[static_cast<std::size_t>(pass)];
    while (!queue.empty()) {
        UIElement* element = queue.front();
        // The element was destroyed while it waited; its node goes back to the pool.
        if (!element) {
            LinkedListPool<Ref<UIElement>>::Push(queue, queue.begin());
            continue;
        }
        // It leaves before its pass, so that it can be queued again during it. The loop relies on
        // this to get on to the next element.
        element->LeaveQueue(pass);
        // Starts from the element itself, with the space that its parent offered last, instead of
        // measuring the whole tree.
        if (pass == Pass::Measure)
            element->Measure(element->previousAvailableSize);
        else if (element->ReadFlag(CoreFlags::NeverArranged))
            element->Arrange({0, 0, element->GetDesiredSize().width, element->GetDesiredSize().height});
        else
            element->Arrange(element->finalRect);
    }
}

void UIRoot::OnDefinitionChanged()
{
    // A passthrough root has no width or height to compute a scale from.
    if (!passthrough)
        ScaleUI();
    InvalidateRecursive(Flags::Measure | Flags::Arrange | Flags::Render | Flags::Mesh);
}

void UIRoot::ScaleUI()
{
    if (displayMode == DisplayModeType::Perspective) {
        // Without a size in the world, 40 units make a metre: 1136 by 640 becomes 28.4 by 16.
        if (worldWidth == 0 || worldHeight == 0) {
            worldWidth = width / 40;
            worldHeight = height / 40;
        }
        // The longer side keeps its world size and the other follows, so one scale serves both
        // axes.
        if (width > height)
            worldHeight = worldWidth * height / width;
        else
            worldWidth = worldHeight * width / height;
        // A world width of 28.4 for 1136 units gives a scale of 0.025.
        SetScale(Vector2::one * (worldWidth / width));
    } else {
        // In HD, 100 layout units become 200, which would make a tree in the world twice as large;
        // half the scale brings it back to 100.
        SetScale(Vector2::one * (is3DUI && UIManager::GetDefinition() == UIDefinition::HD ? 0.5f : 1.f));
    }
}

// ---- Before all others

namespace
{

/// The highest sum of z-indices on the way to any element below, or the one given if that is higher.
int FindHighestZ(const Transform& top, int below, int highest)
{
    const auto* element = top.GetSceneObject().GetComponent<UIElement>();
    // Ends the whole branch: elements below an excluded one, or below an object without an
    // element, don't count either.
    if (!element || element->IsExcludedFromModalZ())
        return highest;
    // Indices add up on the way down: 2 below 3 counts as 5.
    const int z = below + element->GetZIndex();
    highest = std::max(highest, z);
    for (const Transform* child : top.GetChildren())
        highest = FindHighestZ(*child, z, highest);
    return highest;
}

} // namespace

void UIRoot::CalculateModalZIndex()
{
    // Gives 0 for a root that isn't modal. A modal one gets at least 2, and 7 if the highest of
    // the others is 5.
    int highest = -2;
    if (modal) {
        highest = 0;
        for (const Ref<UIRoot>& other : *activeUIRoots)
            if (other != this && !other->excludeFromModalDepth)
                highest = FindHighestZ(other->GetTransform(), 0, highest);
    }
    SetZIndex(highest + 2);
    InvalidateRender();
}

void UIRoot::PlaceModalPlane()
{
    auto* plane = GetSceneObject().GetComponent<UICollisionPlane>();
    if (!plane)
        plane = &GetSceneObject().AddComponent<UICollisionPlane>();
    const Size size = GetRenderSize();
    const Vector2 pivot = GetPivot();
    // Twice the size of the root, so that touches beside its content meet the plane, too.
    plane->SetExtents({2 * size.width, 2 * size.height});
    plane->SetCenter({size.width * (0.5f - pivot.x), -size.height * (0.5f - pivot.y), 1});
    // A modal root that isn't visible must not catch touches.
    plane->SetEnabled(GetVisibility() == VisibilityType::Visible);
}

// ---- The camera

Camera* UIRoot::GetActiveCamera() const
{
    return cameraUI ? cameraUI.Get() : Camera::GetMain();
}

Transform* UIRoot::GetCameraTransform() const
{
    if (!cameraUI)
        return nullptr;
    const auto* uiCamera = cameraUI->GetSceneObject().GetComponent<UICamera>();
    return uiCamera && uiCamera->GetTransformProxy() ? uiCamera->GetTransformProxy() : &cameraUI->GetTransform();
}

void UIRoot::PlaceCamera(Camera& camera)
{
    const Size size = UIManager::GetAspectCorrectReferenceSize();
    const Vector2 pivot = GetPivot();
    camera.orthographic = displayMode == DisplayModeType::Orthographic;
    // In a turned tree it's the z-index that counts, not which element happens to be nearer.
    camera.sortMode = camera.orthographic ? Camera::SortMode::Orthographic : Camera::SortMode::CustomAxis;
    camera.sortAxis = GetTransform().GetForward();
    if (camera.orthographic) {
        camera.orthographicSize = size.height / 2;
        camera.aspect = size.width / size.height;
    }
    Transform& place = *GetCameraTransform();
    const float z = preserveCameraZ ? place.GetLocalPosition().z : camera.orthographic ? -400 : -40;
    place.SetLocalPosition({pivot.x * size.width, -pivot.y * size.height, z});
    // The position has just been set anew, so the former shift is no longer in it. If it were
    // remembered, KeepViewportOnScreen would add too little.
    cameraShift = {};
    worldToScreenScaler = {1, 1, 1, 1};
    // Needs the camera in its final place. If the point is at 3 from the left and 1077 from the
    // bottom of a screen 1080 high, the result is 3, 3, 1/3, 1/3. In perspective no single factor
    // holds for all depths.
    if (camera.orthographic) {
        const Vector3 point = camera.WorldToScreen({1, 1, 0});
        const float y = Screen::height - point.y;
        worldToScreenScaler = {point.x, y, 1 / point.x, 1 / y};
    }
}

void UIRoot::KeepViewportOnScreen()
{
    // From -0.2 it moves by 0.2, and an upper end of 1.3 moves by -0.3. If both ends stick out,
    // the lower one decides.
    const auto shift = [](float low, float high) { return low < 0 ? -low : high > 1 ? 1 - high : 0; };
    Rect& viewport = cameraUI->viewport;
    // Only a viewport that someone else has set is corrected. Computing the shift again from the
    // corrected one would give 0 and take the camera back.
    if (viewport != viewportOnScreen) {
        viewportShift = {shift(viewport.x, viewport.GetRight()), shift(viewport.y, viewport.GetTop())};
        viewport.x += viewportShift.x;
        viewport.y += viewportShift.y;
        viewportOnScreen = viewport;
    }
    const Size size = UIManager::GetAspectCorrectReferenceSize();
    // The viewport shows the whole size, so a shift of 0.1 in one that is 0.5 wide makes 0.2 of
    // the width.
    const Vector3 wanted{viewportShift.x * size.width / viewport.width, viewportShift.y * size.height / viewport.height, 0};
    Transform& place = *GetCameraTransform(); // Others may move it, too.
    // Adds only the difference from the last shift; as long as the shift stays the same, the
    // camera isn't moved.
    place.SetLocalPosition(place.GetLocalPosition() + (wanted - std::exchange(cameraShift, wanted)));
}

// ---- Bindings

void UIRoot::RegisterBinding(UIBinding& binding)
{
    // A binding listed twice would have its elements found twice.
    if (std::find(bindings.begin(), bindings.end(), &binding) == bindings.end())
        bindings.push_back(&binding);
}

void UIRoot::DeregisterBinding(UIBinding& binding)
{
    std::erase(bindings, &binding);
}

std::vector<UIElement*> UIRoot::GetBinding(std::string_view id) const
{
    std::vector<UIElement*> found;
    // Bindings must deregister before they are destroyed, as each one in the list is dereferenced.
    // Results follow the order of registration.
    for (const Ref<UIBinding>& binding : bindings)
        for (UIElement* element : binding->Get(id))
            if (element)
                found.push_back(element);
    return found;
}

UIElement* UIRoot::GetFirstBinding(std::string_view id) const
{
    // Collects all matches before taking the first, so keep the result if it's needed often.
    const std::vector<UIElement*> found = GetBinding(id);
    return found.empty() ? nullptr : found.front();
}

#include "ui/framework/root/UIRoot.described.h"
