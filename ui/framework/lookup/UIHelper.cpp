/*
 * Keeps a pool of images that dim what is behind dialogs, and offers static helpers for buttons,
 * texts, server waits and coordinates. ShowFader takes a free slot, HideFader fades it out, and
 * FreeFader gives it back once the fade is over. activeFaderSlots holds the taken slots as indices
 * into faderImages, so the images must be set first. The button helpers look their control up by
 * name in each call and keep no reference to it.
 */
#include "ui/framework/lookup/UIHelper.h"

#include "core/Helper.h"
#include "engine/Log.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/motion/UIFader.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/UIBorder.h"
#include "ui/render/text/UITextBlock.h"

// ---- Faders

namespace
{

constexpr float defaultFaderDuration = 0.5f;
constexpr float blackFaderDuration = 1 / 60.f;
constexpr Color colourDefaultFaderImage = Color{22, 12, 4, 150} / 255;
constexpr Color colourDarkFaderImage = Color{22, 12, 4, 222} / 255;
constexpr Color colourBlackFaderImage = Color::black;

} // namespace

void UIHelper::SetFaderImages(std::vector<UIElementContainer::FaderImage> images)
{
    // Slots are indices into the old list. Once they are forgotten here, HideFader ignores such a
    // number until ShowFader hands it out again.
    activeFaderSlots.clear();
    faderImages = std::move(images);
}

int UIHelper::FindFreeFaderSlot(bool useDarkFader, bool useBlackFader) const
{
    // Both flags must match exactly. A slot that is still fading out counts as taken, and an image
    // without a border is passed over.
    for (int slot = 0; slot < int(faderImages.size()); ++slot) {
        const UIElementContainer::FaderImage& image = faderImages[slot];
        if (image.uiBorder && image.isDark == useDarkFader && image.isBlack == useBlackFader &&
            std::ranges::find(activeFaderSlots, slot) == activeFaderSlots.end())
            return slot;
    }
    return -1;
}

int UIHelper::ShowFader(int onLayer, int newFaderZIndex, bool useDarkFader, bool useBlackFader)
{
    const int slot = FindFreeFaderSlot(useDarkFader, useBlackFader);
    if (slot < 0)
        return slot;
    activeFaderSlots.push_back(slot);
    const UIElementContainer::FaderImage& image = faderImages[slot];
    image.uiBorder->SetZIndex(newFaderZIndex);
    image.uiBorder->GetSceneObject().SetLayer(onLayer);
    // If both flags are set, dark decides the colour, but black still decides the duration below.
    image.uiBorder->SetVertexColour(useDarkFader ? colourDarkFaderImage : useBlackFader ? colourBlackFaderImage : colourDefaultFaderImage);
    image.uiBorder->GetSceneObject().SetActive(true);
    if (image.fader) {
        // UIFader keeps its action after calling it. Without this reset, the FreeFader left from
        // the last HideFader would run at the end of this fade-in and hide the image again.
        image.fader->OnComplete({});
        image.fader->BeginFade(EasingFunctions::EaseType::CubicEaseOut, 0, 1, useBlackFader ? blackFaderDuration : defaultFaderDuration, 0);
    }
    return slot;
}

void UIHelper::HideFader(int faderSlot, float duration)
{
    if (std::ranges::find(activeFaderSlots, faderSlot) == activeFaderSlots.end())
        return;
    UIFader* fader = faderImages[faderSlot].fader;
    if (!fader || !fader->IsActiveAndEnabled()) { // It would never end.
        FreeFader(faderSlot);
        return;
    }
    fader->OnComplete(Bind(this, [faderSlot](UIHelper& self) { self.FreeFader(faderSlot); }));
    fader->BeginFade(EasingFunctions::EaseType::CubicEaseOut, 1, 0, duration > 0 ? duration : defaultFaderDuration, 0);
}

void UIHelper::FreeFader(int faderSlot)
{
    // SetFaderImages may have replaced the list during the fade. Slot 2 of three images would lie
    // outside a new list of one, so a slot that is no longer taken must end here, before it serves
    // as an index.
    if (std::erase(activeFaderSlots, faderSlot) == 0)
        return;
    if (const UIBorder* border = faderImages[faderSlot].uiBorder)
        border->GetSceneObject().SetActive(false); // Which gives it its colour back.
}

// ---- Buttons

namespace
{

using Listeners = UIButton::TouchListeners UIButton::*;

void Add(const SceneObject* root, std::string_view controlID, Listeners event, const UIHelper::ButtonHandler& handler)
{
    if (auto* button = Helper::FindInChildren<UIButton>(root, controlID))
        (button->*event).Add(handler);
    else
        Log::Warning(fmt::format("{} has no button \"{}\".", root ? root->GetName() : "Nothing", controlID));
}

void Remove(const SceneObject* root, std::string_view controlID, Listeners event, const UIHelper::ButtonHandler& handler)
{
    if (auto* button = Helper::FindInChildren<UIButton>(root, controlID))
        (button->*event).Remove(handler);
}

} // namespace

