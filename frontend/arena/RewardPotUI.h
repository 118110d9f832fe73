// RewardPotUI.h: how much is in the arena's reward pot, when more comes, and how the player fills it himself.
#pragma once

#include "cards/ArenaRewardPot.h"
#include "engine/Callback.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/Widget.h"

class UIControl;
class UIGrid;
class XUIButtonHelper;

/// It keeps up to date by itself while it's shown.
class RewardPotUI final : public Widget
{
    REFLECTED_OBJECT(RewardPotUI)

public:
    /// As its screen shows it.
    void PopulateRewardsPot();
    int GetCurrent() const { return pot.current; }

    /// Shows how the pot has emptied from that amount to what it has now.
    void Drain(int from);
    /// What the pot had before, with what has gone to the player beside that.
    void ShowPaid(int before, int paid);

    std::string textValueTemplate = "TX_ARENA_Pot_ProgressA"; ///< a text or its key, for the left one

    TRANSIENT Callback<void()> callbackTopUp; ///< there is more, or less, than before

    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockValueLeft;
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockValueRight; ///< tells that it's empty
    MARKED(SafeUIAttribute) Ref<UITextBlock> uiTextBlockInfo;
    MARKED(SafeUIAttribute) Ref<UIGrid> uiGridProgressLayout; ///< two columns, the filled part first. In a third one, what was paid
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonAdd;
    MARKED(SafeUIAttribute) Ref<XUIButtonHelper> buttonAddConsume;

    void EachFrame() override;

protected:
    void WhenBound() override;

private:
    void Refresh();
    void PopulateProgress(int current, int paid = 0);
    void FollowPot();
    void ShowInfo();
    void EnableButtons();
    Task<> Watch();
    Task<> Consume();
    void OnClickDisabled(XUIButtonHelper& button);

    ArenaRewardPot pot;
    std::int32_t cardsVersion = -1;
    std::int64_t shownSecond = -1;  ///< of the countdown
    std::int64_t lookedSecond = -1; ///< of the program's time, when it last looked at the clock
    bool isStill = false;           ///< it shows a result
    Tween drain;
    TaskHandle filling;
};
