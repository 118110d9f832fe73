// XUIPanelEnergyCost.h: what a match or mission costs in energy. The player may choose to spend up to 2 more.
#pragma once

#include "engine/Callback.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIElementCollection.h"
#include "ui/framework/lookup/Widget.h"

class UIControl;
class XUIButtonHelper;

class XUIPanelEnergyCost final : public Widget, public IUIEventHandlers
{
    REFLECTED_OBJECT(XUIPanelEnergyCost)

public:
    /// For what it's spent.
    enum class Usage { Unknown, Arena, Campaign, Event, PvP };

    struct Setup {
        Usage usage = Usage::Unknown;
        std::int32_t spend = 0; ///< the cost that is chosen
        std::int32_t minimumCost = 0;
        Callback<void(std::int32_t cost)> onClickCost = {}; ///< with the cost before any offer lowers it
        bool isEnabled = true;
        bool allowChoice = true;
    };
    void Populate(Setup newSetup);

    void Show();
    void Hide();
    bool GetIsVisible() const;
    void InstallEventHandlers() override;
    void RemoveEventHandlers() override;

    Ref<XUIButtonHelper> buttonCost1;
    Ref<XUIButtonHelper> buttonCost2;
    Ref<XUIButtonHelper> buttonCost3;

protected:
    void WhenBound() override;

private:
    std::array<XUIButtonHelper*, 3> GetButtons() const { return {buttonCost1, buttonCost2, buttonCost3}; }
    void ShowCost(XUIButtonHelper& button, std::int32_t cost);
    void OnClick(UIControl& button);

    Setup setup;
};
