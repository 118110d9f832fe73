// ModalDialog_Promotion.h: the player has come into another league by his trophies, a higher or a lower one.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class TimelineController;
class UIImage;

class ModalDialog_Promotion final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_Promotion)

public:
    struct Payload {
        std::int32_t leagueOld = 0; ///< by their places on the ladder
        std::int32_t leagueNew = 0;
    };
    using Answer = bool; ///< means nothing
    /// Ends when he has seen it.
    static Task<> Present(std::int32_t leagueOld, std::int32_t leagueNew);

    Ref<XUIButtonHelper> uiButtonClose;
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockLeague;
    Ref<UIImage> uiImageOldLeagueIcon;
    Ref<UIImage> uiImageNewLeagueIcon;
    Ref<TimelineController> timelineController; ///< has the ranges "Promotion" and "Demotion"

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowComplete() override;
    void OnAndroidBackButton() override { HideI(); }
};
