// XUIPanelWinningStreakBase.h: the player's winning streak, what it brings, and a shield for it. After a match it shows how the streak has
// changed. See XUIPanelStreakShield.h; sample/templates/pvp/WinningStreak.json is what it looks like.
//
//     streak->Populate(false); // Before the match.
//     ...
//     streak->Populate(true);
#pragma once

#include "engine/Tween.h"
#include "frontend/pvp/XUIPanelStreakShield.h"
#include "player/CardAmount.h"

class TimelineController;
class UITextBlock;

class XUIPanelWinningStreakBase : public XUIPanelStreakShield
{
    REFLECTED_OBJECT(XUIPanelWinningStreakBase)

public:
    /// With an animation it begins with what was last shown without one, which also another panel for the same streak may have done.
    void Populate(bool playAnimation);
    /// What the streak brings: "commodityCash:50". Other texts change nothing.
    void SetBonus(const std::string& newBonus);
    std::optional<CardAmount> GetBonus() const { return CardAmount::Read(bonusText); }

    Ref<UITextBlock> uiTextBlockPrompt;
    Ref<UITextBlock> uiTextBlockPromptValue;
    Ref<UITextBlock> uiTextBlockBonus;
    Ref<UITextBlock> uiTextBlockBonusValue;
    Ref<UIElement> uiElementProtect;     ///< the row with the shield, which goes when there is nothing to protect
    Ref<UITextBlock> uiTextBlockProtect; ///< beside the button
    MARKED(SafeUIAttribute) Ref<TimelineController> timelineAnimation;

protected:
    void ShowProtected(std::chrono::milliseconds remaining) override;
    void ShowOffer() override;

private:
    struct Streak {
        std::int64_t value = 0;
        std::optional<std::int64_t> bonus; ///< nothing if there is none
    };
    void PopulateBonus();
    void PopulatePromptValue(std::int64_t value);
    void ShowBonusValue(std::int64_t value);
    void CountValue(std::int64_t from, std::int64_t to, const Callback<void()>& done);
    void CountBonus(std::int64_t from, std::int64_t to, float delay);

    /// By what analytics call the shield.
    static inline Global<Map<std::string, Streak>> preMatch;

    std::string bonusText; ///< empty for none
    Tween valueCount;
    Tween bonusCount;
};
