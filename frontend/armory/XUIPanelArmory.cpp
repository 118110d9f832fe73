/*
 * Shows one weapon as a panel in a list, with picture, name, rarity, its state for this player and
 * the countdown of part upgrades. Populate stores the setup and whether the weapon is owned, and
 * the other methods work from these, so it must have run with a weapon before they do.
 * UINeedsUpdate compares the stored ownership with the profile to tell when the panel is out of
 * date. Clicks end in the callback onClickPanel.
 */
#include "frontend/armory/XUIPanelArmory.h"

#include "cards/CardDefinition.h"
#include "cards/CardUIStateManager.h"
#include "cards/WeaponCatalogue.h"
#include "cards/WeaponParts.h"
#include "cards/kinds/WeaponCardDefinition.h"
#include "cards/loadouts/EquippedWeapons.h"
#include "flow/LessonServices.h"
#include "missions/data/MissionWeaponSpec.h"
#include "player/ProfileManager.h"
#include "ui/render/UIBorder.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/shell/Colours.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"
#include "ui/widgets/options/XUICountdown.h"
#include "world/weapons/WeaponSpecTests.h"

using enum UIElement::VisibilityType;

namespace
{

constexpr Color colourWeapon_Locked = detail::Rgb(0xC0C0C0, 64);
constexpr Color colourAlertRequired = detail::Rgb(0xF45555);
constexpr Color colourAlertRecommended = detail::Rgb(0xFFFF54);

/// Some lessons let the player choose only the weapon that they are about.
bool IsHiddenByLesson(std::string_view weapon)
{
    // With no value for hideOtherWeapons nothing is hidden. Otherwise the two weapons named by the
    // lesson stay open and the rest are locked.
    const auto& getValue = LessonServices::lessonValue;
    return !getValue("hideOtherWeapons").empty() && weapon != getValue("buyWeapon") && weapon != getValue("buyWeapon2");
}

bool CanBeHad(const WeaponCardDefinition& weapon)
{
    // One way to get it is enough, be it either purchase or the gacha.
    return !weapon.purchaseID.empty() || !weapon.purchaseID2.empty() || !weapon.gachaID.empty();
}

/// What it is for, or why he can't have it.
std::string DescribeUse(const WeaponCardDefinition& weapon, bool isOwned)
{
    // An owned weapon keeps its usual text even when it can't be bought any more.
    if (isOwned || CanBeHad(weapon))
        return GetResolvedWeaponRegionText(weapon.friendlyID);
    return TextManager::Msg(weapon.GetShowNoPurchaseAsSoldOut() ? "TX_WeaponPurchase_Unavailable" : "TX_WeaponPurchase_ComingSoon");
}

} // namespace

void XUIPanelArmory::WhenBound()
{
    weaponImageLoader.Bind(uiImageWeapon, true);
    button->SetEventHandler(Bind<&XUIPanelArmory::OnClick>(this));
}

void XUIPanelArmory::LetGo()
{
    onClickPanel = {};
}

void XUIPanelArmory::CleanUp()
{
    weaponImageLoader.CleanUp();
    countdownUpgrade->Stop();
}

CardRarity XUIPanelArmory::GetRarity(const WeaponCardDefinition& weapon)
{
    constexpr std::array rarities{CardRarity::Common, CardRarity::Rare, CardRarity::Epic, CardRarity::Legendary};
    // Ratings 1 to 4 become the indices 0 to 3. A rating of 0 wraps round to a huge number and 5
    // gives 4, so both fail the test below and come out as Unknown.
    const auto index = static_cast<std::size_t>(weapon.starRating) - 1;
    return index < rarities.size() ? rarities[index] : CardRarity::Unknown;
}

// ---- What it shows

void XUIPanelArmory::Populate(const Setup& newSetup)
{
    // Without a weapon the panel keeps what it showed before.
    if (!newSetup.weapon)
        return;
    setup = newSetup;
    const WeaponCardDefinition& weapon = *setup.weapon;
    // Set before ShowState, which reads it, and kept for the comparison in UINeedsUpdate.
    isOwned = ProfileManager::Instance()->HasCard(weapon.friendlyID);
    weaponImageLoader.LoadFromPath(weapon.cardIcon);
    uiBorderRarity->SetVertexColour(GetRarityColour(GetRarity(weapon)));
    uiTextBlockName->SetText(GetResolvedWeaponNameText(weapon.friendlyID));
    uiTextBlockZone->SetText(DescribeUse(weapon, isOwned));
    ShowState();
    ShowDelivery();
    SetSelected(setup.isSelected);
}

