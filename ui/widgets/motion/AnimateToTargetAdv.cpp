/*
 * Sends a row of images from one element to another. DoTween plays at once if both elements have a
 * size; otherwise it sets framesToWait, and EachFrame calls Play when that has run down. Play
 * works out all the times in advance and gives each image five tweens: scatter, appear, fly,
 * shrink and fade. They all belong to this object, so a single Cancel ends the whole burst, which
 * Setup, WhenDisabled and a new Play rely on.
 */
#include "ui/widgets/motion/AnimateToTargetAdv.h"

#include "core/Rand.h"
#include "engine/Tween.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/root/UIManager.h"
#include "ui/render/UIImage.h"

namespace
{

// Takes the element's position as its middle and goes from there by parts of its size. With a
// width of 200, an offsetX of 0.5 adds nothing, 1 adds 100 and 0 takes away 100.
Vector3 FindPoint(const UIElement& element, float offsetX, float offsetY)
{
    const Size size = element.GetRenderSize();
    return element.GetTransform().GetPosition() + Vector3{size.width * (offsetX - 0.5f), size.height * (offsetY - 0.5f), 0};
}

void Show(UIImage& image, float alpha, float scale)
{
    SafeUI::SetAlphaGeneric(&image, alpha);
    image.SetScale({scale, scale});
}

} // namespace

void AnimateToTargetAdv::Setup()
{
    Tween::Cancel(GetSceneObject());
    framesToWait = 0;
    for (const Ref<UIImage>& image : elements) {
        SafeUI::SetVisibility(image, UIElement::VisibilityType::Hidden);
        SafeUI::SetAlphaGeneric(image, 0);
    }
}

void AnimateToTargetAdv::WhenDisabled()
{
    Tween::Cancel(GetSceneObject());
    framesToWait = 0;
}

void AnimateToTargetAdv::DoTween()
{
    if (!targetStartElement || !targetEndElement)
        return;
    const auto hasPlace = [](const UIElement& element) { return element.GetRenderSize().width > 0 || element.GetRenderSize().height > 0; };
    if (hasPlace(*targetStartElement) && hasPlace(*targetEndElement))
        Play();
    else
        framesToWait = 2; // The layout comes at the end of the first. What still has no size then has none.
}

// From 2, the first frame counts down to 1 and the second plays. At 0 nothing is pending, and the
// count stays there.
void AnimateToTargetAdv::EachFrame()
{
    if (framesToWait > 0 && --framesToWait == 0)
        Play();
}

void AnimateToTargetAdv::Play()
{
    // A burst that was still waiting for the layout is dropped, or it would start this one again a
    // frame or two later.
    framesToWait = 0;
    SceneObject& owner = GetSceneObject();
    Tween::Cancel(owner);
    // Checked again because the elements may have gone during the wait.
    if (!targetStartElement || !targetEndElement)
        return;
    const Vector3 start = FindPoint(*targetStartElement, targetStartOffsetX, targetStartOffsetY);
    const Vector3 end = FindPoint(*targetEndElement, targetEndOffsetX, targetEndOffsetY);
    const auto scatter = [&] { return Rand::RandomFloat(rndMin, rndMax) * UIManager::GetDefinitionScalar(); };
    float begin = 0;
    float flight = time1;
    for (const Ref<UIImage>& image : elements) {
        if (!image)
            continue;
        // With the default times, the first image begins at 0.01 s and flies at 0.52 s, the second
        // begins at 0.02 s and flies at 0.54 s. Scattering ends at 0.51 s and 0.52 s, so the pause
        // before the flight grows by delay2 with each image. Empty entries take no time, as they
        // are skipped before this.
        begin += delay1;
        flight += delay1 + delay2;
        // The image keeps its own depth, whatever the depths of the two elements are, so that the
        // order of drawing doesn't change on the way.
        const auto place = [depth = image->GetTransform().GetPosition().z](Vector3 point) { return Vector3{point.x, point.y, depth}; };
        const Vector3 from = place(start);
        const float x = scatter();
        const Vector3 to = from + Vector3{x, scatter(), 0};
        // Before it becomes visible, since its tweens wait for their delay and it would show with
        // its old alpha and scale until then.
        Show(*image, 0, 0);
        image->SetVisibility(UIElement::VisibilityType::Visible);
        const auto move = Bind(image.Get(), [](UIImage& self, Vector3 position) { self.GetTransform().SetPosition(position); });
        Tween::Start<Vector3>(
            owner,
            {.from = from, .to = to, .duration = time1, .delay = begin, .ease = Ease::InOutQuad, .time = TweenTime::Real, .step = move});
        // One value drives both: at a part of 0.5 the alpha is 0.5 and the scale half of scaleUp,
        // 0.6 by default.
        Tween::Start<float>(owner,
                            {.to = 1,
                             .duration = time1,
                             .delay = begin,
                             .ease = Ease::InOutQuad,
                             .time = TweenTime::Real,
                             .step = Bind(image.Get(), [scale = scaleUp](UIImage& self, float part) { Show(self, part, scale * part); })});
        Tween::Start<Vector3>(owner, {.from = to,
                                      .to = place(end),
                                      .duration = time2,
                                      .delay = flight,
                                      .ease = Ease::InOutCubic,
                                      .time = TweenTime::Real,
                                      .step = move});
        // Starts as the flight ends, together with the fade below. For the first image that is
        // 1.52 s by default, and it's over at 2.02 s.
        Tween::Start<float>(owner, {.from = scaleUp,
                                    .duration = time3,
                                    .delay = flight + time2,
                                    .ease = Ease::InBack,
                                    .time = TweenTime::Real,
                                    .step = Bind(image.Get(), [](UIImage& self, float scale) { self.SetScale({scale, scale}); })});
        Tween::Start<float>(owner, {.from = 1,
                                    .duration = time3,
                                    .delay = flight + time2,
                                    .time = TweenTime::Real,
                                    .step = Bind(image.Get(), [](UIImage& self, float alpha) { SafeUI::SetAlphaGeneric(&self, alpha); })});
    }
}

#include "ui/widgets/motion/AnimateToTargetAdv.described.h"
