// How touches reach the elements of the roots.

#include "engine/Log.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"
#include "ui/framework/controls/UIControl.h"
#include "ui/framework/controls/UIScroller.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRaycastHit.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/framework/view/UICollisionPlane.h"

using Zub::InputManager;

// ---- Events

namespace
{

// The map is keyed by a bare number, so the reference kept beside the lists is what tells whether
// the element still exists. ProcessTouch drops the entries whose reference has become null.
struct TouchHandlers {
    Ref<UIElement> element;
    // Indexed by the numeric value of TouchEvent, so those values must stay within 0 to 3.
    std::array<std::vector<UIRoot::TouchEventHandler>, 4> byEvent;
};
/// By the element's instance id.
Global<std::unordered_map<std::int32_t, TouchHandlers>> touchHandlers;

/// What a receiver throws ends its own call alone: the touch goes on.
template<class Call>
void Guard(const UIElement& element, Call call)
{
    try {
        call();
    } catch (...) {
        Log::Exception(element.GetName());
    }
}

void CallControl(UIControl& control, UIRoot::TouchEvent event, Vector2 position)
{
    switch (event) {
    case UIRoot::TouchEvent::Click:
        control.OnClick(position);
        break;
    case UIRoot::TouchEvent::Drag:
        control.OnDrag(position);
        break;
    case UIRoot::TouchEvent::Release:
        control.OnRelease(position);
        break;
    case UIRoot::TouchEvent::Leave:
        control.OnLeave(position);
        break;
    }
}

} // namespace

// A null element or an empty handler is ignored. The same handler added twice for one event is
// kept once, so it is called once.
void UIRoot::AddTouchEvent(TouchEvent event, UIElement* element, const TouchEventHandler& handler)
{
    if (!element || !handler)
        return;
    TouchHandlers& entry = (*touchHandlers)[element->GetInstanceId()];
    entry.element = element;
    auto& handlers = entry.byEvent[static_cast<std::size_t>(event)];
    if (std::ranges::find(handlers, handler) == handlers.end())
        handlers.push_back(handler);
}

void UIRoot::RemoveTouchEvent(TouchEvent event, UIElement* element, const TouchEventHandler& handler)
{
    if (!element)
        return;
    // Looked up with find, because the index operator would create an entry for an element that
    // never had a handler.
    const auto found = touchHandlers->find(element->GetInstanceId());
    if (found != touchHandlers->end())
        std::erase(found->second.byEvent[static_cast<std::size_t>(event)], handler);
}

// The element itself hears of the event first, then the handlers registered for it. A control that
// is inactive or disabled is not called, but its handlers still are.
void UIRoot::SendTouchEvent(TouchEvent event, UIElement& element, Vector2 position)
{
    // The element's own reaction may destroy it. This reference then turns null, and the handlers
    // are skipped instead of being called for something that is gone.
    const Ref<UIElement> target = &element;
    if (auto* control = CastTo<UIControl>(&element); control && control->IsActiveAndEnabled())
        Guard(element, [&] { CallControl(*control, event, position); });
    else if (auto* root = CastTo<UIRoot>(&element); root && root->modal)
        root->RaiseModalCancel(event, position);

    const auto found = target ? touchHandlers->find(target->GetInstanceId()) : touchHandlers->end();
    if (found == touchHandlers->end())
        return;
    // Because of the copy, a handler removed during this event may still be called once more, and
    // one added now waits for the next event.
    const auto handlers = found->second.byEvent[static_cast<std::size_t>(event)]; // They may add and remove others.
    for (const TouchEventHandler& handler : handlers)
        if (target)
            Guard(*target, [&] { handler(position); });
}

// Raised only for a position outside the first child. Without a child nothing is raised, and
// neither Drag nor Leave raises anything.
void UIRoot::RaiseModalCancel(TouchEvent event, Vector2 position)
{
    if (!child[0] || UIClipper::PointInPolygon(position, UIClipper::CalculateClipRect(*child[0], false)))
        return;
    if (event == TouchEvent::Click)
        onModalCancelClickEvent.Broadcast("onModalCancelClickEvent", *this);
    else if (event == TouchEvent::Release)
        onModalCancelReleaseEvent.Broadcast("onModalCancelReleaseEvent", *this);
}

// ---- From the screen to the elements