void XUIPanelArmory::ShowState()
{
    const WeaponCardDefinition& weapon = *setup.weapon;
    const bool isForced = setup.forceAsLocked || IsHiddenByLesson(weapon.friendlyID);
    // A forced lock counts even for a weapon that he owns. Without one, it is locked if he neither
    // owns it nor has a way to get it.
    const bool isLocked = isForced || (!isOwned && !CanBeHad(weapon));
    const bool isUsable = isOwned && !isForced;
    // Alerts are for weapons that he can use now; the stats of others aren't tested.
    const Alert alert = isUsable ? FindAlert() : Alert::None;
    const bool isEquipped = isUsable && setup.showEquippedState && !setup.missionType.empty() &&
                            GetEquippedLocalWeaponByType(setup.missionType, weapon.weaponType) == weapon.friendlyID;

    button->EnableButton(!isLocked);
    uiImageWeapon->SetVertexColour(isLocked ? colourWeapon_Locked : Color::white);
    uiImageLocked->SetVisibility(isLocked ? Visible : Collapsed);
    uiElementOwned->SetVisibility(isUsable ? Visible : Hidden);
    uiImageAlert->SetVisibility(alert == Alert::None ? Collapsed : Visible);
    uiImageAlert->SetVertexColour(alert == Alert::Required ? colourAlertRequired : colourAlertRecommended);
    // An alert takes precedence, so an equipped weapon that falls short shows the alert and not
    // the equipped mark.
    uiImageEquipped->SetVisibility(isEquipped && alert == Alert::None ? Visible : Collapsed);
}

XUIPanelArmory::Alert XUIPanelArmory::FindAlert() const
{
    const auto passes = [&](const MissionWeaponSpec& spec) {
        return TestWeaponSpec(setup.weapon->friendlyID, spec, setup.missionType).passed;
    };
    // Without required stats the recommended ones aren't looked at either.
    if (!setup.requiredStats)
        return Alert::None;
    // The harder failure is tested first: a weapon that fails both specs reports Required.
    if (!passes(*setup.requiredStats))
        return Alert::Required;
    return setup.recommendedStats && !passes(*setup.recommendedStats) ? Alert::Recommended : Alert::None;
}

bool XUIPanelArmory::RequirementShowing() const
{
    // Holds for both kinds of alert, also when the weapon merely misses the recommended stats.
    return uiImageAlert->GetVisibility() == Visible;
}

bool XUIPanelArmory::UINeedsUpdate() const
{
    // A VIP weapon asks for an update each time, others once their ownership differs from what
    // Populate saw.
    return setup.weapon && (setup.weapon->vip || isOwned != ProfileManager::Instance()->HasCard(setup.weapon->friendlyID));
}

void XUIPanelArmory::SetSelected(bool selected)
{
    constexpr float rise = 8; ///< in layout units

    setup.isSelected = selected;
    uiElementBackgroundSelected->SetVisibility(selected ? Visible : Hidden);
    uiElementPanelSelectedStrip->SetVisibility(selected ? Visible : Hidden);
    // The chosen panel is lifted by 8 units and goes back to 0 when another is chosen.
    baseElement->SetOffset({0, selected ? -rise : 0});
}

// ---- Its parts

std::optional<ServerTime> XUIPanelArmory::MaximumWeaponStatUpgradeTime(const WeaponCardDefinition& weapon)
{
    // Finds the part that is ready last. With parts due in 5, 20 and 12 minutes the result is 20;
    // with none being upgraded it is empty.
    std::optional<ServerTime> last;
    for (const std::string_view type : partIDList) {
        // The thermal part is left out, and so are types for which the weapon has no part or the
        // player no card.
        const WeaponPartCardDefinition* part = type == "thermal" ? nullptr : GetPartDefFromType(weapon.friendlyID, type);
        const SharedCard card = part ? ProfileManager::Instance()->FindCard(part->friendlyID) : nullptr;
        if (card && card->ValidTimeTillUpgrade() && (!last || *last < *card->levelUpTime))
            last = card->levelUpTime;
    }
    return last;
}

void XUIPanelArmory::ShowDelivery()
{
    const std::optional<ServerTime> end = MaximumWeaponStatUpgradeTime(*setup.weapon);
    countdownUpgrade->GetSceneObject().SetActive(end.has_value());
    uiTextBlockZone->SetVisibility(end ? Collapsed : Visible); // They have the same place.
    // At the end of the countdown the panel refreshes itself, which brings the text of the zone
    // back if no other part is under way.
    if (end)
        countdownUpgrade->Show({.icon = "MET_Icon_Clock",
                                .end = *end,
                                .colour = UIPalette::cY,
                                .colourEndingSoon = UIPalette::cY,
                                .done = Bind<&XUIPanelArmory::Refresh>(this)});
    else
        countdownUpgrade->Stop();
}

// ---- Clicks

void XUIPanelArmory::InstallEventHandlers()
{
    button->InstallEventHandlers();
}

void XUIPanelArmory::RemoveEventHandlers()
{
    button->RemoveEventHandlers();
}

void XUIPanelArmory::OnClick(UIControl& /*control*/)
{
    // Opening an owned weapon takes away its mark as new. Without a card there is none to remove,
    // but the click still goes on.
    if (const SharedCard card = setup.weapon ? ProfileManager::Instance()->FindCard(setup.weapon->friendlyID) : nullptr)
        CardUIStateManager::Instance()->RemoveNewCard(*card);
    // The callback is copied first, since it may lead to LetGo, which would otherwise destroy the
    // function while it runs.
    if (const auto onClick = onClickPanel)
        onClick(*this);
}

#include "frontend/armory/XUIPanelArmory.described.h"
