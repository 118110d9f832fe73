/*
 * BeginFade captures the elements, then EachFrame moves the factor on and multiplies their alpha
 * by it. Disabling the fader or beginning another fade first puts the factor back to 1.
 */
#include "ui/framework/motion/UIFader.h"

#include "ui/framework/root/UIRoot.h"

void UIFader::BeginFade(EasingFunctions::EaseType type, float start, float end, float duration, float delay)
{
    // Elements that aren't captured again would otherwise keep the last fade's factor.
    RestoreOriginalMaterialColours();
    elements.Capture(GetSceneObject(), static_cast<XUIAlphaState::Scope>(mode));
    factor = UIEasedValue(type, start, end, duration, delay);
    alpha = factor.Get();
    ApplyAlpha();
    const auto* element = GetSceneObject().GetComponent<UIElement>();
    if (element && element->GetRoot())
        element->GetRoot()->ForceUpdate();
}

void UIFader::ClearFade()
{
    factor = UIEasedValue(EasingFunctions::EaseType::Linear, 1, 0, 1, 0);
    factor.End();
    onComplete = nullptr;
}

void UIFader::RestoreOriginalMaterialColours()
{
    if (std::exchange(isApplied, false))
        elements.SetAlpha(1);
    elements.Clear();
}

void UIFader::EachFrame()
{
    // After ClearFade the fade is over, but its end may not be applied yet, hence the second test.
    if (factor.IsOver() && alpha == factor.GetEnd())
        return;
    if (factor.Advance() && onComplete) {
        // The action may destroy this fader.
        const Ref<UIFader> self = this;
        const auto action = onComplete; // It may set another one.
        action();
        if (!self)
            return;
    }
    if (alpha == factor.Get())
        return;
    alpha = factor.Get();
    ApplyAlpha();
}

void UIFader::ApplyAlpha()
{
    // With equal ends, such as 1 and 1, nothing is applied.
    if ((factor.GetStart() < factor.GetEnd() && fadeIn) || (factor.GetStart() > factor.GetEnd() && fadeOut)) {
        isApplied = true;
        elements.SetAlpha(alpha);
    }
}

#include "ui/framework/motion/UIFader.described.h"
