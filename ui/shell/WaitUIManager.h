// WaitUIManager.h: the sign that the game waits for the server. Who waits holds a UIHelper::ServerWaitScope.
#pragma once

#include <optional>

#include "core/IGameFlow.h"
#include "core/Singletons.h"

enum class Layers;

class WaitUIManager final : public MonoSingletonAuto<WaitUIManager>, public IGameFlow
{
    REFLECTED_OBJECT(WaitUIManager)

public:
    /// From the first moment on, when the sign doesn't show yet. Buttons ignore the player then.
    static bool GetIsWaiting() { return ValidInstance() && Instance()->waitCount > 0; }
    /// Only the first of several delays counts: seconds in real time, after which the sign appears. A negative one stands for the usual
    /// delay.
    void PushWaitState(float visibilityDelaySecs);
    void PopWaitState();
    /// Nobody waits any more.
    void FlushWaitStack();
    bool SpinnerUIIsShowing() const { return isSpinning; }

    void EachFrame() override;
    Task<> OnBootStart(int bootCount) override;

private:
    void ShowDialog();
    void DismissDialog();
    void ShowSpinnerUI(bool isVisible);

    int waitCount = 0;
    std::optional<float> spinnerTimer; ///< seconds until the sign appears
    bool isSpinning = false;
};