void UIRoot::ProcessInputs()
{
    // Reading the flag also resets it, so a change is noted once. It comes before the touches
    // because IsTouchedBySurprise compares them with these times.
    if (std::exchange(*haveRootsChanged, false))
        NoteChangedRoots();
    ProcessWheel();
    for (int index = 0; index < InputManager::TouchCount(); ++index)
        ProcessTouch(InputManager::GetTouch(index), index == 0);

    // Fingers may also be forgotten, as when the program was paused.
    std::vector<Ref<UIRoot>> holders;
    // Gathered as references first, since ending a touch runs receivers that may change the active
    // roots. A root that blocks input keeps its held touches until it stops blocking.
    std::ranges::copy_if(*activeUIRoots, std::back_inserter(holders),
                         [](const Ref<UIRoot>& root) { return !root->heldTouches.empty() && !root->blockInput; });
    for (const Ref<UIRoot>& root : holders)
        for (const HeldTouch& touch : root ? std::vector(root->heldTouches) : std::vector<HeldTouch>())
            if (root && InputManager::FingerIndex(touch.finger) < 0)
                root->EndTouch(touch.finger, TouchPhase::Canceled, {});
}

// The hits of the roots are gathered into one sorted list before any root acts on them. Each root
// can thus see that an element of another root lies in front of its own.
void UIRoot::ProcessTouch(const Zub::TouchInformation& touch, bool isFirst)
{
    if (touch.HasBegun()) // Who still holds the finger took no input when it was lifted.
        for (const Ref<UIRoot>& root : std::vector(*activeUIRoots))
            if (root)
                root->EndTouch(touch.fingerId, TouchPhase::Canceled, {});

    std::vector<Ref<UIRoot>> roots; // Who listens may enable and destroy some.
    std::vector<UIRaycastHit> hits;
    // A root that blocks input or has no camera adds no hits, so it neither receives the touch nor
    // covers other roots.
    for (UIRoot* root : *activeUIRoots) {
        if (root->blockInput || !root->GetActiveCamera())
            continue;
        const bool isHeld = root->FindTouch(touch.fingerId) != root->heldTouches.end();
        if (isHeld || touch.HasBegun()) // One that takes no second finger still covers others.
            root->CastTouch(touch.GetPosition(), hits);
        // A second finger that goes down on a root without allowMultiTouch adds hits above but
        // does not add the root here. Its elements stop the finger from reaching a root behind,
        // yet get no event themselves.
        if (isHeld || (touch.HasBegun() && (isFirst || root->allowMultiTouch)))
            roots.push_back(root);
    }
    UIRaycastHit::Sort(hits);
    // Done when a finger goes down rather than in each frame, which is often enough to keep
    // entries of destroyed elements from piling up.
    if (touch.HasBegun())
        std::erase_if(*touchHandlers, [](const auto& entry) { return !entry.second.element; });

    // Receivers called for an earlier root may have destroyed or disabled a later one, so each is
    // checked again just before its turn.
    for (const Ref<UIRoot>& each : roots) {
        UIRoot* root = each;
        if (!root || !root->IsActiveAndEnabled())
            continue;
        const auto held = root->FindTouch(touch.fingerId);
        // Must precede EndTouch and ContinueTouch, which take the finger's place from the held
        // touch and not from the touch information.
        if (held != root->heldTouches.end())
            held->position = touch.GetPosition();
        if (!touch.IsActive())
            root->EndTouch(touch.fingerId, touch.phase, hits);
        else if (held == root->heldTouches.end())
            root->BeginTouch(touch, hits);
        else if (held->control)
            root->ContinueTouch(touch, hits);
        else {
            // The control was destroyed under the finger. A modal root looks for a new element at
            // once; for another root the finger stays without effect until it goes down again.
            root->heldTouches.erase(held);
            if (root->modal) // What the destroyed control covered.
                root->BeginTouch(touch, hits);
        }
    }
}

/// The frame in which a screen is loaded may be long, and nobody sees it before that has ended: its time begins with the next one.
void UIRoot::NoteChangedRoots()
{
    // Takes the earlier of the two times: one that lies ahead is pulled back to now, one already
    // past stays as it is.
    const auto begin = [](double& time) { time = std::min(time, Time::unscaledTime); };
    for (const Ref<UIRoot>& root : *activeUIRoots)
        begin(root->shownSince);
    begin(lastTouch->rootGoneAt);
}

