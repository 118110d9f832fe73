// UIScaler.h: lets an element, such as a dialog, grow when it comes and shrink when it goes.
#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include "ui/framework/motion/UIEasedValue.h"

class UIElement;

/// On an object without an element, it scales the objects directly below. An element for which nobody begins anything else grows from
/// nothing in its first second.
class UIScaler final : public Component
{
    REFLECTED_OBJECT(UIScaler)

public:
    /// Goes from one scale to the other, after a delay. Times are in seconds of the interface.
    void BeginScale(EasingFunctions::EaseType type, float start, float end, float duration, float delay);
    /// Grows a little too far, and settles.
    void BeginScaleIn(float seconds, float wait) { BeginScale(EasingFunctions::EaseType::BackEaseOut, 0.7f, 1, seconds, wait); }
    void BeginScaleOut(float seconds, float wait) { BeginScale(EasingFunctions::EaseType::BackEaseIn, 1, 0.7f, seconds, wait); }
    /// Called once, when the next scaling that began, or the present one, is over.
    void OnComplete(Callback<void()> action) { onComplete = std::move(action); }
    bool IsScalingOut() const { return scale.GetEnd() <= 0.7f; }

    void WhenCreated() override;
    void EachFrame() override;

private:
    struct Child {
        Ref<Transform> transform;
        Vector3 original;
        Vector3 shown; ///< what the scaler set it to
    };

    void ApplyScale();

    Ref<UIElement> element;
    UIEasedValue scale;
    Callback<void()> onComplete;
    std::vector<Child> children;
};
