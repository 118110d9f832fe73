#include "ui/framework/motion/UIScaler.h"

#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"

void UIScaler::WhenCreated()
{
    element = GetSceneObject().GetComponent<UIElement>();
}

void UIScaler::BeginScale(EasingFunctions::EaseType type, float newStart, float newEnd, float newDuration, float newDelay)
{
    easeValue.easeType = type;
    start = newStart;
    end = newEnd;
    duration = newDuration;
    delay = newDelay;
    timer = 0;
    onCompleteFired = false;
    scale = CalculateScale();

    const std::vector<Child> before = std::exchange(children, {});
    for (Transform* below : GetTransform().GetChildren()) {
        // What is still scaled from the last time hasn't become another size.
        const Vector3 shown = below->GetLocalScale();
        const auto known =
            std::ranges::find_if(before, [&](const Child& child) { return child.transform == below && child.shown == shown; });
        children.push_back({below, known != before.end() ? known->original : shown, shown});
    }
    ApplyScale();
}

float UIScaler::CalculateScale() const
{
    constexpr float minScaleLimit = 0.0001f; // At 0, nothing could be found any more by where it is.
    return std::max(minScaleLimit, easeValue.Calculate(timer, start, end - start, duration));
}

void UIScaler::ApplyScale()
{
    if (element) {
        element->SetScale(Vector2::one * scale);
        element->ForceClearTotallyClipped();
        return;
    }
    for (Child& child : children) {
        child.shown = child.original * scale;
        if (child.transform)
            child.transform->SetLocalScale(child.shown);
    }
}

void UIScaler::EachFrame()
{
    if (onCompleteFired && timer >= duration)
        return;
    if (delay > 0) {
        delay = std::max(delay - UIManager::GetDeltaTime(), 0.f);
        return;
    }
    timer = std::min(timer + UIManager::GetDeltaTime(), duration);
    scale = CalculateScale();
    ApplyScale();
    if (element)
        element->InvalidateRenderRecursive();
    if (timer < duration || std::exchange(onCompleteFired, true) || !onComplete)
        return;
    const auto action = onComplete; // It may set another one.
    action();
}

#include "ui/framework/motion/UIScaler.described.h"
