/*
 * Lists a weapon's statistics and, while the list is closed, shows the offer for it instead. Fill
 * works out whether to compare, rebuilds the rows if they differ, and stores the offer; ShowIsOpen
 * then sets the list, the arrow and the offer from isOpen and isCompared. A click only flips
 * isOpen, which outlasts a change of weapon until CleanUp resets it.
 */
#include "frontend/armory/XUIArmorySalesInfo.h"

#include "cards/kinds/WeaponCardDefinition.h"
#include "core/EnumHelper.h"
#include "flow/LessonServices.h"
#include "flow/menus/MenuController.h"
#include "frontend/armory/MenuMode_Armory.h"
#include "frontend/cards/XUISalesInfoSpecialty.h"
#include "frontend/cards/XUISalesInfoStat.h"
#include "ui/framework/lookup/SafeUI.h"
#include "ui/framework/lookup/UIPrefabContainer.h"
#include "ui/framework/panels/UIStackPanel.h"
#include "ui/render/UIImage.h"
#include "ui/render/text/UITextBlock.h"
#include "ui/text/TextManager.h"
#include "ui/text/UIPalette.h"
#include "ui/widgets/XUIButtonHelper.h"

using enum UIElement::VisibilityType;

void XUIArmorySalesInfo::WhenBound()
{
    buttonSalesInfo->WhenClicked(Bind<&XUIArmorySalesInfo::OnClickSalesInfo>(this));
    ShowIsOpen();
}

void XUIArmorySalesInfo::Fill(const ArmoryView& view)
{
    const std::string own = GetScreen().GetEquippedWeapon();
    // Compared only if he doesn't own it, has a weapon equipped to compare with, and the lesson
    // names exactly this one.
    isCompared = !view.isOwned && !own.empty() && LessonServices::lessonValue("buyWeapon") == view.weapon->friendlyID;
    ShowStatistics(*view.weapon,
                   isCompared ? CompareWeapons(own, view.weapon->friendlyID) : GetWeaponStatistics(*view.weapon, view.isOwned));
    // An owned weapon gets an empty offer, whose empty heading keeps the offer's element
    // collapsed.
    offer = view.isOwned ? WeaponOffer() : GetWeaponOffer(*view.weapon);
    ShowIsOpen();
}

void XUIArmorySalesInfo::CleanUp()
{
    isOpen = isCompared = false;
    offer = {};
    ShowIsOpen();
    uiStackPanelSalesInfoStats->DestroyChildElements();
    // Without this, the same weapon with the same statistics could pass for shown next time,
    // though its rows are destroyed.
    shownWeapon = nullptr;
    statistics.clear();
}

void XUIArmorySalesInfo::ShowStatistics(const WeaponCardDefinition& weapon, std::vector<WeaponStatistic> newStatistics)
{
    // Fill also runs for changes that don't concern the list, so the rows are only rebuilt for
    // another weapon or other values.
    if (shownWeapon == &weapon && statistics == newStatistics)
        return;
    shownWeapon = &weapon;
    statistics = std::move(newStatistics);
    uiStackPanelSalesInfoStats->DestroyChildElements();
    const UIPrefabContainer& prefabs = *MenuController::uiPrefabs();
    bool isOdd = false; // Every other specialty has a background.
    for (const WeaponStatistic& each : statistics) {
        if (each.kind == WeaponStatistic::Kind::Specialty) {
            auto& row =
                Make<XUISalesInfoSpecialty>(*prefabs.prefabWeaponWallSalesInfoSpeciality, uiStackPanelSalesInfoStats->GetTransform());
            // The exchange passes the old value and flips it: the first specialty gets false, the
            // second true, the third false. Other rows don't count.
            row.PopulateSpecialty(each.name, &weapon, std::exchange(isOdd, !isOdd), Color::white, Color::white);
            continue;
        }
        const auto& row = Make<XUISalesInfoStat>(*prefabs.prefabWeaponWallSalesInfoItem, uiStackPanelSalesInfoStats->GetTransform());
        // A range row works out its own text from the weapon and the stat. A comparison has a
        // ready value with colour names to expand, and the rest bring their own name and value.
        if (each.kind == WeaponStatistic::Kind::Range)
            row.PopulateStat(weapon, each.stat, CardPreview::UpgradeState::Maximum);
        else if (each.kind == WeaponStatistic::Kind::Comparison)
            row.PopulateStatRaw(TextManager::Msg(fmt::format("TX_WeaponStat_{}", EnumHelper::EnumName(each.stat))),
                                UIPalette::Expand(each.value));
        else
            row.PopulateStat(each.name, each.value);
    }
}

/// The list takes its place.
void XUIArmorySalesInfo::ShowOffer() const
{
    uiElementSpecialOffer->SetVisibility(offer.heading.empty() || isOpen || isCompared ? Collapsed : Visible);
    SafeUI::ShowText(uiTextBlockSpecialOfferInfo, offer.heading);
    SafeUI::ShowText(uiTextBlockSpecialOfferInfoE1, offer.feature);
    SafeUI::ShowText(uiTextBlockSpecialOfferInfoE2, offer.specialty);
}

void XUIArmorySalesInfo::OnClickSalesInfo()
{
    isOpen = !isOpen;
    ShowIsOpen();
}

void XUIArmorySalesInfo::ShowIsOpen() const
{
    // One reason is enough, so a click can't close the list while a lesson compares.
    const bool isListed = isOpen || isCompared;
    uiElementSalesInfo->SetVisibility(isListed ? Visible : Collapsed);
    uiImageArrow->SetAngle(isListed ? -90 : 90);
    ShowOffer();
}

#include "frontend/armory/XUIArmorySalesInfo.described.h"
