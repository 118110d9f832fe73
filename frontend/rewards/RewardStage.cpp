#include "frontend/rewards/RewardStage.h"

#include "core/Helper.h"
#include "engine/graphics/Camera.h"
#include "ui/framework/root/UIRoot.h"

void RewardStage::Add(SceneObject& object)
{
    Helper::SetLayer(object, layer, true);
    for (UIRoot* root : object.GetComponentsInChildren<UIRoot>(true))
        root->SetLayer(static_cast<int>(layer));
}

void RewardStage::ShowRays(Camera& camera, std::optional<Color> colour)
{
    constexpr Color ground{0.09f, 0.118f, 0.169f, 1}; // That of the booth's back.
    constexpr float strength = 0.25f;
    camera.backgroundColor = colour ? Lerp(ground, *colour, strength) : ground;
}