void UIHelper::AddButtonClickHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler)
{
    Add(root, controlID, &UIButton::onClickEvent, handler);
}

void UIHelper::RemoveButtonClickHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler)
{
    Remove(root, controlID, &UIButton::onClickEvent, handler);
}

void UIHelper::AddButtonReleaseHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler)
{
    Add(root, controlID, &UIButton::onReleaseEvent, handler);
}

void UIHelper::RemoveButtonReleaseHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler)
{
    Remove(root, controlID, &UIButton::onReleaseEvent, handler);
}

void UIHelper::AddButtonLeaveHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler)
{
    Add(root, controlID, &UIButton::onLeaveEvent, handler);
}

void UIHelper::RemoveButtonLeaveHandler(const SceneObject* root, std::string_view controlID, const ButtonHandler& handler)
{
    Remove(root, controlID, &UIButton::onLeaveEvent, handler);
}

void UIHelper::ResetButtonEventsAll(const SceneObject* root, std::string_view controlID)
{
    if (auto* button = Helper::FindInChildren<UIButton>(root, controlID))
        button->ResetAllEvents();
}

void UIHelper::SetTextBlockText(const SceneObject* root, std::string_view controlID, const std::string& text)
{
    SafeUI::SetText(Helper::FindInChildren<UITextBlock>(root, controlID), text);
}

// ---- Waiting for the server

void UIHelper::ShowServerWaitDialog(float visibilityDelaySecs)
{
    pushWaitState(visibilityDelaySecs);
}

void UIHelper::DismissServerWaitDialog()
{
    popWaitState();
}

void UIHelper::ServerWaitScope::Dismiss()
{
    // Setting the flag first makes the destructor's call do nothing after an explicit one. The
    // count protects the waits of others: a scope made at 3 finds 4 after a flush, and popping
    // then could take away a wait that began later.
    if (!std::exchange(dismissed, true) && flushes == *waitFlushes)
        DismissServerWaitDialog();
}

// ---- Places

Vector2 UIHelper::ConvertWorldPointToControlPoint(const UIElement& control, Vector3 worldPoint)
{
    return UIRoot::ConvertWorldPointToControlPoint(control, worldPoint);
}

Vector2 UIHelper::GetTouchPositionToControlPointOffset(const UIElement& control, float offsetDistance, int touchIndex)
{
    const Camera* camera = control.GetRoot() ? control.GetRoot()->GetActiveCamera() : nullptr;
    if (!camera)
        return {};
    const Ray ray = camera->ScreenToRay(Zub::InputManager::TouchPosition(touchIndex));
    const Vector3 forward = control.GetTransform().GetForward();
    const Plane plane = Plane::Through(control.GetTransform().GetPosition() - forward * offsetDistance, forward);
    // With the plane 10 units ahead, an approach of 1 gives a distance of 10 and one of 0.5 gives
    // 20; a plane 2 units behind gives -2. At 0 the ray runs along the plane, and its origin is
    // used rather than dividing by zero.
    const float approach = Dot(plane.normal, ray.direction);
    // The ray begins at the near plane, and may have passed the element there.
    const float distance = approach == 0 ? 0 : -plane.GetDistance(ray.origin) / approach;
    return ConvertWorldPointToControlPoint(control, ray.GetPoint(distance));
}

Rect UIHelper::GetRegionRect(const UIElement& region)
{
    return UIUtility::CalculateRenderRect(region, true);
}

std::optional<Rect> UIHelper::GetScreenRect(const UIElement& element)
{
    const Camera* camera = element.GetRoot() ? element.GetRoot()->GetActiveCamera() : nullptr;
    const Size size = element.GetRenderSize();
    if (!camera || size.width <= 0 || size.height <= 0)
        return {};
    const Vector2 pivot = element.GetPivot();
    Vector2 minimum = Vector2::one * INFINITY, maximum = Vector2::one * -INFINITY;
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{1, 0}, Vector2{0, 1}, Vector2{1, 1}}) {
        // Corners count downwards from the upper left, local y upwards from the pivot. For a size
        // of 200 by 100 with the pivot at 0.5, 0.5, the corner 0, 0 lies at -100, 50 and the
        // corner 1, 1 at 100, -50.
        const Vector3 local{(corner.x - pivot.x) * size.width, (pivot.y - corner.y) * size.height, 0};
        const Vector3 point = camera->WorldToViewport(element.GetTransform().TransformPoint(local));
        // A corner level with the camera or behind it has no usable projection, so a single one is
        // enough to give no rectangle.
        if (point.z <= 0)
            return {};
        // Viewport y counts from below, so 0.75 there becomes 0.25 from above.
        minimum = {std::min(minimum.x, point.x), std::min(minimum.y, 1 - point.y)};
        maximum = {std::max(maximum.x, point.x), std::max(maximum.y, 1 - point.y)};
    }
    return Rect::FromCorners(minimum, maximum);
}
