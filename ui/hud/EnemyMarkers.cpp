/*
 * Hands out enemy markers and keeps them for reuse. A marker without an owner is free: Attach
 * takes such a one before it makes another, and Detach only clears the owner, so the list grows to
 * the largest number needed at once. Release destroys them all.
 */
#include "ui/hud/EnemyMarkers.h"

#include "ai/brain/AIBrain.h"
#include "core/SceneManager.h"
#include "flow/menus/MenuController.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/hud/EnemyHUD.h"

void EnemyMarkers::Attach(AIBrain& brain, Transform& at, Vector3 offset)
{
    const SceneObject* original = MenuController::uiPrefabs()->prefabGameEnemyHUD;
    SceneObject* place = Zub::SceneManager::GetPartition(PartitionID::DynamicHUD);
    if (!original || !place || Find(&brain))
        return;
    EnemyHUD* marker = Find(nullptr);
    if (!marker) {
        marker = &Widget::Make<EnemyHUD>(*original, place->GetTransform());
        // Made while markers are hidden, it starts hidden too, until the next Show(true).
        marker->GetSceneObject().SetActive(areShown);
        markers.emplace_back(marker);
    }
    marker->Attach(brain, at, offset);
}

void EnemyMarkers::Detach(AIBrain& brain)
{
    if (EnemyHUD* marker = Find(&brain))
        marker->Detach();
}

void EnemyMarkers::Show(bool show)
{
    areShown = show;
    for (EnemyHUD* marker : markers)
        if (marker)
            marker->GetSceneObject().SetActive(show);
}

void EnemyMarkers::Release()
{
    // The list is emptied before the first marker is destroyed, so nothing that this sets off can
    // find one in it.
    for (EnemyHUD* marker : std::exchange(markers, {}))
        if (marker)
            World::Destroy(&marker->GetSceneObject());
    areShown = true;
}

void EnemyMarkers::ShowName(const AIBrain& brain, std::string_view name, Camera* camera)
{
    EnemyHUD* marker = Find(&brain);
    if (!marker)
        return;
    // Overrides Show(false), so that the name can appear while the other markers stay hidden.
    marker->GetSceneObject().SetActive(true);
    marker->SetCamera(camera);
    marker->ShowIDText(name);
}

EnemyHUD* EnemyMarkers::Find(const AIBrain* owner)
{
    // With null as owner this finds a free marker. Entries whose object is gone are passed over.
    const auto found = std::ranges::find_if(markers, [&](const Ref<EnemyHUD>& each) { return each && each->OwnerBrain() == owner; });
    return found == markers.end() ? nullptr : found->Get();
}
