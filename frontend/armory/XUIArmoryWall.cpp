/*
 * Fills a row with the weapons of one type and slides it in and out from below. Fill lists the
 * weapons and notes when the type has changed; DoUpdate then scrolls to the selected one as soon
 * as the layout has a size. A click notes the weapon and has the screen show it, and WhenLoaded
 * picks that note up to lead on to a part that needs an upgrade. CleanUp empties the row and puts
 * it back in its hidden place without a slide.
 */
#include "frontend/armory/XUIArmoryWall.h"

#include <cmath>

#include "cards/CardDefinitionManager.h"
#include "cards/MissionWords.h"
#include "cards/VIPManager.h"
#include "cards/buffs/BuffManager.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "flow/LessonServices.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/armory/XUIPanelArmory.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/ProfileManager.h"
#include "tuning/MetaConsts.h"
#include "ui/framework/controls/UIScrollViewer.h"
#include "ui/framework/panels/UIGrid.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/framework/root/UIManager.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "world/weapons/WeaponSpecTests.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr float hiddenOffset = 166; ///< how far below its place it is hidden, in layout units

/// In a trial, missions of the story only show the weapons of their region.
bool IsForRegion(const WeaponCardDefinition& weapon, const MissionWeaponSpec* required)
{
    // The filter applies only if all of this holds: a required region of 0 or more, loaded
    // constants with the trial's value, and a story mission. The load is tested before the
    // constants are read. A weapon for regions 3 to 5 then stays for region 4 and drops out for
    // region 6.
    if (!required || required->region < 0 || !MetaConstsManager::isLoaded || MetaConstsManager::metaConsts->expm07Data.Value() != "test" ||
        BuffManager::Instance()->GetSimplifiedRegisteredMissionType() != MissionWords::storyMissionType)
        return true;
    return weapon.minRegion <= required->region && required->region <= weapon.maxRegion;
}

std::vector<const WeaponCardDefinition*> ListWeapons(const std::string& weaponType, const MissionWeaponSpec* required)
{
    std::vector<const WeaponCardDefinition*> weapons;
    // A VIP weapon is listed only while VIP is enabled, or if the player has its card already. The
    // order is that of the definitions.
    for (const WeaponCardDefinition& weapon : CardDefinitionManager::CardDefinitions<WeaponCardDefinition>())
        if (weapon.weaponType == weaponType && !weapon.hideInMenu && IsForRegion(weapon, required) &&
            (!weapon.vip || VIPManager::Instance()->GetIsEnabled() || ProfileManager::Instance()->HasCard(weapon.friendlyID)))
            weapons.push_back(&weapon);
    return weapons;
}

/// A lesson may list the only ones that the player can choose.
bool IsHiddenByLesson(const std::string& weapon)
{
    const std::string others = (*LessonServices::lessonValue)("hideAllBut");
    // An empty value restricts nothing. Otherwise weapons that the text doesn't mention stay in
    // the row, but are shown as locked.
    return !others.empty() && others.find(weapon) == std::string::npos;
}

} // namespace

void XUIArmoryWall::WhenBound()
{
    // It starts below its place, so that the first Show has a way to slide.
    MoveTo(hiddenOffset);
    Hide();
}

void XUIArmoryWall::Fill(const ArmoryView& view)
{
    const MenuMode_Armory& screen = GetScreen();
    const auto required = screen.GetRequiredStats(), recommended = screen.GetRecommendedStats();
    const auto weapons = ListWeapons(view.weapon->weaponType, required.get());
    rows.Show<XUIPanelArmory>(
        weapons, *uiStackPanel, *prefabPanel, [](const WeaponCardDefinition* weapon) { return weapon->friendlyID; },
        [&](XUIPanelArmory& panel, const WeaponCardDefinition* weapon) {
            // A panel without a definition hasn't been populated yet, so its handlers are
            // installed once and not again with each Fill.
            if (!panel.GetWeaponDefinition()) {
                panel.SetEventHandler(Bind<&XUIArmoryWall::OnClick>(this));
                panel.InstallEventHandlers();
            }
            panel.Populate({.weapon = weapon,
                            .missionType = screen.GetMissionType(),
                            .requiredStats = required,
                            .recommendedStats = recommended,
                            .forceAsLocked = IsHiddenByLesson(weapon->friendlyID),
                            .isSelected = weapon == view.weapon,
                            .showEquippedState = true});
        });
    // The exchange stores the new type and returns the old one. Choosing another weapon of the
    // same type therefore leaves the row where the player has scrolled it, while the first Fill
    // after CleanUp scrolls, as the type was empty.
    if (std::exchange(weaponType, view.weapon->weaponType) != view.weapon->weaponType)
        isScrollDue = true;
}

void XUIArmoryWall::DoUpdate()
{
    if (!isScrollDue || uiGridPanels->GetRenderSize().width <= 0) // It has no size before it was first arranged.
        return;
    isScrollDue = false;
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        if (rows.GetRow<XUIPanelArmory>(i).GetIsSelected())
            ScrollTo(i);
}

