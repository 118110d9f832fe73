/*
 * Runs one eased scale over time and applies it to the object's element, or without one to the
 * objects directly below. BeginScale notes the children and their sizes, EachFrame advances the
 * value until it's over, and both call ApplyScale. The element is looked up once, at creation.
 */
#include "ui/framework/motion/UIScaler.h"

#include "ui/framework/element/UIElement.h"
#include "ui/framework/root/UIManager.h"

void UIScaler::WhenCreated()
{
    element = GetSceneObject().GetComponent<UIElement>();
}

void UIScaler::BeginScale(EasingFunctions::EaseType type, float start, float end, float duration, float delay)
{
    scale = UIEasedValue(type, start, end, duration, delay);
    const std::vector<Child> before = std::exchange(children, {});
    for (Transform* below : GetTransform().GetChildren()) {
        // What is still scaled from the last time hasn't become another size.
        const Vector3 shown = below->GetLocalScale();
        // Taking a shrunk size as the original would add up: 0.7 of 0.7 leaves 0.49. A child that
        // something else resized meanwhile counts with its new size.
        const auto known =
            std::ranges::find_if(before, [&](const Child& child) { return child.transform == below && child.shown == shown; });
        children.push_back({below, known != before.end() ? known->original : shown, shown});
    }
    ApplyScale();
}

void UIScaler::ApplyScale()
{
    constexpr float minScaleLimit = 0.0001f; // At 0, nothing could be found any more by where it is.
    const float factor = std::max(minScaleLimit, scale.Get());
    if (element) {
        element->SetScale(Vector2::one * factor);
        element->InvalidateRenderRecursive();
        element->ForceClearTotallyClipped();
        return;
    }
    for (Child& child : children) {
        child.shown = child.original * factor;
        if (child.transform)
            child.transform->SetLocalScale(child.shown);
    }
}

void UIScaler::EachFrame()
{
    if (scale.IsOver())
        return;
    const bool isAtEnd = scale.Advance();
    ApplyScale();
    if (!isAtEnd || !onComplete)
        return;
    // The copy keeps the callable alive while it runs, even if it calls OnComplete.
    const auto action = onComplete; // It may set another one.
    action();
}

#include "ui/framework/motion/UIScaler.described.h"