// Tells whether a touch was probably aimed at what was there before the screen changed. With the
// last touch at 10.0, a root shown at 10.2 and a reactionTime of 0.5, a touch near the same place
// is refused until 10.7.
bool UIRoot::IsTouchedBySurprise(const UIElement& element, Vector2 screenPosition) const
{
    // On a screen 1000 pixels high, touches less than 100 pixels apart count as the same place.
    constexpr float samePlace = 0.1f; // As a part of the screen's height.
    const auto* control = element.GetSceneObject().GetComponent<UIControl>();
    const float reactionTime = control ? control->reactionTime : UIControl::usualReactionTime; // Beside a dialog, too.
    const double changed = std::max(shownSince, lastTouch->rootGoneAt);
    // Before the first accepted touch the time is not above zero, so nothing is refused. A change
    // older than the last touch doesn't count either, as the player has already touched what it
    // brought.
    return lastTouch->time > 0 && changed > lastTouch->time && Time::unscaledTime < changed + reactionTime &&
           Distance(screenPosition, lastTouch->position) < samePlace * float(Screen::height);
}

void UIRoot::ProcessWheel()
{
    const float notches = Input::GetAxis("Mouse ScrollWheel") * 10;
    if (notches == 0)
        return;
    std::vector<UIRaycastHit> hits;
    for (const UIRoot* root : *activeUIRoots)
        if (root && !root->blockInput && root->GetActiveCamera())
            root->CastTouch(Input::GetMousePosition(), hits);
    UIRaycastHit::Sort(hits);
    // The plane of a modal root ends the search even where its content isn't hit, so the wheel
    // doesn't reach scrollers behind a dialog.
    const auto found = std::ranges::find_if(hits, [](const UIRaycastHit& hit) {
        const auto* root = CastTo<UIRoot>(hit.element);
        return (root && root->modal) || (hit.element && IsAllowed(*hit.element) && hit.element->GetIsVisibleInHierarchy() &&
                                         IsPointInsideClippedControl(hit.uiPoint, hit.element));
    });
    // Climbs from the element under the pointer to its parents. A scroller whose OnWheel returns
    // false leaves the wheel to the next one further out.
    for (UIElement* element = found == hits.end() ? nullptr : found->element; element; element = element->GetParent())
        if (auto* scroller = CastTo<UIScroller>(element); scroller && scroller->OnWheel(notches))
            return;
}

bool UIRoot::IsAllowed(const UIElement& element)
{
    // An empty list allows everything. So does an entry whose element has been destroyed, as
    // otherwise input could stay locked to something that no longer exists.
    return allowedElements->empty() || std::ranges::any_of(*allowedElements, [&](const Ref<UIElement>& allowed) {
               return !allowed || element.GetTransform().IsChildOf(&allowed->GetTransform());
           });
}

// Gives the end iterator when this root doesn't hold the finger. The result must be looked up
// again after any call to receivers, since they may change heldTouches.
std::vector<UIRoot::HeldTouch>::iterator UIRoot::FindTouch(std::int32_t finger)
{
    return std::ranges::find(heldTouches, finger, &HeldTouch::finger);
}

std::vector<UIRoot::HeldTouch>::iterator UIRoot::FindTouch(const UIElement& control)
{
    return std::ranges::find_if(heldTouches, [&](const HeldTouch& touch) { return touch.control == &control; });
}

// Needs an active camera, which the callers check beforehand. Hits are appended, so several roots
// can fill one list; sorting is left to the caller.
void UIRoot::CastTouch(Vector2 screenPosition, std::vector<UIRaycastHit>& hits) const
{
    UICollisionPlane::RaycastRoot(GetActiveCamera()->ScreenToRay(screenPosition), *this, hits);
}

void UIRoot::CollectRaycastHits(std::vector<UIRaycastHit>& hits) const
{
    // Without allowMultiTouch only the first finger is cast, and none when no finger is down.
    const int count = allowMultiTouch ? InputManager::TouchCount() : std::min(InputManager::TouchCount(), 1);
    for (int index = 0; index < count && GetActiveCamera(); ++index)
        CastTouch(InputManager::TouchPosition(index), hits);
    UIRaycastHit::Sort(hits);
}

