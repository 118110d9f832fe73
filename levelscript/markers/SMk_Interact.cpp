/*
 * Sets up the objects that move in a level and the copies that dress it. SMk_Interact looks its
 * object up by name, places it, plays its start range and later hands out its timeline.
 * SMk_Dressing copies a template from the scenario under its marker.
 */
#include "levelscript/markers/SMk_Interact.h"

#include "core/Helper.h"
#include "engine/World.h"
#include "engine/graphics/MeshRenderer.h"
#include "levelscript/markers/MarkUp.h"
#include "levelscript/messages/LevelObjects.h"
#include "missions/scenario/ScenarioData.h"
#include "missions/scenario/ScenarioManager.h"
#include "sceneio/links/PrefabLink.h"
#include "timeline/TimelineController.h"

void SMk_Interact::PrepFromLoad()
{
    SMk_Base::PrepFromLoad();
    interactObject = LevelObjects::Find(prefabName);
    if (!interactObject)
        return;

    if (repositionToMarkup) {
        Transform& transform = interactObject->GetTransform();
        // Has to come before the move, so that LevelObjects knows the place to which it puts the
        // object back.
        LevelObjects::NotePlace(transform);
        transform.SetPosition(markUpPos);
        transform.SetRotation(Quaternion::Euler(0, markUpRotY, 0));
    }
    if (FindTimeline(*interactObject)) {
        if (!startRange.empty())
            timeline->PlayRange(startRange, true);
        // Both points are searched for below the timeline, not the whole object. Without a
        // timeline neither is looked up.
        interactPoint = Helper::FindInChildren<Transform>(timeline.Get(), "InteractPoint");
        interactPointPlayer = Helper::FindInChildren<Transform>(timeline.Get(), "InteractPointPlayer");
    }
    // Comes last, after the start range has been played and the points have been found.
    if (disable)
        LevelObjects::SetActive(*interactObject, false);
}

TimelineController* SMk_Interact::GetTimeline()
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    const bool isFilm =
        isCutscene || (scenario && !prefabName.empty() && prefabName == scenario->GetLoadedScenarioData()->cutsceneContainer);
    // A film's timeline is looked up anew on each call, as the active cutscene may have changed.
    // If there is no cutscene now, the one found last is returned.
    if (timeline && !isFilm)
        return timeline;
    SceneObject* root = !isFilm ? LevelObjects::Find(prefabName) : scenario ? scenario->GetActiveCutscene() : nullptr;
    return root ? FindTimeline(*root) : timeline.Get();
}

TimelineController* SMk_Interact::FindTimeline(SceneObject& root)
{
    // The link is expanded first, so that the search below also reaches what it brings in.
    if (auto* link = root.GetComponent<PrefabLink>())
        link->Expand();
    timeline = root.GetComponentInChildren<TimelineController>(true);
    return timeline;
}

void SMk_Interact::Reset()
{
    if (!timeline)
        return;
    // If both ranges are empty, the timeline stays as it is.
    if (!resetRange.empty())
        timeline->PlayRange(resetRange);
    else if (!startRange.empty())
        timeline->PlayRange(startRange, true);
}

void SMk_Dressing::PrepFromLoad()
{
    SMk_Base::PrepFromLoad();
    if (scale <= 0)
        scale = 1;
}

void SMk_Dressing::InstantiateDressingItem()
{
    ScenarioManager* scenario = ScenarioManager::Instance();
    const Ref<SceneObject>* item = scenario ? scenario->dressingItems.TryGet(prefabReference) : nullptr;
    if (!item || !*item || !MarkUpVal())
        return;
    // The copy stays inactive until it has its place, scale and light settings, so nothing in it
    // starts with the template's values. Each call makes another copy.
    SceneObject& copy = World::InstantiateInactive(**item, &MarkUpVal()->GetTransform());
    copy.GetTransform().SetLocalPosition({});
    copy.GetTransform().SetLocalRotation({});
    copy.GetTransform().SetLocalScale(Vector3::one * scale);
    if (isTimeline)
        timeline = copy.GetComponentInChildren<TimelineController>(true);
    if (!useLightProbes)
        for (MeshRenderer* renderer : copy.GetComponentsInChildren<MeshRenderer>(true))
            renderer->lightProbeUsage = Renderer::LightProbeUsage::Off;
    copy.SetActive(true);
}

#include "levelscript/markers/SMk_Interact.described.h"
