// MissionRoad.h: the steps from a chosen mission to its beginning. Each ends with whether the player goes on, and screens put them
// together:
//
//     if (co_await CheckWeapons({type, required, recommended}) && co_await (*ShopServices::getEnergy)(type, costs))
//         ...
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "cards/kinds/WeaponPartCardDefinition.h"
#include "core/MenuModes.h"
#include "engine/Ref.h"
#include "engine/Task.h"

class GameSession;
class MissionInstance;
class XUIPanelMissionLoadingScreen;
struct MissionWeaponSpec;
struct WeaponCardDefinition;

/// What a mission asks of the weapon that the player takes along. Either may be null.
struct WeaponNeeds {
    std::string missionType;
    std::shared_ptr<const MissionWeaponSpec> required;
    std::shared_ptr<const MissionWeaponSpec> recommended = {};
    WeaponStatID hintStat = WeaponStatID::None;    ///< if only that one is required
    std::shared_ptr<MissionInstance> mission = {}; ///< of the campaign, to which he then can go on from the armoury. May be null
};
/// If his weapon falls short, a dialog offers what he can do about it. He doesn't go on if that leads him to the armoury.
Task<bool> CheckWeapons(WeaponNeeds needs);
/// The player has asked what he can do about the hint stat, which isn't good enough. Without an offer he looks at his weapon in the
/// armoury. Whether he wants to play now, as the dialog also lets him.
Task<bool> ImproveWeapon(WeaponNeeds needs);
/// Whether it is one for such missions: those of events have weapons of their own.
bool WeaponMatchesMissionType(const WeaponCardDefinition& weapon, const std::string& missionType);

// ---- Loading

/// Whether the missions of that region are known now. If they can't be had, the player has been told.
Task<bool> LoadMissions(std::string region);
/// He neither sees, hears nor touches the level until the mission begins, also if he leaves while it loads. The session has its errors.
Task<> LoadBehindMenus(std::shared_ptr<GameSession> session);
/// What has been loaded like that. He may be kept from leaving the menus now, and can try again in the next frame.
void BeginMission(const std::shared_ptr<GameSession>& session);
/// Takes MenuController::gamePlayGameSession, loads what it plays while the screen tells of it, and leads the player there when he begins
/// it. False if it can't be loaded, of which he has been told.
Task<bool> LoadAndBegin(Ref<XUIPanelMissionLoadingScreen> screen);

// ---- For screens that lead into missions, and to which the player comes back

/// Some lessons let the player begin nothing yet, or only while he has chosen a mission of their strand, or one for cash.
bool IsPlayHiddenByLesson();
/// When such a screen begins: the way back from it leads over neither missions nor its earlier visits.
void ShortenWayBack(MenuModes screen);
/// When it ends: what he doesn't play would go on loading behind the menus.
void DropLoadingLevel(MenuModes nextMode);
