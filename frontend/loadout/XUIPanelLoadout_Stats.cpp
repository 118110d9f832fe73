/*
 * Opens a dialog that sums up the loadout when a button is clicked, and takes the squad and weapon
 * panel away for as long as it's open. The two types are only stored beforehand and read at the
 * click.
 */
#include "frontend/loadout/XUIPanelLoadout_Stats.h"

#include "engine/World.h"
#include "frontend/loadout/ModalDialog_LoadoutStatsOverlay.h"
#include "ui/widgets/XUIButtonHelper.h"

void XUIPanelLoadout_Stats::WhenBound()
{
    buttonMenu->WhenClicked(Bind(this, [](XUIPanelLoadout_Stats& self) {
        World::StartTask(self.ShowSum()); // It goes on if the screen is left meanwhile, so that nothing stays hidden.
    }));
}

void XUIPanelLoadout_Stats::Populate(std::string newMissionType, std::string newWeaponType)
{
    missionType = std::move(newMissionType);
    weaponType = std::move(newWeaponType);
}

Task<> XUIPanelLoadout_Stats::ShowSum()
{
    SceneObject* covered = loadoutSquadAndWeaponUI ? &loadoutSquadAndWeaponUI->GetSceneObject() : nullptr;
    if (ModalDialog_LoadoutStatsOverlay::FindOpen<ModalDialog_LoadoutStatsOverlay>())
        co_return;
    // Only a panel that was active is kept, so one that was hidden before stays so afterwards.
    const Ref<SceneObject> hidden = covered && covered->IsActive() ? covered : nullptr;
    if (hidden)
        hidden->SetActive(false);
    co_await ModalDialog_LoadoutStatsOverlay::Present({.missionType = missionType, .weaponType = weaponType});
    if (hidden)
        hidden->SetActive(true);
}

#include "frontend/loadout/XUIPanelLoadout_Stats.described.h"
