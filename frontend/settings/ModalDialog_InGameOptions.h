// ModalDialog_InGameOptions.h: the options that matter while a mission is paused.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPanelSettings;

class ModalDialog_InGameOptions final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_InGameOptions)

public:
    struct Payload {
    };
    struct Answer {
    };
    /// Ends when the player has closed them.
    static Task<> Open();

    Ref<XUIPanelSettings> settingsPanel;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    void Populate() override;
    void OnAndroidBackButton() override { HideI(); }
};
