// XUIPanelLoadout_Stats.h: a button that opens the sum of what the player takes along to a type of mission.
#pragma once

#include "engine/Task.h"
#include "frontend/loadout/LoadoutPanels.h"
#include "ui/framework/lookup/SafeUI.h"

class XUIPanelLoadout_Stats final : public XUIPanelLoadoutBase
{
    REFLECTED_OBJECT(XUIPanelLoadout_Stats)

public:
    void Populate(std::string newMissionType, std::string newWeaponType);

    Ref<XUIButtonHelper> buttonMenu;
    /// Gone while that is open. May be null: the screen's template names it.
    MARKED(SafeUIAttribute) Ref<XUIPanelLoadout_SquadAndWeapon> loadoutSquadAndWeaponUI;

protected:
    void WhenBound() override;

private:
    Task<> ShowSum();

    std::string weaponType;
};
