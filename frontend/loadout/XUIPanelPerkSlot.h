// XUIPanelPerkSlot.h: one of the four slots for perks. A closed one tells what it lacks. Each can have a boost, which strengthens its perk.
#pragma once

#include "frontend/loadout/XUILoadoutSlot.h"

class XUIPanelPerkSlot final : public XUILoadoutSlot
{
    REFLECTED_OBJECT(XUIPanelPerkSlot)

public:
    void Show(const SharedCard& newCard, const std::string& missionType) override;
    bool IsOpen() const override { return isOpen; }

    Ref<UIElement> uiElementSectionLocked; ///< the next three
    Ref<UITextBlock> uiTextBlockUnlockPrompt;
    Ref<XUIButtonHelper> buttonLocked;
    Ref<XUIButtonHelper> buttonGoVIP;
    Ref<XUIButtonHelper> buttonAlert; ///< the perk doesn't suit the player's figure
    Ref<XUIButtonHelper> buttonBoost;

protected:
    void WhenBound() override;

private:
    /// Whether a subscription would open it.
    bool IsForVIPs() const;
    void ShowLock() const;

    void OnClickBoost();

    bool isOpen = false;
};
