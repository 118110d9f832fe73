// TimelineObjectReference.h: an object that exists while a thread of a timeline is active.
#pragma once

#include "engine/SceneObject.h"

/// Stands beside a TimelineThread, which makes a copy of the object below itself. A copy that is a timeline, too, runs by the thread's time
/// and has the listeners of the thread's timeline.
class TimelineObjectReference final : public Component
{
    REFLECTED_OBJECT(TimelineObjectReference)

public:
    std::string objectReferencePath; ///< of the file of an object template or, without pathReference, of an object in a scene
    bool pathReference = false;
    Ref<SceneObject> objectReference;      ///< what is copied, if there is no path
    Ref<SceneObject> objectInstance;       ///< the copy
    Ref<SceneObject> objectReferenceProxy; ///< only kept
    bool inheritLayer = false;             ///< the copy comes onto the layer of this object

    /// There is only ever one.
    void CreateInstance();
    void DestroyInstance();

private:
    const SceneObject* FindOriginal();
};
