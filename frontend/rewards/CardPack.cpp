/*
 * Lays out the cards of a pack, dresses the pack and moves both. Layout gives each card its target
 * and activates it, upon which CardPositionAnimation works out a way that it then follows by
 * lerpValue. CardPackMotion sways its object in waves whose strength RotateTween changes, and the
 * camera's field of view follows the shape of the screen.
 */
#include "frontend/rewards/CardPack.h"

#include "core/Rand.h"
#include "engine/SceneObject.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Screen.h"

void CardPack::Layout(std::size_t count) const
{
    // All go off first, so that cards already shown also run WhenEnabled again when they're
    // switched on below.
    for (const Ref<SceneObject>& card : cards)
        card->SetActive(false);
    const auto layouts = places->GetTransform().GetChildren();
    if (count == 0 || layouts.empty())
        return;
    // The layout at count - 1 is for that many cards, and the last one serves for more: with 3
    // layouts, 5 cards use the third. Cards without a place in it stay hidden.
    const auto targets = layouts[std::min(count, layouts.size()) - 1]->GetChildren();
    for (std::size_t i = 0; i < std::min({count, targets.size(), cards.size()}); ++i) {
        // Before SetActive, as WhenEnabled reads the target.
        cards[i]->GetComponentInChildren<CardPositionAnimation>(true)->targetObject = &targets[i]->GetSceneObject();
        cards[i]->SetActive(true);
    }
}

// Takes the targets, not the cards, so it holds while they still fly: x of -2, 0 and 5 gives 1.
// Layout must come first.
float CardPack::GetMiddle() const
{
    float sum = 0, count = 0;
    for (const Ref<SceneObject>& card : cards)
        if (const SceneObject* target =
                card->IsActive() ? card->GetComponentInChildren<CardPositionAnimation>(true)->targetObject.Get() : nullptr) {
            sum += target->GetTransform().GetLocalPosition().x;
            ++count;
        }
    return count > 0 ? sum / count : 0;
}

void CardPack::SetLook(const CardLayoutPackSetup& setup) const
{
    const auto type = static_cast<std::size_t>(setup.packType);
    for (const Ref<Renderer>& renderer : packRenderers)
        if (type < packMaterials.size())
            renderer->SetMaterial(packMaterials[type]);
    // The first fitting shape wins, and one without types fits every pack, so shapes after it
    // aren't reached. If none fits, all parts are hidden.
    const auto shown = std::ranges::find_if(
        packShapes, [&](const CardPackShape& shape) { return shape.types.empty() || std::ranges::count(shape.types, setup.packType) > 0; });
    for (auto shape = packShapes.begin(); shape != packShapes.end(); ++shape)
        for (const Ref<SceneObject>& part : shape->parts)
            part->SetActive(shape == shown);
    for (std::size_t i = 0; i < packRarityObjects.size(); ++i)
        packRarityObjects[i]->SetActive(i == static_cast<std::size_t>(setup.packRarity));
}

void CardPackMotion::WhenCreated()
{
    // Shifts the waves, so that packs with different numbers don't sway in step.
    random = static_cast<float>(Rand::RandomInt(5));
}

void CardPackMotion::RotateTween(float start, float end, float seconds)
{
    // Two tweens at once would both write tweenScale.
    Tween::Cancel(GetSceneObject());
    Tween::Start<float>(GetSceneObject(), {.from = start,
                                           .to = end,
                                           .duration = seconds,
                                           .ease = Ease::InOutSine,
                                           .time = TweenTime::Real,
                                           .step = Bind(this, [](CardPackMotion& self, float value) { self.tweenScale = value; })});
}

void CardPackMotion::EachFrameLate()
{
    time += Time::unscaledDelta;
    // Replaces the whole local rotation. With valueScaleX 10 and tweenScale 0.5, the first angle
    // swings between -5 and 5.
    GetTransform().SetLocalRotation(Quaternion::Euler({std::sin(random + time * timeScaleX) * valueScaleX * tweenScale,
                                                       std::cos(random + time * timeScaleY) * valueScaleY * tweenScale, 0}));
}

void CardPositionAnimation::WhenEnabled()
{
    way.reset();
    const Transform* scene = GetTransform().GetParent();
    if (!scene || !startObject || !targetObject)
        return;
    // In the parent's space, so the way moves along with the parent; later moves of the target
    // itself aren't followed.
    const auto makePose = [&](Vector3 position, Quaternion rotation) {
        return Pose{.position = scene->InverseTransformPoint(position), .rotation = Inverse(scene->GetRotation()) * rotation};
    };
    const Transform& start = startObject->GetTransform();
    const Transform& target = targetObject->GetTransform();
    way = std::array{makePose(start.GetPosition(), start.GetRotation()),
                     makePose(target.GetPosition() + Vector3::forward, Quaternion::Euler({10, 0, 0})),
                     makePose(target.GetPosition(), target.GetRotation())};
}

void CardPositionAnimation::EachFrameLate()
{
    if (!way)
        return;
    // At 0.25 the card is halfway to the middle pose, at 0.75 halfway from there to the target. At
    // 0.5 it is in the middle pose, so nothing jumps.
    const bool isFirstHalf = lerpValue <= 0.5f;
    const Pose& from = way->at(isFirstHalf ? 0 : 1);
    const Pose& to = way->at(isFirstHalf ? 1 : 2);
    const float part = std::clamp(isFirstHalf ? lerpValue * 2 : lerpValue * 2 - 1, 0.f, 1.f);
    GetTransform().SetLocalPosition(Lerp(from.position, to.position, part));
    GetTransform().SetLocalRotation(Slerp(from.rotation, to.rotation, part));
}

void ChestrewardCameraRatioFix::EachFrameLate()
{
    // 1920 by 1080 gives 1.78 - 1 = 0.78, so 78% of the way from maxFov to minFov. Square or
    // upright screens get maxFov, those of 2:1 or wider minFov.
    if (cam)
        cam->fieldOfView =
            std::lerp(maxFov, minFov, std::clamp(static_cast<float>(Screen::width) / static_cast<float>(Screen::height) - 1, 0.f, 1.f));
}

#include "frontend/rewards/CardPack.described.h"
