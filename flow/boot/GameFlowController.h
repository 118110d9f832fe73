// GameFlowController.h: the first object of the program. It stands in the scene "Boot" and stays to the end.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"
#include "engine/Map.h"

class BootUI;
class Camera;
class IProgress;
class RequestHandle;
class SplashUI;
class Texture2D;
class ZubYieldInstruction;

/// What is static does nothing without one.
class GameFlowController final : public MonoSingleton<GameFlowController>, public IGameFlow
{
    REFLECTED_OBJECT(GameFlowController)

public:
    // ---- What the scene has

    std::string minimalText; ///< the path of the texts that are there before any data file
    Ref<BootUI> bootUI;
    Ref<SplashUI> splashUI;
    Ref<Camera> bootCamera;          ///< until the first boot
    Ref<Camera> defaultCamera;       ///< is on while nothing else draws
    Ref<Texture2D> errorIconTexture; ///< shows while the server can't be reached. Without one there is a sign of the game's own
    std::vector<Ref<SceneObject>> postBootAwakeList; ///< objects that are activated after each boot

    BootUI* GetBootUI() const { return bootUI; }
    static void ShowDefaultCamera(bool show);

    // ---- The tasks of the boot run here

    TaskHandle StartFlowStage(Task<> routine, const std::string& stageName);
    int FlowStageCount(const std::string& stageName) const;
    /// The last one that was started.
    const std::string& GameFlowStage() const { return gameFlowStage; }
    /// Whether this is the first boot since the program began.
    bool IsColdBoot() const { return bootCount == 0; }

    /// The game's shaders and effects.
    static std::shared_ptr<ZubYieldInstruction> LoadCommonComponents();
    /// Fetches the constants that may change in a running game, and tells every IGameFlow.
    std::shared_ptr<RequestHandle> ReloadHotTweak();

    // ---- Whether the player is still there

    enum class InactivityTimeOutResult : std::int32_t { noRestart = 0, notifyRestart = 1, silentRestart = 2 };

    static void InitInactivityTimeOut();
    /// He has just done something.
    static void ResetInactivityTimeOut();
    /// What to do if he is to be gone after so many seconds. 0 is for never.
    static InactivityTimeOutResult TestInactivityTimeOut(int seconds);
    static inline Global<bool> enableInactivityTimeOut = false;
    TRANSIENT InactivityTimeOutResult forceTimeoutResult = InactivityTimeOutResult::noRestart; ///< for developers, unless it is noRestart

    // ---- What the program and the services call

    void WhenStarted() override;
    void WhenPaused(bool paused) override;
    Task<> OnBootStart(int bootCount) override;
    void OnBootComplete(int bootCount) override;
    void OnTweakLoaded() override;
    void OnScheduleRestart(const RestartReason& reason) override;
    CALLABLE void OnWillSaveScene();

private:
    Task<> StartProgram();
    static Task<> DeployCacheContent();
    static Task<> LoadTweak();
    Task<> FetchHotTweak(std::shared_ptr<RequestHandle> handle);

    std::string gameFlowStage;
    Map<std::string, int> flowStageCounts;
    double lastActivity = 0; ///< in seconds since the program began
    int bootCount = 0;
};
