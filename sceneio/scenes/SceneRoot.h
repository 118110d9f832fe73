// SceneRoot.h: the roots of the scenes that a SceneCollection loads.
#pragma once

#include "core/ZubYieldInstruction.h"
#include "engine/Component.h"
#include "sceneio/Hierarchy.h"

/// For components beside a SceneRoot.
class ISceneRoot
{
public:
    virtual ~ISceneRoot() = default;
    /// Once for each load of the collection, when all its scenes are there.
    virtual void OnSceneLoaded() = 0;
};

/// For who awaits them. Scene collections don't.
class IAsyncSceneRoot
{
public:
    virtual ~IAsyncSceneRoot() = default;
    virtual Task<> OnSceneLoaded() = 0;
};

class SceneRoot : public Component
{
    REFLECTED_OBJECT(SceneRoot)

public:
    std::string sceneRootName; ///< that of the scene
    /// Whether the objects with meshes are stored inactive, so that whoever shows the level decides when they come to life.
    bool asyncAwake = false;
    /// Who joins holds up the loading of the collection as long as it answers with false.
    Event<bool()> isSceneReady;

    bool IsSceneReady() const;
    /// Those on the root's own object.
    std::vector<ISceneRoot*> GetSceneInterfaceComponents() const;
    /// The root came with others in one scene, and has got one of its own.
    void SetFlattenedProxy() { flattenedProxy = true; }
    bool FlattenedProxy() const { return flattenedProxy; }

    /// Activates the objects with meshes, if they were stored inactive.
    void AsyncAwake() const;
    /// The same over several frames. In each, up to four chunks or one group.
    std::shared_ptr<ZubYieldInstruction> AsyncAwake_Async();
    /// Before the scene is stored.
    CALLABLE void OnPostProcessScene();

    std::vector<ListGameObject> combinedMeshAwakeList;    ///< a group for each mesh that was made of several
    std::vector<ListGameObject> nonCombinedMeshAwakeList; ///< all others, in chunks

private:
    static Task<> Awake(std::shared_ptr<ZubYieldInstruction> handle, std::vector<ListGameObject> groups,
                        std::vector<ListGameObject> chunks);

    bool flattenedProxy = false;
};

/// What the menu makes of its scene.
class MenuSceneRoot final : public SceneRoot
{
    REFLECTED_OBJECT(MenuSceneRoot)

public:
    bool processTransitions = false;
    bool processDefaultTransition = false;
    int defaultTransitionZIndex = 200;
    std::string menuMode = "????";
};

/// On the root of a template that stands for a whole scene.
class SceneProxyRoot final : public Component
{
    REFLECTED_OBJECT(SceneProxyRoot)
};
