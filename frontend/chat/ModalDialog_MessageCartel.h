// ModalDialog_MessageCartel.h: the player writes to some members of his cartel. Texts that he needs again and again he keeps there.
#pragma once

#include "frontend/cartels/CartelData.h"
#include "server/CardMessage.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/panels/ListedRows.h"

class UIStackPanel;
class XUIOptionPanelText;
class XUIOptionPanelToggle;
class XUITextEntry;

class ModalDialog_MessageCartel final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_MessageCartel)

public:
    /// Who can't write is told why.
    static Task<> Write();

    struct Payload {
        CartelPtr cartel;
    };
    static constexpr bool isSingle = true;

    Ref<UITextBlock> uiTextBlockClipboardTitle;
    Ref<UIStackPanel> uiStackPanelClipboard;
    Ref<XUIButtonHelper> buttonClipboardAdd;
    Ref<UITextBlock> uiTextBlockRecipientsTitle;
    Ref<UIStackPanel> uiStackPanelRecipients;
    Ref<XUIButtonHelper> buttonRecipientsNone;
    Ref<XUIButtonHelper> buttonRecipientsAll;
    Ref<XUITextEntry> buttonStartMessage;
    Ref<XUIButtonHelper> buttonSend;
    Ref<XUIButtonHelper> buttonCancel;
    Ref<XUIOptionPanelToggle> optionPushNotify; ///< whether the members hear of it at once, also while they don't play

    TRANSIENT Payload payload;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnPreHide() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    void ShowClipboard();
    void StoreClipboard();
    void OnAdd();
    void OnChoose(XUIOptionPanelText& row);
    void OnDelete(XUIOptionPanelText& row);

    void ShowRecipients();
    void ChooseAll(bool areChosen);
    std::vector<MetaID> ListRecipients() const;

    std::string GetMessage() const;
    void Refresh();
    void Send();
    Task<> SendAsync(CardMessage message);

    std::vector<std::string> clipboard; ///< the newest first
    ListedRows clipboardRows;
    std::vector<Ref<XUIOptionPanelToggle>> recipients;
};
