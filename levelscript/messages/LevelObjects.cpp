/*
 * Finds a level's objects by name and changes them so that the changes can be undone. Before a
 * change, Note stores a function under the target's instance id that brings back the first state.
 * LetTimeGoOn and PutBackPlace run one such function early but leave it stored, while PutBack runs
 * them all and forgets them.
 */
#include "levelscript/messages/LevelObjects.h"

#include <functional>

#include "core/Helper.h"
#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/Map.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/MarkUp.h"
#include "sceneio/links/PrefabLink.h"
#include "timeline/TimeModifier.h"

namespace
{

/// How to restore what has changed, by its instance id.
Global<Map<std::int32_t, std::function<void()>>> changes;

/// Restore(target) is called later, if it still exists. Only the first call for each target counts.
template<class T, class Restore>
void Note(T& target, Restore restore)
{
    // try_emplace leaves an existing entry alone. A second StopTime, which would read a scale of
    // 0, therefore can't replace the true one.
    changes->try_emplace(target.GetInstanceId(), [target = Ref<T>(&target), restore] {
        if (target)
            restore(*target);
    });
}

// A transform's parent, order among siblings and local values at one moment. isRoot is stored
// apart from the parent, because a null parent could also mean one that was destroyed since.
class Place
{
public:
    explicit Place(const Transform& transform)
        : scene(transform.GetSceneObject().GetScene()), parent(transform.GetParent()), isRoot(!transform.GetParent()),
          siblingIndex(transform.GetSiblingIndex()), position(transform.GetLocalPosition()), rotation(transform.GetLocalRotation()),
          scale(transform.GetLocalScale())
    {
    }

    void Restore(Transform& transform) const
    {
        // Without its old scene or parent, it stays where it is now.
        if (isRoot ? !scene : !parent)
            return;
        if (isRoot && transform.GetParent()) {
            scene->Adopt(transform.GetSceneObject());
            // The roots of a level are switched together.
            transform.GetSceneObject().SetActive(scene->GetRoots().front()->GetSceneObject().IsActiveSelf());
            transform.SetSiblingIndex(siblingIndex);
        } else if (transform.GetParent() != parent) {
            transform.SetParent(parent, false);
            transform.SetSiblingIndex(siblingIndex);
        }
        // Set after the parent, since they are relative to it.
        transform.SetLocalPosition(position);
        transform.SetLocalRotation(rotation);
        transform.SetLocalScale(scale);
    }

private:
    Ref<Scene> scene;
    Ref<Transform> parent;
    bool isRoot;
    int siblingIndex;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale;
};

} // namespace

SceneObject* LevelObjects::Find(std::string_view name)
{
    SceneObject* first = GameSessionController::FindSessionObjectByName(name);
    // The first hit is a marker, so look through the whole scene for an object of that name that
    // is none.
    if (first && first->GetComponent<MarkUp>())
        for (const Transform* root : first->GetScene()->GetRoots())
            for (const Transform* each : Helper::FindAllInChildren<Transform>(&root->GetSceneObject(), name))
                if (!each->GetSceneObject().GetComponent<MarkUp>())
                    return &each->GetSceneObject();
    return first;
}

void LevelObjects::SetActive(SceneObject& object, bool active)
{
    // Past this, the old state is !active, which is what the note below restores.
    if (object.IsActiveSelf() == active)
        return;
    if (object.GetTransform().GetParent()) // A level that begins shows all its roots.
        Note(object, [active](SceneObject& changed) { changed.SetActive(!active); });
    object.SetActive(active);
}

void LevelObjects::ExpandLinks(SceneObject& object)
{
    // A copy, so that the loop holds even if Expand adds components to the object.
    for (Component* component : std::vector(object.GetComponents().begin(), object.GetComponents().end()))
        if (auto* link = CastTo<PrefabLink>(component))
            link->Expand();
}

void LevelObjects::StopTime(TimeModifier& time)
{
    Note(time, [scale = time.GetTimeScale()](TimeModifier& changed) { changed.SetTimeScale(scale); });
    time.SetTimeScale(0);
}

void LevelObjects::LetTimeGoOn(TimeModifier& time)
{
    // The entry stays, so a later StopTime keeps the first scale and PutBack still restores it.
    if (const auto* restore = changes->TryGet(time.GetInstanceId()))
        (*restore)();
}

void LevelObjects::NotePlace(Transform& transform)
{
    Note(transform, [place = Place(transform)](Transform& changed) { place.Restore(changed); });
}

void LevelObjects::PutBackPlace(Transform& transform)
{
    if (const auto* restore = changes->TryGet(transform.GetInstanceId()))
        (*restore)();
}

void LevelObjects::PutBack()
{
    // Emptied first, so the loop walks a list of its own, and the next mission starts without old
    // notes.
    const auto noted = std::exchange(*changes, {});
    // The last first: what was put below another object must leave it before that one can come back.
    for (auto change = noted.end(); change != noted.begin();) {
        // One that fails must not keep the others from being put back.
        try {
            (--change)->second();
        } catch (...) {
            Log::Exception("Putting back an object of the level");
        }
    }
}
