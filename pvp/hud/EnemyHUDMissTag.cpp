/*
 * Puts a tag on the HUD for a missed shot and moves it in each late frame, until its time is up or
 * no match is on. Show() makes the widget and gives it the place and the time; from then on it
 * needs no caller, as EachFrameLate() destroys it.
 */
#include "pvp/hud/EnemyHUDMissTag.h"

#include "core/SceneManager.h"
#include "engine/Time.h"
#include "engine/graphics/Camera.h"
#include "flow/menus/MenuController.h"
#include "missions/MatchServices.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/root/UIManager.h"
#include "ui/framework/root/UIRoot.h"
#include "ui/hud/GameHUDManager.h"
#include "ui/render/UIMeshSpawner.h"

void EnemyHUDMissTag::Show(Vector3 source, float seconds)
{
    const UIPrefabContainer* templates = MenuController::uiPrefabs();
    const SceneObject* original = templates ? templates->prefabGameEnemyHUDMissTag.Get() : nullptr;
    SceneObject* place = Zub::SceneManager::GetPartition(PartitionID::DynamicHUD);
    if (!original || !place)
        return;
    auto& tag = Widget::Make<EnemyHUDMissTag>(*original, place->GetTransform());
    // Both must be set before its first late frame: with the lifeTime of 0 that it is made with,
    // it would be destroyed at once.
    tag.trackingPos = source;
    tag.lifeTime = seconds;
}

void EnemyHUDMissTag::EachFrameLate()
{
    constexpr float heightPerDegree = 0.02f, radius = 0.25f; // The second in heights of the screen.
    // Counted before the camera is looked for, so a tag without one still ends in time.
    lifeTime = MatchServices::isMatchOn() ? lifeTime - Time::delta : 0;
    if (lifeTime <= 0) {
        World::Destroy(&GetSceneObject());
        return;
    }
    const Camera* camera = *UIMeshSpawner::gameCamera;
    if (!camera)
        return;
    // The height shrinks with the field of view: 1 at 50 degrees, 0.1 at 5. So the gap above the
    // source looks about the same when the player zooms in.
    const Vector3 above = trackingPos + Vector3::up * (camera->fieldOfView * heightPerDegree);
    const Size screen = UIManager::GetAspectCorrectReferenceSize();
    // The HUD's y is 0 at the top and falls downwards, hence the minus.
    const Vector3 middle{screen.width / 2, -screen.height / 2, 0};
    const Vector3 seen = GameHUDManager::WorldToHUD(*camera, GameHUDManager::ConstrainPointToFrustum(*camera, above, 0));
    // On a screen 720 high the limit is 180: a source seen 500 to the right of the middle is shown
    // 180 to the right, one at 100 just where it is.
    uiRoot->GetTransform().SetLocalPosition(middle + ClampLength(seen - middle, radius * screen.height));
}

#include "pvp/hud/EnemyHUDMissTag.described.h"
