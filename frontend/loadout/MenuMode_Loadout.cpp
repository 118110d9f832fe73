/*
 * Runs the screen from which the player goes on to his perks, his squad and his weapons, all for
 * one fixed type of mission. Awake gives the buttons their targets. Begin sets up that loadout's
 * perks, then the camera, the background and the top strip, and fills the four panels. End stops
 * what Begin started, and the transition in is held back while the characters load.
 */
#include "frontend/loadout/MenuMode_Loadout.h"

#include "cards/MissionWords.h"
#include "cards/loadouts/MissionBuffs.h"
#include "flow/boot/GameFlowController.h"
#include "flow/menus/MenuController.h"
#include "flow/menus/MenuModeType.h"
#include "frontend/loadout/XUIPanelLoadout_Characters.h"
#include "frontend/loadout/XUIPanelLoadout_Perks.h"
#include "frontend/loadout/XUIPanelLoadout_Stats.h"
#include "frontend/loadout/XUIPanelMapDetails_HQItem.h"
#include "player/CardStore.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/text/TextManager.h"
#include "ui/widgets/XUINotifyIcon.h"

namespace
{

const MenuModeRegistration<MenuMode_Loadout> registration(MenuModes::loadout);

/// All missions of the campaign share the loadout of this type.
constexpr const char* missionType = "rifle";

} // namespace

std::vector<std::string> MenuMode_Loadout::DoEnumerateAssets() const
{
    return {"Assets/Interface/ModePrefabs/PF_MenuScene_Loadout.prefab"};
}

void MenuMode_Loadout::Awake()
{
    MenuMode::Awake();
    elements.perksUI->WhenClicked(Bind([] { XUIPanelLoadoutBase::OpenPerks(missionType, -1); }));
    elements.squadUI->WhenClicked(Bind([] { XUIPanelLoadoutBase::OpenSquad(missionType, -1); }));
    // "rifle" is a type of weapon here, apart from missionType, which happens to be spelled the
    // same. Each handler copies its pointer to a literal, which outlives the loop; a reference to
    // weaponType would not.
    for (const auto& [item, weaponType] : {std::pair(elements.automaticUI, "automatic"), std::pair(elements.pistolUI, "pistol"),
                                           std::pair(elements.rifleUI, "rifle"), std::pair(elements.shotgunUI, "shotgun")})
        item->WhenClicked(Bind([weaponType] { XUIPanelLoadoutBase::OpenArmoury(missionType, weaponType); }));
}

void MenuMode_Loadout::Begin(int prevMode)
{
    // Comes before the panels are filled for the same type of mission.
    InitialiseMissionPerks(missionType);
    MenuMode::Begin(prevMode);
    GameFlowController::ShowDefaultCamera(false);
    MenuController::ShowBackgroundImage(MenuController::BackgroundImage::Character);
    // Without a strip the screen still begins, only with no back button set up here.
    if (MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance()) {
        strip->SetupView(MenuOverlay_TopStrip::View::Campaign, MenuOverlay_TopStrip::ViewFlags::ShowConsumablesButton);
        strip->Show();
        strip->ShowBackButton(TextManager::Msg("TX_TOPSTRIP_Back"));
    }
    elements.loadoutCharactersUI->Populate(missionType, "rifle");
    elements.loadoutPerksUI->Populate(missionType);
    elements.loadoutSquad->Populate(missionType);
    elements.loadoutStatsUI->Populate(missionType, "rifle");
    // The icons track cards by the story's type, whereas the panels above and the buttons go by
    // missionType.
    const std::string story(MissionWords::storyMissionType);
    elements.perksUI->GetNotifyIcon()->TrackCards(story, std::string(CardStore::PerkCardType));
    elements.squadUI->GetNotifyIcon()->TrackCards(story, std::string(CardStore::SquadCardType));
}

void MenuMode_Loadout::End(int nextMode)
{
    // Just these two icons were given tracking in Begin. A widget that is null is skipped.
    for (const XUIPanelMapDetails_HQItem* item : {elements.perksUI.Get(), elements.squadUI.Get()})
        if (item)
            item->GetNotifyIcon()->RemoveCardTracking();
    elements.loadoutCharactersUI->CleanUp();
    elements.loadoutPerksUI->CleanUp();
    MenuController::HideBackgroundImage();
    MenuMode::End(nextMode);
}

// Asks the panel of characters alone; the other three don't delay the transition.
bool MenuMode_Loadout::CanBeginTransitionIn()
{
    return !elements.loadoutCharactersUI->IsLoading();
}

#include "frontend/loadout/MenuMode_Loadout.described.h"
