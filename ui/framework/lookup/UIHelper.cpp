#include "ui/framework/lookup/UIHelper.h"

#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/input/InputManager.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/view/UIUtility.h"
#include "ui/render/text/UITextBlock.h"

// ---- Buttons

namespace
{

using Listeners = UIButton::TouchListeners UIButton::*;

void Add(const SceneObject* root, std::string_view controlID, Listeners event, const UIHelper::ButtonHandler& handler)
{
    if (auto* button = Helper::FindInChildren<UIButton>(root, controlID))
        (button->*event).Add(handler);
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
    if (*pushWaitState)
        (*pushWaitState)(visibilityDelaySecs);
}

void UIHelper::DismissServerWaitDialog()
{
    if (*popWaitState)
        (*popWaitState)();
}

void UIHelper::ServerWaitScope::Dismiss()
{
    if (!std::exchange(dismissed, true))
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
    const float approach = Dot(plane.normal, ray.direction);
    // The ray begins at the near plane, and may have passed the element there.
    const float distance = approach == 0 ? 0 : -plane.GetDistance(ray.origin) / approach;
    return ConvertWorldPointToControlPoint(control, ray.GetPoint(distance));
}

Rect UIHelper::GetRegionRect(const UIElement& region)
{
    return UIUtility::CalculateRenderRect(region, true);
}
