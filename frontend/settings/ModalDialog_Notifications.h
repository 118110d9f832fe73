// ModalDialog_Notifications.h: the player chooses of which kinds he wants notifications.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class UIStackPanel;
class XUIOptionPanelToggle;

/// Whether he wants any is asked before.
class ModalDialog_Notifications final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_Notifications)

public:
    struct Payload {
    };
    static void Open();

    Ref<UIStackPanel> uiStackPanelList;
    Ref<XUIButtonHelper> buttonCancel;
    Ref<XUIButtonHelper> buttonUpdate;

    TRANSIENT Payload payload;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    /// As in Profile::pushNotifs, with what he has chosen.
    std::int32_t GetFlags() const;
    void OnToggle(bool isOn);
    void OnClickUpdate();
    static Task<> Save(Ref<ModalDialog_Notifications> dialog, std::int32_t flags);

    std::vector<Ref<XUIOptionPanelToggle>> itemList; ///< each has its bit as user data
    std::int32_t initialFlags = 0;                   ///< 0 if he has never chosen
};
