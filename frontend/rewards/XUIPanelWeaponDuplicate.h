// XUIPanelWeaponDuplicate.h: how many further copies of a weapon the player has, and what they bring.
//
//     weaponDuplicateUI->Show(card);
//
// sample/templates/cards/WeaponDuplicate.json is what it looks like.
#pragma once

#include "engine/Callback.h"
#include "engine/Math.h"
#include "player/CardStore.h"
#include "ui/framework/lookup/Widget.h"

class TimelineController;
class UIElement;
class UIImage;
class UITextBlock;
class XUIStarBar;
struct WeaponLevelBuff;

/// A weapon whose definition names no buff for copies has none of this: the panel hides, and the other functions do nothing. A level is the
/// number of further copies.
class XUIPanelWeaponDuplicate final : public Widget
{
    REFLECTED_OBJECT(XUIPanelWeaponDuplicate)

public:
    /// Null if copies don't make the weapon better.
    static const WeaponLevelBuff* FindBuff(const MetaCard& weaponCard);
    /// The buff's icon within a text, in its colour.
    static std::string GetIcon(const WeaponLevelBuff& buff);

    struct Options {
        std::optional<std::int64_t> level = {}; ///< by default that of the card
        int rewardsPage = -1;                   ///< of the bar; -1 for that of the level
        bool asNew = true;                      ///< otherwise the bar counts up from what the player has seen last
        bool showTexts = true;                  ///< otherwise they stay as they are
        Callback<void()> onBarCounted = {};     ///< it has counted up
    };
    void Show(const SharedCard& weaponCard, const Options& options);
    void Show(const SharedCard& weaponCard) { Show(weaponCard, {}); }
    void Hide();
    bool GetIsVisible() const;
    UIElement& GetUI() const;
    /// A dialog that goes through a copy step by step has a name of its own, so that the bars of other screens still count up.
    void SetVisibleDataKey(const std::string& key);
    /// Before its screen ends.
    void CleanUp();

    /// On which page of the bar that level is.
    int GetRewardPage(std::int64_t level) const;
    void ShowTexts(const MetaCard& weaponCard, std::int64_t level, bool showLevel, bool showReward);
    void AnimateLevelTextToCurrent(const MetaCard& weaponCard);
    /// To what that level brings. Icons fly to it from there: see UIUtility::CalculateRenderRect2.
    void AnimateRewardText(const MetaCard& weaponCard, std::int64_t level, Rect progressIconOrigin);
    /// Of the reward at exactly that level.
    void ShowRewardPopup(std::int64_t level, bool force, const Callback<void()>& onDismiss);
    /// Returns where its picture was. Empty if there was none.
    static Rect HideRewardPopup();

    Ref<UITextBlock> uiTextBlockTitle;
    Ref<UITextBlock> uiTextBlockSubTitle;
    Ref<UITextBlock> uiTextBlockProgress; ///< what all copies bring so far
    std::vector<Ref<UIImage>> uiImageProgressAnims;
    Ref<UIElement> uiElementProgressAnimOrigin; ///< from where they fly
    Ref<UITextBlock> uiTextBlockLevel;
    Ref<XUIStarBar> starBarUI;
    // With the ranges "Default" and "Animate", that of the icons with "Default" and "Play".
    Ref<TimelineController> timelineControllerProgress;
    Ref<TimelineController> timelineControllerProgressIcon;
    Ref<TimelineController> timelineControllerLevel;

protected:
    void WhenBound() override;

private:
    void Rest() const;
    void PopulateLevelText(std::int64_t level, std::string_view timelineRange);
    void PopulateRewardText(float value, const WeaponLevelBuff& buff);
    void ShowIcons(const WeaponLevelBuff& buff) const;
    void FlyIcons(Rect from) const;
};
