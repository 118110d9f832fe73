// MapTargets.cpp: what lessons point at on the map, in its dialogs, and on the screen with all missions of a strand.
#include "cards/CardDefinitionManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/map/MenuMode_CampaignMission.h"
#include "frontend/map/MenuMode_Map.h"
#include "frontend/map/ModalDialog_NewWeaponRequired.h"
#include "frontend/map/ModalDialog_WeaponCriteria.h"
#include "frontend/map/XUIMapMiniPanel_SupplyDrop.h"
#include "frontend/store/shop/MenuOverlay_ShopFoldout.h"
#include "missions/data/MissionSelection.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/element/UIElement.h"
#include "ui/framework/lookup/UIHelper.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/shell/strip/TopStripTargets.h"
#include "ui/widgets/XUIButtonHelper.h"

namespace
{

using Request = TutorialTarget::Request;

/// The side is that with most room. At the foot of the screen, buttons and the region's name stand side by side.
template<class Find>
TutorialPlace FindOnMap(Find find)
{
    MenuMode_Map* map = MenuMode_Map::GetInstance();
    UIElement* element = map ? find(*map) : nullptr;
    if (!element)
        return {};
    map->LookAtOnce(*element);
    const std::optional<Rect> rect = UIHelper::GetScreenRect(*element);
    const bool isAtFoot = rect && rect->GetCenter().y > 0.85f;
    return {element, isAtFoot ? FocusOrientation::Top : DetermineBestSide(*element)};
}

UIElement* FindIntroButton(const MenuMode_Map& map)
{
    const std::string type = LessonServices::lessonValue("missionType");
    const bool hidesOthers = !LessonServices::lessonValue("hideOtherPlay").empty();
    return hidesOthers && !type.empty() ? map.FindWayToType(type) : map.GetContinueButton();
}

/// A mission for which the player would want the weapon that his lesson is about.
UIElement* FindWayToWeapon(const MenuMode_Map& map)
{
    if (UIElement* button = map.GetContinueButton())
        return button;
    const auto* weapon = CardDefinitionManager::CardDefinition<WeaponCardDefinition>(LessonServices::lessonValue("buyWeapon"));
    return weapon ? map.FindWayToType(weapon->weaponType) : nullptr;
}

/// "mission:mdeRifle:2"
const TutorialTarget mission("mission", [](const Request& request) {
    if (request.arguments.size() < 2)
        return TutorialPlace();
    const std::string_view setID = request.arguments[0], missionID = request.arguments[1];
    // Players whose first region has the other order of missions come to the sixth one in this one's place.
    const bool isReplaced = setID == "31EF0B1D" && missionID == "1" && BossStrandHelper::IsUsingZ1RifleFlow();
    return FindOnMap([&](const MenuMode_Map& map) { return map.FindWayTo(setID, isReplaced ? "6" : missionID); });
});

/// "missionMode:rifle"
const TutorialTarget missionMode("missionMode", [](const Request& request) {
    return FindOnMap(
        [&](const MenuMode_Map& map) { return request.arguments.empty() ? nullptr : map.FindWayToType(request.arguments[0]); });
});

const TutorialTarget introContinue("introContinue", [](const Request&) { return FindOnMap(&FindIntroButton); });
const TutorialTarget buyWeapon("buyWeapon", [](const Request&) { return FindOnMap(&FindWayToWeapon); });

const TutorialTarget supplyDrop("supplyDrop", [](const Request&) -> TutorialPlace {
    if (MenuOverlay_ShopFoldout::IsOpen()) // The way goes on there.
        return {};
    return FindOnMap([](const MenuMode_Map& map) -> UIElement* { return map.FindMiniPanelElement<XUIMapMiniPanel_SupplyDrop>(); });
});

/// What the dialog about a weapon that isn't good enough offers first.
const TutorialTarget upgradeRequired("upgradeRequired", [](const Request&) -> TutorialPlace {
    const auto* dialog = ModalDialogPrefabBase::FindOpen<ModalDialog_WeaponCriteria>();
    UIElement* button = dialog ? dialog->GetUpgradeButton() : nullptr;
    return {.element = button, .side = FocusOrientation::TopRight, .hidesMessage = !button}; // The others stand at its left.
});

const TutorialTarget showWeapon("showWeapon", [](const Request&) -> TutorialPlace {
    using enum FocusOrientation;
    const bool isRight = MetaConstsManager::metaConsts->newWeaponPremiumFirst;
    const bool isBuying = !LessonServices::lessonValue("buyWeapon").empty();
    return {ModalDialog_NewWeaponRequired::GetShowButton(), !isRight ? BottomRight : isBuying ? BottomLeft : LeftTop};
});

// ---- All missions of a strand

const MenuMode_CampaignMission* GetCampaignScreen()
{
    return MenuController::RawLogicMode<MenuMode_CampaignMission>();
}

const TutorialTarget missionPlay("missionPlay", [](const Request&) -> TutorialPlace {
    const MenuMode_CampaignMission* screen = GetCampaignScreen();
    return {screen ? screen->GetContinueButton() : nullptr, FocusOrientation::Top}; // At both sides are other buttons.
});

/// "missionSetup:mdeRifle:2": only while he looks at that mission.
const TutorialTarget missionSetup("missionSetup", [](const Request& request) -> TutorialPlace {
    const MenuMode_CampaignMission* screen = GetCampaignScreen();
    if (request.arguments.size() >= 2) {
        if (const TutorialPlace back = FindWayOutOfShop(); back.element)
            return back;
        const MissionSelection::TypeSetup selection = MissionSelection::GetSetup();
        if (selection.setID != request.arguments[0] || selection.missionID != request.arguments[1])
            return {};
    }
    return {screen ? screen->GetContinueButton() : nullptr, FocusOrientation::Top};
});

const TutorialTarget missionWeapon("missionWeapon", [](const Request&) -> TutorialPlace {
    const MenuMode_CampaignMission* screen = GetCampaignScreen();
    return {screen ? screen->GetWeaponButton() : nullptr, FocusOrientation::BottomRight};
});

} // namespace