UIElement* UIRoot::FindTouchedElement(Vector2 screenPosition)
{
    static Global<std::vector<UIRaycastHit>> hits; // Keeps its memory: lessons ask in each frame.
    hits->clear();
    for (UIRoot* root : *activeUIRoots)
        if (root && !root->blockInput && root->GetActiveCamera())
            root->CastTouch(screenPosition, *hits);
    // Modal planes stay in the list even outside their content, so they hide what lies behind.
    // Unlike BeginTouch, this search asks neither for visibility nor for allowedElements.
    std::erase_if(*hits, [](const UIRaycastHit& hit) {
        const auto* root = CastTo<UIRoot>(hit.element.Get());
        return !(root && root->modal) && !IsPointInsideClippedControl(hit.uiPoint, hit.element);
    });
    const UIRaycastHit* nearest = UIRaycastHit::FindNearest(*hits);
    return nearest ? nearest->element.Get() : nullptr;
}

// Gives the zero point when there is no camera or the ray finds no point on the element's plane.
Vector2 UIRoot::ComputeControlPoint(const UIElement& element, Vector2 screenPosition) const
{
    const Camera* camera = GetActiveCamera();
    const auto point = camera ? UICollisionPlane::FindPointOnPlane(element, camera->ScreenToRay(screenPosition)) : std::nullopt;
    return point ? ConvertWorldPointToControlPoint(element, *point) : Vector2{};
}

// ---- The life of a touch

void UIRoot::BeginTouch(const Zub::TouchInformation& touch, std::span<const UIRaycastHit> hits)
{
    // A finger held by one root that isn't modal can't be begun by another such root. Modal roots
    // are exempt from this on both sides.
    const auto holdsIt = [&](const Ref<UIRoot>& root) {
        return !root->modal && root->FindTouch(touch.fingerId) != root->heldTouches.end();
    };
    if (!modal && std::ranges::any_of(*activeUIRoots, holdsIt))
        return;
    // Hits that are not allowed, or that lie outside their clipped control, are looked through.
    // The first one left decides: it either takes the finger or ends the search.
    for (const UIRaycastHit& hit : hits) {
        UIElement* element = hit.element;
        if (!element || !IsAllowed(*element))
            continue;
        const auto* root = CastTo<UIRoot>(element);
        const bool isModalPlane = root && root->modal; // It's larger than the root.
        if (!isModalPlane && !IsPointInsideClippedControl(hit.uiPoint, element))
            continue;
        // Returns instead of continuing: an element of another root in front covers ours, so
        // nothing behind it may react.
        if (!element->GetIsVisibleInHierarchy() || !UIElementBelongsToUs(element))
            return;
        if (IsTouchedBySurprise(*element, touch.GetPosition()))
            return;
        *lastTouch = {.time = Time::unscaledTime, .position = touch.GetPosition(), .root = this, .rootGoneAt = 0};
        // Stored before Click is sent, so that receivers asking HoldsTouch or calling PassTouchOn
        // already find the finger. It is held even when control events are switched off.
        heldTouches.push_back({touch.fingerId, element, touch.GetPosition(), touch.GetPosition(), hit.worldPoint});
        if (UIManager::GetProcessControlEvents())
            SendTouchEvent(TouchEvent::Click, *element, ConvertWorldPointToControlPoint(*element, hit.worldPoint));
        return;
    }
}

// Expects the finger to be held with a living control, as ProcessTouch has checked.
void UIRoot::ContinueTouch(const Zub::TouchInformation& touch, std::span<const UIRaycastHit> hits)
{
    // Handing the finger to a scroller runs receivers that may destroy this root; the reference
    // shows whether its members can still be used.
    const Ref<UIRoot> self = this;
    if (const UIRaycastHit* scroller = FindScroller(*FindTouch(touch.fingerId), hits))
        GiveToScroller(touch.fingerId, *scroller);
    if (!self)
        return;
    // Searched anew because the finger may now belong to the scroller, which then gets its first
    // Drag right after its Click, or may no longer be held.
    const auto held = FindTouch(touch.fingerId);
    if (held != heldTouches.end() && held->control)
        SendTouchEvent(TouchEvent::Drag, *held->control, ComputeControlPoint(*held->control, held->position));
}

bool UIRoot::IsOurScroller(const UIRaycastHit& hit) const
{
    return CastTo<UIScroller>(hit.element) && hit.element->GetIsVisibleInHierarchy() && UIElementBelongsToUs(hit.element);
}

