// ModalDialog_DailyRewardChoice.h: the player chooses what a day of the login's calendar will bring him.
#pragma once

#include "ui/shell/dialogs/ModalDialogPrefabBase.h"
#include "ui/widgets/cards/XUIGroupedCardList.h"

class UIScrollViewer;
class UIStackPanel;

/// He looks at a card in full size, and has chosen it when he closes that. He can only leave without a choice once one couldn't be sent.
class ModalDialog_DailyRewardChoice final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_DailyRewardChoice)

public:
    struct Payload {
        std::int64_t dayIndex = 0;
        std::vector<std::string> possibleRewards; ///< friendly ids
    };
    using Answer = bool; ///< whether he has chosen one
    /// Days count from 0. Ends when he has chosen, or at once if there is no choice on that day.
    static Task<> Choose(std::int64_t dayIndex);

    Ref<UIScrollViewer> uiScrollViewerCards;
    Ref<UIStackPanel> uiStackPanelCards;

    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

    void EachFrame() override;

protected:
    void Populate() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override;

private:
    void OnClickCard(const XUIGroupedCardListBase::UIActionPayload& clicked);
    void Pick(std::size_t index);
    Task<> Send(std::size_t index);
    void AllowToLeave(bool allow);

    XUIGroupedCardList cardGrid;
    TaskHandle sending;
    bool canLeave = false;
};
