// TimelineObjectReference.h: an object that exists while a thread of a timeline is active.
#pragma once

#include "engine/SceneObject.h"

class ContentAsset;

/// Stands beside a TimelineThread, which makes a copy of the object below itself. A copy that is a timeline, too, runs by the thread's time
/// and has the listeners of the thread's timeline.
class TimelineObjectReference final : public Component
{
    REFLECTED_OBJECT(TimelineObjectReference)

public:
    std::string
        objectReferencePath; ///< of an object template, which may lie in a content pack, or, without pathReference, of an object in a scene
    bool pathReference = false;
    Ref<SceneObject> objectReference;      ///< what is copied, if there is no path
    Ref<SceneObject> objectInstance;       ///< the copy
    Ref<SceneObject> objectReferenceProxy; ///< only kept
    bool inheritLayer = false;             ///< the copy comes onto the layer of this object

    /// There is only ever one. What lies in a content pack appears when it's loaded.
    void CreateInstance();
    void DestroyInstance();

    void WhenDestroyed() override { DestroyInstance(); }

private:
    void BeginToLoad();
    Task<> CreateInstanceWhenLoaded(std::shared_ptr<ContentAsset> awaited);
    SceneObject* FindOriginal();
    /// Such an object would copy itself without end.
    bool IsWithinCopyOf(const SceneObject& original) const;

    std::shared_ptr<ContentAsset> asset; ///< held as long as the copy is needed. Null if the original lies in no pack
    STORED Ref<SceneObject> copied;      ///< the original of the copy
};
