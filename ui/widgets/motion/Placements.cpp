/*
 * Independent components that set a position, an offset, a scale or a visibility on their own
 * object. All but EaseScaleIn do so anew in each frame, so they override what others set in
 * between; EaseScaleIn runs one tween per activation and cancels it when disabled.
 */
#include "ui/widgets/motion/Placements.h"

#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"

void AnimateToTarget::EachFrame()
{
    if (!targetStartElement || !targetEndElement)
        return;
    const Vector3 start = targetStartElement->GetPosition() + Vector3{xOffset, yOffset, 0};
    const Vector3 end = targetEndElement->GetPosition() + Vector3{xOffset2, yOffset2, 0};
    // Beyond 0 and 1 the object stops at the ends: a time of 1.3 puts it at the end point.
    Vector3 position = start + (end - start) * std::clamp(time, 0.f, 1.f);
    // The depth remains the object's own.
    position.z = GetTransform().GetPosition().z;
    GetTransform().SetPosition(position);
}

void AnimateUIOffsetInRect::EachFrame()
{
    auto* element = GetSceneObject().GetComponent<UIElement>();
    if (!parentElement || !element)
        return;
    const Size size = parentElement->GetRenderSize();
    // The render size is in scaled units and the offset in layout units: a width of 400, an
    // offsetX of 0.5 and a scalar of 2 give 100.
    element->SetOffset(Vector2{size.width * offsetX, size.height * offsetY} / UIManager::GetDefinitionScalar());
}

void EaseScaleIn::WhenEnabled()
{
    // At once, or the object would keep its former scale during tweenDelay.
    SetScale(startScale);
    tween = Tween::Start<float>(GetSceneObject(), {.from = startScale,
                                                   .to = endScale,
                                                   .duration = tweenTime,
                                                   .delay = tweenDelay,
                                                   .ease = easyingType,
                                                   .step = Bind<&EaseScaleIn::SetScale>(this)});
}

void EaseScaleIn::SetScale(float scale)
{
    if (auto* element = GetSceneObject().GetComponent<UIElement>())
        element->SetScale({scale, scale}); // It scales its object.
    else
        GetTransform().SetLocalScale({scale, scale, scale});
}

void XUIPCSpinnerAnimation::EachFrame()
{
    if (auto* element = GetSceneObject().GetComponent<UIElement>())
        element->SetVisibility(UIElement::VisibilityType::Hidden);
}

#include "ui/widgets/motion/Placements.described.h"
