// XUIPanelLoadout_Perks.h: the slots for perks, with their boosts, as the player has filled them for a type of mission.
#pragma once

#include "engine/Task.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "frontend/loadout/PerkSlotContent.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIControl;
class UIGradient;

/// Shows a perk, or what a slot without one is good for. It leads to the perks, or tells what the slot lacks.
class PerkSlotUI final : public Widget
{
    REFLECTED_OBJECT(PerkSlotUI)

public:
    void Populate(const PerkSlotContent& newContent, const std::string& newMissionType);
    /// Gives back the perk's picture.
    void CleanUp() { imageLoader.CleanUp(); }

    Ref<XUIButtonHelper> buttonAction;
    Ref<UIBorder> uiBorderBackground;
    Ref<UIGradient> uiGradientBoostedBackground; ///< in its place with a boost
    Ref<XUIButtonHelper> buttonActiveBoost;
    Ref<XUIButtonHelper> buttonInactiveBoost;

    void WhenDestroyed() override { CleanUp(); }

protected:
    void WhenBound() override;

private:
    void ShowBoost() const;
    void OnClickAction(UIControl& control);
    Task<> OfferBoost();

    PerkSlotContent content;
    std::string missionType;
    XUIImageLoader imageLoader;
};

class XUIPanelLoadout_Perks final : public XUIPanelLoadoutBase
{
    REFLECTED_OBJECT(XUIPanelLoadout_Perks)

public:
    void Populate(std::string newMissionType);
    void CleanUp();

    std::vector<Ref<PerkSlotUI>> perkSlots; ///< in their order

    void EachFrame() override;

private:
    std::int64_t vipVersion = -1; ///< of what it shows; -1 for nothing
};
