// UIFader.h: fades a part of the interface in and out.
#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "ui/framework/motion/UIEasedValue.h"
#include "ui/framework/motion/XUIAlphaState.h"

/// Multiplies the alpha that everything has by a factor. Who sets an alpha meanwhile sets what it's multiplied with. While it's disabled,
/// everything shows as it is.
class UIFader final : public Component
{
    REFLECTED_OBJECT(UIFader)

public:
    enum class Mode {
        UI,          ///< pictures, frames and texts on the object and below it, and 3D objects that have a UI3DScaler
        UISingle,    ///< the same on the object alone
        MeshRenderer ///< whatever has a mesh there and below
    };

    bool fadeIn = true; ///< otherwise fades to a higher factor change nothing, though they take their time
    bool fadeOut = true;

    Mode GetMode() const { return mode; }
    void SetMode(Mode value) { mode = value; }

    /// Goes from one factor to the other, after a delay. Times are in seconds of the interface. What shows now takes part, hidden or not.
    void BeginFade(EasingFunctions::EaseType type, float start, float end, float duration, float delay);
    /// Called once, when the next fade that began, or the present one, is over.
    void OnComplete(Callback<void()> action) { onComplete = std::move(action); }
    /// As if a fade from 1 to 0 were over, of which nobody is told.
    void ClearFade();
    bool IsFadingOut() const { return factor.GetEnd() <= 0; }
    /// Shows everything as it is.
    void RestoreOriginalMaterialColours();

    void EachFrame() override;
    void WhenDisabled() override { RestoreOriginalMaterialColours(); }

protected:
    Mode mode = Mode::UI;

private:
    void ApplyAlpha();

    UIEasedValue factor;
    float alpha = 0; ///< the factor that everything has
    bool isApplied = false;
    XUIAlphaState elements;
    Callback<void()> onComplete;
};
