// XUIPanelWeaponCriteria.h: a row that tells what a mission asks of the player's weapon, and whether it is good enough.
#pragma once

#include <string>
#include <vector>

#include "missions/play/WeaponCriteria.h"
#include "ui/framework/lookup/Widget.h"

class UIElement;
class UIImage;
class UITextBlock;

class XUIPanelWeaponCriteria final : public Widget
{
    REFLECTED_OBJECT(XUIPanelWeaponCriteria)

public:
    using State = CriteriaPanelData::State;

    /// For missions of a type. The specs may be null.
    struct Criteria {
        std::string missionType;
        const MissionWeaponSpec* required = nullptr;
        const MissionWeaponSpec* recommended = nullptr;
    };
    struct Counts {
        int required = 0; ///< shown and not met
        int suggested = 0;
    };
    /// Fills a screen's rows. Those that aren't needed are collapsed, and what finds no row isn't shown.
    static Counts ShowAll(const std::vector<Ref<XUIPanelWeaponCriteria>>& rows, const Criteria& criteria);

    // ---- Each returns false if it has nothing to show: then the row is collapsed.

    /// With what the weapon has, if that isn't enough: "105 / 120".
    bool ShowForWeaponStat(const CriteriaPanelData& criteria);
    /// The region's number, from 1 on.
    bool ShowForZone(int region, bool criteriaMet);
    bool ShowForWeaponType(const std::string& weaponType, bool criteriaMet);
    void Collapse();

    Ref<UITextBlock> uiTextBlockLabel;
    Ref<UITextBlock> uiTextBlockValue;
    Ref<UIImage> uiImageStat;
    Ref<UIImage> uiImageAlert;
    Ref<UIElement> uiElementTick;

private:
    void Show(const std::string& sprite, const std::string& value, const std::string& label, State state);
};
