// OfferControllerGeneric.h: an offer that shows what is in it. Beside those of OfferController its layout binds
//
//     | TITLE, TEXT1 to TEXT6 | texts                                                                       |
//     | VIEWPORT              | an XUIPanelReward3D: one reward, a weapon as its model                      |
//     | GUNPANEL              | shows with weapons, in "TextBlock: WeaponRarity", "WepHeader", "WepFooter"  |
//     | REWARDSPANEL          | a UIStackPanel for small cards                                              |
//     | STATS                 | an XUIButtonHelper that shows a weapon in full size                         |
#pragma once

#include "frontend/store/offers/OfferController.h"

class UIStackPanel;
class XUIMiniCard;
class XUIPanelReward3D;
struct WeaponCardDefinition;

class OfferControllerGeneric : public OfferController
{
    REFLECTED_OBJECT(OfferControllerGeneric)

public:
    /// Until the next of several rewards shows, in seconds: panels that stand side by side take turns.
    void SetCycleTimeout(float seconds) { cycleTimeout = seconds; }
    std::size_t GetRewardIndex() const { return rewardIndex; }

    void EachFrame() override;

protected:
    void PopulateCommon() override;
    void PopulatePanel() override;
    void PopulateButton() override;
    void PopulateOffer() override;

    void PopulateStackPanelRewards();
    void DisplayReward();
    static void FillMiniCard(XUIMiniCard& card, const std::string& reward);
    static void ShowCard(const std::string& reward);
    /// Null if there is none.
    const std::string* GetReward(std::size_t index) const { return index < GetData().rewards.size() ? &GetData().rewards[index] : nullptr; }
    UITextBlock* GetText(int number) const { return Find<UITextBlock>(fmt::format("TEXT{}", number)); }

    /// An empty text hides it, and the grid around it, if it stands in one of its own. Null is ignored.
    static void ShowText(UITextBlock* block, const std::string& text);
    static void ShowTextInGrid(UITextBlock* block, const std::string& text);
    /// In TEXTINFO what a figure says, in TEXTNAME and TEXTRANK who it is.
    void ShowSpeech();

    // What the player sees of the rewards may lie in one of several parts of the layout.
    Ref<XUIPanelReward3D> rewardUI;
    Ref<UIStackPanel> stackPanelRewards;

private:
    void ShowWeapon(const WeaponCardDefinition& weapon) const;
    bool IsInView() const;
    void ShowStats();

    Ref<UIElement> gunPanel;
    std::string shownReward;
    std::size_t rewardIndex = 0;
    float cycleTimeout = -1; ///< below 0 until it's set
};
