// ArmoryTargets.cpp: what lessons point at in the armoury.
#include "cards/CardDefinitionManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/kinds/WeaponPartCardDefinition.h"
#include "engine/NumberText.h"
#include "flow/LessonServices.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/WeaponPartMarker.h"
#include "frontend/armory/XUIArmoryAfterMission.h"
#include "frontend/armory/XUIArmoryWall.h"
#include "frontend/armory/XUIArmoryWeaponOptions.h"
#include "frontend/armory/XUIMissionWeaponMode_DetailsV4.h"
#include "frontend/armory/XUIPartOptions.h"
#include "frontend/tutorial/TutorialManager.h"
#include "player/ProfileManager.h"
#include "ui/shell/XUIPurchaseButton.h"
#include "ui/shell/lessons/TutorialTarget.h"
#include "ui/shell/strip/MenuOverlay_TopStrip.h"
#include "ui/shell/strip/TopStripTargets.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/WeaponSpecTests.h"

namespace
{

using enum FocusOrientation;
using Request = TutorialTarget::Request;

UIElement* GetVisible(const Widget& button)
{
    auto& element = button.GetSceneObject().RequireComponent<UIElement>();
    return element.GetIsVisibleInHierarchy() ? &element : nullptr;
}

UIElement* GetBackButton()
{
    const MenuOverlay_TopStrip* strip = MenuOverlay_TopStrip::GetInstance();
    return strip ? strip->GetBackButton() : nullptr;
}

/// The first price of the weapon in view. Null while it isn't for sale.
UIElement* GetPurchaseButton(const MenuMode_Armory& armory)
{
    for (const XUIPurchaseButton* each : armory.GetPanel<XUIArmoryWeaponOptions>().buttonPurchase)
        if (UIElement* button = GetVisible(*each))
            return button;
    return nullptr;
}

/// Null unless the lesson is about the weapon in view.
UIElement* GetPurchaseButton(const MenuMode_Armory& armory, std::string_view lessonKey)
{
    const std::string weapon = LessonServices::lessonValue(lessonKey);
    return weapon.empty() || weapon == armory.GetView().weapon->friendlyID ? GetPurchaseButton(armory) : nullptr;
}

/// At a button that follows a mission: above it, unless the prompt stands there. Beside it the finger would lie on its neighbour.
TutorialPlace FindAfterMission(const XUIArmoryAfterMission& panel, const Widget& button, FocusOrientation aside)
{
    return {GetVisible(button), panel.uiElementPostMissionUpgradePrompt->GetIsVisibleInHierarchy() ? aside : Top};
}

/// The mark on that part of the whole weapon, or what upgrades it once it's chosen. While its next level is on its way the lesson waits.
TutorialPlace FindUpgrade(const MenuMode_Armory& armory, std::string_view partType)
{
    const ArmoryView& view = armory.GetView();
    if (partType.empty() || !view.isOwned || view.isAfterMission || view.panel != ArmoryPanel::None)
        return {};
    const WeaponPartCardDefinition* part = GetPartDefFromType(view.weapon->friendlyID, partType);
    if (part && GetPartTimeToLevelUp(*part) > ServerTime::Span::zero()) {
        TutorialManager::Instance()->BlockMissionFinger(); // Or it would send him to and fro.
        return {};
    }
    const auto& details = armory.GetPanel<XUIMissionWeaponMode_DetailsV4>();
    if (view.partType == partType)
        return {GetVisible(*details.partOptions->buttonPurchaseA), TopLeft};
    if (!view.partType.empty())
        return {GetVisible(*details.partOptions->buttonClose), BottomLeft};
    const WeaponPartMarker* marker = details.GetMarker(partType);
    return {marker && marker->IsShowing() ? GetVisible(*marker->buttonRectAction) : nullptr, Right}; // Where it hides no number.
}

/// Nothing while the player isn't there.
template<class Find>
TutorialPlace FindInArmory(Find find)
{
    const MenuMode_Armory* armory = MenuMode_Armory::GetInstance();
    return armory ? find(*armory) : TutorialPlace();
}

// ---- Weapons

const TutorialTarget weaponPurchase("weaponPurchase", [](const Request&) {
    return FindInArmory([](const MenuMode_Armory& armory) -> TutorialPlace {
        const auto required = armory.GetRequiredStats();
        const bool isGoodEnough =
            !required || TestWeaponSpec(armory.GetView().weapon->friendlyID, *required, armory.GetMissionType()).passed;
        return {isGoodEnough ? GetPurchaseButton(armory, "buyWeapon") : nullptr, TopLeft};
    });
});

const TutorialTarget showBuyWeapon("showBuyWeapon", [](const Request&) {
    return FindInArmory([](const MenuMode_Armory& armory) -> TutorialPlace { return {GetPurchaseButton(armory, "showWeapon"), TopLeft}; });
});

const TutorialTarget weaponWall("weaponWall", [](const Request& request) {
    return FindInArmory([&](const MenuMode_Armory& armory) -> TutorialPlace {
        const std::string weapon = LessonServices::lessonValue("buyWeapon");
        const ArmoryView& view = armory.GetView();
        if (weapon.empty() || weapon == view.weapon->friendlyID)
            return {};
        if (!view.partType.empty()) // Whoever comes from a mission may be shown what to upgrade first.
            return {GetVisible(*armory.GetPanel<XUIMissionWeaponMode_DetailsV4>().partOptions->buttonClose), BottomLeft};
        if (!view.IsWholeWeapon())
            return {};
        return {armory.GetPanel<XUIArmoryWall>().FindButton(weapon, request.isNew), MiddleIsh};
    });
});

/// The way back once he has it.
const TutorialTarget weapon("weapon", [](const Request& request) {
    return FindInArmory([&](const MenuMode_Armory& armory) -> TutorialPlace {
        if (request.arguments.empty())
            return {};
        return {ProfileManager::Instance()->HasCard(request.arguments[0]) ? GetBackButton() : GetPurchaseButton(armory), TopLeft};
    });
});

// ---- Parts

/// The first that isn't good enough for the player's mission. A lesson about upgrades is content with any.
const TutorialTarget upgradePart("upgradePart", [](const Request&) {
    return FindInArmory([](const MenuMode_Armory& armory) {
        if (const TutorialPlace back = FindWayOutOfShop(); back.element)
            return back;
        const std::string lacking = armory.FindLackingPart();
        if (!lacking.empty())
            return FindUpgrade(armory, lacking);
        if (LessonServices::lessonValue("highlightUpgrade").empty())
            return TutorialPlace();
        if (!armory.GetView().partType.empty())
            return FindUpgrade(armory, armory.GetView().partType);
        for (const std::string_view type : partIDList) {
            const WeaponPartMarker* marker = armory.GetPanel<XUIMissionWeaponMode_DetailsV4>().GetMarker(type);
            if (marker && marker->GetStats().level < marker->GetStats().maxLevel)
                return FindUpgrade(armory, type);
        }
        return TutorialPlace();
    });
});

/// The one that the lesson is about. Until the player has left the panel that follows a mission, that leads there.
const TutorialTarget partPurchase("partPurchase", [](const Request&) {
    return FindInArmory([](const MenuMode_Armory& armory) -> TutorialPlace {
        const auto& afterMission = armory.GetPanel<XUIArmoryAfterMission>();
        if (armory.GetView().isAfterMission)
            return FindAfterMission(afterMission, *afterMission.uiButtonPostMissionUpgrade, TopRight);
        const std::string& chosen = armory.GetView().partType;
        return FindUpgrade(armory, chosen.empty() ? LessonServices::lessonValue("upgradeType") : chosen);
    });
});

/// "wpart:partBarrel_1:3" until he has it at that level. Then the way back.
const TutorialTarget weaponPart("wpart", [](const Request& request) {
    return FindInArmory([&](const MenuMode_Armory& armory) -> TutorialPlace {
        if (request.arguments.size() < 2)
            return {};
        const auto* part = CardDefinitionManager::CardDefinition<WeaponPartCardDefinition>(request.arguments[0]);
        if (!part)
            return {};
        const SharedCard card = ProfileManager::Instance()->FindCard(part->friendlyID);
        if (card && card->value + part->level >= FromText<std::int32_t>(request.arguments[1]).value_or(0))
            return {GetBackButton(), BottomRightCorner};
        return FindUpgrade(armory, part->wpart);
    });
});

// ---- Ways out

const TutorialTarget armoryPlay("armoryPlay", [](const Request&) {
    return FindInArmory([](const MenuMode_Armory& armory) -> TutorialPlace {
        const auto& afterMission = armory.GetPanel<XUIArmoryAfterMission>();
        if (armory.GetView().isAfterMission) {
            const bool shouldUpgrade = afterMission.uiElementPostMissionUpgradePrompt->GetIsVisibleInHierarchy();
            return {shouldUpgrade ? nullptr : GetVisible(*afterMission.uiButtonPostMissionMissions), Top};
        }
        const bool canPlay = armory.GetView().IsWholeWeapon() && armory.CanStartMission();
        return {canPlay ? GetVisible(*armory.GetPanel<XUIArmoryWeaponOptions>().buttonEquip) : nullptr, TopLeft};
    });
});

const TutorialTarget postMissionPlay("postMissionPlay", [](const Request&) {
    return FindInArmory([](const MenuMode_Armory& armory) -> TutorialPlace {
        const auto& afterMission = armory.GetPanel<XUIArmoryAfterMission>();
        return FindAfterMission(afterMission, *afterMission.uiButtonPostMissionMissions, TopLeft);
    });
});

/// Gear has no place of its own here.
const TutorialTarget gearCard("gearCard", [](const Request&) {
    return FindInArmory([](const MenuMode_Armory&) -> TutorialPlace { return {GetBackButton(), BottomRightCorner}; });
});

} // namespace