// Finds the scroller that should take over the finger, or null if the holder keeps it. A scroller
// never loses the finger this way, nor does a control that can't be raycast through.
const UIRaycastHit* UIRoot::FindScroller(const HeldTouch& touch, std::span<const UIRaycastHit> hits) const
{
    UIElement* holder = touch.control;
    const auto* control = CastTo<UIControl>(holder);
    if (CastTo<UIScroller>(holder) || (control && !control->CanRaycastThrough()))
        return nullptr;
    const auto hit = std::ranges::find_if(hits, [&](const UIRaycastHit& each) { return IsOurScroller(each); });
    if (hit == hits.end())
        return nullptr;
    const auto* scroller = CastTo<UIScroller>(hit->element);
    // Both points are converted to the scroller's own coordinates, so the distance is measured in
    // its units and not in screen pixels.
    const Vector2 movement = ComputeControlPoint(*hit->element, touch.position) - ComputeControlPoint(*hit->element, touch.start);
    const float tolerance = scrollTolerance * UIManager::GetDefinitionScalar();
    // A scroller already in motion takes the finger without further movement. Otherwise the
    // movement must exceed the tolerance: with a scrollTolerance of 10 and a scalar of 2, more
    // than 20.
    return scroller->IsMoving() || Length(scroller->GetScrollMovement(movement)) > tolerance ? &*hit : nullptr;
}

// The old holder gets Leave before the scroller gets Click, so the old one isn't pressed when the
// finger lifts. The start is reset to the present position, and movement counts from the handover.
void UIRoot::GiveToScroller(std::int32_t finger, const UIRaycastHit& scroller)
{
    const Ref<UIRoot> self = this;
    auto held = FindTouch(finger);
    SendTouchEvent(TouchEvent::Leave, *held->control, ComputeControlPoint(*held->control, held->position));
    // Whoever heard of it may have cleared the input, or destroyed something.
    if (!self || !scroller.element || (held = FindTouch(finger)) == heldTouches.end())
        return;
    *held = {finger, scroller.element, held->position, held->position, scroller.worldPoint};
    SendTouchEvent(TouchEvent::Click, *scroller.element, ConvertWorldPointToControlPoint(*scroller.element, scroller.worldPoint));
}

// Lets an element give its finger to the next scroller of this root behind it. False means that
// nothing changed: the finger isn't held by it, there is no camera, or no such scroller follows.
bool UIRoot::PassTouchOn(const UIElement& from)
{
    const auto held = FindTouch(from);
    if (held == heldTouches.end() || !GetActiveCamera())
        return false;
    std::vector<UIRaycastHit> hits;
    CastTouch(held->position, hits);
    UIRaycastHit::Sort(hits);
    // The search begins at the element's own hit, so scrollers in front of it are not considered.
    // If the element is no longer under the finger, there is nothing to pass on to.
    auto next = std::ranges::find_if(hits, [&](const UIRaycastHit& hit) { return hit.element == &from; });
    while (next != hits.end() && (next->element == &from || !IsOurScroller(*next)))
        ++next;
    if (next == hits.end())
        return false;
    GiveToScroller(held->finger, *next);
    return true;
}

void UIRoot::EndTouch(std::int32_t finger, TouchPhase phase, std::span<const UIRaycastHit> hits)
{
    const auto found = FindTouch(finger);
    if (found == heldTouches.end())
        return;
    // Copied and erased before anything is sent, so receivers find the finger free and may change
    // heldTouches without disturbing the rest of this method.
    const HeldTouch held = *found;
    heldTouches.erase(found);
    if (!held.control || !UIManager::GetProcessControlEvents())
        return;
    const Vector2 end = ComputeControlPoint(*held.control, held.position);
    if (phase == TouchPhase::Canceled) { // By the device, not by the player: it mustn't press anything.
        SendTouchEvent(TouchEvent::Leave, *held.control, end);
        return;
    }
    // A finger that hardly moved meant what it went down on, even if it slipped off the edge.
    const float movement = Distance(end, ComputeControlPoint(*held.control, held.start));
    // With a scalar of 2, a movement below 10 gives Release at the point first hit. A longer one
    // gives Release only if the control is still among the hits, though not necessarily in front,
    // and otherwise Leave.
    if (movement < 5 * UIManager::GetDefinitionScalar())
        SendTouchEvent(TouchEvent::Release, *held.control, ConvertWorldPointToControlPoint(*held.control, held.startHit));
    else if (const auto hit = std::ranges::find(hits, held.control, &UIRaycastHit::element); hit != hits.end())
        SendTouchEvent(TouchEvent::Release, *held.control, end);
    else
        SendTouchEvent(TouchEvent::Leave, *held.control, end);
}

