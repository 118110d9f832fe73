// LevelObjects.h: the objects that a level has by itself, and what its script has changed in them.
//
// The level stays loaded when a mission ends, and the next one finds it as it was. So whoever changes one of its objects does it here, or
// notes it before:
//
//     if (SceneObject* gate = LevelObjects::Find("Gate"))
//         LevelObjects::SetActive(*gate, false);
#pragma once

#include <string_view>

class SceneObject;
class TimeModifier;
class Transform;

namespace LevelObjects
{

/// Inactive ones count, too; a marker only if nothing else has the name. Null if there is none, or if no level is played.
SceneObject* Find(std::string_view name);

void SetActive(SceneObject& object, bool active);
/// Makes the copies of templates for which it stands, if these have come later than the level.
void ExpandLinks(SceneObject& object);
/// Its time stands still until the other is called.
void StopTime(TimeModifier& time);
void LetTimeGoOn(TimeModifier& time);
/// Before it is moved, turned, scaled or put below another object.
void NotePlace(Transform& transform);
/// Now, and not only when the mission is over. Nothing if its place wasn't noted.
void PutBackPlace(Transform& transform);

/// All is as it was before the first change. Whoever releases the mission calls this while the level still shows, once its script has
/// ended.
void PutBack();

} // namespace LevelObjects
