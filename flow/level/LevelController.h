// LevelController.h: stands at the top of a level, whose content is below it, and brings that to life.
#pragma once

#include "core/ObjectKeyValuePair.h"
#include "core/ResourceController.h"
#include "flow/logic/LogicController.h"

class SceneCollection;

/// The content is inactive until all is loaded. Then everybody hears of it by the events "OnSceneReady", "OnLevelReady" and "OnLevelAwake".
/// All that is static can be asked without a level, too.
class LevelController final : public ResourceController<LevelController>
{
    REFLECTED_OBJECT(LevelController)

public:
    /// A level goes through the first two by itself, and its session through ui and playing. The others are only numbers yet.
    enum class Mode : std::int32_t {
        boot = 0,
        loading = 1,
        levelIntro = 2,
        playerIntro = 3,
        ui = 4,
        playing = 5,
        missionComplete = 6,
        gameOver = 7,
        quit = 8
    };

    /// False, and nothing changes, for the current mode and for those that are only numbers.
    static bool SetMode(Mode newMode);
    /// Boot without a level.
    static Mode CurrentMode();
    static bool IsLevelPlaying() { return CurrentMode() == Mode::playing; }

    /// Whether there is one that will be ready soon.
    static bool IsLevelLoading();
    /// Whether some of its scenes can't be loaded. Its content then stays inactive.
    static bool IsLevelIncomplete() { return Instance() && Instance()->isIncomplete; }
    static bool LevelAwake() { return Instance() && Instance()->levelAwake; }
    static void AwakeLevel();
    /// Until somebody calls SetComplete.
    static bool LevelRunning() { return Instance() && Instance()->levelRunning; }
    static void SetComplete();

    /// The busy sign, in the middle of the screen.
    static void ShowSpinner(bool show);

    // ---- Objects that the author has named

    /// Of equal names the last one counts. Null if there is none; the other two do nothing then.
    SceneObject* ReferencedObject(std::string_view key) const;
    void EnableObject(std::string_view key, bool state) const;
    template<class T>
    void EnableComponent(std::string_view key, bool state) const
    {
        const SceneObject* object = ReferencedObject(key);
        if (T* component = object ? object->GetComponent<T>() : nullptr)
            component->SetEnabled(state);
    }

    std::vector<ObjectKeyValuePair> objectRefs;
    Ref<SceneCollection> sceneCollection; ///< more scenes of this level, or null. Not below this object

    void WhenStarted() override;
    void EachFrame() override;
    void WhenEnabled() override { ShowScenes(true); }
    void WhenDisabled() override { ShowScenes(false); }

private:
    Task<> LoadLevel();
    void EnableChildren(bool enabled) const;
    /// Also those whose parent was stored as inactive.
    void EnableLoadDisabledChildren(bool enabled) const;
    void ShowScenes(bool show) const;

    TRANSIENT LogicControllerBase logicController;
    bool levelRunning = true;
    bool levelAwake = false;
    bool levelIsReady = false;
    bool isIncomplete = false;
};
