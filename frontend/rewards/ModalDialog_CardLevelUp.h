// ModalDialog_CardLevelUp.h: celebrates a perk or squad member that was unlocked or upgraded, with the numbers that have changed.
//
//     const std::vector<UpgradeStatItem> stats = GatherUpgradeStats(card); // As they are before.
//     ...
//     co_await ModalDialog_CardLevelUp::Present({.card = upgraded, .statList = stats});
#pragma once

#include "frontend/cards/UpgradeStats.h"
#include "timeline/TimelineCallbacks.h"
#include "ui/shell/dialogs/ModalDialogPrefabBase.h"

class TimelineController;
class UIButton;
class XUIFullScreenCard;
class XUIPanelUpgradeGearPerkCardStat;

class ModalDialog_CardLevelUp final : public ModalDialogPrefabBase
{
    REFLECTED_OBJECT(ModalDialog_CardLevelUp)

public:
    struct Payload {
        SharedCard card;                       ///< after the upgrade
        std::vector<UpgradeStatItem> statList; ///< rewards, and what hasn't changed, aren't shown
        bool isUnlocking = false;              ///< then all of them are
    };
    using Answer = bool; ///< of no meaning
    /// Ends when the player has closed it.
    static Task<> Present(Payload payload);

    Ref<UIButton> uiButtonDismiss; ///< all of the screen
    Ref<UITextBlock> uiTextBlockTitle;
    Ref<TimelineController> timelineCardLevelUP;                    ///< its thread "NumberChangeEvent" tells when the numbers change
    std::vector<Ref<XUIPanelUpgradeGearPerkCardStat>> detailsStats; ///< what doesn't find room in them isn't shown
    TRANSIENT Payload payload;
    TRANSIENT Answer answer = false;

protected:
    void WhenBound() override;
    void Populate() override;
    void OnShowStart() override;
    void OnHideComplete() override;
    void OnAndroidBackButton() override { HideI(); }

private:
    TimelineEventCallbackData::ReturnType OnTimelineEvent(const TimelineEventCallbackData& event);
    void ShowCardRank(int deltaRank) const;
    /// From the old numbers at 0 to the new ones at 1.
    void ShowValues(float progress);

    Ref<XUIFullScreenCard> cardUI;
    std::vector<UpgradeStatItem> shownStats; ///< one for each row that is in use
};
