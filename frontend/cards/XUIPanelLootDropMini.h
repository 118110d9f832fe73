// XUIPanelLootDropMini.h: tells when the next supply drop comes or, if some wait, how many. A tap leads to them.
#pragma once

#include <optional>

#include "engine/Callback.h"
#include "server/ServerTime.h"
#include "ui/widgets/panels/XUIPanelBase.h"

class XUICountdown;
class XUINotifyIcon;

class XUIPanelLootDropMini final : public XUIPanelBase
{
    REFLECTED_OBJECT(XUIPanelLootDropMini)

public:
    /// What a tap does in place of opening the shop, as long as there are supply drops at all.
    void SetEventHandler(Callback<void()> handler) { onClickDel = std::move(handler); }

    /// Afresh, when the screen appears.
    void Populate();
    /// In each frame of the screen. Nothing changes while the player opens one.
    void DoUpdate();

    Ref<UITextBlock> uiTextBlockPrompt; ///< the upper one of two rows
    Ref<XUICountdown> countdownAction;  ///< the lower one, also for what else it says
    Ref<XUINotifyIcon> notificationWidget;

protected:
    void WhenBound() override;
    void OnClick() override;

private:
    /// Each may be empty, and leaves its row to the other.
    void LayOut(const std::string& prompt, bool hasAction) const;

    struct State {
        std::int32_t chests = 0;
        ServerTime nextDrop;

        bool operator==(const State&) const = default;
    };
    std::optional<State> shown;
    Callback<void()> onClickDel;
};
