// XUIOptionPanelToggle.h: a row that switches something on and off.
#pragma once

#include "engine/Callback.h"
#include "ui/widgets/options/XUIOptionPanelBase.h"

class XUIOptionPanelToggle final : public XUIOptionPanelBase
{
    REFLECTED_OBJECT(XUIOptionPanelToggle)

public:
    using StateHandler = Callback<void(bool isOn)>;
    using RowHandler = Callback<void(XUIOptionPanelToggle& row)>;

    // When the player has switched it, it calls with its state, or with itself.

    void Populate(const std::string& name, bool state, StateHandler onChange);
    void Populate(bool state, StateHandler onChange);
    void PopulateEx(const std::string& name, bool state, RowHandler onChange);
    void PopulateEx(bool state, RowHandler onChange);

    // The button that explains it is there if there is an action.

    void SetInfoAction(Callback<void()> onInfo);
    void SetInfoActionEx(RowHandler onInfo);

    bool GetHasChanged() const { return value.HasChanged(); }
    bool GetOriginalState() const { return value.original; }
    bool GetActiveState() const { return value.active; }
    void Bake() { value.Bake(); }
    void Revert();

    Ref<UITextBlock> uiTextBlockName;
    Ref<UIImage> uiImageOption;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonInfo;
    Ref<XUIButtonHelper> buttonToggle;

protected:
    void WhenBound() override;
    std::vector<XUIButtonHelper*> GetButtons() const override { return {buttonToggle, buttonInfo}; }

private:
    void Begin(bool state);
    void Refresh();
    void ShowInfoButton();
    void OnToggle(UIControl& button);
    void OnInfo(UIControl& button);

    OptionValue<bool> value;
    StateHandler onChangeDelState;
    RowHandler onChangeDelObject;
    Callback<void()> onInfoDel;
    RowHandler onInfoDelObject;
};
