#include "levelscript/messages/LevelObjects.h"

#include <functional>
#include <unordered_set>

#include "core/Helper.h"
#include "engine/GlobalState.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/SceneObject.h"
#include "flow/sessions/GameSessionController.h"
#include "levelscript/markers/MarkUp.h"
#include "timeline/TimeModifier.h"

namespace
{

struct Changes {
    std::unordered_set<std::int32_t> ids; ///< of what has changed
    std::vector<std::function<void()>> restore;
};
Global<Changes> changes;

/// Restore(target) is called by PutBack if it still exists. Only the first call for each target counts.
template<class T, class Restore>
void Note(T& target, Restore restore)
{
    if (changes->ids.insert(target.GetInstanceId()).second)
        changes->restore.emplace_back([target = Ref<T>(&target), restore] {
            if (target)
                restore(*target);
        });
}

} // namespace

SceneObject* LevelObjects::Find(std::string_view name)
{
    SceneObject* first = GameSessionController::FindSessionObjectByName(name);
    if (first && first->GetComponent<MarkUp>())
        for (const Transform* root : first->GetScene()->GetRoots())
            for (const Transform* each : Helper::FindAllInChildren<Transform>(&root->GetSceneObject(), name))
                if (!each->GetSceneObject().GetComponent<MarkUp>())
                    return &each->GetSceneObject();
    return first;
}

void LevelObjects::SetActive(SceneObject& object, bool active)
{
    Note(object, [wasActive = object.IsActiveSelf()](SceneObject& changed) { changed.SetActive(wasActive); });
    object.SetActive(active);
}

void LevelObjects::SetTimeScale(TimeModifier& time, float scale)
{
    Note(time, [previous = time.GetTimeScale()](TimeModifier& changed) { changed.SetTimeScale(previous); });
    time.SetTimeScale(scale);
}

void LevelObjects::NotePlace(Transform& transform)
{
    Note(transform, [scene = Ref<Scene>(transform.GetSceneObject().GetScene()), parent = Ref<Transform>(transform.GetParent()),
                     hadParent = transform.GetParent() != nullptr, position = transform.GetLocalPosition(),
                     rotation = transform.GetLocalRotation(), scale = transform.GetLocalScale()](Transform& changed) {
        if (hadParent && !parent)
            return;
        if (changed.GetParent() != parent)
            changed.SetParent(parent, false);
        if (!hadParent && scene && changed.GetSceneObject().GetScene() != scene)
            scene->Adopt(changed.GetSceneObject());
        changed.SetLocalPosition(position);
        changed.SetLocalRotation(rotation);
        changed.SetLocalScale(scale);
    });
}

void LevelObjects::PutBack()
{
    // The last first: what was put below another object must leave it before that one can come back.
    while (!changes->restore.empty()) {
        const auto restore = std::move(changes->restore.back());
        changes->restore.pop_back();
        try {
            restore();
        } catch (...) {
            Log::Exception("Putting back an object of the level");
        }
    }
    changes->ids.clear();
}
