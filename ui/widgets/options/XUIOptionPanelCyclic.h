// XUIOptionPanelCyclic.h: a row that shows one of several values, with arrows to the others.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

class XUIOptionPanelCyclic final : public XUIOptionPanelBase
{
    REFLECTED_OBJECT(XUIOptionPanelCyclic)

public:
    struct Setup {
        std::vector<std::string> list = {};
        std::vector<std::string> displayList = {}; ///< what is shown for these. Without any, they are shown themselves
        Callback<void(int index)> onChange = {};   ///< when the player has changed it
        bool isCyclic = true;                      ///< behind the last value comes the first
    };
    void Populate(int index, Setup newSetup);
    bool GetLayoutUsesFullWidth() const override { return true; }

    bool GetHasChanged() const { return value.HasChanged(); }
    int GetActiveIndex() const { return value.active; }
    /// Empty if there is no such value.
    std::string GetActiveInList() const { return Get(setup.list); }
    void Bake();
    void Revert();

    Ref<XUIButtonHelper> buttonPrev;
    Ref<XUIButtonHelper> buttonNext;
    Ref<UITextBlock> uiTextBlockName;
    Ref<UITextBlock> uiTextBlockOption;

protected:
    void WhenBound() override;
    std::vector<XUIButtonHelper*> GetButtons() const override { return {buttonPrev, buttonNext}; }

private:
    void OnPrev(UIControl& button);
    void OnNext(UIControl& button);
    bool CanStep(int step) const;
    void Step(int step);
    void Refresh();
    std::string Get(const std::vector<std::string>& list) const;

    Setup setup;
    OptionValue<int> value;
};
