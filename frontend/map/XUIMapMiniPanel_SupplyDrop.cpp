/*
 * Puts the loot drop panel on the map, passing the work to the XUIPanelLootDropMini that must be
 * on the same scene object.
 */
#include "frontend/map/XUIMapMiniPanel_SupplyDrop.h"

#include "flow/LessonServices.h"
#include "frontend/cards/LootDropManager.h"
#include "frontend/cards/XUIPanelLootDropMini.h"
#include "tuning/MetaConsts.h"

bool XUIMapMiniPanel_SupplyDrop::IsAvailable() const
{
    // Besides the setting and an active drop, the lesson must be done or have a value right now;
    // before that the panel stays away.
    return MetaConstsManager::metaConsts->lootDropShowAsToast && LootDropManager::Instance()->GetIsActive() &&
           ((*LessonServices::isLessonDone)("supplyDrop") || !(*LessonServices::lessonValue)("supplyDrop").empty());
}

void XUIMapMiniPanel_SupplyDrop::Populate()
{
    auto& panel = GetSceneObject().RequireComponent<XUIPanelLootDropMini>();
    panel.InstallEventHandlers();
    panel.Populate();
}

void XUIMapMiniPanel_SupplyDrop::DoUpdate()
{
    GetSceneObject().RequireComponent<XUIPanelLootDropMini>().DoUpdate();
}

#include "frontend/map/XUIMapMiniPanel_SupplyDrop.described.h"