void XUIArmoryWall::ScrollTo(std::size_t row)
{
    const float pitch = rows.GetRow<UIElement>(row).GetWidth() * UIManager::GetDefinitionScalar();
    // Takes all rows to be equally wide. With a pitch of 200 and a view 800 wide, row 3 has its
    // middle at 700 and the focus goes to 300. Row 0 would give -300, which is raised to 0.
    const float middle = pitch * (static_cast<float>(row) + 0.5f);
    uiScrollViewerPanels->SetFocusPosition({std::max(0.f, middle - uiGridPanels->GetRenderSize().width / 2), 0});
}

UIElement* XUIArmoryWall::FindButton(std::string_view weapon, bool scrollsThere)
{
    for (std::size_t i = 0; i < rows.GetCount(); ++i) {
        const auto& panel = rows.GetRow<XUIPanelArmory>(i);
        if (panel.GetWeaponDefinition()->friendlyID != weapon)
            continue;
        if (scrollsThere)
            ScrollTo(i);
        return panel.button->GetUI();
    }
    return nullptr;
}

void XUIArmoryWall::CleanUp()
{
    // The panels clean up while they are still in the list; showing an empty list comes after
    // that.
    for (std::size_t i = 0; i < rows.GetCount(); ++i)
        rows.GetRow<XUIPanelArmory>(i).CleanUp();
    rows.Show<XUIPanelArmory>(
        std::vector<std::string>(), *uiStackPanel, *prefabPanel, [](const std::string& key) { return key; },
        [](XUIPanelArmory&, const std::string&) {});
    weaponType.clear();
    chosenWeapon.clear();
    // The slide ends before the wall is moved, or its next step would move it again.
    slide.Cancel();
    MoveTo(hiddenOffset);
    Hide();
}

// ---- Choosing a weapon

void XUIArmoryWall::OnClick(XUIPanelArmory& panel)
{
    MenuMode_Armory& screen = GetScreen();
    const WeaponCardDefinition* weapon = panel.GetWeaponDefinition();
    if (!weapon || weapon == screen.GetView().weapon)
        return;
    // Noted before the call, so that WhenLoaded finds it however soon the model comes.
    chosenWeapon = weapon->friendlyID;
    screen.ShowWeapon(chosenWeapon);
}

/// If the mission asks for more than the chosen weapon has, the player is shown the part that he can upgrade for it.
void XUIArmoryWall::WhenLoaded(WeaponInstance& /*weapon*/)
{
    MenuMode_Armory& screen = GetScreen();
    const ArmoryView& view = screen.GetView();
    const auto required = screen.GetRequiredStats();
    // The exchange comes first, so the note is used up even if another condition ends this. A
    // model that was loaded for another reason finds no match, and no part is opened unasked.
    if (std::exchange(chosenWeapon, "") != view.weapon->friendlyID || !view.IsWholeWeapon() || !view.isOwned || !required)
        return;
    const std::string& type = screen.GetMissionType();
    const WeaponSpecResult result = TestWeaponSpec(view.weapon->friendlyID, *required, type);
    // If no upgrade can meet the demand, he stays with the whole weapon, as a part would be of no
    // help.
    if (result.passed || CountUpgrades(view.weapon->friendlyID, *required, result.fails, type) < cannotUpgrade)
        screen.ShowPart(screen.FindLackingPart());
}

// ---- Coming and going

void XUIArmoryWall::Show(bool show)
{
    // It must be visible before it slides in, but is collapsed only once it has slid out. If it's
    // collapsed already, hiding does nothing.
    if (show) {
        uiGridPanels->SetVisibility(Visible);
        SlideTo(0, {});
    } else if (uiGridPanels->GetVisibility() == Visible) {
        SlideTo(hiddenOffset, Bind<&XUIArmoryWall::Hide>(this));
    }
}

void XUIArmoryWall::SlideTo(float offset, Callback<void()> done)
{
    constexpr float slideTime = 0.15f; ///< in seconds, from one end to the other

    // If the wall is called back while it slides out, the old slide would otherwise go on and
    // collapse it at its end.
    slide.Cancel();
    const float from = uiGridPanels->GetOffset().y;
    // The time shrinks with the distance, so the speed stays the same: from halfway, 83 of 166
    // units, it takes 0.075 seconds.
    slide = Tween::Start<float>(GetSceneObject(), {.from = from,
                                                   .to = offset,
                                                   .duration = slideTime * std::abs(offset - from) / hiddenOffset,
                                                   .step = Bind<&XUIArmoryWall::MoveTo>(this),
                                                   .done = std::move(done)});
}

void XUIArmoryWall::MoveTo(float offset) const
{
    uiGridPanels->SetOffset({0, offset});
}

void XUIArmoryWall::Hide() const
{
    uiGridPanels->SetVisibility(Collapsed);
}

#include "frontend/armory/XUIArmoryWall.described.h"
