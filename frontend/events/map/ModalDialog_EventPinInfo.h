// ModalDialog_EventPinInfo.h: the rules of an event. If its missions have to be downloaded, that is done here.
#pragma once

#include "frontend/events/EventItem.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class GameSession;
class XUIDownloadButton;

class ModalDialog_EventPinInfo final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_EventPinInfo)

public:
    struct Payload {
        LiveEvent event;
        std::shared_ptr<GameSession> session = {}; ///< whose content is missing; null if there is nothing to download
    };
    using Answer = bool; ///< whether all is there now
    /// Until he has read them.
    static Task<> ShowRules(LiveEvent event);
    static Task<bool> Download(LiveEvent event, std::shared_ptr<GameSession> session);

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<XUIDownloadButton> buttonDownload;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowComplete() override;
    void OnPreHide() override;
    void OnAndroidBackButton() override;

private:
    Task<> DownloadAndClose();
    Task<> AskToStop();
};
