/*
 * Reveals a button in stages. FadeIn sets the starting look and starts five tweens at once, whose
 * delays put them one after another: the small starting scale, the width, the height, the fading
 * cover and the end. The cover and the two edges are shown, hidden and faded together, and the
 * edges take part only if both are there. Complete hides the cover and calls those who wait.
 */
#include "ui/framework/controls/UIButtonFadeIn.h"

#include "ui/framework/root/UIManager.h"
#include "ui/render/UIBorder.h"

void UIButtonFadeIn::WhenEnabled()
{
    if (!scalingElement || !coveringBorder)
        return;
    // Full size without a cover is how the button rests if fadeInOnEnable is off.
    scalingElement->SetScale(Vector2::one);
    HideCovering();
    if (fadeInOnEnable)
        FadeIn();
}

void UIButtonFadeIn::ShowCovering()
{
    SetCoveringVisible(true);
}

void UIButtonFadeIn::HideCovering(const Callback<void()>& onComplete)
{
    SetCoveringVisible(false);
    if (onComplete)
        onComplete();
}

void UIButtonFadeIn::SetCoveringVisible(bool visible)
{
    const auto visibility = visible ? UIElement::VisibilityType::Visible : UIElement::VisibilityType::Hidden;
    if (coveringBorder)
        coveringBorder->SetVisibility(visibility);
    if (HasEdges()) {
        borderTop->SetVisibility(visibility);
        borderBottom->SetVisibility(visibility);
    }
}

void UIButtonFadeIn::FadeIn(Callback<void()> onComplete)
{
    if (!scalingElement || !coveringBorder)
        return;
    // Left running, the old tweens would set the same scales and alpha as the new ones.
    for (const Tween& tween : running)
        tween.Cancel();
    completed.Add(std::move(onComplete));

    ShowCovering();
    SetAlpha(1);
    // The element has no size until the first tween, after startDelay, gives it the starting
    // scale.
    scalingElement->SetScale({});
    if (HasEdges()) {
        for (const Ref<UIBorder>& edge : {borderTop, borderBottom}) {
            edge->SetScale({0, edge->GetScale().y});
            edge->SetOffset({});
        }
    }

    // Each delay counts from now, so it includes the stages before it. With the default values the
    // width starts at 0.25 seconds, the height at 0.35 and the fade at 0.45, and Complete comes at
    // 0.75.
    const float widthDelay = startDelay + delay0;
    const float heightDelay = widthDelay + time1 + delay1;
    const float fadeDelay = heightDelay + time2;
    const auto start = [](const Component& owner, TweenValues<float> values) {
        values.time = TweenTime::Real;
        return Tween::Start(owner.GetSceneObject(), std::move(values));
    };
    // The first tween is given only a delay and a step, the last only a delay and a callback for
    // its end: they mark a moment and animate nothing.
    running = {
        start(*scalingElement, {.delay = startDelay,
                                .step = Bind(this, [](UIButtonFadeIn& self,
                                                      float) { self.scalingElement->SetScale({self.startScaleX, self.startScaleY}); })}),
        start(*scalingElement, {.from = startScaleX,
                                .to = 1,
                                .duration = time1,
                                .delay = widthDelay,
                                .ease = easyingType1,
                                .step = Bind<&UIButtonFadeIn::ScaleWidth>(this)}),
        start(*scalingElement, {.from = startScaleY,
                                .to = 1,
                                .duration = time2,
                                .delay = heightDelay,
                                .ease = easyingType2,
                                .step = Bind<&UIButtonFadeIn::ScaleHeight>(this)}),
        start(*coveringBorder, {.from = 1,
                                .to = 0,
                                .duration = time3,
                                .delay = fadeDelay,
                                .ease = easyingType3,
                                .step = Bind<&UIButtonFadeIn::SetAlpha>(this)}),
        start(*this, {.delay = fadeDelay + time3, .done = Bind<&UIButtonFadeIn::Complete>(this)}),
    };
}

void UIButtonFadeIn::ScaleWidth(float scale)
{
    // The height stays at startScaleY meanwhile, which makes the thin line. The edges keep their
    // own height.
    scalingElement->SetScale({scale, startScaleY});
    if (HasEdges())
        for (const Ref<UIBorder>& edge : {borderTop, borderBottom})
            edge->SetScale({scale, edge->GetScale().y});
}

void UIButtonFadeIn::ScaleHeight(float scale)
{
    scalingElement->SetScale({1, scale});
    if (!HasEdges())
        return;
    // Half the height of the top border, in units without the definition scalar, times the scale.
    // A height of 200 with a scalar of 2 and a scale of 0.5 gives 25, so the edges get offsets of
    // -25 and 25.
    const float way = borderTop->GetFinalRect().height / UIManager::GetDefinitionScalar() / 2 * scale;
    borderTop->SetOffset({0, -way});
    borderBottom->SetOffset({0, way});
}

void UIButtonFadeIn::SetAlpha(float alpha)
{
    const auto set = [alpha](UIBorder& border) {
        // Only the alpha is replaced, so each border keeps its own tint.
        Color colour = border.GetVertexColour();
        colour.a = alpha;
        border.SetVertexColour(colour);
    };
    set(*coveringBorder);
    if (HasEdges()) {
        set(*borderTop);
        set(*borderBottom);
    }
}

void UIButtonFadeIn::Complete()
{
    HideCovering();
    // The list is emptied before anyone is called, so a listener that starts another FadeIn adds
    // its callback to a fresh list.
    std::exchange(completed, {}).Broadcast("FadeIn");
}

void UIButtonFadeIn::LetGo()
{
    running.clear(); // Their callbacks keep this memory.
    completed.Clear();
}

#include "ui/framework/controls/UIButtonFadeIn.described.h"
