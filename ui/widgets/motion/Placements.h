// Placements.h: small components that keep an object in its place, or hidden, without the code of a screen.
#pragma once

#include "engine/Component.h"
#include "engine/Tween.h"

class UIElement;

/// Keeps its object on the line between two others.
class AnimateToTarget final : public Component
{
    REFLECTED_OBJECT(AnimateToTarget)

public:
    float time = 0; ///< how far it is, from 0 to 1. Animations drive it
    // What is added to the positions of the two, in their units.
    float xOffset = 0;
    float yOffset = 0;
    float xOffset2 = 0;
    float yOffset2 = 0;
    Ref<Transform> targetStartElement;
    Ref<Transform> targetEndElement;

    void WhenCreated() override { EachFrame(); }
    void EachFrame() override;
};

/// Keeps its element at a part of the size of another one.
class AnimateUIOffsetInRect final : public Component
{
    REFLECTED_OBJECT(AnimateUIOffsetInRect)

public:
    float offsetX = 0; ///< 1 is the whole width
    float offsetY = 0;
    Ref<UIElement> parentElement;

    void WhenCreated() override { EachFrame(); }
    void EachFrame() override;
};

/// Lets its object grow whenever it becomes active.
class EaseScaleIn final : public Component
{
    REFLECTED_OBJECT(EaseScaleIn)

public:
    float tweenTime = 0.5f; ///< in seconds
    float tweenDelay = 0;   ///< in seconds
    float startScale = 0;
    float endScale = 1;
    Ease easyingType = Ease::Linear;

    void WhenEnabled() override;
    void WhenDisabled() override { tween.Cancel(); }

private:
    void SetScale(float scale);

    Tween tween;
};

/// Keeps its element hidden, whoever shows it.
class XUIPCSpinnerAnimation final : public Component
{
    REFLECTED_OBJECT(XUIPCSpinnerAnimation)

public:
    void EachFrame() override;
};
