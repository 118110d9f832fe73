/*
 * Shows rays in a given colour by tinting their picture and growing them to full size, in real
 * time so that it also works while the game stands still.
 */
#include "frontend/rewards/RewardRays.h"

#include "engine/SceneObject.h"
#include "engine/Tween.h"
#include "engine/graphics/Renderer.h"

void RewardRays::Show(Color colour)
{
    constexpr float duration = 0.3f;
    constexpr float strength = 0.25f;

    colour.a = strength;
    picture->ownValues.SetColor("_TintColor", colour * 0.5f); // The shader doubles it.
    GetSceneObject().SetActive(true);
    // A growth still running from an earlier call would otherwise set the scale as well.
    Tween::Cancel(GetSceneObject());
    Tween::Start<float>(GetSceneObject(),
                        {.to = 1,
                         .duration = duration,
                         .ease = Ease::OutQuad,
                         .time = TweenTime::Real,
                         .step = Bind(this, [](RewardRays& self, float size) { self.GetTransform().SetLocalScale(Vector3::one * size); })});
}

void RewardRays::Hide()
{
    Tween::Cancel(GetSceneObject());
    // Inactive until the next Show, which activates the object before it starts the growth.
    GetSceneObject().SetActive(false);
}

#include "frontend/rewards/RewardRays.described.h"
