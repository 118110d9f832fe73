/*
 * Moves an object and its interfaces to the layer that the stage's camera shows.
 */
#include "frontend/rewards/RewardStage.h"

#include "core/Helper.h"
#include "ui/framework/root/UIRoot.h"

void RewardStage::Add(SceneObject& object)
{
    Helper::SetLayer(object, layer, true);
    for (UIRoot* root : object.GetComponentsInChildren<UIRoot>(true))
        root->SetLayer(static_cast<int>(layer));
}
