// ModalDialog_Options.h: the player's options, as the menus show them.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class XUIPanelSettings;

class ModalDialog_Options final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_Options)

public:
    struct Payload {
    };
    struct Answer {
    };
    /// Ends when the player has closed them.
    static Task<> Open();

    Ref<UITextBlock> uiTextBlockPlayerID;
    Ref<UITextBlock> uiTextBlockVersion;
    Ref<XUIButtonHelper> buttonCopyToClipboard;
    Ref<XUIPanelSettings> settingsPanel;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnAndroidBackButton() override;
};
