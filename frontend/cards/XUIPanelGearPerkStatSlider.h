// XUIPanelGearPerkStatSlider.h: a column of rows that tell what a perk or a squad member gives.
//
//     stats->Populate(card, {.canUpgrade = true});
#pragma once

#include "frontend/cards/XUIPanelUpgradeGearPerkCardStat.h"

/// Rows for which it has no room are left out.
class XUIPanelGearPerkStatSlider final : public Widget
{
    REFLECTED_OBJECT(XUIPanelGearPerkStatSlider)

public:
    using Layout = XUIPanelUpgradeGearPerkCardStat::ToolTipLayout;

    struct Setup {
        Layout layout = Layout::left;
        UpgradeStatsType statType = UpgradeStatsType::All;
        bool canUpgrade = false;    ///< shows what the next rank adds,
        bool showOnlyDelta = false; ///< or that alone, where it is anything
        bool maxRank = false;       ///< see UpgradeStatsChoice, as the next one
        bool showUnlockStats = false;
        int slotNumber = -1; ///< of the perks' slots: its boost counts. -1 for none
        bool buffsBeforeDetails = true;
        std::string hideStat = {};       ///< the friendly id of a commodity
        std::string disableToolTip = {}; ///< tells why the card can't be used, in place of all tooltips. The texts are red then.
        std::string valueOverride = {};  ///< in place of each value
    };
    /// A null card has no rows.
    void Populate(const SharedCard& card, const Setup& setup);
    void Hide() const;
    /// Gives back what its rows have loaded.
    void CleanUp() const;
    /// On every other row.
    void ShowAlternateBackgrounds(bool startActive) const;
    /// In all rows: see there.
    void Toggle() const;

    std::vector<Ref<XUIPanelUpgradeGearPerkCardStat>> detailsStats; ///< from top to bottom
};
