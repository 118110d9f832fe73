/*
 * Lets the objects with meshes in a scene come to life in portions. OnPostProcessScene sorts them
 * into two lists and switches them off before the scene is stored; after loading, AsyncAwake
 * switches them on at once, or AsyncAwake_Async does so over several frames. Both work on copies
 * of the lists. The readiness that a loading collection waits for is answered here, too.
 */
#include "sceneio/scenes/SceneRoot.h"

#include "core/WaitingMark.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/MeshRenderer.h"

namespace
{

// Together these allow up to 4 * 51 = 204 objects of the chunks in one frame.
constexpr std::size_t chunkSize = 51;
constexpr std::size_t chunksInFrame = 4;

void Activate(const ListGameObject& objects)
{
    for (SceneObject* object : objects)
        if (object)
            object->SetActive(true);
}

} // namespace

bool SceneRoot::IsSceneReady() const
{
    const std::vector<bool> answers = isSceneReady.AskAll();
    // One false is enough to hold up the load. If nobody has joined, there are no answers, and the
    // root is ready.
    return std::ranges::find(answers, false) == answers.end();
}

std::vector<ISceneRoot*> SceneRoot::GetSceneInterfaceComponents() const
{
    std::vector<ISceneRoot*> found;
    for (Component* component : GetSceneObject().GetComponents())
        if (auto* listener = CastTo<ISceneRoot>(component))
            found.push_back(listener);
    return found;
}

void SceneRoot::AsyncAwake() const
{
    if (!asyncAwake)
        return;
    // What they do when they come to life may destroy this root.
    const auto groups = combinedMeshAwakeList, chunks = nonCombinedMeshAwakeList;
    std::ranges::for_each(groups, Activate);
    std::ranges::for_each(chunks, Activate);
}

std::shared_ptr<ZubYieldInstruction> SceneRoot::AsyncAwake_Async()
{
    auto handle = std::make_shared<ZubYieldInstruction>("Async Awake : " + GetName());
    // The lists are handed over by value to a static routine, which thus doesn't read this root's
    // fields between frames.
    StartRoutine(Awake(handle, combinedMeshAwakeList, nonCombinedMeshAwakeList));
    return handle;
}

Task<> SceneRoot::Awake(std::shared_ptr<ZubYieldInstruction> handle, std::vector<ListGameObject> groups, std::vector<ListGameObject> chunks)
{
    const WaitingMark waiting(handle);
    co_await EndOfFrame{};
    // Chunks and groups take turns while both last. Ten chunks and two groups take five frames: 4
    // chunks, a group, 4 chunks, a group, 2 chunks.
    for (std::size_t group = 0, chunk = 0; group < groups.size() || chunk < chunks.size();) {
        if (chunk < chunks.size()) {
            const std::size_t end = std::min(chunk + chunksInFrame, chunks.size());
            for (; chunk < end; ++chunk)
                Activate(chunks[chunk]);
            co_await EndOfFrame{};
        }
        if (group < groups.size()) {
            Activate(groups[group++]);
            co_await EndOfFrame{};
        }
    }
}

void SceneRoot::OnPostProcessScene()
{
    if (!asyncAwake)
        return;
    // Emptied first, so that processing a scene again doesn't list objects twice.
    combinedMeshAwakeList.clear();
    nonCombinedMeshAwakeList.clear();
    std::unordered_map<std::string, std::size_t> groups; ///< by the names of their meshes
    for (const MeshFilter* filter : GetSceneObject().GetComponentsInChildren<MeshFilter>(true)) {
        std::vector<ListGameObject>* lists = &nonCombinedMeshAwakeList;
        // For an empty list this wraps around, but the branches below replace it before it is
        // used.
        std::size_t place = lists->size() - 1;
        if (filter->mesh && filter->mesh->GetName().find("Combined") != std::string::npos) {
            lists = &combinedMeshAwakeList;
            // emplace keeps the place of a name that is known and otherwise stores the next free
            // one. Meshes "Combined1", "Combined2", "Combined1" get the places 0, 1, 0.
            place = groups.emplace(filter->mesh->GetName(), lists->size()).first->second;
        } else if (lists->empty() || lists->back().list.size() == chunkSize) {
            // The last chunk is full, or there is none yet: 120 objects make chunks of 51, 51 and
            // 18.
            place = lists->size();
        }
        if (place == lists->size())
            lists->emplace_back();
        (*lists)[place].list.emplace_back(&filter->GetSceneObject());
    }
    // Switched off only when all are listed, so that the search above isn't disturbed.
    for (const auto* lists : {&combinedMeshAwakeList, &nonCombinedMeshAwakeList})
        for (const ListGameObject& objects : *lists)
            for (SceneObject* object : objects)
                object->SetActive(false);
}

#include "sceneio/scenes/SceneRoot.described.h"
