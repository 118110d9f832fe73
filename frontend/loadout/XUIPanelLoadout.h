// XUIPanelLoadout.h: all that the player takes along to a type of mission on one panel: his squad, his perks, his weapon, and the figures.
#pragma once

#include "frontend/loadout/LoadoutPanels.h"
#include "ui/widgets/pictures/XUIImageLoader.h"

class UIGrid;
class XUIPanelArmory;
class XUIPanelLoadout_Characters;
struct MissionWeaponSpec;

class XUIPanelLoadout final : public XUIPanelLoadoutBase
{
    REFLECTED_OBJECT(XUIPanelLoadout)

public:
    /// The weapon is of the type that the required ones name, or a rifle.
    struct Setup {
        std::string missionType;
        std::shared_ptr<const MissionWeaponSpec> requiredStats;
        std::shared_ptr<const MissionWeaponSpec> recommendedStats = {};
        bool showCharacters = true;

        std::string GetWeaponType() const;
    };
    void Populate(Setup newSetup);
    /// Gives back figures and pictures.
    void CleanUp();

    std::vector<Ref<XUIButtonHelper>> buttonCrewSlots;
    std::vector<Ref<XUIButtonHelper>> buttonPerkSlots;
    Ref<XUIPanelArmory> weaponUI;
    Ref<XUIPanelLoadout_Characters> characters;
    Ref<UIGrid> uiGridSquad; ///< the next two and this hide while a lesson doesn't want them
    Ref<UIGrid> uiGridPerks;
    Ref<UIGrid> uiGridWeapon;

protected:
    void WhenBound() override;

private:
    void ShowSquad();
    void ShowPerks();
    void ShowWeapon() const;

    Setup setup;
    std::vector<XUIImageLoader> crewImageLoaders; ///< as many as there are buttons, as the next one
    std::vector<XUIImageLoader> perkImageLoaders;
};
