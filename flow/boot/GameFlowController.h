// GameFlowController.h: stands in the scene "Boot", with which the program begins, and stays to its end.
#pragma once

#include "core/IGameFlow.h"
#include "core/Singletons.h"

class BootUI;
class Camera;
class RequestHandle;
class ZubYieldInstruction;

/// All that is static does nothing without one.
class GameFlowController final : public MonoSingleton<GameFlowController>, public IGameFlow
{
    REFLECTED_OBJECT(GameFlowController)

public:
    /// Null if the scene has none.
    BootUI* GetBootUI() const { return nullptr; }
    /// Is on while nothing else draws.
    static void ShowDefaultCamera(bool show);

    /// Whether this is the first boot since the program began.
    bool IsColdBoot() const { return bootCount == 0; }

    /// The game's shaders and effects.
    static std::shared_ptr<ZubYieldInstruction> LoadCommonComponents();

    // ---- Whether the player is still there

    enum class InactivityTimeOutResult : std::int32_t { noRestart = 0, notifyRestart = 1, silentRestart = 2 };

    static void InitInactivityTimeOut();
    /// He has just done something.
    static void ResetInactivityTimeOut();
    /// What to do if he is to be gone after so many seconds. 0 is for never.
    static InactivityTimeOutResult TestInactivityTimeOut(int seconds);
    static inline Global<bool> enableInactivityTimeOut = false;
    TRANSIENT InactivityTimeOutResult forceTimeoutResult = InactivityTimeOutResult::noRestart; ///< for developers, unless it is noRestart

    Ref<Camera> defaultCamera;

    Task<> OnBootStart(int bootCount) override;

private:
    double lastActivity = 0; ///< in seconds since the program began
    int bootCount = 0;
};