bool UIRoot::HasInputControl()
{
    return std::ranges::any_of(*activeUIRoots, [](const Ref<UIRoot>& root) { return root->GetInputControl(); });
}

UIElement* UIRoot::GetInputControl() const
{
    // Touches whose control has been destroyed stay in the list until they are processed, so they
    // are passed over here.
    const auto living = std::ranges::find_if(heldTouches, [](const HeldTouch& touch) { return bool(touch.control); });
    return living == heldTouches.end() ? nullptr : living->control.Get();
}

bool UIRoot::HoldsTouch(const UIElement& element)
{
    return std::ranges::any_of(*activeUIRoots,
                               [&](const Ref<UIRoot>& root) { return root->FindTouch(element) != root->heldTouches.end(); });
}

// A finger whose control has been destroyed doesn't count as held, even while its entry remains.
bool UIRoot::HoldsFinger(std::int32_t finger)
{
    return std::ranges::any_of(*activeUIRoots, [&](const Ref<UIRoot>& root) {
        const auto held = root->FindTouch(finger);
        return held != root->heldTouches.end() && held->control;
    });
}

// ---- Modal roots

std::vector<UIRoot*> UIRoot::GetActiveModalRoots()
{
    std::vector<UIRoot*> roots;
    for (UIRoot* root : *activeUIRoots)
        if (root && root->modal)
            roots.push_back(root);
    return roots;
}

UIRoot* UIRoot::GetTopActiveModalRoot()
{
    UIRoot* top = nullptr;
    // Only a greater z index replaces the choice, so among equals the one earlier in the active
    // roots wins: with 5, 7 and 7 it is the second.
    for (UIRoot* root : *activeUIRoots)
        if (root && root->modal && (!top || root->GetZIndex() > top->GetZIndex()))
            top = root;
    return top;
}

// ---- Where elements are

bool UIRoot::UIElementBelongsToUs(UIElement* element) const
{
    if (!element)
        return false;
    // The override can only add a claim. An element whose override names another root is still
    // judged by its parents below.
    if (element->UIRootOverride == this)
        return true;
    // The climb goes on to the topmost parent. One other root on the way that isn't passthrough is
    // enough to refuse the element, while passthrough roots leave it to the roots around them.
    for (; element; element = element->GetParent()) {
        const auto* root = CastTo<UIRoot>(element);
        if (root && !root->passthrough && root != this)
            return false;
    }
    return true;
}

// The control is tested against its own area, its parents only where they clip their contents. A
// button scrolled out of its list's window is therefore not hit. A null control gives false.
bool UIRoot::IsPointInsideClippedControl(Vector2 uiPoint, UIElement* control)
{
    for (UIElement* element = control; element; element = element->GetParent())
        if ((element == control || element->GetClipContents()) &&
            !UIClipper::PointInPolygon(uiPoint, UIClipper::CalculateClipRect(*element, element != control)))
            return false;
    return control;
}

// The local point is measured from the pivot with y upwards, the result from the top left corner
// with y downwards. For a size of 200 by 100 and a pivot of 0.5 and 0.5, local (0, 0) becomes
// (100, 50) and (-100, 50) becomes (0, 0).
Vector2 UIRoot::ConvertWorldPointToControlPoint(const UIElement& control, Vector3 worldPoint)
{
    const Vector3 local = control.GetTransform().InverseTransformPoint(worldPoint);
    const Vector2 pivot = control.GetPivot();
    const Size size = control.GetRenderSize();
    return {local.x + pivot.x * size.width, pivot.y * size.height - local.y};
}

UIElement* UIRoot::GetClosestElementFromPoint(Vector2 uiPoint, const UIElement* ignoredElement) const
{
    UIElement* closest = nullptr;
    VisitElements(GetSceneObject(), [&](UIElement& element) {
        // Elements without a Renderer are skipped, since they draw nothing of their own that could
        // be pointed at.
        if (&element == ignoredElement || !element.GetSceneObject().GetComponent<Renderer>() ||
            !IsPointInsideClippedControl(uiPoint, &element))
            return;
        // The smaller z is the closer one. At equal depth the element visited first is kept.
        if (!closest || element.GetTransform().GetPosition().z < closest->GetTransform().GetPosition().z)
            closest = &element;
    });
    return closest;
}
