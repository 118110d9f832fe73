// SwitchOffDialog.h: the base of dialogs that list players, such as those who are banned. Each has a switch, and for those that are off
// then, that ends.
#pragma once

#include "server/MetaID.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIStackPanel;
class XUIOptionPanelToggle;

class SwitchOffDialog : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(SwitchOffDialog)

public:
    Ref<UIStackPanel> uiStackPanelList;
    Ref<XUIButtonHelper> buttonCancel;
    Ref<XUIButtonHelper> buttonUpdate;

protected:
    void WhenBound() override;
    void OnAndroidBackButton() override { HideI(); }

    void Add(const std::string& name, const MetaID& id);
    /// By their numbers in the list.
    virtual Task<Outcome> End(std::vector<std::size_t> switchedOff) = 0;

private:
    std::vector<std::size_t> ListSwitchedOff() const;
    void OnUpdate();
    static Task<> EndAsync(Ref<SwitchOffDialog> dialog);

    std::vector<Ref<XUIOptionPanelToggle>> rows;
};
