// XUIArmoryAfterMission.h: after a mission the armoury asks the player where to go. Who has lost one is shown what to upgrade.
#pragma once

#include "frontend/armory/XUIArmoryPanel.h"

class UIElement;
class UITextBlock;
class XUIButtonHelper;

class XUIArmoryAfterMission final : public XUIArmoryPanel
{
    REFLECTED_OBJECT(XUIArmoryAfterMission)

public:
    bool IsFor(const ArmoryView& view) const override { return view.isAfterMission; }
    void Fill(const ArmoryView& view) override;

    void DoUpdate() override;

    Ref<XUIButtonHelper> uiButtonPostMissionGunOffer; ///< to the black market
    Ref<UIElement> uiElementPostMissionGunOfferAvailability;
    Ref<UITextBlock> uiTextBlockPostMissionGunOfferAvailability; ///< how long its offer is still there
    Ref<XUIButtonHelper> uiButtonPostMissionUpgrade;
    Ref<XUIButtonHelper> uiButtonPostMissionArmory;
    Ref<XUIButtonHelper> uiButtonPostMissionMissions;
    Ref<UIElement> uiElementPostMissionUpgradePrompt;
    Ref<UITextBlock> uiTextBlockPostMissionUpgradePrompt;

protected:
    void WhenBound() override;

private:
    /// The part that he should upgrade now. Empty if he has won, or if his weapon was good enough.
    static std::string FindPartToUpgrade();
    static void OnClickUpgrade();
    static void OnClickArmory();
    void OnClickGunOffer();
    static Task<> ShowBlackMarket();

    TaskHandle offer;              ///< while the player looks at it
    std::int64_t shownSeconds = 0; ///< until it ends
};
