/*
 * Counts the loaded objects by class and place in the scene, and sets the counts against those of
 * the previous call. The first call only records them.
 */
#include "tests/support/ObjectsLeft.h"

#include "engine/SceneObject.h"
#include "engine/World.h"

namespace
{

/// "Map/Column/Badge", for a component too.
std::string TellPlace(Object& object)
{
    // A component goes by the path of the object it sits on. What is neither a component nor a
    // scene object has only its name.
    const auto* component = CastTo<Component>(&object);
    const auto* sceneObject = component ? &component->GetSceneObject() : CastTo<SceneObject>(&object);
    if (!sceneObject)
        return object.GetName();
    std::string path = sceneObject->GetName();
    for (const Transform* above = sceneObject->GetTransform().GetParent(); above; above = above->GetParent())
        path = above->GetName() + "/" + path;
    return path;
}

} // namespace

std::ptrdiff_t ObjectsLeft::Count()
{
    std::map<std::string, int> now;
    for (Object* object : World::FindAllLoaded<Object>())
        ++now[fmt::format("{} {}", object->GetType().name, TellPlace(*object))];
    // Asked before the exchange below fills the map.
    const bool isFirst = known.empty();
    std::map<std::string, int> changes = now;
    // A name that has gone gets an entry here, starting at 0: three before and none now gives -3.
    for (const auto& [name, count] : std::exchange(known, now))
        changes[name] -= count;
    differences.clear();
    std::ptrdiff_t more = 0;
    for (const auto& [name, count] : changes) {
        if (isFirst || count == 0)
            continue;
        // Gains and losses cancel out here, but both are listed in the differences.
        more += count;
        differences += fmt::format("{}{:+} {}", differences.empty() ? "" : ", ", count, name);
    }
    return more;
}
